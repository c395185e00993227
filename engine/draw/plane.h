#pragma once
#include "engine/node.h"

// A land that the player moves below bars and buttons. What it has shown is moved along, and only what is new there is drawn.
class Plane : public Node {
 public:
  Plane() = default;
  void paintTree(Canvas&, const Affine& outer, const Tint& inherited) override;

 protected:
  Plane(const Plane&) = default;
  NodePtr clone() const override { return NodePtr(new Plane(*this)); }
};
