/*
 * Makes heroes better in three ways: tries at the next quality, paid with items; mighty breaks,
 * paid with six pieces of equipment; and experience, which pills bring through feed and teach. The
 * two commands that break through look the hero up first and hand his row on, so breakThrough and
 * becomeMighty can rely on it. Each of these ways tests its conditions, then takes the price, then
 * writes the hero's row, and answers with what the row has become. What a mighty break is worth is
 * not stored: the row keeps only their number, and the Strength object turns it into attack,
 * defence and blood.
 */
#include "server/commands/heroes/growth.h"

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_level.h"
#include "game/heroes/mighty_gear.h"
#include "server/commands/heroes/visits.h"
#include "server/heroes.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/worth.h"

namespace server {
namespace {

// How near he is to the next quality. At midnight it is forgotten.
int64_t breakValue(const Player& player, const Json& hero) {
  const Json last = hero["breakup"];
  // Nothing is cleared at midnight. A value is kept with the midnight its day began with, and once
  // that differs from today's it reads as 0, as it does for a row without "breakup".
  return last["day"].whole() == Time::midnight(player.now()) ? last["value"].whole() : 0;
}

Json breakThrough(Player& player, const Json& hero) {
  constexpr int kLeast = 3, kNearer = 5;
  // Asked of the full record, because the kept row may have no "h_qua" of its own.
  const int64_t quality = plainHero(hero)["h_qua"].whole();
  const Json rule = ConfigData::find("hero_qua", quality);
  if (quality < kLeast || !rule) return refuse("无法突破");
  // The same item that employ gives for a hero who is there already. With a "next_need_flag" of 20
  // the price is "11017|20".
  const std::string price = fmt::format("11017|{}", rule["next_need_flag"].whole());
  if (!pay(player, price)) return tooPoor(player, price);
  nearDivineHeroes(player, kNearer);
  constexpr int kLuck = 4;                                 // so many times rarer than the part that he has come
  // Each paid try adds 10 to 30 to the day's value, and that sum is also the chance. With a full
  // value of 100, 40 from before and a roll of 20, the value is 60 and he breaks through in 60 of
  // 400 cases, or 15%. From 100 on he does so for certain.
  const int64_t value = breakValue(player, hero) + roll(10, 30), full = rule["max_flag"].whole();
  const bool breaks = value >= full || roll(1, kLuck * static_cast<int>(full)) <= value;
  // A success drops "breakup", so the way to the following quality starts at 0. A failure keeps
  // the new sum under today's midnight, where breakValue finds it.
  const Json now = player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& row) {
    if (breaks) {
      row.set("h_qua", rule["next_qua"]);
      row.remove("breakup");
    } else {
      row.set("breakup", Json::map({{"day", Time::midnight(player.now())}, {"value", value}}));
    }
  });
  return ok(breaks ? 1 : 0, rule["next_need_flag"], breaks ? heroRecord(player, now) : now["breakup"]);
}

Json becomeMighty(Player& player, const Json& hero, const std::string& numbersOfPieces) {
  constexpr int64_t kBest = 6, kLevels[] = {100, 140};
  const int64_t breaks = hero["mighty_type"].whole();
  // "breaks" counts those already done and is the index of the next level needed: 100 for the
  // first, 140 for the second. The test against the size must stand before kLevels[breaks], or a
  // hero with both behind him would read past the end.
  if (plainHero(hero)["h_qua"].whole() != kBest || breaks >= std::ssize(kLevels) || hero["h_lv"].whole() < kLevels[breaks]) return refuse("无法突破");
  const Json bag = pieces(player, EQUIPMENT, 0);
  const std::vector<int64_t> given = numbers(numbersOfPieces);
  int slot = 0;
  // The slot goes up with each piece, so the order of the ids matters: the first must fit slot 1,
  // the sixth slot 6. The lambda serves for one pass only.
  const auto fits = [&](int64_t piece) { return fitsBreak({rows::find(bag, "ue_id", piece)}, ++slot); };
  if (given.size() != 6 || !std::ranges::all_of(given, fits)) return refuse("武将神级突破所需的装备不足");
  // Pieces are dropped only after all six have fitted, so a refusal leaves the bag as it was.
  for (const int64_t piece : given) dropPiece(player, EQUIPMENT, piece);
  const Json now = player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& row) { row.set("mighty_type", breaks + 1); });
  return ok(heroRecord(player, now), numbersOfPieces);
}

const Strength ofTheMighty{[](const Player&, const Json& hero, Worth& worth) {
  const Json each = ConfigData::rows("hero_mighty").el(1);
  // Every break adds the same amount once more: two give twice the row's values, none gives
  // nothing.
  const int64_t breaks = hero["mighty_type"].whole();
  worth.add(ABILITY_TYPE::ABILITY_TYPE_ATK, breaks * each["h_atk"].whole());
  worth.add(ABILITY_TYPE::ABILITY_TYPE_DEF, breaks * each["h_def"].whole());
  worth.add(ABILITY_TYPE::ABILITY_TYPE_BLOOD_4_COLOUM, breaks * each["h_blood"].whole());
}};

const Command replies[] = {
    {"getHeroBreakupInfo",
     [](Player& player, const Json& arguments) { return ok(Json::map({{"value", breakValue(player, heroRow(player, arguments.el(1).whole()))}})); }},
    {"doHeroBreakup",
     [](Player& player, const Json& arguments) {
       const Json hero = heroRow(player, arguments.el(1).whole());
       return hero ? breakThrough(player, hero) : refuse("没有这名武将");
     }},
    {"turnToMightyHero",
     [](Player& player, const Json& arguments) {
       const Json hero = heroRow(player, arguments.el(1).whole());
       return hero ? becomeMighty(player, hero, arguments.el(2).text()) : refuse("没有这名武将");
     }},
};

}  // namespace

Json teach(Player& player, int64_t id, int64_t exp) {
  const int lord = player.profile().level();
  const HeroLevel before = HeroLevel::of({plainHero(heroRow(player, id))}), after = before.after(exp, lord);
  // The reward names what he could really take in. With 500 offered and room for 300 below the
  // lord's limit, "exp" says 300. The hero is not looked for here, so callers see to it that he
  // exists, as feed does.
  const int64_t learned = std::min(exp, before.room(lord));
  player.change("heroes", "h_id", id, [&](Json& hero) {
    hero.set("h_lv", after.level);
    hero.set("h_exp", after.exp);
  });
  const Json gain =
      Json::map({{"h_id", id}, {"blv", before.level}, {"bexp", before.exp}, {"alv", after.level}, {"aexp", after.exp}, {"exp", learned}});
  return Json::map({{"itemid", HERO_EXP}, {"count", gain}});
}

std::optional<Json> feed(Player& player, int64_t item, int64_t count, int64_t id) {
  const auto pill = std::ranges::find(kPills, item, &Pill::item);
  // An empty optional tells the caller that the item is no pill, which differs from a pill that is
  // refused.
  if (pill == std::end(kPills)) return {};
  constexpr int64_t kMost = 999;
  const Json hero = heroRow(player, id);
  if (!hero || count < 1 || count > kMost) return refuse("无法使用");
  const int lord = player.profile().level();
  // Tested before anything is paid, so a hero at the limit costs neither pills nor gold.
  if (HeroLevel::of({plainHero(hero)}).room(lord) == 0) return refuse("武将等级不得高于主公");

  // Of 10 pills asked for with 4 held, 4 are taken and 6 are paid in gold at the shop's price. The
  // gold goes first because it may be lacking; the pills in "own" are known to be there.
  const int64_t own = std::min(count, held(player, item)); // the others are sold to him
  if (!payGold(player, (count - own) * ConfigData::find("shop", item, 1)["price"].whole())) return refuse("元宝不足");
  if (own > 0) pay(player, itemText(item, own));
  return ok(Json::array({teach(player, id, pill->exp * count)}));
}

}  // namespace server
