// All ladies whom the player has or could win, and what can be done with the one who is chosen.
#include <set>

#include "game/city/building_guides.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_strip.h"
#include "game/items/gain.h"
#include "game/items/info_tip.h"
#include "game/ladies/child.h"
#include "game/ladies/lady.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/colors.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

constexpr int kGuide = 1, kOpened = 10, kCalled = 20;      // to the ladies, and its steps
constexpr Color kInk = LightWindowTxtColor::CUSTOM, kMark = LightWindowTxtColor::GREEN;

void drawBar(const Widget& bar, const char* label, int64_t now, int64_t most) {
  bar.percent(percentOf(now, most, 100));
  bar[label].text(most > 0 ? fmt::format("{}/{}", now, most) : std::to_string(now));
}

class FemaleHeroDetail : public Dialog {
 public:
  FemaleHeroDetail() {
    ui["btn_left"].onTap([this] { scrollPage(ui["heroes"], -1); });
    ui["btn_right"].onTap([this] { scrollPage(ui["heroes"], 1); });
    ui["btn_call"].onTap([this] { call(); });
    ui["btn_break"].onTap([this] { refine(); });
    ui["btn_forceBreak"]["btn"].onTap([this] { FemaleHeroOperate::jumpToPalaceGarthAfterForceGet(shown, chosen); });
    ui["btn_femaleSkill"]["btn"].onTap([this] { openDialog("FemaleHeroSkill", chosen); });
    ui["btn_fire"]["btn"].onTap([this] { dismiss(); });
    ui["pnl_hero_icon_2"].onTap([this] { InfoTip::showCommonItem({LADY_CARD, chosen}, ui["pnl_hero_icon_2"]); });
    ui["btn_marry"].onTap([this] { act("pairFemaleHero"); });
    ui["btn_birth"].onTap([this] {
      ask(shown, Request("addFemaleHeroFriendShip", chosen).store(ladiesChanged(shown)), [this](const Reply&) { unseen.insert(chosen); });
    });
    ui["btn_next"].onTap([this] { goOn(); });
    ui["btn_get_piece"].onTap([this] { takeStory(); });
    ui["btn_graduate"].onTap([this] { act("doHeroSonLeaveHome"); });
    ui["btn_add_intimacy"].onTap([this] { openDialog("BuyKeepsake", lady().row); });
    ui["btn_back_on"].onTap([this] {
      openDialog("FemaleBackOn", lady().row, std::function<void(const Json&)>(shown.guard([this](const Json& points) { comeBack(points.whole()); })));
    });
  }

 private:
  void open(const Args& given) override {                  // with the hero whose lady is wanted, or nothing
    refreshOn({EventName::INFO_CHANGED, EventName::HERO_CHANGED});
    unseen.clear();
    stories.clear();
    returning.reset();
    const Lady wanted{FemaleHeroOperate::getFemaleInfoByHid(given.el(1).as<int>())};
    chosen = given.el(1) ? wanted.id() : 0;
    refresh();
    scrollToChosen(0);
    refetch(shown, {InfoType::ALL_FEMALE_HERO});
  }
  void closed() override { drawFigures({}); }

  Lady lady() const {
    Lady now = ladyBy(chosen);
    if (!returning) return now;
    now.row.set("fh_flv", returning->level);
    now.row.set("fh_flv_exp", returning->points);
    now.row.remove("rebackInfo");
    now.row.remove("reback");
    return now;
  }

  void refresh() override {
    Json heroes = Json::array();
    for (const int hero : allHeroes()) heroes.add(HeroOperate::getHeroByHid(hero).row);
    const int64_t before = place();
    const bool wasListed = before < std::ssize(ladies);
    ladies = listLadies(Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO), Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO_PIECE), heroes);
    if (place() == std::ssize(ladies)) chosen = ladies.empty() ? 0 : ladies.front().lady.id();
    fillList(ui["heroes"], "female_hero_detail_item", ladies, [this](const Widget& cell, const ListedLady& each) { drawCell(cell, each); });
    if (wasListed && place() != before) scrollToChosen();  // she has come, or serves another
    if (isLed())
      showGuideHand(ui["btn_call"], Hand::Down, true);
    else
      removeGuideHand(ui["btn_call"]);
    const Lady now = lady();
    drawFigures(now);
    ui["pnl_nocall"].show(now && !now.hero());
    ui["pnl_call"].show(now.hero() != 0);
    if (now) {
      if (now.hero())
        drawCouple({now, now.hero()});
      else
        drawAlone(now);
    }
  }

  void drawCell(const Widget& cell, const ListedLady& each) {
    drawLady(cell, each.lady, each.standing == LadyStanding::Unknown);
    cell["img_call"].show(each.standing == LadyStanding::Callable);
    cell["img_up"].show(each.standing == LadyStanding::Serves);
    cell["img_rest"].show(each.standing == LadyStanding::Rests);
    cell["img_select"].show(each.lady.id() == chosen);
    cell.onTap([this, id = each.lady.id()] { choose(id); });
  }

  int64_t place() const {                                  // of the chosen one, from 0
    return std::ranges::find(ladies, chosen, [](const ListedLady& each) { return each.lady.id(); }) - ladies.begin();
  }
  void scrollToChosen(double seconds = 0.5) const {
    if (ladies.size() > 1) scrollTo(ui["heroes"], static_cast<int>(place()) + 1, static_cast<int>(ladies.size()), seconds);
  }
  void choose(int id) {
    if (id == chosen) return;
    chosen = id;
    refresh();
  }

  // ---- who serves nobody ----
  void drawAlone(const Lady& now) const {
    const int quality = now.quality(), favoured = now.favourite(), general = now.general();
    const Widget stage = ui["pnl_nocall"];
    drawPlate(stage["plate"], "lbl_name", ConfigData::getFemaleHeroName(now.id()), quality);
    stage["aura"].color(QUA_CLR[quality]);
    drawGlory(stage["glory"], quality, "moon");
    drawAbilities(stage, "left", ConfigData::combineForceDef(ConfigData::getFemaleHeroBaseAbility(now.id(), quality)));
    stage["pnl_extra"].show(favoured != 0);
    if (favoured) stage["lbl_extra"].text(tr("{1}加成属性", {ConfigData::getHeroName(favoured)}));
    drawAbilities(stage, "right", ConfigData::combineForceDef(ConfigData::getFemaleHeroExtraAbility(now.id(), quality)));
    write(stage["pnl_desc"], {RTE(now.known()["fh_desc"].text(), 30, kInk)}, kCentred);
    stage["pnl_state_hero"].show(general != 0);
    if (general)
      write(stage["pnl_state_hero"], runs("该女将可寻访到特定的国家武将：|{1}", {kInk, kMark}, {ConfigData::getHeroName(general)}, 23), kCentred);

    const int64_t tokens = FemaleHeroOperate::getPieceNum(now.token()), needed = now.tokensNeeded();
    drawItem(stage["token"], {now.token(), tokens}, {.count = false});
    stage["lbl_token"].text(ConfigData::getItemName(now.token()));
    drawBar(stage["bar_piece"], "lbl_piece", tokens, needed);
    stage["btn_call"].text(tr(now.owned() ? "委派男将" : "召唤女将")).enable(now.owned() || tokens >= needed);
    stage["lbl_call_tip"].show(now.owned());
  }

  static void drawPlate(const Widget& plate, const char* label, const std::string& name, int64_t quality) {
    plate.picture(fmt::format("look/plate-{}.png", quality));
    plate[label].text(name).color(Colors::hero(quality));
  }

  // ---- who serves a hero ----
  void drawCouple(const Couple& pair) const {
    const Lady& now = pair.lady;
    const int64_t strength = std::max(1, HeroOperate::getHeroByHid(pair.hero).quality());
    const Widget stage = ui["pnl_call"];
    drawPlate(stage["plate_1"], "lbl_hero_name_1", ConfigData::getHeroName(pair.hero), strength);
    drawPlate(stage["plate_2"], "lbl_hero_name_2", ConfigData::getFemaleHeroName(now.id()), now.quality());
    stage["aura_1"].color(QUA_CLR[strength]);
    stage["aura_2"].color(QUA_CLR[now.quality()]);
    stage["btn_femaleSkill"].show(now.row["skill_open"].whole() == 1);
    stage["btn_forceBreak"].show(now.known()["is_market_inner"].whole() == 1);

    const Abilities next = pair.gains(now.quality() + 1);
    drawLines("lbl_cur_attr", pair.gains(now.quality()));
    drawLines("lbl_next_attr", next);
    stage["lbl_next"].text(tr(next.empty() ? "突破已满" : "下次突破加成属性"));
    const int64_t tokens = FemaleHeroOperate::getPieceNum(now.token()), needed = now.tokensNeeded();
    stage["pnl_break"].show(needed > 0);
    stage["pnl_max"].show(needed == 0);
    drawItem(stage["pnl_break"]["token"], {now.token(), tokens}, {.count = false});
    drawBar(stage["bar_break"], "lbl_piece_break", tokens, needed);
    stage["btn_break"].enable(tokens >= needed);
    stage["lbl_piece_num"].text(tr("当前女将碎片数为{1}", {tokens}));
    drawBoard(pair);
  }

  void drawLines(std::string_view name, const Abilities& all) const {
    std::vector<std::string> lines = abilityLines(all);
    lines.resize(3);
    for (size_t line = 0; line < lines.size(); ++line) ui[fmt::format("{}_{}", name, line + 1)].text(lines[line]);
  }

  void drawBoard(const Couple& pair) const {
    const Board now = board(pair.lady, getSvcTime(), !unseen.contains(pair.lady.id()));
    for (const char* panel : {"pnl_no_children", "pnl_children", "pnl_piece"}) ui[panel].show(panel == std::string_view(now.panel));
    for (const char* button : {"btn_marry", "btn_birth", "btn_next"}) ui[button].show(button == std::string_view(now.button));
    ui["btn_back_on"].show(now.back);
    drawDays(pair);
    const bool isHope = now.say == Board::Hope;
    ui["pnl_birth_tip"].show(isHope);
    ui["pnl_call_desc_bg"].show(!isHope);
    write(ui[isHope ? "pnl_birth_tip" : "pnl_call_desc"], textOf(now.say, pair), kCentred);
    if (pair.lady.hasChild()) drawChild(pair.lady);
    drawStory(pair.lady);
  }

  void drawDays(const Couple& pair) const {
    ui["lbl_flv"].text(tr("LV.{1}", {pair.lady.level()}));
    drawBar(ui["bar_flv"], "lbl_flv_exp", pair.lady.points(), pointsOf(pair.lady.level()));
    ui["lbl_speed"].text(tr("亲昵等级增长速度{1}%", {pair.speed()}));
    drawMatch(ui["pnl_star"], pair.match());
  }

  Runs textOf(Board::Say what, const Couple& pair) const {
    const Runs hope = hopeOf(Uinfo::getInfoFromLocal(InfoType::HERO_SON, pair.hero).size());
    const Runs once = runs("每日只能亲密互动一次\n", {kInk}, {}, 24);
    switch (what) {
      case Board::Advice:
        return runs("亲昵等级越高女将加成武将属性越多\n", {kInk}, {}, 24) + runs("女将委派期间武将出征打城战国战血战会增加亲昵度\n", {kInk}, {}, 24) +
               runs("亲昵等级5|后男女武将可|喜结连理", {kMark, kInk, kMark}, {}, 24);
      case Board::Birth: return {RTE(ConfigData::getHeroSonDesc(pair.lady.id(), pair.hero, pair.lady.row["born_hsid"].as<int>()), 24, kInk)};
      case Board::Love: return {RTE(loveOf(pair), 24, kInk)};
      case Board::Hope: return hope;
      case Board::Once: return once;
      case Board::OnceAndHope: return once + hope;
      default: return {};
    }
  }

  // The same all the time that the screen is open.
  std::string loveOf(const Couple& pair) const {
    const bool isStory = !pair.lady.row["chip_story_reward"].text().empty();
    int& drawn = stories[{pair.lady.id(), pair.hero, isStory}];
    const auto [id, text] = ConfigData::getFemaleLoveActionDesc(pair.lady.id(), pair.hero, drawn, isStory);
    drawn = id;
    return text;
  }

  void drawChild(const Lady& now) const {
    const Json child = ConfigData::row("hero_son", now.row["born_hsid"].whole());
    const Childhood years = childhood(now, getSvcTime());
    ui["child"]["face"].picture(childPicture(child, years.age));
    ui["child"]["seal"].hide();
    write(ui["pnl_name"], runs("{1}|({2})", {kInk, LightWindowTxtColor::YELLOW}, {Child{child}.name(), kindOfChild(child)}, 30), kLeft);
    ui["lbl_bonus"].text(helpOf(child));
    ui["lbl_kind"].text(listText(fields(promiseOf(child), '\n'), ""));
    ui["lbl_age"].text(tr("{1}岁", {years.age}));
    ui["bar_growth"].percent(years.percent);
    ui["btn_graduate"].enable(years.isOver);
  }

  void drawStory(const Lady& now) const {
    const Items reward = getRewardTable(now.row["chip_story_reward"]);
    ui["btn_get_piece"].enable(!reward.empty());
    if (reward.empty()) return;
    drawItem(ui["piece"], reward.front(), {.count = false});
    ui["lbl_piece_got"].text(tr("喜获{1}x{2}", {getItemInfo(reward.front()).name, reward.front().count}));
  }

  // ---- what can be done ----
  void act(const char* command) { ask(shown, Request(command, chosen).store(ladiesChanged(shown))); }

  void refine() {
    const auto spread = [lady = chosen](const Reply& reply) {
      refetchLadies(session(), [news = Json::map({{"fh_id", lady}, {"f_qua", Lady{reply.el(2)}.quality()}})] {
        EventCenter::dispatchEvent(EventName::FEMALE_MAX_NUM_UPDATE, news);
      });
    };
    ask(shown, Request("upgradeFemaleHeroQua", chosen).store(spread));
  }

  static bool isLed() { return wasLed(kGuide, kOpened) && !wasLed(kGuide, kCalled); }      // when he first comes, it turns out while he is here
  void call() {
    if (lady().owned())
      openDialog("ChooseHero", chosen);
    else
      act("combineFemaleHeroPiece");
    if (isLed()) keepLed(kGuide, kCalled);
  }

  void dismiss() {
    yesno(shown, {.text = runs("解除委派会使男女武将的亲昵度清0，并让未出师的子女离家出走，请确认是否解除委派"), .yes = "确认"},
          [this] { act("putOffFemaleHero"); });
  }

  // After what the last meeting has brought the next lady's turn comes, but a child keeps the player with its mother.
  void goOn() {
    unseen.erase(chosen);
    const int64_t next = place() + 1;
    if (!lady().hasChild() && next < std::ssize(ladies)) chosen = ladies[static_cast<size_t>(next)].lady.id();
    refresh();
    scrollToChosen();
  }

  void takeStory() {
    ask(shown, Request("gainChipStoryReward", chosen).store(gained(2, Show::None)).store(ladiesChanged(shown)), [](const Reply& reply) {
      const Items reward = getRewardTable(reply.el(2));
      if (!reward.empty()) tell(Tell::Toast, runs("获得{1}x{2}", {}, {getItemInfo(reward.front()).name, reward.front().count}));
    });
  }

  // What gold has restored returns step by step; the server knows it all along.
  void comeBack(int64_t points) {
    returning = Intimacy{lady().level(), lady().points()};
    rise(points, holdTouches());
  }
  void rise(int64_t left, const Hold& hold) {
    constexpr double kTick = 0.033, kRest = 0.5;
    constexpr int64_t kStep = 500;
    constexpr int kLarge = 15;                             // from this level on a tenth of what it needs
    if (left <= 0)
      return shown.after(kRest, [this, hold] {
        refetchLadies(shown, [this] {
          returning.reset();
          refresh();
          tell(Tell::Window, runs("破镜重圆，夫妻重归于好"));
        });
      });
    const int level = returning->level;
    const int64_t tenth = std::max<int64_t>(1, pointsOf(level) / 10);
    const int64_t step = std::min(left, level < kLarge ? kStep : tenth);
    returning = grown(*returning, step);
    drawBoard({lady(), lady().hero()});
    shown.after(kTick, [this, left, step, hold] { rise(left - step, hold); });
  }

  // They are large, and kept only while they are seen.
  void drawFigures(const Lady& now) const {
    const std::string her = now ? getFemaleHeroHeadPath(now.id(), 2) : "";
    ui["pnl_nocall"]["figure"].picture(now.hero() ? "" : her);
    ui["pnl_hero_icon_1"]["figure"].picture(now.hero() ? getHeroHeadPath(HeroOperate::getHeroCurSkin(now.hero()), 2) : "");
    ui["pnl_hero_icon_2"]["figure"].picture(now.hero() ? her : "");
  }

  std::vector<ListedLady> ladies;
  int chosen = 0;
  std::set<int> unseen;                                    // ladies whose last meeting has brought something that he hasn't seen
  mutable std::map<std::tuple<int, int, bool>, int> stories;
  std::optional<Intimacy> returning;                       // while it does
};
const DialogEntry<FemaleHeroDetail> entry{
    "FemaleHeroDetail", {.layout = "FemaleHeroDetail", .title = "女将", .help = HelpID::FEMALE_HERO, .full = true, .sample = {2000305}}};

}  // namespace
