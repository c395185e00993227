#include "game/login/login_console.h"

#include <cstdlib>

#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/layout.h"
#include "game/core/session.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/shell/console_order.h"
#include "game/shell/developer_tools.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

constexpr int kTaps = 3;
constexpr const char *kOrders = "orders", *kNoOrders = "noorders";

struct State {
  bool takesOrders = false;                                // what is typed is no code then, but an order of the developers' console
};
AppState<State> my;

std::string lower(std::string text) {
  for (char& sign : text)
    if (sign >= 'A' && sign <= 'Z') sign += 'a' - 'A';
  return text;
}

void leave() { director().quit(); }
void checkVersion() { openDialog("VersionManager"); }

void testPatches(bool on) {
  store().set("hotUpdateTest", on ? "true" : "false");
  store().flush();
  leave();
}

void deletePatches() {
  VersionManager::delHotUpdateContent(true);
  leave();
}

void listServers(int mode) {
  User::setServerListMode(mode);
  checkVersion();
}

void switchOn(bool& tool) {
  tool = true;
  showTools();
}

void say(Scope& scope, const Runs& text, Fn then, const std::string& title = "") {
  yesno(scope, {.title = title, .text = text, .no = nullptr, .by = Asks::Alert}, std::move(then));
}

void testPackage(Scope& scope) {
  CommandPhp::send(scope, Config::getPackageUpdateTestUrl(true), [&scope](const std::string& text) {
    constexpr int kPackage = 2;
    constexpr size_t kShown = 1024;
    const Json reply = Json::parse(text);
    if (!reply) return say(scope, runs("版本更新错误:  更新数据不是合法的json: \n") + Runs{RTE(text.substr(0, kShown))}, leave, tr("更新错误"));
    if (reply["type"].whole() != kPackage)
      return say(scope, runs("版本更新错误， updateType值非法： {1}", {}, {reply["type"].text()}), leave, tr("更新错误"));
    openDialog("VersionManager", reply);
  });
}

void goTo(const std::string& address) {
  User::setMainServerUrl(address);
  checkVersion();
}

void changeMainServer(Scope& scope, const std::string& name) {
  if (name == "loc") return goTo("");
  CommandPhp::send(scope, Config::getChangeMainServerUrl(name), [&scope](const std::string& text) {
    const auto fail = [&](const char* why, const Json& code = "") { say(scope, runs(why, {}, {code}), checkVersion); };
    const Json reply = Json::parse(text);
    if (text.empty()) return fail("切换主服失败:无法获取信息");
    if (!reply) return fail("切换主服失败:数据解析失败");
    if (reply["type"].whole() != 1) return fail("切换主服失败:错误码{1}", reply["type"].text());
    goTo(reply["url"].text());
  });
}

struct Mode {
  const char *word, *title, *question;
  void (*act)(Scope&, const std::string& argument);
  bool hasArgument = false;                                // it follows the word
};
constexpr Mode kModes[] = {
    {"patchtest", "热更调试", "是否进入版本更新测试模式？(需重新进入游戏)", [](Scope&, const std::string&) { testPatches(true); }},
    {"patchlive", "热更调试", "是否切换回线上版本更新模式？(需重新进入游戏)", [](Scope&, const std::string&) { testPatches(false); }},
    {"patchclean", "热更调试", "是否删除热更内容？(需重新进入游戏)", [](Scope&, const std::string&) { deletePatches(); }},
    {"serverlocal", "切换服务器列表", "是否切换至本地服务器列表？", [](Scope&, const std::string&) { listServers(1); }},
    {"serverlive", "切换服务器列表", "是否切换至线上服务器列表？", [](Scope&, const std::string&) { listServers(2); }},
    {"package", "包更测试", "是否测试包更功能", [](Scope& scope, const std::string&) { testPackage(scope); }},
    {"memory", "打开内存调试", "是否打开内存调试？", [](Scope&, const std::string&) { switchOn(Config::ENABLE_MEM_DEBUG); }},
    {"socket", "打开网络调试", "是否打开网络调试？", [](Scope&, const std::string&) { switchOn(Config::ENABLE_SOCKET_DEBUG); }},
    {"profile", "打开性能分析", "是否打开性能分析？", [](Scope&, const std::string&) { switchOn(Config::ENABLE_PROFILING); }},
    {"main", "主服切换", "是否切换主服？", changeMainServer, true},
};

}  // namespace

LoginConsole::LoginConsole(const Widget& version, Scope& scope) : shown(scope) {
  const char* const given = std::getenv("KELVORA_CONSOLE");
  if (!given || !*given) return;
  start = lower(given);
  version.add(layouts::make("login_console"));
  box = version["edit_console"];
  version["login_console"].onTap([this] {
    if (++taps >= kTaps) box.show();
  });
  box.as<EditBox>()->onEdit([this](EditBox::Event event) {
    if (event == EditBox::Event::Ended) typed();
  });
}

void LoginConsole::typed() {
  const std::string text = lower(box.text());
  for (const Mode& mode : kModes) {
    const std::string code = start + mode.word;
    if (mode.hasArgument ? my->takesOrders || !text.starts_with(code) : text != code) continue;
    const auto act = [this, &mode, argument = text.substr(code.size())] {
      taps = 0;
      box.text("").hide();
      mode.act(shown, argument);
    };
    return yesno(shown, {.title = tr(mode.title), .text = runs(mode.question), .by = Asks::Alert}, act);
  }
  if (my->takesOrders) {
    if (text != start + kNoOrders) return giveOrder(box.text());
    return yesno(shown, {.title = tr("切换debug模式"), .text = runs("是否切换出debug模式？"), .by = Asks::Alert}, [this] {
      box.text("");
      my->takesOrders = false;
    });
  }
  my->takesOrders = text == start + kOrders;
  tell(Tell::Toast, my->takesOrders ? runs("输入错误:98") : runs("输入错误"));
}
