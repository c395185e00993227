#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/json.h"

// A role of the local game. His world is what the files of server/world say: whole replies under the names of their commands, and
// whatever else the commands in code keep there. It changes while he plays.
struct Player {
  Player(int64_t uid, std::string_view kind);              // "rich", "beginner", "new", "season" or "everybody"
  Player(const Player&) = delete;
  Json data(std::string_view command) const { return world[command].el(2); }   // what that reply carries
  void setData(std::string_view command, Json value);
  void set(std::string_view command, std::string_view field, Json value);      // of the record that it carries
  int64_t now() const;
  void push(int tag, const Json& payload = {}) const;      // to his client, while he has one
  void say(std::string_view word) const;                   // the same, where a word is enough

  int64_t uid;
  Json world;
  Player* everybody = this;                                // what is the same for all of them; its pushes reach them all
  std::function<void(int opcode, std::string_view text)> line{};   // to his client
  int64_t moment = 0;                                      // when something happens that was due earlier
};

// What a command answers. Each feature brings its own, in server/commands/<feature>.cpp:
//   const Command count{"getItemCount", [](Player& player, const Json& arguments) { return ok(player.world["items"][arguments.el(1).text()]); }};
// A reply that is always the same needs no code: it stands under the name of the command in server/world/<feature>.json, as it is or
// as {"rich": .., "beginner": ..}; "new" and "season" follow where they differ from the beginner and from the rich one. Times in there are
// written "now", "now+3600" or "now-60".
struct Command {
  using Answer = std::function<Json(Player&, const Json& arguments)>;
  Command(const char* name, Answer);
  static const Answer* find(std::string_view name);
};
template <class... A> Json ok(const A&... values) { return Json::array({1, Json(values)...}); }
Json settled(const Json&, int64_t now);                    // "now+60" and the like are numbers
inline Json refuse(std::string_view why) { return Json::array({0, why}); }
