// The wash of a hero's aptitudes: his attack and defence are drawn anew, and what he has been washed to rises. A free one comes each half hour.
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/player/hero_growth.h"
#include "server/heroes.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kMost = 12, kEvery = 1800;

// With those that have come meanwhile.
Json washes(Player& player) {
  return player.change("washes", [&](Json& record) {
    int64_t count = record["cur_count"].whole(), next = record["next_ts"].whole();
    for (; count < kMost && next <= player.now(); next += kEvery) ++count;
    record.set("cur_count", count);
    record.set("next_ts", next);
  });
}

bool takeFree(Player& player) {
  const int64_t count = washes(player)["cur_count"].whole();
  if (count <= 0) return false;
  if (count >= kMost) player.set("washes", "next_ts", player.now() + kEvery);
  player.set("washes", "cur_count", count - 1);
  return true;
}

int64_t between(const Json& least, const Json& most) { return roll(least.as<int>(), std::max(least.as<int>(), most.as<int>())); }

Json wash(Player& player, int64_t id, int64_t kind) {
  constexpr int64_t kSupreme = 2, kPill = 100, kPrice = 100;
  const Json hero = heroRow(player, id);
  if (!hero) return refuse("没有这名武将");
  const Json known = ConfigData::row("hero", id), now = heroRecord(player, hero);
  const int64_t most = ConfigData::getMostWash(now["h_qua"].as<int>());
  if (most == 0) return refuse("白色武将不可洗髓");
  if (kind == kSupreme && now["wash_inc"].whole() >= most) return refuse("总资质已满，免费洗髓即可重新分配");
  if (kind == kSupreme ? !payGold(player, kPrice) : kind == kPill ? !pay(player, "11020|1") : !takeFree(player)) return refuse("洗髓次数不足");
  const int64_t attack = between(known["h_atk_min_inc"], known["h_atk_max_inc"]), defence = between(known["h_def_min_inc"], known["h_def_max_inc"]);
  const int64_t gain = kind == kSupreme ? roll(3000, 7000) : kind == kPill ? roll(1000, 2000) : roll(0, 1000);   // for gold all cost the same
  const Json washed = player.change("heroes", "h_id", id, [&](Json& row) {
    row.set("h_atk_inc_v", attack);
    row.set("h_def_inc_v", defence);
    row.set("wash_inc", std::min(most, now["wash_inc"].whole() + gain));
  });
  return ok(heroRecord(player, washed), washes(player), kind == kSupreme ? kPrice : 0);
}

const Command replies[] = {
    {"getHeroWashInfo", [](Player& player, const Json&) { return ok(washes(player)); }},
    {"washHero", [](Player& player, const Json& arguments) { return wash(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
};

}  // namespace
}  // namespace server
