/*
 * Keeps the season of an imperial city for the session: its times, the scores for towns and week
 * with the steps claimed, and what was exchanged. The world's step tells the type of city; then
 * the season is asked for, and setSeason sets a deadline at which it is asked for again. Answers
 * are stored in my, and the getters work from there without asking the server. Week scores and
 * exchanges are requested only while currentSeason() is on.
 */
#include "game/state/season.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/flow.h"
#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/items.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/switches.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/dialog.h"
#include "game/ui/managers.h"

namespace {

using namespace BattleSeasonOperate;

// What is scored, and which steps have been claimed; nothing can be before the server has told.
struct Score {
  int64_t value = 0;
  bool isKnown = false;
  std::vector<int64_t> taken{};

  // Replaces the score as a whole. isKnown becomes true even for a score of 0, and from then on
  // steps can be ready.
  void set(int64_t now, const Json& flags) { *this = {now, true, numbers(flags.text())}; }
  // Steps count from 1, and the server's flags may be fewer than the step: {1} becomes {1, 0, 1}
  // after step 3.
  void take(int step) {
    taken.resize(std::max<size_t>(taken.size(), step));
    taken[step - 1] = 1;
  }
};

void fetchSeason();

// Times of -1 mean that the server hasn't told them yet; currentSeason then finds no season on.
struct State {
  Scope& session;
  ImperialCityType type{};
  int number = 1;
  int64_t start = -1, end = -1, balance = -1, total = 0;
  bool entered = false;
  Score towns{}, week{};
  int64_t points = 0;                                      // of the season, that he has
  Json exchanged = Json::array();
  int64_t papers = 0;
  int64_t stepTime = 0;                                    // when the world's step was last fetched
  std::optional<Deadline> turn{};                          // a season begins or ends
};
SessionState<State> my;

constexpr int64_t kHour = 3600;                            // until it asks again, where nobody knows yet when the next one begins

// Runs whenever the deadline falls due. It first sets the next try an hour ahead, and setSeason
// replaces that with the real turn once the answer is there.
void fetchSeason() {
  if (my->turn) my->turn->due(getSvcTime() + kHour);       // also when this question is lost
  requestSeasonConfig(my->session);
}

void enterSeason() {                                       // the state that he serves is another one from now on
  fetchSeason();
  refetch(my->session, {InfoType::STATE, InfoType::STATEINDEPENDENCE});
  StateInfo::requestStateVote();
}

int64_t nextTurn() {
  const int64_t now = getSvcTime();
  // A season is on only after its start, hence the extra second. With start 1000 and end 5000, at
  // 900 the next turn is 1001, at 3000 it is 5000, and at 5000 it is 8600, an hour later.
  return now <= my->start ? my->start + 1 : now < my->end ? my->end : now + kHour;
}

struct Steps {
  const char *table, *need, *reward;
};
constexpr Steps kTowns{"new_inner_castle_score", "cityScore", "reward"}, kWeek{"new_inner_week_reward", "point", "award"};

// Builds the steps in the order of the table, with the row's place, from 1, as id. The flags in
// taken go by the same place, so the rows must not be sorted before they are matched.
Tiers tiers(const Steps& steps, const Score& score) {
  Tiers all;
  for (const Json& row : ConfigData::rows(steps.table)) {
    const size_t place = all.size();
    Tier tier{.id = static_cast<int>(place) + 1, .have = score.value, .need = row[steps.need].whole(), .row = row};
    tier.reward = getRewardTable(row[steps.reward]);
    // A claimed step stays claimed, whatever the score. isKnown keeps a step that needs 0 from
    // looking ready before the server has answered.
    if (place < score.taken.size() && score.taken[place] == 1)
      tier.claim = Claim::Taken;
    else if (score.isKnown && tier.have >= tier.need)
      tier.claim = Claim::Ready;
    all.push_back(std::move(tier));
  }
  return all;
}

// Sorts for display only; the ids travel with the steps, so a claim by id still finds its row.
Tiers listed(Tiers all) {
  std::ranges::sort(all, readyFirst);
  return all;
}

// Gives null for a step that is missing, claimed or not reached. The pointer leads into the
// caller's list, which has to live as long as it is used.
const Tier* ready(const Tiers& all, int step) {
  const auto tier = std::ranges::find(all, step, &Tier::id);
  return tier != all.end() && tier->claim == Claim::Ready ? &*tier : nullptr;
}

void tellWeekPoint() {
  EventCenter::dispatchEvent(EventName::STATE_RED_POINT,
                             Json::map({{"type", RED_POINT_TYPE::RED_STATE_WEEK_REWARD}, {"hasRed", hasWeekRewardToClaim()}}));
}

void setSeason(const Json& season) {
  // Compared before the start is overwritten, otherwise no season would ever look new.
  const bool isNew = my->start != season["start_ts"].whole();
  my->start = season["start_ts"].whole();
  my->end = season["end_ts"].whole();
  my->balance = season["harvest_ts"].whole();
  my->number = season["season"].as<int>();
  // Made at the first answer and only moved afterwards; fetchSeason therefore has to test whether
  // it exists.
  if (!my->turn) my->turn.emplace(my->session, fetchSeason);
  my->turn->due(nextTurn());
  if (DialogList::shown("City")) checkEnterBattleSeason();
  // The week's score is fetched only for a new season or while it is unknown, so the hourly
  // question doesn't repeat it.
  if (my->entered && (isNew || !my->week.isKnown)) requestWeekReward(session());
  EventCenter::dispatchEvent(EventName::SEASON_KNOWN);
  EventCenter::dispatchEvent(EventName::CHECK_ENTRY_RED_POINT);
}

// When somebody waits for the result a failure is told in a window; a question asked in the
// background fails silently.
Request telling(Request request, bool isHeard) { return request.wait(Wait::Box).tell(isHeard ? Tell::Window : Tell::Silent); }

// An empty reward gives a default Item, so callers always have something to hand on.
Item firstOf(const Reply& reply) {
  const Items all = getRewardTable(reply.el(2));
  return all.empty() ? Item() : all.front();
}

// What was seen in this season, by its start.
Memo redSpot() { return {"BattleSeason_RedSpot", Keep::Role}; }
Memo notice() { return {"isFirstEnter_NEWImperialCity", Keep::Role}; }
// The memo holds the start of the season that was seen and not a mere flag, so the next season is
// news again without a reset.
bool isNews(const Memo& seen) { return currentSeason().on && my->start > 0 && seen.value().whole() != my->start; }

struct Name {
  const char *season, *treasure;
};
// Row 0 is blank and serves any season without a name here.
constexpr Name kNames[] = {{"", ""},
                           {"黄巾之乱", "太平道袍"},
                           {"董卓之乱", "七星宝刀"},
                           {"官渡之战", "讨曹檄文"},
                           {"赤壁之战", "琉璃火箭"},
                           {"汉中之战", "汉中宝匣"},
                           {"北伐之战", "凤翎羽扇"}};

// Its way beside the city shows only while it runs.
const Loads early{Loads::INFO_BAR, [] { requestSeasonConfig(session()); }};

void followPoints() {                                      // what he gains, wherever it comes from, counts for his week
  // The new amount is stored whether it rose or fell. From 50 to 80 the week is asked for;
  // spending down to 30 asks nothing, but a later rise to 40 counts again.
  const int64_t now = getItemNum(SEASON_POINTS), before = std::exchange(my->points, now);
  if (now > before) requestWeekReward(my->session);
}
const Loads entry{Loads::ENTRY, [] {
                    // Set before the rest, because setSeason and setImperialCityType hold back
                    // their follow-up questions until he has entered.
                    my->entered = true;
                    checkEnterBattleSeason();
                    // Called once before listening, so that later changes are compared with what
                    // he already has.
                    followPoints();
                    my->session.on(EventName::INFO_CHANGED, [](const Json&) { followPoints(); });
                    requestWeekReward(session());
                  }};

// Seasons 1 to 6 have names; 0, a negative number or 7 falls back to the blank row.
const Name& nameOf(int season) { return kNames[season > 0 && season < std::ssize(kNames) ? season : 0]; }

// The world opens step by step, and says in which season the server plays.
void setMapStep(const Reply& reply, const Json&) {
  constexpr int kCapitalOpens = 50;
  Uinfo::FUNCTION_ENABLE().CAPITAL_OPEN = reply.el(2).whole() >= kCapitalOpens;
  // The same answer carries the type of city and the names of the states, so a switch to another
  // type is noticed here.
  setImperialCityType(reply.el(4), reply.el(5));
  changing(InfoType::WORLD_MAP_STEP) = reply;              // as it is
}
// A refused question leaves the capital closed rather than in its former state.
const Getters mapStep{{.type = InfoType::WORLD_MAP_STEP, .question = asks("getMapStep"), .store = setMapStep, .refused = [] {
                         Uinfo::FUNCTION_ENABLE().CAPITAL_OPEN = false;
                       }}};

void dailyMapStep() {
  constexpr int64_t kDay = 86400;
  const int64_t now = getSvcTime();
  // The first tick only starts the clock, so the first refetch comes a day later.
  if (!my->stepTime) my->stepTime = now;
  if (now - my->stepTime < kDay) return;
  // Set before the question is asked: otherwise each further tick would ask again until an answer
  // came, and a failed one is not repeated before the next day.
  my->stepTime = now;
  refetch(my->session, {InfoType::WORLD_MAP_STEP}, [](bool ok) {
    if (ok) EventCenter::dispatchEvent(EventName::WORLD_MAP_STEP_UPDATE);
  });
}
const Loads listening{Loads::START, [] {
                        my->session.on(EventName::WORLD_TIME_CLICK, [](const Json&) { dailyMapStep(); });
                        onDecoded(my->session, EventName::PUSH_STATE_CHANGE_NAME, [](const Json& change) {
                          // Pushed names are taken over only in an imperial city; elsewhere
                          // setImperialCityType restores the names of the states.
                          if (isImperialCity()) updateStateName(change["state"].as<int>(), change["state_name"].text());
                        });
                      }};

}  // namespace

// Derives the phase from the clock at each call, so nothing has to be switched over when a time
// passes. With start 100, balance 800 and end 1000, it is in battle at 500 and in balance at 900,
// and on in both cases.
Season currentSeason() {
  const int64_t now = getSvcTime();
  Season season{.number = my->number, .imperial = isImperialCity()};
  season.on = season.imperial && my->start < now && now < my->end;
  season.inBattle = season.on && my->start >= 0 && now < my->balance;
  season.inBalance = season.on && my->balance >= 0 && my->balance < now;
  return season;
}

void BattleSeasonOperate::setImperialCityType(const Json& type, const Json& names) {
  // Read before the type changes, so that enterSeason runs on the change to NEW and not each time
  // the same type is told.
  const bool was = isImperialCity();
  // A missing type counts as OLD, and a number outside 0 to 2 is pulled to the nearest of them.
  my->type = type ? static_cast<ImperialCityType>(std::clamp<int64_t>(type.whole(), 0, 2)) : ImperialCityType::OLD;
  if (isImperialCity())
    resetStateName(names);
  else
    restoreStateNames();
  if (my->entered && isImperialCity() && !was) enterSeason();
}
void BattleSeasonOperate::setImperialCityTypeByStatus(int status) {
  constexpr int kNewCity = 10002;
  // Goes through the same setter, so the state names and the entry into a season follow as well.
  setImperialCityType(status == kNewCity ? ImperialCityType::NEW : ImperialCityType::OLD);
}
bool BattleSeasonOperate::isImperialCity() { return my->type == ImperialCityType::NEW; }

int64_t BattleSeasonOperate::getStartTime() { return my->start; }
int64_t BattleSeasonOperate::getEndTime() { return my->end; }
int64_t BattleSeasonOperate::getBalanceTime() { return my->balance; }
std::string BattleSeasonOperate::getSeasonName(int season) { return tr(nameOf(season).season); }
std::string BattleSeasonOperate::getSeasonTreasure(int season) { return tr(nameOf(season).treasure); }
std::string BattleSeasonOperate::getSeasonFlagName(int season) { return ConfigData::row("new_inner_flag", season)["name"].text(); }
std::string BattleSeasonOperate::getSeasonFrameName(int season) { return ConfigData::row("new_inner_frame", season)["name"].text(); }

// Asks two questions at once, the score and the season, and calls then a single time when both
// have ended. Outside an imperial city it returns at once, and then is not called.
void BattleSeasonOperate::requestSeasonConfig(Scope& scope, std::function<void(bool ok)> then) {
  if (!isImperialCity()) return;
  // Shared, because both answers write to it after this method has returned; one failure is enough
  // to make it false.
  const auto fine = std::make_shared<bool>(true);
  const Fn both = whenAll(2, [fine, then] {
    if (then) then(*fine);
  });
  const auto ended = [fine, both](bool ok) {
    *fine = *fine && ok;
    // Must follow the update of fine, since the second call runs then, which reads it.
    both();
  };
  const bool isHeard = static_cast<bool>(then);
  const auto keepScore = [](const Reply& reply) { setCptAndTotalScore(reply.el(2)); };
  const auto keepSeason = [](const Reply& reply) { setSeason(reply.el(2)["season"]); };
  ask(scope, telling(Request("getNewInnerCastleScoreInfo"), isHeard).store(keepScore).ended(ended));
  ask(scope, telling(Request("getNewInnerSeason"), isHeard).store(keepSeason).ended(ended));
}

// Outside a season nothing is asked and then isn't called, so a caller must not wait for it. The
// answer is stored before the red point is told, which is worked out from it.
void BattleSeasonOperate::requestWeekReward(Scope& scope, std::function<void(bool ok)> then) {
  if (!currentSeason().on) return;
  const auto keep = [](const Reply& reply) {
    my->week.set(reply.el(2)["week_score"].whole(), reply.el(2)["week_award"]);
    tellWeekPoint();
  };
  ask(scope, telling(Request("getNewInnerMyScore"), static_cast<bool>(then)).wait(Wait::Quiet).once().store(keep).ended([then](bool ok) {
    if (then) then(ok);
  }));
}

void BattleSeasonOperate::setCptAndTotalScore(const Json& record) {
  my->towns.set(record["castleScore"].whole(), record["castleAward"]);
  my->total = record["totalScore"].whole();
}

int64_t BattleSeasonOperate::getCptValue() { return my->towns.value; }
int64_t BattleSeasonOperate::getTotalScore() { return my->total; }
int64_t BattleSeasonOperate::getWeekTotalScore() { return my->week.value; }
Tiers BattleSeasonOperate::getCptRewardList() { return listed(tiers(kTowns, my->towns)); }
Tiers BattleSeasonOperate::getWeekRewardList() { return listed(tiers(kWeek, my->week)); }
bool BattleSeasonOperate::hasCptRewardToClaim() { return anyReady(tiers(kTowns, my->towns)); }
bool BattleSeasonOperate::hasWeekRewardToClaim() { return anyReady(tiers(kWeek, my->week)); }

void BattleSeasonOperate::claimCptReward(Scope& scope, int step, Fn done) {
  // Kept in a local, because tier points into it until the request is built.
  const Tiers all = tiers(kTowns, my->towns);
  const Tier* const tier = ready(all, step);
  if (!tier) return;
  const auto take = [step](const Reply&) {
    // Marks the step here as well, so that the list and the red point change without another
    // fetch.
    my->towns.take(step);
    EventCenter::dispatchEvent(EventName::CHECK_ENTRY_RED_POINT);
  };
  // The towns' step is claimed by the cid of its row, the week's by its number.
  ask(scope, Request("getCastleScoreReward", tier->row["cid"]).wait(Wait::Quiet).once().store(take).store(gained(2)), [done](const Reply&) {
    if (done) done();
  });
}

void BattleSeasonOperate::claimWeekReward(Scope& scope, int step, Fn done) {
  if (!ready(tiers(kWeek, my->week), step)) return;
  const auto take = [step](const Reply&) {
    my->week.take(step);
    tellWeekPoint();
  };
  ask(scope, Request("getWeekScoreReward", step).wait(Wait::Quiet).once().store(take).store(gained(2)), [done](const Reply&) {
    if (done) done();
  });
}

// Walks the table, whose needs have to rise, up to the first one not reached. With needs 10, 20,
// 30, scores 5, 12, 20 and a value of 15 it gives score 5, need 20, nextScore 12 and next 2. When
// all are reached next keeps its default, and score equals the last nextScore.
BattleSeasonOperate::Progress BattleSeasonOperate::getCptProgress() {
  Progress progress;
  int step = 0;
  for (const Json& row : ConfigData::rows(kTowns.table)) {
    ++step;
    progress.need = row[kTowns.need].whole();
    progress.nextScore = row["score"].whole();
    if (progress.need > my->towns.value) {
      progress.next = step;
      break;
    }
    progress.score = progress.nextScore;
  }
  return progress;
}

// then runs only after a good answer, when the counts and the maps are stored.
void BattleSeasonOperate::requestExchangeConfig(Scope& scope, Fn then) {
  if (!currentSeason().on) return;
  const auto keep = [](const Reply& reply) {
    my->exchanged = reply.el(2)["info"];
    my->papers = reply.el(2)["count"].whole();
  };
  ask(scope, Request("getExchangeJadeInfo").wait(Wait::Quiet).once().store(keep), [then](const Reply&) { then(); });
}

void BattleSeasonOperate::requestExchangeJade(Scope& scope, int row, std::function<void(const Item& gained)> then) {
  if (!currentSeason().on) return;
  // Worked out when the answer comes; a row without an entry counts 0 before and gets one with 1.
  const auto count = [row](const Reply&) { rows::put(my->exchanged, "sid", Json::map({{"sid", row}, {"count", getExchangeTime(row) + 1}})); };
  ask(scope, Request("exchangeJade", row).wait(Wait::Quiet).once().store(count).store(gained(2, Show::News)).store(spent(3)),
      [then](const Reply& reply) { then(firstOf(reply)); });
}

void BattleSeasonOperate::requestExchangePaper(Scope& scope, int row, std::function<void(const Item& gained)> then) {
  if (!currentSeason().on) return;
  const auto pay = [](const Reply& reply) {                // maps lie in no bag
    constexpr int kPaper = 78;
    // Only the maps among the items in element 3 are taken off, from the number kept here.
    for (const Item& item : getRewardTable(reply.el(3)))
      if (item.id == kPaper) my->papers -= item.count;
  };
  ask(scope, Request("exchangeMap", row).wait(Wait::Quiet).once().store(pay).store(gained(2, Show::News)),
      [then](const Reply& reply) { then(firstOf(reply)); });
}

int64_t BattleSeasonOperate::getExchangeTime(int row) { return rows::find(my->exchanged, "sid", row)["count"].whole(); }
int64_t BattleSeasonOperate::getPaperNum() { return my->papers; }

bool BattleSeasonOperate::isEntryRedSpotShow() { return isNews(redSpot()); }
void BattleSeasonOperate::markRedSpot() {
  // A second call in the same season does nothing, so the memo isn't written again and no event
  // goes out.
  if (!isEntryRedSpotShow()) return;
  // Stored before the event, because listeners that ask isEntryRedSpotShow must already get false.
  redSpot().set(my->start);
  EventCenter::dispatchEvent(EventName::CHECK_ENTRY_RED_POINT);
}
// Called at entry and from setSeason, as either may come first; the memo, written before the
// dialog opens, lets it open once in a season.
void BattleSeasonOperate::checkEnterBattleSeason() {
  if (!isNews(notice())) return;
  notice().set(my->start);
  openDialog("BattleSeasonInfo");
}
