// The screen before the game: the chosen server, the way in, notices, and help.
#include <ctime>

#include "engine/action.h"
#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/login/game_login.h"
#include "game/login/language.h"
#include "game/login/login_console.h"
#include "game/login/login_server_list.h"
#include "game/login/news.h"
#include "game/net/connect_manager.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/game_server.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/shell/game_ui.h"
#include "game/shell/login_background.h"
#include "game/ui/chat_text.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

constexpr float kTipFrom = 114, kTipTo = -1500;

std::string today() { return Time::text(deviceTime(), "%x"); }

class LoginView : public Dialog {
  LoginServerList servers{ui["Panel_31"], shown, [this] { loginAccount(); }};
  LoginConsole console{ui["lbl_ver"], shown};
  bool noticeWaits = false;

 public:
  LoginView() {
    ui["login_button"].onTap([this] { enter(); }, SoundType::ENTRY_GAME);
    button("btn_service", [] { Platform::openHelpAdviceUrl(Platform::Asking::Guest); });
    button("btn_ser_notice", [this] { askForNotices(); });
    button("btn_change_account", [this] { changeAccount(); });
    button("btn_choose_language", [this] { chooseLanguage(); });
    button("btn_xiufu", [this] { askRepair(shown); });
    ui["btn_notice_close"].onTap([this] {
      store().set("notice_date", ui["check_not_today"].ticked() ? today() : "0");
      ui["pnl_notice"].hide();
    });
    MessageManager::waitFor([notice = ui["pnl_notice"].node()] { return notice->shownInScene(); });
    ui["btn_choose_language"].show(LangManager::getLangMap().size() > 1);
    const auto tip = ui["lbl_topTip"].node();
    const NodePtr next = tip->copy();                      // stands where the first one begins anew, so that the strip is never empty
    next->setPosition({kTipFrom - kTipTo, 0});
    tip->add(next);
  }

 private:
  void button(const char* part, Fn act) {
    ui[part].onTap([this, act = std::move(act)] {
      servers.fold();
      act();
    });
  }

  void open(const Args& args) override {
    const Json reply = args.el(1);
    const bool first = args.el(2).flag();
    ConnectManager::create(GameLogin::reLoginInGame);
    ui["lbl_ver"].text("V " + VersionManager::getVersion());
    ui.show(!first || !Config::SKIP_SERVER_LIST);
    runTopTip();
    servers.onShow(reply);
    ui["pnl_notice"].hide();
    ui["check_not_today"].tick(store().get("notice_date") == today());       // not when others come: he may have changed it
    noticeWaits = first && !Config::SKIP_SERVER_LIST && showNotices(reply["news"]) && !ui["check_not_today"].ticked();
    shown.on(EventName::DIALOG_CLOSE, [this](const Json&) { showNotice(); });
    shown.after(0, [this] {
      loginAccount();
      showNotice();
    });
  }

  void showNotice() {                                      // one window at a time: the account form goes first
    if (noticeWaits && !DialogManager.isShow("LoginAccount")) ui["pnl_notice"].show(std::exchange(noticeWaits, false));
  }

  void runTopTip() {
    const int64_t shows = Platform::callNativeSelfFunc("needShowFlashScreen").whole();
    ui["pnl_topTip"].show(shows == 1 || shows == 2);
    const auto tip = ui["lbl_topTip"].node();
    tip->stopActions();
    if (ui["pnl_topTip"].shown()) tip->run(foreverSmooth(sequence(place({kTipFrom, 4}), moveTo(20, {kTipTo, 4}))));
  }

  void loginAccount() {
    if (!Platform::hasLogin()) Platform::doLogin(shown, accountEntered());
  }
  Platform::OnLogin accountEntered() {
    return [this](bool signedIn) {
      if (signedIn)
        shown.after(0, [this] {
          if (Config::SKIP_SERVER_LIST)
            enter();
          else
            tell(Tell::Toast, runs("平台登录成功，点击进入游戏."));
        });
    };
  }

  void changeAccount() {
    if (servers.getChoosedServerInfo()["url"].text().empty()) return tell(Tell::Toast, runs("请选择服务器"));
    Platform::doLogout(shown, accountEntered());
    Platform::switchAccount();
  }

  void chooseLanguage() {
    showChooseLang(shown.guard([](bool changed) {
      if (changed) tell(Tell::Window, runs("语言设置已保存，将在游戏重启后生效。"));
    }),
                   true);
  }

  void enter() {
    if (servers.busy()) return;
    const Json server = servers.getChoosedServerInfo();
    if (!server) return tell(Tell::Toast, runs("请选择服务器"));
    if (!Platform::hasLogin()) return loginAccount();
    rememberServer(GameServer{server}.index());
    User::server = server;
    GameLogin::login();
  }

  void askForNotices() {
    ui["pnl_notice"].show();
    CommandPhp::send(shown, Config::getTopNoticeUrl(), [this](const std::string& text) { showNotices(Json::parse(text)); }, {.noShowLoading = true});
  }

  bool showNotices(const Json& notices) {                  // whether one wants to be read
    Json forced;                                           // the last one counts
    for (const Json& notice : notices)
      if (notice["is_force"].flag()) forced = notice;
    writeNews(ui["scv_notice"], notices, delegateMsg3(tr(forced["news"].text())));
    return static_cast<bool>(forced);
  }
};

const Json sample = Json::parse(R"({"news": [{"is_force": true, "news": "愿诸位山河在握，旗开得胜。"}], "serverlist": []})");
const DialogEntry<LoginView> entry{"LoginView", {.layout = "login", .sample = {sample, true}}};

// As a player finds it who has been here before.
void showLogin(bool first) {
  const Json reply = Json::parse(Files::read("server/web/server_list.json").value_or(""));
  rememberServer(1001);
  LoginBackground::showAlone();
  Platform::accountEntered("name", "password");
  DialogManager.showDialog("LoginView", reply, first);
}
const NamedScreen screen{"login", [] { showLogin(false); }}, notice{"login_notice", [] { showLogin(true); }};

}  // namespace
