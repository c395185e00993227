#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basics.h"
#include "engine/director.h"

struct Pixels;
struct Pane;

// The window, its input and, where there is a graphics card, its context. Without a display it draws into memory.
class Window {
 public:
  struct Options {
    std::string title = "Kelvora";
    Size size{750, 1334};
    bool hidden = false;
  };
  explicit Window(const Options&);                         // throws std::runtime_error with a sentence that helps
  ~Window();
  void setIcon(Pixels);                                    // in lists of windows
  Size frame() const;                                      // in device pixels
  void poll(Director&);                                    // fingers, keys, size, focus
  void rest(double seconds);                               // input waits for the next update anyway
  bool shown() const;                                      // neither hidden nor minimised
  bool inMemory() const;                                   // without a graphics card: there the screen draws into the pane
  Pane pane();                                             // until the next event
  void present(const std::vector<Rect>& parts);            // that are new, in device pixels from the lower left

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

enum class Key : uint8_t { Left, Right, Up, Down, Home, End, Backspace, Delete, Tab, Enter, KeypadEnter, Copy, Cut, Paste, MarkAll };

// What the system tells the client, always between drawings.
struct HostEvents {
  Fn active, inactive, backKey, escape;                    // backKey: of a phone
  std::function<void(std::string_view text)> textInput;    // composed by the input method
  std::function<void(std::string_view text)> composing;    // not settled yet; empty when it was given up
  std::function<void(Key)> key;
  std::optional<Point> mouse{};                            // where it rests, pressed or not; nothing once it has left
};
HostEvents& hostEvents();

// While open, keys go to the input method. Its list of signs stands beside the box, which is in points of the scene.
void openKeyboard(const Rect& box);
void closeKeyboard();
