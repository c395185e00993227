#include "game/shell/loading.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/loading_bar.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/shell/login_background.h"
#include "game/ui/screen_fit.h"
#include "game/ui/widget.h"

namespace {

constexpr double kCreep = 2, kSaying = 5, kFade = 0.5;     // percent a second; seconds
constexpr const char* kSayings[] = {"知己知彼，百战不殆", "兵马未动，粮草先行", "千军易得，一将难求",        "攻其无备，出其不意",
                                    "上兵伐谋，其次伐交", "养兵千日，用兵一时", "天时不如地利，地利不如人和"};

// The test group on iOS sees the picture of the login, and one line that never changes.
bool isPlain() { return Config::SERVER_LIST_STATUS == 1 && Platform::getPlatformOSType() == "ios"; }

class LoadingScreen {
 public:
  LoadingScreen() {
    layout->setSize(WIN_SIZE());
    layout->setOrder(ZORDER::LOADING);
    director().scene()->add(layout);
    const Size picture = ui["img_loading"].size(), screen = director().fit().visible;
    ui["img_loading"].scale(std::max(1.f, screen.height / picture.height)).show(!plain);   // very tall screens show more than the scene
    if (plain) LoginBackground::playLoop(ui["pnl_background"]);
    ui["loadingbar"].add(light);
    light->play();
    say();
    life.every(kSaying, [this] { changeSaying(); });
    life.every(1, [this] {
      if (now < end) show(std::min(now + kCreep, 100.0), std::min(now + 2 * kCreep, 100.0));
    });
  }
  ~LoadingScreen() {
    if (directorRuns()) layout->remove();
  }
  LoadingScreen(const LoadingScreen&) = delete;
  LoadingScreen& operator=(const LoadingScreen&) = delete;

  void caption(std::string_view text) const { ui["title"].text(plain ? tr("正在进入游戏,请稍后...") : text); }
  void show(double from, double to) {
    if (plain) return;
    now = from;
    end = to;
    const auto bar = ui["loadingbar"].as<LoadingBar>();
    bar->setPercent(now);
    const Rect filled = bar->filled();
    light->setPosition({filled.x + filled.width, filled.y + filled.height / 2});
  }

 private:
  void say() { ui["saying"].text(tr(kSayings[next++ % std::size(kSayings)])); }
  void changeSaying() {
    ui["saying"].node()->run(sequence(fadeTo(kFade, 0), call([this] { say(); }), fadeTo(kFade, 255)));
  }

  const bool plain = isPlain();
  NodePtr layout = layouts::make("LoadingScreen");
  Widget ui{layout};
  AnimationPtr light = Animation::of("loading_light");
  size_t next = static_cast<size_t>(Time::wall());         // another one each time
  double now = 0, end = 0;
  Scope life;
};

struct State {
  Scope& session;
  std::unique_ptr<LoadingScreen> screen{};
};
SessionState<State> my;

const NamedScreen picture{"loading", [] {
                            director().run(make());
                            director().scene()->setSize(WIN_SIZE());
                            adaptLoginScene();
                            Loading::start();
                            Loading::setText(tr("初始化世界..."));
                            Loading::setProgress(60, 65);
                          }};

}  // namespace

void Loading::start() {
  exit();
  my->screen = std::make_unique<LoadingScreen>();
  setText(tr("开始加载玩家信息"));
}

void Loading::setProgress(double startNum, double endToNum) {
  if (my->screen) my->screen->show(startNum, endToNum);
}

void Loading::setText(std::string_view caption) {
  if (my->screen) my->screen->caption(caption);
}

void Loading::exit() { my->screen.reset(); }
