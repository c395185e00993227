/*
 * Reads a piece's displayed name and washed skills out of its row and the configuration.
 */
#include "game/player/gear.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/texts.h"

std::string Gear::name() const {
  const std::string plain = ConfigData::find(treasure() ? "season_talisman" : "equip", make())[treasure() ? "name" : "e_name"].text();
  return recast() > 0 ? tr("{1} +{2}", {plain, recast()}) : plain;
}

std::vector<GearSkill> Gear::skills() const {
  std::vector<GearSkill> all;
  for (const std::string& place : fields(row["wash_info"].text(), ',')) {
    const auto [skill, level] = numbers<2>(place, '|');
    all.push_back({asInt(skill), asInt(level), level >= row["e_max_star_level"].whole()});
  }
  // Fills up with empty skills of type 0, so "3|5,7|2" gives two skills and two empty places.
  all.resize(kSkills);
  return all;
}
