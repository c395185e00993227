/*
 * Tracks the running version and the origin version in the store, and the unpacked patches in a
 * folder beside them. patched() moves the current version forward and adds to the history, while
 * delHotUpdateContent() removes the folder and sets both versions back to the packaged one.
 * Repairing goes through the same deletion and then has the player quit.
 */
#include "game/platform/version_manager.h"

#include "engine/data/download.h"
#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/ui/question.h"

namespace {
constexpr std::string_view kPackaged = "1.8.21", kCurrent = "currentVersion", kOrigin = "originVersion", kHistory = "hotUpdateHistory";

std::string stored(std::string_view key) {
  const std::string version = store().get(key);
  return version.empty() ? std::string(kPackaged) : version;
}
}  // namespace

std::string VersionManager::getVersion() { return stored(kCurrent); }
std::string VersionManager::getOriginVersion() { return stored(kOrigin); }
std::string VersionManager::getHotUpdateDir() { return Files::writable("patch/"); }

void VersionManager::patched(std::string_view version, int64_t time) {
  const Time::Calendar day = Time::calendar(time);
  std::string history = store().get(kHistory);
  // The leading line break puts the first entry on a line of its own, like those after it.
  if (history.empty()) history = "\n";
  history += fmt::format("        version: {}, date: {}-{:02}-{:02} {:02}:{:02}:{:02}\n", version, day.year, day.month, day.day, day.hour, day.minute,
                         day.second);
  store().set(kCurrent, version);
  store().set(kHistory, history);
  store().flush();
}

void VersionManager::forgetOldPatches() {
  // A store without an origin differs from the packaged version too, so a first start also
  // deletes; that writes the origin, and the next start passes by. An unreadable store proves
  // nothing, so the patches stay.
  if (store().readable() && store().get(kOrigin) != kPackaged) {
    Log::line("reinstall, delete all!");
    delHotUpdateContent(true);
  }
  Download::removeLeft(getHotUpdateDir());
  // The deletion above takes the folder itself away, so it has to be made again.
  Files::makeFolder(getHotUpdateDir());
}

void askRepair(Scope& scope, Fn agreed) {
  yesno(scope, {.text = runs("此操作将会重新解压或下载游戏资源, 将占用您一定的时间和流量, 确认操作?"), .yes = "确认"},
        [&scope, agreed = std::move(agreed)] {
          if (agreed) agreed();
          repair(scope);
        });
}

void repair(Scope& scope) {
  VersionManager::delHotUpdateContent(true);
  insist(scope, {.text = runs("退出重新进入游戏以启动修复功能。"), .no = nullptr}, [] { director().quit(); });
}

void VersionManager::delHotUpdateContent(bool delVersionLog) {
  Log::info("delete {}", getHotUpdateDir());
  Files::remove(getHotUpdateDir());
  store().set(kCurrent, kPackaged);
  store().set(kOrigin, kPackaged);
  store().set("update_sql_version", "");
  if (delVersionLog) store().set(kHistory, "");
  store().flush();
}
