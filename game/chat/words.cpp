#include "game/chat/words.h"

#include "game/chat/chat_types.h"
#include "game/chat/links.h"
#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/player/profile.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/chat_text.h"

namespace {

constexpr int kLongestName = 24;                           // nobody has a longer one

bool isOfficer(const Message& message) { return message.speaker().post() >= Post::King && message.speaker().post() <= Post::General; }

Run rankOf(const Message& message) {                       // of his own office, which has twenty
  return RIE(officePicture(message.speaker().office()), Size{21, 26});
}

Run officeOf(const Message& message) {
  constexpr const char* kBadges[] = {"minister", "strategist", "general"};
  if (!isOfficer(message)) return rankOf(message);
  const int64_t office = message.speaker().post();
  const std::string state = stateLook(message.speaker().state()).animation;
  const std::string badge = office > Post::King                     ? kBadges[office - Post::Chancellor]
                            : BattleSeasonOperate::isImperialCity() ? "king1"
                            : state.empty()                         ? ""
                                                                    : state + "_king";
  return RAE("grade", 0.29f, badge);
}

std::string nameOf(const Message& message) {
  return fmt::format("Lv.{} {}", message.speaker().level(), getShortName(message.speaker().name(), kLongestName));
}
std::string areaOf(const Message& message) { return ConfigData::find("world_area", message.speaker().area()).text(); }
bool hasState(const Message& message) { return message.speaker().state() >= 1 && message.speaker().state() <= 3; }

}  // namespace

Runs speakerOf(const Message& message) {
  constexpr float kSize = 24;
  Runs line{officeOf(message), RTE(" " + nameOf(message), kSize, {95, 214, 210}), RTE(" " + areaOf(message), kSize, {237, 82, 255})};
  if (const int state = message.speaker().state(); message.channel() == ChannelType::WORLD && hasState(message))
    line.push_back(RTE(fmt::format(" [{}]", stateLook(state).shortName), kSize, STATE_CLR_DARK[state]));
  return line;
}

Runs chatBrief(const Message& message) {
  constexpr float kSize = 22;
  constexpr int kOtherServers = 10000;                     // message types from here on
  const int64_t sender = message.speaker().uid();
  Runs line;
  if (sender < 0 || !message.row[Profile::kUid]) return line;
  if (sender == 0) {
    line.push_back(RTE(tr(message.type() >= kOtherServers ? "跨服战：" : "系统："), kSize, DarkWindowTxtColor::RED));
  } else {
    if (const int state = message.speaker().state(); hasState(message))
      line.push_back(RTE(tr("【{1}】", {stateLook(state).shortName}), kSize, STATE_CLR_DARK[state]));
    line.push_back(RTE(tr("[{1}]：", {quoted(getShortName(message.speaker().name(), kLongestName))}), kSize, Colors::GOLD));
  }
  line = line + chatRuns(message, kSize, {226, 204, 150});
  for (Run& run : line) run.tap = nullptr;                 // a touch opens the chat
  return line;
}

Runs worldCall(const Message& message) {
  constexpr Palette kTitles{Colors::GOLD, {163, 73, 164}, Colors::GOLD, Colors::GOLD, {0, 128, 0}};
  constexpr float kSize = 22;
  Runs line;
  if (const int office = message.speaker().post(); isOfficer(message))
    line.push_back(RTE(chief_name(office), kSize, kTitles[office]));
  else
    line.push_back(rankOf(message));
  if (const int state = message.speaker().state(); hasState(message))
    line.push_back(RTE(tr("[{1}]〔between〕", {stateLook(state).shortName}), kSize, STATE_CLR_DARK[state]));
  line.push_back(RTE(nameOf(message), kSize, {94, 177, 183}));
  line.push_back(RTE(tr(" {1}:", {areaOf(message)}), kSize, {205, 100, 254}));
  return line + delegateMsg(message.text(), 26);
}
