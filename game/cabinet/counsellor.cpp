// The counsellor's office: ranks of drill, one after the other. For each the state beats camps on the map, then the player rises to a level.
#include "engine/action.h"
#include "engine/ui/image.h"
#include "game/cabinet/rank_ring.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/dice.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/ui/effects.h"
#include "game/ui/fly_in.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/pan.h"
#include "game/world/world.h"

namespace {

enum Step : int { Resting, Camps, Rising };                // of the task for the next rank

constexpr struct {
  const char *drill, *heroes, *picture;
} kKinds[] = {{"行军", "主力出征", "court/quarters-foot.png"}, {"采集", "财赋署", "court/yield.png"}, {"守城", "御林卫", "court/guards.png"}};
const auto& kindOf(const Json& rank) { return kKinds[std::clamp<int64_t>(rank["mtype"].whole(), 1, std::ssize(kKinds)) - 1]; }

constexpr const char* kSign = "ui_hp/images/img_0231.png";

struct Office {                                            // as the server tells it
  Json state{}, next{}, levels{};                          // next: the rank that comes next; levels: of the player, that open the offices
  explicit operator bool() const { return static_cast<bool>(state); }
  int rank() const { return state["mid"].as<int>() + 1; }  // that is worked on
  Step step() const { return state["status"].as<Step>(); }
  int64_t wins() const { return state["win_count"].whole(); }
  int64_t camps() const { return next["wild_count"].whole(); }     // to be beaten
  size_t signs() const { return static_cast<size_t>(std::clamp<int64_t>(camps(), 0, 12)); }    // one for each, as far as there is room
  bool isDone(int64_t lord) const { return step() == Camps ? wins() >= camps() : lord >= next["need_userlv"].whole(); }
};

struct Task {                                              // what the card below says of a rank
  std::string title{}, progress{}, button{}, text{};
  bool isDone = false;
};
Task taskOf(int rank, const Office& office, int64_t lord) {
  const Json& next = office.next;
  if (rank < office.rank()) return {.text = tr("该点兵术已激活")};
  if (rank > office.rank()) return {.text = tr("开启该点兵术任务\n需激活上一个阶段\n的点兵术")};
  if (office.step() == Resting)
    return {.title = tr("完成2步系列任务\n激活{1}点兵术Lv.{2}", {tr(kindOf(next).drill), next["mlv"]}), .button = tr("开启任务")};
  const bool isFight = office.step() == Camps;
  const int64_t now = isFight ? office.wins() : lord, needed = isFight ? office.camps() : next["need_userlv"].whole();
  Task task{.title = tr("主公{1}级", {needed}), .button = tr(isFight ? "进入下一步" : "激活点兵术"), .isDone = office.isDone(lord)};
  if (isFight) task.title = tr("本国主公累积\n击败{1}名{2}", {needed, MONSTER_COUNSELLOR_LV_NAME(next["wild_lv"].as<int>())});
  if (task.isDone) return task;
  task.progress = fmt::format("{}/{}", now, needed);
  task.button = tr("前往");
  return task;
}

// What else the player can have earlier, thanks to his commander.
std::string soonOpen(const Office& office, int64_t lord) {
  const auto palace = [](int building) { return ConfigData::row("building_unlock", building, building)["main_lv"]; };
  if (lord >= 98 && lord <= 115) return tr("开启校场只需主公等级{1}级内阁3级", {office.levels["need_lv_5"]});
  if (lord >= 120 && lord <= 134) return tr("开启兵书阁只需主公等级{1}级内阁4级", {office.levels["need_lv_4"]});
  if (lord >= 135 && lord <= 150)
    return tr("开启观星台只需主公等级{1}级官府{2}级", {office.next["HeroStarGroove_open_limit"], palace(BuildingType::HEROSTAR)});
  return "";
}
std::string scrollText(const Office& office, int64_t lord) {
  const Json market = ConfigData::row("building_unlock", int{BuildingType::MARKET}, int{BuildingType::MARKET})["main_lv"];
  return tr("激活{1}点兵术Lv.{2}只需主公{3}级\n开启坊市只需主公等级{4}级官府{5}级\n",
            {tr(kindOf(office.next).drill), office.next["mlv"], office.next["need_userlv"], office.next["Market_open_limit"], market}) +
         soonOpen(office, lord);
}

class Counsellor : public Dialog {
 public:
  Counsellor() : ring(static_cast<int>(ConfigData::rows("military").size())) {
    onPan(ui["pnl_touch"], {.moved =
                                [this](Point by) {
                                  constexpr double kDegrees = 0.4;       // for each point
                                  ui["ring"].node()->stopActions();
                                  ring.turn(by.x * kDegrees);
                                  drawRing();
                                },
                            .ended = [this](Point) { turnTo(ring.front()); }});
    ui["btn_left"].onTap([this] { turnTo(ring.front() - 1); });
    ui["btn_right"].onTap([this] { turnTo(ring.front() + 1); });
    ui["btn_do"].onTap([this] { act(); });
  }

 private:
  void open(const Args&) override {
    isRolling = false;                                     // what moved when it was last closed
    for (const char* part : {"ring", "img_roller"}) ui[part].node()->stopActions();
    ui["pnl_ani"].clear();
    office = {};
    showTip("");
    drawAll();
    ask(shown, Request("getMilitaryInfo3").wait(Wait::Box), [this](const Reply& reply) {
      office.levels = reply.el(4);
      take(reply);
      ring.show(office.rank());
      refresh();
    });
  }
  void closed() override { refetch(session(), {InfoType::CABINET_OPEN_LV}); }
  void back() override {
    if (!isRolling) close();
  }

  void take(const Reply& reply) {
    office.state = reply.el(2);
    office.next = reply.el(3);
  }

  void refresh() override {
    if (!office) return;
    drawCommander(office.state["cmd_sign_count"].whole());
    drawAll();
    if (office.step() == Rising) return showScroll();
    showTip(word());
  }
  std::string word() const {
    if (office.step() == Resting) return tr(office.next.size() == 0 ? "点兵术已全部激活" : "请开启点兵任务");
    if (office.isDone(lord())) return tr("让我们进行下一步试炼");
    return tr("请前往世界挑战{1}", {MONSTER_COUNSELLOR_LV_NAME(office.next["wild_lv"].as<int>())});
  }

  static int64_t lord() { return Uinfo::getPlayerLv(); }

  // ---- The ranks

  void turnTo(int rank) {
    constexpr double kARank = 0.5;                         // seconds
    const double from = ring.at(), to = std::clamp<double>(rank, 1, static_cast<double>(ConfigData::rows("military").size()));
    const Widget panel = ui["ring"];
    panel.node()->stopActions();
    panel.node()->run(tween(std::abs(to - from) * kARank, from, to, [this](Node&, double at) {
      ring.show(at);
      drawRing();
    }));
  }

  void drawAll() {
    toldOf = 0;
    drawRing();
  }
  void drawRing() {                                        // while it turns
    constexpr int kCards = 3;
    const int front = ring.front();
    for (int rank = front - 1; rank <= front + 1; ++rank) {
      const Widget card = ui[fmt::format("model_{}", (rank + kCards) % kCards + 1)].show(ring.has(rank));
      if (!ring.has(rank)) continue;
      const auto [x, scale, order] = ring.look(rank);
      card.place({ui["ring"].size().width / 2 + x, card.place().y}).scale(scale);
      card.node()->setOrder(order);
      const Json row = ConfigData::row("military", rank);
      card["img"].picture(kindOf(row).picture);
      card["title"].text(tr("{1}点兵术Lv.{2}", {tr(kindOf(row).drill), row["mlv"]}));
      card["desc"].text(tr("{1}武将\n士兵排数+{2}", {tr(kindOf(row).heroes), row["add_column"]}));
    }
    if (std::exchange(toldOf, front) != front) drawTask(front);
    ui["img_task_info"].fade(static_cast<int>(255 * (1 - std::min(1.0, std::abs(ring.angle(front)) / 60))));
  }

  void drawTask(int rank) const {
    const Task task = office ? taskOf(rank, office, lord()) : Task{};
    const bool isNext = office && rank == office.rank();
    ui["img_light"].show(isNext);
    ui["lbl_title"].text(task.title).show(!task.title.empty());
    ui["lbl_progress"].text(task.progress).show(!task.progress.empty());
    ui["img_complete"].show(task.isDone);
    ui["btn_do"].text(task.button).show(!task.button.empty());
    ui["lbl_desc"].text(task.text).show(!task.text.empty());
    drawSigns(isNext && office.step() == Camps ? office.signs() : 0);
  }

  void drawSigns(size_t count) const {
    constexpr size_t kSideBySide = 8;
    Arrangement row = ui["pnl_num"].node()->arrangement();
    row.gap = count > kSideBySide ? -22 : 4;
    ui["pnl_num"].node()->setArrangement(row);
    const std::vector<Json> signs(count, ConfigData::find("military", office.rank())["add_order_sign"]);
    fillList(ui["pnl_num"], "order_sign", signs, [wins = office.wins()](const Widget& cell, const Json& worth, int place) {
      cell["img"].picture(place <= wins ? kSign : "ui_hp/images/img_0232.png");
      cell["plate"].show(place <= wins);
      cell["count"].text(fmt::format("x{}", worth.whole()));
    });
  }

  // ---- What he says: a word, or a scroll that he unrolls

  void showTip(const std::string& text) const {
    ui["pnl_tip"].show(!text.empty());
    ui["lbl_tip"].text(text);
    for (const char* part : {"img_scroll", "pnl_scroll_text", "img_roller", "img_roller_left"}) ui[part].hide();
  }

  void showScroll() const {
    showTip("");
    for (const char* part : {"img_scroll", "pnl_scroll_text", "img_roller", "img_roller_left"}) ui[part].show();
    unroll(1);
    ui["lbl_scroll_title"].text(tr("{1}级点兵统领", {office.state["order_sign_lv"]}));
    ui["lbl_scroll_text"].text(scrollText(office, lord()));
  }

  void unroll(double part) const {                         // how much of it lies open
    constexpr float kWidth = 426;
    const float width = kWidth * static_cast<float>(part);
    const Widget paper = ui["pnl_scroll"], left = ui["img_roller_left"];
    paper.size({width, paper.size().height});
    ui["img_roller"].place({left.place().x + width, left.place().y});
  }
  void rollOver(double from, double to, Fn then) {
    isRolling = true;
    SoundPlayer::play(SoundType::SCROLL);
    ui["pnl_scroll_text"].hide();
    unroll(from);
    ui["img_roller"].node()->run(sequence(tween(1, from, to, [this](Node&, double part) { unroll(part); }), call([this, then = std::move(then)] {
                                            isRolling = false;
                                            then();
                                          })));
  }

  // ---- The commander, who rises with each sign

  void drawCommander(int64_t signs) const {
    const Json level = office.state["order_sign_lv"];
    ui["lbl_coach_exp"].text(tr("点兵统领Lv.{1}({2}/{3})", {level, signs, ConfigData::row("lv_order_sign", level.whole())["need_exp"]})).scale(1);
  }
  void countSigns(int64_t before) {
    const int64_t now = office.state["cmd_sign_count"].whole();
    const Widget label = ui["lbl_coach_exp"];
    drawCommander(before);
    label.scale(1.5f).node()->run(scaleTo(0.5, {1, 1}));
    shown.after(0.5, [this, label, before, now] {
      if (now <= before) return drawCommander(now);
      const Json level = office.state["order_sign_lv"], needed = ConfigData::row("lv_order_sign", level.whole())["need_exp"];
      countTo(shown, label, before, now, 0.8, [level, needed](int64_t signs) { return tr("点兵统领Lv.{1}({2}/{3})", {level, signs, needed}); });
    });
  }
  void throwSigns(size_t count) const {                    // from their row up to him, each on a way of its own
    const Widget sky = ui["pnl_ani"];
    const auto middleOf = [&](const char* part) {
      const Widget widget = ui[part];
      return sky.node()->toLocal(widget.node()->toWorld({widget.size().width / 2, widget.size().height / 2}));
    };
    const Point from = middleOf("pnl_num"), to = middleOf("lbl_coach_exp");
    for (size_t i = 1; i <= count; ++i) {
      const Point bend{(from.x + to.x) / 2 + static_cast<float>(roll(-200, 200)), (from.y + to.y) / 2 + static_cast<float>(roll(-200, 200))};
      const auto sign = make<Image>(kSign);
      sign->setAnchor({0.5f, 0.5f});
      sign->setPosition(from);
      sky.add(sign);
      sign->run(sequence(flyAround(std::max(0.1, 1 - 0.1 * static_cast<double>(i)), from, bend, to), removeSelf()));
    }
  }

  // ---- The task

  void act() {
    if (isRolling || !office) return;
    const bool isDone = office.isDone(lord());
    if (office.step() == Camps && !isDone) return leadToCamps();
    if (office.step() == Rising && !isDone) {
      DialogManager.closeDialogByName("Cabinet");
      return close();
    }
    if (office.step() == Rising) return activate();
    ask(shown, Request("openMilitaryTaskNextStep").wait(Wait::Box).once(),
        [this, before = office.state["cmd_sign_count"].whole()](const Reply& reply) {
          take(reply);
          refresh();
          if (office.step() == Rising) welcomeSigns(before);
        });
  }

  void welcomeSigns(int64_t before) {
    throwSigns(office.signs());
    countSigns(before);
    rollOver(0, 1, [this] { showScroll(); });
  }

  void activate() {                                        // more soldiers for his heroes
    const auto keep = [](const Reply&) { refetch(session(), {InfoType::ALL_HERO}); };
    ask(shown, Request("activeMilitary").wait(Wait::Box).once().store(keep), [this](const Reply& reply) {
      take(reply);
      drawAll();
      turnTo(office.rank());
      rollOver(1, 0, [this] { refresh(); });
    });
  }

  void leadToCamps() const {
    World::visit(Spot::of(Uinfo::getCastleId()), [level = office.next["wild_lv"].as<int>()] { World::pointAtCounsellors(level); });
  }

  RankRing ring;
  Office office;
  int toldOf = 0;                                          // the rank whose task stands below
  bool isRolling = false;                                  // the scroll
};
const DialogEntry<Counsellor> entry{"Counsellor", {.layout = "Counsellor", .title = "天策府", .help = HelpID::COUNSELLOR, .full = true}};

}  // namespace
