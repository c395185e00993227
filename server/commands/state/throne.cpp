// What belongs to the throne of an independent state: its name, and the way on which a new king is led.
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/purse.h"
#include "server/states.h"

namespace {

constexpr const char *kThrone = "getStateIndependentInfo", *kRenamed = "change_state_reign_title_count";

std::string inventedTitle() {
  constexpr const char* kTitles[] = {"大夏", "北燕", "南梁", "永宁", "天启", "承平", "西凉", "建武", "景和", "长宁", "昭明", "东齐"};
  return kTitles[roll(0, std::ssize(kTitles) - 1)];
}

// Who plays in the imperial season reads the names of the states from his map.
void spread(Player& player, int64_t state, const std::string& title) {
  constexpr int kStateNamed = 541;                         // push
  constexpr int64_t kImperial = 10;
  if (!isImperial(state)) return;
  Json step = player.world["getMapStep"], names = step.el(5);
  rows::put(names, "state", Json::map({{"state", state - kImperial}, {"independent_name", title}}));
  step.set("5", names);
  player.world.set("getMapStep", step);
  player.everybody->push(kStateNamed, Json::map({{"state", state - kImperial}, {"state_name", title}}));
}

// The first name is free. Later ones cost two cards; by "buys" he pays gold for those that he lacks.
Json rename(Player& player, const std::string& title, bool buys) {
  constexpr int kCard = 14005, kSentence = 111;
  constexpr size_t kLongest = 6 * 3;                       // bytes
  const int64_t state = stateOf(player), renamed = player.data(kThrone)[kRenamed].whole();
  if (player.data("getPlayerInfo")["uchief"].whole() != 1 || player.data(kThrone)["state_independent"].whole() != 1)
    return refuse("只有独立国家的国王才能修改国号");
  if (title.empty() || title.size() > kLongest) return refuse("国号长度不符");
  const Json states = player.everybody->world["states"];
  if (std::ranges::any_of(states, [&](const Json& other) { return other["reign_title"].text() == title; })) return refuse("该国号已被使用");
  const int64_t cards = renamed == 0 ? 0 : 2, own = std::min(cards, held(player, kCard));
  const int64_t price = (cards - own) * ConfigData::row("item", kCard)["price"].whole();
  if (own < cards && !buys) return refuse("改名卡不足");
  if (!payGold(player, price)) return refuse("元宝不足");
  if (own > 0) pay(player, fmt::format("{}|{}", kCard, own));
  player.set(kThrone, kRenamed, renamed + 1);
  setOfState(player, state, "reign_title", title);
  note(player, state, kSentence, {Json::map({{"type", 2}, {"value", title}})});
  spread(player, state, title);
  return ok(title, price);
}

// Whether he has named his state or not, the officials come next.
Json leadOn(Player& player) {
  constexpr int64_t kNext[] = {0, 2, 3, 5, 5, 6, 7};
  const int64_t step = player.data(kThrone)["guide_step"].whole();
  if (step >= 0 && step < std::ssize(kNext)) player.set(kThrone, "guide_step", kNext[step]);
  return ok(player.data(kThrone)["guide_step"]);
}

const Command replies[] = {
    {"getIndependentStateRandomStateName", [](Player&, const Json&) { return ok(inventedTitle()); }},
    {"changeStateReignTitle", [](Player& player, const Json& given) { return rename(player, given.el(1).text(), given.el(2).whole() == 2); }},
    {"updateIndependentStateGuideStep", [](Player& player, const Json&) { return leadOn(player); }},
};

}  // namespace
