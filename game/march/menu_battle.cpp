// The page of the state's wars: what is fought for, by whom, and how long still.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/march/left_menu.h"
#include "game/march/marches.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/player_events.h"
#include "game/player/uinfo.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/lists.h"
#include "game/wars/war_groups.h"
#include "game/world/land.h"

namespace {

int64_t endOf(const Json& war) { return (war["end_ts"] ? war["end_ts"] : war["timestamp"]).whole(); }
int targetState(const Json& war) { return (war["aim_state"] ? war["aim_state"] : war["def_state"]).as<int>(); }

Land targetOf(const Json& war) {
  const Spot spot = Spot::of(war["aim_pos"]);
  const Json level = war["new_inner_castle"]["castle_lv"] ? war["new_inner_castle"]["castle_lv"]
                     : war["land_lv"]                     ? war["land_lv"]
                                                          : war["def_land_lv"];
  return {Json::map({{"pos_x", spot.x},
                     {"pos_y", spot.y},
                     {"castle_id", war["aim_pos"]},
                     {"land_type", war["land_type"] ? war["land_type"] : war["def_land_type"]},
                     {"land_lv", level},
                     {"state", targetState(war)}})};
}

std::string nameOf(const Json& war) {
  const std::string name = war["castle_name"].text();
  return name.empty() ? trDb(ConfigData::getNpcCastle(Spot::of(war["aim_pos"]), currentSeason().imperial)["castle_name"]).text() : name;
}

class WarPage {
 public:
  WarPage(Widget itsPage, Scope& itsLife) : page(std::move(itsPage)), life(itsLife) {
    using namespace EventName;
    page["btn_back"].onTap([] { LeftMenu::turnTo(LeftMenu::Page::Main); });
    life.on({MARCHES_CHANGED, NATION_WAR_END, PROCESS_ACTIVE, CASTLE_MOVED, FLY_AWAY}, [this](const Json&) { fetch(); });
    life.on(WORLD_TIME_CLICK, [this](const Json&) { tick(); });
    onDecoded(life, PUSH_STATE_BATTLE, [this](const Json& push) { add(push["gtid"]); });
    fetch();
  }

  void fetch() {
    constexpr int kCentre = 12;
    const bool isInCentre = Spot::of(Uinfo::getCastleId()).area() == kCentre;
    ask(life, Request(isInCentre ? "getAllCenterGroups" : "getAllGroups").wait(Wait::Quiet).once(), [this](const Reply& reply) {
      constexpr int64_t kOther = 103;
      wars = Json::array();
      for (const Json& war : reply.el(2))
        if (const int64_t kind = war["g_type"].whole(); kind == BATTLE_TYPE::NATION_WAR || kind == kOther) wars.add(war);
      rows::sort(wars, {{"end_ts", Down}, {"gtid", Down}});
      LeftMenu::call(LeftMenu::Page::Wars, wars.size() > 0);
      draw();
    });
  }

 private:
  void add(const Json& group) {
    LeftMenu::call(LeftMenu::Page::Wars, true);
    if (rows::find(wars, "gtid", group.whole())) return;
    ask(life, Request("getGroupsByGtid", group).wait(Wait::Quiet).tell(Tell::Silent), [this](const Reply& reply) {
      if (reply.el(2).size() == 0) return;
      wars.insert(1, reply.el(2));
      draw();
    });
  }

  void draw() {
    fillList(page["list_battle"], "MapBattleItem", wars, [](const Widget& cell, const Json& war) {
      const int state = targetState(war);
      constexpr float kSmall = 0.45f, kSmaller = 0.26f;    // large towns
      const Land target = targetOf(war);
      drawLand(cell["place"].scale(target.side() > 1 ? kSmaller : kSmall), target);
      cell["img_side"].picture(state == Uinfo::getUState() ? "ui_hp/icon/icon_075.png" : "ui_hp/icon/icon_076.png");
      cell["name"].text(nameOf(war)).color(stateLook(state).color);
      drawTime(cell, war);
      cell.onTap([aim = war["aim_pos"]] { GameUI::switchToWorldCastle(aim); });
    });
  }
  static void drawTime(const Widget& cell, const Json& war) {
    cell["time"].text(timeText(std::max<int64_t>(0, endOf(war) - getSvcTime()), TimeText::HourClock));
  }

  void tick() {
    const int64_t before = wars.size();
    for (int64_t number = before; number > 0; --number)
      if (endOf(wars.el(number)) < getSvcTime()) wars.remove(number);
    if (wars.size() != before) return draw();
    for (int number = 1; number <= wars.size(); ++number)
      if (const Widget cell = cellAt(page["list_battle"], number)) drawTime(cell, wars.el(number));
  }

  Widget page;
  Scope& life;
  Json wars = Json::array();
};

const LeftPage entry{LeftMenu::Page::Wars, "MenuBattle", [](const Widget& page, Scope& life) -> Fn {
                       const auto wars = std::make_shared<WarPage>(page, life);
                       return [wars] { wars->fetch(); };
                     }};

}  // namespace
