#pragma once
#include "tools/sounds/instruments.h"

// Where the notes of a sound meet, in a room, and are brought to the level of all others.
struct Mix {
  struct Place {
    double loud = 1, side = 0, far = 0.3;                  // side: -1 left, 1 right; far: how much of the room is heard
    double cut = 0;                                        // seconds after which another stroke takes over; 0: it rings out
  };
  explicit Mix(size_t loop) : left(loop), right(loop), room(loop), loops(loop > 0) {}   // loop: its samples, or 0. It rings on into its start
  void add(const Sound& note, size_t start, const Place&);
  void echo(double seconds);                               // the room answers
  void level(double lufs);                                 // of a loop as a whole, of a short sound at its loudest; no peak breaks

  Sound left, right, room;
  bool loops;

 private:
  double loudness() const;
};
