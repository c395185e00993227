#include "game/shell/error_screen.h"

#include <set>

#include "engine/data/files.h"
#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/log.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/shell/login_background.h"

namespace {

using Errors::Harm;

std::weak_ptr<Node> shown;
std::set<std::string> reported;

std::string whoAndWhen() {
  const Time::Calendar now = Time::calendar(getSvcTime());
  return fmt::format("{}-{:02}-{:02} {:02}:{:02}:{:02}, server: {}, version: {}, uid: {}\n", now.year, now.month, now.day, now.hour, now.minute,
                     now.second, User::serverName(), VersionManager::getVersion(), User::uid);
}

void show(const std::string& text, Harm harm) {
  if (!shown.expired()) return Log::line("there has a error shown!");
  const NodePtr all = layouts::make("error_screen");
  const Widget screen(all);
  all->setSize(WIN_SIZE());
  screen["lbl_error"].text(tr("很抱歉, 游戏发生错误，请截图反馈给我们，谢谢。\n\n") + whoAndWhen() + text);
  screen["btn_back"].text(tr(harm == Harm::Fatal ? "退出游戏" : "返回"));
  screen["btn_back"].onTap([screen, harm] {
    screen.remove();
    if (harm == Harm::Fatal) director().quit();
  });
  screen["btn_feedback"].onTap([] { Platform::openHelpAdviceUrl(); });
  if (!director().scene()) director().run(make());
  director().scene()->add(all);
  shown = all;
}

void tellAll(std::string_view where, std::string_view what, Harm harm) {
  std::string text = fmt::format("CLIENT ERROR : {}: {}", where, what);
  const std::string own = Files::writable();               // tells whose machine it is, and makes the same error look new
  for (size_t at = text.find(own); at != std::string::npos; at = text.find(own, at)) text.replace(at, own.size(), "./");
  const std::string line(40, '-');
  Log::info("{}\n{}\n{}", line, text, line);
  if (!directorRuns()) return;
  if (reported.insert(text).second) CommandPhp::sendErrorLog(text);
  if (harm != Harm::Slight && !Config::IGNORE_ERROR) show(text, harm);
}

const NamedScreen picture{"error_screen", [] {
                            LoginBackground::showAlone();
                            show("CLIENT ERROR : touch: Storage.cpp: the record of building 13 has no level", Harm::Passing);
                          }};

}  // namespace

void catchErrors() {
  Errors::setHandler([busy = false](std::string_view where, std::string_view what, Harm harm) mutable {
    if (std::exchange(busy, true)) return Log::info("error while handling another, in {}: {}", where, what);
    try {
      tellAll(where, what, harm);
    } catch (...) {
      Log::info("the error handler failed: {}", Errors::current());
    }
    busy = false;
  });
  pictures::onMissing([](std::string_view name) { Errors::handle("resources", fmt::format("resource file missing:{}", name), Harm::Slight); });
}
