// The war over the capital as it runs: its evenings on Fridays, its fighting, and what players order there.
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/net/pushes.h"
#include "game/player/player_ids.h"
#include "game/wars/rules.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/ladies/ladies.h"
#include "server/commands/wars/capital_field.h"
#include "server/commands/wars/capital_war.h"
#include "server/commands/wars/kill_ranking.h"
#include "server/fight.h"
#include "server/game_time.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/talk.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char *kErrand = "capitalWar", *kTold = "warTold", *kDue = "capitalWarDue", *kWatches = "warWatched";
constexpr int64_t kBases[] = {1, 2, 3, 11, 12, 13, kCapitalBase};
constexpr Event LevelRises = EventName::CPT_WAR_UPD, PhaseTurns = EventName::CPT_WAR_RFSH, HaveFought = EventName::CPT_WAR_REPORT,
                BasesChange = EventName::CPT_WAR_COUNT_INFO_CHG, HeroMoves = EventName::CPT_WAR_MY_HERO_CHG,
                HeroesHome = EventName::CPT_WAR_UPD_LOCAL_HERO;

void keepWar(Player& player, const Json& war) { player.everybody->world.set("capitalWar", war); }
bool isOn(const Json& war) { return war["status"].whole() == CapitalPhase::War; }

constexpr int64_t kHour = 3600;
struct Pace {                                              // of a war, in seconds
  int64_t lasts, longer, most, beat;                       // longer: each time the capital falls; beat: in which every hero acts once
};
constexpr Pace kEvening{kHour, kHour / 4, 2 * kHour, 10}, kQuick{180, 20, 240, 3};
const Pace& paceOf(const Json& war) { return war["quick"].flag() ? kQuick : kEvening; }

// What has been missed while nobody played is not made up for, beat by beat.
int64_t next(const Player& player, int64_t seconds) { return std::max(player.now() + seconds, gameTime()); }

// ---- The fighting. "all" is everybody: his clock moves the war.

void tellWatchers(const Player& all, Event event, const Json& payload) {       // who looks at the field
  for (const Player* const player : all.there())
    if (player->world[kWatches].flag()) player->push(event, payload);
}

int64_t needOf(int64_t level) { return 400'000 * level; }  // soldiers killed

void countKilled(Player& all, Json& war, int64_t killed) {
  int64_t level = war["level"].whole(), sum = war["kill_count"].whole() + killed;
  if (killed == 0) return;
  for (; sum >= needOf(level); ++level) sum -= needOf(level);
  war.set("level", level);
  war.set("kill_count", sum);
  tellWatchers(all, LevelRises, Json::map({{"war_info", Json::map({{"level", level}, {"kill_count", sum}, {"need_count", needOf(level)}})}}).write());
}

void tellBases(Player& all, Json& war, const CapitalField& field) {
  Json told = war["told"] ? war["told"] : Json::map();
  std::string news;
  for (const int64_t base : kBases) {
    const Json row = field.baseRecord(base);
    std::string text;
    for (const Json& value : row) addField(text, value.text(), '|');
    const std::string name = std::to_string(base);
    if (told[name].text() == text) continue;
    told.set(name, text);
    addField(news, text);
  }
  war.set("told", told);
  if (!news.empty()) tellWatchers(all, BasesChange, news);
}

void turn(Player& all);
const Later turns{"capitalTurns", [](Player& all, const Json&) { turn(all); }};

const Later beats{"capitalBeats", [](Player& all, const Json&) {
                    if (!isOn(capitalRecord(all))) return;
                    const Pace& pace = paceOf(capitalRecord(all));
                    CapitalField field(all, capitalRecord(all));
                    const CapitalField::News news = field.move(pace.beat);
                    Json war = field.record();
                    war.set("fought", 1);
                    tellBases(all, war, field);
                    countKilled(all, war, news.killed);
                    if (news.fights.size() > 0) tellWatchers(all, HaveFought, news.fights.write());
                    if (news.capitalFell) {                // whoever has it now must hold it for a while
                      war.set("state", field.stateAt(kCapitalBase));
                      war.set("end_ts", std::min(war["end_ts"].whole() + pace.longer, war["start_ts"].whole() + pace.most));
                      turns.at(all, war["end_ts"].whole());
                    }
                    keepWar(all, war);
                    if (news.capitalFell) all.push(PhaseTurns, 1);
                    beats.at(all, next(all, pace.beat));
                  }};

// ---- Its phases

void begin(Player& all, Json war, CapitalPhase::Id phase, int64_t until) {
  war.set("status", phase);
  war.set("start_ts", all.now());
  war.set("end_ts", until);
  keepWar(all, war);
  turns.at(all, until);
  all.push(PhaseTurns, 1);
}

void open(Player& all, Json war) {
  war.set("cid", war["cid"].whole() + 1);
  for (const char* field : {"fought", "told"}) war.remove(field);
  war.set("before", war["state"]);                         // who has held the capital
  CapitalField field(all, war);
  field.begin(war["state"].whole());
  const Pace& pace = paceOf(war);
  begin(all, field.record(), CapitalPhase::War, all.now() + pace.lasts);
  beats.at(all, next(all, pace.beat));
  constexpr int kBegins = 20;
  announce(all, Json::array({kBegins}));
}

void feast(Player& all, const Json& war) {
  constexpr int kNoon = 12;
  begin(all, war, CapitalPhase::Banquet, nextHour(all.now(), kNoon));
}

std::string nameOf(const Player& player, int64_t state) {
  return stateRecord(player, state + (isImperial(stateOf(player)) ? kImperial : 0))["reign_title"].text();
}

void tellEnd(const Player& all, const Json& war) {         // whoever has fought or looked on, once the war's screen has closed
  constexpr int64_t kWinner = 3, kOwn = 6;                 // seconds
  for (Player* const player : all.there()) {
    const bool hasFought = static_cast<bool>(rows::find(war["heroes"], "uid", player->uid));
    if (!hasFought && !player->world[kWatches].flag()) continue;
    whisper(*player, worded("皇城血战结束，{1}占据皇城！", {nameOf(*player, war["state"].whole())}), kWinner);
    if (!hasFought) continue;
    const WarReward own = earnedBy(all, player->uid);
    whisper(*player, worded("您的武将共歼敌{1}，获得血战积分{2}！", {own.kills, own.points}), kOwn);
  }
}

// What lords have earned waits for them, however long they are away.
void keepRewards(Player& all, const Json& war) {
  for (const Json& hero : war["heroes"]) {
    const int64_t lord = hero["uid"].whole();
    const std::string name = std::to_string(lord);
    if (all.world[kDue][name] || rows::find(people(all), "uid", lord)) continue;
    const auto [points, fragments, kills, rank] = earnedBy(all, lord);
    all.set(kDue, name, Json::map({{"state", war["state"]}, {"points", points}, {"fragments", fragments}, {"kills", kills}, {"rank", rank}}));
  }
}

void end(Player& all, Json war) {
  constexpr int kStates = 3;
  if (!war["fought"].flag()) war.set("state", war["cid"].whole() % kStates + 1);           // nobody was there to see it
  war.remove("quick");
  war.set("ended", all.now());
  tellEnd(all, war);
  keepRewards(all, war);
  feast(all, war);
  constexpr int kTaken = 21, kHeld = 22, kState = 11;
  announce(all, Json::array({war["state"] == war["before"] ? kHeld : kTaken, Json::map({{"type", kState}, {"state", war["state"]}})}));
}

void turn(Player& all) {
  constexpr int kEveningHour = 20;
  const Json war = capitalRecord(all);
  switch (war["status"].whole()) {
    case CapitalPhase::Waiting: return open(all, war);
    case CapitalPhase::War: return end(all, war);
    default: return begin(all, war, CapitalPhase::Waiting, nextFriday(all.now(), kEveningHour));
  }
}

// The first to ask sets its clock going. Some players don't want to wait for the evening: a short war begins soon after they have come.
void awake(Player& player) {
  constexpr int64_t kRest = 600;
  Player& all = *player.everybody;
  Json war = capitalRecord(player);
  if (war["end_ts"].whole() == 0) {
    feast(all, war);
    war = capitalRecord(player);
  }
  const int64_t soon = player.world["quickCapitalWar"].whole(), now = player.now();
  const bool isPlanned = isOn(war) || (war["quick"].flag() && war["end_ts"].whole() > now), isOver = now - war["ended"].whole() < kRest;
  if (soon == 0 || isPlanned || isOver) return;
  war.set("quick", 1);
  begin(all, war, CapitalPhase::Waiting, now + soon);
}

// ---- A player's heroes in it

bool isOwn(const Player& player, const Json& hero) { return hero["uid"].whole() == player.uid; }

Json known(const CapitalField& field, const Json& hero) {   // in both forms that clients read
  Json row = hero;
  for (const char* inner : {"troop", "row", "best", "to", "arrives"}) row.remove(inner);
  row.set("htype", 11);
  row.set("fight_seq", field.placeOf(hero));
  row.set("h_lv", hero["hlv"]);
  row.set("rsq_time", hero["send_count"].whole());
  row.set("meet_ts", hero["arrives"].whole());
  return row;
}

Json ownHeroes(const Player& player) {
  const CapitalField field(player, capitalRecord(player));
  Json all = Json::array();
  for (const Json& hero : field.heroes)
    if (isOwn(player, hero) && hero["status"].whole() != HeroInWar::Gone && isOn(capitalRecord(player))) all.add(known(field, hero));
  return all;
}

std::string pushOf(const Json& hero) {
  std::string text;
  for (const char* field :
       {"city", "gcid", "htype", "status", "state", "h_id", "hlv", "blood", "send_count", "kills", "uid", "uname", "end_ts", "seq", "fight_seq"}) {
    const std::string value = std::string_view(field) == "uname" ? hero[field].text() : std::to_string(hero[field].whole());
    addField(text, value, '|');
  }
  return text;
}

void leave(Player& player, const Army& army, const Json& hero) {
  player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& own) {
    own.remove("wounded");
    own.set("h_blood", hero["blood"]);
  });
  if (hero["kills"].whole() > 0 || hero["blood"].whole() == 0) befriendFighters(player, Json::array({hero}));
  turnHome(player, army);
  pushAt(player, player.now() + 2, HeroesHome, 1);
}

void sendReward(Player& player) {                          // once for each war, with a letter that says how it has ended
  const std::string name = std::to_string(player.uid);
  const Json due = player.everybody->world[kDue][name];
  if (!due) return;
  player.everybody->change(kDue, [&](Json& all) { all.remove(name); });
  const int64_t points = due["points"].whole(), fragments = piecesOf(player, due["fragments"].whole());
  player.world.set("warPoints", player.world["warPoints"].whole() + points);
  if (fragments > 0) present(player, itemText(JADE_SEAL, fragments));
  const char* const words = due["rank"].flag()
                                ? "皇城血战已经结束，{1}占据皇城。您的武将共歼敌{2}，连胜排名第{3}，获得血战积分{4}、玉玺碎片{5}个，均已发放。"
                                : "皇城血战已经结束，{1}占据皇城。您的武将共歼敌{2}，未能上榜，获得血战积分{4}、玉玺碎片{5}个，均已发放。";
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "皇城血战"},
                              {"content", worded(words, {nameOf(player, due["state"].whole()), due["kills"], due["rank"], points, fragments})}}));
}

// They are where the war has led them: his client hears of each change, and who has left the war comes home.
void follow(Player& player);
const Later follows{"capitalFollows", [](Player& player, const Json&) { follow(player); }};

void follow(Player& player) {
  const Json war = capitalRecord(player);
  const CapitalField field(player, war);
  Json told = player.world[kTold] ? player.world[kTold] : Json::map();
  for (const Army& army : armies(player)) {
    if (army.errand() != kErrand || army.isReturning()) continue;
    const auto found =
        std::ranges::find_if(field.heroes, [&](const Json& hero) { return isOwn(player, hero) && hero["h_id"].text() == army.row["heroes"].text(); });
    if (found == field.heroes.end()) {
      turnHome(player, army);
      continue;
    }
    Json hero = known(field, *found);
    if (!isOn(war)) hero.set("status", HeroInWar::Gone);
    const std::string text = pushOf(hero), name = hero["h_id"].text();
    if (told[name].text() != text) player.push(HeroMoves, text);
    told.set(name, text);
    if (hero["status"].whole() == HeroInWar::Gone) leave(player, army, hero);
  }
  player.world.set(kTold, told);
  sendReward(player);
  if (isOn(war)) follows.at(player, next(player, 1));
}

const Errand errand{
    kErrand, {.duty = HERO_STATU::IN_NW, .out = "center", .there = "center", .home = "center", .arrives = [](Player& player, const Army& army) {
                stay(player, army, 2 * kEvening.most);
              }}};

// ---- What he orders

Json join(Player& player, const std::string& heroes) {
  constexpr int64_t kLevel = 30;
  if (!isOn(capitalRecord(player))) return refuse("皇城血战尚未开启");
  if (player.profile().level() < kLevel) return refuse("主公等级不足30级");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const Json capital = Spot::capital().castleId();
  if (!pay(player, marchFood(player, heroes, marchSeconds(player, capital, LandType::CAPITAL)))) return refuse("粮草不足");
  CapitalField field(player, capitalRecord(player));
  for (const int64_t id : numbers(heroes)) {
    field.enter(player.data("getPlayerInfo"), troopsOf(player, {id}).heroes.el(1));
    setOut(player, kErrand, Json::map({{"heroes", std::to_string(id)}, {"aim", capital}}), 1);
  }
  keepWar(player, field.record());
  follows.at(player, player.now() + 1);
  return ok();
}

// One of his, by a field of the hero; what act() does to him stays when it brings an answer.
template <class Act> Json order(Player& player, const char* field, const Json& id, Act act) {
  CapitalField ground(player, capitalRecord(player));
  const auto found = std::ranges::find_if(ground.heroes, [&](const Json& hero) { return isOwn(player, hero) && hero[field].whole() == id.whole(); });
  if (!isOn(capitalRecord(player)) || found == ground.heroes.end() || (*found)["status"].whole() == HeroInWar::Gone) return refuse("武将不在血战中");
  const Json answer = act(ground, *found);
  if (answer.el(1).whole() != 1) return answer;
  Json war = ground.record();
  tellBases(*player.everybody, war, ground);
  keepWar(player, war);
  follow(player);
  return answer;
}

constexpr int64_t kHaste = 10;                             // gold

Json send(Player& player, const Json& arguments, bool inHaste) {
  return order(player, "h_id", arguments.el(1), [&](CapitalField& field, Json& hero) {
    const int64_t here = hero["city"].whole(), to = arguments.el(2).whole();
    const bool isHeld = field.stateAt(here) == hero["state"].whole();
    if (!field.leads(here, to)) return refuse("无法前往该据点");
    if (hero["blood"].whole() == 0 || hero["to"].whole()) return refuse("武将无法出发");
    if (!inHaste && !isHeld) return refuse("当前据点不属于本国");
    if (inHaste && !payGold(player, kHaste)) return refuse("元宝不足");
    field.arrive(hero, to);
    return ok();
  });
}

Json assault(Player& player, const Json& entry) {
  return order(player, "gcid", entry, [&](CapitalField& field, Json& hero) {
    if (held(player, GOLD) < kHaste) return refuse("元宝不足");
    const Json report = field.assault(hero);
    if (!report) return refuse("当前据点没有敌军");
    payGold(player, kHaste);
    return ok("", Json::array({report}));
  });
}

Json sendSoldiers(Player& player, const Json& entry) {
  return order(player, "gcid", entry, [&](CapitalField&, Json& hero) {
    const int64_t troop = hero["troop"]["h_military"].whole(), item = soldierItem(troop);
    const int64_t count = std::min(hero["troop"]["h_blood_max"].whole(), held(player, item));
    if (hero["blood"].whole() > 0) return refuse("武将仍有兵力");
    if (count == 0) return refuse("主城兵力不足");
    const bool isReborn = hasRead(player, hero["h_id"].whole(), BookSkill::REBORN_IN_BLOOD);
    if (!payGold(player, rescuePrice(hero["send_count"].whole(), isReborn))) return refuse("元宝不足");
    pay(player, itemText(item, count));
    hero.set("blood", count);
    hero.set("status", HeroInWar::Waits);
    hero.set("end_ts", 0);
    hero.set("send_count", hero["send_count"].whole() + 1);
    return ok("", Json::map({{"stype", troop}, {"count", held(player, item)}}));
  });
}

Json info(Player& player) {
  awake(player);
  const Json war = capitalRecord(player);
  Json city = Json::map();
  for (const char* field : {"status", "state", "start_ts", "end_ts", "cid"}) city.set(field, war[field]);
  const int64_t level = war["level"].whole();
  return ok(Json::map({{"city_info", city},
                       {"my_list", ownHeroes(player)},
                       {"war_info", Json::map({{"level", level}, {"kill_count", war["kill_count"]}, {"need_count", needOf(level)}})}}));
}

Json bases(const Player& player) {
  const CapitalField field(player, capitalRecord(player));
  Json all = Json::array();
  for (const int64_t base : kBases) all.add(field.baseRecord(base));
  return ok(all);
}

const Command replies[] = {
    {"getCenterWarInfo", [](Player& player, const Json&) { return info(player); }},
    {"getUserCenterWarHeroInfo", [](Player& player, const Json&) { return ok(ownHeroes(player)); }},
    {"getCenterWarCityInfo",
     [](Player& player, const Json&) {
       player.world.set(kWatches, 1);
       return bases(player);
     }},
    {"leaveCenter",
     [](Player& player, const Json&) {
       player.world.remove(kWatches);
       return ok();
     }},
    {"attendCenterCityWar", [](Player& player, const Json& arguments) { return join(player, arguments.el(1).text()); }},
    {"moveCenterWarHero", [](Player& player, const Json& arguments) { return send(player, arguments, false); }},
    {"jumpCenterWarHero", [](Player& player, const Json& arguments) { return send(player, arguments, true); }},
    {"advanCenterCityWarInGold", [](Player& player, const Json& arguments) { return assault(player, arguments.el(1)); }},
    {"sendSoldierToCenterHero", [](Player& player, const Json& arguments) { return sendSoldiers(player, arguments.el(1)); }},
    {"getCenterWarHeroSeq",
     [](Player& player, const Json& arguments) {
       return order(player, "gcid", arguments.el(1), [](const CapitalField& field, const Json& hero) { return ok(field.placeOf(hero)); });
     }},
};

}  // namespace
}  // namespace server
