// The stars of a hero: his six grooves, the jewels in the bag by their signs, and the ways to more of them.
#include "game/city/building_guides.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_strip.h"
#include "game/heroes/jewel_cell.h"
#include "game/heroes/jewel_tips.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/choice.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kGrooves = 6, kFirstType = 2, kLastType = 9; // the material has no page

class HeroStar : public Dialog {
 public:
  HeroStar() : strip(ui["strip"], [this](int other) { show(other); }) {
    for (int place = 1; place <= kGrooves; ++place) ui["board"][fmt::format("groove_{}", place)].onTap([this, place] { tapGroove(place); });
    for (int type = kFirstType; type <= kLastType; ++type) tab(type).onTap([this, type] { pages.choose(type); });
    ui["btn_property"].onTap([this] { openDialog("HeroStarProperty", grooves, hero().row); });
    ui["btn_melt"].onTap([] { openDialog("HeroStarMelt"); });
    ui["btn_watch"].onTap([this] { ask(shown, Request("getStargazeInfo"), [](const Reply& reply) { openDialog("HeroStarWatch", reply.el(2)); }); });
    life.on(EventName::JEWELS_MELTED, [this](const Json&) { // the board may have closed together with the fusion
      if (id) HeroOperate::refreshOneHeroFromServer(id);
    });
  }

 private:
  void open(const Args& given) override {
    endGuide(BuildingType::HEROSTAR);
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    shown.on(EventName::JEWEL_CHANGED, [this](const Json& jewel) { keepWorn({jewel}); });
    shown.on(EventName::JEWELS_MELTED, [this](const Json&) { fetch(); });
    pages.start(pages.chosen() == Choice::kNone ? kFirstType : pages.chosen());
    const std::vector<int> heroes = allHeroes();
    const int named = Hero{given.el(1)}.id();
    show(named || heroes.empty() ? named : heroes.front());
    strip.scrollToChosen();
  }

  void refresh() override {
    const std::vector<int> heroes = allHeroes();
    if (!hero() && !heroes.empty() && heroes.front() != id) return show(heroes.front());     // he has left the player
    const Widget board = ui["board"];
    const HeroFace face = hero() ? faceOf(hero()) : HeroFace();
    strip.show(heroes, id);
    board["hero"].show(static_cast<bool>(hero()));
    board["name"].text(face.name);
    drawHero(board["hero"], face);
    drawGrooves(board, grooves, chosen);
    drawBag();
  }

  void drawBag() {
    const Json jewels = HeroStarInfo::getStarInfoByType(pages.chosen());
    fillGrid(ui["stars"], "HeroStar_item", jewels, [this](const Widget& cell, const Json& row) {
      drawJewel(cell, {row});
      cell.onTap([this, jewel = Jewel{row}] { tapJewel(jewel); });
    });
  }

  void show(int which) {
    id = which;
    grooves = {};
    refresh();
    fetch();
  }

  void fetch() {
    if (!id) return;
    ask(shown, Request("getHeroStarGrooveInfo", id), [this](const Reply& reply) {
      grooves = reply.el(2);
      chosen = grooveToFill(grooves, chosen);
      refresh();
    });
  }

  // Another lock or level of one that he wears.
  void keepWorn(const Jewel& changed) {
    for (int place = 1; place <= grooves.size(); ++place) {
      Json groove = grooves.el(place);
      if (Groove{groove}.jewel().uid() != changed.uid()) continue;
      groove.set("hero_star", changed.row);
      grooves.set(std::to_string(place), groove);
      refresh();
    }
  }

  void tapGroove(int place) {
    const Groove groove{grooves.el(place)};
    chosen = groove.open() ? place : 0;
    drawGrooves(ui["board"], grooves, chosen);
    if (!groove.open()) {
      const Json row = ConfigData::row("hero_star_groove", place);
      return tell(Tell::Window, runs("{1}或者主公等级达到{2}级", {}, {row["desc"], row["lv_require"]}));
    }
    if (!groove.taken()) return;
    const Jewel jewel = groove.jewel();
    if (!jewel) return tell(Tell::Window, runs("数据错误"));
    showJewel(shown, jewel,
              {.lies = JewelTip::Worn,
               .act = "卸下",
               .run = [this] { askToTakeOut(); },
               .locks = true,
               .works = [this](const JewelLine& line) { return works(line, hero(), grooves); },
               .at = Point{400, WIN_SIZE().height - 584}});
  }

  void tapJewel(const Jewel& tapped) {
    const Jewel jewel = seen(tapped), worn = Groove{grooves.el(chosen)}.jewel();
    showJewel(shown, jewel,
              {.lies = JewelTip::Bag,
               .act = worn                                ? "替换"
                      : Groove{grooves.el(chosen)}.open() ? "装备"
                                                          : nullptr,
               .run =
                   [this, jewel, worn] {
                     if (worn)
                       askToReplace(worn, jewel);
                     else
                       inlay(jewel);
                   },
               .locks = true,
               .works = [this](const JewelLine& line) { return serves(line, hero()); },           // with enough of them
               .at = Point{180, WIN_SIZE().height - 734}});
    if (worn) showWornBeside(worn, [this](const JewelLine& line) { return works(line, hero(), grooves); });
  }

  void askToReplace(const Jewel& worn, const Jewel& by) {
    yesno(shown, {.text = runs("确定将{1}替换为{2}吗", {}, {worn.title(), by.title()})}, [this, by] { inlay(by); });
  }
  void inlay(const Jewel& jewel) {
    const auto book = [jewel, old = Groove{grooves.el(chosen)}](const Reply&) {
      HeroStarInfo::reduce(jewel.row);
      if (old.jewel()) return HeroStarInfo::add(old.jewel().row);
      if (old.taken()) refetch(session(), {InfoType::HERO_STAR});   // nobody knows which one has come back
    };
    change(Request("inlayHeroStar", id, chosen, jewel.uid()).store(book));
  }
  void askToTakeOut() {
    const Jewel jewel = Groove{grooves.el(chosen)}.jewel();   // as its lock is now
    yesno(shown, {.text = runs("确定将{1}卸下吗", {}, {jewel.title()})},
          [this, jewel] { change(Request("resetHeroStar", id, chosen).store([jewel](const Reply&) { HeroStarInfo::add(jewel.row); })); });
  }
  void change(Request request) {
    request.store([hero = id](const Reply&) { HeroOperate::refreshOneHeroFromServer(hero); });
    ask(shown, request, [this](const Reply&) { fetch(); });
  }

  Hero hero() const { return HeroOperate::getHeroByHid(id); }
  Widget tab(int type) const { return ui[fmt::format("page_{}", type - 1)]; }

  HeroStrip strip;
  Choice pages{
      [this](int type, bool on) { tab(type).picture(on ? "ui_hp/button/btn_0186.png" : "ui_hp/button/btn_0187.png").color(on ? kInk : kDim); },
      [this](int) { drawBag(); }};
  static constexpr Color kInk{43, 27, 16}, kDim{185, 196, 230};
  Json grooves;                                            // as the server said last
  int id = 0, chosen = 1;                                  // the hero; the groove, 0 for none
};
const DialogEntry<HeroStar> entry{"HeroStar", {.layout = "HeroStar", .title = "将星", .help = HelpID::HEROSTAR, .full = true}};

}  // namespace
