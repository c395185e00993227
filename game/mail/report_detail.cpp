#include "game/mail/report_detail.h"

#include "game/battle/log.h"
#include "game/config/spot.h"
#include "game/player/records.h"
#include "game/player/share.h"
#include "game/ui/chat_text.h"

ReportDetail::ReportDetail(Report report, const char* sharing) : kind(report) {
  ui["btn_share"].onTap([this, sharing] {
    if (share) return tell(Tell::Window, runs("无法分享他人的邮件"));
    shareMail(shown, sharing, mail.id(), [this] { refresh(); });
  });
  ui["btn_replay"].onTap([this] { replay(shown, fight, watcher); });
}

void ReportDetail::open(const Args& given) {
  fight = {};
  MailDetail::open(given);
  const auto arrived = [this](const Reply& reply) {
    take(reply);
    refresh();
    scrollTo(ui["list"], 1, 2);
  };
  getReport(shown, kind, mail.id(), share, arrived, [this] { refused(); });
}

void ReportDetail::refresh() {
  const MailShares today{Uinfo::getInfoFromLocal(InfoType::MAIL_SHARE)};
  const bool isFree = today.left() > 0;
  ui["lbl_free"].show(isFree);
  ui["lbl_pay"].show(!isFree);
  ui["lbl_gold"].text(std::to_string(today.price()));
  ui["btn_share"].show(!share);
  ui["btn_replay"].show(static_cast<bool>(fight));
  MailDetail::refresh();
}

Runs placeLink(const Json& castleId) {
  const Spot spot = Spot::of(castleId);
  return spot.x > 0 && spot.y > 0 ? delegateMsg2(delegateLocation(fmt::format("[{},{}]", spot.x, spot.y)), 26, kMailInk, Ground::Paper) : Runs();
}
