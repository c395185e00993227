#include "game/heroes/gazing.h"

#include "game/config/config_data.h"

void Gazing::begin(const Json& places, int64_t held) {
  sky = places;
  dust = held;
  state = Still;
}

void Gazing::tap(int place) {
  if (state != Still || !lit(place)) return;
  if (!enoughFor(place)) return orders.tell("星尘数量不足");
  state = Once;
  orders.ask(place);
}

void Gazing::turn() {
  if (state == Row) state = Ending;
  if (state != Still) return;
  if (lit(kPlaces) && enoughFor(kPlaces)) return orders.tell("最高阶点亮成功");
  state = Row;
  next();
}

void Gazing::arrived(const Json& places, int64_t held) {
  sky = places;
  dust = held;
  if (state == Row && lit(kPlaces)) state = Ending;        // that is what he wanted
}

void Gazing::next() {
  const int place = highest();
  if (state != Row || !place) {
    state = Still;
    return;
  }
  if (enoughFor(place)) return orders.ask(place);
  state = Still;
  orders.tell("星尘数量不足");
}

int Gazing::highest() const {
  int place = kPlaces;
  while (place > 0 && !lit(place)) --place;
  return place;
}

bool Gazing::enoughFor(int place) const { return dust >= ConfigData::row("hero_star_stargaze", place)["consume"].whole(); }
