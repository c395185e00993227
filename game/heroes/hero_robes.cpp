// The robes of a hero: how he looks in the one he wears, what all that he has give him for ever, and the way to more.
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/heroes/hero_face.h"
#include "game/items/remedy.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "game/player/player_events.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kOwnFace = -1;

struct Robe {
  int id = kOwnFace;
  bool owned = true, worn = false, inShop = false;
  std::string name{}, portrait{}, origin{};                // portrait: its index
};

// What he wears first, then what he has, then all others; the newest before.
std::vector<Robe> robesOf(int hero) {
  const Json owned = HeroOperate::getOwnedSkinByHid(hero), others = HeroOperate::getNotOwedSkinByHid(hero);
  const std::string face = Hero{ConfigData::row("hero", hero)}.picture();
  std::vector<Robe> all{
      {.worn = HeroOperate::getHeroCurSkin(hero) == face, .name = tr("{1}-默认皮肤", {ConfigData::getHeroName(hero)}), .portrait = face}};
  for (const Json& row : ConfigData::rows("hero_skin")) {
    if (Skin{row}.hero() != hero) continue;
    const Skin skin{ConfigData::getSkinInfo(Skin{row}.id(), owned, others)};
    all.push_back({.id = skin.id(),
                   .owned = skin.owned(),
                   .worn = skin.worn(),
                   .inShop = skin.row["isEnterShop"].whole() > 0,
                   .name = skin.row["name"].text(),
                   .portrait = skin.picture(),
                   .origin = skin.row["desc"].text()});
  }
  std::ranges::sort(all, std::greater(), [](const Robe& robe) { return std::tuple(robe.worn, robe.owned, robe.id); });
  return all;
}

// What follows the hero's name, which stands above it: "聂无双-赤焰", "Nie Wushuang: Flame".
std::string titleOf(const std::string& robe, const std::string& hero) {
  if (!robe.starts_with(hero)) return robe.substr(robe.find('-') + 1);
  const size_t title = robe.find_first_not_of("-: ", hero.size());
  return title == robe.npos ? "" : robe.substr(title);
}

// What robes bring all together, and each of them by kind.
struct Bonus {
  int64_t attack = 0, defence = 0, soldiers = 0, aptitude = 0;
};
struct Kind {
  int ability;                                             // ABILITY_TYPE
  const char* text;
  int64_t Bonus::* sum;
};
constexpr Kind kKinds[] = {{ABILITY_TYPE::ABILITY_TYPE_ATK, "攻击+{1}", &Bonus::attack},
                           {ABILITY_TYPE::ABILITY_TYPE_DEF, "防御+{1}", &Bonus::defence},
                           {ABILITY_TYPE::ABILITY_TYPE_BLOOD_ONE_COLOUM, "兵力+{1}", &Bonus::soldiers},
                           {ABILITY_TYPE::ABILITY_TYPE_BLOOD_4_COLOUM, "兵力+{1}", &Bonus::soldiers},
                           {ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC, "资质+{1}", &Bonus::aptitude}};

std::vector<std::pair<Kind, int64_t>> gainsOf(int robe) {
  std::vector<std::pair<Kind, int64_t>> all;
  for (const auto& [type, value] : ConfigData::getSkinAddInfo(robe))
    if (const auto kind = std::ranges::find(kKinds, type, &Kind::ability); kind != std::end(kKinds))
      all.emplace_back(*kind, kind->sum == &Bonus::aptitude ? (value * 3 + 500) / 1000 : value);
  return all;
}

class HeroRobes : public Dialog {
 private:
  void open(const Args& given) override {
    id = given.el(1).as<int>();
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    refresh();
  }

  void refresh() override {
    const Hero hero = HeroOperate::getHeroByHid(id);
    if (!hero) return close();                             // he has left the player
    const std::vector<Robe> robes = robesOf(id);
    const std::string name = ConfigData::getHeroName(id);
    ui["figure"].picture(getHeroHeadPath(HeroOperate::getHeroCurSkin(id), 2));
    ui["aura"].color(QUA_CLR[hero.quality()]);
    drawGlory(ui["glory"], hero.quality());
    ui["values"]["lbl_name"].text(name).color(Colors::hero(hero.quality()));
    ui["values"]["lbl_title"].text(titleOf(robes.front().name, name));
    Bonus bonus;
    for (const Robe& robe : robes)
      if (robe.owned)
        for (const auto& [kind, value] : gainsOf(robe.id)) bonus.*kind.sum += value;
    drawValues(hero, bonus);
    fillList(ui["list"], "HeroFace_item", robes, [this](const Widget& cell, const Robe& robe) { draw(cell, robe); });
  }

  void drawValues(const Hero& hero, const Bonus& bonus) const {
    const Growth growth = ConfigData::std_getHeroInc(hero.row);
    const struct {
      const char *part, *text;
      int64_t all, more;
    } kLines[] = {{"atk", "攻击：{1}", hero.attack(), bonus.attack},
                  {"def", "防御：{1}", hero.defence(), bonus.defence},
                  {"blood", "兵力：{1}", hero.maxSoldiers(), bonus.soldiers},
                  {"inc", "资质：{1}", growth.base, bonus.aptitude}};
    for (const auto& line : kLines) {
      ui[line.part]["value"].text(tr(line.text, {line.all - line.more}));
      ui[line.part]["more"].text(line.more > 0 ? fmt::format("+{}", line.more) : "");
    }
    if (growth.quality > 0) ui["inc"]["more"].text(fmt::format("+{}{}", growth.quality, ui["inc"]["more"].text()));
    ui["inc"]["more"].color(DarkWindowTxtColorByQua[hero.quality()]);
  }

  void draw(const Widget& cell, const Robe& robe) {
    constexpr float kText = 24;
    constexpr Color kAbility{122, 88, 56};
    cell["face"].picture(getHeroHeadPath(robe.portrait));
    cell["qua"].picture(getGeneralTxBgByQua(0));
    cell["ground"].picture("look/face-plain.png");
    cell["seal"].hide();
    cell["img_shade"].show(!robe.owned);
    cell["img_lock"].show(!robe.owned);
    cell["lbl_name"].text(robe.name);
    std::string gains;
    for (const auto& [kind, value] : gainsOf(robe.id)) gains += tr(kind.text, {value}) + "\n";
    write(cell["pnl_ability"], {RTE(gains, kText, kAbility)});
    cell["lbl_state"].text(tr(robe.owned ? "永久拥有" : "未解锁")).color(robe.owned ? LightWindowTxtColor::GREEN : LightWindowTxtColor::RED);
    cell["btn_use"].show(robe.owned && !robe.worn).onTap([this, skin = robe.id] { wear(skin); });
    cell["lbl_used"].show(robe.worn);
    cell["btn_shop"].show(!robe.owned && robe.inShop).onTap([skin = robe.id] {
      openShop(Shelf::ROBES, {}, Json::map({{"type", "skin"}, {"id", skin}}));
    });
    cell["lbl_from"].show(!robe.owned && !robe.inShop).text(robe.origin);
  }

  void wear(int skin) {
    const auto keep = [hero = id, skin](const Reply&) { HeroOperate::changeHeroSkinStatus(hero, skin); };
    ask(shown, Request("setHeroSkin", id, skin).wait(Wait::Box).tell(Tell::Toast).once().store(keep));
  }

  int id = 0;
};
const DialogEntry<HeroRobes> entry{"HeroFace", {.layout = "HeroFace", .title = "武将皮肤", .sample = {2000305}}};

}  // namespace
