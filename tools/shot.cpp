// Draws a screen into a picture, without a display and in no time: the clock runs as fast as the work is done.
#include <cstdio>
#include <span>

#include "engine/data/http.h"
#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/core/game_state.h"
#include "game/platform/lang_manager.h"
#include "game/start/boot.h"
#include "game/ui/managers.h"
#include "server/local_game.h"
#include "server/web/back_end.h"
#include "tools/fresh_folder.h"
#include "tools/login.h"

namespace {

constexpr const char* kUsage =
    R"(kelvora_shot NAME FILE.png [750x1334 [rich [btn_open ...]]]   draws what is called so: a dialog over the city of that player, another screen,
                                                              or a layout; after a tap on each of these parts
kelvora_shot dialogs FOLDER [750x1334 [rich [Mail ...]]]      draws all dialogs after a single login, or only these, each into NAME.png
kelvora_shot                                                  lists the names
)";

void pass(double seconds) {
  for (; seconds > 0; seconds -= kUpdate) {
    Time::advance(kUpdate);
    director().update();
  }
}

void look() {                                              // some pictures are only made once somebody sees them
  pass(kUpdate);
  Canvas canvas;
  director().paint(canvas);
  pass(1);
}

void enter(const server::LocalGame& server, const std::string& account) {
  constexpr double kCalm = 3;                              // the people of the city come out after a second
  Log::listen([](std::string_view) {});                    // how the game is reached is of no interest here
  showLogin(server.address(), account);
  pass(1);
  tapLogin();
  for (int seconds = 0; getGameState() != GameState::IN_GAME; ++seconds) {
    if (seconds == 60) throw std::runtime_error(account + " doesn't reach the game");
    chooseState();
    pass(1);
  }
  pass(kCalm);
  Log::listen(nullptr);
}

void showDialog(const std::string& name) {
  if (!DialogList::shown(name)) {
    DialogManager.closeAllDialog();                        // what has greeted him
    DialogList::open(name, sampleOf(name));
  }
  look();
}

void showLayout(const std::string& name) {                 // by itself, on dark wood
  const auto ground = make<Image>("look/wood.png");
  const NodePtr layout = layouts::make(name);
  const Size size = layout->size();
  layout->setSlot({size.width > 0 ? Side::Middle : Side::Fill, size.height > 0 ? Side::Middle : Side::Fill});
  ground->setAnchor({0, 0});
  ground->setSize(director().fit().scene);
  ground->add(layout);
  director().run(ground);
}

void show(const std::string& name, const server::LocalGame& server, const std::string& account) {
  if (DialogList::spec(name)) {
    enter(server, account);
    showDialog(name);
  } else if (const NamedScreen* const screen = NamedScreen::find(name)) {
    screen->show();
    return pass(screen->seconds);
  } else if (const auto known = layouts::names(); std::ranges::find(known, name) != known.end()) {
    showLayout(name);
  } else {
    throw std::runtime_error("no screen is called " + name);
  }
  pass(1);
}

const char* playerFor(const std::string& name) {           // a season has given more to one of them
  constexpr std::string_view kOfSeason[] = {"NwHarvest", "cpt_city_build"};
  return std::ranges::count(kOfSeason, name) ? "season" : "rich";
}

void tap(const std::string& part) {
  const NodePtr node = topmost(*director().scene(), part);
  if (!node) throw std::runtime_error("nothing called " + part + " shows");
  director().touches.press(1, node->toWorld({node->size().width / 2, node->size().height / 2}));
  pass(kUpdate);
  director().touches.lift(1);
  look();
}

void draw(Screen& card, Size size, const std::string& file) {
  const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
  Canvas canvas;
  director().paint(canvas);
  card.draw(canvas, director().fit().visible, width, height);
  if (!savePng(card.read(), file)) throw std::runtime_error(file + " can't be written");
}

void drawDialogs(const std::vector<std::string>& names, const std::function<void(const std::string& name)>& drawIt) {
  for (const std::string& name : names) {
    if (!DialogList::spec(name)) throw std::runtime_error("no dialog is called " + name);
    showDialog(name);
    drawIt(name);
    for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info}) hostOf(host).closeAllDialog();
    DialogList::open("City");                              // where another main screen has taken its place
  }
}

// Whether nothing went wrong on the way; what did is told.
bool shoot(const std::string& name, const std::string& file, Size size, const std::string& account, std::span<char* const> words) {
  const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
  const FreshFolder folder;
  const Window window({.size = {64, 64}, .hidden = true});
  Screen card;
  card.intoTarget(width, height);
  constexpr double kAutumn = 1'700'000'000, kDay = 86400;  // each day is another season
  const char* const later = getenv("KELVORA_DAYS");
  Time::freeze(kAutumn + (later ? std::atoi(later) : 0) * kDay);
  bool good = true;
  Errors::setHandler([&good](std::string_view where, std::string_view what, Errors::Harm) {
    fmt::print(stderr, "{}: {}\n", where, what);
    good = false;
  });
  server::LocalGame server;
  const server::WebBackEnd web({.mainServer = server.address()});
  setenv("KELVORA_MAIN_SERVER", web.address().c_str(), 1);
  Director program(size);
  program.onUpdate([&server] {
    Http::update();
    server.update();
    Sockets::update();
  });
  boot();
  if (const char* const language = getenv("KELVORA_LANGUAGE")) {
    LangManager::setLang(language);
    LangManager::install();
  }
  if (name == "dialogs") {
    enter(server, account);
    drawDialogs(words.empty() ? DialogList::names() : std::vector<std::string>(words.begin(), words.end()),
                [&](const std::string& dialog) { draw(card, size, fmt::format("{}/{}.png", file, dialog)); });
  } else {
    show(name, server, account);
    for (const char* part : words) tap(part);
    draw(card, size, file);
  }
  Errors::setHandler(nullptr);
  return good;
}

}  // namespace

int main(int count, char** words) {
  if (count == 1) {
    for (const NamedScreen* screen : NamedScreen::all()) std::puts(screen->name);
    return 0;
  }
  int width = 750, height = 1334;
  const bool sized =
      count < 4 || (std::sscanf(words[3], "%dx%d", &width, &height) == 2 && std::min(width, height) > 0 && std::max(width, height) <= 8192);
  if (count < 3 || !sized) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  try {
    return shoot(words[1], words[2], {static_cast<float>(width), static_cast<float>(height)}, count > 4 ? words[4] : playerFor(words[1]),
                 std::span(words, static_cast<size_t>(count)).subspan(static_cast<size_t>(std::min(count, 5))))
               ? 0
               : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
