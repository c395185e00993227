#include "server/people.h"

#include <cmath>

#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "server/language.h"

namespace server {
namespace {

constexpr int64_t kOwn = 1'000'000;                        // more than a player keeps of anything

std::vector<Player*> comers(const Player& player) { return player.everybody->there ? player.everybody->there() : std::vector<Player*>(); }
bool isLordFor(const Player& player, const Player& other) { return other.uid != player.uid && other.profile().state() != 0; }

// A made-up lord after so many days. The strong rise as far as a calm player and about as fast, some sooner than others; the young stay as they are,
// so that whoever begins, or has been away for long, finds his match.
Json grown(Json who, int64_t days) {
  constexpr int64_t kYoung = 70, kMost = 85, kHighest = 200;             // levels
  constexpr int64_t kOfALevel = 3750, kLess = 262'000;     // of power, as a calm player has it at his level
  const int64_t before = who["ulevel"].whole(), pace = 12 + 2 * (who["uid"].whole() % 4);
  const int64_t most = std::clamp<int64_t>(2 * (before - kYoung), 0, kMost);
  const double gained = static_cast<double>(most) * (1 - std::exp(-static_cast<double>(days) / static_cast<double>(pace)));
  if (gained <= 0) return who;
  const double level = std::min<double>(kHighest, static_cast<double>(before) + gained);
  who.set("ulevel", static_cast<int64_t>(level));
  who.set("upower", std::max(who["upower"].whole(), static_cast<int64_t>(level * kOfALevel) - kLess));
  return who;
}

// Also of the best, who have trained with a player since: nobody had more at his level.
int64_t powerAtFirst(const Json& who) {
  const int64_t level = who["ulevel"].whole();
  return std::min(who["upower"].whole(), 2000 + 16 * level * level);
}

struct Today {                                             // how they are then
  Json before{}, now{};
  int64_t days = 0;
};
AppState<Today> today;

}  // namespace

std::vector<Player*> lords(const Player& player) {
  std::vector<Player*> all = comers(player);
  std::erase_if(all, [&](const Player* each) { return !isLordFor(player, *each); });
  return all;
}

Json people(const Player& player) {
  constexpr int64_t kDay = 86400;
  const Json before = player.everybody->world["people"];
  const int64_t days = std::max<int64_t>(0, player.now() - player.everybody->world["firstDay"].whole()) / kDay;
  if (today->days == days && today->before == before) return today->now;
  Json now = Json::array();
  for (const Json& who : before) {
    Json one = grown(who, days);
    one.set("began", powerAtFirst(who));
    now.add(one);
  }
  rows::sort(now, {{"upower", Down}});
  *today = {before, now, days};
  return now;
}

Json others(const Player& player) {
  Json all = people(player);
  for (const Player* each : lords(player)) all.add(each->data("getPlayerInfo"));
  rows::sort(all, {{"upower", Down}});
  return all;
}

bool isFreeName(const Player& player, const std::string& name) {
  return std::ranges::none_of(others(player), [&](const Json& other) { return isCalled(other["uname"].text(), name); });
}
std::string inventedName(const Player& player) {
  constexpr const char *kFirst[] = {"云", "青", "长", "听", "问", "临", "南", "归", "照", "怀", "逐", "望"},
                       *kSecond[] = {"中鹤", "山客", "风渡", "雨楼", "剑生", "江月", "舟子", "川行", "野火", "松涛", "北辰", "秋声"};
  constexpr int kTries = 20;
  std::string name;
  for (int tries = 0; tries == 0 || (tries < kTries && !isFreeName(player, name)); ++tries)
    name = joined(kFirst[roll(0, std::ssize(kFirst) - 1)], kSecond[roll(0, std::ssize(kSecond) - 1)]);
  return name;
}

Player* lord(const Player& player, int64_t uid) {
  const std::vector<Player*> all = comers(player);
  const auto found = std::ranges::find(all, uid, &Player::uid);
  return found != all.end() && isLordFor(player, **found) ? *found : nullptr;
}
Json person(const Player& player, int64_t uid) {
  if (const Json made = rows::find(people(player), "uid", uid)) return made;
  const Player* const other = lord(player, uid);
  return other ? other->data("getPlayerInfo") : Json();
}

int64_t palaceOf(const Json& person) {
  constexpr int64_t kTop = 40;
  return std::min(kTop, 4 + person["ulevel"].whole() * 3 / 10);
}

void changePerson(Player& player, int64_t uid, const Player::Change& how) { player.everybody->change("people", "uid", uid, how); }

// So there is always somebody whom he can't quite beat. Those of his own state stay behind: he may become its king.
void keepUp(Player& player, int64_t power) {
  constexpr int64_t kShares[] = {115, 95, 75};             // percent of what he has
  size_t place = 0;
  for (const Json& who : people(player)) {
    if (who["ustate"].whole() == player.profile().state()) continue;
    if (place == std::size(kShares)) break;
    const int64_t least = power * kShares[place++] / 100;
    if (who["upower"].whole() >= least) continue;
    changePerson(player, who["uid"].whole(), [least](Json& now) { now.set("upower", least); });
  }
}

bool isOnline(const Player& player, int64_t uid) {
  constexpr int64_t kHour = 3600;
  if (const Player* const other = lord(player, uid)) return static_cast<bool>(other->line);
  return (uid / 2 + player.now() / kHour) % 3 != 0;
}

bool ignores(const Player& player, int64_t uid) { return static_cast<bool>(rows::find(player.data("getblockChatUid"), "buid", uid)); }

int64_t sharedNumber(const Player& owner, int64_t number) { return owner.uid * kOwn + number; }
Shared sharedBy(Player& reader, int64_t number) {
  const int64_t uid = number / kOwn;
  return {uid == 0 || uid == reader.uid ? &reader : lord(reader, uid), number % kOwn};
}

bool isQuestion(std::string_view text) {                   // many leave out the sign at its end
  // not translated
  constexpr std::string_view kSigns[] = {"?", "？", "吗", "嗎", "什么", "什麼", "怎么", "怎麼", "哪", "谁", "誰", "几时", "幾時", "多少"};
  constexpr std::string_view kFirst[] = {"who", "what", "when", "where", "which", "why", "how"};
  std::string first(text.substr(0, text.find_first_of(" ',")));
  std::ranges::transform(first, first.begin(), [](char letter) { return static_cast<char>(std::tolower(static_cast<uint8_t>(letter))); });
  return std::ranges::count(kFirst, first) > 0 || std::ranges::any_of(kSigns, [&](std::string_view sign) { return text.find(sign) != text.npos; });
}

std::string words(const Player& player, const Json& person, const char* occasion) {
  const Json lines = player.everybody->world["voices"][person["voice"].text()][occasion];
  return lines.el(roll(1, static_cast<int>(lines.size()))).text();
}

Json rankingOf(const Player& player, int64_t page, const Json& inOrder) {
  constexpr int64_t kPage = 10;
  Json own = player.data("getPlayerInfo"), shown = Json::array();
  int64_t rank = 0;
  for (Json each : inOrder) {
    each.set("rank", ++rank);
    if (each["uid"] == own["uid"]) own = each;
    if ((rank - 1) / kPage == page - 1) shown.add(each);
  }
  return ok(own, shown, page, rank);
}

Json ranking(const Player& player, int64_t page, const std::function<bool(const Json&)>& belongs) {
  Json all = others(player), those = Json::array();
  all.add(player.data("getPlayerInfo"));
  rows::sort(all, {{"upower", Down}});
  for (const Json& each : all)
    if (!belongs || belongs(each)) those.add(each);
  return rankingOf(player, page, those);
}

}  // namespace server
