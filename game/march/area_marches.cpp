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
// The id comes first and the kind second, the same order in which the push of a removed march
// gives its two numbers, so remove() finds what add() has stored.
Key keyOf(const Json& march) { return {march["bid"].whole(), march["type"].whole()}; }

struct AreaMarch {
  Json row{};

  bool isBack() const { return row["finished"].whole() != 0; }
  Spot home() const { return Spot::of(row["castle_id_atk"]); }
  Spot aim() const { return Spot::of(row["castle_id_def"]); }
  int state() const { return row["atk_state"].as<int>(); }
  std::string lord() const { return row["atk_uname"].text(); }
  bool isWar() const { return row["join_type"].whole() == 1; }
  // The fight divides a march in two: the way out runs from ts_start to ts_battle, the way back
  // from ts_battle to ts_end. lineOf() swaps the two places by the same flag, so places and times
  // must change together.
  int64_t start() const { return row[isBack() ? "ts_battle" : "ts_start"].whole(); }
  int64_t end() const { return row[isBack() ? "ts_end" : "ts_battle"].whole(); }
};

// The ways out and back have the same name, as have those of others between the same castles.
std::string nameOf(const AreaMarch& march) { return fmt::format("march {} {}", march.home().castleId(), march.aim().castleId()); }

bool isShown(const AreaMarch& march) {                     // his own, and city wars against him, are drawn elsewhere
  const Spot own = Spot::of(Uinfo::getCastleId());
  // A war begun by his own state, or a march to his castle with another join_type, is not held
  // back by this.
  const bool isAgainstHim = march.isWar() && march.state() != Uinfo::getUState() && march.aim() == own;
  return march.home() != own && !isAgainstHim;
}

MarchLine lineOf(const AreaMarch& march) {
  const int state = march.state();
  MarchLine line{.color = state == Uinfo::getUState() ? MarchLine::Yellow : MarchLine::Red,
                 .from = march.isBack() ? march.aim() : march.home(),
                 .to = march.isBack() ? march.home() : march.aim(),
                 .start = march.start(),
                 .end = march.end(),
                 .state = state};
  if (state > 0) line.names = {march.lord()};
  return line;
}

// What the server has told is kept in all, near or far, while drawn holds the names of the lines
// now on the map. Several marches can share one name and so one line, which is why lines are put
// and dropped by name and drawn must change along with MarchLines.
class AreaMarches {
 public:
  explicit AreaMarches(Scope& itsLife) : life(itsLife) {
    using namespace EventName;
    life.on(MAP_MOVED, [this](const Json&) { show(); });
    life.on(WORLD_TIME_CLICK, [this](const Json&) { forgetOld(); });
    life.on({POS_MAP, AREA_MAP, PROCESS_ACTIVE, CASTLE_MOVED, MAP_CLOSE}, [this](const Json&) { fetch(); });
    onDecoded(life, AREA_NEW_ARMY_PATH, [this](const Json& march) { add({march}); });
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
      // The old lines are dropped while drawn still knows their names. This waits for the answer,
      // so they stay on the map until the new list is there.
      for (const std::string& name : drawn) MarchLines::drop(name);
      drawn.clear();
      all.clear();
      for (const Json& march : reply.el(2))
        if (AreaMarch{march}.end() > getSvcTime()) all[keyOf(march)] = {march};
      show();
    });
  }

  void show() {
    // Marches between the same two castles pass or fail this test together, so none of them takes
    // away a line that another still needs.
    for (const auto& [key, march] : all)
      if (passesNear(march.row, World::centre()))
        draw(march);
      else
        erase(march);
  }
  void draw(const AreaMarch& march) {
    constexpr size_t kMost = 16;
    const std::string name = nameOf(march);
    // A name that is already drawn keeps its line as it is; add() therefore erases first when a
    // march comes with a new direction or new times.
    if (!isShown(march) || drawn.contains(name) || drawn.size() >= kMost) return;
    drawn.insert(name);
    MarchLines::put(name, lineOf(march));
  }
  void erase(const AreaMarch& march) {
    if (const std::string name = nameOf(march); drawn.erase(name)) MarchLines::drop(name);
  }

  void add(const AreaMarch& march) {
    if (!march.row) return;
    // Stored before the test for nearness, so that show() can draw it once the map has moved
    // towards it.
    all[keyOf(march.row)] = march;
    if (march.end() <= getSvcTime() || !passesNear(march.row, World::centre())) return;
    erase(march);                                          // it may have turned back
    draw(march);
  }
  void remove(const Key& key) {
    // extract() hands over the march itself, because erase() still needs its castles to form the
    // name.
    if (const auto gone = all.extract(key)) {              // others may have waited for room, or march on the same way
      erase(gone.mapped());
      show();
    }
  }
  void forgetOld() {
    // The keys are gathered first, since remove() takes entries out of the map that the loop is
    // walking through.
    std::vector<Key> old;
    for (const auto& [key, march] : all)
      if (march.end() < getSvcTime()) old.push_back(key);
    for (const Key& key : old) remove(key);
  }

  Scope& life;
  std::map<Key, AreaMarch> all;
  std::set<std::string> drawn;
};

// The handlers capture the object, so the scope they are registered with also keeps it alive.
const WorldPart entry{[](const Widget&, Scope& life) { life.keep(std::make_unique<AreaMarches>(life)); }};

}  // namespace

bool passesNear(const Json& march, Point centre) {
  constexpr double kNear = 5;                              // fields
  const Spot from = AreaMarch{march}.home(), to = AreaMarch{march}.aim();
  const double x = to.x - from.x, y = to.y - from.y, length = std::hypot(x, y);
  // The cross product divided by the length is the distance of the centre from the line;
  // multiplying kNear by the length saves the division. From (0,0) to (3,4) the length is 5, and a
  // centre at (10,5) gives |40 - 15| = 25 <= 25, just near enough. Two equal places make no line
  // and count as not near.
  return length > 0 && std::abs(y * (centre.x - from.x) - x * (centre.y - from.y)) <= kNear * length;
}
