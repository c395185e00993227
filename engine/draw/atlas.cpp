/*
 * Packs many small pictures into shared pages and notes what has to be uploaded and what has gone.
 * A page keeps its free space as a list of boxes: adding a picture cuts a corner off one, removing
 * it gives the space back and joins it with its neighbours. Inside, a spot includes a rim of one
 * pixel; the spot handed out leaves it off, and grown() adds it again. takeUploads() and
 * takeGone() hand over the notes gathered so far and leave them empty.
 */
#include "engine/draw/atlas.h"

#include <algorithm>
#include <climits>
#include <iterator>
#include <utility>

namespace {
struct Room {
  int x, y, width, height;
};

constexpr int kFirstLetters = 256;                         // the height of their page at first

// The order of the members matters: height follows from kind, and the first room from height.
// Naming the kind alone therefore gives a whole empty page. taken counts the spots cut from it,
// the white one included.
struct Page {
  Atlas::Kind kind = Atlas::Kind::Picture;
  int height = kind == Atlas::Kind::Letter ? kFirstLetters : Atlas::kPage;
  std::vector<Room> rooms{{0, 0, Atlas::kPage, height}};
  int taken = 0;
};

// Rooms begin and end at even pixels, so that none shares a pixel with another where a page is drawn in half its size.
int even(int length) { return length + length % 2; }

// The room that leaves the narrowest rest; nothing when none is large enough.
template <class Rooms>
auto fitting(Rooms& rooms, int width, int height) {
  auto best = rooms.end();
  int rest = INT_MAX;
  for (auto room = rooms.begin(); room != rooms.end(); ++room) {
    if (room->width < width || room->height < height) continue;
    // For 10x10, a room of 12x50 leaves 2 and one of 20x11 leaves 1, so the second is taken. Thin
    // rests are of little use, so the tightest side decides; among equals the earlier room wins.
    const int left = std::min(room->width - width, room->height - height);
    if (left < rest) {
      rest = left;
      best = room;
    }
  }
  return best;
}

// Cuts the room's upper left corner off, and keeps the rest as two rooms, one of them as large as can be.
AtlasSpot cut(Page& page, std::vector<Room>::iterator found, int itsWidth, int itsHeight) {
  const Room room = *found;
  // fitting() was asked with the unrounded size. That is enough as long as rooms have even sides:
  // one that holds 31 holds 32 as well.
  const int width = even(itsWidth), height = even(itsHeight);
  *found = page.rooms.back();
  page.rooms.pop_back();
  ++page.taken;
  const int right = room.width - width, below = room.height - height;
  // A spot of 31x20 in a room of 100x60 takes 32x20, which leaves 68 to the right and 40 below.
  // The right rest keeps the full height, 68x60, and the one below gets 32x40.
  const bool tall = right > below;                         // the larger rest keeps its full length
  const Room beside{room.x + width, room.y, right, tall ? room.height : height};
  const Room under{room.x, room.y + height, tall ? width : room.width, below};
  for (const Room& rest : {beside, under})
    if (rest.width > 0 && rest.height > 0) page.rooms.push_back(rest);
  return {0, static_cast<uint16_t>(room.x), static_cast<uint16_t>(room.y), static_cast<uint16_t>(itsWidth), static_cast<uint16_t>(itsHeight)};
}

// Gives a room back, together with those beside it that make one upright box with it.
void giveBack(std::vector<Room>& rooms, Room room) {
  // Two boxes join when they share a whole side; touching along a part of it would not make a box.
  const auto joins = [&](const Room& other) {
    if (other.y == room.y && other.height == room.height) return other.x + other.width == room.x || room.x + room.width == other.x;
    return other.x == room.x && other.width == room.width && (other.y + other.height == room.y || room.y + room.height == other.y);
  };
  // Searches again after each join, as the larger box may now match another: two of 10x10 side by
  // side make 20x10, which then joins a 20x10 below to 20x20.
  for (auto other = std::ranges::find_if(rooms, joins); other != rooms.end(); other = std::ranges::find_if(rooms, joins)) {
    const int right = std::max(room.x + room.width, other->x + other->width), bottom = std::max(room.y + room.height, other->y + other->height);
    room = {std::min(room.x, other->x), std::min(room.y, other->y), 0, 0};
    room.width = right - room.x;
    room.height = bottom - room.y;
    rooms.erase(other);
  }
  rooms.push_back(room);
}

// Doubles the page downwards, so spots already given keep their place. The new half joins a free
// room of full width that ends at the old lower edge.
void grow(Page& page) {
  giveBack(page.rooms, {0, page.height, Atlas::kPage, page.height});
  page.height *= 2;
}

// The outermost pixels are repeated once around, so that smoothing finds the picture's own colours at its edge.
std::vector<uint32_t> withRim(int width, int height, const uint32_t* pixels) {
  std::vector<uint32_t> all;
  all.reserve(static_cast<size_t>(width + 2) * static_cast<size_t>(height + 2));
  for (int y = -1; y <= height; ++y) {
    // Clamping repeats the first and last row: a picture of 2x1 with the pixels a b becomes three
    // rows of a a b b. Both sides must be at least 1.
    const uint32_t* row = pixels + static_cast<ptrdiff_t>(std::clamp(y, 0, height - 1)) * width;
    all.push_back(row[0]);
    all.insert(all.end(), row, row + width);
    all.push_back(row[width - 1]);
  }
  return all;
}

// Undoes what addWithRim() does to the spot it returns. The number is kept, so the result equals
// the spot stored with the upload.
AtlasSpot grown(const AtlasSpot& spot) {
  return {spot.page,
          static_cast<uint16_t>(spot.x - 1),
          static_cast<uint16_t>(spot.y - 1),
          static_cast<uint16_t>(spot.width + 2),
          static_cast<uint16_t>(spot.height + 2),
          spot.number};
}
}  // namespace

struct Atlas::Inside {
  std::vector<Page> pages;
  std::vector<Upload> uploads;
  std::vector<AtlasSpot> gone;
  // Gives each spot a number of its own, which tells it from an earlier one at the same place.
  uint32_t added = 0;
};

Atlas::Atlas() : inside(std::make_unique<Inside>()) {
  const std::vector<uint32_t> pixels(16, 0xffffffff);
  // Being the first to be added, it opens page 0 as a page of letters and lies in its upper left
  // corner. remove() and shrink() count on this.
  white_ = add(4, 4, pixels.data(), Kind::Letter);
}
Atlas::~Atlas() = default;

AtlasSpot Atlas::add(int width, int height, const uint32_t* pixels, Kind kind) {
  if (width <= 0 || height <= 0 || width > kLargest || height > kLargest) return {};
  return addWithRim(width + 2, height + 2, withRim(width, height, pixels), kind);
}

AtlasSpot Atlas::addWithRim(int width, int height, std::vector<uint32_t> pixels, Kind kind) {
  if (width <= 2 || height <= 2 || width > kPage || height > kPage) return {};
  auto& pages = inside->pages;
  size_t number = 0;
  std::vector<Room>::iterator room;
  // Goes through the pages of this kind in order and lets one grow to full height before trying
  // the next. A new page ends the search at the latest, since the size was checked against a whole
  // page.
  for (;; ++number) {
    if (number == pages.size()) pages.push_back({.kind = kind});
    Page& page = pages[number];
    if (page.kind != kind) continue;
    room = fitting(page.rooms, width, height);
    while (room == page.rooms.end() && page.height < kPage) {
      grow(page);
      room = fitting(page.rooms, width, height);
    }
    if (room != page.rooms.end()) break;
  }
  AtlasSpot taken = cut(pages[number], room, width, height);
  taken.page = static_cast<uint16_t>(number);
  taken.number = ++inside->added;
  inside->uploads.push_back({taken, std::move(pixels)});
  return {taken.page,
          static_cast<uint16_t>(taken.x + 1),
          static_cast<uint16_t>(taken.y + 1),
          static_cast<uint16_t>(width - 2),
          static_cast<uint16_t>(height - 2),
          taken.number};
}

void Atlas::remove(const AtlasSpot& spot) {
  if (!spot.width || spot.page >= inside->pages.size()) return;
  const AtlasSpot all = grown(spot);
  // If the pixels are still waiting for upload, dropping them is enough. Otherwise the spot is
  // noted as gone.
  if (std::erase_if(inside->uploads, [&](const Upload& upload) { return upload.spot == all; }) == 0) inside->gone.push_back(all);
  Page& page = inside->pages[spot.page];
  const bool keepsWhite = spot.page == white_.page;
  // The rounded size must go back, as that is what cut() took. On the white page a count of 1
  // means that nothing but the white spot is left.
  if (--page.taken > (keepsWhite ? 1 : 0)) return giveBack(page.rooms, {all.x, all.y, even(all.width), even(all.height)});
  page = {.kind = page.kind, .height = page.height};       // empty, so that all its rooms are one again
  // The fresh page is one room, so the cut lands in the upper left corner again and white_ stays
  // right. It also brings taken back to 1.
  if (keepsWhite) cut(page, page.rooms.begin(), white_.width + 2, white_.height + 2);
}

// Below the usual number of pages the answer is yes without a search, as another may be opened. It
// is advice: addWithRim() doesn't ask and may go beyond that number.
bool Atlas::hasRoom(int width, int height) const {
  return pages() < kUsualPages ||
         std::ranges::any_of(
             inside->pages, [&](const Page& page) { return page.kind == Kind::Picture && fitting(page.rooms, width, height) != page.rooms.end(); });
}

// Spots name their page by its index, so pages can go from the end alone. An empty one further in
// stays until those behind it are gone.
void Atlas::shrink() {
  while (inside->pages.back().taken == 0) inside->pages.pop_back();   // the first has the white spot
}

int Atlas::height(int page) const { return inside->pages[static_cast<size_t>(page)].height; }
int Atlas::pages() const { return static_cast<int>(inside->pages.size()); }

std::vector<Atlas::Upload> Atlas::takeUploads() { return std::exchange(inside->uploads, {}); }
std::vector<AtlasSpot> Atlas::takeGone() { return std::exchange(inside->gone, {}); }

Atlas& atlas() {
  static Atlas& all = *new Atlas;                          // outlives every picture
  return all;
}
