#include "game/wars/capital_war.h"

#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/state/state_look.h"
#include "game/world/capital.h"

namespace {

constexpr int kGone = 3;                                   // the status of a hero who has left the war

struct State {
  Scope& session;
  WarBases bases{};
  std::vector<WarHero> heroes{};
  Json level{};
  CapitalWar::Fight fight{};
  std::weak_ptr<const void> follower{};
  bool looksAgain = false;
};
SessionState<State> my;

void changed() { EventCenter::dispatchEvent(EventName::CAPITAL_WAR_CHANGED); }

// ---- What the server tells

void takeLevel(const Json& level) {
  if (!level || level == my->level) return;
  my->level = level;
  changed();
}

void takeBase(const WarBase& told) {
  WarBase& base = my->bases[told.id];
  if (base == told) return;
  base = told;
  changed();
}

void takeBases(const Json& all) {
  for (const Json& row : all) takeBase({row["city"].as<int>(), row["state"].as<int>(), row["def_soldier"].whole(), row["atk_soldier"].whole()});
}

void hearBases(const std::string& pushed) {                // base|state|heroes|defenders|heroes|attackers,...
  for (const std::string& text : fields(pushed, ','))
    if (const std::vector<int64_t> row = numbers(text, '|'); row.size() == 6 && my->bases.contains(asInt(row[0])))
      takeBase({asInt(row[0]), asInt(row[1]), row[3], row[5]});
}

// What this form doesn't tell stays known.
WarHero withNews(WarHero hero, const Json& news) {
  if (!hero) return {news};
  for (const std::string& field : news.fields()) hero.row.set(field, news[field]);
  return hero;
}

void takeHeroes(const Json& rows) {                        // all of them
  std::vector<WarHero> now;
  for (const Json& row : rows) {
    const WarHero hero = withNews(CapitalWar::hero(Hero{row}.id()), row);
    std::erase_if(now, [&](const WarHero& other) { return other.id() == hero.id(); });
    if (hero.status() != kGone) now.push_back(hero);
  }
  if (std::ranges::equal(now, my->heroes, {}, &WarHero::row, &WarHero::row)) return;
  my->heroes = std::move(now);
  changed();
}

// With the record of the capital come its level and the player's heroes.
void takeCapital(const Json& told) {
  constexpr int64_t kInTheWar = 11;                        // all else serves elsewhere
  Json heroes = Json::array();
  for (const Json& row : told["my_list"])
    if (row["htype"].whole() == kInTheWar) heroes.add(row);
  takeLevel(told["war_info"]);
  takeHeroes(heroes);
}

void hearHero(const WarHero& told) {
  const WarHero before = CapitalWar::hero(told.id()), now = withNews(before, told.row);
  if (!HeroOperate::getHeroByHid(told.id()) || now.row == before.row) return;
  const auto known = std::ranges::find(my->heroes, told.id(), &WarHero::id);
  if (told.status() == kGone) {
    if (known == my->heroes.end()) return;
    my->heroes.erase(known);
  } else if (known == my->heroes.end()) {
    my->heroes.push_back(now);
  } else {
    *known = now;
  }
  changed();
  if (told.status() != kGone && now.base() != before.base()) EventCenter::dispatchEvent(EventName::CAPITAL_WAR_ARRIVAL, now.id());
}

void hearFights(const Json& all) {
  const Json last = all.el(all.size());
  if (!last || last == my->fight.row) return;
  my->fight = {last, deviceTime()};
  changed();
}

// ---- What is asked

// Without words it is only looked at again, and a refusal means nothing.
void fetchField(Scope& scope, bool silently) {
  const auto about = [silently](const char* command, const char* failure) {
    Request request(command);
    request.quiet();
    if (!silently) request.refused([failure](const Reply&) { tell(Tell::Window, runs(failure)); });
    return request;
  };
  ask(scope, about("getUserCenterWarHeroInfo", "获取武将信息失败"), [](const Reply& reply) { takeHeroes(reply.el(2)); });
  ask(scope, about("getCenterWarCityInfo", "获取国战据点失败"), [](const Reply& reply) { takeBases(reply.el(2)); });
}

// News may come late or out of order. So a while after some have come, all is looked at once more.
void lookAgainSoon() {
  constexpr double kWhile = 10;
  if (my->looksAgain || my->follower.expired()) return;
  my->looksAgain = true;
  my->session.after(kWhile, [] {
    my->looksAgain = false;
    if (!my->follower.expired()) fetchField(my->session, true);
  });
}

const Loads entry{Loads::WORLD, [] {
                    using namespace EventName;
                    Scope& session = my->session;
                    session.on(CPT_WAR_RFSH_D, takeCapital);
                    onDecoded(session, CPT_WAR_UPD, [](const Json& news) { takeLevel(news["war_info"]); });
                    onDecoded(session, CPT_WAR_REPORT, hearFights);
                    session.on(CPT_WAR_COUNT_INFO_CHG, [](const Json& news) {
                      hearBases(news.text());
                      lookAgainSoon();
                    });
                    session.on(CPT_WAR_MY_HERO_CHG, [](const Json& news) {
                      if (const WarHero hero = readWarHero(news.text())) {
                        hearHero(hero);
                        lookAgainSoon();
                      }
                    });
                  }};

}  // namespace

std::string baseName(int base) {
  switch (base) {
    case 1:
    case 2:
    case 3: return tr("{1}集结点", {stateLook(base).name});
    case WarBase::kCapital: return tr("洛阳");
    case 11: return tr("平津关");
    case 12: return tr("函谷关");
    case 13: return tr("虎牢关");
    default: return "";
  }
}

WarHero readWarHero(const std::string& pushed) {
  constexpr const char* kBefore[] = {"city", "gcid", "htype", "status", "state", "h_id", "hlv", "blood", "send_count", "kills", "uid"};
  constexpr const char* kAfter[] = {"end_ts", "seq", "fight_seq"};
  const std::vector<std::string> all = fields(pushed);
  if (all.size() <= std::size(kBefore) + std::size(kAfter)) return {};
  Json row = Json::map();                                  // his lord's name stands between them, and may hold a "|" itself
  for (size_t i = 0; i < std::size(kBefore); ++i) row.set(kBefore[i], Json(all[i]).whole());
  for (size_t i = 0; i < std::size(kAfter); ++i) row.set(kAfter[i], Json(all[all.size() - std::size(kAfter) + i]).whole());
  return {row};
}

const WarBases& CapitalWar::bases() { return my->bases; }
const std::vector<WarHero>& CapitalWar::heroes() { return my->heroes; }
WarHero CapitalWar::hero(int id) {
  const auto found = std::ranges::find(my->heroes, id, &WarHero::id);
  return found == my->heroes.end() ? WarHero() : *found;
}
Json CapitalWar::level() { return my->level; }
const CapitalWar::Fight& CapitalWar::lastFight() { return my->fight; }

void CapitalWar::follow(Scope& scope) {
  my->follower = scope.life();
  my->fight = {};
  ask(scope, Capital::question().refused([](const Reply&) {
    tell(Tell::Window, runs("获取国战等级失败"));
    takeLevel(Json::map({{"level", 0}, {"kill_count", 0}, {"need_count", 0}}));
  }));
  fetchField(scope, false);
}
