#include "engine/draw/mask.h"

#include <limits>

#include "engine/draw/canvas.h"

namespace {
// Holds the stencil. The lowest order makes it the first thing drawn, and what follows is the content.
class Stencil : public Node {
 public:
  Stencil(float itsThreshold, bool isInverted) : threshold(itsThreshold), inverted(isInverted) { setOrder(std::numeric_limits<int>::min()); }

  void paintTree(Canvas& canvas, const Affine& outer, const Tint&) override {
    canvas.beginStencil(threshold, inverted);
    Node::paintTree(canvas, outer, Tint{});
    canvas.beginContent();
  }

 private:
  Stencil(const Stencil&) = default;
  NodePtr clone() const override { return NodePtr(new Stencil(*this)); }
  float threshold;
  bool inverted;
};
}  // namespace

NodePtr Mask::holder() const {
  const auto& all = children();
  return !all.empty() && dynamic_cast<Stencil*>(all.front().get()) ? all.front() : nullptr;
}

void Mask::setStencil(const NodePtr& stencil, float threshold, bool inverted) {
  if (const NodePtr old = holder()) old->remove();
  if (!stencil) return;
  const auto made = make<Stencil>(threshold, inverted);
  made->add(stencil);
  add(made);
}

void Mask::paintTree(Canvas& canvas, const Affine& outer, const Tint& inherited) {
  Node::paintTree(canvas, outer, inherited);
  if (visible() && holder()) canvas.endMask();
}
