// Other players on their way through the area of the player's castle, as far as they come near the view.
#include "game/march/area_marches.h"

#include <cmath>
#include <map>
#include <set>

#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/march/lines.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/world/world.h"

namespace {

using Key = std::pair<int64_t, int64_t>;                   // its id and its kind
Key keyOf(const Json& march) { return {march["bid"].whole(), march["type"].whole()}; }
int64_t endOf(const Json& march) { return march[march["finished"].whole() == 0 ? "ts_battle" : "ts_end"].whole(); }

// The ways out and back have the same name, as have those of others between the same castles.
std::string nameOf(const Json& march) { return fmt::format("march {} {}", march["castle_id_atk"].whole(), march["castle_id_def"].whole()); }

bool isShown(const Json& march) {                          // his own, and city wars against him, are drawn elsewhere
  const Spot own = Spot::of(Uinfo::getCastleId());
  const bool isWar = march["join_type"].whole() == 1 && march["atk_state"].whole() != Uinfo::getUState();
  return Spot::of(march["castle_id_atk"]) != own && !(isWar && Spot::of(march["castle_id_def"]) == own);
}

MarchLine lineOf(const Json& march) {
  const Spot home = Spot::of(march["castle_id_atk"]), aim = Spot::of(march["castle_id_def"]);
  const int state = march["atk_state"].as<int>();
  const bool isBack = march["finished"].whole() != 0;
  MarchLine line{.color = state == Uinfo::getUState() ? MarchLine::Yellow : MarchLine::Red,
                 .from = isBack ? aim : home,
                 .to = isBack ? home : aim,
                 .start = march[isBack ? "ts_battle" : "ts_start"].whole(),
                 .end = endOf(march),
                 .state = state};
  if (state > 0) line.names = {march["atk_uname"].text()};
  return line;
}

class AreaMarches {
 public:
  explicit AreaMarches(Scope& itsLife) : life(itsLife) {
    using namespace EventName;
    life.on(MAP_MOVED, [this](const Json&) { show(); });
    life.on(WORLD_TIME_CLICK, [this](const Json&) { forgetOld(); });
    life.on({POS_MAP, AREA_MAP, PROCESS_ACTIVE, CASTLE_MOVED, MAP_CLOSE}, [this](const Json&) { fetch(); });
    onDecoded(life, AREA_NEW_ARMY_PATH, [this](const Json& march) { add(march); });
    onDecoded(life, AREA_REMOVE_ARMY_PATH, [this](const Json& gone) {
      const std::vector<int64_t> ids = numbers(gone.text());
      if (ids.size() == 2) remove({ids[0], ids[1]});
    });
    fetch();
  }

 private:
  void fetch() {
    const int area = Spot::of(Uinfo::getCastleId()).area();
    Request request("getAllMarchInWorldPos", area);
    request.wait(Wait::Quiet).tell(Tell::Window, "未知错误，无法获取当前区域军事行动信息").once();
    ask(life, request, [this](const Reply& reply) {
      for (const std::string& name : drawn) MarchLines::drop(name);
      drawn.clear();
      all.clear();
      for (const Json& march : reply.el(2))
        if (endOf(march) > getSvcTime()) all[keyOf(march)] = march;
      show();
    });
  }

  void show() {
    for (const auto& [key, march] : all)
      if (passesNear(march, World::centre()))
        draw(march);
      else
        erase(march);
  }
  void draw(const Json& march) {
    constexpr size_t kMost = 16;
    const std::string name = nameOf(march);
    if (!isShown(march) || drawn.contains(name) || drawn.size() >= kMost) return;
    drawn.insert(name);
    MarchLines::put(name, lineOf(march));
  }
  void erase(const Json& march) {
    if (const std::string name = nameOf(march); drawn.erase(name)) MarchLines::drop(name);
  }

  void add(const Json& march) {
    if (!march) return;
    all[keyOf(march)] = march;
    if (endOf(march) <= getSvcTime() || !passesNear(march, World::centre())) return;
    erase(march);                                          // it may have turned back
    draw(march);
  }
  void remove(const Key& key) {
    if (const auto gone = all.extract(key)) {              // others may have waited for room, or march on the same way
      erase(gone.mapped());
      show();
    }
  }
  void forgetOld() {
    std::vector<Key> old;
    for (const auto& [key, march] : all)
      if (endOf(march) < getSvcTime()) old.push_back(key);
    for (const Key& key : old) remove(key);
  }

  Scope& life;
  std::map<Key, Json> all;
  std::set<std::string> drawn;
};

const WorldPart entry{[](const Widget&, Scope& life) { life.keep(std::make_unique<AreaMarches>(life)); }};

}  // namespace

bool passesNear(const Json& march, Point centre) {
  constexpr double kNear = 5;                              // fields
  const Spot from = Spot::of(march["castle_id_atk"]), to = Spot::of(march["castle_id_def"]);
  const double x = to.x - from.x, y = to.y - from.y, length = std::hypot(x, y);
  return length > 0 && std::abs(y * (centre.x - from.x) - x * (centre.y - from.y)) <= kNear * length;
}
