#include "game/net/connect_manager.h"

#include "engine/host/system.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/ui/hold.h"

namespace {

constexpr int kMoreTries = 3;
constexpr int kWidest = 200;                               // columns of a message
constexpr double kPause = 1, kLongestAway = 28 * 60;       // seconds

struct Attempt {
  std::string host, port;
  Fn connected;
  GameSocket::Failed failed;
  int triesLeft = kMoreTries;
  Hold box{};
  Scope life{};
};
struct State {
  Scope& session;
  Fn reconnectInGame{};
  std::optional<double> left{};                            // when the player went away from a running game
  double seen = Time::wall(), asleep = 0, woke = 0;        // the device: its last second, when its last long sleep began and ended
  std::unique_ptr<Scope> lost{};                           // while he is told that the line is
  std::unique_ptr<Attempt> attempt{};
  std::unique_ptr<Scope> listeners{};
};
SessionState<State> my;

bool closesInBackground() { return machine().kind == "ios"; }

// A line that the server has closed meanwhile tells so at once, or only when a question finds no answer.
bool hasJustWoken() {
  constexpr double kTells = 90;
  const double now = Time::wall(), before = std::exchange(my->seen, now);
  if (now - before > kLongestAway) my->asleep = before, my->woke = now;
  return now - my->woke < kTells;
}

void renewLine() {
  my->left.reset();
  my->seen = Time::wall();
  my->woke = 0;                                            // once: if the new line breaks too, he is told
  my->lost.reset();
  my->reconnectInGame();
}

void onSocketClose(const Json& event) {
  const bool isHere = !my->left;                           // else it waits until he is: he may play on another device
  if (hasJustWoken() && isHere && getGameState() == GameState::IN_GAME) return renewLine();
  const std::string text = getShortName(tr("和服务器连接已断开[{1}]", {event["reason"]}), kWidest);
  my->lost = std::make_unique<Scope>();
  insist(*my->lost, {.text = {RTE(text)}, .no = nullptr}, doLogout);
}

void onDeactive() {
  if (!GameSocket::hasConnected() && !my->lost) return Log::info("GameSocket has not connected, ignore reconnect check start");
  const std::string_view state = getGameState();
  const double since = hasJustWoken() ? my->asleep : Time::wall();
  my->left.reset();
  if (state == GameState::IN_GAME || state == GameState::LOADING) my->left = since;
  if (closesInBackground()) ConnectManager::disconnect("reconnect", true);
}

bool mustReconnect() {
  const std::optional<double> left = std::exchange(my->left, {});
  if (closesInBackground()) return true;
  return left && (GameSocket::hasConnected() || my->lost) && Time::wall() - *left > kLongestAway;
}

void onActive(const Json& event) {
  if (!event["realActive"].flag()) return;                 // features alone are to refresh
  const bool inGame = getGameState() == GameState::IN_GAME, reconnect = mustReconnect();
  if (reconnect || !inGame) EventCenter::stop();
  if (reconnect) {
    if (inGame)
      renewLine();
    else
      doLogout();
  }
}

void attempt() {
  const Attempt& now = *my->attempt;
  GameSocket::connect(
      now.host, now.port,
      [] {
        const auto done = std::exchange(my->attempt, nullptr);
        done->box.reset();
        done->connected();
      },
      [](int code, const std::string& why) {
        if (my->attempt->triesLeft-- > 0) return my->attempt->life.after(kPause, attempt);
        const auto done = std::exchange(my->attempt, nullptr);
        done->failed(code, why);
      });
}

}  // namespace

void ConnectManager::create(Fn reconnectInGame) {
  my->reconnectInGame = std::move(reconnectInGame);
  my->listeners = std::make_unique<Scope>();               // a second login view takes the place of the first
  my->listeners->on(EventName::GAME_SOCKET_CLOSE, onSocketClose);
  my->listeners->on(EventName::PROCESS_DEACTIVE, [](const Json&) { onDeactive(); });
  my->listeners->on(EventName::PROCESS_ACTIVE, onActive, 1000);
  my->listeners->every(1, [] { hasJustWoken(); });
}

void ConnectManager::connect(Scope& scope, const std::string& address, Fn onConnected, GameSocket::Failed onConnectFailed) {
  const size_t colon = address.rfind(':');
  my->attempt = std::make_unique<Attempt>(address.substr(0, colon), colon == std::string::npos ? "" : address.substr(colon + 1),
                                          scope.guard(std::move(onConnected)), scope.guard(std::move(onConnectFailed)));
  my->attempt->box = showLoading(tr("正在连接服务器..."));
  attempt();
}

void ConnectManager::disconnect(const std::string& reason, bool silent) {
  my->attempt.reset();
  GameSocket::close(reason, silent || !GameSocket::hasConnected());
}
