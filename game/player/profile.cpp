/*
 * Draws another player's row in a list and opens the dialogs about him: his card, and a letter
 * once the server has answered who he is.
 */
#include "game/player/profile.h"

#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/player/gate.h"
#include "game/player/ignored.h"
#include "game/player/portraits.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

void drawProfile(const Widget& cell, const Profile& player, bool offline) {
  loadPlayerHead(cell["head"]["face"], player.head(), HeadForm::Small, {.gray = offline});
  cell["head"].grey(offline);
  // The office goes before the flag; with no office told and no state above 0 the sign is hidden.
  cell["img_sign"]
      .show(player.tellsOffice() || player.state() > 0)
      .picture(player.tellsOffice() ? officePicture(player.office()) : stateLook(player.state()).flag);
  cell["lbl_lv"].text(tr("Lv.{1}", {player.level()}));
  cell["lbl_name"].text(player.name());
  cell["lbl_title"].show(player.tellsPower());
  cell["lbl_power"].show(player.tellsPower()).text(countText(player.power()));
}

std::string officePicture(int level) {
  constexpr int kFirst = 219, kHighest = 19;
  // Levels 0 to 19 are icons 219 to 238; a level of 25 shows 238 too.
  return fmt::format("ui/icon/icon_{}.png", kFirst + std::clamp(level, 0, kHighest));
}

void openProfile(int64_t uid) { openDialog("other_player_info", uid); }

bool mayWriteTo(int64_t uid, Tell how) {
  const bool isIgnored = Ignored::has(uid);
  if (isIgnored) tell(how, runs("无法向屏蔽的玩家发送邮件"));
  // Not asked for an ignored player, so he causes one message and not two.
  return !isIgnored && allowed({.level = 30, .text = "主公等级{1}级可发送邮件"}, how);
}

void writeMail(int64_t uid) {
  ask(session(), Request("getTargetPlayerInfo", uid), [uid](const Reply& reply) {
    Json addressee = reply.el(2);
    addressee.set("uid", uid);
    openDialog("personal_mail", addressee);
  });
}
