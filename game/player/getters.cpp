/*
 * Holds the register of getters, which modules fill through Getters objects and others search by
 * type. At START each getter's events are tied to a refetch of its type. Answers then pass through
 * take() and refusals through refuse().
 */
#include "game/player/getters.h"

#include <deque>

#include "game/core/session.h"
#include "game/player/kept.h"

namespace {

// A deque, because entering more at the end leaves references to the older getters valid;
// getterOf() and the callbacks hold such references. Being local, it exists before the first
// module enters anything.
std::deque<Getter>& all() {
  static std::deque<Getter> getters;                       // modules enter them before main() starts
  return getters;
}

const Loads entry{Loads::START, [] {
                    for (const Getter& getter : all())
                      for (const Event event : getter.after) session().on(event, [&getter](const Json&) { refetch(session(), {getter.type}); });
                  }};

}  // namespace

Getters::Getters(std::initializer_list<Getter> own) { all().insert(all().end(), own); }

void Getter::take(const Reply& reply, const Json& of) const {
  // A store function takes over completely, so whole has no effect beside it.
  if (store) return store(reply, of);
  changing(type) = whole ? reply : reply.el(2);
}
void Getter::refuse() const {
  if (emptied) changing(type) = {};
  if (refused) refused();
}

const Getter* getterOf(InfoType::Id type) {
  const auto found = std::ranges::find(all(), type, &Getter::type);
  return found == all().end() ? nullptr : &*found;
}

Request openly(InfoType::Id type) {
  // The type must have been entered with a question, as neither is checked here.
  const Getter& getter = *getterOf(type);
  return getter.question({}).tell(Tell::Window).store([&getter](const Reply& reply) { getter.take(reply, {}); });
}

std::vector<Info> partsOf(const Info& info) {
  // A wanted part in info.of, or a type without parts, gives the info back as the only element.
  const Getter* const getter = getterOf(info.type);
  return getter && !getter->parts.empty() && !info.of ? getter->parts : std::vector{info};
}

Json byHero(const Json& records, std::string_view field) {
  std::map<std::string, Json> lists;
  for (const Json& record : records) lists[record[field].text()].add(record);
  Json heroes = Json::map();
  for (auto& [hero, list] : lists) heroes.set(hero, std::move(list));
  return heroes;
}
