// The arena: his rank, whom he could challenge, who defends his place, and what has happened there.
#include "game/arena/arena.h"
#include "game/arena/yard.h"
#include "game/battle/log.h"
#include "game/battle/soldier.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/profile.h"
#include "game/ui/countdown.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

void drawRival(const Widget& player, const Json& row) {
  const Profile lord{row};
  loadPlayerHead(player["face"], lord.head());
  player["img_sign"].picture(officePicture(lord.office()));
  player["lbl_lv"].text(tr("Lv.{1}", {lord.level()}));
  player["lbl_name"].text(lord.name());
  player["lbl_power"].text(countText(Rival{row}.defence()));
}

class BattleArenaMain : public Dialog {
 public:
  BattleArenaMain() {
    ui["btn_rank"]["btn"].onTap([] { openDialog("Rank", 4); });
    ui["btn_battle_records"]["btn"].onTap([] { openDialog("BattleArenaRecords"); });
    ui["btn_adjust_team"].onTap([] { openDialog("BattleArenaAdjustTeam", Duty::ArenaDefence); });
    ui["btn_instead_players"].onTap([this] { changeRivals(); });
  }

 private:
  void open(const Args& given) override {                  // after a duel: "refresh" for new rivals, "records" for the list of duels
    refreshOn({EventName::STANDING_CHANGED, EventName::HERO_CHANGED});
    renewDaily();
    fetchStanding(shown, [this, then = given.el(1).text()](const Json& all) {
      rivals.assign(all.begin(), all.end());
      std::ranges::stable_sort(rivals, {}, [](const Json& row) { return Rival{row}.rank(); });
      showRivals();
      if (then == "refresh") changeRivals();
      if (then == "records") openDialog("BattleArenaRecords");
    });
    refresh();
  }

  void refresh() override {
    const Standing& own = standing();
    ui["lbl_rank"].text(std::to_string(own.rank));
    ui["lbl_lasttime"].text(fmt::format(" {}/{}", own.left, own.aDay));
    ui["lbl_countdown"].show(own.rested > getSvcTime());
    if (own.rested > getSvcTime())
      countdown(shown, ui["lbl_countdown"], {.end = own.rested, .style = TimeText::MinuteSecond, .pattern = runs("({1})")},
                [this] { ui["lbl_countdown"].hide(); });
    ui["lbl_dps"].text(countText(own.defence));

    std::vector<int> places = HeroOperate::ids(Duty::ArenaDefence);
    const auto fighter = [&](size_t place) { return generalKind(place < places.size() ? HeroOperate::getHeroCurSkin(places[place]) : ""); };
    const std::array kinds{fighter(0), fighter(1)};        // the first two of his own spar with each other
    if (std::exchange(sparring, kinds) != kinds) fillYard(ui["scene"], kinds, Duel::Goes);
    places.resize(HeroOperate::slots(Duty::ArenaDefence));
    fillList(ui["list_defense"], "arena_hero", places, [](const Widget& cell, int hero) { drawArenaHero(cell, HeroOperate::getHeroByHid(hero)); });
  }

  void showRivals() {
    fillList(ui["list_players"], "BattleArenaPlayer", rivals, [](const Widget& cell, const Json& row) {
      drawRival(cell["player"], row);
      cell["rank"].text(std::to_string(Rival{row}.rank()));
      cell["player"]["face"].onTap([row] { openDialog("BattleArenaPlayerDetail", row); });
      cell["btn_challenge"].onTap([row] { openDialog("BattleArenaAdjustTeam", Duty::ArenaAttack, row); });
    });
  }
  void changeRivals() {
    ask(shown, Request("refreshPersonalArenaTarget").tell(Tell::Toast), [this](const Reply& reply) {
      const Json others = reply.el(2);
      rivals.assign(others.begin(), others.end());
      showRivals();
    });
  }

  std::vector<Json> rivals;
  std::array<std::string, 2> sparring;                     // who is on the yard
};

// Another lord of the arena, and who defends his place.
class BattleArenaPlayerDetail : public Dialog {
 public:
  BattleArenaPlayerDetail() {
    for (const char* way : {"pnl_zhezhao", "btn_close"}) ui[way].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    const Json row = given.el(1);
    drawRival(ui["player"], row);
    ui["lbl_rank"].text(tr("排行：{1}", {Rival{row}.rank()}));
    ui["list_defense_heros"].clear();
    ask(shown, Request("getPersonalArenaTargetHero", Rival{row}.uid()).tell(Tell::Toast), [this](const Reply& reply) {
      fillList(ui["list_defense_heros"], "arena_hero", reply.el(2), [](const Widget& cell, const Json& hero) { drawArenaHero(cell, hero); });
    });
  }
};

const Json kRival =
    Json::map({{"target_uid", 2008}, {"uname", "踏月归来"}, {"ulevel", 105}, {"uphoto", 16}, {"uoffice_lv", 10}, {"rank", 9}, {"def_score", 102425}});
const DialogEntry<BattleArenaMain> arena{"BattleArenaMain", {.layout = "BattleArenaMain", .title = "竞技场", .full = true}};
const DialogEntry<BattleArenaPlayerDetail> rival{"BattleArenaPlayerDetail", {.layout = "BattleArenaPlayerDetail", .sample = {kRival}}};

}  // namespace
