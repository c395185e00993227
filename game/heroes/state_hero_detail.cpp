// A famous general of the state: what he is worth, and who holds him or how he is won.
#include "game/core/texts.h"
#include "game/heroes/famous_general.h"
#include "game/heroes/hero_sheet.h"
#include "game/player/lord.h"
#include "game/player/own_growth.h"
#include "game/state/state_look.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

class StateHeroDetail : public Dialog {
 public:
  StateHeroDetail() {
    ui["btn_visit"].onTap([this] { leaveFor(visit); });
    ui["btn_female_visit"].onTap([this] { leaveFor(sendLady); });
    ui["btn_owner"].onTap([this] {
      if (owner > 0) openDialog("other_player_info", owner);
    });
  }

 private:
  // His record, a visit, the player's lady whom he can't resist, her visit, whether ladies have won as many as they may, and which of
  // both visits can be made now.
  void open(const Args& given) override {
    const Json record = given.el(1);
    visit = given.call(2);
    sendLady = given.call(4);
    owner = record["owner"].whole();
    const Hero hero{record["hero_info"]};
    drawSheet(ui, hero, ConfigData::getFamousHeroInc(hero.row));

    const auto status = record["status"].as<FamousGeneral::Status>();
    const bool isFree = status == FamousGeneral::Free, byLady = given.el(3) && !given.el(5).flag();
    ui["pnl_free"].show(status != FamousGeneral::Won);
    ui["btn_visit"].show(isFree && !byLady).grey(!given.el(6).flag());
    ui["btn_female_visit"].show(isFree && byLady).grey(!given.el(7).flag());
    ui["lbl_wait"].show(status == FamousGeneral::Waiting);
    ui["pnl_owner"].show(status == FamousGeneral::Won);
    const bool isTold = static_cast<bool>(record["owner_state"]);
    const StateLook state = stateLook(isTold ? record["owner_state"].as<int>() : Uinfo::getUState());
    ui["lbl_state"].text(tr("【{1}】", {state.shortName})).color(state.color);
    ui["lbl_owner"].text(isTold ? record["owner_name"].text() : Uinfo::getPlayerName());
  }

  void leaveFor(const std::function<void(const Json&)>& act) {             // he may be won when the question is answered
    const auto go = act;
    close();
    go({});
  }

  std::function<void(const Json&)> visit, sendLady;
  int64_t owner = 0;
};
const Json kSample = Json::parse(R"({"hid": 1000202, "status": 2, "owner": 2019, "owner_state": 1, "owner_name": "醉卧沙场", "hero_info":
  {"h_id": 1000202, "h_lv": 60, "h_qua": 5, "h_military": 1, "h_exp": 418000, "h_max_exp": 652000, "h_blood": 18600, "h_blood_max": 18600, "loyalty": 85,
   "h_atk": 5512, "h_def": 3980, "h_atk_inc_v": 33000, "h_def_inc_v": 20000, "h_blood_inc_v": 24000}})");
const DialogEntry<StateHeroDetail> entry{
    "StateHeroDetail", {.layout = "StateHeroDetail", .title = "国家武将", .help = HelpID::STATE_GENERAL, .full = true, .sample = {kSample}}};

}  // namespace
