#pragma once
#include <sys/types.h>

#include <string>

#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"

int memoryInMb();                                          // that this process holds now

// The whole client against a local game in a process of its own, as under ./play, but without a display.
class Session {
 public:
  Session(int width, int height);                          // of the picture, which always shows the whole design area
  ~Session();
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;
  void showLogin();                                        // with the account of the rich player
  void enterGame();                                        // on from there, until the city shows
  void turn();                                             // as the client's own loop
  double draw();                                           // whether something has changed or not; the seconds before the card's turn

  Director program;
  Screen& screen() { return card; }
  double work = 0, longest = 0;                            // seconds of processor time that the turns took

 private:
  pid_t server = 0;
  std::string address;
  int width, height;
  Window window;
  Screen card;
  Canvas canvas;
  double before = 0;
};
