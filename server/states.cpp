/*
 * Keeps the states, and the lords who serve them, in the world that all players share. Reading
 * goes through stateRecord() and members(), writing through changeState() and everybody->change().
 * What others owe a player waits in his lord's record: appoint() writes an office there,
 * rewardTheBest() ballots and points, and enlist() hands them to him and clears the last two.
 * serve() is the way in for a player's own deeds; it leads to served(), which counts them and pays
 * for the week before as soon as a new one begins.
 */
#include "server/states.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/deeds.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char *kStates = "states", *kLords = "lords";
constexpr const char* kSeasonsOffice = "seasonsOffice";    // of a made-up player, once it may be another than in the world

}  // namespace

// The profile knows only the state of the world. While the fourth element of getMapStep is 2 he is
// in the season, and 2 becomes 12.
int64_t stateOf(const Player& player) {
  const int64_t state = player.profile().state();
  return state > 0 && player.world["getMapStep"].el(4).whole() == 2 ? state + kImperial : state;
}

Json stateRecord(const Player& player, int64_t state) { return rows::find(player.everybody->world[kStates], "id", state); }
Json electionOf(const Player& player) { return stateRecord(player, stateOf(player))["election"]; }

void changeState(Player& player, int64_t state, const Player::Change& how) { player.everybody->change(kStates, "id", state, how); }
void changeState(Player& player, int64_t state, std::string_view part, const Player::Change& how) {
  changeState(player, state, [&](Json& record) { changeIn(record, part, how); });
}
void setOfState(Player& player, int64_t state, std::string_view field, Json value) {
  changeState(player, state, [&](Json& record) { record.set(field, std::move(value)); });
}

// A fight under way keeps the throne open even in a week that has had its crowning; otherwise the
// week stored at the last crowning has to differ from this one.
bool isThroneOpen(const Player& player, int64_t state) {
  const Json record = stateRecord(player, state), week = record["crownedIn"];
  return record && !isImperial(state) && (record["fight"] || !week || week.whole() != weekOf(player.now()));
}

// Experience is a running total, from which nothing is taken when the level rises, so one call can
// pass several levels. If levels 1, 2 and 3 were full at 100, 250 and 500, a sum of 260 would lead
// from 1 to 3.
void addExperience(Player& player, int64_t state, int64_t exp) {
  constexpr int kRisen = 10;  // sentence
  const Json before = stateRecord(player, state);
  const int64_t most = before["cur_max_state_lv"].whole(), sum = before["exp"].whole() + exp;
  int64_t level = before["lv"].whole();
  while (level < most && sum >= ConfigData::getFullExpOfState(static_cast<int>(level))) ++level;
  changeState(player, state, [&](Json& record) {
    // This cuts something off only at the highest level: what goes beyond its full measure is
    // lost.
    record.set("exp", std::min(sum, ConfigData::getFullExpOfState(static_cast<int>(level))));
    record.set("lv", level);
  });
  if (level == before["lv"].whole()) return;
  note(player, state, kRisen, {said(level)});
  player.everybody->push(EventName::STATE_LV_UP);
}

Json said(std::string_view player) { return Json::map({{"type", 3}, {"uname", player}}); }
Json said(int64_t number) { return Json::map({{"type", 1}, {"value", number}}); }
Json said(Office office) { return Json::map({{"type", 17}, {"chief", office.id}}); }

// The log has its latest line first. It is written anew each time: the new line, then the older
// ones in their order as long as there is room, so what exceeds a limit is dropped here.
void note(Player& player, int64_t state, int sentence, std::initializer_list<Json> arguments) {
  constexpr int64_t kKept = 100, kMostBuilt = 20, kBuilt = 101;           // a sentence: of the many who build only the latest stay
  Json message = Json::array({sentence}), log = Json::array();
  for (const Json& argument : arguments) message.add(argument);
  log.add(Json::map({{"msg", message}, {"ts", player.now()}}));
  // The new line counts among the twenty, so that nineteen older ones of its kind can stay.
  int64_t built = sentence == kBuilt ? 1 : 0;
  for (const Json& line : stateRecord(player, state)["log"]) {
    const bool isBuilt = line["msg"].el(1).whole() == kBuilt;
    if (log.size() >= kKept || (isBuilt && built >= kMostBuilt)) continue;
    if (isBuilt) ++built;
    log.add(line);
  }
  setOfState(player, state, "log", log);
}

namespace {
// In the season the office comes from a field of its own; while a person has none there, his
// office in the world holds for both.
Json officer(Json person, int64_t state) {
  if (const Json office = person[kSeasonsOffice]; office && isImperial(state)) person.set("uchief", office);
  return person;
}
}  // namespace

Json withOffice(const Player& player, Json person) { return officer(std::move(person), stateOf(player)); }
Json members(const Player& player, int64_t state) {
  Json all = Json::array();
  // Made-up people know only the state of the world, and 12 % 10 is 2, so the same ones serve 2
  // and 12. A lord's record has the full number and has to match exactly.
  for (const Json& person : people(player))
    if (person["ustate"].whole() == state % kImperial) all.add(officer(person, state));
  for (const Json& lord : player.everybody->world[kLords])
    if (lord["state"].whole() == state) all.add(lord);
  rows::sort(all, {{"upower", Down}});
  return all;
}
Json member(const Player& player, int64_t state, int64_t uid) { return rows::find(members(player, state), "uid", uid); }
Json kingOf(const Player& player, int64_t state) { return rows::find(members(player, state), "uchief", 1); }

void appoint(Player& player, int64_t state, int64_t uid, int64_t office) {
  const Json who = member(player, state, uid);
  if (!who) return;
  // Only the record of a real player has "state", put there by enlist(); a person without it is
  // made up.
  if (!who["state"])
    return changePerson(player, uid, [&](Json& person) {
      // His office of the world is copied before anything changes, or a new office in the world
      // would show in the season as well.
      if (!person[kSeasonsOffice]) person.set(kSeasonsOffice, person["uchief"].whole());
      person.set(isImperial(state) ? kSeasonsOffice : "uchief", office);
    });
  player.everybody->change(kLords, "uid", uid, [office](Json& lord) { lord.set("uchief", office); });
  // The record has to be changed first, as enlist() takes the office from it. For a player whom
  // lord() doesn't find it waits there until he enlists.
  if (Player* const played = uid == player.uid ? &player : lord(player, uid)) enlist(*played);
}

// The old king leaves his office before the new one gets it, so that kingOf() doesn't find two.
// Enthroning the one who reigns already changes nothing and sends no mail.
void enthrone(Player& player, int64_t state, int64_t uid) {
  constexpr int kKing = 1;
  const Json before = kingOf(player, state);
  if (before["uid"].whole() == uid) return;
  if (before) appoint(player, state, before["uid"].whole(), 0);
  appoint(player, state, uid, kKing);
  if (before["state"]) setOfState(player, state, "state_desc", "新王即位，众卿各守其职。");    // a player's words would bear the name of another
  // By now kingOf() gives the new king, whose name the letter needs; the old one is known from
  // what was read at the start.
  if (Player* const old = lord(player, before["uid"].whole()))
    sendMail(*old, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "王位更替"},
                              {"content", worded("{1}已登上本国王位。主公在位时的功绩，国人不会忘记。", {kingOf(player, state)["uname"]})}}));
}

// A king reigns here only in an independent state and while nobody fights for the throne. The
// guide's step is given only to one who won the throne himself; for other kings it stays 0.
Json throneOf(const Player& player) {
  constexpr int64_t kPieces = 80;
  const Json state = stateRecord(player, stateOf(player)), fight = state["fight"];
  const bool reigns = isIndependent(state) && !fight && kingOf(player, stateOf(player))["uid"].whole() == player.uid;
  const bool crowned = reigns && state["crowned"].whole() == player.uid;       // by a fight; others follow a king
  return Json::map({{"state_independent", isIndependent(state) ? 1 : 0},
                    {"change_state_reign_title_count", state["renamed"].whole()},
                    {"state_throne_fight", fight ? 1 : 0},
                    {"user_throne_fight", rows::has(fight["who"], player.uid) ? 1 : 0},
                    {"is_enthrone", reigns ? 1 : 0},
                    {"first_enthrone", crowned ? 1 : 0},
                    {"guide_step", crowned ? state["guide_step"].whole() : 0},
                    {"piece_needCnt", kPieces}});
}

void enlist(Player& player) {
  const Json own = player.data("getPlayerInfo");
  const int64_t state = stateOf(player);
  // His record is read before the change below, which sets ballots and points to 0; what is paid
  // out afterwards comes from here, and only once.
  const Json lords = player.everybody->world[kLords], before = rows::find(lords, "uid", player.uid);
  if (state == 0 || !lords) return;
  // An office holds only in the state that gave it: who goes from 2 to 12 begins there with 0.
  const int64_t office = before["state"].whole() == state ? before["uchief"].whole() : 0;
  player.everybody->change(kLords, "uid", player.uid, [&](Json& lord) {
    for (const char* field : {"uname", "ulevel", "upower", "ustate", "uphoto", "uoffice_lv", "vip", "castle_id"}) lord.set(field, own[field]);
    lord.set("state", state);
    lord.set("uchief", office);
    for (const char* due : {"ballots", "points"}) lord.set(due, 0);
  });
  if (const int64_t ballots = before["ballots"].whole()) {
    player.set("getPlayerInfo", "uvote", own["uvote"].whole() + ballots);
    player.push(EventName::PUSH_GOLD_UPDATE);
  }
  if (const int64_t points = before["points"].whole()) present(player, itemText(SEASON_POINTS, points));
  // His own data still has the office he knew before. If it is the same, he needs no message.
  if (own["uchief"].whole() == office) return;
  player.set("getPlayerInfo", "uchief", office);
  // throneOf() asks the shared records whether he is king, so it has to come after they were
  // changed.
  const Json free = throneOf(player);
  player.push(EventName::STATE_OFFICIALPOS_REFRESH,
              fmt::format("{},{},{},{},{}", office, free["change_state_reign_title_count"].whole(), free["is_enthrone"].whole(),
                          free["first_enthrone"].whole(), free["guide_step"].whole()));
}

// ---- What they do

namespace {

// A span is told by its field in the state's record and by a function that gives the same number
// for all moments within it.
struct Span {                                              // its counts begin anew with each
  const char* field;
  int64_t (*of)(int64_t now);
};
constexpr Span kDay{"day", Time::midnight}, kSevenDays{"week", weekOf};

std::string placeOf(Service::Id service) { return std::to_string(service); }

// Counts carry the moment they began. If that lies in another day or week, the answer is a fresh
// record with nothing but "since"; the stored one stays as it is until served() replaces it.
Json countsOf(const Json& record, const Span& span, int64_t now) {
  const Json counts = record[span.field];
  return counts && span.of(counts["since"].whole()) == span.of(now) ? counts : Json::map({{"since", now}});
}

// When its week is over, the best of each ranking get ballots where officials are elected, and points in the season. Made-up players need none.
void rewardTheBest(Player& player, const Json& state) {
  // The place in these tables is how many did more, so equals share a rank: with 9, 7, 7 and 3
  // deeds the ballots are 20, 15, 15 and 10. Each of the three services is rewarded by itself.
  constexpr int64_t kBallots[] = {20, 15, 12, 10, 8, 6, 5, 4, 3, 2}, kPoints[] = {10, 8, 6, 5, 4};
  // A season's state is always independent, so it gives points and no ballots. An independent
  // state of the world gives neither.
  const bool hasBallots = !isIndependent(state), hasPoints = isImperial(state["id"].whole());
  const Json lords = player.everybody->world[kLords];
  for (const Json& each : lords)
    for (const Service::Id service : {Service::CityWar, Service::StateWar, Service::Building}) {
      const Json counts = state["week"][placeOf(service)];
      // The counts hold made-up players too, who can thus push a lord down a rank.
      const int64_t own = counts[each["uid"].text()].whole();
      const auto better = std::ranges::count_if(counts, [own](const Json& count) { return count.whole() > own; });
      if (own == 0) continue;
      player.everybody->change(kLords, "uid", each["uid"].whole(), [&](Json& lord) {
        if (hasBallots && better < std::ssize(kBallots)) countIn(lord, "ballots", kBallots[better]);
        if (hasPoints && better < std::ssize(kPoints)) countIn(lord, "points", kPoints[better]);
      });
    }
}

}  // namespace

int64_t servedToday(const Player& player, int64_t state, Service::Id service) {
  return countsOf(stateRecord(player, state), kDay, player.now())[placeOf(service)].whole();
}
Json servedThisWeek(const Player& player, int64_t state, Service::Id service) {
  return countsOf(stateRecord(player, state), kSevenDays, player.now())[placeOf(service)];
}

void served(Player& player, int64_t state, int64_t uid, Service::Id service) {
  const Json before = stateRecord(player, state);
  // One entry means that only "since" is there: this is the first deed of a new week. The record
  // read above still has the counts of the old one, so the reward has to come before the change
  // below, which overwrites them.
  if (countsOf(before, kSevenDays, player.now()).size() == 1) rewardTheBest(player, before);
  changeState(player, state, [&](Json& record) {
    for (const Span& span : {kDay, kSevenDays}) record.set(span.field, countsOf(record, span, player.now()));
    // A day has one sum for each service, a week one for each member within it: "day/3", but
    // "week/3/" and the uid.
    countIn(record, fmt::format("{}/{}", kDay.field, placeOf(service)));
    countIn(record, fmt::format("{}/{}/{}", kSevenDays.field, placeOf(service), uid));
  });
}

int64_t ownToday(const Player& player, Service::Id service) { return doneToday(player, "service" + placeOf(service)); }

// Without a state nothing is counted, not even for himself.
void serve(Player& player, Service::Id service) {
  if (stateOf(player) == 0) return;
  countToday(player, "service" + placeOf(service));
  did(player, Deed::Served, service);
  served(player, stateOf(player), player.uid, service);
}

}  // namespace server
