#include "game/buildings/output.h"

#include <algorithm>
#include <cmath>

namespace {

using Amounts = std::array<double, 4>;

struct Source {
  const char *field, *name;
  enum { Always, Territory, IfAny, Never } listed;         // those that are never listed count all the same
  double part = 1;                                         // its numbers are such parts of the base; 0: plain amounts
};
constexpr Source kSources[] = {{"tech_buf", "科技加成", Source::Always},          {"svc_buf", "季节加成", Source::Always},
                               {"act_buf", "活动加成", Source::Always},           {"vip_buf", "VIP加成", Source::Never},
                               {"user_buf", "用户加成", Source::Never},           {"other_buf", "其他加成", Source::Always},
                               {"new_inner_buff", "领土加成", Source::Territory}, {"talent_buf", "内政官加成", Source::Always, 10000},
                               {"improve_buf", "改良加成", Source::IfAny, 0}};

Amounts read(const Json& sources, const char* field) {
  Amounts amounts{};
  for (const Json& some : sources)                         // the last one that knows it counts
    if (const Json all = some[field])
      for (size_t i = 0; i < amounts.size(); ++i) amounts[i] = all[std::to_string(i + 1)].real();
  return amounts;
}

std::array<int64_t, 4> whole(const Amounts& amounts) {
  std::array<int64_t, 4> all{};
  std::ranges::transform(amounts, all.begin(), [](double amount) { return Json(std::floor(amount)).whole(); });
  return all;
}

}  // namespace

std::vector<OutputRow> outputRows(const Json& sources, bool territory) {
  const Amounts base = read(sources, "base");
  Amounts rates{1, 1, 1, 1}, more{}, total{};
  std::vector<OutputRow> rows{{"基础产量", OutputRow::Base, whole(base)}};
  for (const Source& source : kSources) {
    Amounts amounts = read(sources, source.field);
    for (size_t i = 0; i < amounts.size(); ++i) {
      if (source.part == 0) {
        more[i] += amounts[i];
        continue;
      }
      const double rate = amounts[i] / source.part;
      rates[i] += rate;
      amounts[i] = base[i] * rate;
    }
    const bool isAny = std::ranges::any_of(amounts, [](double amount) { return amount > 0; });
    const bool isListed =
        source.listed == Source::Always || (source.listed == Source::Territory && territory) || (source.listed == Source::IfAny && isAny);
    if (isListed) rows.push_back({source.name, source.part > 1 ? OutputRow::Hired : OutputRow::Bonus, whole(amounts)});
  }
  for (size_t i = 0; i < total.size(); ++i) total[i] = rates[i] * base[i] + more[i];
  rows.push_back({"总产量", OutputRow::Total, whole(total)});
  return rows;
}
