// What the server says for features that are still to be built. Whoever builds one takes its lines away.
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/ui/not_built.h"

namespace {

constexpr std::pair<Event, const char*> kToCome[] = {{EventName::REDSPOT_UPDATE, "ActivityList"}};

const Loads listening{Loads::START, [] {
                        for (const auto& row : kToCome) session().on(row.first, [&row](const Json&) { notBuilt(row.second); });
                      }};

}  // namespace
