/*
 * Turns an order to attack, help or join a war into a request to the server, and works out what
 * the player sees before and after it. One table holds the words and costs of each kind; rulesOf()
 * adapts them to the place and to the side the player is on. send() builds the request, adds what
 * a success changes in the player's own data, and reports the departure once the answer is there.
 * A land war needs two requests, one to begin it and one to join it, and the world boss has a path
 * of its own that ends in the battle. The rest describes the target and prices the three ways to a
 * city war.
 */
#include "game/march/attack_kinds.h"

#include "game/bars/main_btn_bar.h"
#include "game/battle/log.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/world/areas.h"
#include "game/world/land.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

using enum AttackKind;
using Cost = AttackRules::Cost;

// Both sides get the same words unless defends is given, because it starts out as attacks.
struct Sent {                                              // what the player is told then
  Tell how = Tell::Silent;
  const char *attacks = "", *defends = attacks;
};
struct Kind {
  AttackKind kind;
  AttackRules rules;
  Sent sent;
};
constexpr Sent kLeft{Tell::Report, "武将已出击"};
// Each row gives the kind, then title, button, cost, needsFood and endsPeace, then what is told
// after success. The cost only chooses what is displayed: some kinds show food and yet leave
// needsFood false, and then neither the check in the dialog nor eatsFood() applies.
constexpr Kind kKinds[] = {
    {Camp, {"攻打流寇", "武将出击", Cost::Food, true}, kLeft},
    {LandWar, {"领地战", "开始战斗", Cost::Food, false, "发起掠地会取消城池保护，对这个地点发起掠地么？"}, {Tell::Report, "已发起掠地！"}},
    {LandWarJoined,
     {"领地战", "加入战斗", Cost::Food, false, "加入掠地会取消城池保护，对这个地点发起掠地么？"},
     {Tell::Toast, "已加入进攻队列", "已加入防守队列"}},
    {LandWarDefended, {"领地战", "加入战斗", Cost::Food}, {Tell::Toast, "已加入进攻队列", "已加入防守队列"}},
    {Help, {"驻防", "武将出发", Cost::Food, true}, kLeft},
    {CityWar, {"攻城战(对玩家)", "发起城战", Cost::Stamina, false, "发起城战会取消城池保护，对这个地点发起城战么？"}, {Tell::Window, "已发起城战"}},
    {CityWarJoined,
     {"攻城战(对玩家)", "参加城战", Cost::Soldiers, false, "加入城战会取消城池保护，对这个地点发起城战么？"},
     {Tell::Window, "已加入城战攻击部队", "已加入城战防守部队"}},
    {StateWar,
     {"国战", "加入国战", Cost::Soldiers, false, "加入国战会取消城池保护，对这个地点发起国战么？"},
     {Tell::Window, "已加入国战攻击部队", "已加入国战防守部队"}},
    {CapitalWar, {"皇城血战", "武将出发", Cost::Food}, {Tell::Toast, "已加入皇城血战"}},
    {WorldBoss, {"挑战首领", "武将出发", Cost::Soldiers}, {}},
};
const Kind& kindOf(const AttackOrder& order) {
  const auto found = std::ranges::find(kKinds, order.kind, &Kind::kind);
  // A kind without a row is treated like the first one, so Camp has to stay at the top of the
  // table.
  return found == std::end(kKinds) ? kKinds[0] : *found;
}

Request commandOf(const AttackOrder& order, const std::string& heroes, int way) {
  const Json castle = Land{order.land}.castleId(), type = order.land["land_type"];
  constexpr int kAttack = 1, kDefence = 2;
  switch (order.kind) {
    case Camp:
      if (type.whole() == LandType::SNOWMAN) return Request("createAtkUserAct193Group", castle, heroes);
      return Request(type.whole() == LandType::TRAITORS ? "createAtkAct193" : "doAtkCastle", castle, heroes, 1, type);
    // No heroes are named here. The war must exist before they can join it, which joinOwnWar()
    // does with the group from the answer.
    case LandWar: return Request("createAreaBattle", castle);
    case LandWarJoined:
    case LandWarDefended: return Request("addHeroToAreaBattle", order.group.whole(), heroes, isAttack(order) ? kAttack : kDefence);
    case Help: return Request("heroHelpDefend", castle.whole(), heroes, 1);
    case CityWar: return Request("createAtkUserGroup", castle, heroes, way);
    case CityWarJoined:
    case StateWar: return Request(isAttack(order) ? "addToGroup" : "addToDefGroup", order.group, heroes);
    case CapitalWar: return Request("attendCenterCityWar", heroes);
    // The request for the boss stands after the switch, so that a value outside the listed kinds
    // also returns something.
    case WorldBoss: break;
  }
  return Request("atkWorldBoss", heroes);
}

// What a success has cost.
void addCosts(Request& command, const AttackOrder& order) {
  // The snowman is left out here just as food() in the dialog counts nothing for it; the two must
  // agree.
  if (kindOf(order).rules.needsFood && Land{order.land}.type() != LandType::SNOWMAN) eatsFood(command);
  if (order.kind == CityWar) command.tell(Tell::Window, "未知错误").store(spentOf(STAMINA, 3)).store(spent(4));
  if (order.kind == CityWar || order.kind == CityWarJoined || order.kind == CapitalWar)
    command.store([](const Reply&) { refetch(session(), {InfoType::RESOURCE}); });
  // Asks rulesOf() and not the table, since a defender's endsPeace is cleared there and his
  // protection must stay. The local time is set to 0 so that the next attack doesn't ask about a
  // protection that has ended.
  if (rulesOf(order).endsPeace) command.store([](const Reply&) { Uinfo::setProtectTs(0); });
}

void tellSent(const AttackOrder& order) {
  const Sent& sent = kindOf(order).sent;
  tell(sent.how, runs(isAttack(order) ? sent.attacks : sent.defends));
}

// The war is there before anybody fights in it: if the heroes are refused then, others may still join.
void joinOwnWar(const AttackOrder& order, const Json& group, const std::string& heroes) {
  const auto joined = [order](const Reply&) {
    heroesLeft();
    World::refresh();
    tellSent(order);
    order.done();
  };
  // Sent for the session and not for the dialog, which may already have closed when this second
  // answer comes. The callback holds its own copy of the order for the same reason.
  ask(session(), Request("addToGroup", group.whole(), heroes), joined);
}

void fightBoss(Scope& scope, const AttackOrder& order, const std::string& heroes, Fn gone) {
  Request command = commandOf(order, heroes, 0);
  // After a success gone is not called, as the battle takes over; after a failure both done and
  // gone are.
  command.store([done = order.done](const Reply& reply) {
    done();                                                // before the fight closes everything
    heroesLeft();
    EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
    showBattle(reply.el(2));
  });
  command.failed([done = order.done, gone = std::move(gone)] {
    done();
    gone();
  });
  ask(scope, std::move(command));
}

}  // namespace

// The side decides the request, the words and whether protection ends. Who holds the place is read
// differently by kind: a state war goes by who began it, a joined land war by the owner of the
// land, with 0 for none, and the others by the state in the row.
bool isAttack(const AttackOrder& order) {
  const Json land = order.land;
  const int own = Uinfo::getUState();
  if (order.kind == Help) return false;
  if (order.kind == StateWar) return (land["atk_state"] ? land["atk_state"] : land["state"]).whole() == own;     // who has begun it
  if (order.kind == LandWarJoined || order.kind == LandWarDefended) return Land{land}.owner().value_or(0) != own;
  return land["state"].whole() != own;
}

AttackRules rulesOf(const AttackOrder& order) {
  AttackRules rules = kindOf(order).rules;
  const int type = Land{order.land}.type();
  if (order.kind == Camp && type == LandType::TRAITORS) rules.title = "攻打叛军";
  if (order.kind == Camp && landKind(type).isCity()) rules.title = "攻打城池";
  const bool isOver = (order.kind == CityWarJoined || order.kind == StateWar) && !isAttack(order);   // who defends keeps his peace
  if (isOver) rules.endsPeace = nullptr;
  return rules;
}

// The map calls some only by their kind.
std::string titleHere(const Land& land) {
  using namespace LandType;
  constexpr int kTitled[] = {TOWN, CASTLE, BANDITS, TURBANS, RIDERS, COUNSELLOR};
  // Kinds in kTitled skip their own name and end up with titleOf(). Others with a name show level
  // and name; of those without one, three kinds still show the level.
  const std::string name = std::ranges::count(kTitled, land.type()) ? "" : CommonUtil::trasnlateSvcStr(land.townName());
  if (!name.empty()) return tr("Lv.{1} {2}", {land.level(), quoted(name)});
  const bool isBare = land.type() == TRAITORS || land.type() == SOUTHERNERS || land.type() == SOUTHERN_ELITE;
  return isBare ? tr("Lv.{1} {2}", {land.level(), titleOf(land)}) : titleOf(land);
}

Target attackTarget(const AttackOrder& order, const Land& land) {
  constexpr int64_t kOutOfCentre = 299;
  const bool isHelp = order.kind == Help, isImperial = BattleSeasonOperate::isImperialCity();
  const bool isLandWar = order.kind == LandWar || order.kind == LandWarJoined;
  Target target{.land = land, .end = isHelp ? "ui/icon/icon_247.png" : "ui/icon/icon_244.png", .atOnce = order.kind == CapitalWar};
  // Must come before name, path and sign are worked out, since they read the changed type from
  // target.land. The parameter land keeps the type it came with.
  if (isImperial && (isLandWar || land.type() == LandType::NOTHING)) target.land.row.set("land_type", LandType::OPEN);
  const bool isField = isImperial && target.land.type() == LandType::OPEN;
  target.name = isField && land.owner() ? tr("{1}势力", {stateLook(*land.owner()).name}) : titleHere(target.land);
  target.path = wayTo(target.land);
  const Spot home = Spot::of(Uinfo::getCastleId()), there = Spot::of(land.castleId());
  // From a central castle to a castle outside the centre the way takes a fixed 299 seconds, and
  // its runs shrink in proportion: 400 and 200 of 600 seconds become about 199 and 100. As 299 is
  // below kNear in warTime(), all three ways to a city war are open then. The max() keeps a way of
  // 0 seconds from dividing by zero.
  if (home.isCentral() && !there.isCentral() && land.type() == LandType::CASTLE) {
    const double share = static_cast<double>(kOutOfCentre) / static_cast<double>(std::max<int64_t>(1, target.path.seconds));
    for (MarchPath::Run& run : target.path.runs) run.seconds *= share;   // parts of the same way
    target.path.seconds = kOutOfCentre;
  }

  const int own = Uinfo::getUState();
  // An open field must also belong to his state; one without an owner falls back on the state in
  // the row alone.
  const bool isOwn = land.state() == own && (!isField || land.owner().value_or(own) == own);
  target.sign = isField && there.isCentral() ? (isOwn ? "ui_hp/icon/icon_0223.png" : "ui_hp/icon/icon_0224.png")
                : !isOwn                     ? "ui_hp/icon/icon_0225.png"
                : isHelp                     ? "ui_hp/icon/icon_0226.png"
                                             : "ui_hp/icon/icon_0223.png";
  if (isHelp && land.row["max_help_hero"])                 // lists of wars don't tell
    target.more = runs("  驻防武将 |{1}/{2}", {DarkWindowTxtColor::CUSTOM, Colors::GREEN},
                       {land.row["cur_help_count"].whole(), land.row["max_help_hero"].whole()}, 26);
  return target;
}

void eatsFood(Request& march) {
  march.tell(Tell::Report).on(100, remedyOf(3)).store(spentOf(FOOD, 3)).store([](const Reply&) { MainBtnBar::updateOnLevel(); });
}

void heroesLeft() {
  refetch(session(), {InfoType::HERO});
  fetchMarches();
}

void send(Scope& scope, const AttackOrder& order, const std::string& heroes, int way, Fn gone) {
  if (order.kind == WorldBoss) return fightBoss(scope, order, heroes, std::move(gone));
  const bool joinsLandWar = order.kind == LandWarJoined || order.kind == LandWarDefended;
  // Refused before anything is sent. gone is not called, so the dialog stays open.
  if (joinsLandWar && !Land{order.land}.owner()) return tell(Tell::Window, runs("该领地无人占领，无法加入战斗"));
  Request command = commandOf(order, heroes, way);
  addCosts(command, order);
  command.store([order, heroes](const Reply& reply) {
    // This answer only brings the group of the new war. Refreshing the heroes, the message and
    // done() follow in joinOwnWar(), when the heroes have really joined.
    if (order.kind == LandWar) return joinOwnWar(order, reply.el(2), heroes);
    heroesLeft();
    if (order.kind == StateWar) SoundPlayer::play(SoundType::JOIN_NATIONAL_WAR);
    tellSent(order);
    order.done();
  });
  ask(scope, std::move(command), [gone = std::move(gone)](const Reply&) { gone(); });
}

// A march of 200 seconds fights after 200, 500 or 800 seconds for ways 1, 2 and 3. One of 450
// can't take way 1 and needs 450 or 750; one of 700 is left with way 3 and gets no extra wait. Any
// way other than 1 or 2 counts as the third.
std::optional<int64_t> warTime(int way, int64_t march) {
  constexpr int64_t kNear = 300, kFar = 600;               // who comes from nearby waits for friends
  if (way == 1) return march <= kNear ? std::optional(march) : std::nullopt;
  if (way == 2) return march <= kNear ? std::optional(march + kNear) : march <= kFar ? std::optional(march) : std::nullopt;
  return march <= kNear ? march + kFar : march <= kFar ? march + kNear : march;
}

Item warCost(int way, const Json& wars) {
  constexpr int kToken = 11021;
  constexpr int64_t kWorth = 5;                            // stamina
  const int64_t saved = wars["use_count"].whole() < wars["max_count"].whole() ? wars["cut_tili"].whole() : 0;
  // Tokens are rounded up: way 2 costs 10 stamina, a saving of 4 leaves 6, and (6 + 4) / 5 makes 2
  // tokens. With fewer than 2 in hand the price is 6 stamina. A saving above the price gives 0
  // stamina and no tokens, and way 0, not chosen yet, is priced like way 1.
  const int64_t stamina = std::max<int64_t>(0, kWarWays[std::clamp(way, 1, 3) - 1].stamina - saved), tokens = (stamina + kWorth - 1) / kWorth;
  return tokens > 0 && getItemNum(kToken) >= tokens ? Item{kToken, tokens} : Item{STAMINA, stamina};
}
