#pragma once
#include "game/items/items.h"

// One step of a ladder of rewards.
enum class Claim { Open, Ready, Taken };
struct Tier {
  int id = 0;
  int64_t have = 0, need = 0;
  Claim claim{};
  Items reward{};
  Json row{};
};

// What can be claimed first, then what is open, then what was taken.
inline bool readyFirst(const Tier& a, const Tier& b) {
  const auto place = [](const Tier& tier) { return std::pair(tier.claim == Claim::Ready ? -1 : static_cast<int>(tier.claim), tier.id); };
  return place(a) < place(b);
}

struct ClaimLook {
  const char *ready = "领取", *open = "未达成";
};
void drawClaim(const Widget& button, Claim, ClaimLook = {});               // only what is ready can be pressed
