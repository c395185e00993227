/*
 * Keeps the player's marches and the attacks on his castle, as the server last told them. Answers
 * to fetchMarches() and pushes both end in take() and takeAttacks(), which replace the lists and
 * announce MARCHES_CHANGED. readMarches() brings the server's differently shaped groups into one
 * form. By comparing the old list with the new one, take() also finds out that a fight has ended
 * or an army has come home.
 */
#include "game/heroes/marches.h"

#include "game/bars/attack_ticker.h"
#include "game/bars/main_btn_bar.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/managers.h"

namespace {

// Both lists are replaced or refilled as the server reports, so a pointer to one of their elements
// must not be kept beyond the next report.
struct State {
  Scope& session;
  std::vector<March> own{};
  std::vector<March::Leg> attacks{};
};
SessionState<State> my;

// How the server lists each kind.
struct Group {
  const char* name;
  MarchKind kind;
  const char *heroes, *aim;
};
// The order here is the order of the marches in the list. The field for the heroes is only a
// fallback: readMarches() prefers "hero_ids" where a row has it.
constexpr Group kGroups[] = {
    {"battle", MarchKind::Attack, "hero_ids", "aim_pos"},      {"go_help_defend", MarchKind::Help, "hid", "aim_castle_id"},
    {"in_help_defend", MarchKind::Guard, "fhid", "castle_id"}, {"wild_res", MarchKind::Gather, "h_id", "aim_pos"},
    {"group", MarchKind::StateWar, "hid", "aim_pos"},          {"group_player", MarchKind::CityWar, "hid", "aim_pos"},
    {"group_act", MarchKind::Activity, "hid", "aim_pos"},      {"center", MarchKind::Capital, "h_id", ""},
};

bool isOwnCastle(const Json& castleId) { return Spot::of(castleId) == Spot::of(Uinfo::getCastleId()); }

// Each kind tells its phase differently. An attack has "finished", where 1 is Back, 2 is There and
// the rest Out. Guard, Gather and Capital stand still by their nature. The group kinds count steps
// in "stu": 0 musters, 1 is out, 2 is there, and a step outside the table becomes Unknown instead
// of reading past its end.
March::Phase phaseOf(MarchKind kind, const Json& row) {
  using enum MarchKind;
  if (kind == Attack) return row["finished"].whole() == 1 ? March::Back : row["finished"].whole() == 2 ? March::There : March::Out;
  // Help that is aimed at his own castle is help on its way home.
  if (kind == Help) return isOwnCastle(row["aim_castle_id"]) ? March::Back : March::Out;
  if (kind == Guard || kind == Gather || kind == Capital) return March::There;
  constexpr March::Phase kSteps[] = {March::Mustering, March::Out, March::There};
  const int64_t step = row["stu"].whole();
  return step >= 0 && step < std::ssize(kSteps) ? kSteps[step] : March::Unknown;
}

int64_t endOf(MarchKind kind, March::Phase phase, const Json& row) {
  using enum MarchKind;
  // While an attack marches out, the battle ends the phase; after that it is the return.
  if (kind == Attack) return row[phase == March::Out ? "ts_battle" : "ts_end"].whole();
  if (kind == Help || kind == Gather) return row["ts_end"].whole();
  if (kind == Guard) return row["endts"].whole();
  if (kind == Capital) return row["meet_ts"].whole();
  // "end_ts" counts only together with "create_ts"; a row that lacks either is timed by its team.
  return row[row["end_ts"] && row["create_ts"] ? "end_ts" : "team_end_ts"].whole();
}

// Gives the stretch of way with its times, or nothing for kinds that stay in place and for rows
// without an aim or times. It relies on kind, phase, aim and row being set.
std::optional<March::Leg> legOf(const March& march) {
  using enum MarchKind;
  struct Times {
    const char *start, *end;
  };
  const Json& row = march.row;
  // An attack that is no longer Out already gets the way home, also while it is There. With
  // ts_start 100, ts_battle 160 and ts_end 220 it goes from home to the aim between 100 and 160,
  // and from the aim to home between 160 and 220.
  const bool isAttack = march.kind == Attack, turnsBack = isAttack && march.phase != March::Out;
  if (march.kind == Guard || march.kind == Gather || march.kind == Capital) return {};
  const Times times = turnsBack            ? Times{"ts_battle", "ts_end"}
                      : isAttack           ? Times{"ts_start", "ts_battle"}
                      : march.kind == Help ? Times{"ts_start", "ts_end"}
                                           : Times{"s_ts", "r_ts"};
  if (!march.aim || !row[times.start] || !row[times.end] || (isAttack && !row["ts_start"])) return {};
  // A help march names its own starting castle, so from there to the aim is right in both
  // directions and nothing needs to be turned round.
  const Spot home = Spot::of(march.kind == Help ? row["ori_castle_id"] : Json(Uinfo::getCastleId()));
  March::Leg leg{
      .from = turnsBack ? *march.aim : home, .to = turnsBack ? home : *march.aim, .start = row[times.start].whole(), .end = row[times.end].whole()};
  for (const int64_t point : numbers(row["march_point"].text())) leg.points.push_back(Spot::of(point));
  // Without turning points the way is a straight line, so the points are never empty.
  if (leg.points.empty()) leg.points = {leg.from, leg.to};
  return leg;
}

std::string namesOf(const March& march) {
  std::string all;
  for (const int id : march.heroes)
    if (const Hero hero = HeroOperate::getHeroByHid(id)) addField(all, trDb(hero.name()).text(), '/');
  return all;
}

// A "bid" is compared only within the same kind. The result points into the list passed in and
// lasts no longer than that.
const March* find(const std::vector<March>& all, const March& same) {
  const auto found = std::ranges::find_if(all, [&](const March& one) { return one.kind == same.kind && one.row["bid"] == same.row["bid"]; });
  return found == all.end() ? nullptr : &*found;
}

// A fight is over where an army no longer marches out; one that was on its way back and is gone has come home.
void tellOfChanges(const std::vector<March>& before, const std::vector<March>& now) {
  const auto isAttack = [](const March& march) { return march.kind == MarchKind::Attack; };
  // It takes an earlier sight of the march as Out. One that is first seen on its way back, as
  // after the first fetch, announces no fight.
  const auto hasFought = [&](const March& march) {
    const March* const old = find(before, march);
    return isAttack(march) && march.phase != March::Out && old && old->phase == March::Out;
  };
  // Only a march last seen as Back counts as come home; one that vanishes from another phase is
  // passed over.
  const auto isHome = [&](const March& march) { return isAttack(march) && march.phase == March::Back && !find(now, march); };
  if (std::ranges::any_of(now, hasFought)) EventCenter::dispatchEvent(EventName::MAP_BTL_END);
  const auto home = std::ranges::find_if(before, isHome);
  if (home == before.end()) return;
  tell(Tell::Toast, runs("{1}武将已回城", {}, {namesOf(*home)}));
  EventCenter::dispatchEvent(EventName::HERO_BACK);
  refetch(my->session, {InfoType::ITEM, InfoType::RESOURCE});
}

void take(const Json& groups) {
  // The new list is in place before anyone hears of it, so listeners that call marches() see the
  // new state, while the old one is kept for the comparison.
  const std::vector<March> before = std::exchange(my->own, readMarches(groups));
  EventCenter::dispatchEvent(EventName::MARCHES_CHANGED);
  // This compares against a copy, so the list under comparison stays whole even if a listener
  // causes another take() meanwhile.
  tellOfChanges(before, std::vector(my->own));
}

// All three sources go to the main bar, but only "group" makes up attacks(). Where it is absent,
// the known attacks stay as they are.
void takeAttacks(const Json& sources) {
  for (const char* source : {"group", "act139", "act179"})
    if (const Json list = sources[source]) MainBtnBar::updDefInfo(list, source);
  if (!sources["group"]) return;
  my->attacks.clear();
  for (const Json& attack : sources["group"]) {
    const Spot from = Spot::of(CastleAttack{attack}.castleId()), home = Spot::of(Uinfo::getCastleId());
    my->attacks.push_back({.from = from, .to = home, .points = {from, home}});
  }
  EventCenter::dispatchEvent(EventName::MARCHES_CHANGED);
}

// The heroes are fetched again on every push. The first and third fields tell whether attacks and
// marches come along, so a push may bring both, one or neither.
void onPush(const Json& push) {
  using namespace InfoType;
  refetch(my->session, {PLAYER, HERO, RES_HERO, DEFEND_HERO});
  if (const Json groups = push.el(4).el(1); push.el(3).whole() == 1 && groups) take(groups);
  if (push.el(1).whole() == 1) takeAttacks(push.el(2));
}

const Loads entry{Loads::WORLD, [] {
                    using namespace EventName;
                    my->session.on(CASTLE_ATK_DEF_INFO, onPush);
                    my->session.on({PROCESS_ACTIVE, CPT_WAR_UPD_LOCAL_HERO, CASTLE_MOVED, MAP_CLOSE}, [](const Json&) { fetchMarches(); });
                    // The marches are asked for only once the refetch of the heroes has reported
                    // back, whatever its result.
                    my->session.on(GENERAL_GONE, [](const Json&) { refetch(my->session, {InfoType::HERO}, [](bool) { fetchMarches(); }); });
                    my->session.on(GAMEUI_SWITCH, [](const Json& screen) {
                      if (screen["curUIName"].text() == "MapModNext") fetchMarches();
                    });
                    fetchMarches();
                  }};

bool isGroup(const March& march) {
  return march.kind == MarchKind::StateWar || march.kind == MarchKind::CityWar || march.kind == MarchKind::Activity;
}

}  // namespace

std::vector<March> readMarches(const Json& groups) {
  std::vector<March> all;
  for (const Group& group : kGroups)
    for (const Json& row : groups[group.name]) {
      March march{.kind = group.kind, .phase = phaseOf(group.kind, row), .row = row};
      for (const int64_t hero : numbers(row[row["hero_ids"] ? "hero_ids" : group.heroes].text())) march.heroes.push_back(static_cast<int>(hero));
      if (row[group.aim]) march.aim = Spot::of(row[group.aim]);
      march.until = endOf(march.kind, march.phase, row);
      // This comes last because legOf() reads the phase and the aim set above.
      march.leg = legOf(march);
      all.push_back(std::move(march));
    }
  return all;
}

const std::vector<March>& marches() { return my->own; }
const std::vector<March::Leg>& attacks() { return my->attacks; }

// Guard, Gather and Capital have no leg and attacks are ruled out, so only help and group marches
// can count, once the end of their leg has passed.
bool hasArrived(int hero) {
  const auto isThere = [hero](const March& march) {
    return march.kind != MarchKind::Attack && march.leg && march.leg->end <= getSvcTime() && std::ranges::count(march.heroes, hero) > 0;
  };
  return std::ranges::any_of(my->own, isThere);
}

// Two independent requests go out. The callback belongs to the first and runs after take(), so
// marches() is new by then, but attacks() may still be the old one.
void fetchMarches(Fn then) {
  const auto refused = [](const Reply& reply) {            // only with 0 it says why
    if (reply.el(1).whole() == 0) tell(Tell::Window, {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()))});
  };
  ask(my->session, Request("getMyHeroBattleInfo").wait(Wait::Quiet).refused(refused), [then = std::move(then)](const Reply& reply) {
    take(reply.el(2));
    if (then) then();
  });
  ask(my->session, Request("getCastleDefInfo", Uinfo::getCastleId()).wait(Wait::Quiet).refused(refused),
      [](const Reply& reply) { takeAttacks(reply.el(2)); });
}

// Help is known to the server by its "whid", and has a request of its own; the others go by "bid".
Request hurry(const March& march, int how) {
  return march.kind == MarchKind::Help ? Request("fastHelpHeroMarchTime", march.row["whid"], how) : Request("fastMarchTime", march.row["bid"], how);
}
Request recall(const March& march, int how) {
  // A group march is named by its group and team, so 0 stands where the others give their "bid".
  if (isGroup(march)) return Request("callMarchBack", 0, how, march.group(), march.team());
  return march.kind == MarchKind::Help ? Request("callHelpHeroMarchBack", march.row["whid"], how) : Request("callMarchBack", march.row["bid"], how);
}
