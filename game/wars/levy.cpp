// The levy of what a town makes for the people of its state: some of several goods for prestige, or for a while a share of something rare.
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/spend.h"
#include "game/player/player_events.h"
#include "game/player/towns.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/land_look.h"
#include "game/world/output.h"
#include "game/world/world.h"

namespace {

// The heading stands once; after it each item adds its name, its costRuns() and a space that keeps
// it from the next one.
Runs costText(const Items& cost) {                         // "征收需要：威望 200/5400 "
  constexpr float kSize = 24;
  Runs all = runs("征收需要：", {DarkWindowTxtColor::CUSTOM}, {}, kSize);
  for (const Item& item : cost)
    all =
        all + runs("{1} ", {DarkWindowTxtColor::CUSTOM}, {getItemInfo(item).name}, kSize) + costRuns({item}, {.size = kSize}) + Runs{RTE(" ", kSize)};
  return all;
}

// Nothing about the output is stored: output() works it out from Towns, the season and the
// server's clock whenever it is needed. An ordinary levy goes from pay() through spend() to
// take(), a special one straight to take().
class Levy : public Dialog {
 public:
  Levy() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_get"].onTap([this] {
      // Asked at the tap and not when the button was drawn, since the output may have changed in
      // kind meanwhile.
      if (output().isSpecial)
        take("gainCqrCastleSpecialOutput");
      else
        pay();
    });
  }

 private:
  void open(const Args& given) override {                  // the land
    land = {given.el(1)};
    shown.on(EventName::TOWN_CHANGED, [this](const Json& castle) {
      // The event comes for every town, and its payload is compared as a castle id, so that others
      // don't cause a redraw.
      if (castle.whole() == land.castleId().whole()) refresh();
    });
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }

  CastleOutput output() const { return outputAt(Towns::at(land.castleId()), land, currentSeason(), getSvcTime()); }

  void refresh() override {
    const CastleOutput now = output();
    drawLand(ui["place"], land);
    ui["lbl_name"].text(name());
    ui["lbl_pos"].text(tr("[{1}.{2}]", {land.spot().x, land.spot().y}));
    fillItems(ui["list_drop"], now.goods, {.count = false, .cell = "reward_item"});
    ui["pnl_cost"].show(!now.isSpecial);
    write(ui["pnl_need"], costText(now.cost), kCentred);
    ui["lbl_tip"].show(now.isSpecial).text(tr("每次生产物资共20份\n该据点被敌国攻占后，敌国主公可征收剩余物资"));
    ui["lbl_buff"].show(!now.isSpecial && isHastened());
    ui["btn_get"].show(now.isReady);
    // The end of the countdown calls refresh() again, which then finds the goods ready and shows
    // the button, or starts another countdown.
    if (!now.isReady) return countdown(shown, ui["lbl_time"], {.end = now.end, .pattern = runs("距离生产完成: {1}")}, [this] { refresh(); });
    // A negative number of shares counts as not known, and the text does without it; 0 is still
    // shown.
    ui["lbl_time"].text(now.isSpecial && now.shares >= 0 ? tr("生产完成,请收获！（剩余{1}份）", {now.shares}) : tr("生产完成,请收获！"));
  }

  std::string name() const {
    if (land.type() == LandType::NEW_CAPITAL) return tr("洛阳");
    const std::string own = land.townName();
    return own.empty() ? ConfigData::getWildName(land.type()) : CommonUtil::trasnlateSvcStr(own);
  }

  void pay() {
    const Items cost = output().cost;
    const auto found = std::ranges::find(cost, PRESTIGE, &Item::id);
    // If prestige isn't among the costs the price is 0, and the same path is taken.
    const int64_t once = found == cost.end() ? 0 : found->count;
    const int order = doubleLevy(land);
    // All three must hold: there is an order for this land, he owns one, and his prestige covers
    // both levies. At 200 a levy, 400 gives the double one, while 399 falls back to the single one
    // for 200.
    const bool isDouble = order && getItemNum(order) > 0 && getItemNum(PRESTIGE) >= 2 * once;
    const int64_t prestige = isDouble ? 2 * once : once;
    constexpr Color kInk = LightWindowTxtColor::CUSTOM, kValue = LightWindowTxtColor::GREEN;
    constexpr float kSize = 28;
    Runs question = runs("花费| 威望x{1} |收取据点产出", {kInk, kValue, kInk}, {prestige}, kSize);
    if (isDouble) question = question + runs("\n\n双倍征收,消耗 {1}x1", {kInk}, {ConfigData::getItemName(order)}, kSize - 2);
    spend(shown, {.cost = {{PRESTIGE, prestige}}, .question = {.text = question}}, [this] { take("gainCqrCastle"); });
  }

  void take(const char* command) {
    // Fixed before the request goes out, because the handlers of its reply may change the town,
    // and output() would then answer for the next round.
    const bool isSpecial = output().isSpecial;
    const auto left = [castle = land.castleId()](const Reply&) {
      fetchMarches();
      World::refresh();
      // Asked in the session's scope, since the dialog closes with the same reply and its own
      // scope wouldn't last until the answer. The castle id is captured by value for the same
      // reason.
      ask(session(), Towns::question(castle).quiet());
    };
    ask(shown, Request(command, land.castleId()).once().store(gained(2, Show::Fly)).store(spent(3)).store(left), [this, isSpecial](const Reply&) {
      tell(Tell::Toast, isSpecial ? runs("成功收取特殊产出！\n请前往背包查看。") : runs("成功收取本国物资！\n请前往背包查看。"));
      close();
    });
  }

  Land land{};
};
const DialogEntry<Levy> entry{
    "NwHarvest",
    {.layout = "NwHarvest",
     .sample = {Json::parse(
         R"({"castle_id": 1250270, "pos_x": 250, "pos_y": 270, "land_type": 1101, "land_lv": 5, "state": 1, "castle_name2": "艮贞城"})")}}};

}  // namespace
