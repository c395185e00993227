// The card that a player sends to friends outside of the game: who he is, and the way to him as a code.
#include "engine/data/files.h"
#include "engine/host/system.h"
#include "engine/ui/layout.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"
#include "game/ui/screen_shot.h"

namespace {

constexpr const char* kFile = "act125_share.png";

std::string invitationAddress() {
  return fmt::format("{}/gamefi/i.php?sid={}&uid={}&platform={}&channel={}", Config::getMainServer(), User::serverId(), User::uid,
                     escaped(Platform::getPlatformName()), escaped(Platform::getChannel()));
}

void drawCard(const Widget& card) {
  drawQrCode(card["img_qr"], invitationAddress());
  loadPlayerHead(card["head"]["face"]);
  card["lbl_lv"].text(tr("Lv.{1}", {Uinfo::getPlayerLv()}));
  card["lbl_name"].text(Uinfo::getPlayerName());
}

class InvitationCard : public Dialog {
 public:
  InvitationCard() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_share"].onTap([this] { share(); });
  }

 private:
  void refresh() override {
    drawCard(ui);
    ui["btn_share"].grey(!canShare());
  }

  static bool canShare() { return Platform::getPlatformOSType() != "local"; }
  void share() {
    if (!canShare()) return tell(Tell::Toast, runs("local类型无法分享"));
    const NodePtr shot = layouts::make("InviteFriendShareShot");
    drawCard(Widget(shot));
    if (!shotWithClean(Widget(shot), kFile)) return tell(Tell::Window, runs("图片保存失败"));
    Platform::shareLocalPicture(shown, Files::writable(kFile), [this](bool done) {
      tell(Tell::Toast, runs(done ? "分享成功" : "分享失败"));
      if (done) close();
    });
  }
};

const DialogEntry<InvitationCard> entry{"InviteFriendShare", {.layout = "InviteFriendShare"}};

}  // namespace
