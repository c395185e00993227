/*
 * Keeps a player's mails as one record of his world, in the form of a finished reply with the
 * unread counts beside the list. A change reads the list with mailsOf(), alters that copy and
 * writes all of it back with keepMails(). Mails older than a week vanish with the next such
 * change, as reading leaves them out. Letters first make room, then go the way of any other mail.
 */
#include "server/mail.h"

#include "engine/time.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/game_time.h"

namespace server {
namespace {

constexpr const char* kBox = "getMailsInfoInit2";

// With all that a client expects: samples say only what is special about them.
Json whole(Json mail) {
  // A record becomes its JSON text here, so later readers have to parse it. A content that is text
  // already stays as it is, which matters because mails pass through here at each reading.
  if (const Json content = mail["content"]; content.size()) mail.set("content", content.write());
  for (const char* field : {"content", "content2"})
    if (!mail[field]) mail.set(field, "");
  for (const char* field : {"isread", "is_lock", "isget"}) mail.set(field, mail[field].whole());
  mail.set("date", Time::text(mail["ts"].whole(), "%Y-%m-%d %H:%M:%S"));
  return mail;
}

// Nobody fills his box alone: of what he has not locked, the oldest by that writer goes.
void makeRoom(Player& player, const Json& writer) {
  constexpr int kFromOne = 50;
  Json all = mailsOf(player), oldest;
  int count = 0;
  for (const Json& mail : all) {
    if (mail["mtype"].whole() != MailType::PRIVATE || mail["is_lock"].flag() || Json::parse(mail["content"].text())["uinfo"]["uid"] != writer)
      continue;
    // The list runs from the latest to the oldest, so the last match that is seen is the oldest.
    oldest = mail["mid"];
    ++count;
  }
  // With 49 nothing goes; with 50 one does, and the letter that follows makes it 50 again.
  if (count < kFromOne) return;
  rows::remove(all, "mid", oldest.whole());
  keepMails(player, all);
}

}  // namespace

std::string worded(std::string_view sentence, std::initializer_list<Json> values) {
  // Doubled braces are single ones in the result. write() quotes and escapes both parts, so the
  // sentence may contain quotation marks.
  return fmt::format(R"({{"langArgs":{},"langKey":{}}})", Json::array(values).write(), Json(sentence).write());
}

Json mailsOf(const Player& player) {
  constexpr int64_t kWeek = 604800;
  Json all = Json::array();
  for (const Json& mail : player.data(kBox))
    if (mail["ts"].whole() > player.now() - kWeek) all.add(whole(mail));
  rows::sort(all, {{"ts", Down}});
  return all;
}

Json mailOf(const Player& player, const Json& id) { return rows::find(mailsOf(player), "mid", id.whole()); }

// Replaces the whole box: what is missing from all is deleted. Two unread mails on page 3 give a
// count of 2 under "3"; a page without any has no entry.
void keepMails(Player& player, const Json& all) {
  Json unread = Json::map();
  for (const Json& each : all)
    if (const std::string page = std::to_string(pageOfMail(each["mtype"].whole())); !each["isread"].flag())
      unread.set(page, unread[page].whole() + 1);
  player.world.set(kBox, ok(all, unread));
}

bool setOfMail(Player& player, int64_t id, std::string_view field, const Json& value) {
  Json all = mailsOf(player), mail = rows::find(all, "mid", id);
  if (!mail) return false;
  mail.set(field, value);
  rows::put(all, "mid", mail);
  keepMails(player, all);
  return true;
}

void sendMail(Player& player, Json mail) {
  Json all = mailsOf(player);
  int64_t last = player.world["lastMail"].whole();         // a number that was deleted is not given again
  // The higher of the counter and the box: with 7 and 9 the new mail gets 10.
  for (const Json& each : all) last = std::max(last, each["mid"].whole());
  player.world.set("lastMail", last + 1);
  mail.set("ts", mail["content2"].text().empty() ? player.now() : gameTime());       // what it brings waits until he comes back
  mail.set("uid", player.uid);
  mail.set("mid", last + 1);
  // Only now, because the date is made from ts.
  mail = whole(mail);
  all.insert(1, mail);
  keepMails(player, all);
  player.push(EventName::NEW_MAIL, mail.write());
}

void sendLetter(Player& player, const Json& person, std::string_view words, const Json& answered) {
  makeRoom(player, person["uid"]);
  Json from = Json::map();
  for (const char* field : {"uid", "uname", "ulevel", "uphoto", "ustate"}) from.set(field, person[field]);
  Json mail = Json::map({{"mtype", MailType::PRIVATE}, {"title", "私人信件"}, {"content", Json::map({{"msg", words}, {"uinfo", from}})}});
  if (answered) {
    const Json own = player.data("getPlayerInfo");
    // Written to text here, since whole() does that for content alone.
    mail.set("remail", Json::map({{"msg", answered["text"]}, {"uinfo", Json::map({{"uname", own["uname"]}, {"ustate", own["ustate"]}})}}).write());
    mail.set("rets", answered["ts"]);
  }
  sendMail(player, mail);
}

}  // namespace server
