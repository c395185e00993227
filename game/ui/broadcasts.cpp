// Messages that run across the screen: those of the system, and those of players.
#include <deque>

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/ui/layout.h"
#include "engine/ui/rich_text.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/ui/message_manager.h"
#include "game/ui/screen_fit.h"

namespace {

constexpr int kLayer = 40;                                 // above dialogs, below the information window

struct Way {
  const char* layout;
  float fromTop;
  float speed;                                             // points a second
  double delay, shortest;                                  // seconds: before the text moves, and of one run
  int rounds;                                              // unless another message waits
  const char* flash = "";
};
// Below what stands at the top of the city and the map, and beside the buttons at their right.
constexpr Way kSystem{.layout = "SystemBroadcast", .fromTop = 236, .speed = 50, .delay = 1, .rounds = 1},
    kPlayers{.layout = "PlayerBroadcast", .fromTop = 296, .speed = 40, .shortest = 3.5, .rounds = 2, .flash = "mc11"};

class Marquee {
 public:
  explicit Marquee(const Way& itsWay) : way(itsWay) {}
  void add(const Runs& message) {
    constexpr float kLongest = 10000;
    waiting.push_back(oneLine(message, kLongest));         // whoever wrote it may have broken it into lines
    if (!panel || !panel->running()) show();               // its scene may have gone
  }
  bool isBusy() const { return !waiting.empty(); }
  void forgetNext() { waiting.resize(std::min<size_t>(waiting.size(), 1)); }
  void stop() {
    waiting.clear();
    if (const NodePtr old = std::exchange(panel, nullptr)) old->remove();
  }

 private:
  void show() {
    if (panel) panel->remove();
    panel = layouts::make(way.layout);
    panel->setOrder(kLayer);
    panel->setPosition({(WIN_SIZE().width - panel->size().width) / 2, WIN_SIZE().height - way.fromTop + windowDrop()});
    director().scene()->add(panel);
    const Widget ui(panel);
    ui.onTap(
        [this, ui] {
          ui.enable(false);
          panel->after(0, [this] { next(); });
        },
        SoundType::NONE);
    text = make<RichText>(textRuns(waiting.front()));
    ui["pnl_back"].add(text);
    flash();
    run(1);
  }

  void run(int round) {
    const Size room = text->parent()->size(), own = text->size();
    const float far = room.width + own.width;
    const double seconds = std::max(way.shortest, static_cast<double>(far / way.speed));
    text->setPosition({room.width, (room.height - own.height) / 2});
    text->run(sequence(wait(way.delay), moveBy(seconds, {-far, 0})));
    panel->after(seconds, [this, round] {
      if (waiting.size() > 1 || round >= way.rounds)
        next();
      else
        run(round + 1);
    });
  }

  void next() {
    std::exchange(panel, nullptr)->remove();
    waiting.pop_front();
    if (!waiting.empty()) show();
  }

  void flash() const {
    if (!*way.flash) return;
    const AnimationPtr light = Animation::of(way.flash);
    light->setPosition({panel->size().width / 2, panel->size().height / 2 - 2});
    light->setScale({1.1f, 0.8f});
    light->setOrder(2);
    light->play();
    panel->add(light);
    light->run(sequence(wait(1), removeSelf()));
  }

  const Way& way;
  std::deque<Runs> waiting;                                // the first one runs
  NodePtr panel;
  std::shared_ptr<RichText> text;
};

struct Broadcasts {
  Scope& session;
  Marquee system{kSystem}, players{kPlayers};
  ~Broadcasts() {
    if (!directorRuns()) return;
    system.stop();
    players.stop();
  }
};
SessionState<Broadcasts> my;

}  // namespace

void MessageManager::showSystemBroadcast(const Runs& message) { my->system.add(message); }
void MessageManager::showPlayerBroadcast(const Runs& message) { my->players.add(message); }
void MessageManager::stopSystemBroadcast() { my->system.forgetNext(); }
bool MessageManager::isBroadcasting() { return my->system.isBusy(); }
