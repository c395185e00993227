// What scouts have seen of a castle, in three steps; or that somebody has scouted the player's own.
#include "game/battle/log.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/mail/report_detail.h"
#include "game/net/message_handler.h"
#include "game/platform/profile.h"
#include "game/player/building.h"
#include "game/player/hero.h"
#include "game/state/state_look.h"
#include "game/world/land.h"

namespace {

constexpr int kSteps = 3;

std::string stateOf(const Profile& lord) { return stateLook(lord.state()).shortName; }

struct Line {
  const char* sign;
  std::string text;
};

std::vector<Line> stores(const Json& seen) {               // what the first step tells
  const auto count = [](const char* source, const Json& number) { return tr(source, {numberFormat(number.whole())}); };
  const Json stock = seen["resInfo"];
  return {{"look/seal-builder.png", count("城内人口x{1}", seen["people"])},
          {"look/seal-silver.png", count("银币x{1}", stock["num_coin"])},
          {"look/seal-wood.png", count("木材x{1}", stock["num_wood"])},
          {"look/seal-food.png", count("粮草x{1}", stock["num_food"])},
          {"look/seal-iron.png", count("镔铁x{1}", stock["num_metal"])}};
}

std::vector<Line> defence(const Json& seen) {              // and the second
  constexpr const char* kSeals[] = {"look/seal-foot.png", "look/seal-archers.png", "look/seal-riders.png"};
  const Building wall{rows::find(seen["building"], Building::kType, BuildingType::WALL)};
  std::vector<Line> all{{"ui/icon/icon_91.png", tr("城墙等级: Lv.{1}", {wall.level()})},
                        {"ui/icon/icon_89.png", tr("战斗力:{1}", {countText(Scouting{seen}.lord().power())})}};
  for (int troop = SoldierType::FOOT; troop <= SoldierType::RIDER; ++troop)
    all.push_back({kSeals[troop - 1], amountText(MILITARY_NAME(troop), numberFormat(rows::find(seen["soldier"], "type", troop)["count"].whole()))});
  return all;
}

// ---- Heroes, and what they are doing

struct Errand {
  int status;                                              // of the hero
  const char *out, *there;                                 // {1} the time, {2} the level, {3} the land, {4} whose
};
constexpr Errand kErrands[] = {{1, "({1}后到达目标 Lv.{2}流寇)", "(战斗中)"},          {2, "({1}后到达 皇城血战)", "(血战中)"},
                               {3, "({1}后到达目标  Lv.{2}{3})", "(Lv.{2}{3}采集中)"}, {97, "({1}后到达目标 {4})", "(皇城据点国战中)"},
                               {98, "({1}后到达目标 {4}的城池)", "(战斗中)"},          {99, "({1}后到达目标 {4})", "(战斗中)"}};

struct SeenMarch {
  Json row{};
  int64_t phase() const { return row["status"].whole(); }
  int64_t left() const { return row["end_leftts"].whole(); }             // seconds until he is there
  int land() const { return row["land_type"].as<int>(); }
  int landLevel() const { return row["land_lv"].as<int>(); }
  std::string aim() const { return row["aim_name"].text(); }
};

std::string doing(const Json& hero) {
  const SeenMarch march{hero["info"]};
  const int64_t status = hero["status"].whole(), phase = march.phase();
  if (status == 0) return tr("(驻守城池)");
  if (status == 4) return tr("(驻防中)");
  if (march.row.size() == 0) return tr("(未知)");
  const auto* const errand = std::ranges::find(kErrands, status, &Errand::status);
  if (errand == std::end(kErrands) || phase < 0 || phase > 2) return "";
  const std::string time = timeText(march.left(), TimeText::WordsToMinute);
  if (phase == 1) return tr("({1}后回城)", {time});
  const bool isTrain = status == 1 && phase == 0 && march.land() == LandType::POWDER_TRAIN;
  return tr(isTrain      ? "({1}后到达目标 火药部队)"
            : phase == 0 ? errand->out
                         : errand->there,
            {time, march.landLevel(), ConfigData::find("wild", march.land())["name"], quoted(march.aim())});
}

struct Seen {
  HeroFace face{};
  Json row{};
  std::string doing{};
};

Seen seenHero(const Json& row, const Json& index, const std::string& what) {
  const Hero one{row}, known{ConfigData::find("monst", one.id())};
  Json hero = Json::map({{Hero::kId, one.id()}, {"h_lv", one.level()}, {"soldierType", known.troop()}, {"headIcon", index}});
  hero.set("qua", one.quality() > 0 ? one.quality() : known ? known.quality() : 1);
  HeroFace face = readFighter(hero).face;
  face.name = known ? known.name() : "??";
  return {face, row, what};
}

std::vector<Seen> heroes(const Json& seen) {
  std::vector<Seen> all;
  for (const Json& hero : seen["wHeroInfo"]) all.push_back(seenHero(hero, {}, ""));
  for (const Json& hero : seen["heroWallDefendInfo"]) all.push_back(seenHero(hero, hero["index"], tr("(驻守城池)")));
  for (const Json& hero : seen["heroInfo"])
    all.push_back(seenHero(hero, Skin{ConfigData::find("hero_skin", Skin{hero}.id())}.picture(), doing(hero)));
  return all;
}

class ScoutReport : public ReportDetail {
 public:
  ScoutReport() : ReportDetail(Report::Scouting, "shareSpyLog") {}

 private:
  void open(const Args& given) override {
    report = {};
    ReportDetail::open(given);
  }
  void take(const Reply& reply) override { report = reply.el(2); }

  void draw() override {
    const Scouting seen{decoded(report["content"])};
    const bool byEnemy = seen.byEnemy(), success = seen.steps() > 0;
    drawHead(report);
    ui["list"].show(seen && !byEnemy);
    ui["list_fail"].show(seen && byEnemy);
    ui["lbl_title"].text(!seen ? "" : byEnemy ? tr(success ? "敌方侦察成功" : "敌方侦察失败") : tr(success ? "侦察成功" : "侦察失败"));
    ui["lbl_title"].color(success != byEnemy ? kWonTitle : kLostTitle);
    if (!seen) return;
    drawLines(ui[byEnemy ? "pnl_source" : "pnl_target"], whose(seen, byEnemy), kCentred);
    ui["lbl_warning"].text(tr(success ? "报告主公,敌方成功侦察了我军的信息,请留意敌军的行动!" : "报告主公,我方成功抵御了一次敌军的侦察行动!"));
    if (!byEnemy) drawSteps(seen);
  }

  static Runs whose(const Scouting& seen, bool byEnemy) {
    const Profile lord = seen.lord();
    const Spot spot = Land{lord.row}.spot();
    return runs(byEnemy ? "侦察来源：[{1}]Lv.{2} {3}" : "侦察目标：[{1}]Lv.{2} {3}", {kMailInk}, {stateOf(lord), lord.level(), lord.name()}, 24) +
           placeLink(spot.castleId());
  }

  // Each step shows, up to the first that failed.
  void drawSteps(const Scouting& seen) {
    const int reached = std::clamp(seen.steps(), 0, kSteps);
    for (int step = 1; step <= kSteps; ++step) {
      const Widget panel = ui[fmt::format("pnl_step_{}", step)];
      panel.show(step <= reached + 1);
      panel["pnl_ok"].show(step <= reached);
      panel["pnl_fail"].show(step > reached);
    }
    const Profile lord = seen.lord();
    if (reached == 0)
      ui["pnl_step_1"]["lbl_fail"].text(
          tr("侦查[{1}]{2}失败，请主公选择其他侦查方式，或提高侦查科技等级，提高侦查的成功率", {stateOf(lord), quoted(lord.name())}));
    const auto line = [](const Widget& cell, const Line& each) {
      cell["img"].picture(each.sign);
      cell["lbl"].text(each.text);
    };
    fillList(ui["pnl_step_1"]["pnl_ok"], "scout_line", stores(seen.row), line);
    fillList(ui["pnl_step_2"]["pnl_ok"], "scout_line", defence(seen.row), line);
    fillList(ui["pnl_step_3"]["pnl_ok"], "mail_ive_hero", heroes(seen.row), [](const Widget& cell, const Seen& hero) {
      const int64_t loyalty = Hero{hero.row}.loyalty();
      drawHero(cell["portrait"], hero.face);
      cell["lbl_lv"].text(tr("Lv.{1}", {hero.face.level}));
      cell["lbl_name"].text(hero.face.name);
      cell["lbl_state"].text(hero.doing);
      cell["lbl_blood"].text(tr("兵力:{1}", {Hero{hero.row}.soldiers()}));
      cell["lbl_loyalty"].text(tr("忠诚:{1}", {loyalty})).show(loyalty > 0);
    });
  }

  Json report{};                                           // {ts, date, content}; nothing until it has come
};
const DialogEntry<ScoutReport> entry{"MailDetail_ivt",
                                     {.layout = "MailDetail_ivt", .full = true, .sample = {Json::map({{"mid", 167}, {"mtype", MailType::IVT}})}}};

}  // namespace
