#include "server/commands/tasks/night.h"

#include <map>
#include <set>

#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "server/activities.h"
#include "server/commands/city/production.h"
#include "server/language.h"
#include "server/mail.h"
#include "server/today.h"

namespace server {
namespace {

// By the names that those words have: each time, with what fills their place or follows them.
using Events = std::map<std::string, std::vector<std::string>, std::less<>>;

void addMails(const Player& player, int64_t since, Events& all) {
  constexpr int kDone = 2;                                 // nobody has driven them off
  for (const Json& mail : mailsOf(player)) {               // the latest first
    if (mail["ts"].whole() < since) continue;
    const Json fight = mail["topinfo"];
    if (mail["mtype"].whole() == MailType::COLLECT && Json::parse(mail["content"].text())["stu"].whole() == kDone) all["home"] = {""};
    if (mail["mtype"].whole() != MailType::BATTLE_CITY || fight["uid_def"].whole() != player.uid) continue;
    std::vector<std::string>& enemies = all[fight["win"].flag() ? "lost" : "held"];
    enemies.insert(enemies.begin(), fight["uname_atk"].text());
  }
}

void addWorks(Player& player, int64_t since, Events& all) {
  constexpr std::pair<const char*, const char*> kReady[] = {{ProduceType::TECH, "researched"},           {ProduceType::SOLIDER_FOOT, "recruited"},
                                                            {ProduceType::SOLIDER_ARCHER, "recruited"},  {ProduceType::SOLIDER_CAVALRY, "recruited"},
                                                            {ProduceType::SOLIDER_MILITIA, "recruited"}, {ProduceType::EQUIP, "forged"}};
  for (const auto& [made, name] : kReady)
    if (const Json row = findProduction(player, made); row["get"].flag() && row["data"]["finish_ts"].whole() >= since) all[name] = {""};
  std::string works;
  std::set<std::string> risen;
  for (const Json& news : player.world["cityNews"]["city"]) {        // the latest first: of each building its last level
    const std::string text = news["msg"].text();
    if (news["ts"].whole() >= since && risen.insert(text.substr(0, text.find("#5Lv."))).second) works = joined(joined("\n", text), works);
  }
  if (!works.empty()) all["built"] = {works};
}

}  // namespace

std::string tellNight(Player& player, int64_t day) {
  constexpr int64_t kLongest = 3 * 86400;
  const int64_t since = std::max(leftAt(player), player.now() - kLongest);
  Events events;
  addMails(player, since, events);
  const bool isQuiet = !events.contains("lost") && !events.contains("held");
  addWorks(player, since, events);
  for (const Json& activity : timetableOf(player).now) events[activity["aid"].text()] = {""};
  std::string all;
  for (const Json& row : player.world["night"]) {          // each tells of one event
    const std::string name = row.el(1).text(), words = row.el(2).text();
    if (row.el(3) && row.el(3).whole() != day) continue;
    std::string what;
    if (std::vector<std::string>& times = events[name]; !times.empty()) {
      what = times.front();
      times.erase(times.begin());
    } else if (!name.empty() && (name != "quiet" || !isQuiet)) {
      continue;
    }
    if (!all.empty()) all = joined(all, "\n\n");
    all = joined(all, words.find("{1}") == words.npos ? joined(words, what) : fill(words, {what}));
  }
  return all;
}

}  // namespace server
