/*
 * Answers questions about VIP by joining the kept player record with the row of the "vip" table
 * for his level, and takes in what replies change. Functions that are switched on live in a record
 * of their own, USER_CONST_FUNC. The setters write through changing() first and dispatch events
 * afterwards, so that listeners read the new values.
 */
#include "game/player/vip.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/platform/profile.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"

namespace {

Json talentOf(int talent) { return rows::find(kept(InfoType::PLAYER)["vip_talent"], "talent_type", talent); }

const Getters entry{{.type = InfoType::USER_CONST_FUNC, .question = asks("getUserConstFuncInfo")}};

}  // namespace

bool UinfoInterface::isVipFuncOpen(int func) { return rows::find(kept(InfoType::USER_CONST_FUNC), "type", func)["value"].whole() == 1; }

void UinfoInterface::setVipFuncOpen(int func, bool open) {
  rows::put(changing(InfoType::USER_CONST_FUNC), "type", Json::map({{"type", func}, {"value", open ? 1 : 0}}));
}

// The table counts in ten-thousandths: 1500 gives 0.15. The level alone decides; whether the
// talent is running is for checkVipTalentActive() to say. Other talents give 0.
double UinfoInterface::getVipTalentRate(int talent) {
  const Json level = ConfigData::find("vip", Uinfo::getUserVip());
  if (talent == VIP_TALENT_TYPE::ARMY_SPEED) return level["talent_battle_move_rate"].real() / 10000;
  return talent == VIP_TALENT_TYPE::EMPLY_SPEED ? level["talent_soldier_rate"].real() / 10000 : 0;
}

void UinfoInterface::setVipTalentTs(int talent, int64_t end) {
  Json all = kept(InfoType::PLAYER)["vip_talent"], one = talentOf(talent);
  one.set("talent_type", talent);
  one.set("ts", end);
  rows::put(all, "talent_type", one);
  changing(InfoType::PLAYER).set("vip_talent", all);
}

// A talent has ended in the very second of its ts, while activeVip() still counts the second of
// vip_ts.
bool UinfoInterface::checkVipTalentActive(int talent) { return talentOf(talent)["ts"].whole() > getSvcTime(); }
bool UinfoInterface::checkVipSwapMission() { return ConfigData::find("vip", Uinfo::getUserVip())["swap_mission"].whole() == 1; }

int Uinfo::getUserVip() { return Profile{kept(InfoType::PLAYER)}.vip(); }
Json Uinfo::activeVip() { return kept(InfoType::PLAYER)["vip_ts"].whole() >= getSvcTime() ? ConfigData::find("vip", getUserVip()) : Json(); }

void Uinfo::setVip(const Json& record) {
  Json& player = changing(InfoType::PLAYER);
  // Compared before the loop overwrites the old level.
  const bool rises = record["vip"].whole() > player["vip"].whole();
  for (const char* field : {"vip", "vip_exp"}) player.set(field, record[field].whole());
  if (rises) EventCenter::dispatchEvent(EventName::VIP_UP);
}

void Uinfo::setVipInfo(const Json& record) {
  Json& player = changing(InfoType::PLAYER);
  const int64_t risen = record["vip"].whole() - player["vip"].whole();
  const bool begins = player["vip_left_ts"].whole() <= 0 && record["vip_left_ts"].whole() > 0;
  for (const char* field : {"vip", "vip_exp", "vip_ts", "vip_left_ts"}) player.set(field, record[field].whole());
  if (risen > 0) tell(Tell::Window, runs("VIP等级提升！\n赠送VIP时间{1}天", {}, {risen}));
  // More experience or a longer time, without a rise or a fresh start, ends here. Going from 0 to
  // 3600 in vip_left_ts is a start.
  if (risen <= 0 && !begins) return;
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_UPDATE);
  updatePlayerInfo();
}
