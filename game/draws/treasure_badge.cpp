// How many ancient treasures lie in a castle on the map. Who beats its lord takes one of them.
#include "engine/ui/layout.h"
#include "game/player/lord.h"
#include "game/ui/question.h"
#include "game/world/land.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"

namespace {

void explain(const Land& land, int64_t stored) {
  const bool isOwn = land.spot() == Spot::of(Uinfo::getCastleId());
  const char* const text =
      isOwn ? "您的城池储藏了{1}枚古代珍宝\n城池被击飞会损失{2}枚古代珍宝\n当储藏到30枚古代珍宝即可上交国家\n然后即可在摸金校尉活动领取奖励"
            : "该城池储藏了{1}枚古代珍宝\n该城池被击飞会损失{2}枚古代珍宝\n攻击方可获得1枚古代珍宝";
  tell(Tell::Window, runs(text, {}, {stored, stored / 3 + 1}));
}

const LandPart badge{[](const Land& land) {
  constexpr int64_t kWhole = 30;                           // those have been handed in
  constexpr Point kBeside{92, 22};                         // at the shoulder of the castle, whose name stands below
  const int64_t stored = land.row["act_170_treasure"].whole();
  if (land.type() != LandType::CASTLE || stored < 1 || stored >= kWhole) return;
  const NodePtr node = layouts::make("map_pearl_clt");
  const Widget panel(node);
  panel["lbl_coin"].text(std::to_string(stored));
  panel["btn_item"].onTap([land, stored] { explain(land, stored); });
  overlays::put("treasures", land.castleId(), {land.middle() + kPlane.along(kBeside), overlays::Layer::Panels, 5}, node);
}};

}  // namespace
