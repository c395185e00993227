// The window about a town, a castle or a field: whose it is, what it brings, who guards it, and what can be done there.
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/areas.h"
#include "game/world/castle_buttons.h"
#include "game/world/land_detail.h"
#include "game/world/land_look.h"
#include "game/world/output.h"
#include "game/world/war_groups.h"

namespace {

using namespace LandType;

struct View {
  int type;
  void (*show)(const LandDetail&);
};
constexpr View kViews[] = {{CASTLE, showCastle},   {TOWN, showTown},           {FAMOUS, showFamousCity}, {NEW_FAMOUS, showFamousCity},
                           {CAPITAL, showCapital}, {NEW_CAPITAL, showCapital}, {SILVER_MINE, showField}, {WOODLAND, showField},
                           {FARMLAND, showField},  {IRON_MINE, showField},     {GOLD_MINE, showField},   {STATE_CAPITAL, showStateCapital}};

constexpr const char* kBlocks[] = {"lbl_hint", "pnl_people",  "pnl_drop",         "pnl_guards",      "pnl_lord",    "pnl_player",
                                   "pnl_res",  "lbl_protect", "btn_chg_cityname", "btn_chg_npcname", "btn_profile", "btn_set_ally_def"};

class CheckCstInfo : public Dialog {
 public:
  CheckCstInfo() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    land = {given.el(1)};
    const auto found = std::ranges::find(kViews, land.type(), &View::type);
    if (found == std::end(kViews)) return close();
    const bool isNeutral = land.type() == STATE_CAPITAL && land.ownLevel() == 1 && land.state() == 0;
    view = isNeutral ? showNeutralCapital : found->show;
    refresh();
    if (given.widget(2)) Actions::dialogAction(shown, ui["frame"], DIALOG_ACTION::SCALE);
  }

  void refresh() override {
    for (const char* block : kBlocks) ui[block].hide();
    for (const NodePtr& button : std::vector(ui["btns"].node()->children())) button->setVisible(false);
    ui["lbl_title"].text(tr("城池详情"));
    ui["img_state"].show(land.kind().group != LandKind::Group::Resource).picture(stateLook(land.state()).flag);
    ui["lbl_pos"].text(fmt::format("({},{})", land.spot().x, land.spot().y));
    drawLand(ui["place"], land);
    const auto again = [this](const Json& changed) {
      for (const std::string& field : changed.fields()) land.row.set(field, changed[field]);
      refresh();
    };
    if (view) view({ui, shown, life, land, shown.guard(again), shown.guard([this] { close(); })});
  }

  Land land;
  void (*view)(const LandDetail&) = nullptr;
};

Json sample() {
  return Json::parse(
      R"({"pos_x": 120, "pos_y": 80, "castle_id": 1120080, "land_type": 1001, "land_lv": 9, "state": 1, "cqr_uid": 1, "castle_name2": "广牧"})");
}
const DialogEntry<CheckCstInfo> entry{"CheckCstInfo", {.layout = "CheckCstInfo", .sample = {sample()}}};

}  // namespace

void LandDetail::write(std::string_view name, std::string_view owner) const {
  ui["lbl_name"].text(name);
  ui["lbl_owner"].text(owner);
}

void LandDetail::offer(const char* button, Fn act) const { ui[button].show().onTap(std::move(act)); }
void LandDetail::hint(std::string_view text) const { ui["lbl_hint"].show(!text.empty()).text(text); }

void LandDetail::drop(const Json& items) const {
  const Items all = kindsOf(items);
  ui["pnl_drop"].show(!all.empty());
  fillItems(ui["reward_list"], all, {.count = false, .cell = "reward_item"});
}

void LandDetail::protection(int64_t until) const {
  const Widget label = ui["lbl_protect"];
  label.show(until > getSvcTime());
  if (until > getSvcTime())
    countdown(shown, label, {.end = until, .style = TimeText::Words, .pattern = runs("剩余保护时间:{1}")}, [label] { label.hide(); });
}

void LandDetail::offerMail() const {
  const Json holder = land.keeper();
  if (!isLord(holder) || isHimself(holder)) return;
  offer("btn_send_mail",
        [town = land, holder] { openDialog("personal_mail", Json::map({{"uname", town.name()}, {"ustate", town.state()}, {"uid", holder}})); });
}

void LandDetail::offerNewName() const {
  offer("btn_chg_cityname", [detail = *this] {
    if (Uinfo::getPchief() == 0) return tell(Tell::Toast, runs("只有官员才能修改城名"));
    const auto renamed = [detail](const Json& city) {
      const std::string name = Land{city}.name();
      detail.again(Json::map({{"castle_name", name}, {"castle_name2", name}}));
    };
    openDialog("chg_city_name", detail.land.row, detail.land.castleId(), detail.land.name(), renamed);
  });
}

void LandDetail::offerWar() const {
  const std::set<std::string_view> buttons = detailButtons(land, askerOf(land));
  if (buttons.contains("btn_nw_info"))
    offer("btn_nw_info", [detail = *this] {
      detail.close();
      openDialog("cst_nw_info", detail.land.row);
    });
  if (buttons.contains("btn_nw_atk"))
    offer("btn_nw_atk", [detail = *this] {
      detail.close();
      WarGroups::declare(detail.life, detail.land.row);
    });
}

bool isLord(const Json& holder) {
  constexpr int64_t kFirst = 10;                           // states have lower numbers
  return holder.whole() >= kFirst;
}
bool isHimself(const Json& holder) { return holder.whole() == User::profile().uid(); }

bool LandDetail::isOwn() const { return Uinfo::getUState() > 0 && land.state() == Uinfo::getUState(); }
bool LandDetail::isInSeason() const { return BattleSeasonOperate::isImperialCity() && land.spot().isCentral(); }
