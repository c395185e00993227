#include "game/ui/count_steps.h"

#include "game/ui/touch.h"

CountSteps::CountSteps(const Widget& ui, Fn told) : label(ui["lbl_count"]), changed(std::move(told)) {
  constexpr std::pair<const char*, int> kSteps[] = {{"btn_less10", -10}, {"btn_less", -1}, {"btn_more", 1}, {"btn_more10", 10}};
  for (const auto& [button, by] : kSteps) onHold(ui[button], [this, by] { step(by); });
}

void CountSteps::start(int64_t most, int64_t first) {
  limit = most;
  now = first;
  label.text(std::to_string(now));
}

void CountSteps::step(int64_t by) {
  if (limit <= 0) return;
  now = std::clamp<int64_t>(now + by, 1, limit);
  label.text(std::to_string(now));
  if (changed) changed();
}
