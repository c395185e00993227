#pragma once
#include <string>
#include <string_view>

#include "engine/control.h"
#include "engine/text/text_layout.h"

enum class Key : uint8_t;                                  // engine/host/window.h

// A text that is typed, on one line or many. A tap begins the editing; a touch elsewhere, or Enter on the one line, ends it, and Tab goes on
// to the next box nearby.
class EditBox : public Control {
 public:
  enum class Event : uint8_t { Began, Changed, Ended, Return };   // only what the user does

  EditBox();
  const std::string& text() const { return text_; }
  void setText(std::string_view);
  const TextStyle& textStyle() const { return style; }
  void setSize(Size) override;
  void setStyle(const TextStyle&);
  void setAlign(Align);
  void setPlaceholder(std::string_view text, const TextStyle&);
  const std::string& placeholder() const { return placeholder_.text; }
  const TextStyle& placeholderStyle() const { return placeholder_.style; }
  void setMost(int signs) { most = signs; }                // 0: any number
  void setManyLines(bool);
  void setMasked(bool);
  void markAll();                                          // while he writes: what he types takes the place of it
  void setNumeric(bool on) { numeric = on; }               // takes digits only

  void onEdit(std::function<void(Event)>);
  void begin();
  void end();

 protected:
  EditBox(const EditBox&) = default;
  NodePtr clone() const override { return NodePtr(new EditBox(*this)); }
  void touched(Phase, const Finger&) override;
  void draw(Canvas&) override;
  void left() override { end(); }
  void update(double seconds) override;

 private:
  struct Session {
    bool on = false;
    size_t caret = 0;                                      // in bytes
    bool allMarked = false;                                // what comes next takes the place of the text
    std::string composing;                                 // what the input method has not settled yet; stands at the caret
    double shown = 0;                                      // seconds since the caret last moved: it blinks
    ActionId elsewhere = 0;                                // the listener for touches outside
    bool ready = false;                                    // the touch that began it is over
    std::function<void(Key)> otherKeys;
  };
  void tell(Event);
  void changed();
  void type(std::string_view);
  void erase(size_t from, size_t to);
  void press(Key);
  void goOn() const;                                       // to the next box
  void moveTo(size_t caret);
  const TextLayout& layout() const;
  int caretSign() const;
  Point corner() const;                                    // of the text, moved so that the caret shows
  size_t placeNear(Point inText) const;

  std::string text_;
  TextRun placeholder_;
  TextStyle style;
  Align across = Align::Left;
  int most = 0;
  bool manyLines = false, masked = false, numeric = false;
  Own<Session> session;
  Own<std::shared_ptr<std::function<void(Event)>>> handler;
  mutable bool stale = true;
  mutable TextLayout layout_;
  mutable std::vector<size_t> places;                      // of each sign shown, in the text
  mutable Point scrolled;
};
