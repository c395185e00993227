#pragma once
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/core/scope.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"

class Request;

// A fight as the server has decided it. It is read once; then all screens speak of it in these words.
enum class Blow { Normal, Critical, Miss };
struct Hit {
  int64_t loss = 0;
  Blow blow = Blow::Normal;
};
struct Act {                                               // what the hero of one side does in a round
  int hero = 0;                                            // counted from 0
  int skill = 0;                                           // 0: a plain blow
  std::vector<Hit> hits{};
};
struct Column {
  int64_t soldiers = 0, most = 0;
  int figures() const;                                     // 1 to 9: how many are drawn for them
};
struct Fighter {
  HeroFace face{};
  int advanced = 0;                                        // the kind of his troop, when it is no plain one
  int state = 0;
  int64_t uid = 0;
  std::string owner{};                                     // his lord
  int64_t soldiers = 0, most = 0, lost = 0;                // at the start; in the whole fight
  int64_t killed = 0, prestige = 0;
  std::vector<Column> columns{};                           // the front first
};
struct Party {
  std::optional<int> state{};                              // nothing: no flag
  std::string name{};
  int photo = 0;
  std::vector<Fighter> heroes{};                           // in the order in which they fight
};
struct BattleLog {
  std::string kind{};                                      // BattleKind
  int mission = 0;                                         // of the campaign
  std::array<Party, 2> parties{};                          // who attacks, who defends
  std::vector<std::array<Act, 2>> rounds{};
  Json record{};                                           // with all that the fight brought
};
BattleLog readLog(const Json& log);                        // in any of its forms
Fighter readFighter(const Json& hero);                     // a hero of a log or a report

namespace BattleKind {
inline constexpr const char *PVE = "pve", *CASTLE = "castle", *CITY = "city", *WILD = "wild", *MONSTER = "monster", *RES = "res", *WORLD = "world",
                            *BOSS = "boss", *WILD_ATK = "wild_atk", *PVP = "pvp";
}
std::string battleName(std::string_view kind);             // "攻城战"

// How a fight went for that player: of a log, a report, or a record of the arena.
struct FightView {
  bool attacking = false, won = false;
  bool operator==(const FightView&) const = default;
};
FightView fightView(const Json& fight, int64_t me);

// Shows a fight: all dialogs close, and the player is in the city when he leaves the page of its result.
struct Watching {
  bool fought = true;                                      // just now: the page books what the fight brought. Else it is an old one
  int sweep = 0;                                           // the mission that was swept: only the result is shown
  bool plans = false;                                      // a sweep for plans of fields: its record lists each fight
  int64_t watcher = 0;                                     // with whose eyes; 0: the player's
  Fn then{};                                               // a fight of the tutorial: it begins at once, and this follows in place of the pages
};
void showBattle(const Json& log, const Watching& = {});
void replay(Scope&, const Json& logId, int64_t watcher = 0);   // of a report
void replay(Scope&, Request, int64_t watcher = 0, const Json& more = {});   // of whatever else answers with a log; more: fields that it lacks
