// Who belongs to whom: a lady for a hero, or a hero for a lady.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/heroes/hero_face.h"
#include "game/items/info_tip.h"
#include "game/ladies/candidates.h"
#include "game/net/ask.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/ui/managers.h"

namespace {

// The frame that both choosers share. Each sets its fixed side and clears the chosen one before
// begin(), because begin() already calls the refresh() of the derived class.
class Chooser : public Dialog {
 public:
  Chooser(const char* title, const char* note, const char* button) {
    ui["lbl_title"].text(tr(title));
    ui["txt_title_desc"].text(tr(note));
    ui["btn_choose"].text(tr(button));
    ui["btn_close"].onTap([this] { close(); });
  }

 protected:
  void begin() {
    refreshOn({EventName::INFO_CHANGED, EventName::HERO_CHANGED});
    refresh();
    scrollTo(ui["list_hero"], 1, 2);
  }
  // The match is asked for only when both sides are known; until then the stars are hidden.
  void drawPair(const Couple& pair, bool isChosen) const {
    ui["pnl_starInfo"].show(isChosen);
    if (isChosen) drawMatch(ui["pnl_star"], pair.match());
  }
  // All are off unless set, so an empty Marks hides the three pictures. Note that img_own goes
  // with missing, not with owned.
  struct Marks {
    bool recommended = false, callable = false, missing = false;
  };
  void drawMarks(const Widget& cell, Marks marks) const {
    cell["img_recommend"].show(marks.recommended);
    cell["img_canget"].show(marks.callable);
    cell["img_own"].show(marks.missing);
  }

  // Whoever was with one of them before is left alone, and their children at home run away. So he is asked first.
  void join(int lady, int hero, const Runs& warning, const Fn& done) {
    // Lady, hero and done are copied, because the answer to the question comes after join() has
    // returned. Without a warning the same function runs at once.
    const Fn go = [=, this] { ask(shown, Request("putOnFemaleHero", lady, hero).store(ladiesChanged(shown, done))); };
    if (warning.empty())
      go();
    else
      yesno(shown, {.text = warning, .yes = "确认"}, go);
  }
};

// The hero is fixed and the lady is chosen. Depending on how the player stands to her, one button
// assigns her, one first combines her tokens and then assigns her, and one leads to where she can
// be had.
class ChooseFemaleHero : public Chooser {
 public:
  ChooseFemaleHero() : Chooser("选择女将", "为武将搭配配对的女将可以额外获得属性加成", "委派") {
    ui["btn_choose"].onTap([this] { assign(); });
    ui["btn_getchoose"].onTap([this] { ask(shown, Request("combineFemaleHeroPiece", chosen).store(ladiesChanged(shown, [this] { assign(); }))); });
    ui["btn_forceGet"].onTap([this] { FemaleHeroOperate::jumpToPalaceGarthAfterForceGet(shown, chosen); });
  }

 private:
  void open(const Args& given) override {                  // the hero
    hero = given.el(1).as<int>();
    // No lady has the id 0, so it stands for nobody chosen and for no tip open.
    chosen = explained = 0;
    begin();
  }

  void refresh() override {
    const std::vector<Candidate> all =
        candidatesFor(hero, Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO), Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO_PIECE));
    fillList(ui["list_hero"], "lady_card", all, [this](const Widget& cell, const Candidate& each) {
      drawLady(cell, each.lady);
      drawMarks(cell, {.recommended = each.recommended, .callable = each.callable, .missing = !each.owned});
      cell["img_select"].show(each.lady.id() == chosen && each.owned);
      cell.onTap([this, cell, id = each.lady.id()] {
        chosen = id;
        refresh();
        explain(cell);
      });
    });
    // With nobody chosen, or a lady who has dropped out of the list, this is an empty Candidate
    // with all flags false. Then only the assign button shows, and it is disabled.
    const auto found = std::ranges::find(all, chosen, [](const Candidate& each) { return each.lady.id(); });
    const Candidate now = found == all.end() ? Candidate() : *found;
    drawPair({now.lady, hero}, static_cast<bool>(now.lady));
    ui["btn_getchoose"].show(now.callable);
    // At most one of the three buttons shows. A callable lady has btn_getchoose, one who is owned
    // and not callable has btn_choose, and one who is neither has btn_forceGet, if her
    // is_market_inner is 1.
    ui["btn_choose"].show(!now.lady || (now.owned && !now.callable)).enable(static_cast<bool>(now.lady));
    ui["btn_forceGet"].show(now.lady && !now.owned && !now.callable && now.lady.known()["is_market_inner"].whole() == 1);
  }

  // A second tap takes the tip away, and so does a while.
  void explain(const Widget& cell) {
    constexpr double kSeconds = 3, kTap = 0.5;
    // Drops the timers of the tip before; otherwise its three seconds would run out on the new tip
    // and close it early.
    tip.end();
    // exchange() stores the new lady and returns the old one. The first tap on lady 7 returns 0
    // and opens the tip; the second returns 7, so the tip closes and explained goes back to 0,
    // ready for a third tap to open it again.
    if (std::exchange(explained, chosen) == chosen) {
      explained = 0;
      return InfoTip::closeTip();
    }
    const std::string way = ConfigData::find("female_hero", chosen)["fh_desc1"].text();
    const Runs below = way.empty() ? Runs() : runs("获得途径：{1}", {Colors::WHITE}, {way}, 24);
    // The id is kept with the function, so a late call can't forget another lady who was tapped in
    // the meantime.
    const auto forget = [this, id = chosen] {
      if (explained == id) explained = 0;
    };
    InfoTip::showCommonItem(
        {LADY_CARD, chosen}, cell, [this, forget] { tip.after(kTap, forget); }, below);   // the tap that takes it away still counts
    tip.after(kSeconds, [] { InfoTip::closeTip(); });
  }

  // She is asked about only if she serves a hero already; her hero() is 0 otherwise, the warning
  // stays empty and join() sends the request straight away.
  void assign() {
    Runs warning;
    if (const int before = ladyBy(chosen).hero()) {
      const std::string her = ConfigData::getFemaleHeroName(chosen);
      warning = runs("女将{1}已经被委派给武将{2}，本次委派会导致{3}下阵并清空亲昵度，并让未出师的子女离家出走，是否继续委派？", {},
                     {her, ConfigData::getHeroName(before), her});
    }
    join(chosen, hero, warning, [this] {
      openDialog("FemaleHeroDetail", hero);
      close();
    });
  }
  // The timers call back into this dialog, so they must not outlive its closing.
  void closed() override { tip.end(); }

  int hero = 0, chosen = 0, explained = 0;
  Scope tip;
};
const DialogEntry<ChooseFemaleHero> ladies{"ChooseFemaleHero", {.layout = "ChooseFemaleHero", .sample = {2000203}}};

// The other way round: the lady is fixed and the hero is chosen. It uses the same layout as the
// chooser for ladies, but no marks on its cells.
class ChooseHero : public Chooser {
 public:
  ChooseHero() : Chooser("选择武将", "", "确定") {
    ui["btn_choose"].onTap([this] { assign(); });
  }

 private:
  void open(const Args& given) override {                  // the lady
    lady = given.el(1).as<int>();
    chosen = 0;
    begin();
  }

  void refresh() override {
    fillList(ui["list_hero"], "lady_card", heroesInOrder(), [this](const Widget& cell, int hero) {
      const HeroFace face = faceOf(HeroOperate::getHeroByHid(hero));
      drawHero(cell, face);
      cell["name"].text(face.name);
      drawMarks(cell, {});
      cell["img_select"].show(hero == chosen);
      cell.onTap([this, hero] {
        chosen = hero;
        refresh();
      });
    });
    drawPair({ladyBy(lady), chosen}, chosen != 0);
    ui["btn_choose"].enable(chosen != 0);
  }

  static std::vector<int> heroesInOrder() {                // by duty, the best first
    std::vector<int> all;
    for (const Duty duty : {Duty::Army, Duty::Wall, Duty::Resource, Duty::Free}) {
      std::vector<int> some = HeroOperate::ids(duty);
      // Each duty is sorted by itself and then appended, so a hero of the army stands before a
      // better one on the wall. The negated quality puts 5 before 4, and equal ones go by id.
      std::ranges::sort(some, {}, [](int hero) { return std::pair(-HeroOperate::getHeroByHid(hero).quality(), hero); });
      all.insert(all.end(), some.begin(), some.end());
    }
    return all;
  }

  void assign() {
    Runs warning;
    // Here the question is about the lady whom the chosen hero has now, since she is the one who
    // would have to go.
    if (const Lady before{FemaleHeroOperate::getFemaleInfoByHid(chosen)}) {
      const std::string her = ConfigData::getFemaleHeroName(before.id());
      warning = runs("武将{1}已委派了女将{2}，本次委派会导致{3}下阵并清空亲昵度，并让未出师的子女离家出走，是否继续委派？", {},
                     {ConfigData::getHeroName(chosen), her, her});
    }
    join(lady, chosen, warning, [this] { close(); });
  }

  int lady = 0, chosen = 0;
};
const DialogEntry<ChooseHero> heroes{"ChooseHero", {.layout = "ChooseFemaleHero", .sample = {16}}};

}  // namespace
