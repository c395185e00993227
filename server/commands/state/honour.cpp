// What a state has done today brings everybody three gifts; who did most this week is ranked.
#include "engine/time.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/commands/state/season.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

struct Gift {
  int64_t build, group, city;                              // what it takes
  const char *reward, *points;                             // points: of the season, while it is fought
};
constexpr Gift kGifts[] = {
    {10, 5, 3, "1|50000,16002|1", ",76|1"}, {20, 10, 6, "1|100000,16003|1", ",76|2"}, {40, 20, 12, "1|200000,16004|1", ",76|3"}};

std::string rewardOf(const Player& player, const Gift& gift) { return std::string(gift.reward) + (countsPoints(player) ? gift.points : ""); }

std::string nameOf(int64_t gift) { return fmt::format("honour{}", gift); }
int64_t takenToday(const Player& player, int64_t gift) { return doneToday(player, nameOf(gift)); }
bool isEarned(const Player& player, const Gift& gift) {
  const auto done = [&](Service::Id service) { return servedToday(player, stateOf(player), service); };
  return done(Service::Building) >= gift.build && done(Service::StateWar) >= gift.group && done(Service::CityWar) >= gift.city;
}

// What he has seen there and not taken comes by letter in the last second of the day.
const Later night{"honourNight", Missed::All, [](Player& player, const Json&) {
                    std::vector<std::string> rest;
                    for (int64_t number = 1; number <= std::ssize(kGifts); ++number) {
                      if (takenToday(player, number) || !isEarned(player, kGifts[number - 1])) continue;
                      countToday(player, nameOf(number));
                      rest.push_back(rewardOf(player, kGifts[number - 1]));
                    }
                    sendGift(player, "国家荣誉", "昨日的国家荣誉礼包，主公尚未领取的已随信送到，请主公收下。", together(rest));
                  }};

Json ranks(const Player& player, int64_t state) {
  constexpr int64_t kShown = 10;
  Json all = Json::array();
  for (const Service::Id service : {Service::CityWar, Service::StateWar, Service::Building}) {
    const Json counts = servedThisWeek(player, state, service);
    Json rows = Json::array();
    for (const Json& person : members(player, state))
      if (const int64_t count = counts[person["uid"].text()].whole())
        rows.add(Json::map({{"type", service}, {"uname", person["uname"]}, {"count", count}}));
    rows::sort(rows, {{"count", Down}});
    for (int64_t place = 1; place <= std::min(kShown, rows.size()); ++place) all.add(rows.el(place));
  }
  return all;
}

Json honour(Player& player) {
  night.at(player, Time::nextMidnight(player.now()) - 1);
  const int64_t state = stateOf(player);
  Json reply = ok(ranks(player, state)), targets = Json::array();
  for (const Service::Id service : {Service::Building, Service::StateWar, Service::CityWar}) reply.add(servedToday(player, state, service));
  for (int64_t gift = 1; gift <= std::ssize(kGifts); ++gift) reply.add(takenToday(player, gift));
  for (const Gift& gift : kGifts) {
    reply.add(rewardOf(player, gift));
    targets.add(Json::map({{"build", gift.build}, {"group", gift.group}, {"city", gift.city}}));
  }
  reply.add(targets);
  return reply;
}

Json take(Player& player, int64_t number) {
  if (number < 1 || number > std::ssize(kGifts)) return refuse("没有这份礼包");
  const Gift& gift = kGifts[number - 1];
  if (!isEarned(player, gift)) return refuse("国家荣誉目标尚未达成");
  if (takenToday(player, number)) return refuse("今日已领取");
  countToday(player, nameOf(number));
  return ok(give(player, rewardOf(player, gift)));
}

const Command replies[] = {
    {"getStateRankInfo", [](Player& player, const Json&) { return honour(player); }},
    {"getStateDayReward", [](Player& player, const Json& arguments) { return take(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
