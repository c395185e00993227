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

bool isOfficer(const Json& message) { return message["uchief"].whole() >= Post::King && message["uchief"].whole() <= Post::General; }

Run rankOf(const Json& message) {                          // of his own office, which has twenty
  return RIE(officePicture(Profile{message}.office()), Size{21, 26});
}

Run officeOf(const Json& message) {
  constexpr const char* kBadges[] = {"minister", "strategist", "general"};
  if (!isOfficer(message)) return rankOf(message);
  const int64_t office = message["uchief"].whole();
  const std::string state = stateLook(Profile{message}.state()).animation;
  const std::string badge = office > Post::King                     ? kBadges[office - Post::Chancellor]
                            : BattleSeasonOperate::isImperialCity() ? "king1"
                            : state.empty()                         ? ""
                                                                    : state + "_king";
  return RAE("grade", 0.25f, badge);
}

std::string nameOf(const Json& message) {
  return fmt::format("Lv.{} {}", Profile{message}.level(), getShortName(Profile{message}.name(), kLongestName));
}
std::string areaOf(const Json& message) { return ConfigData::find("world_area", message["world_pos"].whole()).text(); }
bool hasState(const Json& message) { return Profile{message}.state() >= 1 && Profile{message}.state() <= 3; }

}  // namespace

Runs speakerOf(const Json& message) {
  constexpr float kSize = 24;
  Runs line{officeOf(message), RTE(" " + nameOf(message), kSize, {95, 214, 210}), RTE(" " + areaOf(message), kSize, {237, 82, 255})};
  if (const int state = Profile{message}.state(); message["channel"].whole() == ChannelType::WORLD && hasState(message))
    line.push_back(RTE(fmt::format(" [{}]", stateLook(state).shortName), kSize, STATE_CLR_DARK[state]));
  return line;
}

Runs chatBrief(const Json& message) {
  constexpr float kSize = 22;
  constexpr int kOtherServers = 10000;                     // message types from here on
  const int64_t sender = message["uid"].whole();
  Runs line;
  if (sender < 0 || !message["uid"]) return line;
  if (sender == 0) {
    line.push_back(RTE(tr(message["mtype"].whole() >= kOtherServers ? "跨服战：" : "系统："), kSize, DarkWindowTxtColor::RED));
  } else {
    if (const int state = Profile{message}.state(); hasState(message))
      line.push_back(RTE(fmt::format("【{}】", stateLook(state).shortName), kSize, STATE_CLR_DARK[state]));
    line.push_back(RTE(fmt::format("[{}]：", getShortName(Profile{message}.name(), kLongestName)), kSize, Colors::GOLD));
  }
  line = line + chatRuns(message, kSize, {226, 204, 150});
  for (Run& run : line) run.tap = nullptr;                 // a touch opens the chat
  return line;
}

Runs worldCall(const Json& message) {
  constexpr Palette kTitles{Colors::GOLD, {163, 73, 164}, Colors::GOLD, Colors::GOLD, {0, 128, 0}};
  constexpr float kSize = 22;
  Runs line;
  if (const int office = message["uchief"].as<int>(); isOfficer(message))
    line.push_back(RTE(chief_name(office), kSize, kTitles[office]));
  else
    line.push_back(rankOf(message));
  if (const int state = Profile{message}.state(); hasState(message))
    line.push_back(RTE(fmt::format("[{}]", stateLook(state).shortName), kSize, STATE_CLR_DARK[state]));
  line.push_back(RTE(nameOf(message), kSize, {94, 177, 183}));
  line.push_back(RTE(fmt::format(" {}:", areaOf(message)), kSize, {205, 100, 254}));
  return line + delegateMsg(message["msg"].text(), 26);
}
