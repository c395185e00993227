#include "game/city/building_guides.h"

#include "game/city/building_manager.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/ui/guide_hand.h"
#include "game/ui/message_manager.h"

namespace {

constexpr struct Guide {
  int number, building, level;                             // from that level on
} kGuides[] = {{1, BuildingType::MARKET, 1}, {2, BuildingType::COUNSELLOR, 4}, {3, BuildingType::HEROSTAR, 1}};

bool isDue(const Guide& guide) {
  const Json cabinet = Uinfo::getInfoFromLocal(InfoType::CABINET_OPEN_LV).el(5);
  if (Uinfo::getBuildingLvByType(guide.building) < guide.level) return false;
  if (guide.building == BuildingType::COUNSELLOR && Uinfo::getPlayerLv() < cabinet["need_lv_4"].whole()) return false;
  return !wasLed(guide.number, 1);
}

struct State {
  Scope& session;
  std::vector<const Guide*> waiting{};                     // those who are still to lead him
  bool leads = false;
};
SessionState<State> my;

bool isFree() {                                            // he looks at his city, and nothing else has news for him
  return GameUI::getCurUIName() == "City" && DialogManager.order().empty() && !MessageManager::isSpeaking() && !MessageManager::isPresenting();
}

// Goes there and says so, one after the other. The hand leaves with the tap.
void lead() {
  constexpr double kPause = 0.5, kSeconds = 1;
  std::erase_if(my->waiting, [](const Guide* guide) { return !isDue(*guide); });           // he has found it himself
  if (my->waiting.empty()) {
    my->leads = false;
    return;
  }
  if (!isFree()) return my->session.after(kPause, lead);
  const Guide* const guide = my->waiting.front();
  const auto arrived = [guide] {
    if (isFree()) {                                        // else he is led there once more
      std::erase(my->waiting, guide);
      openDialog("NewFocusGuide", 1, tr("恭喜主公"), fmt::format("{},0", guide->building));
    }
    my->session.after(kPause, lead);
  };
  BuildingManager::gotoBuilding(guide->building, arrived, kSeconds);
  showGuideHand(BuildingManager::itemAt(guide->building), Hand::Down, true, Point{80, 60});
}
void leadTo(int building) {
  const Guide* const guide = std::ranges::find(kGuides, building, &Guide::building);
  if (guide == std::end(kGuides) || !isDue(*guide) || std::ranges::count(my->waiting, guide)) return;
  my->waiting.push_back(guide);
  if (!std::exchange(my->leads, true)) lead();
}

void check(bool byLevel) {                                 // a level of his opens only the counsellor's books
  refetch(session(), {InfoType::CABINET_OPEN_LV}, [byLevel](bool) {
    for (const Guide& guide : kGuides)
      if (isDue(guide) && (!byLevel || guide.building == BuildingType::COUNSELLOR))
        EventCenter::dispatchEvent(EventName::INVOKE_NOT_TASK_GUIDE, Json::map({{"dwGuideType", 1}, {"lpParam", guide.building}}));
  });
}

// "dialog,button,x,y,rings,x,y": the hand points at that button, if it shows.
void pointAt(const std::string& target) {
  std::vector<std::string> parts = fields(target, ',');
  parts.resize(7);
  const Dialog* dialog = DialogManager.isShow(parts[0]) ? DialogManager.getDialogByName(parts[0]) : nullptr;
  if (!dialog || parts[1] != "btn_female_hero") return;
  const auto number = [&](int place) { return static_cast<float>(Json(parts[place]).real()); };
  showGuideHand(dialog->root()[parts[1]], Hand::Down, number(4) != 0, Point{number(2), number(3)});
}

const Loads guides{Loads::INFO_BAR, [] {
                     session().on(EventName::LOADING_ENTRY_CITY, [](const Json&) { check(false); });
                     session().on(EventName::PLAYER_LV_UP, [](const Json&) { check(true); });
                     session().on(EventName::INVOKE_NOT_TASK_GUIDE, [](const Json& guide) {
                       if (guide["dwGuideType"].whole() == 2) return pointAt(guide["lpParam"].text());
                       if (guide["dwGuideType"].whole() == 1) leadTo(guide["lpParam"].as<int>());
                     });
                   }};

}  // namespace

int guideOf(int building) {
  const auto* const guide = std::ranges::find(kGuides, building, &Guide::building);
  return guide == std::end(kGuides) ? 0 : guide->number;
}

void endGuide(int building) {
  const auto guide = std::ranges::find(kGuides, building, &Guide::building);
  if (guide == std::end(kGuides) || !isDue(*guide)) return;
  keepLed(guide->number, 1, [building] { removeGuideHand(BuildingManager::itemAt(building)); });
}

bool wasLed(int guide, int step) {
  const Json seen = Uinfo::getInfoFromLocal(InfoType::NOTTASKGUIDE);
  return std::any_of(seen.begin(), seen.end(), [=](const Json& one) { return one["gtype"].whole() == guide && one["step"].whole() == step; });
}

void keepLed(int guide, int step, Fn then) {
  const auto keep = [then = std::move(then)](const Reply&) {
    if (then) then();
    refetch(session(), {InfoType::NOTTASKGUIDE});
  };
  ask(session(), Request("setGuide2Step", guide, step).wait(Wait::Quiet).once().store(keep));
}
