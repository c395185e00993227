#pragma once
#include <cstdlib>

#include "engine/draw/filler.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"

// Draws by the processor, or with KELVORA_CARD=1 by OpenGL. Both have all pictures, so that they can be compared.
class TwoFillers : public Filler {
 public:
  const bool usesCard;
  bool compares = false;                                   // both draw, and what OpenGL has drawn is kept at each reading
  Pixels byCard;

  explicit TwoFillers(bool itUsesCard) : usesCard(itUsesCard) {}
  void fitPages() override { card->fitPages(), processor->fitPages(); }
  void send(const AtlasSpot& spot, std::vector<uint32_t> pixels) override {
    card->send(spot, pixels);
    processor->send(spot, std::move(pixels));
  }
  void forget(const AtlasSpot& spot) override { processor->forget(spot); }
  std::unique_ptr<Target> target(int width, int height) override {
    return std::make_unique<TwoTargets>(*this, card->target(width, height), processor->target(width, height));
  }
  int draw(const Drawing& drawing, Target* into) override {
    auto* const both = static_cast<TwoTargets*>(into);
    const int calls = compares || usesCard ? card->draw(drawing, both->card.get()) : 0;
    Drawing own = drawing;
    if (own.below) own.below = static_cast<TwoTargets*>(own.below)->processor.get();
    return compares || !usesCard ? processor->draw(own, both->processor.get()) : calls;
  }

 private:
  struct TwoTargets : Target {
    TwoTargets(TwoFillers& its, std::unique_ptr<Target> first, std::unique_ptr<Target> second)
        : owner(its), card(std::move(first)), processor(std::move(second)) {}
    bool canMove() const override { return !owner.compares && !owner.usesCard; }
    void move(int right, int up) override { processor->move(right, up); }
    const Pixels& read() override {
      if (owner.compares) owner.byCard = card->read();
      return owner.usesCard ? card->read() : processor->read();
    }
    TwoFillers& owner;
    const std::unique_ptr<Target> card, processor;
  };
  const std::unique_ptr<Filler> card = cardFiller(), processor = processorFiller();
};

// One for all tests, and never closed, since the graphics driver doesn't clean up.
struct Card {
  Window window{{.size = {16, 16}, .hidden = true}};
  TwoFillers* const fillers;
  Screen screen{std::unique_ptr<Filler>(fillers)};

  static Card& one() {
    static Card& all = []() -> Card& {
      const char* const set = std::getenv("KELVORA_CARD");
      const bool usesCard = set && *set == '1';
      setenv("KELVORA_CARD", "1", 1);                      // the window opens OpenGL
      return *new Card(usesCard);
    }();
    return all;
  }

 private:
  explicit Card(bool usesCard) : fillers(new TwoFillers(usesCard)) {}
};
