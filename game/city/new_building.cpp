#include "game/city/new_building.h"

#include "engine/action.h"
#include "engine/ui/image.h"
#include "game/city/building_item.h"
#include "game/city/building_manager.h"
#include "game/city/unlock_cards.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"

namespace {

NodePtr pictureOf(int type) {
  const auto picture = make<Image>(getBuildingPath(type, levelSeen(type, 1)));
  const AnimationPtr light = Animation::of("obtain_building222");
  light->setSlot({Side::Middle, Side::Middle});
  light->setOrder(-1);
  light->play();
  picture->add(light);
  return picture;
}

}  // namespace

void showNewBuilding(int pos, int type, Fn then) {
  if (!then) then = [] {};
  if (!BuildingManager::itemAt(pos)) return then();
  BuildingManager::hideBuildingPos(pos);
  showCard(newBuilding(type), [=](const Fn& done) {
    BuildingManager::gotoBuilding(pos, [=] {
      BuildingManager::ani_getNewBuilding(pos, type, [=] {
        then();
        done();
      });
    });
  });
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
  session().after(kFlight + kPause + kLanding, [hold = holdTouches()] {});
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
    playOnce(session(), item, "smoke");
    then();
  };
  picture->run(sequence(together(scaleTo(kFlight, {1, 1}, ease::cubicOut), moveTo(kFlight, place + Point{0, kAbove}, ease::cubicOut)), wait(kPause),
                        moveTo(kLanding, place), call(land), removeSelf()));
}
