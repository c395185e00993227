#include "tools/benchmarks/login.h"

#include <GLES3/gl3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/data/files.h"
#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/core/platform.h"
#include "game/start/LoginBackground.h"
#include "game/start/boot.h"
#include "game/start/login/servers.h"
#include "game/ui/managers.h"
#include "server/local_game.h"

namespace {

constexpr int kWidth = 75, kHeight = 134;  // without a graphics card the painting would hide all else

// The local game, in a process of its own as under ./play.
class Server {
 public:
  Server() {
    int ends[2];
    if (pipe(ends) != 0 || (process = fork()) < 0) throw std::runtime_error("no process for the server");
    if (process == 0) serve(ends[1]);
    close(ends[1]);
    char text[64]{};
    if (read(ends[0], text, sizeof text - 1) <= 0) throw std::runtime_error("the server doesn't start");
    close(ends[0]);
    address = text;
  }
  ~Server() { kill(process, SIGKILL), waitpid(process, nullptr, 0); }
  Server(const Server&) = delete;
  Server& operator=(const Server&) = delete;
  std::string address;

 private:
  [[noreturn]] static void serve(int tell) {
    LocalGame game("127.0.0.1");
    const std::string own = game.address();
    if (write(tell, own.data(), own.size()) < 0) _exit(1);
    close(tell);
    while (getppid() != 1) Sockets::wait(0.2), game.update();
    _exit(0);
  }
  pid_t process = 0;
};

void tapLogin() {
  const Widget button = DialogList::shown("LoginView")->root()["login_button"];
  const Size size = button.size();
  director().touches.press(1, button.node()->toWorld({size.width / 2, size.height / 2}));
  director().touches.lift(1);
}

}  // namespace

void benchLogin() {
  const Server server;
  Window window({.size = {kWidth, kHeight}, .hidden = true});
  Screen card;
  card.intoTarget(kWidth, kHeight);
  Director program({kWidth, kHeight});
  program.onUpdate(Sockets::update);
  Canvas canvas;
  double before = Time::steady(), work = 0, longest = 0;
  const auto turn = [&] {                                  // as the client's own loop
    const double start = Time::steady();
    program.advance(start - std::exchange(before, start));
    if (program.needsDrawing()) {
      const ScreenFit& fit = program.fit();
      canvas.clear(fit.scale, fit.visible);
      program.paint(canvas);
      card.draw(canvas, fit.visible, kWidth, kHeight);
      glFinish();
    }
    const double took = Time::steady() - start;
    work += took, longest = std::max(longest, took);
    window.rest(program.untilUpdate());
  };

  boot();
  Json list = Json::parse(Files::read("server/web/server_list.json").value_or(""));
  list.set("mainServer", server.address);
  rememberServer(1001);
  LoginBackground::showAlone();
  Platform::accountEntered("rich", "password");
  DialogManager.showDialog("LoginView", list, false);
  for (const double end = Time::steady() + 1; Time::steady() < end;) turn();

  Log::listen([](std::string_view line) {                  // the shell says what each step took
    if (line.ends_with(" ms")) fmt::print("{}\n", line);
  });
  work = longest = 0;
  const double start = Time::steady();
  tapLogin();
  while (getGameState() != GameState::IN_GAME) {
    if (Time::steady() - start > 30) throw std::runtime_error("the game is not reached");
    turn();
  }
  Log::listen(nullptr);
  fmt::print("login_ms {:.0f}\nwork_ms {:.1f}\nlongest_frame_ms {:.1f}\n", (Time::steady() - start) * 1000, work * 1000, longest * 1000);
}
