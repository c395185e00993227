/*
 * Puts together how a state is drawn and what it is called, out of fixed tables and the names the
 * server has given. Whether the imperial city is in play picks the set of pictures, short names
 * and animations, while a given name takes the place of the built-in one in both cases. The given
 * names live in one array for the session, which the update and reset functions write and
 * stateLook reads. A look is a copy made at the moment of the call, so whoever shows one must ask
 * again after a name has changed.
 */
#include "game/state/state_look.h"

#include <array>

#include "game/config/names.h"
#include "game/core/session.h"
#include "game/state/season.h"
#include "game/ui/colors.h"

namespace {

struct State {
  Scope& session;
  // An empty string means that none was given. Place 0 stays empty, as updateStateName takes only
  // 1 to 3, so the neutral side keeps its built-in name.
  std::array<std::string, 4> names{};                      // where the server gave another than the built-in one
};
SessionState<State> my;

// The place in the table is the number of the state. The full rows go by position, so their
// pictures must keep the order of the fields in StateFlags; the neutral row names just two and
// leaves the rest empty.
constexpr StateFlags kFlags[] = {
    {.flag = "ui_hp/icon/icon_067.png", .town = "forheros/state/b_0.png"},
    {"ui_hp/icon/icon_064.png", "ui_hp/icon/icon_087.png", "ui_hp/icon/icon_0111.png", "map/effects/cw_base_0_1.png", "ui_hp/icon/icon_064.png",
     "forheros/state/b_1.png", "forheros/state/f1.png", "ui_hp/icon/icon_0303.png", "ui_hp/icon/icon_0306.png"},
    {"ui_hp/icon/icon_065.png", "ui_hp/icon/icon_088.png", "ui_hp/icon/icon_0112.png", "map/effects/cw_base_0_2.png", "ui_hp/icon/icon_065.png",
     "forheros/state/b_2.png", "forheros/state/f2.png", "ui_hp/icon/icon_0304.png", "ui_hp/icon/icon_0307.png"},
    {"ui_hp/icon/icon_066.png", "ui_hp/icon/icon_089.png", "ui_hp/icon/icon_0113.png", "map/effects/cw_base_0_3.png", "ui_hp/icon/icon_066.png",
     "forheros/state/b_3.png", "forheros/state/f3.png", "ui_hp/icon/icon_0305.png", "ui_hp/icon/icon_0308.png"}};
constexpr StateFlags kImperialFlags[] = {
    {.flag = "ui_hp/icon/icon_067.png", .town = "forheros/state/f0_1.png"},
    {"ui_hp/icon/icon_064_1.png", "ui_hp/icon/icon_087_1.png", "ui_hp/icon/icon_0111_1.png", "ui_hp/icon/icon_0561.png", "ui_hp/button/btn_0591.png",
     "forheros/state/f1_1.png", "forheros/state/f1_1.png", "ui_hp/icon/icon_064_1.png", "ui_hp/icon/icon_064_1.png"},
    {"ui_hp/icon/icon_065_1.png", "ui_hp/icon/icon_088_1.png", "ui_hp/icon/icon_0112_1.png", "ui_hp/icon/icon_0562.png", "ui_hp/button/btn_0592.png",
     "forheros/state/f2_1.png", "forheros/state/f2_1.png", "ui_hp/icon/icon_065_1.png", "ui_hp/icon/icon_065_1.png"},
    {"ui_hp/icon/icon_066_1.png", "ui_hp/icon/icon_089_1.png", "ui_hp/icon/icon_0113_1.png", "ui_hp/icon/icon_0563.png", "ui_hp/button/btn_0593.png",
     "forheros/state/f3_1.png", "forheros/state/f3_1.png", "ui_hp/icon/icon_066_1.png", "ui_hp/icon/icon_066_1.png"}};
constexpr const char* kColourNames[] = {"群雄", "蓝", "红", "绿"};
constexpr const char *kAnimations[] = {"npc", "wei", "shu", "wu"}, *kImperialAnimations[] = {"npc", "blue", "red", "green"};

bool isState(int state) { return state >= 1 && state <= 3; }

}  // namespace

StateLook stateLook(int number) {
  // Every number outside 1 to 3 falls to row 0, so 7 is shown as neutral and can't read past the
  // tables.
  const int state = isState(number) ? number : 0;
  const bool imperial = BattleSeasonOperate::isImperialCity();
  const std::string& given = my->names[state];
  return {(imperial ? kImperialFlags : kFlags)[state], given.empty() ? STATE_NAME_COMPELET_ORIGIN(state) : given,
          imperial ? tr(kColourNames[state]) : STATE_NAME_ORIGIN(state), (imperial ? kImperialAnimations : kAnimations)[state], STATE_CLR[state]};
}

void resetStateName(const Json& names) {
  // No list leaves the names alone. A list that is there replaces them all, so a state it doesn't
  // mention goes back to its built-in name.
  if (!names) return;
  restoreStateNames();
  for (const Json& each : names) updateStateName(each["state"].as<int>(), each["independent_name"].text());
}

void updateStateName(int state, std::string_view name) {
  // An empty name is passed over and does not take back an earlier one. Translation and quoting
  // happen here, so stateLook hands the name out as it is kept.
  if (isState(state) && !name.empty()) my->names[state] = quoted(CommonUtil::trasnlateSvcStr(name));
}

void restoreStateNames() { my->names = {}; }
