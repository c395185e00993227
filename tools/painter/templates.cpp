/*
 * Loads svg files as templates and assembles a picture from one of them, its values and the
 * drawings nested in it. Loading cuts a file into outer tag, body and pieces, with an index from
 * ids to pieces. Assembly walks the filled body tag by tag: it drops hidden elements, puts in
 * nested drawings, prefixes names and brings the pieces they refer to, which are walked the same
 * way. Last, copies far outside the view are left out of the body. Tags are found by their angle
 * brackets alone, so comments must be gone before.
 */
#include "tools/painter/templates.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <set>
#include <stdexcept>

namespace {

struct Tag {
  size_t from, to;                                         // its text, from < to >
  bool closes, alone;
};

// The next tag of a text without comments; none: from is npos.
Tag nextTag(std::string_view text, size_t at) {
  const size_t from = text.find('<', at), to = text.find('>', from);
  if (from == text.npos) return {from, from, false, false};
  if (to == text.npos) throw std::runtime_error("a < without its >");
  // "</g>" closes and "<path/>" is alone; to is one past the >.
  return {from, to + 1, text[from + 1] == '/', text[to - 1] == '/'};
}

// Where the element ends that this tag begins.
size_t endOf(std::string_view text, const Tag& first) {
  // Counts the depth without comparing names: in "<g><path/></g>" open starts at 1, the path
  // leaves it so, and "</g>" brings it to 0.
  size_t end = first.to;
  for (int open = first.alone ? 0 : 1; open > 0;) {
    const Tag tag = nextTag(text, end);
    if (tag.from == text.npos) throw std::runtime_error(fmt::format("{} is never closed", text.substr(first.from, first.to - first.from)));
    if (!tag.alone) open += tag.closes ? -1 : 1;
    end = tag.to;
  }
  return end;
}

// Hands over the outermost elements, as their tag and as the whole with that tag. Nested ones are
// jumped over, and text between elements is not passed on.
template <class Take>
void eachElement(std::string_view text, Take take) {
  for (Tag tag = nextTag(text, 0); tag.from != text.npos;) {
    const size_t end = endOf(text, tag);
    take(text.substr(tag.from, tag.to - tag.from), text.substr(tag.from, end - tag.from));
    tag = nextTag(text, end);
  }
}

// Equal sizes mean a tag that closes itself; otherwise the last < begins the closing tag.
std::string_view inside(std::string_view tag, std::string_view element) {
  return tag.size() == element.size() ? "" : element.substr(tag.size(), element.rfind('<') - tag.size());
}

// The space before the name keeps x from matching in cx. An absent attribute and an empty one both
// give an empty text. The result points into tag.
std::string_view attributeOf(std::string_view tag, std::string_view name) {
  const std::string start = fmt::format(" {}=\"", name);
  const size_t at = tag.find(start);
  return at == tag.npos ? std::string_view() : tag.substr(at + start.size(), tag.find('"', at + start.size()) - at - start.size());
}

std::string read(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::string text{std::istreambuf_iterator<char>(file), {}};
  // The search goes on at the same from, as the text behind the comment has moved there.
  for (size_t from = text.find("<!--"); from != text.npos; from = text.find("<!--", from)) text.erase(from, text.find("-->", from) + 3 - from);
  return text;
}

Templates::Template parse(const std::string& text) {
  Templates::Template made;
  // Taken for the outermost element, so nothing else with a < may stand before it.
  const Tag first = nextTag(text, 0);
  made.tag = text.substr(first.from, first.to - first.from);
  // Covers the pieces too, so takes() accepts a value that just a piece uses.
  made.places = places(text);
  // Nested ids count as well, so a reference to an inner one brings the whole piece.
  const auto keep = [&](std::string_view element, size_t place) {
    for (size_t at = element.find(" id=\""); at != element.npos; at = element.find(" id=\"", at)) {
      at += 5;
      if (!made.names.emplace(element.substr(at, element.find('"', at) - at), place).second)
        throw std::runtime_error(fmt::format("two pieces are called \"{}\"", element.substr(at, element.find('"', at) - at)));
    }
  };
  const auto piece = [&](std::string_view, std::string_view element) {
    // Must come before the piece is added: the size is then the index it is about to get.
    keep(element, made.pieces.size());
    made.pieces.emplace_back(element);
  };
  const std::string_view all = std::string_view(text).substr(first.from, endOf(text, first) - first.from);
  // A file that is one <defs> has pieces and an empty body.
  if (made.tag.starts_with("<defs")) {
    eachElement(inside(made.tag, all), piece);
    return made;
  }
  eachElement(inside(made.tag, all), [&](std::string_view tag, std::string_view element) {
    // A <defs> right under the outermost element is taken apart; one that lies deeper stays in its
    // element.
    if (tag.starts_with("<defs")) return eachElement(inside(tag, element), piece);
    keep(element, Templates::kBody);
    made.body += element;
  });
  return made;
}

// A picture may show a part of a large land. What is put far outside of it would take as long to draw as what is seen.
class Sight {
 public:
  explicit Sight(std::string_view tag) {
    isKnown = std::sscanf(std::string(attributeOf(tag, "viewBox")).c_str(), "%f %f %f %f", &x, &y, &width, &height) == 4;
  }
  std::string of(std::string_view body) const {
    if (!isKnown) return std::string(body);
    std::string seen;
    eachElement(body, [&](std::string_view tag, std::string_view element) {
      // A group without transform shares the coordinates around it, so its contents can be judged
      // one by one. A group with a transform is kept whole.
      if (tag.starts_with("<g") && tag.size() < element.size() && tag.find(" transform=") == tag.npos)
        seen += fmt::format("{}{}</g>", tag, of(inside(tag, element)));
      else if (!tag.starts_with("<use ") || reaches(tag))
        seen += element;
    });
    return seen;
  }

 private:
  bool reaches(std::string_view copy) const {              // of a piece, that is moved there; what is hardly moved may lie anywhere
    // In a view of 0 0 200 100 a copy at x 650 is dropped, being beyond 200 + 400, while one at x
    // -350 stays.
    constexpr float kLargest = 400, kHardly = 40;
    float left = 0, top = 0;
    const std::string moved(attributeOf(copy, "transform"));
    // Another kind of transform can't be judged by these two numbers, so the copy is kept.
    if (!moved.empty() && std::sscanf(moved.c_str(), "translate(%f %f)", &left, &top) != 2) return true;
    // Added to the translate; an absent attribute counts as 0.
    left += std::strtof(std::string(attributeOf(copy, "x")).c_str(), nullptr);
    top += std::strtof(std::string(attributeOf(copy, "y")).c_str(), nullptr);
    const bool isNear = left > x - kLargest && left < x + width + kLargest && top > y - kLargest && top < y + height + kLargest;
    return isNear || std::abs(left) + std::abs(top) < kHardly;
  }

  float x = 0, y = 0, width = 0, height = 0;
  bool isKnown = false;
};

// Puts one picture together.
class Assembly {
 public:
  explicit Assembly(const Templates& all) : templates(all) {}

  std::string pieces;

  // What a drawing shows itself; its pieces go to the others.
  std::string draw(std::string_view name, const Values& given, std::string& tag) {
    // Up to 8 drawings may be open inside each other; without the limit, a template that holds
    // itself would recurse without end.
    if (deep == kDeepest) throw std::runtime_error(fmt::format("the template \"{}\" holds itself", name));
    ++deep;
    // The number gives prefixes such as "1-" and "2-", so a template used twice with different
    // values doesn't mix up its ids.
    Drawing drawing{templates.find(name), name, given, fmt::format("{}-", ++drawings), {}};
    // insert() leaves given values alone, so defaults just fill the gaps. fill() needs them there
    // already.
    drawing.values.insert(drawing.from.places.defaults.begin(), drawing.from.places.defaults.end());
    tag = fill(drawing.from.tag, drawing.values);
    std::string body = shown(drawing, fill(drawing.from.body, drawing.values));
    --deep;
    return body;
  }

 private:
  static constexpr int kDeepest = 8;

  struct Drawing {
    const Templates::Template& from;
    std::string_view name;
    Values values;
    std::string prefix;                                    // of its names, which keeps them apart from those of others
    std::set<size_t> taken;
  };

  // The text without what is hidden, with what it holds of other drawings.
  std::string shown(Drawing& drawing, std::string_view text) {
    // The text is filled before it comes here, so a value can decide whether an element is hidden
    // or which piece an href names. Hidden elements are jumped over whole and bring no pieces.
    std::string out;
    size_t done = 0;
    for (Tag tag = nextTag(text, 0); tag.from != text.npos; tag = nextTag(text, done)) {
      out += text.substr(done, tag.from - done);
      const std::string_view words = text.substr(tag.from, tag.to - tag.from);
      const bool other = words.starts_with("<drawing ");
      if (other) out += inner(words);
      if (other || words.find(" display=\"none\"") != words.npos) {
        done = endOf(text, tag);
        continue;
      }
      out += named(drawing, words);
      done = tag.to;
    }
    return out += text.substr(done);
  }

  std::string inner(std::string_view tag) {
    // An equal tag means an equal drawing, so its text is used again, with the same ids and no new
    // pieces.
    if (const auto known = others.find(tag); known != others.end()) return known->second;
    Values values;
    // Takes the outer tag of the nested drawing and is then dropped: a <g> stands in its place, so
    // its own size and viewBox have no effect.
    std::string outermost;
    // at is on the space before an attribute and moves to the character after its closing quote,
    // so single spaces must part the attributes.
    for (size_t at = tag.find(' '), equals = tag.find("=\"", at); equals != tag.npos; equals = tag.find("=\"", at)) {
      const size_t end = tag.find('"', equals + 2);
      values.emplace(tag.substr(at + 1, equals - at - 1), tag.substr(equals + 2, end - equals - 2));
      at = end + 1;
    }
    const std::string name = values["draw"];
    values.erase("draw");
    for (const auto& [key, value] : values)
      if (!templates.takes(name, key)) throw std::runtime_error(fmt::format("the template \"{}\" has no place for \"{}\"", name, key));
    return others[std::string(tag)] = "<g>" + draw(name, values, outermost) + "</g>";
  }

  // A tag whose names are those of the picture. The pieces that it names come along.
  std::string named(Drawing& drawing, std::string_view tag) {
    std::string out;
    for (size_t at = 0;;) {
      size_t name = tag.npos;
      bool own = false;
      // The mark that comes first wins, so several names in one tag are handled from left to
      // right.
      for (const std::string_view mark : {" id=\"", "href=\"#", "url(#"})
        if (const size_t found = tag.find(mark, at); found != tag.npos && found + mark.size() < name) {
          name = found + mark.size();
          own = mark[1] == 'i';
        }
      if (name == tag.npos) return out += tag.substr(at);
      const size_t end = tag.find_first_of("\")", name);
      const std::string_view word = tag.substr(name, end - name);
      out += tag.substr(at, name - at);
      // With the prefix "2-", id="lid" becomes id="2-lid". A reference gets the prefix of the
      // drawing that owns the piece, which may be the shared one.
      out += own ? drawing.prefix : wanted(drawing, word);
      out += word;
      at = end;
    }
  }

  // Brings the piece of that name; gives the prefix of its name.
  std::string wanted(Drawing& drawing, std::string_view name) {
    Drawing* owner = &drawing;
    // The drawing's own names go before those of defs.
    auto found = owner->from.names.find(name);
    if (found == owner->from.names.end()) {
      owner = &common;
      found = common.from.names.find(name);
    }
    if (found == owner->from.names.end()) throw std::runtime_error(fmt::format("the template \"{}\" has no piece \"{}\"", drawing.name, name));
    // Marked as taken before it is walked, or pieces that refer to each other would recurse
    // without end. Pieces it needs are appended before it. What lies in the body needs no
    // bringing.
    if (found->second != Templates::kBody && owner->taken.insert(found->second).second)
      pieces += shown(*owner, fill(owner->from.pieces[found->second], owner->values));
    return owner->prefix;
  }

  const Templates& templates;
  // Pieces of defs are shared by the drawings of a picture, so they come once and without a
  // prefix. They get no values, so a place for one in them throws. It is looked up at once:
  // without defs.svg no figure can be made.
  Drawing common{templates.find("defs"), "defs", {}, "", {}};
  std::map<std::string, std::string, std::less<>> others;
  int drawings = 0, deep = 0;
};

}  // namespace

std::string Figure::attribute(std::string_view name) const { return std::string(attributeOf(tag, name)); }

Templates::Templates(const std::filesystem::path& folder) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".svg") continue;
    try {
      // The file's name without its extension is the template's name.
      all[entry.path().stem().string()] = parse(read(entry.path()));
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}: {}", entry.path().string(), error.what()));
    }
  }
}

// The reference holds as long as the Templates do, as a map doesn't move its entries.
const Templates::Template& Templates::find(std::string_view name) const {
  const auto found = all.find(name);
  if (found == all.end()) throw std::runtime_error(fmt::format("there is no template \"{}\"", name));
  return found->second;
}

bool Templates::takes(std::string_view name, std::string_view value) const { return find(name).places.names.contains(value); }

Figure Templates::figure(std::string_view name, const Values& values) const {
  Figure made;
  Assembly assembly(*this);
  const std::string body = assembly.draw(name, values, made.tag);
  // After draw(), which fills the tag whose viewBox is read here.
  made.body = Sight(made.tag).of(body);
  made.pieces = std::move(assembly.pieces);
  return made;
}
