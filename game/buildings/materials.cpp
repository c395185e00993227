#include "game/buildings/materials.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"

namespace {

struct State {
  Scope& session;
  Materials::News now{};
};
SessionState<State> my;

Json reservation(int64_t pos, Materials::Status status) {
  const Json row = rows::find(my->now.reserved, "pos", pos);
  return Materials::Queue{row}.status() == status ? row : Json();
}

}  // namespace

void Materials::fetch(Scope& scope) {
  ask(scope, Request("getUserPeopleInfo").wait(Wait::Box).store([](const Reply& reply) { take({reply.el(2), reply.el(3), reply.el(4)}); }));
}

void Materials::take(const News& news) {
  for (const auto part : {&News::people, &News::queues, &News::reserved})
    if (news.*part) my->now.*part = news.*part;
  EventCenter::dispatchEvent(EventName::MATERIALS_CHANGED);
}
void Materials::addQueue(const Json& queue) {
  Json all = my->now.queues;
  rows::put(all, "pos", queue);
  take({.queues = all});
}
void Materials::forget() { my->now = {}; }

Materials::People Materials::people() { return {my->now.people}; }

Json Materials::queues() {
  Json all = Json::array();
  for (const Json& queue : my->now.queues) {               // what it had made before a reserved production began still lies there
    const Json before = reservation(Queue{queue}.pos(), Done);
    all.add(before ? before : queue);
  }
  return all;
}
Json Materials::reservedAt(int64_t pos) { return reservation(pos, Working); }
int Materials::working() {
  return static_cast<int>(std::ranges::count_if(queues(), [](const Json& queue) { return Queue{queue}.status() == Working; }));
}

Item Materials::productOf(const Json& queue) {
  const Items made = getRewardTable(queue["out_put"]);
  return made.empty() ? Item() : made.front();
}

const char* Materials::gradeName(int grade) {
  constexpr const char* kNames[kGrades] = {"绿色", "金色", "红色", "紫色"};
  return kNames[std::clamp(grade, 1, kGrades) - 1];
}

Items Materials::costOf(int grade, bool half) {
  Items cost = getRewardTable(ConfigData::row("prouduce", grade)["product_need"]);
  for (Item& item : cost) item.count /= half ? 2 : 1;
  return cost;
}
int64_t Materials::blueprintQuality(int grade) { return ConfigData::row("prouduce", grade)["graph_qua"].whole(); }

// In this order: what comes of it is rounded down.
int64_t Materials::progressOf(int grade, const Workers& who) {
  struct Pace {
    double unskilled, each;                                // people that are always there, and what one of them does
  };
  constexpr Pace kPaces[kGrades] = {{3000, 0.000004}, {5000, 0.00000153}, {6000, 0.000001}, {6000, 0.0000004}};
  const auto [unskilled, each] = kPaces[std::clamp(grade, 1, kGrades) - 1];
  const double people = static_cast<double>(who.state) + static_cast<double>(who.city) / std::max(1, who.queues) + unskilled;
  return std::llround(std::clamp(std::floor(people * each * 10000), 1.0, 10000.0) * (1 + who.faster));
}
int64_t Materials::secondsFor(int64_t progress) { return progress > 0 ? (6'000'000 + progress / 2) / progress : 0; }
