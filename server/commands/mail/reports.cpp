// What reports say in full: his own, and those that others have shared.
#include "game/core/rows.h"
#include "server/commands/battle/fights.h"
#include "server/mail.h"
#include "server/people.h"

namespace server {
namespace {

// A side of the fight, as its log has it.
void addSide(Json& report, const Json& log, const char* letter, const std::string& side) {
  // The log names the sides in two ways: by letter in pInfo, by word in hero_info. The heroes go
  // out as text, not as an array.
  const Json lord = log["pInfo"][letter];
  report.set(side + "_info", log["hero_info"][side + "_hero"].write());
  if (lord["uid"]) report.set(side + "_photo_type", 1);
  report.set(side + "_photo", lord["p"]);
}

Json battle(const Player& owner, const Json& mail) {
  // Looked up with the owner of the mail, who need not be the one who reads it.
  const Json log = foughtBefore(owner, mail["topinfo"]["bid"].whole());
  if (!log) return refuse("战报已失效");
  Json report = mail["topinfo"];
  for (const char* field : {"ts", "date"}) report.set(field, mail[field]);
  addSide(report, log, "a", "atk");
  addSide(report, log, "d", "def");
  report.set("rob_info", Json::map({{"drop", log["rob_info"]}}).write());
  Json lords = Json::map();
  // A side without a uid is no player and is left out here.
  for (const Json& lord : log["pInfo"])
    if (lord["uid"]) lords.set(lord["uid"].text(), Json::map({{"uid", lord["uid"]}, {"uname", lord["n"]}}));
  report.set("relateUinfo", lords);
  // The plain number belongs to its owner's fights. The shared one lets other readers ask for it
  // too.
  report.set("bid", sharedNumber(owner, report["bid"].whole()));
  return ok(report, mail["mtype"]);
}

Json gathering(const Player& owner, const Json& mail) {
  // Without a fight the report is still answered, with an empty list.
  const Json number = mail["fight"];
  return ok(0, number ? Json::array({Json::map({{"autoid", sharedNumber(owner, number.whole())}})}) : Json::array());
}

Json scouting(const Player&, const Json& mail) { return ok(Json::map({{"ts", mail["ts"]}, {"date", mail["date"]}, {"content", mail["content"]}})); }

// Wraps a teller of reports in the checks common to all of them. The number is split into owner
// and mail; one's own mails can always be read, those of others once sharing has set their
// "shared" mark. Without an owner the mail stays empty, and testing it first keeps told from
// following a null owner.
Command::Answer reads(Json (*told)(const Player& owner, const Json& mail)) {
  return [told](Player& player, const Json& arguments) {
    const auto [owner, number] = sharedBy(player, arguments.el(1).whole());
    const Json mail = owner ? mailOf(*owner, number) : Json();
    const bool mayRead = owner == &player || mail["shared"].flag();
    return mail && mayRead ? told(*owner, mail) : refuse("邮件已删除");
  };
}

const Command replies[] = {{"getBattleReportDetail2", reads(battle)}, {"getSharedBattleReportDetail2", reads(battle)},
                           {"getResReportDetail", reads(gathering)},  {"getSharedResReportDetail", reads(gathering)},
                           {"getSpyMailDetails", reads(scouting)},    {"getSharedSpyMailDetails", reads(scouting)}};

}  // namespace
}  // namespace server
