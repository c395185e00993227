#include "game/heroes/gear_picker.h"

#include "game/core/rows.h"
#include "game/player/hero_operate.h"
#include "game/player/uinfo.h"
#include "game/ui/lists.h"

namespace {

std::vector<int> allHeroes() {
  std::vector<int> all;
  for (const Duty duty : {Duty::Army, Duty::Wall, Duty::Resource, Duty::Free})
    for (const int hero : HeroOperate::ids(duty)) all.push_back(hero);
  return all;
}

}  // namespace

GearPicker::GearPicker(const Widget& picker, Fn onChosen)
    : ui(picker), chosen(std::move(onChosen)), strip(ui["strip"], [this](int hero) { lookAt(hero, uid); }) {
  ui["btn_bag"].onTap([this] {
    if (hero_ != kBag) lookAt(kBag, uid);
  });
  ui["btn_itemLeft"].onTap([this] { scrollPage(ui["items"], -1); });
  ui["btn_itemRight"].onTap([this] { scrollPage(ui["items"], 1); });
}

void GearPicker::open(EQUIPTYPE::Id itsKind, int hero, int64_t piece) {
  const std::vector<int> heroes = allHeroes();
  kind = itsKind, uid = piece;
  hero_ = hero != kFirst ? hero : piece > 0 || heroes.empty() ? kBag : heroes.front();
  refresh();
  strip.scrollToChosen();
  scrollToChosen();
}

void GearPicker::refresh() {
  const Json all = pieces();
  if (!rows::find(all, Gear::kUid, uid)) uid = Gear{all.el(1)}.uid();
  strip.show(allHeroes(), hero_);
  ui["btn_bag"].enable(hero_ != kBag);
  fillList(ui["items"], "worn_cell", all, [this](const Widget& cell, const Json& row) {
    const Gear gear{row};
    drawGear(cell, gear);
    cell["chosen"].show(gear.uid() == uid);
    cell.onTap([this, piece = gear.uid()] { lookAt(hero_, piece); });
  });
}

Json GearPicker::pieces() const {
  const bool treasures = kind == EQUIPTYPE::SEASONTREASURE;
  Json all = hero_ == kBag ? Uinfo::getInfoFromLocal(treasures ? InfoType::SEASONTREASURE : InfoType::BAG)
                           : Uinfo::getInfoFromLocal(treasures ? InfoType::HEROSEASONTREASURE : InfoType::EQUIP, hero_);
  rows::sort(all, {{Gear::kQuality, Down}, {Gear::kMake, Up}});
  return all;
}

Gear GearPicker::gear() const { return {rows::find(pieces(), Gear::kUid, uid)}; }

void GearPicker::lookAt(int hero, int64_t piece) {
  hero_ = hero, uid = piece;
  refresh();
  scrollToChosen();
  chosen();
}

void GearPicker::scrollToChosen() const {
  const Json all = pieces();
  const auto place = std::distance(all.begin(), std::find_if(all.begin(), all.end(), [this](const Json& row) { return Gear{row}.uid() == uid; }));
  scrollTo(ui["items"], static_cast<int>(place) + 1, static_cast<int>(all.size()), 0.5);
}
