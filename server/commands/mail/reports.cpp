// What reports say in full. Those that others share are the player's own here, for his are the only ones.
#include "game/core/rows.h"
#include "server/commands/battle/fights.h"
#include "server/mail.h"

namespace server {
namespace {

constexpr const char* kGone = "邮件已删除";

// A side of the fight, as its log has it.
void addSide(Json& report, const Json& log, const char* letter, const std::string& side) {
  const Json lord = log["pInfo"][letter];
  report.set(side + "_info", log["hero_info"][side + "_hero"].write());
  if (lord["uid"]) report.set(side + "_photo_type", 1);
  report.set(side + "_photo", lord["p"]);
}

Json battle(const Player& player, const Json& id) {
  const Json mail = mailOf(player, id), log = foughtBefore(player, mail["topinfo"]["bid"].whole());
  if (!mail) return refuse(kGone);
  if (!log) return refuse("战报已失效");
  Json report = mail["topinfo"];
  for (const char* field : {"ts", "date"}) report.set(field, mail[field]);
  addSide(report, log, "a", "atk");
  addSide(report, log, "d", "def");
  report.set("rob_info", Json::map({{"drop", log["rob_info"]}}).write());
  Json lords = Json::map();
  for (const Json& lord : log["pInfo"])
    if (lord["uid"]) lords.set(lord["uid"].text(), Json::map({{"uid", lord["uid"]}, {"uname", lord["n"]}}));
  report.set("relateUinfo", lords);
  return ok(report, mail["mtype"]);
}

Json gathering(const Player& player, const Json& id) {
  const Json mail = mailOf(player, id), number = mail["fight"];
  if (!mail) return refuse(kGone);
  return ok(0, number ? Json::array({Json::map({{"autoid", number}})}) : Json::array());
}

Json scouting(const Player& player, const Json& id) {
  const Json mail = mailOf(player, id);
  return mail ? ok(Json::map({{"ts", mail["ts"]}, {"date", mail["date"]}, {"content", mail["content"]}})) : refuse(kGone);
}

const Command replies[] = {
    {"getBattleReportDetail2", [](Player& player, const Json& given) { return battle(player, given.el(1)); }},
    {"getSharedBattleReportDetail2", [](Player& player, const Json& given) { return battle(player, given.el(1)); }},
    {"getResReportDetail", [](Player& player, const Json& given) { return gathering(player, given.el(1)); }},
    {"getSharedResReportDetail", [](Player& player, const Json& given) { return gathering(player, given.el(1)); }},
    {"getSpyMailDetails", [](Player& player, const Json& given) { return scouting(player, given.el(1)); }},
    {"getSharedSpyMailDetails", [](Player& player, const Json& given) { return scouting(player, given.el(1)); }},
};

}  // namespace
}  // namespace server
