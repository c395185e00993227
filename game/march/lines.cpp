#include "game/march/lines.h"

#include <array>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/draw/canvas.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/world/land.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/world.h"

namespace {

double now() { return Time::wall() + static_cast<double>(serverTimeOffset()); }   // whole seconds would let them jump

Point placeOf(Spot spot) {                                 // of a large town: its middle
  const Json town = ConfigData::getNpcCastle(spot, currentSeason().imperial);
  const Land land{Json::map({{"pos_x", spot.x}, {"pos_y", spot.y}, {"land_type", LandType::TOWN}, {"land_lv", town["castle_level"].whole()}})};
  return kPlane.toScreen(land.middle());
}

// "downright": one of eight ways on the screen.
std::string_view wayOf(Point along) {
  constexpr std::string_view kWays[] = {"right", "upright", "up", "upleft", "left", "downleft", "down", "downright"};
  const double eighths = std::atan2(along.y, along.x) / (std::numbers::pi / 4);
  return kWays[static_cast<size_t>(std::lround(eighths) + 8) % 8];
}

struct Army {
  Widget figure{};
  double behind = 0;                                       // seconds after the first one
};
struct Line {
  Point from{}, to{};
  float length = 0;
  MarchLine about{};
  std::vector<Army> armies{};

  Point at(double part) const { return from + (to - from) * static_cast<float>(part); }
};

NodePtr armyOf(const MarchLine& line, const std::string& name, std::string_view way) {
  constexpr Color kNames[] = {{255, 255, 0}, {0, 255, 50}, {255, 50, 0}};
  const NodePtr figure = make<Node>();
  const AnimationPtr flag = Animation::of("world_marchflag");
  flag->setAnchor({0.5f, 0.5f});
  flag->setSpeed(0.8f);
  flag->play(fmt::format("{}_mf_{}", stateLook(line.state).animation, way));
  const NodePtr plate = layouts::make("army_path_flag");
  Widget(plate)["info_player"].text(name).color(kNames[line.color]);
  figure->add(flag);
  figure->add(plate);
  return figure;
}

// All ways in one node below the lands. It draws what is in sight, and moves the armies there by the clock.
class Lines : public Node {
 public:
  Lines() { wantUpdates(true); }

  void put(const std::string& name, const MarchLine& about) {
    drop(name);
    Line line{.from = placeOf(about.from), .to = placeOf(about.to), .about = about};
    line.length = std::hypot(line.to.x - line.from.x, line.to.y - line.from.y);
    if (line.length > 0) addArmies(name, line);
    all[name] = std::move(line);
    second = 0;
    redraw();
  }
  void drop(const std::string& name) {
    const auto found = all.extract(name);
    if (!found) return;
    for (size_t army = 0; army < found.mapped().armies.size(); ++army) overlays::drop(nameOf(name, army), {});
    redraw();
  }

 private:
  static std::string nameOf(std::string_view line, size_t army) { return fmt::format("{} army {}", line, army); }

  void addArmies(const std::string& name, Line& line) {
    constexpr double kApart = 0.6;                         // fields
    const double whole = static_cast<double>(line.about.end - line.about.start), field = std::hypot(kPlane.stepX, kPlane.stepY);
    if (whole <= 0 || now() >= static_cast<double>(line.about.end)) return;
    const std::string_view way = wayOf(line.to - line.from);
    for (size_t army = 0; army < line.about.names.size(); ++army) {
      const NodePtr figure = armyOf(line.about, line.about.names[army], way);
      figure->setVisible(false);
      overlays::put(nameOf(name, army), {}, {.layer = overlays::Layer::Names, .order = -static_cast<int>(army)}, figure);
      line.armies.push_back({Widget(figure), static_cast<double>(army) * kApart * field / line.length * whole});
    }
  }

  void update(double) override {
    if (NodeActions::calm()) return;                       // they are slow
    if (isSeen) redraw();                                  // the dashes flow
    const Point view = kPlane.toScreen(World::centre());
    const int64_t before = std::exchange(second, getSvcTime());
    for (const auto& [name, line] : all) {
      if (second != before && !line.armies.empty())
        line.armies[0].figure["time"].text(timeText(std::max<int64_t>(0, line.about.end - second), TimeText::ShortClock));
      for (const Army& army : line.armies) place(line, army, view);
    }
  }

  static void place(const Line& line, const Army& army, Point view) {
    constexpr float kAround = 120;                         // its own size
    const MarchLine& about = line.about;
    const double part = (now() - static_cast<double>(about.start) - army.behind) / static_cast<double>(about.end - about.start);
    const Point at = line.at(std::max(0.0, part)), away = at - view;
    const bool isUnderWay = part < 1 && (part >= 0 || army.behind == 0);
    const bool isNear = std::abs(away.x) < WIN_SIZE().width / 2 + kAround && std::abs(away.y) < WIN_SIZE().height / 2 + kAround;
    army.figure.show(isUnderWay && isNear);
    if (isUnderWay && isNear) army.figure.place(at);
  }

  void draw(Canvas& canvas) override {
    isSeen = false;
    for (const auto& [name, line] : all)
      if (line.length > 0) drawWay(canvas, line);
  }

  void drawWay(Canvas& canvas, const Line& line) {
    constexpr float kApart = 26, kSpeed = 16;              // points; a second
    constexpr const char* kDashes[] = {"img_261.png", "img_262.png", "img_263.png"};
    const Point way = (line.to - line.from) * (1 / line.length);
    const PicturePtr dash = pictures::find(kDashes[line.about.color]);
    const float apart = line.length / std::ceil(line.length / kApart);
    const auto moved = static_cast<float>(std::fmod(Time::steady() * kSpeed, apart));
    const Affine plane = canvas.at;
    canvas.at = plane * Affine{way.y, -way.x, way.x, way.y, line.from.x, line.from.y};       // what points up points along the way
    drawDashes(canvas, *dash, moved, apart, 0, static_cast<int>(std::lround(line.length / apart)));
    canvas.at = plane;
  }

  // Of a long way only the part in sight is walked.
  void drawDashes(Canvas& canvas, const Picture& dash, float moved, float apart, int from, int to) {
    const Size size = dash.size();
    const Rect box{-size.width / 2, static_cast<float>(from) * apart + moved - size.height / 2, size.width,
                   static_cast<float>(to - from - 1) * apart + size.height};
    if (from >= to || !canvas.reaches(box)) return;
    isSeen = true;
    if (to - from == 1) return canvas.picture(dash, box);
    const int middle = (from + to) / 2;
    drawDashes(canvas, dash, moved, apart, from, middle);
    drawDashes(canvas, dash, moved, apart, middle, to);
  }

  std::map<std::string, Line> all;
  bool isSeen = false;
  int64_t second = 0;                                      // that the clocks of the armies show
};

struct State {
  Scope& session;
  std::weak_ptr<Lines> lines{};
};
SessionState<State> my;

std::shared_ptr<Lines> lines() {
  std::shared_ptr<Lines> found = my->lines.lock();
  if (!found && World::plane()) {
    found = make<Lines>();
    overlays::put("march lines", {}, {.layer = overlays::Layer::Frames}, found);
    my->lines = found;
  }
  return found;
}

}  // namespace

void MarchLines::put(std::string_view name, const MarchLine& line) {
  if (const auto all = lines()) all->put(std::string(name), line);
}
void MarchLines::drop(std::string_view name) {
  if (const auto all = lines()) all->drop(std::string(name));
}
