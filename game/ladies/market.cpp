#include "game/ladies/market.h"

#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/player/building.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

void fetch();
void tellChange() { EventCenter::dispatchEvent(EventName::MARKET_CHANGED); }

struct State {
  Scope& session;
  Market market{};
  Deadline visit{session, fetch}, ladies{session, tellChange};
};
SessionState<State> my;

Memo seenUntil{"female_update_time", Keep::Role};

void fetch() {
  constexpr int64_t kPause = 60;
  ask(my->session, askMarket().quiet().ended([](bool ok) {
    if (ok)
      tellChange();
    else
      my->visit.due(getSvcTime() + kPause);
  }));
}

const Loads entry{Loads::TOOLS, [] {
                    fetch();
                    my->ladies.due(seenUntil.value().whole());
                    hint(my->session, BuildingType::MARKET, []() -> std::optional<Hint> {
                      const Json& row = market().row;
                      if (Uinfo::getBuildingLvByType(BuildingType::MARKET) == 0) return {};     // nobody strolls over an empty plot
                      if (market().free() == 0 || market().free() != row["max_count"].whole()) return {};
                      return Hint{tr("免费私访"), [] { openDialog("ModMarket"); }};
                    });
                  }};

}  // namespace

bool Market::isOnWay(int other) const {
  constexpr int kFirst = 1, kBehind = 10, kLast = 20;
  return other == kFirst || other == place() || (place() > kLast && other == place() - kBehind);
}

int64_t Market::visits() const { return isFull() ? kMost : kMost - std::ssize(finds()); }
bool Market::mustGoHome() const { return !finds().empty() && kMost - std::ssize(finds()) < free(); }

Market Market::after(const Json& visit, bool wasFree) const {
  Market next = *this;
  for (const auto& [field, from] :
       {std::pair("reward", "reward"), {"cur_point", "next_point"}, {"inner_open_progress", "inner_progress"}, {"inner_open_status", "inner_status"}})
    next.row.set(field, visit[from]);
  if (wasFree && free() > 0) next.row.set("cur_count", free() - 1);
  next.places.insert(next.place());
  return next;
}

const Market& market() { return my->market; }

Request askMarket() {
  return Request("getAllMarketInfo").store([](const Reply& reply) {
    my->market.places.clear();                             // it names all of them
    keepMarket()(reply);
  });
}

OnReply keepMarket() {
  return [](const Reply& reply) {
    Market& now = my->market;
    now.row = reply.el(2);
    now.places.insert(now.place());
    for (const Json& row : reply.el(3))                    // what he knew, or where these visits have led him
      now.places.insert((row["point"] ? row["point"] : row["next_point"]).as<int>());
    my->visit.due(now.free() < now.row["max_count"].whole() ? now.row["last_update_ts"].whole() + now.row["add_cd_ts"].whole() : 0);
  };
}

void forgetFinds() { my->market.row.set("reward", ""); }

bool isPalaceNew() { return market().isPalaceOpen() && seenUntil.value().whole() <= getSvcTime(); }

void lookAtPalace(int64_t until) {
  if (!market().isPalaceOpen()) return;                    // he only sees it from outside
  seenUntil.set(until);
  my->ladies.due(until);
  tellChange();
}
