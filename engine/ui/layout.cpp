#include "engine/ui/layout.h"

#include <map>

#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_words.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll_view.h"

namespace {

constexpr int kDeepestStyle = 5;                           // styles on styles; more is one that rests on itself

struct File {
  std::string name;                                        // as complaints tell it
  Term root;
};

struct Library {
  std::map<std::string, std::string, std::less<>> paths;   // from the name of a layout
  std::map<std::string, std::unique_ptr<File>, std::less<>> files;
  std::map<std::string, NodePtr, std::less<>> made;        // copies are handed out
  File theme;
  std::vector<std::string> complaints;
  std::function<std::string(std::string_view)> translate;

  void open() {
    if (!paths.empty()) return;
    for (const std::string& path : Files::list("layouts")) {
      const std::string name = path.substr(path.rfind('/') + 1);
      if (!name.ends_with(".json")) continue;
      const auto [other, isNew] = paths.emplace(name.substr(0, name.size() - 5), path);
      if (!isNew) layouts::complain(path, 1, fmt::format("has the name of {}", other->second));
    }
    theme.name = "theme.json";
    theme.root = readTerm(theme.name, Files::read("theme.json").value_or(""));
    const Value root(theme.root, nullptr);
    defineFonts(root["fonts"]);
    const Term own = readTerm("fonts.json", Files::read("fonts.json").value_or("{}"));       // of a language that writes the same signs otherwise
    defineFonts(Value(own, nullptr));
    for (const auto& [name, value] : root["colors"].fields()) theme::setColor(name, value.color());
  }

  static void defineFonts(const Value& families) {
    for (const auto& [name, value] : families.fields()) {
      const std::string family = value.text();
      const bool bold = family.ends_with(" bold");
      fonts::define(name, bold ? family.substr(0, family.size() - 5) : family, bold);
    }
  }

  const File* find(std::string_view name) {
    open();
    if (const auto known = files.find(name); known != files.end()) return known->second.get();
    const auto path = paths.find(name);
    if (path == paths.end()) return nullptr;
    auto file = std::make_unique<File>();
    file->name = path->second.substr(path->second.rfind('/') + 1);
    file->root = readTerm(file->name, Files::read(path->second).value_or(""));
    return files.emplace(name, std::move(file)).first->second.get();
  }
};

Library& library() {
  static Library all;
  return all;
}

// For a part that can't be made; it shows the last complaint.
NodePtr standIn() {
  const std::string& what = library().complaints.back();
  const auto box = make<Panel>();
  box->setSize({300, 60});
  box->setGround({150, 20, 20}, 200);
  const auto label = make<Label>(what, TextStyle{.size = 18});
  label->setSize({300, 60});
  box->add(label);
  return box;
}

void addStyles(Words&, const Value& names, int depth = 0);

const Kind* findKind(std::string_view name) {
  const auto found = std::ranges::find(kinds(), name, &Kind::name);
  return found == kinds().end() ? nullptr : &*found;
}

bool addStyle(Words& words, std::string_view name, int depth = 0) {
  const Value style = Value(library().theme.root, nullptr)["styles"][name];
  if (!style || depth > kDeepestStyle) return false;
  addStyles(words, style["style"], depth + 1);
  for (const auto& [word, value] : style.fields())
    if (word != "style") words.set(word, value);
  return true;
}

void addStyles(Words& words, const Value& names, int depth) {
  if (!names) return;
  for (const std::string& name : names.words())
    if (!addStyle(words, name, depth)) names.complain(fmt::format("no style is called \"{}\"", name));
}

void setSize(Node& node, const Value& size, const Value& width, const Value& height) {
  if (!size && !width && !height) return;
  auto* image = dynamic_cast<Image*>(&node);
  const Size natural = image ? image->size() : Size{};
  const Point both = size ? size.point() : Point{natural.width, natural.height};
  if (image) image->setKeepsSize(true);
  Arrangement how = node.inside().arrangement();
  how.hugWidth = how.hugWidth && !size && !width;
  how.hugHeight = how.hugHeight && !size && !height;
  node.setArrangement(how);
  node.setSize({width ? static_cast<float>(width.number()) : both.x, height ? static_cast<float>(height.number()) : both.y});
}

struct Said {                                              // by a widget about itself
  bool width, height, place;
};

// Where nothing is said: a leaf stands in the middle, what holds others takes the room.
void setPlace(Node& node, const Node& parent, const Kind& kind, const Said& said) {
  Slot slot = node.slot();
  const Flow flow = slot.apart ? Flow::Free : parent.arrangement().flow;
  const bool lines = node.arrangement().flow != Flow::Free, endless = dynamic_cast<const ScrollView*>(&node) || kind.name == "edit";
  if (said.place) {                                        // whatever margins its style has
    slot.apart = true;
    slot.x = slot.y = Side::Free;
  } else if (flow == Flow::Free) {
    if (slot.x == Side::Free) slot.x = kind.holds && !said.width ? Side::Fill : Side::Middle;
    if (slot.y == Side::Free) slot.y = kind.holds && !said.height ? Side::Fill : Side::Middle;
  } else if (flow == Flow::Column && slot.x == Side::Free && kind.holds && !said.width) {
    slot.x = Side::Fill;
  } else if (flow == Flow::Row && slot.y == Side::Free && kind.holds && !said.height && !lines) {
    slot.y = Side::Fill;
  }
  if (endless && slot.grow == 0 && ((flow == Flow::Column && !said.height) || (flow == Flow::Row && !said.width))) slot.grow = 1;
  node.setSlot(slot);
}

// The parts of one widget; in a "repeat" each several times, with its number as $n.
class Maker {
 public:
  NodePtr part(const Value& where, const Words& over, const Node* parent) {
    Words said;
    for (const auto& [word, value] : where.fields())
      if (word != "with" && word != "repeat") said.set(word, value);
    said.set(over);
    const Value used = said.take("use");
    return used ? fragment(used, said, parent) : widget(where, said, parent);
  }

  NodePtr fragment(const Value& used, Words& said, const Node* parent) {
    const std::string name = used.text();
    const File* file = library().find(name);
    if (file && std::ranges::find(open, file) == open.end()) return fill(*file, &used, said, parent);
    used.complain(file ? fmt::format("\"{}\" uses itself", name) : fmt::format("no layout is called \"{}\"", name));
    return standIn();
  }

  NodePtr fill(const File& file, const Value* used, Words& said, const Node* parent) {
    Given scope;
    const Value root(file.root, &scope);
    if (!root.is(Term::Kind::Map)) return standIn();
    for (const auto& [name, usual] : root["with"].fields()) {
      const Value given = said.take(name);
      if (!given && !usual && used) used->complain(fmt::format("{} needs \"{}\"", file.name, name));
      scope.values.emplace_back(name, given ? given : usual);
    }
    open.push_back(&file);
    const NodePtr node = part(root, said, parent);
    open.pop_back();
    return node;
  }

 private:
  NodePtr widget(const Value& where, Words& own, const Node* parent) {
    Value name, parts;
    const Kind* kind = nullptr;
    for (const Kind& each : kinds()) {
      const Value value = own.take(each.name);
      if (!value) continue;
      if (kind) value.complain(fmt::format("this is a {} already", kind->name));
      kind = &each;
      (value.is(Term::Kind::List) ? parts : name) = value;
    }
    if (!kind) kind = findKind(own.find("text") ? "label" : own.find("picture") ? "image" : "");
    if (!kind) {
      where.complain("no kind of widget is named here");
      return standIn();
    }

    Words said;
    addStyle(said, kind->name);
    addStyles(said, own.take("style"));
    said.set(own);

    const NodePtr node = kind->make();
    if (const Value other = said.take("name")) name = other;
    if (const Value listed = said.take("parts")) parts = listed;
    if (name) node->setName(name.text());
    const Value size = said.take("size"), width = said.take("width"), height = said.take("height");
    const Said itself{.width = size || width, .height = size || height || said.find("most"), .place = said.find("at") != nullptr};
    said.apply(*node, kind->name);
    setSize(*node, size, width, height);
    if (parent) setPlace(*node, *parent, *kind, itself);
    for (const Value& each : parts.list()) add(*node, each);
    return node;
  }

  void add(Node& parent, const Value& value) {
    const Value rounds = value["repeat"];
    if (!rounds) return parent.add(part(value, {}, &parent.inside()));
    const std::vector<Value> each = rounds.list();
    const size_t count = rounds.is(Term::Kind::List) ? each.size() : static_cast<size_t>(std::clamp(rounds.number(), 0.0, 1000.0));
    for (size_t i = 0; i < count; ++i) {
      const Term number{.kind = Term::Kind::Number, .number = static_cast<double>(i + 1)};
      Given scope;
      scope.values.emplace_back("n", Value(number, nullptr));
      if (i < each.size()) {
        scope.values.emplace_back("it", each[i]);
        for (const auto& field : each[i].fields()) scope.values.push_back(field);
      }
      parent.add(part(value.within(scope), {}, &parent.inside()));
    }
  }

  std::vector<const File*> open;                           // that are being filled, one inside the other
};

}  // namespace

NodePtr layouts::make(std::string_view name) {
  Library& all = library();
  if (const auto known = all.made.find(name); known != all.made.end()) return known->second->copy();
  const File* file = all.find(name);
  if (!file) complain(fmt::format("{}.json", name), 0, "there is no such layout");
  Words none;
  const NodePtr node = file ? Maker().fill(*file, nullptr, none, nullptr) : standIn();
  node->layOut();                                          // copies know where their parts stand
  all.made.emplace(name, node);
  return node->copy();
}

void layouts::setStyle(Node& node, std::string_view name) {
  library().open();
  Words said;
  if (!addStyle(said, name)) return complain("theme.json", 0, fmt::format("no style is called \"{}\"", name));
  for (const char* const word : {"size", "width", "height"}) said.take(word);   // its layout has said how large it is
  said.apply(node, name);
}

std::vector<std::string> layouts::names() {
  library().open();
  std::vector<std::string> all;
  for (const auto& [name, path] : library().paths) all.push_back(name);
  return all;
}

void layouts::setTranslation(std::function<std::string(std::string_view)> translate) {
  if (!library().translate) library().made.clear();        // their texts are as they were written
  library().translate = std::move(translate);
}

std::string layouts::translated(const std::string& text) { return text.empty() || !library().translate ? text : library().translate(text); }

void layouts::forget() {
  Library& all = library();
  all.made.clear();
  all.files.clear();
  all.paths.clear();
  all.complaints.clear();
}

void layouts::complain(std::string_view file, int line, std::string_view what) {
  std::string whole = fmt::format("{}:{}: {}", file, line, what);
  std::vector<std::string>& all = library().complaints;
  if (std::ranges::find(all, whole) != all.end()) return;
  Log::info("layout {}", whole);
  all.push_back(std::move(whole));
}

const std::vector<std::string>& layouts::complaints() { return library().complaints; }
