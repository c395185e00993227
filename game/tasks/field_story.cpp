// A locked field opens by a story with one way on: robbers are driven off, or somebody is healed.
#include "game/core/texts.h"
#include "game/tasks/story_fight.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

constexpr const char *kRaid = "主公！昨日出没的那伙山贼又下山劫掠民居，百姓叫苦不迭。马岱请命率军前往，定要还乡里一个太平！",
                     *kWounded = "昨日山贼袭击木场，一名少年为掩护伐木工撤离身负重伤，如今仍昏迷不醒。主公，快请医官救救他吧！";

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
  bool escape() override {                                 // the field waits for him
    close();
    return true;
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
