// The card of whoever stands on the map: what may be won from him, and who may be attacked.
#include "game/core/session.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "tests/stage.h"

namespace {

class TargetCard : public Stage {
 protected:
  TargetCard() { enterCity(); }
  void show(std::string_view land) { showDialog("SetAtkInfo", "pvp", Json::array({Json::parse(land)})); }
  std::string drops() {
    std::string all;
    for (int place = 1; const Widget drop = cell("reward_list", place); ++place)
      all += (place > 1 ? " " : "") + drop["name"].text() + (drop["tag"].shown() ? drop["lbl_tag"].text() : "");
    return all;
  }
};

TEST_F(TargetCard, BanditsAreBeatenLevelByLevel) {
  show(R"({"land_type": 201, "land_lv": 31, "state": 2, "castle_id": 1134085, "pos_x": 134, "pos_y": 85, "banditInfo": "36|50"})");
  EXPECT_TRUE(says("Lv.31 流寇"));
  EXPECT_TRUE(says("所属:群雄势力") && !part("SetAtkInfo")["img_state"].shown());
  EXPECT_TRUE(says("今日剿灭流寇数量：36"));
  EXPECT_EQ(drops(), "银币必掉 木材必掉 破军戟图纸概率 追风驹图纸概率 和田玉概率 更多");
  takeLog();
  tap("btn_atk_confirm");
  EXPECT_EQ(opened(), "ModAtkCfg ");
  show(R"({"land_type": 201, "land_lv": 32, "castle_id": 1134085})");
  EXPECT_TRUE(says("您需要击败31级流寇才可以挑战更高级的对手！"));
  EXPECT_FALSE(part("btn_atk_confirm"));
  push(4, R"({"atk_lv": 0, "win_count": 0})");             // a new lord
  show(R"({"land_type": 201, "land_lv": 2, "castle_id": 1134085})");
  EXPECT_TRUE(says("您需要击败1级流寇才可以挑战更高级的对手！"));
}

TEST_F(TargetCard, EachKindHasItsOwn) {
  const struct {
    const char *land, *words, *drops;
  } kCards[] = {
      {R"({"land_type": 211, "land_lv": 9})", "黄巾军将掉落活动信物", "银币概率 木材概率 平叛信物必掉 更多"},
      {R"({"land_type": 214, "land_lv": 1})", "(0/3)", "银币概率 木材概率 雪球必掉 更多"},
      {R"({"land_type": 215, "land_lv": 1})", "叛军详情", "重要情报 关山月"},
      {R"({"land_type": 221, "land_lv": 4})", "点兵统领详情", "军令必掉 新兵名册概率 精兵名册概率 小箱红色材料概率 更多"},
      {R"({"land_type": 251, "land_lv": 1})", "火药部队", "火药"},
      {R"({"land_type": 260, "land_lv": 1})", "看起来大有来头", ""},
      {R"({"land_type": 1001, "land_lv": 5, "state": 2, "castle_name2": "县城", "castle_name": "关山月"})", "县城 关山月",
       "银币 木材 粮草 镔铁 更多"},
  };
  for (const auto& [land, words, loot] : kCards) {
    SCOPED_TRACE(land);
    show(land);
    EXPECT_TRUE(says(words));
    if (part("reward_list")) EXPECT_EQ(drops(), loot);
  }
  show(R"({"land_type": 1001, "land_lv": 5, "state": 2})");
  EXPECT_TRUE(says("所属:蜀国") && part("SetAtkInfo")["img_state"].shown());
  show(R"({"land_type": 213, "land_lv": 1})");
  EXPECT_FALSE(isShow("SetAtkInfo"));
}

TEST_F(TargetCard, OpensHoweverMuchTheyMayBring) {
  std::string items = "1";
  for (int more = 0; more < 30'000; ++more) items += ",2";
  answer("getAllWildDropInfo", ok(Json::array({Json::map({{"w_type", 201}, {"w_lv", 6}, {"drop", items}, {"certain_drop", items}})})));
  refetch(session(), {InfoType::MONST_LOOT});
  pass(0.1);
  show(R"({"land_type": 201, "land_lv": 6, "castle_id": 1134085})");        // minutes, were each looked for among all others
  EXPECT_EQ(cell("reward_list", 1)["lbl_tag"].text(), "必掉");
}

TEST_F(TargetCard, NobodyAttacksHimself) {
  show(fmt::format(R"({{"land_type": 10001, "land_lv": 5, "state": 1, "castle_id": {}}})", Uinfo::getCastleId().whole()));
  tap("btn_atk_confirm");
  EXPECT_TRUE(isShow("SetAtkInfo"));
}

}  // namespace
