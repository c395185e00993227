#pragma once
#include "game/items/items.h"

// The daily sign-in, at the entry and on its page.
constexpr int kSignIn = 150;                               // its activity

// What it has brought: the reward, and once more what the VIP level doubles. isLater: only the double, claimed after the day's reward.
Items signInItems(const Json& result, bool isLater = false);
void bookSignIn(const Items&);                             // "SignInReward" only shows them
