#include "game/bars/chat_brief.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/platform/profile.h"
#include "game/state/state_look.h"
#include "game/ui/chat_text.h"

namespace {

constexpr float kSize = 22;
constexpr int kOtherServers = 10000;                       // message types from here on

// What a player can share. Its names come from his data, which may be anything.
struct Share {
  int type;
  const char* text;
  std::vector<Json> (*names)(const Json& data);
};
std::vector<Json> nameIn(const char* table, const Json& id) { return {ConfigData::row(table, id.whole())["name"]}; }
constexpr Share kShares[] = {
    {10010, "{1} VS {2} #2[点击播放]", [](const Json& data) -> std::vector<Json> { return {data["uname_atk"], data["uname_def"]}; }},
    {141, "我分享了武将:#2【{1}】", [](const Json& data) -> std::vector<Json> { return {ConfigData::getHeroName(data["hid"].as<int>())}; }},
    {142, "我分享了兵书:#2【{1}】", [](const Json& data) { return nameIn("military_books", data["md_id"]); }},
    {143, "我分享了将星:#2【{1}】", [](const Json& data) { return nameIn("hero_star_jewel", data["hsid"]); }},
    {144, "我分享了宝物:#2【{1}】", [](const Json& data) { return nameIn("season_talisman", data["seasonTailsman"]["e_id"]); }}};

std::string textOf(const Json& message) {
  const auto share = std::ranges::find(kShares, message["mtype"].whole(), &Share::type);
  if (share == std::end(kShares)) return message["msg"].text();
  const std::vector<Json> names = share->names(Json::parse(message["data"].text()));
  const bool known = std::ranges::none_of(names, [](const Json& name) { return name.text().empty(); });
  return known ? trList(share->text, names) : message["msg"].text();
}

}  // namespace

Runs chatBrief(const Json& message) {
  const Color text{226, 204, 150};
  const int64_t sender = message["uid"].whole();
  Runs line;
  if (sender < 0 || !message["uid"]) return line;
  if (sender == 0) {
    line.push_back(RTE(tr(message["mtype"].whole() >= kOtherServers ? "跨服战：" : "系统："), kSize, DarkWindowTxtColor::RED));
    return line + delegateMsg(delegateLocation(message["msg"].text()), kSize, text);
  }
  if (const int state = Profile{message}.state(); state >= 1 && state <= 3)
    line.push_back(RTE(fmt::format("【{}】", stateLook(state).shortName), kSize, STATE_CLR_DARK[state]));
  line.push_back(RTE(fmt::format("[{}]：", Profile{message}.name()), kSize, Colors::GOLD));
  return line + delegateMsg(delegateLocation(textOf(message)), kSize, text);
}
