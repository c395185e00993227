/*
 * Makes up a battle log for a fight that never took place and has it shown like a real one.
 * storyOf() picks the fixed figures, and logOf() turns them into the log, with heroOf() for the
 * two heroes and act() for each blow. Ours always attack and win.
 */
#include "game/tasks/story_fight.h"

#include <vector>

#include "game/battle/log.h"
#include "game/core/texts.h"

namespace {

struct Side {
  const char *party, *hero, *face;
  int id, level, quality, troop;
  std::vector<int> rows;                                   // of soldiers
};
struct Round {
  int skill, loss, lossOfOurs;                             // a skill is not answered
};
struct Story {
  Side ours, theirs;
  std::vector<Round> rounds;
};

const Story& storyOf(StoryFight fight) {
  // Their losses have to add up to their rows, since heroOf() reports them all as fallen: 3 x 300
  // for the turbans, 2 x 240 for the robbers. Change the two together.
  static const Story turbans{{"我", "我", "user_1", 2000304, 20, 4, 2, {400, 400, 400, 400}},
                             {"黄巾军", "贼将", "foe_1", 900011, 12, 2, 1, {300, 300, 300}},
                             {{2, 300, 0}, {0, 300, 60}, {0, 300, 40}}},
      robbers{{"马岱", "马岱", "madai", 2000305, 15, 3, 3, {200, 200, 200}},
              {"山贼", "山贼", "foe_3", 900013, 8, 1, 1, {240, 240}},
              {{3, 240, 0}, {0, 240, 50}}};
  return fight == StoryFight::Turbans ? turbans : robbers;
}

// The total is summed from the rows, so four rows of 400 give 1600 and can't disagree with them.
// Losses of the single rounds don't enter here; falls alone sets what is left.
Json heroOf(const Side& side, bool falls) {
  Json rows = Json::array();
  int all = 0;
  for (const int count : side.rows) {
    rows.add(Json::map({{"bloodBefore", count}, {"bloodMax", count}, {"blood", falls ? 0 : count}}));
    all += count;
  }
  return Json::map({{"h_id", side.id},
                    {"h_lv", side.level},
                    {"qua", side.quality},
                    {"soldierType", side.troop},
                    {"headIcon", side.face},
                    {"name", tr(side.hero)},
                    {"isActive", 1},
                    {"h_blood_before", all},
                    {"h_blood_max", all},
                    {"soliders", rows}});
}

// Without a loss there is no moveInfo at all, which is how a skill stays unanswered.
Json act(int skill, int loss) {
  Json act = Json::map({{"heroPos", 0}, {"skill", skill}});
  if (loss) act.set("moveInfo", Json::array({Json::map({{"enemyHero", 0}, {"info", Json::map({{"value", loss}, {"st", 0}})}})}));
  return act;
}

Json logOf(const Story& story) {
  constexpr int kPlayer = 10001, kNoFlag = -1;
  const auto party = [=](int type, const Side& side) { return Json::map({{"s", kNoFlag}, {"t", type}, {"n", tr(side.party)}}); };
  Json rounds = Json::array();
  // Each side's act carries what it takes from the other: {0, 300, 60} lets ours take 300 and
  // theirs 60. In {2, 300, 0} theirs gets an act without a blow.
  for (const auto& [skill, loss, lossOfOurs] : story.rounds) rounds.add(Json::map({{"atk", act(skill, loss)}, {"def", act(0, lossOfOurs)}}));
  return Json::map(
      {{"isFake", true},
       {"win", 1},
       {"battle_type", BattleKind::MONSTER},
       {"pInfo", Json::map({{"a", party(kPlayer, story.ours)}, {"d", party(0, story.theirs)}})},
       {"hero_info", Json::map({{"atk_hero", Json::array({heroOf(story.ours, false)})}, {"def_hero", Json::array({heroOf(story.theirs, true)})}})},
       {"rob_info", Json::array()},
       {"roundInfos", rounds}});
}

}  // namespace

void playStoryFight(StoryFight fight, Fn then) { showBattle(logOf(storyOf(fight)), {.then = std::move(then)}); }
