// The fusion of jewels: the one that grows, what flows into it, and the bag to choose both from.
#include "engine/action.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/heroes/fusion.h"
#include "game/heroes/jewel_cell.h"
#include "game/heroes/jewel_tips.h"
#include "game/items/item_lock.h"
#include "game/player/hero_star_info.h"
#include "game/player/player_events.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/touch.h"

namespace {

constexpr int kOnPage = 24, kQualities = 6;

Jewel fromBag(const Jewel& jewel) { return {HeroStarInfo::getStarInfoByTypeAndUhsid(jewel.type(), jewel.uid())}; }

// The qualities that are chosen by themselves, until the program ends.
const Memo& wanted() {
  static const Memo memo("melted_qualities", Keep::Run);
  return memo;
}
std::set<int> wantedQualities() {
  const Json kept = wanted().value();
  if (!kept) return {1, 2};
  std::set<int> all;
  for (const Json& quality : kept) all.insert(quality.as<int>());
  return all;
}

class HeroStarMelt : public Dialog {
 public:
  HeroStarMelt() {
    ui["main"].onTap([this] { putBack(); });
    ui["btn_left"].onTap([this] { turnTo(page - 1); });
    ui["btn_right"].onTap([this] { turnTo(page + 1); });
    ui["btn_set"].onTap([this] { showQualities(); });
    ui["btn_takeSet"].onTap([this] { takeQualities(); });
    ui["btn_cancelSet"].onTap([this] { ui["pnl_setWin"].hide(); });
    ui["btn_autoChoose"].onTap([this] { choose(); });
    ui["btn_melt"].onTap([this] {
      if (isRich())
        course.run();
      else
        course.once();
    });
    ui["btn_pause"].onTap([this] { course.stop(); });
  }

 private:
  void open(const Args& given) override {                  // the main one, and "slot" when a hero wears it
    worn = given.el(2).text() == "slot";
    if (given.el(1)) main = {given.el(1)};
    material.clear();
    page = 1;
    goldAllowed = melted = false;
    ui["pnl_setWin"].hide();
    ui["pnl_meltedHeroStar"].clear();                      // a fusion may have been left half-way
    refreshOn({EventName::INFO_CHANGED});
    shown.on(EventName::JEWEL_CHANGED, [this](const Json& jewel) {
      if (Jewel{jewel}.uid() == main.uid()) main = {jewel};
    });
    drawButtons();
    refresh();
  }
  void closed() override {
    course.rest();
    password.clear();
    if (worn) main = {};
    if (melted) EventCenter::dispatchEvent(EventName::JEWELS_MELTED);
  }
  void back() override {
    if (!isBusy()) close();
  }

  void refresh() override {
    if (isBusy()) return;                                  // they are on their way
    bag = HeroStarInfo::getAllStartInfo();
    if (!worn) main = fromBag(main);
    std::erase_if(material, [](const Jewel& jewel) { return !fromBag(jewel) || fromBag(jewel).locked(); });
    drawMain();
    drawMaterial();
    turnTo(page);
    const bool canMelt = main && main.level() < Fusion::kTopLevel && (isRich() || !material.empty());
    ui["btn_melt"].text(tr(isRich() ? "自动融合" : "融合")).grey(!canMelt);
    ui["btn_autoChoose"].grey(!main);
  }

  // ---- What is shown
  void drawMain() const {
    const int level = main.level(), next = material.empty() ? level : Fusion::levelWith(main, Fusion::worth(material));
    const bool isFull = level >= Fusion::kTopLevel;
    const Fusion::Step step = main && !isFull ? Fusion::stepOf(main) : Fusion::Step();
    for (const char* part : {"aura", "icon", "pnl_prop", "bar_exp"}) ui["pnl_main"][part].show(static_cast<bool>(main));
    ui["pnl_none"].show(!main);
    ui["aura"].color(Colors::heroStar(main.quality()));
    if (main) ui["main"]["icon"].picture(getHeroStarIcon(main.make()));
    ui["lbl_name"].text(main ? main.title() : "").color(Colors::heroStar(main.quality()));
    ui["lbl_lv"].text(main ? tr("Lv.{1}", {level}) : "");
    ui["lbl_addLv"].text(fmt::format("+{}", next - level)).show(next > level);
    ui["lbl_exp"].text(!main ? "" : isFull ? tr("满级") : fmt::format("{}/{}", step.done, step.whole));
    ui["bar_exp"].percent(!main ? 0 : isFull ? 100 : percentOf(step.done, step.whole));
    fillList(ui["list_prop"], "prop_line", main.lines(), [level, next](const Widget& cell, const JewelLine& line) {
      const std::string gain = next > level ? Fusion::growth(line, level, next) : "";
      cell["lbl_txt"].text(line.text()).color(line.color());
      cell["lbl_add"].text(gain.empty() ? "" : "+" + gain);
    });
  }

  void drawMaterial() {
    fillList(ui["pnl_meltedHeroStar"], "star_cell", material, [this](const Widget& cell, const Jewel& jewel) {
      drawJewel(cell, jewel);
      onPress(cell, [this, jewel] { tap(jewel); }, [this, jewel] { look(jewel); });
    });
  }

  void turnTo(int to) {
    const int last = std::max(1, static_cast<int>((bag.size() + kOnPage - 1) / kOnPage));
    page = std::clamp(to, 1, last);
    ui["lbl_page"].text(fmt::format("{}/{}", page, last));
    std::vector<Jewel> jewels;
    for (int64_t place = (page - 1) * kOnPage + 1; place <= std::min<int64_t>(page * kOnPage, bag.size()); ++place) jewels.push_back({bag.el(place)});
    fillGrid(ui["ScrollView_filteredHeroStar"], "herostarmeltitem", jewels, [this](const Widget& cell, const Jewel& jewel) {
      drawJewel(cell, jewel);
      cell["chosen"].show(jewel.uid() == main.uid());
      cell["tick"].show(isMaterial(jewel));
      onPress(cell, [this, jewel] { tap(jewel); }, [this, jewel] { look(jewel); });
    });
  }

  void drawButtons() const {
    const bool runs = course.runs();
    ui["btn_melt"].show(!runs);
    ui["btn_pause"].show(runs);
    ui["btn_set"].enable(!runs);
  }

  // ---- What is chosen
  bool isMaterial(const Jewel& jewel) const { return std::ranges::count(material, jewel.uid(), &Jewel::uid) > 0; }
  bool isRich() const {                                    // then it melts round after round
    constexpr int kRed = 5, kMany = 100;
    return std::count_if(bag.begin(), bag.end(), [](const Json& row) { return Jewel{row}.quality() == kRed; }) >= kMany;
  }

  void look(const Jewel& jewel) { showJewel(shown, seen(jewel), {.locks = !isMaterial(jewel), .at = Point{180, WIN_SIZE().height - 634}}); }
  void tap(const Jewel& tapped) {
    const Jewel jewel = seen(tapped);
    if (jewel.uid() == main.uid()) return putBack();
    if (isMaterial(jewel))
      std::erase_if(material, [&](const Jewel& other) { return other.uid() == jewel.uid(); });
    else if (!main)
      setMain(jewel);
    else
      add(jewel);
    refresh();
  }
  void setMain(const Jewel& jewel) {
    if (jewel.type() == Jewel::kMaterial) return tell(Tell::Window, runs("卦无法充当主将星"));
    main = jewel;
  }
  void add(const Jewel& jewel) {
    if (material.size() >= Fusion::kMostMaterial) return tell(Tell::Toast, runs("融合数量已满"));
    if (jewel.locked()) return tell(Tell::Toast, runs("上锁将星无法被融合"));
    material.push_back(jewel);
    if (main.level() >= Fusion::kTopLevel) tell(Tell::Toast, runs("将星已满级"));
  }
  void putBack() {
    if (worn) return tell(Tell::Window, runs("无法放入背包，请先卸下将星"));
    main = {};
    refresh();
  }

  bool choose() {
    const std::set<int> qualities = wantedQualities();
    if (qualities.empty()) {
      tell(Tell::Window, runs("未进行筛选设置"));
      return false;
    }
    if (!main) {
      tell(Tell::Window, runs("请先选择主将星"));
      return false;
    }
    material = Fusion::choose(bag, qualities, main.uid());
    refresh();
    if (material.empty()) tell(Tell::Toast, runs(course.runs() && course.round() > 1 ? "融合完毕" : "没有满足条件的将星"));
    return !material.empty();
  }
  void showQualities() const {
    const std::set<int> qualities = wantedQualities();
    for (int quality = 1; quality <= kQualities; ++quality) ui[fmt::format("check_{}", quality)].tick(qualities.contains(quality));
    ui["pnl_setWin"].show();
  }
  void takeQualities() const {
    Json qualities = Json::array();
    for (int quality = 1; quality <= kQualities; ++quality)
      if (ui[fmt::format("check_{}", quality)].ticked()) qualities.add(quality);
    Memo(wanted()).set(qualities);
    ui["pnl_setWin"].hide();
  }

  // ---- The fusion
  void act(FusionCourse::Step step) {
    drawButtons();
    switch (step) {
      case FusionCourse::Rest: return finish();
      case FusionCourse::Check: return course.ended(mayMelt());
      case FusionCourse::Choose: return course.ended(choose());
      case FusionCourse::AskToRun:
        return askOnce(course.round() == 1, {.text = runs("确定按照设置条件进行融合?\n融合可随时停止,或将星等级达到LV10")});
      case FusionCourse::AskAboutGold:
        return askOnce(hasPrecious() && itemLock().isSet() && !(course.runs() && goldAllowed),
                       {.text = runs("当前融合板上存在金色品质以上将星，是否融合?")});
      case FusionCourse::Unlock: return unlock();
      case FusionCourse::AskAboutTooMuch: return askAboutTooMuch();
      case FusionCourse::AskToMelt: return askOnce(true, {.text = runs("确定融合？"), .skip = &unasked});
      case FusionCourse::Send: return send();
      case FusionCourse::Show: return showFusion();
    }
  }
  void askOnce(bool needed, const Question& question) {
    if (!needed) return course.ended(true);
    const auto no = [this] { course.ended(false); };
    yesno(shown, question, [this] { course.ended(true); }, no, no);
  }

  std::string whyNot() const {
    if (!course.runs() && material.empty()) return "请放入融合材料";
    if (!main) return "请放入主将星";
    return main.level() >= Fusion::kTopLevel ? "将星已满级无法融合" : "";
  }
  bool mayMelt() const {
    const std::string why = whyNot();
    if (!why.empty()) tell(Tell::Toast, runs(why));
    return why.empty();
  }
  bool hasPrecious() const { return std::ranges::any_of(material, Fusion::isPrecious); }
  void askAboutTooMuch() {
    const Fusion::Step step = Fusion::stepOf(main);
    const int64_t over = Fusion::worth(material) - (step.whole - step.done);
    askOnce(main.level() == Fusion::kTopLevel - 1 && over >= 0,
            {.text = runs("本次融合将使将星达到LV10,且经验溢出{1}点,确定进行本次融合吗", {}, {over})});
  }

  void unlock() {
    const auto givenUp = [this] {
      DialogManager.closeDialogByName("Bag_inputPassword");   // an empty password leaves it open
      course.ended(false);
    };
    const auto typed = [this](const std::string& itsPassword) {
      password = itsPassword;
      course.ended(true);
    };
    askPassword(shown, hasPrecious(), typed, givenUp);
  }

  void send() {
    goldAllowed = goldAllowed || hasPrecious();
    melted = true;
    Json used = Json::array();
    std::vector<int64_t> numbers;
    for (const Jewel& jewel : material) {
      used.add(jewel.row);
      numbers.push_back(jewel.uid());
    }
    const auto book = [used](const Reply& reply) {
      HeroStarInfo::reduce(used);
      keepJewel(reply.el(2));
    };
    ui["pnl_block"].show();
    Request request("combineHeroStar", std::to_string(main.uid()), fmt::format("{}", fmt::join(numbers, ",")), password);
    request.wait(Wait::Quiet).store(book).failed([this] { course.ended(false); });
    askWith(shown, std::exchange(password, ""), request, [this](const Reply&) { course.ended(true); });
  }

  void showFusion() {
    constexpr double kGather = 0.5, kMelt = 1.1;
    const Widget board = ui["pnl_meltedHeroStar"];
    const Size size = board.size();
    for (const NodePtr& cell : board.node()->children()) cell->run(sequence(moveTo(kGather, {size.width / 2, size.height / 2}), fadeOut(0)));
    shown.after(kGather, [this] { playOnce(shown, ui["main"], "general_star_fusion"); });
    shown.after(kGather + kMelt, [this, board] {
      board.clear();
      material.clear();
      ui["pnl_block"].hide();
      refresh();
      if (main.level() >= Fusion::kTopLevel) tell(Tell::Toast, runs("将星已满级"));
      course.ended(true);
    });
  }
  bool isBusy() const { return ui["pnl_block"].shown(); }

  void finish() {
    ui["pnl_block"].hide();
    if (course.stopped()) tell(Tell::Toast, runs("融合完毕"));
  }

  FusionCourse course{[this](FusionCourse::Step step) { act(step); }};
  Memo unasked{"melts_unasked", Keep::Run};
  Json bag;
  Jewel main;
  std::vector<Jewel> material;
  std::string password;                                    // of the lock on precious ones, until it is sent
  int page = 1;
  bool worn = false;                                       // by a hero: it isn't in the bag
  bool goldAllowed = false, melted = false;                // in this opening
};
const DialogEntry<HeroStarMelt> entry{"HeroStarMelt", {.layout = "HeroStarMelt", .title = "将星融合", .help = HelpID::HEROSTARMELT, .full = true}};

}  // namespace
