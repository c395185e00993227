#pragma once
#include <optional>

#include "game/ui/widget.h"

// The hand that shows where to tap, and the dark screen that leaves only one thing in reach.
enum class Hand { Up, Down };
void showGuideHand(const Widget&, Hand, bool withRings = false, std::optional<Point> at = {});   // else at its upper right corner
void removeGuideHand(const Widget&);
void removeGuideHand(const Widget&, double after);         // unless it is shown anew before

// Darkens all but the target. A touch there takes the darkness away, calls done and works the target; no other touch does anything.
void setGuideWithSpecificClick(const Widget& target, Fn done = {}, std::optional<Hand> = Hand::Down);
