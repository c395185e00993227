// After a fight: who won, what it brought, who has grown, and the way on.
#include "engine/animation.h"
#include "engine/ui/layout.h"
#include "game/battle/advice.h"
#include "game/battle/duel_report.h"
#include "game/battle/frame.h"
#include "game/battle/hero_gain.h"
#include "game/battle/loot.h"
#include "game/battle/power_advice.h"
#include "game/battle/sample.h"
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/marks.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/platform/user.h"
#include "game/player/mission.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/ui/actions.h"
#include "game/ui/question.h"

namespace {

// Which part of the page shows how a fight ended.
struct View {
  bool won;
  const char *panel, *heroes;                              // its panel, and the row of heroes in it
  const char *header, *banner;
};
constexpr View kPlans{true, "pnl_win", "list_hero", "战斗收获", "副本战胜利可收获：主公经验、武将经验、资源"},
    kWon{true, "pnl_win", "list_hero", "战斗收获", ""},
    kMissionWon{true, "pnl_win", "list_hero", "战斗收获", "副本战胜利可收获：主公经验、武将经验、资源"},
    kLost{false, "pnl_pvp_lose", "list_lose_hero", "提升攻略", ""},
    kMissionLost{false, "pnl_pve_lose", "list_hero_fail", "提升攻略", "副本战失败仅收获极少量经验"},
    kInvaded{false, "pnl_pve_lose", "list_hero_fail", "提升攻略", ""}, kDuelWon{true, "pnl_battle_pvp", "", "战斗记录", "竞技场赢得胜利"},
    kDuelLost{false, "pnl_battle_pvp", "", "战斗记录", "竞技场战斗失败"};

const View& viewOf(std::string_view kind, bool won) {
  if (kind == BattleKind::PVP) return won ? kDuelWon : kDuelLost;
  if (kind == BattleKind::PVE) return won ? kMissionWon : kMissionLost;
  if (kind == BattleKind::BOSS) return kWon;               // whoever has struck at it goes home with something
  return won ? kWon : kind == BattleKind::WILD_ATK ? kInvaded : kLost;
}

constexpr const char* kWaysToGrow[] = {"装备成长|：打造高品质的装备、洗炼铺洗炼装备", "武将成长|：招募更强武将、武将升级、突破洗髓提高武将属性",
                                       "科技|：统率力和点兵术让主公更强大", "VIP等级|：等级越高，VIP商城可购买的道具优惠更大"};
constexpr Color kBeige{232, 220, 190}, kMuted{190, 165, 120};

struct Known {                                             // for as long as he plays
  Scope& session;
  int mission = 0;                                         // the last one of the campaign that he fought: advice is about that
};
SessionState<Known> my;

class BattleAfter : public Dialog {
 public:
  BattleAfter() {
    for (const Widget& anywhere : {ui["beside"], ui["list_rob"]})
      anywhere.onTap(
          [this] {
            if (ui["lbl_close_tip"].shown()) goOn();
          },
          SoundType::NONE);
    ui["btn_city"].onTap([this] {
      next = "City";                                       // not where he has opened a replay
      close();
    });
    ui["btn_pvemap"].onTap([this] { toCampaign({}); });
    ui["btn_swap"].onTap([this] { toCampaign(Json::map({{"sweep", how["sweep"]}, {"plans", how["plans"]}})); });
    ui["btn_power"].onTap([this] {
      std::vector<int> sent;                               // his own, not those of allies
      for (const HeroGain& hero : heroGains(log, fightView(log.record, watcher).attacking, watcher))
        if (hero.place == HeroGain::Fought) sent.push_back(hero.face.id);
      advisePower(my->mission, sent);
    });
    ui["btn_ad"].onTap([this] {
      how.remove("charge");
      const Fn go = advice.go;
      close();
      if (go) go();
    });
  }

 private:
  void open(const Args& given) override {                  // the log, how it was watched, and where the player goes then
    log = readLog(given.el(1));
    how = given.el(2);
    leave = given.call(3);
    watcher = how["watcher"].flag() ? how["watcher"].whole() : User::profile().uid();
    if (const Json mission = ConfigData::find("mission", log.mission))
      my->mission = Mission{mission}.need() > 0 ? Mission{mission}.need() : log.mission;
    GameUI::callPlayCityMusic();
    if (how["sweep"].flag()) book();
    refresh();
  }
  void closed() override {                                 // whoever closes it, the player gets what is his, and home
    if (log.kind == BattleKind::PVE || log.kind == BattleKind::BOSS) book();
    std::exchange(leave, [](const Json&) {})(next);
    next = {};
    if (how["charge"].flag())
      yesno(session(), {.text = runs("充值游戏，提升VIP到2级可跳过战斗", {kWhite}, {}, 24), .yes = "充值", .by = Asks::Wood}, [] { openCharge(); });
  }
  void book() {                                            // once, and only of a fight that he has just fought
    if (!how["fought"].flag()) return;
    how.remove("fought");
    addItems(how["plans"].flag() ? planFights(log.record).sum : getRewardTable(log.record["rob_info"]), Show::None);
    // Stores and bag may have been fetched during the fight, with the gain in them; and a new level makes a hero stronger.
    refetch(session(), {InfoType::RESOURCE, InfoType::ITEM, InfoType::PVE_HERO, InfoType::DOWN_HERO, InfoType::HERO});
  }

  void refresh() override {
    const FightView seen = fightView(log.record, watcher);
    const View& view = how["plans"].flag() ? kPlans : viewOf(log.kind, seen.won);
    for (const char* panel : {"pnl_win", "pnl_pvp_lose", "pnl_pve_lose", "pnl_battle_pvp"}) ui[panel].show(panel == std::string_view(view.panel));
    ui["bg_win"].show(view.won);
    ui["bg_lose"].show(!view.won);
    ui["lbl_battleType"].text(how["plans"].flag() ? tr("图纸战") : battleName(log.kind));
    write(ui["banner_info"], log.kind == BattleKind::BOSS ? struckDown() : runs(view.banner, {kMuted}, {}, 24), kCentred);
    const bool led = view.won && log.kind != BattleKind::PVP && !how["plans"].flag();      // all that they brought needs the room
    ui["txt_battle_tip"].text(tr(led && watcher != User::profile().uid() ? "战斗收获〔another's〕" : view.header));
    raiseBanner(log.kind == BattleKind::BOSS ? "battle_struck" : led ? "battle_won" : view.won ? "battle_win" : "battle_lose");
    drawLeader(ui["leader"], log.parties[seen.attacking ? 0 : 1]);
    ui["pnl_leader"].show(led);
    showStars(led ? log.record["star"].as<int>() : 0);
    showButtons(view.won);
    SoundPlayer::play(view.won ? SoundType::BATTLE_WIN : SoundType::BATTLE_LOSE);
    if (log.kind == BattleKind::PVP) return showDuel(seen.attacking);
    if (how["plans"].flag())
      showPlans();
    else
      showLoot();
    showWaysToGrow();
    showAdvice();
    std::vector<HeroGain> heroes = heroGains(log.record["heroinfo"]);      // of a sweep, which tells it by itself
    if (heroes.empty()) heroes = heroGains(log, seen.attacking, watcher);
    fillHeroGains(shown, ui[view.heroes], heroes);
  }

  Runs struckDown() const {                                // of the world boss's soldiers
    int64_t all = 0;
    for (const Fighter& hero : log.parties[1].heroes) all = plus(all, hero.lost);
    return runs("此战斩杀首领士兵|{1}|名", {kMuted, kBeige, kMuted}, {countText(all)}, 24);
  }

  void raiseBanner(std::string_view name) {
    const AnimationPtr banner = Animation::of(name);
    banner->setAnchor({0.5f, 0.5f});
    ui["banner"].clear().add(banner);
    banner->onComplete([shown = std::weak_ptr(banner)] {
      if (const AnimationPtr there = shown.lock()) there->play("stay");
    });
    banner->play("in");
  }
  void showStars(int stars) const {
    ui["pnl_star"].show(stars > 0);
    for (int star = 1; star <= 3; ++star)
      ui[fmt::format("new_star_{}", star)].picture(star <= stars ? "ui_hp/icon/icon_0255.png" : "ui_hp/icon/icon_0256.png");
  }

  void showButtons(bool won) const {
    const bool campaign = log.kind == BattleKind::PVE || how["plans"].flag(), swept = how["sweep"].flag(),
               newBuilding = VariantMark::M_PVE_UNLOCK_BUILDING.flag();
    ui["btn_city"].show(campaign && !swept);
    ui["btn_pvemap"].show(campaign && (swept || !newBuilding));
    ui["btn_swap"].show(swept && campaign);
    for (const char* anywhere : {"lbl_close_tip", "beside"}) ui[anywhere].show(!campaign);
    layouts::setStyle(*ui["btn_pvemap"].node(), won ? "to-gold" : "to-blue");    // after a defeat the advice is golden
    layouts::setStyle(*ui["btn_city"].node(), ui["btn_pvemap"].shown() ? "to-wood" : "to-gold");
  }

  void showLoot() const {
    constexpr int kAcross = 4;                             // fewer things stand in the middle
    const Items loot = lootRows(log.record, watcher);
    fillGrid(ui["list_rob"], "loot_item", loot, drawLoot, {.columns = std::min(kAcross, static_cast<int>(loot.size()))});
  }
  static void drawLoot(const Widget& cell, const Item& item) {
    drawItem(cell, item, {.count = false});
    cell["name"].text(lootText(item));
  }

  void showPlans() {                                       // one fight after the other, then all that they brought
    const PlanFights fights = planFights(log.record);
    std::vector<std::pair<std::string, std::optional<Item>>> cells;
    for (const auto& fight : fights.each) cells.emplace_back(tr("第{1}次战斗：", {cells.size() + 1}), fight);
    if (fights.sum.empty()) cells.emplace_back(tr("收获汇总："), std::nullopt);
    for (const Item& item : fights.sum) cells.emplace_back(tr("收获汇总："), item);
    fillGrid(ui["list_rob"], "plan_fight", cells, [](const Widget& cell, const auto& row) {
      cell["lbl_battleIfo"].text(row.first);
      cell["reward"].show(row.second.has_value());
      if (row.second) drawLoot(cell["reward"], *row.second);
    });
    Actions::listFadeInItem(ui["list_rob"], 0.1);
  }

  void showDuel(bool attacking) {
    drawDuel(ui["pnl_battle_pvp"], log, attacking);
    const Items won = how["fought"].flag() ? getRewardTable(log.record["rob_info"]) : Items();
    if (!won.empty()) tell(Tell::Window, runs("获得{1}x{2}", {}, {getItemInfo(won.front()).name, won.front().count}));
  }

  void showWaysToGrow() const {
    fillList(ui["list_tip"], "battleLoseTip-item", kWaysToGrow, [](const Widget& cell, const char* way, int place) {
      const bool vip = place == std::ssize(kWaysToGrow);
      write(cell["pnl_tip"], runs(way, {vip ? DarkWindowTxtColor::PURPLE : DarkWindowTxtColor::GOLD, kBeige}, {}, 22), kLeft);
    });
  }
  void showAdvice() {
    advice = adviceFor(my->mission);
    write(ui["pnl_pve_fail_info"], advice.text, kCentred);
    ui["btn_ad"].text(advice.button).show(!advice.button.empty());
  }

  // ---- The ways on

  void goOn() {
    const std::string duel = log.record["se_type"].text();
    if (log.kind == BattleKind::BOSS) next = "MapModNext";
    const bool won = fightView(log.record, watcher).won;
    close();
    if (duel == "pvp0") openDialog("BattleArenaMain", won ? "refresh" : "");
    if (duel == "pvp1") openDialog("BattleArenaMain", "records");
    if (duel == "pvp2") openDialog("ChatUI");
  }
  void toCampaign(const Json& sweep) {
    close();
    openDialog("MapPve", sweep);
  }

  BattleLog log;
  Json how, next;                                          // next: the main screen after this, else the city
  int64_t watcher = 0;
  std::function<void(const Json&)> leave = [](const Json&) {};
  Advice advice;
};
const DialogEntry<BattleAfter> entry{"BattleAfter", {.layout = "BattleAfter", .full = true, .sample = {sampleFight("pve")}}};

}  // namespace
