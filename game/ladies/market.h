#pragma once
#include <set>

#include "game/items/items.h"
#include "game/net/ask.h"

namespace EventName {
inline constexpr Event MARKET_CHANGED{"market_changed"};   // a free visit has come, or other ladies receive at the palace
}  // namespace EventName

// The market, where the player goes about unknown. What he finds he carries until he brings it home.
struct Market {
  static constexpr int64_t kMost = 14;                     // finds
  Json row{};
  std::set<int> places{};                                  // that he knows

  int place() const { return row["cur_point"].as<int>(); } // 1, then 11 to 13, then the one behind each
  bool isOnWay(int place) const;                           // from the first to where he is
  Items finds() const { return getRewardTable(row["reward"]); }
  int64_t free() const { return row["cur_count"].whole(); }
  int64_t price() const { return row["visit_cell_gold"].whole(); }   // of a visit that isn't free
  bool isFull() const { return std::ssize(finds()) >= kMost; }
  int64_t visits() const;                                  // that he can pay for at once; when he can carry no more, for he goes home first
  bool mustGoHome() const;                                 // before all free visits, as there is too little room for what they bring
  int64_t progress() const { return row["inner_open_progress"].whole(); }   // towards the palace, of 10000
  bool isPalaceOpen() const { return row["inner_open_status"].whole() == 2; }
  Market after(const Json& visit, bool wasFree) const;     // a step of many visits at once
};
const Market& market();                                    // as the server has told it last
Request askMarket();
OnReply keepMarket();                                      // for Request::store()
void forgetFinds();                                        // they are home

bool isPalaceNew();                                        // ladies receive there whom the player hasn't looked at
void lookAtPalace(int64_t until);                          // he has, and others come then
