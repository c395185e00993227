// One hero is sent to a resource of the map: what is left there, what he would bring, and who has to be driven off for it.
#include "game/battle/log.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/flow.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_types.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/march/attack_kinds.h"
#include "game/march/gathering.h"
#include "game/march/target_panel.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/bonuses.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/state/state_look.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/world/world.h"

namespace {

constexpr Color kInk = LightWindowTxtColor::CUSTOM, kValue = LightWindowTxtColor::GREEN;
constexpr Color kAway{163, 74, 8};                         // an orange that parchment bears
constexpr float kLetters = 25;

// The order counts: open() chooses the first of this list who can go.
std::vector<int> gatherers() {                             // all who may be sent, those of the treasury first
  std::vector<int> all = HeroOperate::ids(Duty::Resource);
  for (const int id : HeroOperate::ids(Duty::Army)) all.push_back(id);
  return all;
}
bool isHome(const Hero& hero) { return hero.errand() == 0; }
// The one test for being sent: he exists, has no errand and has soldiers. The first choice, a tap
// on a cell and whyNobody() all rest on it.
bool canGo(int id) {
  const Hero hero = HeroOperate::getHeroByHid(id);
  return hero && isHome(hero) && hero.soldiers() > 0;
}

std::string soldiersText(int64_t count) {
  constexpr int64_t kLong = 99999;
  // Thousands are rounded up: 99999 is written out, 100000 becomes 100K and 100001 becomes 101K.
  return count > kLong ? fmt::format("{}K", (count + 999) / 1000) : std::to_string(count);
}

Runs line(const char* text, std::initializer_list<Json> values) {
  return runs(text, {kInk, kValue, kInk}, values, kLetters) + Runs{{.text = "\n", .size = kLetters}};
}

class Gather : public Dialog {
 public:
  Gather() {
    ui["btn_go"].onTap([this] { go(); });
  }

 private:
  // open() sets Look or Choose, and afterwards only go() changes the mode, from Look to Seize. An
  // answer of the server does not: if somebody arrives during Choose, the mode stays and isTaken()
  // alone alters the texts, the price and the questions.
  enum class Mode { Look, Choose, Seize };                 // at a place where somebody gathers he first looks at him

  void open(const Args& given) override {                  // a list with the record of the land
    land = {given.el(1).el(1)};
    rates = Gathering::rates(land);
    path = wayTo(land);
    // The detail of the place shown before has to go before isTaken() is asked, so that the mode
    // follows from the new land's own record.
    detail = {};
    mode = isTaken() ? Mode::Look : Mode::Choose;
    const std::vector<int> all = gatherers();
    const auto first = std::ranges::find_if(all, canGo);
    hero = first == all.end() ? 0 : *first;
    title({tr(isRuin() ? "资源探访" : "资源采集")});
    help(isRuin() ? 0 : HelpID::COLLECT);
    refreshOn({EventName::HERO_CHANGED, EventName::RESOURCE_INFO_UPDATED});
    // The window is drawn at once from the map's record; the answer to fetch() fills in what needs
    // the detail.
    refresh();
    fetch();
  }
  Request question() const { return Request("getResLandDetail", land.castleId()); }
  void take(const Reply& reply) {
    detail = reply.el(2);
    refresh();
  }
  void fetch() {
    ask(shown, question().wait(Wait::Quiet).once(), [this](const Reply& reply) { take(reply); });
  }

  bool isRuin() const { return Gathering::isRuin(land); }
  // The server's detail wins over the map's record, which serves only until the first answer is
  // there.
  bool isTaken() const { return Land{detail ? detail : land.row}.isGathered(); }
  bool isOwn() const { return isTaken() && Profile{detail}.uid() == User::profile().uid(); }
  Hero marcher() const {                                   // whose way costs food: his own who gathers there, or the chosen one
    // While he looks at a stranger there is no marcher, so food() is 0 and refresh() hides the
    // cost.
    if (mode != Mode::Look) return HeroOperate::getHeroByHid(hero);
    return isOwn() ? Hero{detail} : Hero{};
  }
  int64_t food() const { return marcher() ? marchFood(path.seconds, marcher().soldiers()) : 0; }

  void refresh() override {
    ui["grid_hero"].show(mode != Mode::Look);
    ui["pnl_summary"].show(mode != Mode::Seize);
    // Besides the mode this needs the detail, since drawGatherer() reads everything from it, and a
    // gatherer whose id has a row in the monst table, from which his face is made. A place that is
    // free again passes without such a row.
    ui["pnl_gatherer"].show(mode != Mode::Choose && detail && (!isTaken() || ConfigData::find("monst", Hero{detail}.id())));
    // A ruin that somebody visits cannot be taken from him, so there the button is gone.
    ui["btn_go"].show(!isRuin() || !isTaken()).text(tr(order()));
    drawNeed();
    drawPlace();
    drawSummary();
    if (ui["pnl_gatherer"].shown()) drawGatherer();
    if (ui["grid_hero"].shown())
      fillGrid(ui["grid_hero"], "atk_wild_res_item_new", gatherers(), [this](const Widget& cell, int id) { drawChoice(cell, id); });
    ui["pnl_cost"].show(static_cast<bool>(marcher()));
    write(ui["pnl_cost"], runs("行军消耗:", {Colors::GREEN}, {}, 24) + costRuns({{FOOD, food()}}, {.icon = true, .size = 24, .need = kWhite}),
          kCentred);
  }

  const char* order() const {
    if (mode == Mode::Look) return "占领采集点";
    return isRuin() ? "前往探访" : isTaken() ? "前往采集〔taken〕" : "前往采集";
  }
  void drawNeed() const {                                  // in red where whom he has chosen is below it
    // While he only looks, nobody has been chosen yet, so neither the level nor a missing hero
    // greys the button. sendHim() tests both again and gives the reason in words.
    const bool chooses = mode != Mode::Look, isBelow = chooses && hero && HeroOperate::getHeroByHid(hero).level() < rates.level;
    ui["btn_go"].grey(isBelow || (chooses && !hero) || isOwn());
    ui["lbl_need"].show(rates.level > 1).text(tr("需要{1}级武将", {rates.level}));
    ui["lbl_need"].color(isBelow ? DarkWindowTxtColor::RED : DarkWindowTxtColor::CUSTOM);
  }

  void drawPlace() const {
    const char* const sign = isRuin() ? "look/seal-visit.png" : "ui_hp/icon/icon_0234.jpg";
    const std::string name = ConfigData::getWildName(land.type());
    drawTarget(ui["pnl_tgt_info"],
               {.land = land, .path = path, .name = isRuin() ? name : tr("Lv.{1} {2}", {land.level(), name}), .sign = sign, .end = sign});
  }

  // ---- What there is

  void drawSummary() const {
    const Item resource{Gathering::item(land)};
    drawItem(ui["cell"], resource, {.count = false});
    ui["lbl_res"].text(getItemInfo(resource).name);
    write(ui["pnl_lines"], !detail ? Runs{} : isRuin() ? ruinLines() : resourceLines(), kLeft);
  }
  Runs ruinLines() const {
    // What is left determines the time: the whole visit while the ruin is free, the remainder
    // while somebody is in it.
    const int64_t seconds = Gathering::secondsFor(rates, Land{detail}.left());
    Runs text = line("探访获得:|{1}x{2} 古代珍宝*1", {ConfigData::getItemName(Gathering::item(land)), countText(rates.most)}) +
                line(isTaken() ? "探访剩余时间:|{1}" : "探访时间:|{1}", {timeText(seconds, TimeText::ShortClock)});
    if (!isTaken()) text = text + line("探访期间其他主公无法前来偷袭", {}) + line("探访期间主动撤回无法获得任何宝藏", {});
    return text;
  }
  Runs resourceLines() const {
    // Quality 0 means that there is nobody to reckon with: a stranger gathers there, or no hero is
    // chosen. The time is then left out, and harvestLine() writes dashes.
    const int quality = isTaken() ? (isOwn() ? Hero{detail}.quality() : 0) : HeroOperate::getHeroByHid(hero).quality();
    Runs text = line("剩余资源:|{1}|/{2}", {countText(Land{detail}.left()), countText(rates.most)});
    if (!isTaken()) text = text + line("采集速度:|{1}/小时", {countText(rates.anHour)});
    if (quality) text = text + line("采集时间:|{1}", {timeText(Gathering::secondsLeft(rates, detail, quality), TimeText::ShortClock)});
    if (!isTaken()) text = text + harvestLine(quality);
    return text;
  }
  Runs harvestLine(int quality) const {
    if (!quality) return line("预计收获:|--", {});
    const int64_t harvest = Gathering::harvest(rates, detail, quality);
    const int item = Gathering::item(land);
    // The extra is rounded down: a harvest of 1001 with a bonus of 0.25 gives 250 more. Gold is
    // written without an extra, and so is a bonus of zero or below.
    const int64_t more = rounded(std::floor(static_cast<double>(harvest) * bonus()));
    const std::string name = ConfigData::getItemName(item);
    if (item == GOLD || more <= 0) return line("预计收获:|{1}x{2}", {name, countText(harvest)});
    return line("预计收获:|{1}x{2}(+{3}额外收获)", {name, countText(harvest), countText(more)});
  }
  double bonus() const {
    constexpr double kRule = 0.1, kWhole = 10000;          // who rules there gathers more, all others less
    // The server's figure replaces the whole reckoning below and counts in ten-thousandths: 1500
    // is 0.15.
    if (detail["buff"]) return detail["buff"].real() / kWhole;
    const double own = Uinfo::getIncreasePerCollect(land.type(), hero);
    // Land without an owner changes nothing. With 0.05 of his own he has 0.15 on his state's land
    // and -0.05 on another's, where harvestLine() then shows no extra.
    return land.owner().value_or(0) == 0 ? own : *land.owner() == Uinfo::getUState() ? own + kRule : own - kRule;
  }

  void drawGatherer() const {
    ui["gatherer"].show(isTaken());
    if (!isTaken()) {                                      // who gathered there has just left
      write(ui["pnl_gatherer_info"], line("该资源点未被采集", {}), kLeft);
      return;
    }
    // One record describes the place, the player and his hero, so Land, Profile and Hero all read
    // the same detail. The face comes from the hero's id, but his quality has to be taken from the
    // record.
    HeroFace face = faceOfMonster(Hero{detail}.id());
    face.quality = Hero{detail}.quality();
    drawHero(ui["gatherer"], face);
    const std::string state = stateLook(Profile{detail}.state()).shortName;
    write(ui["pnl_gatherer_info"],
          line(isRuin() ? "探访玩家:|[{1}] Lv.{2} {3}" : "采集玩家:|[{1}] Lv.{2} {3}",
               {state, Profile{detail}.level(), quoted(Profile{detail}.name())}) +
              line(isRuin() ? "探访武将:|Lv.{1} {2}" : "采集武将:|Lv.{1} {2}", {Hero{detail}.level(), face.name}) +
              line("武将兵种:|{1} x{2}", {MILITARY_NAME(face.troop), countText(Hero{detail}.soldiers())}),
          kLeft);
  }

  // ---- Who goes

  void drawChoice(const Widget& cell, int id) {
    const Hero who = HeroOperate::getHeroByHid(id);
    drawHero(cell["head"], faceOf(who));
    setDrillGroundHeroUILogo(cell, who.row);
    cell["role"].show().picture(getHeroTypeIconPath(static_cast<int>(who.duty())));
    cell["name"].text(isHome(who) ? nameWithLevel(faceOf(who)) : tr("出征中"));
    cell["name"].color(isHome(who) ? LightWindowTxtColorByQua[who.quality()] : kAway);
    cell["soldiers"].text(fmt::format("{}/{}", soldiersText(who.soldiers()), soldiersText(who.maxSoldiers())));
    cell["tick"].show(id == hero);
    // The cell keeps the id and not the hero, so each tap looks him up as he is then. A second tap
    // on the chosen one leaves nobody chosen, and nothing is fetched for that.
    cell.onTap([this, id] {
      if (!canGo(id)) return;
      hero = id == hero ? 0 : id;
      refresh();
      if (hero) fetch();                                   // somebody may have come there meanwhile
    });
  }

  void go() {
    const std::vector<int> all = gatherers();
    const auto away = std::ranges::count_if(all, [](int id) { return HeroOperate::getHeroByHid(id).errand() == HERO_STATU::IN_CLT; });
    constexpr int kMost = UinfoInterface::REAL_MAX_HERO_NUM;
    if (land.gatherer() == Uinfo::getPlayerName()) return tell(Tell::Toast, runs("报告主公，已经有武将在采集了！"));
    // The tap ends here and only brings the detail; he has to tap again once it is there.
    if (isTaken() && !detail) return fetch();              // nobody knows yet what it costs
    if (away >= kMost && !isFriend()) return tell(Tell::Toast, runs("报告主公，最多派出{1}名武将进行采集！", {}, {kMost}));
    // Each step goes on by calling next, and the order matters: the fresh detail comes first
    // because the questions about peace and price are answered from it. From Look the last step
    // only opens the choice of a hero, so a place that is taken goes through the steps a second
    // time before anybody is sent.
    play(shown,
         {[this](const Fn& next) { lookAgain(next); }, [this](const Fn& next) { askForPeace(next); }, [this](const Fn& next) { askForPrice(next); },
          [this](const Fn&) {
            if (mode != Mode::Look) return sendHim();
            mode = Mode::Seize;
            refresh();
          }});
  }
  void lookAgain(const Fn& next) {                         // whoever has come there meanwhile has his price
    if (mode == Mode::Look) return next();
    // Unlike fetch() this holds up the steps: next is called only after take() has stored the
    // answer.
    ask(shown, question(), [this, next](const Reply& reply) {
      take(reply);
      next();
    });
  }
  void askForPeace(const Fn& next) {
    // Asked only if there is something to lose: another state's player gathers there and his own
    // protection still runs.
    const bool endsPeace = isTaken() && !isFriend() && getSvcTime() < Uinfo::getProtectTs();
    if (endsPeace)
      yesno(shown, {.text = runs("攻打别人的采集田保护罩会消失")}, next);
    else
      next();
  }
  bool isFriend() const { return isTaken() && Profile{detail}.state() == Uinfo::getUState(); }
  Items price() const {                                    // for driving off one of his own state
    // The amount is 0 unless one of his own state gathers there, but the list must still have its
    // entry, as askForPrice() reads the front of it.
    return gold(isFriend() ? detail["atk_same_state_cost"].whole() : 0);
  }
  void askForPrice(const Fn& next) {
    const int64_t cost = price().front().count;
    // Too little gold is reported even while he only looks, before he chooses a hero in vain. The
    // question whether to pay waits until a hero is to be sent.
    if (firstShort(price())) return yesno(shown, {.text = runs("元宝不足，是否前往充值？")}, [] { openCharge(); });
    if (!cost || mode == Mode::Look) return next();
    yesno(shown, {.text = runs("目标采集点已被同国玩家占领，强制出征需要{1}元宝，是否继续？", {}, {cost})}, next);
  }

  static Source source() { return {.screen = UI_TYPE::ATTACK_RES_PIECE, .way = WAY_TYPE::ATTACK_RES}; }
  const char* whyNobody() const {
    const std::vector<int> all = gatherers();
    // The reasons are tried from the mildest on: somebody could go and only has to be chosen, then
    // somebody is at home without soldiers, and last all are away.
    if (std::ranges::any_of(all, canGo)) return "报告主公,请选择一位出击武将";
    const bool isAnyHome = std::ranges::any_of(all, [](int id) { return isHome(HeroOperate::getHeroByHid(id)); });
    return isAnyHome ? "报告主公,武将兵力不足" : "报告主公,所有武将都已经派出去了";
  }
  void sendHim() {
    if (!hero) return tell(Tell::Window, runs(whyNobody()));
    if (HeroOperate::getHeroByHid(hero).level() < rates.level)
      return tell(Tell::Window, runs("武将等级{1}级才能采集{2}级采集点", {}, {rates.level, land.level()}));
    // Food is checked last, since its amount depends on the chosen hero's soldiers and on the way.
    if (!checkRes({{FOOD, food()}}, source())) return;
    Request command("doAtkCastle", land.castleId(), std::to_string(hero));
    eatsFood(command);
    command.store(spent(price())).store([](const Reply&) {
      heroesLeft();
      World::refresh();
      refetch(session(), {InfoType::RES_HERO});
    });
    // Whether this is an attack on another state is judged now, by the detail the player was asked
    // about. Clearing the time here keeps askForPeace() from warning again of a protection that is
    // gone.
    if (isTaken() && !isFriend()) command.store([](const Reply&) { Uinfo::setProtectTs(0); });
    ask(shown, std::move(command), [this](const Reply&) {
      tell(Tell::Report, runs("武将已出击"));
      close();
    });
  }
  void closed() override { World::forgetChoice(); }

  Land land{};
  Gathering::Rates rates{};
  MarchPath path{};
  Json detail{};                                           // of the place, as the server knows it now
  Mode mode{};
  int hero = 0;                                            // who is chosen
};
const DialogEntry<Gather> entry{
    "ModAtkRes",
    {.layout = "ModAtkRes",
     .title = "{1}",
     .help = HelpID::COLLECT,
     .full = true,
     .sample = {Json::array({Json::map({{"land_type", 303}, {"land_lv", 9}, {"pos_x", 253}, {"pos_y", 267}, {"castle_id", 1253267}})})}}};

}  // namespace
