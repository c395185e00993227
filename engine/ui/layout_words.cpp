#include "engine/ui/layout_words.h"

#include "engine/draw/plane.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/list_view.h"
#include "engine/ui/page_view.h"
#include "engine/ui/panel.h"
#include "engine/ui/slider.h"

namespace {

template <Flow flow> NodePtr makeLine() {
  const auto panel = make<Panel>();
  panel->setArrangement({.flow = flow, .hugWidth = true, .hugHeight = true});
  return panel;
}

template <class T> NodePtr makeMiddled() {                 // scale and rotation turn about the middle
  const auto node = make<T>();
  node->setAnchor({0.5f, 0.5f});
  return node;
}

const Kind kKinds[] = {
    {"panel", [] { return NodePtr(make<Panel>()); }, true},
    {"plane", [] { return NodePtr(make<Plane>()); }},
    {"row", makeLine<Flow::Row>, true},
    {"column", makeLine<Flow::Column>, true},
    {"grid", makeLine<Flow::Grid>, true},
    {"scroll", [] { return NodePtr(make<ScrollView>()); }, true},
    {"list", [] { return NodePtr(make<ListView>()); }, true},
    {"pages", [] { return NodePtr(make<PageView>()); }, true},
    {"edit", [] { return NodePtr(make<EditBox>()); }, true},
    {"label", makeMiddled<Label>},
    {"image", makeMiddled<Image>},
    {"button", makeMiddled<Button>},
    {"check", makeMiddled<CheckBox>},
    {"bar", makeMiddled<LoadingBar>},
    {"slider", makeMiddled<Slider>},
};

constexpr std::pair<std::string_view, Side> kAcross[] = {{"left", Side::Left},     {"middle", Side::Middle}, {"right", Side::Right},
                                                         {"bottom", Side::Bottom}, {"top", Side::Top},       {"fill", Side::Fill}};
constexpr std::pair<std::string_view, Spread> kSpreads[] = {
    {"start", Spread::Start}, {"middle", Spread::Middle}, {"end", Spread::End}, {"between", Spread::Between}};
constexpr std::pair<std::string_view, Align> kAligns[] = {
    {"left", Align::Left}, {"middle", Align::Middle}, {"right", Align::Right}, {"top", Align::Top}, {"bottom", Align::Bottom}};
constexpr std::pair<std::string_view, Scroll> kWays[] = {{"upright", Scroll::Upright}, {"sideways", Scroll::Sideways}, {"both", Scroll::Both}};
constexpr std::pair<std::string_view, Fit> kFits[] = {{"wrap", Fit::Wrap}, {"shrink", Fit::Shrink}, {"shorten", Fit::Shorten}};
constexpr std::pair<std::string_view, Point> kMirrors[] = {{"sideways", {1, 0}}, {"upright", {0, 1}}, {"both", {1, 1}}};

// So far from that side. Both sides together stretch.
void keepTo(Side asked, Side& side, float& margin, const Value& value) {
  side = side == Side::Free || side == asked ? asked : Side::Fill;
  margin = value.number();
}

bool isNumber(const std::string& word) { return word.find_first_not_of("-0123456789.") == std::string::npos; }

// "ink 2": a colour and numbers, in any number.
void readInk(const Value& value, Color& color, std::initializer_list<float*> numbers) {
  auto number = numbers.begin();
  for (const std::string& word : value.words()) {
    if (const auto known = theme::findColor(word))
      color = *known;
    else if (isNumber(word) && number != numbers.end())
      **number++ = std::strtof(word.c_str(), nullptr);
    else
      value.complain(fmt::format("neither a colour nor a number: \"{}\"", word));
  }
}

void readFont(const Value& value, TextStyle& style) {
  for (const std::string& word : value.words()) {
    if (isNumber(word))
      style.size = std::strtof(word.c_str(), nullptr);
    else
      style.font = fonts::find(word);
    if (style.font == 0 && !isNumber(word) && word != "sans") value.complain(fmt::format("no font is called \"{}\"", word));
  }
}

struct TextWord {
  std::string_view word;
  void (*apply)(TextStyle&, const Value&);
};
constexpr TextWord kTextWords[] = {
    {"font", [](TextStyle& style, const Value& value) { readFont(value, style); }},
    {"color", [](TextStyle& style, const Value& value) { style.color = value.color(); }},
    {"outline", [](TextStyle& style, const Value& value) { readInk(value, style.outline, {&(style.outlineWidth = 2)}); }},
    {"shadow", [](TextStyle& style, const Value& value) { readInk(value, style.shadow, {&style.shadowBy.x, &style.shadowBy.y}); }},
    {"spacing", [](TextStyle& style, const Value& value) { style.spacing = value.number(); }},
};

struct Setter {
  std::string_view word;
  std::function<bool(Node&, const Value&)> apply;          // whether the node knows the word
};

template <class T> Setter on(std::string_view word, void (*apply)(T&, const Value&)) {
  return {word, [apply](Node& node, const Value& value) {
            auto* widget = dynamic_cast<T*>(&node);
            if (widget) apply(*widget, value);
            return widget != nullptr;
          }};
}

Setter placing(std::string_view word, void (*change)(Slot&, const Value&)) {
  return {word, [change](Node& node, const Value& value) {
            Slot slot = node.slot();
            change(slot, value);
            node.setSlot(slot);
            return true;
          }};
}

Setter arranging(std::string_view word, void (*change)(Arrangement&, const Value&)) {
  return {word, [change](Node& node, const Value& value) {
            if (!dynamic_cast<Control*>(&node)) return false;
            Arrangement how = node.inside().arrangement();
            change(how, value);
            node.setArrangement(how);
            return true;
          }};
}

// In the order in which they are applied.
const std::vector<Setter>& setters() {
  static const std::vector<Setter> all = {
      on<Node>("tag", [](Node& node, const Value& value) { node.setTag(static_cast<int64_t>(value.number())); }),
      on<Node>("anchor", [](Node& node, const Value& value) { node.setAnchor(value.point()); }),
      on<Node>("scale", [](Node& node, const Value& value) { node.setScale(value.point()); }),
      on<Node>("rotation", [](Node& node, const Value& value) { node.setRotation(value.number()); }),
      on<Node>("order", [](Node& node, const Value& value) { node.setOrder(static_cast<int>(value.number())); }),
      on<Node>("hidden", [](Node& node, const Value& value) { node.setVisible(!value.flag()); }),
      on<Node>("opacity", [](Node& node, const Value& value) { node.setOpacity(static_cast<int>(value.number())); }),
      on<Node>("tint", [](Node& node, const Value& value) { node.setColor(value.color()); }),
      on<Node>("grey", [](Node& node, const Value& value) { node.setGrey(value.flag()); }),
      on<Node>("cascade",
               [](Node& node, const Value& value) {
                 const std::string word = value.text();
                 if (word != "opacity" && word != "tint" && word != "both") value.complain("opacity, tint or both can cascade");
                 node.setCascade(word != "tint", word != "opacity");
               }),

      on<Node>("at", [](Node& node, const Value& value) { node.setPosition(value.point()); }),
      placing("left", [](Slot& slot, const Value& value) { keepTo(Side::Left, slot.x, slot.margin.left, value); }),
      placing("right", [](Slot& slot, const Value& value) { keepTo(Side::Right, slot.x, slot.margin.right, value); }),
      placing("top", [](Slot& slot, const Value& value) { keepTo(Side::Top, slot.y, slot.margin.top, value); }),
      placing("bottom", [](Slot& slot, const Value& value) { keepTo(Side::Bottom, slot.y, slot.margin.bottom, value); }),
      placing("by",
              [](Slot& slot, const Value& value) {
                slot.margin.left += value.point().x;
                slot.margin.bottom += value.point().y;
              }),
      placing("grow", [](Slot& slot, const Value& value) { slot.grow = value.number(); }),
      placing("apart", [](Slot& slot, const Value& value) { slot.apart = value.flag(); }),

      arranging("pad", [](Arrangement& how, const Value& value) { how.padding = value.insets(); }),
      arranging("gap",
                [](Arrangement& how, const Value& value) {
                  how.gap = value.point().x;
                  how.lineGap = value.point().y;
                }),
      arranging("across", [](Arrangement& how, const Value& value) { how.across = value.one(kAcross); }),
      arranging("spread", [](Arrangement& how, const Value& value) { how.spread = value.one(kSpreads); }),
      arranging("columns",
                [](Arrangement& how, const Value& value) {
                  how.flow = Flow::Grid;
                  how.columns = static_cast<int>(value.number());
                }),
      on<ScrollView>("way", [](ScrollView& view, const Value& value) { view.setWay(value.one(kWays)); }),
      on<ScrollView>("most", [](ScrollView& view, const Value& value) { view.setMost(value.number()); }),
      on<ScrollView>("bounce", [](ScrollView& view, const Value& value) { view.setBounce(value.flag()); }),
      on<Panel>("ground",
                [](Panel& panel, const Value& value) {
                  Color color;
                  float opacity = 255;
                  readInk(value, color, {&opacity});
                  panel.setGround(color, static_cast<int>(opacity));
                }),

      on<Control>("touch", [](Control& control, const Value& value) { control.setTouchable(value.flag()); }),
      on<Control>("clip", [](Control& control, const Value& value) { control.setClip(value.flag()); }),
      on<Control>("swallow", [](Control& control, const Value& value) { control.setSwallow(value.flag()); }),

      on<Image>("picture", [](Image& image, const Value& value) { image.setPicture(value.text()); }),
      on<Image>("nine",
                [](Image& image, const Value& value) {
                  const std::vector<float> box = value.numbers(4, 4);
                  image.setCentre({box[0], box[1], box[2], box[3]});
                }),
      on<Image>("mirror",
                [](Image& image, const Value& value) {
                  const Point ways = value.one(kMirrors);
                  image.setMirrored(ways.x > 0, ways.y > 0);
                }),
      on<Button>("pressed", [](Button& button, const Value& value) { button.setPressedPicture(value.text()); }),
      on<Button>("dim", [](Button& button, const Value& value) { button.setDimPicture(value.text()); }),
      on<Button>("text", [](Button& button, const Value& value) { button.setTitle(layouts::translated(value.text())); }),
      on<Button>("enabled", [](Button& button, const Value& value) { button.setEnabled(value.flag()); }),
      on<CheckBox>("tick", [](CheckBox& box, const Value& value) { box.setTick(value.text()); }),
      on<CheckBox>("ticked", [](CheckBox& box, const Value& value) { box.setTicked(value.flag()); }),
      on<LoadingBar>("trough", [](LoadingBar& bar, const Value& value) { bar.setTrough(value.text()); }),
      on<LoadingBar>("rim", [](LoadingBar& bar, const Value& value) { bar.setRim(value.number()); }),
      on<LoadingBar>("percent", [](LoadingBar& bar, const Value& value) { bar.setPercent(value.number()); }),
      on<Slider>("knob", [](Slider& slider, const Value& value) { slider.setKnob(value.text()); }),
      on<Slider>("thickness", [](Slider& slider, const Value& value) { slider.setThickness(value.number()); }),

      on<Label>("text", [](Label& label, const Value& value) { label.setText(layouts::translated(value.text())); }),
      on<TextNode>("align",
                   [](TextNode& text, const Value& value) {
                     const std::vector<std::string> words = value.words();
                     if (words.size() == 2)
                       text.setAlign(value.one(kAligns, words[0]), value.one(kAligns, words[1]));
                     else
                       text.setAlign(value.one(kAligns));
                   }),
      on<Label>("fit", [](Label& label, const Value& value) { label.setFit(value.one(kFits)); }),
      on<Label>("like", [](Label& label, const Value& value) { label.setLike(layouts::translated(value.text())); }),
      on<TextNode>("lines", [](TextNode& text, const Value& value) { text.setLineSpace(value.number()); }),

      on<EditBox>("placeholder",
                  [](EditBox& box, const Value& value) { box.setPlaceholder(layouts::translated(value.text()), box.placeholderStyle()); }),
      on<EditBox>("placeholder-color",
                  [](EditBox& box, const Value& value) {
                    TextStyle style = box.placeholderStyle();
                    style.color = value.color();
                    box.setPlaceholder(box.placeholder(), style);
                  }),
      on<EditBox>("text", [](EditBox& box, const Value& value) { box.setText(value.text()); }),
      on<EditBox>("align", [](EditBox& box, const Value& value) { box.setAlign(value.one(kAligns)); }),
      on<EditBox>("length", [](EditBox& box, const Value& value) { box.setMost(static_cast<int>(value.number())); }),
      on<EditBox>("many-lines", [](EditBox& box, const Value& value) { box.setManyLines(value.flag()); }),
      on<EditBox>("masked", [](EditBox& box, const Value& value) { box.setMasked(value.flag()); }),
      on<EditBox>("numeric", [](EditBox& box, const Value& value) { box.setNumeric(value.flag()); }),
  };
  return all;
}

}  // namespace

std::span<const Kind> kinds() { return kKinds; }

void Words::set(std::string_view name, const Value& value) { all.push_back({name, value}); }

void Words::set(const Words& others) {
  for (const Word& word : others.all) set(word.name, word.value);
}

const Value* Words::find(std::string_view name) const {
  const auto found = std::find_if(all.rbegin(), all.rend(), [&](const Word& word) { return word.name == name; });
  return found == all.rend() ? nullptr : &found->value;
}

Value Words::take(std::string_view name) {
  const Value* last = find(name);
  const Value value = last ? *last : Value();
  std::erase_if(all, [&](const Word& word) { return word.name == name; });
  return value;
}

void Words::apply(Node& node, std::string_view kind) {
  auto* label = dynamic_cast<Label*>(&node);
  auto* button = dynamic_cast<Button*>(&node);
  auto* edit = dynamic_cast<EditBox*>(&node);
  TextStyle style = label ? label->style() : button ? button->titleStyle() : edit ? edit->textStyle() : TextStyle{};
  if (label || button || edit)
    std::erase_if(all, [&](const Word& word) {
      const auto known = std::ranges::find(kTextWords, word.name, &TextWord::word);
      if (known != std::end(kTextWords)) known->apply(style, word.value);
      return known != std::end(kTextWords);
    });
  if (label) label->setStyle(style);
  if (button) button->setTitleStyle(style);
  if (edit) {
    edit->setStyle(style);
    style.color = edit->placeholderStyle().color;
    edit->setPlaceholder(edit->placeholder(), style);
  }

  for (const Setter& setter : setters())
    if (const Value* value = find(setter.word); value && setter.apply(node, *value)) take(setter.word);
  for (const Word& word : all) word.value.complain(fmt::format("a {} has no \"{}\"", kind, word.name));
}
