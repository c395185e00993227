#include "game/city/unlock_cards.h"

#include <deque>

#include "engine/ui/image.h"
#include "game/bars/main_btn_bar.h"
#include "game/city/building_team.h"
#include "game/city/plot_parts.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "game/state/king_guide.h"
#include "game/ui/fly_in.h"
#include "game/ui/message_manager.h"

namespace {

struct Card {
  Unlocked what;
  Step taken;
};
struct State {
  Scope& session;
  Widget ui{};
  std::deque<Card> waiting{};                              // the first one shows, unless there is a fight
  bool taken = false;                                      // it has been, and what follows is under way
};
SessionState<State> my;

void draw(const Widget& ui, const Unlocked& what) {
  ui["building_name"].text(what.title);
  ui["building_desc"].text(what.text);
  ui["icon"].show(!what.isBuilding).picture(what.picture);
  keepPlaying(ui["pnl_effect"], "obtain_building222", true);
  const Widget place = ui["Panel_10"].clear();
  if (!what.isBuilding) return;
  const auto picture = make<Image>(what.picture);
  picture->setSlot({Side::Middle, Side::Middle});
  picture->setScale(place.size().width / std::max(1.f, picture->size().width));
  place.add(picture);
}

void next();

void take() {
  if (my->waiting.empty() || !my->ui.shown()) return;
  my->ui.hide();
  my->taken = true;
  my->waiting.front().taken(my->session.guard([] {
    my->taken = false;
    my->waiting.pop_front();
    next();
  }));
}

void next() {
  constexpr double kPause = 0.3;
  if (my->waiting.empty() || my->taken || my->ui.shown() || GameUI::getCurUIName() == "Battle") return;
  const bool isSpoken = DialogManager.isShow("guide_n1") || DialogManager.isShow("guide_n2");
  if (isSpoken || MessageManager::isPresenting()) return my->session.after(kPause, next);  // not under a speech or the reward of a level
  if (!my->ui) {
    my->ui = GameUI::makeLayer("guide_building", ZORDER::NEW_FEATURE);
    my->ui["shade"].onTap(take);
    my->ui["btn_get"].onTap(take);
  }
  draw(my->ui.show(), my->waiting.front().what);
}

// Only these have a card; the others show themselves.
void unlocked(int feature) {
  using namespace FeatureType;
  if (feature == NEW_BUILDING_TEAM)
    showCard(newFeature(feature), [](const Fn& done) { flyIn(my->session, BuildingTeam::listUI(2), done); });
  else if (feature == WEAPON)
    showCard(newFeature(feature), [](const Fn& done) { done(); });
  else if (feature == STATEINDEPENDENCE)
    showCard(newFeature(feature), [](const Fn& done) {
      beginKingGuide();
      done();
    });
}
const Loads entry{Loads::GUIDE, [] {
                    MessageManager::waitFor([] { return my->ui.shown() && DialogManager.order().empty(); });
                    closeAtEscape([] {
                      const bool isOpen = my->ui.shown();
                      take();
                      return isOpen;
                    });
                    my->session.on(EventName::FEATURE_UNLOCK, [](const Json& news) { unlocked(news["type"].as<int>()); });
                    my->session.on(EventName::GAMEUI_SWITCH, [](const Json& to) {        // a card would lead him out of a fight
                      if (to["curUIName"].text() == "Battle") my->ui.hide();
                      if (!my->ui.shown()) next();
                    });
                  }};

// The same card inside a dialog.
class NewFeatureGuideOnDialog : public Dialog {
 public:
  NewFeatureGuideOnDialog() {
    for (const char* part : {"shade", "btn_get"})
      ui[part].onTap([this] {
        close();
        then({});
      });
  }

 private:
  void open(const Args& given) override {                  // the feature, and what follows
    then = given.call(2);
    draw(ui, newFeature(given.el(1).as<int>()));
  }
  std::function<void(const Json&)> then;
};
const DialogEntry<NewFeatureGuideOnDialog> dialog{"NewFeatureGuideOnDialog",
                                                  {.layout = "guide_building", .presents = true, .sample = {FeatureType::STATEINDEPENDENCE}}};

}  // namespace

Unlocked newBuilding(int building) {
  const Json row = ConfigData::getDrawInfo(building);
  return {tr("获得新建筑 [{1}]", {tr(row["name"].text())}), tr(row["desc"].text()), row["desc2"].text(), true};
}
Unlocked newFeature(int feature) {
  const Json row = ConfigData::getFeatureInfo(feature);
  const std::string name = tr(row["name"].text());
  return {feature == FeatureType::STATEINDEPENDENCE ? name : tr("解锁新功能 [{1}]", {name}), tr(row["desc"].text()), row["desc2"].text()};
}

void showCard(const Unlocked& what, Step taken) {
  my->waiting.push_back({what, std::move(taken)});
  if (my->waiting.size() == 1) next();
}
