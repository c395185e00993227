/*
 * Plays the scripts that guide the player through the city. A script's text is read into steps,
 * and each step becomes a function that acts and then calls done to let the script go on. Steps
 * that wait for a speech, an animation or the server pass done along, while the others call it at
 * once. The scope of the running script is kept in the session's state, and waiting steps tie
 * their timers and requests to it. Scripts start through playGuide, which the KING_GUIDE_STEP
 * event also uses with the text of a configured row.
 */
#include "game/tasks/guide.h"

#include <optional>

#include "game/bars/main_btn_bar.h"
#include "game/city/auto_helpers.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/new_building.h"
#include "game/city/resource_field.h"
#include "game/config/config_data.h"
#include "game/core/flow.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/state/king_guide.h"
#include "game/tasks/script.h"
#include "game/tasks/task_bar.h"
#include "game/ui/fly_in.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"
#include "game/world/world.h"

namespace {

struct State {
  Scope& session;
  std::optional<Scope> script{};                           // the one that runs
};
SessionState<State> my;

// The mark becomes a bar, a backslash and the letter n, not a real line break: "A<next>B" turns
// into "A|\nB" with those characters in it. The replacement doesn't contain the mark, so the loop
// ends.
void say(int id, Fn done) {                                // "<next>" parts its lines
  constexpr std::string_view kNext = "<next>", kNewLine = "|\\n";
  constexpr int kRight = 2;
  constexpr double kPause = 0.5;
  // Tries again every half second in the script's scope, so a script that has ended doesn't speak
  // later.
  if (MessageManager::isPresenting())
    return my->script->after(kPause, [id, done = std::move(done)] { say(id, done); });   // a new level, while something flew in
  const Json speech = ConfigData::row("say", id);
  std::string text = tr(speech["text"].text());
  for (size_t at = 0; (at = text.find(kNext, at)) != text.npos;) text.replace(at, kNext.size(), kNewLine);
  openDialog(speech["side"].whole() == kRight ? "guide_n2" : "guide_n1", text, std::move(done), speech["role"].whole());
}

// A script may come again. What he has built or been told of by then isn't new to him, but an earlier step may have hidden it.
bool isNew(int pos) {
  // Asking has effects. The first call for a building that is hidden or has no level notes it for
  // the session and returns true. A second call for the same place returns false and opens the
  // building without a show. So each step must ask just once for each place.
  Memo told{fmt::format("plot_{}", pos), Keep::Session};
  const bool isThere = !BuildingManager::checkBuildingHide(pos) && Building{Uinfo::getBinfoByPos(pos)}.level() > 0;
  if (!isThere && !told.flag()) {
    told.set();
    return true;
  }
  BuildingManager::openBuildingPos(pos);
  return false;
}

void goTo(int pos, Fn done) {
  // Without this a script would wait forever at a place that has no item in the city.
  if (BuildingManager::itemAt(pos))
    BuildingManager::gotoBuilding(pos, std::move(done));
  else
    done();
}

void bringFields(const std::vector<int>& places, const Fn& done) {
  std::vector<int> fresh;
  // The places that aren't new are opened by isNew during this copy, so only the fresh ones are
  // left to animate.
  std::ranges::copy_if(places, std::back_inserter(fresh), isNew);
  if (fresh.empty()) return done();
  goTo(fresh[0], [fresh, done] {
    // The script goes on only when every animation has ended: with three fresh places, done runs
    // after the third.
    const Fn each = whenAll(static_cast<int>(fresh.size()), done);
    // For a field the second argument is the place without its last two digits, as 1203 gives 12.
    for (const int pos : fresh) BuildingManager::ani_getNewBuilding(pos, BuildingManager::isResourceFiled(pos) ? pos / 100 : pos, each);
  });
}

void closeSpeech() {
  for (const char* const box : {"guide_n1", "guide_n2"})
    if (DialogManager.isShow(box)) return DialogManager.closeDialogByName(box);
}

// Scripts name a feature by its number, so the values must stay as they are.
enum Feature { AutoBuilding = 1, World, Campaign, SecondQueue, NewKing };
void open(int feature, const Fn& done) {
  switch (feature) {
    case AutoBuilding:
      return AutoBuild.refreshWishServer([done] {
        flyIn(*my->script, AutoBuild.ui(), [done] {
          AutoBuild.addGuideHand();
          done();
        });
      });
    case World: return MainBtnBar::openWorld(done);
    case Campaign: return MainBtnBar::openPve(done);
    case SecondQueue:
      // The lock is read before the request goes out, because the reply may change it. The event
      // is raised only if the queue was locked until then.
      BuildingTeam::call_refreshWithSvc(*my->script, [wasLocked = BuildingTeam::listState(2) == BuildingTeam::State::Lock] {
        if (!wasLocked) return;                            // rented, or come before
        BuildingTeam::listUI(2).hide();
        EventCenter::dispatchEvent(EventName::FEATURE_UNLOCK, Json::map({{"type", FeatureType::NEW_BUILDING_TEAM}}));
      });
      // Doesn't wait for the reply above; the script goes on at once.
      return done();
    // Every number without a case of its own ends here, not only NewKing.
    default: pointForKing(*my->script); done();
  }
}

Step stepOf(const GuideStep& step) {
  // Holds a copy of the step, as the list that readScript returns is gone before the functions
  // run.
  const auto at = [step](size_t place) { return step.value(place); };
  // Wraps an act that has nothing to wait for, so that done is never forgotten.
  const auto atOnce = [](auto act) {
    return [act](const Fn& done) {
      act();
      done();
    };
  };
  switch (step.kind) {
    case GuideType::SAY: return [at](const Fn& done) { say(at(0), done); };
    case GuideType::GO_TO_BUILDING: return [at](const Fn& done) { goTo(at(0), done); };
    case GuideType::NEW_BUILDING:
      return [at](const Fn& done) {
        if (isNew(at(0)))
          showNewBuilding(at(0), at(1), done);
        else
          done();
      };
    case GuideType::MULTI_OPEN_BUILDING: return [step](const Fn& done) { bringFields(step.values, done); };
    case GuideType::NEW_FEATURE: return [at](const Fn& done) { open(at(0), done); };
    case GuideType::REFRESH_RESFIELD:
      return [](const Fn& done) {
        ResourceField::refreshWithServer(my->script->guard([done] {
          BuildingManager::updateBuildingLvUpState_local();
          done();
        }));
      };
    case GuideType::REFRESH_CITY: return [](const Fn& done) { City::refreshBuildingInfoOnly(*my->script, done); };
    case GuideType::REFRESH_WORLD: return atOnce([] { World::refresh(); });
    case GuideType::HIDE_BUILDING:
      return atOnce([step] {
        for (const int pos : step.values) BuildingManager::hideBuildingPos(pos);
      });
    case GuideType::AUTO_JUMP: return atOnce(TaskBar::clickTaskBar);
    case GuideType::CLOSE_ALL_DIALOG: return atOnce([] { DialogManager.closeAllDialog(); });
    case GuideType::ENABLE_AUTO_BUILD: return atOnce([] { AutoBuild.enableAuto(); });
    // Kinds without a case, such as SHOW_BUILDING or CLOSE_CUR_DIALOG, just close the speech that
    // is showing.
    default: return atOnce(closeSpeech);
  }
}

}  // namespace

void playGuide(std::string_view script) {
  std::vector<Step> steps;
  for (const GuideStep& step : readScript(script)) steps.push_back(stepOf(step));
  // Replacing the scope destroys the one before. It must exist before play, since the steps look
  // it up when they run, not when they are built.
  my->script.emplace();
  play(*my->script, std::move(steps));
}

namespace {

const Loads entry{Loads::GUIDE, [] {
                    my->session.on(EventName::KING_GUIDE_STEP,
                                   [](const Json& step) { playGuide(ConfigData::row("state_independent_guide", step.whole())["onget"].text()); });
                  }};

}  // namespace
