// The mail box: its pages, what he does with his mails, and letters to others, who answer.
#include "game/config/mail_types.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/mail/mail.h"
#include "server/clock.h"
#include "server/commands/friends/friends.h"
#include "server/language.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

// Answers the commands of the mail box and carries letters between players. The table at the end
// leads each command to a function that looks at the player's own mails and either refuses or
// answers with ok. Single marks go through setOfMail, while readAll and erase build a whole list
// and hand it to keepMails. A letter goes straight into the other's box when lord finds a Player
// for him. Otherwise answers is set to run 40 to 180 seconds later and writes back in his name.
constexpr const char* kGone = "邮件已删除";

// Pages count from 1, and place counts the mails of this category alone, so mails of others
// between them leave no gaps. With n mails a page, page 2 holds places n to 2n-1. A page beyond
// the end is an empty array.
Json pageOf(const Player& player, int64_t page, int64_t category) {
  Json some = Json::array();
  int64_t place = 0;
  for (const Json& mail : mailsOf(player)) {
    if (pageOfMail(mail["mtype"].whole()) != category) continue;
    if (place / kMailsAPage == page - 1) some.add(mail);
    ++place;
  }
  return some;
}

Json firstPages(Player& player) {                          // of all four
  const Json all = mailsOf(player);
  keepMails(player, all);
  std::map<int, int> count;
  Json first = Json::array();
  // One pass with a counter for each category: the mails of all categories come out mixed, in the
  // order of the box.
  for (const Json& mail : all)
    if (++count[pageOfMail(mail["mtype"].whole())] <= kMailsAPage) first.add(mail);
  return ok(first, player.world["getMailsInfoInit2"].el(3));
}

Json change(Player& player, const Json& id, const char* field, int value) {
  return setOfMail(player, id.whole(), field, value) ? ok() : refuse(kGone);
}

// Mails of other categories go into the new list unchanged, because that list takes the place of
// the whole box.
Json readAll(Player& player, int64_t category) {
  Json all = Json::array();
  for (Json mail : mailsOf(player)) {
    if (pageOfMail(mail["mtype"].whole()) == category) mail.set("isread", 1);
    all.add(mail);
  }
  keepMails(player, all);
  return ok();
}

// Works on its own list, which is kept at the very end. If 5 may go but 7 is locked, 5 is gone
// from this list alone and the refusal leaves both in the box. An id that comes twice is skipped
// the second time.
Json erase(Player& player, const std::string& ids) {       // all that are still there, or none
  Json all = mailsOf(player);
  for (const int64_t id : numbers(ids)) {
    const Mail mail{rows::find(all, "mid", id)};
    if (!mail) continue;
    if (mail.isLocked()) return refuse("无法删除已加锁邮件");
    if (mail.hasGift()) return refuse("有奖励尚未领取,请先去领取奖励");
    rows::remove(all, "mid", id);
  }
  keepMails(player, all);
  return ok();
}

Json giftOf(Player& player, const Json& id) {
  const Mail mail{mailOf(player, id)};
  if (!mail) return refuse(kGone);
  if (!mail.hasGift()) return refuse("您已领过该奖励");
  // Marked as taken before anything is given. The reward itself comes from the mail read above.
  change(player, id, "isget", 1);
  return ok(give(player, mail.row["content2"]));
}

// Whether he ignores the writer is looked up when the answer is due, so blocking him in the
// meantime still stops it.
const Later answers{"letterAnswered", [](Player& player, const Json& letter) {
                      const int64_t uid = letter["uid"].whole();
                      if (ignores(player, uid)) return;
                      const Json who = person(player, uid);
                      sendLetter(player, who, words(player, who, isQuestion(letter["text"].text()) ? "replies" : "answers"), letter);
                      askToBeFriends(player, uid);
                    }};

// What he has written himself, to be quoted above the answer.
Json answeredBy(const Player& player, const Json& letter) {
  const Json mail = mailOf(player, letter);
  // Same fields as the letter that write puts off, so sendLetter can quote either. Without such a
  // mail there is nothing to quote.
  return mail ? Json::map({{"text", Json::parse(mail["content"].text())["msg"]}, {"ts", mail["ts"]}}) : Json();
}

Json write(Player& player, int64_t uid, const std::string& words, const Json& letter) {
  constexpr int kSoonest = 40, kLatest = 180;              // seconds
  constexpr const char* kPrice = "10|2";
  constexpr size_t kLongest = 1000;                        // bytes; clients let him write 200 letters
  // Counts bytes: 200 Chinese letters of 3 bytes in UTF-8 make 600 and pass.
  if (words.size() > kLongest) return refuse("数据过长");
  const Json who = person(player, uid);
  Player* const other = lord(player, uid);
  // Has to come before the next check, which would tell of everyone without a person that he does
  // not exist.
  if (!who && member(player, stateOf(player), uid)) return refuse("对方暂时收不到信");
  if (!who || words.empty()) return refuse("对方不存在");
  if (other && ignores(*other, player.uid)) return refuse("对方已屏蔽您的消息");
  const bool isAbroad = who["ustate"] != player.profile().state();
  // The last step that can refuse, so a letter that is not sent costs nothing. Within his own
  // state letters are free.
  if (isAbroad && !pay(player, kPrice)) return tooPoor(player, kPrice);
  const std::string text = written(words);
  if (other)
    sendLetter(*other, player.data("getPlayerInfo"), text, answeredBy(player, letter));
  else
    answers.at(player, player.now() + roll(kSoonest, kLatest), Json::map({{"uid", uid}, {"text", text}, {"ts", player.now()}}));
  meetFriend(player, uid);
  return isAbroad ? ok(kPrice) : Json::array({2});
}

const Command replies[] = {
    {"getMailsInfoInit2", [](Player& player, const Json&) { return firstPages(player); }},
    {"getMailsInfoByPage2",
     [](Player& player, const Json& arguments) { return ok(pageOf(player, arguments.el(1).whole(), arguments.el(2).whole())); }},
    {"readMail", [](Player& player, const Json& arguments) { return change(player, arguments.el(1), "isread", 1); }},
    {"lockMail", [](Player& player, const Json& arguments) { return change(player, arguments.el(1), "is_lock", 1); }},
    {"unlockMail", [](Player& player, const Json& arguments) { return change(player, arguments.el(1), "is_lock", 0); }},
    {"doReadAllMails", [](Player& player, const Json& arguments) { return readAll(player, arguments.el(1).whole()); }},
    {"delMail", [](Player& player, const Json& arguments) { return erase(player, arguments.el(1).text()); }},
    {"delMails", [](Player& player, const Json& arguments) { return erase(player, arguments.el(1).text()); }},
    {"getMailReward", [](Player& player, const Json& arguments) { return giftOf(player, arguments.el(1)); }},
    {"sendMailToUser",
     [](Player& player, const Json& arguments) { return write(player, arguments.el(1).whole(), arguments.el(2).text(), arguments.el(3)); }},
};

}  // namespace
}  // namespace server
