// The chat with its made-up players: they talk among themselves, and somebody answers whoever speaks to them. To the world
// they only answer: what runs across the screen is in the way of his taps.
#include "server/talk.h"

#include <set>

#include "game/chat/chat_types.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/game_time.h"
#include "server/heroes.h"
#include "server/language.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

bool mutes(const Player& king, int64_t uid) { return rows::find(king.data("getBannedPlayer"), "uid", uid)["ts"].whole() > king.now(); }
bool isSilent(const Player& player, int64_t uid) { return mutes(player, uid) || ignores(player, uid); }
bool isMuted(const Player& player) {                       // by a king of his state
  return std::ranges::any_of(others(player), [&](const Json& who) {
    const Player* const king = who["ustate"] == player.profile().state() ? lord(player, who["uid"].whole()) : nullptr;
    return king && mutes(*king, player.uid);
  });
}

Json fellows(const Player& player, int64_t channel) {      // who may speak there
  Json all = Json::array();
  for (const Json& person : people(player))
    if ((channel != ChannelType::COUNTRY || person["ustate"] == player.profile().state()) && person["ulevel"].whole() >= kTalksFrom &&
        !isSilent(player, person["uid"].whole()))
      all.add(person);
  return all;
}
Json anybody(const Json& all) { return all.el(roll(1, static_cast<int>(all.size()))); }

// Somebody says what nobody has said for the longest time; nothing when all has been said since then.
void speak(Player& player, int64_t channel, const char* occasion, int64_t since) {
  constexpr const char* kSpoken = "spoken";                // when each sentence was, by all
  const Json all = fellows(player, channel), voices = player.everybody->world["voices"];
  const Json spoken = player.everybody->world[kSpoken];
  std::set<std::string> voicesThere;
  for (const Json& person : all) voicesThere.insert(person["voice"].text());
  std::vector<std::pair<std::string, std::string>> oldest; // voices and what they say
  for (const std::string& voice : voicesThere)
    for (const Json& line : voices[voice][occasion]) {
      const int64_t last = spoken[line.text()].whole();
      if (last > since) continue;
      if (last < since) {
        oldest.clear();
        since = last;
      }
      oldest.emplace_back(voice, line.text());
    }
  if (oldest.empty()) return;
  const auto& [voice, text] = oldest[static_cast<size_t>(roll(1, static_cast<int>(oldest.size()))) - 1];
  Json speakers = Json::array();
  for (const Json& person : all)
    if (person["voice"].text() == voice) speakers.add(person);
  player.everybody->set(kSpoken, text, player.now());
  say(player, anybody(speakers), Json::map({{"channel", channel}, {"msg", text}}));
}

void showHero(Player& player, const Json& person) {         // one of his
  const Json heroes = heroesOf(person), one = heroes.el(roll(1, static_cast<int>(heroes.size())));
  say(player, person,
      Json::map({{"channel", ChannelType::COUNTRY},
                 {"msg", "我分享了武将"},
                 {"mtype", LinkType::HERO},
                 {"data", Json::map({{"hid", one["h_id"]}, {"heroDetail", one}})}}));
}

const Later answers{"chatAnswer", [](Player& player, const Json& channel) { speak(player, channel.whole(), "answers", player.now()); }};
const Later replies{"chatReply", [](Player& player, const Json& channel) { speak(player, channel.whole(), "replies", player.now()); }};
const Later chatter{"chatter", [](Player& player, const Json&) {
                      constexpr int kSeldom = 6, kHour = 3600, kDay = 86400;         // a hero is shown; without him they talk less
                      const Json person = anybody(fellows(player, ChannelType::COUNTRY));
                      if (person && roll(1, kSeldom) == 1)
                        showHero(player, person);
                      else
                        speak(player, ChannelType::COUNTRY, "says", player.now() - kDay);
                      const bool listens = player.line && gameTime() - player.now() < kHour;
                      chatter.at(player, player.now() + (listens ? roll(120, 400) : roll(2 * kHour, 5 * kHour)));
                    }};

void hearHistory(Player& player) {
  for (const Json& message : heard(player)) player.hear(message);
  chatter.at(player, player.now() + roll(240, 400));
}

// No answer, whatever becomes of it: what may not be said is heard by nobody.
void take(Player& player, int64_t channel, const std::string& text) {
  constexpr int kWorldLevel = 15;
  const bool isWorld = channel == ChannelType::WORLD;
  if (text.empty() || isMuted(player) || (!isWorld && channel != ChannelType::COUNTRY && channel != ChannelType::CROSS)) return;
  if (player.profile().level() < (isWorld ? kWorldLevel : kTalksFrom) || (isWorld && !pay(player, "14001|1"))) return;
  say(player, Json::map({{"channel", channel}, {"msg", written(text)}}));
  (isQuestion(text) ? replies : answers).at(player, player.now() + roll(4, 9), channel);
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
