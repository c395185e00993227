/*
 * Tells the player what he lacks and offers ways to get it. The check functions return true when
 * there is enough; otherwise they open the offer themselves and return false, so a caller only has
 * to stop. remedy picks the offer by the range the item number falls in. The tax count, set from
 * elsewhere and kept with the session, decides whether the offer for resources has a second way.
 */
#include "game/player/remedy.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/not_built.h"
#include "game/core/session.h"
#include "game/player/PlayerInfo.h"
#include "game/player/SoldierOperate.h"
#include "game/player/Uinfo.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  int taxCount = 0;
};
SessionState<State> my;

Question offer(const Runs& text, const char* yes, const char* no = nullptr) { return {.text = text, .yes = yes, .no = no, .by = Asks::Wood}; }

void offerGold() {
  yesno(my->session, offer(runs("主公，您的元宝不足！\n|是否前往充值？"), "前往充值"), [] { notBuilt("VIP"); });
}

// The offer waits for the request to end, but its outcome is ignored: a failure must not keep the
// player from the window. Without a text for the source nothing is asked.
void remedyGold(const Source& source) {
  const std::string wish = getResourceDetailInfo(source);
  if (wish.empty()) return offerGold();
  ask(my->session, Request("getPayNavigationId", wish).tell(Tell::Silent).ended([](bool) { offerGold(); }));
}

void remedyResource(int item) {
  const Runs text = runs("{1}不足，是否通过下面途径前往获取？", {}, {ConfigData::getItemName(item)}, 22);
  // A null label goes with a tax count of 0 or less.
  yesno(my->session, offer(text, "前往购买", my->taxCount > 0 ? "前往征收" : nullptr), [] { notBuilt("Shop"); }, [] { notBuilt("Office"); });
}

void remedySoldiers(int troop) {
  const std::string name = MILITARY_NAME(troop);
  const auto shop = [] {
    DialogManager.closeAllDialog();
    notBuilt("Shop");
  };
  const auto barracks = [troop] {
    constexpr int kBarracks = 20;                          // their numbers are those of the troops and so much more
    DialogManager.closeAllDialog();
    // Troop 2 enters building 22. The dialogs are closed first.
    EventCenter::dispatchEvent(EventName::ENTER_BUILDING, kBarracks + troop);
  };
  // The handlers follow the order of the labels. Where the shop is not offered, the barracks move
  // from the second label to the first.
  if (SoldierOperate::isEnableForceEmploy(troop))
    yesno(my->session, offer(runs("主公，您的{1}不足！\n|VIP商店可以购买{2}", {}, {name, name}), "前往购买", "前往招募"), shop, barracks);
  else
    yesno(my->session, offer(runs("主公，您的{1}不足！\n|兵营中可以招募士兵", {}, {name}), "前往招募"), barracks);
}

}  // namespace

void remedy(const Item& missing, const Source& source) {
  constexpr int kFirstMaterial = 1001, kLastMaterial = 1304, kSoldiers = 300;
  // Gold and stamina have their own ways and return before the ranges below are looked at.
  if (missing.id == GOLD) return remedyGold(source);
  if (missing.id == STAMINA) return PlayerInfo::buyTili(my->session);
  if (missing.id >= SILVER && missing.id <= IRON) return remedyResource(missing.id);
  // Soldiers are items numbered from 301, so 302 is troop 2; 300 itself is none.
  if (missing.id > kSoldiers && missing.id <= kSoldiers + SoldierType::RIDER) return remedySoldiers(missing.id - kSoldiers);
  const std::string name = ConfigData::getItemName(missing.id);
  // Anything else outside 1001 to 1304 only gets a message with its name and count.
  if (missing.id < kFirstMaterial || missing.id > kLastMaterial) return tell(Tell::Window, runs("材料不足：{1}x{2}", {}, {name, missing.count}));
  yesno(my->session, {.text = runs("所需{1}不足，是否前往获取？", {}, {name}), .yes = "获取"}, [] { notBuilt("GetResource"); });
}

// Makes a handler for a reply whose given element is a cost such as "1|500,2|80". The check runs
// against the amounts at the time of the reply, and if none of the four resources is short,
// nothing opens.
OnReply remedyOf(int element) {
  return [element](const Reply& reply) {
    if (const int item = PropertyInfo::findLackResItemId(reply.el(element).text())) remedy({item});
  };
}

// Only the first item that is short is offered, even if several are.
bool checkRes(const Items& cost, const Source& source) {
  const std::optional<Item> missing = firstShort(cost);
  if (missing) remedy(*missing, source);
  return !missing;
}

bool checkSoldierNum(int troop, int64_t count) {
  // A count of 0 or less needs no soldiers and passes.
  if (count <= 0 || SoldierOperate::getSoldierNum(troop) != 0) return true;
  remedySoldiers(troop);
  return false;
}

int Uinfo::getTaxCount() { return my->taxCount; }
void Uinfo::setTaxCount(int count) { my->taxCount = count; }
