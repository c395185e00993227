// What a march has gathered or explored; and the fight, when somebody wanted the place for himself.
#include "game/battle/log_sides.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/mail/fight_sides.h"
#include "game/mail/report_detail.h"
#include "game/net/message_handler.h"
#include "game/player/hero.h"
#include "game/state/state_look.h"
#include "game/world/land.h"

namespace {

constexpr float kLine = 26, kText = 24;
constexpr Color kThing{53, 96, 63}, kBonus{196, 82, 42};

struct Outcome {
  const char *title = "", *text = "";
};
constexpr Outcome kOutcomes[] = {{"采集完成", "你的武将圆满完成采集任务,现已回城"},          // from 2
                                 {"防守失败", "您的武将在采集时，被他人驱逐，现已回城"},
                                 {"采集中断", "您的武将在采集时，采集点发生变迁，现已回城"},
                                 {"采集中断", "您的武将采集时,被主动召回,现已回城"}};
// Counted like "stu", so it is the second row of the table, not the fourth.
constexpr int kDrivenOff = 3;

Outcome outcomeOf(const Json& content) {
  // "stu" 3 gives place 1, the defeat. Values outside the table give an empty title and text
  // instead of reading past it.
  const int64_t place = content["stu"].whole() - 2;
  return place >= 0 && place < std::ssize(kOutcomes) ? kOutcomes[place] : Outcome();
}
bool explores(const Json& content) {
  // Relies on the old mines standing together in LandType, from silver to iron.
  return content["res_type"].whole() >= LandType::OLD_SILVER && content["res_type"].whole() <= LandType::OLD_IRON;
}

std::string resultOf(const Json& content) {
  // "extra" is what tells a finished exploration from one called back; gainsOf goes by the same
  // sign.
  if (explores(content)) return tr(content["extra"] ? "你的武将圆满完成探访任务,现已回城" : "您的武将探访时,被主动召回,现已回城");
  // When the mail names an opponent this stays empty, and draw hides the label: placeOf then says
  // who took the point.
  return LogSides{content} ? "" : tr(outcomeOf(content).text);
}

Runs placeOf(const Json& content) {
  const auto said = [](const char* source, const std::vector<Runs>& values) { return placed(source, {kMailInk}, values, kLine); };
  const auto name = [](const std::string& text) { return Runs{RTE(text, kLine, kMailInk)}; };
  const Json aim = content["aim_pos"];
  const LogSide attacker = LogSides{content}.attacker();
  // Without an opponent only the place is told, as explored or gathered.
  if (!LogSides{content}) return said(explores(content) ? "探访位置{1}" : "采集位置{1}", {placeLink(aim)});
  return said("您的采集点{1}被[{2}]{3}{4}攻陷", {placeLink(aim), name(stateLook(attacker.state().as<int>()).shortName), name(attacker.name()),
                                                 placeLink(content[content["enemy_pos"] ? "enemy_pos" : "ori_pos"])});
}

// "id|count|whether it is a bonus" each, then what else there was: also what nobody knows here.
Runs itemsOf(const Json& content) {
  Runs all;
  const auto add = [&all](const Json& known, int64_t count, bool bonus) {
    all.push_back(RTE(tr("{1}x{2}", {known ? known["name"] : "??", numberFormat(count)}), kText, kThing));
    // A run of its own, because the remark has another colour. It is added even without a bonus,
    // since it carries the line break.
    all.push_back(RTE((bonus ? tr("(采集加成)") : "") + "\n", kText, kBonus));
  };
  for (const std::string& entry : fields(content["get"].text(), ',')) {
    const auto [id, count, bonus] = numbers<3>(entry, '|');
    if (const Json known = ConfigData::find("item", id); known && count > 0) add(known, count, bonus > 0);
  }
  for (const std::string& entry : fields(content["extra"].text(), ',')) {
    const auto [id, count] = numbers<2>(entry, '|');
    if (count > 0) add(ConfigData::find("item", id), count, false);
  }
  return all;
}

Runs gainsOf(const Json& content) {
  // Only an exploration can be lost: called back, it brought no "extra". The heading then says
  // that there is nothing, and the list of items is left away.
  const bool explored = explores(content), lost = explored && !content["extra"];
  const std::string time = timeText(content["do_ts"].whole(), TimeText::WordsToMinute);
  Runs all = runs(explored ? "探访时间:{1}\n" : "采集时间:{1}\n", {kMailInk}, {time}, kText);
  all = all + runs(lost ? "探访过程主动撤回无法获得任何资源和道具奖励\n" : explored ? "探访获得:\n" : "采集获得:\n", {kMailInk}, {}, kText);
  // An empty list is written out as "none", so the heading does not stand alone.
  if (const Runs things = itemsOf(content); !lost) all = all + (things.empty() ? Runs{RTE(tr("无") + "\n", kText, kThing)} : things);
  const Training taught{content["exp"]};
  if (const int hero = taught.hero()) {
    const Hero known{ConfigData::find("monst", hero)};
    all = all + runs("Lv.{1} {2} 经验+{3}", {kMailInk}, {taught.after(), known ? known.name() : "??", taught.points()}, kText);
  }
  return all;
}

class GatherReport : public ReportDetail {
 public:
  GatherReport() : ReportDetail(Report::Gathering, "shareResBattleLog") {}

 private:
  void open(const Args& given) override {
    // Emptied before the base class opens the dialog, or a former fight would stand there in place
    // of the sheet.
    log = {};
    ReportDetail::open(given);
  }
  void take(const Reply& reply) override {                 // all fights about the place; the last one decided
    const Json fights = reply.el(3);
    // Elements count from 1, so the one at size() is the last.
    fight = fights.el(fights.size())["autoid"];
    // The mail is complete without a fight. With one, its log is a second request, and until that
    // is answered the sheet stays up.
    if (fight)
      ask(shown, Request("getBattleLog", fight).tell(Tell::Toast), [this](const Reply& found) {
        log = decoded(found.el(2));
        refresh();
      });
  }
  void refused() override {}                               // what the mail itself says stays

  // Works with and without the log: "list" and "sheet" have the same three parts for result, place
  // and gains, so the code below fills whichever is shown.
  void draw() override {
    const Json content = mail.content();
    const Outcome outcome = outcomeOf(content);
    const bool fought = static_cast<bool>(log);
    drawHead(mail.row);
    // Only being driven off has the colour of defeat; a march called back keeps the other one.
    ui["lbl_title"].text(tr(outcome.title)).color(content["stu"].whole() == kDrivenOff ? kLostTitle : kWonTitle);
    ui["list"].show(fought);
    ui["sheet"].show(!fought);
    // Hangs on the id of the fight and not on its log, so sharing is possible before the log has
    // come.
    ui["btn_share"].show(static_cast<bool>(fight));
    const Widget sheet = ui[fought ? "list" : "sheet"];
    sheet["lbl_result"].text(resultOf(content)).show(!resultOf(content).empty());
    drawLines(sheet["pnl_position"], placeOf(content), kCentred);
    drawLines(sheet["pnl_get"], gainsOf(content));
    if (fought) drawFight();
  }

  void drawFight() {
    // The log is read twice: readLog gives the parties with their heroes, LogSides the pictures.
    // Party 0 belongs to the attacker and 1 to the defender, and the two calls below must keep
    // them paired.
    const BattleLog fought = readLog(log);
    const auto side = [&](size_t party, const LogSide& who) -> FightSide {
      // With a photo it is a player's picture, kind 1; without one, kind 0 leads headOf to its
      // fixed picture.
      return {fought.parties[party], headOf(who.photo() ? 1 : 0, who.photo())};
    };
    const std::vector<Fighter>& attackers = fought.parties[0].heroes;
    drawSides(ui, side(0, LogSides{log}.attacker()), side(1, LogSides{log}.defender()),
              {.defendersFirst = !attackers.empty() && attackers.front().uid != watcher});
  }

  Json log{};                                              // of the fight; nothing until it has come
};
// "stu" 3 and an opponent in "pInfo" make this the mail of somebody driven off, so placeOf takes
// its longer sentence.
const Json kSample = Json::map({{"mid", 122},              // with the fight that the local game has for it
                                {"mtype", MailType::COLLECT},
                                {"ts", 1'700'000'000},
                                {"date", "2023-11-14 17:26:00"},
                                {"content",
                                 R"({"stu": 3, "aim_pos": 1259251, "enemy_pos": 1262240, "res_type": 302, "do_ts": 8280, "get": "2|214000|1,10|2",
                                     "pInfo": {"a": {"s": 3, "n": "江上客"}}, "exp": {"h_id": 2000305, "alv": 96, "exp": 18400}})"}});
const DialogEntry<GatherReport> entry{"MailDetail_gat", {.layout = "MailDetail_gat", .full = true, .sample = {kSample}}};

}  // namespace
