/*
 * Answers common questions about the configuration by id: names, costs, sums over levels, picture
 * paths, and battle logs with names in the player's language. The usual way is to take a row from
 * ConfigData and read a column or two. row() serves where a missing entry deserves a line in the
 * log, find() where absence is an ordinary answer, as with the level after the last. Nothing is
 * kept here between calls, so each answer follows the tables as they are at that moment.
 */
#include "game/config/lookups.h"

#include "game/config/config_data.h"
#include "game/config/database.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/core/texts.h"

namespace {

std::string textOf(std::string_view table, int key, std::string_view column) { return ConfigData::row(table, key)[column].text(); }

void replaceAll(std::string& text, std::string_view what, std::string_view by) {
  // The search goes on behind the inserted text, so a name that itself contains the placeholder
  // can't cause an endless loop.
  for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size())) text.replace(at, what.size(), by);
}

std::string pairText(std::string text, int lady, int hero) {
  replaceAll(text, "{M}", ConfigData::getHeroName(hero));
  replaceAll(text, "{W}", ConfigData::getFemaleHeroName(lady));
  return text;
}

// Reads from the old list and writes to a copy, so change() sees each original value and the keys
// stay as they were.
template <class F> Json each(const Json& list, F change) {
  Json changed = list;
  for (const std::string& field : list.fields()) changed.set(field, change(list[field]));
  return changed;
}

// What a side of a battle is called that is no player; nothing for the others.
Json sideName(const Json& side, bool imperial) {
  const int type = side["t"].as<int>(), param = side["t_param"].as<int>(), round = side["lv"].as<int>();
  // From 1001 to 9999 the side is a castle, and t_param holds its place on the map.
  if (type > 1000 && type < 10000) return ConfigData::getNpcCastle(Spot::of(param), imperial)["castle_name"];
  if (type <= 200 || type >= 300) return {};
  const Json wild = ConfigData::find("wild", type);
  // A positive t_ex means a fight in rounds, numbered by lv. This is tested first, so type 221
  // gets its own name below only outside such rounds.
  if (wild && side["t_ex"].whole() > 0) return type == 213 ? ATKER_NAME_2(round) : tr("第{1}轮 {2}", {round, wild["name"]});
  if (wild && type == 221) return MONSTER_COUNSELLOR_LV_NAME(param);
  // Here t_param is the level: type 205 with 7 reads "Lv.7" and the name from the table, or the
  // general word for bandits when the table lacks the type.
  return tr("Lv.{1} {2}", {param, wild ? wild["name"] : Json(tr("流寇"))});
}

}  // namespace

std::string ConfigData::getBuildingName(int building) { return textOf("building", building, "name"); }
std::string ConfigData::getWildName(int landType) { return textOf("wild", landType, "name"); }
std::string ConfigData::getItemName(int item) { return textOf("item", item, "name"); }
std::string ConfigData::getTechName(int tech) { return textOf("tech", tech, "tname"); }
std::string ConfigData::getOfficeName(int level) { return textOf("lv_office", level, "office_name"); }
std::string ConfigData::getSoldierName(int soldier) { return textOf("soldier", soldier, "desc"); }
std::string ConfigData::getHeroName(int hero) { return textOf("monst", hero, "h_name"); }
std::string ConfigData::getFemaleHeroName(int lady) { return textOf("female_hero", lady, "fh_name"); }

Json ConfigData::getDrawInfo(int building) { return row("building", building); }
Json ConfigData::getFeatureInfo(int feature) { return row("feature", feature); }
Json ConfigData::getHeroInfo(int hero) { return row("monst", hero); }
Json ConfigData::getFemaleHeroInfo(int lady) { return row("female_hero", lady); }
// The piece is not a key of this table, so all rows are searched for it.
Json ConfigData::getFemaleHeroInfoByPiece(int item) { return rows::find(ConfigData::rows("female_hero"), "fh_itemid", item); }
Json ConfigData::getBuildingInfo(int building, int level) { return find("lv_building", building, level); }
int64_t ConfigData::getBuildingTime(int building, int level) { return row("lv_building", building, level)["need_time"].whole(); }

int64_t ConfigData::getExpOfPlayerLvUp(int level) {
  // The cost of reaching a level stands in the row before it: level 5 reads row 4. Level 1 costs
  // nothing, and levels above MAX_LEVEL give 0 without a lookup.
  return level <= 1 || level > UserConfig::MAX_LEVEL ? 0 : row("lv_role", level - 1)["role_exp"].whole();
}

int64_t ConfigData::getFullExpOfState(int level) {
  // An SQL sum without GROUP BY yields one row even when no level matches; its value is NULL then.
  return DataBase::query("SELECT sum(exp) AS exp FROM cfg_lv_state WHERE lv <= ?", {level}).el(1)["exp"].whole();
}

int64_t ConfigData::getFullExpOfPlayerLvUp(int level) {
  int64_t sum = 0;
  // Level 3 adds the costs of reaching 2 and 3, which are rows 1 and 2. The sum stops growing at
  // MAX_LEVEL.
  for (int reached = 2; reached <= std::min<int>(level, UserConfig::MAX_LEVEL); ++reached) sum += getExpOfPlayerLvUp(reached);
  return sum;
}

int64_t ConfigData::getCampAddNext(int level) {
  // The last level has no successor, so its gain is 0 and the log stays quiet.
  const Json now = find("lv_barr", level), next = find("lv_barr", level + 1);
  return now && next ? next["barr_max"].whole() - now["barr_max"].whole() : 0;
}

// Counts keys upwards from 1 until one is missing, so they must have no gaps: 1, 2, 3, 5 would
// count as 3.
int ConfigData::getDrillGroundItemCnt() {
  int count = 0;
  while (find("military_ground", count + 1)) ++count;
  return count;
}

int64_t ConfigData::getUnlockHeroPieceNum(int quality) {
  int64_t sum = 0;
  // Adds up every quality from 1 to the wanted one; getBreakHeroPieceNum() gives just the single
  // step to the next.
  for (int each = 1; each <= quality; ++each) sum += row("female_hero_qua", each)["need_item_count"].whole();
  return sum;
}

int64_t ConfigData::getBreakHeroPieceNum(int quality) { return find("female_hero_qua", quality + 1)["need_item_count"].whole(); }

int ConfigData::getHeroSkinNum(int hero) {
  const Json all = rows("hero_skin");
  return static_cast<int>(std::ranges::count_if(all, [hero](const Json& skin) { return skin["hid"].whole() == hero; }));
}

Json ConfigData::getSkinInfo(int skin, const Json& ownedSkins, const Json& otherSkins) {
  Json info = find("hero_skin", skin);
  // Later lists overwrite earlier fields: the table's row comes first, then the record in
  // ownedSkins, then the one in otherSkins.
  for (const Json& list : {ownedSkins, otherSkins}) {
    const Json record = rows::find(list, "skid", skin);
    for (const std::string& field : record.fields()) info.set(field, record[field]);
  }
  return info;
}

int ConfigData::getFatherHidBySon(int hero) { return rows::find(rows("hero_son"), "add_hid", hero)["need_hid"].as<int>(); }
int ConfigData::getFatherHidByDaughter(int lady) { return rows::find(rows("hero_son"), "add_fhid", lady)["need_hid"].as<int>(); }

int64_t ConfigData::getFemaleHeroMatch(int lady, int hero) {
  const Json her = getFemaleHeroInfo(lady);
  // A hero whose type equals her hobby adds 2: an allure of 5 becomes 7.
  return her["fh_allure"].whole() + (row("hero", hero)["h_fit_ftype"].whole() == her["fh_hobby"].whole() ? 2 : 0);
}

std::pair<int, std::string> ConfigData::getFemaleLoveActionDesc(int lady, int hero, int earlier, bool piece) {
  const Json all = rows("female_love_action");
  const auto count = std::ranges::count_if(all, [piece](const Json& action) { return action["type"].flag() == piece; });
  // Ids must run without gaps from 1, or from 101 for pieces: with 12 such rows the bounds are 101
  // and 112. A nonzero earlier skips the roll, and since the id is returned, a caller can pass it
  // back to get the same action again.
  const int first = piece ? 101 : 1, id = earlier ? earlier : roll(first, first + static_cast<int>(count) - 1);
  std::string text = pairText(row("female_love_action", id)["love_action"].text(), lady, hero);
  replaceAll(text, "{X}", "100");
  return {id, text};
}

std::string ConfigData::getHeroSonDesc(int lady, int hero, int son) { return pairText(textOf("hero_son_desc", son, "son_desc"), lady, hero); }

// Built on each call, so that tr() is asked anew and no text outlives a change of language.
ConfigData::Talent ConfigData::getTalentCfg(int kind) {
  switch (kind) {
    case 2: return {"x", tr("研究员"), BuildingType::LIBRARY, 6, tr("雇佣后可加速科技研究")};
    case 3: return {"g", tr("内政官"), BuildingType::PALACE, 8, tr("雇佣后可增加资源产量")};
    // Kind 4 differs from the other kinds that end here only in its description.
    default: return {"t", tr("铁匠"), BuildingType::PALACE, 4, kind == 4 ? tr("雇佣后可加速装备重铸") : tr("雇佣后可加速装备打造")};
  }
}

std::string ConfigData::getTalentImagePath(int talent) {
  const Json his = row("talent", talent);
  // The quality is padded to two digits: kind 2 with quality 3 gives "hero5/x_03.jpg".
  return fmt::format("hero5/{}_{:02}.jpg", getTalentCfg(his["talent"].as<int>()).letter, his["qua"].whole());
}

std::string ConfigData::getTalentNameLv(int talent) {
  const Json his = row("talent", talent);
  return fmt::format("Lv.{} {}", his["level"].whole(), getTalentCfg(his["talent"].as<int>()).name);
}

ConfigData::WeaponProp ConfigData::getWeaponProp(int type, int64_t level, int star) {
  const Json weapon = row("weapon", type), more = find("weapon_upgrade", type, star);
  // Base, growth for each level after the first, and the bonus of the star: 100 + 10 * (5 - 1) +
  // 30 = 170 at level 5. The column names must match in both tables, with "_inc" added for the
  // growth.
  const auto prop = [&](const std::string& name) { return weapon[name].whole() + weapon[name + "_inc"].whole() * (level - 1) + more[name].whole(); };
  return {prop("w_atk"), prop("w_def"), prop("w_blood")};
}

Json ConfigData::getNpcCastle(Spot spot, bool imperial) {
  // The second table counts only when both hold: the imperial flag and a central spot.
  Json castle = find(imperial && spot.isCentral() ? "npc_castle1" : "npc_castle", spot.x, spot.y);
  // An empty spot still gives a row with printable names, so callers have to look at is_exist to
  // tell it from a castle.
  if (!castle) return Json::map({{"area_name", " "}, {"castle_name", " "}, {"is_exist", false}});
  castle.set("is_exist", true);
  return castle;
}

Json ConfigData::translateLogHero(Json battleLog, bool imperial) {
  battleLog.set("hero_info", each(battleLog["hero_info"], [](const Json& heroes) {
                  return each(heroes, [](Json hero) {
                    // hero_info is nested, sides first and then their heroes. A hero whose id the
                    // table lacks keeps the name from the log.
                    if (const Json known = find("monst", hero["h_id"].whole())) hero.set("name", known["h_name"]);
                    return hero;
                  });
                }));
  battleLog.set("pInfo", each(battleLog["pInfo"], [imperial](Json side) {
                  // Sides for which sideName() has nothing, players among them, keep the name they
                  // came with.
                  if (const Json name = sideName(side, imperial)) side.set("n", name);
                  return side;
                }));
  return battleLog;
}
