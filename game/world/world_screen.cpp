// The map of the world: the land, what stands on it, and the player's ways around it.
#include "engine/log.h"
#include "game/bars/main_btn_bar.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/castle.h"
#include "game/player/info_type.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/captions.h"
#include "game/ui/chat_text.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"
#include "game/world/areas.h"
#include "game/world/holdings.h"
#include "game/world/land_question.h"
#include "game/world/lands.h"
#include "game/world/landscape.h"
#include "game/world/projection.h"
#include "game/world/selection.h"
#include "game/world/view.h"
#include "game/world/world.h"

namespace {

constexpr const char* kName = "MapModNext";

std::vector<WorldPart::Make>& parts() {
  static std::vector<WorldPart::Make> all;
  return all;
}

Spot home() { return Spot::of(Uinfo::getCastleId()); }

class WorldScreen : public Dialog {
 public:
  WorldScreen() {
    listen();
    view.jump(middleOf(home()));
    ui["btn_collections"]["btn"].onTap([] { World::jump(home()); });
    ui["btn_search"]["btn"].onTap([] { openDialog("MapSearch"); });
    ui["tmap_soil"].add(fieldBorders());
    ui["tmap_castle"].add(areaBorders());
    keepReadable(ui["background"], {ui["effect"], ui["touch_widget"]}, [this] { return cities(); });
    mapSide().stand(life, ui["side"], "map_event", ui["btn_fold"]);
    for (const WorldPart::Make& make : parts()) Errors::guarded(kName, [&] { make(ui, life); }, Errors::Harm::Slight);
  }

  WorldView& camera() { return view; }
  const Lands& lands() const { return standing; }
  Selection& selection() { return chosen; }
  Landscape& land() { return landscape; }

  void jump(Spot to, Fn then, World::Opens opens) {
    // First, for a place outside may count as one of an open area.
    if (!to.isInWorld()) return tell(Tell::Window, runs("坐标超出搜索范围"));
    if (!Areas::isOpen(to.area())) return tell(Tell::Window, runs("{1}尚未开放", {}, {Areas::name(to.area())}));
    chosen.clear();
    asked = middleOf(to);                                  // the question below is the only one
    view.jump(asked);
    hasTouched = false;
    fetch([this, jump = ++jumps, to, then = std::move(then), opens] {
      if (jump != jumps) return;
      if (then) then();
      if (!hasTouched && !chosen) chosen.choose(to, opens);
    });
  }

  void cover(LandMap places) {
    standing.cover(std::move(places));
    holdings.show(standing.inSight());
    landscape.redraw();
  }

  void fetch(Fn ended = {}) {                              // ended: also after a failure
    if (!isOpen) {                                         // it will ask when it shows
      isOld = true;
      return;
    }
    isOld = false;
    asked = view.centre();
    std::vector<Spot> fields = Lands::around(asked);
    const auto end = [this, ended = std::move(ended)](bool ok) {
      if (!ok) isOld = true;
      if (ended) ended();
    };
    askLands(life, {.fields = fields, .view = Spot{static_cast<int>(asked.x), static_cast<int>(asked.y)}, .ended = end},
             [this, fields](const std::vector<Land>& answer) {
               standing.take(fields, answer);
               holdings.show(standing.inSight());
               landscape.redraw();
               chosen.renew();
               EventCenter::dispatchEvent(EventName::ON_MAP_UPDATED);
             });
  }

 private:
  void open(const Args&) override {
    isOpen = true;
    drawState();
    shown.after(0, [this] {                                // who has opened it to jump somewhere asks by himself
      if (isOld) fetch();
    });
    shown.after(1, [] {
      constexpr int kGuided = 16;                          // level
      Memo seen{"guide_world", Keep::Run};
      if (Uinfo::getPlayerLv() != kGuided || seen.flag()) return;
      seen.set();
      EventCenter::dispatchEvent(EventName::GUIDE_WORLD);
    });
  }
  void closed() override {
    isOpen = false;
    chosen.clear();
  }

  void moved() {
    constexpr float kReach = 3, kImperialReach = 4;        // fields, after which it asks again
    const Point now = view.centre();
    if (landscape.show(now)) {
      standing.show(now);
      holdings.show(standing.inSight());
    }
    const Spot middle{static_cast<int>(std::ceil(now.x)), static_cast<int>(std::ceil(now.y))};
    const float reach = currentSeason().imperial && middle.isCentral() ? kImperialReach : kReach;
    if (std::max(std::abs(now.x - asked.x), std::abs(now.y - asked.y)) > reach) fetch();
  }

  void touched() {
    hasTouched = true;
    dismisses = DialogList::shown("CastleInfoWindow");
    chosen.clear();
  }

  void tapped(Point place) {                               // what lies beyond the border of the area can only be looked at
    const Point now = view.centre();
    const auto isInside = [](float at, float from) { return std::abs(at - areaMiddle(from)) <= 49.5f; };
    const Point field{std::floor(place.x + 0.5f), std::floor(place.y + 0.5f)};
    if (!dismisses && isInside(field.x, now.x) && isInside(field.y, now.y))
      chosen.choose({static_cast<int>(field.x), static_cast<int>(field.y)}, World::Opens::Everything);
  }

  void listen() {
    using namespace EventName;
    life.on(MAP_MOVED, [this](const Json&) { moved(); });
    life.on({POS_MAP, PROCESS_ACTIVE}, [this](const Json&) { fetch(); });
    life.on({WORLD_MAP_STEP_UPDATE, SEASON_KNOWN}, [this](const Json&) {     // a season may have begun, or be over
      drawState();
      fetch();
    });
    life.on(AREA_MAP, [this](const Json&) { isOld = isOld || !isOpen; });   // while it shows, only the small map is told of it
    life.on(NEW_CRSD, [this](const Json& castleId) {
      if (standing.at(Spot::of(castleId))) fetch();
    });
    life.on(MAP_CLOSE, [this](const Json&) { whenReleased(life, [this] { castleMoved(); }); });
    life.on(INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::WILD_WINS.name) standing.redraw({LandType::BANDITS});     // which are too strong for him
      if (kind.text() == InfoType::ACTIVITY.name) standing.redraw({LandType::CAPITAL, LandType::NEW_CAPITAL});   // in an unrest it burns
    });
    life.on(ON_TASK_UPDATED, [this](const Json&) {         // which he is to defeat, or to gather at
      using namespace LandType;
      standing.redraw({BANDITS, SILVER_MINE, WOODLAND, FARMLAND, IRON_MINE, GOLD_MINE, OLD_SILVER, OLD_WOOD, OLD_IRON});
    });
    life.on(CASTLE_DRESSED, [this](const Json&) {          // which is seen once the window has gone
      if (isOpen) World::jump(home());
    });
    life.on(GENERAL_GONE, [this](const Json&) {
      whenReleased(life, [] {
        for (const char* dialog : {"HeroWash", "HeroStore", "HeroModNext"}) DialogManager.closeDialogByName(dialog);
      });
    });
  }

  void castleMoved() {                                     // by the server
    if (!isOpen)
      return yesno(life, {.text = runs("报告主公,您的城池发生了变迁,是否前往查看?"), .yes = "前往", .no = "关闭"}, [] { World::visit(home()); });
    DialogManager.closeAllDialog();
    World::jump(home());
    tell(Tell::Window, runs("报告主公,您的城池发生了变迁!"));
  }

  std::vector<Rect> cities() const {                       // their walls and roofs, above their own names
    constexpr float kWide = 120, kHigh = 110;
    std::vector<Rect> all;
    for (const auto& [id, land] : standing.inSight()) {
      if (!land.kind().isCity()) continue;
      const Point foot = kPlane.toScreen(land.middle());
      const auto side = static_cast<float>(land.side());
      all.push_back({foot.x - kWide / 2 * side, foot.y, kWide * side, kHigh * side});
    }
    return all;
  }

  void drawState() {                                       // whom he serves; in a season its name under his flag
    const StateLook state = stateLook(Uinfo::getUState());
    const Season season = currentSeason();
    ui["lbl_top_btn_name"].text(season.on ? BattleSeasonOperate::getSeasonName(season.number) : state.name);
    ui["img_season_flag"].picture(state.flag);
  }

  Lands standing;
  Landscape landscape{ui["tmap_bg"], ui["tmap_water"], ui["castle"], [this](Spot spot) {
                        const Land* const land = standing.at(spot);
                        return land && land->kind().group != LandKind::Group::Open;
                      }};
  Holdings holdings{ui["tmap_castle"]};
  Point asked{};                                           // where the view was then
  bool isOpen = false, isOld = true;
  bool dismisses = false;                                  // this touch has closed the window around a land, and no more
  int jumps = 0;                                           // the latest one counts
  bool hasTouched = false;                                 // the map since then: what he has chosen himself stays
  WorldView view{ui["background"],
                 ui["touch"],
                 {.moved = [] { EventCenter::dispatchEvent(EventName::MAP_MOVED); },
                  .touched = [this] { touched(); },
                  .tapped = [this](Point at) { tapped(at); }}};
  Selection chosen{standing, view};
};

const DialogEntry<WorldScreen> entry{kName, {.layout = "MapModNext", .host = Host::Main}};
WorldScreen* made() { return static_cast<WorldScreen*>(hostOf(Host::Main).getDialogByName(kName)); }   // shown or not

const Loads links{Loads::WORLD, [] {
                    placeLinks().visit = [](int x, int y, bool openCastle) {
                      World::visit({x, y}, {}, openCastle ? World::Opens::Castles : World::Opens::Nothing);
                    };
                  }};

}  // namespace

WorldPart::WorldPart(Make make) { parts().push_back(std::move(make)); }

Widget World::plane() { return made() ? made()->root()["background"] : Widget(); }
Point World::centre() { return made() ? made()->camera().centre() : Point{}; }
void World::refresh(Fn then) {
  if (made()) made()->fetch(std::move(then));
}
const Land* World::landAt(Spot spot) { return made() ? made()->lands().at(spot) : nullptr; }
std::vector<Land> World::lands() {
  std::vector<Land> all;
  if (made())
    for (const auto& [id, land] : made()->lands().all()) all.push_back(land);
  return all;
}

void World::cover(const std::vector<Land>& places) {
  LandMap all;
  for (const Land& place : places) all.emplace(place.spot().castleId(), place);
  if (made()) made()->cover(std::move(all));
}

void World::wear(int season) {
  if (made()) made()->land().wear(season);
}
void World::choose(Spot spot, Opens opens) {
  if (made()) made()->selection().choose(spot, opens);
}
void World::forgetChoice() {
  if (made()) made()->selection().clear();
}
void World::jump(Spot spot, Fn then, Opens opens) {
  if (made()) made()->jump(spot, std::move(then), opens);
}
void World::visit(Spot spot, Fn then, Opens opens) {
  if (!MainBtnBar::checkFuncOpen("world")) return;         // a link in the chat may be early
  DialogManager.closeAllDialog();
  GameUI::fadeTo(kName, [spot, then = std::move(then), opens] { jump(spot, then, opens); });
}
