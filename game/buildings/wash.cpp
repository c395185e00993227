// The wash shop at work: equipment is washed for other skills, season treasures are refined for better ones.
#include "engine/ui/layout.h"
#include "game/buildings/auto_wash.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/gear_picker.h"
#include "game/items/info_tip.h"
#include "game/items/spend.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/worn.h"
#include "game/state/season.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces = 4, kSecretFrom = 4;                // kSecretFrom: the quality that has the fourth place

enum Way : int { Free = 1, Supreme = 2, Secret = 4 };
constexpr int64_t kSupremePrice = 5, kSecretPrice = 200;

int64_t skillCount(const Gear& gear) {
  return std::ranges::count_if(gear.skills(), [](const GearSkill& skill) { return skill.type != 0; });
}

bool readyForSecret(const Gear& gear) {                    // its other skills are finished
  const std::vector<GearSkill> skills = gear.skills();
  return gear.quality() >= kSecretFrom && knowsSecrets() &&
         std::all_of(skills.begin(), skills.end() - 1, [](const GearSkill& skill) { return skill.type && skill.full; });
}

bool refinesSecret(const Gear& treasure) { return treasure.row["secretWash"].flag(); }
Items refiningCost(const Gear& treasure) {
  const Json row = ConfigData::find("season_talisman", treasure.make());
  return getRewardTable(row[refinesSecret(treasure) ? "secret_refine_stuff" : "refine_stuff"]);
}

void tellSkills(const Gear& gear) {                        // to who has left, and doesn't see them shine
  std::vector<std::string> all;
  for (const GearSkill& skill : gear.skills())
    if (skill.type) all.push_back(ConfigData::getWashPropStr(skill.type, skill.level));
  tell(Tell::Toast, runs("{1}:{2}", {}, {gear.name(), listText(all)}));
}

class Wash : public Dialog {
 public:
  Wash() {
    constexpr std::pair<const char*, Way> kButtons[] = {{"btn_wash", Free}, {"btn_super", Supreme}, {"btn_secret", Secret}};
    for (const auto& [button, does] : kButtons) ui[button].onTap([this, way = does] { wash(way); }, SoundType::WASH);
    ui["btn_refine"].onTap([this] { refine(); });
    ui["pnl_stop"].onTap([this] { automatic.stop(); });
    for (int place = 1; place <= kPlaces; ++place) slot(place).onTap([this, place] { explain(place); });
  }

 private:
  void open(const Args& given) override {                  // hero, piece and kind, each as far as it is known
    const auto orFirst = [&given](int element) { return given.el(element) ? given.el(element) : Json(GearPicker::kFirst); };
    treasures = given.el(3).whole() == EQUIPTYPE::SEASONTREASURE;
    title({tr(treasures ? "宝物精炼" : "装备洗炼")});
    automatic.forget();
    washes = {};
    isWashing = false;
    troop = 0;
    picker.open(treasures ? EQUIPTYPE::SEASONTREASURE : EQUIPTYPE::EQUIP, orFirst(1).as<int>(), orFirst(2).whole());
    lookAtHero();
    refreshOn({EventName::INFO_CHANGED});
    next.emplace(shown, [this] { fetch(); });
    if (!treasures) fetch();
  }
  void back() override {
    if (automatic.left() == 0) return close();
    yesno(shown, {.text = runs("退出当前界面将停止自动洗炼，是否退出？"), .yes = "确认"}, [this] { close(); });
  }
  void closed() override {
    automatic.stop();
    if (!washed.empty()) refetch(session(), {treasures ? InfoType::SEASONTREASURE : InfoType::BAG});
    for (const int wearer : std::exchange(washed, {}))     // who is stronger by it, or weaker
      if (wearer != GearPicker::kBag) HeroOperate::refreshOneHeroFromServer(wearer);
  }

  void lookAtHero() {
    hero = picker.hero();
    automatic.forget();
    if (hero != GearPicker::kBag) troop = HeroOperate::getHeroByHid(hero).troop();
    draw();
  }
  void refresh() override {
    picker.refresh();
    draw();
  }

  void draw() {
    const Gear gear = picker.gear();
    const bool canWash = gear.quality() > 1;
    for (const char* part : {"pnl_detail", "pnl_wash"}) ui[part].show(static_cast<bool>(gear));
    ui["pnl_buttons"].show(canWash && !treasures);
    ui["pnl_refine"].show(canWash && treasures);
    ui["lbl_none"].text(tr(treasures ? "暂无宝物" : "暂无装备")).show(!gear);
    ui["pnl_stop"].show(automatic.left() > 0);
    if (!gear) return;
    drawGear(ui["pnl_detail"]["cell"], gear);
    shine(ui["pnl_detail"], gear.quality());
    ui["lbl_name"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
    write(ui["pnl_prop"], valuesOf(gear), kCentred);
    ui["lbl_white"].show(!canWash);
    ui["slots"].show(canWash);
    for (const Widget& part : {ui["plus"], slot(kPlaces)}) part.show(gear.quality() >= kSecretFrom);
    for (int place = 1; place <= kPlaces; ++place) drawSlot(slot(place), skillAt(gear, place), treasures);
    if (treasures)
      drawRefining(gear);
    else
      drawWays(gear);
  }

  Runs valuesOf(const Gear& gear) const {
    using namespace LightWindowTxtColor;
    if (!treasures) return {RTE(ConfigData::getEquipPropStr(gear.row), 26, RED)};
    const ConfigData::TreasureProps props = ConfigData::getSeasonTreasurePropStr(gear.row, currentSeason().awake(), troop);
    const auto first = [](const std::vector<std::string>& all) { return all.empty() ? "" : all.front(); };
    return {RTE(first(props.main), 26, GREEN), RTE("    " + first(props.season), 26, PURPLE)};
  }

  Widget slot(int place) const { return ui[fmt::format("slot_{}", place)]; }
  static GearSkill skillAt(const Gear& gear, int place) {  // nothing where the place isn't open
    const int64_t open = gear.row["e_max_star"].whole() + gear.row["has_star_ex"].whole();
    return place <= open ? gear.skills()[static_cast<size_t>(place - 1)] : GearSkill();
  }
  static void drawSlot(const Widget& cell, const GearSkill& skill, bool ofTreasure) {
    const Json row = ConfigData::find(ofTreasure ? "talisman_wash" : "wash", skill.type, skill.level);
    const bool isWashed = skill.type != 0;
    cell["icon"].picture(isWashed ? getWashSkillIcon(skill.type) : "look/cell.png");
    cell["qua"].picture(getItemBgByQua(isWashed ? skill.level : 0));
    cell["plus"].show(!isWashed);
    cell["lbl_skill"].text(isWashed ? row["w_name"].text() : tr("未洗炼")).fade(isWashed ? 255 : 130);
    cell["star"].picture(skill.full ? "ui_hp/icon/icon_0127.png" : "ui_hp/icon/icon_0126.png").show(isWashed);
    cell["lbl_lv"].text(isWashed ? tr(skill.full ? "Lv.{1}(满)" : "Lv.{1}", {skill.level}) : "");
  }

  void explain(int place) {
    const GearSkill skill = skillAt(picker.gear(), place);
    if (skill.type) {
      slot(place).node()->run(Actions::shock());
      return openDialog("SkillDetail", slot(place), skill.type, skill.level, treasures);
    }
    const char* const text = knowsSecrets() ? "技能满级且相同将激活秘技" : "研究秘技科技可激活";
    if (place == kPlaces) InfoTip::showTip_RTE(runs(text, {Colors::GREEN}), slot(place));
  }

  // ---- equipment ----

  void fetch() {
    ask(shown, Request("getWashInfo").wait(Wait::Box).tell(Tell::Toast), [this](const Reply& reply) {
      take(reply.el(2));
      draw();
    });
  }
  void take(const Json& counters) {
    washes = {counters["w_cur_num"].whole(), counters["w_max_num"].whole(), counters["washItem"].whole()};
    const Widget time = ui["btn_wash"]["time"];
    const int64_t end = washes.free < washes.most ? getSvcTime() + counters["left_ts"].whole() : 0;
    time.show(washes.free == 0);
    countdown(shown, time, {.end = end, .style = TimeText::MinuteSecond});
    next->due(end);
  }

  void drawWays(const Gear& gear) const {
    const bool secret = readyForSecret(gear), isFree = washes.secrets > 0, runs = automatic.left() > 0;
    const Widget super = ui["btn_super"], hidden = ui["btn_secret"];
    ui["btn_wash"]["coin"].hide();
    ui["btn_wash"]["price"].text(tr("免费次数 {1}/{2}", {washes.free, washes.most}));
    ui["btn_wash"].grey(washes.most > 0 && washes.free == 0);
    super.show(!secret || runs);
    super["title"].text(runs ? tr("剩余:{1}", {automatic.left()}) : tr("至尊洗炼"));
    super["price"].text(tr("{1}元宝", {kSupremePrice}));
    layouts::setStyle(*super.node(), runs ? "to-green" : "to-gold");
    hidden.show(secret && !runs);
    hidden["coin"].show(!isFree);
    hidden["price"].text(isFree ? tr("免费次数 {1}", {washes.secrets}) : tr("{1}元宝", {kSecretPrice}));
  }

  void wash(Way way) {
    const Gear gear = picker.gear();
    if (isWashing || !gear) return;
    if (way == Secret || automatic.left() > 0) return pay(gear, way);
    riskSecret(shown, gear, [=, this] { pay(gear, way); });
  }

  void pay(const Gear& gear, Way way) {
    Deal deal{.source = {.screen = UI_TYPE::BUILDING,
                         .building = BuildingType::WASH,
                         .way = way == Secret ? WAY_TYPE::GOLD_WASH : WAY_TYPE::WASH,
                         .more = fmt::format("{}?{}", gear.make(), gear.hero())}};
    if (way == Supreme) deal.cost = gold(kSupremePrice);
    if (way == Secret && washes.secrets == 0) {
      constexpr Color kInk = LightWindowTxtColor::CUSTOM;
      deal.cost = gold(kSecretPrice);
      deal.question.text =
          runs("秘技洗炼必定洗出随机秘技,是否花费\n|{1}元宝|进行秘技洗炼？", {kInk, LightWindowTxtColor::YELLOW, kInk}, {kSecretPrice});
    }
    spend(shown, deal, [=, this] { send(gear, way); }, [this] { automatic.stop(); });
  }

  void send(const Gear& before, Way way) {
    if (std::exchange(isWashing, true)) return;
    washed.insert(before.hero());
    Request request = way == Secret ? Request("equipGoldWashSecret", before.uid()) : Request("reflashWash", before.uid(), static_cast<int>(way));
    if (way != Free) request.store(spentOf(GOLD, 4));
    const auto keep = [](const Reply& reply) {
      Uinfo::refreshEquipOne(reply.el(2));
      if (askerHasGone()) tellSkills({reply.el(2)});
    };
    request.wait(Wait::Quiet).pays().store(keep).ended([this](bool ok) {
      isWashing = false;
      if (!ok && automatic.left() > 0) automatic.stop();
    });
    ask(shown, request, [=, this](const Reply& reply) {
      take(reply.el(3));
      automatic.count(way == Supreme);
      celebrate(before, {reply.el(2)});
    });
  }

  // ---- treasures ----

  void drawRefining(const Gear& treasure) const {
    constexpr float kSize = 24;
    Runs all;
    for (const Item& item : refiningCost(treasure))
      all = all + Runs{RTE(fmt::format("{}{} ", all.empty() ? "" : "  ", getItemInfo(item).name), kSize, DarkWindowTxtColor::CUSTOM_YELLOW)} +
            costRuns({item}, {.size = kSize});
    write(ui["pnl_stuff"], all, kCentred);
    ui["btn_refine"].text(tr(refinesSecret(treasure) ? "秘技精炼" : "精炼"));
  }

  void refine() {
    const Gear before = picker.gear();
    const bool secret = refinesSecret(before);
    Deal deal{.cost = refiningCost(before), .shortage = Shortage::Server};
    if (secret) deal.question.text = runs("秘技精炼激活随机秘技，是否进行秘技精炼");
    Request request(secret ? "doSeasonTalismanSecretRefine" : "doSeasonTalismanRefine", before.uid());
    request.store(spent(deal.cost)).store([](const Reply& reply) { Uinfo::refreshSeasonTreasureOne(reply.el(2)); });
    spend(shown, deal, request, [=, this](const Reply& reply) {
      washed.insert(before.hero());
      celebrate(before, {reply.el(2)});
    });
  }

  void celebrate(const Gear& before, const Gear& now) {
    if (skillCount(now) == kPlaces && skillCount(before) < kPlaces) {
      SoundPlayer::play(SoundType::WASH_SKILL);
      automatic.stop();
    }
    if (picker.gear().uid() != now.uid()) return;          // he looks at another one by now
    for (int place = 1; place <= skillCount(now); ++place) playOnce(shown, slot(place)["effect"], "general_upgrade");
  }

  struct Washes {
    int64_t free = 0, most = 0, secrets = 0;
  };
  GearPicker picker{ui["gear_picker"], [this] {
                      if (picker.hero() == hero)
                        draw();
                      else
                        lookAtHero();
                    }};
  AutoWash automatic{shown,
                     {.piece = [this] { return picker.gear(); },
                      .isBusy = [this] { return isWashing; },
                      .wash = [this] { wash(Supreme); },
                      .changed = [this] { draw(); }}};
  Washes washes;
  std::optional<Deadline> next;                            // of the free ones
  int hero = 0, troop = 0;                                 // troop: of the hero who was chosen last, for the values of treasures
  std::set<int> washed;                                    // whose gear, in this opening
  bool treasures = false, isWashing = false;
};
const DialogEntry<Wash> entry{"ModWash", {.layout = "ModEnchant", .title = "{1}", .help = HelpID::WASH, .full = true}};

}  // namespace
