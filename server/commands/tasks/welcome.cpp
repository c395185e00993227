/*
 * Greets a new lord with messages that come some time after an event. welcome picks the rows of
 * the world's welcome list that match the event and its number, and hands each to kindness with
 * its own delay. When one is due, its fields decide whether it becomes a line in the chat, a
 * letter or a mail with goods, and who sends it.
 */
#include "server/commands/tasks/welcome.h"

#include "game/chat/chat_types.h"
#include "game/config/mail_types.h"
#include "game/core/texts.h"
#include "server/clock.h"
#include "server/commands/tasks/night.h"
#include "server/language.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/talk.h"

namespace server {
namespace {

// It counts from the end of the list: among 5 fellows place 1 is the fifth, place 2 the fourth,
// and place 7 stops at the first.
Json lordOfHisState(const Player& player, int64_t place) { // from the smallest castle that may talk, 0 for the largest
  Json fellows = Json::array();
  for (const Json& each : people(player))
    if (each["ustate"] == player.profile().state() && each["ulevel"].whole() >= kTalksFrom) fellows.add(each);
  return fellows.el(place ? std::max<int64_t>(1, fellows.size() + 1 - place) : 1);
}

const Later kindness{
    "kindness", [](Player& player, const Json& row) {
      const bool isFromHome = !row["who"];
      const Json lord = isFromHome ? Json() : lordOfHisState(player, row["who"].whole());
      // A row that names a lord is dropped when his state has none who may talk. One from home
      // needs no sender.
      if (!lord && !isFromHome) return;
      if (row["says"])
        return say(player, lord,
                   Json::map({{"channel", ChannelType::COUNTRY}, {"msg", fill(row["says"].text(), {written(player.profile().name())})}}));
      // The order matters: a row that says something never gets here, and only one with goods goes
      // on to become a mail.
      if (!row["with"]) return sendLetter(player, lord, row["writes"].text());
      std::string words = row["writes"] ? row["writes"].text() : tellNight(player, row["day"].whole());
      // Only a lord signs; mail from home ends with its text.
      if (!isFromHome) words = joined(words, fmt::format("\n\n——{}敬上", lord["uname"].text()));
      sendMail(player, Json::map({{"mtype", MailType::SYSTEM}, {"title", row["title"]}, {"content", words}, {"content2", row["with"]}}));
      if (row["tip"]) whisper(player, row["tip"].text());
    }};

}  // namespace

bool isNewcomer(const Player& player) {
  constexpr int kGrown = 20;
  return player.profile().level() < kGrown;
}

void welcome(Player& player, std::string_view when, int64_t number) {
  const Json all = player.world["welcome"];
  // Rows for another event lack this field and are passed over before numbers are compared. The
  // delay counts from now, not from the event.
  for (const Json& row : all)
    if (row[when] && row[when].whole() == number) kindness.at(player, player.now() + row["after"].whole(), row);
}

}  // namespace server
