/*
 * Asks the server for kinds of player state again and sees to it that one request at a time runs
 * for each kind and part. refetch splits what is wanted into rows that run side by side,
 * fetchInTurn walks one row, and the two fetch functions share or queue the requests. The state of
 * each is kept with the session, so callers from different screens meet in the same entry. The
 * getter stores the answer.
 */
#include "game/player/refetch.h"

#include <map>

#include "game/core/session.h"
#include "game/player/getters.h"

namespace {

using Ended = std::function<void(bool ok)>;

// What is under way for one kind. Whoever comes in a later update may know of a change that the answer doesn't: he waits for the next one.
struct Fetching {
  // Two callers in one update share a request. A third, coming in a later update while it runs,
  // goes into waiting and gets the request after it.
  bool running = false, isNew = false;                     // isNew: asked in this update
  std::vector<Ended> callers{}, waiting{};
};
struct State {
  Scope& session;
  std::map<std::string, Fetching> all{};
};
SessionState<State> my;

void fetch(const Getter& getter, const Json& of, Fetching& state) {
  state.running = state.isNew = true;
  state.callers = std::exchange(state.waiting, {});
  // From the next update on, newcomers can no longer join this request.
  my->session.after(0, [&state] { state.isNew = false; });
  const auto ended = [&getter, of, &state](bool ok) {
    // The list is taken out first, because the next fetch fills state.callers anew.
    const std::vector<Ended> callers = std::exchange(state.callers, {});
    state.running = false;
    // The next request starts before the callers are told, so one that asks again from its
    // callback joins it or waits behind it and can't start a second one beside it.
    if (!state.waiting.empty()) fetch(getter, of, state);
    for (const Ended& caller : callers) caller(ok);
  };
  Request request = getter.question(of);
  if (getter.refused || getter.emptied) request.refused([&getter](const Reply&) { getter.refuse(); });
  ask(my->session, request.ended(ended), [&getter, of](const Reply& reply) { getter.take(reply, of); });
}

void fetch(const Info& info, Ended ended) {
  const Getter* const getter = getterOf(info.type);
  const bool isAsked = getter && getter->question;         // some only come by themselves
  // Nothing to ask counts as success, so a row goes on past such a kind.
  if (!isAsked || (getter->needed && !getter->needed())) return ended(true);
  // Type and part make the key, so two heroes' equipment is fetched independently. References into
  // a std::map survive later insertions, which the callbacks holding this one rely on.
  Fetching& state = my->all[fmt::format("{} {}", info.type.name, info.of ? info.of.write() : "")];
  (state.running && state.isNew ? state.callers : state.waiting).push_back(std::move(ended));
  // When nothing runs, the caller has just been put into waiting, and fetch moves it over to
  // callers.
  if (!state.running) fetch(*getter, info.of, state);
}

void fetchInTurn(std::vector<Info> parts, Ended ended) {
  // Reaching the end means that each part went well. The first failure ends the row and the parts
  // behind it are not asked for.
  if (parts.empty()) return ended(true);
  const Info first = parts.front();
  parts.erase(parts.begin());
  fetch(first, [parts = std::move(parts), ended = std::move(ended)](bool ok) {
    if (ok)
      fetchInTurn(parts, ended);
    else
      ended(false);
  });
}

}  // namespace

void refetch(Scope& scope, std::initializer_list<Info> infos, std::function<void(bool ok)> then) {
  std::vector<std::vector<Info>> all;                      // side by side, each row in turn
  for (const Info& info : infos) {
    const Getter* const getter = getterOf(info.type);
    std::vector<Info> parts = partsOf(info);
    if (getter && getter->inTurn)
      all.push_back(std::move(parts));
    else
      for (Info& part : parts) all.push_back({std::move(part)});
  }
  const auto told = scope.guard([then = std::move(then)](bool ok) {
    if (then) then(ok);
  });
  // The rows share one counter and one result. With three rows of which one fails, the others
  // still finish, and then is told false once, after the last.
  const auto ended = [left = std::make_shared<size_t>(all.size()), fine = std::make_shared<bool>(true), told](bool ok) {
    *fine = *fine && ok;
    if (--*left == 0) told(*fine);
  };
  for (std::vector<Info>& row : all) fetchInTurn(std::move(row), ended);
}
