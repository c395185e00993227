/*
 * Shows what can be done with a player beside his head: look at his card, befriend, ignore or mute
 * him. openPlayerMenu() opens the menu only if one of the last three is allowed, and the card
 * otherwise. The menu shows the entries that fit and adds the friend entry once the server's
 * friend check has come back. Muting goes on through a choice of time and a question before
 * Muted::add() is called.
 */
#include "game/chat/player_menu.h"

#include "game/chat/muted.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/friends/friends.h"
#include "game/platform/user.h"
#include "game/player/ignored.h"
#include "game/player/lord.h"
#include "game/player/profile.h"
#include "game/player/records.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/ui/managers.h"

namespace {

bool isOwn(const Profile& player) { return player.uid() == User::profile().uid(); }
// All three must hold: somebody else, the imperial city, and the post of King.
bool mayMute(const Profile& player) { return !isOwn(player) && BattleSeasonOperate::isImperialCity() && Uinfo::getPchief() == Post::King; }
bool mayIgnore(const Profile& player) { return !isOwn(player) && !Ignored::has(player.uid()); }
bool mayBefriend(const Profile& player) { return !isOwn(player) && friends::open(Tell::Silent); }

// Takes minutes and hands on seconds: 30 is shown as 30 minutes and becomes 1800. From 60 on whole
// hours are shown, 360 as 6; the division drops a rest, so a time such as 90 would be shown as 1
// hour.
void askToMute(const Profile& player, int64_t minutes) {
  constexpr int64_t kHour = 60;
  const bool isShort = minutes < kHour;
  yesno(session(),
        {.text = runs("确定要禁止{1}发言{2}{3}吗?", {}, {player.name(), isShort ? minutes : minutes / kHour, tr(isShort ? "分钟" : "小时")})},
        [player, minutes] { Muted::add(session(), player, minutes * 60); });
}

class PlayerMenu : public Dialog {
  static constexpr const char *kFriend = "img_2", *kBlock = "img_3", *kBan = "img_4";   // the entries around the buttons

 public:
  PlayerMenu() {
    on("btn_detail", [](const Profile& player) { openProfile(player.uid()); });
    on("btn_friend", [](const Profile& player) { friends::invite(session(), player.uid()); });
    on("btn_block", [](const Profile& player) { Ignored::add(session(), player); });
    on("btn_ban", [](const Profile& player) {
      openDialog("SetPlayerBanTime", player.name(), [player](const Json& minutes) { askToMute(player, minutes.whole()); });
    });
    for (const char* ofStates : {"img_5", "img_6"}) ui[ofStates].hide();
  }

 private:
  // The player is copied first, so that the action doesn't lean on a field of the dialog after
  // close(). The action runs last, when the menu is already closing, and may open a dialog of its
  // own.
  void on(const char* button, void (*act)(const Profile&)) {
    ui[button].onTap([this, act] {
      const Profile chosen = player;
      close();
      act(chosen);
    });
  }

  void open(const Args& given) override {                  // the head, and what is known of its player
    player = {given.el(2)};
    // Stays hidden until the check below has answered, since only then is it known whether he is a
    // friend already.
    ui[kFriend].hide();
    ui[kBlock].show(mayIgnore(player));
    ui[kBan].show(mayMute(player));
    stand(given.widget(1));
    if (!mayBefriend(player)) return;
    // The head is copied into the callback, because the arguments are only lent for the call of
    // open(). With the answer the menu is placed once more.
    friends::check(shown, player.uid(), [this, head = given.widget(1)](bool isFriend) {
      if (isFriend && !mayIgnore(player) && !mayMute(player)) {   // there is nothing else to choose
        close();
        return openProfile(player.uid());
      }
      ui[kFriend].show(!isFriend);
      stand(head);
    });
  }

  // Beside the head and down from it; where there is no room below, up from it.
  void stand(const Widget& head) const {
    constexpr float kBeside = 18, kFromBottom = 85;
    const NodePtr face = head.node();
    if (!face) {
      ui.place({WIN_SIZE().width / 2, WIN_SIZE().height / 2});
      return;
    }
    const Size menu = ui.size(), size = face->size();
    // Both corners are in world coordinates, with y growing upwards. A head in the left half gets
    // the menu on its right. With the head's top at 400 and a menu 350 high only 50 would remain,
    // less than kFromBottom, so the menu rises instead.
    const Point low = face->toWorld({}), high = face->toWorld({size.width, size.height});
    const bool right = low.x < WIN_SIZE().width / 2, rises = high.y - menu.height < kFromBottom;
    ui["Image_left"].show(right && !rises);
    ui["Image_right"].show(!right && !rises);
    // The anchor is the corner next to the head, so the point given below needs no menu size in
    // it. It has to be set for each side anew.
    ui.node()->setAnchor({right ? 0.f : 1.f, rises ? 0.f : 1.f});
    ui.place(ui.node()->parent()->toLocal({right ? high.x + kBeside : low.x - kBeside, rises ? std::max(low.y, kFromBottom) : high.y}));
  }

  Profile player{};
};

class MuteTime : public Dialog {
 public:
  MuteTime() {
    // In minutes: half an hour, 6 and 12 hours. The numbers in the button names are not the times.
    constexpr std::pair<const char*, int> kTimes[] = {{"btn_ban4", 30}, {"btn_ban8", 360}, {"btn_ban12", 720}};
    for (const auto& time : kTimes)
      ui[time.first].onTap([this, minutes = time.second] {
        // Copied before close() for the same reason as in the menu, then called with the minutes.
        const auto answer = chosen;
        close();
        answer(minutes);
      });
    ui["shade"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    chosen = given.call(2);
    write(
        ui["pnl_info"],
        runs("请选择对玩家|{1}|的禁言时间", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED, LightWindowTxtColor::CUSTOM}, {given.el(1)}, 32),
        kCentred);
  }

  std::function<void(const Json&)> chosen;
};

const Json kSample = Json::map({{"uid", 2003}, {"uname", "听雨"}, {"ulevel", 118}, {"uphoto", 27}, {"ustate", 1}});
const DialogEntry<PlayerMenu> menu{"ChatPlayerHead", {.layout = "onChatPlayerHead", .host = Host::Tip, .sample = {Widget(), kSample}}};
const DialogEntry<MuteTime> time{"SetPlayerBanTime", {.layout = "SetPlayerBanTime", .sample = {"听雨", [] {}}}};

}  // namespace

// For the player's own head all three are false, as each asks isOwn() first; so he comes to his
// card.
void openPlayerMenu(const Widget& head, const Profile& player) {
  if (mayIgnore(player) || mayMute(player) || mayBefriend(player))
    openDialog("ChatPlayerHead", head, player.row);
  else
    openProfile(player.uid());
}
