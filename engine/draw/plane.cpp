#include "engine/draw/plane.h"

#include "engine/draw/canvas.h"

void Plane::paintTree(Canvas& canvas, const Affine& outer, const Tint&) {   // its layers take no part in fades
  if (!visible()) return;
  Affine here = outer * local();
  const bool moves = canvas.beginPlane(here);
  for (const NodePtr& layer : children()) layer->paintTree(canvas, here, {});
  if (moves) canvas.endPlane();
}
