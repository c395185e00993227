/*
 * Reckons what a material of a grade costs, how fast the workers make it and how long that takes.
 */
#include "game/buildings/making.h"

#include "game/config/config_data.h"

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
  // With 930 people of the city in 3 queues, 200 of the state and grade 1, people is 3510, which
  // gives 140.4, so 140; 15 percent faster makes it 161. The limit applies before the bonus, so
  // the result can exceed 10000.
  return std::llround(std::clamp(std::floor(people * each * 10000), 1.0, 10000.0) * (1 + who.faster));
}
// Adding half the divisor rounds to the nearest second: 161 gives 37267. No progress gives 0
// instead of a division by zero.
int64_t Materials::secondsFor(int64_t progress) { return progress > 0 ? (6'000'000 + progress / 2) / progress : 0; }
