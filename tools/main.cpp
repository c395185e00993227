/*
 * Runs the client, or shows one named screen or layout in a window or as a PNG file. start() picks
 * the way from the words, and findScreen() turns a name into a function that is called after
 * boot(). runClient() follows the clock and draws when the program needs it, while shoot() makes a
 * counted number of updates and draws once. Both make the window first, then the Screen, then the
 * Director, which showLayout() reaches through director().
 */
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "engine/data/files.h"
#include "engine/data/http.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/socket.h"
#include "engine/host/window.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/start/boot.h"
#include "game/start/error_screen.h"
#include "game/start/start.h"

namespace {
constexpr const char* kUsage = R"(kelvora [NAME]                            runs the client, or a single screen of it
kelvora --shot NAME FILE.png [750x1334]   draws a named screen, or any layout, without a display
kelvora --shots                           lists the names
)";

int listScreens() {
  // Layouts aren't listed, though findScreen() takes their names too.
  for (const NamedScreen* screen : NamedScreen::all()) std::puts(screen->name);
  return 0;
}

// A layout by itself, on dark wood.
void showLayout(const std::string& name) {
  const auto ground = make<Image>("look/wood.png");
  const NodePtr layout = layouts::make(name);
  const Size size = layout->size();
  // Each direction is settled by itself: a layout 600 wide and without a height stands in the
  // middle across and fills the scene from top to bottom.
  layout->setSlot({size.width > 0 ? Side::Middle : Side::Fill, size.height > 0 ? Side::Middle : Side::Fill});
  ground->setAnchor({0, 0});
  ground->setSize(director().fit().scene);
  ground->add(layout);
  director().run(ground);
}

struct Shown {
  Fn show;  // null: there is no such screen
  double seconds = 0;
};
Shown findScreen(const std::string& name) {
  if (const NamedScreen* screen = NamedScreen::find(name)) return {screen->show, screen->seconds};
  // Layouts come second, so a named screen hides a layout of the same name. Their seconds stay 0,
  // so a shot of one is taken without any update.
  if (const auto known = layouts::names(); std::ranges::find(known, name) != known.end()) return {[name] { showLayout(name); }};
  fmt::print(stderr, "No screen is called {}. --shots lists the names.\n", name);
  return {};
}

// A picture shows the package as it is, whatever has been played on this machine.
struct FreshFolder {
  std::string path = std::filesystem::temp_directory_path() / "kelvora-XXXXXX";
  FreshFolder() {
    if (!mkdtemp(path.data())) throw std::runtime_error("no folder can be made in " + path);
    Files::setWritable(path);
  }
  ~FreshFolder() { std::filesystem::remove_all(path); }
};

int shoot(const std::string& name, const std::string& file, const char* sizeText) {
  const Shown screen = findScreen(name);
  if (!screen.show) return 2;
  int width = 750, height = 1334;
  // 750 alone gives one number instead of two and is refused, as is a side below 1 or above 8192.
  if (sizeText && (std::sscanf(sizeText, "%dx%d", &width, &height) != 2 || std::min(width, height) < 1 || std::max(width, height) > 8192)) {
    fmt::print(stderr, "{} is no size like 750x1334.\n", sizeText);
    return 2;
  }
  // Made before boot(), so that files written from then on go there, and declared first, so that
  // it is removed last, when the program is gone.
  const FreshFolder folder;
  // Its size has no bearing on the picture, which is drawn into a target of width by height.
  Window window({.size = {64, 64}, .hidden = true});
  Screen card;
  card.intoTarget(width, height);
  Director program({static_cast<float>(width), static_cast<float>(height)});
  boot();
  screen.show();
  // Time is counted in steps of kUpdate and not by the clock, so a slow machine makes as many
  // updates as a fast one.
  for (double passed = 0; passed < screen.seconds; passed += kUpdate) program.update();
  Canvas canvas;
  const ScreenFit& fit = program.fit();
  canvas.clear(fit.scale, fit.visible);
  program.paint(canvas);
  card.draw(canvas, fit.visible, width, height);
  if (savePng(card.read(), file)) return 0;
  fmt::print(stderr, "{} can't be written.\n", file);
  return 1;
}

int runClient(const std::string& name) {
  const Shown screen = name.empty() ? Shown{startClient} : findScreen(name);
  if (!screen.show) return 2;
  Window window({});
  Screen card;
  Director program(window.frame());
  program.onUpdate(Http::update);
  program.onUpdate(Sockets::update);
  catchErrors();
  boot();
  screen.show();
  Canvas canvas;
  double before = Time::steady();
  while (!program.quitting()) {
    window.poll(program);
    const double now = Time::steady();
    // exchange() gives the time of the last turn and puts this one in its place, so each stretch
    // is counted once, also when a turn draws nothing.
    program.advance(now - std::exchange(before, now));
    if (!program.needsDrawing()) {
      // Without this wait the loop would spin while there is nothing to draw.
      window.rest(program.untilUpdate());
      continue;
    }
    const ScreenFit& fit = program.fit();
    canvas.clear(fit.scale, fit.visible);
    program.paint(canvas);
    card.draw(canvas, fit.visible, static_cast<int>(fit.frame.width), static_cast<int>(fit.frame.height));
    window.present();
  }
  // Reached when the loop ends by quitting; an exception passes it by.
  store().flush();
  return 0;
}

int start(const std::vector<std::string>& words) {
  if (words.empty()) return runClient("");
  // A word with a dash in front is never taken for a name, so a mistyped option gets the usage.
  if (words.size() == 1 && !words[0].starts_with("-")) return runClient(words[0]);
  if (words[0] == "--shots" && words.size() == 1) return listScreens();
  if (words[0] == "--shot" && (words.size() == 3 || words.size() == 4))
    return shoot(words[1], words[2], words.size() == 4 ? words[3].c_str() : nullptr);
  std::fputs(kUsage, stderr);
  return 2;
}
}  // namespace

int main(int count, char** words) {
  try {
    return start({words + 1, words + count});
  } catch (const std::exception& error) {
    fmt::print(stderr, "kelvora can't start: {}\n", error.what());
    return 1;
  }
}
