// The last duels, as the player saw them, and the report of one: who fought, what each hero did, and how the ranks have changed.
#include "game/player/records.h"

#include "engine/time.h"
#include "game/arena/yard.h"
#include "game/battle/duel_report.h"
#include "game/battle/soldier.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/player/share.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr Color kYellow{255, 236, 170}, kLostRed{255, 122, 92};
constexpr const char* kShare = "sharePersonalArenaLog";

int64_t ownUid() { return User::profile().uid(); }

std::string when(int64_t stamp) { return Time::text(stamp, Time::midnight(stamp) == Time::midnight(getSvcTime()) ? "%H:%M" : "%m-%d"); }

// How many places who looks has risen or fallen. Whoever fails to win a place takes nobody's.
int64_t changeOf(const Json& record, FightView view) { return view.attacking == view.won ? std::max<int64_t>(0, record["change"].whole()) : 0; }

Runs outcome(const Json& record, FightView view) {
  const char* const kTexts[2][2] = {{"防守失败", "防守成功"}, {"挑战失败", "挑战成功"}};
  const int64_t change = changeOf(record, view);
  Runs text = runs(kTexts[view.attacking][view.won], {kYellow}, {}, 23);
  if (change > 0) text = text + runs(view.won ? "(提升{1}名)" : "(降低{1}名)", {kYellow}, {change}, 23);
  return text + Runs{RTE(" " + when(record["ts"].whole()), 23, kYellow)};
}

class BattleArenaRecords : public Dialog {
 public:
  BattleArenaRecords() {
    for (const char* way : {"btn_close", "shade"}) ui[way].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    ask(shown, Request("getPersonalArenaRecord").tell(Tell::Toast), [this](const Reply& reply) {
      records = reply.el(2);
      rows::sort(records, {{"ts", Down}});
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["l_records"], "BattleArenaRecordsItem", records, [this](const Widget& cell, const Json& record) {
      const FightView view = fightView(record, ownUid());
      loadPlayerHead(cell["head"]["face"], record["photo"].as<int>());
      cell["img_result"].picture(view.won ? "campaign/passed.png" : "battle/lost.png");
      write(cell["pnl_kind"], outcome(record, view), kLeft);
      write(cell["pnl_names"],
            runs("{1}|({2})| VS {3}", {kYellow, view.won ? DarkWindowTxtColor::GREEN : kLostRed, kYellow},
                 {Uinfo::getPlayerName(), tr(view.won ? "成功〔fight〕" : "失败〔fight〕"), record["name"]}, 21),
            kLeft);
      cell["btn_share"].onTap([this, id = record["log_id"].whole()] { shareMail(shown, kShare, id); });
      cell["btn_replay"].onTap([record] { openDialog("BattleArenaRecordDetail", record["log_id"], record); });
    });
  }

  Json records;
};

class BattleArenaRecordDetail : public Dialog {
 public:
  BattleArenaRecordDetail() {
    ui["btn_share"].onTap([this] { shareMail(shown, kShare, id); });
    ui["btn_replay"].onTap(
        [this] { replay(shown, Request("getPersonalArenaBattleLog", id, "pvp1"), 0, Json::map({{"se_type", from}, {"oth_info", record}})); });
  }

 private:
  void open(const Args& given) override {                  // its number and record; after a replay in a chat also "mail", "pvp2", true
    id = given.el(1).whole();
    record = given.el(2);
    from = given.el(4) ? given.el(4).text() : "pvp1";
    ui["btn_share"].show(!given.el(5).flag());
    report = {};
    refresh();
    ask(shown, Request("getPersonalArenaReport", id).failed([this] { close(); }), [this](const Reply& reply) {
      report = readLog(reply.el(2));
      refresh();
      scrollTo(ui["list_br_detail"], 1, 1);                // the one before may have been read to its end
    });
  }

  void refresh() override {
    for (const char* part : {"pnl_head", "pnl_rank", "fighter_1", "fighter_2", "list_br_detail"}) ui[part].show(static_cast<bool>(report.record));
    if (!report.record) return;
    const FightView view = fightView(record, ownUid());
    writeHeadline(view);
    const auto kindOf = [this](bool attacker) {
      const auto& heroes = report.parties[attacker ? 0 : 1].heroes;
      return generalKind(heroes.empty() ? "" : heroes.front().face.portrait);
    };
    fillYard(ui["pnl_1"], {kindOf(view.attacking), kindOf(!view.attacking)}, view.won ? Duel::LeftWon : Duel::RightWon);
    drawDuel(ui["list_br_detail"], report, view.attacking);
  }

  void writeHeadline(FightView view) const {
    const std::string &attacker = report.parties[0].name, &defender = report.parties[1].name;
    const char* const result = view.won ? "成功〔fight〕" : "失败〔fight〕";
    const std::string& own = view.attacking ? attacker : defender;
    write(ui["pnl_head"],
          runs("{1} {2} {3} {4}", {kYellow}, {own, tr(view.attacking ? "进攻" : "防守"), view.attacking ? defender : attacker, tr(result)}),
          kCentred);
    const int64_t change = changeOf(record, view);
    const std::string way = tr(view.won ? "上升" : "下降");
    const bool shared = record["share_uid"].flag();
    write(ui["pnl_rank"],
          change == 0 ? Runs{}
          : shared    ? runs("本次战斗使{1}排名{2}{3}名", {DarkWindowTxtColor::GREEN}, {own, way, change})
                      : runs("本次战斗使玩家排名{1}{2}名", {DarkWindowTxtColor::GREEN}, {way, change}),
          kCentred);
  }

  int64_t id = 0;
  Json record;                                             // who attacked whom, and what it did to their ranks
  std::string from;                                        // where the player goes after a replay
  BattleLog report;
};

const Json kRecord = Json::map({{"log_id", 5}, {"atk_uid", 1001}, {"def_uid", 2011}, {"result", 1}, {"change", 1}});
const DialogEntry<BattleArenaRecords> records{"BattleArenaRecords", {.layout = "BattleArenaRecords"}};
const DialogEntry<BattleArenaRecordDetail> detail{"BattleArenaRecordDetail",
                                                  {.layout = "BattleArenaRecordDetail", .title = "战报详情", .sample = {5, kRecord}}};

}  // namespace
