/*
 * Turns a shortage into a question that leads to where more can be had. remedy() chooses the way
 * by item id, while checkRes() and checkSoldierNum() test first and return whether the caller may
 * go on. The Source travels with the choice: the openers pack its screen, building, way and
 * details into dialog arguments, and readSource() unpacks them. Questions are asked on the
 * session's scope, kept in my together with the levies left.
 */
#include "game/items/remedy.h"

#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/player_events.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/ui/managers.h"

namespace {

// taxCount comes in through Uinfo::setTaxCount() and decides whether remedyResource() offers a
// levy.
struct State {
  Scope& session;
  int taxCount = 0;
};
SessionState<State> my;

Question offer(const Runs& text, const char* yes, const char* no = nullptr) { return {.text = text, .yes = yes, .no = no, .by = Asks::Wood}; }

void offerGold(int64_t page) {                             // of the shop; 0: the first
  yesno(my->session, offer(runs("主公，您的元宝不足！\n|是否前往充值？"), "前往充值"), [page] { openCharge(page); });
}

// The page of the shop depends on what the gold is for. Without words for that nothing is asked of
// the server, and a refusal ends the same way: on page 0, the first.
void remedyGold(const Source& source) {
  const std::string wish = getResourceDetailInfo(source);
  if (wish.empty()) return offerGold(0);
  ask(my->session, Request("getPayNavigationId", wish).refused([](const Reply&) { offerGold(0); }),
      [](const Reply& reply) { offerGold(reply.el(2).whole()); });
}

// Dialogs where something is bought take the source as two arguments, each with its details when there are some.
Json screenOf(const Source& source) { return source.building ? Json(fmt::format("{}|{}", source.screen, source.building)) : Json(source.screen); }
Json wayOf(const Source& source) { return source.more.empty() ? Json(source.way) : Json::array({source.way, source.more}); }
// An empty callback becomes a null argument instead of being left out, so those after it keep
// their positions.
Arg thenOf(const Source& source) { return source.then ? Arg(source.then) : Arg(Json()); }

void remedyResource(int item, const Source& source) {
  const Runs text = runs("{1}不足，是否通过下面途径前往获取？", {}, {ConfigData::getItemName(item)}, 22);
  // The levy is named as second choice only while some are left.
  yesno(
      my->session, offer(text, "前往购买", my->taxCount > 0 ? "前往征收" : nullptr),
      [item, source] { openShop(Shelf::OFFERS, source, Json::map({{"type", "res"}, {"id", item}})); },
      [source] { openDialog("Office", Json(), thenOf(source)); });
}

// The answer comes after this function has returned, so both ways hold copies of what they need.
void remedySoldiers(int troop, const Source& source) {
  const std::string name = MILITARY_NAME(troop);
  const auto shop = [source] {
    // Closing comes first; the other way round the shop would be closed as well.
    DialogManager.closeAllDialog();
    openShop(Shelf::LAST_SEEN, source);
  };
  const auto barracks = [troop] {
    DialogManager.closeAllDialog();
    EventCenter::dispatchEvent(EventName::ENTER_BUILDING, barracksOf(troop));
  };
  // Where the shop sells this troop, it is the first choice and the barracks the second; otherwise
  // the barracks move up and are the only one.
  if (SoldierOperate::isForceEmployOffered(troop))
    yesno(my->session, offer(runs("主公，您的{1}不足！\n|VIP商店可以购买{2}", {}, {name, name}), "前往购买", "前往招募"), shop, barracks);
  else
    yesno(my->session, offer(runs("主公，您的{1}不足！\n|兵营中可以招募士兵", {}, {name}), "前往招募"), barracks);
}

void remedyPrestige() {
  const Question question{.text = runs("主公，您的威望不足！\n|VIP商店可以购买威望"), .yes = "前往购买", .no = "前往建设"};
  yesno(
      my->session, question,
      [] {
        DialogManager.closeAllDialog();
        openShop(Shelf::OFFERS);
      },
      [] {
        DialogManager.closeAllDialog();
        openDialog("StateManager", "build");
      });
}

}  // namespace

// The reverse of screenOf() and wayOf(): "3|12" gives screen 3 and building 12. A way with details
// arrives as an array of way and more, a bare one as a plain value of size 0. item and then aren't
// carried and keep their defaults.
Source readSource(const Json& screen, const Json& way) {
  const auto [place, building] = numbers<2>(screen.text(), '|');
  const Json reason = way.size() > 0 ? way.el(1) : way;
  return {.screen = asInt(place), .building = asInt(building), .way = reason.as<int>(), .more = way.el(2).text()};
}

void openCharge(int64_t page) { openDialog("VIP", 0, "Charge", Json(), page); }
void openShop(Shelf::Id shelf, const Source& source, const Json& goods) {
  // LAST_SEEN is 0 and goes as null, not as a number.
  openDialog("Shop", shelf ? Json(shelf) : Json(), thenOf(source), goods, screenOf(source), wayOf(source));
}
void openGetResource(int item, const Source& source) { openDialog("GetResource", item, thenOf(source), screenOf(source), wayOf(source)); }

// Both ranges include their ends, so 1001 and 1304 are supplied and 1305 isn't. The first relies
// on the resource ids lying together from SILVER to IRON.
bool isSupplied(int item) {
  constexpr int kFirstMaterial = 1001, kLastMaterial = 1304;
  return (item >= SILVER && item <= IRON) || (item >= kFirstMaterial && item <= kLastMaterial);
}

void remedy(const Item& missing, const Source& source) {
  if (missing.id == GOLD) return remedyGold(source);
  if (missing.id == PRESTIGE) return remedyPrestige();
  if (missing.id == STAMINA) return PlayerInfo::buyTili(my->session);
  if (missing.id >= SILVER && missing.id <= IRON) return remedyResource(missing.id, source);
  if (const int troop = troopOfItem(missing.id)) return remedySoldiers(troop, source);
  const std::string name = ConfigData::getItemName(missing.id);
  // Resources have returned above, so of what is left only the materials get a question; the rest
  // are just told as missing.
  if (!isSupplied(missing.id)) return tell(Tell::Window, runs("材料不足：{1}x{2}", {}, {name, missing.count}));
  yesno(my->session, {.text = runs("所需{1}不足，是否前往获取？", {}, {name}), .yes = "获取"},
        [item = missing.id, source] { openGetResource(item, source); });
}

OnReply remedyOf(int element, Fn then) {
  // then is moved into the handler, which outlives this call. An item id of 0 means that the reply
  // names no lack, and nothing is shown.
  return [element, then = std::move(then)](const Reply& reply) {
    if (const int item = PropertyInfo::findLackResItemId(reply.el(element).text())) remedy({item}, {.then = then});
  };
}

// kOthers, isSupplied() and troopOfItem() mirror the branches of remedy(); a new branch there has
// to be added here too. An empty cost is within reach.
bool isWithinReach(const Items& cost) {
  constexpr int kOthers[] = {GOLD, PRESTIGE, STAMINA};
  return std::ranges::all_of(cost, [&](const Item& item) {
    return getItemNum(item.id) >= item.count || isSupplied(item.id) || std::ranges::count(kOthers, item.id) > 0 || troopOfItem(item.id);
  });
}

// Only the first item that is short gets its remedy, so several are met one after another.
bool checkRes(const Items& cost, const Source& source) {
  const std::optional<Item> missing = firstShort(cost);
  if (missing) remedy(*missing, source);
  return !missing;
}

bool checkSoldierNum(int troop, int64_t count, const Source& source) {
  // Any soldier at all is enough: a count of 500 passes with 1 at hand and fails with 0. A count
  // of 0 or less passes unasked.
  if (count <= 0 || SoldierOperate::getSoldierNum(troop) != 0) return true;
  remedySoldiers(troop, source);
  return false;
}

int Uinfo::getTaxCount() { return my->taxCount; }
void Uinfo::setTaxCount(int count) { my->taxCount = count; }
