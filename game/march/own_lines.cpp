// The player's own marches on the map, and those against his castle, which also lights up the edges of the screen.
#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/heroes/marches.h"
#include "game/march/lines.h"
#include "game/player/lord.h"
#include "game/world/world.h"

namespace {

// Remembers the names of the lines it has put on the map, since that is how they are taken off
// again. Every change redraws all of them, nothing is compared.
class OwnLines {
 public:
  void draw() {
    // Names are counted from 0 again on each drawing, so the old lines must go before new ones
    // take the same names.
    for (const std::string& name : drawn) MarchLines::drop(name);
    drawn.clear();
    for (const March& march : marches())
      if (march.leg)
        put({.from = march.leg->from,
             .to = march.leg->to,
             .start = march.leg->start,
             .end = march.leg->end,
             .state = Uinfo::getUState(),
             .names = namesOf(march)});
    for (const March::Leg& attack : attacks()) put({.color = MarchLine::Red, .from = attack.from, .to = attack.to});
  }

 private:
  static std::vector<std::string> namesOf(const March& march) {
    std::vector<std::string> all;
    for (const int hero : march.heroes) all.push_back(ConfigData::getHeroName(hero));
    return all;
  }
  // The number is the size before the name is added: the first line is "own march 0", the next
  // "own march 1". Marches and attacks share the count.
  void put(const MarchLine& line) { MarchLines::put(drawn.emplace_back(fmt::format("own march {}", drawn.size())), line); }

  std::vector<std::string> drawn;
};

const WorldPart entry{[](const Widget&, Scope& life) {
  // The listener holds the shared pointer and so keeps the object alive; the first draw() shows
  // marches that were there before any change.
  const auto lines = std::make_shared<OwnLines>();
  life.on(EventName::MARCHES_CHANGED, [lines](const Json&) { lines->draw(); });
  lines->draw();
}};

}  // namespace
