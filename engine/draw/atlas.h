#pragma once
#include <cstdint>
#include <memory>
#include <vector>

// Where a picture or a glyph lies. What is drawn in a row from one page is one draw call.
struct AtlasSpot {
  uint16_t page = 0, x = 0, y = 0, width = 0, height = 0;  // pixels; y from the top
  uint32_t number = 0;                                     // no other has had it: a picture may lie where another one has been
  bool operator==(const AtlasSpot&) const = default;
};

// Shares out the pages, and keeps what has to be sent to the graphics card before the next drawing. Needs no card itself.
class Atlas {
 public:
  static constexpr int kPage = 2048;
  static constexpr int kUsualPages = 4;                    // from then on what has not been shown for long goes before there is another
  static constexpr int kLargest = kPage - 2;               // a picture's greatest side: each has a rim, so that neighbours never shine through
  Atlas();
  ~Atlas();
  enum class Kind : uint8_t { Picture, Letter };           // in pages of their own: letters stay, while pictures come and go
  AtlasSpot add(int width, int height, const uint32_t* pixels,
                Kind = Kind::Picture);                     // multiplied by alpha, RGBA in memory order; empty when it can't fit
  AtlasSpot addWithRim(int width, int height, std::vector<uint32_t> pixels,
                       Kind = Kind::Picture);              // the outermost are the rim, and not part of the spot
  void remove(const AtlasSpot&);                           // as these gave it
  bool hasRoom(int width, int height) const;               // for a picture with its rim, without a further page
  void shrink();                                           // by the pages at the end that are empty
  int pages() const;
  int height(int page) const;                              // as wide as any, but letters need few lines at first: their page grows
  AtlasSpot white() const { return white_; }               // for what is drawn without a picture
  static inline int64_t drawing = 0;                       // the number of the present one, by which it is known what was used when
  static inline float scale = 1;                           // pixels of the screen for a point

  struct Upload {
    AtlasSpot spot;
    std::vector<uint32_t> pixels;
  };
  std::vector<Upload> takeUploads();                       // for the graphics card
  std::vector<AtlasSpot> takeGone();                       // those of them that nobody needs any more

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
  AtlasSpot white_;
};
Atlas& atlas();
