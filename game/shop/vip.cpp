// The player's VIP level, what each level brings, and the page where gold is bought.
#include "game/player/vip.h"

#include "engine/ui/loading_bar.h"
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/flow.h"
#include "game/core/rows.h"
#include "game/core/time_text.h"
#include "game/items/remedy.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/shop/charge_page.h"
#include "game/shop/shelves.h"
#include "game/shop/vip_growth.h"
#include "game/ui/choice.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// Bounds the crest pictures and the button to the next level.
constexpr int kTop = 14;

// Of a privilege, by the number that the configuration names.
constexpr const char* kPictures[] = {"",
                                     "ui/item2/10087.jpg",
                                     "item/301.jpg",
                                     "",
                                     "item/15005.jpg",
                                     "item/2.jpg",
                                     "item/13002.jpg",
                                     "item/11005.jpg",
                                     "item/13.jpg",
                                     "item/11008.jpg",
                                     "item/vip.jpg",
                                     "item/23.jpg",
                                     "item/38.jpg"};

void drawPrivilege(const Widget& cell, const std::string& privilege) {
  // The added bars make sure of three parts: "a" becomes "a||", so the second text and the picture
  // number are empty instead of missing.
  const std::vector<std::string> parts = fields(privilege + "||");
  const auto picture = Json(parts[2]).as<size_t>();
  cell["lbl_desc1"].text(parts[0]);
  cell["lbl_desc2"].text(parts[1]);
  // A number beyond the table gives no picture instead of reading past its end.
  cell["img_icon"].picture(picture < std::size(kPictures) ? kPictures[picture] : "");
}

// Shows at once what is known of the player, then again when the server answers. After a payment
// grow() lets the bar run up to the new experience; the privileges below follow the level leafed
// to, which need not be his own.
class VipPanel : public Dialog {
 public:
  VipPanel() {
    ui["btn_vip_tequan"].onTap([this] { pages.choose(kPrivileges); });
    ui["btn_chargeGold"].onTap([this] { pages.choose(kCharge); });
    ui["btn_last"].onTap([this] { showLevel(level - 1); });
    ui["btn_next"].onTap([this] { showLevel(level + 1); });
    ui["btn_vip_shop"].onTap([] { openShop(Shelf::LAST_SEEN); });
    // Buying the gift happens in the shop, so this page is drawn again through the follow-up of
    // that purchase.
    ui["btn_buy_gift"].onTap([this] { openShop(Shelf::GIFTS, {.then = shown.guard([this] { refresh(); })}); });
  }

 private:
  enum Page { kPrivileges, kCharge };

  void open(const Args& given) override {
    then = given.call(3);
    level = Uinfo::getUserVip();
    // A growth cut short by closing may leave this set, and refresh() would then do nothing.
    grows = false;
    charge.open(given.el(4).whole());
    pages.start(given.el(2).text() == "Charge" ? kCharge : kPrivileges);
    refresh();
    refreshOn({EventName::PLAYER_INFO_UPDATED});           // as after a payment
    const auto keep = [](const Reply& reply) { Uinfo::setVip(reply.el(2)); };
    ask(shown, Request("getVipInfo").wait(Wait::Box).store(keep), [this, gained = given.el(1).whole()](const Reply& reply) {
      // The reply may have raised his level, so the page turns to the new one.
      level = Uinfo::getUserVip();
      refresh();
      // Comes after refresh(), because grow() blocks it until the bar has arrived.
      if (gained > 0) grow(gained, reply.el(2)["vip_exp"].whole());
      charge.tellWish();
    });
  }
  void closed() override {
    // Emptied before the call, so it runs once, and a follow-up that opens this page again can
    // leave a new one here.
    if (const auto call = std::exchange(then, {})) call({});
  }

  void refresh() override {
    // An update of the player during the growth would make the bar jump to its end. Nothing is
    // lost, as grow() calls this again when it is done.
    if (grows) return;
    const int vip = Uinfo::getUserVip();
    const int64_t experience = Uinfo::getInfoFromLocal(InfoType::PLAYER)["vip_exp"].whole();
    // At the top level the next need is 0, so the need of the present one stands in and the label
    // still has a total. If the next level takes 2000 and he has 1500, the text below asks for 500
    // more.
    const int64_t next = vipNeed(vip + 1), need = next > 0 ? next : vipNeed(vip);
    drawBar(vip, experience, need);
    if (next == 0) {
      ui["pb_exp"].percent(100);
      // drawBar() placed the marker by the earlier percentage, so it has to move along.
      drawMarker();
    }
    constexpr Color kCream{247, 231, 186}, kGreen = DarkWindowTxtColor::GREEN;
    write(ui["pnl_desc_next"],
          next > 0 ? runs("再充值{1}元宝可升级为|VIP{2}|", {kCream, kGreen, kCream}, {need - experience, vip + 1}, 24)
                   : runs("已达满级", {kGreen}, {}, 24),
          kCentred);
    drawLevel();
  }

  void drawBar(int vip, int64_t experience, int64_t need) {
    ui["lbl_lv_cur"].text(fmt::format("v{}", vip));
    ui["img_crest"].picture(fmt::format("vip/crest-{}.png", std::clamp(vip, 0, kTop)));
    ui["lbl_vip_exp"].text(fmt::format("{}/{}", countText(experience), countText(need)));
    ui["pb_exp"].percent(percentOf(experience, need, 100));
    drawMarker();
  }
  void drawMarker() {                                      // where the filling ends
    const Widget bar = ui["pb_exp"];
    // At 50 percent of a bar 400 wide the arrow stands at 200.
    const auto share = static_cast<float>(bar.as<LoadingBar>()->percent() / 100);
    bar["img_arrow"].place({bar.size().width * share, bar.size().height / 2});
  }

  void grow(int64_t gained, int64_t now) {
    std::vector<Step> steps;
    // The start is worked backwards from the new total: 1200 after a gain of 500 begins at 700. It
    // is held at 0 should the gain be larger than the total.
    const std::vector<VipStage> stages = vipGrowth(std::max<int64_t>(0, now - gained), now);
    for (const VipStage& stage : stages)
      steps.push_back([this, stage, isLast = stage == stages.back()](const Fn& done) { fill(stage, isLast, done); });
    grows = true;
    play(shown, std::move(steps), [this] {
      // Has to be cleared first, or the refresh() that follows would return at once.
      grows = false;
      refresh();
    });
  }

  // Plays one stage of the growth. Both ways through it must lead to done, since the next step
  // waits for it.
  void fill(const VipStage& stage, bool isLast, const Fn& done) {
    constexpr double kRest = 0.2;
    drawBar(stage.level, stage.from, stage.need);
    // Beyond the top there is no need to measure against, so the bar doesn't move and only the
    // time passes.
    if (stage.need == 0) {
      ui["lbl_vip_exp"].text(tr("已达满级"));
      return shown.after(stage.seconds, done);
    }
    const auto count = [this, stage](double percent) {
      const auto reached = static_cast<int64_t>(percent / 100 * static_cast<double>(stage.need));
      // Held at the stage's own end, so a rounded percentage can't show more experience than was
      // reached.
      ui["lbl_vip_exp"].text(fmt::format("{}/{}", countText(std::min(reached, stage.to)), countText(stage.need)));
      drawMarker();
    };
    progressToPercent(shown, ui["pb_exp"], percentOf(stage.to, stage.need), stage.seconds, count);
    // The short rest lets the full bar be seen before the next stage resets it. The last stage
    // ends within its level, so it has no rise to celebrate.
    shown.after(stage.seconds + kRest, [this, isLast, done] {
      if (!isLast) playOnce(shown, ui["lbl_lv_cur"], "general_upgrade");
      done();
    });
  }

  void showLevel(int wanted) {
    // A level without a row is ignored, which also stops the arrows at both ends of the table.
    if (!ConfigData::find("vip", wanted)) return;
    level = wanted;
    drawLevel();
    scrollTo(ui["list_vip_pri"], 1, 1);
  }

  void drawLevel() {
    ui["btn_last"].enable(level > 0);
    ui["btn_next"].enable(level < kTop);
    ui["lbl_vip_lv_pri"].text(tr("VIP{1} 特权", {level}));
    fillGrid(ui["list_vip_pri"], "vip_item_pri", fields(ConfigData::find("vip_desc", level)["desc"].text(), ','), drawPrivilege);

    const Items gift = getRewardTable(ConfigData::find("vip", level)["gift"]);
    // A level without a gift gives an empty list, and its whole panel goes.
    ui["pnl_vip_gift"].show(!gift.empty());
    ui["lbl_vip_lv_gift"].text(tr("VIP{1} 礼包", {level}));
    fillList(ui["list_vip_gift"], "vip_item_gift2", gift, drawPackItem);
  }

  ChargePage charge{ui["pnl_charge_gold"], shown};
  // Called for a page with whether it is now on. The background is changed only by the page that
  // comes on, so the one going off can't overwrite it.
  Choice pages{[this](int page, bool on) {
                 setTabButtonFontColor(ui[page == kCharge ? "btn_chargeGold" : "btn_vip_tequan"], on);
                 ui[page == kCharge ? "pnl_charge_gold" : "pnl_vip_tequan"].show(on);
                 if (on) ui.picture(page == kCharge ? "look/wood-plain.png" : "look/wood.png");
               },
               [](int) {}};
  std::function<void(const Json&)> then;                   // once he closes it
  int level = 0;                                           // whose privileges show
  // While set, refresh() leaves the bar alone.
  bool grows = false;                                      // the bar shows the way to what he has
};
const DialogEntry<VipPanel> entry{"VIP", {.layout = "VIP", .title = "VIP", .help = HelpID::VIP, .full = true}};

}  // namespace
