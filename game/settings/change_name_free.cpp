// A new player tells his name, or has one drawn. There is no other way out.
#include "engine/ui/edit_box.h"
#include "game/core/dice.h"
#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/new_name.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/ui/actions.h"
#include "game/ui/managers.h"

namespace {

class ChangeNameFree : public Dialog {
 public:
  ChangeNameFree() {
    const bool typesIt = Platform::isFunctionOpen("forceTypeUname");
    ui["btn_random"].show(!typesIt).onTap([this] { draw(); });
    ui["edit_name"].text(typesIt ? "" : Uinfo::getPlayerName());
    ui["edit_name"].as<EditBox>()->onEdit([this](EditBox::Event event) {
      if (event == EditBox::Event::Began && isOffered) shown.after(0, [this] { ui["edit_name"].as<EditBox>()->markAll(); });
      if (event == EditBox::Event::Changed) isOffered = false;
    });
    ui["head"].onTap([this] { show((head + 1) % kHeads); });
    ui["btn_create"].onTap([this] { create(); });
  }

 private:
  void open(const Args& given) override {
    then = given.call(1);
    show(User::profile().head());
    Actions::dialogAction(shown, ui, DIALOG_ACTION::FADE, 0.5);
  }
  void show(int drawn) {
    head = drawn;
    loadPlayerHead(ui["head"]["face"], head);
  }
  void draw() {
    show(roll(0, kHeads - 1));
    ask(shown, Request("getRandNameByNewUser").wait(Wait::Box).tell(Tell::Silent), [this](const Reply& reply) {
      ui["edit_name"].text(reply.el(2).text());
      isOffered = true;
    });
  }
  void create() {
    constexpr int kFree = 3;
    const std::string name = ui["edit_name"].text();
    if (!mayBeName(name, "请先输入新的名字")) return;
    const auto keep = [name, photo = head](const Reply&) {
      Uinfo::setName(name);
      Uinfo::setPhoto(photo);
    };
    ask(shown, Request("changeUserNameByNewUser", name, kFree, head).wait(Wait::Box).once().store(keep), [this](const Reply&) {
      close();
      then({});
    });
  }

  static constexpr int kHeads = 6;
  int head = 0;
  bool isOffered = true;                                   // the name is not his own: what he types takes its place
  std::function<void(const Json&)> then;
};
const DialogEntry<ChangeNameFree> entry{"ChangeNameFree", {.layout = "ChangeNameFree1"}};

}  // namespace
