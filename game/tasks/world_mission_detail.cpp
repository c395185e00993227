// The goal of the world: where it lies, how far the player's state is, what it gives. Some lie where his castle has to go first.
#include "engine/ui/image.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/castle_move.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/tasks/task_bar.h"
#include "game/tasks/world_mission.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace {

// What the small scene shows for one step: the look of a land, its name and a text. refresh()
// finds the row by its step, and a step without a row hides the scene.
struct Scene {
  int step;
  LandType::Id land;
  int level;
  const char *name, *text;
  float scale = 0.72f;
};
constexpr Scene kScenes[] = {
    {100000, LandType::BANDITS, 1, "流寇", "6-10级流寇掉落蓝装备图纸", 1}, {100005, LandType::TOWN, 2, "营", "攻下的营会生产蓝装备图纸"},
    {100010, LandType::TOWN, 5, "县", "攻下的县会生产蓝和绿图纸"},         {100015, LandType::TOWN, 9, "郡城", "攻下的郡城会生产绿图纸", 0.5f},
    {100025, LandType::TOWN, 12, "州郡", "攻下的州郡会生产绿图纸"},        {100030, LandType::TOWN, 15, "州府", "攻下的州府会生产绿和金图纸"},
    {100035, LandType::TOWN, 19, "州城", "攻下的州城会生产金图纸", 0.5f}};

// Around the centre.
bool liesInTheRing(const Task& mission) {
  // The goal is known by its step alone. Both the label of btn_go and its tap ask this, so a step
  // entered here changes the two together.
  constexpr int kMissions[] = {100025, 100030, 100035};
  return std::ranges::count(kMissions, mission.step()) > 0;
}
bool livesInTheRing() {
  constexpr int kAreas[] = {6, 7, 8, 11, 13, 16, 17, 18};
  return std::ranges::count(kAreas, Spot::of(Uinfo::getCastleId()).area()) > 0;
}

void moveToTheRing() {
  const Item order{CastleMove::kFirstOrder, 1};
  // Without the item he is told so, and nothing is asked of the server.
  if (firstShort({order})) return tell(Tell::Window, runs("前往州城需要1枚低级迁城"));
  yesno(session(), {.text = runs("前往州城需要1枚低级迁城,是否确定使用？"), .yes = "确认", .no = "取消"}, [] {
    // What the move costs is read from the reply, so nothing is taken from his items before the
    // server has answered.
    const auto pay = [](const Reply& reply) { reduceItems(getRewardTable(reply.el(3))); };
    ask(session(), Request("gotoMiddleCircle").tell(Tell::Toast).store(pay).store(CastleMove::keepCastle(2)));
  });
}

// The configuration parts them by a written "\\n", or by "|".
std::vector<std::string> linesOf(std::string text) {
  // First each written pair of backslash and n becomes a bar, then stray backslashes go; the other
  // way round the n would stay in the text. So a\nb|c gives a, b and c.
  for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "|");
  std::erase(text, '\\');
  return fields(text);
}

class WorldMissionDetail : public Dialog {
 public:
  WorldMissionDetail() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_go"].onTap([this] {
      close();
      // For other goals, or when his castle is already there, closing is all that the button does.
      if (liesInTheRing(mission) && !livesInTheRing()) moveToTheRing();
    });
    ui["btn_get"].onTap([this] {
      // This runs only once the claim calls back. Closing comes last, after the reward has been
      // read from mission and shown.
      claim(shown, mission, [this] {
        UICommon::Ani_GetItem(getRewardTable(mission.guide()["reward"]));
        EventCenter::dispatchEvent(EventName::UPD_TASK_INFO);        // the next one comes with the other tasks
        close();
      });
    });
  }

 private:
  void open(const Args& given) override {
    mission = {given.el(1)};
    refresh();
  }

  void refresh() override {
    ui["main_desc"].text(tr("世界目标 {1}", {mission.text()}));
    ui["btn_get"].show(mission.finished()).text(tr(mission.paysTwice() ? "双倍奖励" : "领取奖励"));
    // The same test as in the handler, so the label fits what a tap will do.
    ui["btn_go"].show(!mission.finished()).text(tr(liesInTheRing(mission) && !livesInTheRing() ? "传送到州城" : "前往〔closes〕"));
    write(ui["pnl_mission_desc"], text(), {.lineSpace = 12});
    fillItems(ui["reward_list"], getRewardTable(mission.guide()["reward"]), {.bright = true, .cell = "world_mission_reward"});
    const auto scene = std::ranges::find(kScenes, mission.step(), &Scene::step);
    ui["scene"].show(scene != std::end(kScenes));
    if (scene != std::end(kScenes)) draw(*scene);
  }

  Runs text() const {
    constexpr Color kSand{199, 182, 158}, kLime = DarkWindowTxtColor::GREEN, kIce{0, 255, 255};
    constexpr float kSize = 22;
    const Color color = mission.finished() ? kLime : kSand;
    // Capped at the need, so 35 of 30 shows as 30/30.
    const int64_t need = mission.needed(), done = std::min(mission.reached(), need);
    const std::vector<std::string> lines = linesOf(mission.text("desc_detail"));
    Runs all;
    for (size_t i = 0; i < lines.size(); ++i) {
      all.push_back(RTE(lines[i], kSize, color));
      if (i == 0)
        all = all + (mission.finished() ? runs("(已完成)〔behind〕", {kLime}, {}, kSize) : runs("({1}/{2})〔behind〕", {kLime}, {done, need}, kSize));
      // Of three lines, the first two end in ； and the last in 。
      all.push_back(RTE(tr(i > 0 && i + 1 == lines.size() ? "。\n" : "；\n"), kSize, color));
    }
    if (mission.paysTwice()) all.push_back(RTE(tr("您的国家首先完成任务，您可获得双倍奖励！"), kSize, kIce));
    return all;
  }

  void draw(const Scene& scene) {
    ui["tgt_name"].text(tr(scene.name));
    ui["tgt_desc"].text(tr(scene.text));
    const NodePtr land = landLook({Json::map({{"land_type", scene.land}, {"land_lv", scene.level}})});
    land->setScale(scene.scale);
    land->setPosition({117, 46});
    // Clearing also removes the arrows of an earlier drawing, so addArrows() has to come after it.
    ui["scene_window"].clear().add(land);
    addArrows();
  }

  // Ten of them point the way to the target: they come one after the other, and begin anew.
  void addArrows() {
    constexpr int kArrows = 10;
    constexpr double kStep = 0.25;
    constexpr Point kFrom{431, 81}, kBend{298, 52}, kTo{165, 72};
    std::vector<Widget> arrows;
    for (int i = 1; i <= kArrows; ++i) {
      // A quadratic Bezier curve from kFrom to kTo, pulled towards kBend. The fifth arrow has t =
      // 0.5 and lies at x = 431/4 + 298/2 + 165/4 = 298, y = 64.25; the tenth lies on kTo itself.
      const float t = static_cast<float>(i) / kArrows, rest = 1 - t;
      const auto arrow = make<Image>("look/arrow-left.png");
      arrow->setAnchor({0.5f, 0.5f});
      arrow->setScale(0.6f);
      arrow->setPosition(kFrom * (rest * rest) + kBend * (2 * rest * t) + kTo * (t * t));
      ui["scene_window"].add(arrow);
      arrows.emplace_back(arrow);
    }
    // The count starts at ten, so the first tick hides all arrows and ten more bring them back one
    // by one. A round takes 11 ticks of 0.25 seconds, 2.75 in all. The lambda is mutable because
    // it keeps its count between ticks.
    shown.every(kStep, [arrows, count = kArrows]() mutable {
      count = count == kArrows ? 0 : count + 1;
      for (int i = 0; i < kArrows; ++i) arrows[static_cast<size_t>(i)].show(i < count);
    });
  }

  Task mission;
};
const DialogEntry<WorldMissionDetail> entry{
    "world_mission_detail",
    {.layout = "world_mission_detail",
     .sample = {Json::parse(R"({"step": 100000, "gtype": 10, "type": 34, "finished": 0, "doValue": 18, "needValue": "30"})")}}};

}  // namespace
