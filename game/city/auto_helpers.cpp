#include "game/city/auto_helpers.h"

#include "game/bars/info_bar.h"
#include "game/city/building_team.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/player_events.h"
#include "game/ui/effects.h"
#include "game/ui/guide_hand.h"

namespace {

void refetchQueues() { BuildingTeam::call_refreshWithSvc(session()); }

constexpr AutoHelper::Kind kBuild{.picture = "ui/button/btn_421.png",
                                  .working = "建造中",
                                  .resting = "自动建造",
                                  .query = "getAutoBuildingLvUpInfo",
                                  .enable = "enableAutoBuildingLvUp",
                                  .disable = "disableAutoBuildingLvUp",
                                  .status = "status",
                                  .left = "left_count",
                                  .changed = EventName::AUTO_BUILDING,
                                  .follow = refetchQueues,
                                  .idle = "暂无建筑满足升级条件"},
    kDefense{.picture = "ui/button/btn_422.png",
             .working = "补防中",
             .resting = "补充城防",
             .query = "getAutoDefenseingInfo",
             .enable = "enableAutoEmployWallHero",
             .disable = "disableAutoEmployWallHero",
             .status = "open",
             .left = "auto_num",
             .changed = EventName::AUTO_DEFENSE};

}  // namespace

AutoHelper AutoBuild(kBuild), AutoDefense(kDefense);

static const Loads entry{Loads::BUILDINGS, [] {
                           AutoBuild.create(PlayerInfoBar::part("auto_build"));
                           AutoDefense.create(PlayerInfoBar::part("auto_defense"));
                         }};

bool AutoHelper::isOn() const { return my->info[kind.status].whole() == 1; }
int64_t AutoHelper::getLeftCount() const { return my->info[kind.left].whole(); }

void AutoHelper::create(Widget toggle) {
  my->ui = std::move(toggle);
  my->ui["img_1"].picture(kind.picture);
  my->ui["img_list"].onTap([this] {
    removeGuideHand(my->ui);
    if (isOn())
      disableAuto();
    else
      enableAuto();
  });
  my->session.on(kind.changed, [this](const Json&) {
    if (kind.follow)
      kind.follow();
    else
      refreshWishServer();
  });
  my->session.on(EventName::PROCESS_ACTIVE, [this](const Json&) { refreshWishServer(); });
  refreshUI();
  refreshWishServer();
}

void AutoHelper::refreshWishServer(Fn then) {
  Request request(kind.query);
  request.wait(Wait::Quiet).refused([this](const Reply&) { my->info = {}; });   // it looks as before until it is drawn again
  if (then) request.ended([then = std::move(then)](bool) { then(); });
  ask(my->session, request, [this](const Reply& reply) {
    my->info = reply.el(2);
    refreshUI();
  });
}

void AutoHelper::enableAuto() {
  const auto changed = [this, wasOn = isOn()](const Reply&) {
    if (wasOn) return;
    if (isOn() && kind.follow) kind.follow();
    if (!isOn() && kind.idle) tell(Tell::Toast, runs(kind.idle));
  };
  Request request(kind.enable);
  if (kind.idle) request.refused(changed);
  ask(my->session, request, [this, changed](const Reply& reply) {
    my->info = reply.el(2);
    refreshUI();
    changed(reply);
  });
}

void AutoHelper::disableAuto() {
  Request request(kind.disable);
  if (kind.idle) request.tell(Tell::Silent);
  ask(my->session, request, [this](const Reply&) {
    my->info.set(kind.status, 0);
    refreshUI();
  });
}

void AutoHelper::refreshUI() const {
  const Widget& ui = my->ui;
  if (!ui) return;
  ui.show(getLeftCount() > 0);
  ui["lbl_state"].text(tr(isOn() ? kind.working : kind.resting));
  ui["lbl_num"].text(std::to_string(getLeftCount()));
  highlight(ui["img_1"], ButtonEffect::CIRCLE_GREEN, isOn());
  pulse(ui["lbl_num"], isOn());
}

void AutoHelper::addGuideHand() const {                    // below, for the bar lies above
  constexpr float kBelow = 64;
  showGuideHand(my->ui, Hand::Up, false, Point{my->ui.size().width / 2, -kBelow});
}
