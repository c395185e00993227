// A battle: its outcome is the title, then where and for what, then who fought and how each hero did.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/mail/fight_sides.h"
#include "game/mail/fight_text.h"
#include "game/mail/report_detail.h"
#include "game/net/message_handler.h"
#include "game/player/lady.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"

namespace {

// Turns one side of the report into what drawSides takes. The heroes come as encoded text and are
// decoded here.
FightSide read(const Fight::Side& side) {
  Party party{.state = side.state(), .name = partyName(side)};
  for (const Json& hero : decoded(side.heroes())) {
    Fighter fighter = readFighter(hero);
    // The name in the config replaces the one that readFighter gave; a hero without a row there
    // keeps his.
    if (const Json known = ConfigData::find("monst", fighter.face.id)) fighter.face.name = Hero{known}.name();
    party.heroes.push_back(fighter);
  }
  // The player's own side gets his present picture, anybody else's the one the report carries.
  return {party, side.uid() == ownUid() ? getPlayerHead() : headOf(side.photoType(), side.photo())};
}

class BattleReport : public ReportDetail {
 public:
  BattleReport() : ReportDetail(Report::Battle, "shareBattleLog") {}

 private:
  void open(const Args& given) override {
    // Emptied before the base class opens the dialog, so that a former battle does not show while
    // the new one is awaited.
    report = {};
    ReportDetail::open(given);
  }
  void take(const Reply& reply) override {
    report = {reply.el(2)};
    // A reply without a third element leaves the type to the mail itself.
    type = reply.el(3) ? reply.el(3).as<int>() : mail.type();
    fight = report.row["bid"];
  }

  void draw() override {
    ui["list"].show(static_cast<bool>(report));
    ui["lbl_title"].text(report ? fightTitle(report, type) : "").color(wonByViewer(report) ? kWonTitle : kLostTitle);
    drawHead(report.row);
    // Without a report the list is hidden and the title empty; everything below needs its rows.
    if (!report) return;
    const Viewer viewer = viewerOf(report);
    drawLines(ui["pnl_parties"], fightParties(report, type), kCentred);
    drawLines(ui["pnl_drop"], fightGains(report, watcher));
    drawLines(ui["pnl_hostage"], hostageNews(report), kCentred);
    drawKeepsakes();
    FightSide attackers = read(report.attacker());
    // In this kind of battle the attacker is shown as the player himself, whatever the row says.
    // fightParties does the same in its sentence.
    if (report.kind() == BATTLE_TYPE::ATK_ACT) {
      attackers.party.state = Uinfo::getUState();
      attackers.party.name = Uinfo::getPlayerName();
      attackers.head = getPlayerHead();
    }
    // Only a defending viewer turns the sides round; for onlookers the attackers stay on the left.
    drawSides(ui, attackers, read(report.defender()), {.defendersFirst = viewer == Viewer::Defender, .owners = manyPlayers()});
  }

  void drawKeepsakes() {
    const std::vector<Drop> own = keepsakes(report, watcher);
    ui["pnl_female"].show(!own.empty());
    fillList(ui["pnl_female"], "FemaleChipItem", own, [](const Widget& cell, const Drop& piece) {
      const ItemView view = getItemInfo({piece.item(), piece.count()});
      // keepsakes lets through only pieces for which this lookup finds a lady, so it can be used
      // here without a test.
      cell["img_head"].picture(getFemaleHeroHeadPath(Lady{ConfigData::getFemaleHeroInfoByPiece(piece.item())}.id()));
      cell["img_qua"].picture(getItemBgByQua(view.quality));
      cell["lbl_count"].text("x" + numberFormat(piece.count()));
      cell["lbl_name"].text(view.name);
    });
  }

  bool manyPlayers() const {
    // Either the type of the mail or the kind of the battle is enough to have the owners' names
    // under the heroes.
    constexpr int64_t kKinds[] = {96, FightKind::RANGE, FightKind::CASTLES, BATTLE_TYPE::ATK_ACT};
    return type == MailType::BATTLE_STATE || type == MailType::BATTLE_CITY || std::ranges::count(kKinds, report.kind()) > 0;
  }

  Fight report{};                                          // nothing until it has come
  int type = 0;                                            // of the mail, as the report says it
};
const DialogEntry<BattleReport> entry{
    "MailDetail_br", {.layout = "MailDetail_br", .full = true, .sample = {Json::map({{"mid", 164}, {"mtype", MailType::BATTLE_NORMAL}})}}};

}  // namespace
