// The chat with its made-up players: they talk among themselves, and somebody answers whoever speaks to them. To the world
// they only answer: what runs across the screen is in the way of his taps.
#include "server/talk.h"

#include "game/chat/chat_types.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/language.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

bool mutes(const Player& king, int64_t uid) { return rows::find(king.data("getBannedPlayer"), "uid", uid)["ts"].whole() > king.now(); }
bool isSilent(const Player& player, int64_t uid) { return mutes(player, uid) || ignores(player, uid); }
bool isMuted(const Player& player) {                       // by a king of his state
  return std::ranges::any_of(others(player), [&](const Json& who) {
    const Player* const king = who["ustate"] == player.data("getPlayerInfo")["ustate"] ? lord(player, who["uid"].whole()) : nullptr;
    return king && mutes(*king, player.uid);
  });
}

Json anybody(const Player& player, int64_t channel) {
  Json all = Json::array();
  for (const Json& person : people(player))
    if ((channel != ChannelType::COUNTRY || person["ustate"] == player.data("getPlayerInfo")["ustate"]) && !isSilent(player, person["uid"].whole()))
      all.add(person);
  return all.el(roll(1, static_cast<int>(all.size())));
}

void speak(Player& player, int64_t channel, const char* occasion) {
  constexpr int kTries = 10;
  for (int tries = kTries; tries > 0; --tries) {           // nobody says what was said a moment ago, unless all has been
    const Json person = anybody(player, channel);
    if (!person) return;
    const std::string text = words(player, person, occasion);
    if (tries > 1 && std::ranges::any_of(heard(player), [&](const Json& message) { return message["msg"].text() == text; })) continue;
    return say(player, person, Json::map({{"channel", channel}, {"msg", text}}));
  }
}

const Later answers{"chatAnswer", [](Player& player, const Json& channel) { speak(player, channel.whole(), "answers"); }};
const Later chatter{"chatter", [](Player& player, const Json&) {
                      constexpr int kSeldom = 6, kHour = 3600;       // a hero is shown; without him they talk less
                      const Json person = anybody(player, ChannelType::COUNTRY);
                      if (person && roll(1, kSeldom) == 1)
                        say(player, person, Json::map({{"channel", ChannelType::COUNTRY}, {"msg", "我分享了武将"}, {"mtype", LinkType::HERO}}));
                      else
                        speak(player, ChannelType::COUNTRY, "says");
                      chatter.at(player, player.now() + (player.line ? roll(120, 400) : roll(2 * kHour, 5 * kHour)));
                    }};

void hearHistory(Player& player) {
  for (const Json& message : heard(player)) player.hear(message);
  chatter.at(player, player.now() + roll(240, 400));
}

// No answer, whatever becomes of it: what may not be said is heard by nobody.
void take(Player& player, int64_t channel, const std::string& text) {
  constexpr int kWorldLevel = 15, kLevel = 30;
  const bool isWorld = channel == ChannelType::WORLD;
  if (text.empty() || isMuted(player) || (!isWorld && channel != ChannelType::COUNTRY && channel != ChannelType::CROSS)) return;
  if (player.profile().level() < (isWorld ? kWorldLevel : kLevel) || (isWorld && !pay(player, "14001|1"))) return;
  say(player, Json::map({{"channel", channel}, {"msg", written(text)}}));
  answers.at(player, player.now() + roll(4, 9), channel);
}

// Not asked as others are, but by frames of its own.
const Command chat{"chat", [](Player& player, const Json& words) {
                     enum { History = 1, Words = 2 };
                     if (words.el(1).whole() == History) hearHistory(player);
                     if (words.el(1).whole() == Words) take(player, words.el(2).whole(), words.el(4).text());
                     return Json();
                   }};

}  // namespace
}  // namespace server
