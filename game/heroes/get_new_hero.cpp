// A hero has joined the player, or has come again and brings general's orders.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_face.h"
#include "game/items/items.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/ui/queued_dialog.h"

namespace {

// What can be done about him. Known: he was there already, and any touch goes on.
enum class Next { Known, Close, Enable, Hall };
constexpr const char* kWays[] = {"", "朕知道了", "上阵", "聚贤馆"};

Next nextOf(int hero, int64_t orders) {
  const std::vector<int> army = HeroOperate::ids(Duty::Army);
  if (orders > 0) return Next::Known;
  if (std::ranges::count(army, hero)) return Next::Close;
  if (std::ssize(army) < HeroOperate::slots(Duty::Army)) return Next::Enable;
  return DialogList::shown("PveGetHero") || DialogList::shown("HeroVisit") ? Next::Close : Next::Hall;
}

class GetNewHero : public QueuedDialog {
 public:
  GetNewHero() {
    ui["btn_main"].onTap([this] { go(); });
    ui["pnl_back"].onTap([this] {
      if (next == Next::Known) close();
    });
  }
  bool escape() override {                                 // there is no other way out
    if (next == Next::Known) return false;
    if (next == Next::Enable)
      go();
    else
      close();
    return true;
  }

 private:
  // Who, how many orders if he was there already, what follows, and with "top" what was bought to meet him: {heroVisit_one}.
  void show(const Args& given) override {
    id = given.el(1).as<int>();
    const int64_t orders = given.el(2).whole();
    drawHero();
    const Items bought = given.el(4).text() == "top" ? getRewardTable(given.el(5)["heroVisit_one"]) : Items();
    ui["pnl_title"].show(bought.empty());
    ui["pnl_reward"].show(!bought.empty());
    if (!bought.empty())
      write(ui["pnl_reward"],
            runs("得到|{1}*{2}|，并获赠新武将：", {Colors::GREEN, Colors::GOLD, Colors::GREEN},
                 {getItemInfo(bought.front()).name, bought.front().count}, 24),
            kCentred);
    ui["lbl_orders"].text(tr("已拥有此英雄，自动转化为将令*{1}", {orders}));
    offer(nextOf(id, orders));
  }

  void drawHero() const {
    const Hero hero{ConfigData::row("hero", id)};
    const Growth growth = ConfigData::getHeroInitInc(id);
    const Color color = Colors::hero(hero.quality());
    ui["figure"].picture(getHeroHeadPath(hero.picture(), 2));
    ui["aura"].color(QUA_CLR[hero.quality()]);
    drawGlory(ui["glory"], hero.quality());
    ui["qua"].picture(getGeneralTxBgByQua(hero.quality()));
    ui["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop()));
    ui["name"].text(tr("{1}({2})", {ConfigData::getHeroName(id), MILITARY_NAME(hero.troop())})).color(color);
    ui["said"].text(tr(hero.row["h_desc"].text()));
    ui["total"].text(std::to_string(growth.base));
    ui["more"].text(growth.quality > 0 ? fmt::format("+{}", growth.quality) : " ").color(color);
    ui["atk"]["value"].text(std::to_string(growth.attack));
    ui["def"]["value"].text(std::to_string(growth.defence));
    ui["blood"]["value"].text(std::to_string(growth.soldiers));
  }

  void offer(Next what) {
    next = what;
    const bool isKnown = next == Next::Known;
    ui["btn_main"].show(!isKnown).text(tr(kWays[static_cast<size_t>(next)]));
    ui["lbl_orders"].show(isKnown);
    ui["lbl_close"].show(isKnown);
  }

  void go() {
    if (next == Next::Close) return close();
    if (next == Next::Enable) {
      offer(Next::Close);                                  // when he is refused
      return assign(shown, id, Duty::Army, [this] { close(); });
    }
    DialogManager.closeAllDialog();
    openDialog("HeroStore", id);
  }

  void left(const Args& given) override {
    session().after(0, [then = given.call(3)] { then({}); });
  }

  int id = 0;
  Next next{};
};
const DialogEntry<GetNewHero> entry{"GetNewHero", {.layout = "GetNewHero", .presents = true, .sample = {2000208}}};

}  // namespace
