// What can be done with a friend, a master or an apprentice.
#include "game/player/profile.h"
#include "game/ui/managers.h"

namespace {

class FriendTip : public Dialog {
 public:
  FriendTip() {
    on("btn_detail", [this] { openProfile(uid); });
    on("btn_mail", [this] { writeMail(uid); });
    on("btn_master", [this] { bind({}); });
    on("btn_delete", [this] { remove({}); });
  }

 private:
  void on(const char* button, const Fn& act) {
    ui[button].onTap([this, act] {
      close();
      act();
    });
  }

  // The row, whose player it is, and what choosing him as master and parting from him does: each only where it can be done.
  void open(const Args& given) override {
    uid = given.el(2).whole();
    bind = given.call(3);
    remove = given.call(4);
    ui["btn_master"].show(given.calls(3));
    ui["btn_delete"].show(given.calls(4));
    stand(given.widget(1));
  }

  void stand(const Widget& row) const {                    // below the right end of the row, or above it
    constexpr float kAlong = 0.96f;
    const NodePtr node = row.node();
    if (!node) return;
    const float x = node->size().width * kAlong;
    const Point foot = node->toWorld({x, 0}), head = node->toWorld({x, node->size().height});
    const bool rises = foot.y < ui.size().height;
    ui.node()->setAnchor({1, rises ? 0.f : 1.f});
    ui.place(ui.node()->parent()->toLocal(rises ? head : foot));
  }

  int64_t uid = 0;
  std::function<void(const Json&)> bind, remove;
};
const DialogEntry<FriendTip> entry{"FriendDetailTip", {.layout = "FriendDetailTip", .host = Host::Tip, .sample = {Widget(), 2003, [] {}, [] {}}}};

}  // namespace
