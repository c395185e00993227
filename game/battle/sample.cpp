#include "game/battle/sample.h"

#include <vector>

namespace {

struct Hero {
  int id, level, quality, troop, advanced;
  std::vector<int> columns;                                // soldiers, of 2000 each
};
using Heroes = std::initializer_list<Hero>;

Json party(const char* name, int state) { return Json::map({{"t", 10001}, {"n", name}, {"s", state}, {"p", state}}); }

Json heroes(Heroes all, const char* lord, int state, int lost) {
  Json list = Json::array();
  for (const auto& [id, level, quality, troop, advanced, soldiers] : all) {
    Json columns = Json::array();
    for (const int count : soldiers) columns.add(Json::map({{"bloodBefore", count}, {"bloodMax", 2000}, {"blood", count * (100 - lost) / 100}}));
    list.add(Json::map({{"h_id", id},
                        {"h_lv", level},
                        {"qua", quality},
                        {"soldierType", troop},
                        {"soldierAdvanced", advanced},
                        {"uname", lord},
                        {"state", state},
                        {"soliders", columns}}));
  }
  return list;
}

Json act(int hero, int loss, int kind = 0, int skill = 0) {
  const Json info = Json::map({{"value", loss}, {"st", kind}});
  return Json::map({{"heroPos", hero}, {"skill", skill}, {"moveInfo", Json::array({Json::map({{"enemyHero", 0}, {"info", info}})})}});
}

}  // namespace

Json sampleFight(const char* kind, bool won) {
  Json rounds = Json::array();
  const std::pair<Json, Json> played[] = {{act(0, 742), act(0, 1240, 1)},  {act(0, 0, 2), act(0, 310)},   {act(0, 1258, 0, 3), act(0, 0)},
                                          {act(0, 1960, 1), act(0, 450)},  {act(0, 700), act(0, 980)},    {act(0, 1800), act(0, 640)},
                                          {act(0, 0), act(1, 2000, 0, 6)}, {act(0, 2000, 1), act(1, 520)}};
  for (const auto& [attack, defence] : played) rounds.add(Json::map({{"atk", attack}, {"def", defence}}));
  const Json loot =
      Json::parse(R"([{"itemid": 11, "count": 860}, {"itemid": 1, "count": 124500}, {"itemid": 2, "count": 86200}, {"itemid": 3, "count": 92000},
      {"itemid": 12, "count": {"h_id": 2000305, "exp": 12400, "blv": 118, "bexp": 100, "alv": 118, "aexp": 60000}},
      {"itemid": 12, "count": {"h_id": 2000304, "exp": 12400, "blv": 115, "bexp": 60000, "alv": 116, "aexp": 9000}}])");
  return Json::map({{"battle_type", kind},
                    {"win", won ? 1 : 0},
                    {"star", 2},
                    {"mid", kind == std::string_view("pve") ? 20 : 0},
                    {"rob_info", won ? loot : Json::array()},
                    {"roundInfos", rounds},
                    {"pInfo", Json::map({{"a", party("叶知秋", 1)}, {"d", party("石破天", 2)}})},
                    {"hero_info", Json::map({{"atk_hero", heroes({{2000305, 118, 6, 3, 303, {2000, 2000, 2000}},
                                                                  {2000304, 116, 6, 2, 0, {2000, 2000, 1400}},
                                                                  {2000306, 112, 5, 1, 0, {2000, 2000, 800}},
                                                                  {1000201, 110, 4, 1, 102, {2000, 900}}},
                                                                 "叶知秋", 1, 30)},
                                             {"def_hero", heroes({{2000205, 108, 5, 1, 103, {2000, 2000, 1800}},
                                                                  {2000307, 106, 5, 3, 301, {2000, 2000, 1000}},
                                                                  {2000308, 104, 6, 2, 203, {2000, 1500}},
                                                                  {2000202, 101, 4, 1, 0, {1300}}},
                                                                 "石破天", 2, 100)}})}});
}
