/*
 * Shared ground for the commands about ladies: it reads and changes their records and the list of
 * children, which are two separate parts of the player's data. Changes to one lady go through
 * changeLady by her "fhid", and befriend and part do the larger ones. Children refer to a hero by
 * "h_id", while the mother's record points to the child at home by "born_hsid", so both lists have
 * to change together.
 */
#include "server/commands/ladies/ladies.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/ladies/couple.h"

namespace server {
namespace {

constexpr const char *kLadies = "getFemaleHeroInfos", *kChildren = "getAllHeroSons";

}  // namespace

Json ladyRecord(const Player& player, int64_t lady) { return rows::find(player.data(kLadies), "fhid", lady); }

void keepLady(Player& player, const Json& lady) {
  player.change(kLadies, [&](Json& all) { rows::put(all, "fhid", lady); });
}
Json changeLady(Player& player, int64_t lady, const Player::Change& how) { return player.change(kLadies, "fhid", lady, how); }

// Works on the record in hand and stores nothing, so it belongs inside a change. Level, points and
// "skill_open" are set together to keep them in step.
void befriend(Json& lady, int64_t points) {
  const Intimacy now = grown({Lady{lady}.level(), Lady{lady}.points()}, points);
  lady.set("fh_flv", now.level);
  lady.set("fh_flv_exp", now.points);
  lady.set("skill_open", now.level >= Lady::kMarries ? 1 : 0);
}

// What she felt is gone, but not forgotten; a child at home runs away.
void part(Player& player, const Json& lady) {
  constexpr int kFirst = 1;
  // Has to come before the reset below, while her record still tells that there is a child and
  // which one.
  if (Lady{lady}.hasChild()) player.change(kChildren, [&](Json& children) { rows::remove(children, "hsid", lady["born_hsid"].whole()); });
  changeLady(player, lady["fhid"].whole(), [](Json& now) {
    // Written before "h_id" and "fh_flv" are cleared, as it copies both. At the first level there
    // is nothing to return to, and an older note stays.
    if (Lady{now}.level() > kFirst) now.set("rebackInfo", Json::map({{"fhid", now["fhid"]}, {"h_id", now["h_id"]}, {"fh_flv", now["fh_flv"]}}));
    // Quality, skills and the count of meetings survive. With "add_fexp_ts" at 0 the next couple
    // needn't wait for the next day.
    for (const char* field : {"h_id", "status", "isborn", "add_fexp_ts", "fh_flv_exp", "skill_open"}) now.set(field, 0);
    now.set("fh_flv", kFirst);
  });
}

void befriendFighters(Player& player, const Json& fought) {
  constexpr int64_t kPoints = 20;
  for (const Json& hero : fought) {
    const int64_t id = hero["h_id"].whole();
    // An id of 0 is skipped, since it would match a lady who serves nobody.
    const Json lady = id ? rows::find(player.data(kLadies), "h_id", id) : Json();
    // The speed is a percentage: at 150 a fight brings 20 * 150 / 100 = 30 points.
    const int64_t points = lady ? kPoints * Couple{{lady}, Lady{lady}.hero()}.speed() / 100 : 0;
    if (lady) changeLady(player, lady["fhid"].whole(), [&](Json& now) { befriend(now, points); });
  }
}

Json ladySkills(const Json& lady) {
  constexpr int64_t kSkills = 3, kAbilities[] = {10, 20, 40};
  Json all = Json::array();
  for (int64_t skill = 1; skill <= kSkills; ++skill) {
    // The lady's id shifts which ability falls to which skill. For id 5 the skills 1, 2 and 3 get
    // 10, 20 and 40; for id 6 they get 20, 40 and 10.
    const int64_t level = lady["skills"].el(skill).whole(), ability = kAbilities[(skill + lady["fhid"].whole()) % kSkills];
    // The row of level 1 tells from which intimacy the skill is unlocked, that of level + 1 what
    // the next step costs. Past the last level the step has only its two types, which learn takes
    // as the end.
    const Json first = ConfigData::find("female_hero_skill", skill, 1, ability),
               next = ConfigData::find("female_hero_skill", skill, level + 1, ability);
    Json row = Json::map({{"unlock", lady["fh_flv"].whole() >= first["fh_flv"].whole() ? 1 : 0}, {"skill_type", skill}, {"ability_type", ability}});
    if (level > 0) row.set("skill_lv", level);
    Json step = Json::map({{"skill_type", skill}, {"ability_type", ability}});
    if (next)
      for (const char* field : {"skill_lv", "stuff", "fh_flv"}) step.set(field, next[field]);
    row.set("next", step);
    all.add(row);
  }
  return all;
}

Json childrenOf(const Player& player, int64_t hero) {
  Json own = Json::array();
  for (const Json& child : player.data(kChildren))
    if (child["h_id"].whole() == hero) own.add(child);
  return own;
}

// A child's entry doesn't say whether it has grown up, so the ladies are searched for one who
// still has it with her.
bool isAtHome(const Player& player, const Json& child) {
  const Json ladies = player.data(kLadies);
  return std::any_of(ladies.begin(), ladies.end(),
                     [&](const Json& lady) { return Lady{lady}.hasChild() && lady["born_hsid"].whole() == child["hsid"].whole(); });
}

}  // namespace server
