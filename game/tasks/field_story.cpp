// A locked field opens by a story with one way on: robbers are driven off, or somebody is healed.
#include "game/core/texts.h"
#include "game/tasks/story_fight.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

constexpr const char *kRaid = "山贼扛着米袋，还没走远！马岱已经上马，只等主公一声令下。",
                     *kWounded = "他伤得很重，到现在还没有醒。主公，快请医官来吧！";

class ResourceUnlock2 : public Dialog {
 public:
  ResourceUnlock2() {
    ui["btn_go"].onTap([this] {
      close();
      const Fn then = [open = unlock] { open({}); };
      if (isRaid) return playStoryFight(StoryFight::Robbers, then);
      then();
    });
  }

 private:
  void open(const Args& given) override {                  // whether robbers hold the field, and what opens it
    constexpr Color kLight{215, 202, 193};
    isRaid = given.el(1).flag();
    unlock = given.call(2);
    write(ui["pnl_text"], {RTE(tr(isRaid ? kRaid : kWounded), 28, kLight)}, {.y = 0.5f, .lineSpace = 15});
    ui["btn_go"].text(tr(isRaid ? "清剿山贼" : "为他疗伤"));
  }

  bool isRaid = false;
  std::function<void(const Json&)> unlock{};
};
const DialogEntry<ResourceUnlock2> entry{"ResourceUnlock2", {.layout = "ResourceUnlock2", .sample = {false}}};

}  // namespace
