// A battle: its outcome is the title, then where and for what, then who fought and how each hero did.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/mail/fight_sides.h"
#include "game/mail/fight_text.h"
#include "game/mail/report_detail.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"

namespace {

FightSide sideOf(const Json& report, const char* side) {
  const std::string its = side;
  const bool isOwn = report["uid_" + its].whole() == ownUid();
  Party party{.state = report[its + "_state"].as<int>(), .name = partyName(report, side)};
  for (const Json& hero : parsed(report[its + "_info"])) {
    Fighter fighter = readFighter(hero);
    if (const Json known = ConfigData::find("monst", fighter.face.id)) fighter.face.name = known["h_name"].text();
    party.heroes.push_back(fighter);
  }
  return {party, isOwn ? getPlayerHead() : headOf(report[its + "_photo_type"], report[its + "_photo"])};
}

class BattleReport : public ReportDetail {
 public:
  BattleReport() : ReportDetail(Report::Battle, "shareBattleLog") {}

 private:
  void open(const Args& given) override {
    report = {};
    ReportDetail::open(given);
  }
  void take(const Reply& reply) override {
    report = reply.el(2);
    type = reply.el(3) ? reply.el(3).as<int>() : mail.type();
    fight = report["bid"];
  }

  void draw() override {
    ui["list"].show(static_cast<bool>(report));
    ui["lbl_title"].text(report ? fightTitle(report, type) : "").color(wonByViewer(report) ? kWonTitle : kLostTitle);
    drawHead(report);
    if (!report) return;
    const Viewer viewer = viewerOf(report);
    drawLines(ui["pnl_parties"], fightParties(report, type), kCentred);
    drawLines(ui["pnl_drop"], fightGains(report, watcher));
    drawLines(ui["pnl_hostage"], hostageNews(report), kCentred);
    drawKeepsakes();
    FightSide attackers = sideOf(report, "atk");
    if (report["btype"].whole() == BATTLE_TYPE::ATK_ACT) {
      attackers.party.state = Uinfo::getUState(), attackers.party.name = Uinfo::getPlayerName();
      attackers.head = getPlayerHead();
    }
    drawSides(ui, attackers, sideOf(report, "def"), {.defendersFirst = viewer == Viewer::Defender, .owners = manyPlayers()});
  }

  void drawKeepsakes() {
    const std::vector<Json> own = keepsakes(report, watcher);
    ui["pnl_female"].show(!own.empty());
    fillList(ui["pnl_female"], "FemaleChipItem", own, [](const Widget& cell, const Json& piece) {
      const int item = piece["itemid"].as<int>();
      const ItemView view = getItemInfo({item, piece["count"].whole()});
      cell["img_head"].picture(getFemaleHeroHeadPath(ConfigData::getFemaleHeroInfoByPiece(item)["fhid"].as<int>()));
      cell["img_qua"].picture(getItemBgByQua(view.quality));
      cell["lbl_count"].text("x" + numberFormat(piece["count"].whole()));
      cell["lbl_name"].text(view.name);
    });
  }

  bool manyPlayers() const {
    constexpr int64_t kKinds[] = {96, FightKind::RANGE, FightKind::CASTLES, BATTLE_TYPE::ATK_ACT};
    return type == MailType::BATTLE_STATE || type == MailType::BATTLE_CITY || std::ranges::count(kKinds, report["btype"].whole()) > 0;
  }

  Json report{};                                           // nothing until it has come
  int type = 0;                                            // of the mail, as the report says it
};
const DialogEntry<BattleReport> entry{
    "MailDetail_br", {.layout = "MailDetail_br", .full = true, .sample = {Json::map({{"mid", 164}, {"mtype", MailType::BATTLE_NORMAL}})}}};

}  // namespace
