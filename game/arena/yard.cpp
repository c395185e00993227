#include "game/arena/yard.h"

#include "game/battle/soldier.h"

namespace {

void spar(const AnimationPtr& figure, int side) {
  constexpr double kBlows = 1.8;
  const auto strike = [figure = figure.get()] { figure->play("attack", Animation::Rounds::Once); };
  figure->play("stand", Animation::Rounds::Forever);
  figure->onComplete([figure = figure.get()] { figure->play("stand", Animation::Rounds::Forever); });
  figure->after(side * kBlows / 2, [figure = figure.get(), strike] {       // one answers the other
    strike();
    figure->every(kBlows, strike);
  });
}

}  // namespace

void fillYard(const Widget& yard, const std::array<std::string, 2>& kinds, Duel duel) {
  for (int side = 0; side < std::ssize(kinds); ++side) {
    Soldier fighter(kinds[side], {.side = side}, {}, 0.85f);
    const AnimationPtr& figure = fighter.figure();
    figure->setAnchor({0.5f, 0.1f});
    yard[side == 0 ? "fighter_1" : "fighter_2"].clear().add(figure);
    if (duel == Duel::Goes)
      spar(figure, side);
    else if ((duel == Duel::LeftWon) == (side == 0))
      fighter.loop("cheer");
    else
      fighter.once("die", 1);
  }
}
