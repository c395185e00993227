/*
 * Client frames come in through three doors, are taken apart by take() and wait as closures until
 * update() runs them. Their replies are translated, framed and queued with the visitor, and reach
 * his socket only after the accounts have been saved. Two queues of the same kind, one for each
 * direction, hold what is under way and give the delay that answerLate() asks for. Visitors,
 * accounts, doors and replaced answers share one Inside, to which many callbacks keep a plain
 * pointer, so it has to stay where it was made.
 */
#include "server/local_game.h"

#include <deque>
#include <list>

#include "engine/log.h"
#include "engine/time.h"
#include "game/net/frame.h"
#include "server/accounts.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/tasks/progress.h"
#include "server/game_time.h"
#include "server/language.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// Door 0 is the main one, the others are branches. With firstPort 4000 they open at 4000, 4001 and
// 4002.
constexpr int kServers = 3;

// What is on its way, in its order.
template <class Act> class Way {
 public:
  // Stamped on entry with a steady clock, so the front is the oldest and arrived() may stop at the
  // first one that is too young.
  void send(Act act) { all.emplace_back(Time::steady(), std::move(act)); }
  // With 0 seconds or less everything is taken. With 0.5 and stamps of 10.0 and 10.3, a call at
  // 10.6 returns only the first. The acts are handed over and not run here, so what they add to
  // the queue meanwhile waits for the next call.
  std::vector<Act> arrived(double seconds) {               // what set out so long ago
    std::vector<Act> here;
    for (const double now = Time::steady(); !all.empty() && (seconds <= 0 || now - all.front().first >= seconds); all.pop_front())
      here.push_back(std::move(all.front().second));
    return here;
  }

 private:
  std::deque<std::pair<double, Act>> all{};
};

// One connection. Closures in the queues share it, so it may outlive its place in the list of
// visitors; what is then said to it is no longer sent. accept() fills server, socket and heard by
// position: their order counts.
struct Visitor {
  int server = 0;                                          // 0: the main one
  std::unique_ptr<Socket> socket{};
  double heard = 0, ends = 0;                              // by the clock below; ends: somebody else plays his player, and he is still told
  std::shared_ptr<Player> player{};
  mutable Way<std::function<void(Socket&)>> said{};        // what he hears once all that it tells of is on the disk
  mutable Language language{};                             // in which he hears it

  // The text is translated and the bytes are made at once; only the sending waits. An empty text
  // leaves a frame of two numbers, without even a length.
  void send(int index, int opcode, std::string_view text) const {
    ByteArray2 frame;
    frame.writeInt(index).writeInt(opcode);
    if (!text.empty()) frame.writeStringUInt(language.speak(text));
    said.send([bytes = frame.getBuf()](Socket& to) { to.send(bytes); });
  }
  void reply(int index, int opcode, const Json& value) const { send(index, opcode, value.write()); }
  void speak(double late) const {
    for (const auto& each : said.arrived(late)) each(*socket);
  }
  // Cut at the last colon, so that an address with colons of its own loses just the port.
  std::string home() const { return socket->peer().substr(0, socket->peer().rfind(':')); }
};
using VisitorPtr = std::shared_ptr<Visitor>;

Json wordsIn(ByteArray2& frame) {                          // what the player says: where, to which state, and the text; or a number alone
  Json words = Json::array({frame.readInt()});
  // One number is read in any case, up to two more while bytes are left, then a text if there is
  // still something. Three numbers and a text give four elements, a lone number gives one.
  for (int number = 1; number <= 2 && frame.getAvailable(); ++number) words.add(frame.readInt());
  if (frame.getAvailable()) words.add(frame.readStringUShort());
  return words;
}

}  // namespace

struct LocalGame::Inside {
  Inside(std::string where, std::string_view file) : host(std::move(where)), accounts([this](int branch) { return address(branch); }, file) {}
  std::string host;
  Accounts accounts;
  std::vector<std::unique_ptr<Listener>> doors{};
  std::list<VisitorPtr> visitors{};
  Way<Fn> waiting{};                                       // answers to be given
  double late = 0;                                         // seconds of each way
  std::map<std::string, Command::Answer, std::less<>> special{};
  Login specialLogin{};
  std::function<void(Json& reply)> changed{};
  std::vector<Question> asked{};
  bool beats = true;
  bool saysLoss = true;                                    // when nothing can be kept: once, and to whoever comes
  int64_t opens = 0;                                       // it rests until then
  double clock = 0, before = Time::steady();               // seconds that it ran: who slept with the device was not silent

  // Reads the port from the open door, as it may have been chosen by the system. That door has to
  // exist already: the constructor opens them after the accounts are made.
  std::string address(int server) const { return host + ":" + doors[static_cast<size_t>(server)]->port(); }

  SocketCalls accept(int server, std::unique_ptr<Socket> socket) {
    const VisitorPtr visitor = visitors.emplace_back(std::make_shared<Visitor>(server, std::move(socket), clock));
    makeRoom(visitor->home());
    // The callbacks must not keep a visitor alive who has left. After that lock() gives null,
    // which take() and leave() both accept.
    const std::weak_ptr<Visitor> who = visitor;
    return {.received = [this, who](std::string frame) { take(who.lock(), ByteArray2(std::move(frame))); },
            .lost = [this, who](SocketError, const std::string&) { leave(who.lock()); }};
  }

  // Of those at one address who have not logged in, the longest silent goes when they become too many.
  void makeRoom(const std::string& home) {
    constexpr int kMost = 64;
    VisitorPtr oldest;
    int count = 0;
    for (const VisitorPtr& each : visitors) {
      if (each->player || each->home() != home) continue;
      ++count;
      // Only a strictly longer silence counts. The newcomer stands last in the list with the
      // latest time, so he is not the one who goes.
      if (!oldest || each->heard < oldest->heard) oldest = each;
    }
    // The newcomer is counted too: 64 may stay, and the 65th costs the longest silent his place.
    if (count > kMost) leave(oldest);
  }

  // A client beats when it has nothing else to say, and may sleep in a pocket for half an hour.
  void dropSilent() {
    constexpr double kStranger = 180, kPlayer = 2400, kLeap = 1;
    const double now = Time::steady();
    // One update adds at most a second. After ten minutes of sleep the clock has gone on by 1 and
    // not by 600, and nobody is dropped for that gap.
    clock += std::clamp(now - std::exchange(before, now), 0., kLeap);
    // Goes through a copy, because leave() takes visitors out of the list.
    for (const VisitorPtr& each : std::list(visitors))
      if (clock - each->heard > (each->player ? kPlayer : kStranger) || (each->ends > 0 && clock > each->ends)) leave(each);
  }

  void replace(const VisitorPtr& other) const {            // his player is played elsewhere from now on
    constexpr double kReads = 1;
    other->reply(0, ProtocolReceive::PUSH_ERROR, Json::array({"重复登录", "您的账号已在另一处登录，此处已下线。若非本人操作，请尽快修改密码。"}));
    other->player = nullptr;
    // The message needs late seconds until it goes out, and one more is left to read it. Since
    // ends is now above 0, take() ignores whatever he still sends, and dropSilent() closes the
    // connection.
    other->ends = clock + late + kReads;
  }

  void leave(const VisitorPtr& visitor) {
    // Out of the list first: rest() counts who still plays this player, and would otherwise find
    // the one who leaves.
    visitors.remove(visitor);
    if (visitor) rest(visitor->player);
  }
  void rest(const std::shared_ptr<Player>& player) const {                 // once nobody plays him any longer
    if (!player || std::ranges::count(visitors, player, &Visitor::player)) return;
    countPlayed(*player);
    player->line = nullptr;
  }

  void take(const VisitorPtr& from, ByteArray2 frame) {
    if (!from || from->ends > 0) return;
    // Any frame counts as a sign of life. For HEART_BEAT_RES this is all that it does.
    from->heard = clock;
    const int index = frame.readInt(), opcode = frame.readInt();
    // While the game rests, only logins and commands are turned away, with the time at which it
    // opens. Heart beats and chat go on.
    if (gameTime() < opens && (opcode == ProtocolSend::LOGIN || opcode == ProtocolSend::GAME)) {
      constexpr int kRests = -3;
      return waiting.send([=, this] { from->reply(index, ProtocolReceive::ERROR, Json::array({kRests, Json::map({{"value", opens}})})); });
    }
    switch (opcode) {
      case ProtocolSend::HEART_BEAT:
        // Even this goes through the queue, so it is as late as other answers and keeps its place
        // among them.
        if (beats) waiting.send([=] { from->send(index, ProtocolReceive::HEART_BEAT, ""); });
        return;
      case ProtocolSend::HEART_BEAT_RES: return;
      case ProtocolSend::LOGIN: return waiting.send([=, this] { login(from, index, frame); });
      case ProtocolSend::GAME: {
        const std::string command(frame.readStringUShort());
        return ask(from, {command, Json::parse(frame.readStringUShort()), index});
      }
      // Chat becomes a command like others, so special answers and change() reach it too.
      case ProtocolSend::CHAT: return ask(from, {"chat", wordsIn(frame), index});
      default: Log::info("a frame {} of {} bytes", opcode, frame.getAvailable());
    }
  }

  void ask(const VisitorPtr& from, const Question& question) {
    // Recorded when it comes in, before it is answered and whether or not it will be.
    asked.push_back(question);
    waiting.send([=, this] { answer(from, question); });
  }

  void login(const VisitorPtr& from, int index, ByteArray2 frame) {
    std::string function(frame.readStringUShort());
    // The frame may begin with the parameters instead of a function name. Then that text is put
    // into a fresh frame and the name becomes empty, so the next line reads the parameters in both
    // cases.
    if (function.starts_with("[")) frame = ByteArray2().writeStringUShort(std::exchange(function, ""));
    const Json parameters = Json::parse(frame.readStringUShort());
    // Set before anything is answered, since send() translates at once.
    from->language = Language(parameters.el(function == "getUserInfo" ? 3 : 6).text());
    // Three outcomes: no value goes on to the usual login, an empty Json is never answered, and
    // anything else is the reply.
    if (const auto own = specialLogin ? specialLogin(function, parameters) : std::nullopt)
      return *own ? from->reply(index, ProtocolReceive::LOGIN, *own) : void();
    const Accounts::Visit visit{parameters.el(2).text(), parameters.el(3).text(), parameters.el(9).text()};
    if (function == "getUserInfo") return from->reply(index, ProtocolReceive::LOGIN, accounts.summaries(parameters.el(1).text()));
    if (function == "loginUserInfo") return from->reply(index, ProtocolReceive::LOGIN, accounts.rolesByServer(visit));
    // The two named functions are answered at any door. For the rest the door decides: the main
    // server only logs in, a branch lets a player enter.
    if (from->server == 0) return from->reply(index, ProtocolReceive::LOGIN, accounts.login(visit));
    const int64_t playing = parameters.el(14).whole(), uid = playing ? playing : parameters.el(16).whole();
    enter(from, index, ProtocolReceive::LOGIN, accounts.enter(parameters.el(15).text(), uid, from->server));
  }

  void save() {
    const bool isKept = accounts.save();
    if (!isKept && saysLoss)
      for (const VisitorPtr& visitor : visitors)
        if (visitor->player)
          visitor->reply(0, ProtocolReceive::PUSH_ERROR, Json::array({"无法保存", "磁盘可能已满。在腾出空间之前，您现在所做的一切都不会保留。"}));
    // After a failure it falls silent until a save succeeds or somebody enters. Of the results
    // failed, failed, kept, failed, the first and the last are told.
    saysLoss = isKept;
  }

  void enter(const VisitorPtr& from, int index, int opcode, const Accounts::Entry& entry) {
    from->reply(index, opcode, entry.reply);
    // Without a player the entry was refused: the reply is all, and whoever he played before stays
    // his.
    if (!entry.player) return;
    saysLoss = true;
    for (const VisitorPtr& other : visitors)
      if (other != from && other->player == entry.player) replace(other);
    // The new player is in place before the old one is put to rest. If both are the same, rest()
    // still finds him played and leaves him alone.
    rest(std::exchange(from->player, entry.player));
    // Queued behind the reply, so that the reply still goes out under the old key and what follows
    // under the new one.
    from->said.send([key = entry.key](Socket& socket) { socket.setKey(key); });
    countPlayed(*entry.player);
    // The player can outlast this connection, hence the weak pointer: what is pushed to him after
    // it has gone is dropped. Pushes carry index 0, as they answer no question.
    entry.player->line = [who = std::weak_ptr(from)](int code, std::string_view text) {
      if (const VisitorPtr visitor = who.lock()) visitor->send(0, code, text);
    };
    beginOthers(*entry.player);
  }

  void answer(const VisitorPtr& from, const Question& question) {
    const auto& [command, arguments, index] = question;
    if (!from->player) return from->reply(index, ProtocolReceive::ERROR, Json::array({1, "请先登录"}));
    // Dealt with here and not in replyTo(), because it changes which player this visitor has.
    if (command == "chooseAccount") return enter(from, index, ProtocolReceive::GAME, accounts.choose(from->player->uid, arguments.el(1).whole()));
    Json reply = refuse("服务器繁忙，请稍后再试");                    // unless the command comes to its end
    Errors::guarded("local game", [&] { reply = replyTo(*from->player, question); });
    if (reply && changed) changed(reply);
    // Asked again, since changed() may have emptied the reply, and an empty one is not sent.
    if (reply) from->reply(index, ProtocolReceive::GAME, reply);
    followTasks(*from->player);
  }

  Json replyTo(Player& player, const Question& question) {
    const auto& [command, arguments, index] = question;
    const Spending spending{player, command};
    // The order decides: a special answer wins even over an activity that has ended, then come the
    // commands in code, then a reply that lies ready in the player's world under the command's
    // name.
    if (const auto own = special.find(command); own != special.end()) return own->second(player, arguments);
    if (isOver(player, command)) return refuse("活动已结束");
    if (const Command::Answer* code = Command::find(command)) return (*code)(player, arguments);
    if (const Json reply = player.world[command]) return reply;
    Log::info("nobody has described {} yet", question.text());
    return ok(Json::array());
  }
};

std::string LocalGame::Question::text() const {
  constexpr std::string_view kGuarded[] = {"setUserLock", "sellItem", "sellUserEquip", "combineHeroStar", "recastMilitaryBooks", "abdicate"};
  return std::ranges::count(kGuarded, command) ? command : command + arguments.write();
}

LocalGame::LocalGame(std::string host, int firstPort, std::string_view file) : inside(new Inside(std::move(host), file)) {
  inside->accounts.everybody->line = [game = inside.get()](int opcode, std::string_view text) {
    for (const VisitorPtr& visitor : game->visitors) visitor->send(0, opcode, text);
  };
  for (int server = 0; server < kServers; ++server)
    inside->doors.push_back(std::make_unique<Listener>(
        inside->host, std::to_string(firstPort ? firstPort + server : 0),
        [game = inside.get(), server](std::unique_ptr<Socket> socket) { return game->accept(server, std::move(socket)); }));
}
LocalGame::~LocalGame() {
  // Everybody leaves before the last save, so that rest() has counted their playing first.
  for (const VisitorPtr& visitor : std::list(inside->visitors)) inside->leave(visitor);
  inside->accounts.save();
}

std::string LocalGame::address(int branch) const { return inside->address(branch); }

void LocalGame::update() {
  // Answers, save, speak, drop: this order keeps a reply from going out before what it tells of is
  // saved. Questions that come in while these run wait for the next update.
  const std::vector<Fn> answers = inside->waiting.arrived(inside->late);
  for (const Fn& answer : answers) Errors::guarded("local game", answer);
  constexpr double kPatience = 0.05;                       // then whoever asks meanwhile gets his answer first
  // workOff() stands first, so it runs whether or not there were answers. Nothing is saved when
  // neither had anything to do.
  if (inside->accounts.workOff(kPatience) || !answers.empty()) inside->save();
  for (const VisitorPtr& visitor : inside->visitors) visitor->speak(inside->late);
  inside->dropSilent();
}

bool LocalGame::isBehind() const { return inside->accounts.isBehind(); }
bool LocalGame::isEmpty() const { return inside->visitors.empty(); }

void LocalGame::answer(std::string_view command, Command::Answer answer) { inside->special[std::string(command)] = std::move(answer); }
void LocalGame::answerLogin(Login login) { inside->specialLogin = std::move(login); }

void LocalGame::change(std::function<void(Json& reply)> how) { inside->changed = std::move(how); }

void LocalGame::beat(bool answered) { inside->beats = answered; }
void LocalGame::rest(int64_t until) { inside->opens = until; }
// late is applied once to the question and once to the reply: 1 second becomes 0.5 and 0.5.
void LocalGame::answerLate(double seconds) { inside->late = seconds / 2; }

void LocalGame::push(int tag, const Json& payload) { inside->accounts.everybody->push(tag, payload); }

void LocalGame::send(int index, int opcode, std::string_view text) {
  for (const VisitorPtr& visitor : inside->visitors) visitor->send(index, opcode, text);
}

const std::vector<LocalGame::Question>& LocalGame::asked() const { return inside->asked; }
void LocalGame::forgetAsked() { inside->asked.clear(); }

}  // namespace server
