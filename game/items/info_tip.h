#pragma once
#include "game/items/items.h"

// The small window that tells what an icon is. It opens beside that widget; the next touch closes it, and works what lies below as well.
// gone runs when the tip has left, but not when its widget has: a screen that closes takes its tip along.
namespace InfoTip {
void showTip_RTE(Runs, const Widget& beside, std::string_view limit = "", Fn gone = {});
void showItem(int item, const Widget& beside, Fn gone = {});
void showCommonItem(const Item&, const Widget& beside, Fn gone = {}, const Runs& below = {});   // below: what else is said of it
void showRewardWithCount(const Items&, const Widget& beside, Fn gone = {});
void showTip_Img(const Items&, const Runs& title, const Widget& beside, Fn gone = {});
void closeTip();
}  // namespace InfoTip

// Up to three texts side by side, above that widget. One tip shows at a time, whichever of the two kinds.
namespace InfoTip2 {
void showTip_RTE(const std::vector<Runs>&, const Widget& beside, Fn gone = {});
}  // namespace InfoTip2
