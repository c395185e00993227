// The mail box: four pages of mails, ten at a time, and what can be done with one or with all of them.
#include "engine/ui/layout.h"
#include "game/bars/main_btn_bar.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/mail/mail_detail.h"
#include "game/mail/mail_operate.h"
#include "game/mail/mail_row.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/ui/actions.h"
#include "game/ui/choice.h"
#include "game/ui/empty_list.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"
#include "game/ui/swipe.h"
#include "game/ui/touch.h"

namespace {

using namespace MailDisplayType;
constexpr MailDisplayType::Id kPages[] = {SYSTEM, BATTLE, WILD, PRIVATE};

// New ones first, then those with something to fetch; the latest of each first.
std::vector<Mail> sorted(const Json& rows) {
  std::vector<Mail> mails;
  for (const Json& row : rows) mails.push_back({row});
  const auto rank = [](const Mail& mail) { return !mail.isRead() ? 0 : mail.hasGift() ? 1 : 2; };
  std::ranges::stable_sort(mails, std::less(), [&](const Mail& mail) { return std::pair(rank(mail), -mail.time()); });
  return mails;
}

// What is special about a mail: a thing that is meant for him, or a gift that waits.
std::string markOf(const Mail& mail) {
  constexpr int64_t kResources = 4;
  for (const std::string& entry : fields(mail.row["show_item"].text(), ','))
    if (const std::vector<int64_t> item = numbers(entry, '|'); item.size() > 1 && item[0] > kResources && item[1] == ownUid())
      return getItemPath(asInt(item[0]));
  return mail.hasGift() ? "ui/icon/icon_94.png" : "";
}

class MailBox : public Dialog {
 public:
  MailBox() {
    for (const int page : kPages) tab(page).onTap([this, page] { tabs.choose(page); });
    onPull(ui["list_mail"], [this] { shown.after(0, [this] { turn(number - 1); }); }, [this] { shown.after(0, [this] { turn(number + 1); }); });
    ui["btn_opt_1"].onTap([this] { pick(!picking); });
    ui["btn_opt_2"].onTap([this] {
      if (picking)
        deletePicked();
      else
        MailOperate::readAllMails(shown, tabs.chosen(), [this] { pick(false); });
    });
  }

 private:
  // With a mail and its kind: "ivt_auto" and "battle_auto" open it at once. With the number of a share it is another player's, and he the third.
  void open(const Args& given) override {
    const std::string kind = given.el(2).text();
    const Json share = given.el(5);
    refetch(shown, {InfoType::MAIL_SHARE});
    refreshOn({EventName::MAIL_REFRESH});
    shown.on(EventName::MAIL_REFRESH, [this](const Json& fewer) {
      if (fewer.flag()) first();                           // older ones move up, which the client may not have
    });
    picking = false;
    if (share && openShared(kind, given)) return;
    const bool opensOne = kind == "ivt_auto" || kind == "battle_auto";
    tabs.start(kind == "ivt_auto" ? BATTLE : kind == "battle_auto" ? WILD : firstWithNews());
    if (!opensOne) return Actions::listFadeInItem(ui["list_mail"]);
    if (const Mail mail = MailOperate::getMail(given.el(1).whole())) openMail(mail);
  }
  void closed() override { EventCenter::dispatchEvent(EventName::CLOSE_MAIL); }

  static bool openShared(const std::string& kind, const Args& given) {
    const bool gathered = kind == "collect", seen = kind == "ivt";
    Json mail = gathered ? given.el(4) : Json::map({{Mail::kId, given.el(1)}});
    if (!mail[Mail::kId] || (!gathered && !seen && kind != "battle")) return false;
    mail.set("mtype", gathered ? MailType::COLLECT : seen ? MailType::IVT : MailType::BATTLE_NORMAL);
    openMail({mail}, given.el(5), given.el(3).whole());
    return true;
  }

  static int firstWithNews() {
    const auto* const found = std::ranges::find_if(kPages, [](int page) { return MailOperate::getUnreadNum(page) > 0; });
    return found == std::end(kPages) ? SYSTEM : *found;
  }

  Widget tab(int page) const { return ui[fmt::format("btn_tab_{}", page)]; }

  void first() {
    number = 1;
    refresh();
    scrollTo(ui["list_mail"], 1, kMailsAPage);
    MailOperate::getMailByPage(shown, 1, tabs.chosen(), [this](const Json& mails) {
      if (mails.size() == 0) refresh();                    // now it is known that there are none
    });
  }
  void turn(int to) {
    if (to < 1) return tell(Tell::Toast, runs("已经是最前面了"));
    MailOperate::getMailByPage(shown, to, tabs.chosen(), [this, to](const Json& mails) {
      if (to > 1 && mails.size() == 0) return tell(Tell::Toast, runs("没有更多的邮件了"));
      number = to;
      refresh();
      scrollTo(ui["list_mail"], 1, kMailsAPage);
    });
  }

  void refresh() override {
    for (const int page : kPages) redPoint(tab(page), static_cast<int>(std::min<int64_t>(MailOperate::getUnreadNum(page), 1000)));
    const Json mails = MailOperate::getLoaded(number, tabs.chosen());
    ui["btn_opt_1"].text(tr(picking ? "取消操作" : "批量删除"));
    ui["btn_opt_2"].text(tr(picking ? "删除" : "全部已读"));
    layouts::setStyle(*ui["btn_opt_2"].node(), picking ? "to-red" : "to-gold");
    fillList(ui["list_mail"], "mail_item", sorted(mails), [this](const Widget& cell, const Mail& mail) { drawMail(cell, mail); });
    if (!mails) sayNothing(ui["list_mail"]);
    townBelow(ui, ui["list_mail"]);
  }

  void drawMail(const Widget& cell, const Mail& mail) {
    const MailRow row = mailRow(mail);
    const std::string mark = markOf(mail);
    if (row.head)
      loadPlayerHead(cell["img_icon"], *row.head);
    else
      cell["img_icon"].clear().picture(row.icon);        // a portrait before it may have left its light
    cell["check"].show(picking).tick(std::ranges::count(picked, mail.id()) > 0);   // leaves the texts less room
    for (const auto& [part, text] : {std::pair("pnl_title", row.title), {"pnl_info", row.info}})
      write(cell[part], oneLine(text, cell[part].size().width), kLeft);
    cell["lbl_time"].text(mailTime(mail.row));
    cell["img_unread"].show(!mail.isRead());
    cell["img_read"].show(mail.isRead());
    cell["img_lock"].show(mail.isLocked());
    cell["img_mark"].picture(mark).show(!mark.empty());
    drawTouch(cell, mail);
  }

  void drawTouch(const Widget& cell, const Mail& mail) {
    constexpr float kButton = 190;
    const Widget row = cell["pnl_row"], below = cell["btn_swipe"];
    closeSwipe(row, below);
    if (picking) return void(row.onTap([this, mail] { tick(mail); }));
    onSwipe(row, below, kButton, [mail] { openMail(mail); });
    below.text(tr(mail.isLocked() ? "解锁" : "删除")).onTap([this, mail] {
      if (mail.isLocked())
        MailOperate::lockMail(shown, mail, false);
      else
        MailOperate::deleteMail(shown, mail);
    });
  }

  // ---- Many at once

  void pick(bool on) {
    picking = on;
    picked.clear();
    if (on)
      for (const Json& row : MailOperate::getMails(tabs.chosen()))
        if (const Mail mail{row}; MailOperate::canDelete(mail, Tell::Silent)) picked.push_back(mail.id());
    refresh();
  }
  void tick(const Mail& mail) {
    if (std::erase(picked, mail.id()) == 0 && MailOperate::canDelete(mail, Tell::Toast)) picked.push_back(mail.id());
    refresh();
  }
  void deletePicked() {
    MailOperate::deleteMails(shown, picked, [this] { pick(false); });
  }

  Choice tabs{[this](int page, bool on) { setTabButtonFontColor(tab(page), on); },
              [this](int) {
                picking = false;
                first();
              }};
  int number = 1;                                          // of the ten that show
  bool picking = false;
  std::vector<int64_t> picked{};                           // mails to be deleted, as he ticked them
};
const DialogEntry<MailBox> entry{"Mail", {.layout = "Mail", .title = "邮件", .help = HelpID::MAIL, .full = true}};

}  // namespace
