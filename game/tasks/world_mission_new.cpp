// A new goal of the world. After a tap its medal flies to its place beside the map.
#include "engine/action.h"
#include "engine/ui/image.h"
#include "game/tasks/world_mission.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

constexpr double kFade = 0.5;
constexpr int kShade = 155;

// Shows the medal until a tap, then fades out and lets a copy of it fly to the target. Without a
// target, as with the sample, it closes right after the fade.
class NewWorldMission : public Dialog {
 public:
  NewWorldMission() {
    ui["root"].onTap([this] { leave(); });
  }
  bool escape() override {                                 // as a tap anywhere
    leave();
    return true;
  }

 private:
  void open(const Args& given) override {                  // its step, what shows its medal from then on, and what to do once that does
    target = given.widget(2);
    then = given.call(3);
    step = given.el(1).as<int>();
    ui["img_mission"].picture(missionPicture(step));
    ui["lbl_goal"].text(Task{Json::map({{"step", step}})}.text());
    fade(ui["root"], 0, kShade);
    fade(ui["main_frame"], 0, 255);
    // The timer does nothing but own the hold on touches, so that no tap cuts into the fade.
    shown.after(kFade, [hold = holdTouches()] {});
  }
  void closed() override {
    // The member is emptied before the call, so the call is made once for each opening, even if it
    // leads back here.
    std::exchange(then, [](const Json&) {})({});
  }

  static void fade(const Widget& part, int from, int to) {
    const auto node = part.node();
    // A fade still running would go on changing the opacity against the new one.
    node->stopActions();
    node->setOpacity(from);
    node->run(fadeTo(kFade, to));
  }

  void leave() {
    fade(ui["root"], kShade, 0);
    fade(ui["main_frame"], 255, 0);
    // This hold is kept with the showing, so a second tap cannot start leave() again during fade
    // and flight.
    shown.keep(holdTouches());
    shown.after(kFade, [this] {
      if (target)
        fly();
      else
        close();
    });
  }

  void fly() {
    constexpr double kFlight = 1, kPause = 0.2;
    const auto here = ui.node();
    const auto middle = [&](const Node& node) { return here->toLocal(node.toWorld({node.size().width / 2, node.size().height / 2})); };
    const auto medal = make<Image>(missionPicture(step));
    // The scale that makes the medal as wide as the given widget: 0.5 for a widget of 100 and a
    // picture of 200. The floor of 1 prevents a division by zero.
    const auto size = [&](const Widget& like) { return like.size().width / std::max(1.f, medal->size().width); };
    medal->setAnchor({0.5f, 0.5f});
    medal->setPosition(middle(*ui["img_mission"].node()));
    medal->setScale(size(ui["img_mission"]));
    const float end = size(target);
    // The guard ties close() to this showing, should it end before the flight does.
    medal->run(sequence(together(moveTo(kFlight, middle(*target.node())), scaleTo(kFlight, {end, end})), wait(kPause),
                        call(shown.guard([this] { close(); })), removeSelf()));
    ui.add(medal);
  }

  int step = 0;
  Widget target;
  std::function<void(const Json&)> then;
};
const DialogEntry<NewWorldMission> entry{"world_mission_new", {.layout = "world_mission_new", .presents = true, .sample = {100000}}};

}  // namespace
