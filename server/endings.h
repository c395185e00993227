#pragma once
#include "server/player.h"

namespace server {

// What comes when an activity, a ranking or a season is over. It is called once for each time that this has run, also when the game was off then;
// now() is that moment, and the record has aid, startts and endts.
//   const Ending entry{109, [](Player& player, const Json& activity) { sendGift(player, "屯田活动", "..", "10|500"); }};
struct Ending {
  using Act = std::function<void(Player&, const Json& activity)>;
  Ending(int64_t activity, Act, int64_t before = 0);       // so many seconds before the end: a ranking that closes earlier
};
// What he has earned there and not claimed comes by letter. It is asked as if the activity still ran, in its last second:
//   const Unclaimed entry{138, "雪夜甄姬", [](const Player& player) { return std::vector<std::string>{"402|6"}; }};
struct Unclaimed {
  using Rest = std::function<std::vector<std::string>(const Player&)>;   // the rewards
  Unclaimed(int64_t activity, std::string title, Rest, bool isDaily = false);   // or in the last second of each of its days
};
// What he has claimed, bought or counted there is forgotten when it begins anew: records of his world, or a field of one, "claimed/124".
struct Fresh {
  Fresh(int64_t activity, std::initializer_list<std::string> records);
};

// The calendar says so for activities. Unrest and seasons say it themselves, as often as they like: a new start is another time, another end moves
// the endings. True when it has just begun. Where days begin may move with the device, and the start by so many seconds: that is no new one.
bool runs(Player&, const Json& activity, int64_t moves = 0);
void endNow(Player&, int64_t activity);                    // it is over before its time

// By letter, whenever he comes back. Who has a place gets what its step brings: min_rank, max_rank and reward, or rank_min and rank_max.
void sendGift(Player&, std::string_view title, std::string_view words, std::string_view reward);
void sendUnclaimed(Player&, std::string_view title, const std::vector<std::string>& rewards);    // of what is over
Json stepAt(const Json& steps, int64_t rank);              // nothing without a place, or behind the last step
void rewardPlace(Player&, std::string_view ranking, int64_t rank, const Json& steps);

}  // namespace server
