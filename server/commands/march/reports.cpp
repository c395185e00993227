/*
 * Puts both sides of a fight into one shape, mails the outcome to a player, and works out the
 * loot. Since partyOf() gives lords and lands the same fields, sendReport() can flatten attacker
 * and defender into one record by suffix alone. The tell functions mail a player whose march or
 * war came to no fight, and of these tellUnfought() also keeps a time in his world. Loot travels
 * as text, "id|count" joined by commas: robbed() writes this form and dropsOf() parses it into
 * rows.
 */
#include "server/commands/march/reports.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "server/commands/buildings/office.h"
#include "server/language.h"
#include "server/mail.h"
#include "server/people.h"

namespace server {

Json partyOf(const Json& lord) {
  return Json::map({{"uid", lord["uid"]},
                    {"state", lord["ustate"]},
                    {"uname", lord["uname"]},
                    {"ulv", lord["ulevel"]},
                    {"land_type", LandType::CASTLE},
                    {"land_lv", lord["ulevel"]},
                    {"castle_id", lord["castle_id"]}});
}
// A castle is described by its lord as long as person() finds him. Otherwise it goes on like a
// town, by the land's own row, so the caller gets a complete party either way.
Json partyOf(const Player& player, const Land& land) {
  const Json lord = land.type() == LandType::CASTLE ? person(player, land.row["uid"].whole()) : Json();
  if (lord) return partyOf(lord);
  const bool isField = land.type() == LandType::NOTHING || land.kind().group == LandKind::Group::Open;       // of the centre
  // A field without an owner counts as state 0, which also picks its name below. Towns and castles
  // take the state of the land instead.
  const int64_t owner = isField ? land.owner().value_or(0) : land.state();
  const std::string name = isField ? owner > 0 ? "领地" : "无主之地" : land.row["castle_name"].text();
  // Only a land with a castle_name can come here with an empty name, as fields have got one of two
  // fixed names. The name of its type in the configuration then stands in.
  return Json::map({{"uid", land.row["uid"].whole()},
                    {"state", owner},
                    {"uname", name.empty() ? ConfigData::find("wild", land.type())["name"].text() : name},
                    {"ulv", land.row["land_lv"]},
                    {"land_type", land.type()},
                    {"land_lv", land.row["land_lv"]},
                    {"castle_id", land.castleId()}});
}

// Call it once for each player who is to have the report. The parties stay attacker and defender
// whoever reads it, and "win" is told from the attacker's side.
int64_t sendReport(Player& player, const FightReport& about) {
  Json top = Json::map({{"bid", about.fight}, {"btype", about.kind}, {"win", about.won ? 1 : 0}});
  for (const auto& [party, side] : {std::pair{about.attacker, "atk"}, {about.defender, "def"}}) {
    for (const std::string& field : party.fields()) top.set(fmt::format("{}_{}", field, side), party[field]);
    // The state goes in twice, as "state_atk" from the loop above and as "atk_state" here, and
    // likewise for "def".
    top.set(fmt::format("{}_state", side), party["state"]);
  }
  // These come last, so a field in more replaces one of the same name set above.
  for (const std::string& field : about.more.fields()) top.set(field, about.more[field]);
  const int type = about.kind == BATTLE_TYPE::CITY_WAR     ? MailType::BATTLE_CITY
                   : about.kind == BATTLE_TYPE::NATION_WAR ? MailType::BATTLE_STATE
                                                           : MailType::BATTLE_NORMAL;
  sendMail(player, Json::map({{"mtype", type}, {"title", "战报"}, {"topinfo", top}}));
  // The number is read back from the first place in the mailbox, so no other mail may be sent to
  // him between sendMail() and this line.
  const int64_t mail = player.data("getMailsInfoInit2").el(1)["mid"].whole();
  const std::string enemy = about.attacker["uname"].text();
  // Only the defender is told of an attack on him. As won belongs to the attacker, true means here
  // that the player has lost.
  if (about.defender["uid"].whole() == player.uid)
    tellOfWar(player, fmt::format("#5{}#来犯，{}", enemy.empty() ? "敌军" : enemy, about.won ? "我军不敌" : "已被我军击退"), mail, type);
  return mail;
}

void tellGone(Player& player, const Json& aim) {
  const Spot spot = Spot::of(aim);
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "目标已消失"},
                              {"content", fmt::format("我军抵达[{},{}]时，目标已消失，现正返回城中。", spot.x, spot.y)}}));
}

void tellLate(Player& player, const Json& aim) {
  const Spot spot = Spot::of(aim);
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "战斗已经结束"},
                              {"content", fmt::format("我军抵达[{},{}]之前，战斗已经结束，现正返回城中。", spot.x, spot.y)}}));
}

void tellUnfought(Player& player, const Json& aim) {
  constexpr const char* kTold = "unfoughtTold";
  constexpr int64_t kHour = 3600;
  // Told at 10000, he hears nothing until 13599 and gets the next mail at 13600. Calls that return
  // here don't move the time, so frequent failures can't put off the next mail for ever.
  if (player.now() < player.world[kTold].whole() + kHour) return;
  player.world.set(kTold, player.now());
  const Spot spot = Spot::of(aim);
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "无人出兵"},
                              {"content", joined(fmt::format("主公宣战攻打[{},{}]，开战时却无一兵一卒到场，战事就此作罢。", spot.x, spot.y),
                                                 joined("\n", "一小时内再有此事，不另来信。"))}}));
}

void tellFled(Player& player, Spot camp) {
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "南蛮军已逃跑"},
                              {"content", fmt::format("我军抵达[{},{}]之前，南蛮军已经逃跑，现正返回城中。", camp.x, camp.y)}}));
}

std::string robbed(const Land& land) {
  constexpr int64_t kFull = 2000, kGrowing = 100;          // a level; small stores hold silver, and little else
  // The amount per level grows by 100 a level and stops at 2000 from level 20 on. Level 5 gives 5
  // * 500 = 2500 goods, thus "1|10000,2|2500,3|2500,4|1250"; level 0 counts as 1 and gives
  // "1|2000,2|100,3|100,4|50".
  const int64_t level = std::max<int64_t>(1, land.row["land_lv"].whole()), goods = level * std::min(kFull, kGrowing * level);
  return fmt::format("1|{0},2|{1},3|{1},4|{2}", level * kFull, goods, goods / 2);
}

// Each entry of loot needs both its numbers, as they are read by position. The winner is put as
// "uid" into every row.
Json dropsOf(const Json& winner, const std::string& loot, bool robbed) {
  Json all = Json::array();
  for (const std::string& one : fields(loot, ',')) {
    const std::vector<int64_t> item = numbers(one, '|');
    Json drop = Json::map({{"itemid", item[0]}, {"count", item[1]}, {"uid", winner}});
    if (robbed)
      for (const char* field : {"realRob", "cityLost"}) drop.set(field, item[1]);
    all.add(drop);
  }
  return all;
}

}  // namespace server
