// Over a town that a state holds: how far its goods are, and what can be taken there at once.
#include <map>

#include "engine/ui/layout.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/lord.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"
#include "game/wars/inner_castle.h"
#include "game/world/output.h"
#include "game/world/overlays.h"
#include "game/world/world.h"

namespace {

using namespace LandType;

constexpr const char* kSign = "levy";

struct State {
  Scope& session;
  std::map<int64_t, Scope> changes{};                      // by castle id: waits until there is more to take, before its goods are ready
  std::map<int64_t, int> refused{};                        // where the server tells nothing, as long as the same state holds it
};
SessionState<State> my;

// A capital yields in an imperial season alone, and then needs an owner; the other towns need a
// state that holds them. An absent owner counts as 0.
bool hasOutput(const Land& land) {
  const int type = land.type();
  if (type == CAPITAL || type == NEW_CAPITAL) return currentSeason().imperial && land.owner().value_or(0) > 0;
  return (type == TOWN || type == FAMOUS || type == NEW_FAMOUS) && land.state() > 0;
}

CastleOutput outputOf(const Land& land, int64_t now) { return outputAt(Towns::at(land.castleId()), land, currentSeason(), now); }

void openLevy(const Land& land) {
  // An unknown town is turned away first, since there is nothing to show yet, and one of another
  // state second. Goods that aren't on offer don't stop the dialog; they just add a toast.
  if (!Towns::at(land.castleId())) return tell(Tell::Window, runs("尚未获取据点信息,请稍后查看。"));
  if (land.state() != Uinfo::getUState())
    return tell(Tell::Window, runs("主公，此城池主人非我国人士，您需要发动一场战争，攻下城池后大伙儿才能享用此地产出的物资。"));
  openDialog("NwHarvest", land.row);
  if (!outputOf(land, getSvcTime()).isOffered) tell(Tell::Toast, runs("生产进行中,请耐心等待"));
}

std::optional<House> nextHarvest(const Land& land) {       // of the houses that his state has there, the first to yield something
  const InnerCastle castle(land);
  std::vector<House> houses = castle.isOwn() ? castle.houses() : std::vector<House>();
  // Houses without a due time have to go before the search, because it dereferences due() for each
  // one left. Of two that are due at the same time the first in houses() wins, which puts an outer
  // house before an inner one.
  std::erase_if(houses, [](const House& house) { return !house.due(); });
  const auto next = std::ranges::min_element(houses, {}, [](const House& house) { return *house.due(); });
  return next == houses.end() ? std::nullopt : std::optional(*next);
}

void drawHarvest(const Widget& sign, const Land& land, const std::optional<House>& next, int64_t now) {
  const Widget button = sign["btn_collect"];
  const bool isDue = next && next->isDue(now);
  button.show(isDue);
  if (!isDue) return;
  if (const Items goods = getRewardTable(next->rule()["produce"]); !goods.empty()) button["icon"].picture(getItemInfo(goods[0]).picture);
  // The house is captured as it is now; draw() binds the tap again whenever the town changes.
  button.onTap([id = land.castleId(), house = *next] { harvest(session(), id, house); });
}

bool isRefused(const Land& land) {
  const auto found = my->refused.find(land.castleId().whole());
  // The state is compared as well: a town refused under state 3 is asked about again once state 5
  // holds it.
  return found != my->refused.end() && found->second == land.state();
}
void fetch(const Land& land) {
  const auto refused = [land](const Reply& reply) {
    if (reply.el(1).whole() != 0) return;                  // not now; 0: never
    overlays::drop(kSign, land.castleId());
    if (isRefused(land)) return;                           // several may have asked
    // The refusal must be recorded after this test; the other way round, the message would never
    // be shown.
    my->refused[land.castleId().whole()] = land.state();
    tell(Tell::Window, {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()))});
  };
  ask(session(), Towns::question(land.castleId()).quiet().refused(refused));
}

// Redraws the whole sign from what is known, and can be called at any time: from the map, from
// TOWN_CHANGED and from its own countdowns. Without a sign or a stored town it does nothing.
void draw(const Land& land) {
  const Widget sign = overlays::find(kSign, land.castleId());
  if (!sign || !Towns::at(land.castleId())) return;
  const int64_t now = getSvcTime();                        // one for all: what isn't due yet is waited for, also when a second ends meanwhile
  const CastleOutput output = outputOf(land, now);
  const bool isFaster = !output.isSpecial && isHastened();
  sign["btn_call"].show();
  sign["btn_item"].show(output.isSpecial || output.isOffered);
  sign["btn_item"]["icon"].picture(output.isSpecial ? "item/2021.jpg" : "item/2033.jpg");
  sign["img_buff"].show(isFaster);
  highlight(sign["btn_call"], ButtonEffect::CIRCLE_ORANGE, isFaster);
  sign["lbl_time"].color(isFaster ? Colors::GOLD : kWhite);
  const std::optional<House> house = nextHarvest(land);
  drawHarvest(sign, land, house, now);
  Scope& changes = my->changes[land.castleId().whole()];
  // Ends the countdowns of the previous draw; otherwise every redraw would leave one more set
  // running.
  changes.end();
  // A time that has passed is already in this drawing, as isDue() takes in the present second.
  // With now 1000, offered 1300, end 2000 and a house due at 900, one countdown starts, to 1300.
  // An offer that isn't before the end is left to the main countdown.
  for (const int64_t time : {output.offered < output.end ? output.offered : 0, house ? *house->due() : 0})
    if (time > now) countdown(changes, {}, {.end = time}, [land] { draw(land); });
  if (output.isReady) {
    sign["time_bar"].percent(100);
    sign["lbl_time"].text(tr("生产完成"));
    return;
  }
  // When the time is up the sign is drawn with what is known, and then the server is asked for the
  // next round. The total makes the bar run over the whole production, not just over what is left
  // of it.
  countdown(session(), sign["lbl_time"], {.end = output.end, .bar = sign["time_bar"], .total = output.end - output.start}, [land] {
    draw(land);
    fetch(land);
  });
}

const LandPart entry{[](const Land& land) {
  if (!hasOutput(land) || isRefused(land)) return;
  const NodePtr node = layouts::make("map_nw_clt");
  const Widget sign(node);
  // The distance from the middle grows with the town: 0.7 for side 1, 1.5 for side 3.
  const float up = 0.3f + 0.4f * static_cast<float>(land.side());
  const Point middle = land.middle();
  // The sign must be among the overlays before draw() is called, because draw() finds it there by
  // castle id.
  overlays::put(kSign, land.castleId(), {{middle.x - up, middle.y + up}, overlays::Layer::Panels, 5}, node);
  layouts::setStyle(*sign["time_bar"].node(), land.state() == Uinfo::getUState() ? "bar-green" : "bar-red");
  for (const char* button : {"btn_call", "btn_item"}) sign[button].onTap([land] { openLevy(land); });
  sign["btn_call"].hide();                                 // until something is known
  draw(land);
  fetch(land);
}};

const Loads listening{Loads::WORLD, [] {
                        session().on(EventName::TOWN_CHANGED, [](const Json& town) {
                          // fetch() has no handler of its own for a good answer, so news reaches
                          // the sign through this event. A town that isn't on the loaded map has
                          // no land here and is passed over.
                          if (const Land* const land = World::landAt(Spot::of(town))) draw(*land);
                        });
                      }};

}  // namespace
