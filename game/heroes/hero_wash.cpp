// The wash of a hero's aptitudes: free from time to time, else for a pill or for gold.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_strip.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/washes.h"
#include "game/items/spend.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

enum Kind { Free = 1, Supreme = 2, Pill = 100 };
constexpr int kPill = 11020, kPrice = 100;

// Whom the dialog pages through, by the number that it is opened with; and where a purchase says that it began.
struct List {
  int id;
  Duty duty;
  size_t places = 0;                                       // none: as many as there are heroes
  int screen = 0;                                          // UI_TYPE
};
constexpr List kLists[] = {{1, Duty::Army, 4, UI_TYPE::HERO},
                           {11, Duty::Resource, 4, UI_TYPE::RES_HERO},
                           {21, Duty::Wall, 4, UI_TYPE::DEFENSE_HERO},
                           {0, Duty::Free},
                           {HERO_OPEN_TYPE::BATTLE_HERO_ATTACK, Duty::ArenaAttack, 3},
                           {HERO_OPEN_TYPE::BATTLE_HERO_DEFENSE, Duty::ArenaDefence, 3},
                           {HERO_OPEN_TYPE::BATTLE_HERO_ATTACK_DOWN, Duty::ArenaAttack},
                           {HERO_OPEN_TYPE::BATTLE_HERO_DEFENSE_DOWN, Duty::ArenaDefence}};
std::vector<int> heroesOf(const List& list) {
  return list.places || list.duty == Duty::Free ? HeroOperate::ids(list.duty) : HeroOperate::getExtraHeros(list.duty);
}

int64_t aptitudeOf(int hero) { return ConfigData::std_getHeroInc(HeroOperate::getHeroByHid(hero).row).all; }

class HeroWash : public Dialog {
 public:
  HeroWash() : strip(ui["strip"], [this](int hero) { choose(hero); }) {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_free"].onTap([this] { washFree(); });
    ui["btn_super"].onTap([this] {
      const Source source{.screen = list->screen, .item = GOLD, .way = WAY_TYPE::HERO_WASH};
      spend(shown,
            {.cost = gold(kPrice), .question = {.text = runs("至尊洗髓将会花费{1}元宝,是否确认?", {}, {kPrice}), .skip = &skip}, .source = source},
            [this] { wash(Supreme); });
    });
    write(ui["pnl_cost"], runs("{1}元宝", {LightWindowTxtColor::CUSTOM}, {kPrice}), kCentred);
  }

 private:
  void open(const Args& given) override {
    const auto known = std::ranges::find(kLists, given.el(2) ? given.el(2).as<int>() : kLists[0].id, &List::id);
    list = known == std::end(kLists) ? &kLists[0] : &*known;
    const std::vector<int> heroes = heroesOf(*list);
    id = given.el(1).as<int>();
    if (!std::ranges::count(heroes, id)) id = heroes.empty() ? 0 : heroes.front();
    rose = false;
    refreshOn({EventName::HERO_CHANGED, EventName::HERO_WASH_UPDATE, EventName::INFO_CHANGED});
    refresh();
    strip.scrollToChosen();
    fetchWashes(Tell::Window);
  }

  void choose(int hero) {
    id = hero;
    rose = false;
    refresh();
  }

  void refresh() override {
    const Hero hero = HeroOperate::getHeroByHid(id);
    if (!hero) return close();                             // there is none, or he has left the player
    strip.show(heroesOf(*list), id, list->places);
    drawHero(ui["hero"], faceOf(hero));
    setMightIconByHeroType(ui["hero"], hero.row);
    ui["lbl_name"].text(ConfigData::getHeroName(id)).color(Colors::hero(hero.quality()));
    ui["pnl_hero"]["aura"].color(QUA_CLR[hero.quality()]);
    drawAbove(ui["hero_above"], hero);
    drawAptitudes(hero);
    drawCount();
    const bool canWash = hero.quality() > 1;
    ui["buttons"].show(canWash);
    ui["lbl_not"].show(!canWash);
  }

  void drawAptitudes(const Hero& hero) const {
    const Growth now = ConfigData::std_getHeroInc(hero.row), most = ConfigData::getHeroMaxInc(hero.row);
    const struct {
      const char *part, *text;
      int64_t now, most;
    } kBars[] = {{"atk", "攻资质:{1}", now.attack, most.attack},
                 {"def", "防资质:{1}", now.defence, most.defence},
                 {"blood", "兵资质:{1}", now.soldiers, most.soldiers}};
    for (const auto& bar : kBars) {
      ui[bar.part]["bar"].percent(percentOf(bar.now, bar.most));
      ui[bar.part]["value"].text(tr(bar.text, {bar.now}));
      ui[bar.part]["full"].show(bar.now >= bar.most);
    }
    ui["all"]["bar"].percent(percentOf(now.all, most.all));
    ui["lbl_base"].text(tr("总资质:{1}", {now.base}));
    ui["pnl_qua"].show(now.quality > 0);
    ui["lbl_qua"].text(fmt::format("+{}", now.quality)).color(DarkWindowTxtColorByQua[hero.quality()]);
    const bool isFull = hero.row["wash_inc"].whole() == ConfigData::getMostWash(hero.quality());
    ui["img_compare"].show(isFull || rose).picture(isFull ? "ui_1334/images/img_548.png" : "ui_hp/icon/icon_0154.png");
  }

  static Kind firstKind() { return freeWashes() <= 0 && getItemNum(kPill) > 0 ? Pill : Free; }

  void drawCount() {
    constexpr float kText = 24;
    const std::initializer_list<Color> colors{kWhite, DarkWindowTxtColor::GREEN, kWhite};
    ui["btn_free"].text(tr(firstKind() == Pill ? "丹药洗髓" : "免费洗髓")).grey(firstKind() == Free && freeWashes() <= 0);
    if (firstKind() == Pill) return void(write(ui["pnl_count"], runs("消耗|1|/{1}|枚洗髓丹", colors, {getItemNum(kPill)}, kText), kCentred));
    const Runs count = runs("免费次数:|{1}|/12", colors, {freeWashes()}, kText);
    if (freeWashes() >= kMostFreeWashes) return void(write(ui["pnl_count"], count, kCentred));
    countdown(shown, ui["pnl_count"],
              {.end = nextFreeWash(), .style = TimeText::HourClock, .pattern = count + Runs{RTE("  {1}", kText, kWhite)}, .stand = kCentred});
  }

  void washFree() {
    if (firstKind() == Free && freeWashes() <= 0) return tell(Tell::Toast, runs("免费洗髓次数不足"));
    wash(firstKind());
  }

  void wash(Kind kind) {
    const auto keep = [](const Reply& reply) {
      HeroOperate::replaceOneHero(reply.el(2));
      keepWashes(reply.el(3));
      refetch(session(), {InfoType::PLAYER});
    };
    Request request = Request("washHero", id, kind).store(spentOf(GOLD, 4)).store(keep);
    if (kind == Pill) request.store(spent({{kPill, 1}}));
    ask(shown, request, [this, washed = id, before = aptitudeOf(id)](const Reply&) {
      tell(Tell::Toast, runs("洗髓成功"));
      rose = washed == id && aptitudeOf(id) > before;
      refresh();
    });
  }

  HeroStrip strip;
  const List* list = kLists;
  int id = 0;
  bool rose = false;                                       // by the last wash
  Memo skip{"skips_question_of_hero_wash", Keep::Session};
};
const DialogEntry<HeroWash> entry{"HeroWash", {.layout = "HeroWash", .sample = {2000304, 1}}};

}  // namespace
