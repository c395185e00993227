#include "game/battle/power_advice.h"

#include "game/buildings/academy.h"
#include "game/city/building_manager.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_level.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

constexpr int kSlots = 6;                                  // kinds of gear, and of artifacts

struct Forces {                                            // of the player, as they were sent
  std::vector<Hero> heroes{};
  std::vector<Gear> gear{};
};
template <class List, class Worth> int64_t sum(const List& list, Worth worth) {
  int64_t all = 0;
  for (const auto& each : list) all += worth(each);
  return all;
}
int64_t washed(const Gear& piece) {
  return sum(piece.skills(), [](const GearSkill& skill) { return skill.level; });
}

// What is shown of each hero, piece or artifact; the weakest is marked.
struct Slot {
  std::string icon{};
  int quality = 0;
  std::string name{}, mark{};
  Color color = kWhite;
};
std::vector<Slot> heroSlots(const Forces& forces, const char* mark, const std::function<int64_t(const Hero&)>& worth) {
  const auto weakest = std::ranges::min_element(forces.heroes, {}, worth);
  std::vector<Slot> all;
  for (const Hero& hero : forces.heroes)
    all.push_back({.icon = getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id())),
                   .quality = hero.quality(),
                   .name = nameWithLevel(faceOf(hero)),
                   .mark = &hero == &*weakest ? tr(mark) : "",
                   .color = DarkWindowTxtColorByQua[hero.quality()]});
  return all;
}
std::vector<Slot> byLevel(const Forces& forces) { return heroSlots(forces, "建议升级", &Hero::level); }
std::vector<Slot> byQuality(const Forces& forces) { return heroSlots(forces, "资质过低", &Hero::quality); }
std::vector<Slot> byGear(const Forces& forces) {
  std::vector<Slot> all = heroSlots(forces, "", &Hero::level);
  for (size_t i = 0; i < all.size(); ++i) all[i].mark = tr("装备 （{1}/6）", {std::ranges::count(forces.gear, forces.heroes[i].id(), &Gear::hero)});
  return all;
}

std::vector<Slot> gearSlots(const Forces& forces) {        // the best that his smith can forge, and how many wear it
  const int level = Uinfo::getBuildingLvByType(BuildingType::BLACKSMITH);
  const Json forged = ConfigData::rows("lv_equip");
  std::vector<Slot> all;
  for (int kind = 1; kind <= kSlots; ++kind) {
    int best = 0;
    for (const Json& row : forged)
      if (row["type"].whole() == kind && row["blv"].whole() <= level) best = std::max(best, row["qua"].as<int>());
    const auto worn = std::ranges::count_if(forces.gear, [=](const Gear& piece) { return piece.slot() == kind && piece.quality() == best; });
    all.push_back({.icon = getEquipImgByIndex(100 + kSlots * (std::max(1, best) - 1) + kind),
                   .quality = best,
                   .name = tr("({1}/{2})", {worn, forces.heroes.size()}),
                   .color = DarkWindowTxtColorByQua[best]});
  }
  return all;
}

std::vector<Slot> artifactSlots(const Forces&) {
  constexpr int kItem = 20000, kMade = 6;
  const Json artifacts = Uinfo::getInfoFromLocal(InfoType::WEAPON);
  int64_t least = 0;
  for (const Json& each : artifacts)
    if (const int64_t level = each["lv"].whole(); level > 0 && (least == 0 || level < least)) least = level;
  std::vector<Slot> all;
  for (const Json& each : artifacts) {
    const int64_t level = each["lv"].whole();
    const bool marked = level > 0 && level == least;
    all.push_back({.icon = level > 0 ? getItemPath(kItem + each["type"].as<int>()) : "look/lock.png",
                   .quality = level > 0 ? kMade : 0,
                   .name = level > 0 ? tr("Lv.{1}", {level}) : tr("未开启"),
                   .mark = marked ? tr("建议升级") : ""});
    if (marked) least = -1;                                // the first of equals
  }
  return all;
}

// What an army can lack, by the numbers of the configuration, and where it is mended.
struct Lack {
  int number;
  bool (*falls)(const Forces&, const Json& wanted);
  const char *title, *button;
  int building;
  const char *missing, *dialog;
  std::vector<Slot> (*slots)(const Forces&) = nullptr;
  std::vector<std::pair<const char*, int>> lines{};        // rules, in the colours of qualities
};
template <int tech> bool unknown(const Forces&, const Json&) { return !Known().has(tech); }
const std::vector<Lack>& lacks() {
  using namespace BuildingType;
  constexpr const char *kNoSmith = "铁匠铺尚未建造", *kNoAcademy = "太学院尚未建造";
  static const std::vector<Lack> all{
      {1, [](const Forces& own, const Json& wanted) { return sum(own.heroes, std::mem_fn(&Hero::level)) < wanted["a_h_lv"].whole(); },
       "武将等级太低，建议升级武将等级", "快速升级", SHOP, "商店尚未建造", "UseItem_hero_exp", byLevel},
      {2, [](const Forces& own, const Json& wanted) { return sum(own.heroes, std::mem_fn(&Hero::quality)) < wanted["b_h_qua"].whole(); },
       "武将资质过低，建议招募更高级武将", "聚贤馆", TAVERN, "聚贤馆尚未建造", "HeroStore", byQuality},
      {3, [](const Forces& own, const Json& wanted) { return std::ssize(own.gear) < wanted["c_e_count"].whole(); },
       "武将装备未齐全，需要打造更多的装备", "铁匠铺", BLACKSMITH, kNoSmith, "EquipComb", byGear},
      {4, [](const Forces& own, const Json& wanted) { return sum(own.gear, std::mem_fn(&Gear::quality)) < wanted["d_e_qua"].whole(); },
       "武将装备品质过低，需要打造更高级装备", "铁匠铺", BLACKSMITH, kNoSmith, "EquipComb", gearSlots},
      {5,
       [](const Forces&, const Json& wanted) {
         return sum(Uinfo::getInfoFromLocal(InfoType::WEAPON), [](const Json& each) { return each["lv"].whole(); }) < wanted["e_w_lv"].whole();
       },
       "国器等级过低，需要提升国器等级", "国器", 0, "国器开放需要达到50级", "WeaponMod", artifactSlots},
      {6,
       unknown<94>,
       "【研究科技：统帅力1级】，增加武将个数",
       "太学院",
       LIBRARY,
       kNoAcademy,
       "ModTech",
       nullptr,
       {{"[科技：统帅力0级]：招募武将2个", 1}, {"[科技：统帅力1级]：招募武将3个", 1}}},
      {7,
       unknown<30>,
       "【研究科技：点兵术1级】，增加士兵排数",
       "太学院",
       LIBRARY,
       kNoAcademy,
       "ModTech",
       nullptr,
       {{"[科技：点兵术0级]：士兵排数2排", 1}, {"[科技：点兵术1级]：士兵排数3排", 1}}},
      {8,
       unknown<149>,
       "【研究科技：统帅力2级】，增加武将个数",
       "太学院",
       LIBRARY,
       kNoAcademy,
       "ModTech",
       nullptr,
       {{"[科技：统帅力1级]：招募武将3个", 1}, {"[科技：统帅力2级]：招募武将4个", 1}}},
      {9,
       unknown<35>,
       "【研究科技：点兵术2级】，增加士兵排数",
       "太学院",
       LIBRARY,
       kNoAcademy,
       "ModTech",
       nullptr,
       {{"[科技：点兵术1级]：士兵排数3排", 1}, {"[科技：点兵术2级]：士兵排数4排", 1}}},
      {10,
       [](const Forces& own, const Json& wanted) { return sum(own.gear, washed) < wanted["f_e_wlv"].whole(); },
       "装备洗炼偏低，需要洗炼出更高级装备技能",
       "洗炼铺",
       WASH,
       "洗炼铺尚未建造",
       "ModWash",
       nullptr,
       {{"蓝色装备：技能最高等级 Lv.2", 2},
        {"绿色装备：技能最高等级 Lv.3", 3},
        {"金色装备：技能最高等级 Lv.4", 4},
        {"红色装备：技能最高等级 Lv.5", 5}}}};
  return all;
}
const Lack* lackOf(int64_t number) {
  const auto found = std::ranges::find(lacks(), number, &Lack::number);
  return found == lacks().end() ? nullptr : &*found;
}

Forces forcesOf(const std::vector<int>& heroes) {
  Forces forces;
  for (const int id : heroes) {
    const Hero hero = HeroOperate::getHeroByHid(id);
    if (!hero) continue;
    forces.heroes.push_back(hero);
    const Json worn = Uinfo::getInfoFromLocal(InfoType::EQUIP, id);
    for (const Json& piece : worn) forces.gear.push_back({piece});
  }
  return forces;
}

class PromotePower : public Dialog {
 public:
  PromotePower() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_go"].onTap([this] { go(); });
  }

 private:
  void open(const Args& given) override {                  // what is lacking, and the heroes who were sent
    lack = lackOf(given.el(1).whole());
    heroes.clear();
    for (const Json& hero : given.el(2)) heroes.push_back(hero.as<int>());
    if (lack)
      refresh();
    else
      close();
  }

  void refresh() override {
    const std::vector<Slot> slots = lack->slots ? lack->slots(forcesOf(heroes)) : std::vector<Slot>();
    ui["lb_title"].text(tr(lack->title));
    ui["btn_go"].text(tr(lack->button));
    const auto draw = [](const Widget& cell, const Slot& slot) {
      cell["icon"].picture(slot.icon);
      drawQuality(cell, slot.quality);
      cell["name"].text(slot.name).color(slot.color);
      cell["mark"].text(slot.mark).color(DarkWindowTxtColor::PURPLE);
    };
    const int count = static_cast<int>(slots.size());
    fillGrid(ui["slots"], "power_slot", slots, draw, {.columns = count > 4 ? 3 : std::max(1, count)});   // an army stands in one row
    fillList(ui["lines"], "power_rule", lack->lines,
             [](const Widget& cell, const auto& line) { cell["text"].text(tr(line.first)).color(DarkWindowTxtColorByQua[line.second]); });
  }

  void go() {
    constexpr int kArtifacts = 50;                         // from that level on
    const Lack& wanted = *lack;
    // Who has pills needs no shop to raise his heroes.
    const bool holdsPills = std::ranges::any_of(kPills, [](const Pill& pill) { return getItemNum(pill.item) > 0; });
    const bool isMissing = wanted.building ? !Uinfo::hasBuilding(wanted.building) : Uinfo::getPlayerLv() < kArtifacts;
    if (isMissing && !(holdsPills && wanted.building == BuildingType::SHOP)) return tell(Tell::Window, runs(wanted.missing));
    close();
    DialogManager.closeDialogByName("BattleAfter");        // he is in the city now
    const bool waits = wanted.number != 4 && wanted.building && ProduceTeam::isReady(wanted.building);
    if (waits) return BuildingManager::gotoBuilding(wanted.building);
    const std::vector<Hero> sent = forcesOf(heroes).heroes;
    if (wanted.slots == byLevel && !sent.empty())
      openDialog(wanted.dialog, Json(), std::ranges::min_element(sent, {}, &Hero::level)->row);     // who is marked
    else if (wanted.building == BuildingType::LIBRARY)
      openDialog(wanted.dialog, 1);
    else
      openDialog(wanted.dialog);
  }

  const Lack* lack = nullptr;
  std::vector<int> heroes;
};
const DialogEntry<PromotePower> entry{"PromotePower", {.layout = "PromotePower", .sample = {1, Json::array({2000304, 2000305})}}};

}  // namespace

void advisePower(int mission, const std::vector<int>& sent) {
  const Json wanted = ConfigData::find("mission_fight_cfg", mission);
  std::vector<int> army = sent;
  for (const int id : HeroOperate::ids(Duty::Army))
    if (army.size() < 4 && !std::ranges::count(army, id)) army.push_back(id);
  const Forces forces = forcesOf(army);
  Json heroes = Json::array();
  for (const int id : sent) heroes.add(id);
  for (const int64_t number : numbers(wanted["inform_seq"].text(), '|'))
    if (const Lack* const lack = lackOf(number); lack && lack->falls(forces, wanted)) return openDialog("PromotePower", number, heroes);
  tell(Tell::Window, runs("请您再接再厉！"));
}
