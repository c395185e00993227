#pragma once
#include <sys/types.h>

#include <string>

#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"

int memoryInMb();                                          // that this process holds now
bool hasOpenGl();                                          // else the processor fills the pixels itself
void finishDrawing();                                      // OpenGL works on beside the program

// The whole client against a local game in a process of its own, as under ./play: in a window, or without a display in memory.
class Session {
 public:
  Session(int width, int height);                          // of the picture, which always shows the whole design area
  ~Session();
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;
  void showLogin();                                        // with the account of the rich player
  void enterGame();                                        // on from there, until the city shows
  void turn();                                             // as the client's own loop
  void step();                                             // one update at once, and what it has changed
  bool inWindow() const { return window.shown(); }
  double draw();                                           // whether something has changed or not; the seconds before the card's turn

  Director program;
  Screen& screen() { return card; }
  double work = 0;                                         // seconds of processor time that turns and steps took, in all threads
  double longest = 0;                                      // that a player waits for one of them, with the other cores free to fill pixels
  double drawn = 0;                                        // pixels, since the start

 private:
  void run(const Fn& updates);
  void show();
  std::vector<Rect> fill();                                // these are new
  pid_t server = 0;
  std::string address;
  int width, height;
  Window window;
  Screen card;
  Canvas canvas;
  double before = 0;
};
