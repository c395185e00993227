// Every animation of the table, caught in the middle of its first movement.
#include "engine/animation.h"
#include "engine/data/files.h"
#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/named_screen.h"
#include "engine/ui/label.h"

namespace {
constexpr int kColumns = 12;
constexpr float kCell = 750.0f / kColumns, kHigh = 88;

struct Ground : Node {
  void draw(Canvas& canvas) override { canvas.rectangle({0, 0, 750, 1334}, {104, 118, 96}); }
};

void show() {
  const NodePtr sheet = make<Ground>();
  const Json table = Json::parse(Files::read("animations/table.json").value_or(""));
  int cell = 0;
  for (std::string name : table.fields()) {
    if (name.starts_with("motion/")) continue;
    if (!name.starts_with("general-")) std::erase(name, '*');   // there it is a general without a face of his own
    const Point middle{(static_cast<float>(cell % kColumns) + 0.5f) * kCell, 1334 - (static_cast<float>(cell / kColumns) + 0.5f) * kHigh};
    const AnimationPtr animation = Animation::of(name);
    animation->setScale(std::min((kCell - 10) / animation->size().width, (kHigh - 22) / animation->size().height));
    animation->setPosition(middle + Point{0, 8});
    animation->play();
    const auto caption = make<Label>(name, TextStyle{.size = 10});
    caption->setFit(Fit::Shorten);
    caption->setSize({kCell - 4, 14});
    caption->setAlign(Align::Middle);
    caption->setAnchor({0.5f, 0});
    caption->setPosition(middle - Point{0, kHigh / 2});
    sheet->add(animation);
    sheet->add(caption);
    ++cell;
  }
  director().run(sheet);
}

const NamedScreen screen{"animations", show, 0.3};
}  // namespace
