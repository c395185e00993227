#include "tools/benchmarks/session.h"

#include <GLES3/gl3.h>
#include <SDL_video.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <ctime>
#include <fstream>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/core/game_state.h"
#include "game/start/boot.h"
#include "server/local_game.h"
#include "tools/login.h"

namespace {

[[noreturn]] void serve(int tell) {
  if (!ConfigData::init()) _exit(1);
  server::LocalGame game("127.0.0.1");
  const std::string own = game.address();
  if (write(tell, own.data(), own.size()) < 0) _exit(1);
  close(tell);
  while (getppid() != 1) {
    Sockets::wait(0.2);
    game.update();
  }
  _exit(0);
}

std::string startServer(pid_t& process) {                  // before there is anything else, which it would take along
  int ends[2];
  if (pipe(ends) != 0 || (process = fork()) < 0) throw std::runtime_error("no process for the server");
  if (process == 0) serve(ends[1]);
  close(ends[1]);
  char text[64]{};
  if (read(ends[0], text, sizeof text - 1) <= 0) throw std::runtime_error("the server doesn't start");
  close(ends[0]);
  return text;
}

double ownTime() {                                         // of the processor, without the threads that fill pixels
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace

int memoryInMb() {
  std::ifstream pages("/proc/self/statm");
  long all = 0, held = 0;
  pages >> all >> held;
  return static_cast<int>(held * 4 / 1024);
}

bool hasOpenGl() { return SDL_GL_GetCurrentContext(); }

void finishDrawing() {
  if (hasOpenGl()) glFinish();
}

Session::Session(int itsWidth, int itsHeight)
    : program({static_cast<float>(itsWidth), static_cast<float>(itsHeight)}), address(startServer(server)), width(itsWidth), height(itsHeight),
      window({.size = {static_cast<float>(itsWidth), static_cast<float>(itsHeight)}, .hidden = !getenv("DISPLAY") && !getenv("WAYLAND_DISPLAY")}) {
  program.setFrame(window.frame());
  width = static_cast<int>(window.frame().width);
  height = static_cast<int>(window.frame().height);
  if (!window.shown()) card.intoTarget(width, height);
  program.onUpdate(Sockets::update);
  before = Time::steady();
  boot();
}
Session::~Session() {
  kill(server, SIGKILL);
  waitpid(server, nullptr, 0);
}

double Session::draw() {
  const double start = Time::steady();
  program.paint(canvas);
  const double painted = Time::steady() - start;
  fill();
  finishDrawing();
  return painted;
}

std::vector<Rect> Session::fill() {
  if (inWindow() && window.inMemory()) card.into(window.pane());
  return card.draw(canvas, program.fit().visible, width, height);
}

void Session::show() {
  if (!program.needsDrawing() || !program.paint(canvas)) return;
  const std::vector<Rect> parts = fill();
  for (const Rect& part : parts) drawn += part.width * part.height;
  if (inWindow())
    window.present(parts);
  else
    finishDrawing();
}

void Session::run(const Fn& updates) {
  static const double cores = std::max(1u, std::thread::hardware_concurrency());
  const double all = Time::processor(), own = ownTime();
  window.poll(program);
  updates();
  show();
  const double tookAll = Time::processor() - all, tookOwn = ownTime() - own;
  work += tookAll;
  longest = std::max(longest, tookOwn + (tookAll - tookOwn) / cores);
}

void Session::step() {
  run([this] { program.update(); });
}

void Session::turn() {
  run([this] {
    const double now = Time::steady();
    program.advance(now - std::exchange(before, now));
  });
  window.rest(program.untilUpdate());
}

void Session::showLogin() {
  ::showLogin(address, "rich");
  for (const double end = Time::steady() + 1; Time::steady() < end;) turn();
}

void Session::enterGame() {
  const double start = Time::steady();
  while (getGameState() != GameState::IN_GAME) {
    if (Time::steady() - start > 30) throw std::runtime_error("the game is not reached");
    turn();
  }
}
