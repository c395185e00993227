/*
 * Stores each kind of state by name and counts its changes. Many changes in one update lead to a
 * single INFO_CHANGED.
 */
#include "game/player/kept.h"

#include <set>

#include "game/core/session.h"
#include "game/player/player_events.h"

namespace {

struct State {
  Scope& session;
  // The keys only view the names, which must therefore outlive the session, as those of the
  // constants do.
  std::unordered_map<std::string_view, Json> infos{};
  std::set<std::string_view> changed{};                    // in this update
  std::unordered_map<std::string_view, int64_t> changes{};
};
SessionState<State> my;

// Kinds that one hero has and all heroes have are kept together.
InfoType::Id placeOf(InfoType::Id type) {
  if (type == InfoType::AllEQUIP) return InfoType::EQUIP;
  if (type == InfoType::ALLHEROSEASONTREASURE) return InfoType::HEROSEASONTREASURE;
  if (type == InfoType::ALL_HERO_BOOKS) return InfoType::HERO_BOOK;
  return type;
}

}  // namespace

const Json& kept(InfoType::Id type) { return my->infos[placeOf(type).name]; }

int64_t changesOf(InfoType::Id type) { return my->changes[placeOf(type).name]; }

Json& changing(InfoType::Id type) {
  const std::string_view place = placeOf(type).name;
  // Counted at the call, so a reference kept for later would change the record unnoticed.
  ++my->changes[place];
  if (my->changed.insert(place).second)
    my->session.after(0, [place] {
      // Erased before the dispatch, so that a change made by a listener is announced in its turn.
      my->changed.erase(place);
      EventCenter::dispatchEvent(EventName::INFO_CHANGED, place);
    });
  return my->infos[place];
}
