// The season of the imperial city: what states and lords gain in it, its steps of rewards, its rankings, and what they bring.
#include "server/commands/state/season.h"

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/state/offices.h"
#include "game/state/town_values.h"
#include "game/world/land.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/wars/inner_castles.h"
#include "server/commands/world/lands.h"
#include "server/endings.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kDay = 86400;

bool isFought(const Json& season, int64_t now) { return now < season["harvest_ts"].whole(); }   // then comes the harvest

// ---- What is gained. Lords and states keep it by the turn of the season

constexpr const char *kTally = "seasons", *kOwn = "seasonPoints";

int64_t ownPoints(const Player& player, const Json& season) { return player.world[kOwn][season["turn"].text()].whole(); }

void gain(Player& player, int64_t state, const char* what, int64_t count) {
  const std::string turn = seasonAt(player, player.now())["turn"].text();
  changeState(player, state, [&](Json& record) { countIn(record, fmt::format("{}/{}/{}", kTally, turn, what), count); });
}

// Made-up lords gain more each day, by the power that they began with: what they grow later would count for all days that have passed.
int64_t pointsOf(const Json& madeUp, const Json& season, int64_t now) {
  constexpr int64_t kPowerOfAPoint = 3500;                 // so the best of them has in a season what a lord can earn who plays each day
  const int64_t past = std::max<int64_t>(0, std::min(now, season["harvest_ts"].whole()) - season["start_ts"].whole());
  return madeUp["began"].whole() * past / kDay / kPowerOfAPoint;
}

struct Score {   // of a state: by the steps that its famous cities have reached, and by what it and its members do
  int64_t towns, daily;
  int64_t all() const { return towns + daily; }
};
Score scoreOf(const Player& player, const Json& state, const Json& season) {
  constexpr int64_t kExpOfAPoint = 5000;                   // each day
  const int64_t now = player.now();
  const Json tally = state[kTally][season["turn"].text()];
  const int64_t days = std::max<int64_t>(0, std::min(now, season["harvest_ts"].whole()) - season["start_ts"].whole()) / kDay;
  const int64_t exp = (tally["exp"] ? tally["exp"] : state["exp"]).whole();
  Score score{.towns = 0, .daily = exp * days / kExpOfAPoint + tally["points"].whole()};
  for (const Json& who : people(player))                   // who is played has added his to the tally
    if (who["ustate"].whole() == state["id"].whole() % kImperial) score.daily += pointsOf(who, season, now);
  for (const Json& step : ConfigData::rows("new_inner_castle_score"))
    if (step["cityScore"].whole() <= tally["towns"].whole()) score.towns = std::max(score.towns, step["score"].whole());
  return score;
}

// Twice a day the famous cities count for whoever holds them.
int64_t nextCount(int64_t now) {
  constexpr int kNoon = 12, kNight = 21;
  return std::min(nextHour(now, kNoon), nextHour(now, kNight));
}
const Later townsCount{"townsCount", [](Player& player, const Json&) {
                         constexpr const char* kNext = "townsCount";   // whoever comes first counts for all
                         const int64_t next = nextCount(player.now());
                         if (!isImperial(stateOf(player))) return;
                         townsCount.at(player, next);
                         if (player.everybody->world[kNext].whole() >= next || !isFought(seasonAt(player, player.now()), player.now())) return;
                         player.everybody->world.set(kNext, next);
                         std::map<int64_t, int64_t> values;
                         for (const Json& row : Realm{player}.places())
                           if (const Land land{row}; land.type() == LandType::NEW_FAMOUS || land.type() == LandType::NEW_CAPITAL)
                             values[row["state"].whole()] += townValue(ConfigData::getNpcCastle(land.spot(), true)["castle_name"].text());
                         for (const auto& [state, value] : values)
                           if (state > 0) gain(player, state + kImperial, "towns", value);
                       }};

// ---- Steps: each is claimed once

struct Steps {
  const char* title;                                       // of the letter that brings what he hasn't claimed
  const char *reply, *score, *taken;                       // the player's record
  const char *table, *need, *reward;
  int64_t (*since)(const Player&);                         // it begins anew when that changes
};
int64_t thisSeason(const Player& player) { return seasonAt(player, player.now())["start_ts"].whole(); }
int64_t thisWeek(const Player& player) { return weekOf(player.now()); }
constexpr Steps kTowns{"赛季奖励", "getNewInnerCastleScoreInfo", "castleScore", "castleAward", "new_inner_castle_score", "cityScore", "reward",
                       thisSeason},
    kWeek{"每周奖励", "getNewInnerMyScore", "week_score", "week_award", "new_inner_week_reward", "point", "award", thisWeek};

int64_t townsOfState(const Player& player, const Json& season) {
  return stateRecord(player, stateOf(player))[kTally][season["turn"].text()]["towns"].whole();
}

void sendRest(Player& player, const Steps& steps, int64_t since) {
  const Json own = player.data(steps.reply);
  const int64_t score = steps.reply == kTowns.reply ? townsOfState(player, seasonAt(player, since)) : own[steps.score].whole();
  const Json all = ConfigData::rows(steps.table);
  std::vector<int64_t> taken = numbers(own[steps.taken].text());
  taken.resize(static_cast<size_t>(all.size()));
  std::vector<std::string> rest;
  for (auto isTaken = taken.begin(); const Json& step : all)
    if (*isTaken++ == 0 && step[steps.need].whole() <= score) rest.push_back(step[steps.reward].text());
  sendUnclaimed(player, steps.title, rest);
}

Json recordOf(Player& player, const Steps& steps) {
  const Json before = player.data(steps.reply)["since"], now = steps.since(player);
  if (before && before != now) {
    sendRest(player, steps, before.whole());
    player.setData(steps.reply, Json::map({{steps.score, 0}, {steps.taken, ""}}));
  }
  player.set(steps.reply, "since", now);
  Json record = player.data(steps.reply);
  if (steps.reply != kTowns.reply) return record;
  const Json season = seasonAt(player, player.now());
  record.set(kTowns.score, townsOfState(player, season));
  record.set("totalScore", scoreOf(player, stateRecord(player, stateOf(player)), season).all());
  return record;
}

Json claim(Player& player, const Steps& steps, int64_t step) {
  const Json all = ConfigData::rows(steps.table), own = recordOf(player, steps);
  std::vector<int64_t> taken = numbers(own[steps.taken].text());
  taken.resize(static_cast<size_t>(all.size()));
  if (step < 1 || step > all.size() || own[steps.score].whole() < all.el(step)[steps.need].whole()) return refuse("尚未达成");
  int64_t& flag = taken[static_cast<size_t>(step) - 1];
  if (std::exchange(flag, 1) == 1) return refuse("奖励已领取");
  player.set(steps.reply, steps.taken, fmt::format("{}", fmt::join(taken, ",")));
  return ok(give(player, all.el(step)[steps.reward]));
}

// Points that he gains count for his week, and while the season is fought, for him and his state in it.
const Gain points{SEASON_POINTS, [](Player& player, int64_t count) {
                    player.set(kWeek.reply, kWeek.score, recordOf(player, kWeek)[kWeek.score].whole() + count);
                    player.set("items", std::to_string(SEASON_POINTS), held(player, SEASON_POINTS) + count);
                    const Json season = seasonAt(player, player.now());
                    if (countsPoints(player)) {
                      player.set(kOwn, season["turn"].text(), ownPoints(player, season) + count);
                      gain(player, stateOf(player), "points", count);
                    }
                    return Json::map({{"itemid", SEASON_POINTS}, {"count", count}});
                  }};

// ---- Rankings

int64_t placeOf(const Json& inOrder, const char* field, const Json& whose) {   // -1: he has none
  int64_t place = 0;
  for (const Json& row : inOrder)
    if (++place; row[field] == whose) return place;
  return -1;
}

Json page(const Json& inOrder, int64_t number, const char* field, const Json& whose) {
  constexpr int64_t kPage = 10;
  Json shown = Json::array();
  int64_t rank = 0;
  for (Json row : inOrder) {
    row.set("rank", ++rank);
    if ((rank - 1) / kPage == number - 1) shown.add(row);
  }
  return ok(Json::map({{"ranks", shown}, {"rank", placeOf(inOrder, field, whose)}, {"page", number}, {"total", rank}}));
}

Json cardOf(const Player& player, int64_t state, const Json& record) {
  const Json king = kingOf(player, state);
  Json card = Json::map(
      {{"king_name", king["uname"]},
       {"reign_title", record["reign_title"]},
       {"consist",
        Json::array({Json::map({{"state_name", stateRecord(player, state % kImperial)["reign_title"]}, {"ori_ustate", state % kImperial}})})}});
  for (const char* field : {"ulevel", "upower", "usign", "uphoto"}) card.set(field, king[field]);
  return card;
}

Json states(const Player& player, const Json& season) {
  Json all = Json::array();
  for (const Json& record : player.everybody->world["states"]) {
    const int64_t state = record["id"].whole();
    if (!isImperial(state)) continue;
    const Score score = scoreOf(player, record, season);
    all.add(Json::map({{"ustate", state % kImperial},
                       {"state_info", cardOf(player, state, record).write()},
                       {"inner_map_score", score.all()},
                       {"inner_map_score_city", score.towns}}));
  }
  rows::sort(all, {{"inner_map_score", Down}});
  return all;
}

Json lordRanking(const Player& player, const Json& season) {
  Json all = Json::array();
  const auto add = [&](const Json& who, int64_t score) {
    if (score > 0) all.add(Json::map({{"uid", who["uid"]}, {"uname", who["uname"]}, {"state", who["ustate"]}, {"score", score}}));
  };
  for (const Json& who : people(player)) add(who, pointsOf(who, season, player.now()));
  for (const Json& who : others(player))
    if (const Player* const other = lord(player, who["uid"].whole())) add(who, ownPoints(*other, season));
  add(player.data("getPlayerInfo"), ownPoints(player, season));
  rows::sort(all, {{"score", Down}});
  return all;
}

// When the harvest begins, the places of both rankings are paid: those of states by the office that one has.
void rewardState(Player& player, const Json& season) {
  constexpr const char* kByOffice[] = {"reward_own5", "reward_own1", "reward_own2", "reward_own2", "reward_own4"};
  const auto office = static_cast<size_t>(std::clamp<int64_t>(player.profile().post(), Post::None, Post::General));
  const int64_t place = placeOf(states(player, season), "ustate", stateOf(player) % kImperial);
  for (const Json& band : ConfigData::rows("new_inner_rank_reward"))
    if (band["season"] == season["season"] && place <= band["rank_max"].whole())
      return sendGift(player, "赛季国家排行", worded("恭喜主公，我国在“赛季国家排行”中位列第{1}名，奖励已随信送到，请主公收下。", {place}),
                      band[kByOffice[office]].text());
}
void close(Player& player, const Json& season) {           // what states do in the harvest counts no longer
  const std::string turn = season["turn"].text();
  for (const Json& state : player.everybody->world["states"])
    if (isImperial(state["id"].whole()) && !state[kTally][turn]["exp"])
      changeState(player, state["id"].whole(), fmt::format("{}/{}", kTally, turn), [&](Json& tally) { tally.set("exp", state["exp"]); });
}
constexpr int64_t kFight = 100'000;                        // a number that no activity has
const Ending harvest{kFight, [](Player& player, const Json& fight) {
                       const Json season = seasonAt(player, fight["startts"].whole());
                       if (!isImperial(stateOf(player))) return;
                       close(player, season);
                       rewardPlace(player, "本服个人排行", placeOf(lordRanking(player, season), "uid", player.uid),
                                   ConfigData::rows("new_inner_personal_reward"));
                       rewardState(player, season);
                     }};

// With each season the famous cities belong again to whom they belonged at first, and so do the fields between them. Whoever comes first sees to it.
void returnCities(Player& player, const Json& season) {
  constexpr const char *kOf = "citiesOf", *const kHeld[] = {"state", "cqr_uid", "lord", "protect_ts"};
  const Json turn = season["turn"];
  if (const Json before = player.world[kOf]; before != turn) {
    player.world.set(kOf, turn);
    if (before) freeFields(player);
  }
  Player& all = *player.everybody;
  const Json before = all.world[kOf];
  if (before == turn) return;
  all.world.set(kOf, turn);
  if (!before) return;
  freeFields(all);
  const Json towns = keptTowns(player);
  for (const std::string& id : towns.fields()) {
    const Land city = landAt(player, Json(id).whole());
    Json rest = towns[id];
    const bool changesHands = static_cast<bool>(rest["state"]) && city.type() == LandType::NEW_FAMOUS;
    for (const char* field : kHeld) rest.remove(field);
    forgetTown(player, city.spot(), rest);
    if (changesHands && landAt(player, city.castleId()).state() != city.state()) changeHands(player, city);
  }
}

// Each client asks for it when it comes and when a season turns.
Json seasonNow(Player& player) {
  Json season = seasonAt(player, player.now());
  if (isImperial(stateOf(player))) {
    returnCities(player, season);
    runs(player, Json::map({{"aid", kFight}, {"startts", season["start_ts"]}, {"endts", season["harvest_ts"]}}));
    townsCount.at(player, nextCount(player.now()));
  }
  season.set("start_ts", std::max(season["start_ts"].whole(), entersSeason(player)));   // as he was told
  return ok(Json::map({{"season", season}}));
}

const Command replies[] = {
    {"getNewInnerSeason", [](Player& player, const Json&) { return seasonNow(player); }},
    {kTowns.reply, [](Player& player, const Json&) { return ok(recordOf(player, kTowns)); }},
    {kWeek.reply, [](Player& player, const Json&) { return ok(recordOf(player, kWeek)); }},
    {"getCastleScoreReward", [](Player& player, const Json& arguments) { return claim(player, kTowns, arguments.el(1).whole()); }},
    {"getWeekScoreReward", [](Player& player, const Json& arguments) { return claim(player, kWeek, arguments.el(1).whole()); }},
    {"getNewInnerGlobalStateRank",
     [](Player& player, const Json& arguments) {
       return page(states(player, seasonAt(player, player.now())), arguments.el(1).whole(), "ustate", stateOf(player) % kImperial);
     }},
    {"getNewInnerPersonalScoreRank",
     [](Player& player, const Json& arguments) {
       return page(lordRanking(player, seasonAt(player, player.now())), arguments.el(1).whole(), "uid", player.uid);
     }},
};

}  // namespace

Json seasonAt(const Player& player, int64_t when) {
  constexpr int64_t kPause = 2 * kDay, kSeasons = 6;
  const Json first = player.everybody->world["firstSeason"];
  const int64_t begun = first["start_ts"].whole(), length = first["end_ts"].whole() - begun + kPause;
  const int64_t turn = std::max<int64_t>(0, when - begun) / length;
  Json season =
      Json::map({{"turn", turn}, {"season", (first["season"].whole() + turn - 1) % kSeasons + 1}, {"next_ts", begun + (turn + 1) * length}});
  for (const char* time : {"start_ts", "harvest_ts", "end_ts"}) season.set(time, first[time].whole() + turn * length);
  return season;
}

int64_t entersSeason(const Player& player) {               // not into one that is nearly over
  constexpr int64_t kLeast = 3 * kDay;
  const int64_t planned = player.world["seasonOpens"].whole();
  const Json season = seasonAt(player, planned);
  return planned == 0 || planned + kLeast < season["harvest_ts"].whole() ? planned : season["next_ts"].whole();
}

bool countsPoints(const Player& player) { return isImperial(stateOf(player)) && isFought(seasonAt(player, player.now()), player.now()); }

int64_t seasonAwake(const Player& player) { return isInSeason(player) ? seasonAt(player, player.now())["season"].whole() : 0; }

}  // namespace server
