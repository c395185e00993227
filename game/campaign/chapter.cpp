// A chapter of the campaign: its missions along the road, and below them what they have opened.
#include <set>

#include "game/campaign/harvest.h"
#include "game/campaign/progress.h"
#include "game/campaign/sweep.h"
#include "game/campaign/tile.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/items/spend.h"
#include "game/player/vip.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces = 15;
// With six missions on the road, 15 - 6 = 9 places are left for the side.
constexpr size_t kOnSide = kPlaces - kMissionsOfAChapter;

// open fetches the progress, begin picks the chapter, and show draws the road at once; the tiles
// are drawn again when the answer about the side missions arrives. fill rebuilds the tiles on each
// refresh, so what has to outlast a redraw (wanted, group, coming, flown) is kept apart from them.
class MapPve : public Dialog {
 public:
  MapPve() {
    for (int number = 1; number <= kPlaces; ++number) place(number).hide();
    // wanted has to go first: fill turns to the group that holds the wanted mission and would undo
    // the step. Running past the last group is fine, as fill then starts again at 0.
    ui["btn_more"].onTap([this] {
      wanted = 0;
      ++group;
      refresh();
    });
    for (const char* const part : {"pnl_last", "btn_last"}) ui[part].onTap([this] { turnTo(chapter - 1); });
    for (const char* const part : {"pnl_next", "btn_next"}) ui[part].onTap([this] { turnTo(chapter + 1); });
  }

 private:
  Widget place(int number) const { return ui[fmt::format("tile_{}", number)]; }

  void open(const Args& given) override {                  // with a mission to look at, or one to sweep again: {"sweep"}
    wanted = given.el(1).as<int>();
    // Set before the fetch, because its answer leads through begin, show and fetchSides to
    // awaitHarvests, which uses again without testing it.
    again.emplace(shown, [this] { fetchSides(); });
    campaign::fetch(shown, [this] { begin(); });
    if (const Json swept = given.el(1)["sweep"]) campaign::sweep({Json::map({{given.el(1)["plans"].flag() ? "mpid" : "mid", swept}})});
  }

  // asked is 0 when wanted names no mission; then the chapter already on show stays, or the one
  // chosen from the progress if there is none yet.
  void begin() {
    const int last = std::max(1, openChapters(campaign::next())), asked = Mission{ConfigData::find("mission", wanted)}.chapter();
    if (chapter == 0) chapter = chapterToShow(campaign::next());
    if (asked > last) tell(Tell::Toast, runs("第{1}章节尚未开启", {}, {asked}));
    const bool isOfRoad = wanted <= last * kMissionsOfAChapter;              // those on the side have high numbers
    // With last at 3 and next at 14, a wanted 17 becomes 14. So does a wanted 40, and show then
    // gets chapter 3 instead of 7. A side mission of an open chapter keeps its number.
    if (asked > last || isOfRoad) wanted = std::min(wanted, campaign::next());           // behind clouds: the way there begins here
    show(asked ? std::clamp(asked, 1, last) : chapter);
  }

  // Both ends are tested here, so callers may pass chapter - 1 or chapter + 1 unchecked. wanted is
  // dropped so that the new chapter opens without a highlighted mission.
  void turnTo(int other) {
    const int last = openChapters(campaign::next());
    if (other < 1) return tell(Tell::Toast, runs("已是第一章"));
    if (other > last) return tell(Tell::Toast, runs("需先通过上一章{1}", {}, {last}));
    wanted = 0;
    show(other);
  }

  // The side missions belong to one chapter, so they go when it changes; otherwise refresh would
  // draw the old ones beside the new road until the answer arrives. Showing the same chapter again
  // keeps them and the group.
  void show(int other) {
    if (other != chapter) {
      sides = {};
      group = 0;
    }
    chapter = other;
    // The timers of reveal act on a number they still find in coming, so this calls off those that
    // wait. It must precede refresh, which hides the places named there; reveal comes after it,
    // because it reads the tiles that refresh fills.
    coming.clear();
    refresh();
    reveal();
    fetchSides();
  }
  // The order counts: awaitHarvests writes the end into the rows from which refresh makes the
  // tiles, and flyOutNew needs those tiles in place.
  void fetchSides() {
    campaign::fetchSideMissions(shown, chapter, [this](const Json& byKind) {
      sides = byKind;
      awaitHarvests();
      refresh();
      flyOutNew();
    });
  }

  // Turns the seconds left into a moment of server time and sets the deadline to the earliest one.
  // At time 1000, rows with 300 and 60 left get the ends 1300 and 1060, and first is 1060. It
  // stays 0 when no row is waiting. The loop works on copies, which is why the rows go back as a
  // new array.
  void awaitHarvests() {                                   // some can be opened again after a while
    Json harvests = Json::array();
    int64_t first = 0;
    for (Json row : sides["res"]) {
      if (const int64_t left = row["left_ts"].whole(); left > 0) {
        row.set("end", plus(getSvcTime(), left));
        first = first ? std::min(first, row["end"].whole()) : row["end"].whole();
      }
      harvests.add(row);
    }
    if (sides["res"]) sides.set("res", harvests);
    again->due(first);
  }

  void refresh() override {
    constexpr int kGrounds = 12;
    const int next = campaign::next(), last = openChapters(next);
    // Twelve pictures serve all chapters in turn: chapter 12 gives 11 % 12 + 1 = 12, and chapter
    // 13 gives 12 % 12 + 1 = 1.
    for (const char* const part : {"ground", "sky"}) ui[part].picture(fmt::format("campaign/ground-{}.png", (chapter - 1) % kGrounds + 1));
    ui["lbl_chapter"].text(tr("第{1}章 {2}", {chapter, chapterName(chapter)}));
    showHint(next);
    fill();
    // Reads special, so it has to come after fill, which builds it anew.
    const bool heroWaits = std::ranges::any_of(special, &Special::isHeroWaiting);
    // True when the next mission is the first one after this chapter: for chapter 2 that is 2 * 6
    // + 1 = 13.
    const bool isJustWon = next == chapter * kMissionsOfAChapter + 1;
    ui["btn_last"].grey(chapter <= 1);
    ui["pnl_next"].show(!heroWaits);
    ui["btn_next"].grey(chapter >= last);
    highlight(ui["btn_next"], ButtonEffect::RECT2, isJustWon && chapter < last);
  }

  void showHint(int next) const {                          // how the last mission of the chapter can be swept
    const Mission last = Mission::of(chapter * kMissionsOfAChapter);
    // Shows once the road has reached the chapter's last mission, and goes away when that mission
    // can be swept.
    ui["pnl_tip"].show(last && last.id() <= next && !campaign::canSweep(last));
    const bool byVip = UinfoInterface::checkVipSwapMission();
    write(ui["pnl_tip_text"],
          runs(byVip ? "通关|{1}|副本，立即开启扫荡" : "3星通关|{1}|副本，开启扫荡(VIP{2}以上通关直接扫荡)",
               {Colors::LIGHT_YELLOW, DarkWindowTxtColor::GREEN, Colors::LIGHT_YELLOW}, {last.name(), campaign::vipThatSweeps()}, 24),
          kCentred);
  }

  // ---- The places: six of the road, then those on the side

  struct Special {
    Tile tile;
    Fn act;
    bool isHeroWaiting() const { return tile.brings.id == HERO_CARD && tile.from > 0; }
  };
  // The order of kSides is the order of the tiles on the side. A new kind needs a function that
  // makes its tile and a method for the tap; rows whose tile has no id are left out. The tap holds
  // its own row, since sides may be replaced before it comes.
  void readSpecial() {
    static constexpr struct {
      const char* kind;
      Tile (*tileOf)(const Json& row);
      void (MapPve::*act)(const Json& row);
    } kSides[] = {{"res", harvestTile, &MapPve::harvest},
                  {"weapon", artifactTile, &MapPve::fight},
                  {"res_piece", plansTile, &MapPve::fightForPlans},
                  {"equip", armouryTile, &MapPve::raid},
                  {"hero", heroTile, &MapPve::invite}};
    special.clear();
    for (const auto& [kind, tileOf, act] : kSides)
      for (const Json& row : sides[kind])
        if (const Tile tile = tileOf(row); tile.id) special.push_back({tile, [this, act, row] { (this->*act)(row); }});
    // Heroes stand last in kSides, so with more than nine tiles one could end up in a later group.
    // The partition is stable: apart from the heroes moved to the front, the order stays. Up to
    // nine tiles all show anyway.
    if (special.size() > kOnSide) std::ranges::stable_partition(special, &Special::isHeroWaiting);   // nobody goes on before he has seen him
  }

  // Fills the places from 1 upwards: the road, then one group of the side, then hides the rest.
  // reveal and flyOutNew rely on the tile of place n being tiles[n - 1].
  void fill() {
    tiles.clear();
    for (int number = 1; number <= kMissionsOfAChapter; ++number) {
      const Mission mission = Mission::of((chapter - 1) * kMissionsOfAChapter + number);
      add(missionTile(mission), [this, mission] { choose(mission); });
      const bool isNext = tiles.back().mark == Tile::Next;
      place(number)["btn_battle_video"].show(isNext).onTap([this, mission] { showRecords(mission.id()); });
    }
    readSpecial();
    // A wanted mission on the side brings up its group: index 11 lies in group 11 / 9 = 1.
    for (size_t one = 0; one < special.size(); ++one)
      if (special[one].tile.id == wanted) group = one / kOnSide;
    // With 20 tiles the groups are 0 to 2; group 3 would begin at 27, so it becomes 0. This also
    // covers a side that has become shorter.
    if (group * kOnSide >= special.size()) group = 0;
    ui["btn_more"].show(special.size() > kOnSide);
    for (size_t one = group * kOnSide; one < std::min(special.size(), (group + 1) * kOnSide); ++one) add(special[one].tile, special[one].act);
    for (int number = static_cast<int>(tiles.size()) + 1; number <= kPlaces; ++number) place(number).hide();
  }
  // A tile without an id is still added, though its place is hidden. Skipping it would move the
  // following tiles to wrong places.
  void add(Tile tile, Fn tap) {
    if (tile.id && tile.id == wanted) tile.light = ButtonEffect::CIRCLE;
    tiles.push_back(tile);
    const int number = static_cast<int>(tiles.size());
    // A place in coming stays hidden, or a refresh, such as the one after fetchSides, would show
    // it before its turn.
    const Widget cell = place(number).show(tile.id > 0 && !coming.contains(number));
    if (!tile.id) return;
    drawTile(shown, cell, tile);
    cell["btn_map"].enable(!tile.isClosed).onTap(std::move(tap));
  }

  // After a victory the next chapter shows its missions one by one.
  void reveal() {
    constexpr double kApart = 0.15;
    // seen is replaced even when nothing is revealed. It is 0 at first, so the first chapter shown
    // after opening doesn't count as a victory.
    const int next = campaign::next(), before = std::exchange(seen, next);
    double wait = 0;
    for (int number = 1; before > 0 && before < next && number <= kMissionsOfAChapter; ++number) {
      const int mission = tiles[number - 1].id;
      // What was already open at the last showing stays visible; the others appear at 0, 0.15,
      // 0.30 and so on, without gaps for those skipped.
      if (!mission || Mission{ConfigData::find("mission", mission)}.shownAfter() < before) continue;
      place(number).hide();
      coming.insert(number);
      shown.after(wait, [this, number] {
        if (coming.erase(number)) Actions::show(place(number).show());
      });
      wait += kApart;
    }
  }
  void flyOutNew() {                                       // what the last victory has opened comes from there, once
    for (int number = kMissionsOfAChapter + 1; number <= std::ssize(tiles); ++number) {
      const Mission from = Mission::of(tiles[number - 1].from);
      // The chapter is tested before the insert, so a mission of another chapter isn't marked as
      // flown. If several tiles come from one mission, the first of them flies.
      if (from && from.chapter() == chapter && flown.insert(from.id()).second) flyOut(place(from.place()), place(number));
    }
  }

  // ---- What a tap does

  void choose(const Mission& mission) const {
    if (!mission.canFight(campaign::next())) return tell(Tell::Toast, runs("需先通过上一关"));
    openDialog(campaign::canSweep(mission) ? "QuickPve" : "PveAtkCfg", mission.row);
  }
  void showRecords(int mission) {
    ask(shown, Request("getMissionChapterPassRank", mission), [](const Reply& reply) {
      if (reply.el(2).size())
        openDialog("battle_video", reply.el(2));
      else
        tell(Tell::Window, runs("此关卡尚无通关记录。"));
    });
  }

  // While some times are left a tap collects at once. Otherwise MapPveRes shows the offer and
  // calls open after a confirmation, and that pays.
  void harvest(const Json& row) {
    if (Harvest{row}.left() > 0) return visit("atkMissionRes", Harvest{row}.id());
    const Fn open = shown.guard([this, row] { pay("openMissionRes", Harvest{row}.id(), "开启成功，赶快进攻获取资源吧！"); });
    openDialog("MapPveRes", row, open);
  }
  void raid(const Json& row) {
    if (!Armoury{row}.isShut()) return visit("atkMissionEquip", row["meid"]);
    const int64_t price = row["need_gold"].whole();
    const Deal deal{.cost = gold(price),
                    .question = {.text = runs("消耗{1}元宝开启装备副本图纸，是否开启？", {}, {price})},
                    .source = {.screen = UI_TYPE::MAP_PVE, .way = WAY_TYPE::OPEN_MAP_PVE_RES, .more = row["meid"].text()}};
    spend(shown, deal, [this, row] { pay("openMissionEquip", row["meid"], "开启成功，赶紧获取图纸吧！"); });
  }
  void fight(const Json& row) { openDialog("PveAtkCfg", row); }
  void fightForPlans(const Json& row) {                    // the last fight may have brought the stars that a sweep needs
    campaign::fetchAgain(shown, [this, mission = Mission{row}] { choose(mission); });
  }
  // PveGetHero calls joined when it closes after somebody has joined; fetching the side again then
  // brings the hero tiles up to date.
  void invite(const Json& row) {
    const Fn joined = shown.guard([this] { fetchSides(); });
    openDialog("PveGetHero", row, joined);
  }

  void visit(const char* command, const Json& id) {        // without a fight
    ask(shown, Request(command, id).tell(Tell::Toast).store(gained(2)), [this](const Reply&) { fetchSides(); });
  }
  // success is kept as a bare pointer until the answer arrives, so pass a string literal or
  // something else that lives as long.
  void pay(const char* command, const Json& id, const char* success) {
    ask(shown, Request(command, id).tell(Tell::Toast).store(spentOf(GOLD, 3)), [this, success](const Reply&) {
      tell(Tell::Toast, runs(success));
      fetchSides();
    });
  }

  std::vector<Tile> tiles;                                 // that show
  std::vector<Special> special;                            // all on the side
  size_t group = 0;                                        // which nine of them show
  std::set<int> coming;                                    // places that are about to be shown
  std::set<int> flown;                                     // the missions that have shown what they opened
  Json sides;                                              // by kind
  std::optional<Deadline> again;                           // they are fetched
  // A chapter of 0 means that none has been shown yet, and a wanted of 0 that no mission is to be
  // highlighted.
  int chapter = 0, wanted = 0, seen = 0;                   // seen: the next mission when a chapter was last shown
};
const DialogEntry<MapPve> entry{"MapPve", {.layout = "MapPve", .title = "副本", .help = HelpID::MAPPVE, .full = true}};

}  // namespace
