#include "game/start/Loading.h"

#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/ui/widget.h"

namespace {

constexpr double kCreep = 2;

struct Screen {
  Widget ui{};
  double now = 0, end = 0;
  Scope life{};
};
struct State {
  Scope& session;
  std::unique_ptr<Screen> screen{};
};
SessionState<State> my;

}  // namespace

void Loading::start() {
  exit();
  const NodePtr root = layouts::make("LoadingScreen");
  root->setSize(WIN_SIZE());
  root->setOrder(ZORDER::LOADING);
  director().scene()->add(root);
  my->screen = std::make_unique<Screen>(Widget(root));
  setText(tr("开始加载玩家信息"));
  my->screen->life.every(1, [] {
    if (my->screen->now < my->screen->end) setProgress(my->screen->now + kCreep, my->screen->end);
  });
}

void Loading::setProgress(double startNum, double endToNum) {
  if (!my->screen) return;
  my->screen->now = startNum, my->screen->end = endToNum;
  my->screen->ui["loadingbar"].percent(startNum);
}

void Loading::setText(std::string_view caption) {
  if (my->screen && !caption.empty()) my->screen->ui["title"].text(caption);
}

void Loading::exit() {
  if (my->screen) my->screen->ui.remove();
  my->screen.reset();
}
