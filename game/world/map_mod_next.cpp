// The map of the world: the land, what stands on it, and the player's ways around it.
#include "game/config/spot.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/uinfo.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"
#include "game/ui/side_column.h"
#include "game/world/ground.h"
#include "game/world/lands.h"
#include "game/world/view.h"
#include "game/world/world.h"

namespace {

std::vector<WorldPart::Make>& parts() {
  static std::vector<WorldPart::Make> all;
  return all;
}

class WorldScreen : public Dialog {
 public:
  WorldScreen() {
    goHome();
    ui["btn_collections"]["btn"].onTap([this] { goHome(); });
    ui["btn_search"]["btn"].onTap([] { openDialog("MapSearch"); });
    ui["btn_auto_atk"]["btn"].onTap([] { openDialog("AutoBattleWild"); });
    mapSide().stand(life, ui["side"]);
    drawState();
    listen();
    listenToTheHunt();
    for (const WorldPart::Make& make : parts()) Errors::guarded("MapModNext", [&] { make(ui, life); }, Errors::Harm::Slight);
  }
  Point centre() const { return view.centre(); }
  const Lands& lands() const { return standing; }

  void fetch(Fn then = {}) {
    if (!isOpen) {                                         // it will ask when it shows
      isOld = true;
      return;
    }
    isOld = false;
    const Point middle = asked = view.centre();
    std::vector<Spot> fields = Lands::around(middle);
    askLands(life, {.fields = fields, .view = Spot{static_cast<int>(middle.x), static_cast<int>(middle.y)}},
             [this, fields, then = std::move(then)](const std::vector<Land>& answer) {
               standing.take(fields, answer);
               ground.redraw();
               EventCenter::dispatchEvent(EventName::ON_MAP_UPDATED);
               if (then) then();
             });
  }

 private:
  void open(const Args&) override {
    isOpen = true;
    if (isOld) fetch();
  }
  void closed() override { isOpen = false; }
  void goHome() {
    const Spot home = Spot::of(Uinfo::getCastleId());
    view.jump({static_cast<float>(home.x), static_cast<float>(home.y)});
  }
  void moved() {
    constexpr float kReach = 3, kImperialReach = 4;        // fields, after which it asks again
    const Point now = view.centre();
    if (ground.show(now)) standing.show(now);
    EventCenter::dispatchEvent(EventName::MAP_MOVED);
    const Spot middle{static_cast<int>(std::ceil(now.x)), static_cast<int>(std::ceil(now.y))};
    const float reach = currentSeason().imperial && middle.area() == 12 ? kImperialReach : kReach;
    if (std::max(std::abs(now.x - asked.x), std::abs(now.y - asked.y)) > reach) fetch();
  }

  void listen() {
    using namespace EventName;
    life.on({POS_MAP, PROCESS_ACTIVE}, [this](const Json&) { fetch(); });
    life.on(NEW_CRSD, [this](const Json& castleId) {
      if (standing.at(Spot::of(castleId))) fetch();
    });
    life.on(INFO_CHANGED, [this](const Json& kind) {       // which bandits are too strong for him
      if (kind.text() == InfoType::WILD_WINS.name) standing.redraw();
    });
    life.on(NOW_UPD_YOUR_TASK, [this](const Json&) { standing.redraw(); });
  }

  void drawState() {                                       // whom he serves; in a season its name under his flag
    const StateLook state = stateLook(Uinfo::getUState());
    const Season season = currentSeason();
    ui["lbl_top_btn_name"].text(season.on ? BattleSeasonOperate::getSeasonName(season.number) : state.name);
    if (season.on) ui["img_season_flag"].picture(state.flag);
  }

  void listenToTheHunt() {
    constexpr int kLevel = 120;
    const auto showButton = [this](const Json& = {}) { ui["btn_auto_atk"].show(Uinfo::getPlayerLv() >= kLevel); };
    showButton();
    life.on(EventName::PLAYER_LV_UP, showButton);
    life.on(EventName::AUTO_ATK_WILD, [this](const Json& hunt) {
      ui["btn_auto_atk"]["lbl_name"].text(hunt["isInAtk"].flag() ? tr("剿寇中") : tr("剿寇"));
      redPoint(ui["btn_auto_atk"]["btn"], hunt["hasAward"].flag() ? kCall : 0);
    });
    ask(life, Request("getAutoBattleWild").wait(Wait::Quiet).tell(Tell::Silent), [](const Reply& reply) {
      const Json hunt = reply.el(2);
      EventCenter::dispatchEvent(EventName::AUTO_ATK_WILD,
                                 Json::map({{"hasAward", !hunt["award"].text().empty()}, {"isInAtk", hunt["open"].whole() == 1}}));
    });
  }

  Lands standing;
  Ground ground{ui["tmap_bg"], ui["castle"], [this](Spot spot) { return standing.at(spot) != nullptr; }};
  Point asked{};                                           // where the view was then
  bool isOpen = false, isOld = true;
  WorldView view{ui["background"], ui["touch"], {.moved = [this] { moved(); }, .touched = [] {}, .tapped = [](Point) {}}};
};

const DialogEntry<WorldScreen> entry{"MapModNext", {.layout = "MapModNext", .host = Host::Main}};
WorldScreen* made() { return static_cast<WorldScreen*>(hostOf(Host::Main).getDialogByName("MapModNext")); }      // shown or not

}  // namespace

WorldPart::WorldPart(Make make) { parts().push_back(std::move(make)); }

Widget World::plane() {
  const WorldScreen* const screen = made();
  return screen ? screen->root()["background"] : Widget();
}
Point World::centre() {
  const WorldScreen* const screen = made();
  return screen ? screen->centre() : Point{};
}
void World::refresh(Fn then) {
  if (WorldScreen* const screen = made()) screen->fetch(std::move(then));
}
const Land* World::landAt(Spot spot) {
  const WorldScreen* const screen = made();
  return screen ? screen->lands().at(spot) : nullptr;
}
std::vector<Land> World::lands() {
  std::vector<Land> all;
  if (const WorldScreen* const screen = made())
    for (const auto& [id, land] : screen->lands().all()) all.push_back(land);
  return all;
}
