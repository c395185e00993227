#include "server/mail.h"

#include <fmt/format.h>

#include "engine/time.h"
#include "game/mail/mail_operate.h"

void sendMail(Player& player, Json mail) {
  constexpr int kNewMail = 3;                              // push
  constexpr int64_t kWeek = 604800;
  const int64_t now = player.now();
  Json old = Json::array();                                // a mail lasts a week
  int64_t last = 0;
  for (const Json& each : player.data("getMailsInfoInit2")) {
    last = std::max(last, each["mid"].whole());
    if (each["ts"].whole() > now - kWeek) old.add(each);
  }

  if (const Json content = mail["content"]; content.size()) mail.set("content", content.write());
  for (const char* field : {"content", "content2"})
    if (!mail[field]) mail.set(field, "");
  for (const char* field : {"isread", "is_lock", "isget"}) mail.set(field, 0);
  const Time::Calendar at = Time::calendar(now);
  mail.set("date", fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", at.year, at.month, at.day, at.hour, at.minute, at.second));
  mail.set("ts", now);
  mail.set("uid", player.uid);
  mail.set("mid", last + 1);
  old.insert(1, mail);

  Json unread = Json::map();
  for (const Json& each : old)
    if (const std::string shelf = std::to_string(MailOperate::getMailType(each["mtype"].whole())); !each["isread"].flag())
      unread.set(shelf, unread[shelf].whole() + 1);
  player.world.set("getMailsInfoInit2", ok(old, unread));
  player.push(kNewMail, mail.write());
}

void sendLetter(Player& player, const Json& person, std::string_view words) {
  Json from = Json::map();
  for (const char* field : {"uid", "uname", "ulevel", "uphoto", "ustate"}) from.set(field, person[field]);
  sendMail(player, Json::map({{"mtype", MailType::PRIVATE}, {"title", person["uname"]}, {"content", Json::map({{"msg", words}, {"uinfo", from}})}}));
}
