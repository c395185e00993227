/*
 * Keeps the questions that were sent until their answers come, in the order of asking. nextIndex
 * numbers them, and add stores them and shows the player the wait; reply and error find them by
 * number, take them off the list and call answered. overdue measures how long the oldest has
 * waited, and clear answers all that are left with nothing when the line closes. A stored call
 * must have an answered, which is called unchecked.
 */
#include "game/net/rpc.h"

#include <list>

#include "engine/log.h"
#include "engine/time.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

constexpr double kPatience = 72, kUnnoticed = 2;           // seconds until the line counts as dead; until the player sees that we wait
constexpr int kMostIndex = 1000;
constexpr size_t kShown = 200;                             // bytes of a broken text
constexpr int kClosed = -3;

struct Asked {
  int index;
  Call call;
  // left shrinks only while the question is the oldest; since is the moment of asking, for the
  // traffic watcher.
  double left = kPatience, since = Time::steady();
  Scope waits{};                                           // the touches held and the waiting box
};
struct State {
  std::list<Asked> asked{};
  int index = 0;
  bool reported = false;
};
AppState<State> my;

// The timer keeps a reference to the question, so it must already stand in the list, whose
// elements don't move.
void wait(Asked& asked) {
  if (asked.call.wait == Wait::Block) asked.waits.keep(holdTouches({}, ZORDER::NET_BLOCK));
  if (asked.call.wait != Wait::Quiet) asked.waits.after(kUnnoticed, [&asked] { asked.waits.keep(showLoading(tr("正在请求网络，请稍候..."))); });
}

void report(std::string_view what) {                       // once a connection
  if (!std::exchange(my->reported, true)) Errors::handle("Rpc", what, Errors::Harm::Slight);
}

// Answers are expected in order, but one out of turn is only reported: with 5 and 6 open, an
// answer to 6 is still delivered and 5 stays. The question is gone before its callback runs, so
// the callback may ask again or close the line.
std::optional<Call> take(int index) {
  auto& all = my->asked;
  const auto found = std::ranges::find(all, index, &Asked::index);
  if (found == all.end()) {
    report(fmt::format("can't find req of index[{}], firstReq={}", index, all.empty() ? "nil" : all.front().call.name));
    return {};
  }
  if (found != all.begin()) report(fmt::format("request index wrong, indexReq={}, firstReq={}", found->call.name, all.front().call.name));
  Call call = std::move(found->call);
  all.erase(found);
  return call;
}

// When a closed server opens: some send that time, others the seconds until then.
int64_t opening(int64_t value) {
  constexpr int64_t kLongest = 1'000'000'000;              // seconds, more than any rest; 1970 was longer ago
  // 3600 means an hour from now, while 1'700'000'000 is taken as the time itself.
  return value < kLongest ? plus(getSvcTime(), value) : value;
}

}  // namespace

void Rpc::alert(const std::string& title, std::string_view text) {
  yesno(session(), {.title = title, .text = {RTE(text)}, .no = nullptr, .by = Asks::Alert}, {});
}

// Runs from 1 to 1000 and then starts at 1 again, never giving 0. clear doesn't reset it.
int Rpc::nextIndex() { return my->index = my->index % kMostIndex + 1; }

void Rpc::add(int index, Call call) { wait(my->asked.emplace_back(index, std::move(call))); }

void Rpc::reply(int index, std::string_view text, bool secret) {
  const std::optional<Call> call = take(index);
  // Without the question nobody knows whether the text is secret, so only its size is shown.
  if (!call) return alert(tr("RPC-解码错误"), tr("无法找到对应的callback, index={1}, msg={2}", {index, fmt::format("{} bytes", text.size())}));
  // An empty text is a good answer without content, not a broken one.
  const Reply reply = text.empty() ? Json::array() : Json::parse(text);
  // The reply lives only during the call; the callback must copy what it keeps.
  if (reply) return call->answered(&reply);
  const std::string_view shown = secret || call->secret ? std::string_view() : text.substr(0, kShown);
  Log::info("Server response error: {}: {}", call->name, shown);
  alert(tr("服务器错误"), fmt::format("{}{}", tr("服务器响应数据格式并非json: "), shown));
  call->answered(nullptr);
}

void Rpc::error(int index, std::string_view text) {
  const std::optional<Call> call = take(index);
  const Json error = Json::parse(text);
  // An error of [-3, {"value": 3600}] opens the notice with the server time in an hour. Others
  // show the start of their text.
  if (error.el(1).whole() == kClosed)
    openDialog("UpdateNotice", Json::array({opening(error.el(2)["value"].whole())}));
  else
    alert(tr("服务器错误"), text.substr(0, kShown));
  if (call) call->answered(nullptr);
}

void Rpc::describe(Traffic::Frame& answer) {
  const auto asked = std::ranges::find(my->asked, answer.index, &Asked::index);
  // An answer that belongs to no known question counts as secret.
  answer.secret = asked == my->asked.end() || asked->call.secret;
  if (asked == my->asked.end()) return;
  answer.name = asked->call.name;
  answer.seconds = Time::steady() - asked->since;
}

// At 3 seconds a call, the oldest question is late at the 24th, as 72 / 3 = 24. The next one
// starts with its full patience when it gets to the front. An empty result means that nothing is
// late.
std::string Rpc::overdue(double seconds) {
  if (my->asked.empty()) return {};
  Asked& oldest = my->asked.front();
  oldest.left -= seconds;
  return oldest.left > 0 ? "" : oldest.call.name;
}

void Rpc::clear() {
  my->reported = false;
  std::list<Asked> gone;
  // Moved out first, so a callback can ask anew without changing the list that is being walked.
  // Each wait ends before its callback, and the guard lets the rest hear of it if one throws.
  gone.swap(my->asked);
  for (Asked& asked : gone) {
    asked.waits.end();
    Errors::guarded(asked.call.name, [&] { asked.call.answered(nullptr); }, Errors::Harm::Passing);
  }
}
