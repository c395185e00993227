// What a player sets for himself: what he is notified of, his line for others, and the title of a season that he wears.
#include "game/config/ids.h"
#include "server/language.h"
#include "server/purse.h"

namespace server {
namespace {

// In the order in which they come.
constexpr const char* kNotices[] = {"push_soldier", "push_be_atk",        "push_be_detect",    "push_battle_center", "push_tili",
                                    "push_equip",   "push_tech",          "push_buildinglvup", "push_produce",       "push_hero_wash",
                                    "push_wash",    "push_treasure_bowl", "push_battle_res",   "push_tax_count",     "push_wall",
                                    "push_night",   "add_soldier_pre",    "push_collection",   "push_act147"};

Json notify(Player& player, const Json& arguments) {
  if (arguments.size() != std::ssize(kNotices)) return refuse("设置有误");
  int place = 0;
  for (const char* notice : kNotices) player.set("getAppPushInfo", notice, arguments.el(++place).whole() == 1 ? 1 : 0);
  return ok();
}

Json sign(Player& player, const std::string& text) {
  constexpr int64_t kLongest = 60;                         // letters; a Chinese sign has the room of two
  const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };   // a sign, which may take several bytes
  const auto isWide = [](char byte) { return (byte & 0xC0) == 0xC0; };
  if (std::ranges::count_if(text, begins) + std::ranges::count_if(text, isWide) > kLongest) return refuse("个性签名不能超过30字");
  player.set("getPlayerInfo", "usign", written(text));
  return ok();
}

Json wear(Player& player, int64_t title) {
  if (!chooseLook(player, SEASON_FRAME, title)) return refuse("尚未获得该称号");
  player.set("getPlayerInfo", "new_inner_frame", title);
  return ok();
}

const Command replies[] = {
    {"setAppPush", notify},
    {"setUserSign", [](Player& player, const Json& arguments) { return sign(player, arguments.el(1).text()); }},
    {"setNewInnerFrame", [](Player& player, const Json& arguments) { return wear(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
