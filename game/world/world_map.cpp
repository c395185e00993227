// The whole world on one map, which follows the finger: its 25 areas, and the way into each of them.
#include <cmath>

#include "engine/action.h"
#include "engine/touch.h"
#include "engine/ui/layout.h"
#include "game/player/getters.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/ui/pan.h"
#include "game/ui/runs.h"
#include "game/world/areas.h"
#include "game/world/land.h"

namespace {

constexpr int kAreas = 25;
constexpr float kFar = 0.9f, kNear = 1.08f;                // how large it is drawn
constexpr int kRuined = -2, kBoss = -1;                    // "open" of an area; from 1 on the view may go there

// Areas by their distance from the centre.
struct Ring {
  Size reach;                                              // a finger hits the diamond in this box
  Color color;
  const char* boss;                                        // who keeps them closed
};
constexpr Ring kRings[] = {{{170, 116}, {255, 204, 0}, "击杀世界BOSS董卓，开启皇城！"},
                           {{130, 86}, {255, 204, 0}, "击杀世界BOSS张角，开启州城地图！"},
                           {{96, 62}, {255, 255, 153}, ""}};
int fromCentre(int area) { return std::max(std::abs(area / 5 - 2), std::abs(area % 5 - 2)); }
const Ring& ringOf(int area) { return kRings[fromCentre(area)]; }

void whileHeld(const Widget& button, std::function<void(double seconds)> step) {
  TouchListener held;
  const auto running = std::make_shared<ActionId>(0);
  held.began = [node = button.node().get(), running, step = std::move(step)](const Finger& finger) {
    if (!node->covers(finger.at)) return false;
    *running = node->run(eachUpdate([step](Node&, double seconds) {
      step(seconds);
      return true;
    }));
    return true;
  };
  held.ended = held.cancelled = [node = button.node().get(), running](const Finger&) { node->stop(*running); };
  button.node()->listen(std::move(held));
}

class WorldMap : public Dialog {
 public:
  WorldMap() {
    for (int area = 0; area < kAreas; ++area) {
      const Widget place = ui["map"][partOf("a", area)];
      const NodePtr item = layouts::make("WorldMap_item");
      item->setAnchor({0.5f, 0.5f});
      place.add(item);
      items[static_cast<size_t>(area)] = Widget(item);
    }
    onPan(ui["touch"], {.limit = 9.9f, .moved = [this](Point by) { place(ui["map"].place() + by); }, .tapped = [this](Point at) { tapped(at); }});
    for (const auto& [button, way] : {std::pair{"btn_up", Point{0, -200}}, {"btn_down", {0, 200}}, {"btn_left", {250, 0}}, {"btn_right", {-250, 0}}})
      whileHeld(ui[button], [this, way](double seconds) { place(ui["map"].place() + way * static_cast<float>(seconds)); });
    ui["btn_scale"].onTap([this] {
      ui["map"].node()->stopActions();
      ui["map"].node()->run(tween(0.25, scale(), scale() >= 1 ? kFar : kNear, [this](Node&, double to) { zoom(static_cast<float>(to)); }));
    });
  }

 private:
  static std::string partOf(const char* kind, int area) { return fmt::format("{}_{}", kind, area + 1); }
  float scale() const { return ui["map"].node()->scale().x; }

  void open(const Args&) override {
    zoom(kFar);
    const Size view = ui["back"].size();
    const Point capital = ui["map"][partOf("a", Spot::kCentre)].place();
    place({view.width / 2 - capital.x * scale(), view.height / 2 - capital.y * scale()});
    refresh();
    ask(shown, openly(InfoType::WORLD_AREAS).wait(Wait::Block).failed([this] { close(); }), [this](const Reply&) { refresh(); });
  }

  void refresh() override {
    const int home = Spot::of(Uinfo::getCastleId()).area();
    for (int area = 0; area < kAreas; ++area) {
      const Json record = Areas::record(area);
      const int64_t opened = record["open"].whole();
      const Widget& item = items[static_cast<size_t>(area)];
      item.show(opened != kRuined);
      ui["map"][partOf("tip", area)].show(area == home && record && opened != kRuined);
      const int rank = record ? static_cast<int>(std::clamp<int64_t>((Land{record}.ownLevel() + 9) / 10, 1, 3)) : 3 - fromCentre(area);
      const int sight = 1 + (area / 5 * 2 + area % 5) % 5; // no two beside each other have the same
      item["img_cst"].picture(fmt::format("cst_{}_{}.png", rank, sight));
      Runs name;
      if (opened == kBoss) name.push_back(RIE("ui/images/img_745.png"));
      if (opened == kBoss || opened > 0) name.push_back(RTE(Areas::name(area), 20, rank == 1 ? kRings[2].color : kRings[0].color));
      item["pnl_back"].show(!name.empty());
      write(item["pnl_back"], name, kCentred);
    }
  }

  void place(Point at) {                                   // it always fills the view; a tall one holds it in the middle
    const Size view = ui["back"].size(), size = ui["map"].size();
    const auto inside = [](float to, float room, float length) { return length < room ? (room - length) / 2 : std::clamp(to, room - length, 0.f); };
    ui["map"].place({inside(at.x, view.width, size.width * scale()), inside(at.y, view.height, size.height * scale())});
  }
  void zoom(float to) {                                    // around the middle of the view
    const Size view = ui["back"].size();
    const Point middle{view.width / 2, view.height / 2}, there = (middle - ui["map"].place()) * (1 / scale());
    ui["map"].scale(to);
    place(middle - there * to);
    ui["btn_scale"].picture(to >= 1 ? "ui_hp/button/btn_0135.png" : "ui_hp/button/btn_0136.png");
  }

  void tapped(Point at) {
    const Point there = (at - ui["map"].place()) * (1 / scale());
    for (int area = 0; area < kAreas; ++area) {
      const Point away = there - ui["map"][partOf("a", area)].place();
      const Size reach = ringOf(area).reach;
      if (std::abs(away.x) / reach.width + std::abs(away.y) / reach.height < 0.5f && items[static_cast<size_t>(area)].shown()) return visit(area);
    }
  }

  void visit(int area) {
    const Json record = Areas::record(area);
    if (!record) return tell(Tell::Window, runs("该地区尚未开放，敬请期待！"));
    if (record["open"].whole() == kBoss && *ringOf(area).boss) return tell(Tell::Window, runs(ringOf(area).boss));
    if (record["open"].whole() <= 0) return;
    close();
    DialogManager.closeDialogByName("DetailAreaMap");      // it still shows the area from which he has come
    openDialog("DetailAreaMap", record["pos_x"], record["pos_y"]);
  }

  std::array<Widget, kAreas> items{};
};
const DialogEntry<WorldMap> entry{"WorldMap", {.layout = "WorldMap", .title = "世界地图", .full = true}};

}  // namespace
