#include "game/heroes/hero_order.h"

#include <algorithm>
#include <array>

#include "game/core/texts.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "game/ui/menu.h"

namespace {

struct Worth {
  int id;
  int64_t quality, level, aptitude;
};
Worth worthOf(int id) {
  const Hero hero = HeroOperate::getHeroByHid(id);
  return {id, hero.quality(), hero.level(), ConfigData::std_getHeroInc(hero.row).base};
}

struct Order {
  const char* title;
  std::array<int64_t Worth::*, 3> by;                      // the greatest first; then the smallest id
};
constexpr Order kOrders[] = {{"品质优先", {&Worth::quality, &Worth::level, &Worth::aptitude}},
                             {"资质优先", {&Worth::aptitude, &Worth::quality, &Worth::level}},
                             {"等级优先", {&Worth::level, &Worth::quality, &Worth::aptitude}}};

}  // namespace

HeroOrder::HeroOrder(Scope& opening, const Widget& widget, Fn whenChanged) : shown(opening), button(widget), changed(std::move(whenChanged)) {
  button.onTap([this] { choose(); });
  draw(false);
}

std::vector<int> HeroOrder::sorted(const std::vector<int>& heroes) const {
  std::vector<Worth> all;
  for (const int hero : heroes) all.push_back(worthOf(hero));
  std::ranges::sort(all, [by = kOrders[line - 1].by](const Worth& one, const Worth& other) {
    for (const auto value : by)
      if (one.*value != other.*value) return one.*value > other.*value;
    return one.id < other.id;
  });
  std::vector<int> ids;
  for (const Worth& hero : all) ids.push_back(hero.id);
  return ids;
}

void HeroOrder::choose() {
  std::vector<std::string> lines;
  for (const Order& order : kOrders) lines.emplace_back(order.title);
  draw(true);
  const auto take = [this](int chosen) {
    if (std::exchange(line, chosen) == chosen) return;
    draw(false);
    changed();
  };
  openMenu(shown, button, {.lines = lines, .chosen = line, .take = take, .gone = [this] { draw(false); }});
}

void HeroOrder::draw(bool isOpen) const {
  button["lbl_sort"].text(tr(kOrders[line - 1].title));
  button["img_sort"].picture(isOpen ? "look/arrow-down.png" : "look/arrow-up.png");
}
