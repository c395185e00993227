#include "game/mail/report_cache.h"

#include "game/core/session.h"

namespace {

struct Kind {
  const char *own, *shared;
};
constexpr Kind kKinds[] = {{"getBattleReportDetail2", "getSharedBattleReportDetail2"},
                           {"getResReportDetail", "getSharedResReportDetail"},
                           {"getSpyMailDetails", "getSharedSpyMailDetails"}};

struct Read {
  std::string key{};
  Reply reply{};
};
struct State {
  Scope& session;
  std::vector<Read> reports{};                             // the oldest first
};
SessionState<State> my;

void keep(const std::string& key, const Reply& reply) {
  constexpr size_t kMost = 10;
  my->reports.push_back({key, reply});
  if (my->reports.size() > kMost) my->reports.erase(my->reports.begin());
}

}  // namespace

void getReport(Scope& scope, Report report, int64_t mail, const Json& share, OnReply done, Fn refused) {
  const Kind& kind = kKinds[static_cast<size_t>(report)];
  const Request request = share ? Request(kind.shared, mail, share) : Request(kind.own, mail);
  const std::string key = fmt::format("{} {} {}", request.name(), mail, share.write());
  if (const auto known = std::ranges::find(my->reports, key, &Read::key); known != my->reports.end()) return done(known->reply);
  ask(scope, Request(request).store([key](const Reply& reply) { keep(key, reply); }).ended([refused = std::move(refused)](bool ok) {
    if (!ok && refused) refused();
  }),
      std::move(done));
}
