#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// The way of a pointer, in degrees clockwise from the top: ever faster, then slower, and braked so that it stops at its aim
// after at least one more turn.
class Turn {
 public:
  struct Pace {
    double faster = 1, slower = 1;                         // seconds, before it brakes
  };
  Turn(double from, double to, Pace);
  double at(double seconds) const;
  double length() const;                                   // seconds

 private:
  double from, peak, rest, coasted, way, braking;
  Pace pace;
};

constexpr int kSectors = 8;
double sectorAngle(double first, int sector, int spread);  // in the middle of a sector or beside it, by chance; first: the middle of sector 1
int sectorAt(double angle);                                // that begin at the top
void lightSector(const Widget& lit, int sector);           // lit: a lit_sector in the wheel's pnl_sign

struct WheelLook {
  const char *wheel = "img_wheel", *arrow = "img_arrow";
  Turn::Pace pace{};
  std::function<void(double angle)> passes{};              // where the pointer is, at each step of its way
  Fn starts{};                                             // what a touch of the pointer begins while it stands still
};

// A wheel with its pointer, in a layout that uses prize_wheel. Nothing but the wheel takes a touch while it turns, and that ends the turn.
class Wheel {
 public:
  Wheel(Scope& shown, const Widget& ui, WheelLook = {});
  void spin(double toAngle, Fn landed);                    // it lands once: in the end, at a touch, when he comes back to the game
  void skip();                                             // to its end; nothing while it stands still
  bool turns() const { return static_cast<bool>(landed); }
  void point(double angle) const;                          // at once
  double angle() const;

 private:
  void light(double seconds) const;

  Scope& shown;
  Widget ui;
  WheelLook look;
  double aim = 0;
  Fn landed;
  Scope turning;                                           // one turn
};
