// The towns of a state and their lords: who wants to be one rebuilds the town, and gets a share of what its people make.
#include "server/commands/world/castellans.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/town_window.h"
#include "server/commands/world/towns.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int kPayHour = 21;

const Later income{"lordIsPaid", Missed::All, [](Player& player, const Json& castleId) {
                     const Land town = landAt(player, castleId);
                     if (town.row["cqr_uid"].whole() != player.uid) return;
                     std::string goods;
                     for (const std::string& item : fields(yieldOf(town), ',')) addField(goods, fmt::format("{}|2", item));
                     sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                                                 {"title", "城主物资"},
                                                 {"content", "这是本城百姓今日生产的物资，请城主收下。"},
                                                 {"content2", goods}}));
                     income.at(player, nextHour(player.now(), kPayHour), castleId);
                   }};

void appointLord(Player& player, const Land& town, const Json& lord) {
  constexpr int kRebuilt = 108;                            // sentence
  keepTown(player, town.spot(),
           Json::map({{"cqr_uid", lord["uid"]},
                      {"lord", lord["uname"]},
                      {"term_ts", player.now() + kLordsTerm},
                      {"repaired", player.now()},
                      {"candidates", Json::array()}}));
  note(player, stateOf(player), kRebuilt, {said(lord["uname"].text()), Json::map({{"type", 7}, {"cid", town.castleId()}})});
  player.everybody->push(kLandsChanged);
}

// Once the lord is known, for whoever it may be.
void promiseIncome(Player& player, const Json& castleId) {
  if (landAt(player, castleId).row["cqr_uid"].whole() == player.uid) income.at(player, nextHour(player.now(), kPayHour), castleId);
}

// To one who stood for it, once it is over; without a lord where the town went to others meanwhile.
void tellCandidate(Player& player, const Land& town, const Json& lord, const Json& candidate) {
  const Json name = ConfigData::getNpcCastle(town.spot(), isInSeason(player))["castle_name"];
  const bool isLord = lord["uid"] == candidate["uid"];
  const char* const words = isLord ? "{1}的城主竞选已经结束，{2}当选城主。"
                            : lord ? "{1}的城主竞选已经结束，{2}当选城主。主公参选的花费随信退还。"
                                   : "{1}的城主竞选已经结束，无人当选。主公参选的花费随信退还。";
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "城主竞选"},
                              {"content", worded(words, {name, lord["uname"]})},
                              {"content2", isLord ? Json("") : townRecord(player, town)["rebuildItem"]}}));
}
void tellCandidates(Player& player, const Land& town, const Json& chosen) {                 // all who are played
  for (const Json& one : town.row["candidates"])
    if (const int64_t uid = one["uid"].whole(); Player* const who = uid == player.uid ? &player : lord(player, uid))
      tellCandidate(*who, town, chosen, one);
}

const Later election{"lordIsChosen", [](Player& player, const Json& castleId) {
                       const Land town = landAt(player, castleId);
                       Json candidates = town.row["candidates"];
                       rows::sort(candidates, {{"uoffice_lv", Down}, {"fought", Down}});
                       if (candidates.size() > 0 && !hasLord(town) && isHis(player, town)) {
                         appointLord(player, town, candidates.el(1));
                         tellCandidates(player, town, candidates.el(1));
                       } else if (const Json own = rows::find(candidates, "uid", player.uid)) {
                         tellCandidate(player, town, {}, own);
                         rows::remove(candidates, "uid", player.uid);
                         keepTown(player, town.spot(), Json::map({{"candidates", candidates}}));
                       }
                       promiseIncome(player, castleId);
                     }};

Json whyNot(const Player& player, const Land& town) {
  if (!takesLord(town) || !isHis(player, town)) return refuse("这不是我国的城池");
  return hasLord(town) ? refuse("该城已有城主") : Json();
}

bool isElecting(const Player& player, const Land& town) { return town.row["election_ts"].whole() > player.now(); }

Json rebuild(Player& player, const Land& town) {
  if (const Json refusal = whyNot(player, town)) return refusal;
  if (isElecting(player, town)) return refuse("城主竞选尚未结束");
  const std::string price = townRecord(player, town)["rebuildItem"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  appointLord(player, town, player.data("getPlayerInfo"));
  promiseIncome(player, town.castleId());
  return ok();
}

Json apply(Player& player, const Land& town) {
  if (const Json refusal = whyNot(player, town)) return refusal;
  const Json record = townRecord(player, town);
  if (!isElecting(player, town)) return refuse("城主竞选已经结束");
  if (record["isAtker"].whole() != 1) return refuse("您未参与攻城战");
  if (record["is_apply"].whole() == 1) return refuse("您已参与城主竞选");
  const std::string price = record["rebuildItem"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  Json candidates = town.row["candidates"] ? town.row["candidates"] : Json::array();
  const Json own = player.data("getPlayerInfo");
  candidates.add(Json::map({{"uid", own["uid"]}, {"uname", own["uname"]}, {"uoffice_lv", own["uoffice_lv"]}, {"fought", 1}}));
  keepTown(player, town.spot(), Json::map({{"candidates", candidates}}));
  election.at(player, town.row["election_ts"].whole(), town.castleId());
  return ok();
}

// Its seat, what it has won, and what its members look after.
Json citiesOf(Player& player) {
  const Json towns = keptTowns(player);
  Json all = Json::array();
  for (const Json& land : Realm{player}.places()) {
    const Land town{land};
    const bool isCare = towns[town.castleId().text()] || !takesLord(town);
    if (town.kind().group == LandKind::Group::Town && isCare && isHis(player, town)) all.add(townRecord(player, town));
  }
  rows::sort(all, {{"land_type", Down}, {"land_lv", Down}});
  return ok(all, 0);
}

const Command replies[] = {
    {"getAllCityInfo", [](Player& player, const Json&) { return citiesOf(player); }},
    {"rebuildCity", [](Player& player, const Json& arguments) { return rebuild(player, landAt(player, arguments.el(1))); }},
    {"applyCityCastellan", [](Player& player, const Json& arguments) { return apply(player, landAt(player, arguments.el(1))); }},
};

}  // namespace

void electCastellan(Player& player, const Land& town, bool hasFought) {
  constexpr int64_t kLasts = 1800, kCandidates = 3;
  tellCandidates(player, town, {});                        // an election before this one ends with it
  Json candidates = Json::array();
  for (const Json& person : members(player, stateOf(player)))
    if (!person["state"] && candidates.size() < kCandidates)   // who plays applies himself
      candidates.add(Json::map({{"uid", person["uid"]}, {"uname", person["uname"]}, {"uoffice_lv", person["uoffice_lv"]}}));
  const int64_t end = player.now() + kLasts;
  keepTown(player, town.spot(),
           Json::map({{"election_ts", end}, {"fought", hasFought ? Json::array({player.uid}) : Json::array()}, {"candidates", candidates}}));
  election.at(player, end, town.castleId());
}

}  // namespace server
