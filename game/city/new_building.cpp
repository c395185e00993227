#include "game/city/new_building.h"

#include <deque>

#include "engine/action.h"
#include "engine/ui/image.h"
#include "game/city/building_manager.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"
#include "game/ui/not_built.h"

namespace {

struct State {
  Scope& session;
  std::deque<Fn> waiting{};                                // the first one is under way
};
SessionState<State> my;

void next() {
  my->waiting.pop_front();
  if (!my->waiting.empty()) my->waiting.front()();
}

NodePtr pictureOf(int type) {
  const auto picture = make<Image>(ConfigData::getDrawInfo(type)["desc2"].text());
  const AnimationPtr light = Animation::of("obtain_building222");
  light->setSlot({Side::Middle, Side::Middle});
  light->setOrder(-1);
  light->play();
  picture->add(light);
  return picture;
}

}  // namespace

// Its card is still to come. Until then only who looks at his city is led there.
void showNewBuilding(int pos, int type, Fn then) {
  notBuilt("the card of a new building");
  if (!then) then = [] {};
  if (GameUI::getCurUIName() != "City" || !BuildingManager::itemAt(pos)) return then();
  BuildingManager::hideBuildingPos(pos);
  my->waiting.push_back([=] {
    BuildingManager::gotoBuilding(pos, [=] {
      BuildingManager::ani_getNewBuilding(pos, type, [=] {
        then();
        next();
      });
    });
  });
  if (my->waiting.size() == 1) my->waiting.front()();
}

void BuildingManager::ani_getNewBuilding(int pos, int type, Fn then) {
  constexpr float kLarge = 288, kAbove = 50;
  constexpr double kFlight = 0.5, kPause = 0.5, kLanding = 0.2;
  constexpr int kInFront = 100'000'000;
  GameUI::switchUI("City");
  const Widget item = itemAt(pos);
  if (!then) then = [] {};
  if (!item) return then();
  hideBuildingPos(pos);
  my->session.after(kFlight + kPause + kLanding, [hold = holdTouches()] {});
  const Point place = item.place();
  const NodePtr picture = pictureOf(type), around = item.node()->parent()->shared_from_this();
  const Size window = WIN_SIZE();
  picture->setAnchor({0.5f, 0.5f});
  picture->setPosition(around->toLocal({window.width / 2, window.height / 2}));
  picture->setScale(kLarge / picture->size().width);
  picture->setOrder(kInFront);
  around->add(picture);
  const auto land = [=] {
    openBuildingPos(pos);
    playOnce(my->session, item, "smoke");
    then();
  };
  picture->run(sequence(together(scaleTo(kFlight, {1, 1}, ease::cubicOut), moveTo(kFlight, place + Point{0, kAbove}, ease::cubicOut)), wait(kPause),
                        moveTo(kLanding, place), call(land), removeSelf()));
}
