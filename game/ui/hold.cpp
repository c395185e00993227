#include "game/ui/hold.h"

#include "engine/action.h"
#include "engine/director.h"
#include "game/core/texts.h"
#include "game/ui/managers.h"

namespace {

class LoadingBox : public Dialog {
 public:
  void say(std::string_view text) {
    if (!text.empty()) ui["lbl_msg"].text(text);
  }

 private:
  void open(const Args& sample) override {
    say(tr(sample.el(1).text()));
    const Widget box = ui["Panel_5"].hide();
    shown.after(1, [box] { box.show(); });
    if (const NodePtr circle = ui["img_circle"].node()) {
      circle->stopActions();
      circle->run(foreverSmooth(rotateBy(1, -360)));
    }
  }
};
constexpr const char* kShield = "shield";
const DialogEntry<LoadingBox> loading{"Loading", {.layout = "Loading", .host = Host::Alert, .sample = {"正在请求网络，请稍候..."}}};

}  // namespace

Hold showLoading(std::string_view text) {
  static std::weak_ptr<const void> all;                    // one box for all who wait
  Hold hold = all.lock();
  const auto close = [](const void*) {
    if (directorRuns()) hostOf(Host::Alert).closeDialogByName("Loading");
  };
  if (!hold) all = hold = {&loading, close};
  if (LoadingBox* box = loading.shown() ? loading.shown() : loading.open()) box->say(text);
  return hold;
}

Hold holdTouches(const Widget& except, int layer) {
  const NodePtr shield = make();
  shield->setName(kShield);
  shield->setOrder(layer);
  TouchListener all;
  all.began = [except](const Finger& finger) {
    const NodePtr free = except.node();
    return !free || !free->covers(finger.at);
  };
  shield->listen(std::move(all));
  if (const NodePtr& scene = director().scene()) scene->add(shield);
  return {shield.get(), [shield](const void*) {
            if (directorRuns()) shield->remove();
          }};
}

bool touchesHeld(int layer) {
  const NodePtr& scene = director().scene();
  return scene && std::ranges::any_of(scene->children(), [=](const NodePtr& part) { return part->order() > layer && part->name() == kShield; });
}

void whenReleased(Scope& scope, const Fn& then) {
  constexpr double kLook = 0.1;
  if (!touchesHeld()) return then();
  scope.after(kLook, [&scope, then] { whenReleased(scope, then); });
}
