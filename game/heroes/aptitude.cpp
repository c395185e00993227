#include "game/heroes/aptitude.h"

#include "engine/draw/canvas.h"
#include "game/core/texts.h"
#include "game/ui/colors.h"

namespace {

class Triangle : public Node {
 public:
  void set(const std::array<Point, 3>& now) {
    if (now == corners) return;
    corners = now;
    redraw();
  }

 private:
  NodePtr clone() const override { return NodePtr(new Triangle(*this)); }
  void draw(Canvas& canvas) override {
    constexpr Color kLight{100, 255, 255};
    canvas.polygon(corners, kLight, 0.4f);
    for (size_t i = 0; i < corners.size(); ++i) canvas.segment(corners[i], corners[(i + 1) % corners.size()], 0.4f, kLight);
  }
  std::array<Point, 3> corners{};
};

}  // namespace

std::array<Point, 3> growthCorners(const Growth& growth) {
  constexpr float kLeast = 150, kHalf = 93, kTop = 160;    // smaller values draw a smaller triangle
  const float radius = kHalf / std::sqrt(0.75f), slope = std::sqrt(1 / 3.f);
  const float most = std::max({kLeast, static_cast<float>(growth.attack), static_cast<float>(growth.defence), static_cast<float>(growth.soldiers)});
  const float a = static_cast<float>(growth.attack) / most, d = static_cast<float>(growth.defence) / most,
              s = static_cast<float>(growth.soldiers) / most;
  return {Point{kHalf, kTop - radius * (1 - a)}, Point{kHalf * (1 - d), kHalf * (1 - d) * slope},
          Point{kHalf * (1 + s), radius * (1 - s) * (slope - 0.06f)}};
}

void drawGrowth(const Widget& panel, const Growth& growth, int quality) {
  panel["p_atk"].text(tr("攻{1}", {growth.attack}));
  panel["p_def"].text(tr("防{1}", {growth.defence}));
  panel["p_blood"].text(tr("兵{1}", {growth.soldiers}));
  panel["p_base"].text(std::to_string(growth.base));
  panel["p_qua"].show(growth.quality > 0).text(fmt::format("+{}", growth.quality)).color(LightWindowTxtColorByQua[quality]);

  constexpr const char* kShape = "shape";
  const NodePtr board = panel["triangle"].node();
  if (!board) return;
  auto shape = std::dynamic_pointer_cast<Triangle>(board->child(kShape));
  if (!shape) {
    shape = make<Triangle>();
    shape->setName(kShape);
    shape->setSize(board->size());
    board->add(shape);
  }
  shape->set(growthCorners(growth));
}
