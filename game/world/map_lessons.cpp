#include "game/world/map_lessons.h"

#include "game/config/lookups.h"
#include "game/core/memo.h"
#include "game/core/texts.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/world/land.h"

void explainFirst(MapLesson lesson, Fn then) {
  using namespace LandType;                                // called as the map calls them
  constexpr int kYoung = 50;
  constexpr std::pair<MapLesson, const char*> kLessons[] = {
      {MapLesson::Town, "主公，这里就是黄巾军的老巢——#5据点#。待主公磨砺至45级，便可对其发起国战。攻占后的据点可产出珍贵的装备图纸。"},
      {MapLesson::Resource, "主公，您发现了一块#5采集点#，{1}产银币，{2}产粮草，{3}产木材，{4}产镔铁，您可以派遣武将前往采集。"},
      {MapLesson::AreaMap, "#5势力图#是主公运筹帷幄之处，主公可以在此观察本郡三国的形势，并作出关键的战略判断与决策。"}};
  const auto nameOf = [](Id land) { return ConfigData::getWildName(land); };
  const auto* const found = std::ranges::find(kLessons, lesson, &std::pair<MapLesson, const char*>::first);
  Memo told{fmt::format("WORLD_GUIDE_STEP_{}", static_cast<int>(lesson)), Keep::Player};
  if (found == std::end(kLessons) || told.flag() || Uinfo::getPlayerLv() > kYoung) return then();
  told.set();
  openDialog("guide_n2", tr(found->second, {nameOf(SILVER_MINE), nameOf(FARMLAND), nameOf(WOODLAND), nameOf(IRON_MINE)}), std::move(then));
}
