/*
 * Posts requests to the web back-end and keeps the player informed while they run. Each request
 * goes through post(), which may block touches, shows a loading sign after a delay, and passes on
 * the text of an answer with status 200. Any other outcome puts the request on a shared list, and
 * a single question offers to send all of that list again or to quit. Error and connection reports
 * take the same path, with their fields in the body instead of the address.
 */
#include "game/platform/command_php.h"

#include "engine/data/http.h"
#include "engine/director.h"
#include "engine/log.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"
#include "game/ui/hold.h"
#include "game/ui/question.h"

namespace {

constexpr double kPatience = 2;                            // seconds until the player is told to wait

struct Sending {
  std::string address, body;
  CommandPhp::OnText answered;
  CommandPhp::Way way;
};
struct State {
  Scope& session;
  std::vector<Sending> failed{};                           // they wait together for one answer of the player
};
SessionState<State> my;
int64_t sid = 0, uid = 0;

void post(const Sending&);

// If three requests fail with 500, 502 and 500, one question shows the first 500, and a retry
// sends all three in the order of their failure.
void askAgain(int status) {
  const auto again = [] {
    // The list is emptied before anything is sent, so a repeated failure starts a new list and
    // with it a new question.
    for (const Sending& each : std::exchange(my->failed, {})) post(each);
  };
  insist(my->session,
         {.title = tr("网络错误码: {1}", {status}),
          .text = runs("网络不给力，请检查网络连接，在流畅的网络环境下进行游戏!"),
          .yes = "重试",
          .no = "退出",
          .by = Asks::Alert},
         again, [] { director().quit(); });
}

void post(const Sending& sending) {
  const auto signs = std::make_shared<std::vector<Hold>>();   // that somebody waits; they go with the answer
  if (sending.way.blockTouch && director().scene()) signs->push_back(holdTouches({}, ZORDER::NET_BLOCK));
  // The timer holds only a weak pointer: once the answer's callback is gone, lock() gives nothing
  // and no loading sign appears.
  if (!sending.way.noShowLoading)
    my->session.after(kPatience, [signs = std::weak_ptr(signs)] {
      if (const auto waiting = signs.lock()) waiting->push_back(showLoading(tr("正在请求网络，请稍候...")));
    });
  Http::post(sending.address, sending.body, my->session.guard([sending, signs](const Http::Answer& answer) {
    // Cleared first, so that the hold on touches is gone before the answer is handled or the
    // question opens.
    signs->clear();
    if (!answer.failed && answer.status == 200) return sending.answered(answer.text);
    Log::info("http request error, statusCode: {} {}", answer.status, answer.failed ? answer.text : "");
    my->failed.push_back(sending);
    // Only the first entry opens the question; later failures join the list behind it.
    if (my->failed.size() == 1) askAgain(answer.status);
  }));
}

void report(const Json& fields, Fn delivered = {}) {
  const auto answered = [delivered = std::move(delivered)](const std::string&) {
    if (delivered) delivered();
  };
  post({Config::getErrorUrl(), Http::form(fields), answered, {.blockTouch = true}});
}

}  // namespace

void CommandPhp::send(Scope& scope, const std::string& address, OnText answered, Way way) {
  // The answer is tied to the caller's scope, the request and its repetitions to the session.
  post({address, "", scope.guard(std::move(answered)), way});
}

void CommandPhp::sendErrorLog(const std::string& text, Fn delivered) {
  report(Json::map({{"ver", VersionManager::getVersion()},
                    {"basever", VersionManager::getOriginVersion()},
                    {"platform", Platform::getPlatformName() + "|" + Platform::getChannel()},
                    {"params", text},
                    {"uid", uid},
                    {"sid", sid}}),
         std::move(delivered));
}

void CommandPhp::sendIpv6Report(std::string_view isConnected, std::string_view details) {
  const std::string system = Platform::getPlatformOSType();
  const std::string text = fmt::format("platform:{},isConnected:{},{}", system == "local" ? "default" : system, isConnected, details);
  report(Json::map({{"ver", "0.0.1"}, {"params", text}, {"uid", 0}}));
}

void CommandPhp::setUinfo(int64_t newSid, int64_t newUid) {
  sid = newSid;
  uid = newUid;
}
