/*
 * Brings the player from the main server over a branch server to a role and into the game, with
 * one connection and one request for each leg. A record kept for the session holds his name, his
 * password, the caller's callbacks and a scope on which connections and requests of the way hang;
 * setOut() fills it and leaveRoad() empties it, so a new login first ends the former. The main
 * server names another server, one record of his, or several to choose from; the branch server's
 * answer leads to a role, to a new one, or back to the running game. fail() tells the player and
 * ends in stop(), which gives the caller his failed callback.
 */
#include "game/login/game_login.h"

#include "engine/director.h"
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/flow.h"
#include "game/core/game_state.h"
#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/login/new_account.h"
#include "game/net/connect_manager.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/profile.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/shell/console_order.h"
#include "game/shell/developer_tools.h"
#include "game/shell/game_ui.h"
#include "game/shell/login_background.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"
#include "game/ui/screen_fit.h"

namespace {

namespace LOGIN_STATUS {
// These arrive in two places of the main server's answer: 1, 2 and 22 as the body itself, 20 and
// 21 as its third element, with the address in the second.
enum Id : int { HOT_UPDATE = 1, PACKAGE_UPDATE = 2, LOGIN_ADDRESS_REPLACE = 20, OLD_SERVER_VERSION = 21, ACCOUNT_TRANSFER = 22 };
}
constexpr int kStates = 3;

// Name and password are read once, in setOut(), so every server on the way is asked with the same
// account.
struct State {
  Scope& session;
  std::string name{}, password{};
  bool inGame = false;                                     // the player's screens stand meanwhile
  std::string listed{};                                    // the main server before it named another
  int sent = 0;                                            // how often this login was sent to another one
  Fn entered{}, failed{};                                  // of enterBranch and getAccountInfo
  Scope road{};                                            // ends with the login, however it ends
};
SessionState<State> my;

// What ends with the road is gone when this returns; the caller has the last word.
Fn leaveRoad() {
  // Only a login that was sent on has something here. Once a main server has accepted him,
  // onMainReply() clears it, and the new address stays.
  if (!my->listed.empty()) User::main_server = std::exchange(my->listed, {});   // where it was sent to didn't let him in
  my->road.end();
  my->inGame = false;
  my->entered = {};
  // The callback is handed back, not called: stop() calls it, while setOut() and enterGame() drop
  // it.
  return std::exchange(my->failed, {});
}

void setOut(bool inGame, Fn failed = {}) {
  // This must come first, since it clears the very fields that are set below.
  leaveRoad();
  my->name = Platform::getLoginName();
  my->password = Platform::getLoginPassword();
  my->inGame = inGame;
  my->failed = std::move(failed);
  my->sent = 0;
}

void stop() {
  ConnectManager::disconnect("login ends", true);
  // Called last, when the record is empty again, so the callback may set out on a new login at
  // once.
  if (const Fn failed = leaveRoad()) failed();
}

// why goes to the error log; the player reads told, which is the general text unless the caller
// gives another.
void fail(const std::string& why, const Runs& told = runs("服务器暂无响应,请稍后重新登录")) {
  CommandPhp::sendErrorLog(tr("登录失败信息:{1}", {why}));
  const Question question{.text = told, .no = nullptr};
  // The question hangs on the session because the road ends below. It also has to come before
  // stop(), which resets inGame. In the running game the answer leads to the logout.
  if (my->inGame && getGameState() == GameState::IN_GAME)
    insist(my->session, question, doLogout);
  else
    yesno(my->session, question, {});
  stop();
}

// It has answered, and says why: a wrong password isn't mended by waiting.
void refused(const Reply& reply) {
  const std::string why = CommonUtil::trasnlateSvcStr(reply.el(2).text());
  // A refusal without words gets the general text.
  if (why.empty()) return fail(why);
  fail(why, {RTE(why)});
}

// There is one line at a time: the old one is hung up before the next is opened. A failure is
// reported only when it has a reason, but failed hears of it either way.
void reach(const std::string& address, Fn connected, GameSocket::Failed failed) {
  ConnectManager::disconnect("on to the next server", true);
  ConnectManager::connect(my->road, address, std::move(connected), [failed = std::move(failed)](int code, const std::string& why) {
    if (!why.empty()) CommandPhp::sendIpv6Report("failure", why);
    failed(code, why);
  });
}

void noWay(int code, const std::string& why) { fail(tr("服务器无响应,请稍候再试\n[{1}]{2}", {code, why})); }

// An error frame or a lost line, and the player has been told. His screens in the game are of no use without a login.
void noAnswer() {
  // While UpdateNotice is open he gets no second message on top of it, and the login just ends.
  if (my->inGame && !DialogManager.isShow("UpdateNotice"))
    fail("no answer");
  else
    stop();
}

// On to another server, to ask it one thing. answered hears whatever it says.
void hop(const std::string& address, std::string_view function, const Json& parameters, const OnReply& answered) {
  reach(
      address,
      [=, function = std::string(function)] {
        // Shared by the three callbacks below: it tells a request that ended with an answer or a
        // refusal from one that ended with neither, and only the latter goes to noAnswer().
        const auto heard = std::make_shared<bool>();
        const OnReply take = [=](const Reply& reply) {
          *heard = true;
          // The flag is set before this call, because answered may end the road or hop on to the
          // next server.
          answered(reply);
        };
        ask(my->road, Request::login(function, parameters).refused(take).ended([heard](bool) {
          if (!*heard) noAnswer();
        }),
            take);
      },
      noWay);
}

int64_t versionNumber() {
  int64_t number = 0;
  // Each part gets three digits: 1.2.3 becomes 1002003. Numbers compare like versions only while
  // parts stay below 1000 and their count is the same.
  for (const int64_t part : numbers(VersionManager::getVersion(), '.')) number = number * 1000 + part;
  return number;
}

// The servers read these by position, so the order must stay. Callers append their own values at
// the end; the uid is 0 unless he is already in the game.
Json account() {
  const auto [device, pushId] = Platform::getNotificationDeviceId();
  return Json::array({Platform::getPlatformName(), my->name, my->password, Platform::getChannel(), versionNumber(), LangManager::getShownLang(),
                      device, pushId, User::serverId(), Platform::getDeviceIdfa(), Platform::getPackageName(), Platform::getDeviceUUID(),
                      Platform::getLoginType(), my->inGame ? User::uid : 0});
}

void askMainServer(std::string_view function, Json parameters, const OnReply& answered) {
  if (User::main_server.empty()) return fail(tr("服务器维护中"));
  for (const std::string& more : {VersionManager::getVersion(), VersionManager::getOriginVersion(), Platform::getPlatformOSType()})
    parameters.add(more);
  hop(User::main_server, function, parameters, answered);
}

// By position the login holds uid, key, new user, binding, login id and status, from 2 to 7. User,
// the error reports and the socket must all know the same player before any command is sent for
// him.
void setIdentity(const Json& login) {
  User::uid = login.el(2).whole();
  User::uidkey = login.el(3).text();
  // The binding of the branch record goes first; the login's own counts only where there is no
  // record.
  User::account = {.binding = (User::branch_server.size() ? User::branch_server["binding"] : login.el(5)).as<int>(),
                   .isNewUser = login.el(4).flag(),
                   .status = login.el(7).as<int>()};
  if (const Json id = login.el(6)) Platform::setGameLoginId(id.text());
  rememberFor(User::uid, User::serverId());
  CommandPhp::setUinfo(User::serverId(), User::uid);
  GameSocket::setUidKey(User::uidkey);
  GameSocket::setGameLogined(true);
}

bool testGroup() { return Config::SERVER_LIST_STATUS == 1; }

void chooseState(const Json& branches = {}) { DialogManager.showDialog("NewAccount", branches, GameLogin::enterGame); }

// The state is settled, so the player is not asked. When the server refuses, he is.
void makeRole(const Json& states) {
  // When the role can't be made in the given state, the player chooses one himself, so he isn't
  // stuck.
  createRole(my->road, states, [](const Reply&) { GameLogin::enterGame(); }, [] { chooseState(); });
}

void enterAs(const Json& login) {
  setGameState(GameState::LOADING);
  setIdentity(login);
  // Taken out of the record, so it can run only once. It is meant for a new user; a role that
  // exists goes on below.
  const Fn entered = std::exchange(my->entered, {});
  if (entered && User::account.isNewUser) return entered();   // else an answer got lost, and the role is there
  const int state = Profile{User::branch_server}.state();
  if (User::account.isNewUser) {
    // In this setting the state is rolled from 1 to 3 and nobody is asked. Otherwise the record's
    // state is used, and 0 means the player has to choose.
    if (testGroup()) return makeRole(roll(1, kStates));
    return state ? makeRole(state) : chooseState();
  }
  if (User::account.status > 0) return DialogManager.showDialog("NewAccountCombine", GameLogin::enterGame);
  GameLogin::enterGame();
}

void chooseRole(const Json& login, const Json& roles) {
  // The command that names the chosen role is sent under this identity. Its answer holds a login
  // of its own, and enterAs() sets the identity again from that.
  setIdentity(login);
  DialogManager.showDialog("ChooseAccount", roles, [](const Json& uid) {
    ask(my->road, Request("chooseAccount", uid).tell(Tell::Toast).secret(), [](const Reply& reply) { enterAs(reply.el(2)); });
  });
}

void backInGame(const Json& login) {
  if (login.el(7).whole() > 0) return doLogout();          // his server was merged: he has to choose a state
  if (login.el(2).whole() != User::uid) return doLogout(); // another of his roles: he has to choose
  // The player is the same, so only the key is new; the rest of his identity stands.
  User::uidkey = login.el(3).text();
  GameSocket::setUidKey(User::uidkey);
  GameSocket::setGameLogined(true);
  // This also drops the hold on touches and the loading sign, which reLoginInGame() keeps in the
  // road. The event below hangs on the session and so outlives it.
  leaveRoad();
  my->session.after(1, [] { EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE); });   // all that may have changed is fetched again
}

void onBranchReply(const Reply& reply) {
  const int64_t status = reply.el(1).whole();
  // In the game only 1 will do. Even 2, a choice of roles, counts as a refusal there, as his
  // screens belong to one role.
  if (my->inGame) return status == 1 ? backInGame(reply.el(2)) : refused(reply);
  if (status == 2) return chooseRole(reply.el(2), reply.el(3));
  if (status != 1) return refused(reply);
  if (const Json id = reply.el(3).el(2)) Platform::setServerLoginId(id.text());
  // Status 1 may still bring a list of roles: with two or more he chooses, otherwise the login
  // itself is taken.
  if (reply.el(4).size() > 1)
    chooseRole(reply.el(2), reply.el(4));
  else
    enterAs(reply.el(2));
}

// User::branch_server must hold the right record by now, for the uid sent along is read from it.
void loginBranch(const std::string& address) {
  Json parameters = account();
  parameters.add(User::sincode);
  parameters.add(User::branch_server[Profile::kUid]);
  hop(address, "loginAccount", parameters, onBranchReply);
}

void newRoleOn(const Json& branches) {
  if (!testGroup()) return chooseState(branches);
  // The roll is among the first three at most: with five branches it gives 1 to 3, with two 1 or
  // 2.
  const Json branch = branches.el(roll(1, static_cast<int>(std::min<int64_t>(branches.size(), 3))));
  // enterBranch() sets out anew, so what the old road held is gone. Its callback runs when the
  // login reports a new user, and makes the role in the states of that branch.
  GameLogin::enterBranch(branch["address"].text(), [branch] { makeRole(branch["ustates"]); }, {});
}

void takeRecord(const Json& record) {
  User::branch_server = record;
  const Json address = record["address"];                  // a list; or one text, where the login has roles on several servers
  // Several addresses mean that he has no role yet and a branch must be picked. In the game the
  // first address is taken instead.
  if (address.size() > 1 && !my->inGame) return newRoleOn(address);
  loginBranch(address.size() ? address.el(1)["address"].text() : address.text());
}

// The roles on one branch server, added to the list with what it knows of them.
Step summaries(const Json& records, const std::shared_ptr<Json>& list) {
  return [=](Fn done) {
    std::string uids;
    for (const Json& record : records) addField(uids, std::to_string(Profile{record}.uid()));
    const Json parameters = Json::array({uids, User::sincode, LangManager::getShownLang(), Platform::getDeviceUUID()});
    const OnReply take = [=](const Reply& reply) {
      for (Json record : records) {
        // A record whose uid is missing from the answer gets no playerinfo and is left out of the
        // list.
        record.set("playerinfo", rows::find(reply.el(2), Profile::kUid, Profile{record}.uid()));
        if (record["playerinfo"]) list->add(record);
      }
    };
    // The records given here share one address, so the first speaks for all.
    reach(
        records.el(1)["address"].text(),
        [=] { ask(my->road, Request::login("getUserInfo", parameters).tell(Tell::Silent).ended([done](bool) { done(); }), take); },
        [=](int, const std::string&) {
          // A server that can't be reached is told of, and its roles are missing from the list,
          // but the steps go on.
          tell(Tell::Window, runs("分服务器:sid{1}获取账号信息失败", {}, {records.el(1)["sid"]}));
          done();
        });
  };
}

// Records are grouped by address so that each server is asked once: for servers A, B, A there are
// two steps, the first with two records. They run one after another, as reach() keeps a single
// line.
void chooseRecord(const Json& records) {
  Json byAddress = Json::map();
  for (const Json& record : records) {
    Json group = byAddress[record["address"].text()];
    if (!group) group = Json::array();
    group.add(record);
    byAddress.set(record["address"].text(), group);
  }
  const auto list = std::make_shared<Json>(Json::array());
  std::vector<Step> steps;
  for (const Json& group : byAddress) steps.push_back(summaries(group, list));
  steps.emplace_back([list](const Fn&) {
    // Runs after every server had its turn. Only when none of them gave a role is the login given
    // up.
    if (list->size() == 0) return fail(tr("获取登录账号信息失败"));
    DialogManager.showDialog("ChooseAccount2", *list, takeRecord);
  });
  play(my->road, std::move(steps));
}

void tellNewVersion() {
  insist(my->session, {.text = runs("发现新版本, 请重进游戏获取更新数据"), .no = nullptr}, [] { director().quit(); });
}

// Declared ahead because the calls form a loop: an answer may lead to askElsewhere(), which asks
// for the roles again.
void onMainReply(const Reply&);
void askForRoles() { askMainServer("", account(), onMainReply); }

void askElsewhere(const std::string& address) {
  constexpr int kMost = 5;                                 // more is a circle
  // Only the first address is kept: sent from A to B to C, a login that fails goes back to A.
  if (my->listed.empty()) my->listed = User::main_server;
  if (++my->sent > kMost) return noWay(0, "sent in a circle");
  User::main_server = address;
  askForRoles();
}

// An empty result outside the game means that there are several, and onMainReply() lets him
// choose.
Json ownRecord(const Json& records) {                      // his only one, or that by which he came in; it may name another of his roles there
  if (records.size() == 1) return records.el(1);
  return my->inGame ? rows::find(records, Profile::kUid, Profile{User::branch_server}.uid()) : Json();
}

void onMainReply(const Reply& reply) {
  ConfigData::init();
  const Json body = reply.el(2);
  if (reply.el(1).whole() != 1) return refused(reply);
  switch (body.whole()) {
    case LOGIN_STATUS::HOT_UPDATE:
    case LOGIN_STATUS::PACKAGE_UPDATE: leaveRoad(); return tellNewVersion();
    // The road ends before the platform starts its registration, so the two don't overlap.
    case LOGIN_STATUS::ACCOUNT_TRANSFER: stop(); return Platform::doGuestRegist();
    default: break;
  }
  switch (body.el(3).whole()) {
    case LOGIN_STATUS::LOGIN_ADDRESS_REPLACE: return askElsewhere(body.el(2).text());
    // This server answers the login like a branch server, so its reply goes straight to
    // onBranchReply().
    case LOGIN_STATUS::OLD_SERVER_VERSION: User::server.set("address", body.el(2)); return hop(body.el(2).text(), "", account(), onBranchReply);
    default: break;
  }
  // The address that answered is accepted: from here on leaveRoad() no longer puts the former one
  // back.
  my->listed.clear();
  User::sincode = body.el(1)["sincode"].text();
  const Json records = body.el(1)["centerUser"];
  if (const Json own = ownRecord(records)) return takeRecord(own);
  if (records.size() > 1 && !my->inGame)
    chooseRecord(records);
  else
    fail(tr("获取登录账号信息失败"));
}

void reportDevice() {
  const auto [device, pushId] = Platform::getNotificationDeviceId();
  // On the session, because the road has ended by then. Silent, since nothing in the game waits
  // for the result.
  ask(my->session, Request("updateDeviceInfo", device, Platform::getPackageName(), pushId, Platform::getDeviceIdfa(), Platform::getDeviceUUID(),
                           Platform::getDeviceIMEI(), Platform::getTdid(), Platform::getDataEyeUid(), Platform::getPlayerArea(),
                           Platform::isSimulator(), Platform::getTotalRamSize(), Platform::getDeviceModelName())
                       .wait(Wait::Box)
                       .tell(Tell::Silent));
}

const ConsoleOrder version{"version", "", [](const std::string&, const std::string&, const Print& print) {
                             GameLogin::checkUpdate(session(), [print] { print(VersionManager::getVersion()); });
                           }};

}  // namespace

void GameLogin::login() {
  setOut(false);
  askForRoles();
}

void GameLogin::reLoginInGame() {
  // Before the two keeps below, as it ends the road and would take them along.
  setOut(true);
  my->road.keep(holdTouches({}, ZORDER::INFO_WINDOW + 1)); // until he is in, every command would be refused: also the "yes" to an open question
  my->road.keep(showLoading(tr("正在连接服务器...")));
  askForRoles();
}

void GameLogin::getAccountInfo(Scope& scope, std::function<void(const Json&)> then) {
  const auto tell = scope.guard(std::move(then));
  setOut(false, [tell] { tell(Json()); });
  askMainServer("loginUserInfo", account(), [tell](const Reply& reply) {
    const bool ok = reply.el(1).whole() == 1;
    // failed serves as the only way out, also for success. It is replaced by one that carries the
    // roles, and stop() calls it. A refusal so gives an empty map, and no answer at all gives
    // nothing, from the callback set above.
    my->failed = [tell, roles = ok ? reply.el(2) : Json::map()] { tell(roles); };
    if (ok)
      stop();
    else
      refused(reply);
  });
}

void GameLogin::checkUpdate(Scope& scope, Fn current) {
  Request question("checkUpdate", Platform::getPlatformName(), Platform::getChannel(), VersionManager::getVersion(),
                   VersionManager::getOriginVersion(), Platform::getPlatformOSType(), LangManager::getBaseLangsToString());
  ask(scope, question.tell(Tell::Toast), [current = std::move(current)](const Reply& reply) {
    // A 0 in the second place means the client is current. This asks over the line that stands and
    // leaves the road alone.
    if (reply.el(2).whole() == 0)
      current();
    else
      tellNewVersion();
  });
}

void GameLogin::enterBranch(const std::string& address, Fn entered, Fn failed) {
  setOut(false, std::move(failed));
  // Only after setOut(), which clears the callback of a former login.
  my->entered = std::move(entered);
  loginBranch(address);
}

void GameLogin::enterGame() {
  // The road has reached its end, so its failed callback is dropped here without a call.
  leaveRoad();
  DialogManager.doCleanup();
  MessageManager::purgeMessages();
  adaptLoginScene();
  showTools();
  TalkingData::setAccount(fmt::format("{}_{}", User::serverId(), User::uid));
  TalkingData::setGameServer(User::serverName());
  reportDevice();
  const Fn load = [] {
    LoginBackground::clear();
    GameUI::load();
  };
  LoginBackground::playLoop(Widget(director().scene()));   // behind the reminder for guests
  // load is passed for all three callbacks, so whichever of them is called, the game loads.
  Platform::showBindingAccount(my->session, true, load, load, load);
}
