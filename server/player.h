#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"
#include "game/config/spot.h"
#include "game/core/events.h"
#include "game/platform/profile.h"

namespace server {

// A role of the local game. His world is what the files of server/world say: whole replies under the names of their commands, and
// whatever else the commands in code keep there. It changes while he plays, and outlasts the program.
struct Player {
  Player(int64_t uid, std::string_view kind, const Json& kept = {});   // "rich", "beginner", ...
  Player(const Player&) = delete;
  Json kept();                                             // what makes him the same again
  void renew();                                            // what he hasn't changed begins anew, with the times of today
  Json data(std::string_view command) const { return world[command].el(2); }   // what that reply carries
  Profile profile() const { return {data("getPlayerInfo")}; }
  Spot home() const { return Spot::of(data("getPlayerInfo")["castle_id"]); }
  int64_t levelOf(int64_t building) const { return world["buildings"][std::to_string(building)].whole(); }   // 0: not built
  void setData(std::string_view command, Json value);
  // To change a record where it lies; the answer is what has become of it. What a reply carries bears its name ("get..."), all else stands in the
  // world; "wall/guards" is a part of one. Whatever else changes the same record is called before or after, not meanwhile.
  //   player.change("wall", [](Json& wall) { wall.set("ts", 0); });
  //   player.change("wall/guards", "seat", 2, [](Json& guard) { guard.remove("wounded"); });
  using Change = std::function<void(Json&)>;
  Json change(std::string_view record, const Change&);
  Json change(std::string_view list, std::string_view key, int64_t id, const Change&);   // its row with that id, or a new one at its end
  Json changePart(std::string_view reply, int part, const Change&);        // of a reply that carries more: changePart("getAllSoldiers", 4, ..)
  void set(std::string_view record, std::string_view field, Json value);   // the same for a field
  int64_t now() const;
  void push(Event, const Json& payload = {}) const;        // to his client, while he has one, where it becomes that event of game/net/pushes.h
  void push(int number, const Json& payload = {}) const;
  void say(std::string_view word) const;                   // the same, where a word is enough
  void hear(const Json& message) const;                    // of the chat, see talk.h

  int64_t uid;
  Json world;
  Player* everybody = this;                                // what is the same for all of them; its pushes reach them all
  std::function<std::vector<Player*>()> there{};           // of everybody: all of them who have ever come
  std::function<void(int opcode, std::string_view text)> line{};   // to his client
  int64_t moment = 0;                                      // when something happens that was due earlier; that of everybody is all theirs
  Json reckoned{};                                         // his world and that of all, when his power was: see followPower()

 private:
  Json changeAlong(std::string_view way, const Change&);
  void makeSample();
  std::string kind;
  int64_t firstDay;
  Json sample{}, keptWorld{}, keptChanges{};              // kept: when somebody last asked for them
};

// The same inside of a record that is being changed, or kept elsewhere: changeIn(election, "votes/1001", ..); or a count of it rises.
void changeIn(Json& record, std::string_view way, const Player::Change&);
void countIn(Json& record, std::string_view way, int64_t more = 1);

// What a command answers. Each feature brings its own, in server/commands/<feature>/:
//   const Command count{"getItemCount", [](Player& player, const Json& arguments) { return ok(player.world["items"][arguments.el(1).text()]); }};
// A reply that is always the same needs no code: it stands under the name of the command in server/world/<feature>.json, see samples.h.
struct Command {
  using Answer = std::function<Json(Player&, const Json& arguments)>;
  Command(const char* name, Answer);
  static const Answer* find(std::string_view name);
};
template <class... A> Json ok(const A&... values) { return Json::array({1, Json(values)...}); }
inline Json refuse(std::string_view why) { return Json::array({0, why}); }

}  // namespace server
