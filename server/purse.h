#pragma once
#include "server/player.h"

namespace server {

// What a player pays with and gains. Prices and rewards read "1|500,10|20", as in the configuration.
std::string itemText(int64_t item, int64_t count);         // "10|20"
int64_t held(const Player&, int64_t item);                 // how many he has, wherever they are counted
bool pay(Player&, std::string_view price);                 // takes nothing when he lacks some of it
Json tooPoor(const Player&, std::string_view price);       // the refusal that names what he lacks

// Whatever it is, heroes and gear included; lists of {itemid, count} will do as well. The answer is what came of it, with the whole records:
// return that, for a client can neither sell nor wear gear without its number. What nobody knows is left out.
Json give(Player&, const Json& reward);
std::string together(const std::vector<std::string>& rewards);   // as one, with what is in several of them counted once
std::string multiplied(std::string_view reward, int64_t times);   // so many times as much; what is told by an id so many times
void present(Player&, const Json& reward);                 // the same outside of an answer: his client is told

// A kind of reward whose count is an id, as 200|2000305. Who keeps that kind books it, and answers {itemid, count} as give() does.
struct Gain {
  using Book = std::function<Json(Player&, int64_t id)>;
  Gain(int item, Book);
};

bool chooseLook(Player&, int item, int64_t id);            // a CITY_SKIN, SEASON_FLAG or SEASON_FRAME, 0 for none; false: he hasn't got it

void tellStores(const Player&);                            // what lies there now, where an answer doesn't say what was taken

int64_t goldFor(int64_t seconds, int64_t aMinute);         // to have at once what would take so long
bool payGold(Player&, int64_t price);

// The gold that he spends in its time is also counted for the command that takes it: player.world["goldSpentOn"]["reflashWash"].
class Spending {
 public:
  Spending(Player&, std::string_view command);
  ~Spending();
  Spending(const Spending&) = delete;
  Spending& operator=(const Spending&) = delete;

 private:
  Player& player;
  const std::string command;
  const int64_t before;
};

}  // namespace server
