/*
 * Counts washes paid with gold and, after five in a row, offers to go on washing by itself.
 * Finished washes come in through count(); offer() asks, start() sets the rounds and the timer,
 * and tick() begins a wash once the last is over. A value of rounds above 0 also means that it
 * runs, and count() then ignores what it is told. stop() clears both counters and may be called
 * when nothing runs.
 */
#include "game/buildings/auto_wash.h"

#include "game/player/gate.h"
#include "game/ui/colors.h"

namespace {

constexpr int kInARow = 5, kRounds = 100;

bool canImprove(const Gear& gear) {
  return std::ranges::any_of(gear.skills(), [](const GearSkill& skill) { return skill.type && !skill.full; });
}

}  // namespace

AutoWash::AutoWash(Scope& itsShown, Hands itsHands) : shown(itsShown), hands(std::move(itsHands)) {}

void AutoWash::forget() {
  if (rounds > 0) stop();
  streak = 0;
  skip.forget();
}

void AutoWash::count(bool forGold) {
  if (rounds > 0) return;
  streak = forGold ? streak + 1 : 0;
  if (streak == kInARow) offer();
}

void AutoWash::offer() {
  constexpr int kSecretFrom = 4;                           // quality
  constexpr float kSmall = 22;
  const Gear piece = hands.piece();
  isUnfinished = canImprove(piece);
  if (skip.flag()) return wants ? start() : void();
  Runs text = runs("将自动为主公洗炼100次，每次花费5元宝");
  if (piece.quality() >= kSecretFrom && !knowsSecrets())
    text = text + Runs{RTE("\n" + tr("研究太学院科技[秘技]即可开启秘技洗炼"), kSmall, LightWindowTxtColor::RED)};
  text = text + Runs{RTE("\n" + tr("洗炼可随时终止，或洗炼出秘技停止"), kSmall)};
  const auto answer = [this](bool yes) {
    wants = yes;
    if (yes) return start();
    // With 4 as the streak, the next gold wash makes 5 and count() offers again. Left at 5, it
    // would go on to 6 and miss the test for equality.
    if (!skip.flag()) streak = kInARow - 1;                // the next one offers it again
  };
  const Fn refuse = [answer] { answer(false); };
  yesno(shown, {.text = text, .choice = &skip, .box = "不再询问"}, [answer] { answer(true); }, refuse, refuse);
}

void AutoWash::start() {
  riskSecret(shown, hands.piece(), [this] {
    // One more than the washes to come: the first tick takes 101 to 100 and washes, the 100th wash
    // leaves 1, and the tick after that stops and asks whether to begin anew.
    rounds = kRounds + 1;
    timer.every(1, [this] { tick(); });
    tick();
  });
}

void AutoWash::tick() {
  if (hands.isBusy()) return;
  if (rounds <= kRounds && isUnfinished && !canImprove(hands.piece())) return stop();
  if (rounds == 1) {
    stop();
    return yesno(shown, {.text = runs("100次自动洗炼已完毕，是否重新开启？"), .yes = "确认"}, [this] { start(); });
  }
  --rounds;
  hands.changed();
  hands.wash();
}

void AutoWash::stop() {
  streak = 0;
  if (std::exchange(rounds, 0) == 0) return;
  timer.end();
  tell(Tell::Toast, runs("已停止自动洗炼"));
  hands.changed();
}

bool knowsSecrets() {
  constexpr int kSecrets = 113;
  return allowed({.tech = kSecrets}, Tell::Silent);
}

void riskSecret(Scope& scope, const Gear& gear, Fn wash) {
  if (!gear.secret()) return wash();
  yesno(scope, {.text = runs("装备已经激活隐藏技能，继续洗炼隐藏技能可能消失，是否继续？")}, std::move(wash));
}
