#include "game/ui/chat_text.h"

#include <charconv>

#include "game/core/rows.h"
#include "game/ui/managers.h"

namespace {

// "[123,456]", also without brackets and with other signs between the numbers.
struct Place {
  size_t first, end;                                       // in its text
  int x, y;
  bool onMap() const {
    const auto both = [this](int least, int most) { return std::min(x, y) >= least && std::max(x, y) <= most; };
    return both(1, 500) || both(1001, 1500);
  }
};

size_t afterDigits(std::string_view text, size_t at) { return std::min(text.find_first_not_of("0123456789", at), text.size()); }

size_t afterSeparators(std::string_view text, size_t at) {
  for (;;) {
    const std::string_view rest = text.substr(at);
    if (rest.starts_with('.') || rest.starts_with(','))
      at += 1;
    else if (rest.starts_with("，") || rest.starts_with("。"))
      at += std::string_view("，").size();
    else
      return at;
  }
}

int number(std::string_view digits) {                      // 0 when it is too large
  int value = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), value);
  return value;
}

std::optional<Place> findPlace(std::string_view text, size_t at = 0) {
  while (at < text.size()) {
    const size_t x = text[at] == '[' ? at + 1 : at, xEnd = afterDigits(text, x);
    if (x == xEnd) {
      ++at;
      continue;
    }
    const size_t y = afterSeparators(text, xEnd), yEnd = afterDigits(text, y);
    if (xEnd < y && y < yEnd)
      return Place{at, text.substr(yEnd).starts_with(']') ? yEnd + 1 : yEnd, number(text.substr(x, xEnd - x)), number(text.substr(y, yEnd - y))};
    at = xEnd;
  }
  return {};
}

std::string rewritePlaces(std::string_view text, const std::function<std::string(const Place&, std::string_view written)>& rewrite) {
  std::string all;
  size_t copied = 0;
  for (std::optional<Place> place; (place = findPlace(text, copied)); copied = place->end) {
    all += text.substr(copied, place->first - copied);
    const std::string_view written = text.substr(place->first, place->end - place->first);
    all += rewrite(*place, written);
  }
  return all += text.substr(copied);
}

struct Marked {
  char mark;                                               // 0: none
  std::string text;
};

std::vector<Marked> cut(std::string_view text) {
  std::vector<Marked> all;
  for (const std::string& part : fields(text, '#')) {
    const bool marked = !all.empty() && !part.empty() && std::string_view("123456Ppc").find(part.front()) != std::string_view::npos;
    all.push_back(marked ? Marked{part.front(), part.substr(1)} : Marked{0, part});
  }
  return all;
}

// Takes the six digits off the text; nothing when they are none.
std::optional<Color> takeColor(std::string& text) {
  const std::string code = text.substr(0, 6);
  if (code.find_first_not_of("0123456789abcdefABCDEF") != code.npos) return {};
  text.erase(0, code.size());
  return Colors::HexToRGB(code);
}

Run linkTo(Spot place, Run run) {
  run.tap = [place] {
    if (!place.isInWorld()) return DialogManager.closeAllDialog();   // a place of another world
    placeLinks().visit(place.x, place.y, false);
  };
  run.takes = [] { return placeLinks().open(); };
  return run;
}

void addPieces(Runs& all, std::string_view text, float size, Color color) {
  const auto ends = [](char sign) { return sign == '|' || std::iscntrl(static_cast<unsigned char>(sign)); };
  for (auto at = text.begin(); at != text.end();) {
    const auto end = std::find_if(at, text.end(), ends);
    std::string piece(at, end);
    if (piece.starts_with("\\n")) piece.replace(0, 2, "\n");
    if (!piece.empty()) all.push_back(RTE(piece, size, color));
    at = end == text.end() ? end : end + 1;
  }
}

using ByQuality = Color (*)(int64_t quality);
struct Style {
  ByQuality quality, highlight;
  bool links = false, pieces = false;
};

Runs marked(std::string_view text, float size, Color color, const Style& style) {
  Runs all;
  Color last = color;                                      // what a broken code gets
  for (Marked& run : cut(text)) {
    Color own = color;
    if (run.mark == 'c') {
      own = takeColor(run.text).value_or(last);
    } else if (run.mark == 'P' || run.mark == 'p') {
      const Color high = style.highlight(run.mark == 'P' ? 6 : 3);
      if (const std::optional<Spot> place = style.links ? getLocation(run.text) : std::nullopt) {
        all.push_back(linkTo(*place, RTE(run.text, size, high)));
        continue;
      }
      if (style.links)
        run.text.insert(run.text.begin(), run.mark);
      else
        own = high;
    } else if (run.mark) {
      own = style.quality(run.mark - '0');
      if (!style.links) last = own;
    }
    if (style.pieces && (!run.mark || std::isdigit(run.mark)))
      addPieces(all, run.text, size, own);
    else if (!run.text.empty())
      all.push_back(RTE(run.text, size, own));
  }
  return all;
}

}  // namespace

Runs delegateMsg(std::string_view text, float size, Color color) {
  return marked(text, size, color,
                {.quality = Colors::paperDarkColor, .highlight = [](int64_t quality) { return DarkWindowTxtColorByQua[quality]; }});
}

Runs delegateMsg2(std::string_view text, float size, Color color, Ground ground) {
  const ByQuality any = ground == Ground::Paper ? Colors::paperLowColor : Colors::xColor;
  return marked(text, size, color, {.quality = any, .highlight = any, .links = true});
}

Runs delegateMsg3(std::string_view text, float size, Color color) {
  return marked(text, size, color, {.quality = Colors::paperLowColor, .highlight = Colors::hero, .pieces = true});
}

std::string delegateLocation(std::string_view text) {
  return rewritePlaces(
      text, [](const Place& place, std::string_view written) { return place.onMap() ? fmt::format("#P{}#", written) : std::string(written); });
}

std::optional<Spot> getLocation(std::string_view text) {
  const std::optional<Place> place = findPlace(text);
  if (!place || !place->onMap()) return {};
  return Spot{place->x, place->y};
}

std::string bareLocation(std::string_view text) {
  if (!getLocation(text)) return std::string(text);
  return rewritePlaces(text, [](const Place&, std::string_view written) {
    if (written.starts_with('[')) written.remove_prefix(1);
    if (written.ends_with(']')) written.remove_suffix(1);
    return std::string(written);
  });
}

Color bubbleColor(int64_t bubble, Color otherwise) {
  const Palette letters{otherwise, {255, 255, 255}, {49, 36, 29}, {77, 45, 0}, {255, 244, 228}};
  return letters[bubble];
}

PlaceLinks& placeLinks() {
  static PlaceLinks links{.visit = [](int, int, bool) {}, .open = [] { return DialogManager.isShow("Mail"); }};
  return links;
}
