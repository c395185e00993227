// The throne of a state: who claims it fights for it, and the strongest makes the state independent, is led on, and gives it a name.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/naming.h"
#include "server/clock.h"
#include "server/language.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

// ---- The fight

Json rivals(const Player& player, int64_t state) {         // the strongest first
  Json all = Json::array();
  for (const Json& person : members(player, state))
    if (rows::has(stateRecord(player, state)["fight"]["who"], person["uid"].whole()))
      all.add(Json::map({{"uid", person["uid"]}, {"uname", person["uname"]}, {"upower", person["upower"]}}));
  return all;
}

void tellAll(const Player& player, int64_t state) {
  for (const Player* other : player.everybody->there()) {
    if (stateOf(*other) != state) continue;
    const Json now = throneOf(*other);
    other->push(EventName::STATE_INDEPENDENCE,
                fmt::format("{},{},{},{},{},{},{},{}", now["state_independent"].whole(), now["change_state_reign_title_count"].whole(),
                            member(*other, state, other->uid)["uchief"].whole(), now["state_throne_fight"].whole(), now["user_throne_fight"].whole(),
                            now["is_enthrone"].whole(), now["first_enthrone"].whole(), now["guide_step"].whole()));
  }
}

void crown(Player& player, int64_t state) {
  constexpr int kSentence = 104;
  const Json winner = rivals(player, state).el(1);
  enthrone(player, state, winner["uid"].whole());
  changeState(player, state, [&](Json& record) {
    for (const char* over : {"fight", "election"}) record.remove(over);
    record.set("independent", 1);
    record.set("crownedIn", weekOf(player.now()));
    record.set("crowned", winner["uid"]);
    record.set("guide_step", 1);
  });
  note(player, state, kSentence, {said(winner["uname"].text())});
}

const Later ends{"throneFight", [](Player& player, const Json& state) {
                   if (!stateRecord(player, state.whole())["fight"]) return;     // another has met its end before
                   crown(player, state.whole());
                   player.set("getPlayerInfo", "uchief", member(player, state.whole(), player.uid)["uchief"]);
                   tellAll(player, state.whole());
                 }};

// A king has what others need pieces of the seal for. Two of the strong fight with the first who claims it.
Json claim(Player& player) {
  constexpr int64_t kLasts = 600;
  constexpr int kRivals = 2;
  const int64_t state = stateOf(player);
  const Json now = throneOf(player), record = stateRecord(player, state);
  if (!isThroneOpen(player, state)) return refuse("王位之争尚未开启");
  if (now["user_throne_fight"].whole() == 1) return refuse("您已参与王位之争");
  enlist(player);
  const bool isKing = player.profile().post() == 1;
  if (!isKing && !pay(player, itemText(JADE_SEAL, now["piece_needCnt"].whole()))) return refuse("玉玺碎片不足");
  if (!record["fight"]) {
    Json rivals = Json::array();
    for (const Json& person : members(player, state))
      if (!person["state"] && rivals.size() < kRivals) rivals.add(person["uid"]);
    setOfState(player, state, "fight", Json::map({{"end_ts", player.now() + kLasts}, {"who", rivals}}));
  }
  changeState(player, state, "fight/who", [&](Json& who) { who.add(player.uid); });
  ends.at(player, stateRecord(player, state)["fight"]["end_ts"].whole(), state);
  tellAll(player, state);
  return ok();
}

// ---- What a new king does

std::string inventedTitle() {
  constexpr const char* kTitles[] = {"大夏", "北燕", "南梁", "永宁", "天启", "承平", "西凉", "建武", "景和", "长宁", "昭明", "东齐"};
  return kTitles[roll(0, std::ssize(kTitles) - 1)];
}

// Who plays in the imperial season reads the names of the states from his map.
void spread(Player& player, int64_t state, const std::string& title) {
  if (!isImperial(state)) return;
  const Json named = Json::map({{"state", state - kImperial}, {"independent_name", title}});
  for (Player* const each : player.everybody->there())
    if (isImperial(stateOf(*each))) each->changePart("getMapStep", 5, [&](Json& names) { rows::put(names, "state", named); });
  player.everybody->push(EventName::PUSH_STATE_CHANGE_NAME, Json::map({{"state", state - kImperial}, {"state_name", title}}));
}

// The first name is free. Later ones cost two cards; by "buys" he pays gold for those that he lacks.
Json rename(Player& player, const std::string& wanted, bool buys) {
  constexpr int kSentence = 111;
  constexpr size_t kLongest = 6 * 3;                       // bytes
  const int64_t state = stateOf(player), renamed = stateRecord(player, state)["renamed"].whole();
  if (player.profile().post() != 1 || throneOf(player)["state_independent"].whole() != 1) return refuse("只有独立国家的国王才能修改国号");
  if (!isName(wanted) || wanted.size() > kLongest) return refuse("国号长度不符");
  const Json states = player.everybody->world["states"];
  if (std::ranges::any_of(states, [&](const Json& other) { return isCalled(other["reign_title"].text(), wanted); })) return refuse("该国号已被使用");
  const int64_t cards = renamed == 0 ? 0 : 2, own = std::min(cards, held(player, kNameCard));
  const int64_t price = (cards - own) * ConfigData::row("item", kNameCard)["price"].whole();
  if (own < cards && !buys) return refuse("改名卡不足");
  if (!payGold(player, price)) return refuse("元宝不足");
  if (own > 0) pay(player, itemText(kNameCard, own));
  const std::string title = written(wanted);
  setOfState(player, state, "renamed", renamed + 1);
  setOfState(player, state, "reign_title", title);
  note(player, state, kSentence, {Json::map({{"type", 2}, {"value", title}})});
  spread(player, state, title);
  return ok(title, price);
}

// Whether he has named his state or not, the officials come next.
Json leadOn(Player& player) {
  constexpr int64_t kNext[] = {0, 2, 3, 5, 5, 6, 7};
  const int64_t step = throneOf(player)["guide_step"].whole();
  if (step < 1 || step >= std::ssize(kNext)) return ok(step);
  setOfState(player, stateOf(player), "guide_step", kNext[step]);
  return ok(kNext[step]);
}

const Command replies[] = {
    {"getStateIndependentInfo", [](Player& player, const Json&) { return ok(throneOf(player)); }},
    {"getThroneFightCountDown",                            // until another week begins
     [](Player& player, const Json&) {
       return isThroneOpen(player, stateOf(player)) ? ok(nextWeek(player.now()) - player.now()) : refuse("王位之争尚未开启");
     }},
    {"doThroneFight", [](Player& player, const Json&) { return claim(player); }},
    {"getThroneFightInfo",
     [](Player& player, const Json&) {
       const int64_t state = stateOf(player);
       return ok(Json::map({{"end_ts", stateRecord(player, state)["fight"]["end_ts"]}, {"rank", rivals(player, state)}}));
     }},
    {"getIndependentStateRandomStateName", [](Player&, const Json&) { return ok(inventedTitle()); }},
    {"changeStateReignTitle",
     [](Player& player, const Json& arguments) { return rename(player, arguments.el(1).text(), arguments.el(2).whole() == 2); }},
    {"updateIndependentStateGuideStep", [](Player& player, const Json&) { return leadOn(player); }},
};

}  // namespace
}  // namespace server
