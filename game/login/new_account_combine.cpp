// After a merge of servers the player chooses his state anew, and looks at who leads it first.
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/time_text.h"
#include "game/login/state_picker.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

class NewAccountCombine : public Dialog {
  Json open_;                                              // the states that take him; nothing until the server has said so
  std::function<void(const Json&)> finish;
  StatePicker states{ui, [this](int state) {
                       if (open_)
                         DialogManager.showDialog("NewStateDetail", state, finish, open_);
                       else
                         fetch();
                     }};

  void open(const Args& args) override {
    finish = args.call(1);
    open_ = {};
    states.choose(1);
    fetch();
  }
  void fetch() {                                           // again at each touch, as long as it is refused
    ask(shown, Request("getChangeUstate").tell(Tell::Toast), [this](const Reply& reply) { open_ = reply.el(2) ? reply.el(2) : Json::array(); });
  }
};

class NewStateDetail : public Dialog {
  int state = 0;
  std::function<void(const Json&)> finish;

 public:
  NewStateDetail() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_choose"].onTap([this] { join(); });
  }

 private:
  void open(const Args& args) override {
    constexpr const char* kKings[] = {"", "曹操", "刘备", "孙权"};
    state = args.el(1).as<int>();
    finish = args.call(2);
    const std::string name = STATE_NAME_COMPELET_ORIGIN(state);
    ui["img_flag"].picture(fmt::format("ui_1334/images/img_{}.png", 147 + state));
    ui["lbl_des1"].text(tr("{1}国君{2}", {name, tr(kKings[std::clamp(state, 0, 3)])}));
    ui["lbl_des2"].text(tr("{1}武将快来报道", {name}));
    ui["lbl_title"].text(tr("{1}国家官员", {name}));
    const bool takes = static_cast<bool>(rows::find(args.el(3), "state", state));
    ui["btn_choose"].text(tr("加盟{1}", {name})).show(takes);
    ui["lbl_reject"].show(!takes);
    showOfficials(args.el(4));                             // of the sample; others are fetched
    ask(shown, Request("getAllChiefInfo").tell(Tell::Toast), [this](const Reply& reply) { showOfficials(reply.el(2)); });
  }

  void showOfficials(const Json& all) {
    static constexpr Color kFirst{160, 110, 0}, kNext{40, 110, 40}, kOthers{70, 95, 105};
    Json own = Json::array();
    for (const Json& one : all)
      if (Profile{one}.state() == state) own.add(one);
    rows::sort(own, {{"uchief", Up}, {"upower", Down}});
    fillList(ui["list_rank"], "NewStateDetail_item", own, [](const Widget& cell, const Json& one, int place) {
      const Profile lord{one};
      const Color color = place == 1 ? kFirst : place <= 3 ? kNext : kOthers;
      cell["chief"].text(chief_name(lord.post())).color(color);
      cell["name"].text(lord.name()).color(color);
      cell["level"].text(std::to_string(lord.level())).color(color);
      cell["power"].text(countText(lord.power())).color(color);
    });
    scrollTo(ui["list_rank"], 1, static_cast<int>(own.size()));
  }

  void join() {
    ask(shown, Request("changeUstate", state).tell(Tell::Toast), [this](const Reply&) {
      const auto then = finish;
      close();
      DialogManager.closeDialogByName("NewAccountCombine");
      then({});
    });
  }
};

const DialogEntry<NewAccountCombine> combine{"NewAccountCombine", {.layout = "NewAccountCombine"}};
const Json officials = Json::parse(R"([
  {"ustate": 1, "uchief": 1, "uname": "青州牧", "ulevel": 88, "upower": 912400},
  {"ustate": 1, "uchief": 2, "uname": "听雨楼主人", "ulevel": 79, "upower": 654000},
  {"ustate": 1, "uchief": 4, "uname": "铁剑门主", "ulevel": 70, "upower": 702600},
  {"ustate": 1, "uchief": 4, "uname": "望江客", "ulevel": 61, "upower": 301200}])");
const DialogEntry<NewStateDetail> detail{"NewStateDetail",
                                         {.layout = "NewStateDetail", .sample = {1, [] {}, Json::array({Json::map({{"state", 1}})}), officials}}};

}  // namespace
