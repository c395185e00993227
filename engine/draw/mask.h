#pragma once
#include "engine/node.h"

// Shows its children only where the stencil's alpha is above the threshold, or only where it isn't.
// Threshold 0 takes every visible pixel; 1 tests nothing, so that the stencil's whole boxes count.
class Mask : public Node {
 public:
  Mask() = default;
  void setStencil(const NodePtr&, float threshold = 0, bool inverted = false);   // a child like others: it can move while it cuts; null: none
  void paintTree(Canvas&, const Affine& outer, const Tint& inherited) override;

 protected:
  Mask(const Mask&) = default;
  NodePtr clone() const override { return NodePtr(new Mask(*this)); }

 private:
  NodePtr holder() const;
};
