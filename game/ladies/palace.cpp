// The inner palace: ladies who receive the player for gold, and the gifts that come of it.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/flow.h"
#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/items/info_tip.h"
#include "game/items/spend.h"
#include "game/ladies/lady.h"
#include "game/ladies/market.h"
#include "game/player/female_hero_operate.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

// She receives him, which may bring her or others to him as well: had are the ladies whom he had before.
void seeLady(Scope& scope, const Json& palace, int lady, Question question, std::function<void(const Json& gifts, const Json& had)> then) {
  const Items price = gold(palace["need_gold"].whole());
  const Json had = Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO);
  spend(scope,
        {.cost = price,
         .question = std::move(question),
         .source = {UI_TYPE::BUILDING, BuildingType::MARKET, GOLD, WAY_TYPE::GET_FEMALE},
         .checkFirst = true},
        Request("doMarketInnerInfoVisit", lady).store(spentOf(GOLD, 2)).store(gained(3, Show::None)),
        [had, then = std::move(then)](const Reply& reply) { then(reply.el(3), had); });
}

void drawFace(const Widget& cell, const std::string& picture, int quality) {
  cell["face"].picture(picture);
  drawQuality(cell, quality);
  cell["seal"].hide();                                     // of soldiers
}

class PalaceCourtyard : public Dialog {
 public:
  PalaceCourtyard() {
    ui["btn_visit"].onTap([this] { visit(); });
  }

 private:
  void open(const Args&) override {
    palace = {};
    next.emplace(shown, [this] { fetch(question().quiet()); });
    ui["txt_refreshTime"].text("");
    refresh();
    fetch(question());
  }
  void closed() override { ui["figure"].picture(""); }     // it is large

  static Request question() { return Request("getMarketInnerInfo").once(); }
  void fetch(const Request& request) {
    ask(shown, request, [this](const Reply& reply) {
      palace = reply.el(2);
      const int64_t end = palace["next_update_ts"].whole();
      next->due(end);
      lookAtPalace(end);
      countdown(shown, ui["txt_refreshTime"], {.end = end, .style = TimeText::LongClock, .pattern = runs("刷新倒计时:{1}")});
      const std::vector<int> all = ladies();
      chosen = all.empty() ? 0 : all.front();
      refresh();
    });
  }

  std::vector<int> ladies() const {                        // who receive now
    std::vector<int> all;
    for (const char* field : {"fhid", "fhid_ex"})
      if (const int lady = palace[field].as<int>(); ConfigData::find("female_hero", lady)) all.push_back(lady);
    return all;
  }

  void refresh() override {
    const std::vector<int> all = ladies();
    fillList(ui["list_primary"], "lady_card", all,
             [this, several = all.size() > 1](const Widget& cell, int lady) { drawHostess(cell, lady, several); });
    fillList(ui["list_secondary"], "lady_card", getRewardTable(minor()), [](const Widget& cell, const Item& item) { drawGift(cell, item); });
    ui["figure"].picture(chosen ? getFemaleHeroHeadPath(chosen, 2) : "");
    ui["lbl_gold"].text(palace["need_gold"].text());
    ui["btn_visit"].enable(chosen != 0);
    ui["txt_next_heroine"].text(tr("下批主要女将：{1}", {palace ? nextLadies() : "--"}));
  }

  void drawHostess(const Widget& cell, int lady, bool several) {
    drawLady(cell, {ConfigData::row("female_hero", lady)});
    cell["img_special"].show(static_cast<bool>(FemaleHeroOperate::getFemaleHeroInfoById(lady)));
    cell["img_select"].show(several && lady == chosen);
    cell["img_no_select"].show(several && lady != chosen);
    cell.onTap([this, cell, lady] {
      if (lady == chosen) return InfoTip::showCommonItem({LADY_CARD, lady}, cell);
      chosen = lady;
      refresh();
    });
  }

  Json minor() const {                                     // what else may come
    Json all = Json::array();
    for (const Json& item : palace["minor_items"]) all.add(Json::map({{"itemid", item}, {"count", 1}}));
    return all;
  }
  static void drawGift(const Widget& cell, const Item& item) {
    const ItemView view = getItemInfo(item);
    drawFace(cell, view.picture, view.quality);
    cell["name"].text(Lady{ConfigData::getFemaleHeroInfoByPiece(item.id)}.name());
    cell["img_special"].show();
    cell.onTap([cell, id = item.id] { InfoTip::showItem(id, cell); });
  }

  std::string nextLadies() const {
    constexpr int64_t kAnybody = 999;
    std::vector<std::string> names;
    for (const int64_t lady : numbers(palace["next_fhids"].text()))
      if (lady > 0) names.push_back(lady == kAnybody ? tr("随机") : ConfigData::getFemaleHeroName(static_cast<int>(lady)));
    return listText(names, "，");
  }

  void visit() {
    seeLady(shown, palace, chosen, {.text = runs("是否花费{1}元宝觐见一次？", {}, {palace["need_gold"]})},
            [this](const Json& gifts, const Json& had) {
              openDialog("GetPalaceReward", palace, chosen, gifts, had);
              close();
            });
  }

  Json palace;
  int chosen = 0;
  std::optional<Deadline> next;
};
const DialogEntry<PalaceCourtyard> courtyard{"PalaceCourtyard", {.layout = "PalaceCourtyard", .title = "皇宫内院", .full = true}};

class GetPalaceReward : public Dialog {
 public:
  GetPalaceReward() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_visit_again"].onTap([this] { visit(); });
  }

 private:
  // The palace, who received, her gifts, and the ladies whom he had before; elsewhere only gifts, and whoever opens it closes it.
  void open(const Args& given) override {
    palace = given.el(1);
    lady = given.el(2).as<int>();
    for (const char* each : {"btn_close", "btn_visit_again"}) ui[each].hide();
    for (const char* each : {"img_bg1", "img_bg2"}) shine(ui[each]);
    ui["lady"].show(lady != 0);
    if (lady) drawFace(ui["lady"], getFemaleHeroHeadPath(lady), Lady{ConfigData::row("female_hero", lady)}.quality());
    ui["lbl_gold"].text(palace["need_gold"].text());
    reveal(getRewardTable(given.el(3)), given.el(4));
  }

  void shine(const Widget& light) const {
    constexpr double kSeconds = 0.9;
    constexpr int kSoft = 180, kBright = 255;
    light.show(static_cast<bool>(palace));
    light.node()->stopActions();
    light.node()->run(Actions::blinkInOpacity(kSeconds, kSoft, kBright));
  }

  // One gift after the other, and then whoever has come with them.
  void reveal(const Items& gifts, const Json& had) {
    constexpr size_t kPlaces = 5;
    std::vector<Step> steps;
    for (size_t place = 1; place <= kPlaces; ++place) {
      const Widget cell = ui[fmt::format("reward_{}", place)];
      cell.hide();
      if (place <= gifts.size()) steps.push_back([this, cell, gift = gifts[place - 1]](const Fn& done) { appear(cell, gift, done); });
    }
    play(shown, std::move(steps), shown.guard(Fn([this, gifts, known = had, hold = holdTouches()]() mutable {
      for (const char* each : {"btn_close", "btn_visit_again"}) ui[each].show(static_cast<bool>(palace));
      for (const Item& gift : gifts) {
        if (gift.id != LADY_CARD) continue;
        openDialog("GetNewFemaleHero", gift.row(), !rows::find(known, Lady::kId, gift.row()));
        known.add(Json::map({{Lady::kId, gift.row()}}));
      }
    })));
  }

  void appear(const Widget& cell, const Item& gift, const Fn& done) {
    constexpr double kSeconds = 0.3;
    const ItemView view = getItemInfo(gift);
    drawItem(cell["item"], gift, {.count = false});
    cell["lbl_name"].text(view.name).color(QUA_CLR[view.quality]);
    cell["lbl_num"].text(fmt::format("x{}", view.count));
    cell.show().fade(0);
    cell.node()->run(sequence(fadeIn(kSeconds), call(done)));
    playOnce(shown, cell, "obtain_ani");
  }

  void visit() {
    Memo skip{fmt::format("palace_{}", palace["need_gold"].whole()), Keep::Session};
    seeLady(shown, palace, lady, {.text = runs("是否花费{1}元宝再次觐见？", {}, {palace["need_gold"]}), .skip = &skip},
            [this](const Json& gifts, const Json& had) { reveal(getRewardTable(gifts), had); });
  }

  Json palace;
  int lady = 0;
};
const DialogEntry<GetPalaceReward> rewards{
    "GetPalaceReward",
    {.layout = "GetPalaceReward", .presents = true, .sample = {Json::map({{"need_gold", 400}}), 9, "3009|30,3012|10,4023|8,3007|5,7002|20"}}};

}  // namespace
