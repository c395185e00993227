// The small map in the corner: what lies around the view, drawn from the whole area. It says so when the view comes into another one.
#include <map>

#include "engine/action.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/world/areas.h"
#include "game/world/map_lessons.h"
#include "game/world/projection.h"
#include "game/world/regions.h"
#include "game/world/relief.h"
#include "game/world/world.h"

namespace {

constexpr Projection kNear{.stepX = 6.36, .stepY = 3.18};  // the whole world lies on its plane, which moves
constexpr int kNowhere = -1;

struct Mark {
  std::string picture;
  float scale = 0.4f;
  int order = 0;                                           // the player's own castle lies above the others
};

bool isOwn(const Land& land) { return land.spot() == Spot::of(Uinfo::getCastleId()); }

Mark castleMark(const Land& land) {
  if (land.type() == LandType::GOAL) return {"ui_1334/icon/icon_76.png"};
  if (isOwn(land)) return {fmt::format("icon_77_{:02}.png", std::max(1, holderOf(land))), 0.5f, 1};
  return {fmt::format("point_{}.png", holderOf(land))};
}

Mark townMark(const Land& land, bool isSeat) {
  constexpr const char* kTowns[] = {"mapimg_21.png", "mapimg_15.png", "mapimg_17.png", "mapimg_19.png"};
  constexpr int kGreat = 29, kLarge = 9;
  const int level = land.ownLevel();
  const bool isGreat = land.kind().tap == LandKind::Tap::Capital || (level >= kGreat && !isSeat);
  return {kTowns[holderOf(land)], isGreat ? 0.6f : isSeat || level >= kLarge ? 0.5f : 0.36f};
}

class SmallMap {
 public:
  SmallMap(const Widget& screen, Scope& itsLife)
      : life(itsLife), window(screen["area_map_view"]), plane(screen["map_anchor"]), title(screen["label_area_name"]) {
    const NodePtr plate = layouts::make("area_name");
    screen.add(plate);
    banner = Widget(plate);
    screen["btn_open_map"].onTap([] { explainFirst(MapLesson::AreaMap, [] { openDialog("DetailAreaMap", World::centre().x, World::centre().y); }); });
    life.after(0, [this] { follow(); });                   // its ground is painted before he comes
    life.on({EventName::MAP_MOVED, EventName::GAMEUI_SWITCH, EventName::GAME_UI_VISIBLE_CHANGED}, [this](const Json&) { follow(); });
    life.on({EventName::AREA_MAP, EventName::CASTLE_MOVED, EventName::MAP_CLOSE}, [this](const Json&) {
      isOld = true;
      follow();
    });
    life.on(EventName::CPT_CITY_AREA, [this](const Json&) { askTowns(Spot::kCentre); });
  }

 private:
  void follow() {
    const Size size = window.size();
    const Point middle{size.width / 2, size.height / 2};
    plane.place(middle - kNear.toScreen(World::centre()));
    showGround(middle);
    if (!window.node()->shownInScene()) return;
    if ((isOld || Areas::at(World::centre()) != area) && !std::exchange(isWaiting, true))
      life.after(0, [this] {                               // who has come to the map to jump somewhere is there by then
        isWaiting = false;
        fetch();
      });
  }

  void showGround(Point half) {                            // of all areas that come into sight
    std::map<int, NodePtr> before = std::exchange(grounds, {});
    const float reach = kNear.along(half).y;               // fields, both ways
    for (const Point way : {Point{-1, -1}, {-1, 1}, {1, -1}, {1, 1}}) {
      const Point corner = World::centre() + way * reach;
      if (std::min(corner.x, corner.y) <= 0 || std::max(corner.x, corner.y) > 500) continue;
      const int there = Areas::at(corner);
      NodePtr& ground = grounds[there];
      if (!ground) ground = before[there];
      if (!ground) {
        ground = reliefOf(there, kNear);
        ground->setOrder(-1);
        plane.add(ground);
      }
      before.erase(there);
    }
    for (const auto& [there, ground] : before) ground->remove();
  }

  void fetch() {
    const int before = std::exchange(area, Areas::at(World::centre()));
    isOld = false;
    askCastles(before != area);
    askTowns(area);
  }

  void askCastles(bool isNews) {
    ask(life, landsOf(area, LandType::CASTLE).ended(nameUnlessOpen()), [this, asked = area, isNews](const Reply& reply) {
      if (asked != area) return;                           // the view has gone on
      const AreaLands found = readArea(reply);
      draw("player_map", found, [](const Land& land) { return castleMark(land); });
      if (isNews && found.area != kNowhere) tellName(found);
    });
  }
  void askTowns(int asked) {
    ask(life, townsOf(asked).ended(nameUnlessOpen()), [this, asked](const Reply& reply) {
      const AreaLands found = readArea(reply);
      if (asked == Spot::kCentre) keepRegions(found.lands);
      if (asked == area) draw("area_map", found, [&found](const Land& land) { return townMark(land, found.isSeat(land)); });
    });
  }

  void draw(const char* layer, const AreaLands& found, const std::function<Mark(const Land&)>& markOf) {
    title.text(found.area == kNowhere ? "-" : Areas::name(found.area));
    plane[layer].clear();
    for (const Land& land : found.lands) {
      const Mark mark = markOf(land);
      const auto image = make<Image>(mark.picture);
      image->setAnchor({0.5f, 0.5f});
      image->setScale(mark.scale);
      image->setOrder(mark.order);
      image->setPosition(kNear.toScreen(land.middle()));
      plane[layer].add(image);
    }
  }

  std::function<void(bool ok)> nameUnlessOpen() {
    return [this](bool ok) {
      if (!ok) title.text(tr("当前区域未开放"));
    };
  }

  void tellName(const AreaLands& found) {
    const Color color = STATE_CLR_DARK[found.holder];
    banner["name"].text(Areas::name(found.area)).color(color);
    banner["state"].text(tr("{1}领土", {stateLook(found.holder).name})).color(color);
    banner.node()->stopActions();
    banner.node()->setOpacity(0);
    banner.node()->run(sequence(fadeIn(1), wait(1), fadeOut(1)));
  }

  Scope& life;
  Widget window, plane, title, banner;
  std::map<int, NodePtr> grounds{};
  int area = Spot::of(Uinfo::getCastleId()).area();        // where the view begins
  bool isOld = true, isWaiting = false;
};

const WorldPart entry{[](const Widget& screen, Scope& life) { life.keep(std::make_unique<SmallMap>(screen, life)); }};

}  // namespace
