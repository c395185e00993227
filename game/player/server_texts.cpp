/*
 * Puts the server's numbered sentences into words. decodeSvcMsg parses the text and sentence looks
 * up the template by its number, while render turns each argument into a string for one of its
 * places. An argument may itself be a sentence, so sentence and render call each other, with a
 * depth that ends the recursion. Names come from the argument itself or from the configuration.
 */
#include "game/player/server_texts.h"

#include "engine/log.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/platform/profile.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/state/state_look.h"

namespace {

constexpr int kDeepest = 200;                              // sentences inside sentences

// The kinds of arguments.
// clang-format off
enum Kind : int {
  // These are the values of "type" in the server's arguments, so they can't be renumbered. Numbers
  // without an entry, such as 9 or 20, end in the default of render.
  SENTENCE = 0, NUMBER = 1, TEXT = 2, PLAYER = 3, EQUIP = 4, TECH = 5, HERO_NAME = 6, CASTLE = 7, PLACE = 8, STATE = 11, SHORT_STATE = 12, FIELD = 13,
  TROOP = 14, ITEM_NAME = 15, REWARD = 16, OFFICE = 17, AREA = 18, CASTLE_TYPE = 19, BUILDING_NAME = 21, NEW_LINE = 22, TITLE = 56
};
// clang-format on

StateLook lookOf(const Json& argument) { return stateLook(std::clamp(argument["state"].as<int>(), 0, 3)); }

std::string castleName(const Json& argument) {
  const Json castle = ConfigData::getNpcCastle(Spot::of(argument["cid"]), BattleSeasonOperate::isImperialCity());
  // A name sent along in cname goes before the one in the configuration.
  if (castle["is_exist"].flag())
    return tr("{1}{2}〔area, town〕", {castle["area_name"], quoted(argument["cname"] ? argument["cname"] : castle["castle_name"])});
  // Logged and left empty, so the rest of the sentence can still be shown.
  Log::once(fmt::format("there is no town at {}", argument["cid"].whole()));
  return "";
}

std::string titleOf(const Json& argument) {
  const int office = argument["chief"].as<int>();
  const StateLook state = lookOf(argument);
  // Every office but the king's is put together from state and office. The king's title has two
  // forms, one with the full state name and one with the short.
  if (office != Post::King) return tr("{1}{2}〔state, office〕", {state.name, chief_name(office)});
  return BattleSeasonOperate::isImperialCity() ? tr("{1}的国王", {state.name}) : tr("{1}王", {state.shortName});
}

std::string sentence(const Json& message, int depth);

std::string render(const Json& argument, int depth) {
  const auto number = [&](const char* field) { return argument[field].as<int>(); };
  const Json value = argument["value"];
  switch (number("type")) {
    // The only way deeper: each sentence inside another counts one level.
    case SENTENCE: return sentence(value, depth + 1);
    case NUMBER: return Json(value.real()).text();
    case TEXT: return tr(CommonUtil::trasnlateSvcStr(value.text()));
    case PLAYER: return quoted(Profile{argument}.name());
    // Without a piece of equipment there is no row to look up, so a question mark stands in its
    // place.
    case EQUIP: return number("eid") > 0 ? ConfigData::row("equip", number("eid"))["e_name"].text() : "?";
    case TECH: return ConfigData::getTechName(number("tid"));
    // The name that was sent is preferred; otherwise the hero's number finds the configured one.
    case HERO_NAME: return argument["hname"] ? quoted(argument["hname"]) : ConfigData::getHeroName(number("hid"));
    case CASTLE: return castleName(argument);
    case PLACE: return fmt::format("[{},{}]", Spot::of(argument["cid"]).x, Spot::of(argument["cid"]).y);
    case STATE: return lookOf(argument).name;
    case SHORT_STATE: return lookOf(argument).shortName;
    case FIELD: return tr("{1}{2}", {ResourceField::getLVTitleName(number("blv"), number("btype")), ConfigData::getBuildingName(number("btype"))});
    case TROOP: return MILITARY_NAME(number("stype"));
    case ITEM_NAME: return ConfigData::getItemName(number("itemid"));
    case REWARD: return getRewardStr(argument["itemstr"]);
    case OFFICE: return chief_name(number("chief"));
    case AREA: return ConfigData::find("world_area", number("worldpos")).text();
    case CASTLE_TYPE: return ConfigData::find("castle_type_name", number("lv")).text();
    case BUILDING_NAME: return ConfigData::getBuildingName(number("btype"));
    case NEW_LINE: return "\n";
    case TITLE: return titleOf(argument);
    // An unknown kind gives an empty text but still takes its place. With {"type": 99} before a
    // player, the player's name stays the second value.
    default: return "";
  }
}

std::string sentence(const Json& message, int depth) {
  // Whatever isn't a filled list is taken as plain text, at any depth.
  if (message.kind() != Json::Kind::List || message.size() == 0) return message.text();
  // Sentences at depths 0 to 200 are written out and the next one is left empty, so a deeply
  // nested message can't use up the stack.
  if (depth > kDeepest) return "";
  std::vector<Json> values;
  // The sentence's number is the first element of the list and no map, so it is skipped here. An
  // empty map is skipped too and takes no place: the arguments after it move up by one.
  for (const Json& argument : message)
    if (argument.kind() == Json::Kind::Map && argument.size()) values.emplace_back(render(argument, depth));
  return trList(ConfigData::getAnnouncementString(message.el(1).whole()), values);
}

}  // namespace

std::string ConfigData::getAnnouncementString(int64_t sentence) { return find("svc_msg", sentence)["desc"].text(); }

std::string ConfigData::decodeSvcMsg(std::string_view text) {
  // Text that doesn't parse to a filled list is returned unchanged, so callers can pass in
  // ordinary words as well.
  const Json message = Json::parse(text);
  return message.kind() == Json::Kind::List && message.size() ? decodeSvcMsgWithoutDecode(message) : std::string(text);
}
std::string ConfigData::decodeSvcMsgWithoutDecode(const Json& message) { return sentence(message, 0); }
