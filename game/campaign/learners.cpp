// With a cabinet the lord decides who learns from sweeps: the sweep that names them, and the choice of up to four.
#include "game/campaign/progress.h"
#include "game/campaign/sweep.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/line_up.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/stamina.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

// The layout's places item_bg1 to item_bg4 follow this number, as does the limit in choose.
constexpr size_t kMost = 4;

bool isFull(const Hero& hero) { return hero.level() >= UserConfig::MAX_LEVEL; }

// An empty Hero is allowed and draws a free place; the return keeps it away from faceOf. chosen
// matters for the list of choices, while the sweep dialog leaves it false.
void drawLearner(const Widget& cell, const Hero& hero, bool chosen = false) {
  cell["empty"].show(!hero);
  cell["hero"].show(static_cast<bool>(hero));
  if (!hero) return;
  const HeroFace face = faceOf(hero);
  drawHero(cell["head"], face);
  cell["name"].text(isFull(hero) ? tr("满级 {1}〔two lines〕", {face.name}) : nameWithLevel(face)).color(LightWindowTxtColorByQua[face.quality]);
  cell["place"].show(hero.duty() != Duty::Free).picture(getHeroTypeIconPath(static_cast<int>(hero.duty())));
  cell["chosen"].show(chosen);
}

// With a cabinet these are the heroes saved by the choice dialog, without one those of the army.
// The number isn't limited here; the caller cuts it.
std::vector<Hero> learners() {
  std::vector<Hero> all;
  if (campaign::hasCabinet())
    for (const Json& row : Uinfo::getInfoFromLocal(InfoType::PVE_HERO)) all.push_back({row});
  else
    for (const int id : HeroOperate::ids(Duty::Army)) all.push_back(HeroOperate::getHeroByHid(id));
  return all;
}

// The layout has two sets of buttons: btn_quick and btn_normal with a cabinet, btn_quick_0 alone
// without. Both sweep buttons do the same, and they read mission at the tap, so they can be wired
// before open has set it.
class QuickPve1 : public Dialog {
 public:
  QuickPve1() {
    ui["btn_close"].onTap([this] { close(); });
    for (const char* const button : {"btn_quick", "btn_quick_0"}) ui[button].onTap([this] { campaign::sweep(mission); });
    ui["btn_normal"].onTap([] { openDialog("pve_choose_heros"); });
    for (size_t place = 1; place <= kMost; ++place) ui[fmt::format("item_bg{}", place)].onTap([] { openDialog("pve_choose_heros"); });
  }

 private:
  void open(const Args& given) override {                  // with the mission
    mission = Mission::read(given.el(1));
    // The number of sweeps depends on the stamina and the places on the stored records, so a
    // change of either has to redraw. It is set up before the refetch below, whose result arrives
    // later.
    refreshOn({EventName::UPDATE_TILI, EventName::INFO_CHANGED});
    refresh();
    // With a cabinet an empty list may just mean that the records aren't here yet, so they are
    // asked for.
    if (campaign::hasCabinet() && learners().empty()) refetch(shown, {InfoType::PVE_HERO});
  }

  void refresh() override {
    const bool cabinet = campaign::hasCabinet();
    // What the stamina held allows. With 3 sweeps at 5 stamina the text names 3 sweeps, 15 stamina
    // and a threefold reward; with 0 it says in red that the stamina isn't enough.
    const int64_t sweeps = mission.sweeps(PlayerInfo::getTili());
    ui["lbl_title"].text(tr("扫荡{1}", {mission.name()}));
    Runs text =
        sweeps ? runs("扫荡{1}次消耗{2}体力\n获得{3}倍通关奖励", {LightWindowTxtColor::CUSTOM}, {sweeps, sweeps * mission.sweepStamina(), sweeps})
               : runs("当前体力无法进行扫荡", {LightWindowTxtColor::RED});
    if (!cabinet) text = text + runs("\n开启内阁建筑后开启配置扫荡吃经验的武将", {LightWindowTxtColor::GRAY}, {}, 22);
    write(ui["pnl_text21"], text, {.x = 0.5f, .y = 0.5f, .lineSpace = 6, .lines = Align::Middle});
    campaign::writeStamina(ui["pnl_tili"]);
    for (const char* const button : {"btn_quick", "btn_normal"}) ui[button].show(cabinet);
    ui["btn_quick_0"].show(!cabinet);
    for (const char* const button : {"btn_quick", "btn_quick_0"}) ui[button].text(campaign::sweepTitle(mission));
    std::vector<Hero> heroes = learners();
    // Brings the list to exactly four: missing ones become empty heroes, which draw as free
    // places, and those beyond are dropped. Without this heroes[place] could run past the end.
    heroes.resize(kMost);
    for (size_t place = 0; place < kMost; ++place) drawLearner(ui[fmt::format("item_bg{}", place + 1)], heroes[place]);
  }

  Mission mission;
};

// chosen is a working copy of the ids. Taps change this copy alone, and save sends it; closing
// with btn_close leaves the stored choice as it was.
class ChooseLearners : public Dialog {
 public:
  ChooseLearners() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_ok"].onTap([this] { save(); });
  }

 private:
  void open(const Args&) override {
    chosen.clear();
    for (const Json& row : Uinfo::getInfoFromLocal(InfoType::PVE_HERO)) chosen.push_back(Hero{row}.id());
    refresh();
  }

  void refresh() override {
    fillGrid(ui["list"], "pve_hero_item1", inOrder(), [this](const Widget& cell, const Hero& hero) {
      drawLearner(cell, hero, std::ranges::count(chosen, hero.id()) > 0);
      cell.onTap([this, hero] { choose(hero); });
    });
  }

  // Who can still learn comes first, then by duty, quality and troop.
  static std::vector<Hero> inOrder() {
    std::vector<Hero> all;
    for (const Duty duty : {Duty::Army, Duty::Resource, Duty::Wall, Duty::Free}) {
      std::vector<Hero> heroes;
      for (const int id : HeroOperate::ids(duty)) heroes.push_back(HeroOperate::getHeroByHid(id));
      // The pair compares quality first and troop second. The minus puts high quality in front,
      // since -5 sorts before -4.
      std::ranges::stable_sort(heroes, {}, [](const Hero& hero) { return std::pair(-hero.quality(), hero.troop()); });
      all.insert(all.end(), heroes.begin(), heroes.end());
    }
    // Comes last and runs over the whole list, so a full hero of the army ends up behind a free
    // one who can still learn. Being stable, it keeps the order by duty, quality and troop within
    // both halves.
    std::ranges::stable_partition(all, [](const Hero& hero) { return !isFull(hero); });
    return all;
  }

  // A tap adds or removes. The limit and the level matter for adding alone, so a chosen hero who
  // has become full can still be taken out.
  void choose(const Hero& hero) {
    const auto known = std::ranges::find(chosen, hero.id());
    if (known == chosen.end() && chosen.size() >= kMost) return tell(Tell::Toast, runs("武将最多选中{1}人", {Colors::GREEN}, {kMost}));
    if (known == chosen.end() ? isFull(hero) : chosen.size() == 1) return;                // the last one stays
    if (known == chosen.end())
      chosen.push_back(hero.id());
    else
      chosen.erase(known);
    refresh();
  }

  void save() {
    // choose never removes the last one, so the list is empty just when the dialog opened without
    // a choice and none was made. Then there is nothing to send.
    if (chosen.empty()) return close();
    // The refetch is tied to the session and not to this dialog, because the same answer closes
    // the dialog.
    ask(shown, Request("saveMissionSwapHeroes", LineUp(chosen).text()).store([](const Reply&) { refetch(session(), {InfoType::PVE_HERO}); }),
        [this](const Reply&) { close(); });
  }

  std::vector<int> chosen;
};

const DialogEntry<QuickPve1> sweep{"QuickPve1", {.layout = "QuickPve1", .sample = {114}}};
const DialogEntry<ChooseLearners> choice{"pve_choose_heros", {.layout = "pve_chooseHeros"}};

}  // namespace
