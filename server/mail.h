#pragma once
#include "server/player.h"

namespace server {

// A mail into the player's box, and word of it to his client. It has mtype, a MailType, title, content, and content2 for what comes with it,
// "16001|1"; content may be a record. Reports add fields of their own, such as topinfo.
void sendMail(Player&, Json mail);
void sendLetter(Player&, const Json& person, std::string_view words, const Json& answered = {});   // from a made-up player, see people.h

std::string worded(std::string_view sentence, std::initializer_list<Json> values);   // "{1}占据皇城": each client puts it into its language

Json mailsOf(const Player&);                               // the last week's, the latest first
Json mailOf(const Player&, const Json& id);                // nothing when it is gone
bool setOfMail(Player&, int64_t id, std::string_view field, const Json& value);    // false: it has been deleted
void keepMails(Player&, const Json& all);

}  // namespace server
