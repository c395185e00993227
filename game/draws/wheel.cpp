#include "game/draws/wheel.h"

#include <cmath>

#include "engine/action.h"
#include "game/core/dice.h"
#include "game/ui/hold.h"

namespace {

constexpr double kRound = 360, kSector = kRound / kSectors, kGain = 600, kLoss = 240;   // degrees, and what its speed changes by in a second

double within(double angle) {                              // a single round
  const double rest = std::fmod(angle, kRound);
  return rest < 0 ? rest + kRound : rest;
}

}  // namespace

Turn::Turn(double from, double to, Pace pace) : from(from), pace(pace) {
  peak = kGain * pace.faster;
  rest = peak - kLoss * pace.slower;
  coasted = from + peak * pace.faster / 2 + (peak + rest) / 2 * pace.slower;
  way = to - within(coasted) + 2 * kRound;
  braking = 2 * way / rest;
}

double Turn::length() const { return pace.faster + pace.slower + braking; }

double Turn::at(double seconds) const {
  if (seconds < pace.faster) return from + kGain * seconds * seconds / 2;
  const double slower = seconds - pace.faster;
  if (slower < pace.slower) return from + peak * pace.faster / 2 + peak * slower - kLoss * slower * slower / 2;
  const double left = std::max(0.0, 1 - (slower - pace.slower) / braking);
  return coasted + way * (1 - left * left);
}

double sectorAngle(double first, int sector, int spread) { return within(first + kSector * (sector - 1) + spread * roll(-1, 1)); }

int sectorAt(double angle) {
  const int sector = static_cast<int>(std::ceil(within(angle) / kSector));
  return sector == 0 ? kSectors : sector;
}

void lightSector(const Widget& lit, int sector) { lit["img"].node()->setRotation(static_cast<float>(kSector * (sector - 0.5))); }

Wheel::Wheel(Scope& shown, const Widget& ui, WheelLook how) : shown(shown), ui(ui), look(std::move(how)) {
  ui[look.wheel].onTap([this] { skip(); });
  ui[look.arrow].onTap([this] {
    if (turns() || !look.starts)
      skip();
    else
      look.starts();
  });
}

void Wheel::spin(double toAngle, Fn then) {
  aim = toAngle;
  landed = std::move(then);
  turning.keep(holdTouches(ui[look.wheel]));
  turning.on(EventName::PROCESS_ACTIVE, [this](const Json&) { skip(); });
  const auto move = [this, way = Turn(angle(), aim, look.pace), passed = 0.0](Node&, double seconds) mutable {
    passed += seconds;
    if (passed >= way.length()) {
      skip();
      return false;
    }
    point(way.at(passed));
    light(passed);
    return true;
  };
  turning.atEnd([this, moving = ui[look.arrow].node()->run(eachUpdate(move))] {
    ui[look.arrow].node()->stop(moving);
    landed = {};
    point(aim);
  });
  shown.atEnd(turning.guard([this] { turning.end(); }));   // the page may outlive its wheel
}

void Wheel::skip() {
  const Fn then = landed;
  turning.end();
  if (then) then();
}

void Wheel::point(double angle) const {
  ui[look.arrow].node()->setRotation(static_cast<float>(within(angle)));
  if (look.passes) look.passes(within(angle));
}

double Wheel::angle() const { return ui[look.arrow].node()->rotation(); }

void Wheel::light(double seconds) const {                  // the lamps around the wheel change places
  constexpr double kPerSecond = 4;
  ui["img_lights"].picture(static_cast<int>(seconds * kPerSecond) % 2 == 0 ? "festival/wheel-lights-1.png" : "festival/wheel-lights-2.png");
}
