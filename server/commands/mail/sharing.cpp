// What is shared with the server: some is free each day. Everybody finds it in the chat.
#include "game/chat/chat_types.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/ladies/ladies.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/talk.h"
#include "server/today.h"

namespace server {
namespace {

// Posts heroes, belongings and reports to the country's chat. Each command that shares binds a
// Thing to shareThing or shareReport; both call its seen for the data first, refuse when that is
// empty, then see to the price, count the share for today and post it. Reports are counted under
// "reports" and the rest under "sharing", so the three free ones of each do not use up the
// other's. Some data comes from other commands, which are run here as if the client had sent them,
// taking element 2 of their answer.
Json asked(Player& player, const char* command, const Json& arguments = {}) { return (*Command::find(command))(player, arguments).el(2); }

// Something that can be shared: the number of its link and what that carries. Nothing, when he has no such thing.
struct Thing {
  int link;
  const char* words;
  // Not always a mere look: for reports and duels it also marks them as shared, so that others can
  // open the link.
  Json (*seen)(Player&, int64_t id);
};

Json hero(Player& player, int64_t id) {
  const Json arguments = Json::array({id});
  Json detail = asked(player, "getHeroDetail", arguments);
  // Without h_id in the detail there is no such hero to share.
  if (!detail["h_id"]) return {};
  // A robe with status 1 puts its skin's index in place of the hero's own.
  if (const Json robe = rows::find(robesOf(player, id), "status", 1))
    detail.set("index", ConfigData::row("hero_skin", robe["skid"].whole())["index"]);
  const Json lady = rows::find(player.data("getFemaleHeroInfos"), "h_id", id);
  return Json::map({{"hid", id},
                    {"heroDetail", detail},
                    {"equip", pieces(player, EQUIPMENT, id)},
                    {"seasonTalisman", pieces(player, TREASURE, id)},
                    {"militaryBookAdd", pieces(player, BOOK, id)},
                    {"femaleHero", lady ? Json::array({lady}) : Json::array()},
                    {"heroSon", childrenOf(player, id)},
                    {"heroStar", asked(player, "getHeroStarGrooveInfo", arguments)}});
}
// The row has to be among his own pieces. The name of the kind in the link can differ from that in
// the row: a book's mb_id goes out as md_id.
Json piece(const Player& player, int item, const char* number, int64_t id, const char* kind, const char* kindField, const char* field) {
  const Json found = rows::find(pieces(player, item), number, id);
  return found ? Json::map({{kindField, found[kind]}, {field, found}}) : Json();
}
Json report(Player& player, int64_t id) {                  // from now on others may read it
  if (!setOfMail(player, id, "shared", 1)) return {};
  return Json::map({{"mid", sharedNumber(player, id)}, {"share_uid", player.uid}});
}
Json gathering(Player& player, int64_t id) {
  // The order counts: report sets the mark before the mail is read, so the mail in the link
  // carries it too.
  Json data = report(player, id), mail = mailOf(player, id);
  if (!data) return {};
  // The mail inside has to bear the same shared number as the link around it.
  mail.set("mid", data["mid"]);
  data.set("mInfo", mail);
  return data;
}
Json duel(Player& player, int64_t id) {
  // Duels lie in the world's arena rather than in the mail box, so their mark is set there.
  // Looking first keeps change to rows that exist.
  if (!rows::find(player.world["arena"]["duels"], "log_id", id)) return {};
  const Json record = player.change("arena/duels", "log_id", id, [](Json& duel) { duel.set("shared", 1); });
  return Json::map({{"mid", sharedNumber(player, id)},
                    {"atkUid", record["atk_uid"]},
                    {"defUid", record["def_uid"]},
                    {"win", record["result"]},
                    {"change", record["change"]}});
}

void post(Player& player, const Thing& thing, const Json& data) {
  say(player, Json::map({{"channel", ChannelType::COUNTRY}, {"msg", thing.words}, {"mtype", thing.link}, {"data", data}}));
}

Json reportsToday(const Player& player) {
  constexpr int64_t kFree = 3, kGold = 5;
  return ok(Json::map({{"count", doneToday(player, "reports")}, {"max", kFree}, {"gold", kGold}}));
}
Json shareReport(Player& player, const Thing& thing, int64_t id) {
  // The limits are read from the answer the client gets, so both go by the same numbers. The data
  // is made before paying: a report that is gone costs nothing.
  const Json today = reportsToday(player).el(2), data = thing.seen(player, id);
  if (!data) return refuse("战报已失效");
  // Counts 0, 1 and 2 are free; from the fourth report of the day on, each costs 5 gold.
  if (today["count"].whole() >= today["max"].whole() && !payGold(player, today["gold"].whole())) return refuse("元宝不足");
  countToday(player, "reports");
  post(player, thing, data);
  return reportsToday(player);
}

// Heroes, treasures and the like count together. He is asked before he pays: nothing is shared until he says so.
Json shareThing(Player& player, const Thing& thing, int64_t id, bool pays) {
  constexpr int64_t kFree = 3, kGold = 20;
  // The number this share would have, not how many there were. After three, count is 4: without
  // pays nothing is posted or counted, and the answer of 4, 3 and 20 gold is what he can be asked
  // with.
  const int64_t count = doneToday(player, "sharing") + 1;
  const Json data = thing.seen(player, id);
  if (!data) return refuse("无法分享");
  if (pays && !payGold(player, kGold)) return refuse("元宝不足");
  if (pays || count <= kFree) {
    countToday(player, "sharing");
    post(player, thing, data);
  }
  return ok(Json::map({{"do_count", count}, {"max", kFree}, {"gold", kGold}}));
}

Command::Answer shares(const Thing& thing) {
  // The thing is captured by value, since the one given in the table below is gone once the table
  // is built.
  return [thing](Player& player, const Json& arguments) { return shareThing(player, thing, arguments.el(1).whole(), arguments.el(2).flag()); };
}
Command::Answer sharesReport(const Thing& thing) {
  return [thing](Player& player, const Json& arguments) { return shareReport(player, thing, arguments.el(1).whole()); };
}

// The lambdas for pieces capture nothing, as seen is a plain function pointer; what sets them
// apart is written out in each.
const Command replies[] = {
    {"getShareMailCountInfo", [](Player& player, const Json&) { return reportsToday(player); }},
    {"shareHeroLog", shares({LinkType::HERO, "我分享了武将", hero})},
    {"shareMilitaryBookLog",
     shares({LinkType::BOOK, "我分享了兵书",
             [](Player& player, int64_t id) { return piece(player, BOOK, "umb_id", id, "mb_id", "md_id", "militaryBookAdd"); }})},
    {"shareHeroStarLog", shares({LinkType::JEWEL, "我分享了将星",
                                 [](Player& player, int64_t id) { return piece(player, JEWEL, "uhsid", id, "hsid", "hsid", "heroStar"); }})},
    {"shareSeasonTalisman",
     shares({LinkType::TREASURE, "我分享了宝物",
             [](Player& player, int64_t id) { return piece(player, TREASURE, "ue_id", id, "e_id", "e_id", "seasonTailsman"); }})},
    {"shareBattleLog", sharesReport({LinkType::BATTLE, "我分享了战报", report})},
    {"shareSpyLog", sharesReport({LinkType::SCOUTING, "我分享了侦查报告", report})},
    {"sharePersonalArenaLog", sharesReport({LinkType::DUEL, "我分享了竞技场战报", duel})},
    {"shareResBattleLog", sharesReport({LinkType::GATHERING, "我分享了采集报告", gathering})},
};

}  // namespace
}  // namespace server
