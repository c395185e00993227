#include "tests/stage.h"

#include "engine/data/http.h"
#include "engine/host/audio.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/rich_text.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/net/line.h"
#include "game/start/boot.h"

namespace {

constexpr double kNow = 1'700'000'000;

NodePtr topmost(const Node& root, std::string_view name) {
  const auto& all = root.children();
  for (auto child = all.rbegin(); child != all.rend(); ++child) {
    if (!(*child)->visible()) continue;
    if (const NodePtr found = topmost(**child, name)) return found;
    if ((*child)->name() == name) return *child;
  }
  return nullptr;
}

void read(const Node& root, std::string& all) {
  if (!root.visible()) return;
  if (const auto* text = dynamic_cast<const RichText*>(&root))
    for (const TextRun& run : text->runs()) all += run.text;
  if (const auto* label = dynamic_cast<const Label*>(&root)) all += label->text();
  if (const auto* button = dynamic_cast<const Button*>(&root)) all += button->title();
  if (!all.empty() && all.back() != '\n') all += '\n';
  for (const NodePtr& child : root.children()) read(*child, all);
}

}  // namespace

Stage::Stage() {
  Time::freeze(kNow);
  Files::setPackage("");
  running.onUpdate(Http::update);
  Audio::listen([](std::string_view) {});
  machine().open = [](const std::string&) { return true; };
  Log::listen([this](std::string_view line) { lines.emplace_back(line); });
  Errors::setHandler([this](std::string_view where, std::string_view what) { errors.push_back(fmt::format("{}: {}", where, what)); });
  Line::answerHere([this](std::string_view command, const Json& arguments) {
    asked.emplace_back(command, arguments);
    const auto found = answers.find(command);
    return found == answers.end() ? Json::array({1, Json::array()}) : found->second(arguments);
  });
  const NodePtr scene = make();
  scene->setSize(running.fit().scene);
  running.run(scene);
  boot();
  setGameState(GameState::IN_GAME);
}

Stage::~Stage() {
  for (const std::string& error : errors) ADD_FAILURE() << error;
  for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info}) hostOf(host).doCleanup();
  renewSession();
  running.update();
  Line::answerHere(nullptr);
  Log::listen(nullptr);
  Errors::setHandler(nullptr);
  machine() = before;
  Audio::listen(nullptr);
  Time::thaw();
}

void Stage::pass(double seconds) {
  for (double passed = 0; passed < seconds - 1e-6; passed += kUpdate) {
    Time::advance(kUpdate);
    running.update();
  }
}

Widget Stage::part(std::string_view name) const { return Widget(topmost(*running.scene(), name)); }

void Stage::press(std::string_view name) {
  const NodePtr node = part(name).node();
  if (!node) {
    ADD_FAILURE() << "nothing called " << name << " shows";
    return;
  }
  const Size size = node->size();
  finger = node->toWorld({size.width / 2, size.height / 2});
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

void Stage::drag(std::string_view name, Point by) {
  constexpr int kSteps = 8;
  press(name);
  for (int step = 1; step <= kSteps; ++step) {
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

void Stage::answer(std::string_view command, Json reply) {
  answer(command, [reply = std::move(reply)](const Json&) { return reply; });
}
void Stage::answer(std::string_view command, std::function<Json(const Json&)> reply) { answers[std::string(command)] = std::move(reply); }

Json Stage::sent(std::string_view command) const {
  const auto found = std::find_if(asked.rbegin(), asked.rend(), [&](const auto& one) { return one.first == command; });
  return found == asked.rend() ? Json() : found->second;
}
int Stage::times(std::string_view command) const {
  return static_cast<int>(std::ranges::count(asked, command, [](const auto& one) { return std::string_view(one.first); }));
}

std::vector<std::string> Stage::takeLog() { return std::exchange(lines, {}); }
std::vector<std::string> Stage::takeErrors() { return std::exchange(errors, {}); }
