// The materials workshop: who works there, and what its queues make.
#include "engine/action.h"
#include "game/buildings/materials.h"
#include "game/city/produce_team.h"
#include "game/config/lookups.h"
#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/vip.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kBuilding = BuildingType::METERIALS_WORKSHOP;
constexpr int64_t kBought = 100;                           // queues above that position
// Indexed by the number of queues already bought: with one bought the next costs 2000, and after
// three no more is offered.
constexpr int kPrices[] = {500, 2000, 10000};              // of the bought ones

int level() { return Uinfo::getBuildingLvByType(kBuilding); }
Source wish(int way, std::string more = {}) { return {.screen = UI_TYPE::BUILDING, .building = kBuilding, .way = way, .more = std::move(more)}; }

// Carries the last told progress forward by the time since then. Progress 4000 with progress_add
// 600 shows 40 at first, and 300 seconds later (4000 + 600 * 0.5) / 100 = 43.
int percentOf(const Json& queue, int64_t now) {            // progress comes in ten-thousandths, with what ten minutes add
  // A told() later than now counts as no time passed, so that the factor doesn't become negative.
  const double passed = static_cast<double>(std::max<int64_t>(0, now - Materials::Queue{queue}.told())) / 600;
  // The estimate can run past the end before newer data arrive, hence the cap. It is 100L because
  // lround() gives a long and std::min wants both sides of one type.
  return static_cast<int>(std::min(100L, std::lround((queue["progress"].real() + queue["progress_add"].real() * passed) / 100)));
}

// The population while he was away, and whether his queues have become faster by it. With marks: green, yellow and red.
std::string changeOf(int64_t by) { return by == 0 ? "#4" + tr("无变化") : fmt::format("#{}{:+}", by > 0 ? 5 : 3, by); }
// Compares the people working for one queue before and now: those of the state count in full,
// those of the city are shared among the queues. With 2 queues, a state of 100 and a city growing
// from 50 to 70, that is 125 against 135, so the work takes less time.
std::string paceOf(const Materials::People& people) {
  // At least 1, so that a last_pro_num of 0 doesn't divide by zero. The same number serves both
  // sides, so that a difference comes from the people alone.
  const double queues = std::max(1.0, people.row["last_pro_num"].real());
  const auto pace = [queues](int64_t state, int64_t city) { return static_cast<double>(state) + static_cast<double>(city) / queues; };
  const double now = pace(people.state(), people.city()), before = pace(people.stateBefore(), people.cityBefore());
  return now > before ? "#3" + tr("减短") : now < before ? "#5" + tr("延长〔time〕") : changeOf(0);
}

// Materials holds the data, and refresh() draws them at the opening and at each MATERIALS_CHANGED.
// drawQueues() has two more jobs: it collects the working queues in atWork, whose bars the timer
// moves every second, and it tells next when to fetch again.
class WorkShop : public Dialog {
 public:
  WorkShop() {
    ui["btn_preProduce"].onTap([] {
      if (Materials::people()) openDialog("WorkShopProduce");
    });
    ui["wheel"].node()->run(foreverSmooth(rotateBy(8, 360)));
  }

 private:
  void open(const Args&) override {
    // Fills the {1} in the title of the entry below.
    title({level()});
    ui["pnl_pre"].show(UinfoInterface::isVipFuncOpen(VIPFUNC::WORK_SHOP));
    // Set at each opening, so that the first refresh() that knows the people can report what
    // changed meanwhile.
    isAway = true;
    // Has to stand before refresh(), because drawQueues() uses next without asking whether it is
    // there.
    next.emplace(shown, [this] { Materials::fetch(shown); });
    refreshOn({EventName::MATERIALS_CHANGED});
    // Moves just the bars, by estimate; the list itself isn't filled again.
    shown.every(1, [this] {
      for (const auto& [cell, queue] : atWork) drawProgress(cell, queue);
    });
    Materials::forget();
    refresh();
    Materials::fetch(shown);
  }
  void closed() override {                                 // the city shows what is made here
    // The exchange also clears the mark for the next opening. Without a working queue drawn in
    // this one, the city isn't refreshed from here.
    if (std::exchange(hasWorked, false)) ProduceTeam::call_refreshWithServer(session());
  }

  // Can run before the people are known: head and report are then left out, while the queues are
  // drawn in any case.
  void refresh() override {
    if (Materials::people()) drawHead(Materials::people());
    drawQueues(Materials::queues());
    // The order of the two conditions matters: the exchange is reached only with people at hand,
    // so an early refresh() doesn't use up the report.
    if (Materials::people() && std::exchange(isAway, false)) report(Materials::people());
  }

  void drawHead(const Materials::People& people) const {
    using namespace DarkWindowTxtColor;
    // A workshop above the highest grade still counts as that grade, which keeps the lookups of
    // name and quality below within kGrades.
    const int grade = std::min(level(), Materials::kGrades);
    const int64_t count = people.city(), enough = people.row["base_people"].whole(), most = people.row["max_people"].whole();
    ui["lbl_chief"].text(ConfigData::getOfficeName(Uinfo::getOfficeLv()));
    ui["lbl_produce_type"].text(tr("增加{1}材料", {tr(Materials::gradeName(grade))})).color(DarkWindowTxtColorByQua[Materials::qualityOf(grade)]);
    ui["lbl_people"].text(std::to_string(std::max<int64_t>(0, count)));
    // Both bounds count as saturated: with base_people 100 and max_people 200, 99 is still
    // growing, 100 and 200 are saturated, and 201 is too many.
    ui["pnl_people"]["lbl_tail"].text(tr(count < enough ? "(人口增长中)" : count > most ? "(过剩)" : "(饱和)"));
    // The colour is named in full, since extend() uses another GOLD.
    ui["pnl_people"]["lbl_tail"].color(count < enough ? GREEN : count > most ? RED : DarkWindowTxtColor::GOLD);
    ui["pnl_state"].show(people.stateHelps());
    ui["lbl_state"].text(std::to_string(std::max<int64_t>(0, people.state())));
    ui["pnl_state"]["lbl_tail"].text(tr(BattleSeasonOperate::isImperialCity() ? "(名城人口)" : "(名城人口+都城人口)"));
    const int palace = Uinfo::getBuildingLvByType(BuildingType::PALACE);
    ui["lbl_produce_speed"].text(tr("本城官府{1}级，人口{2}到{3}为饱和", {palace, enough, most}));
  }

  void report(const Materials::People& people) const {
    const int64_t own = people.city() - people.cityBefore();
    // When the state doesn't help, its change counts as 0, so that it can't bring up the window by
    // itself.
    const int64_t state = people.stateHelps() ? people.state() - people.stateBefore() : 0;
    Memo told{"workshop_people", Keep::Session};           // the first time in any case
    // Once the flag is set, an opening without any change stays silent; a change in either
    // population still opens the window.
    if (told.flag() && own == 0 && state == 0) return;
    told.set();
    // Both texts number their places alike, so one list of arguments serves them: the second
    // merely leaves out {2}.
    const char* const text = people.stateHelps() ? "主公离开期间，人口变动如下|\\n城内人口: {1}#  国家人口: {2}#\\n作坊生产队列总耗时: {3}"
                                                 : "主公离开期间，人口变动如下|\\n城内人口: {1}#\\n作坊生产队列总耗时: {3}";
    openDialog("guide_n2", tr(text, {changeOf(own), changeOf(state), paceOf(people)}));
  }

  void drawQueues(Json queues) {
    ui["lbl_listnum"].text(std::to_string(queues.size()));
    const auto bought = static_cast<size_t>(std::ranges::count_if(queues, [](const Json& queue) { return Materials::Queue{queue}.pos() > kBought; }));
    // Adds one locked entry for the next queue on sale: with one bought, that is position 102 for
    // 2000. Nothing is added to an empty list or when the prices are used up.
    if (queues.size() > 0 && bought < std::size(kPrices))
      queues.add(Json::map({{"pos", kBought + 1 + bought}, {"lock", true}, {"price", kPrices[bought]}}));
    // The pairs point to cells of the last drawing, so they go before fillList() draws new ones
    // and drawWorking() collects them again.
    atWork.clear();
    int64_t news = 0;                                      // when the server will know more
    for (const Json& queue : queues) {
      if (Materials::Queue{queue}.status() != Materials::Working) continue;
      // The queue's own end or 602 seconds after it was told, whichever comes first: told at 1000,
      // a queue ending at 5000 gives 1602, one ending at 1300 gives 1300.
      const int64_t soon = std::min(Materials::Queue{queue}.end(), Materials::Queue{queue}.told() + 602);
      // 0 means that no working queue was met yet; a plain minimum would stay at 0 for good.
      news = news ? std::min(news, soon) : soon;
    }
    fillList(ui["list"], "WorkShop_item", queues, [this](const Widget& cell, const Json& queue) { drawQueue(cell, queue); });
    next->due(news);
  }

  void drawQueue(const Widget& cell, const Json& queue) {
    const bool isLocked = queue["lock"].flag();
    const int64_t status = Materials::Queue{queue}.status();
    cell["pnl_lock"].show(isLocked);
    cell["pnl_idle"].show(!isLocked && status == Materials::Idle);
    cell["pnl_work"].show(!isLocked && status == Materials::Working);
    cell["pnl_done"].show(!isLocked && status == Materials::Done);
    // The entry added by drawQueues() carries no status, so the lock decides before the status is
    // looked at.
    if (isLocked) return drawLocked(cell["pnl_lock"], queue);
    if (status == Materials::Working) return drawWorking(cell["pnl_work"], queue);
    if (status == Materials::Done) return drawDone(cell["pnl_done"], queue);
    // What is left is a queue to start. pos is copied, since the tap comes long after queue has
    // gone out of reach.
    for (const char* part : {"pnl_idle", "btn_produce"}) cell[part].onTap([this, pos = Materials::Queue{queue}.pos()] { choose(pos); });
  }

  // Serves two kinds of lock. Up to kBought the position is also the workshop level that opens the
  // queue and the grade it can make, so position 3 names level 3 and grade 3; above that it is
  // bought with gold.
  void drawLocked(const Widget& panel, const Json& queue) {
    const int64_t pos = Materials::Queue{queue}.pos();
    const bool forGold = pos > kBought;
    panel["lbl_lock"].text(forGold ? tr("点击扩建") : tr("{1}级材料作坊解锁，可生产{2}材料", {pos, tr(Materials::gradeName(pos))}));
    for (const char* part : {"pnl_price", "btn_extend"}) panel[part].show(forGold);
    panel["lbl_price"].text(queue["price"].text());
    for (const Widget& area : {panel, panel["btn_extend"]})
      area.onTap([this, forGold, price = queue["price"].whole()] {
        // A queue that opens by level takes the tap as well, but nothing happens.
        if (forGold) extend(price);
      });
  }

  void drawWorking(const Widget& panel, const Json& queue) {
    const bool helps = Materials::people().stateHelps();
    drawItem(panel["cell"], Materials::productOf(queue));
    countdown(shown, panel["lbl_time"], {.end = Materials::Queue{queue}.end()});
    // The bars cut the text into four parts, one for each colour. Without help from the state the
    // first two are empty but still there, so that the player's own number keeps its colour.
    write(panel["pnl_people"],
          runs("{1}|{2}|{3}| 人口参与生产",
               {LightWindowTxtColor::GREEN, LightWindowTxtColor::CUSTOM, LightWindowTxtColor::GREEN, LightWindowTxtColor::CUSTOM},
               {helps ? queue["state_people"].text() : "", helps ? " + " : "", queue["user_people"]}, 22),
          kLeft);
    atWork.emplace_back(panel, queue);
    hasWorked = true;
    // Drawn at once, or the bar would have to wait for the next tick of the timer.
    drawProgress(panel, queue);
  }
  static void drawProgress(const Widget& panel, const Json& queue) {
    const int percent = percentOf(queue, getSvcTime());
    panel["pb"].percent(percent);
    panel["lbl_percent"].text(fmt::format("{}%", percent));
  }

  void drawDone(const Widget& panel, const Json& queue) {
    const ItemView view = getItemInfo(Materials::productOf(queue));
    drawItem(panel["cell"], Materials::productOf(queue));
    panel["lbl_get"].text(tr("{1} x{2}", {view.name, view.count})).color(LightWindowTxtColorByQua[view.quality]);
    // Collects by position and then asks for the queues again, instead of changing the cell here.
    panel["btn_get"].onTap([this, pos = Materials::Queue{queue}.pos()] {
      ProduceTeam::gainMaterial(pos);
      Materials::fetch(shown);
    });
  }

  // The question comes first, through spend(). The new queue is taken from the reply and added to
  // Materials, without fetching the others.
  void extend(int64_t price) {
    const Runs text = runs("是否花费|{1}|元宝扩建一个队列", {kBlack, LightWindowTxtColor::YELLOW, kBlack}, {price});
    spend(shown, {.cost = gold(price), .question = {.text = text}, .source = wish(WAY_TYPE::BUY_PRODUCE_LIST)},
          Request("addProduceTeamByGold").store(spentOf(GOLD, 3)).store([](const Reply& reply) { Materials::addQueue(reply.el(2)); }));
  }

  void choose(int64_t pos) {
    // SelectGraph gets this function and hands it the choice, made of grade, blueprint and half.
    // half affects the cost alone; the request carries position, blueprint and grade.
    const std::function<void(const Json&)> produce = shown.guard([this, pos](const Json& choice) {
      const Json grade = choice["grade"];
      const Items cost = Materials::costOf(grade.as<int>(), choice["half"].flag());
      spend(shown, {.cost = cost, .source = wish(WAY_TYPE::START_PRODUCE, grade.text())},
            Request("doProduce", pos, choice["blueprint"], grade).store(spent(2)).store([](const Reply& reply) {
              // People and queues are replaced together out of one reply, so that both are of the
              // same moment.
              Materials::take({.people = reply.el(4), .queues = reply.el(3)});
            }));
    });
    openDialog("SelectGraph", "do", produce);
  }

  // The panel of each working queue with the row it was drawn from, filled anew by each
  // drawQueues().
  std::vector<std::pair<Widget, Json>> atWork{};
  // Empty until open() makes it.
  std::optional<Deadline> next{};
  bool isAway = false, hasWorked = false;                  // until he has come back; in this opening
};
const DialogEntry<WorkShop> entry{"WorkShop", {.layout = "WorkShop", .title = "材料作坊{1}级", .help = HelpID::METERIALS_WORKSHOP, .full = true}};

}  // namespace
