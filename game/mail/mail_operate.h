#pragma once
#include "engine/json.h"
#include "game/mail/mail_types.h"

// The player's mails, as the server sends them: InfoType::MAIL is [1, mails, unread ones by MailDisplayType].
namespace MailOperate {
MailDisplayType::Id getMailType(int64_t type);             // the page of the mail box that shows it
void addNewMail(const Json& mail);                         // one has come
}  // namespace MailOperate
