/*
 * Builds the lines that say what something needs and draws them into the cells a panel already
 * has. The needs functions read the state of the player at the moment of the call, so a line
 * doesn't follow later changes and has to be made anew. An unmet line may carry a button whose
 * press leads to a way of meeting it.
 */
#include "game/buildings/conditions.h"

#include "game/city/building_team.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"

namespace {

void draw(const Widget& cell, const Condition& condition, const ConditionInk& ink) {
  const bool waits = *condition.tip;
  cell["img_check"].picture(condition.met ? "look/met.png" : "look/unmet.png").fade(waits ? 0 : 255);   // its place stays
  // With a held amount, the red goes to that part and the name keeps its usual colour.
  cell["lbl_text"].text(condition.text).color(condition.met || !condition.held.empty() ? ink.text : ink.unmet);
  cell["lbl_held"].text(condition.held).color(condition.met ? ink.enough : ink.unmet);
  cell["lbl_tip"].text(tr(condition.tip)).color(ink.unmet);
  cell["btn"].show(*condition.button).text(tr(condition.button)).onTap(condition.press);
}

}  // namespace

void fillConditions(const Widget& panel, const std::vector<Condition>& conditions, const ConditionInk& ink) {
  const NodePtr here = panel.node();
  if (!here) return;
  auto next = conditions.begin();
  for (const NodePtr& child : here->inside().children()) {
    const Widget cell(child);
    // Only cells with a mark take a condition, in the order of the children; spare conditions
    // beyond the last such cell are not drawn.
    if (!cell.has("img_check")) continue;                  // a heading
    cell.show(next != conditions.end());
    if (next != conditions.end()) draw(cell, *next++, ink);
  }
}

Condition needsBuilder(Fn leave) {
  constexpr int kOfferedFrom = 15;
  using BuildingTeam::listState, BuildingTeam::State;
  Condition line{.text = tr("空闲的建造队"), .met = listState(1) == State::Free || listState(2) == State::Free};
  if (line.met) return line;
  // The second queue can be opened only while it is still locked and he has reached level 15.
  // Otherwise the line has a tip and no button.
  if (listState(2) != State::Lock || Uinfo::getPlayerLv() < kOfferedFrom) {
    line.tip = "已达上限";
    return line;
  }
  line.button = "开启";
  line.press = [leave = std::move(leave)] {
    leave();
    openDialog("BuildingTeamAdd");
  };
  return line;
}

Condition needsPalace(int64_t level, Fn visit) {
  Condition line{.text = tr("官府 等级{1}级", {level}), .met = Uinfo::getBuildingLvByType(BuildingType::PALACE) >= level};
  if (line.met || !visit) return line;
  line.button = "前往";
  line.press = std::move(visit);
  return line;
}
Condition needsPlayer(int64_t level) { return {.text = tr("主公 等级{1}级", {level}), .met = Uinfo::getPlayerLv() >= level}; }

Condition needsItems(const Item& cost, const Source& source, bool showsHeld) {
  const int64_t held = getItemNum(cost.id);
  const std::string name = ConfigData::getItemName(cost.id), need = numberFormat(cost.count);
  // Translated as one text and then cut at the bar: 500 needed and 320 held give "name 500/" and
  // "320". A translation has to keep the bar, or both[1] doesn't exist.
  const std::vector<std::string> both = fields(tr("{1} {2}/|{3}〔cost, held〕", {name, need, numberFormat(held)}));
  Condition line{.text = tr("{1} {2}", {name, need}), .met = cost.count <= held};
  if (showsHeld) {
    line.text = both[0];
    line.held = both[1];
  }
  if (line.met) return line;
  line.button = "获取";
  line.press = [cost, source] { remedy(cost, source); };
  return line;
}
