#include "server/people.h"

#include "game/core/dice.h"
#include "game/core/rows.h"

namespace server {

Json people(const Player& player) { return player.everybody->world["people"]; }
Json person(const Player& player, int64_t uid) { return rows::find(people(player), "uid", uid); }

void keepPerson(Player& player, const Json& person) {
  Json all = people(player);
  rows::put(all, "uid", person);
  player.everybody->world.set("people", all);
}

bool isOnline(const Player& player, int64_t uid) {
  constexpr int64_t kHour = 3600;
  return (uid / 2 + player.now() / kHour) % 3 != 0;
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
  Json all = people(player), those = Json::array();
  all.add(player.data("getPlayerInfo"));
  rows::sort(all, {{"upower", Down}});
  for (const Json& each : all)
    if (!belongs || belongs(each)) those.add(each);
  return rankingOf(player, page, those);
}

}  // namespace server
