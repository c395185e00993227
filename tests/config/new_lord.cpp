// How a new lord is led: what he is asked, what that takes, and what he has by then.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

// Keeps the accounts of a new lord while he follows the guide, with costs, conditions and rewards
// read from the configuration. work turns a task into steps such as raise, research or fight;
// these check their conditions, take the price out of held through pay, and note what was reached
// in levels, known, won and begun. The test adds the reward only after the work, so the order of
// the tasks decides whether he can afford them.
class NewLord : public Stage {
 protected:
  NewLord() {
    const server::Player beginning(1, "new");
    const Json stores = beginning.data("getUserResource");
    held = {{SILVER, stores["num_coin"].whole()},
            {WOOD, stores["num_wood"].whole()},
            {FOOD, stores["num_food"].whole()},
            {STAMINA, beginning.data("getPlayerInfo")["u_tili"].whole()}};
  }

  // Finds the highest level whose summed experience is covered, starting from 1 and stopping at
  // MAX_LEVEL.
  int64_t level() const {
    int reached = 1;
    while (reached < UserConfig::MAX_LEVEL && ConfigData::getFullExpOfPlayerLvUp(reached + 1) <= held.at(LORD_EXP)) ++reached;
    return reached;
  }
  void gain(const Json& reward, int64_t sign = 1) {
    // A reward is a list such as "1|500,2|300", an item and its count in each part; for a hero
    // card the second number is the hero.
    for (const std::string& one : fields(reward.text(), ',')) {
      const std::vector<int64_t> item = numbers(one, '|');
      if (item[0] == HERO_CARD) heroes.insert(item[1]);
      // An item not yet held starts at 0, so paying with something he never got fails here. The
      // sum is booked even when the check fails, and the run goes on.
      EXPECT_GE(held[item[0]] += sign * item[1], 0) << "too little of " << ConfigData::getItemName(static_cast<int>(item[0]));
    }
  }
  void pay(const Json& price) { gain(price, -1); }

  void raise(int64_t pos, int64_t to) {
    // Places above 100 carry the type in front: 2103 belongs to type 21. Smaller numbers are the
    // type themselves.
    const int64_t type = pos > 100 ? pos / 100 : pos;
    // A place not yet built counts as level 0. If the wanted level is already reached, nothing is
    // paid.
    while (levels[pos] < to) {
      const Json plan = ConfigData::row("lv_building", type, levels[pos] + 1);
      EXPECT_LE(ConfigData::row("building_unlock", type, pos)["main_lv"].whole(), levels[PALACE]);
      EXPECT_LE(plan["need_main_lv"].whole(), levels[PALACE]);
      EXPECT_LE(plan["need_user_lv"].whole(), level());
      pay(fmt::format("1|{},2|{}", plan["need_coin"].whole(), plan["need_wood"].whole()));
      ++levels[pos];
    }
  }
  void begin(int64_t to) {                                 // the palace, which is done before the next level of it can be begun
    // The level begun last time becomes valid now, before raise compares the palace with its own
    // conditions.
    levels[PALACE] = std::max(levels[PALACE], begun);
    const int64_t silver = held[SILVER];
    raise(PALACE, to);
    // More than an eighth of the silver must go: of 8000, over 1000.
    EXPECT_LT(silver, 8 * (silver - held[SILVER])) << "he has more than he can use";
    // raise has already counted the new level. It is taken back, so that the other buildings are
    // measured against the old one until the next begin.
    begun = levels[PALACE]--;
  }
  void research(int64_t tech) {
    // Noting the tech first means it is paid once, however many others need it.
    if (!known.insert(tech).second) return;
    const Json plan = ConfigData::row("tech", tech);
    // What it rests on is researched first and paid from the same stock.
    if (plan["tidneed"].whole()) research(plan["tidneed"].whole());
    EXPECT_LE(numbers(plan["blvneed"].text(), '|')[1], levels[LIBRARY]);
    pay(plan["needitem"]);
  }
  void forge(int64_t model) {
    const Json piece = ConfigData::row("equip", model), plan = ConfigData::row("equipModel", piece["e_qua"].whole(), piece["e_type"].whole());
    for (const Json& needs : ConfigData::rows("lv_equip")) {
      if (needs["qua"] != piece["e_qua"] || needs["type"] != piece["e_type"]) continue;
      EXPECT_LE(needs["comb_user_lv"].whole(), level());
      EXPECT_LE(needs["blv"].whole(), levels[BLACKSMITH]);
    }
    pay(plan["item_need"]);
  }
  void recruit(int64_t troop, int64_t count) {             // at one go: more may find no room
    constexpr int64_t kMinutes = 10;
    // The barracks follow one another by troop, troop 1 being at BARRACKS_FOOT.
    EXPECT_LE(count, kMinutes * ConfigData::row("lv_barr", levels[BARRACKS_FOOT - 1 + troop])["barr_speed"].whole());
    pay(fmt::format("3|{}", count * ConfigData::row("soldier", troop)["cost_food"].whole()));
  }
  void fight(int64_t last) {
    // won is kept between tasks: after mission 3, fight(5) plays only 4 and 5.
    while (won < last) {
      const Json mission = ConfigData::row("mission", ++won);
      pay(fmt::format("13|{}", mission["need_tili"].whole()));
      gain(mission["m_get_first"]);
    }
  }

  void work(int type, const std::vector<int64_t>& need) {
    switch (type) {
      case 103:
        if (need[0] == PALACE) return begin(need[1]);
        [[fallthrough]];
      case 1: return raise(need[0], need[1]);
      // Type and place are joined, so 21 and 3 give place 2103.
      case 2: return raise(need[0] * 100 + need[1], 1);
      case 1009: return raise(need[0] * 100 + 1, need[1]);
      case 21:
      case 25: return research(need[0]);
      case 30: return forge(need[0]);
      case 1007: raise(20 + need[0], 1); return recruit(need[0], need[1]);
      case 5: return fight(need[0]);
      case 23: EXPECT_TRUE(heroes.contains(need[0])); return;
      case 1001: return gain("1|12000,2|12000");           // what the smallest castles lose
      case 1008: return pay(fmt::format("14009|{}", need[1]));
      case 100031: {
        const Json office = ConfigData::row("lv_office", 1);
        pay(fmt::format("18|{}", office["need_point"].whole()));
        return pay(office["need_item"]);
      }
      default: return;                                     // he looks at something, or goes out to fight and to gather
    }
  }

  std::map<int64_t, int64_t> held, levels{{PALACE, 1}};
  std::set<int64_t> known, heroes;
  int64_t won = 0, begun = 0;
};

TEST_F(NewLord, IsLedToHisTwentiethLevelByWhatTheTasksBring) {
  constexpr int kLast = 300;                               // then the campaign and the palace go on side by side
  // level reads this with at, which throws if the key is missing, and the constructor does not set
  // it.
  held[LORD_EXP] = 0;
  for (const Json& task : ConfigData::rows("guide")) {
    if (task["gtype"].whole() != 0 || task["step"].whole() > kLast) continue;
    SCOPED_TRACE(task["desc"].text());
    work(task["type"].as<int>(), numbers(task["typeneed"].text(), '|'));
    gain(task["reward"]);
  }
  EXPECT_GE(level(), 20);
}

}  // namespace
