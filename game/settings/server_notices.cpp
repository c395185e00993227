// Word from those who run the servers: what is new, when they open again, and where the next client is found.
#include "engine/animation.h"
#include "engine/host/system.h"
#include "engine/time.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/login/news.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/ui/actions.h"
#include "game/ui/chat_text.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

enum class Pieces { All, Latest };

std::string withLines(std::string text) {                  // as its author broke them, which marked text doesn't keep
  constexpr std::string_view kNewLine = "|\\n";
  for (size_t at = 0; (at = text.find('\n', at)) != text.npos; at += kNewLine.size()) text.replace(at, 1, kNewLine);
  return text;
}

Runs textOf(const Json& news, Pieces which) {
  Runs text;
  for (const Json& piece : news) {
    if (which == Pieces::Latest) text.clear();
    if (!text.empty()) text.push_back(RTE("\n", 24));
    const std::string said = tr(piece["news"].text());
    text = text + delegateMsg3(which == Pieces::All ? withLines(said) : said);
  }
  return text;
}

void fetchNews(Scope& scope, const Widget& scroll, Pieces which) {
  writeScrolling(scroll, {});
  CommandPhp::send(scope, Config::getServerNoticeUrl(User::serverId()), [scroll, which](const std::string& reply) {
    if (const Json said = Json::parse(reply)) writeNews(scroll, said["news"], textOf(said["news"], which));
  });
}

class ServerNotice : public Dialog {
 public:
  ServerNotice() {
    ui["btn_notice_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    const Widget scroll = ui["scv_notice"];
    Actions::dialogAction(shown, ui["pnl_notice"], DIALOG_ACTION::SCALE, 0.2, {scroll}, [this, scroll] { fetchNews(shown, scroll, Pieces::Latest); });
  }
};
const DialogEntry<ServerNotice> news{"ServerNotice", {.layout = "ServerNotice"}};

// The game server rests. Questions that were under way may open it several times.
class UpdateNotice : public Dialog {
 public:
  UpdateNotice() {
    const AnimationPtr sparkle = Animation::of("update_announcement");
    ui["img_top"]["sparkle"].add(sparkle);
    sparkle->play();
    for (const char* anywhere : {"shade", "scv_notice"})
      ui[anywhere].onTap([this] {
        close();
        doLogout();
      });
  }

 private:
  void open(const Args& given) override {                  // [when it opens again]
    using namespace Colors;
    Runs title = runs("服务器维护中，预计|{1}|后开放", {WHITE, GREEN, WHITE}, {}, 24);
    for (Run& run : title) run.outlineWidth = 2;
    countdown(shown, ui["pnl_title"], {.end = given.el(1).el(1).whole(), .pattern = title, .stand = kCentred});
    if (!std::exchange(hasAsked, true)) fetchNews(life, ui["scv_notice"], Pieces::All);
  }
  void closed() override { hasAsked = false; }

  bool hasAsked = false;                                   // for the news: once, however often it is opened meanwhile
};
const DialogEntry<UpdateNotice> maintenance{"UpdateNotice", {.layout = "UpdateNotice", .sample = {Json::array({4'000'000'000})}}};

class ClientTransfer : public Dialog {
 public:
  ClientTransfer() {
    write(ui["pnl_info"], runs("1.请记住您的账号密码，游客登陆玩家可再次点击“游客登陆”查看账号密码。\n"
                               "2.点击前往下载，下载指定客户端“Harrowmere”\n3.登陆您的账号，继续使用您之前的角色体验游戏。",
                               {LightWindowTxtColor::CUSTOM}, {}, 24));
    ui["btn_download"].onTap([this] {
      if (const std::string address = webAddress(offer["address"].text()); !address.empty()) Platform::openUrl(address);
    });
    ui["shade"].onTap([this] {
      if (getSvcTime() <= lastDay()) return close();
      tell(Tell::Window, runs("此app已停止使用，请您尽快按照指引下载新的APP。"));
    });
  }

 private:
  int64_t lastDay() const { return offer["open_ts2"].whole(); }

  void open(const Args& given) override {
    offer = given.el(1);
    const Time::Calendar day = Time::calendar(lastDay());
    ui["txt_tip"].text(tr("{1}年{2}月{3}日后老客户端将不再启用，请您尽快进行客户端迁移。", {day.year, day.month, day.day}));
    const std::vector<std::string> rewards = fields(offer["reward"].text(), ',');
    drawReward("left", "元宝x{1}", rewards.empty() ? "" : rewards[0]);
    drawReward("right", "12小时加速x{1}", rewards.size() < 2 ? "" : rewards[1]);
  }

  void drawReward(std::string_view side, const char* text, std::string_view reward) {
    const std::vector<int64_t> pair = numbers(reward, '|');
    const bool isGiven = pair.size() == 2;
    ui[fmt::format("img_{}", side)].show(isGiven);
    ui[fmt::format("txt_{}", side)].text(isGiven ? tr(text, {pair[1]}) : "");
    if (isGiven) drawItem(ui[fmt::format("img_{}", side)], {static_cast<int>(pair[0]), pair[1]}, {.count = false});
  }

  Json offer;
};
const Json sample =
    Json::parse(R"({"is_open": 1, "open_ts": 0, "open_ts2": 4000000000, "reward": "10|500,13003|2", "address": "https://example.org"})");
const DialogEntry<ClientTransfer> transfer{"clentTransfer", {.layout = "clentTransfer", .sample = {sample}}};

}  // namespace
