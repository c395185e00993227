// The faces of letters: which of them has a sign, how far it reaches, and its image, with a rim or without.
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H
#include <hb-ft.h>
#include <hb-ot.h>

#include <cstring>
#include <deque>

#include "engine/log.h"
#include "engine/text/glyphs.h"

namespace {

constexpr uint16_t kNoFace = 0xffff;
constexpr float kEmojiSize = 0.9f;                         // beside Chinese letters they would look too big
constexpr float kMiddle = 0.38f;                           // of a Chinese letter, above the base line
// 3,145,728 pixels. The limit is looked at between two drawings, so a single drawing may go beyond
// it.
constexpr int64_t kMostPixels = 3 << 20;                   // of all glyph images together: with their rims they fill a page of the atlas
constexpr float kLargest = 400;                            // pixels; larger letters are stretched

// One face of a font file. If it can't be read, the entry stays with a null face, so that the file
// is not tried again.
struct Face {
  std::string file;
  int index = 0;
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;
  // Turns units of the face into lengths: 1/1000 for a plain face with 1000 units to the em,
  // 0.9/1000 for a coloured one.
  float unit = 0;                                          // for a letter of size 1
  bool colored = false;
};

struct Font {
  std::string name, family;
  bool bold = false, opened = false;
  uint16_t face = kNoFace;
  // Pages of 256 signs, made when a sign of theirs is first asked for. U+4E2D lies in page 0x4e at
  // place 0x2d; 0x1100 pages reach to U+10FFFF.
  std::array<std::unique_ptr<std::array<Letter, 256>>, 0x1100> letters;
};

// These are places in Library::fonts, so their order must stay that of the define calls in the
// constructor.
enum BuiltIn : size_t { Sans, SansBold, Serif, SerifBold, Brush, Emoji };     // the faces that are always there, as they are defined

struct Library {
  FT_Library types = nullptr;
  FT_Stroker stroker = nullptr;
  // Deques, because references to faces and fonts must hold while others are added at the end.
  std::deque<Face> faces;
  std::deque<Font> fonts;
  FcFontSet* others = nullptr;                             // all that the system has, the likeliest first

  Library() {
    FcInit();
    FT_Init_FreeType(&types);
    FT_Stroker_New(types, &stroker);
    define("sans", "Noto Sans CJK SC", false);
    define("sans-bold", "Noto Sans CJK SC", true);
    define("serif", "Noto Serif CJK SC", false);
    define("serif-bold", "Noto Serif CJK SC", true);
    define("brush", "AR PL UKai CN", false);
    define("emoji", "Noto Color Emoji", false);
  }
  // An opened face has two holders, this list and its shaper. Both let go before the FreeType
  // library they need is closed.
  ~Library() {
    for (const Face& face : faces) {
      hb_font_destroy(face.shaper);
      FT_Done_Face(face.face);
    }
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(types);
    if (others) FcFontSetDestroy(others);
    FcFini();
  }
  // A known name keeps its entry, so a FontId given out earlier now means the new family. The face
  // and the letters are forgotten and found again at the next use.
  Font& define(std::string_view name, std::string_view family, bool bold) {
    const auto known = std::ranges::find(fonts, name, &Font::name);
    Font& font = known == fonts.end() ? fonts.emplace_back() : *known;
    font.name = name;
    font.family = family;
    font.bold = bold;
    font.opened = false;
    font.face = kNoFace;
    // References that letterOf gave out for this font end here.
    for (auto& page : font.letters) page.reset();
    return font;
  }

  // Opens a file and index once and then answers with its place in the list, or with kNoFace if
  // the first attempt failed.
  uint16_t openFile(const std::string& file, int index) {
    for (size_t i = 0; i < faces.size(); ++i)
      if (faces[i].file == file && faces[i].index == index) return faces[i].face ? static_cast<uint16_t>(i) : kNoFace;
    // The highest place is thus 0xfffe and can't be taken for kNoFace.
    if (faces.size() >= kNoFace) return kNoFace;
    Face& made = faces.emplace_back();
    made.file = file;
    made.index = index;
    if (FT_New_Face(types, file.c_str(), index, &made.face) != 0) {
      made.face = nullptr;
      Log::once(fmt::format("font file {} can't be read", file));
      return kNoFace;
    }
    // A coloured face with fixed sizes holds pictures that FreeType doesn't scale. The first size
    // is selected once, and makeEmoji shrinks or enlarges what it finds there.
    made.colored = FT_HAS_COLOR(made.face) && made.face->num_fixed_sizes > 0;
    if (made.colored) FT_Select_Size(made.face, 0);
    hb_face_t* face = hb_ft_face_create_referenced(made.face);
    made.shaper = hb_font_create(face);                    // in units of the face, whatever size FreeType draws at
    made.unit = (made.colored ? kEmojiSize : 1) / static_cast<float>(hb_face_get_upem(face));
    hb_face_destroy(face);
    return static_cast<uint16_t>(faces.size() - 1);
  }

  // The file name belongs to the pattern and is not freed here. A pattern without an index means
  // the first face of its file.
  uint16_t openPattern(FcPattern* pattern) {
    FcChar8* file = nullptr;
    int index = 0;
    if (FcPatternGetString(pattern, FC_FILE, 0, &file) != FcResultMatch) return kNoFace;
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    return openFile(reinterpret_cast<const char*>(file), index);
  }

  // The caller destroys the pattern. An empty family leaves the choice to language and weight, as
  // faceFor wants it for its list of substitutes.
  static FcPattern* wish(const std::string& family, bool bold) {
    FcPattern* pattern = FcPatternCreate();
    if (!family.empty()) FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcPatternAddString(pattern, FC_LANG, reinterpret_cast<const FcChar8*>("zh-cn"));
    FcPatternAddInteger(pattern, FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    return pattern;
  }

  // The search runs once for each definition: opened is set before it starts, so a failure is
  // remembered as well. A family with a slash in it is taken as the path of a file.
  uint16_t faceOf(Font& font) {
    if (std::exchange(font.opened, true)) return font.face;
    if (font.family.find('/') != std::string::npos) return font.face = openFile(font.family, 0);
    FcPattern* pattern = wish(font.family, font.bold);
    FcResult result = FcResultNoMatch;
    if (FcPattern* match = FcFontMatch(nullptr, pattern, &result)) {
      bool found = false;
      FcChar8* family = nullptr;
      // Fontconfig answers with the nearest font even when the family is missing, and a font can
      // have several family names. So each is compared before a substitute is reported.
      for (int i = 0; !found && FcPatternGetString(match, FC_FAMILY, i, &family) == FcResultMatch; ++i)
        found = font.family == reinterpret_cast<const char*>(family);
      if (!found) Log::once(fmt::format("font {} ({}) is not installed, another takes its place", font.family, font.name));
      font.face = openPattern(match);
      FcPatternDestroy(match);
    }
    FcPatternDestroy(pattern);
    return font.face;
  }

  // FreeType gives glyph 0 for a sign that the face lacks. The test for kNoFace comes first, as
  // that is no place in faces.
  bool covers(uint16_t face, char32_t sign) const { return face != kNoFace && FT_Get_Char_Index(faces[face].face, sign) != 0; }

  // Asks the emoji face first for pictures from U+1F300 on, then the font itself, sans, emoji
  // again, and at last what the system has. An "a" in the brush font is looked for in serif
  // instead of brush.
  uint16_t faceFor(Font& font, char32_t sign) {
    constexpr char32_t kLatin = 0x250;                     // up to here; the brush has it as a typewriter writes
    Font &sans = fonts[Sans], &serif = fonts[Serif], &brush = fonts[Brush], &emoji = fonts[Emoji];
    if (sign >= 0x1f300 && sign < 0x1fb00 && covers(faceOf(emoji), sign)) return emoji.face;
    for (Font* each : {&font == &brush && sign < kLatin ? &serif : &font, &sans, &emoji})
      if (covers(faceOf(*each), sign)) return each->face;
    // The list is costly to sort, so it is made when a sign is first missing from the fonts above,
    // and kept until the library ends.
    if (!others) {
      FcPattern* pattern = wish({}, false);
      FcResult result = FcResultNoMatch;
      others = FcFontSort(nullptr, pattern, FcTrue, nullptr, &result);
      FcPatternDestroy(pattern);
    }
    for (int i = 0; others && i < others->nfont; ++i) {
      FcCharSet* signs = nullptr;
      // The character set in the pattern is asked first, so that fonts without the sign are not
      // opened. The opened face is then asked again, because opening it may fail.
      if (FcPatternGetCharSet(others->fonts[i], FC_CHARSET, 0, &signs) != FcResultMatch || !FcCharSetHasChar(signs, sign)) continue;
      if (const uint16_t face = openPattern(others->fonts[i]); covers(face, sign)) return face;
    }
    // This can still be kNoFace, when sans has no face either; letterOf then only leaves room.
    return font.face != kNoFace ? font.face : sans.face;   // which draws its box for unknown signs
  }
};

Library& library() {
  static Library all;
  return all;
}

bool within(char32_t sign, std::initializer_list<std::pair<char32_t, char32_t>> ranges) {
  return std::ranges::any_of(ranges, [&](const auto& range) { return sign >= range.first && sign <= range.second; });
}

// Decides how the layouter treats a sign: the accent U+0301 is Joined, the Arabic U+0628 Shaped,
// the Chinese U+4E2D Plain. The last range of Shaped holds the letters that form flags in pairs.
Letter::Kind kindOf(char32_t sign) {
  if (sign < 0x300) return Letter::Kind::Plain;
  if (within(sign,
             {{0x300, 0x36f}, {0x200c, 0x200d}, {0x20d0, 0x20ff}, {0xfe00, 0xfe0f}, {0x1f3fb, 0x1f3ff}, {0xe0020, 0xe007f}, {0xe0100, 0xe01ef}}))
    return Letter::Kind::Joined;
  if (within(sign, {{0x590, 0x11ff}, {0x1680, 0x1cff}, {0xa800, 0xabff}, {0xfb1d, 0xfdff}, {0xfe70, 0xfefc}, {0x10a00, 0x11fff}, {0x1f1e6, 0x1f1ff}}))
    return Letter::Kind::Shaped;
  return Letter::Kind::Plain;
}

// Controls, soft hyphens and marks of direction: letterOf gives them no face and leaves their
// advance at 0, so they take no room.
bool unseen(char32_t sign) {
  return sign < 0x20 || within(sign, {{0x7f, 0x9f}, {0xad, 0xad}, {0x200b, 0x200f}, {0x2028, 0x202e}, {0x2060, 0x206f}, {0xfeff, 0xfeff}});
}

}  // namespace

// The id is a place in the list. Since define never removes or moves an entry, it may be kept.
FontId fonts::find(std::string_view name) {
  const auto& all = library().fonts;
  const auto found = std::ranges::find(all, name, &Font::name);
  if (found != all.end()) return static_cast<FontId>(found - all.begin());
  Log::once(fmt::format("no font is called \"{}\"", name));
  return 0;
}

void fonts::define(std::string_view name, std::string_view family, bool bold) { library().define(name, family, bold); }

// Works a letter out at the first request and answers from the page afterwards; Kind::Unknown
// marks a place not yet filled. An id out of range reads as sans.
const Letter& letterOf(FontId id, char32_t sign) {
  Library& all = library();
  Font& font = all.fonts[id < all.fonts.size() ? id : FontId(Sans)];
  auto& page = font.letters[std::min<char32_t>(sign, 0x10ffff) >> 8];
  if (!page) page = std::make_unique<std::array<Letter, 256>>();
  Letter& letter = (*page)[sign & 0xff];
  if (letter.kind != Letter::Kind::Unknown) return letter;
  letter.kind = kindOf(sign);
  // A tab takes over glyph, width and kind of the space. The call goes no deeper, as a space is
  // not a tab.
  if (sign == '\t') return letter = letterOf(id, ' ');
  if (unseen(sign)) {
    letter.face = kNoFace;
    return letter;
  }
  letter.face = all.faceFor(font, sign);
  if (letter.face == kNoFace) {
    letter.advance = sign < 0x2000 ? 0.5f : 1;             // no font at all: room for it, at least
    return letter;
  }
  const Face& face = all.faces[letter.face];
  letter.glyph = FT_Get_Char_Index(face.face, sign);
  // The advance comes in units of the face: 600 of 1000 become 0.6, to be multiplied by the size
  // of the letter.
  letter.advance = static_cast<float>(hb_font_get_glyph_h_advance(face.shaper, letter.glyph)) * face.unit;
  return letter;
}

// Needs at least one sign, as the first is read at once and its face serves for all of them. The
// answer is empty when there is no face.
std::vector<ShapedGlyph> shape(FontId id, std::u32string_view signs) {
  Library& all = library();
  uint16_t chosen = letterOf(id, signs[0]).face;
  const uint16_t emoji = all.faceOf(all.fonts[Emoji]);
  if (signs.find(U'\ufe0f') != signs.npos && all.covers(emoji, signs[0])) chosen = emoji;   // asks for the coloured form
  std::vector<ShapedGlyph> glyphs;
  if (chosen == kNoFace) return glyphs;
  const Face& face = all.faces[chosen];
  hb_buffer_t* buffer = hb_buffer_create();
  // With UTF-32 the clusters are places in signs, which is what ShapedGlyph::sign promises.
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(signs.data()), static_cast<int>(signs.size()), 0, static_cast<int>(signs.size()));
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(face.shaper, buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
  // After shaping, codepoint holds the number of a glyph in this face and no longer a sign.
  for (unsigned i = 0; i < count; ++i)
    glyphs.push_back({info[i].codepoint,
                      chosen,
                      static_cast<int>(info[i].cluster),
                      static_cast<float>(place[i].x_advance) * face.unit,
                      {static_cast<float>(place[i].x_offset) * face.unit, static_cast<float>(place[i].y_offset) * face.unit}});
  hb_buffer_destroy(buffer);
  return glyphs;
}

// ---- images of glyphs ----

namespace {

// Glyph images by face, glyph, size and rim. References into the map hold while others are added;
// they end only when trim drops an image, which age announces.
struct Images {
  std::unordered_map<uint64_t, GlyphImage> all;
  int64_t pixels = 0, drawing = 0;
  uint32_t age = 1;

  static int64_t areaOf(const GlyphImage& image) { return int64_t{image.spot.width} * image.spot.height; }

  // Between two drawings, when nothing refers to them any more.
  void trim() {
    // Acts at the first call in a new drawing. If the last call was in drawing 7 and this is 8,
    // images used in 7 stay and those last used in 6 go.
    const int64_t last = std::exchange(drawing, Atlas::drawing);
    if (last == drawing || pixels < kMostPixels) return;
    // Grows with each sweep, even one that drops nothing, so whoever keeps pointers looks them up
    // again.
    ++age;
    for (auto image = all.begin(); image != all.end();) {
      if (image->second.used >= last) {
        ++image;
        continue;
      }
      pixels -= areaOf(image->second);
      if (image->second.spot.width) atlas().remove(image->second.spot);
      image = all.erase(image);
    }
  }
};
Images& images() {
  static Images all;
  return all;
}

// The same value in all four bytes is white already multiplied by its alpha: 0x80 gives
// 0x80808080, whatever the order of the bytes.
uint32_t white(uint8_t alpha) { return alpha * 0x01010101u; }

// What is empty or too large for a page gets no spot. Its width stays 0, and the drawing skips it.
void place(GlyphImage& image, int width, int height, const std::vector<uint32_t>& pixels) {
  if (width <= 0 || height <= 0 || width > Atlas::kPage - 2 || height > Atlas::kPage - 2) return;
  image.spot = atlas().add(width, height, pixels.data(), Atlas::Kind::Letter);
}

void makeLetter(const Face& face, uint32_t glyph, float pixels, float outline, GlyphImage& image) {
  // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: 24.5 pixels are 1568.
  FT_Set_Char_Size(face.face, 0, std::lround(pixels * 64), 72, 72);
  // Bitmaps inside the font are refused, as the stroker needs an outline.
  if (FT_Load_Glyph(face.face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
    return Log::once(fmt::format("font file {} is damaged", face.file));
  FT_Glyph shape = nullptr;
  // A copy, since the glyph in the face is overwritten by the next load.
  if (FT_Get_Glyph(face.face->glyph, &shape) != 0) return;
  if (outline > 0) {
    FT_Stroker stroker = library().stroker;
    FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // The outer border alone, filled: a solid letter grown by the rim, not a ring. The letter
    // itself is drawn on top of it.
    FT_Glyph_StrokeBorder(&shape, stroker, false, true);
  }
  if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
    const auto* made = reinterpret_cast<FT_BitmapGlyph>(shape);
    const int width = static_cast<int>(made->bitmap.width), height = static_cast<int>(made->bitmap.rows);
    std::vector<uint32_t> rgba(static_cast<size_t>(width) * height);
    for (int y = 0; y < height; ++y) {
      // Rows lie pitch bytes apart, which may differ from the width.
      const uint8_t* const row = made->bitmap.buffer + static_cast<ptrdiff_t>(y) * made->bitmap.pitch;
      std::transform(row, row + width, rgba.begin() + static_cast<ptrdiff_t>(y) * width, white);
    }
    image.left = made->left;
    image.top = made->top;
    place(image, width, height, rgba);
  }
  // The bitmap, or the outline if it couldn't be converted: shape points to whichever is left.
  FT_Done_Glyph(shape);
}

// Emoji come as pictures of one size; each pixel of the smaller one is the mean of what it covers.
void makeEmoji(const Face& face, uint32_t glyph, float pixels, GlyphImage& image) {
  if (FT_Load_Glyph(face.face, glyph, FT_LOAD_COLOR) != 0) return Log::once(fmt::format("font file {} is damaged", face.file));
  const FT_Bitmap& from = face.face->glyph->bitmap;
  if (from.pixel_mode != FT_PIXEL_MODE_BGRA || from.width == 0 || from.rows == 0) return;
  // If the face's pictures are made for 109 pixels and the letter has 24, the scale is 24 * 0.9 /
  // 109, about 0.198, and a picture 136 wide becomes 27.
  const float scale = pixels * kEmojiSize / static_cast<float>(face.face->size->metrics.y_ppem);
  const int width = std::max(1, static_cast<int>(std::lround(static_cast<float>(from.width) * scale)));
  const int height = std::max(1, static_cast<int>(std::lround(static_cast<float>(from.rows) * scale)));
  std::vector<uint32_t> rgba(static_cast<size_t>(width) * height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const int x0 = x * static_cast<int>(from.width) / width, y0 = y * static_cast<int>(from.rows) / height;
      // From 136 to 27 pixels, the first covers columns 0 to 4 and the second 5 to 9. When a
      // picture is enlarged the span could be empty, so at least one pixel is taken, which also
      // keeps count above 0.
      const int x1 = std::max(x0 + 1, (x + 1) * static_cast<int>(from.width) / width),
                y1 = std::max(y0 + 1, (y + 1) * static_cast<int>(from.rows) / height);
      std::array<int, 4> sum{};
      for (int v = y0; v < y1; ++v)
        for (int u = x0; u < x1; ++u)
          for (int part = 0; part < 4; ++part) sum[part] += from.buffer[v * from.pitch + u * 4 + part];
      const int count = (x1 - x0) * (y1 - y0);
      // FreeType has blue first, the atlas image red first.
      const uint8_t bytes[4] = {static_cast<uint8_t>(sum[2] / count), static_cast<uint8_t>(sum[1] / count), static_cast<uint8_t>(sum[0] / count),
                                static_cast<uint8_t>(sum[3] / count)};
      std::memcpy(&rgba[static_cast<size_t>(y) * width + x], bytes, 4);
    }
  image.colored = true;
  image.left = static_cast<int>(std::lround(static_cast<float>(face.face->glyph->bitmap_left) * scale));
  // The picture is centred on the middle of a Chinese letter, not put where the font says: for
  // size 24 and height 27, 9.12 + 13.5 gives 23.
  image.top = static_cast<int>(std::lround(kMiddle * pixels + static_cast<float>(height) / 2));
  place(image, width, height, rgba);
}

}  // namespace

// Images are dropped nowhere else, so what glyphImage returned holds until this number changes.
uint32_t glyphAge() {
  images().trim();
  return images().age;
}

// The face must be one that letterOf or shape gave out; besides kNoFace nothing is checked.
const GlyphImage& glyphImage(uint16_t id, uint32_t glyph, float pixels, float outline) {
  static const GlyphImage nothing;
  if (id == kNoFace) return nothing;
  // Steps of an eighth let nearly equal sizes share an image: 24.06 becomes 24.
  pixels = std::clamp(std::round(pixels * 8) / 8, 1.f, kLargest);
  outline = std::clamp(std::round(outline * 8) / 8, 0.f, 60.f);
  const Face& face = library().faces[id];
  if (face.colored && outline > 0) return nothing;
  // 16 bits of face, 24 of glyph, 12 each of size and rim in eighths. The largest size gives 3200;
  // from 512 pixels on it would run into the bits of the glyph.
  const uint64_t key =
      uint64_t{id} << 48 | uint64_t{glyph & 0xffffff} << 24 | static_cast<uint64_t>(pixels * 8) << 12 | static_cast<uint64_t>(outline * 8);
  const auto [found, added] = images().all.try_emplace(key);
  GlyphImage& image = found->second;
  // A glyph that fails keeps its empty image, so it isn't tried again at each drawing.
  if (added) {
    if (face.colored)
      makeEmoji(face, glyph, pixels, image);
    else
      makeLetter(face, glyph, pixels, outline, image);
    images().pixels += Images::areaOf(image);
  }
  return image;
}
