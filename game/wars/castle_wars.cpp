// The wars of players over a castle, or over a field of the centre, and the way to a new one.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/attack.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/city_war.h"
#include "game/wars/war_group.h"

namespace {

class CastleWars : public Dialog {
 public:
  CastleWars() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_atk"].onTap([this] { begin(shown.guard(Fn([this] { load(); }))); });
  }

 private:
  void open(const Args& given) override {                  // the land, and the kind of battle
    land = {given.el(1)};
    isOverField = given.el(2).whole() == BATTLE_TYPE::AREA_WAR;
    wars = {};
    refresh();
    load();
    const auto follow = [this](const Reply& reply) { return hearsOfAny(reply) ? refresh() : close(); };
    shown.every(kWarNews, [this, follow] { ask(shown, question().quiet().refused(follow), follow); });
  }

  Request question() const { return Request("getPlayerGroupInfoDetailByPos", land.castleId()); }
  void load() {
    Request request = question();
    request.refused([this](const Reply& reply) { take(reply); });
    request.failed([this] { close(); });
    ask(shown, std::move(request), [this](const Reply& reply) { take(reply); });
  }

  bool hearsOfAny(const Reply& reply) {                    // a refusal says in words that there are none
    wars = reply.el(1).whole() == 1 ? reply.el(2) : Json();
    return wars.size() > 0;
  }

  void take(const Reply& reply) {
    if (hearsOfAny(reply)) return refresh();
    close();
    if (!reply.el(2)) return;
    if (isOwn()) return tell(Tell::Window, runs("本城没有城战"));
    const bool begins = land.type() != LandType::NOTHING && land.type() != LandType::OPEN && land.kind().group != LandKind::Group::Mystery;
    if (begins) begin({});
  }

  void begin(Fn then) const {
    const bool isField = BattleSeasonOperate::isImperialCity() && (land.row["is_occupy"].flag() || land.type() == LandType::OPEN);
    attack({.kind = isField ? AttackKind::LandWar : AttackKind::CityWar, .land = land.row, .done = std::move(then)});
  }

  bool isOwn() const { return land.row["state"] && land.state() == Uinfo::getUState(); }

  void refresh() override {
    const bool isImperial = BattleSeasonOperate::isImperialCity();
    ui["btn_atk"].show(!isOverField && !isOwn() && !rows::find(wars, "atk_uid", User::profile().uid()));
    fillList(ui["cw_list"], "cst_cw_item", wars, [this, isImperial](const Widget& cell, const Json& war) {
      drawCityWar(shown, cell, readCityWar(war, isImperial), "{1}", shown.guard(Fn([this] { load(); })));
    });
  }

  Land land{};
  Json wars{};
  bool isOverField = false;
};
const DialogEntry<CastleWars> entry{
    "cst_cw_info",
    {.layout = "cst_cw_info",
     .sample = {Json::parse(R"({"castle_id": 1241262, "pos_x": 241, "pos_y": 262, "land_type": 10001, "land_lv": 39, "state": 1})"),
                BATTLE_TYPE::CITY_WAR}}};

}  // namespace
