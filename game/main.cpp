// The client: one window, and its updates until it is closed.
#include <linux/close_range.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>

#include "engine/data/http.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/draw/pixels.h"
#include "engine/draw/screen.h"
#include "engine/host/audio.h"
#include "engine/host/socket.h"
#include "engine/host/window.h"
#include "engine/time.h"
#include "game/shell/error_screen.h"
#include "game/start/boot.h"
#include "game/start/start.h"

namespace {
void runClient() {
  Window window({});
  Screen card;
  Director program(window.frame());
  program.onUpdate(Http::update);
  program.onUpdate(Sockets::update);
  program.onUpdate(Store::update);
  catchErrors();
  boot();
  window.setIcon(pictures::pixels("flash/icon.png"));
  startClient();
  Canvas canvas;
  double before = Time::steady();
  while (!program.quitting()) {
    window.poll(program);
    Audio::rest(!window.shown());
    const double now = Time::steady();
    program.advance(now - std::exchange(before, now));
    if (!window.shown() || !program.needsDrawing() || !program.paint(canvas)) {
      window.rest(program.untilUpdate());
      continue;
    }
    const int width = static_cast<int>(program.fit().frame.width), height = static_cast<int>(program.fit().frame.height);
    if (window.inMemory()) card.into(window.pane());
    window.present(card.draw(canvas, program.fit().visible, width, height));
  }
}

void keepSettings() {
  store().flush();
  secrets().flush();
}
}  // namespace

int main(int count, char**) {
  if (count > 1) {
    std::fputs("kelvora takes no arguments. tools/shot draws single screens.\n", stderr);
    return 2;
  }
  close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);                // a browser opened from here must not hold what ./play has handed over
  store();                                                 // both are made before, so that they last until it is called
  secrets();
  std::atexit(keepSettings);                               // a display that is lost ends the program from within
  try {
    runClient();
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "kelvora can't start: {}\n", error.what());
    return 1;
  }
}
