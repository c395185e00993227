// Who wants to be the lord of a city that his state has won, rebuilds it. For a while only those who fought for it may stand for an election.
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/platform/profile.h"
#include "game/player/refetch.h"
#include "game/player/towns.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_detail.h"
#include "game/world/world.h"

namespace {

constexpr float kSize = 26;

// Counts below 10000 are written out; from there on they go in thousands, rounded up so that the
// question never names less than the price. 10000 gives "10k", and 10001 gives (10001 + 999) /
// 1000, "11k".
std::string inWords(const Items& cost) {                   // " 木材11k 铁矿5"
  constexpr int64_t kThousand = 1000, kLong = 10 * kThousand;
  std::vector<std::string> words;
  for (const Item& item : cost) {
    const std::string count = item.count < kLong ? std::to_string(item.count) : fmt::format("{}k", (item.count + kThousand - 1) / kThousand);
    words.push_back(tr("{1}{2}", {getItemInfo(item).name, count}));
  }
  return " " + listText(words, " 〔between costs〕");
}

Runs priceRuns(const Items& cost) {
  std::vector<std::string> prices;
  for (const Item& item : cost) {
    std::string& price = prices.emplace_back(tr("{1} {2}", {getItemInfo(item).name, numberFormat(item.count)}));
    // The search goes on from the place just replaced, which no longer holds a plain space, so the
    // loop ends once none is left.
    for (size_t at = 0; (at = price.find(' ', at)) != price.npos;) price.replace(at, 1, "\u00a0");   // no line ends in its midst
  }
  // One colour for the whole list: a single item that he lacks turns every price red.
  const Color color = firstShort(cost) ? LightWindowTxtColor::RED : LightWindowTxtColor::GREEN;
  return runs("消耗: ", {LightWindowTxtColor::CUSTOM}, {}, kSize) + Runs{RTE(listText(prices, "  〔between gains〕"), kSize, color)};
}

// Two ways to the same office: outside an election the button rebuilds the city at once, during
// one it enters him as a candidate. What is drawn and what the button does both follow from the
// city's record, so a new record needs a refresh().
class RebuildCity : public Dialog {
 public:
  RebuildCity() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_ok"].onTap([this] {
      // canPay() may put a question of its own on the screen; then nothing is sent.
      if (!canPay()) return;
      if (isElecting())
        stand();
      else
        rebuild();
    });
    write(ui["pnl_income"],
          runs("城主每天21点可通过邮件获取\n本城百姓生产的|物资2份", {DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GREEN}, {}, kSize),
          kCentredLines);
  }

 private:
  void open(const Args& given) override {                  // without the city's record it is asked for the land
    const Json land = given.el(4);
    city = given.el(1);
    // Kept apart from the record, because fetch() and both orders need it even while there is no
    // record yet.
    castleId = Land{city ? city : land}.castleId();
    name = Land{land["detail"]}.name();
    // With a city's record the name given by the caller counts. Without one the land's own name
    // comes first, and the given name only fills in when that is empty.
    if (city || name.empty()) name = given.el(2).text();
    done = given.call(3);
    source = readSource(given.el(5), given.el(6));
    refresh();
    if (!city) fetch();
  }

  // A failure closes the window only if it has nothing to show. After stand() the old record is
  // still there, and the window stays open with it.
  void fetch() {
    ask(shown, Towns::question(castleId).failed([this] {
      if (!city) close();
    }),
        [this](const Reply& reply) {
          // An empty answer leaves the record as it was.
          if (reply.el(2).size() > 0) city = reply.el(2);
          refresh();
        });
  }

  // The end itself no longer belongs to the election: with election_ts 1000 it runs at 999 and is
  // over at 1000.
  bool isElecting() const { return city["has_election"].whole() == 1 && getSvcTime() < city["election_ts"].whole(); }
  Items cost() const { return getRewardTable(city["rebuildItem"]); }

  // Outside an election, or for a fighter who has not applied, the price and the button show. A
  // fighter who has applied sees the candidates and the time left. One who did not fight sees the
  // time left, and the candidates only if there are some.
  void refresh() override {
    // Comes before all drawing, since with the city already his there is nothing left to ask; the
    // window closes.
    if (isHimself(Land{city}.keeper())) return congratulate();
    const bool isFighter = city["isAtker"].whole() == 1, hasApplied = city["is_apply"].whole() == 1, mayApply = isFighter && !hasApplied;
    const Json candidates = city["applicatans"];
    const bool waits = isElecting() && !mayApply, showsCandidates = waits && (isFighter || candidates.size() > 0);
    write(ui["pnl_head"],
          runs("成功|申请城主|后将自动重建|{1}",
               {DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GREEN, DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GREEN}, {name},
               kSize),
          kCentred);
    ui["main_1"].show(city && !showsCandidates);
    ui["main_2"].show(showsCandidates);
    ui["btn_ok"].show(city && !waits);
    ui["pnl_time"].show(waits);
    write(ui["pnl_cost"],
          !city                 ? Runs()
          : waits && !isFighter ? runs("您未参与攻城战不能立即申请城主", {LightWindowTxtColor::RED}, {}, kSize)
                                : priceRuns(cost()),
          kCentredLines);
    drawCandidates(candidates);
    ui["lbl_time_desc"].text(tr(hasApplied ? " 后爵位最高的候选人当选城主" : " 后可申请城主"));
    // When the time runs out the window closes, as its panels were drawn for the election.
    if (isElecting()) countdown(shown, ui["lbl_time"], {.end = city["election_ts"].whole(), .style = TimeText::ShortClock}, [this] { close(); });
  }

  void drawCandidates(const Json& candidates) {
    // The layout's rows count from 1, as do the candidates. Rows without a candidate are blanked,
    // and a sixth candidate is not shown.
    constexpr int kShown = 5;
    for (int place = 1; place <= kShown; ++place) {
      const Widget row = ui[fmt::format("player_{}", place)];
      const Json who = candidates.el(place);
      row["name"].text(who ? Profile{who}.name() : " ");
      row["office"].text(who ? ConfigData::getOfficeName(Profile{who}.office()) : " ");
    }
  }

  void congratulate() {
    tell(Tell::Window, runs("恭喜主公成为{1}城主。", {}, {name}));
    close();
  }

  // Returns false for a missing item that can be bought, whatever he answers: the purchase does
  // not take up the order again, and he has to tap once more.
  bool canPay() {                                          // resources have ways of their own; all else can be bought
    const std::optional<Item> missing = firstShort(cost());
    // With nothing missing, checkRes still has the last word.
    if (!missing || missing->id <= IRON) return checkRes(cost(), source);
    const Source why{.screen = UI_TYPE::CHECK_CST_INFO, .item = missing->id, .way = WAY_TYPE::BE_HOST};
    yesno(shown, {.text = runs("当前{1}不足，是否前往购买？", {}, {getItemInfo(*missing).name}), .yes = "确认"}, [why] {
      if (why.item == GOLD) return openCharge();
      if (isSupplied(why.item)) return openGetResource(why.item, why);
      openShop(Shelf::OTHER, why);
    });
    return false;
  }
  // A price can mix resources and items, so both are fetched anew.
  static void paid(const Reply&) { refetch(session(), {InfoType::RESOURCE, InfoType::ITEM}); }

  void rebuild() {
    const Runs question = runs("{1}现已成为我国的势力，\n但没有城主，主公是否花费{2}   申请城主？", {}, {name, inWords(cost())});
    const auto changed = [](const Reply&) { World::refresh(); };
    // Neither stored handler touches the window; only the last one does, telling the caller before
    // congratulate() closes it.
    spend(shown, {.cost = cost(), .question = {.text = question}, .source = source}, Request("rebuildCity", castleId, 1).store(paid).store(changed),
          [this](const Reply&) {
            done({});
            congratulate();
          });
  }

  void stand() {
    const Runs question = runs("{1}现已成为我国的势力，\n但没有城主，主公是否花费{2}  参与城主竞选？", {}, {name, inWords(cost())});
    spend(shown, {.cost = cost(), .question = {.text = question}, .source = source}, Request("applyCityCastellan", castleId).store(paid),
          [this](const Reply&) {
            tell(Tell::Window, runs("已参与城主竞选"));
            done({});
            // The window stays open, and the new record lets refresh() turn from the price to the
            // candidates.
            fetch();
          });
  }

  // The city's record is empty until fetch() has an answer, if the caller gave none.
  Json city{}, castleId{};
  std::string name{};
  std::function<void(const Json&)> done{};
  Source source{};
};
const DialogEntry<RebuildCity> entry{
    "RebuildCity",
    {.layout = "RebuildCity",
     .sample = {Json::parse(R"({"castle_id": 1230290, "cqr_uid": 1, "rebuildItem": "2|120000,4|60000,1001|12,1002|12"})"), "坎和城"}}};

}  // namespace
