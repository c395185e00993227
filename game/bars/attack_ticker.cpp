#include "game/bars/attack_ticker.h"

#include "engine/action.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/ui/question.h"

namespace {

constexpr float kAside = 640, kHeight = 8, kHome = 16;

std::string textOf(const CastleAttack& attack) {
  constexpr int kFirstArmy = 211, kLastArmy = 213;         // of activities; the last one has a name for each wave
  const int type = attack.type();
  const std::string left = timeText(std::max<int64_t>(0, attack.end() - getSvcTime()));
  if (type < kFirstArmy || type > kLastArmy) {
    const Spot from = Spot::of(attack.castleId());
    return tr("军情：{1}[{2}.{3}]进攻我的城池  {4}", {quoted(attack.lord()), from.x, from.y, left});
  }
  const std::vector<std::string> more = fields(attack.row["atk_info_ex"].text(), ',');
  const int wave = more.size() > 1 ? Json(more[1]).as<int>() : 0;
  if (type == kLastArmy) return tr("军情：{1}进攻我的城池  {2}", {ATKER_NAME_2(std::max(1, wave)), left});
  if (wave > 0) return tr("军情：第{1}轮{2}进攻我的城池  {3}", {wave, ATKER_NAME(type), left});
  return tr("军情：{1}进攻我的城池  {2}", {ATKER_NAME(type), left});
}

bool isSame(const Json& one, const Json& other) { return one && other && one["bid"] == other["bid"] && one["gtid"] == other["gtid"]; }

// The war view of his own castle, on the map.
void openView(const Json& attack) {
  tell(Tell::Toast, runs("查看进攻的敌对玩家"));
  if (!CastleAttack{attack}.castleId()) return;
  const Json castle = Uinfo::getCastleId();
  const Spot own = Spot::of(castle);
  GameUI::fadeTo("MapModNext", [castle, own] {
    openDialog("cst_cw_info", Json::map({{"castle_id", castle}, {"pos_x", own.x}, {"pos_y", own.y}, {"state", Uinfo::getUState()}}),
               BATTLE_TYPE::CITY_WAR);
  });
}

}  // namespace

AttackTicker::AttackTicker(Scope& scope, Widget itsPanel) : panel(std::move(itsPanel)), label(panel["lbl_def_info"]) {
  panel.onTap([this] {
    if (shown) openView(shown);
  });
  scope.on(EventName::WORLD_TIME_CLICK, [this](const Json&) { tick(); });
}

std::vector<Json> AttackTicker::attacks() const {
  std::vector<Json> all;
  for (const Json& list : bySource)
    for (const Json& attack : list) all.push_back(attack);
  return all;
}

void AttackTicker::update(const Json& list, std::string_view source) {
  constexpr std::string_view kSources[] = {"group", "act139", "act179"};
  const auto place = static_cast<size_t>(std::ranges::find(kSources, source) - kSources);
  if (place == bySource.size()) return;
  const bool atOnce = attacks().empty() || list.size() == 0;   // else the text changes at its next turn
  bySource[place] = list;
  if (atOnce) next();
}

void AttackTicker::tick() {
  constexpr int kShown = 10;
  if (shown) label.text(textOf({shown}));
  if (++seconds >= kShown && !attacks().empty()) next();
}

void AttackTicker::next() {
  constexpr double kSlide = 2;
  const std::vector<Json> all = attacks();
  const auto node = panel.node(), text = label.node();
  seconds = 0;
  node->stopActions();
  if (all.empty()) {
    text->stopActions();
    shown = {};
    node->run(sequence(fadeTo(kSlide, 0), hide()));
    return;
  }
  number = number < all.size() ? number : 0;
  const Json& attack = all[number++];
  panel.show().fade(255);
  text->stopActions();
  if (isSame(attack, shown)) {                             // it stays, also where another was about to take its place
    shown = attack;
    text->run(moveTo(kSlide, {kHome, kHeight}));
    return;
  }
  const auto enter = [this, attack] {                      // when the text before it has left; the army may have turned back meanwhile
    const std::vector<Json> now = attacks();
    const bool comes = std::ranges::any_of(now, [&attack](const Json& other) { return isSame(attack, other); });
    shown = comes || now.empty() ? attack : now.front();
    label.text(textOf({shown})).place({kAside, kHeight});
  };
  text->run(sequence(moveTo(shown ? kSlide : 0, {-kAside, kHeight}), call(enter), moveTo(kSlide, {kHome, kHeight})));
}
