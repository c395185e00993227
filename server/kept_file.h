#pragma once
#include <string>

#include "engine/json.h"

namespace server {

// What outlasts the program, in a file of the own folder; without a name nothing does. It is made of records by kind and name, as
// {"roles": {"10001": {...}}}. Each writing adds one line with those that have changed: it counts as a whole or, cut off by a kill, not at all.
// Damage stops nobody, and a second game beside this one can't write over it.
class KeptFile {
 public:
  explicit KeptFile(std::string_view name);
  ~KeptFile();
  KeptFile(const KeptFile&) = delete;
  Json read();
  bool write(const Json& all);                             // false: what has changed isn't there, and would be lost at the end

 private:
  void giveUp();
  std::string path;
  Json kept = Json::map();                                 // what stands there
  size_t room = 0;                                         // for more lines, before it is written anew
  int lock = -1;                                           // while it is ours
};

}  // namespace server
