// A new version: what is in it, and thanks for taking it. Then the player is asked how he likes the game.
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/mail/mail_detail.h"
#include "game/mail/mail_operate.h"
#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"

namespace {

int64_t numberOf(std::string_view version) {               // "1.10.0": as text 1.9 would be the later one
  int64_t number = 0;
  const std::vector<int64_t> parts = numbers(version, '.');
  for (size_t part = 0; part < 3; ++part) number = number * 1000 + (part < parts.size() ? std::clamp<int64_t>(parts[part], 0, 999) : 0);
  return number;
}

class UpdateMail : public MailDetail {
 public:
  UpdateMail() {
    ui["btn_update"].onTap([this] {
      if (isOld()) return update();
      MailOperate::getReward(shown, mail, Tell::Toast, [this] {
        change("isget", 1);
        tell(Tell::Toast, runs("领取成功"));
      });
    });
    rate("btn_good", 21, [] {
      Platform::openPlatformStoreUrl();                    // a desktop has none
      tell(Tell::Toast, runs("多谢主公夸奖！"));
    });
    rate("btn_bad", 22, [] { Platform::openHelpAdviceUrl(Platform::Asking::Adviser); });
    rate("btn_advice", 23, [] { Platform::openHelpAdviceUrl(Platform::Asking::Adviser); });
  }

 private:
  void open(const Args& given) override {
    news = {};
    MailDetail::open(given);
    const auto why = [](const Reply& reply) { tell(Tell::Window, {RTE(reply.el(3).text())}); };
    ask(shown, Request("getUpdateInfo", mail.id(), Platform::getPlatformName()).refused(why), [this](const Reply& reply) {
      news = reply.el(3);
      refresh();
    });
  }

  void draw() override {
    const Items gift = getRewardTable(mail.gift());
    const bool taken = !isOld() && !gift.empty() && !mail.hasGift();
    drawHead(mail.row);
    drawText({RTE(news["data"].text(), 24, kMailInk)});
    drawRewards(gift);
    ui["lbl_title"].text(mail.title());
    ui["lbl_state"].text(tr(taken ? "游戏更新奖励[已领取]" : "游戏更新奖励"));
    ui["btn_update"].text(tr(isOld() ? "更新游戏" : "领取奖励")).show(isOld() || (!gift.empty() && !taken));
    for (const char* button : {"btn_good", "btn_bad", "btn_advice"}) ui[button].show(taken);
  }

  bool isOld() const { return numberOf(VersionManager::getVersion()) < numberOf(mail.title()); }

  void update() {
    const Json where = news["url"];
    const std::string address = where["url"].text(), about = where["about"].text();
    if (!address.starts_with("https://")) return tell(Tell::Window, runs("获取url失败，请去平台更新"));
    Platform::startNewVersionUpdate(shown, address, where["force"].flag(), about.empty() ? tr("发现新版本") : about, [] {});
  }

  void rate(const char* button, int opinion, Fn lead) {
    ui[button].onTap([this, opinion, lead = std::move(lead)] {
      lead();
      ask(shown, Request("logUserAppRate", opinion).quiet());
    });
  }

  Json news{};                                             // {url: {url, force, about}, data}: what is in it, and where it lies
};
const DialogEntry<UpdateMail> entry{
    "MailDetail_update",
    {.layout = "MailDetail_update",
     .full = true,
     .sample = {Json::map({{"mid", 2}, {"mtype", MailType::UPDATE}, {"title", "1.12.0"}, {"content2", "10|100,16001|2"}, {"isget", 1}})}}};

}  // namespace
