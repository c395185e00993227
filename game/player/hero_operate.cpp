/*
 * Keeps each hero as a record in the list of his duty and moves him between these lists. Reads go
 * through kept() and writes through changing(), whose counts tell the index by id when it must be
 * built anew. Writes to heroes and line-ups then dispatch HERO_CHANGED at once, with the hero's id
 * or with 0 for a whole list. Arena line-ups are only texts of ids beside the duties, so a hero in
 * one still stands in his own list. Robes live in a reply of their own, with one list per hero.
 */
#include "game/player/hero_operate.h"

#include "engine/log.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gear.h"
#include "game/net/ask.h"
#include "game/player/bonuses.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/office_levels.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/tech.h"
#include "game/player/wall_troop.h"

namespace {

using HeroOperate::listOf;

constexpr Duty kDuties[] = {Duty::Army, Duty::Free, Duty::Resource, Duty::Wall};

struct State {
  Scope& session;
  int most = UinfoInterface::REAL_MAX_HERO_NUM;
  std::unordered_map<int64_t, Json> heroes{};              // as they were after so many changes of their lists
  int64_t changes = 0;
};
SessionState<State> my;

constexpr int kFreeSlots = 2, kArenaSlots = 3;

// By their ids: long lists ask for each of them again and again.
const std::unordered_map<int64_t, Json>& allHeroes() {
  // The counts only grow, so an equal sum proves that none of the four lists has been touched and
  // the index still holds. The new sum is stored in the same step as the comparison.
  int64_t changes = 0;
  for (const Duty duty : kDuties) changes += changesOf(listOf(duty));
  if (std::exchange(my->changes, changes) == changes) return my->heroes;
  my->heroes.clear();
  // try_emplace keeps the first record of an id: should a hero stand in two lists, the order of
  // kDuties decides, Army before Free.
  for (const Duty duty : kDuties)
    for (const Json& row : kept(listOf(duty))) my->heroes.try_emplace(row[Hero::kId].whole(), row);
  return my->heroes;
}

bool isArena(Duty duty) { return duty == Duty::ArenaAttack || duty == Duty::ArenaDefence; }
const char* fieldOf(Duty arena) { return arena == Duty::ArenaAttack ? "atk_seq" : "def_seq"; }

void changed(int id = 0) { EventCenter::dispatchEvent(EventName::HERO_CHANGED, id); }

template <size_t N>
int slotsAt(int level, const std::array<int, N>& opening) {
  // Counts the levels already reached, in whatever order they stand: with {10, 20, 30}, level 20
  // opens 2 slots and level 9 none.
  return static_cast<int>(std::ranges::count_if(opening, [level](int needed) { return needed <= level; }));
}

// An empty place makes any piece better; equal quality does not.
bool better(const Gear& piece, const Gear& worn) { return !worn || piece.quality() > worn.quality(); }

constexpr int kOwned = 2, kOthers = 3;                     // elements of what the server said about robes
// Replaces one hero's robes within element 2 or 3 and writes the whole element back through
// changing(), so that INFO_CHANGED follows.
void setSkins(int list, int hero, const Json& skins) {
  Json all = kept(InfoType::HERO_SKINS).el(list);
  all.set(std::to_string(hero), skins);
  changing(InfoType::HERO_SKINS).set(std::to_string(list), all);
}

}  // namespace

// The arena duties fall to the default together with Free. Whoever may be given one must test
// isArena() first, as ids() and enableHero() do.
InfoType::Id HeroOperate::listOf(Duty duty) {
  switch (duty) {
    case Duty::Army: return InfoType::HERO;
    case Duty::Resource: return InfoType::RES_HERO;
    case Duty::Wall: return InfoType::DEFEND_HERO;
    default: return InfoType::DOWN_HERO;
  }
}

// allHeroes() has to run before my->heroes is compared, since it may rebuild that map. An unknown
// id gives an empty Hero, which tests as false.
Hero HeroOperate::getHeroByHid(int id) {
  const auto found = allHeroes().find(id);
  return found == my->heroes.end() ? Hero{} : Hero{found->second};
}

std::vector<int> HeroOperate::ids(Duty duty) {
  std::vector<int> all;
  if (isArena(duty)) {
    // Ids whose hero is in no duty list are skipped, so the result can be shorter than the stored
    // line-up: "3,8,5" without a hero 8 gives {3, 5}.
    for (const int64_t id : numbers(kept(InfoType::BATTLE_ARENA_HERO)[fieldOf(duty)].text()))
      if (const Hero hero = getHeroByHid(asInt(id))) all.push_back(hero.id());
  } else {
    for (const Json& row : kept(listOf(duty))) all.push_back(Hero{row}.id());
  }
  return all;
}

std::vector<int> HeroOperate::getExtraHeros(Duty arena) {
  const std::vector<int> lineUp = ids(arena);
  std::vector<int> all;
  // The result is grouped by duty in the order of kDuties; it isn't sorted as a whole.
  for (const Duty duty : kDuties)
    for (const int id : ids(duty))
      if (!std::ranges::count(lineUp, id)) all.push_back(id);
  return all;
}

int HeroOperate::slots(Duty duty) {
  constexpr int kMoreHeroes = 51;                          // the technology
  switch (duty) {
    case Duty::Army: {
      // The value of the highest tier reached is itself the number of slots; before the first tier
      // it is kFreeSlots.
      const Tech tech = Tech::of(Uinfo::getMaxTidByTtype(kMoreHeroes));
      return tech ? static_cast<int>(tech.value()) : kFreeSlots;
    }
    case Duty::Resource: return slotsAt(Uinfo::getPlayerLv(), kTreasuryLevels);
    case Duty::Wall: return slotsAt(Uinfo::getPlayerLv(), kGuardLevels);
    // Stands for no limit. Adding to it would overflow.
    case Duty::Free: return std::numeric_limits<int>::max();
    default: return kArenaSlots;
  }
}

int HeroOperate::getAddingHero() {
  // Works on a copy, because the kept list must stay in its own order. By ascending in_defend, the
  // first guard with a troop below his maximum is taken; full ones are passed over, and if all are
  // full the answer is 0.
  Json guards = kept(InfoType::DEFEND_HERO);
  rows::sort(guards, {{"in_defend", Up}});
  for (const Json& row : guards)
    if (const WallTroop troop{row}; troop && troop.soldiers() < Hero{row}.maxSoldiers()) return Hero{row}.id();
  return 0;
}

void HeroOperate::setHeroInfo(Duty duty, Json records) {
  // The id settles ties of quality and level, so equal heroes don't change places from one fetch
  // to the next.
  rows::sort(records, {{"h_qua", Down}, {"h_lv", Down}, {"h_id", Up}});
  changing(listOf(duty)) = std::move(records);
  changed();
}

void HeroOperate::setLineUp(Duty arena, const std::vector<int>& heroes) {
  // Joined by commas, {3, 8} becomes "3,8", the form that ids() reads back.
  changing(InfoType::BATTLE_ARENA_HERO).set(fieldOf(arena), fmt::format("{}", fmt::join(heroes, ",")));
  changed();
}

void HeroOperate::addNewHero(Json record) {
  const Hero hero{record};
  // Leaves before isNew is set, so a hero who is already in a list isn't marked as new.
  if (getHeroByHid(hero.id())) return refreshOneHeroFromServer(hero.id());       // a reward doesn't tell all that he has become
  record.set("isNew", true);
  changing(listOf(hero.duty())).add(record);
  changed(hero.id());
}

bool HeroOperate::replaceOneHero(const Json& record) {
  const int id = Hero{record}.id();
  // The record goes back into the list where the old one was found, whatever duty it names itself.
  // Moving a hero is the work of enableHero().
  for (const Duty duty : kDuties) {
    const Json before = rows::find(kept(listOf(duty)), Hero::kId, id);
    if (!before) continue;
    Json now = record;
    if (duty == Duty::Wall && !WallTroop{now}) {           // his soldiers there come with the whole list alone
      // Without the old troop the guard would stand there with no soldiers until the fetched list
      // arrives.
      now.set("defend_info", WallTroop{before}.record());
      refetch(session(), {InfoType::DEFEND_HERO});
    }
    rows::put(changing(listOf(duty)), Hero::kId, now);
    changed(id);
    return true;
  }
  return false;
}

void HeroOperate::enableHero(int id, Duty to, int inPlaceOf) {
  if (isArena(to)) {                                       // a line-up is no duty: he keeps his
    if (!getHeroByHid(id)) return;
    std::vector<int> lineUp = ids(to);
    // Taken out first, so that he can't stand there twice. In {3, 5, 8}, hero 8 in place of 3
    // leaves {3, 5} and then gives {8, 5}; with inPlaceOf 0, or one who isn't in the line-up, he
    // goes to the end.
    std::erase(lineUp, id);
    const auto place = std::ranges::find(lineUp, inPlaceOf);
    if (place == lineUp.end())
      lineUp.push_back(id);
    else
      *place = id;
    return setLineUp(to, lineUp);
  }
  // This inner call has no inPlaceOf, so it goes no deeper than one step.
  if (inPlaceOf) enableHero(inPlaceOf, Duty::Free);
  // His record must be in hand before he is removed: afterwards no list holds him and the lookup
  // would find nothing.
  Json row = getHeroByHid(id).row;
  if (!row) return;
  // Looks before it calls changing(), because that call alone counts as a change and announces
  // one, even for a list without him.
  for (const Duty duty : kDuties)
    if (rows::find(kept(listOf(duty)), Hero::kId, id)) rows::remove(changing(listOf(duty)), Hero::kId, id);
  row.set("enable", to);
  changing(listOf(to)).add(row);
  changed(id);
}

void HeroOperate::refreshOneHeroFromServer(int id, Fn then) {
  // A hero who is in none of the lists is put among the free ones.
  const auto put = [](const Reply& reply) {
    if (replaceOneHero(reply.el(2))) return;
    changing(InfoType::DOWN_HERO).add(reply.el(2));
    changed(Hero{reply.el(2)}.id());
  };
  ask(session(), Request("getHeroDetail", id).quiet().store(put), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

bool HeroOperate::ifHasBetterEquip(int hero, int slot) {
  const Gear worn{rows::find(Uinfo::getInfoFromLocal(InfoType::EQUIP, hero), Gear::kSlot, slot)};
  const Json& bag = kept(InfoType::BAG);
  return std::any_of(bag.begin(), bag.end(), [&](const Json& piece) { return Gear{piece}.slot() == slot && better({piece}, worn); });
}

bool HeroOperate::ifHasBetterSeasonTreasure(int hero, int slot, bool seasonOn) {
  constexpr int kFirstSlot = 7, kFromLevel = 120;
  if (slot < kFirstSlot || !seasonOn || Uinfo::getPlayerLv() < kFromLevel) return false;
  const Gear worn{rows::find(Uinfo::getInfoFromLocal(InfoType::HEROSEASONTREASURE, hero), Gear::kSlot, slot)};
  const Json& bag = kept(InfoType::SEASONTREASURE);
  return std::any_of(bag.begin(), bag.end(), [&](const Json& piece) { return better({piece}, worn); });
}

bool HeroOperate::ifHasHeroWashEnabled() {
  const Json& army = kept(InfoType::HERO);
  return std::any_of(army.begin(), army.end(), [](const Json& row) { return Hero{row}.quality() > 1; });
}

Json HeroOperate::getOwnedSkinByHid(int hero) { return kept(InfoType::HERO_SKINS).el(kOwned).el(hero); }
Json HeroOperate::getNotOwedSkinByHid(int hero) { return kept(InfoType::HERO_SKINS).el(kOthers).el(hero); }
bool HeroOperate::hasSkin(int hero, int skin) { return static_cast<bool>(rows::find(getOwnedSkinByHid(hero), Skin::kId, skin)); }

std::string HeroOperate::getHeroCurSkin(int hero) {
  // If no owned robe has status 1, the picture comes from the hero's own row of the configuration.
  const Skin worn{ConfigData::find("hero_skin", Skin{rows::find(getOwnedSkinByHid(hero), "status", 1)}.id())};
  return worn ? worn.picture() : Hero{ConfigData::find("hero", hero)}.picture();
}

// Rewrites the status of each owned robe, so at most one has 1. A skin that isn't among them
// leaves all at 0, and the hero's own picture shows again.
void HeroOperate::changeHeroSkinStatus(int hero, int skin) {
  Json all = Json::array();
  for (Json each : getOwnedSkinByHid(hero)) {
    each.set("status", Skin{each}.id() == skin ? 1 : 0);
    all.add(each);
  }
  // With no robes there is nothing to write, and nobody is told.
  if (!all.size()) return;
  setSkins(kOwned, hero, all);
  changed(hero);
}

bool HeroOperate::addSkin(int skin) {
  const int hero = Skin{ConfigData::find("hero_skin", skin)}.hero();
  if (!hero || hasSkin(hero, skin)) return false;
  Json skins = getOwnedSkinByHid(hero);
  skins.add(Json::map({{Skin::kId, skin}, {"status", 0}}));
  setSkins(kOwned, hero, skins);
  // A robe stands in one of the two lists only, so it leaves the others as it joins the owned.
  if (Json others = getNotOwedSkinByHid(hero); rows::find(others, Skin::kId, skin)) {
    rows::remove(others, Skin::kId, skin);
    setSkins(kOthers, hero, others);
  }
  // Asked only for a hero whom the player has: the reply about another would add him to the free
  // ones.
  if (getHeroByHid(hero)) refreshOneHeroFromServer(hero);
  return true;
}

int UinfoInterface::MAX_HERO_NUM() { return my->most; }

void UinfoInterface::getMaxHeroNum(Scope& scope, std::function<void(int most)> then) {
  // A reply that isn't a positive number is logged and the earlier value stays, which is
  // REAL_MAX_HERO_NUM at first. The callback gets whatever value holds at the end.
  const auto keep = [](const Reply& reply) {
    if (const int most = reply.el(2).as<int>(); most > 0)
      my->most = most;
    else
      Errors::handle("heroes", "error svc return:getEmployHeroMaxNum     not number", Errors::Harm::Slight);
  };
  Request request = Request("getEmployHeroMaxNum").wait(Wait::Box).tell(Tell::Silent).store(keep);
  ask(scope, request.ended([then = std::move(then)](bool) {
    if (then) then(my->most);
  }));
}
