// Around the player's castle things wait to be found. The server says what; where they lie is up to the map.
#include "game/world/mystery_places.h"

#include <cmath>
#include <set>

#include "engine/animation.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/dice.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/gain.h"
#include "game/net/pushes.h"
#include "game/player/local_cache.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/world/areas.h"
#include "game/world/land_look.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/terrain.h"
#include "game/world/world.h"

namespace {

constexpr int kReach = 2;                                  // fields around the castle

struct Found {                                             // a place as the server lists it
  Json row{};
  int id() const { return row["pindex"].as<int>(); }
  bool isStarted() const { return row["is_collect"].whole() == 1; }
  bool isReady() const { return isStarted() && (row["need_ts"].whole() == 0 || row["end_ts"].whole() <= getSvcTime()); }
  int64_t changes() const { return row[isStarted() ? "end_ts" : "update_ts"].whole(); }
};

struct State {
  Scope& session;
  std::map<int, Spot> spots{};
  std::map<int, int64_t> hidden{};                         // taken ones, until they come back
  Deadline next{session, [] { EventCenter::dispatchEvent(EventName::MYS_PLACE_UPDATED); }};
};
SessionState<State> my;

Spot home() { return Spot::of(Uinfo::getCastleId()); }

// Fields where one can lie: empty ones, and in the centre of an imperial season those that his state holds.
std::map<int64_t, Land> grounds() {
  const bool inSeason = BattleSeasonOperate::isImperialCity() && home().isCentral();
  std::map<int64_t, Land> taken, all;
  for (const Land& land : World::lands())
    for (const Spot spot : land.fields()) taken.emplace(spot.castleId(), land);
  for (int x = -kReach; x <= kReach; ++x)
    for (int y = -kReach; y <= kReach; ++y) {
      const Spot spot{home().x + x, home().y + y};
      if (!spot.isInWorld() || spot.area() != home().area() || !terrain(spot).isFree()) continue;
      const auto here = taken.find(spot.castleId());
      const bool isOwn = here != taken.end() && here->second.type() == LandType::OPEN && here->second.owner() == Uinfo::getUState();
      if (inSeason ? isOwn : here == taken.end()) all.emplace(spot.castleId(), isOwn ? here->second : Land{});
    }
  return all;
}

bool isPassed(Spot spot) {                                 // by an army of his
  constexpr float kNear = 125;                             // points
  const auto passes = [spot](const March& march) {
    if (!march.leg) return false;
    const Point here = kPlane.toScreen(middleOf(spot)), from = kPlane.toScreen(middleOf(march.leg->from)) - here,
                way = kPlane.toScreen(middleOf(march.leg->to)) - here - from;
    const float part = -(from.x * way.x + from.y * way.y) / std::max(1.0f, way.x * way.x + way.y * way.y);
    const Point nearest = from + way * std::clamp(part, 0.0f, 1.0f);
    return std::hypot(nearest.x, nearest.y) < kNear;
  };
  return std::ranges::any_of(marches(), passes);
}

// First those where nothing hides a find, and it hides nothing. What stands reaches over the field above its own, and a little over those beside.
std::vector<Spot> roomiest(std::vector<Spot> free) {
  constexpr struct {
    Spot way;
    int harm;
  } kAround[] = {{{1, -1}, 5}, {{1, 0}, 3}, {{0, -1}, 3}, {{-1, 0}, 2}, {{0, 1}, 2}, {{-1, 1}, 1}};
  constexpr int kPassed = 4, kHome = 2, kAside = 1;        // kAside: small windows don't show it with the castle
  std::set<int64_t> standing;
  for (const Land& land : World::lands())
    if (land.kind().group != LandKind::Group::Open)
      for (const Spot spot : land.fields()) standing.insert(spot.castleId());
  for (const auto& [id, spot] : my->spots) standing.insert(spot.castleId());
  const auto harm = [&](Spot spot) {
    const Spot away{spot.x - home().x, spot.y - home().y};
    int sum = (isPassed(spot) ? kPassed : 0) + (spot.ringTo(home()) == 1 ? kHome : 0) + (std::abs(away.x + away.y) > 2 ? kAside : 0);
    for (const auto& [way, less] : kAround)
      if (standing.contains((spot + way).castleId())) sum += less;
    return sum;
  };
  std::vector<Spot> all;
  while (!free.empty()) {
    const auto next = std::ranges::min_element(free, {}, harm);
    standing.insert(next->castleId());
    all.push_back(*next);
    free.erase(next);
  }
  return all;
}

Land landOf(const Found& place, Spot spot, const Land& below) {
  Land land{place.row};
  land.row.remove("svc_ts");                               // new with each answer, though nothing has changed
  for (const auto& [field, value] : {std::pair{"pos_x", Json(spot.x)}, {"pos_y", spot.y}, {"castle_id", spot.castleId()}, {"ready", place.isReady()}})
    land.row.set(field, value);
  for (const char* field : {"state_owner", "atk_state"})
    if (below.row[field]) land.row.set(field, below.row[field]);
  return land;
}

void show(const Json& rows) {
  if (World::lands().empty()) return;                      // once it is known what stands around
  const int64_t now = getSvcTime();
  const std::map<int64_t, Land> free = grounds();
  std::vector<Found> places;
  for (const Json& row : rows)
    if (my->hidden[Found{row}.id()] <= now) places.push_back({row});
  std::vector<int> ids;
  for (const Found& place : places) ids.push_back(place.id());
  std::vector<Spot> spots;
  for (const auto& [id, below] : free) spots.push_back(Spot::of(id));
  shuffle(spots);
  my->spots = settle(ids, roomiest(std::move(spots)), my->spots);

  constexpr int kAtOnce = 2;                               // then the others have to wait
  const bool isBusy = std::ranges::count_if(places, &Found::isStarted) >= kAtOnce;
  std::vector<Land> all;
  for (const Found& place : places) {
    const auto spot = my->spots.find(place.id());
    if (spot == my->spots.end()) continue;
    Land& land = all.emplace_back(landOf(place, spot->second, free.at(spot->second.castleId())));
    land.row.set("waits", isBusy && !place.isStarted());
  }
  World::cover(all);
}

void awaitChange(const Json& rows) {
  const int64_t now = getSvcTime();
  int64_t next = rows.size() > 0 ? 0 : Time::nextMidnight(now);
  const auto add = [&next](int64_t time) { next = next == 0 ? time : std::min(next, time); };
  for (const Json& row : rows)
    if (const Found place{row}; !place.isReady()) add(place.changes());
  for (const auto& [id, until] : my->hidden)
    if (until > now) add(until);
  my->next.due(next);
}

void refresh() {
  constexpr int kNear = 4;                                 // fields from the view
  const Point view = World::centre();
  const double away = std::max(std::abs(view.x - home().x), std::abs(view.y - home().y));
  if (GameUI::getCurUIName() != "MapModNext" || away > kNear) return;
  LocalCache::safeGet(my->session, Cache::MAP_COLLECT, [](const Reply& reply) {
    if (reply.el(1).whole() != 1) return LocalCache::setDirty(Cache::MAP_COLLECT);
    awaitChange(reply.el(2));
    show(reply.el(2));
  });
}

const Loads listening{Loads::WORLD, [] {
                        my->session.on({EventName::ON_MAP_UPDATED, EventName::GAMEUI_SWITCH}, [](const Json&) { refresh(); });
                        my->session.on(EventName::MYS_PLACE_UPDATED, [](const Json&) {
                          LocalCache::setDirty(Cache::MAP_COLLECT);
                          refresh();
                        });
                        my->session.on(EventName::QUICKEN_ITEM_UPDATE, [](const Json& work) {        // somebody has helped in the city
                          constexpr int kBuilding = 1, kRecruiting = 2;
                          if (work.whole() == kBuilding) refetch(my->session, {InfoType::BUILDING_TEAM});
                          if (work.whole() == kRecruiting) refetch(my->session, {InfoType::PRODUCE_TEAM});
                        });
                      }};

// ---- What hangs on it

const LandPart sign{[](const Land& land) {
  if (land.kind().group != LandKind::Group::Mystery) return;
  const Found place{land.row};
  const Items yields = getRewardTable(land.row["output"]);
  if (placeConfig(land)["name_type"].whole() == 1 && !yields.empty())
    overlays::find("name", land.castleId())["icon"].picture(getItemIcon(yields.front().id)).show();
  if (land.row["waits"].flag()) greyTree(*overlays::find("look", land.castleId()).node());
  if (land.row["ready"].flag()) {
    const AnimationPtr sparkle = Animation::of("can_be_recycled");
    sparkle->setAnchor({0.5f, 0.4f});
    sparkle->play();
    overlays::put("ready", land.castleId(), {land.middle(), overlays::Layer::Names, 1}, sparkle);
  } else if (place.isStarted()) {
    const NodePtr bar = layouts::make("place_bar");
    const Widget parts(bar);
    overlays::put("gathering", land.castleId(), {land.middle(), overlays::Layer::Names, 1}, bar);
    countdown(my->session, parts["lbl_time"],
              {.end = land.row["end_ts"].whole(), .style = TimeText::MinuteSecond, .bar = parts["pb"], .total = land.row["need_ts"].whole()});
  }
}};

// ---- The window about one

void gather(int id, const Json& place) {                   // what is ready
  const auto tellAll = [](const Reply& reply) {
    constexpr int kRecruiting = 56, kBuilding = 57;
    for (const Item& item : getRewardTable(reply.el(2)))
      tell(Tell::Toast, item.id == kRecruiting ? runs("募兵加速完成")
                        : item.id == kBuilding ? runs("建造加速完成")
                                               : runs("获得：{1}*{2}", {}, {getItemInfo(item).name, std::max<int64_t>(1, item.count)}));
  };
  const auto hide = [id, delay = placeConfig({place})["delay"].whole()](const Reply&) { my->hidden[id] = getSvcTime() + delay; };
  const auto ended = [](bool) { EventCenter::dispatchEvent(EventName::MYS_PLACE_UPDATED); };
  ask(my->session, Request("gainUserMapResCollect", id).wait(Wait::Box).once().store(gained(2, Show::None)).store(hide).ended(ended), tellAll);
}

class MysPlace : public Dialog {
 public:
  MysPlace() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_collect"].onTap([this] { begin(); });
  }

 private:
  void open(const Args& given) override {
    place = {given.el(1)};
    if (place.row["ready"].flag()) {
      close();
      return gather(Found{place.row}.id(), place.row);
    }
    refresh();
  }

  void refresh() override {
    const Json config = placeConfig(place);
    const Items output = getRewardTable(place.row["output"]), cost = getRewardTable(place.row["cost"]);
    const bool isResource = config["name_type"].whole() == 1 && !output.empty(), isStarted = Found{place.row}.isStarted();
    drawLand(ui["place"], place);
    ui["lbl_title"].text(tr("采集{1}", {config["name"]}));
    ui["lbl_name"].text(config["name"].text());
    ui["lbl_desc"].text(isResource ? tr("获得{1}{2}", {getItemInfo(output.front()).name, output.front().count}) : config["desc"].text());
    ui["pnl_price"].show(!cost.empty());
    if (!cost.empty()) drawPrice(ui, cost.front());
    ui["btn_collect"].text(cost.empty() ? tr("采集") : "").enable(!isStarted).grey(firstShort(cost).has_value());
  }

  void begin() {
    const Items cost = getRewardTable(place.row["cost"]);
    if (firstShort(cost)) return tell(Tell::Toast, runs("所需资源不足"));
    const auto ended = [](bool) { EventCenter::dispatchEvent(EventName::MYS_PLACE_UPDATED); };
    ask(life, Request("doUserMapResCollect", Found{place.row}.id()).wait(Wait::Box).once().store(spent(2)).ended(ended));
    close();
  }

  Land place{};
};
const Json kSample =
    Json::map({{"pindex", 1}, {"land_type", 501}, {"resid", 1}, {"output", "1|50000"}, {"cost", "3|8000"}, {"update_ts", 4000000000}});
const DialogEntry<MysPlace> entry{"MysPlace", {.layout = "MysPlace", .sample = {kSample}}};

}  // namespace

std::map<int, Spot> settle(const std::vector<int>& places, const std::vector<Spot>& free, const std::map<int, Spot>& before) {
  std::map<int, Spot> all;
  const auto isFree = [&](Spot spot) {
    return std::ranges::count(free, spot) && std::ranges::none_of(all, [spot](const auto& place) { return place.second == spot; });
  };
  for (const int id : places)
    if (const auto old = before.find(id); old != before.end() && isFree(old->second)) all.insert(*old);
  for (const int id : places)
    if (const auto next = std::ranges::find_if(free, isFree); !all.contains(id) && next != free.end()) all.emplace(id, *next);
  return all;
}
