// What the altar of a city is to bring more of.
#include "game/ui/choice.h"
#include "game/ui/managers.h"

namespace {

class Offering : public Dialog {
 public:
  Offering() {
    for (int resource = 1; resource <= std::ssize(kButtons); ++resource)
      ui[kButtons[resource - 1]].onTap([this, resource] { choice.choose(resource); });
    ui["btn_yes"].onTap([this] {
      close();
      chosen(choice.chosen());
    });
    ui["btn_no"].onTap([this] { close(); });
  }

 private:
  static constexpr const char* kButtons[] = {"btn_coin", "btn_wood", "btn_food"};

  void open(const Args& given) override {
    chosen = given.call(1);
    choice.start(1);
  }

  std::function<void(const Json&)> chosen{};
  Choice choice{[this](int key, bool on) { ui[kButtons[key - 1]].picture(on ? "ui_hp/button/btn_0127.png" : "ui_hp/button/btn_0128.png"); },
                [](int) {}};
};
const DialogEntry<Offering> entry{"NewCptBuildingChooseRes", {.layout = "NewCptBuildingChooseRes"}};

}  // namespace
