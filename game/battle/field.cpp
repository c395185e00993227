#include "game/battle/field.h"

#include <cmath>

#include "engine/action.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/dice.h"
#include "game/ui/actions.h"

namespace {

// Lines across the field, for the left side; the right one mirrors them.
constexpr float kWidth = 750, kStart = -45, kFight = 320, kSecond = 172, kRunIn = 185;
constexpr float kRun = 200, kStep = 120;                   // points a second
constexpr float kHeight = 960, kFirstRow = 660, kRow = 52, kTeam = 60, kTeamMiddles[] = {608, 392, 176};
constexpr float kGeneral = 236, kGeneralHeight = 305, kNumber = 255, kNumberHeight = 465;
constexpr Point kCloth{-29, 67};                           // of a general's banner, seen from the foot of its pole
constexpr int kArms = 50, kEffects = 5000, kNumbers = 6000;// orders, below and above all soldiers

// In seconds. Apart: how much later each next team begins.
constexpr double kMarchApart = 0.15, kMarchLoose = 0.15, kBlowApart = 0.1, kSufferApart = 0.15;
constexpr double kBlow = 0.35, kBlowHits = 0.25, kHurt = 0.3, kSwing = 0.45, kNumberAfter = 0.4, kCriticalAfter = 0.5, kSkillBlow = 0.75,
                 kCheer = 1.6;

struct SkillLook {
  SoundType sound;
  const char* picture;
  double delay, shake, step;                               // the step of the shaking is the same at any speed
  float strength;
};
constexpr SkillLook kSkills[] = {
    {SoundType::BATTLE_FOOT_SKILL, "skills_1_01", 0, 0.9, 0.05, 10},      {SoundType::BATTLE_ARCHER_SKILL, "skills_1_02", 0, 0.7, 0.05, 10},
    {SoundType::BATTLE_CAVALRY_SKILL, "skills_1_03", 0.5, 0.7, 0.05, 10}, {SoundType::BATTLE_FOOT_SKILL, "skills_1_01", 0, 2, 0.1, 5},
    {SoundType::BATTLE_ARCHER_SKILL, "skills_1_02", 0, 2, 0.1, 5},        {SoundType::BATTLE_CAVALRY_SKILL, "skills_1_03", 0, 2, 0.1, 5}};
const SkillLook& lookOf(int skill) { return kSkills[(std::max(1, skill) - 1) % std::ssize(kSkills)]; }   // of those to come as well

bool rides(const Fighter& hero) { return hero.face.troop == 3; }
float apart(const Fighter& hero) { return rides(hero) ? 86.0f : 58.0f; }                      // its columns: horses are long
size_t room(const Fighter& hero) { return rides(hero) ? 3 : 4; }                              // for columns, none of them cut by the edge
float placeOf(const Fighter& hero, size_t ahead) {         // of a column, by how many stand before it
  return ahead == 0 ? kFight : kSecond - apart(hero) * static_cast<float>(ahead - 1);
}
float across(int side, float x) { return side == 0 ? x : kWidth - x; }
float loosely(int points) { return static_cast<float>(roll(-points, points)); }

std::string surname(const std::string& name) {             // its first letter, however many bytes that takes
  size_t end = 1;
  while (end < name.size() && (static_cast<unsigned char>(name[end]) & 0xC0) == 0x80) ++end;
  return name.substr(0, end);
}

// The word on his banner flies with it, and is never mirrored.
class BannerWord : public Label {
 public:
  explicit BannerWord(const std::string& name) : Label(surname(name), {.font = fonts::find("serif-bold"), .size = 27, .color = {255, 246, 220}}) {
    setAnchor({0.5f, 0.5f});
  }
  void paintTree(Canvas& canvas, const Affine& outer, const Tint& tint) override {
    const auto* const general = static_cast<const Animation*>(parent());
    const Affine cloth{std::copysign(1.0f, general->scale().x), 0, 0, 1, kCloth.x, kCloth.y};
    Label::paintTree(canvas, outer * general->bone("banner").value_or(Affine()) * cloth, tint);
  }
};

}  // namespace

Battlefield::Battlefield(const Widget& ground, BattleDirector& director)
    : BattleListener(director), ground(ground), field(ground["field"]), foot((field.size().height - kHeight) / 2) {
  for (int side = 0; side < 2; ++side) addDrummer(side);
}

Battlefield::~Battlefield() {
  Shake::clear();
  field.clear();
}

void Battlefield::tick(double seconds) {
  for (Ranks& army : armies) {
    for (Soldier& soldier : army.soldiers) soldier.tick(seconds);
    if (army.general) army.general->tick(seconds);
  }
}

void Battlefield::after(int side, double seconds, Fn call) { director.clock.after(seconds, armies[side].life.guard(std::move(call))); }

bool Battlefield::inFront(const Soldier& soldier) const { return soldier.place().column == director.army(soldier.place().side)->front; }

void Battlefield::command(int side, double apart, double loose, const std::function<void(Soldier&)>& what) {
  for (Soldier& soldier : armies[side].soldiers)
    if (soldier.alive())
      after(side, soldier.place().team() * apart + loose * roll(0, 100) / 100, [&soldier, what] {
        if (soldier.alive()) what(soldier);
      });
}

// ---- They come

void Battlefield::addDrummer(int side) {
  constexpr Point kPlace{212, 48};
  constexpr float kScale = 1.15f;
  const AnimationPtr drummer = Animation::of(side == 0 ? "drummer" : "drummer-2");
  drummer->setPosition({across(side, kPlace.x), foot + kPlace.y});
  drummer->setScale({side == 0 ? kScale : -kScale, kScale});
  drummer->setOrder(kEffects - 1);                         // in front of all
  field.add(drummer);
  drummer->play();
}

void Battlefield::addGeneral(int side) {
  const Point at{across(side, kStart), foot + kGeneralHeight};
  const HeroFace& face = director.fighter(side).face;
  if (armies[side].general) armies[side].general->giveWay(director.speed());
  Soldier& general = armies[side].general.emplace(generalKind(face.portrait), Soldier::Place{.side = side}, at, 1.0f);
  general.figure()->add(make<BannerWord>(face.name));
  field.add(general.figure());
  general.march({{kGeneral - kStart, kRun, "run"}});
}

void Battlefield::addColumns(int side) {                   // as many as there is room for; they come from outside
  const Army& army = *director.army(side);
  const Fighter& hero = director.fighter(side);
  for (float x = kStart; armies[side].columns.size() < std::min(army.columns.size(), army.front + room(hero)); x -= apart(hero)) addColumn(side, x);
}

void Battlefield::addColumn(int side, float x) {
  constexpr float kAhead = 12;                             // the middle row of a team
  Ranks& army = armies[side];
  const Fighter& hero = director.fighter(side);
  const size_t column = army.columns.size();
  army.columns.push_back(x);
  const float least = rides(hero) ? 0.82f : 0.9f;          // riders are large as they are
  for (int row = 0; row < hero.columns[column].figures(); ++row) {
    const float y = foot + kFirstRow - kRow * static_cast<float>(row) - kTeam * static_cast<float>(row / 3);
    const Point at{across(side, x + (row % 3 == 1 ? kAhead : 0)) + loosely(11), y + loosely(8)};
    Soldier& soldier = army.soldiers.emplace_back(soldierKind(hero.face.troop, hero.advanced), Soldier::Place{side, row, column}, at,
                                                  least + 0.016f * static_cast<float>(row) + loosely(4) / 100);
    if (column % 2 == 1 && row % 3 == 1) soldier.raiseStandard();
    field.add(soldier.figure());
  }
}

void Battlefield::march(int side, float run) {             // then they walk to their places
  Ranks& army = armies[side];
  std::vector<float> ways(army.columns.size());
  for (size_t front = director.army(side)->front, column = front; column < ways.size(); ++column) {
    const float place = placeOf(director.fighter(side), column - front);
    ways[column] = place - std::exchange(army.columns[column], place);
  }
  command(side, kMarchApart, kMarchLoose, [run, ways](Soldier& soldier) {
    std::vector<Soldier::Leg> way{{ways[soldier.place().column] - run, kStep}};
    if (run > 0) way.insert(way.begin(), {run, kRun, "run"});
    soldier.march(way);
  });
}

void Battlefield::soundOnce(SoundType steps) {             // two armies that set out together sound like one
  if (std::exchange(marched, director.clock.now()) != director.clock.now()) SoundPlayer::play(steps);
}

void Battlefield::enters(int side) {
  soundOnce(SoundType::BATTLE_RUN);
  addGeneral(side);
  addColumns(side);
  for (Soldier& soldier : armies[side].soldiers)
    if (inFront(soldier)) soldier.raiseDust();
  march(side, kRunIn);
  after(side, kMarchApart + kRunIn / kRun, [this, side] {
    for (Soldier& soldier : armies[side].soldiers) soldier.layDust(director.speed());
  });
}

void Battlefield::movesUp(int side) {
  soundOnce(SoundType::BATTLE_WALK);
  addColumns(side);
  march(side, 0);
}

// ---- They fight

void Battlefield::strikes(int side) {
  SoundPlayer::play(SoundType::BATTLE_ATTACK);
  swing(*armies[side].general);
  std::array<bool, std::size(kTeamMiddles)> fight{};
  for (const Soldier& soldier : armies[side].soldiers)
    if (soldier.alive() && inFront(soldier)) fight[soldier.place().team()] = true;
  for (int team = 0; team < std::ssize(fight); ++team)
    if (fight[team])
      after(side, team * kBlowApart + kBlowHits, [this, side, team] { play("battle_hit", {kWidth / 2, foot + kTeamMiddles[team]}, side); });
  command(side, kBlowApart, 0, [this](Soldier& soldier) {
    if (!inFront(soldier)) return;
    soldier.once("attack", director.speed());
    after(soldier.place().side, kBlow, [this, &soldier] { suffer(soldier); });
    if (soldier.place().row % 3 == 2) raiseCloud(soldier);
  });
}

void Battlefield::suffer(Soldier& soldier) {
  const int side = soldier.place().side;
  if (director.army(side)->columns[soldier.place().column] <= 0) {
    soldier.fall(director.speed());
    return litter(soldier);
  }
  soldier.once("hit", director.speed());
  after(side, kHurt, [&soldier] { soldier.stand(); });
}

void Battlefield::swing(Soldier& soldier) {
  soldier.once("attack", director.speed());
  after(soldier.place().side, kSwing, [&soldier] { soldier.stand(); });
}

void Battlefield::usesSkill(int side, int /*skill*/) {     // they strike as it comes down
  const bool archers = director.fighter(side).face.troop == 2;
  Soldier& general = *armies[side].general;
  play("skill_call", general.figure()->position(), side)->setOrder(general.figure()->order() - 1);
  general.loop("cheer");
  dusk();
  after(side, kSkillBlow, [this, side] { swing(*armies[side].general); });
  after(side, archers ? 0 : kSkillBlow, [this, side, archers] {
    command(side, kBlowApart, 0, [this, archers](Soldier& soldier) {
      if (!inFront(soldier) && !archers) return;
      swing(soldier);
      if (archers) after(soldier.place().side, kBlowHits, [this, &soldier] { shoot(soldier); });
    });
  });
}

void Battlefield::dusk() {                                 // over the land alone, so that men and lights stand out
  constexpr double kFalls = 0.25, kLasts = 1.5, kLifts = 0.6;
  const auto shade = [](Node& land, double light) {
    const auto mixed = [light](double dark) { return static_cast<uint8_t>(255 * (dark + (1 - dark) * light)); };
    land.setColor({mixed(0.52), mixed(0.43), mixed(0.5)});
  };
  const auto land = ground["background"].node();
  const double pace = director.speed();
  land->stopActions();
  land->run(sequence(tween(kFalls / pace, 1, 0, shade), wait(kLasts / pace), tween(kLifts / pace, 0, 1, shade)));
}

void Battlefield::skillHits(int side, int skill) {
  const SkillLook& look = lookOf(skill);
  SoundPlayer::play(look.sound);
  play(look.picture, {kWidth / 2, field.size().height / 2 - 50}, side);
  director.clock.after(look.delay, armies[side].life.guard(
                                       [this, look] { Shake::startShakeScreen(ground, look.strength, look.shake / director.speed(), look.step); }));
  after(1 - side, look.delay, [this, side] {
    command(1 - side, kSufferApart, 0, [this](Soldier& soldier) {
      if (inFront(soldier)) suffer(soldier);
    });
  });
}

void Battlefield::loses(int side, const Hit& hit) {
  after(side, kNumberAfter, [this, side, hit] { showNumber(side, hit); });
  if (hit.blow != Blow::Critical) return;
  after(side, kCriticalAfter, [this, side] {
    command(side, kBlowApart, 0, [this, side](const Soldier& soldier) {
      const bool middle = soldier.place().row % 3 == 1;    // a word for each of them could not be read
      if (middle && inFront(soldier)) play("crit", soldier.figure()->position(), side);
    });
  });
}

void Battlefield::leaves(int side) {
  Ranks& army = armies[side];
  for (Soldier& soldier : army.soldiers) soldier.fall(director.speed());
  army.general->fall(director.speed());
  army.soldiers.clear();                                   // they lie on the field for a while
  army.columns.clear();
  army.life.end();
  cheer(1 - side);
}

void Battlefield::cheer(int side) {
  std::vector<Soldier*> all;
  for (Soldier& soldier : armies[side].soldiers) all.push_back(&soldier);
  if (armies[side].general) all.push_back(&*armies[side].general);
  for (Soldier* const soldier : all) {
    soldier->loop("cheer");
    after(side, kCheer, [soldier] {
      if (!soldier->marches()) soldier->stand();
    });
  }
}

// ---- What is seen of it

void Battlefield::raiseCloud(const Soldier& soldier) {     // behind a team that fights
  const int side = soldier.place().side;
  const float back = side == 0 ? -34.0f : 34.0f;
  const AnimationPtr cloud = play("battle_smoke", soldier.figure()->position() + Point{back, -18}, side, 1.9f);
  cloud->setOrder(soldier.figure()->order() - 1);
}

AnimationPtr Battlefield::play(const char* name, Point at, int side, float scale) {
  const AnimationPtr effect = Animation::of(name);
  effect->setAnchor({0.5f, 0.5f});
  effect->setPosition(at);
  effect->setScale({side == 0 ? scale : -scale, scale});
  effect->setOrder(kEffects);
  effect->setSpeed(static_cast<float>(director.speed()));
  effect->onComplete([shown = std::weak_ptr<Node>(effect)] {
    if (const NodePtr node = shown.lock()) node->remove();
  });
  field.add(effect);
  effect->play({}, Animation::Rounds::Once);
  return effect;
}

// An arrow that rises over the field and comes down on the other side.
void Battlefield::shoot(const Soldier& soldier) {
  constexpr double kFlight = 0.75;
  const int side = soldier.place().side;
  const Point from = soldier.figure()->position(), by{across(side, kWidth - kFight + loosely(90)) - from.x, loosely(60)};
  const float height = 420 + loosely(80);
  const auto arrow = make<Image>(side == 0 ? "battle/shot.png" : "battle/shot-2.png");
  arrow->setAnchor({0.5f, 0.5f});
  arrow->setOrder(kEffects);
  field.add(arrow);
  const auto fly = [=](Node& node, double way) {
    const auto t = static_cast<float>(way);
    node.setPosition(from + Point{by.x * t, by.y * t + 4 * height * t * (1 - t)});
    node.setRotation(-std::atan2(by.y + 4 * height * (1 - 2 * t), by.x) * 57.29578f);
  };
  arrow->run(sequence(tween(kFlight / director.speed(), 0, 1, fly), removeSelf()));
}

// The figures of a number jump up one after the other, and fade together.
void Battlefield::showNumber(int side, const Hit& hit) {
  const bool critical = hit.blow == Blow::Critical;
  std::vector<std::string> signs{"M", "I", "S", "S"};
  if (hit.blow != Blow::Miss) {
    signs = {"minus"};
    for (const char digit : hit.loss > 0 ? std::to_string(hit.loss) : "") signs.emplace_back(1, digit);
  }
  const float scale = critical ? 0.8f : 0.5f, left = side == 0 ? kNumber : kNumber + 215;
  const double pace = director.speed(), apart = 0.05;
  for (size_t i = 0; i < signs.size(); ++i) {
    const auto sign = make<Image>(fmt::format("battle/{}-{}.png", critical ? "yellow" : "red", signs[i]));
    sign->setAnchor({0.5f, 0.5f});
    sign->setScale(scale);
    sign->setOrder(kNumbers);
    sign->setPosition({left + 28 * scale * static_cast<float>(i), foot + kNumberHeight});
    field.add(sign);
    const double later = apart * static_cast<double>(i), last = apart * static_cast<double>(signs.size() - 1 - i);
    sign->run(sequence(wait(later / pace), moveBy(0.2 / pace, {0, 30}), moveBy(7 / 30.0 / pace, {0, -35}, ease::bounceOut), wait((last + 0.3) / pace),
                       fadeOut(0.3 / pace), removeSelf()));
  }
}

void Battlefield::litter(const Soldier& soldier) {
  constexpr const char* kLost[] = {"arrows", "arrow", "spear", "shield", "helmet", "flag", "sabre"};
  constexpr size_t kMost = 24;
  if (roll(1, 3) == 1) return;
  const auto thing = make<Image>(fmt::format("battle/{}{}.png", kLost[roll(0, std::ssize(kLost) - 1)], soldier.place().side == 0 ? "" : "-2"));
  thing->setAnchor({0.5f, 0.5f});
  thing->setPosition(soldier.figure()->position() + Point{loosely(40), -34 + loosely(14)});
  thing->setOrder(kArms);
  field.add(thing);
  arms.emplace_back(thing);
  if (arms.size() <= kMost) return;
  if (const NodePtr oldest = arms.front().lock()) oldest->run(sequence(fadeOut(0.5), removeSelf()));
  arms.pop_front();
}
