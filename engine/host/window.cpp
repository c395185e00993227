#include "engine/host/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <utility>

#include "engine/draw/pixels.h"
#include "engine/draw/screen.h"
#include "engine/fit.h"
#include "engine/log.h"

HostEvents& hostEvents() {
  static HostEvents events;
  return events;
}

namespace {
constexpr int kMouse = 0;                                  // the finger that a mouse stands for

template <class Call, class... A>
void tell(const char* where, const Call& call, A... values) {
  if (const Call kept = call) Errors::guarded(where, [&] { kept(values...); });
}

SDL_Window* keyboardWindow = nullptr;

// Whether a window can show what the processor has drawn: X takes single parts of it. A hidden one shows nothing.
bool takesPixels(bool hidden) {
  SDL_DisplayMode display{};
  return hidden || (SDL_GetCurrentVideoDriver() == std::string_view("x11") && SDL_GetCurrentDisplayMode(0, &display) == 0 &&
                    (display.format == SDL_PIXELFORMAT_RGB888 || display.format == SDL_PIXELFORMAT_ARGB8888));
}

// Without one OpenGL isn't even opened: the compiler that it needs then would stay in memory.
bool mayHaveCard() {
  constexpr const char* kOthers[] = {"/dev/nvidiactl", "/dev/dxg", "/dev/mali0", "/dev/kgsl-3d0"};
  std::error_code none;
  for (const auto& device : std::filesystem::directory_iterator("/dev/dri", none))
    if (device.path().filename().string().starts_with("render")) return true;
  return std::ranges::any_of(kOthers, [&](const char* device) { return std::filesystem::exists(device, none); });
}

bool drawnByProcessor() {                                  // OpenGL is there, but no card that it could use
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe");
}

// SDL takes SIGINT and SIGTERM for a closed window. So is a closed terminal, unless the program was told to outlive it.
void endWithTerminal() {
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// As large as wanted, or as the desktop has room for with a title bar.
Size fitting(Size wanted) {
  SDL_Rect room{};
  if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.w <= 0 || room.h <= 0) return wanted;
  return startSize(wanted, {static_cast<float>(room.w), static_cast<float>(room.h) * 0.94f});
}
}  // namespace

struct Window::Inside {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;                         // of the graphics card
  bool uncovered = false;                                  // the system has lost what the window showed
  int panes = 0;                                           // that it has had
  std::map<SDL_FingerID, int> fingers;                     // the system's numbers are large, and some are kept for good
  bool mouseDown = false;
  bool away = false;                                       // another window is in front

  void close() {
    SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (SDL_Window* const old = std::exchange(window, nullptr)) SDL_DestroyWindow(old);
  }

  // A place in the window, from 0 to 1 and y downwards, in points of the scene.
  static Point inScene(const ScreenFit& fit, float x, float y) { return Point{x * fit.visible.width, (1 - y) * fit.visible.height} - fit.offset; }
  Point mouseAt(const ScreenFit& fit, int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return inScene(fit, static_cast<float>(x) / static_cast<float>(width), static_cast<float>(y) / static_cast<float>(height));
  }

  void finger(Director& program, const SDL_TouchFingerEvent& event) {
    const Point at = inScene(program.fit(), event.x, event.y);
    if (event.type == SDL_FINGERDOWN) {
      int free = kMouse + 1;
      while (std::ranges::any_of(fingers, [&](const auto& down) { return down.second == free; })) ++free;
      fingers[event.fingerId] = free;
      return program.touches.press(free, at);
    }
    const auto down = fingers.find(event.fingerId);
    if (down == fingers.end()) return;
    program.touches.move(down->second, at);
    if (event.type != SDL_FINGERUP) return;
    program.touches.lift(down->second);
    fingers.erase(down);
  }

  void mouse(Director& program, const SDL_Event& event) {
    if (event.type == SDL_MOUSEMOTION) {
      const Point at = mouseAt(program.fit(), event.motion.x, event.motion.y);
      hostEvents().mouse = at;
      if (mouseDown) program.touches.move(kMouse, at);
      return;
    }
    if (event.button.button != SDL_BUTTON_LEFT || mouseDown == (event.type == SDL_MOUSEBUTTONDOWN)) return;
    mouseDown = !mouseDown;
    const Point at = mouseAt(program.fit(), event.button.x, event.button.y);
    if (mouseDown) return program.touches.press(kMouse, at);
    program.touches.move(kMouse, at);
    program.touches.lift(kMouse);
  }

  void wheel(Director& program, const SDL_MouseWheelEvent& event) const {
    program.touches.wheel(mouseAt(program.fit(), event.mouseX, event.mouseY), event.preciseY);
  }

  void changed(Director& program, const SDL_WindowEvent& event, Size frame) {
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED || event.event == SDL_WINDOWEVENT_EXPOSED) {
      program.resize(frame);
      uncovered = true;
    }
    if (event.event == SDL_WINDOWEVENT_LEAVE) hostEvents().mouse.reset();
    if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED && std::exchange(away, false)) tell("active", hostEvents().active);
    if (event.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
    away = true;
    if (std::exchange(mouseDown, false)) program.touches.cancel(kMouse);
    tell("inactive", hostEvents().inactive);
  }

  static void key(const SDL_Keysym& pressed) {
    static const std::map<SDL_Keycode, Key> keys{
        {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},
        {SDLK_BACKSPACE, Key::Backspace},
        {SDLK_DELETE, Key::Delete},
        {SDLK_TAB, Key::Tab},
        {SDLK_RETURN, Key::Enter},
        {SDLK_KP_ENTER, Key::KeypadEnter},
    };
    static const std::map<SDL_Keycode, Key> withControl{{SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}, {SDLK_a, Key::MarkAll}};
    if (pressed.sym == SDLK_AC_BACK) return tell("back key", hostEvents().backKey);
    if (pressed.sym == SDLK_ESCAPE) return tell("escape", hostEvents().escape);
    const auto& known = pressed.mod & KMOD_CTRL ? withControl : keys;
    if (const auto found = known.find(pressed.sym); found != known.end()) tell("key", hostEvents().key, found->second);
  }
};

Window::Window(const Options& options) : inside(std::make_unique<Inside>()) {
  const auto must = [](bool good, const char* what) {
    if (!good) throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
  };
  if (options.hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  endWithTerminal();
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  must(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "no display can be used");
  for (const auto& [what, value] : {std::pair{SDL_GL_CONTEXT_PROFILE_MASK, int{SDL_GL_CONTEXT_PROFILE_ES}},
                                    {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
                                    {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                                    {SDL_GL_STENCIL_SIZE, 8},
                                    {SDL_GL_DOUBLEBUFFER, 1}})
    SDL_GL_SetAttribute(what, value);
  const Size size = options.hidden ? options.size : fitting(options.size);
  const char* const set = std::getenv("KELVORA_CARD");
  const bool mayFill = set ? *set == '0' : takesPixels(options.hidden);
  const auto open = [&](Uint32 kind) {
    SDL_Window* const made =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, static_cast<int>(size.width),
                         static_cast<int>(size.height), kind | SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!made && !mayFill) throw std::runtime_error("the display needs OpenGL ES 3, or X with 24 bits of colour");
    must(made, "no window can be opened");
    return made;
  };
  if (!mayFill || (!set && mayHaveCard())) {
    inside->window = open(SDL_WINDOW_OPENGL);
    inside->context = SDL_GL_CreateContext(inside->window);
    must(inside->context, "the graphics driver offers no OpenGL ES 3");
    if (mayFill && drawnByProcessor()) inside->close();
  }
  if (!inside->window) inside->window = open(0);
  if (!options.hidden) SDL_ShowWindow(inside->window);
  if (inside->context) SDL_GL_SetSwapInterval(1);
  SDL_StopTextInput();                                     // it is on at first
  keyboardWindow = inside->window;
}

Window::~Window() {
  keyboardWindow = nullptr;
  inside->close();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::setIcon(Pixels icon) {
  if (!icon.width) return;
  SDL_Surface* const made = SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32, 4 * icon.width, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(inside->window, made);
  SDL_FreeSurface(made);
}

Size Window::frame() const {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(inside->window, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

bool Window::shown() const { return !(SDL_GetWindowFlags(inside->window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)); }
bool Window::inMemory() const { return !inside->context; }

Pane Window::pane() {
  SDL_Surface* const its = SDL_GetWindowSurface(inside->window);
  if (!its) return {};
  if (std::exchange(inside->uncovered, false)) ++inside->panes;
  return {static_cast<uint32_t*>(its->pixels), its->w, its->h, its->pitch / static_cast<int>(sizeof(uint32_t)), inside->panes};
}

void Window::present(const std::vector<Rect>& parts) {
  if (inside->context) return SDL_GL_SwapWindow(inside->window);
  const SDL_Surface* const surface = SDL_GetWindowSurface(inside->window);
  if (!surface) return;
  std::vector<SDL_Rect> sent;
  for (const Rect& part : parts)
    sent.push_back(
        {static_cast<int>(part.x), surface->h - static_cast<int>(part.y + part.height), static_cast<int>(part.width), static_cast<int>(part.height)});
  SDL_UpdateWindowSurfaceRects(inside->window, sent.data(), static_cast<int>(sent.size()));
}

void Window::rest(double seconds) {
  if (seconds > 0) SDL_Delay(std::max(1u, static_cast<Uint32>(seconds * 1000)));
}

void Window::poll(Director& program) {
  Inside& my = *inside;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: program.quit(); break;
      case SDL_WINDOWEVENT: my.changed(program, event.window, frame()); break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: my.finger(program, event.tfinger); break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
      case SDL_MOUSEMOTION: my.mouse(program, event); break;
      case SDL_MOUSEWHEEL: my.wheel(program, event.wheel); break;
      case SDL_KEYDOWN: Inside::key(event.key.keysym); break;
      case SDL_TEXTINPUT: tell("text input", hostEvents().textInput, std::string_view(event.text.text)); break;
      case SDL_TEXTEDITING: tell("text input", hostEvents().composing, std::string_view(event.edit.text)); break;
      default: break;
    }
  }
}

void openKeyboard(const Rect& box) {
  if (!keyboardWindow) return;
  const ScreenFit& fit = director().fit();
  int width = 0, height = 0;
  SDL_GetWindowSize(keyboardWindow, &width, &height);
  const float scale = static_cast<float>(width) / fit.visible.width;
  const SDL_Rect place{static_cast<int>((box.x + fit.offset.x) * scale), height - static_cast<int>((box.y + box.height + fit.offset.y) * scale),
                       static_cast<int>(box.width * scale), static_cast<int>(box.height * scale)};
  SDL_SetTextInputRect(&place);
  SDL_StartTextInput();
}

void closeKeyboard() {
  if (keyboardWindow) SDL_StopTextInput();
}
