// Asks the web back-end which version there is, fetches patches one after the other, and hands over to the login.
#include <cmath>
#include <cstdlib>

#include "engine/action.h"
#include "engine/data/download.h"
#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/host/system.h"
#include "engine/log.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/login/login.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"
#include "game/shell/login_background.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

enum UpdateType { NONE = 0, HOT_UPDATE = 1, PACKAGE_UPDATE = 2 };
enum PackageUpdateMode { DOWNLOAD = 1, OPEN_URL = 2, OPEN_STORE = 3, NOTICE = 4 };
constexpr size_t kLongestReply = 1024;                     // of what is shown of it

void leave() { director().quit(); }

std::string sizeText(double kilobytes) { return kilobytes > 1024 ? fmt::format("{:.2f}MB", kilobytes / 1024) : fmt::format("{:.14g}KB", kilobytes); }

std::string codeText(Download::Error error) {
  constexpr const char* kNames[] = {"create file error", "network error", "NO_NEW_VERSION", "uncompress error", "network_http error"};
  const int code = static_cast<int>(error);
  return fmt::format("[{}]{}", code, kNames[code]);
}

bool isPackage(const Json& package) { return !package["ver"].text().empty() && !package["url"].text().empty() && package["size"]; }

// The patches of one answer, and how far they are.
struct Patches {
  Json reply{};
  int64_t number = 1;                                      // of the one under way
  double installed = 0;                                    // size of those before it, in KB
  Patches() = default;
  explicit Patches(const Json& of) : reply(of) {}
  int64_t count() const { return reply["data"].size(); }
  Json now() const { return reply["data"].el(number); }
  std::string newest() const { return reply["data"].el(count())["ver"].text(); }
  double total() const {
    double sum = 0;
    for (const Json packages = reply["data"]; const Json& package : packages) sum += package["size"].real();
    return sum;
  }
};

class UpdateScreen : public Dialog {
  Patches patches;
  std::unique_ptr<Download> download;

 public:
  UpdateScreen() {
    ui["btn_xiufu"].onTap([this] { askRepair(shown, [this] { download.reset(); }); });
    ui["btn_kefu"].onTap([] { Platform::openHelpAdviceUrl(Platform::Asking::Guest); });
  }

 private:
  void open(const Args& given) override {                  // nothing: the check begins. Else what the back-end would answer
    const Json reply = given.el(1);
    const bool installs = reply["type"].whole() == PACKAGE_UPDATE;
    patches = installs ? Patches() : Patches(reply);
    ui["lbl_msg2"].hide();
    showVersions(patches.newest());
    progress(given.el(2).real());
    if (given.size() == 0) begin();
    if (installs) packageUpdate(reply);
  }
  void closed() override { download.reset(); }

  void showVersions(const std::string& target) {
    ui["lbl_ver"].text(tr("当前版本 {1}", {VersionManager::getVersion()}));
    ui["lbl_tar_ver"].text(target.empty() ? "" : tr("目标版本 {1}", {target}));
  }

  void begin() {
    setGameState(GameState::CHECK_VERSION);
    VersionManager::forgetOldPatches();
    const std::string folder = VersionManager::getHotUpdateDir(), language = folder + LangManager::getLangDir();
    for (const std::string& root : {folder + "res", folder, language + "res", language}) Files::pushRoot(root);
    askBackEnd();
  }

  void askBackEnd() {
    const Widget message = ui["lbl_msg"];
    message.text(tr(machine().kind == "ios" ? "正在进入游戏,请稍后..." : "正在读取服务器信息..."));
    message.node()->run(forever(sequence(scaleTo(1, {1.2f, 1.2f}), scaleTo(1, {1, 1}))));
    CommandPhp::send(shown, Config::getUpdateUrl(store().get("hotUpdateTest") == "true"), [this](const std::string& reply) { answered(reply); });
  }

  void answered(const std::string& text) {
    Json::Error error;
    const Json reply = Json::parse(text, &error);
    if (error) return fail("发生错误", "发生错误: 服务器数据格式错误:\n{1}", text.substr(0, kLongestReply));
    switch (reply["type"] ? reply["type"].whole() : -1) {
      case NONE: return finish();
      case HOT_UPDATE: return hotUpdate(reply, "退出", leave);
      case PACKAGE_UPDATE: return packageUpdate(reply);
      default: fail("更新错误", "版本更新错误， updateType值非法： {1}", reply["type"].text());
    }
  }

  void hotUpdate(const Json& reply, const char* decline, Fn declined) {
    const Json packages = reply["data"];
    if (!std::all_of(packages.begin(), packages.end(), isPackage))
      return fail("发生错误", "发生错误: 服务器数据格式错误:\n{1}", reply.write().substr(0, kLongestReply));
    if (packages.size() == 0) return finish();
    patches = Patches(reply);
    showVersions(patches.newest());
    const bool free = Platform::getNetState() == 1;
    if (free) return fetch();
    const Runs text = runs(" 发现新版本，是否立刻更新？\n 当前版本: {1}\n 最新版本: {2}\n 更新详情：{3}个更新包(共{4})\n 网络环境：{5}\n", {},
                           {VersionManager::getVersion(), patches.newest(), patches.count(), sizeText(patches.total()), tr("非WIFI(可能消耗流量)")});
    insist(shown, {.title = tr("在线更新"), .text = text, .yes = "更新", .no = decline, .by = Asks::Alert}, [this] { fetch(); }, std::move(declined));
  }

  void fetch() {
    ui["lbl_msg2"].hide();
    progress(0);
    download = std::make_unique<Download>(patches.now()["url"].text(), VersionManager::getHotUpdateDir(),
                                          Download::Events{.progress = [this](double percent) { progress(percent); },
                                                           .success = [this] { installed(); },
                                                           .error = [this](Download::Error error) { failed(error); }});
  }

  void progress(double percent) {
    if (!patches.count()) return void(ui["bar_process"].percent(0));
    ui["lbl_msg2"].show(percent >= 100);
    const double total = patches.total(), done = patches.installed + patches.now()["size"].real() * std::floor(std::clamp(percent, 0., 100.)) / 100;
    const double overall = total > 0 ? std::round(done / total * 100) : 0;
    ui["lbl_msg"].text(tr("正在更新({1}/{2})，已完成 {3}%", {sizeText(done), sizeText(total), overall}));
    ui["bar_process"].percent(overall);
  }

  void installed() {
    download.reset();
    const Json now = patches.now(), time = patches.reply["time"];
    VersionManager::patched(now["ver"].text(), time ? time.whole() : static_cast<int64_t>(Time::wall()));
    patches.installed += now["size"].real();
    if (patches.number++ < patches.count()) return fetch();
    patches = {};
    ui["lbl_msg2"].hide();
    ui["lbl_msg"].text(tr("更新完成，正在进入游戏..."));
    insist(shown, {.title = tr("在线更新"), .text = runs("更新成功，请您点击确定进入游戏"), .no = nullptr, .by = Asks::Alert}, [this] { finish(); });
  }

  void failed(Download::Error error) {
    const std::string code = codeText(error), log = download->log();
    download.reset();
    ui["lbl_msg"].text(tr("更新失败，错误码：{1}", {code}));
    if (error == Download::Error::Network) return fail("更新错误", "⊙﹏⊙发生网络错误({1})，请在流畅的网络环境重新再试", "1");
    if (error == Download::Error::File)                    // no other network would help; and the server may do without the patch
      fail("更新错误", "⊙︿⊙存储空间不足或无法写入 ({1})，暂时无法更新。将以当前版本进入游戏，请尽快清理磁盘！", code, [this] { finish(); });
    else
      fail("更新错误", "⊙︿⊙发生错误 ({1})，请换个网络重新再试试！", code);
    if (Platform::getPlatformOSType() == "local") return;
    CommandPhp::sendErrorLog(
        fmt::format("hotUpdateError, errCode={}, originVersion={}, version={}, targetVersion={}, newestVersion={}, log=\n{{\n{}\n}}", code,
                    VersionManager::getOriginVersion(), VersionManager::getVersion(), patches.now()["ver"].text(), patches.newest(), log));
  }

  void fail(const char* title, const char* text, const std::string& value, Fn then = leave) {   // mostly nothing else is left than to leave
    insist(shown, {.title = tr(title), .text = runs(text, {}, {value}), .no = nullptr, .by = Asks::Alert}, std::move(then));
  }

  void packageUpdate(const Json& reply) {
    const Json data = reply["data"];
    const std::string address = data["url"].text();
    const int64_t mode = data["mode"].whole();
    const bool known = mode >= DOWNLOAD && mode <= NOTICE, force = data["force"].whole() == 1;
    std::string text = data["desc"].text();
    if (!known)
      text = tr("错误:未定义的下载类型");
    else if (text.empty())
      text = tr(mode == NOTICE ? "发现最新版本:{1}, 请去相应平台进行更新" : "发现最新版本:{1}, 请前往下载最新版本的安装包", {data["ver"]});
    const auto act = [=, this] {
      if (mode == DOWNLOAD)
        Platform::startNewVersionUpdate(shown, address, force, text, [] {});
      else if (mode == OPEN_URL)
        Platform::openUrl(address);
      else if (mode == OPEN_STORE)
        Platform::openPlatformStoreUrl();
      else
        leave();
    };
    const auto decline = [this, patch = reply["data_hotupdate"]] {
      if (patch["type"].whole() == HOT_UPDATE)
        hotUpdate(patch, "退出", leave);
      else
        finish();
    };
    insist(shown, {.title = tr("换包更新"), .text = {RTE(text)}, .no = known && !force ? "取消" : nullptr, .by = Asks::Alert}, act, decline);
  }

  void finish() {
    if (Platform::getPlatformName() == "local" && !std::getenv("KELVORA_KEEP_PATCHES")) {
      Log::line("ignore hot update, delete hotupdate dir");
      VersionManager::delHotUpdateContent(false);
    }
    LangManager::loadTexts();
    Config::init();
    close();
    Login::entry(true);
  }
};

const Json sample = Json::parse(R"({"data": [{"ver": "1.8.22", "size": 640}, {"ver": "1.8.23", "size": 1830}]})");
const DialogEntry<UpdateScreen> entry{"VersionManager", {.layout = "version_manager", .sample = {sample, 62}}};

const NamedScreen picture{"update", [] {
                            LoginBackground::showAlone();
                            DialogManager.showDialog("VersionManager", sample, 62);
                          }};

}  // namespace
