/*
 * Turns a building's level into the wording of its upgrade and into the levels before and after
 * it. A small table says where each stage begins, what it is called and where it leads; stageOf()
 * picks the entry, and the texts and numbers follow from it. Only the four resource fields move
 * through the stages, other buildings stay in the first.
 */
#include "game/config/level_stages.h"

#include <ranges>

#include "game/config/ids.h"
#include "game/core/texts.h"

namespace {

struct Stage {
  int from, next;                                          // next: follows each of its levels; 0: they are counted on
  const char *name, *title, *condition, *desc, *nextDesc;
};
// Must stay sorted by from, since stageOf() searches from the back. Level 34 has a stage to
// itself: still titled "Lv.", but its next level is 101 and is announced with a star.
constexpr Stage kNone{0, 0, "", "", "", "", ""}, kStages[] = {{0, 0, "升级", "Lv.{1}", "下一等级", "每小时产出", "下一等级 {1}"},
                                                              {34, 101, "改良", "Lv.{1}", "改良条件", "改良加成", "下一改良等级 ★{1}"},
                                                              {100, 0, "改良", "★{1}", "改良条件", "改良加成", "下一改良等级 ★{1}"}};

bool isField(int building) { return building >= BuildingType::FIELD_COIN && building <= BuildingType::FIELD_METAL; }

const Stage& stageOf(int level, int building) {
  // The highest start not above the level wins: for a field, 102 gives the stage from 100, and 12
  // the one from 0. A field below 0 fits none and gets kNone.
  for (const Stage& stage : kStages | std::views::reverse)
    if (stage.from <= (isField(building) ? level : 0)) return stage;
  return kNone;
}
std::string say(const char* text) { return *text ? tr(text) : ""; }

}  // namespace

std::string ResourceField::getLVStateName(int level, int building) { return say(stageOf(level, building).name); }
std::string ResourceField::getLVConditionName(int level, int building) { return say(stageOf(level, building).condition); }
std::string ResourceField::getLVDesc(int level, int building) { return say(stageOf(level, building).desc); }

std::string ResourceField::getLVTitleName(int level, int building) {
  const Stage& stage = stageOf(level, building);
  return *stage.title ? tr(stage.title, {getConvertLv(level, building)}) : "";
}
std::string ResourceField::getNextLVDesc(int level, int building) {
  const Stage& stage = stageOf(level, building);
  return *stage.nextDesc ? tr(stage.nextDesc, {getConvertLv(getNextLevel(level, building), building)}) : "";
}

int ResourceField::getConvertLv(int level, int building) {
  const int from = stageOf(level, building).from;
  // The first level of a stage keeps its number, so 34 is shown as 34 and not as 0, while 102
  // becomes 102 - 100 = 2.
  return level == from ? level : level - from;
}
bool ResourceField::isImproving(int level, int building) {
  const int from = stageOf(level, building).from;
  return from > 0 && from < level;
}

bool ResourceField::hasLevels(int building) {
  using namespace BuildingType;
  constexpr int kBuiltOnce[] = {TAVERN, WASH, BLACKSMITH, HELP, SHOP, MARKET};
  return std::ranges::find(kBuiltOnce, building) == std::end(kBuiltOnce);
}
bool ResourceField::isFullGrown(int level, int building) {
  constexpr int kBowl = 3;                                 // it can do everything then
  // Level 0 never counts as full grown, not even for a building without further levels.
  return level > 0 && (!hasLevels(building) || (building == BuildingType::JU_BAO_PEN && level >= kBowl));
}

int ResourceField::getNextLevel(int level, int building) {
  const int next = stageOf(level, building).next;
  return next ? next : level + 1;
}
int ResourceField::getPreLevel(int level, int building) {
  for (const Stage& stage : kStages)
    if (isField(building) && stage.next && stage.next == level) return stage.from;
  return level - 1;
}
