#include "game/login/server_list.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/ui/layout.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/shell/texture_manager.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

struct Words {
  const char *waiting, *failed;
};
Words words() {
  if (Platform::getPlatformOSType() == "ios") return {"正在进入游戏,请稍后...", "登录游戏失败"};
  if (Config::SKIP_SERVER_LIST) return {"正在加载数据...", "正在加载数据[1]..."};
  return {"正在获取服务器列表...", "获取服务器列表失败"};
}

void fetch(Scope& scope, bool recommend, ServerList::OnList then) {
  CommandPhp::send(scope, Config::getServerListUrl(recommend), [&scope, then = std::move(then)](const std::string& text) {
    const Json reply = Json::parse(text);
    if (!reply) return insist(scope, {.text = runs(words().failed), .no = nullptr}, [] { director().quit(); });
    Config::SERVER_LIST_STATUS = reply["testgroup"].as<int>();
    ActivityManager.releaseClosed(reply["memory_release"].whole() == 1 && CheckTextureCacheAndClean());
    Platform::setPayUrl(reply["payurl"].text());
    then(reply);
  });
}

}  // namespace

void ServerList::get(Scope& scope, OnList then) {
  const NodePtr root = layouts::make("server_list");
  const Widget panel(root);
  panel["lbl_msg"].text(tr(words().waiting));
  panel.show(!Config::SKIP_SERVER_LIST);
  director().scene()->add(root);
  panel["lbl_msg"].node()->run(forever(sequence(scaleTo(1, {1.2f, 1.2f}), scaleTo(1, {1, 1}))));
  fetch(scope, true, [panel, then = std::move(then)](const Json& reply) {
    panel.remove();
    then(reply);
  });
}

void ServerList::getComplete(Scope& scope, OnList then) { fetch(scope, false, std::move(then)); }
