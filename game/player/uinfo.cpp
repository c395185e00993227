#include "game/player/uinfo.h"

#include <set>
#include <unordered_map>

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_info.h"
#include "game/player/refetch.h"

namespace {

struct State {
  Scope& session;
  std::unordered_map<std::string_view, Json> infos{};
  std::set<std::string_view> changed{};                    // in this update
  Uinfo::Switches switches{};
  int64_t timeZone = 0;
};
SessionState<State> my;

// Kinds that one hero has and all heroes have are kept together.
InfoType::Id placeOf(InfoType::Id type) {
  if (type == InfoType::AllEQUIP) return InfoType::EQUIP;
  if (type == InfoType::ALLHEROSEASONTREASURE) return InfoType::HEROSEASONTREASURE;
  if (type == InfoType::ALL_HERO_BOOKS) return InfoType::HERO_BOOK;
  return type;
}

const Json& player() { return kept(InfoType::PLAYER); }
const User::Keeper keeper{[] { return player(); }, [] { refetch(session(), {InfoType::PLAYER}); }};
void setPlayer(std::string_view field, Json value) { changing(InfoType::PLAYER).set(field, std::move(value)); }

void setItems(const Reply& reply, const Json&) {
  Json counts = Json::map();
  for (const Json& item : reply.el(2))                     // what is used up is named, too
    if (item["count"].whole() > 0) counts.set(std::to_string(item["itemid"].whole()), item["count"].whole());
  changing(InfoType::ITEM) = counts;
}
const Getters entry{{.type = InfoType::ITEM, .question = asks("getItemsInfo"), .store = setItems, .parts = {InfoType::CAP_ITEM, InfoType::ITEM}},
                    {.type = InfoType::CAP_ITEM, .question = asks("getBagInfo", 2)},
                    {.type = InfoType::EXT_ITEMS, .question = asks("getExtItemsInfo")}};

}  // namespace

const Json& kept(InfoType::Id type) { return my->infos[placeOf(type).name]; }

Json& changing(InfoType::Id type) {
  const std::string_view place = placeOf(type).name;
  if (my->changed.insert(place).second)
    my->session.after(0, [place] {
      my->changed.erase(place);
      EventCenter::dispatchEvent(EventName::INFO_CHANGED, place);
    });
  return my->infos[place];
}

Json Uinfo::getInfoFromLocal(InfoType::Id type, const Json& of) {
  const Json& info = kept(type);
  if (type == InfoType::RESOURCE_BUILDING && of) return PropertyInfo::getResBuildingInfoByPos(of.as<int>());
  if (type == InfoType::EQUIP || type == InfoType::HEROSEASONTREASURE || type == InfoType::HERO_BOOK || type == InfoType::HERO_SON)
    return of ? info.el(of.whole()) : info;
  return info;
}

Json Uinfo::getCastleId() { return player()["castle_id"]; }
std::string Uinfo::getPlayerName() { return Profile{player()}.name(); }
void Uinfo::setName(std::string_view name) { setPlayer("uname", name), updatePlayerInfo(false, false); }
void Uinfo::setPhoto(int photo) { setPlayer("uphoto", photo), updatePlayerInfo(false, false); }
int Uinfo::getPlayerLv() { return Profile{player()}.level(); }
int Uinfo::getUserVip() { return Profile{player()}.vip(); }
int Uinfo::getOfficeLv() { return Profile{player()}.office(); }
int Uinfo::getUState() { return Profile{player()}.state(); }
int Uinfo::getPchief() { return player()["uchief"].as<int>(); }
int Uinfo::getMissionId() { return std::max(0, player()["mission"]["umid"].as<int>() - 1); }
int64_t Uinfo::getProtectTs() { return player()["protect_ts"].whole(); }
void Uinfo::setProtectTs(int64_t ts) { setPlayer("protect_ts", ts); }

void Uinfo::updatePlayerInfo(bool showGoldChange, bool showExpAndLvChange) {
  EventCenter::dispatchEvent(EventName::PLAYER_INFO_UPDATED,
                             Json::map({{"info", player()}, {"showGoldChange", showGoldChange}, {"showExpAndLvChange", showExpAndLvChange}}));
}

void Uinfo::setGold(int64_t value, int addOrCost, bool showGoldChange, bool showExpAndLvChange) {
  setPlayer("ugold", std::max<int64_t>(0, plus(Profile{player()}.gold(), value * addOrCost)));
  updatePlayerInfo(showGoldChange, showExpAndLvChange);
}

int64_t getItemNum(int item) {
  if (const Json held = kept(InfoType::ITEM).el(item)) return held.whole();
  switch (item) {
    case GOLD: return Profile{player()}.gold();
    case STAMINA: return PlayerInfo::getTili();
    case PRESTIGE: return player()["uface"].whole();
    default: return PropertyInfo::getResInfoByType(item);
  }
}

void Uinfo::getItemNumByServer(Scope& scope, int item, std::function<void(int64_t count)> then) {
  const auto keep = [item](const Reply& reply) {
    const int64_t count = reply.el(2).whole();
    Json& items = changing(InfoType::ITEM);
    if (items.el(item)) return items.set(std::to_string(item), count);
    if (item == GOLD) return setPlayer("ugold", count), updatePlayerInfo(false, false);
    if (item == STAMINA) return PlayerInfo::setTili(count);
    if (item == PRESTIGE) return setPlayer("uface", count);
    PropertyInfo::setResInfoByType(item, count);
  };
  ask(scope, Request("getItemCount", item).wait(Wait::Box).store(keep), [then = std::move(then)](const Reply& reply) {
    if (then) then(reply.el(2).whole());
  });
}

namespace {
Json extItem(std::string_view item) {
  for (const Json& each : kept(InfoType::EXT_ITEMS))
    if (each["item"].text() == item) return each;
  return {};
}
}  // namespace

int64_t Uinfo::getExtItemNum(std::string_view item) { return extItem(item)["count"].whole(); }

void Uinfo::setExtItemNum(std::string_view item, int64_t count) {
  Json all = Json::array();
  for (const Json& each : kept(InfoType::EXT_ITEMS))
    if (each["item"].text() != item) all.add(each);
  all.add(Json::map({{"item", item}, {"count", count}}));
  changing(InfoType::EXT_ITEMS) = all;
}

Json Uinfo::getBinfoByPos(int pos) {
  const Json field = pos >= 100 ? PropertyInfo::getResBuildingInfoByPos(pos) : Json();
  return field ? field : PropertyInfo::getBuildingInfoByPos(pos);
}

Json Uinfo::getPortrait(int64_t photo) { return rows::find(kept(InfoType::PHOTO_EX), "photo", photo); }

Json Uinfo::getBubble(int64_t bubble) {
  constexpr const char* kNotes[] = {"普通气泡", "一球成名气泡，名将足球活动获得", "周年庆聊天气泡", "圣诞聊天气泡", "春节聊天气泡", "二周年聊天气泡"};
  if (bubble < 0 || bubble >= std::ssize(kNotes)) return {};
  return Json::map({{"bubble", bubble}, {"note", tr(kNotes[bubble])}});
}

void Uinfo::setAllBookOldStatus() {
  Json all = kept(InfoType::HERO_BOOK);
  for (const std::string& hero : all.fields()) {
    Json books = all[hero];
    for (const std::string& slot : books.fields())
      if (Json book = books[slot]; book["new"]) book.remove("new"), books.set(slot, book);
    all.set(hero, books);
  }
  changing(InfoType::HERO_BOOK) = all;
}

void Uinfo::setMilitarySoldierBuff(Json list) { changing(InfoType::BUFF_SOLDIER_MILITARY) = std::move(list); }
void Uinfo::setMunitionSoldierBuff(Json list) { changing(InfoType::BUFF_SOLDIER_MUNITION) = std::move(list); }

Runs Uinfo::getMillitarySoldierBuffAdd() {
  constexpr std::pair<int, int> kPercent[] = {{313, 50}, {314, 50}, {315, 100}, {316, 150}, {317, 200}, {318, 300}};
  namespace Light = LightWindowTxtColor;
  Runs text;
  for (const Json& buff : kept(InfoType::BUFF_SOLDIER_MILITARY)) {
    const auto percent = std::ranges::find(kPercent, buff["type"].as<int>(), &std::pair<int, int>::first);
    if (percent == std::end(kPercent)) continue;
    const std::string left = timeText(buff["ts"].whole() - getSvcTime(), TimeText::LongClock);
    text = runs("每分钟募兵数量|+{1}%|  持续时间|{2}", {Light::CUSTOM, Light::GREEN, Light::CUSTOM, Light::GREEN}, {percent->second, left}, 30);
  }
  return text;
}

void Uinfo::synchronizate_StateIndependenceGuideStep(Scope& scope) {
  ask(scope, Request("updateIndependentStateGuideStep").store([](const Reply& reply) {
    Json& info = changing(InfoType::STATEINDEPENDENCE);
    info.set("guide_step", reply.el(2).whole());
    if (reply.el(2).whole() >= 1) info.set("state_independent", 1);
  }));
}

Uinfo::Switches& Uinfo::FUNCTION_ENABLE() { return my->switches; }

Json Uinfo::getActivityInfo(int aid) { return rows::find(kept(InfoType::ACTIVITY), "aid", aid); }

bool Uinfo::checkActIsOpen(int aid) {
  const Json activity = getActivityInfo(aid);
  return activity && (activity["isPre"].whole() != 1 || activity["startts"].whole() < getSvcTime());
}

bool Uinfo::isActivityOn(int aid) {
  const Json activity = getActivityInfo(aid);
  return activity && activity["startts"].whole() <= getSvcTime() && getSvcTime() <= activity["endts"].whole();
}

std::vector<Uinfo::Loot> Uinfo::getMonstLoot(int landType, int level) {
  // clang-format off
  struct Known { int landType, from, to; std::vector<int> items; };
  static const Known all[] = {
      {201, 1, 5, {1, 2}}, {201, 6, 6, {1, 2, 2001, 2002}}, {201, 7, 7, {1, 2, 2001, 2005}}, {201, 8, 8, {1, 2, 2002, 2003}},
      {201, 9, 9, {1, 2, 2005, 2006}}, {201, 10, 10, {1, 2, 2003, 2004}}, {201, 11, 11, {1, 2, 2007, 2008}}, {201, 12, 12, {1, 2, 2007, 2011}},
      {201, 13, 13, {1, 2, 2008, 2009}}, {201, 14, 14, {1, 2, 2011, 2012}}, {201, 15, 15, {1, 2, 2009, 2010}}, {201, 16, 18, {1, 2, 15003}},
      {221, 1, 4, {12001, 12002, 55, 17021}}, {211, 1, 1, {1, 2, 43}}, {212, 1, 1, {1, 2, 43}}, {231, 1, 1, {1, 2, 72}}, {232, 1, 1, {1, 2, 72}}};
  // clang-format on
  std::vector<Loot> loot;
  bool isTold = false;                                     // maybe that there is none
  for (const Json& row : kept(InfoType::MONST_LOOT)) {     // the latest row counts
    if (row["w_type"].whole() != landType || row["w_lv"].whole() != level) continue;
    isTold = true;
    loot.clear();
    for (const int64_t item : numbers(row["drop"].text())) loot.push_back({static_cast<int>(item), rows::has(row["certain_drop"], item)});
    std::ranges::stable_sort(loot, {}, &Loot::item);
  }
  if (isTold) return loot;
  for (const Known& known : all)
    if (known.landType == landType && level >= known.from && level <= known.to)
      for (const int item : known.items) loot.push_back({item});
  return loot;
}

Uinfo::Dig Uinfo::getMyDig() {
  const Json& dig = kept(InfoType::MY_DIG);
  return dig ? Dig{dig["round"].as<int>(), dig["task"].whole(), dig["status"].flag()} : Dig();
}
int64_t Uinfo::getDigCost(int round) {
  if (const Json row = rows::find(kept(InfoType::DIG_TREASURE), "round", round)) return row["score"].whole();
  switch (round) {
    case 0: return 50;
    case 2: return 150;
    case 3: return 200;
    case 100: return 10;
    default: return 0;
  }
}

void Uinfo::setSvcTime(int64_t svcTime, int64_t preTime) {
  const int64_t now = deviceTime(), way = std::max<int64_t>(0, now - preTime);
  constexpr int64_t kNever = 100'000'000'000;                // seconds: above this, and at 0, the time is a mistake
  if (svcTime > 0 && svcTime < kNever)
    setServerTimeOffset(svcTime + (way + 1) / 2 - now);    // the answer took half of the time between question and now
}

void Uinfo::initTimeZone(int64_t milliseconds) {
  constexpr int64_t kHour = 3'600'000;
  my->timeZone = milliseconds / kHour + (milliseconds % kHour > 0);
}
int64_t Uinfo::getSvcTimeZone() { return my->timeZone; }
