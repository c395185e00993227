#include "game/ui/widget.h"

#include "engine/log.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/label.h"
#include "engine/ui/loading_bar.h"

namespace {

constexpr std::string_view kTouchArea = "touch area";      // of texts and plain nodes

std::shared_ptr<Control> areaOf(const NodePtr& node) {
  if (auto control = std::dynamic_pointer_cast<Control>(node)) return control;
  return node ? std::dynamic_pointer_cast<Control>(node->child(kTouchArea)) : nullptr;
}

}  // namespace

Widget Widget::operator[](std::string_view part) const {
  const NodePtr here = node();
  if (!here) return {};
  if (!found) found = std::make_shared<std::unordered_map<std::string, std::weak_ptr<Node>>>();
  std::weak_ptr<Node>& known = (*found)[std::string(part)];
  if (known.expired()) known = here->find(part);
  if (known.expired()) Log::once(fmt::format("{} has no part called {}", here->name(), part));
  return Widget(known.lock());
}

bool Widget::has(std::string_view part) const {
  const NodePtr here = node();
  return here && here->find(part);
}

const Widget& Widget::text(std::string_view value) const {
  if (const auto label = as<Label>())
    label->setText(value);
  else if (const auto button = as<Button>())
    button->setTitle(value);
  else if (const auto box = as<EditBox>())
    box->setText(value);
  return *this;
}

std::string Widget::text() const {
  if (const auto label = as<Label>()) return label->text();
  if (const auto button = as<Button>()) return button->title();
  if (const auto box = as<EditBox>()) return box->text();
  return "";
}

const Widget& Widget::picture(std::string_view path) const {
  if (const auto image = as<Image>()) image->setPicture(path);
  return *this;
}

const Widget& Widget::color(Color color) const {
  if (const auto label = as<Label>()) {
    TextStyle style = label->style();
    style.color = color;
    label->setStyle(style);
  } else if (const auto button = as<Button>()) {
    TextStyle style = button->titleStyle();
    style.color = color;
    button->setTitleStyle(style);
  } else if (const NodePtr here = node()) {
    here->setColor(color);
  }
  return *this;
}

const Widget& Widget::percent(double value) const {
  if (const auto bar = as<LoadingBar>()) bar->setPercent(value);
  return *this;
}

const Widget& Widget::tick(bool ticked) const {
  if (const auto box = as<CheckBox>()) box->setTicked(ticked);
  return *this;
}

bool Widget::ticked() const {
  const auto box = as<CheckBox>();
  return box && box->ticked();
}

const Widget& Widget::show(bool visible) const {
  if (const NodePtr here = node()) here->setVisible(visible);
  return *this;
}

bool Widget::shown() const {
  const NodePtr here = node();
  return here && here->visible();
}

const Widget& Widget::enable(bool enabled) const {
  if (const auto button = as<Button>())
    button->setEnabled(enabled);
  else if (const auto area = areaOf(node()))
    area->setTouchable(enabled);
  return *this;
}

const Widget& Widget::grey(bool grey) const {
  if (const NodePtr here = node()) greyTree(*here, grey);
  return *this;
}

const Widget& Widget::place(Point position) const {
  if (const NodePtr here = node()) {
    here->setSlot({.apart = true});                        // its layout no longer moves it
    here->setPosition(position);
  }
  return *this;
}

Point Widget::place() const {
  const NodePtr here = node();
  return here ? here->position() : Point();
}

const Widget& Widget::size(Size size) const {
  if (const NodePtr here = node()) here->setSize(size);
  return *this;
}

Size Widget::size() const {
  const NodePtr here = node();
  return here ? here->size() : Size();
}

const Widget& Widget::scale(float scale) const {
  if (const NodePtr here = node()) here->setScale(scale);
  return *this;
}

const Widget& Widget::fade(int opacity) const {
  if (const NodePtr here = node()) here->setOpacity(opacity);
  return *this;
}

std::shared_ptr<Control> Widget::touchArea() const {
  const NodePtr here = node();
  if (const auto known = areaOf(here); known || !here) return known;
  const auto area = make<Control>();
  area->setName(kTouchArea);
  area->setOrder(-1);                                      // what lies in the node takes its touches first
  area->setSlot({.x = Side::Fill, .y = Side::Fill, .apart = true});
  here->add(area);
  return area;
}

const Widget& Widget::onTap(Fn call, SoundType sound) const {
  const auto control = touchArea();
  if (!control) return *this;
  control->setTouchable(true);
  control->onTouch([call = std::move(call), sound](Phase phase, const Finger&) {
    if (phase == Phase::Began) SoundPlayer::play(sound);   // at the touch, before the release
    if (phase == Phase::Ended && call) call();
  });
  return *this;
}

const Widget& Widget::add(const NodePtr& child) const {
  if (const NodePtr here = node(); here && child) here->add(child);
  return *this;
}

const Widget& Widget::clear() const {
  if (const NodePtr here = node()) here->removeChildren();
  return *this;
}

void Widget::remove() const {
  if (const NodePtr here = node()) here->remove();
}
