// The market: a few streets where the player goes about unknown, from place to place, and meets ladies on the way.
#include "game/city/building_guides.h"
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/dice.h"
#include "game/core/flow.h"
#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/info_tip.h"
#include "game/items/spend.h"
#include "game/ladies/market.h"
#include "game/player/female_hero_operate.h"
#include "game/player/lady.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/effects.h"
#include "game/ui/fly_in.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces[] = {1, 11, 12, 13, 21, 22, 23}, kGuide = 1, kLadies = 10;            // the step of the guide that leads to them
enum Payment { Free = 1, Gold };

bool isShopOpen() {
  constexpr int64_t kGrown = 6, kNeeded = 6;               // as many ladies of that quality
  const Json ladies = Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO);
  return std::count_if(ladies.begin(), ladies.end(), [](const Json& lady) { return Lady{lady}.quality() >= kGrown; }) >= kNeeded;
}

bool mustMeetLadies() { return !wasLed(kGuide, kLadies) && Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO).size() > 0; }

class ModMarket : public Dialog {
 public:
  ModMarket() {
    for (const int place : kPlaces) ui[fmt::format("img_p_{}", place)].onTap([this, place] { explain(place); });
    const std::pair<Widget, Fn> kButtons[] = {{ui["btn_visit_free"], [this] { visitFree(); }},
                                              {ui["btn_visit_one"], [this] { visitOnce(); }},
                                              {ui["btn_visit_multi"], [this] { visitOften(); }},
                                              {ui["btn_getReward"], [this] { goHome(); }},
                                              {ui["btn_female_hero"]["btn"], [this] { seeLadies(); }},
                                              {ui["btn_female_shop"]["btn"], seeShop},
                                              {ui["img_palace_icon"], seePalace}};
    for (const auto& [button, act] : kButtons)
      button.onTap([this, act] {
        if (!underWay) act();
      });
  }

 private:
  void open(const Args& given) override {                  // with "palace" it leads on to there
    underWay = false;
    more.clear();
    endGuide(BuildingType::MARKET);
    arrive();
    shown.on({EventName::MARKET_CHANGED, EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE}, [this](const Json&) {
      if (!underWay) arrive();
    });
    ask(shown, askMarket(), [this, toPalace = given.el(1).text() == "palace"](const Reply&) {
      arrive();
      if (mustMeetLadies()) guide();
      if (toPalace) seePalace();
    });
  }

  void arrive() {                                          // the visits have come to their end
    now = market();
    refresh();
  }

  void refresh() override {
    drawStreets();
    drawFinds();
  }

  void drawStreets() {
    constexpr int kOffTheWay = 170, kBright = 255;
    for (const int place : kPlaces) {
      const bool isOnWay = now.isOnWay(place), isKnown = now.places.contains(place);
      const Widget house = ui[fmt::format("img_p_{}", place)];
      house.show(isKnown).grey(!isOnWay).fade(isOnWay ? kBright : kOffTheWay);
      house["img_select"].show(place == now.place());
      if (place == kPlaces[0]) continue;                   // no arrow leads there
      ui[fmt::format("img_arrow_{}", place)].show(isKnown).picture(isOnWay ? "ui_hp/icon/icon_0152.png" : "ui_hp/icon/icon_0153.png");
    }
    drawPalace();
    ui["btn_female_shop"].grey(!isShopOpen());
  }

  void drawPalace() {
    constexpr int64_t kWhole = 10000;
    constexpr int kDim = 150, kBright = 255;
    const bool isBuilt = now.progress() >= kWhole;
    for (const char* each : {"img_palace", "img_palace_icon", "img_frame"}) ui[each].show(now.progress() > 0);
    ui["img_palace"].picture(isBuilt ? "ui_1334/images/img_418.png" : "ui_1334/images/img_419.png").fade(isBuilt ? kBright : kDim);
    ui["img_palace_icon"].picture(isBuilt ? "ui_1334/market/icon_palace_1.png" : "ui_1334/market/icon_palace_2.png");
    ui["lbl_palace_progress"].show(!isBuilt).text(fmt::format("{:g}%", static_cast<double>(now.progress()) / 100));
    highlight(ui["img_palace_icon"], ButtonEffect::CIRCLE_YELLOW, now.isPalaceOpen() && isPalaceNew());
  }

  void drawFinds() {
    const Items finds = now.finds();
    if (now.isFull() && !more.empty()) showAddItemsMessage(std::exchange(more, {}));
    Items all = more;
    all.insert(all.end(), finds.begin(), finds.end());
    ui["pnl_reward"].show(!all.empty());
    ui["lbl_count"].text(fmt::format("{}/{}", finds.size(), Market::kMost));
    fillItems(ui["list_reward"], all, {.cell = "item_small"});

    const bool isFree = now.free() > 0;
    ui["btn_visit_free"].show(isFree);
    ui["lbl_visit_free"].text(tr("起驾轿 {1}/{2}", {now.free(), now.row["max_count"]}));
    for (const char* each : {"btn_visit_one", "btn_visit_multi"}) ui[each].show(!isFree);
    ui["lbl_gold_one"].text(std::to_string(now.price()));
    ui["lbl_visit_multi"].text(tr("私访{1}次", {now.visits()}));
    ui["lbl_gold_multi"].text(std::to_string(times(now.visits(), now.price())));
  }

  void explain(int place) {
    constexpr Color kInks[] = {Colors::BLUE, Colors::GREEN, Colors::GOLD};
    const Json row = ConfigData::row("market_point", place);
    Items finds;
    for (const int64_t item : numbers(row["tips"].text())) finds.push_back({static_cast<int>(item), 1});
    const Color ink = kInks[std::clamp<int64_t>(row["point_level"].whole(), 1, std::ssize(kInks)) - 1];
    InfoTip::showTip_Img(finds, runs("{1}奖励内容：", {ink}, {row["pname"]}, 20), ui[fmt::format("img_p_{}", place)]);
  }

  // ---- Visits ----

  // Once he has asked for a visit he goes, whether or not he still looks on when he has brought his finds home for it.
  void setOut(bool fromHome, const Fn& go) {
    more.clear();
    if (fromHome)
      goHome(go);
    else
      go();
  }

  void visitFree() { visit(Free, now.free(), now.mustGoHome()); }

  void visitOnce() {
    const OnReply seen = shown.guard([this](const Reply&) {
      constexpr double kFlight = 0.5;
      follow({market()}, kFlight);
    });
    setOut(now.isFull(), [seen] {
      const Items price = gold(market().price());
      spend(session(), {.cost = price, .source = kSource}, Request("doMarketVisit", int{Gold}, 1).store(spent(price)).store(keepMarket()), seen);
    });
  }

  void visitOften() {
    constexpr int64_t kMany = 10;
    const int64_t count = now.visits(), price = times(count, now.price());
    const auto go = [this, count] { visit(Gold, count, now.isFull()); };
    if (count < kMany) return go();
    Memo skip{fmt::format("market_{}_{}", price, count), Keep::Session};
    yesno(shown, {.text = runs("是否花费{1}元宝私访{2}次？", {}, {price, count}), .skip = &skip}, go);
  }

  void visit(Payment payment, int64_t count, bool fromHome) {
    const auto keepMore = [](const Reply& reply) {         // what is found besides, the server books itself
      if (!getRewardTable(reply.el(5)).empty()) refetch(session(), {InfoType::ITEM});
    };
    const OnReply seen = shown.guard([this, payment](const Reply& reply) {
      constexpr double kFree = 0.2, kPaid = 0.1;
      std::vector<Market> visits;
      for (const Json& step : reply.el(3)) visits.push_back((visits.empty() ? now : visits.back()).after(step, payment == Free));
      more = getRewardTable(reply.el(5));
      follow(visits, payment == Free ? kFree : kPaid);
    });
    setOut(fromHome, [payment, count, keepMore, seen] {
      const int64_t price = payment == Free ? 0 : times(count, market().price());
      spend(session(), {.cost = price > 0 ? gold(price) : Items(), .source = kSource},
            Request("doMarketVisitByCount", int{payment}, count).store(spent(gold(price))).store(keepMarket()).store(keepMore), seen);
    });
  }

  // One after the other; whom he meets is shown at once. Nothing else can be done meanwhile.
  void follow(const std::vector<Market>& visits, double flight) {
    std::vector<Step> steps;
    for (const Market& next : visits) {
      steps.push_back([this, next, flight](const Fn& done) {
        const Widget from = ui[fmt::format("img_p_{}", now.place())];
        now = next;
        drawStreets();
        bringHome(from, flight, done);
      });
      steps.push_back([this, flight](const Fn& done) {
        drawFinds();
        meet(flight, done);
      });
    }
    underWay = true;
    play(shown, std::move(steps), shown.guard(Fn([this] {
      underWay = false;
      arrive();
    })));
  }

  // Whom he meets stands in the way until he has seen her, and goes with him.
  void meet(double flight, const Fn& done) {
    const Items finds = now.finds();
    if (finds.empty() || finds.back().id != LADY_CARD) return done();
    const int64_t lady = finds.back().row();
    const bool isNew = !FemaleHeroOperate::getFemaleHeroInfoById(static_cast<int>(lady)) &&
                       std::ranges::count_if(finds, [lady](const Item& find) { return find.id == LADY_CARD && find.row() == lady; }) == 1;
    const Fn takeAlong = shown.guard(Fn([this, flight, done] { bringHome(ui["map"], flight, done); }));
    openDialog("GetNewFemaleHero", lady, isNew, takeAlong);
  }

  // A light flies from there to where his finds are kept, by a way of its own.
  void bringHome(const Widget& from, double seconds, const Fn& then) {
    constexpr float kScale = 1.5f;
    const Node& streets = *ui["map"].node();
    const Size size = streets.size(), start = from.size();
    const Point begin = streets.toLocal(from.node()->toWorld({start.width / 2, start.height / 2})), end{size.width / 2, 0},
                bend{size.width / 2 + static_cast<float>(roll(-200, 200)), size.height / 2 + static_cast<float>(roll(-50, 50))};
    const AnimationPtr light = Animation::of("ball_light");
    light->setScale(kScale);
    light->setPosition(begin);
    light->play();
    ui["map"].add(light);
    light->run(sequence(flyAround(seconds, begin, bend, end), call(then), removeSelf()));
  }

  void goHome(const Fn& then = {}) {
    const auto goOn = [then](const Reply&) {
      forgetFinds();
      if (then) then();
    };
    ask(shown, Request("getMarketReward").store(gained(2, Show::None)).store(goOn), [this](const Reply& reply) {
      const Items finds = getRewardTable(reply.el(2));
      showAddItemsMessage(finds);
      more.clear();
      arrive();
      if (std::ranges::count(finds, LADY_CARD, &Item::id) > 0 && mustMeetLadies()) guide();
    });
  }

  // ---- Where it leads to ----

  static void guide() {
    EventCenter::dispatchEvent(EventName::INVOKE_NOT_TASK_GUIDE,
                               Json::map({{"dwGuideType", 2}, {"lpParam", "ModMarket,btn_female_hero,45,140,1,53,45"}}));
  }

  void seeLadies() {
    if (mustMeetLadies()) keepLed(kGuide, kLadies);
    removeGuideHand(ui["btn_female_hero"]);
    openDialog("FemaleHeroDetail");
  }

  static void seeShop() {
    if (isShopOpen())
      openDialog("FemaleShop");
    else
      tell(Tell::Toast, runs("拥有6名满突破女将开启女将商店", {Colors::GREEN}, {}, 25));
  }
  static void seePalace() {
    if (market().isPalaceOpen())
      openDialog("PalaceCourtyard");
    else
      tell(Tell::Toast, runs("皇宫内院暂未开启"));
  }

  inline static const Source kSource{UI_TYPE::BUILDING, BuildingType::MARKET, GOLD, WAY_TYPE::GET_FEMALE};
  Market now;                                              // what he sees, which is behind while he is on his way
  Items more;                                              // found besides, on the last way
  bool underWay = false;
};
const DialogEntry<ModMarket> entry{"ModMarket", {.layout = "ModMarket", .title = "坊市", .help = HelpID::FEMALE_HERO, .full = true}};

}  // namespace
