// In which order the heroes on duty defend the city.
#include "game/config/pictures.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/line_up.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// Collects the heroes on army duty with the place each has in its record, and leaves the sorting
// to defenceOrder().
LineUp orderNow() {
  std::vector<Defender> all;
  for (const int hero : HeroOperate::ids(Duty::Army)) all.push_back({hero, HeroOperate::getHeroByHid(hero).row["in_defend"].whole()});
  return defenceOrder(all);
}

// Works on its own copy of the order: the buttons change that and redraw, and closing without
// confirming drops it. open() reads the stored order afresh.
class ChgHeroDefSetting : public Dialog {
 public:
  ChgHeroDefSetting() {
    ui["btn_cfm"].onTap([this] { confirm(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    order = orderNow();
    refresh();
  }

  void refresh() override {
    fillList(ui["list"], "chg_hero_item", order.heroes(), [this](const Widget& cell, int hero, size_t place) { draw(cell, hero, place); });
  }

  void draw(const Widget& cell, int hero, size_t place) {
    HeroFace face = faceOf(HeroOperate::getHeroByHid(hero));
    face.portrait = getHeroImagePath(hero);                // as he came, without his robe
    drawHero(cell["head"], face);
    cell["lbl_num"].text(std::to_string(place));
    cell["lbl_name"].text(tr("Lv.{1} {2}", {face.level, face.name}));
    cell["img_first"].show(place == 1);
    // Places count from 1, so the first hero has no way up, and moveUp() gets a place of 2 or
    // more.
    cell["btn_up"].show(place > 1).onTap([this, place] {
      order.moveUp(place);
      refresh();
    });
  }

  void confirm() {
    constexpr size_t kFewest = 2;                          // a lone hero needs no order
    if (order.heroes().size() < kFewest) return;
    // Takes the heroes by value, so the places booked are those that were sent, even if the order
    // is changed before the reply.
    const auto book = [heroes = order.heroes()](const Reply&) {
      for (size_t place = 0; place < heroes.size(); ++place) {
        Json row = HeroOperate::getHeroByHid(heroes[place]).row;
        // The index starts at 0 and the stored place at 1. The row is a copy, hence the
        // replaceOneHero() after it.
        row.set("in_defend", place + 1);
        HeroOperate::replaceOneHero(row);
      }
    };
    ask(shown, Request("setDefendSequence", order.text()).store(book), [this](const Reply&) { close(); });
  }

  LineUp order{};
};
const DialogEntry<ChgHeroDefSetting> entry{"ChgHeroDefSetting", {.layout = "chg_hero_def_setting"}};

}  // namespace
