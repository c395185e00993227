// Writes to another player. To another state a letter costs gold.
#include "game/core/texts.h"
#include "game/items/spend.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/player/new_name.h"
#include "game/player/profile.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPrice = 2;                                  // gold

class WriteLetter : public Dialog {
 public:
  WriteLetter() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_send"].onTap([this] { send(); });
  }

 private:
  // To whom, and the mail that it answers. What he has begun to write waits in the box, whoever is to get it.
  void open(const Args& given) override {
    to = {given.el(1)};
    answered = given.el(2).whole();
    if (!mayWriteTo(to.uid())) return close();
    const std::string state = stateLook(to.state()).shortName;
    ui["lbl_to"].text(to.level() > 0 ? tr("收信人: [{1}] Lv.{2} {3}", {state, to.level(), quoted(to.name())})
                                     : tr("收信人: [{1}] {2}", {state, quoted(to.name())}));
    ui["lbl_cost"].text(std::to_string(kPrice));
    ui["pnl_cost"].show(isAbroad());
  }

  bool isAbroad() const { return to.state() != Uinfo::getUState(); }

  void send() {
    const std::string text = ui["edit"].text();
    if (!saysSomething(text)) return tell(Tell::Window, runs("请不要发送无意义的信息"));
    Deal deal;
    if (isAbroad())
      deal = {.cost = gold(kPrice),
              .question = {.text = runs("向敌国玩家发送邮件需要消耗{1}", {}, {getRewardStr(rewardList(gold(kPrice)))}), .yes = "发送"}};
    const auto sent = [this](const Reply&) {
      tell(Tell::Toast, runs("邮件已发送"));
      ui["edit"].text("");
      close();
    };
    constexpr int kForNothing = 2;                         // status
    spend(shown, deal, Request("sendMailToUser", to.uid(), text, answered).store(spent(2)).on(kForNothing, sent), sent);
  }

  Profile to{};
  int64_t answered = 0;
};
const DialogEntry<WriteLetter> entry{
    "personal_mail", {.layout = "personal_mail", .sample = {Json::map({{"uid", 2002}, {"uname", "长乐王"}, {"ulevel", 121}, {"ustate", 2}})}}};

}  // namespace
