#pragma once
#include <vector>

#include "game/core/scope.h"
#include "game/mail/mail.h"
#include "game/ui/question.h"

// The mails that the client has loaded, the latest first, and how many wait unread on each page of the box, also of those that it hasn't.
// InfoType::MAIL keeps them: [1, mails, unread ones, pages that are complete], the last two by MailDisplayType. Each change is told by MAIL_REFRESH,
// with true where there may be fewer.
namespace MailOperate {
Json getMails(int64_t category);                           // all that are loaded
Mail getMail(int64_t id);
int64_t getUnreadNum(int64_t category);
Json getLoaded(int page, int64_t category);                // ten of them, counted from 1, or as many as there are
// The same, after asking for those that aren't loaded yet. then: not after a refusal.
void getMailByPage(Scope&, int page, int64_t category, std::function<void(const Json& mails)> then = {});

void addNewMail(const Json& mail);                         // one has come

void readMail(const Mail&);
void readAllMails(Scope&, int64_t category, Fn then);
void lockMail(Scope&, const Mail&, bool locked, Fn then = {});
void getReward(Scope&, const Mail&, Tell refusal = Tell::Window, Fn then = {});
bool canDelete(const Mail&, Tell);                         // neither locked nor with a gift that still waits; else he is told
void deleteMail(Scope&, const Mail&, Fn then = {});
void deleteMails(Scope&, const std::vector<int64_t>& ids, Fn then);
}  // namespace MailOperate
