// The tyrant who has seized the capital: what happens now and the way there, his army, and who does most against him.
#include "engine/time.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/hero.h"
#include "game/player/ranking.h"
#include "game/ui/countdown.h"
#include "game/ui/empty_list.h"
#include "game/ui/managers.h"
#include "game/unrest/current_unrest.h"
#include "game/unrest/unrest.h"
#include "game/world/capital.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

constexpr Color kInk = DarkWindowTxtColor::CUSTOM;
const char* bannerOf(int step) { return step == TyrantStep::Vanguard ? "ui_hp/images/banner_017.jpg" : "ui_hp/images/banner_016.jpg"; }

class TyrantNews : public Dialog {
 public:
  TyrantNews() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_func"].onTap([this] { go(); });
  }

 private:
  void open(const Args&) override {
    news = {};
    next.emplace(shown, [this] { fetch(); });
    refresh();
    fetch();
  }
  void fetch() {
    ask(shown, Request("getAct179Info").wait(Wait::Quiet).tell(Tell::Toast).failed([this] { close(); }), [this](const Reply& reply) {
      news = reply.el(2);
      refresh();
    });
  }

  int step() const { return news["step"].as<int>(); }

  void refresh() override {
    ui["lbl_title"].text("");
    for (const char* part : {"img_desc", "img_func", "img_city"}) ui[part].hide();
    if (!news) return;
    ui["img_banner"].picture(bannerOf(step()));
    switch (step()) {
      case TyrantStep::Announced: return announce();
      case TyrantStep::Vanguard:
        return tellOf("董卓麾下强将吕布守卫洛阳", runs("    吕布一骑当千，强横无比，请集合各国之力，攻破洛阳(250,250)，攻击董卓", {kInk}, {}, 24),
                      "前往讨伐");
      case TyrantStep::Master: return showArmies();
      case TyrantStep::Slain:
        return tellOf(
            "贼首董卓已经伏诛",
            runs("积分商城开启时间24小时，|BOSS积分不通用，请各位玩家尽快前往洛阳(250,250)兑换积分", {DarkWindowTxtColor::RED, kInk}, {}, 24),
            "前往兑换");
      default: tell(Tell::Toast, runs("活动已结束")); close();
    }
  }

  void tellOf(const std::string& title, const Runs& text, const char* way = nullptr) const {
    ui["lbl_title"].text(tr(title));
    ui["img_desc"].show();
    write(ui["pnl_desc"], text, kCentred);
    ui["img_func"].show(way);
    if (way) ui["btn_func"].text(tr(way));
  }

  void announce() const {
    const Time::Calendar day = Time::calendar(unrest(Unrest::Tyrant).start());
    tellOf(tr("董卓之乱活动将于{1}月{2}日开启", {day.month, day.day}),
           runs("    董卓拥兵入京，废立天子，火烧宫阙，占据洛阳。各路诸侯闻之无不切齿，共约起兵讨贼。\n|    "
                "击杀每一阶段首领的国家，全体玩家均可获得奖励。",
                {kInk, DarkWindowTxtColor::RED}, {}, 24));
  }

  // He sends his generals against the cities of the players: whom they attack now, or who comes next.
  void showArmies() {
    ui["lbl_title"].text(tr("董卓派出麾下强将攻击各位主公"));
    ui["img_city"].show();
    const Json cities = news["step_2_battle"];
    const bool fights = cities.size() > 0;
    ui["lbl_step2"].text(fights ? tr("以下城池受到攻击：") : tr("下一波进攻："));
    ui["lbl_time"].show(!fights);
    if (fights) return fillList(ui["list_city"], "BOSS_UNREST_ITEM", cities, drawCity);
    countdown(shown, ui["lbl_time"], {.end = news["step_2_next_ts"].whole(), .pattern = runs("距离军队出发还有{1}")});
    next->due(news["step_2_next_ts"].whole());
    Json generals = news["step_2_next_npc"];
    rows::sort(generals, {{"h_qua", Down}});
    fillList(ui["list_city"], "BOSS_UNREST_ITEM_2", generals, drawGeneral);
  }

  static void drawCity(const Widget& cell, const Json& city) {
    constexpr float kSmall = 0.7f;
    const Spot spot = Spot::of(Land{city}.castleId());
    drawLand(cell["pnl_city"].scale(kSmall),
             {Json::map({{"land_type", LandType::CASTLE}, {"land_lv", Land{city}.ownLevel()}, {"state", Profile{city}.state()}})});
    cell["lbl_name"].text(tr("Lv.{1}{2}", {Land{city}.ownLevel(), Profile{city}.name()}));
    cell["lbl_pos"].text(fmt::format("({},{})", spot.x, spot.y));
    cell["root"].onTap([spot] { World::visit(spot); });
  }

  static void drawGeneral(const Widget& cell, const Json& general) {
    const Hero hero{general};
    HeroFace face = faceOfMonster(hero.id());
    face.quality = hero.quality();
    drawHero(cell["head"], face);
    cell["lbl_name"].text(tr("Lv.{1}{2}", {hero.level(), face.name}));
    cell["lbl_blood"].text(tr("兵力 {1}", {hero.maxSoldiers()}));
  }

  void go() const {
    if (step() != TyrantStep::Slain) return World::visit(Spot::capital());
    World::visit(Spot::capital(), [] {
      if (const Land* const capital = World::landAt(Spot::capital())) Capital::openDetail(*capital);
    });
  }

  Json news;
  std::optional<Deadline> next;                            // of his armies
};
const DialogEntry<TyrantNews> newsEntry{"BossUnrestDetail", {.layout = "BossUnrestDetail"}};

class TyrantArmy : public Dialog {
 public:
  TyrantArmy() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_store"].onTap([] {
      constexpr int kAfterTheUnrest = 2;
      openDialog("CptWarStore", kAfterTheUnrest);
    });
    ui["btn_rank"].onTap([] { openDialog("BossUnrestRank"); });
  }

 private:
  void open(const Args& given) override {                  // the record of the capital
    const Land capital{given.el(1)};
    const int step = unrest(Unrest::Tyrant).step();
    const bool isMaster = step == TyrantStep::Master;
    ui["lbl_step"].text(isMaster ? tr("第二阶段") : tr("第一阶段"));
    ui["lbl_name"].text(isMaster ? tr("董卓") : tr("董卓军前锋-吕布"));
    ui["img_bg"].picture(bannerOf(step));
    ui["lbl_pos"].text(tr("位置({1},{2})", {capital.spot().x, capital.spot().y}));
    countdown(shown, ui["lbl_act_time"], {.end = unrest(Unrest::Tyrant).end(), .pattern = runs("活动倒计时:{1}")});
    draw({}, {});
    ask(shown, Request("getAct179Info").wait(Wait::Box),
        [this, isMaster](const Reply& reply) { draw(reply.el(2)["boss_blood"], reply.el(2)["defeat_boss_drop"].el(isMaster ? 2 : 1)["defeat"]); });
  }

  void draw(const Json& soldiers, const Json& loot) const {
    const int64_t left = soldiers["bloodleft"].whole(), all = soldiers["bloodmax"].whole();
    ui["lbl_boss_blood"].text(all > 0 ? fmt::format("{}/{}", countText(left), countText(all)) : "");
    ui["progress_boss_blood"].percent(percentOf(left, all));
    fillItems(ui["reward_list"], getRewardTable(loot), {.count = false, .cell = "reward_item"}, {.columns = 4});
  }
};
const DialogEntry<TyrantArmy> army{"CheckCapitalInfo", {.layout = "CheckCapitalInfo", .sample = {Json::map({{"pos_x", 250}, {"pos_y", 250}})}}};

class TyrantRanking : public Dialog {
 public:
  TyrantRanking() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    show({});
    ask(shown, Request("getAct179Rank").wait(Wait::Box).failed([this] { close(); }), [this](const Reply& reply) { show(reply.el(2)); });
  }

  void show(const Json& ranks) const {
    fillList(ui["list_rank"], "rank_row", ranks, [](const Widget& cell, const Json& row, int place) {
      RankRow rank = readRank(row);
      rank.rank = place;
      drawRank(cell, rank);
    });
    if (!ranks) sayNothing(ui["list_rank"]);
    scrollTo(ui["list_rank"], 1, 1);
  }
};
const DialogEntry<TyrantRanking> ranking{"BossUnrestRank", {.layout = "boss_unrest_rank"}};

}  // namespace
