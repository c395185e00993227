#include "game/heroes/hero_card.h"

#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/marches.h"
#include "game/heroes/refill.h"
#include "game/heroes/washes.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/portraits.h"
#include "game/player/wall_troop.h"
#include "game/state/season.h"
#include "game/ui/effects.h"
#include "game/ui/guide_hand.h"
#include "game/ui/managers.h"

namespace {

constexpr Color kFree{165, 146, 99}, kLocked{152, 152, 152};

bool hasBetterGear(int hero) {
  constexpr int kSlots = 8;
  const bool season = currentSeason().on;
  for (int slot = 1; slot <= kSlots; ++slot)
    if (HeroOperate::ifHasBetterEquip(hero, slot) || HeroOperate::ifHasBetterSeasonTreasure(hero, slot, season)) return true;
  return false;
}

// What a card says of a hero's soldiers; without a status they can be filled up.
struct Soldiers {
  const char *status = nullptr, *count = nullptr;          // count: in place of their number
  Color color = kWhite;
  bool arrive = false;                                     // just now
};
Soldiers soldiersOf(const Hero& hero, bool isFull) {
  if (hero.duty() == Duty::Wall) {
    if (isFull) return {.status = "守城戒备"};
    if (getItemNum(FOOD) < WallTroop{hero.row}.food()) return {.count = "粮草不足", .color = Colors::RED};
    if (HeroOperate::getAddingHero() == hero.id()) return {.color = Colors::GREEN, .arrive = true};
    return {.count = "等待补兵", .color = Colors::GREEN};
  }
  if (hero.errand() > 0) return {.status = hasArrived(hero.id()) ? "攻城准备中" : "武将出征中"};
  return {.status = isFull ? "兵力已满" : nullptr};
}

}  // namespace

HeroCard::HeroCard(Scope& opening, const Widget& widget, Duty itsDuty, Fn itsLeave)
    : shown(opening), card(widget), duty(itsDuty), leave(std::move(itsLeave)) {}

void HeroCard::show(const Hero& hero) {
  const int id = hero.id();
  card["pnl_empty"].hide();
  card["pnl_hero"].show().onTap([this, id] {
    removeGuideHand(card["qua"]);
    openDialog("HeroDetail", HeroOperate::getHeroByHid(id).row, Json(), duty);
  });
  drawHero(card["portrait"], faceOf(hero));
  setMightIconByHeroType(card["portrait"], hero.row);
  card["state"].picture(hero.errand() > 0 ? "ui_hp/icon/icon_0102.png" : "ui_hp/icon/icon_0101.png");
  card["plate"].picture(fmt::format("look/plate-{}.png", hero.quality()));
  card["name"].text(tr("Lv.{1} {2}", {hero.level(), ConfigData::getHeroName(id)})).color(QUA_CLR[hero.quality()]);
  for (const auto& [label, key] : {std::pair("attack", "atk"), {"defence", "def"}}) card[label].text(std::to_string(heroValue(key).of(hero.row)));

  constexpr int kDisloyal = 25;
  const int64_t loyalty = hero.loyalty();
  card["loyalty_title"].show(hero.ofState()).text(tr("忠诚度："));
  card["loyalty"].show(hero.ofState()).text(fmt::format("{}/100", loyalty));
  card["loyalty"].color(loyalty <= kDisloyal ? DarkWindowTxtColor::RED : DarkWindowTxtColor::GREEN);
  drawSoldiers(hero);
  drawMark(hero);
}

void HeroCard::drawSoldiers(const Hero& hero) {
  const int64_t now = hero.duty() == Duty::Wall ? WallTroop{hero.row}.soldiers() : hero.soldiers(), most = hero.maxSoldiers();
  const double exact = percentOf(now, most), percent = std::floor(exact + 0.5);
  const Soldiers soldiers = soldiersOf(hero, percent >= 100);
  progressToPercent(shown, card["soldiers"], percent, 0.4);
  layouts::setStyle(*card["soldiers"].node(), exact < 100 ? "bar-gold" : "bar-green");
  card["count"].text(soldiers.count ? tr(soldiers.count) : fmt::format("{}/{}", now, most)).color(soldiers.color);
  card["status"].show(soldiers.status != nullptr).text(soldiers.status ? tr(soldiers.status) : "");
  card["status"].color(hero.errand() > 0 ? LightWindowTxtColor::RED : LightWindowTxtColor::GREEN);
  card["btn_fill"].show(!soldiers.status).onTap([this, id = hero.id()] { refill(shown, HeroOperate::getHeroByHid(id)); });
  arrival.end();
  if (!soldiers.arrive) return;
  arrival.every(1, [this, dots = 0]() mutable {
    constexpr const char* kDots[] = {"正在补兵", "正在补兵.", "正在补兵..", "正在补兵..."};
    card["count"].text(tr(kDots[dots++ % std::size(kDots)]));
  });
}

void HeroCard::drawMark(const Hero& hero) const {
  const bool better = hasBetterGear(hero.id()), wash = freeWashes() >= kMostFreeWashes && hero.quality() > 1;
  card["mark"].picture(better ? "ui/icon/icon_270.png" : wash ? "ui/icon/icon_283.png" : "ui/images/img_83.png");
  highlight(card["mark"], ButtonEffect::PLUS, better);
  removeGuideHand(card["qua"]);
  if (better && HeroOperate::ids(Duty::Army).size() == 1) showGuideHand(card["qua"], Hand::Down);
}

void HeroCard::showOpen() const {
  const bool isAny = !HeroOperate::ids(Duty::Free).empty();
  showAsEmpty(tr(isAny ? "空闲武将位" : "暂无可上阵武将"), true);
  card["plus"].show(isAny);
  pulse(card["plus"], isAny);
  card["pnl_empty"].onTap([this] {
    if (HeroOperate::ids(Duty::Free).empty()) return;
    const bool isArmy = duty == Duty::Army;
    if (isArmy)
      openDialog("HeroStore");
    else
      openDialog("CabinetHeroStore", duty);
    if (DialogList::spec(isArmy ? "HeroStore" : "CabinetHeroStore")) leave();             // he stays while it is still to come
  });
}
void HeroCard::showLocked(const std::string& why) const {
  showAsEmpty(why, false);
  card["plus"].hide();
  card["pnl_empty"].onTap([] {});
}
void HeroCard::showAsEmpty(const std::string& text, bool isOpen) const {
  card["pnl_hero"].hide();
  card["pnl_empty"].show();
  card["place"].picture(isOpen ? "ui_hp/button/btn_053.png" : "ui_hp/button/btn_055.png");
  card["text"].text(text).color(isOpen ? kFree : kLocked);
}
