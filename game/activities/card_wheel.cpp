/*
 * Keeps three cards 120 degrees apart and gives each the level that belongs to its place. A turn
 * is cut into steps of at most 10 degrees, and each step checks the ends before it moves the cards
 * by the same amount. A card that crosses the back jumps 360 degrees and three levels, so the
 * three keep consecutive levels.
 */
#include "game/activities/card_wheel.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double kHalf = 180, kApart = 120;
}

void CardWheel::start(int level) { cards = {{{0, level}, {kApart, level + 1}, {-kApart, level - 1}}}; }

size_t CardWheel::front() const {
  const auto nearest = std::ranges::min_element(cards, {}, [](const Card& card) { return std::abs(card.angle); });
  return static_cast<size_t>(nearest - cards.begin());
}

bool CardWheel::turn(double degrees) {
  constexpr double kFine = 10;                             // so that a quick finger stops at the ends as well
  for (double rest = degrees; rest != 0;) {
    const double now = std::clamp(rest, -kFine, kFine);
    if (!step(now)) return false;
    rest -= now;
  }
  return true;
}
bool CardWheel::step(double degrees) {
  const Card& now = cards[front()];
  if ((now.level <= lowest && now.angle >= 0 && degrees > 0) || (now.level >= highest && now.angle <= 0 && degrees < 0)) return false;
  const int all = static_cast<int>(cards.size());
  for (Card& card : cards) {
    card.angle += degrees;
    // Turned by 10, a card of level 5 at 175 comes to 185, so it becomes -175 with level 2.
    if (card.angle > kHalf) {
      card.angle -= 2 * kHalf;
      card.level -= all;
    }
    if (card.angle <= -kHalf) {
      card.angle += 2 * kHalf;
      card.level += all;
    }
  }
  return true;
}

bool CardWheel::bring(size_t card, double degrees) {
  const double left = -cards[card].angle;
  return !turn(std::clamp(left, -degrees, degrees)) || std::abs(left) <= degrees;
}
