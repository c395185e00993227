// What the members of a state build together, its notice and its log; and how it lives while nobody plays.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/commands/wars/built_cities.h"
#include "server/commands/wars/inner_castles.h"
#include "server/game_time.h"
#include "server/language.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

// Shows a state's building page, log and notice, and lets its members build. A build is paid for
// with a token or with goods, brings experience to the state and prestige to the builder, and is
// counted as his service and written to the log. A timer does the like for members who are not
// played, and plans its own next run. What belongs to a whole state is kept with everybody, not
// with the single player.
constexpr int64_t kHighest = 9, kTokenExp = 200, kTokenFace = 50, kTokensADay = 20;

// Imperial states are ranked among themselves and so are the others. Equals share a place: with
// 500, 300 and 300 experience the ranks are 1, 2 and 2.
int64_t rankOf(const Player& player, const Json& record) {
  int64_t rank = 1;
  for (const Json& other : player.everybody->world["states"])
    if (isImperial(other["id"].whole()) == isImperial(record["id"].whole()) && other["exp"].whole() > record["exp"].whole()) ++rank;
  return rank;
}

// Counted under everybody with the state's number in the name, so the 20 a day are for all members
// of the state together.
int64_t tokensUsed(const Player& player) { return doneToday(*player.everybody, fmt::format("tokens{}", stateOf(player))); }

// Where its king resides. In an imperial season some of the houses there serve all of the state.
Json capitalOf(const Player& player, const Json& record) {
  Json capital = Json::map({{"castle_id", record["castle_id"]}});
  if (isImperial(record["id"].whole())) capital.set("new_inner_castle_extra_building", housesOf(player, Spot::of(record["castle_id"])));
  return capital;
}

Json info(Player& player) {
  enlist(player);
  constexpr int64_t kBlessed = 3;                          // from that level on its altar smokes
  const Json record = stateRecord(player, stateOf(player));
  Json shown = Json::map({{"state_rank", rankOf(player, record)},
                          {"bless_ts", record["lv"].whole() >= kBlessed ? Time::midnight(player.now()) : 0},
                          {"auth_name", kingOf(player, stateOf(player))["uname"].text()}});
  for (const char* field : {"lv", "exp", "cur_max_state_lv", "state_desc", "reign_title"}) shown.set(field, record[field]);
  // The answer goes by place, so nothing may be moved or left out. Of his tokens it tells only
  // whether there is one: 5 are shown as 1.
  return ok(shown, ownToday(player, Service::Building), 0, capitalOf(player, record), std::min<int64_t>(1, player.world["buildTokens"].whole()),
            kTokenExp, kTokenFace, 0, tokensUsed(player), kTokensADay, isThroneOpen(player, stateOf(player)) ? 1 : 0);
}

Json build(Player& player) {
  constexpr int kSentence = 101;
  const int64_t state = stateOf(player), level = stateRecord(player, state)["lv"].whole(), tokens = player.world["buildTokens"].whole();
  // The row depends on which build of the day this is and on the state's level, at most 8: a state
  // of level 9 uses the row of level 8. When there is no row for the next build, the day's builds
  // are used up.
  const Json row = ConfigData::find("state_build", ownToday(player, Service::Building) + 1, std::min(level, kHighest - 1));
  if (!row) return refuse("今日建设次数已满");
  // A token goes first, even if he could pay with goods. Once the state has used its 20, he pays
  // with goods and keeps his tokens.
  const bool byToken = tokens > 0 && tokensUsed(player) < kTokensADay;
  const std::string price = fmt::format("1|{},2|{},3|{}", row["coin"].whole(), row["wood"].whole(), row["food"].whole());
  if (byToken) {
    player.world.set("buildTokens", tokens - 1);
    countToday(*player.everybody, fmt::format("tokens{}", state));
  } else if (!pay(player, price)) {
    return tooPoor(player, price);
  }
  // Remembered so that the gain can be measured below. Answer and log then tell what the state has
  // really gained, even if that differs from what was asked for.
  const int64_t before = stateRecord(player, state)["exp"].whole(), face = byToken ? kTokenFace : row["face"].whole();
  addExperience(player, state, byToken ? kTokenExp : row["exp"].whole());
  const int64_t exp = stateRecord(player, state)["exp"].whole() - before;
  give(player, Json::array({Json::map({{"itemid", PRESTIGE}, {"count", face}})}));
  serve(player, Service::Building);
  note(player, state, kSentence, {said(player.profile().name()), said(exp)});
  // With a token nothing was paid, so the answer names 0 for each of the goods.
  const auto paid = [&](const char* field) { return byToken ? 0 : row[field].whole(); };
  return ok(exp, face, paid("coin"), paid("wood"), paid("food"));
}

Json page(const Player& player, int64_t number) {
  constexpr int64_t kPage = 10;
  const Json log = stateRecord(player, stateOf(player))["log"];
  // With 25 entries page 3 starts behind 20 and is shown, page 4 would start behind 30 and is
  // refused. An empty log counts as one entry here, so its first page is an empty list and no
  // refusal.
  if (number < 1 || times(number - 1, kPage) >= std::max<int64_t>(1, log.size())) return refuse("没有更多日志了");
  Json shown = Json::array();
  // Places count from 1: page 2 runs from 11 to 20, or to the end of the log if that comes first.
  for (int64_t place = (number - 1) * kPage + 1; place <= std::min(number * kPage, log.size()); ++place)
    shown.add(Json::map({{"msg", log.el(place)["msg"].write()}, {"ts", log.el(place)["ts"]}}));
  return ok(shown);
}

Json announce(Player& player, const std::string& text) {
  constexpr int kSentence = 105;
  constexpr size_t kLongest = 200 * 4;                     // bytes
  if (player.profile().post() != 1) return refuse("只有国王才能修改公告");
  if (text.size() > kLongest) return refuse("公告过长");
  setOfState(player, stateOf(player), "state_desc", written(text));
  note(player, stateOf(player), kSentence, {said(player.profile().name())});
  return ok();
}

// In every state somebody does something now and then. Of a long absence only the last day is made up for.
const Later life{"statesLive", [](Player& everybody, const Json&) {
                   constexpr int64_t kPause = 1200, kDay = 86400;
                   constexpr int kSentence = 101;
                   constexpr Service::Id kDone[] = {Service::Building, Service::StateWar, Service::Building, Service::CityWar, Service::Building};
                   // Planned before anything is done. After three days away the next run is not
                   // 1200 seconds later but a day before the present, so the loop does not have to
                   // work through every pause in between.
                   life.at(everybody, std::max(everybody.now() + kPause, gameTime() - kDay));
                   for (const Json& state : everybody.world["states"]) {
                     const int64_t id = state["id"].whole();
                     buildCapital(everybody, id);
                     const Json all = members(everybody, id), who = all.el(roll(1, static_cast<int>(all.size())));
                     // Building stands three times among the five, so it is chosen three times in
                     // five.
                     const Service::Id done = kDone[static_cast<size_t>(roll(0, std::ssize(kDone) - 1))];
                     if (!who || who["state"]) continue;   // who plays does so himself
                     served(everybody, id, who["uid"].whole(), done);
                     if (done != Service::Building) continue;
                     // As if it were his first, second or third build of the day, at random, with
                     // the level capped as in build().
                     const int64_t exp = ConfigData::find("state_build", roll(1, 3), std::min(state["lv"].whole(), kHighest - 1))["exp"].whole();
                     addExperience(everybody, id, exp);
                     note(everybody, id, kSentence, {said(who["uname"].text()), said(exp)});
                   }
                 }};

const Command replies[] = {
    {"getStateBuildInfo", [](Player& player, const Json&) { return info(player); }},
    {"doStateBuild", [](Player& player, const Json&) { return build(player); }},
    {"getStateNoteByPage", [](Player& player, const Json& arguments) { return page(player, arguments.el(2).whole()); }},
    {"changeStateDesc", [](Player& player, const Json& arguments) { return announce(player, arguments.el(1).text()); }},
};

}  // namespace
}  // namespace server
