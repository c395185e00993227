#include "game/mail/mail_operate.h"

#include "game/bars/main_btn_bar.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/uinfo.h"
#include "game/ui/managers.h"

namespace {

using namespace EventName;

const Getters entry{{.type = InfoType::MAIL, .question = asks("getMailsInfoInit2"), .whole = true}};

const Loads listening{Loads::EVENTS, [] {
                    session().on(NEW_MAIL, [](const Json& push) {
                      if (const Json mail = decoded(push)) MailOperate::addNewMail(mail);
                    });
                    session().on(PROCESS_ACTIVE,
                                 [](const Json&) { refetch(session(), {InfoType::MAIL}, [](bool) { EventCenter::dispatchEvent(MAIL_REFRESH); }); });
                  }};

}  // namespace

MailDisplayType::Id MailOperate::getMailType(int64_t type) {
  switch (type) {
    case MailType::SYSTEM:
    case MailType::UPDATE: return MailDisplayType::SYSTEM;
    case MailType::PRIVATE: return MailDisplayType::PRIVATE;
    case MailType::BATTLE_NORMAL:
    case MailType::COLLECT:
    case MailType::COLLECT_BATTLE: return MailDisplayType::WILD;
    default: return MailDisplayType::BATTLE;
  }
}

void MailOperate::addNewMail(const Json& mail) {
  const Json box = Uinfo::getInfoFromLocal(InfoType::MAIL);
  if (Json mails = box.el(2), unread = box.el(3); !rows::find(mails, "mid", mail["mid"].whole())) {
    const std::string page = std::to_string(getMailType(mail["mtype"].whole()));
    mails.insert(1, mail);
    unread.set(page, unread[page].whole() + 1);
    getterOf(InfoType::MAIL)->take(Json::array({1, mails, unread}), {});
  }
  EventCenter::dispatchEvent(MAIL_REFRESH);
  const bool isOwnScout = mail["mtype"].whole() == MailType::IVT && Json::parse(mail["content"].text())["type"].whole() == 1;
  if (isOwnScout) openDialog("Mail", mail["mid"], "ivt_auto");
}
