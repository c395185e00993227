#include "game/chat/chat.h"

#include "game/bars/main_btn_bar.h"
#include "game/chat/words.h"
#include "game/config/lookups.h"
#include "game/config/spot.h"
#include "game/core/game_state.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/gain.h"
#include "game/net/game_socket.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/player/lord.h"
#include "game/player/server_texts.h"
#include "game/ui/chat_text.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

using namespace ChannelType;
constexpr size_t kMost = 100;                              // messages in a list; what tells of pauses comes on top

struct Talk {
  std::deque<Chat::Line> lines{};
  size_t messages = 0;

  void add(Chat::Line line) {
    messages += line.pause == 0;
    lines.push_back(std::move(line));
    if (messages > kMost) drop();
    while (messages > kMost + 1) drop();                   // each time a pause went in place of a message
  }
  void drop() {
    messages -= lines.front().pause == 0;
    lines.pop_front();
  }
};

struct State {
  Scope& session;
  std::map<int, Talk> talks{{SYSTEM, {}}, {COUNTRY, {}}, {WORLD, {}}, {REGION, {}}, {CROSS, {}}};
  int chosen = COUNTRY;
  int64_t lines = 0;
  int64_t last = 0;                                        // when a player spoke, in whatever channel
  Scope notices{};                                         // as long as it asks for them
};
SessionState<State> my;

void add(const Message& message, const std::vector<int>& channels) {
  constexpr int64_t kPause = 180;                          // seconds
  const int64_t when = message.time();
  for (const int channel : channels) {
    Talk& talk = my->talks[channel];
    if (message.speaker().uid() > 0) {
      if (my->last != 0 && when > my->last + kPause) talk.add({.number = ++my->lines, .pause = when});
      my->last = when;
    }
    talk.add({.number = ++my->lines, .message = message});
  }
  EventCenter::dispatchEvent(EventName::CHAT_CHANGED);
}

void runAcross(std::string_view text) { MessageManager::showSystemBroadcast(delegateMsg(text, 26)); }

void hear(Message message) {
  constexpr int kShout = 10052;                            // of the server: it runs across the screen as well
  const std::string text = Chat::textOf(message);
  if (text.empty() || message.speaker().uid() < 0) return;
  message.row.set("msg", text);
  const std::vector<int> channels = Chat::channelsOf(message, my->chosen, Spot::of(Uinfo::getCastleId()).area());
  const bool isNew = !message.isOld(), isServer = message.ofServer();
  add(message, channels);
  if (isNew && !isServer && message.channel() == WORLD) MessageManager::showPlayerBroadcast(worldCall(message));
  if (isNew && isServer && message.type() == kShout)
    for (size_t list = 0; list < channels.size(); ++list) runAcross(text);
  MainBtnBar::setBriefChat(chatBrief(message));
  if (!DialogManager.isShow("ChatUI")) MainBtnBar::hasNewChat();
}

void announce(const Json& push) {
  enum { Broadcast = 0, Maintenance = 1, OtherBroadcast = 5 };
  const int64_t kind = push["infotype"].whole();
  std::string text;
  if (kind == Broadcast || kind == OtherBroadcast) text = Chat::textOf({push});
  if (kind == Maintenance)
    text = tr("服务器将于{1}内停服更新,时间约{2}分钟.请各位主公见谅",
              {timeText(push["sdata"].whole() - getSvcTime(), TimeText::WordsToMinute), push["msg"].whole()});
  if (text.empty()) return;
  Chat::note(text);
  if (kind == Maintenance)
    MessageManager::showSystemBroadcast({RTE(text, 26, Colors::GREEN)});
  else
    runAcross(text);
}

void takeFrame(const Json& frame) {
  if (getGameState() != GameState::IN_GAME) return;
  const Json record = Json::parse(frame.el(2).text());
  if (frame.el(1).whole() == ProtocolReceive::CHAT) hear({record});
  if (frame.el(1).whole() == ProtocolReceive::PUSH_SYS) announce(record);
}

void askHistory() {
  constexpr int kHistory = 1;                              // among the frames of the chat
  GameSocket::send(ProtocolSend::CHAT, Json::array({kHistory}));
}

void comeBack(const Json&) {                               // a phone has slept through what was said
  if (Platform::getPlatformOSType() != "ios" || getGameState() != GameState::IN_GAME) return;
  for (auto& [channel, talk] : my->talks) talk = {};
  EventCenter::dispatchEvent(EventName::CHAT_CHANGED);
  askHistory();
}

const Loads entry{Loads::ENTRY, [] {
                    my->session.on(EventName::CHAT_DATA, takeFrame);
                    my->session.on(EventName::PROCESS_ACTIVE, comeBack);
                    askHistory();
                  }};

void askNotices() {
  if (MessageManager::isBroadcasting()) return;
  ask(my->session, Request("getNotice").quiet().once(), [](const Reply& reply) {
    for (const Json& notice : reply.el(2))
      if (const Json text = notice["n_desc"]) MessageManager::showSystemBroadcast({RTE(CommonUtil::trasnlateSvcStr(text.text()), 26, Colors::GREEN)});
  });
}

std::string withoutQuotes(std::string_view text) {
  std::string all(text);
  std::erase(all, '"');
  return all;
}

}  // namespace

const std::deque<Chat::Line>& Chat::lines(int channel) { return my->talks[channel].lines; }
int Chat::channel() { return my->chosen; }
void Chat::turnTo(int channel) { my->chosen = channel; }

std::vector<int> Chat::channelsOf(const Message& message, int chosen, int ownArea) {
  const int own = message.channel();
  if (own == SYSTEM) return chosen == SYSTEM ? std::vector<int>{SYSTEM} : std::vector<int>{chosen, SYSTEM};
  std::vector<int> all;
  if (own == WORLD) all.push_back(COUNTRY);
  if (own == WORLD || message.speaker().area() == ownArea) all.push_back(REGION);
  if (own == COUNTRY || own == WORLD || own == CROSS) all.push_back(own);
  return all;
}

// The server's own words, and those about something shared, may be a numbered sentence. What a player has typed stays as it is, in one line,
// and no longer than anybody can write it.
std::string Chat::textOf(const Message& message) {
  constexpr int kLongest = 400;
  std::string text = message.longText();
  if (text.empty()) text = message.text();
  if (message.ofServer()) return ConfigData::decodeSvcMsg(text);
  if (message.type() != 0) text = ConfigData::decodeSvcMsg(text);
  std::ranges::replace_if(text, [](char sign) { return std::iscntrl(static_cast<unsigned char>(sign)); }, ' ');
  return getShortName(text, kLongest);
}

bool Chat::fitsWorld(std::string_view text) {
  constexpr int64_t kLongest = 80;                         // letters, of whatever script
  const auto letters = std::ranges::count_if(withoutQuotes(text), [](char byte) { return (byte & 0xC0) != 0x80; });
  if (letters > kLongest) tell(Tell::Window, runs("发言数量最多不超过{1}个字", {}, {kLongest}));
  return letters > 0 && letters <= kLongest;
}

bool Chat::say(std::string_view typed, int channel) {
  constexpr int kWords = 2;                                // among the frames of the chat
  const std::string text = withoutQuotes(typed);
  const int to = channel == REGION ? COUNTRY : channel;
  if (text.empty()) return false;
  if (to == WORLD && getItemNum(kHorn) <= 0) {
    tell(Tell::Window, runs("报告主公，{1}数量不足", {}, {ConfigData::getItemName(kHorn)}));
    return false;
  }
  if (to == WORLD && !fitsWorld(text)) return false;
  if (!GameSocket::hasConnected()) {
    tell(Tell::Toast, runs("网络不可用"));
    return false;
  }
  if (to == WORLD) reduceItems({{kHorn, 1}});
  GameSocket::send(ProtocolSend::CHAT, Json::array({kWords, to, to == COUNTRY ? Uinfo::getUState() : 0, text}));
  return true;
}

void Chat::note(std::string_view text) {
  const Message message{Json::map({{"msg", text}})};
  add(message, channelsOf(message, my->chosen, 0));
}

void Chat::playSystemBroadcast() {
  constexpr double kPause = 10;
  my->notices.end();
  my->notices.every(kPause, askNotices);
}

void Chat::stopSystemBroadcast() {
  my->notices.end();
  MessageManager::stopSystemBroadcast();
}
