// Friends, masters and apprentices. Whoever is invited accepts after a while.
#include "server/commands/friends/friends.h"

#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/language.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/talk.h"
#include "server/today.h"

namespace server {
namespace {

// Answers the commands about friends and about masters and apprentices, working on lists of uids
// kept in the player's world. The table of replies unpacks the arguments and hands them to a
// helper, which checks its conditions first, then changes the lists and returns ok or a refusal.
// Where lord finds a played account behind a uid, the other side's lists are changed along with
// the player's own. Where it finds none, only the player's side is kept, and a timer stands in for
// the other's consent. Whoever changes the invitations must also renew their count, and friendship
// points are given only after the uid is in the list of friends.
constexpr int64_t kMostFriends = 100, kMostApprentices = 30, kBindLevel = 50, kPage = 10;
// Stored as the status of the bond: bind sets Bound, and takeGift pays only in that state and
// moves on to Rewarded, so the gift comes once.
enum Bond { None = 0, Bound = 10, Rewarded = 11 };

bool has(const Player& player, const char* list, int64_t uid) { return rows::has(player.world[list], uid); }
// A uid that is already there is left alone, so callers may add without looking first and lists
// stay free of duplicates.
void add(Player& player, const char* list, int64_t uid) {
  if (!has(player, list, uid)) player.change(list, [&](Json& all) { all.add(uid); });
}
// Builds the list anew without the uid. One that isn't in it does no harm, which is why answered
// and part don't check beforehand.
void remove(Player& player, const char* list, int64_t uid) {
  Json rest = Json::array();
  for (const Json& each : player.world[list])
    if (each.whole() != uid) rest.add(each);
  player.world.set(list, rest);
}
// The count is a separate field of the player's data, so it has to be written again after each
// change of the list.
void countInvitations(Player& player) { player.setData("friendApplications", player.world["invitations"].size()); }
// Serves acceptance and refusal alike: either way the invitation is gone.
void answered(Player& player, int64_t uid) {
  remove(player, "invitations", uid);
  countInvitations(player);
}

// The replies name the uid differently (friend_uid, uid, disciple_uid), so the caller passes the
// field's name. Status is 2 for those already joined and 1 for an open invitation.
Json rowOf(const Player& player, int64_t uid, const char* number, int status = 2) {
  const Json who = person(player, uid);
  Json row = Json::map({{number, uid}, {"status", status}, {"online", isOnline(player, uid) ? 1 : 0}});
  for (const char* field : {"uname", "ulevel", "upower", "uphoto", "uoffice_lv", "ustate"}) row.set(field, who[field]);
  return row;
}

// Pages and rows count from 1: with 25 rows, page 3 shows rows 21 to 25, and a page beyond the end
// is an empty list, not a refusal.
Json page(const Json& all, int64_t number) {
  Json shown = Json::array();
  // Keeps a huge number from overflowing the multiplication below. Page 0 would start at row -9,
  // which the test for row > 0 turns into an empty page.
  number = std::clamp<int64_t>(number, 0, all.size() + 1);
  for (int64_t row = (number - 1) * kPage + 1; row > 0 && row <= std::min(all.size(), number * kPage); ++row) shown.add(all.el(row));
  return ok(shown);
}

// With the default level of 0 nobody is filtered out by level.
Json friendsOf(const Player& player, int64_t level = 0) {
  Json all = Json::array();
  for (const Json& uid : player.world["friends"])
    if (const Json row = rowOf(player, uid.whole(), "friend_uid"); row["ulevel"].whole() >= level) all.add(row);
  // Whoever is online comes first, and within both groups the stronger.
  rows::sort(all, {{"online", Down}, {"upower", Down}});
  return all;
}
// Invitations go before the friends, so that they stand on the first pages whatever the order of
// the friends.
Json withInvitations(const Player& player) {
  Json all = Json::array();
  for (const Json& uid : player.world["invitations"]) all.add(rowOf(player, uid.whole(), "friend_uid", 1));
  for (const Json& row : friendsOf(player)) all.add(row);
  return all;
}

void befriend(Player& player, int64_t uid) {               // each is in the other's list, and nobody waits for an answer
  add(player, "friends", uid);
  // Both sides are cleared, since each may have invited the other.
  answered(player, uid);
  // Has to follow the add above, because meetFriend gives nothing for somebody who isn't in the
  // list.
  meetFriend(player, uid);
  if (Player* const other = lord(player, uid)) {
    add(*other, "friends", player.uid);
    answered(*other, player.uid);
    meetFriend(*other, player.uid);
  }
}
void part(Player& player, int64_t uid) {
  remove(player, "friends", uid);
  if (Player* const other = lord(player, uid)) remove(*other, "friends", player.uid);
}
// Null, for somebody without a played account, counts as having room, so the result of lord can be
// passed in directly.
bool hasPlace(const Player* player) { return !player || player->world["friends"].size() < kMostFriends; }

void tellAccepted(const Player& player, const Json& who) { // him who has asked; his open list is read anew
  whisper(player, fmt::format("{}已成为您的好友", who["uname"].text()));
  player.push(EventName::FRIEND_APPLY, who["uid"]);
}

// Falls due 45 seconds after invite for somebody without a played account. There is no second list
// to fill, so only the player's own is changed.
const Later accepts{"acceptsFriend", [](Player& player, const Json& uid) {
                      add(player, "friends", uid.whole());
                      meetFriend(player, uid.whole());
                      tellAccepted(player, person(player, uid.whole()));
                    }};
Json invite(Player& player, const Json& who) {
  const int64_t uid = who["uid"].whole();
  // Both ways of inviting end here: a name that nobody bears arrives as an empty value and is
  // refused before anything else is looked at.
  if (!who) return refuse("没有这名玩家");
  if (has(player, "friends", uid)) return refuse("对方已经是您的好友");
  if (!hasPlace(&player)) return refuse("好友数量已达上限");
  // A played account gets an invitation and decides through accept; for the others the timer is
  // set.
  if (Player* const other = lord(player, uid))
    askToBeFriends(*other, player.uid);
  else
    accepts.at(player, player.now() + 45, uid);
  return ok();
}
Json called(const Player& player, std::string_view name) {  // just so, or at least in small letters
  const Json all = others(player);
  // The exact spelling is tried on everybody before case is ignored. If both "Anna" and "anna"
  // exist, asking for "anna" finds the second even when the first stands earlier.
  for (const Letters letters : {Letters::AsWritten, Letters::AnyCase})
    for (const Json& who : all)
      if (isCalled(who["uname"].text(), name, letters)) return who;
  return {};
}
// Every refusal comes before befriend, so a full list on either side leaves both players and the
// invitation as they were.
Json accept(Player& player, int64_t uid) {
  if (!has(player, "invitations", uid)) return refuse("邀请已失效");
  if (!hasPlace(&player)) return refuse("好友数量已达上限");
  if (!hasPlace(lord(player, uid))) return refuse("对方好友数量已达上限");
  befriend(player, uid);
  // The other is the one who had asked, so he is told, with the accepting player's record as the
  // new friend.
  if (const Player* const other = lord(player, uid)) tellAccepted(*other, player.data("getPlayerInfo"));
  return ok();
}

// ---- Masters and apprentices

Json record(const Player& player) {
  Json all = player.world["bond"];
  // A uid of 0 means that there is no master, and the reply then has no master_uinfo.
  const int64_t master = all["master_uid"].whole();
  if (master) all.set("master_uinfo", rowOf(player, master, "uid"));
  all.set("bind_ulv_limit", kBindLevel);
  all.set("bind_disciple_limit", kMostApprentices);
  all.set("bind_reward", player.world["bondGift"]);
  return all;
}
// The limit itself is already grown: 49 may look for a master, 50 may be one.
bool isYoung(const Json& who) { return who["ulevel"].whole() < kBindLevel; }
bool takesApprentices(const Player& player) {
  return !isYoung(player.data("getPlayerInfo")) && player.world["apprentices"].size() < kMostApprentices;
}

// The player must be below the level limit and without a master, and the other a grown friend. The
// limit on apprentices is checked only for a played master, as only he has a list to fill.
Json bind(Player& player, int64_t uid) {
  const Json who = person(player, uid);
  Player* const master = lord(player, uid);
  if (!isYoung(player.data("getPlayerInfo")) || player.world["bond"]["master_uid"].flag()) return refuse("您已不能拜师");
  if (!has(player, "friends", uid) || isYoung(who)) return refuse("对方不能收徒");
  if (master && !takesApprentices(*master)) return refuse("对方徒弟数量已达上限");
  if (master) add(*master, "apprentices", player.uid);
  player.world.set("bond", Json::map({{"status", Bound}, {"master_uid", uid}}));
  return ok(record(player));
}

// Of the made-up friends the young ones choose him by themselves, and rise by a level each day. The others are lords who have asked him.
void follow(Player& player) {
  constexpr int64_t kDay = 86400, kGrown = 70;
  // The limit is tested anew for each friend, so the list stops growing at 30 even in the middle
  // of the loop.
  for (const Json& uid : player.world["friends"])
    if (!lord(player, uid.whole()) && isYoung(person(player, uid.whole())) && takesApprentices(player)) add(player, "apprentices", uid.whole());
  // The first call takes the present as its start and so counts no days.
  const int64_t last = player.world["lastLesson"] ? player.world["lastLesson"].whole() : player.now(), days = (player.now() - last) / kDay;
  // Moves on by whole days only, so that the rest isn't lost: after 200000 seconds two days count,
  // the mark moves by 172800, and 27200 seconds remain for the next call.
  player.world.set("lastLesson", last + days * kDay);
  // Levels stop at kGrown: someone at 68 after five days stands at 70, not 73.
  for (const Json& uid : player.world["apprentices"])
    if (const Json one = rows::find(people(player), "uid", uid.whole()); one && days > 0 && one["ulevel"].whole() < kGrown)
      changePerson(player, uid.whole(), [&](Json& now) { now.set("ulevel", std::min(kGrown, now["ulevel"].whole() + days)); });
}

Json takeGift(Player& player) {
  if (player.world["bond"]["status"].whole() != Bound) return refuse("没有可以领取的礼包");
  // Set before the gift is given, so a second request finds the status changed and is refused.
  player.set("bond", "status", Rewarded);
  return ok(give(player, player.world["bondGift"]));
}

Json rewards(const Player& player) {
  Json all = Json::array();
  for (Json row : player.world["apprenticeRewards"]) {
    int64_t reached = 0;
    // Each comparison adds 0 or 1. For a needed level of 20, apprentices at 15, 20 and 33 make 2.
    for (const Json& uid : player.world["apprentices"]) reached += person(player, uid.whole())["ulevel"].whole() >= row["rmode_params"].whole();
    row.set("dovalue", reached);
    row.set("get_count", player.world["apprenticeClaims"][row["id"].text()].whole());
    all.add(row);
  }
  return all;
}
// One reward may be claimed several times, once per apprentice who has reached the level, up to
// max_count. With 3 reached, 2 allowed and 1 taken, one more is paid and the next is refused.
Json claim(Player& player, int64_t id) {
  const Json row = rows::find(rewards(player), "id", id);
  if (!row || row["get_count"].whole() >= std::min(row["dovalue"].whole(), row["max_count"].whole())) return refuse("尚未达成");
  // Counted before rewards is built again, so the list in the reply already shows this claim.
  player.set("apprenticeClaims", row["id"].text(), row["get_count"].whole() + 1);
  return ok(give(player, row["reward"]), rewards(player));
}

// Arguments count from 1. The list of friends alone takes the lowest level first and the page
// second.
const Command replies[] = {
    {"getFriendInfoByPage", [](Player& player, const Json& arguments) { return page(withInvitations(player), arguments.el(1).whole()); }},
    {"getAlreadyFriendInfoByPage",
     [](Player& player, const Json& arguments) { return page(friendsOf(player, arguments.el(1).whole()), arguments.el(2).whole()); }},
    {"getFriendStatus",
     [](Player& player, const Json& arguments) { return has(player, "friends", arguments.el(1).whole()) ? refuse("对方已经是您的好友") : ok(); }},
    {"sendFriendInvite", [](Player& player, const Json& arguments) { return invite(player, person(player, arguments.el(1).whole())); }},
    {"sendFriendInviteByUname", [](Player& player, const Json& arguments) { return invite(player, called(player, arguments.el(1).text())); }},
    {"acceptFriendInvite", [](Player& player, const Json& arguments) { return accept(player, arguments.el(1).whole()); }},
    {"refuseFriendInvite",
     [](Player& player, const Json& arguments) {
       // An invitation that is already gone is answered with ok as well.
       answered(player, arguments.el(1).whole());
       return ok();
     }},
    {"delFriend",
     [](Player& player, const Json& arguments) {
       part(player, arguments.el(1).whole());
       return ok();
     }},

    {"getAllAct143Info",
     [](Player& player, const Json&) {
       // The only command that runs follow, so new apprentices and their levels are brought up to
       // date here; the other replies show them as last stored.
       follow(player);
       return ok(record(player));
     }},
    {"bindMaster", [](Player& player, const Json& arguments) { return bind(player, arguments.el(1).whole()); }},
    {"gainBindMasterReward", [](Player& player, const Json&) { return takeGift(player); }},
    {"getDiscipleInfoByPage",
     [](Player& player, const Json& arguments) {
       Json all = Json::array();
       for (const Json& uid : player.world["apprentices"]) all.add(rowOf(player, uid.whole(), "disciple_uid"));
       return page(all, arguments.el(1).whole());
     }},
    {"getAct143Info", [](Player& player, const Json&) { return ok(rewards(player)); }},
    {"getAct143Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }},
};

}  // namespace

// Both befriend and the timer call this after adding the friend. Past the tenth meeting of a day
// it returns quietly, and the friendship itself isn't affected.
void meetFriend(Player& player, int64_t uid) {
  constexpr const char *kMeetings = "meetings", *kPoints = "40|5";
  constexpr int64_t kADay = 10;
  if (!has(player, "friends", uid) || doneToday(player, kMeetings) >= kADay) return;
  countToday(player, kMeetings);
  present(player, kPoints);
}

// Someone who is already a friend or has already asked causes neither a second entry nor another
// push.
void askToBeFriends(Player& player, int64_t uid) {
  if (has(player, "friends", uid) || has(player, "invitations", uid)) return;
  add(player, "invitations", uid);
  countInvitations(player);
  player.push(EventName::FRIEND_APPLY, uid);
}

}  // namespace server
