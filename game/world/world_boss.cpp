// The boss of the world: whoever beats him opens a further area to everybody. His medal beside the map, and the attack of the day.
#include "engine/ui/layout.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/heroes/attack.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/refetch.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

struct Boss {
  const char *name, *medal, *picture, *title, *opens, *text;
};
constexpr Boss kBosses[] = {
    {"Vaskor", "map/title/title_1.jpg", "ui_hp/images/img_0441.png", "ui_zh/img_05.png", "击败后开启州城", "击败Vaskor后开启州城区域"},
    {"Tellun", "map/title/title_2.jpg", "ui_hp/images/img_0440.png", "ui_zh/img_04.png", "击败后开启皇城", "击败Tellun后开启皇城区域"},
};
const Boss& bossOf(const Json& record) {                   // an unknown one looks like the first
  const auto found = std::ranges::find(kBosses, record["name"].text(), &Boss::name);
  return found == std::end(kBosses) ? kBosses[0] : *found;
}

struct State {
  Scope& session;
  Json boss{};                                             // as last seen from the map; nothing while there is none
};
SessionState<State> my;

void look() {
  const auto take = [](const Json& boss) {
    if (my->boss && !boss) refetch(my->session, {InfoType::WORLD_AREAS});   // his end has opened one
    my->boss = boss;
    mapSide().redraw();
  };
  ask(my->session, Request("getWorldBossInfo").quiet().on(0, [take](const Reply&) { take({}); }),
      [take](const Reply& reply) { take(reply.el(2).size() > 0 ? reply.el(2) : Json()); });
}

class Detail : public Dialog {
 public:
  Detail() {
    ui["btn_atk"].onTap([this] { fight(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    boss = {};
    renewDaily();
    ask(shown, Request("getWorldBossInfo").wait(Wait::Quiet), [this](const Reply& reply) { draw(reply.el(2)); });
  }

  bool isFree() const { return boss["atkCount"].whole() <= 0; }
  void draw(const Json& record) {
    boss = record;
    const Boss& look = bossOf(boss);
    ui["img_boss"].picture(look.picture);
    ui["img_boss_name"].picture(look.title);
    ui["boss_desc"].text(tr(look.text));
    ui["lbl_cost"].text(isFree() ? tr("每日可免费攻打一次，伤敌越多奖励越多") : tr("今日次数已用完"));
    ui["btn_atk"].text(isFree() ? tr("挑战BOSS") : tr("明日再战"));
    layouts::setStyle(*ui["btn_atk"].node(), isFree() ? "to-red" : "to-grey");
    const int64_t left = boss["sumBlood"].whole(), all = boss["sumMaxBlood"].whole();
    ui["hp_bar"].percent(percentOf(left, all, 100));
    ui["lbl_percent"].text(fmt::format("{}/{}", countText(left), countText(all)));
  }

  void fight() {
    if (!boss) return;
    if (!isFree()) return tell(Tell::Window, runs("主公今日已挑战，请您明日再来"));
    attack({.kind = AttackKind::WorldBoss, .land = boss});
    close();
  }

  Json boss{};
};
const DialogEntry<Detail> detail{"world_boss_detail", {.layout = "world_boss_detail"}};

const Loads entry{Loads::WORLD, [] {
                    constexpr int kFirst = 1;              // above all other events
                    for (const Boss& boss : kBosses)
                      mapSide().add(my->session, {.place = kFirst,
                                                  .picture = boss.medal,
                                                  .text = [&boss]() -> std::optional<std::string> {
                                                    if (!my->boss || &bossOf(my->boss) != &boss) return {};
                                                    return tr(boss.opens);
                                                  },
                                                  .tap = [] { openDialog("world_boss_detail"); }});
                    my->session.on(EventName::WORLD_BOSS_UPD, [](const Json&) { look(); });
                    look();
                  }};

}  // namespace
