/*
 * Runs a hunt in which a lord gathers up to thirty treasures, loses or robs some when castles
 * fall, and gets a place for the whole set. A played lord's progress is counted in his own world
 * under kHunt; that of a made-up lord is worked out afresh from his uid and the time, less what
 * this player has robbed. foundBy hides the difference, and ranking builds on it for places,
 * celebrations and the packs at the end. A castle's record must pass through addTreasures before
 * robTreasure can take from it.
 */
#include "server/commands/draws/treasures.h"

#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/endings.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kActivity = 170, kWhole = 30, kMost = 50;                // kMost: celebrations
constexpr const char *kTitle = "摸金校尉", *kHunt = "treasureHunt", *kStored = "act_170_treasure";

void count(Player& player, const char* field, int64_t more) { player.set(kHunt, field, player.world[kHunt][field].whole() + more); }

// Gives 0 to 33, the same at each call: uid 100 gives 3700 % 34 = 28, uid 10 gives 30 and thus a
// whole set in time.
int64_t zealOf(const Json& lord) {                         // how many a made-up one would have after a day and a half
  constexpr int64_t kSpread = 37, kKinds = 34;             // a few have them all
  return lord["uid"].whole() * kSpread % kKinds;
}
// From 1 upwards this is never more than is stored: 1 loses 1, 12 loses 5, 29 loses 10. For 0 it
// would still be 1, so callers rule that out first.
constexpr int64_t lossOf(int64_t stored) { return stored / 3 + 1; }        // when the castle falls

// What a lord who is played has done himself; nothing for the others.
Json huntOf(const Player& player, const Json& who) {
  // Null and an empty map differ here: null marks a made-up lord, whose finds are then estimated,
  // an empty map a played one who has found nothing.
  const Player* const other = who["uid"].whole() == player.uid ? &player : lord(player, who["uid"].whole());
  if (!other) return {};
  return (other == &player || activityOf(*other, kActivity)) && other->world[kHunt] ? other->world[kHunt] : Json::map();
}
// Made-up lords find at an even pace for 36 hours: a zeal of 28 makes 14 after 18 hours. The clamp
// holds off results below zero after robberies or before the start, and zeals above thirty.
int64_t foundBy(const Player& player, const Json& who) {
  constexpr int64_t kLong = 36 * 3600;
  if (const Json hunt = huntOf(player, who)) return hunt["treasure"].whole();
  const Json activity = activityOf(player, kActivity);
  const int64_t time = activity ? std::min(kLong, player.now() - activity["startts"].whole()) : kLong;
  const int64_t lost = player.world[kHunt]["robbed"][who["uid"].text()].whole();
  return std::clamp<int64_t>(zealOf(who) * time / kLong - lost, 0, kWhole);
}
bool hasAll(const Player& player) { return player.world[kHunt]["treasure"].whole() >= kWhole; }

// Who has found them all, in the order in which they did. The place of one who is played is his from then on.
Json ranking(const Player& player) {
  // The places of played lords are collected first, so that made-up ones are numbered around them.
  // The player's own counts too, though he gets no row here; while it is still 0 it blocks
  // nothing, as numbering starts at 1.
  Json lords = Json::array(), all = Json::array(), kept = Json::array({player.world[kHunt]["place"].whole()});
  for (Json who : others(player)) {
    const Json hunt = huntOf(player, who);
    if (const int64_t place = hunt["place"].whole()) kept.add(place);
    who.set("place", hunt["place"].whole());
    who.set("zeal", hunt ? 0 : zealOf(who));
    lords.add(who);
  }
  // More zeal means an earlier finish, so this order decides the places of the made-up lords.
  rows::sort(lords, {{"zeal", Down}});
  int64_t next = 0;
  for (const Json& who : lords) {
    const int64_t found = foundBy(player, who), place = who["place"].whole();
    if (found == 0) continue;
    const bool isNew = found >= kWhole && !place;          // the next place is his that nobody keeps
    // If place 1 is kept, the first two made-up lords with whole sets get 2 and 3. Lords without a
    // whole set get -1 and use up no place.
    if (isNew) ++next;
    while (isNew && rows::has(kept, next)) ++next;
    const int64_t reached = place ? place : next;
    all.add(Json::map(
        {{"rank", found < kWhole ? -1 : reached}, {"uid", who["uid"]}, {"uname", who["uname"]}, {"ustate", who["ustate"]}, {"treasure", found}}));
  }
  return all;
}
int64_t ranked(const Json& rows) {
  return std::ranges::count_if(rows, [](const Json& row) { return row["rank"].whole() > 0; });
}

// Whoever finds them all lets everybody in his state celebrate once.
int64_t celebrationsLeft(const Player& player) {
  // Finished sets are counted again at each call, and only the celebrations held are stored. The
  // limit applies to the earned ones before those held are taken off, so after fifty none are
  // left, however many sets follow.
  const Json hunt = player.world[kHunt], state = player.profile().state();
  int64_t earned = hunt["cheers"].whole() + (hasAll(player) ? 1 : 0);
  for (const Json& who : others(player))
    if (who["ustate"] == state && foundBy(player, who) >= kWhole) ++earned;
  return std::max<int64_t>(0, std::min(earned, kMost) - hunt["done"].whole());
}

Json steps(const Player& player) { return placeRewards(player.world["huntSteps"]); }
Json info(Player& player) {
  const Json rows = ranking(player), places = steps(player);
  const int64_t others = ranked(rows), own = hasAll(player) ? player.world[kHunt]["place"].whole() : -1;
  // Finds the first step that still has room: with max_rank 1 and 3 and two others finished, it is
  // step 2. When all are full it ends one past the last.
  int64_t open = 1;
  while (open <= places.size() && places.el(open)["max_rank"].whole() <= others) ++open;
  Json prizes = Json::array(), hunt = Json::map({{"cheers", celebrationsLeft(player)}});
  for (const char* field : {"treasure", "done", "rank_reward"}) hunt.set(field, player.world[kHunt][field].whole());
  for (const Json& prize : player.world["celebration"]) prizes.add(Json::map({{"reward", prize}}));
  return ok(hunt, prizes, places, rows, own, open, kMost);
}

Json celebrate(Player& player) {
  if (celebrationsLeft(player) == 0) return refuse("当前无法开启举国欢庆");
  count(player, "done", 1);
  return ok(draw(player, player.world["celebration"]).front().place);
}

// Null without a whole set and once rank_reward is counted, which is how claim refuses a second
// time.
Json due(const Player& player) {                           // what his place brings, until he has had it
  return hasAll(player) && !player.world[kHunt]["rank_reward"].flag() ? stepAt(steps(player), player.world[kHunt]["place"].whole()) : Json();
}
Json claim(Player& player) {
  const Json step = due(player);
  if (!step) return refuse("无法领取");
  count(player, "rank_reward", 1);
  return ok(give(player, step["reward"]));
}

// Each of the first five lets his state celebrate with a pack.
const Ending packs{kActivity, [](Player& player, const Json&) {
                     const Json state = player.profile().state(), gifts = player.world["huntGifts"];
                     Json first = ranking(player);
                     // ranking has no row for the player himself, so he is added for his state to
                     // get his pack as well.
                     if (hasAll(player)) first.add(Json::map({{"rank", player.world[kHunt]["place"]}, {"ustate", state}}));
                     std::string all;
                     for (const Json& row : first)
                       if (const Json gift = row["rank"].whole() > 0 && row["ustate"] == state ? gifts.el(row["rank"].whole()) : Json())
                         addField(all, gift.text());
                     sendGift(player, kTitle, "本国有主公率先集齐古代珍宝，举国欢庆礼包已随信送到，请主公收下。", all);
                   }};

const Ending unclaimed{kActivity, [](Player& player, const Json&) {
                         sendGift(player, kTitle, fmt::format("“{}”已经结束，主公尚未领取的排名奖励已随信送到，请主公收下。", kTitle),
                                  due(player)["reward"].text());
                       }};

const Fresh fresh{kActivity, {kHunt}};
const RedSpot redSpot{
    kActivity, [](const Player& player) { return celebrationsLeft(player) > 0 || (hasAll(player) && !player.world[kHunt]["rank_reward"].flag()); }};
const Command replies[] = {{"getAct170Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct170Reward", [](Player& player, const Json&) { return celebrate(player); }},
                           {"gainAct170RankReward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace

bool huntsTreasures(const Player& player) { return static_cast<bool>(activityOf(player, kActivity)); }

void addTreasures(const Player& player, Json& castle) {
  if (huntsTreasures(player)) castle.set(kStored, foundBy(player, castle));
}

// The place is fixed with the thirtieth treasure: with four others finished it is 5. It is added
// just once, as a whole set neither grows nor can be lost.
void findTreasure(Player& player) {
  if (!huntsTreasures(player) || hasAll(player)) return;
  count(player, "treasure", 1);
  if (hasAll(player)) count(player, "place", ranked(ranking(player)) + 1);
}

// The victim's loss is noted in the robber's world, where foundBy reads it for made-up lords; a
// played one's own count is lowered by loseTreasures. The robber gains a single treasure, whatever
// the loss.
void robTreasure(Player& player, const Json& castle) {
  const int64_t stored = castle[kStored].whole();
  if (stored < 1 || stored >= kWhole) return;
  const std::string who = castle["uid"].text();
  player.change(fmt::format("{}/robbed", kHunt), [&](Json& robbed) { robbed.set(who, robbed[who].whole() + lossOf(stored)); });
  findTreasure(player);
}

bool storesTreasures(const Player& player) {
  const int64_t stored = player.world[kHunt]["treasure"].whole();
  return huntsTreasures(player) && stored > 0 && stored < kWhole;
}
void loseTreasures(Player& player) {
  constexpr int64_t kPeace = 600;
  if (!storesTreasures(player)) return;
  count(player, "treasure", -lossOf(player.world[kHunt]["treasure"].whole()));
  const int64_t peace = player.data("getPlayerInfo")["protect_ts"].whole();
  // Caps the protection at ten minutes from now and never extends it: an hour becomes 600 seconds,
  // and one that ends sooner stays. A later write to protect_ts would undo the cap.
  player.set("getPlayerInfo", "protect_ts", std::min(peace, player.now() + kPeace));
}

}  // namespace server
