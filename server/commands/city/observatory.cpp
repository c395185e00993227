// The observatory gathers star dust, hour by hour, until its store is full or it has been enough for a day.
#include "game/config/ids.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int kDust = 902;

Json begun(const Player& player) {                         // where one has just been built
  return Json::map({{"observatory_output_interval", 3600},
                    {"observatory_last", player.now()},
                    {"observatory_daily_reset", nextHour(player.now(), 0)},
                    {"observatory_output_store_upper_bound", 5}});
}

// Each day counts anew. Where it was enough for the last one, the next portion begins with the day.
void beginDay(Player& player, Json& now) {
  const int64_t day = now["observatory_daily_reset"].whole(), had = now["observatory_store"].whole() + now["observatory_daily"].whole();
  if (day > player.now()) return;
  if (had >= now["observatory_output_daily_upper_bound"].whole()) now.set("observatory_last", std::max(day, now["observatory_last"].whole()));
  now.set("observatory_daily", 0);
  now.set("observatory_daily_reset", nextHour(player.now(), 0));
}

Json gather(Player& player) {
  constexpr int64_t kFirst = 7;                            // portions a day, and one more at each second level
  const int64_t level = player.levelOf(BuildingType::HEROSTAR);
  if (level == 0) return {};
  return player.change("getObservatoryInfo", [&](Json& now) {
    if (!now) now = begun(player);
    now.set("observatory_output_daily_upper_bound", kFirst + level / 2);
    beginDay(player, now);
    const auto number = [&](const char* field) { return now[field].whole(); };
    const int64_t stored = number("observatory_store"), interval = std::max<int64_t>(1, number("observatory_output_interval"));
    const int64_t room =
        std::min(number("observatory_output_store_upper_bound"), number("observatory_output_daily_upper_bound") - number("observatory_daily")) -
        stored;
    const int64_t added = std::clamp<int64_t>((player.now() - number("observatory_last")) / interval, 0, std::max<int64_t>(room, 0));
    now.set("observatory_store", stored + added);
    now.set("observatory_last", number("observatory_last") + added * interval);
  });
}

Json collect(Player& player) {
  constexpr int64_t kPortion = 10;
  const Json before = gather(player);
  const int64_t stored = before["observatory_store"].whole(), taken = before["observatory_daily"].whole();
  if (stored < 1) return refuse("没有可收取的星尘");
  const int64_t times = taken % 4 == 3 ? 2 : 1, count = kPortion * times;
  player.change("getObservatoryInfo", [&](Json& now) {
    if (stored == now["observatory_output_store_upper_bound"].whole()) now.set("observatory_last", player.now());
    now.set("observatory_store", stored - 1);
    now.set("observatory_daily", taken + 1);
  });
  return ok(Json::map({{"crit", times}, {"output", give(player, itemText(kDust, count))}}));
}

const Command replies[] = {
    {"getObservatoryInfo",
     [](Player& player, const Json&) {
       const Json now = gather(player);
       return now ? ok(now) : refuse("观星台尚未开放");
     }},
    {"gainObservatoryOutput", [](Player& player, const Json&) { return collect(player); }},
};

}  // namespace
}  // namespace server
