/*
 * Draws the panel that tells where heroes are sent: name, coordinates and time of the target, its
 * picture, the player's castle and army, and the road between them. drawTarget() takes all of it
 * from a Target that the caller has filled, the path included; wayTo() computes such a path from
 * the player's castle. The road is made of the runs of that path, each as long as its share of the
 * fields.
 */
#include "game/march/target_panel.h"

#include "game/core/time_text.h"
#include "game/player/castle.h"
#include "game/player/lord.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/world/land_look.h"

namespace {

void drawRoad(const Widget& road, const MarchPath& path, bool withTimes) {
  const Size whole = road.size();
  constexpr float kRim = 4, kShortest = 64;                // where a time has room
  fillList(road, "march_road", path.runs, [=, all = path.fields](const Widget& piece, const MarchPath::Run& run) {
    // The lower bound of 1 avoids a division by zero on a path without fields. On a road 308 wide,
    // 300 are shared out: 3 fields of 10 get 90 and show their time, 2 of 10 get 60, which is
    // below kShortest, and stay without.
    const float share = static_cast<float>(run.fields) / static_cast<float>(std::max(1, all));
    const float length = (whole.width - 2 * kRim) * share;
    piece.size({length, whole.height - 2 * kRim + 2}).picture(run.isForeign ? "ui_hp/border/border_088.jpg" : "ui_hp/border/border_089.jpg");
    // Runs before the last may hold fractions of a second, so each is rounded up here; the times
    // on the pieces can add up to more than the total in the text.
    piece["lbl_len"].show(withTimes && length >= kShortest).text(timeText(static_cast<int64_t>(std::ceil(run.seconds)), TimeText::ShortClock));
  });
}

void drawOwn(const Widget& panel) {                        // his castle, and the army that leaves it
  const int state = Uinfo::getUState();
  panel["army"].picture(fmt::format("world/army-{}.png", stateLook(state).animation));
  panel["own"].picture(fmt::format("world/castle-5-{}.png", stateLook(state).animation));
}

}  // namespace

void drawTarget(const Widget& panel, const Target& target) {
  constexpr float kSize = 26;
  constexpr Color kLetters{214, 189, 138}, kName = kWhite, kTime = Colors::GREEN;
  const Spot spot = Spot::of(target.land.castleId());
  // Those who arrive at once get words in place of the time, and drawRoad() leaves the times off
  // its pieces for the same reason.
  const std::string time = target.atOnce ? tr("立即到达") : timeText(target.path.seconds, TimeText::ShortClock);
  const Runs text = runs("{1}|  坐标|[{2}.{3}]", {kName, kLetters, kName}, {quoted(target.name), spot.x, spot.y}, kSize) +
                    Runs{{.text = "\n", .size = kSize}} + runs("行军时间 |{1}", {kLetters, kTime}, {time}, kSize) + target.more;
  write(panel["pnl_bt_info"], text, kCentred);
  panel["img_bt_type"].picture(target.sign);
  panel["icon_end_line"].picture(target.end);
  drawLand(panel["bt_cst"], target.land);
  drawOwn(panel);
  drawRoad(panel["road"], target.path, !target.atOnce);
}

MarchPath wayTo(const Land& land) { return marchPath(Spot::of(Uinfo::getCastleId()), Spot::of(land.castleId()), land.type()); }
