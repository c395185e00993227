/*
 * Lets him pay a resource for a bale and books the reward it brings. fetch() has to be answered
 * before a choice is drawn, since draw() reads made and steps from its reply. choose() keeps the
 * picked packet, pack() sends it, and the reply replaces made so that the next bale comes up. The
 * panel shows either the packets or the one offer, and reset() leads back to the packets.
 */
#include "game/buildings/bowl_bales.h"

#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/flow.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/refetch.h"
#include "game/ui/actions.h"
#include "game/ui/fly_in.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

struct Packet {
  const char *name, *field, *picture;                      // field: in the records of the server
  int resource;
};
constexpr Packet kPackets[] = {
    {"money", "coin", "look/bale-silver.png", SILVER}, {"wood", "wood", "look/bale-wood.png", WOOD}, {"corn", "food", "look/bale-food.png", FOOD}};
constexpr int64_t kMost = 5;                               // bales of each

}  // namespace

BowlBales::BowlBales(Widget dialog, Scope& opening) : ui(std::move(dialog)), shown(opening) {
  // The widget names are built from the table, such as pnl_pmoney for the first packet, so a name
  // there can't change without the layout.
  for (int packet = 0; packet < std::ssize(kPackets); ++packet)
    ui[fmt::format("pnl_p{}", kPackets[packet].name)].onTap([this, packet] { choose(packet); });
  ui["img_res1"].onTap([this] { reset(); });
  ui["btn_packet1"].onTap([this] { pack(); });
}

void BowlBales::reset() {
  ui["packets"].show();
  ui["pnl_packet1"].hide();
}

void BowlBales::fetch(Fn then) {
  ask(shown, Request("getBaleInfo").tell(Tell::Toast), [this, then = std::move(then)](const Reply& reply) {
    made = reply.el(2);
    steps = reply.el(3);
    reset();
    then();
  });
}

// The bale flies to its place in the offer, which appears line by line.
void BowlBales::choose(int packet) {
  constexpr double kFlight = 0.3, kLine = 0.2;
  constexpr float kSmaller = 0.86f;
  chosen = packet;
  draw();
  ui["pnl_packet1"].show();
  fly(ui[fmt::format("bale_{}", kPackets[packet].name)], ui["img_res1"], kFlight, kSmaller, [] {});
  ui["packets"].hide();
  Actions::listFadeInItem(ui["pnl_packet1"], kLine, kLine);
}

void BowlBales::draw() const {
  const Packet& packet = kPackets[chosen];
  // Steps count from 1, and the next bale is one more than those made: after 2 it is step 3. After
  // all 5 it stays at step 5 instead of running past the end.
  const Json step = steps.el(std::min(made[packet.field].whole() + 1, kMost));
  const Items cost{{packet.resource, step["bale_number"].whole()}}, reward = getRewardTable(step[packet.field]);
  const Color color = firstShort(cost) ? Colors::RED : DarkWindowTxtColor::GREEN;
  ui["lbl_res_name"].text(ConfigData::getItemName(packet.resource));
  ui["img_res1"].picture(packet.picture);
  write(ui["pnl_detail"],
        Runs{RTE(tr("打包:"), 29, DarkWindowTxtColor::BLUE)} +
            costRuns(cost, {.icon = true, .size = 29, .need = color, .tooFew = DarkWindowTxtColor::GREEN}),
        kLeft);
  ui["lbl_gold_num"].text(step["gold"].text());
  if (reward.empty()) return;
  const ItemView view = getItemInfo(reward.front());
  drawItem(ui["pnl_frame1"], reward.front(), {.count = false});
  ui["lbl_res_name1"].text(view.name);
  ui["lbl_res_num_packet"].text(fmt::format("X{}", view.count));
}

void BowlBales::pack() {
  constexpr double kFlight = 0.6;
  const Packet& packet = kPackets[chosen];
  // Holds a copy of the steps and a reference into the constant table, and nothing of this tab, so
  // the booking doesn't depend on the tab's fields.
  const auto book = [&packet, steps = steps](const Reply& reply) {
    const int64_t number = reply.el(3)[packet.field].whole();              // of the bale that he has made
    // The reply already counts the new bale, so its number is the step that was paid for, without
    // the + 1 of draw().
    reduceItems({{packet.resource, steps.el(number)["bale_number"].whole()}});
    addItems(getRewardTable(reply.el(2)), Show::News);
    refetch(session(), {InfoType::PLAYER});                // it may have cost gold
  };
  ask(shown, Request("doBale", packet.resource).tell(Tell::Toast).store(book), [this](const Reply& reply) {
    // The count changes at once, but the offer is redrawn after the flight, so the old reward
    // stays in view while its copy flies.
    made = reply.el(3);
    fly(ui["pnl_frame1"], ui["pnl_pos"], kFlight, 1, [this, reward = reply.el(2)] {
      openDialog("when_getNewToys", reward);
      draw();
    });
  });
}

void BowlBales::fly(const Widget& what, const Widget& to, double seconds, float scale, const Fn& then) const {
  const Step flight = [&](const Fn& done) {
    // The caller's part runs before done(), which tells play() that the step is over.
    flyCopy(shown, ui, what, to, seconds, scale, [then, done] {
      then();
      done();
    });
  };
  play(shown, {flight}, [hold = holdTouches()] {});        // no touches meanwhile
}
