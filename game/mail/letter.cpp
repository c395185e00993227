// A letter of another player, with the one that it answers.
#include "game/core/texts.h"
#include "game/mail/mail_detail.h"
#include "game/mail/mail_operate.h"
#include "game/mail/written.h"
#include "game/platform/profile.h"
#include "game/player/ignored.h"
#include "game/player/portraits.h"
#include "game/player/profile.h"
#include "game/player/translation.h"
#include "game/state/state_look.h"
#include "game/ui/chat_text.h"
#include "game/ui/managers.h"

namespace {

std::string stateName(const Profile& player) { return stateLook(player.state()).shortName; }

class Letter : public MailDetail {
 public:
  Letter() {
    ui["btn_translate"].onTap([this] {
      doTranslate(shown, Written{mail.content()}.text(), [this](const std::string& text) {
        translated = text;
        refresh();
      });
    });
    ui["btn_translateRevert"].onTap([this] {
      translated.clear();
      refresh();
    });
    ui["btn_reply"].onTap([this] { openDialog("personal_mail", Written{mail.content()}.writer().row, mail.id()); });
    ui["btn_black"].onTap([this] {
      Ignored::add(shown, {Written{mail.content()}.writer().row});
      MailOperate::deleteMail(shown, mail, [this] { close(); });
    });
  }

 private:
  void open(const Args& given) override {
    translated.clear();
    MailDetail::open(given);
  }

  void draw() override {
    const Written letter{mail.content()};
    drawHead(mail.row);
    drawWriter(letter.writer());
    drawText(delegateMsg2(delegateLocation(translated.empty() ? letter.text() : translated), 24, kMailInk, Ground::Paper));
    drawAnswered();
    ui["btn_reply"].grey(!mayWriteTo(letter.writer().uid(), Tell::Silent));
    for (const char* button : {"btn_translate", "btn_translateRevert"}) ui[button].hide();
    setTranslateBtnVisible({ui[translated.empty() ? "btn_translate" : "btn_translateRevert"]});
  }

  void drawWriter(const Profile& writer) {
    constexpr Palette kStates{kMailInk, {42, 86, 198}, {198, 42, 42}, {40, 130, 19}};
    ui["lbl_title"].text(mail.title());
    loadPlayerHead(ui["head"]["face"], writer.head());
    const Runs from =
        runs("来自|[{1}]Lv.{2} {3}|的邮件", {kMailInk, kStates[writer.state()], kMailInk}, {stateName(writer), writer.level(), writer.name()}, 24);
    write(ui["pnl_from"], oneLine(from, ui["pnl_from"].size().width), kLeft);
  }

  void drawAnswered() {
    const Json sent = mail.row["rets"];
    const Written answered{Json::parse(mail.row["remail"].text())};
    const Profile writer = answered.writer();
    ui["pnl_2"].show(answered.row && sent);
    ui["lbl_re_name"].text(tr("[{1}]{2}", {stateName(writer), quoted(writer.name())}));
    ui["lbl_re_time"].text(mailTime(mail.row, mail.time() - sent.whole()));
    ui["lbl_re_msg"].text(answered.text());
  }

  std::string translated{};                                // "" while his own words show
};
const Json kSample = Json::map(
    {{"mid", 3},
     {"mtype", MailType::PRIVATE},
     {"title", "私人信件"},
     {"content",
      R"({"msg": "昨晚多谢援手，北门才没有丢。\n今晚八点我们打算去[212,348]，守军不到两万。您若得空，一起来吧。", "uinfo": {"uid": 2003, "uname": "听雨", "ulevel": 118, "uphoto": 27, "ustate": 1}})"},
     {"ts", 1'700'000'000},
     {"date", "2023-11-14 17:26:00"},
     {"remail", R"({"msg": "北门告急？我的骑兵一刻钟就到。", "uinfo": {"uname": "山河主人", "ustate": 1}})"},
     {"rets", 1'699'990'000}});
const DialogEntry<Letter> entry{"MailDetail_pri", {.layout = "MailDetail_pri", .full = true, .sample = {kSample}}};

}  // namespace
