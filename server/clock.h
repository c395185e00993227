#pragma once
#include <limits>
#include <set>

#include "server/player.h"

namespace server {

// What happens to a player later, whether or not he asks or is there. Each kind enters itself under its name:
//   const Later home{"marchHome", [](Player& player, const Json& march) { ... player.push(7); }};
//   home.at(player, player.now() + 60, march["bid"]);      // once more about the same march moves it
// It is a row of his world, so it outlasts the program. What fell due meanwhile is made up for in its order, and now() is the time of each. A clock
// may leap by decades: what goes on for ever is made up for the last days only. Of what is his own, and comes to an end, nothing is missed:
// Missed::All.
enum class Missed { LastDays, All };
class Later {
 public:
  using Act = std::function<void(Player&, const Json& about)>;
  Later(const char* name, Act act) : Later(name, Missed::LastDays, std::move(act)) {}
  Later(const char* name, Missed, Act);
  void at(Player&, int64_t when, const Json& about = {}) const;
  void never(Player&, const Json& about = {}) const;

 private:
  const char* name;
};

void pushAt(Player&, int64_t when, Event, const Json& payload = {});   // a push that comes later, if he is there then

// What other people do needs no code. Under "others" in a file of server/world, also as {"rich": .., "beginner": ..}, stand rows like
//   {"after": 60, "every": 1800, "set": {"getCastleDefInfo": [1, [..]]}, "push": [7]}
// in seconds from when he enters the game: the replies that are new from then on, and what his client is told. All but "after" may be missing.
void beginOthers(Player&);
void followDays(Player&);                                  // "today" of his world is a day later after each day that the game runs on
// All that is due of them, one thing after the other as they fell due, or what can be done in so many seconds. Answers of whom there was any.
std::set<Player*> workOff(const std::vector<Player*>&, double seconds = std::numeric_limits<double>::infinity());
inline bool workOff(Player& player) { return !workOff(std::vector{&player}).empty(); }
bool isDue(const std::vector<Player*>&);                   // whether anything is left

}  // namespace server
