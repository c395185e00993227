// Where a new player chooses the state of his role.
#include "game/login/new_account.h"

#include "engine/time.h"
#include "game/core/session.h"
#include "game/login/game_login.h"
#include "game/login/state_picker.h"
#include "game/platform/platform.h"
#include "game/shell/game_ui.h"
#include "game/ui/dialog.h"

void createRole(Scope& scope, const Json& states, OnReply created, Fn refused) {
  const auto made = std::make_shared<bool>();
  const OnReply take = [made, created = std::move(created)](const Reply& reply) {
    if (reply.el(1).whole() == 0) {
      const std::string why = CommonUtil::trasnlateSvcStr(reply.el(2).text());
      return why.empty() ? void() : tell(Tell::Toast, {RTE(why)});
    }
    *made = true;
    created(reply);
  };
  ask(scope, Request("createUinfo", "", 1, states).refused(take).ended([made, refused = std::move(refused)](bool) {
    if (!*made) refused();
  }),
      take);
}

namespace {

constexpr int kStates = 3;

void tellColor(int64_t state) {                            // in the season in which states go by their colours
  constexpr const char* kColors[] = {"群雄", "蓝", "红", "绿"};
  tell(Tell::Window, runs("本赛季，我国颜色为{1}色", {}, {tr(kColors[state >= 1 && state <= kStates ? state : 0])}));
}

class NewAccount : public Dialog {
  StatePicker states{ui, [this](int) { refresh(); }};
  Json branches;                                           // when the states live on several servers
  int recommended = 0;
  Fn finish;

 public:
  NewAccount() {
    ui["btn1"].onTap([this] { confirm(); });
  }

 private:
  void open(const Args& args) override {
    branches = args.el(1);
    finish = [then = args.call(2)] { then({}); };
    recommended = 0;
    ui["btn1"].enable();
    states.choose(static_cast<int>(Time::wall()) % kStates + 1);
    refresh();
    if (branches.size()) return;                           // nobody to ask yet
    ask(shown, Request("getRecommendState", Platform::getPlayerArea()).tell(Tell::Silent), [this](const Reply& reply) {
      const int state = reply.el(2).as<int>();
      if (state < 1 || state > kStates) return;
      recommended = state;
      ui["award"].text(tr("推荐加入"));                    // a state may be recommended without a gift
      for (const int64_t gold : {50, 100, 200, 300})
        if (gold == reply.el(3).whole()) ui["award"].text(tr("推荐加入  赠{1}元宝", {gold}));
      states.choose(state);
      refresh();
    });
  }

  void refresh() override { ui["pnl_award"].show(states.chosen() == recommended); }

  void confirm() {
    ui["btn1"].enable(false);
    if (branches.size() == 0) return create();
    std::string address;
    for (const Json& branch : branches)
      if (branch["ustates"].text().find(std::to_string(states.chosen())) != std::string::npos) address = branch["address"].text();
    if (address.empty()) return insist(shown, {.text = runs("登录分服务器失败"), .no = nullptr}, doLogout);
    GameLogin::enterBranch(address, shown.guard([this] { create(); }), shown.guard([this] { ui["btn1"].enable(); }));
  }

  void create() {
    createRole(
        shown, states.chosen(),
        [this](const Reply& reply) {
          Platform::doSubmitUserInfoCreateRole();
          const Fn then = finish;
          close();
          then();
          if (reply.el(2).whole() == 1) tellColor(reply.el(3).whole());
        },
        [this] { ui["btn1"].enable(); });
  }
};

const DialogEntry<NewAccount> entry{"NewAccount", {.layout = "NewAccount"}};

}  // namespace
