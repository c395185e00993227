#include "game/battle/soldier.h"

#include "engine/action.h"
#include "game/core/dice.h"

namespace {

constexpr int kUpright = 3000, kLying = 1000;              // orders on the field: who has fallen lies behind all others
constexpr std::pair<int, const char*> kAdvanced[] = {{101, "xianzhengying"}, {102, "tengjiabing"}, {103, "changqiangbing"},
                                                     {201, "guyi"},          {202, "moushi"},      {203, "qingnubing"},
                                                     {301, "hubaoqi"},       {302, "lianzhanqi"},  {303, "baimayicong"}};
constexpr const char* kPlain[] = {"daodunbing", "gongjianbing", "qibing"};

int depthOf(Point at) { return kUpright - static_cast<int>(at.y); }        // the lower one stands in front
float towards(int side) { return side == 0 ? 1.0f : -1.0f; }

}  // namespace

std::string soldierKind(int troop, int advanced) {
  const auto* const found = std::ranges::find(kAdvanced, advanced, &std::pair<int, const char*>::first);
  return found != std::end(kAdvanced) ? found->second : kPlain[std::clamp(troop, 1, 3) - 1];
}

Soldier::Soldier(const std::string& kind, Place place, Point at, float scale)
    : place_(place), figure_(Animation::of(place.side == 0 ? kind : kind + "-2")) {
  figure_->setAnchor({0.5f, 0.5f});
  figure_->setPosition(at);
  figure_->setScale({towards(place.side) * scale, scale});
  figure_->setOrder(depthOf(at));
  figure_->setCascade(true, false);                        // what he carries fades with him
}

void Soldier::loop(const char* movement) {
  if (fallen) return;
  figure_->setSpeed(static_cast<float>(roll(90, 110)) / 100);    // nobody keeps step
  figure_->play(movement, Animation::Rounds::Forever);
}

void Soldier::once(const char* movement, int speed) {
  figure_->setSpeed(static_cast<float>(speed));
  figure_->play(movement, Animation::Rounds::Once);
}

void Soldier::march(std::vector<Leg> legs) {
  if (fallen) return;
  way = std::move(legs);
  std::ranges::reverse(way);
  nextLeg();
}

void Soldier::nextLeg() { loop(way.empty() ? "stand" : way.back().movement); }

void Soldier::tick(double seconds) {
  while (!way.empty() && seconds > 0) {
    Leg& leg = way.back();
    const float by = std::min(leg.by, leg.pace * static_cast<float>(seconds));
    figure_->setPosition(figure_->position() + Point{towards(place_.side) * by, 0});
    seconds -= by / leg.pace;
    leg.by -= by;
    if (leg.by > 0) return;
    const std::string_view before = leg.movement;
    way.pop_back();
    if (way.empty() || before != way.back().movement) nextLeg();
  }
}

void Soldier::raiseDust() {
  dust = Animation::of("battle_smoke");
  dust->setAnchor({0.5f, 0});
  dust->setPosition({figure_->size().width * 0.3f, 4});
  dust->setOrder(-1);
  figure_->add(dust);
  dust->play();
}

void Soldier::layDust(int speed) {
  if (const AnimationPtr last = std::exchange(dust, nullptr)) last->run(sequence(fadeOut(1.0 / speed), removeSelf()));
}

void Soldier::redden(bool on) { figure_->setColor(on ? Color{255, 74, 0} : kWhite); }

void Soldier::fall(int speed) {
  if (std::exchange(fallen, true)) return;
  way.clear();
  layDust(speed);
  once("die", speed);
  figure_->setOrder(figure_->order() - kUpright + kLying);
  figure_->run(sequence(wait(3.0 / speed), fadeOut(0.6 / speed), removeSelf()));
}
