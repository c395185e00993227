/*
 * Splits each received frame into index, opcode and text, and routes it by the opcode: answers go
 * to Rpc, beats to HeartBeat, chat becomes an event, and numbered pushes are looked up by findPush
 * and sent out as theirs. Pushes that arrive while the game state is LOADING are kept in
 * my->waiting. cleanBufferList empties that store, and dispatchBuffer sends it out once the game
 * is entered.
 */
#include "game/net/message_handler.h"

#include "engine/log.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/net/game_socket.h"
#include "game/net/pushes.h"

namespace {

// The number of AVOID_LONG_GAME_TIME in pushes.cpp, which dispatchBuffer treats apart.
constexpr int kPlayTime = 81;
struct State {
  std::vector<Json> waiting{};
};
AppState<State> my;

// A push is an array of its number and its payload: [14, {...}] goes out as RESOURCE_UPDATE with
// the object. For Text the second element is parsed first, unless it came as a value already.
void dispatch(const Json& push) {
  const int tag = push.el(1).as<int>();
  Log::info("on push, type_tag =  {}", tag);
  const KnownPush* const known = findPush(tag);
  if (!known) return tell(Tell::Window, {RTE(fmt::format("undefined push type_tag: {}", push.el(1) ? push.el(1).text() : "nil"))});
  Json payload = known->carries == Carries::Nothing ? Json() : push.el(2);
  if (known->carries == Carries::Text && payload.kind() == Json::Kind::Text) payload = Json::parse(payload.text());
  // A payload that is missing or can't be parsed stops the push here, so listeners of Value and
  // Text pushes can count on one.
  if (known->carries != Carries::Nothing && !payload)
    return Errors::handle("push", fmt::format("push {} carries nothing", tag), Errors::Harm::Slight);
  EventCenter::dispatchEvent(known->event, payload);
}

void onPush(std::string_view text) {
  const Json push = Json::parse(text);
  if (!push) return tell(Tell::Window, {RTE(fmt::format("ERROR: push data is not json: {}", text))});
  // Parsed before it is kept, so a broken push is shown at once even while loading.
  if (getGameState() == GameState::LOADING) return my->waiting.push_back(push);
  dispatch(push);
}

void onPushError(std::string_view text) {
  const Json error = Json::parse(text);
  const auto element = [&](int number) { return error ? error.el(number).text() : "nil"; };
  Rpc::alert(tr("[{1}]服务器错误", {element(1)}), element(2));
}

// Has to run before the frame is routed, because Rpc::reply takes the question off the list where
// describe looks for it. Replies may have one more number after the text, which is read here.
void tellWatcher(int index, int opcode, std::string_view text, ByteArray2& frame) {
  Traffic::Frame seen{.way = Traffic::Way::Received,
                      .opcode = opcode,
                      .index = index,
                      .bytes = frame.getBuf().size(),
                      .onWire = GameSocket::frameOnWire(),
                      .text = std::string(text)};
  const bool isReply = opcode == ProtocolReceive::LOGIN || opcode == ProtocolReceive::GAME;
  if (isReply || opcode == ProtocolReceive::ERROR) Rpc::describe(seen);
  if (isReply && frame.getAvailable() >= 4) seen.served = frame.readInt();
  Traffic::tell(std::move(seen));
}

}  // namespace

void MessageHandler::onMessageReceived(ByteArray2 frame) {
  const size_t size = frame.getBuf().size();
  const int index = frame.readInt(), opcode = frame.readInt();
  // A frame of 8 bytes, such as a beat, has no text; the check spares it the log line about a
  // short frame. The view points into frame, so handlers must copy what they keep.
  const std::string_view text = frame.getAvailable() ? frame.readStringUInt() : std::string_view();
  Log::info("onMessageReceived, len: {}, index:{}, opcode: {}", size, index, opcode);
  if (Traffic::watched()) tellWatcher(index, opcode, text, frame);
  switch (opcode) {
    // The flag keeps a broken login answer out of the log and the alert.
    case ProtocolReceive::LOGIN: return Rpc::reply(index, text, true);
    case ProtocolReceive::GAME: return Rpc::reply(index, text, false);
    case ProtocolReceive::ERROR: return Rpc::error(index, text);
    case ProtocolReceive::HEART_BEAT: return HeartBeat::onHeartBeat();
    case ProtocolReceive::PUSH_HEART_BEAT: return HeartBeat::onHeartBeatPush();
    case ProtocolReceive::CHAT:
    case ProtocolReceive::PUSH_USER:
    case ProtocolReceive::PUSH_SYS: return EventCenter::dispatchEvent(EventName::CHAT_DATA, Json::array({opcode, text}));
    case ProtocolReceive::PUSH_ERROR: return onPushError(text);
    case ProtocolReceive::PUSH_INFO: return onPush(text);
    default: tell(Tell::Window, {RTE(fmt::format("undefined opcode of server message：{}, data: {}", opcode, getShortName(text, 200)))});
  }
}

void MessageHandler::cleanBufferList() { my->waiting.clear(); }

void MessageHandler::dispatchBuffer(const std::function<bool()>& toldToLeave) {
  // The list is moved out first, so pushes that arrive meanwhile don't disturb the loop.
  // toldToLeave is asked only for kPlayTime, and true drops just that push. The guard lets the
  // others go on when one throws.
  for (const Json& push : std::exchange(my->waiting, {}))
    if (push.el(1).whole() != kPlayTime || !toldToLeave || !toldToLeave()) Errors::guarded("push", [&] { dispatch(push); }, Errors::Harm::Passing);
}

Json decoded(const Json& value) { return value.kind() == Json::Kind::Text ? Json::parse(value.text()) : value; }
// Also silent for an event without a payload, so pushes that carry nothing need a plain scope.on.
void onDecoded(Scope& scope, Event event, OnEvent call) {
  scope.on(event, [call = std::move(call)](const Json& push) {
    if (const Json value = decoded(push)) call(value);
  });
}
