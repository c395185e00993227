#pragma once
#include "game/items/claim.h"
#include "game/items/items.h"
#include "game/net/ask.h"

// One step of a ladder of rewards.
struct Tier {
  int id = 0;
  int64_t have = 0, need = 0;
  Claim claim{};
  Items reward{};
  Json row{};
};
using Tiers = std::vector<Tier>;

// What can be claimed first, then what is open, then what was taken.
inline bool readyFirst(const Tier& a, const Tier& b) {
  const auto place = [](const Tier& tier) { return std::pair(tier.claim == Claim::Ready ? -1 : static_cast<int>(tier.claim), tier.id); };
  return place(a) < place(b);
}
inline bool anyReady(const Tiers& tiers) { return std::ranges::count(tiers, Claim::Ready, &Tier::claim) > 0; }

struct ClaimLook {
  const char *ready = "领取", *open = "未达成";
  const char* leads = nullptr;                             // what is open leads on, in this style: "to-blue", or "to-red" for recharging
  const char* cell = "item_small";                         // of a reward, in a row
  bool window = false;                                     // as in ItemLook
};
void drawClaim(const Widget& button, Claim, ClaimLook = {});   // only what is ready can be pressed
void drawTier(const Widget& row, const Tier&, const Runs& aim, ClaimLook = {});   // in a "reward_row": what it asks and brings, and its button

// The steps of a screen in their list. The screen reads them from its record, draws a cell, and claims; the rest is alike for all.
class RewardLadder {
 public:
  using Draw = std::function<void(const Widget& cell, const Tier&)>;
  using Before = bool (*)(const Tier&, const Tier&);       // nullptr: they stand as they come
  RewardLadder(Scope& itsShown, Widget itsList, const char* itsCell, Draw itsDraw, Before before = readyFirst);

  void show(Tiers);                                        // from the top, unless the same stand there already
  // The request books what it brings. Then all stand as read tells, or this one is taken; it moves away before they take a new order.
  void claim(int id, Request, std::function<Tiers(const Reply&)> read = {}, Fn done = {});
  const Tiers& tiers() const { return all; }

 private:
  bool take(Tiers);                                        // whether their order has changed
  void draw() const;

  Scope& shown;
  Widget list;
  const char* cell;
  Draw drawCell;
  Before isBefore;
  Tiers all;
};
