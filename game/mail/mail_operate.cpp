#include "game/mail/mail_operate.h"

#include "game/bars/main_btn_bar.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/records.h"
#include "game/player/session_loading.h"
#include "game/ui/managers.h"
#include "game/ui/sound.h"

namespace {

using namespace EventName;

const Getters entry{{.type = InfoType::MAIL, .question = asks("getMailsInfoInit2"), .whole = true}};

const Loads listening{Loads::EVENTS, [] {
                        session().on(NEW_MAIL, [](const Json& push) {
                          const Json mail = decoded(push);
                          if (!mail) return;
                          SoundPlayer::play(SoundType::LETTER);
                          MailOperate::addNewMail(mail);
                        });
                        session().on(PROCESS_ACTIVE, [](const Json&) {
                          refetch(session(), {InfoType::MAIL}, [](bool) { EventCenter::dispatchEvent(MAIL_REFRESH, true); });
                        });
                        session().on(RENEWED, [](const Json&) { EventCenter::dispatchEvent(MAIL_REFRESH, true); });
                      }};

struct Box {                                               // what is kept, to be changed and kept again
  Json kept = Uinfo::getInfoFromLocal(InfoType::MAIL);
  Json mails = kept.el(2), unread = kept.el(3), complete = kept.el(4);

  void count(const Json& mail, int64_t more) {
    const std::string category = std::to_string(pageOfMail(Mail{mail}.type()));
    unread.set(category, std::max<int64_t>(0, unread[category].whole() + more));
  }
  void keep(bool fewer = false) const {
    getterOf(InfoType::MAIL)->take(Json::array({1, mails, unread, complete}), {});
    EventCenter::dispatchEvent(MAIL_REFRESH, fewer);
  }
};

void change(int64_t id, const char* field, int value) {
  Box box;
  Json mail = rows::find(box.mails, Mail::kId, id);
  if (!mail || mail[field] == Json(value)) return;
  if (std::string_view(field) == "isread") box.count(mail, -1);
  mail.set(field, value);
  rows::put(box.mails, Mail::kId, mail);
  box.keep();
}

void readAll(int64_t category) {
  Box box;
  Json all = Json::array();
  for (Json mail : box.mails) {
    if (pageOfMail(Mail{mail}.type()) == category) mail.set("isread", 1);
    all.add(mail);
  }
  box.mails = all;
  box.unread.set(std::to_string(category), 0);             // also of those that aren't loaded
  box.keep();
}

void remove(const std::vector<int64_t>& ids) {
  Box box;
  for (const int64_t id : ids) {
    const Json mail = rows::find(box.mails, Mail::kId, id);
    if (mail && !Mail{mail}.isRead()) box.count(mail, -1);
    rows::remove(box.mails, Mail::kId, id);
  }
  box.keep(true);
}

void addOlder(const Json& mails, int64_t category) {       // fewer than a page: these were the last
  Box box;
  for (const Json& mail : mails)
    if (!rows::find(box.mails, Mail::kId, Mail{mail}.id())) box.mails.add(mail);
  if (mails.size() < kMailsAPage) box.complete.set(std::to_string(category), true);
  box.keep();
}

}  // namespace

Json MailOperate::getMails(int64_t category) {
  Json some = Json::array();
  for (const Json& mail : Box().mails)
    if (pageOfMail(Mail{mail}.type()) == category) some.add(mail);
  return some;
}

Mail MailOperate::getMail(int64_t id) { return {rows::find(Box().mails, Mail::kId, id)}; }
int64_t MailOperate::getUnreadNum(int64_t category) { return Box().unread[std::to_string(category)].whole(); }

Json MailOperate::getLoaded(int page, int64_t category) {
  const Json all = getMails(category);
  if (all.size() == 0 && !Box().complete[std::to_string(category)].flag()) return {};      // there may be some
  Json some = Json::array();
  for (int64_t place = (page - 1) * kMailsAPage + 1; place <= std::min<int64_t>(all.size(), page * kMailsAPage); ++place) some.add(all.el(place));
  return some;
}

void MailOperate::getMailByPage(Scope& scope, int page, int64_t category, std::function<void(const Json& mails)> then) {
  const bool isLoaded = getMails(category).size() >= page * kMailsAPage || Box().complete[std::to_string(category)].flag();
  if (isLoaded) return then ? then(getLoaded(page, category)) : void();
  ask(scope, Request("getMailsInfoByPage2", page, category).quiet().once().store([category](const Reply& reply) { addOlder(reply.el(2), category); }),
      [page, category, then = std::move(then)](const Reply&) {
        if (then) then(getLoaded(page, category));
      });
}

void MailOperate::addNewMail(const Json& mail) {
  if (Box box; !rows::find(box.mails, Mail::kId, Mail{mail}.id())) {
    box.mails.insert(1, mail);
    box.count(mail, 1);
    box.keep();
  }
  const bool isOwnScout = Mail{mail}.type() == MailType::IVT && Scouting{Mail{mail}.content()}.isOwn();
  if (isOwnScout) openDialog("Mail", Mail{mail}.id(), "ivt_auto");
}

void MailOperate::readMail(const Mail& mail) {
  if (mail.isRead()) return;
  change(mail.id(), "isread", 1);
  ask(session(), Request("readMail", mail.id()).quiet());
}

void MailOperate::readAllMails(Scope& scope, int64_t category, Fn then) {
  ask(scope, Request("doReadAllMails", category).store([category](const Reply&) { readAll(category); }), [then = std::move(then)](const Reply&) {
    tell(Tell::Toast, runs("已读所有邮件"));
    then();
  });
}

void MailOperate::lockMail(Scope& scope, const Mail& mail, bool locked, Fn then) {
  const auto keep = [id = mail.id(), locked](const Reply&) { change(id, "is_lock", locked ? 1 : 0); };
  ask(scope, Request(locked ? "lockMail" : "unlockMail", mail.id()).store(keep), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

void MailOperate::getReward(Scope& scope, const Mail& mail, Tell refusal, Fn then) {
  const auto taken = [id = mail.id()](const Reply&) { change(id, "isget", 1); };
  Request request("getMailReward", mail.id());
  ask(scope, request.lenient().once().tell(refusal).store(gained(2)).store(taken), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

bool MailOperate::canDelete(const Mail& mail, Tell how) {
  if (mail.hasGift()) {
    tell(how, runs("有奖励尚未领取,请先去领取奖励"));
    return false;
  }
  if (mail.isLocked()) {
    tell(how, runs("无法删除已加锁邮件"));
    return false;
  }
  return true;
}

void MailOperate::deleteMail(Scope& scope, const Mail& mail, Fn then) {
  if (!canDelete(mail, Tell::Window)) return;
  ask(scope, Request("delMail", mail.id()).store([id = mail.id()](const Reply&) { remove({id}); }), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

void MailOperate::deleteMails(Scope& scope, const std::vector<int64_t>& ids, Fn then) {
  if (ids.empty()) return tell(Tell::Window, runs("未选中邮件"));
  ask(scope, Request("delMails", fmt::format("{}", fmt::join(ids, ","))).store([ids](const Reply&) { remove(ids); }),
      [count = ids.size(), then = std::move(then)](const Reply&) {
        tell(Tell::Toast, runs("成功删除{1}封邮件", {}, {count}));
        then();
      });
}
