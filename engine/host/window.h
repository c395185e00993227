#pragma once
#include <memory>
#include <string>

#include "engine/basics.h"
#include "engine/director.h"

// The window, its input and its graphics context. Without a display it draws into memory.
class Window {
 public:
  struct Options { std::string title = "Kelvora"; Size size{750, 1334}; bool hidden = false; };
  explicit Window(const Options&);                         // throws std::runtime_error with a sentence that helps
  ~Window();
  Size frame() const;                                      // in device pixels
  void poll(Director&);                                    // fingers, keys, size, focus
  void present();
  static bool displayAvailable();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

// What the system tells the client, always between drawings.
struct HostEvents {
  Fn active, inactive, backKey;
  std::function<void(std::string_view text)> textInput;    // composed by the input method
};
HostEvents& hostEvents();
