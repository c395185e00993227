// The map of an area: whose its towns are, where everybody lives, and the way to any of its fields.
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/bars/info_bar.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/heroes/marches.h"
#include "game/player/activity.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/pan.h"
#include "game/world/areas.h"
#include "game/world/land_look.h"
#include "game/world/land_question.h"
#include "game/world/landscape.h"
#include "game/world/projection.h"
#include "game/world/relief.h"
#include "game/world/sketch.h"
#include "game/world/world.h"

namespace {

constexpr float kWide = 1924, kHigh = 752, kScreen = 750;
constexpr int kFootball = 154;                             // the activity whose lands it shows
constexpr int kBossStep = 5, kWorldStep = 10;              // of the map, at which a boss keeps the world, and at which it is open

std::string castlePicture(const Land& castle) {
  constexpr struct {
    int level;
    const char* looks[4];
  } kSteps[] = {{36, {"", "mapimg_48", "mapimg_44", "mapimg_46"}}, {31, {"", "mapimg_47", "mapimg_43", "mapimg_45"}},
                {20, {"", "mapimg_05", "mapimg_09", "mapimg_13"}}, {15, {"", "mapimg_04", "mapimg_08", "mapimg_12"}},
                {10, {"", "mapimg_03", "mapimg_07", "mapimg_11"}}, {0, {"", "mapimg_02", "mapimg_06", "mapimg_10"}}};
  const int state = holderOf(castle), level = std::max(0, castle.row["mainlv"].as<int>());
  if (state == 0) return "point_0.png";
  return fmt::format("{}.png", std::ranges::find_if(kSteps, [level](const auto& each) { return level >= each.level; })->looks[state]);
}

std::string townName(const Land& land) {
  if (land.kind().tap == LandKind::Tap::Capital) return tr("洛阳");
  return CommonUtil::trasnlateSvcStr(land.type() == LandType::TOWN ? land.townName() : land.name());
}

// How many towns each state holds: the one that rules the area first, then the strongest.
struct Share {
  int state = 0;
  int64_t towns = 0;
};
std::vector<Share> sharesOf(const AreaLands& area) {
  std::vector<Share> all;
  for (const int state : {1, 2, 3}) all.push_back({state, std::ranges::count(area.lands, state, &Land::state)});
  std::ranges::stable_sort(all, [&area](const Share& a, const Share& b) {
    return (a.state == area.holder) != (b.state == area.holder) ? a.state == area.holder : a.towns > b.towns;
  });
  return all;
}

class AreaMap : public Dialog {
 public:
  AreaMap() {
    ui["focus_touch"].onTap([this] { go(); });
    ui["btn_world"].onTap([] { openDialog("WorldMap"); });
    ui["btn_60"].onTap([] { tell(Tell::Window, runs(step() >= kBossStep ? "世界boss张角已出现，击杀后将可前往州城！" : "攻占郡城后开启新世界！")); });
    ui["btn_cpt_value"].onTap([] { openDialog("CptValue"); });
    ui["btn_show_player"].onTap([this] {
      withPlayers = !withPlayers || !players;              // after a refusal he asks again
      if (!players) askPlayers();
      showPlayers();
    });
    for (const auto& [arrow, way] :
         {std::pair{"focus_up", Point{0, 10}}, {"focus_down", {0, -10}}, {"focus_left", {-10, 0}}, {"focus_right", {10, 0}}})
      ui[arrow].node()->run(forever(sequence(moveBy(0.75, way), moveBy(0.75, way * -1))));
    onPan(ui["touch"],
          {.moved = [this](Point by) { scroll(ui["map_frame"].place().x + by.x); }, .tapped = [this](Point at) { aimLow(plan.toMap(at), kField); }});
  }

 private:
  static constexpr float kField = 36, kYoung = 56;         // so much lower stands the mark around a field, and around a young town with its name
  static int64_t step() { return Uinfo::getInfoFromLocal(InfoType::WORLD_MAP_STEP).el(2).whole(); }

  void open(const Args& given) override {
    const Point place{static_cast<float>(given.el(1).real()), static_cast<float>(given.el(2).real())};
    area = Areas::at(place);
    plan.centre = Areas::middle(area);
    players = false;
    const Season season = currentSeason();
    title({season.on ? BattleSeasonOperate::getSeasonName(season.number) : tr("势力")});
    ui["btn_cpt_value"].show(season.imperial);
    for (const char* layer : {"area", "cst", "names", "player", "me", "football", "army_path", "edge"}) ui[layer].clear();
    ui["mid_bg"].clear().add(reliefOf(area, plan));
    ui["name"].text(Areas::name(area));
    drawGrid();
    drawMarches();
    askTowns();
    if (Uinfo::getActivityInfo(kFootball)) askGoals();
    if (withPlayers) askPlayers();
    showPlayers();
    const Point view = World::centre(), start = Areas::at(view) == area ? view : plan.centre - Point{0.5f, 0.5f};
    scroll(kScreen / 2 - plan.toScreen(start).x + kWide / 2);
    aim(start);
    refresh();
    refetch(shown, {InfoType::WORLD_MAP_STEP}, [this](bool) { refresh(); });
    PlayerInfoBar::showVip(true);
  }
  void closed() override { PlayerInfoBar::showVip(false); }

  void refresh() override {
    const bool isOpen = step() >= kWorldStep;
    ui["btn_world"].show(isOpen);
    ui["btn_60"].show(!isOpen);
  }

  // ---- The way there

  void scroll(float x) { ui["map_frame"].place({std::clamp(x, kScreen - kWide / 2, kWide / 2), ui["map_frame"].place().y}); }

  void aim(Point at, float beyond = 0) {                   // beyond: into the middle of a large town
    constexpr float kEdge = 49, kBeside = 112;
    const auto inside = [beyond](float to, float middle) { return std::clamp(to, middle - kEdge, middle + kEdge) + beyond; };
    focus = {inside(at.x, plan.centre.x), inside(at.y, plan.centre.y)};
    const Widget mark = ui["focus_point"], boot = ui["focus_touch"];
    const Point there = plan.toScreen(focus);
    mark.place(there).show();
    const bool isRight = there.x + ui["map_frame"].place().x > (kWide + kScreen) / 2;
    boot.place({mark.size().width / 2 + (isRight ? -kBeside : kBeside), boot.place().y});   // hides neither town nor name, and stays in sight
  }

  void aimLow(Point at, float by, float beyond = 0) {      // the mark frames what is lower than a town
    aim(at, beyond);
    const Widget mark = ui["focus_point"];
    mark.place(mark.place() - Point{0, by});
  }

  void go() {
    const Spot there{static_cast<int>(std::ceil(focus.x)), static_cast<int>(std::ceil(focus.y))};
    close();
    World::jump(there, {}, World::Opens::Castles);
  }

  // ---- What lies there

  void drawGrid() {
    constexpr float kHalf = 50;
    constexpr Sketch::Ink kLine{.color = kWhite, .strength = 0.16f, .radius = 0.8f}, kInk{{32, 21, 13}, 1, 3.5f}, kBorder{{201, 154, 58}, 1, 2};
    const auto grid = make<Sketch>();
    const auto across = [&](float by, const Sketch::Ink& ink) {        // both ways, so far from the middle
      const Point middle = plan.centre;
      grid->line(plan.toScreen({middle.x + by, middle.y - kHalf}), plan.toScreen({middle.x + by, middle.y + kHalf}), ink);
      grid->line(plan.toScreen({middle.x - kHalf, middle.y + by}), plan.toScreen({middle.x + kHalf, middle.y + by}), ink);
    };
    const float apart = area == Spot::kCentre ? 20 : 10;
    for (float by = apart - kHalf; by < kHalf; by += apart) across(by, kLine);
    for (const Sketch::Ink& ink : {kInk, kBorder})
      for (const float by : {-kHalf, kHalf}) across(by, ink);
    ui["edge"].add(grid);
  }

  void drawMarches() {
    constexpr Sketch::Ink kOwn{{0, 255, 51}, 0.6f, 2}, kAttack{{255, 51, 0}, 0.6f, 2};
    const auto lines = make<Sketch>();
    const auto draw = [&](const March::Leg& leg, const Sketch::Ink& ink) {
      const std::vector<Spot> points = leg.points.size() > 1 ? leg.points : std::vector{leg.from, leg.to};
      for (size_t i = 1; i < points.size(); ++i) lines->line(placeOf(points[i - 1]), placeOf(points[i]), ink);
    };
    for (const March& march : marches())
      if (march.leg) draw(*march.leg, kOwn);
    for (const March::Leg& attack : attacks()) draw(attack, kAttack);
    ui["army_path"].add(lines);
  }
  Point placeOf(Spot spot) const { return plan.toScreen(middleOf(spot)); }

  void askTowns() {
    ask(shown, townsOf(area).ended(nameUnlessOpen()), [this](const Reply& reply) {
      const AreaLands found = readArea(reply);
      std::vector<Spot> fields;
      for (const Land& land : found.lands) {
        if (area == Spot::kCentre) drawTerritory(land);
        addTown("cst", land);
        fields.push_back(land.spot());
      }
      drawShares(found);
      if (!fields.empty())
        askLands(shown, {.fields = fields, .isQuiet = true},
                 [this](const std::vector<Land>& lands) { std::ranges::for_each(lands, [this](const Land& land) { markWar(land); }); });
    });
  }
  std::function<void(bool ok)> nameUnlessOpen() {
    return [this](bool ok) {
      if (!ok) ui["name"].text(tr("当前区域未开放"));
    };
  }

  void addTown(const char* layer, const Land& land) {
    constexpr float kLooks[] = {0.55f, 0.3f, 0.3f}, kGround = 68;      // by the fields that it covers; kGround: half the height of one on the map
    const auto side = static_cast<float>(land.side());
    const float scale = kLooks[land.side() - 1];
    const bool isCentral = area == Spot::kCentre;
    const NodePtr town = layouts::make("area_town"), look = landLook(land), name = layouts::make("area_town_name");
    const Widget parts(town);
    look->setScale(scale);
    look->setPosition({0, -kGround * scale * side});
    parts["place"].add(look);
    Widget(name).text(townName(land));
    name->setName(fmt::format("name {}", land.spot().castleId()));
    name->setPosition(plan.toScreen(land.middle()) - Point{0, 36});
    ui["names"].add(name);
    town->setName(std::to_string(land.spot().castleId()));
    town->setPosition(plan.toScreen(land.middle()));
    town->setOrder(depthOf(land.spot()));
    parts.onTap([this, at = middleOf(land.spot()), beyond = isCentral ? 0.5f : 0, isSmall = lookSide(land) < land.side()] {
      isSmall ? aimLow(at, kYoung, beyond) : aim(at, beyond);
    });
    ui[layer].add(town);
  }

  void drawTerritory(const Land& land) {                   // whose the ground around a town of the centre is
    constexpr float kHalf = 10;
    constexpr Palette kLight{{}, {0, 138, 255}, {255, 70, 30}, {40, 190, 50}};     // on silk, which would dull deeper colours
    if (holderOf(land) == 0) return;
    const Point middle = land.middle();
    const auto ground = make<Sketch>();
    ground->square({plan.toScreen({middle.x - kHalf, middle.y - kHalf}), plan.toScreen({middle.x - kHalf, middle.y + kHalf}),
                    plan.toScreen({middle.x + kHalf, middle.y + kHalf}), plan.toScreen({middle.x + kHalf, middle.y - kHalf})},
                   {.color = kLight[land.state()], .strength = 0.32f});
    ui["area"].add(ground);
  }

  void markWar(const Land& land) {
    const Widget signs = ui["cst"][std::to_string(land.spot().castleId())]["signs"];
    if (land.isProtected()) {
      const AnimationPtr shield = Animation::of("ga1");
      shield->setScale(0.5f);
      shield->play();
      signs.add(shield);
    }
    constexpr struct {
      Point at;
      float turn;                                          // towards the town
    } kArrows[] = {{{-62, -42}, -35}, {{62, -42}, -145}, {{-62, 42}, 35}, {{62, 42}, 145}};
    const std::vector<int64_t> states = numbers(land.row["atk_state"].text());
    for (size_t i = 0; i < std::min(states.size(), std::size(kArrows)); ++i) {
      const auto arrow = make<Image>(fmt::format("mapimg_{}.png", states[i] == 0 ? 42 : 33 + std::clamp<int64_t>(states[i], 1, 3)));
      arrow->setAnchor({0.5f, 0.5f});
      arrow->setPosition(kArrows[i].at);
      arrow->setRotation(kArrows[i].turn);
      signs.add(arrow);
    }
  }

  void askGoals() {
    ask(shown, landsOf(area, LandType::GOAL).ended(nameUnlessOpen()), [this](const Reply& reply) {
      for (const Land& land : readArea(reply).lands) {
        const auto ball = make<Image>("ui_1334/icon/icon_76.png");
        ball->setAnchor({0.5f, 0.5f});
        ball->setPosition(plan.toScreen(land.middle()));
        Widget(ball).onTap([this, at = land.middle()] { aim(at); });
        ui["football"].add(ball);
      }
    });
  }

  void drawShares(const AreaLands& found) {
    const auto seat = std::ranges::find_if(found.lands, [&found](const Land& land) { return found.isSeat(land); });
    int row = 0;
    for (const auto& [state, towns] : sharesOf(found)) {
      const Widget cell = ui[fmt::format("state_{}", ++row)];
      const std::string name = stateLook(state).name;
      cell["img_flag"].picture(currentSeason().imperial ? stateLook(state).flag : fmt::format("look/flag-{}.png", state));
      cell["desc"].text(tr("{1}据点", {name}));
      cell["num"].text(std::to_string(towns));
      cell["seat"].show(state == found.holder).text(seat == found.lands.end() ? "" : tr("据有{1}", {quoted(townName(*seat))}));
      cell["img_atk"].picture(fmt::format("mapimg_{}.png", 33 + state));
      cell["lbl_atk"].text(tr("{1}进攻", {name}));
    }
  }

  // ---- Who lives there

  void askPlayers() {
    players = true;
    for (const char* layer : {"player", "me"}) ui[layer].clear();
    const auto ended = [this](bool ok) { players = ok; };
    ask(shown, landsOf(area, LandType::CASTLE).ended(ended).ended(nameUnlessOpen()), [this](const Reply& reply) {
      for (const Land& land : readArea(reply).lands) {
        const bool isOwn = land.spot() == Spot::of(Uinfo::getCastleId());
        const auto castle = make<Image>(isOwn ? "ui/icon/icon_93.png" : castlePicture(land));
        castle->setAnchor(isOwn ? Point{0.44f, 0.15f} : Point{0.5f, 0.5f});
        castle->setScale(isOwn ? 1 : 0.75f);               // towns stand out
        castle->setPosition(plan.toScreen(land.middle()));
        ui[isOwn ? "me" : "player"].add(castle);
      }
    });
  }

  void showPlayers() {
    for (const char* layer : {"player", "me", "army_path"}) ui[layer].show(withPlayers);
    ui["btn_show_player"].picture(withPlayers ? "ui_hp/button/btn_0138.png" : "ui_hp/button/btn_0137.png");
    ui["lb_show_player"].text(withPlayers ? tr("隐藏玩家") : tr("显示玩家"));
  }

  int area = 0;
  Projection plan{.stepX = 9.27, .stepY = 3.65, .origin = {kWide / 2, kHigh / 2}};
  Point focus{};
  bool withPlayers = true;                                 // as he has chosen last
  bool players = false;                                    // have been asked for
};
const DialogEntry<AreaMap> entry{"DetailAreaMap",
                                 {.layout = "DetailAreaMap", .title = "{1}", .help = HelpID::STATE_CITY, .full = true, .sample = {255.0, 262.0}}};

}  // namespace
