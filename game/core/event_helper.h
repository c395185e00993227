#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/json.h"

// Events whose names form a tree: each goes on to the name above it, up to the root, and takes what it carries along.
// EventHelper news{Json::parse(R"({"state": {"war": ["won", "lost"], "tasks": {}}})")};
class EventHelper {
 public:
  struct Rising {
    std::string name{};
    Json data = Json::map();
    bool stopped = false;                                  // a listener ends the calls for this name; those above still hear of it
  };
  using Handle = uint64_t;
  using OnEvent = std::function<void(Rising&)>;

  explicit EventHelper(const Json& tree) { grow(tree, ""); }
  Handle addEventListener(const std::string& name, OnEvent, int priority = 0);   // higher first
  void removeEventListener(const std::string& name, Handle);
  void dispatchEvent(const std::string& name, const Json& data = {});        // ends below a name that nobody has ever listened to

 private:
  struct Listener {
    Handle handle;
    int priority;
    OnEvent call;
  };
  void grow(const Json& tree, const std::string& above);
  std::map<std::string, std::string> parents;              // "": it is a root
  std::map<std::string, std::vector<Listener>> listeners;
  Handle last = 0;
};
