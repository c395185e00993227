/*
 * Draws equipment and treasures, puts them on heroes and takes them off, and works out what
 * recasting gives. Both sorts share the type Gear, and gear.treasure() picks the tables, pictures,
 * requests and kept records that go with each. wear() and takeOff() touch the kept records only
 * when the reply is there: the bag changes through reduceItems() and addItems(), and what the hero
 * wears is fetched anew.
 */
#include "game/items/gear.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/items/gain.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/ui/screen_fit.h"

namespace {

Widget star(const Widget& cell, int place) { return cell[fmt::format("star_{}", place)]; }

void drawStars(const Widget& cell, const Gear& gear) {
  const std::vector<GearSkill> skills = gear.skills();
  for (int place = 1; place <= Gear::kSkills; ++place) {
    // Quality 1 and below shows no stars: the empty skill has no type, which hides them. From
    // quality 2 up the list must hold kSkills entries, as it is read by place.
    const GearSkill skill = gear.quality() > 1 ? skills[static_cast<size_t>(place - 1)] : GearSkill();
    star(cell, place).picture(skill.full ? "ui_hp/icon/icon_0127.png" : "ui_hp/icon/icon_0126.png").show(skill.type);
  }
}

// The signs of its skills, in parts numbered from 1; more: what else such a part says.
template <class More> void drawPlaces(const Widget& parent, const char* part, const std::vector<GearSkill>& skills, More more) {
  constexpr int kFull = 5, kOpen = 3;                      // frames
  int place = 0;
  for (const GearSkill& skill : skills) {
    const Widget cell = parent[fmt::format("{}_{}", part, ++place)];
    cell.show(skill.type);
    // An empty place is hidden but keeps its number: if the second skill is missing, the third is
    // still drawn in part 3.
    if (!skill.type) continue;
    cell["icon"].picture(getWashSkillIcon(skill.type));
    cell["qua"].picture(fmt::format("look/frame-{}.png", skill.full ? kFull : kOpen));
    more(cell, skill);
  }
}

std::vector<GearSkill> skillsAtWork(const Gear& gear) {    // a treasure has a list of its own for them, with the hidden ones
  if (!gear.treasure()) return gear.skills();
  std::vector<GearSkill> all;
  // A skill counts as full once its level reaches the piece's e_max_star_level: with 5 there,
  // level 4 is still open.
  for (const auto& [type, level] : ConfigData::getSeasonTreasurePropStr(gear.row, 0).skills)
    all.push_back({type, level, level >= gear.row["e_max_star_level"].whole()});
  // Filled up with empty skills, so that drawPlaces() also reaches the cells left over and hides
  // them. A longer list is cut to the places that exist.
  all.resize(Gear::kSkills);
  return all;
}

Json recastRow(const Gear& gear, int64_t level) {          // of its kind of recast
  // The first level's row names the value_type under which the values of all levels stand. A make
  // without such a row can't be recast, and the empty answer tells the caller so.
  const Json first = ConfigData::find("equip_recast", gear.make(), 1);
  return first ? ConfigData::find("equip_recast_value", first["value_type"].whole(), level) : first;
}

void tellWorn(const Gear& gear, int hero) {
  const int64_t quality = HeroOperate::getHeroByHid(hero).quality();
  tell(Tell::Toast, runs("{1}|已装备到|{2}", {Colors::equip(gear.quality()), Colors::WHITE, Colors::hero(quality)},
                         {gear.treasure() ? Json(gear.name()) : gear.row["e_name"], ConfigData::getHeroName(hero)}, 25));
}

int kindOf(const Gear& gear) { return gear.treasure() ? TREASURE : EQUIPMENT; }

void putIntoBag(Gear gear) {
  // The row may still name the hero who wore the piece; in the bag it belongs to nobody.
  gear.row.set("hero_id", 0);
  // addItems() changes the bag and its used room together. Show::None, because a piece that comes
  // off a hero is no gain to tell of.
  addItems({{kindOf(gear), 1, gear.row}}, Show::None);
}

void fetchWearer(const Gear& gear, int hero) {             // how strong he is now
  HeroOperate::refreshOneHeroFromServer(hero);
  // Equipment and treasures are kept apart for each hero, so only the record that this piece
  // belongs to is fetched.
  refetch(session(), {{gear.treasure() ? InfoType::HEROSEASONTREASURE : InfoType::EQUIP, hero}, InfoType::SOLDIERS, InfoType::PLAYER});
}

}  // namespace

std::string gearPicture(const Gear& gear) {
  return gear.treasure() ? getTreasureImgByIconID(ConfigData::find("season_talisman", gear.make())["icon"].as<int>())
                         : getEquipImgByIndex(gear.make());
}

void drawGear(const Widget& cell, const Gear& gear) {
  cell["icon"].picture(gear ? gearPicture(gear) : "");
  cell["qua"].picture(gear ? getItemBgByQua(gear.quality()) : "");
  cell["lock"].hide();
  cell["recast"].text(gear.recast() > 0 ? fmt::format("+{}", gear.recast()) : "");
  drawStars(cell, gear);
}

void drawEmptySlot(const Widget& cell, int slot) {
  // Goes first, since it clears the recast and stars of a piece drawn here before. It also sets
  // icon, qua and lock, which the lines below then replace.
  drawGear(cell, {});
  cell["icon"].picture(fmt::format("equip/type_bg/{}.jpg", slot));
  cell["qua"].picture(getItemBgByQua(0));
  // Slots below kFirstTreasure are for equipment and never show the lock.
  cell["lock"].show(slot >= Gear::kFirstTreasure && !treasuresOpen());
}

void drawSkillLines(const Widget& parent, const Gear& gear) {
  const char* const table = gear.treasure() ? "talisman_wash" : "wash";
  drawPlaces(parent, "wash", gear.skills(), [table](const Widget& line, const GearSkill& skill) {
    const std::string name = ConfigData::find(table, skill.type, skill.level)["w_name"].text();
    line["lbl_skill"].text(tr("lv.{1} {2}", {skill.level, name})).color(skill.full ? DarkWindowTxtColor::GOLD : DarkWindowTxtColor::CUSTOM);
  });
}

void drawSkills(const Widget& parent, const Gear& gear) {
  drawPlaces(parent, "skill", skillsAtWork(gear),
             [](const Widget& cell, const GearSkill& skill) { cell["lv"].text(fmt::format("Lv.{}", skill.level)); });
}

void drawProps(const Widget& parent, const Gear& gear, int troop) {
  // Equipment is put into the form of a treasure with one main text and no season text, so that
  // the two lines below serve both.
  const auto props = gear.treasure() ? ConfigData::getSeasonTreasurePropStr(gear.row, currentSeason().awake(), troop)
                                     : ConfigData::TreasureProps{.main = {ConfigData::getEquipPropStr(gear.row)}};
  // Only the first text of each list is shown, and front() on an empty list would be undefined.
  parent["lbl_prop"].text(props.main.empty() ? "" : props.main.front());
  parent["lbl_season"].show(!props.season.empty()).text(props.season.empty() ? "" : props.season.front());
}

void shine(const Widget& thing, int64_t quality) { thing["aura"].color(DarkWindowTxtColorByQua[quality]); }

void standAbove(const Widget& tip, const Widget& piece) {
  const Size own = tip.size(), place = piece.size();
  // The middle of the piece's upper edge. Unscaled and with its corner at 0, 0, a piece of 100 by
  // 80 gives 50, 80, and a tip of 200 by 60 is then put at 150, 110.
  const Point top = piece.node()->toWorld({place.width / 2, place.height});
  standAt(tip, {top.x + own.width / 2, top.y + own.height / 2});
}

void drawWearer(const Widget& cell, const Hero& hero) {
  cell["name"].text(hero ? ConfigData::getHeroName(hero.id()) : "");
  cell["face"].picture(hero ? getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id())) : "ui_hp/button/btn_053.png");
  // Without a hero the picture is still set, but the seal stays hidden.
  cell["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop())).show(static_cast<bool>(hero));
  drawQuality(cell, hero.quality());
}

Gear wornBy(int hero, int slot) {
  const InfoType::Id kind = slot < Gear::kFirstTreasure ? InfoType::EQUIP : InfoType::HEROSEASONTREASURE;
  // A free slot gives a Gear with an empty row, which tests false in drawGear().
  return {rows::find(Uinfo::getInfoFromLocal(kind, hero), Gear::kSlot, slot)};
}

bool treasuresOpen(Tell how) {
  // The level is checked before the season, so he hears one reason at a time.
  if (!allowed({.level = 120, .text = "主公等级达到{1}级开放宝物"}, how)) return false;
  const bool on = currentSeason().on;
  if (!on) tell(how, runs("进入赛季后开放宝物"));
  return on;
}

void wear(Scope& scope, const Gear& gear, int hero, std::function<void(bool ok)> done) {
  // A treasure's request names the slot too; for equipment, hero and piece are enough.
  Request request = gear.treasure() ? Request("putOnSeasonTalisman", hero, gear.uid(), gear.slot()) : Request("putOnEquip", hero, gear.uid());
  request.tell(Tell::Toast).store([gear, hero](const Reply& reply) {
    // The count is the number of the piece, by which bookPiece() finds it in the bag.
    reduceItems({{kindOf(gear), gear.uid()}});
    // Element 2 is the piece that had the place before. Without a number there was none, and
    // nothing goes back into the bag.
    if (const Gear before{reply.el(2)}; before.uid()) putIntoBag(before);
    tellWorn(gear, hero);
    fetchWearer(gear, hero);
  });
  ask(scope, request.ended(std::move(done)));
}

void takeOff(Scope& scope, const Gear& gear, int hero, std::function<void(bool ok)> done) {
  Request request(gear.treasure() ? "putOffSeasonTalisman" : "putOffEquip", hero, gear.uid());
  request.tell(Tell::Toast).store([gear, hero](const Reply&) {
    // The reply isn't read: the piece goes back with the row that the caller had, its hero set to
    // 0.
    putIntoBag(gear);
    fetchWearer(gear, hero);
  });
  ask(scope, request.ended(std::move(done)));
}

std::string recastLock() {
  constexpr int kPalace = 33, kLevel = 166;
  const bool isOpen = allowed({.level = kLevel, .building = BuildingType::PALACE, .buildingLevel = kPalace}, Tell::Silent);
  // An empty text means open; otherwise it is the condition to show, which is why allowed() itself
  // is asked silently.
  return isOpen ? "" : tr("官府{1}级 主公{2}级开放", {kPalace, kLevel});
}

std::vector<Gear> othersOfItsMake(const Gear& gear) {
  Json same = Json::array();
  // Only the bag is searched, so pieces that heroes wear don't turn up, and the piece itself is
  // left out by its number.
  for (const Json& row : Uinfo::getInfoFromLocal(InfoType::BAG))
    if (const Gear other{row}; other.make() == gear.make() && other.uid() != gear.uid()) same.add(row);
  // Fewest stars first.
  rows::sort(same, {{"e_star", Up}});
  std::vector<Gear> all;
  for (const Json& row : same) all.push_back({row});
  return all;
}

std::optional<int64_t> nextRecastValue(const Gear& gear) {
  const int level = gear.recast() + 1;
  const Json next = recastRow(gear, level);
  // The first level reads value, later ones value_add, what that step adds. At +3 it is value_add
  // of level 4. Nothing comes back where no further level exists.
  return next ? std::optional(next[level == 1 ? "value" : "value_add"].whole()) : std::nullopt;
}

std::string recastText(const Gear& gear) {
  // value is the sum up to its level, so only the present level's row is added: e_val 100 and a
  // value of 30 at +2 make 130.
  const int64_t gained = gear.recast() > 0 ? recastRow(gear, gear.recast())["value"].whole() : 0;
  return ConfigData::getAbilityDescByType(recastRow(gear, 1)["ability_type"].as<int>(), static_cast<double>(plus(gear.row["e_val"].whole(), gained)));
}
