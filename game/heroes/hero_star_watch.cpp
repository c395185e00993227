// Stargazing: five places that bring jewels for star dust, what they have brought, and the log of it.
#include "engine/action.h"
#include "engine/ui/image.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/heroes/gazing.h"
#include "game/heroes/jewel_cell.h"
#include "game/heroes/jewel_tips.h"
#include "game/items/spend.h"
#include "game/player/hero_star_info.h"
#include "game/player/player_events.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kDust = 902;

// "焚天雷·攻·惊雷攻:攻击 +185": the amount as the server counts it.
std::string logLine(const Jewel& jewel) {
  const std::vector<JewelLine> lines = jewel.lines();
  return lines.empty() ? jewel.title() : tr("{1}:{2} +{3}", {jewel.title(), lines.front().name(), lines.front().amount});
}

void fillLog(const Widget& list, const std::vector<Jewel>& log) {
  fillList(list, "herostarwatch_rewardtxtitem", log,
           [](const Widget& line, const Jewel& jewel) { line["lbl_txt"].text(logLine(jewel)).color(Colors::heroStar(jewel.quality())); });
  scrollTo(list, static_cast<int>(log.size()), static_cast<int>(log.size()));
}

class HeroStarWatch : public Dialog {
 public:
  HeroStarWatch() {
    ui["btn_watchStarLoop"].onTap([this] {
      gazing.turn();
      drawPlaces();
    });
    ui["btn_buyStardust"].onTap([this] { buyDust(); });
    ui["btn_starWatchHistory"].onTap([this] { showHistory(); });
    ui["btn_starPreview"].onTap([] { openDialog("HeroStarWatchPreview"); });
    ui["btn_heroStarMelt"].onTap([this] {
      if (!refuseInRow()) openDialog("HeroStarMelt");
    });
  }

 private:
  void open(const Args& given) override {                  // what getStargazeInfo has brought
    const Json record = given.el(1), earlier = record["historical"];
    gazing.begin(record["config"], record["stargaze_stuff_quantity"].whole());
    pack = record["stargaze_stuff_shop_quantity"].whole();
    price = record["stargaze_stuff_shop_price"].whole();
    log.clear();
    gains.clear();
    flying.clear();
    for (const Json& gain : earlier) log.push_back({Json::parse(gain["value"].text())});
    for (size_t place = log.size() - std::min(log.size(), capacity()); place < log.size(); ++place) gains.push_back(log[place]);
    refreshOn({EventName::INFO_CHANGED});
    refresh();
    drawGains();
    fillLog(ui["list_rewardTxt"], log);
  }

  void refresh() override {
    ui["lbl_guashi_num"].text(fmt::format("x{}", HeroStarInfo::getStarInfoByType(Jewel::kMaterial).size()));
    drawPlaces();
  }

  void back() override {
    if (gazing.still()) return close();
    refuseInRow();
  }
  bool refuseInRow() const {
    if (gazing.inRow()) tell(Tell::Window, runs("请停止一键观星"));
    return gazing.inRow();
  }

  // ---- What is shown
  void drawPlaces() {
    ui["lbl_StardustCount"].text(std::to_string(gazing.held()));
    ui["btn_watchStarLoop"].text(tr(gazing.runs() ? "暂停" : "一键观星")).grey(gazing.still() && !gazing.canTurn());
    fillList(ui["places"], "herostarwatch_heroitem", ConfigData::rows("hero_star_stargaze"), [this](const Widget& cell, const Json& row) {
      constexpr Color kLit = kWhite, kDim{165, 168, 186};
      const int place = row["pos"].as<int>();
      const bool lit = gazing.lit(place);
      cell["img_icon"].picture(getHeroHeadPath(row["iconname"].text())).color(lit ? kLit : kDim);
      cell["img_stardust"].color(lit ? kLit : kDim);
      cell["ring"].color(lit ? kLit : kDim);
      cell["aura"].show(lit);
      cell["lbl_heroName"].text(row["name"].text());
      cell["lbl_watchConsume"].text(row["consume"].text());
      cell["btn_watch"].onTap([this, place] { gazing.tap(place); });
    });
  }

  static constexpr float kGap = 6;
  static constexpr int kColumns = 5;
  size_t capacity() const {
    constexpr float kCell = 132;
    return kColumns * static_cast<size_t>(std::max(1.f, (ui["pnl_reward"].size().height + kGap) / (kCell + kGap)));
  }
  void drawGains() {
    const auto draw = [this](const Widget& cell, const Jewel& jewel) {
      const int opacity = flying.contains(jewel.uid()) ? 0 : 255;
      drawJewel(cell, jewel);
      cell["icon"].fade(opacity).onTap([this, cell, jewel] { showJewel(shown, jewel, {.over = cell}); });
      cell["name"].text(jewel.title()).color(Colors::heroStar(jewel.quality())).fade(opacity);
    };
    fillGrid(ui["pnl_reward"], "herostarwatch_rewarditem", gains, draw, {.columns = kColumns, .gapX = kGap, .gapY = kGap});
  }

  // ---- Gazing
  void gaze(int place) {
    const int64_t cost = ConfigData::row("hero_star_stargaze", place)["consume"].whole();
    Request request("doStargaze", place);
    request.wait(Wait::Quiet).pays().store(gained(2, Show::None)).store(spent({{kDust, cost}})).failed([this] {
      gazing.refused();
      drawPlaces();
    });
    ask(shown, request, [this, place](const Reply& reply) {
      constexpr double kNext = 0.1, kRest = 0.5;
      gazing.arrived(reply.el(3), reply.el(4).whole());
      drawPlaces();
      take({reply.el(2).el(1)["count"]}, place);
      shown.after(gazing.inRow() ? kNext : kRest, [this] {
        gazing.next();
        drawPlaces();
      });
    });
  }

  void take(const Jewel& jewel, int place) {
    constexpr size_t kLines = 100;
    if (gains.size() >= capacity()) gains.clear();
    gains.push_back(jewel);
    log.push_back(jewel);
    if (log.size() > kLines) log.erase(log.begin());
    flying.insert(jewel.uid());
    drawGains();
    fillLog(ui["list_rewardTxt"], log);
    fly(jewel, cellAt(ui["places"], place)["btn_watch"], cellAt(ui["pnl_reward"], static_cast<int>(gains.size())));
  }

  // A star of its quality, from where he has gazed to where the jewel will lie.
  void fly(const Jewel& jewel, const Widget& from, const Widget& to) {
    constexpr double kFlight = 1;
    const auto middle = [this](const Widget& part) {
      const Size size = part.size();
      return ui.node()->toLocal(part.node()->toWorld({size.width / 2, size.height / 2}));
    };
    const auto star = make<Image>("fx/spark.png");
    star->setColor(Colors::heroStar(jewel.quality()));
    star->setScale(1.6f);
    star->setSlot({.apart = true});
    star->setPosition(middle(from));
    star->run(sequence(moveTo(kFlight, middle(to)), removeSelf()));
    ui.add(star);
    playOnce(shown, from, "watch_star");
    shown.after(kFlight, [this, to, uid = jewel.uid()] {
      flying.erase(uid);
      drawGains();
      playOnce(shown, to, "watch_star");
    });
  }

  void buyDust() {
    const int64_t lacking = price - getItemNum(GOLD);
    if (lacking > 0) return tell(Tell::Window, runs("还差{1}元宝可以购买", {}, {lacking}));
    const auto keep = [bought = pack](const Reply&) { addItems({{kDust, bought}}, Show::None); };
    spend(shown, {.cost = gold(price), .question = {.text = runs("是否花费{1}元宝购买*{2}星尘包？", {}, {price, pack}), .skip = &unasked}},
          Request("purchaseStargazeStuff", 1).store(spent(gold(price))).store(keep), [this](const Reply&) {
            gazing.buy(pack);
            drawPlaces();
          });
  }

  void showHistory() const {
    Json all = Json::array();
    for (const Jewel& jewel : log) all.add(jewel.row);
    openDialog("HeroStarWatchHistory", all);
  }

  Gazing gazing{{.ask = [this](int place) { gaze(place); }, .tell = [](const char* why) { tell(Tell::Window, runs(why)); }}};
  Memo unasked{"buys_dust_unasked", Keep::Run};
  int64_t pack = 0, price = 0;                             // of dust
  std::vector<Jewel> log, gains;                           // in lines, and in cells
  std::set<int64_t> flying;                                // not there yet
};
const DialogEntry<HeroStarWatch> entry{
    "HeroStarWatch",
    {.layout = "HeroStarWatch",
     .title = "观星",
     .help = HelpID::HEROSTARWATCH,
     .full = true,
     .sample = {Json::parse(R"({"config": [{"activated": 1}, {"activated": 1}], "stargaze_stuff_quantity": 640, "historical": [],
                                "stargaze_stuff_shop_quantity": 100, "stargaze_stuff_shop_price": 80})")}}};

class HeroStarWatchHistory : public Dialog {
 public:
  HeroStarWatchHistory() {
    ui["btn_closeWin"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    std::vector<Jewel> log;
    const Json rows = given.el(1);
    for (const Json& row : rows) log.push_back({row});
    fillLog(ui["list_hisWin"], log);
  }
};
const DialogEntry<HeroStarWatchHistory> history{"HeroStarWatchHistory", {.layout = "HeroStarWatchHistory"}};

}  // namespace
