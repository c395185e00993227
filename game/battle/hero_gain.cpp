#include "game/battle/hero_gain.h"

#include "game/battle/loot.h"
#include "game/config/ids.h"
#include "game/core/flow.h"
#include "game/core/texts.h"
#include "game/player/hero_operate.h"
#include "game/ui/colors.h"
#include "game/ui/effects.h"
#include "game/ui/lists.h"

namespace {

constexpr size_t kPlaces = UinfoInterface::REAL_MAX_HERO_NUM;

Training experienceOf(const Json& loot, int hero) {
  for (const Json& each : loot)
    if (const Training one{each["count"]}; Drop{each}.item() == HERO_EXP && one.hero() == hero) return one;
  return {};
}

// The rest of the player's line-up, so that he sees who could come along.
void addPlaces(std::vector<HeroGain>& all) {
  const std::vector<int> army = HeroOperate::ids(Duty::Army);
  for (const int id : army)
    if (all.size() < kPlaces && std::ranges::none_of(all, [id](const HeroGain& hero) { return hero.face.id == id; }))
      all.push_back({.place = HeroGain::Waited, .face = faceOf(HeroOperate::getHeroByHid(id))});
  const auto open = static_cast<size_t>(std::max(0, UinfoInterface::MAX_HERO_NUM()));
  while (all.size() < kPlaces) all.push_back({.place = all.size() < open ? HeroGain::Open : HeroGain::Locked});
}

void drawEmpty(const Widget& cell, const HeroGain& hero) {
  const bool locked = hero.place == HeroGain::Locked;
  cell["img_empty"].picture(locked ? "look/lock.png" : "ui_hp/button/btn_053.png");
  cell["txt_empty_des"].text(tr(locked ? "未开启" : hero.place == HeroGain::Waited ? "可上阵〔stayed〕" : "可上阵"));
  cell["lbl_lv"].text(hero.place == HeroGain::Waited ? nameWithLevel(hero.face) : "").color(LightWindowTxtColor::GRAY);
  cell["lbl_exp"].text("");
}

void runBar(Scope& shown, const Widget& cell, const HeroGain& hero) {
  const std::vector<BarRun> runs = barRuns(hero.experience, hero.face.quality);
  std::vector<Step> steps;
  for (const BarRun& run : runs)
    steps.emplace_back([&shown, cell, run, hero, last = run == runs.back()](const Fn& done) {
      HeroFace face = hero.face;
      face.level = run.level;
      cell["lbl_lv"].text(nameWithLevel(face));
      cell["pb_exp"].percent(run.from);
      progressToPercent(shown, cell["pb_exp"], run.to, last ? 1 : 0.5, {}, [&shown, cell, done, rises = !last] {
        if (rises) playOnce(shown, cell, "general_upgrade");
        done();
      });
    });
  play(shown, std::move(steps));
}

void drawGain(Scope& shown, const Widget& cell, const HeroGain& hero) {
  const bool there = hero.place == HeroGain::Fought;
  cell["head"].show(there);
  cell["img_empty_back"].show(!there);
  cell["pb_exp"].show(there);
  cell["pb_exp_full"].hide();
  if (!there) return drawEmpty(cell, hero);
  const Json own = HeroOperate::getHeroByHid(hero.face.id).row;
  drawHero(cell["head"], hero.face);
  cell["lbl_lv"].text(nameWithLevel(hero.face)).color(LightWindowTxtColorByQua[hero.face.quality]);
  cell["lbl_exp"].text("+" + countText(hero.experience.points()));
  cell["pb_exp_full"].show(hero.lost > 0 && hero.experience.points() == 0);
  const double need = static_cast<double>(Hero{own}.neededExperience());
  cell["pb_exp"].percent(need > 0 ? 100 * static_cast<double>(Hero{own}.experience()) / need : 0);
  if (hero.experience) runBar(shown, cell, hero);
}

}  // namespace

std::vector<HeroGain> heroGains(const BattleLog& log, bool attacking, int64_t watcher) {
  const std::vector<Fighter>& heroes = log.parties[attacking ? 0 : 1].heroes;
  const bool amongOthers = std::ranges::any_of(heroes, [watcher](const Fighter& hero) { return hero.uid == watcher; });
  std::vector<HeroGain> all;
  for (const Fighter& hero : heroes)
    if (all.size() < kPlaces && (!amongOthers || hero.uid == watcher))
      all.push_back({.face = hero.face, .lost = hero.lost, .experience = experienceOf(log.record["rob_info"], hero.face.id)});
  if (log.mission) addPlaces(all);
  return all;
}

std::vector<HeroGain> heroGains(const Json& experience) {
  constexpr int kOpen = -1, kLocked = -2;                  // in place of a hero
  std::vector<HeroGain> all;
  for (const Json& each : experience) {
    const Training gain{each["count"]};
    const Hero hero = HeroOperate::getHeroByHid(gain.hero());
    if (all.size() == kPlaces) break;
    if (gain.hero() == kOpen || gain.hero() == kLocked)
      all.push_back({.place = gain.hero() == kOpen ? HeroGain::Open : HeroGain::Locked});
    else if (hero)
      all.push_back({.face = faceOf(hero), .experience = gain});
  }
  return all;
}

void fillHeroGains(Scope& shown, const Widget& row, const std::vector<HeroGain>& heroes) {
  fillList(row, "battleHero-item", heroes, [&shown](const Widget& cell, const HeroGain& hero) { drawGain(shown, cell, hero); });
}
