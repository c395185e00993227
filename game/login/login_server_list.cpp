#include "game/login/login_server_list.h"

#include "engine/ui/layout.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/login/game_login.h"
#include "game/login/server_list.h"
#include "game/platform/game_server.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/portraits.h"
#include "game/ui/lists.h"

namespace {

struct State {
  Json server{};                                           // the chosen one
};
AppState<State> my;

void mark(const Widget& button, bool chosen) { layouts::setStyle(*button.node(), chosen ? "button-gold" : "button-wood"); }

}  // namespace

LoginServerList::LoginServerList(const Widget& panel, Scope& shownWhile, Fn signInFirst)
    : ui(panel), shown(shownWhile), signIn(std::move(signInFirst)),
      group([this](int key, bool chosen) { mark(groups[static_cast<size_t>(key)]["btn"], chosen); },
            [this](int key) { showServers(entries[static_cast<size_t>(key)].servers); }) {
  ui["pnl_choosed_server"].onTap([this] { open(); });
  ui["beside"].onTap([this] { fold(); }, SoundType::NONE);
}

Json LoginServerList::getChoosedServerInfo() const { return my->server; }

void LoginServerList::onShow(const Json& reply) {
  fold();
  take(reply);
}

void LoginServerList::take(const Json& reply) {
  User::main_server = reply["mainServer"].text();
  list = reply["serverlist"];
  const Json used = getCommonlyUsedServerList(list), now = rows::find(list, "index", GameServer{my->server}.index());
  choose(used.size() ? used.el(1) : now ? now : getRecommendServer(list).el(1));
}

void LoginServerList::fold() {
  ui["pnl_server_list"].hide();
  ui["pnl_choosed_server"].show();
}

void LoginServerList::open() {
  if (asking || ui["pnl_server_list"].shown()) return;
  asking = true;
  if (!fresh) return askForRoles();
  ServerList::getComplete(shown, [this](const Json& reply) {
    take(reply);
    askForRoles();
  });
}

void LoginServerList::askForRoles() {
  if (!Platform::hasLogin()) {
    asking = false;
    return signIn();
  }
  if (std::exchange(fresh, false)) buildGroups();
  const std::string name = Platform::getLoginName();
  if (roles.size() && account == name) return showList();
  GameLogin::getAccountInfo(shown, [this, name](const Json& his) {
    asking = false;
    if (!his) return;
    roles = his;
    account = name;
    showList();
  });
}

void LoginServerList::showList() {
  asking = false;
  ui["pnl_server_list"].show();
  ui["pnl_choosed_server"].hide();
  showServers(entries[static_cast<size_t>(group.chosen())].servers);
}

void LoginServerList::buildGroups() {
  const Json used = getCommonlyUsedServerList(list), recommended = getRecommendServer(list);
  entries = {{tr("常用"), used}, {tr("推荐"), recommended}};
  for (const ServerGroup& one : groupServers(list)) entries.push_back({one.name(), one.servers});
  groups = renewCells(ui["scv_list_left"], "LoginServerList_item_zu", entries.size());
  for (size_t i = 0; i < entries.size(); ++i) {
    groups[i]["btn"].text(entries[i].title);
    groups[i]["btn"].onTap([this, i] { group.choose(static_cast<int>(i)); });
  }
  if (used.size() == 0 && recommended.size()) choose(recommended.el(1));
  group.start(used.size() ? 0 : 1);
}

void LoginServerList::showServers(const Json& servers) {
  fillList(ui["scv_list_right"], "LoginServerList_item_dan", servers, [this](const Widget& cell, const Json& server) { drawServer(cell, server); });
}

void LoginServerList::drawServer(const Widget& cell, const Json& server) {
  const Profile role{roles[std::to_string(GameServer{server}.index())]};
  const int state = role.state();
  const bool valid = state >= 1 && state <= 3;
  cell["server_name"].text(tr(GameServer{server}.name()));
  cell["server_status"].text(tr(serverState(server).listText)).color(serverState(server).color);
  cell["pnl_user_info"].show(valid);
  cell["chosen"].show(GameServer{server}.index() == GameServer{my->server}.index());
  cell["btn"].onTap([this, server] { choose(server); });
  if (!valid) return;
  cell["player_state"].picture(getRoleStateFlag(state)).show(role.row["inner_map_open"].whole() == 0);
  loadPlayerHead(cell["face"], role.head(), HeadForm::Server);
  cell["player_name"].text(role.name());
  cell["player_lv"].text(tr("LV.{1}", {role.level()}));
}

void LoginServerList::choose(const Json& server) {
  my->server = server;
  ui["server_name"].text(tr(server ? GameServer{server}.name() : "请选择服务器"));
  ui["lbl_sever_state"].text(server ? tr(serverState(server).text) : "").color(serverState(server).color);
  ui["img_server"].picture(serverState(server).icon).show(static_cast<bool>(server));
  if (group.chosen() != Choice::kNone) showServers(entries[static_cast<size_t>(group.chosen())].servers);
}
