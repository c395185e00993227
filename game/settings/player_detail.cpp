// The player himself: who he is, how far he has come, how soon he is rested, and the doors to all that is his own.
#include "engine/action.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/items/remedy.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/profile.h"
#include "game/player/stamina.h"
#include "game/state/state_look.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

struct Bar {
  const char *name, *marker;
};
constexpr Bar kExp{"pb_exp", "ui_1334/images/img_482.png"}, kTili{"pb_tili", "ui_1334/images/img_483.png"};

// From beyond the left edge to the middle, wherever that is by then.
void walkIn(const Widget& figure) {
  const auto stand = [](Node& node, double away) {
    const float room = node.parent()->size().width, width = node.size().width;
    node.setPosition({(room - width) / 2 + node.anchor().x * width - static_cast<float>(away) * room, node.position().y});
  };
  figure.node()->stopActions();
  figure.node()->run(tween(0.4, 1, 0, stand, ease::in));
}

class PlayerDetail : public Dialog {
 public:
  PlayerDetail() {
    ui["btn_card"]["btn"].onTap([] { openProfile(User::profile().uid()); });
    ui["btn_rename"]["btn"].onTap([this] { openDialog("ChangeName", Fn(shown.guard([this] { appear(); }))); });
    ui["btn_option"]["btn"].onTap([] { openDialog("OptionGate"); });
    ui["btn_advice"]["btn"].onTap([] { Platform::openHelpAdviceUrl(); });
    ui["btn_tili"].onTap([this] { PlayerInfo::buyTili(shown); });
    ui["btn_vip"].onTap([] { openDialog("VIP"); });
    ui["btn_charge"].onTap([] { openCharge(); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::UPDATE_TILI, EventName::INFO_CHANGED});
    appear();
  }

  void appear() {
    refresh();
    Actions::dialogAction(shown, ui["frame"], DIALOG_ACTION::SCALE);
    walkIn(ui["img_head"]);
    for (const Bar& bar : {kExp, kTili})
      progressFromZero(shown, ui[bar.name], 0.4, [this, bar](double) { addTipToProgressBar(ui[bar.name], bar.marker); });
  }

  void refresh() override {
    const Profile player = User::profile();
    const StateLook state = stateLook(player.state());
    loadPlayerHead(ui["img_head"], kOwnHead, HeadForm::Large);
    ui["img_state"].picture(state.flag);
    ui["plate"]["lbl_lv"].text(fmt::format("Lv.{}", player.level()));
    for (const char* place : {"plate", "btn_card"}) ui[place]["lbl_name"].text(player.name());
    ui["lbl_power"].text(countText(player.power()));
    ui["lbl_office"].text(ConfigData::getOfficeName(player.office()));
    ui["lbl_state"].text(state.name);
    ui["lbl_server"].text(tr(User::serverName()));
    ui["lbl_uid"].text(std::to_string(player.uid()));
    ui["lbl_vip"].text(fmt::format("v{}", player.vip()));
    drawGrowth(player);
    drawTili();
  }

  // The lord's level grows by experience, at some of its steps by friendship.
  void drawGrowth(const Profile& player) {
    const bool byFriends = player.risesByFriends();
    ui["pnl_exp"].show(!byFriends);
    ui["pnl_friend"].show(byFriends);
    fill("exp", player.experience(), ConfigData::getExpOfPlayerLvUp(player.level() + 1));
    fill("friend", player.friendship(), ConfigData::find("lv_role", player.level())["role_point"].whole());
    addTipToProgressBar(ui[kExp.name], kExp.marker);
  }

  void fill(std::string_view what, int64_t has, int64_t needed) {
    ui[fmt::format("lbl_{}", what)].text(fmt::format("{}/{}", countText(has), countText(needed)));
    ui[fmt::format("pb_{}", what)].percent(percentOf(has, needed));
  }

  void drawTili() {
    constexpr int kFull = 100;
    const int64_t tili = PlayerInfo::getTili();
    ui["lbl_tili"].text(fmt::format("{}/{}", tili, kFull));
    ui[kTili.name].percent(static_cast<double>(tili));
    addTipToProgressBar(ui[kTili.name], kTili.marker);
    if (tili >= kFull) return void(ui["lbl_time"].text(tr("已满")));
    countdown(shown, ui["lbl_time"], {.end = getSvcTime() + PlayerInfo::getTiliLeftTime(), .style = TimeText::MinuteSecond});
  }
};
const DialogEntry<PlayerDetail> entry{"PlayerDetail", {.layout = "PlayerDetail", .title = "主公信息", .help = HelpID::PLAYER, .full = true}};

}  // namespace
