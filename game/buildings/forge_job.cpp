/*
 * Follows the work on one anvil, picked by the production type, and draws it into the screen that
 * owns the ForgeJob. open() forgets the old answer, listens for the end of the work and fetches;
 * each answer refills the list of hires and the talent bar, and then informs the screen through
 * its hands. draw() combines two sources: ProduceTeam for the piece and its time, and the last
 * answer for the smith's help. drawNeed() stands apart and fills one cell of a cost list.
 */
#include "game/buildings/forge_job.h"

#include "game/city/plot_parts.h"
#include "game/city/produce_team.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/gear.h"
#include "game/player/player_events.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"

namespace {

// The string_view makes this a comparison of text, not of pointers.
bool recasts(std::string_view type) { return type == ProduceType::EQUIPRECAST; }

Gear pieceOf(const Json& job) {                            // that is forged after a model, or recast
  if (job["equip"]) return {job["equip"]};
  const Json model = rows::find(ConfigData::rows("equipModel"), "model_id", job["modelid"].whole());
  return {ConfigData::find("equip", Gear{model}.make())};
}

Runs valuesOf(const Gear& gear, bool isRecast) {
  constexpr float kSize = 27;
  constexpr Color kGreen = DarkWindowTxtColor::GREEN;
  if (!isRecast) return {RTE(ConfigData::getEquipPropStr(gear.row), kSize, kGreen)};
  // The line shows the value before and after: a piece with e_recast 2 gives its text for 2, the
  // arrow, and the text for 3.
  Gear next = gear;
  next.row.set("e_recast", gear.recast() + 1);
  return {RTE(recastText(gear), kSize, DarkWindowTxtColor::CUSTOM), RTE("  >  ", kSize, DarkWindowTxtColor::GOLD),
          RTE(recastText(next), kSize, kGreen)};
}

}  // namespace

ForgeJob::ForgeJob(const Widget& itsUi, Scope& itsShown, const char* itsType, Hands itsHands)
    : ui(itsUi), shown(itsShown), type(itsType), hands(std::move(itsHands)), talents(itsUi, itsShown, recasts(itsType) ? 4 : 1) {
  ui["btn_quick"].onTap([this] { ProduceTeam::quickProduce(type); });
  // Fetches again afterwards, because draw() learns only from talent_id in the answer that the
  // smith has helped.
  ui["btn_iron_free"].onTap(
      [this] { ProduceTeam::quickProduce(type, ProduceTeam::SpeedUp::Talent, shown.guard([this](const Reply&) { fetch(); })); });
}

void ForgeJob::open() {
  // Until the new answer arrives, hasSmith() is thus false and no earlier helper is remembered.
  job = {};
  hires.clear();
  talents.open();
  // The event isn't bound to one anvil, hence the check of the type. Products that count as old
  // don't end the screen's work.
  shown.on(EventName::PRODUCE_FINISH, [this](const Json& row) {
    if (Product{row}.type() == type && !Product{row}.isOld()) hands.finished();
  });
  fetch();
}

void ForgeJob::fetch() {
  ask(shown, Request(recasts(type) ? "getRecastEquipInfo" : "getCombEquipInfo").wait(Wait::Box), [this](const Reply& reply) {
    job = reply.el(2);
    hires = readHires(reply.el(3));
    talents.show(reply.el(3), reply.el(4), [this] { fetch(); });
    // Only after hires and the bar are filled, since the screen asks hasSmith() and uses the bar
    // in this call.
    hands.told();
    if (job["ts"]) ProduceTeam::update(type, job["ts"].whole() - job["svc_ts"].whole());   // last, for it may end the job and close the screen
  });
}

bool ForgeJob::isAtWork() const { return ProduceTeam::isProducingExist(type); }
bool ForgeJob::hasSmith() const { return !hires.empty() && hires.front().active(); }

void ForgeJob::draw(bool inSight) {
  const bool shows = inSight && isAtWork();
  const int64_t helped = job["talent_id"].whole();         // who has shortened it already
  // Free help is offered as long as the serving smith isn't the one noted in talent_id. With smith
  // 12 and talent_id 0 the free button shows; once talent_id is 12, btn_quick takes its place.
  const bool isFree = hasSmith() && hires.front().talent != helped;
  const Widget panel = ui["pnl_produce_info"];
  panel.show(shows);
  ui["btn_iron_free"].show(shows && isFree);
  ui["btn_quick"].show(shows && !isFree);
  if (!shows) return;
  const Gear gear = pieceOf(Product{ProduceTeam::getProduceInfo(type)}.order());
  drawGear(panel["cell"], gear);
  shine(panel, gear.quality());
  panel["lbl_name2"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
  write(panel["pnl_prop2"], valuesOf(gear, recasts(type)), kCentred);
  panel["lbl_tip_iron"].show(!isFree && helped);
  highlight(ui["btn_iron_free"], ButtonEffect::RECT, isFree);
  keepPlaying(panel["effect"], "forging", true);
  // The countdown takes a moment, not a duration, so the time left is added to the server's clock.
  countdown(shown, panel["lbl_cd2"],
            {.end = getSvcTime() + ProduceTeam::getLeftTime(type),
             .style = TimeText::LongClock,
             .bar = panel["pb_produce2"],
             .total = ProduceTeam::getMaxProduceTime(type)});
}

void drawNeed(const Widget& cell, const Item& item, Fn got, Short digits) {
  using namespace LightWindowTxtColor;
  // The count is left out of the icon because costRuns() writes it beside, coloured by whether
  // there is enough.
  drawItem(cell, item, {.count = false, .tip = false});
  write(cell["pnl_count"], costRuns({item}, {.size = 22, .need = CUSTOM, .enough = GREEN, .tooFew = RED, .digits = digits}), kCentred);
  cell.onTap([item, got = std::move(got)] {
    // Without got the tap does nothing.
    if (got) openDialog("ItemDetailDesc", item.id, item.count, got);
  });
}
