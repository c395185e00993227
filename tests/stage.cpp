/*
 * Runs the whole game inside a test, against a local server and under a clock that moves only when
 * told. The constructor freezes time, boots and logs in as "rich"; each update then carries the
 * network and the server forward, so a test lets time pass before it looks for an answer. Touches
 * go through the same scene a player would see, and checks read its texts or the questions the
 * server was asked. The destructor reports gathered errors and undoes what outlives the test.
 */
#include "tests/stage.h"

#include <thread>

#include "engine/data/http.h"
#include "engine/host/audio.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/net/connect_manager.h"
#include "game/platform/lang_manager.h"
#include "game/platform/user.h"
#include "game/shell/game_ui.h"
#include "game/start/boot.h"
#include "game/ui/lists.h"

namespace {

constexpr double kNow = 1'700'000'000;
// The freeze sits in the argument of the server's constructor, so the clock already stands when
// the server is built.
std::string hostAtTheStart() {                             // of the local game: its first day counts from then, too
  Time::freeze(kNow);
  return "here";
}

// A hidden node is left out with everything below it. A line break is added only where none stands
// yet, so nodes without text leave no blank lines. An empty edit box counts with its placeholder.
void read(const Node& root, std::string& all) {
  if (!root.visible()) return;
  if (const auto* text = dynamic_cast<const RichText*>(&root))
    for (const TextRun& run : text->runs()) all += run.text;
  if (const auto* label = dynamic_cast<const Label*>(&root)) all += label->text();
  if (const auto* button = dynamic_cast<const Button*>(&root)) all += button->title();
  if (const auto* edit = dynamic_cast<const EditBox*>(&root)) all += edit->text().empty() ? edit->placeholder() : edit->text();
  if (!all.empty() && all.back() != '\n') all += '\n';
  for (const NodePtr& child : root.children()) read(*child, all);
}

bool isMistake(std::string_view line) {                    // in code, a layout or the configuration
  return line.find("has no part called") != line.npos || line.starts_with("layout ") || line.starts_with("the configuration has no row");
}

Rect screenOf(const ScreenFit& fit) { return {fit.filled.x - fit.offset.x, fit.filled.y - fit.offset.y, fit.filled.width, fit.filled.height}; }

// Where a finger goes for it: its middle, and on a map that is larger than the screen the middle of that.
Point middleOf(const Node& node, const Rect& screen) {
  const Size size = node.size();
  const Point middle{screen.x + screen.width / 2, screen.y + screen.height / 2};
  // Both directions are required: a list that exceeds the screen only in height is still aimed at
  // by its own middle.
  const bool isLarger = size.width > screen.width && size.height > screen.height;
  return isLarger && node.covers(middle) ? middle : node.toWorld({size.width / 2, size.height / 2});
}

// What takes a touch there. Lists that lie over other things let it through, where none of their cells is.
const Node* touchedAt(const Node& root, Point at) {
  if (!root.visible()) return nullptr;
  const auto* control = dynamic_cast<const Control*>(&root);
  const bool covers = control && control->covers(at);
  // Outside a control that clips, its whole branch is out of the question. Otherwise children are
  // asked before the node, so a button on a panel that takes no touches is still found.
  if (control && control->clips() && !covers) return nullptr;
  for (const NodePtr& child : root.children())
    if (const Node* found = touchedAt(*child, at)) return found;
  return covers && control->touchable() && !dynamic_cast<const ScrollView*>(control) ? control : nullptr;
}

}  // namespace

Stage::Stage() : server(hostAtTheStart()) {
  Files::setPackage("");
  running.onUpdate([this] {
    Http::update();
    server.update();
    Sockets::update();
  });
  Audio::listen([](std::string_view) {});
  machine().open = [](const std::string&) { return [] { return true; }; };
  Log::forgetOnce();
  Log::listen([this](std::string_view line) {
    lines.emplace_back(line);
    if (isMistake(line)) errors.emplace_back(line);
  });
  Errors::setHandler([this](std::string_view where, std::string_view what, auto) { errors.push_back(fmt::format("{}: {}", where, what)); });
  const NodePtr scene = make();
  scene->setSize(running.fit().scene);
  running.run(scene);
  boot();
  logIn("rich");
  setGameState(GameState::IN_GAME);
  // Drops what start and login logged, so a test finds only later lines; mistakes among them stay
  // in errors.
  lines.clear();
}

void Stage::load() {
  setGameState(GameState::LOADING);
  GameUI::load();
}
// Loading goes on over several updates, hence the five seconds. A failed ASSERT leaves only this
// function, so the test itself runs on.
void Stage::enterCity() {
  load();
  pass(5);
  ASSERT_EQ(getGameState(), GameState::IN_GAME);
  takeLog();
}
void Stage::enterCity(const std::string& account) {
  logIn(account);
  enterCity();
}

void Stage::keepPeace() {
  constexpr int64_t kYear = 365 * 86400;
  asPlayer([](server::Player& player) { player.set("getPlayerInfo", "protect_ts", player.now() + kYear); });
}

// Lets act work on the server's own Player by way of a made-up command. act is held by reference,
// so the question must be answered before this returns, which the 0.1 seconds are for.
void Stage::asPlayer(const std::function<void(server::Player&)>& act) {
  server.answer("test", [&act](server::Player& player, const Json&) {
    act(player);
    return ok();
  });
  ask(session(), Request("test"));
  pass(0.1);
}

// Straight to the branch server, without a screen.
void Stage::logIn(const std::string& account) {
  // Cuts off an earlier login first. Then two servers follow: the one at server.address() names
  // the place, and the first role listed there gives the address where loginAccount is asked.
  ConnectManager::disconnect("", true);
  bool entered = false;
  const auto enter = [&](const Json& place) {
    const Json role = place["centerUser"].el(1);
    ConnectManager::connect(session(), role["address"].el(1)["address"].text(),
                            [&, place, role] {
                              Json parameters = Json::array({"local", account});
                              // Two entries stand already, so this fills the third to the
                              // fourteenth with 0, except the sixth for the language; sincode and
                              // uid follow as fifteenth and sixteenth.
                              for (int number = 3; number <= 14; ++number) parameters.add(number == 6 ? Json(LangManager::getCurrentLang()) : 0);
                              parameters.add(place["sincode"]);
                              parameters.add(role["uid"]);
                              ask(session(), Request::login("loginAccount", parameters), [&](const Reply& reply) {
                                GameSocket::setUidKey(reply.el(2).el(3).text());
                                GameSocket::setGameLogined(true);
                                entered = true;
                              });
                            },
                            {});
  };
  ConnectManager::connect(
      session(), server.address(),
      [&] { ask(session(), Request::login("", Json::array({"local", account})), [&](const Reply& reply) { enter(reply.el(2).el(1)); }); }, {});
  // Updates without moving the clock, so a login costs no game time. After 100 of them it gives up
  // and records a failure.
  for (int updates = 0; !entered && updates < 100; ++updates) running.update();
  if (!entered) ADD_FAILURE() << account << " can't log in";
}

Stage::~Stage() {
  for (const std::string& error : errors) ADD_FAILURE() << error;
  for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info, Host::Main}) hostOf(host).doCleanup();
  renewSession();
  ConnectManager::disconnect("", true);
  running.update();
  forgetRun();
  User::clear();
  // Log and Errors hold functions that refer to this Stage, so they are released before it is
  // gone. The machine and the clock would reach the next test changed if they weren't put back.
  Log::listen(nullptr);
  Errors::setHandler(nullptr);
  machine() = before;
  Audio::listen(nullptr);
  Time::thaw();
}

void Stage::pass(double seconds) {
  // The margin of 1e-6 keeps rounding in the sum from adding an update too many.
  for (double passed = 0; passed < seconds - 1e-6; passed += kUpdate) {
    Time::advance(kUpdate);
    running.update();
  }
}

// Fewer and coarser steps than pass, for long waits. A step begun is run in full: passLong(0.3)
// takes two and moves the clock by 0.5.
void Stage::passLong(double seconds) {
  constexpr double kStep = 0.25;
  for (double passed = 0; passed < seconds - 1e-6; passed += kStep) {
    Time::advance(kStep);
    running.update();
  }
}

// For work that needs real time, too: the sleeps add up to at least four seconds over 20,000
// rounds. If done holds at once, no time passes.
void Stage::until(const std::function<bool()>& done) {
  for (int updates = 0; updates < 20'000 && !done(); ++updates) {
    pass(kUpdate);
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  ASSERT_TRUE(done()) << shownTexts();
}

std::string Stage::outOfSight(const Node& node) const {
  const Rect screen = screenOf(running.fit());
  const Point at = middleOf(node, screen);
  if (!screen.contains(at)) return fmt::format("it lies outside the screen, at {:.0f}, {:.0f}", at.x, at.y);
  for (const Node* outer = node.parent(); outer; outer = outer->parent())
    if (const auto* control = dynamic_cast<const Control*>(outer); control && control->clips() && !control->covers(at))
      return fmt::format("it lies outside {}, scroll there first", control->name());
  return "";
}
std::string Stage::outOfReach(const Node& node) const {
  if (std::string why = outOfSight(node); !why.empty()) return why;
  const Point at = middleOf(node, screenOf(running.fit()));
  // Climbs to the root and at each step asks the siblings that come later, since those lie above.
  // The + 1 skips the branch itself. Parts inside the node aren't asked, so a button within it may
  // still take the touch.
  for (const Node* below = &node; const Node* parent = below->parent(); below = parent) {
    const auto& all = parent->children();
    for (auto above = std::ranges::find(all, below, &NodePtr::get) + 1; above != all.end(); ++above)
      if (const Node* touched = touchedAt(**above, at)) return "it lies below " + touched->name();
  }
  return "";
}

Widget Stage::part(std::string_view name) const { return Widget(topmost(*running.scene(), name)); }

Widget Stage::cell(std::string_view list, int number) const { return cellAt(part(list), number); }
Widget Stage::cell(std::string_view list, std::string_view words) const {
  for (int number = 1; const Widget row = cell(list, number); ++number)
    if (std::string texts; read(*row.node(), texts), texts.find(words) != texts.npos) return row;
  return {};
}

void Stage::press(std::string_view name) {
  if (const NodePtr node = part(name).node()) return press(node);
  ADD_FAILURE() << "nothing called " << name << " shows";
}
void Stage::press(const NodePtr& node) {
  // The failure doesn't stop the press, so the test goes on with whatever the touch hits.
  if (const std::string why = outOfReach(*node); !why.empty()) ADD_FAILURE() << "no finger reaches " << node->name() << ": " << why;
  finger = middleOf(*node, screenOf(running.fit()));
  running.touches.press(1, finger);
  pass(kUpdate);
}

void Stage::lift() {
  running.touches.lift(1);
  pass(kUpdate);
}

void Stage::tap(std::string_view name) {
  press(name);
  lift();
}
void Stage::tap(const Widget& widget) {
  widget ? press(widget.node()) : void(ADD_FAILURE() << "there is no such part");
  lift();
}

void Stage::drag(std::string_view name, Point by) {
  constexpr int kSteps = 8;
  press(name);
  for (int step = 1; step <= kSteps; ++step) {
    // Reckoned from where the finger went down, so rounding doesn't add up: with {-60, 0} the
    // first step lies at -7.5 and the last at -60.
    running.touches.move(1, finger + by * (static_cast<float>(step) / kSteps));
    pass(kUpdate);
  }
  lift();
}

std::string Stage::shownTexts() const {
  std::string all;
  read(*running.scene(), all);
  return all;
}
testing::AssertionResult Stage::says(std::string_view words) const {
  const std::string texts = shownTexts();
  std::string unbroken = texts;                            // long questions break where a phrase ends
  // This also joins neighbouring parts, so words may match across the end of one text and the
  // start of the next.
  std::erase(unbroken, '\n');
  const bool found = texts.find(words) != texts.npos || unbroken.find(words) != unbroken.npos;
  return (found ? testing::AssertionSuccess() : testing::AssertionFailure()) << words << " in:\n" << texts;
}

void Stage::answer(std::string_view command, Json reply) {
  answer(command, [reply = std::move(reply)](const Json&) { return reply; });
}
void Stage::answer(std::string_view command, std::function<Json(const Json&)> reply) {
  server.answer(command, [reply = std::move(reply)](server::Player&, const Json& arguments) { return reply(arguments); });
}

// Later questions overwrite earlier ones, so the arguments of the last come back, or an empty Json
// if there was none.
Json Stage::sent(std::string_view command) const {
  Sockets::update();
  Json arguments;
  for (const server::LocalGame::Question& question : server.asked())
    if (question.command == command) arguments = question.arguments;
  return arguments;
}
int Stage::times(std::string_view command) const {
  Sockets::update();
  return static_cast<int>(std::ranges::count(server.asked(), command, &server::LocalGame::Question::command));
}

std::vector<std::string> Stage::takeLog() { return std::exchange(lines, {}); }
// Closes what it names, so a second call tells only what has opened since. The names come in the
// order of DialogList, not of opening.
std::string Stage::opened() {
  std::string all;
  for (const std::string& name : DialogList::names()) {
    if (!DialogManager.isShow(name)) continue;
    all += name + " ";
    DialogManager.closeDialogByName(name);
  }
  return all;
}
// A test that provokes mistakes on purpose has to take them here, or the destructor reports each
// as a failure.
std::vector<std::string> Stage::takeErrors() { return std::exchange(errors, {}); }
