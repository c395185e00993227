#include "game/player/getters.h"

#include "game/config/config_data.h"
#include "game/core/not_built.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/player_info.h"
#include "game/player/uinfo.h"
#include "game/state/season.h"
#include "game/state/state_info.h"

namespace {

using namespace InfoType;
using Uinfo::kept;

struct State {
  Scope& session;
  int64_t playerAsked = 0;                                 // when, by the clock of the device
  Json guards{};                                           // waiting for what they do on the wall
};
SessionState<State> my;

// Questions: the command with fixed arguments, or with the hero whose part is wanted.
template <class... A> Request quiet(std::string_view command, const A&... arguments) {
  return Request(command, arguments...).wait(Wait::Quiet).tell(Tell::Silent);
}
template <class... A> auto plain(std::string_view command, A... arguments) {
  return [=](const Json&) { return quiet(command, arguments...); };
}
auto ofOne(std::string_view command) {
  return [=](const Json& of) { return quiet(command, of); };
}

auto withClock(std::string_view command) {                 // it brings the player's record, and with it the time of the server
  return [=](const Json&) {
    my->playerAsked = deviceTime();
    return quiet(command);
  };
}
Request resourceFields(const Json& of) {                   // one position, some types, or all
  Request request = of.kind() == Json::Kind::Text ? quiet("getResBuildingInfo", of)
                    : of                          ? quiet("getOneResBuildingInfo", of)
                                                  : quiet("getAllResBuildingInfo");
  return request.tell(Tell::Toast);
}

// The records of each hero, under his id.
Json byHero(const Json& records, std::string_view field) {
  std::map<std::string, Json> lists;
  for (const Json& record : records) lists[record[field].text()].add(record);
  Json all = Json::map();
  for (auto& [hero, list] : lists) all.set(hero, std::move(list));
  return all;
}

void whole(InfoType::Id type, const Reply& reply) { kept(type) = reply; }

void setBuildings(const Reply& reply, const Json&) { kept(BUILDING) = reply.el(2); }
void setBuildingTeam(const Reply& reply, const Json&) {
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_FETCHED, kept(BUILDING_TEAM) = reply.el(2));
}
void setProduceTeam(const Reply& reply, const Json&) { EventCenter::dispatchEvent(EventName::PRODUCE_FETCHED, kept(PRODUCE_TEAM) = reply.el(2)); }
void setResources(const Reply& reply, const Json&) { PropertyInfo::setResInfo(reply.el(2)); }
void setFields(const Reply& reply, const Json& of) {
  if (of.kind() == Json::Kind::Text)
    for (const int64_t type : numbers(of.text())) PropertyInfo::setResBuildingInfoByType(Json(type).as<int>(), reply.el(2));
  else if (of)
    PropertyInfo::setResBuildingInfoByInfo(reply.el(2));
  else
    PropertyInfo::setResBuildingInfo(reply.el(2));
}

void setPhotos(const Reply& reply, const Json&) {
  kept(USER_PHOTO) = reply.el(2);
  kept(PHOTO_EX) = reply.el(3);
}

void setSwitches(const Reply& reply, const Json&) {
  const Json open = reply.el(2);
  Uinfo::Switches& switches = Uinfo::FUNCTION_ENABLE();
  switches.CDKEY = open["cdkeyOpen"].whole() == 1;
  switches.BOARD = open["rankOpen"].whole() == 1;
  switches.CHARGE_DISCOUNT = open["chargeDiscountOpen"].whole() == 1;
}
void switchesOff() { setSwitches({}, {}); }

void setMapStep(const Reply& reply, const Json&) {
  constexpr int kCapitalOpens = 50;
  Uinfo::FUNCTION_ENABLE().CAPITAL_OPEN = reply.el(2).whole() >= kCapitalOpens;
  BattleSeasonOperate::setImperialCityType(reply.el(4), reply.el(5));
  whole(WORLD_MAP_STEP, reply);
}
void capitalOff() { Uinfo::FUNCTION_ENABLE().CAPITAL_OPEN = false; }

void setIndependence(const Reply& reply, const Json&) {
  const Json& info = kept(STATEINDEPENDENCE) = reply.el(2);
  if (info["guide_step"].whole() == 1 && info["is_enthrone"].whole() == 1) notBuilt("StateGuideManager");
}

void setTasks(const Reply& reply, const Json&) {           // those of the world stand apart
  constexpr int kOfTheWorld = 10;
  Json own = Json::array(), ofTheWorld = Json::array();
  for (const Json& task : reply.el(2)) (task["gtype"].whole() == kOfTheWorld ? ofTheWorld : own).add(task);
  kept(TASK) = own;
  kept(WORLD_MISSION) = ofTheWorld;
  EventCenter::dispatchEvent(EventName::WORLD_MISSION_UPD, ofTheWorld);
}

void setActivities(const Reply& reply, const Json&) {
  Json all = reply.el(2);
  for (Json announced : reply.el(3)) {
    announced.set("isPre", 1);
    all.add(announced);
  }
  kept(ACTIVITY) = all;
}

void setItems(const Reply& reply, const Json&) {
  Json counts = Json::map();
  for (const Json& item : reply.el(2)) counts.set(std::to_string(item["itemid"].whole()), item["count"].whole());
  kept(ITEM) = counts;
}

void setSoldiers(const Reply& reply, const Json&) {
  whole(SOLDIERS, reply);
  refetch(my->session, {PVE_HERO});
  EventCenter::dispatchEvent(EventName::UPDATE_SOLDIER_NUM);
}

template <Duty duty> void setHeroes(const Reply& reply, const Json&) { HeroOperate::setHeroInfo(duty, reply.el(2)); }
void setPveHeroes(const Reply& reply, const Json&) {       // who serves comes first
  Json all = reply.el(2);
  rows::sort(all, {{"enable", Down}, {"h_qua", Down}, {"h_military", Up}, {"h_id", Up}});
  kept(PVE_HERO) = all;
}

void setGuards(const Reply& reply, const Json&) { my->guards = reply.el(2); }
void setGuardInfo(const Reply& reply, const Json&) {
  const Json guards = std::exchange(my->guards, {});
  if (!guards) return;                                     // they were refused
  Json all = Json::array();
  for (Json guard : guards) {
    guard.set("defend_info", rows::find(reply.el(3), "h_id", guard["h_id"].whole()));
    all.add(guard);
  }
  kept(DEFEND_INFO) = reply.el(2);
  HeroOperate::setHeroInfo(Duty::Wall, all);
}

void setDrillGround(const Reply& reply, const Json&) {
  Json heroes = Json::array();
  for (const Json& place : reply.el(2)["data"])
    if (place["hero_info"]) heroes.add(place["hero_info"]);
  kept(DRILLGROUND_HERO) = heroes;
}

void setStateGuards(const Reply& reply, const Json&) {
  Json info = reply.el(2), heroes = Json::array();
  for (Json hero : info["hero"]) {
    hero.set("detail", ConfigData::row("monst", (hero["h_id"] ? hero["h_id"] : hero["hid"]).whole()));
    heroes.add(hero);
  }
  if (heroes.size()) info.set("hero", heroes);
  kept(MERC) = info;
}

void setSons(const Reply& reply, const Json& father) {
  father ? kept(HERO_SON).set(father.text(), reply.el(2)) : void(kept(HERO_SON) = byHero(reply.el(2), "h_id"));
}

void setLadies(const Reply& reply, const Json&) {
  kept(FEMALE_HERO) = reply.el(2);
  EventCenter::dispatchEvent(EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE, Json::map({{"female_new_info", reply.el(2)}}));
}

// Equipment, season treasures and books: of one hero or of all.
void setEquip(const Reply& reply, const Json& hero) { kept(EQUIP).set(hero.text(), reply.el(2)); }
void setAllEquip(const Reply& reply, const Json&) { kept(EQUIP) = byHero(reply.el(2), "hero_id"); }
void setTreasures(const Reply& reply, const Json& hero) { kept(HEROSEASONTREASURE).set(hero.text(), reply.el(2)); }
void setAllTreasures(const Reply& reply, const Json&) { kept(HEROSEASONTREASURE) = byHero(reply.el(2), "hero_id"); }

Json withQuality(Json book) {
  if (book["mb_id"]) book.set("qua", ConfigData::row("military_books", book["mb_id"].whole())["quality"]);
  return book;
}
void setBook(const Reply& reply, const Json& hero) { kept(HERO_BOOK).set(hero.text(), withQuality(reply.el(2))); }
void setBooks(const Reply& reply, const Json&) {
  Json all = Json::map();
  for (const std::string& hero : reply.el(2).fields()) {
    const Json slots = reply.el(2)[hero];
    Json books = slots;
    for (const std::string& slot : slots.fields()) books.set(slot, withQuality(slots[slot]));
    all.set(hero, books);
  }
  kept(HERO_BOOK) = all;
}

void setMission(const Reply& reply, const Json& mission) { kept(MISSION_STATE).set(mission.text(), reply.el(2).whole()); }
void setDig(const Reply& reply, const Json&) {
  if (reply.el(5)) kept(MY_DIG) = reply.el(5);
}
void setArena(const Reply& reply, const Json&) {
  if (reply.el(2)["atk_seq"]) kept(BATTLE_ARENA_HERO) = reply.el(2);
}
bool hasArena() { return Uinfo::getPlayerLv() >= 50; }

// The new record against the old one: whether the VIP level has risen.
bool comparePlayerInfo(const Json& newInfo) {
  const Json& old = kept(PLAYER);
  if (!old.size() || !newInfo.size()) return false;
  if (newInfo["u_tili"].whole() != PlayerInfo::getTili()) my->session.after(0, [] { EventCenter::dispatchEvent(EventName::UPDATE_TILI); });
  if (newInfo["vip"].whole() <= old["vip"].whole()) return false;
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_UPDATE);
  tell(Tell::Toast, runs("VIP等级提升至|VIP{1}", {Colors::GREEN, Colors::GOLD}, {newInfo["vip"]}));
  return true;
}

// of: false for a change that the screens shall not play
void initPlayerInfo(const Reply& reply, const Json& of) {
  const Json record = reply.el(2);
  if (!record.size()) return;                              // no record at all: the old one is better
  const bool vipRose = comparePlayerInfo(record), show = !of || of.flag();
  kept(PLAYER) = record;
  Uinfo::setSvcTime(record["server_time"].whole(), my->playerAsked);
  PlayerInfo::setTiliInfo(record, false);
  if (vipRose) EventCenter::dispatchEvent(EventName::VIP_UP);
  Uinfo::updatePlayerInfo(show, show);
  TalkingData::setLevel(Uinfo::getPlayerLv());
  Uinfo::checkRefreshCpt();
}

template <InfoType::Id const& type> void empty() { kept(type) = {}; }

const std::vector<Getter>& getters() {
  static const std::vector<Getter> all{
      {USER_LOADING, withClock("getUserLoadingInfo"), takeBundle},
      {PLAYER, withClock("getPlayerInfo"), initPlayerInfo},
      {USER_PHOTO, [](const Json&) { return quiet("getUserPhotoEx", User::uid); }, setPhotos},
      {Language, [](const Json&) { return Request("checkChatTranslateSupport").wait(Wait::Box); }},
      {STATEINDEPENDENCE, [](const Json&) { return Request("getStateIndependentInfo"); }, setIndependence},
      {USER_CONST_FUNC, plain("getUserConstFuncInfo")},
      {SVC_FUNC, plain("getServerInfoOpen"), setSwitches, switchesOff},
      {WORLD_MAP_STEP, plain("getMapStep"), setMapStep, capitalOff},
      {MISSION_STATE, ofOne("checkGuideFinished"), setMission},
      {NOTTASKGUIDE, plain("getGuide2Step")},
      {CABINET_OPEN_LV, plain("getMilitaryOpenInfo"), [](const Reply& reply, const Json&) { whole(CABINET_OPEN_LV, reply); }},
      {FIXED_INCOME, plain("getBaseRewardCfg")},
      {FRIEND_APPLY, {}},
      {MAIL, plain("getMailsInfoInit2"), [](const Reply& reply, const Json&) { whole(MAIL, reply); }},
      {MAIL_SHARE, [](const Json&) { return quiet("getShareMailCountInfo").tell(Tell::Window); }},

      {RESOURCE, [](const Json&) { return quiet("getUserResource", Uinfo::getCastleId()); }, setResources},
      {RESOURCE_BUILDING, resourceFields, setFields},
      {BUILDING, plain("getBuildingInfo"), setBuildings},
      {BUILDING_LV_UP, [](const Json&) { return quiet("getAllCanLvUpBuildings").tell(Tell::Toast); }},
      {BUILDING_TEAM, plain("getBuildingTeamInfo"), setBuildingTeam},
      {PRODUCE_TEAM, plain("getRunningBuilding"), setProduceTeam},
      {TECH, plain("getTechFinishedInfo")},
      {BUFF_SVC, plain("getSvcBuffInfo")},
      {BUFF_USER, plain("getUserBuffInfo")},
      {BUFF_SOLDIER_MILITARY, {}},
      {BUFF_SOLDIER_MUNITION, {}},

      {STATE, plain("getStateBuildInfo"), [](const Reply& reply, const Json&) { whole(STATE, reply); }},
      {STATE_RANK, plain("getStateRankInfo"), [](const Reply& reply, const Json&) { StateInfo::initStateRankInfo(reply); }},
      {STATEBUFF, plain("getStateBuff")},
      {MERC, [](const Json&) { return quiet("getStateGuardInfo").tell(Tell::Window); }, setStateGuards},
      {TASK, plain("getAllTaskInfo"), setTasks, empty<TASK>},
      {ACTIVITY, plain("getAllActivity"), setActivities},
      {MY_DIG, plain("getUserStateDinner"), setDig},
      {DIG_TREASURE, plain("getDigScore")},
      {MONST_LOOT, plain("getAllWildDropInfo")},
      {WILD_WINS, plain("getWildBattleWinLv")},

      {SOLDIERS, plain("getAllSoldiers"), setSoldiers},
      {HERO, plain("getHeros", Duty::Army), setHeroes<Duty::Army>},
      {DOWN_HERO, plain("getHeros", Duty::Free), setHeroes<Duty::Free>},
      {RES_HERO, plain("getHeros", Duty::Resource), setHeroes<Duty::Resource>},
      {DEFEND_HERO, plain("getHeros", Duty::Wall), setGuards},
      {DEFEND_INFO, plain("getHeroWallDefendInfo"), setGuardInfo},
      {ENABLE_HERO, plain("getEnableHeros")},
      {PVE_HERO, plain("getMissionSwapHeroes"), setPveHeroes},
      {DRILLGROUND_HERO, plain("getMilitaryGroundInfo"), setDrillGround},
      {BATTLE_ARENA_HERO, plain("getPersonalArenaUserInfo"), setArena, nullptr, hasArena},
      {HERO_SON, [](const Json& father) { return father ? quiet("getHeroSons", father) : quiet("getAllHeroSons"); }, setSons},
      {HERO_SKINS, plain("getAllHeroSkin"), [](const Reply& reply, const Json&) { whole(HERO_SKINS, reply); }, empty<HERO_SKINS>},
      {HERO_STAR, plain("getAllHeroStar"), [](const Reply& reply, const Json&) { HeroStarInfo::initStarInfo(reply.el(2)); }, empty<HERO_STAR>},
      {FEMALE_HERO, plain("getFemaleHeroInfos"), setLadies},
      {FEMALE_HERO_PIECE, plain("getItemsInfoByType", ITEM_TYPE::FEMALE_HERO_ITEM)},

      {CAP_EQUIP, plain("getBagInfo", 1)},
      {BAG, plain("getUserEquip")},
      {CAP_ITEM, plain("getBagInfo", 2)},
      {ITEM, plain("getItemsInfo"), setItems},
      {CAP_SEASONTREASURE, [](const Json&) { return quiet("getBagInfo", 3).tell(Tell::Window); }},
      {SEASONTREASURE, plain("getUserSeasonTalisman"), nullptr, empty<SEASONTREASURE>},
      {BAG_LOCK, plain("getUserLockInfo")},
      {EXT_ITEMS, plain("getExtItemsInfo")},
      {WEAPON, plain("getWeaponInfo")},
      {EQUIP, ofOne("getHeroEquipInfo"), setEquip},
      {AllEQUIP, plain("getAllHeroEquipInfo"), setAllEquip},
      {HEROSEASONTREASURE, ofOne("getHeroSeasonTalismanInfo"), setTreasures},
      {ALLHEROSEASONTREASURE, plain("getAllHeroSeasonTalismanpInfo"), setAllTreasures, empty<HEROSEASONTREASURE>},
      {HERO_BOOK, ofOne("getHeroBookInfo"), setBook},
      {ALL_HERO_BOOKS, plain("getAllMilitaryBooksInfo"), setBooks, empty<HERO_BOOK>},
  };
  return all;
}

}  // namespace

void Getter::take(const Reply& reply, const Json& of) const { store ? store(reply, of) : void(kept(type) = reply.el(2)); }

const Getter* getterOf(InfoType::Id type) {
  static const auto byName = [] {
    std::unordered_map<std::string_view, const Getter*> names;
    for (const Getter& getter : getters()) names[getter.type.name] = &getter;
    return names;
  }();
  const auto found = byName.find(type.name);
  return found == byName.end() ? nullptr : found->second;
}

std::vector<Info> partsOf(const Info& info) {
  static const std::pair<InfoType::Id, std::vector<Info>> all[] = {
      {ALL_HERO, {HERO, DOWN_HERO, RES_HERO, DEFEND_HERO, DEFEND_INFO, PVE_HERO, BATTLE_ARENA_HERO, DRILLGROUND_HERO}},
      {DEFEND_HERO, {DEFEND_HERO, DEFEND_INFO}},
      {ALL_FEMALE_HERO, {FEMALE_HERO, FEMALE_HERO_PIECE, HERO_SON}},
      {ALL_BUFF, {BUFF_SVC, BUFF_USER}},
      {STATE, {STATE, STATE_RANK}},
      {BAG, {CAP_EQUIP, BAG}},
      {ITEM, {CAP_ITEM, ITEM}},
      {SEASONTREASURE, {CAP_SEASONTREASURE, SEASONTREASURE}},
      {MISSION_STATE, {{MISSION_STATE, 40}, {MISSION_STATE, 135}, {MISSION_STATE, 250}}},
  };
  for (const auto& [type, parts] : all)
    if (type == info.type && !info.of) return parts;
  return {info};
}
