#include "game/battle/overlays.h"

#include "engine/action.h"
#include "game/battle/frame.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/ui/colors.h"
#include "game/ui/sound.h"

namespace {

constexpr const char* kCards[] = {"left_back", "right_back"};
constexpr float kOutside[] = {-215, 965}, kPlace[] = {188, 562}, kHeight = 152;
constexpr float kWidth = 750, kLean = 3.3f, kNameFrom = 184, kNameTo = 579, kNameHeight = 120;
constexpr std::tuple<const char*, float, float> kBannerParts[] = {{"img_hero_icon", 100, 128}, {"lbl_hero_name", 312, 168}, {"lbl_troop", 308, 128}};
constexpr double kMove = 0.3, kFade = 0.3, kStay = 1.6;

float across(int side, float x) { return side == 0 ? x : kWidth - x; }

}  // namespace

HeroMeeting::HeroMeeting(const Widget& panel, BattleDirector& director) : BattleListener(director), panel(panel) { panel.hide(); }

void HeroMeeting::meets() {
  const double pace = director.speed();
  for (int side = 0; side < 2; ++side) {
    const Widget card = panel[kCards[side]];
    const Fighter& hero = director.fighter(side);
    const double now = static_cast<double>(std::max<int64_t>(0, director.army(side)->soldiers));
    drawFigure(card["figure"], hero.face);
    card["seal"].picture(getMilitaryTypeByMilitaryVal(hero.face.troop));
    card["lbl_lv_name"].text(tr("Lv.{1} {2}", {hero.face.level, quoted(hero.face.name)}));
    card["pb_soldier"].percent(hero.soldiers > 0 ? 100 * now / static_cast<double>(hero.soldiers) : 100);
    const NodePtr node = card.node();
    node->stopActions();
    node->setPosition({kOutside[side], kHeight});
    node->run(
        sequence(moveTo(kMove / pace, {kPlace[side], kHeight}), wait(kStay / pace), moveTo(kMove / pace, {kOutside[side], kHeight}, ease::out)));
  }
  const auto stamp = panel["img_battle_stamp"].node();
  stamp->stopActions();
  stamp->setOpacity(0);
  stamp->setScale(2);
  stamp->run(sequence(wait(kMove / pace), together(scaleTo(kFade / pace, {1, 1}), fadeIn(kFade / pace)), wait((kStay - kFade) / pace), fadeTo(0, 0)));
  const auto all = panel.node();
  all->stopActions();
  panel.show();
  all->run(sequence(wait((2 * kMove + kStay) / pace), hide()));
}

SkillBanner::SkillBanner(const Widget& banner, BattleDirector& director) : BattleListener(director), banner(banner) { banner.hide(); }

void SkillBanner::usesSkill(int side, int skill) {
  constexpr int kNames = 6;                                // later skills take those that there are
  const int known = (std::max(1, skill) - 1) % kNames + 1;
  const double pace = director.speed();
  const Fighter& hero = director.fighter(side);
  SoundPlayer::play(SoundType::BATTLE_SKILL_START);
  banner["img_back"].picture(fmt::format("ui/battle/back_{}.jpg", known)).node()->setScale({side == 0 ? 1.0f : -1.0f, 1});
  banner["img_skill"].picture(fmt::format("ui/battle/name_{}.png", known));
  banner["lbl_hero_name"].text(hero.face.name).color(DarkWindowTxtColorByQua[hero.face.quality]);
  banner["lbl_troop"].text(tr("{1}战法", {MILITARY_NAME(hero.face.troop)}));
  drawHero(banner["img_hero_icon"], hero.face);
  for (const auto& [part, x, y] : kBannerParts) {
    banner[part].place({across(side, x), y});
    banner[part].node()->setRotation(side == 0 ? -kLean : kLean);
  }
  const auto name = banner["img_skill"].node();            // it is drawn leaning to the left side's
  name->setRotation(side == 0 ? 0 : 2 * kLean);
  name->setPosition({across(side, kNameFrom), kNameHeight});
  name->stopActions();
  name->run(moveTo(0.2 / pace, {across(side, kNameTo), kNameHeight}, ease::out));
  const auto all = banner.node();
  all->stopActions();
  all->setOpacity(255);
  banner.show();
  all->run(sequence(wait(0.5 / pace), fadeOut(0.2 / pace), hide()));
}
