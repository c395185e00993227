#include "game/heroes/gear_picker.h"

#include "engine/ui/layout.h"
#include "game/core/rows.h"
#include "game/player/records.h"
#include "game/ui/lists.h"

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
  kind = itsKind;
  uid = piece;
  hero_ = hero != kFirst ? hero : piece > 0 || heroes.empty() ? kBag : heroes.front();
  refresh();
  strip.scrollToChosen();
  scrollToChosen();
}

Json GearPicker::pieces() const {
  const bool treasures = kind == EQUIPTYPE::SEASONTREASURE;
  if (hero_ == kBag) return Uinfo::getInfoFromLocal(treasures ? InfoType::SEASONTREASURE : InfoType::BAG);
  return Uinfo::getInfoFromLocal(treasures ? InfoType::HEROSEASONTREASURE : InfoType::EQUIP, hero_);
}

Gear GearPicker::gear() const { return {rows::find(pieces(), Gear::kUid, uid)}; }

void GearPicker::refresh() {
  Json all = pieces();
  rows::sort(all, {{Gear::kQuality, Down}, {Gear::kMake, Up}});
  if (!rows::find(all, Gear::kUid, uid)) uid = Gear{all.el(1)}.uid();
  strip.show(allHeroes(), hero_);
  layouts::setStyle(*ui["btn_bag"].node(), hero_ == kBag ? "to-round-gold" : "to-round-wood");
  const auto isChosen = [this](const Json& row) { return Gear{row}.uid() == uid; };
  place = static_cast<int>(std::distance(all.begin(), std::find_if(all.begin(), all.end(), isChosen))) + 1;
  count = static_cast<int>(all.size());
  fillList(ui["items"], "worn_cell", all, [this, isChosen](const Widget& cell, const Json& row) {
    drawGear(cell, {row});
    cell["chosen"].show(isChosen(row));
    cell.onTap([this, piece = Gear{row}.uid()] { lookAt(hero_, piece); });
  });
}

void GearPicker::lookAt(int hero, int64_t piece) {
  hero_ = hero;
  uid = piece;
  refresh();
  scrollToChosen();
  chosen();
}

void GearPicker::scrollToChosen() const { scrollTo(ui["items"], place, count, 0.5); }
