// Sworn brotherhood. Made-up players whom the host invites come one after the other; lords of other accounts find a link in the chat. Where a
// made-up player is the host, he swears once all are there.
#include "game/chat/chat_types.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/talk.h"

namespace server {
namespace {

constexpr const char *kAll = "brotherhoods", *kOath = "15009|1";           // {host, ts, invited, brothers}, the same for all
constexpr int64_t kMost = 3, kLasts = 86400;
constexpr Event Members = EventName::BE_BROTHER_PEOPLE_NUM_CHANGED, Rewards = EventName::BE_BROTHER_REWARD_PUSH;

// ---- The brotherhoods. What is over stays for a day without its brothers, so nobody can swear once more.

Json ledBy(const Player& player, int64_t host) { return rows::find(player.everybody->world[kAll], "host", host); }
// One that is over has no brothers, so it is never found here.
Json brotherhoodOf(const Player& player) {
  for (const Json& each : player.everybody->world[kAll])
    if (rows::find(each["brothers"], "uid", player.uid)) return each;
  return {};
}
// Each save also drops records older than a day. There is one per host, so a new brotherhood
// replaces his former one.
void keep(Player& player, const Json& brotherhood) {
  Json all = Json::array();
  for (const Json& each : player.everybody->world[kAll])
    if (each["ts"].whole() > player.now() - kLasts) all.add(each);
  rows::put(all, "host", brotherhood);
  player.everybody->world.set(kAll, all);
}
Json begun(int64_t host, int64_t since) {
  return Json::map({{"host", host}, {"ts", since}, {"invited", Json::array()}, {"brothers", Json::array()}});
}

// The first to join is taken for the host and gets place 3; the next two get 1 and 2. So the host
// must be put in before anybody else. Nobody, a fourth or one already there changes nothing. Only
// the caller's copy is altered, which he has to keep.
void join(Json& brotherhood, const Json& person) {
  constexpr int64_t kHostPlace = 3;
  Json all = brotherhood["brothers"];
  if (!person || all.size() >= kMost || rows::find(all, "uid", person["uid"].whole())) return;
  const int64_t place = all.size() ? all.size() : kHostPlace;
  all.add(Json::map({{"uid", person["uid"]}, {"uname", person["uname"]}, {"uphoto", person["uphoto"]}, {"host", place}}));
  brotherhood.set("brothers", all);
}
void tell(Player& player, const Json& to, Event event, const Json& payload) {   // of his brothers, those who are played by somebody
  for (const Json& brother : to)
    if (const Player* const other = lord(player, brother["uid"].whole())) other->push(event, payload);
}

// Two brothers get entry 3 of the list, three get entry 4. An empty text means that there are too
// few.
std::string rewardOf(const Player& player, const Json& brothers) {     // for as many as there are; alone nobody can swear
  return brothers.size() < 2 ? "" : player.world["getItemUseList"].el(static_cast<int>(brothers.size()) + 1).text();
}

// All but the player get theirs.
void end(Player& player, Json brotherhood, const std::string& reward) {
  for (const Json& brother : brotherhood["brothers"])
    if (Player* const other = lord(player, brother["uid"].whole())) {
      give(*other, reward);
      other->push(Rewards, reward);
    }
  brotherhood.set("brothers", Json::array());
  keep(player, brotherhood);
}

// ---- Made-up brothers

const Later comes{"brotherComes", [](Player& player, const Json& uid) {
                    // Read again when the time comes, as the brotherhood may have ended or filled
                    // up since the invitation.
                    Json own = ledBy(player, player.uid);
                    if (own["brothers"].size() == 0) return;
                    join(own, person(player, uid.whole()));
                    keep(player, own);
                    player.push(Members, own["brothers"].write());
                    tell(player, own["brothers"], Members, own["brothers"].write());
                  }};
const Later swears{"hostSwears", [](Player& player, const Json&) {
                     const Json brotherhood = brotherhoodOf(player);
                     const int64_t host = brotherhood["host"].whole();
                     // The player may have left by now or joined another, so this goes on only
                     // where the host is still a made-up one.
                     if (!brotherhood || host == player.uid || lord(player, host)) return;
                     const std::string reward = rewardOf(player, brotherhood["brothers"]);
                     give(player, reward);
                     player.push(Rewards, reward);
                     end(player, brotherhood, reward);
                   }};
const Later joins{"thirdBrother", [](Player& player, const Json& uid) {
                    Json brotherhood = brotherhoodOf(player);
                    if (!brotherhood) return;
                    join(brotherhood, person(player, uid.whole()));
                    keep(player, brotherhood);
                    player.push(Members, brotherhood["brothers"].write());
                  }};

// Whoever has said so in the chat waits for a day.
bool hasCalled(const Player& player, int64_t host, int64_t since) {
  return since > player.now() - kLasts && std::ranges::any_of(heard(player), [&](const Json& message) {
           const Json data = Json::parse(message["data"].text());
           return message["mtype"].whole() == LinkType::BROTHERS && data["uid"].whole() == host && data["ts"].whole() == since;
         });
}

// ---- What clients ask

Json candidates(const Player& player) {
  constexpr int kShown = 20;
  Json all = Json::array();
  for (const Json& person : others(player)) {
    if (person["ustate"] != player.profile().state()) continue;
    Json row = Json::map({{"online", isOnline(player, person["uid"].whole()) ? 1 : 0}});
    for (const char* field : {"uid", "ulevel", "uname", "uphoto", "uoffice_lv"}) row.set(field, person[field]);
    all.add(row);
  }
  // Sorted before it is cut, so that those online and of the highest levels are the twenty that
  // remain.
  rows::sort(all, {{"online", Down}, {"ulevel", Down}});
  while (all.size() > kShown) all.remove(all.size());
  return all;
}

// Played lords are noted in invited, which attend checks later. Made-up ones are not noted but
// come by themselves, 4 seconds apart: three of them after 4, 8 and 12 seconds.
Json invite(Player& player, const Json& uids) {
  Json own = ledBy(player, player.uid), invited = own["invited"];
  if (own["brothers"].size() == 0) return refuse("您不是发起桃园结义的人");
  int64_t when = player.now();
  for (const int64_t uid : numbers(uids.text())) {
    if (!person(player, uid) || !isOnline(player, uid) || rows::has(invited, uid)) continue;
    if (lord(player, uid))
      invited.add(uid);
    else
      comes.at(player, when += 4, uid);
  }
  // Said once for the whole batch, and only if a played lord is new in it. The link carries ts, by
  // which attend knows the brotherhood.
  if (invited.size() > own["invited"].size())
    say(player, Json::map({{"channel", ChannelType::COUNTRY},
                           {"msg", "桃园置酒，还缺兄弟，速来结义！"},
                           {"mtype", LinkType::BROTHERS},
                           {"data", Json::map({{"uid", player.uid}, {"ts", own["ts"]}})}}));
  own.set("invited", invited);
  keep(player, own);
  return ok();
}

void leave(Player& player) {                               // without its host it is over
  Json left = brotherhoodOf(player), rest = begun(left["host"].whole(), left["ts"].whole());
  if (!left) return;
  // The others join an empty record in their old order, so the host is first again and the places
  // close up: if the one at place 1 leaves, the one at 2 moves to 1. If the host leaves, nobody is
  // put back, and the empty record marks the end.
  if (left["host"].whole() != player.uid)
    for (const Json& brother : left["brothers"])
      if (brother["uid"].whole() != player.uid) join(rest, brother);
  rest.set("invited", left["invited"]);
  keep(player, rest);
  // Sent to the old list, so that those who were in it learn of the change even when nobody is
  // left.
  tell(player, left["brothers"], Members, rest["brothers"].write());
}

Json attend(Player& player, int64_t uid, int64_t since) {
  const Json host = person(player, uid), known = ledBy(player, uid);
  const bool isMadeUp = !lord(player, uid), isNew = known["ts"].whole() != since;
  // Without a record of that time only a made-up host who called in the chat will do. With one, it
  // must still have brothers.
  if (!host || (isNew ? !isMadeUp || !hasCalled(player, uid, since) : known["brothers"].size() == 0)) return refuse("桃园结义已被解散");
  if (!isMadeUp && !rows::has(known["invited"], player.uid)) return refuse("对方没有邀请您");
  Json brotherhood = isNew ? begun(uid, since) : known;
  if (isNew) join(brotherhood, host);
  // One who is in already passes even when it is full, and join then leaves him as he is.
  if (brotherhood["brothers"].size() >= kMost && !rows::find(brotherhood["brothers"], "uid", player.uid)) return refuse("结义人数已满");
  // He can be in one at a time, so the old one is left and saved before the new one is. If he was
  // its host, that ends it for the others.
  if (brotherhoodOf(player)["host"].whole() != uid) leave(player);
  join(brotherhood, player.data("getPlayerInfo"));
  keep(player, brotherhood);
  tell(player, brotherhood["brothers"], Members, brotherhood["brothers"].write());
  if (isMadeUp) {                                          // a third one comes, and then the host swears
    const Json all = people(player);
    const auto third = std::ranges::find_if(all, [&](const Json& one) { return one["uid"] != host["uid"] && isOnline(player, one["uid"].whole()); });
    if (third != all.end()) joins.at(player, player.now() + 6, (*third)["uid"]);
    // Six seconds after the third, so that the reward counts him. If nobody is online, the two
    // swear alone.
    swears.at(player, player.now() + 12);
  }
  return ok(brotherhood["brothers"].write());
}

Json swear(Player& player) {
  const Json own = ledBy(player, player.uid);
  const std::string reward = rewardOf(player, own["brothers"]);
  if (own["brothers"].size() == 0) return refuse("您不是发起桃园结义的人");
  if (reward.empty()) return refuse("一个人无法结义");
  // Paid only after the other checks, so a refusal costs nothing.
  if (!pay(player, kOath)) return tooPoor(player, kOath);
  end(player, own, reward);
  return ok(give(player, reward));
}

Json found(Player& player) {
  // The oath is only looked for here and is paid in swear.
  if (held(player, 15009) == 0) return tooPoor(player, kOath);
  leave(player);
  // The time of founding tells this brotherhood from an earlier one of the same host, so old links
  // no longer fit.
  Json own = begun(player.uid, player.now());
  join(own, player.data("getPlayerInfo"));
  keep(player, own);
  return ok();
}

const Command replies[] = {
    {"heldSwearBrotherhood", [](Player& player, const Json&) { return found(player); }},
    {"getSwearBrotherhoodInviteList", [](Player& player, const Json&) { return ok(candidates(player)); }},
    {"sendSwearBrotherhoodInvite", [](Player& player, const Json& arguments) { return invite(player, arguments.el(1)); }},
    {"attendSwearBrotherhood",
     [](Player& player, const Json& arguments) { return attend(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"startSwearBrotherhood", [](Player& player, const Json&) { return swear(player); }},
    {"leaveSwearBrotherhood",
     [](Player& player, const Json&) {
       // Does nothing for one who has no brotherhood, and the answer is ok all the same.
       leave(player);
       return ok();
     }},
};

}  // namespace
}  // namespace server
