#include "game/battle/soldier.h"

#include "engine/action.h"
#include "engine/draw/picture.h"
#include "engine/ui/image.h"
#include "game/config/pictures.h"
#include "game/core/dice.h"

namespace {

constexpr int kUpright = 3000, kLying = 1000;              // orders on the field: who has fallen lies behind all others
constexpr double kDown = 0.4;                              // seconds until who falls has reached the ground
constexpr float kGround = 22;                              // of a figure, above its lower edge
constexpr std::pair<int, const char*> kAdvanced[] = {{101, "xianzhengying"}, {102, "tengjiabing"}, {103, "changqiangbing"},
                                                     {201, "guyi"},          {202, "moushi"},      {203, "qingnubing"},
                                                     {301, "hubaoqi"},       {302, "lianzhanqi"},  {303, "baimayicong"}};
constexpr const char* kPlain[] = {"daodunbing", "gongjianbing", "qibing"};

int depthOf(Point at) { return kUpright - static_cast<int>(at.y); }        // the lower one stands in front
float towards(int side) { return side == 0 ? 1.0f : -1.0f; }

template <size_t N> const char* oneOf(const char* const (&all)[N]) { return all[roll(0, N - 1)]; }

}  // namespace

std::string soldierKind(int troop, int advanced) {
  const auto* const found = std::ranges::find(kAdvanced, advanced, &std::pair<int, const char*>::first);
  return found != std::end(kAdvanced) ? found->second : kPlain[std::clamp(troop, 1, 3) - 1];
}

std::string generalKind(const std::string& portrait) {
  for (const char* const troop : {"foot", "archers", "riders"})
    if (std::string kind = fmt::format("general-{}-{}", troop, getHeroIndex(portrait)); pictures::exists(fmt::format("battle/{}-body.png", kind)))
      return kind;
  return "general-riders-*";                               // some general
}

Soldier::Soldier(const std::string& kind, Place place, Point at, float scale) : place_(place), kind(place.side == 0 ? kind : kind + "-2") {
  constexpr const char* kLooks[] = {"", "+old", "+young"};   // they stand in the same ranks
  lying = fmt::format("battle/fallen-{}.png", this->kind);
  leads = !pictures::exists(lying);
  figure_ = Animation::of(leads ? this->kind : this->kind + oneOf(kLooks));
  figure_->setAnchor({0.5f, 0.5f});
  figure_->setPosition(at);
  figure_->setScale({towards(place.side) * scale, scale});
  figure_->setOrder(depthOf(at));
  figure_->setCascade(true, false);                        // what he carries fades with him
}

void Soldier::loop(const char* movement) {
  if (fallen) return;
  figure_->setSpeed(static_cast<float>(roll(85, 115)) / 100);    // nobody keeps step
  figure_->play(movement, Animation::Rounds::Forever);
  figure_->skipTo(roll(0, 99) / 100.0);
}

void Soldier::stand() {
  constexpr const char* kWays[] = {"stand", "stand-2", "stand-3"};
  loop(leads ? kWays[0] : oneOf(kWays));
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

void Soldier::nextLeg() {
  if (way.empty()) return stand();
  loop(way.back().movement);
}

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

AnimationPtr Soldier::carry(const char* name, Point at) {  // behind him
  const AnimationPtr thing = Animation::of(name);
  thing->setAnchor({0.5f, 0});
  thing->setPosition(at);
  thing->setOrder(-1);
  figure_->add(thing);
  thing->play();
  return thing;
}

void Soldier::raiseDust() { dust = carry("battle_smoke", {figure_->size().width * 0.3f, 4}); }
void Soldier::raiseStandard() { standard = carry(place_.side == 0 ? "standard" : "standard-2", {figure_->size().width * 0.3f, 22}); }

void Soldier::layDust(int speed) {
  if (const AnimationPtr last = std::exchange(dust, nullptr)) last->run(sequence(fadeOut(1.0 / speed), removeSelf()));
}

void Soldier::dropStandard(int speed) {                    // it lies there a little longer than he does
  const AnimationPtr cloth = std::exchange(standard, nullptr);
  const Point foot = figure_->parent()->toLocal(cloth->toWorld({cloth->size().width / 2, 0}));
  cloth->setPosition(foot);
  cloth->setScale(figure_->scale());
  cloth->setOrder(figure_->order());
  figure_->parent()->add(cloth);
  cloth->play("fall", Animation::Rounds::Once);
  cloth->run(sequence(wait(1.7 / speed), fadeOut(0.6 / speed), removeSelf()));
}

void Soldier::fall(int speed) {
  if (std::exchange(fallen, true)) return;
  constexpr const char* kWays[] = {"die", "die-2", "die-3"};
  constexpr int kAskew = 20;                               // degrees
  way.clear();
  if (!dust) raiseDust();
  layDust(speed);
  figure_->setOrder(figure_->order() - kUpright + kLying);
  if (standard) dropStandard(speed);
  if (leads) return once("yield", speed);                  // a general stays upright
  once(oneOf(kWays), speed);
  figure_->setRotation(static_cast<float>(roll(-kAskew, kAskew)));
  figure_->run(sequence(wait(kDown / speed), fadeOut(0.15 / speed), removeSelf()));
  lie(speed);
}

void Soldier::giveWay(int speed) { figure_->run(sequence(wait(0.6 / speed), fadeOut(0.35 / speed), removeSelf())); }

void Soldier::lie(int speed) {                             // one picture takes the place of his parts
  constexpr const char* kWays[] = {"", "+other", "+afoot"};      // only riders can lose a horse
  constexpr double kLies = 0.9;                            // he has gone before the next ranks stand there
  const std::string other = fmt::format("battle/fallen-{}{}.png", kind, oneOf(kWays));
  const auto body = make<Image>(pictures::exists(other) ? other : lying);
  body->setAnchor({0.5f, 0.5f});
  const float back = towards(place_.side) * static_cast<float>(roll(0, 40));       // on his own side of the field
  body->setPosition(figure_->position() - Point{back, figure_->size().height / 2 - kGround});
  body->setScale({figure_->scale().x * (roll(0, 1) == 0 ? -1.0f : 1.0f), figure_->scale().y});
  body->setRotation(static_cast<float>(roll(-5, 5)));
  body->setOrder(figure_->order());
  body->setOpacity(0);
  body->run(sequence(wait(kDown / speed), fadeIn(0.05 / speed), wait(kLies / speed), fadeOut(0.6 / speed), removeSelf()));
  figure_->parent()->add(body);
}
