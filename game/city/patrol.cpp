#include "game/city/patrol.h"

#include <algorithm>
#include <array>

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/dice.h"
#include "game/player/lord.h"

namespace {

constexpr Point kNext{-20, 10};                            // from one soldier of a column to the next
constexpr float kTall = 56, kTip = 38;                     // up to the bubble, and from its tip to the nearer side

enum Need { NOBODY, WALL, BARRACKS, TOWN, CITY };          // what brings them; townspeople come by themselves, and have no time to talk
struct Beat {
  const char* who;
  Point from, to;
  Need need = NOBODY;
  int column = 1;                                          // alone he has a comrade who comes towards him
  bool before = false;                                     // the buildings
  float side = 1;                                          // where no sign of a building is when one of them talks: 1 to his left
};
constexpr const char *kGuard = "chengnei_changqiangbing", *kWatch = "palace_guard";
// Along streets and walls, clear of the names of buildings.
constexpr Beat kBeats[] = {
    {kGuard, {1690, 1002}, {1795, 1060}, WALL, 1, false, 0},
    {kGuard, {2290, 1332}, {2400, 1392}, WALL, 1, true},
    {kGuard, {930, 1016}, {800, 1088}, WALL},
    {kWatch, {1022, 1583}, {932, 1632}, BARRACKS},
    {kWatch, {1380, 1656}, {1260, 1722}, TOWN},
    {kGuard, {1833, 1135}, {1658, 1231}, CITY, 3, false, 0},
    {"porter", {1260, 1469}, {1580, 1293}},
    {"porter", {985, 1301}, {1250, 1447}},
    {"porter", {1400, 842}, {1570, 936}},
    {"ox_cart", {1440, 593}, {1850, 818}},
};

const char* heading(Point way) {
  if (way.x > 0) return way.y > 0 ? "right" : "down";
  return way.y > 0 ? "up" : "left";
}

ActionPtr play(const NodePtr& squad, const std::string& movement, bool toTheRight) {
  return call([squad = squad.get(), movement, toTheRight] {
    for (const NodePtr& one : squad->children()) {
      one->setScale({toTheRight ? 1.0f : -1.0f, 1});
      std::static_pointer_cast<Animation>(one)->play(movement);
    }
  });
}

void walk(const NodePtr& squad, Point from, Point to, double rest) {
  constexpr float kSpeed = 27;                             // points in a second, sideways
  std::vector<ActionPtr> round;
  for (const auto& [start, end] : {std::pair(from, to), std::pair(to, from)}) {
    const std::string way = heading(end - start);
    round.push_back(play(squad, way + "_walk", end.x > start.x));
    round.push_back(moveTo(std::abs(end.x - start.x) / kSpeed, end));
    round.push_back(play(squad, way + "_idle", end.x > start.x));
    round.push_back(wait(rest));
  }
  squad->setPosition(from);
  squad->run(forever(sequence(std::move(round))));
}

NodePtr squadOf(const Beat& beat) {
  const NodePtr squad = make();
  for (int place = beat.column - 1; place >= 0; --place) { // the nearest last
    const AnimationPtr soldier = Animation::of(beat.who);
    soldier->setAnchor({0.5f, 0});
    soldier->setPosition(kNext * static_cast<float>(place));
    squad->add(soldier);
  }
  squad->setVisible(false);
  return squad;
}

}  // namespace

Patrol::Patrol(const Widget& map, std::function<bool()> interrupts) : bubble(layouts::make("bubble")), interrupts(std::move(interrupts)) {
  constexpr Point kLane{5, -9};                            // who meet pass each other
  const auto add = [&](const Beat& beat, Point from, Point to) {
    const NodePtr squad = squadOf(beat);
    map[beat.before ? "soldier2" : "soldier"].add(squad);
    walk(squad, from, to, beat.column > 1 ? 1 : 0);
    squads.push_back({squad, beat.need, beat.side});
  };
  for (const Beat& beat : kBeats) {
    add(beat, beat.from, beat.to);
    if (beat.column == 1 && beat.need != NOBODY) add(beat, beat.to + kLane, beat.from + kLane);
  }
  map["bubble"].add(bubble);
}

void Patrol::grow(int wall, int barracks, int player) {
  constexpr int kTown = 6, kCity = 36;
  constexpr double kSpeaks = 15, kSilent = 5;
  const std::array met{true, wall > 0, barracks > 0, player >= kTown, player >= kCity};
  for (const Squad& squad : squads)
    if (met.at(squad.need)) squad.node->setVisible(true);
  if (speaker || !(speaker = someone())) return;
  bubble->run(forever(sequence(call([this] { speak(); }), wait(kSpeaks), hide(), wait(kSilent))));
  bubble->run(eachUpdate([this](Node& here, double) {
    if (here.visible() && interrupts()) here.setVisible(false);
    if (here.visible()) follow();
    return true;
  }));
}

NodePtr Patrol::someone() const {
  constexpr float kWords = 74, kBarsBelow = 115, kBarsAbove = 185;
  const Size window = WIN_SIZE();
  std::vector<NodePtr> here, all;
  for (const Squad& squad : squads) {
    if (squad.need == NOBODY || !squad.node->visible()) continue;
    const Point feet = squad.node->toWorld({}), top = squad.node->toWorld({0, kTall + kWords});
    all.push_back(squad.node);
    const bool beside = feet.x > kTip && feet.x < window.width - kTip;
    if (beside && feet.y > kBarsBelow && top.y < window.height - kBarsAbove) here.push_back(squad.node);
  }
  const std::vector<NodePtr>& from = here.empty() ? all : here;
  return from.empty() ? nullptr : from.at(static_cast<size_t>(roll(1, static_cast<int>(from.size())) - 1));
}

void Patrol::speak() {
  constexpr float kWidest = 168, kSign = 20;
  speaker = someone();
  const auto text = Widget(bubble)["text"].as<Label>();
  text->setText(patrolLine(static_cast<int>(Uinfo::getPlayerLv()), roll(0, 1) == 0));
  text->setSize({});
  const float whole = text->textSize().width;
  text->setSize({whole / std::ceil(whole / kWidest) + kSign, 0});   // lines of one length
  if (const auto squad = std::ranges::find(squads, speaker, &Squad::node); squad != squads.end()) bubble->setAnchor({squad->side, 0});
  bubble->setVisible(true);
}

void Patrol::follow() {                                    // on the side where the window has room
  constexpr float kFades = 60;
  const float window = WIN_SIZE().width, foot = speaker->toWorld({}).x;
  const float away = std::max({0.0f, -foot, foot - window});           // how far he has walked out of sight
  bubble->setOpacity(static_cast<int>(255 * std::max(0.0f, 1 - away / kFades)));
  const float reach = bubble->size().width - kTip;
  float side = bubble->anchor().x;                         // 1: the bubble lies to his left
  if (speaker->toWorld({reach, 0}).x > window) side = 1;
  if (speaker->toWorld({-reach, 0}).x < 0) side = 0;
  bubble->setAnchor({side, 0});
  const float width = bubble->size().width, scale = speaker->toWorld({1, 0}).x - foot, tip = side > 0 ? kTip : -kTip;
  const float left = foot + scale * (tip - side * width);
  const float beyond = std::min(left, 0.0f) + std::max(left + scale * width - window, 0.0f);
  bubble->setPosition(speaker->position() + Point{tip - beyond / scale, kTall});   // his words stay whole
  Widget(bubble).as<Image>()->setMirrored(side == 0, false);
}
