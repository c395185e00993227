// The materials workshop: its queues, what they make next, and the people who work for them.
#include "server/commands/buildings/workshop.h"

#include <fmt/format.h>

#include "game/buildings/making.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/purse.h"

namespace server {
namespace {

using Materials::Done, Materials::Idle, Materials::Working;
constexpr int64_t kBought = 100;                           // queues above that position

struct Shop {
  Json people, queues, reserved;
};

int64_t levelOf(const Player& player) { return player.levelOf(BuildingType::METERIALS_WORKSHOP); }

// A queue at work on that from then on.
Json started(Player& player, const Shop& shop, int64_t pos, const Json& plan, int64_t from) {
  const auto busy =
      std::ranges::count_if(shop.queues, [pos](const Json& queue) { return queue["status"].whole() == Working && queue["pos"].whole() != pos; });
  const int queues = static_cast<int>(busy) + 1;
  const int64_t city = shop.people["people"].whole(), state = shop.people["state_people"].whole();
  const int64_t progress = Materials::progressOf(plan["team_type"].as<int>(), {city, state, queues, workshopRate(player)});
  return Json::map({{"pos", pos},
                    {"status", Working},
                    {"team_type", plan["team_type"]},
                    {"out_put", plan["out_put"]},
                    {"pro_begin_ts", from},
                    {"end_ts", from + Materials::secondsFor(progress)},
                    {"progress", 0},
                    {"progress_add", progress},
                    {"state_people", state},
                    {"user_people", city / queues}});
}

void keep(Player& player, const Shop& shop) {
  player.world.set("workshop", Json::map({{"people", shop.people}, {"queues", shop.queues}, {"reserved", shop.reserved}}));
}

// People move in until there are enough.
void grow(Json& people, int64_t now) {
  constexpr int64_t kSecondsForOne = 36;
  const int64_t count = people["people"].whole(), since = people["since"] ? people["since"].whole() : now;
  const int64_t come = std::clamp<int64_t>((now - since) / kSecondsForOne, 0, std::max<int64_t>(0, people["base_people"].whole() - count));
  people.set("people", count + come);
  people.set("since", come > 0 ? since + come * kSecondsForOne : since);
}

// As it is now. What is done waits for him; a queue with a reservation goes on with that meanwhile.
Shop shopOf(Player& player) {
  const Json before = player.world["workshop"];
  Shop now{before["people"], before["queues"], before["reserved"] ? before["reserved"] : Json::array()};
  if (!before) {
    now.people = Json::map({{"people", 3000}, {"last_user_people", 3000}});
    now.queues = Json::array();
  }
  const int64_t enough = 200 + 300 * player.levelOf(BuildingType::PALACE);
  now.people.set("base_people", enough);
  now.people.set("max_people", 2 * enough - 1000);
  grow(now.people, player.now());
  for (int pos = 1; pos <= Materials::kGrades; ++pos)
    if (!rows::find(now.queues, "pos", pos)) now.queues.add(Json::map({{"pos", pos}, {"status", Idle}}));
  for (Json queue : Json(now.queues)) {
    const int64_t pos = queue["pos"].whole();
    queue.set("lock", pos < kBought && pos > levelOf(player));
    while (queue["status"].whole() == Working && queue["end_ts"].whole() <= player.now()) {
      const Json next = rows::find(now.reserved, "pos", pos);
      if (next["status"].whole() == Working) {
        rows::put(now.reserved, "pos", Json::map({{"pos", pos}, {"status", Done}, {"team_type", queue["team_type"]}, {"out_put", queue["out_put"]}}));
        queue = started(player, now, pos, next, queue["end_ts"].whole());
      } else {
        queue.set("status", Done);
      }
    }
    rows::put(now.queues, "pos", queue);
  }
  keep(player, now);
  return now;
}

// As he is told of them: progress is counted by spans of ten minutes, and a queue at work tells of the one that runs.
Json told(const Player& player, const Json& queues) {
  constexpr int64_t kSpan = 600;
  Json all = Json::array();
  for (Json queue : queues) {
    if (queue["status"].whole() == Working) {
      const int64_t begin = queue["pro_begin_ts"].whole(), over = std::max<int64_t>(0, player.now() - begin) / kSpan;
      queue.set("pro_begin_ts", begin + over * kSpan);
      queue.set("progress", queue["progress"].whole() + over * queue["progress_add"].whole());
    }
    all.add(queue);
  }
  return all;
}

Json show(Player& player) {
  const Shop shop = shopOf(player);
  Shop later = shop;                                       // next time he is told what has changed since
  later.people.set("last_user_people", shop.people["people"]);
  later.people.set("last_state_people", shop.people["state_people"]);
  later.people.set("last_pro_num", std::ranges::count_if(shop.queues, [](const Json& queue) { return queue["status"].whole() == Working; }));
  keep(player, later);
  return ok(shop.people, told(player, shop.queues), shop.reserved);
}

// What a blueprint brings, once he has paid for it, or why not.
struct Plan {
  Json row{}, refusal{};
  std::string cost{};
};
Plan planFor(Player& player, int64_t blueprint, int64_t grade, bool half) {
  constexpr int kFirst = 2001, kLast = 2036;
  if (grade < 1 || grade > std::min<int64_t>(levelOf(player), Materials::kGrades)) return {.refusal = refuse("作坊等级不足")};
  const Json need = ConfigData::find("prouduce", grade);
  if (blueprint < kFirst || blueprint > kLast || ConfigData::find("item", blueprint)["qua"] != need["graph_qua"])
    return {.refusal = refuse("请选择图纸")};
  std::string cost = fmt::format("{}|1", blueprint);
  for (const Item& item : Materials::costOf(asInt(grade), half)) cost += fmt::format(",{}|{}", item.id, item.count);
  if (!pay(player, cost)) return {.refusal = tooPoor(player, cost)};
  const Json products = player.world["workshopProducts"].el(grade);
  const Json product = products.el(roll(1, static_cast<int>(products.size())));
  return {.row = Json::map({{"team_type", grade}, {"out_put", product}}), .cost = cost};
}

Json produce(Player& player, int64_t pos, int64_t blueprint, int64_t grade) {
  constexpr int64_t kHalfPrice = 155;
  Shop shop = shopOf(player);
  const Json queue = rows::find(shop.queues, "pos", pos);
  if (!queue || queue["lock"].flag() || queue["status"].whole() != Idle) return refuse("该队列无法生产");
  const Plan plan = planFor(player, blueprint, grade, static_cast<bool>(activityOf(player, kHalfPrice)));
  if (plan.refusal) return plan.refusal;
  rows::put(shop.queues, "pos", started(player, shop, pos, plan.row, player.now()));
  keep(player, shop);
  return ok(plan.cost, told(player, shop.queues), shop.people);
}

Json reserve(Player& player, int64_t pos, int64_t blueprint, int64_t grade) {
  Shop shop = shopOf(player);
  if (rows::find(shop.queues, "pos", pos)["status"].whole() != Working || rows::find(shop.reserved, "pos", pos)) return refuse("该队列无法预定");
  Plan plan = planFor(player, blueprint, grade, false);
  if (plan.refusal) return plan.refusal;
  plan.row.set("pos", pos);
  plan.row.set("status", Working);
  rows::put(shop.reserved, "pos", plan.row);
  keep(player, shop);
  return ok(plan.cost, shop.reserved);
}

Json extend(Player& player) {
  constexpr int64_t kPrices[] = {500, 2000, 10000};
  Shop shop = shopOf(player);
  const auto bought = std::ranges::count_if(shop.queues, [](const Json& queue) { return queue["pos"].whole() > kBought; });
  if (levelOf(player) == 0 || bought >= std::ssize(kPrices)) return refuse("无法扩建");
  if (!payGold(player, kPrices[bought])) return refuse("元宝不足");
  const Json queue = Json::map({{"pos", kBought + bought + 1}, {"status", Idle}, {"lock", false}});
  shop.queues.add(queue);
  keep(player, shop);
  return ok(queue, kPrices[bought]);
}

Json collect(Player& player, int64_t pos) {
  Shop shop = shopOf(player);
  const Json before = rows::find(shop.reserved, "pos", pos), queue = rows::find(shop.queues, "pos", pos);
  const bool isBefore = before["status"].whole() == Done;
  if (!isBefore && queue["status"].whole() != Done) return refuse("没有可领取的材料");
  if (isBefore)
    rows::remove(shop.reserved, "pos", pos);
  else
    rows::put(shop.queues, "pos", Json::map({{"pos", pos}, {"status", Idle}}));
  keep(player, shop);
  const Json made = (isBefore ? before : queue)["out_put"];
  give(player, made);
  return ok(made);
}

Command::Answer inShop(Command::Answer answer) {           // where he has one
  return [answer = std::move(answer)](Player& player, const Json& arguments) {
    return levelOf(player) > 0 ? answer(player, arguments) : refuse("材料作坊尚未建造");
  };
}

const Command replies[] = {
    {"getUserPeopleInfo", inShop([](Player& player, const Json&) { return show(player); })},
    {"doProduce", inShop([](Player& player, const Json& a) { return produce(player, a.el(1).whole(), a.el(2).whole(), a.el(3).whole()); })},
    {"doProduceWait", inShop([](Player& player, const Json& a) { return reserve(player, a.el(1).whole(), a.el(2).whole(), a.el(3).whole()); })},
    {"addProduceTeamByGold", inShop([](Player& player, const Json&) { return extend(player); })},
    {"gainProOutPut", inShop([](Player& player, const Json& arguments) { return collect(player, arguments.el(1).whole()); })},
};

}  // namespace

Json workshopJobs(Player& player) {
  Json jobs = Json::array();
  if (levelOf(player) == 0) return jobs;
  const Shop shop = shopOf(player);
  for (const Json& queue : shop.queues) {
    const Json before = rows::find(shop.reserved, "pos", queue["pos"].whole());
    const bool isDone = before["status"].whole() == Done || queue["status"].whole() == Done;
    if (!isDone && queue["status"].whole() != Working) continue;
    const Json& made = before["status"].whole() == Done ? before : queue;
    const int64_t end = isDone ? player.now() : queue["end_ts"].whole(), begin = queue["pro_begin_ts"].whole();
    jobs.add(Json::map({{"type", ProduceType::MATERIALS},
                        {"pos", queue["pos"]},
                        {"team_type", made["team_type"]},
                        {"out_put", made["out_put"]},
                        {"leftTime", end - player.now()},
                        {"get", isDone ? 1 : 0},
                        {"data", Json::map({{"begin_ts", begin}, {"finish_ts", end}, {"total_time", end - begin}})}}));
  }
  return jobs;
}

}  // namespace server
