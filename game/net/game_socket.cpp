/*
 * Holds the single line to the server and everything that lives as long as it does. connect puts a
 * new Line in place and gives its Socket the handlers; once it is open, a timer sends heart beats
 * and asks Rpc for questions that wait too long. send takes a number from Rpc, builds the frame
 * and enters the question before writing. Errors, late answers and refused frames all end in
 * close, which drops the line first, then lets Rpc answer what is open with nothing, and then
 * tells the rest of the game unless it is silent.
 */
#include "game/net/game_socket.h"

#include "engine/host/socket.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "engine/time.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/traffic.h"
#include "game/ui/question.h"

namespace {

// Time is counted in steps of kTick, so a beat is due after 30 quiet ticks. Without an answer the
// line closes 60 seconds later, about 150 seconds after the last frame.
constexpr double kTick = 3, kIdle = 90, kAnswer = 60;      // seconds; a quiet line beats after kIdle, and waits kAnswer for the other side
constexpr int kTimeout = 50;                               // beside those of SocketError

// What ends with the connection.
struct Line {
  // connect fills the first four members by position, so their order has to match its arguments.
  std::string ip, port;
  Fn onConnected;
  GameSocket::Failed onFailed;
  bool connected = false, logined = false, beating = false;
  // began is set when the line is made, since when it opens.
  double idle = 0, began = Time::steady(), since = 0;
  Scope life{}, beat{};
  std::unique_ptr<Socket> socket{};
};
struct State {
  std::unique_ptr<Line> line{};
};
AppState<State> my;

const char* textOf(int error) {
  switch (error) {
    case static_cast<int>(SocketError::Receive): return "服务器停机或网络不通畅";
    case static_cast<int>(SocketError::Closed): return "服务器主动断开连接";
    case static_cast<int>(SocketError::Unpack): return "网络数据解压错误";
    case static_cast<int>(SocketError::Length): return "非法的网络包长度";
    case kTimeout: return "服务器响应超时";
    default: return "未知网络错误";
  }
}

// What the system says in English, in the player's language. Anything else stays as it came.
std::string inWords(std::string_view why) {
  // Compared with the library's own message for each code, because that wording differs between
  // platforms. The end of a file has no std::errc and is compared by its text.
  constexpr std::pair<std::errc, const char*> kWords[] = {
      {std::errc::connection_reset, "连接被重置"}, {std::errc::broken_pipe, "连接已断开"},         {std::errc::connection_aborted, "连接已断开"},
      {std::errc::timed_out, "连接超时"},          {std::errc::network_unreachable, "网络不可用"}, {std::errc::host_unreachable, "找不到服务器"},
      {std::errc::network_down, "网络不可用"},     {std::errc::bad_message, "数据已损坏"}};
  if (why == "End of file") return tr("对方关闭了连接");
  for (const auto& [code, words] : kWords)
    if (why == std::make_error_code(code).message()) return tr(words);
  return std::string(why);
}

// The reason has the form <50>text:detail; for a late answer the detail is the name of the call.
void onError(int error, std::string_view why) { GameSocket::close(fmt::format("<{}>{}:{}", error, tr(textOf(error)), inWords(why))); }

// Must run before the call is moved into Rpc, because it takes the name and the secrecy from it. A
// login counts as secret even if its call doesn't say so.
Traffic::Frame seen(int index, int opcode, const Json& values, const Call& call, size_t bytes) {
  constexpr size_t kLength = 4;                            // in front of the frame
  Json all = values ? values : Json::array();
  all.insert(1, opcode);
  return {.way = Traffic::Way::Sent,
          .opcode = opcode,
          .index = index,
          .name = call.name,
          .bytes = bytes + kLength,
          .secret = call.secret || opcode == ProtocolSend::LOGIN,
          .text = all.write()};
}

std::string tooLongText() { return tr("网络请求发送失败: {1}", {tr("数据过长")}); }

// The line sends whatever fits into a frame.
void tooLong() {
  // Closing is not silent, and Rpc::clear gives nothing to the question that send has just
  // entered.
  const std::string text = tooLongText();
  Errors::handle("socket", text, Errors::Harm::Slight);
  GameSocket::close(text);
}

void tick() {
  double& idle = my->line->idle;
  idle += kTick;
  if (idle >= kIdle) {
    // Set before the beat, which may close the line and take idle with it.
    idle = 0;
    HeartBeat::doHeartBeat();
  }
  // Comes last, since onError destroys the line. Each call takes kTick off the oldest question's
  // patience, so it must run exactly once a tick.
  if (const std::string late = Rpc::overdue(kTick); !late.empty()) onError(kTimeout, late);
}

// connected is set before the callback, so that the callback can already send. The callback is
// moved out and called last, because it may close the line; nothing here touches the line after
// it.
void opened() {
  Line& line = *my->line;
  line.connected = true;
  line.since = Time::steady();
  line.life.every(kTick, tick);
  line.onFailed = {};
  if (const Fn call = std::exchange(line.onConnected, {})) call();
}

void failed(int code, const std::string& why) {
  tell(Tell::Toast, {RTE(tr("连接服务器失败..."))});
  // Taken out before close destroys the line that holds it.
  const GameSocket::Failed call = std::exchange(my->line->onFailed, {});
  GameSocket::close("connect failed", true);               // first: the call may open the next line
  if (call) call(code, why);
}

// The caller gets its nothing from a timer, after send has returned, not in the middle of its own
// call.
void refuse(const Call& call, std::string_view why) {
  Log::info("[WARNING]: {}: {}", call.name, why);
  if (call.answered) timers().after(0, [answered = call.answered] { answered(nullptr); });
}

}  // namespace

// Only a line that is already open is used again. One still opening is closed and replaced, even
// with the same address, and its onFailed is not called.
void GameSocket::connect(const std::string& ip, const std::string& port, Fn onConnected, Failed onFailed) {
  if (hasConnected() && my->line->ip == ip && my->line->port == port) return onConnected();
  close("", true);
  // In place before the socket is made, because the handlers reach the line through my->line.
  my->line = std::make_unique<Line>(ip, port, std::move(onConnected), std::move(onFailed));
  my->line->socket =
      std::make_unique<Socket>(ip, port,
                               SocketCalls{.opened = opened,
                                           .failed = failed,
                                           .received =
                                               [](std::string frame) {
                                                 // Before the message is handled, since handling it
                                                 // may close the line.
                                                 my->line->idle = 0;
                                                 MessageHandler::onMessageReceived(ByteArray2(std::move(frame)));
                                               },
                                           .lost = [](SocketError error, const std::string& why) { onError(static_cast<int>(error), why); }});
}

void GameSocket::send(ProtocolSend::Id opcode, const Json& values, Call call) {
  const int index = Rpc::nextIndex();                      // a refused one uses it up as well
  if (!hasConnected()) return refuse(call, "gameSocket send without connecting");
  // Only GAME has to wait for the login; the login itself, heart beats and chat pass as soon as
  // the line is open.
  if (opcode == ProtocolSend::GAME && !my->line->logined) return refuse(call, "gameCommand send without game logined!");
  std::string frame;
  // If createDataBuf throws, the frame stays empty, which is how the next step knows of it.
  Errors::guarded(call.name, [&] { frame = createDataBuf(index, opcode, values); }, Errors::Harm::Slight);
  if (frame.empty()) {
    if (call.wait != Wait::Quiet) ::tell(Tell::Toast, {RTE(tooLongText())});
    return refuse(call, "no frame can hold it");
  }
  Traffic::Frame watched;
  if (Traffic::watched()) watched = seen(index, opcode, values, call, frame.size());
  // Only calls with an answered are entered, so Rpc can call it without looking. This comes before
  // the write, so that a failed write still finds the question and answers it.
  if (call.answered) Rpc::add(index, std::move(call));
  my->line->idle = 0;
  if (my->line->socket->send(frame))
    Traffic::tell(std::move(watched));
  else
    tooLong();
}

void GameSocket::close(const std::string& reason, bool silent) {
  // The member is emptied first, so whoever is called from here on finds no line. The old one is
  // destroyed at the end of this block, before Rpc::clear. The event below goes out even if there
  // was no line.
  if (const auto line = std::exchange(my->line, nullptr)) {
    Log::info("socket closed: {}", reason);
    Traffic::tell({.way = Traffic::Way::Closed});
  }
  Rpc::clear();
  if (!silent) EventCenter::dispatchEvent(EventName::GAME_SOCKET_CLOSE, Json::map({{"reason", reason}}));
}

bool GameSocket::hasConnected() { return my->line && my->line->connected; }
// Belongs to the current line: a new one starts with false, so this is needed again after each
// connect.
void GameSocket::setGameLogined(bool logined) {
  if (my->line) my->line->logined = logined;
}
void GameSocket::setUidKey(std::string_view key) {
  if (my->line) my->line->socket->setKey(key);
}

// With began at 100, since at 100.4 and now at 160.4, opening is 0.4 and seconds is 60.
GameSocket::Stats GameSocket::getSocketStats() {
  if (!hasConnected()) return {};
  const Socket& socket = *my->line->socket;
  const double since = my->line->since;
  return {socket.received(), socket.sent(), since - my->line->began, Time::steady() - since, socket.name(), socket.peer()};
}
size_t GameSocket::frameOnWire() { return my->line ? my->line->socket->frameOnWire() : 0; }

void HeartBeat::doHeartBeat() {
  // One beat at a time. Needs a line, which the tick has.
  if (std::exchange(my->line->beating, true)) return;
  // Started before the send, which may end the line. Only onHeartBeat stops it; other frames reset
  // idle but not this wait.
  my->line->beat.after(kAnswer, [] { GameSocket::close(tr("心跳失败：服务器长时间无响应")); });
  GameSocket::send(ProtocolSend::HEART_BEAT, {}, {.name = "heartBeat"});
}
void HeartBeat::onHeartBeat() {
  my->line->beating = false;
  my->line->beat.end();
}
void HeartBeat::onHeartBeatPush() { GameSocket::send(ProtocolSend::HEART_BEAT_RES, {}, {.name = "responseHeartBeat"}); }
