#include "engine/ui/edit_box.h"

#include "engine/draw/canvas.h"
#include "engine/host/system.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/signs.h"

namespace {

constexpr float kCaret = 2, kFar = 1e6f;
constexpr double kBlink = 0.5;
std::weak_ptr<Node> edited;                                // the keyboard writes into one at a time

int countSigns(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); ++count) takeSign(text, at);
  return count;
}

// The first ones, with something to draw for broken bytes.
std::string firstSigns(std::string_view text, size_t count) {
  size_t at = 0;
  for (; at < text.size() && count > 0; --count) takeSign(text, at);
  return validText(text.substr(0, at));
}

}  // namespace

EditBox::EditBox() {
  setTouchable(true);
  placeholder_.style.color = {150, 140, 130};
}

void EditBox::changed() {
  stale = true;
  session.shown = 0;
  redraw();
}

void EditBox::setText(std::string_view text) {
  if (text_ == text) return;
  text_ = firstSigns(text, most > 0 ? static_cast<size_t>(most) : text.size());
  session.caret = text_.size();
  session.composing.clear();
  changed();
}

void EditBox::setSize(Size size) {
  stale = true;                                            // lines break at its width
  Control::setSize(size);
}

void EditBox::setStyle(const TextStyle& wanted) {
  if (style == wanted) return;
  style = wanted;
  changed();
}

void EditBox::setAlign(Align align) {
  if (across == align) return;
  across = align;
  changed();
}

void EditBox::setPlaceholder(std::string_view text, const TextStyle& look) {
  if (placeholder_.text == text && placeholder_.style == look) return;
  placeholder_.text = text;
  placeholder_.style = look;
  changed();
}

void EditBox::setManyLines(bool many) {
  if (manyLines == many) return;
  manyLines = many;
  changed();
}

void EditBox::setMasked(bool mask) {
  if (masked == mask) return;
  masked = mask;
  changed();
}

void EditBox::onEdit(std::function<void(Event)> call) { handler = std::make_shared<std::function<void(Event)>>(std::move(call)); }

void EditBox::tell(Event event) {
  if (const std::shared_ptr held = handler; held && *held) Errors::guarded("edit box", [&] { (*held)(event); });
}

void EditBox::begin() {
  if (session.on || !running()) return;
  const NodePtr self = shared_from_this();
  if (const auto other = std::static_pointer_cast<EditBox>(edited.lock())) other->end();
  edited = self;
  session.on = true;
  session.caret = text_.size();
  HostEvents& host = hostEvents();
  host.textInput = [this](std::string_view text) { type(text); };
  host.composing = [this](std::string_view text) {
    session.composing = validText(text);
    changed();
  };
  session.otherKeys = std::exchange(host.key, [this](Key key) { press(key); });
  session.elsewhere = listen({.began = {}, .together = [this](const std::vector<Finger>& changed, const std::vector<Finger>&) {
                                if (session.ready && std::ranges::any_of(changed, [&](const Finger& finger) { return !covers(finger.start); })) end();
                              }});
  const Size own = size();
  const Point low = toWorld({}), high = toWorld({own.width, own.height});
  openKeyboard({low.x, low.y, high.x - low.x, high.y - low.y});
  wantUpdates(true);
  changed();
  tell(Event::Began);
}

void EditBox::end() {
  if (!session.on) return;
  const NodePtr self = shared_from_this();
  edited.reset();
  stopListening(session.elsewhere);
  HostEvents& host = hostEvents();
  host.textInput = host.composing = nullptr;
  host.key = session.otherKeys;
  session = Session{};
  scrolled = {};
  closeKeyboard();
  wantUpdates(false);
  changed();
  tell(Event::Ended);
}

void EditBox::type(std::string_view typed) {
  const NodePtr self = shared_from_this();
  std::string taken;
  for (size_t at = 0; at < typed.size();) {
    const size_t first = at;
    const char32_t sign = takeSign(typed, at);
    const bool wanted = numeric ? sign >= '0' && sign <= '9' : sign >= ' ' || (sign == '\n' && manyLines);
    if (wanted) taken += typed.substr(first, at - first);
  }
  if (session.allMarked && !taken.empty()) erase(0, text_.size());
  if (most > 0)
    taken = firstSigns(taken, static_cast<size_t>(std::max(0, most - countSigns(text_))));
  else
    taken = validText(taken);
  session.composing.clear();
  text_.insert(session.caret, taken);
  moveTo(session.caret + taken.size());
  if (!taken.empty()) tell(Event::Changed);
}

void EditBox::erase(size_t from, size_t to) {
  if (from >= to) return;
  text_.erase(from, to - from);
  moveTo(from);
  tell(Event::Changed);
}

void EditBox::moveTo(size_t caret) {
  session.caret = caret;
  session.allMarked = false;
  changed();
}

void EditBox::markAll() {
  if (!session.on) return;
  moveTo(text_.size());
  session.allMarked = !text_.empty();
}

void EditBox::press(Key key) {
  const NodePtr self = shared_from_this();
  const TextLayout& laid = layout();
  const auto here = static_cast<size_t>(caretSign());
  const Rect at = laid.signs()[here].box;
  const float middle = at.y + at.height / 2;
  const size_t before = here > 0 ? places[here - 1] : 0, after = here + 1 < places.size() ? places[here + 1] : text_.size();
  switch (key) {
    case Key::Left: return moveTo(before);
    case Key::Right: return moveTo(after);
    case Key::Up: return moveTo(placeNear({at.x, middle - at.height}));
    case Key::Down: return moveTo(placeNear({at.x, middle + at.height}));
    case Key::Home: return moveTo(placeNear({-kFar, middle}));
    case Key::End: return moveTo(placeNear({kFar, middle}));
    case Key::Backspace: return session.allMarked ? erase(0, text_.size()) : erase(before, session.caret);
    case Key::Delete: return session.allMarked ? erase(0, text_.size()) : erase(session.caret, after);
    case Key::Copy:
      if (!masked) machine().setClipboard(text_);
      return;
    case Key::Cut:
      if (masked) return;
      machine().setClipboard(text_);
      return erase(0, text_.size());
    case Key::Paste: return type(machine().clipboard());
    case Key::MarkAll: return markAll();
    case Key::Tab: return goOn();
    case Key::Enter:
    case Key::KeypadEnter:
      if (manyLines) return type("\n");
      end();
      return tell(Event::Return);
  }
}

void EditBox::goOn() const {
  std::vector<std::shared_ptr<EditBox>> boxes;             // of the smallest group with another one
  const std::function<void(const Node&)> gather = [&](const Node& node) {
    for (const NodePtr& child : node.children()) {
      if (!child->visible()) continue;
      if (auto box = std::dynamic_pointer_cast<EditBox>(child)) boxes.push_back(std::move(box));
      gather(*child);
    }
  };
  for (const Node* group = parent(); group && boxes.size() < 2; group = group->parent()) {
    boxes.clear();
    gather(*group);
  }
  const auto here = std::ranges::find(boxes, this, [](const auto& box) { return box.get(); });
  if (here != boxes.end()) (here + 1 == boxes.end() ? boxes.front() : here[1])->begin();
}

const TextLayout& EditBox::layout() const {
  if (!std::exchange(stale, false)) return layout_;
  std::vector<TextRun> runs(1);
  runs[0].style = style;
  std::string& shown = runs[0].text;
  const std::string composing = masked ? "" : session.composing;
  if (masked)
    for (int i = countSigns(text_); i > 0; --i) shown += "●";
  else
    shown = text_;
  if (!masked) shown.insert(session.caret, composing);
  shown += "\u200b";                                       // where the caret stands at the end
  layout_.set(std::move(runs), {.width = manyLines ? size().width : 0, .align = across});

  places.clear();
  for (size_t dots = 0; const TextLayout::Sign& sign : layout_.signs()) {
    const size_t at = masked ? dots : static_cast<size_t>(sign.first);
    const size_t settled = at < session.caret + composing.size() ? session.caret : at - composing.size();
    places.push_back(std::min(at, settled));
    if (dots < text_.size()) takeSign(text_, dots);
  }
  return layout_;
}

int EditBox::caretSign() const {
  layout();
  return static_cast<int>(std::ranges::upper_bound(places, session.caret) - places.begin()) - 1;
}

size_t EditBox::placeNear(Point inText) const {
  const TextLayout& laid = layout();
  size_t best = 0;
  std::pair least{kFar * kFar, 0.f};                       // the line comes first
  const auto offer = [&](float x, const Rect& box, size_t place) {
    const std::pair off{std::abs(box.y + box.height / 2 - inText.y), std::abs(x - inText.x)};
    if (off < least) {
      least = off;
      best = place;
    }
  };
  for (size_t i = 0; i < places.size(); ++i) {
    const TextLayout::Sign& sign = laid.signs()[i];
    offer(sign.box.x, sign.box, places[i]);
    if (i + 1 < places.size() && laid.text(sign) != "\n") offer(sign.box.x + sign.box.width, sign.box, places[i + 1]);
  }
  return best;
}

Point EditBox::corner() const {
  const TextLayout& laid = layout();
  const Size box = size(), own = laid.size();
  const Rect caret = laid.signs()[caretSign()].box;
  const auto follow = [&](float& by, float from, float length, float room, float all) {
    if (session.on) by = std::clamp(by, from + length - room, std::max(from, from + length - room));
    by = std::clamp(by, 0.f, std::max(0.f, all - room));
  };
  follow(scrolled.x, caret.x, kCaret, box.width, own.width + kCaret);
  follow(scrolled.y, caret.y, caret.height, box.height, own.height);
  const float x = std::max(0.f, box.width - own.width - kCaret) * shareBefore(across) - scrolled.x;
  return {x, manyLines ? box.height + scrolled.y : (box.height + own.height) / 2};
}

void EditBox::touched(Phase phase, const Finger& finger) {
  const NodePtr self = shared_from_this();
  if (phase == Phase::Ended) {
    begin();
    const Point here = toLocal(finger.at), upperLeft = corner();
    if (session.on && session.composing.empty()) moveTo(placeNear({here.x - upperLeft.x, upperLeft.y - here.y}));
  }
  Control::touched(phase, finger);
}

void EditBox::update(double seconds) {
  const auto phase = [&] { return static_cast<int>(session.shown / kBlink) % 2; };
  const int before = phase();
  session.shown += seconds;
  session.ready = true;
  if (phase() != before) redraw();
}

void EditBox::draw(Canvas& canvas) {
  const Size box = size();
  const TextLayout& laid = layout();
  const Point upperLeft = corner();
  canvas.pushClip({0, 0, box.width, box.height});
  if (text_.empty() && session.composing.empty() && !placeholder_.text.empty()) {
    TextLayout hint;
    hint.set({placeholder_}, {.width = manyLines ? box.width : 0, .align = across});
    hint.draw(canvas, {(box.width - hint.size().width) * shareBefore(across), manyLines ? box.height : (box.height + hint.size().height) / 2});
  }
  constexpr Color kMarked{90, 140, 200};
  if (session.allMarked) canvas.rectangle({upperLeft.x, upperLeft.y - laid.size().height, laid.size().width, laid.size().height}, kMarked, 0.5f);
  laid.draw(canvas, upperLeft);
  if (session.on) {
    const int caret = caretSign();
    const Rect at = laid.signs()[caret].box;
    if (static_cast<int>(session.shown / kBlink) % 2 == 0)
      canvas.rectangle({upperLeft.x + at.x, upperLeft.y - at.y - at.height * 0.92f, kCaret, at.height * 0.84f}, style.color);
    for (int sign = caret - 1; sign >= 0 && places[sign] == places[caret]; --sign) laid.underline(canvas, upperLeft, sign);   // being composed
  }
  canvas.popClip();
}
