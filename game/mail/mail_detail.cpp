#include "game/mail/mail_detail.h"

#include "game/bars/main_btn_bar.h"
#include "game/config/ids.h"
#include "game/core/texts.h"
#include "game/mail/mail_operate.h"
#include "game/ui/managers.h"

namespace {

const char* detailOf(int type) {
  switch (type) {
    case MailType::BATTLE_NORMAL:
    case MailType::BATTLE_STATE:
    case MailType::BATTLE_CITY: return "MailDetail_br";
    case MailType::IVT: return "MailDetail_ivt";
    case MailType::COLLECT:
    case MailType::COLLECT_BATTLE: return "MailDetail_gat";
    case MailType::PRIVATE: return "MailDetail_pri";
    case MailType::UPDATE: return "MailDetail_update";
    default: return "MailDetail_sys";
  }
}

}  // namespace

MailDetail::MailDetail() {
  ui["btn_close"].onTap([this] { close(); });
  ui["btn_left"].onTap([this] {
    const bool locks = !mail.isLocked();
    if (!share) MailOperate::lockMail(shown, mail, locks, [this, locks] { change("is_lock", locks ? 1 : 0); });
  });
  ui["btn_right"].onTap([this] {
    if (!share && !mail.isLocked()) MailOperate::deleteMail(shown, mail, [this] { close(); });
  });
}

void MailDetail::open(const Args& given) {
  mail = {given.el(1)};
  share = given.el(2);
  watcher = given.el(3) ? given.el(3).whole() : ownUid();
  shown.on(EventName::MAIL_REFRESH, [this](const Json&) {
    const Mail now = MailOperate::getMail(mail.id());
    if (share || !now || now.row == mail.row) return;
    mail = now;
    refresh();
  });
  refresh();
}

void MailDetail::refresh() {
  const bool fixed = share || mail.isLocked();
  ui["btn_left"].picture(fixed ? "ui_hp/button/btn_0165.png" : "ui_hp/button/btn_0164.png");
  ui["btn_left"]["lbl_btn"].text(tr(mail.isLocked() && !share ? "解锁" : "加锁"));
  ui["btn_right"].picture(fixed ? "ui_hp/button/btn_0166.png" : "ui_hp/button/btn_0163.png");
  for (const char* button : {"btn_left", "btn_right"}) ui[button].grey(static_cast<bool>(share));   // another's mail is only read
  draw();
}

void MailDetail::change(const char* field, int value) {
  if (mail.row[field] == Json(value)) return;
  mail.row.set(field, value);
  refresh();
}

void MailDetail::closed() {
  if (share) DialogManager.closeDialogByName("Mail");      // which was opened for it alone
}

void MailDetail::drawHead(const Json& sent) {
  ui["lbl_time"].text(mailTime(sent));
  ui["lbl_tip"].text(daysLeft(sent));
}

void MailDetail::drawText(const Runs& text) {
  constexpr float kLowest = 190;
  const Widget panel = ui["pnl_text"];
  const float width = panel.size().width;
  panel.size({width, std::max(kLowest, textSize(text, width).height)});
  write(panel, text);
}

void MailDetail::drawLines(const Widget& panel, const Runs& text, Stand stand) {
  const float width = panel.size().width;
  panel.show(!text.empty()).size({width, textSize(text, width).height});
  write(panel, text, stand);
}

void MailDetail::drawRewards(const Items& rewards) {
  ui["pnl_reward"].show(!rewards.empty());
  fillList(ui["grid_reward"], "mail_reward_item", rewards, [](const Widget& cell, const Item& item) {
    const ItemView view = getItemInfo(item);
    drawItem(cell["cell"], item, {.count = false});
    cell["lbl_name"].text(tr(item.id == JEWEL ? "将星:{1} x{2}" : "{1} x{2}", {view.name, numberFormat(view.count)}));
  });
}

void openMail(const Mail& mail, const Json& share, int64_t watcher) {
  if (!share) MailOperate::readMail(mail);
  openDialog(detailOf(mail.type()), mail.row, share, watcher ? Json(watcher) : Json());
}
