#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "engine/basics.h"
#include "engine/node.h"
#include "game/ui/sound.h"

class Control;

// A node, or nothing. Calls on nothing reach one that nobody sees, so they need no check before them.
template <class T> class Maybe {
 public:
  explicit Maybe(std::shared_ptr<T> found) : node(std::move(found)) {}
  explicit operator bool() const { return node != nullptr; }
  operator const std::shared_ptr<T>&() const { return node; }
  T* get() const { return node.get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (node) return *node;
    if (!standIn) standIn = make<T>();
    return *standIn;
  }
  bool operator==(const Maybe& other) const { return node == other.node; }

 private:
  std::shared_ptr<T> node;
  mutable std::shared_ptr<T> standIn;
};

// A handle on a part of a layout. A missing part is inert and logged once; a setter that changes nothing costs nothing.
class Widget {
 public:
  Widget() = default;
  explicit Widget(const NodePtr& node) : node_(node) {}
  Widget operator[](std::string_view part) const;          // remembers what it found
  bool has(std::string_view part) const;                   // for parts that not every cell has
  explicit operator bool() const { return !node_.expired(); }
  Maybe<Node> node() const { return Maybe(node_.lock()); } // for screens that are drawn by code
  template <class T> Maybe<T> as() const { return Maybe(std::dynamic_pointer_cast<T>(node_.lock())); }
  std::shared_ptr<Control> touchArea() const;              // what takes its touches: itself, or a box that a text or plain node gets for it

  const Widget& text(std::string_view) const;              // of a label, a button's title, what stands in an edit box
  const Widget& picture(std::string_view path) const;
  const Widget& color(Color) const;                        // of the letters, else of the whole
  const Widget& percent(double) const;
  const Widget& tick(bool) const;
  const Widget& show(bool = true) const;
  const Widget& hide() const { return show(false); }
  const Widget& enable(bool = true) const;                 // off: dim, and without an answer
  const Widget& grey(bool = true) const;                   // with all that lies in it
  const Widget& place(Point) const;
  const Widget& size(Size) const;
  const Widget& scale(float) const;
  const Widget& fade(int opacity) const;
  const Widget& onTap(Fn, SoundType = SoundType::CLICK) const;
  const Widget& add(const NodePtr&) const;
  const Widget& clear() const;                             // removes all that lies in it
  void remove() const;

  std::string text() const;
  bool ticked() const;
  bool shown() const;
  Size size() const;
  Point place() const;

 private:
  std::weak_ptr<Node> node_;
  mutable std::shared_ptr<std::unordered_map<std::string, std::weak_ptr<Node>>> found;
};
