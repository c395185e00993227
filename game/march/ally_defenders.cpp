// The heroes of friends who help to defend a place: the player's own castle, or one of his state, where he may send some.
#include "game/battle/log.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/heroes/attack.h"
#include "game/heroes/hero_face.h"
#include "game/march/attack_kinds.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/state/state_look.h"
#include "game/ui/empty_list.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/world/land_look.h"

namespace {

// One who is there. His hero has two names on the wire.
struct Defender {
  Json row{};
  int hero() const { return Hero{row}.id(); }
  int64_t soldiers() const { return Hero{row}.soldiers(); }
};

// In whose power it is to send him home.
struct Place {
  bool isOwn;
  const char *leave, *question, *command;
  bool (*canLeave)(const Defender&);
  Json (*id)(const Defender&);
};
constexpr Place kHome{
    true, "请退", "请退武将 {1}", "fireHelpHero", [](const Defender&) { return true; }, [](const Defender& who) { return who.row["id"]; }},
    kElsewhere{false,
               "撤回",
               "撤回武将 {1}",
               "backHeroHelp",
               [](const Defender& who) { return who.row["hid"] && Profile{who.row}.uid() == User::profile().uid(); },
               [](const Defender& who) { return who.row["hid"]; }};

class AllyDefenders : public Dialog {
 public:
  explicit AllyDefenders(const Place& which) : place(which) {
    ui["pnl_place"].show(!place.isOwn);
    ui["btn_help"].show(!place.isOwn).onTap([this] { help(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the record of the land
    land = {given.el(1)};
    defenders.clear();
    most.reset();
    if (!place.isOwn) drawPlace();
    refresh();
    sayNothing(ui["list"]);
    fetch();
  }
  void fetch() {
    ask(shown, Request("getCastleHelpDefendHeroInfo", place.isOwn ? Uinfo::getCastleId() : land.castleId()).wait(Wait::Quiet),
        [this](const Reply& reply) {
          defenders.clear();
          for (const Json& row : reply.el(2)) defenders.push_back({row});
          most = reply.el(3).whole();
          refresh();
        });
  }

  void drawPlace() const {
    const StateLook state = stateLook(land.state());
    const bool isCastle = land.kind().group == LandKind::Group::Castle;
    drawLand(ui["place"], land);
    ui["img_state"].show(land.state() > 0).picture(state.flag);
    ui["lbl_place"].text(tr("Lv.{1} {2}", {land.level(), quoted(land.townName())}));
    ui["lbl_owner"].show(isCastle).text(tr("城主:[{1}]{2}", {state.shortName, quoted(land.name())}));
    ui["lbl_pos"].text(tr("[{1}.{2}]", {land.spot().x, land.spot().y}));
  }

  void refresh() override {
    int64_t soldiers = 0;
    for (const Defender& each : defenders) soldiers = plus(soldiers, each.soldiers());
    const auto told = [this](const Json& count) { return most ? count : Json("-"); };
    write(ui["pnl_count"],
          runs("驻防武将 |{1}/{2}|   兵力 |{3}", {kInk, kValue, kInk, kValue},
               {told(defenders.size()), told(most.value_or(0)), told(countText(soldiers))}, 25),
          kCentred);
    fillList(ui["list"], "ally_defender", defenders, [this](const Widget& cell, const Defender& who, int number) { draw(cell, who, number); });
  }
  void draw(const Widget& cell, const Defender& who, int number) {
    const int hero = who.hero();
    cell["number"].show(place.isOwn).text(std::to_string(number));
    cell["portrait"].show(static_cast<bool>(ConfigData::find("monst", hero)));
    if (cell["portrait"].shown()) drawHero(cell["portrait"], faceOfMonster(hero));
    cell["player"].text(tr("Lv.{1} {2}", {Profile{who.row}.level(), quoted(Profile{who.row}.name())}));
    cell["hero"].text(ConfigData::getHeroName(hero));
    cell["soldiers"].text(countText(who.soldiers()));
    cell["btn_leave"].show(place.canLeave(who)).text(tr(place.leave)).onTap([this, who] { sendHome(who); });
  }

  void sendHome(const Defender& who) {
    yesno(shown, {.text = runs(place.question, {}, {ConfigData::getHeroName(who.hero())})}, [this, who] {
      ask(shown, Request(place.command, place.id(who)).store([](const Reply&) { heroesLeft(); }), [this](const Reply&) { fetch(); });
    });
  }
  void help() {
    if (most) {
      land.row.set("cur_help_count", defenders.size());
      land.row.set("max_help_hero", *most);
    }
    attack({.kind = AttackKind::Help, .land = land.row, .done = shown.guard(Fn([this] { close(); }))});
  }

  static constexpr Color kInk = LightWindowTxtColor::CUSTOM, kValue = LightWindowTxtColor::GREEN;
  const Place& place;
  Land land{};
  std::vector<Defender> defenders;
  std::optional<int64_t> most;                             // who may be there at once; nothing before the server has told of them
};
const DialogEntry<AllyDefenders> home{"ShowMyCityAllyDef", {.layout = "AllyDefenders"}, kHome},
    elsewhere{"ShowCityAllyDef",
              {.layout = "AllyDefenders",
               .sample = {Json::map({{"land_type", 10001},
                                     {"land_lv", 26},
                                     {"state", 1},
                                     {"castle_name", "听雨"},
                                     {"castle_name2", "主城"},
                                     {"pos_x", 241},
                                     {"pos_y", 262},
                                     {"castle_id", 1241262}})}},
              kElsewhere};

}  // namespace
