#pragma once
#include "engine/draw/filler.h"

// Draws each picture twice: the one that is read by the processor, and beside it the same by OpenGL.
class BothFillers : public Filler {
 public:
  void fitPages() override { ours->fitPages(), theirs->fitPages(); }
  void send(const AtlasSpot& spot, std::vector<uint32_t> pixels) override {
    theirs->send(spot, pixels);
    ours->send(spot, std::move(pixels));
  }
  std::unique_ptr<Target> target(int width, int height) override {
    return std::make_unique<Pair>(ours->target(width, height), theirs->target(width, height));
  }
  int draw(const Drawing& drawing, Target* into) override {
    last = static_cast<Pair*>(into);
    theirs->draw(drawing, last->theirs.get());
    return ours->draw(drawing, last->ours.get());
  }
  const Pixels& byCard() const { return last->theirs->read(); }

 private:
  struct Pair : Target {
    Pair(std::unique_ptr<Target> a, std::unique_ptr<Target> b) : ours(std::move(a)), theirs(std::move(b)) {}
    const Pixels& read() override { return ours->read(); }
    const std::unique_ptr<Target> ours, theirs;
  };
  const std::unique_ptr<Filler> ours = processorFiller(), theirs = cardFiller();
  Pair* last = nullptr;
};
