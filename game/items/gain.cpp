#include "game/items/gain.h"

#include <span>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/flow.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/bag_room.h"
#include "game/items/gear.h"
#include "game/items/item_flights.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/player/wall.h"
#include "game/player/worn.h"
#include "game/ui/managers.h"

namespace {

using namespace InfoType;

constexpr int kHeroToken = 11017, kWallRepair = 46, kAutoBuild = 23, kUserBuff = 500, kStarDust = 902, kPeace = 15, kVipTime = 16, kInvitation = 290;

// What these bring the server books itself, so that has to be fetched again.
const std::pair<InfoType::Id, std::vector<int>> kEffects[] = {
    {PLAYER, {LORD_EXP, VIP_EXP, kPeace, kVipTime, 40, 63}},   // the last two are points, of friends and of offices
    {USER_CONST_FUNC, {25, 31, 32, 33, 34, 35, 36}},           // permits
    {BUFF_USER, {44, 45, 47, 48}},                             // flags and drums
    {ITEM, {kStarDust}},
    {PRODUCE_TEAM, {56}},                                      // hourglasses
    {BUILDING_TEAM, {57}}};
// Pieces have a number each, by which they are worn and sold. Where a reward doesn't bring it, all of their kind are fetched.
const std::pair<InfoType::Id, std::vector<int>> kPieces[] = {
    {BAG, {EQUIPMENT}}, {SEASONTREASURE, {TREASURE}}, {CAP_SEASONTREASURE, {TREASURE}}, {ALL_HERO_BOOKS, {BOOK}}, {HERO_STAR, {JEWEL}}};
bool hasNumber(const Item& piece) {
  const Json record = piece.record.el(1) ? piece.record.el(1) : piece.record;               // jewels come as a list
  return record["ue_id"] || record["umb_id"] || record["uhsid"];
}
constexpr int kPlayerOnly = 16;                            // of what is spent only these up to here touch the player's record

bool isLadyToken(int item) { return ItemKind::of(item).isLadyToken(); }

void bookCount(int item, int64_t change) {
  Json& counts = changing(ITEM);
  const int64_t count = plus(counts.el(item).whole(), change);
  const std::string field = std::to_string(item);
  if (count > 0)
    counts.set(field, count);
  else
    counts.remove(field);
}

// A piece in the bag, by the number that tells it from others of its make, and the place that it takes there.
void bookPiece(InfoType::Id bag, InfoType::Id capacity, const Item& item, int sign) {
  const int64_t before = kept(bag).size();
  if (sign > 0)
    changing(bag).add(item.record);
  else
    rows::remove(changing(bag), Gear::kUid, item.record ? Gear{item.record}.uid() : item.count);
  const int64_t used = BagRoom{kept(capacity)}.used();
  if (kept(capacity)) changing(capacity).set("usedCell", plus(used, kept(bag).size() - before));
}

void bookHeroExp(const Training& gain) {
  Json row = HeroOperate::getHeroByHid(gain.hero()).row;
  if (!row) return;
  row.set("h_lv", gain.after());
  row.set("h_exp", gain.pointsAfter());
  row.set("h_max_exp", ConfigData::row("lv_hero", Hero{row}.quality(), gain.after())["hero_exp"]);
  HeroOperate::replaceOneHero(row);
}

void bookPrestige(int64_t change) { changing(PLAYER).set("uface", plus(kept(PLAYER)["uface"].whole(), change)); }

void bookSoldiers(int troop, int64_t change) {
  SoldierOperate::setSoldierNum(troop, plus(std::max<int64_t>(0, SoldierOperate::getSoldierNum(troop)), change));
}

// Kinds that are booked alike whether they come or go.
bool dealCommonItem(const Item& item, Uinfo::AddOrCost sign) {
  const int64_t change = times(item.count, sign);
  if (const int troop = troopOfItem(item.id)) {
    bookSoldiers(troop, change);
    return true;
  }
  if (item.id < GOLD) {
    PropertyInfo::addResInfoByType(item.id, change);
    return true;
  }
  switch (item.id) {
    case GOLD: Uinfo::setGold(item.count, sign, Uinfo::kSilently); return true;
    case HERO_EXP: bookHeroExp({item.record}); return true;
    case STAMINA: PlayerInfo::addTili(change); return true;
    case PRESTIGE: bookPrestige(change); return true;
    case EQUIPMENT: bookPiece(BAG, CAP_EQUIP, item, sign); return true;
    case TREASURE: bookPiece(SEASONTREASURE, CAP_SEASONTREASURE, item, sign); return true;
    case BOOK:
      if (sign > 0)
        Uinfo::addBook(item.record);
      else
        Uinfo::removeBook(item.record);
      return true;
    default: return false;
  }
}

void refetchSons(int father) {
  if (father) refetch(session(), {{HERO_SON, father}});
}

void addHero(const Item& item) {
  const int hero = asInt(item.row());
  if (item.record)
    HeroOperate::addNewHero(item.record);
  else
    HeroOperate::refreshOneHeroFromServer(hero);
  refetchSons(ConfigData::getFatherHidBySon(hero));
}

void addLady(const Item& item) {
  if (item.record)
    FemaleHeroOperate::updateFemaleHeroInfo(item.record);
  else
    refetch(session(), {FEMALE_HERO});
  refetchSons(ConfigData::getFatherHidByDaughter(asInt(item.row())));
  EventCenter::dispatchEvent(EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE, Json::map({{"female_new_info", kept(FEMALE_HERO)}}));
  EventCenter::dispatchEvent(EventName::GET_FEMALE_HERO_PIECE);
}

// Together at the end, and each only once.
class Refetches {
 public:
  bool note(int item) { return noteIn(kEffects, item); }
  bool notePiece(const Item& item) { return !hasNumber(item) && noteIn(kPieces, item.id); }
  void run(bool quietly) const {
    for (const InfoType::Id kind : kinds) refetch(session(), {kind == PLAYER && quietly ? Info(PLAYER, false) : Info(kind)});
  }

 private:
  bool noteIn(std::span<const std::pair<InfoType::Id, std::vector<int>>> table, int item) {
    bool found = false;
    for (const auto& [kind, items] : table) {
      if (!std::ranges::count(items, item)) continue;
      if (!std::ranges::count(kinds, kind)) kinds.push_back(kind);
      found = true;
    }
    return found;
  }
  std::vector<InfoType::Id> kinds;
};

void add(const Item& item) {
  switch (item.id) {
    case CITY_SKIN:
    case kInvitation: return;
    case JEWEL: return HeroStarInfo::add(item.record, {.asNew = true});
    case PORTRAIT: return rows::put(changing(USER_PHOTO), "uphoto", Json::map({{"uphoto", item.count}}));
    case HERO_CARD: return addHero(item);
    case LADY_CARD: return addLady(item);
    case kAutoBuild: return EventCenter::dispatchEvent(EventName::AUTO_BUILDING);
    case kWallRepair: return UinfoInterface::checkWall();
    default: return isLadyToken(item.id) ? FemaleHeroOperate::addFemalePieceByItemId(item.id, item.count) : bookCount(item.id, item.count);
  }
}

// Pieces and rows are told one by one, experience and tokens by the hero they are for.
bool joins(const Item& item, const Item& other) {
  if (item.id != other.id || item.isRow() || item.id == TREASURE || item.id == kUserBuff) return false;
  const char* const hero = item.id == HERO_EXP ? "h_id" : "hid";
  return item.record[hero].whole() == other.record[hero].whole();
}

Items merged(const Items& items) {
  Items all;
  for (const Item& item : items) {
    const auto same = std::ranges::find_if(all, [&](const Item& other) { return joins(item, other); });
    if (same == all.end())
      all.push_back(item);
    else if (item.id == HERO_EXP)
      same->record.set("exp", Training{same->record}.points() + Training{item.record}.points());
    else
      same->count = plus(same->count, item.count);
  }
  return all;
}

// Whoever joins the player has a window of his own, one after the other.
void showNewHeroes(const Items& items) {
  std::vector<Step> windows;
  for (const Item& item : merged(items)) {
    const bool isKnown = item.id == kHeroToken && item.record["hid"].whole() > 0;           // he was there already
    if (!isKnown && (item.id != HERO_CARD || !item.record)) continue;
    const Json hero = isKnown ? item.record["hid"] : Json(item.row()), orders = isKnown ? Json(item.count) : Json();
    windows.push_back([=](const Fn& done) { openDialog("GetNewHero", hero, orders, done); });
  }
  play(session(), std::move(windows));
}
void showNews(const Items& items) {
  showNewHeroes(items);
  for (const Item& item : items)
    if (item.id == VIP_EXP) openDialog("VIP", item.count);
}

// Who she is, and whether he didn't have her before: that can only be told before she is booked.
std::vector<std::pair<int, bool>> ladiesIn(const Items& items) {
  std::vector<std::pair<int, bool>> all;
  for (const Item& item : items)
    if (const int lady = item.id == LADY_CARD ? asInt(item.row()) : 0) all.emplace_back(lady, !FemaleHeroOperate::getFemaleHeroInfoById(lady));
  return all;
}

// Lines of the notice.
struct Line {
  int item;
  const char* text;                                        // of its name
};
constexpr Line kLines[] = {{HERO_CARD, "获得武将:{1}"},       {LADY_CARD, "获得女将:{1}"},        {BOOK, "获得兵书:{1}"},
                           {SEASON_FLAG, "获得城池旗帜:{1}"}, {SEASON_FRAME, "获得赛季称号:{1}"}, {PORTRAIT, "获得{1}"},
                           {CHAT_BUBBLE, "获得{1}"}};

Runs jewelLine(const Item& item) {
  const ItemView view = getItemInfo(item);
  const Color color = DarkWindowTxtColorByQua[view.quality];
  Runs line = runs("获得将星:|{1}", {DarkWindowTxtColor::GREEN, color}, {view.name});
  if (item.record.el(1)) line.push_back(RTE(fmt::format("x{}", item.record.size()), 25, color));
  return line;
}

Json readable(int64_t count) {                             // in groups of three, where it takes them
  constexpr int64_t kShort = 10'000;
  return count < kShort ? Json(count) : Json(countText(count));
}

Runs lineOf(const Item& item, GainNotice notice) {
  const auto say = [](const char* text, std::initializer_list<Json> values) { return runs(text, {DarkWindowTxtColor::GREEN}, values); };
  if (const auto line = std::ranges::find(kLines, item.id, &Line::item); line != std::end(kLines))
    return item.id == HERO_CARD && item.record ? Runs() : say(line->text, {getItemInfo(item).name});
  switch (item.id) {
    case HERO_EXP: {
      const int64_t exp = Training{item.record}.points();
      return exp > 0 ? say("{1}经验值+{2}", {ConfigData::getHeroName(Training{item.record}.hero()), readable(exp)}) : Runs();
    }
    case EQUIPMENT: return say("获得：{1}*{2}", {getItemInfo(item).name, 1});
    case TREASURE: {
      const Json& piece = item.record;
      Json kind = item.count;
      if (piece["tid"]) kind = piece["tid"];
      if (piece["e_id"]) kind = piece["e_id"];
      return say("获得：{1}*{2}", {ConfigData::row("season_talisman", kind.whole())["name"], 1});
    }
    case CITY_SKIN: return say("获得城池皮肤:{1}", {ConfigData::row("city_skin", item.row())["name"]});
    case HERO_SKIN: return item.count ? say("获得{1}:{2}", {ConfigData::getItemName(item.id), getItemInfo(item).name}) : Runs();
    case kUserBuff: return say("道具{1}效果已生效", {ConfigData::row("buff_user", item.count)["desc"]});
    case JEWEL: return jewelLine(item);
    default: break;
  }
  const Json row = ConfigData::find("item", item.id);
  if (!row || item.count == 0 || (item.id == LORD_EXP && !notice.showexp) || (item.id == kHeroToken && item.record["hid"].whole() > 0)) return {};
  if (item.id == kPeace || item.id == kVipTime) return say("{1}+{2}", {row["name"], timeText(item.count, TimeText::Words)});
  return say(item.id == LORD_EXP ? "{1}+{2}" : "获得：{1}*{2}", {row["name"], readable(item.count)});
}

void showLines(const Items& items, GainNotice notice = {}) {
  Runs all;
  bool hasBuff = false;
  for (const Item& item : merged(items)) {
    if (item.id == kUserBuff && std::exchange(hasBuff, true)) continue;
    const Runs line = lineOf(item, notice);
    if (!line.empty() && !all.empty()) all.push_back(RTE("\n"));
    all = std::move(all) + line;
  }
  if (hasBuff) EventCenter::dispatchEvent(EventName::PLAYER_BUFFADD);
  if (!all.empty()) tell(Tell::Toast, all);
}

void announce(const Items& items, Show how) {
  const Json list = rewardList(items);
  switch (how) {
    case Show::None:
    case Show::News: return;
    case Show::Toast: return showLines(items);
    case Show::Toasts: return MessageManager::showItemsGet(items);
    case Show::Window: return DialogManager.showDialog("RewardWindow", list);
    case Show::Toy: return DialogManager.showDialog("when_getNewToys", list);
    case Show::Toys: return DialogManager.showDialog("when_getNewToys2", list, 4, true, true);
    case Show::Fly: return MessageManager::showItemMoveBulk(items);
  }
}

const Loads listening{Loads::START, [] {
                        onDecoded(session(), EventName::ITEMS_UPDATE, [](const Json& items) { addItems(getRewardTable(items), Show::News); });
                        session().on(EventName::BE_BROTHER_REWARD_PUSH, [](const Json& rewards) { addItems(getRewardTable(rewards), Show::Window); });
                        session().on(EventName::GET_SYS_STAGING_DATA, [](const Json&) { UinfoInterface::getSysStagingData(); });
                      }};

}  // namespace

void addItems(const Items& items, Show how) {
  Refetches refetches;
  const auto ladies = ladiesIn(items);
  for (const Item& item : items) {
    if (refetches.notePiece(item) || dealCommonItem(item, Uinfo::Add) || refetches.note(item.id)) continue;
    if (item.id == HERO_SKIN) {
      if (HeroOperate::addSkin(asInt(item.count))) refetches.note(LORD_EXP);
    } else {
      add(item);
    }
  }
  refetches.run(how == Show::None);
  if (how != Show::None) {
    showNews(items);
    for (const auto& [lady, isNew] : ladies) openDialog("GetNewFemaleHero", lady, isNew);
  }
  if (!items.empty()) announce(items, how);
}

void reduceItems(const Items& items) {
  Refetches refetches;
  for (const Item& item : items) {
    if (dealCommonItem(item, Uinfo::Cost) || (item.id <= kPlayerOnly && refetches.note(item.id))) continue;
    if (isLadyToken(item.id))
      FemaleHeroOperate::reduceFemalePieceByItemId(item.id, item.count);
    else
      bookCount(item.id, -item.count);
  }
  refetches.run(false);
}

void showAddItemsMessage(const Items& items, GainNotice notice) {
  showNewHeroes(items);
  showLines(items, notice);
}

OnReply gained(int element, Show how) {
  return [=](const Reply& reply) { addItems(getRewardTable(reply.el(element)), how); };
}
OnReply spent(int element) {
  return [=](const Reply& reply) { reduceItems(getRewardTable(reply.el(element))); };
}
OnReply spent(Items cost) {
  return [cost = std::move(cost)](const Reply&) { reduceItems(cost); };
}
OnReply spentOf(int item, int element) {
  return [=](const Reply& reply) { reduceItems({{item, reply.el(element).whole()}}); };
}

void UinfoInterface::getSysStagingData() {
  constexpr int kGiftPack = 3, kFirst = 101;
  static constexpr const char* kNames[] = {"新手礼包", "升级礼包", "绿甲礼包", "绿符礼包", "绿盔礼包", "绿印礼包", "成长礼包", "讨伐礼包"};
  ask(session(), Request("getSysStagingData").wait(Wait::Box).tell(Tell::Silent), [](const Reply& reply) {
    Items all;
    for (const Json& each : reply.el(2)) {
      if (each["type"].whole() != kGiftPack) continue;
      const int64_t pack = each["info"].whole() - kFirst;
      if (pack >= 0 && pack < std::ssize(kNames)) tell(Tell::Toast, runs("获得{1}", {}, {tr(kNames[pack])}));
      for (const Item& item : getRewardTable(each["reward"])) all.push_back(item);
    }
    if (!all.empty()) UICommon::Ani_GetItem(all);
  });
}
