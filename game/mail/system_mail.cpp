// Word of the server, with what it sends along.
#include "engine/data/http.h"
#include "engine/host/system.h"
#include "game/core/texts.h"
#include "game/mail/mail_detail.h"
#include "game/mail/mail_operate.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/ui/chat_text.h"

namespace {

struct Link {                                              // "[news](https://...)"
  size_t first, end;                                       // in its text
  std::string address;
};

std::optional<Link> findLink(std::string_view text, size_t from) {
  const auto isLetter = [](char sign) { return std::isalpha(static_cast<unsigned char>(sign)) || static_cast<unsigned char>(sign) >= 128; };
  for (size_t middle = text.find("](", from); middle != text.npos; middle = text.find("](", middle + 1)) {
    const size_t first = text.rfind('[', middle), end = text.find_first_of("()", middle + 2);
    if (first == text.npos || first < from || end == text.npos || text[end] == '(') continue;
    const std::string_view word = text.substr(first + 1, middle - first - 1);
    if (!word.empty() && std::ranges::all_of(word, isLetter)) return Link{first, end + 1, std::string(text.substr(middle + 2, end - middle - 2))};
  }
  return {};
}

// With who he is. Whatever else a text names stays text.
void openPage(const std::string& written) {
  const std::string address = webAddress(written);
  const std::string who = Http::form(Json::map({{"serv_id", User::serverId()}, {"usr_name", User::uid}}));
  if (!address.empty()) Platform::openUrl(address + (address.find('?') == std::string::npos ? "?" : "&") + who);
}

Runs linked(std::string_view text) {
  constexpr float kSize = 24;
  const auto words = [](std::string_view some) { return delegateMsg2(delegateLocation(some), kSize, kMailInk, Ground::Paper); };
  Runs all;
  size_t done = 0;
  for (std::optional<Link> link; (link = findLink(text, done)); done = link->end) {
    all = all + words(text.substr(done, link->first - done));
    Run run = RTE(link->address, kSize, LightWindowTxtColor::BLUE);
    if (!webAddress(link->address).empty()) run.tap = [address = link->address] { openPage(address); };
    all.push_back(run);
  }
  return all + words(text.substr(done));
}

class SystemMail : public MailDetail {
 public:
  SystemMail() {
    ui["btn_get"].onTap([this] { MailOperate::getReward(shown, mail, Tell::Window, [this] { change("isget", 1); }); });
  }

 private:
  void draw() override {
    const Items gift = getRewardTable(mail.gift());
    drawHead(mail.row);
    drawText(linked(mail.text()));
    drawRewards(gift);
    ui["lbl_title"].text(mail.title());
    ui["btn_get"].show(!gift.empty() && mail.hasGift());
    ui["lbl_got"].show(!gift.empty() && !mail.hasGift());
  }
};
const DialogEntry<SystemMail> entry{
    "MailDetail_sys",
    {.layout = "MailDetail_sys",
     .full = true,
     .sample = {
         Json::map({{"mid", 1},
                    {"mtype", MailType::SYSTEM},
                    {"title", "欢迎来到山河之间"},
                    {"content",
                     "主公亲启：\n春耕已毕，仓廪渐实。[123,456]一带的流寇近日又多了起来，望主公早作打算。\n详情见[news](https://example.com/news)。"},
                    {"content2", "1|120000,16001|1,10|50"}})}}};

}  // namespace
