#include "engine/draw/screen.h"

#include <SDL_image.h>
#include <SDL_video.h>

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "engine/draw/changes.h"
#include "engine/draw/filler.h"

namespace {
// Where the picture goes: the window, or memory.
struct Target {
  int width = 0, height = 0;
  std::unique_ptr<Filler::Target> memory{};
  std::vector<Canvas::Piece> shown{};
  Canvas::Plane plane{};
  Size visible{};                                          // of what it shows; without width: nothing
  Pane pane{};                                             // of a window
  bool shows(Size area, int itsWidth, int itsHeight) const { return memory && visible == area && width == itsWidth && height == itsHeight; }
  Size pixels() const { return {static_cast<float>(width), static_cast<float>(height)}; }
};

// Triangles of one look and one page are drawn together.
void add(Drawing& drawing, std::vector<Drawing::Step>& steps, uint16_t look, const uint32_t* from, const uint32_t* to) {
  const auto pageAt = [&](const uint32_t* index) { return drawing.corners[*index].page; };
  for (const uint32_t* end = from; from < to; from = end) {
    const uint16_t page = pageAt(from);
    for (end = from + 3; end < to && pageAt(end) == page;) end += 3;
    if (steps.back().count == 0) {
      steps.back().look = look;
      steps.back().page = page;
    }
    if (steps.back().look != look || steps.back().page != page) steps.push_back({nullptr, look, page, drawing.indices.size(), 0});
    drawing.indices.insert(drawing.indices.end(), from, end);
    steps.back().count += static_cast<size_t>(end - from);
  }
}

// seen: of the pieces from "first" on.
std::vector<Drawing::Step> stepsOf(const std::vector<bool>& seen, size_t first, const Canvas& canvas, Drawing& drawing) {
  std::vector<Drawing::Step> steps;
  const uint32_t* const indices = canvas.indices().data();
  auto piece = canvas.pieces().begin();
  for (const Canvas::Batch& batch : canvas.batches()) {
    steps.push_back({&batch, 0, 0, drawing.indices.size(), 0});
    for (const uint32_t end = batch.first + batch.count; piece != canvas.pieces().end(); ++piece) {
      const uint32_t from = std::max(piece->first, batch.first), to = std::min(piece->first + piece->count, end);
      const auto place = static_cast<size_t>(piece - canvas.pieces().begin()) - first;   // those before are beyond its end
      if (from < to && place < seen.size() && seen[place]) add(drawing, steps, piece->look, indices + from, indices + to);
      if (piece->first + piece->count > end) break;        // a mask goes on in the next batch
    }
  }
  return steps;
}

size_t firstChange(const std::vector<Canvas::Piece>& before, const std::vector<Canvas::Piece>& now) {
  const auto print = &Canvas::Piece::print;
  return static_cast<size_t>(std::ranges::mismatch(before, now, {}, print, print).in1 - before.begin());
}

Screen* theOne = nullptr;
}  // namespace

struct Screen::Inside {
  std::unique_ptr<Filler> filler;
  Target target{};
  Target land{};                                           // without what lies above: a plane that moves, else the lowest that stands still
  int rested = 0;                                          // drawings since the plane has moved, or all was new
  int calls = 0;

  void sendPages() {
    filler->fitPages();
    for (const AtlasSpot& spot : atlas().takeGone()) filler->forget(spot);
    for (auto& [spot, pixels] : atlas().takeUploads()) filler->send(spot, std::move(pixels));
  }

  void fill(Target& to, const Canvas& canvas, const std::vector<Rect>& parts, size_t first, size_t end, Filler::Target* below = nullptr) {
    if (parts.empty()) return;
    const std::span pieces(canvas.pieces().begin() + static_cast<ptrdiff_t>(first), end - first);
    Drawing drawing{.corners = canvas.vertices(),
                    .visible = to.visible,
                    .pixels = to.pixels(),
                    .hasMasks = canvas.batches().size() > 1,
                    .right = canvas.plane().right,
                    .up = canvas.plane().up,
                    .below = below};
    for (const Rect& part : parts) {
      const Seen seen = seenIn(part, pieces, to.visible, to.pixels());
      drawing.parts.push_back({part, to.memory && seen.hasGround, stepsOf(seen.pieces, first, canvas, drawing)});
    }
    calls += filler->draw(drawing, to.memory.get());
  }

  // Before the plane is dragged, for new memory takes long.
  void makeLand() {
    if (land.memory && land.width == target.width && land.height == target.height) return;
    land = {.width = target.width, .height = target.height};
    if (target.memory->canMove()) land.memory = filler->target(land.width, land.height);
  }

  // It begins with the whole picture, from which all above goes as soon as it is drawn.
  void beginLand(const Canvas& canvas) {
    land.shown = target.shown;
    land.plane = target.plane;
    land.visible = target.visible;
    fill(land, canvas, {{0, 0, land.pixels().width, land.pixels().height}}, 0, 0, target.memory.get());
  }

  // Moves it along with its plane, and draws what is new there. How many pieces it has; 0: all has to be drawn without it.
  size_t drawLand(const Canvas& canvas, bool hasMoved) {
    constexpr int kRest = 30;                              // drawings, after which a plane doesn't seem to move any more
    constexpr int kAgain = 500;                            // after which more may stand still than before
    makeLand();
    if (!land.memory) return 0;
    const bool isFirst = land.visible.width == 0 || rested >= kRest;
    rested = hasMoved ? 0 : rested + 1;
    if (hasMoved ? isFirst : rested % kAgain == kRest) beginLand(canvas);
    if (land.visible.width == 0) return 0;

    const Canvas::Plane plane = canvas.plane();
    const size_t end = rested < kRest ? plane.end : firstChange(land.shown, canvas.pieces());
    const std::span pieces(canvas.pieces().begin(), end);
    const auto [width, height] = land.pixels();
    const int right = plane.right - land.plane.right, up = plane.up - land.plane.up;
    std::vector<Rect> parts;
    if (right != 0 || up != 0) {
      const auto wide = static_cast<float>(std::abs(right)), high = static_cast<float>(std::abs(up));
      if (right != 0) parts.push_back({right > 0 ? 0 : width - wide, 0, wide, height});
      if (up != 0) parts.push_back({0, up > 0 ? 0 : height - high, width, high});
      land.memory->move(right, up);
      const Point by{static_cast<float>(right) * land.visible.width / width, static_cast<float>(up) * land.visible.height / height};
      for (Canvas::Piece& piece : land.shown) {
        piece.low = piece.low + by;
        piece.high = piece.high + by;
      }
    }
    parts = changedParts(land.shown, pieces, land.visible, land.pixels(), std::move(parts));
    land.shown.assign(pieces.begin(), pieces.end());
    land.plane = plane;
    fill(land, canvas, parts, 0, end);
    return end;
  }
};

Screen* Screen::present() { return theOne; }

Screen::Screen() : Screen(SDL_GL_GetCurrentContext() ? cardFiller() : processorFiller()) {}

Screen::Screen(std::unique_ptr<Filler> filler) : inside(new Inside{std::move(filler)}) {
  inside->sendPages();                                     // takes long without a graphics card: here it stops no picture
  theOne = this;
}

Screen::~Screen() { theOne = nullptr; }

std::vector<Rect> Screen::draw(const Canvas& canvas, Size visible, int width, int height) {
  Target &target = inside->target, &land = inside->land;
  const Canvas::Plane plane = canvas.plane(), before = target.plane;
  const std::span pieces(canvas.pieces());
  const Size pixels{static_cast<float>(width), static_cast<float>(height)};
  inside->sendPages();
  inside->calls = 0;
  const bool goesOn = target.shows(visible, width, height) && plane.number == before.number;
  const bool hasMoved = plane.right != before.right || plane.up != before.up;
  std::vector<Rect> parts{{0, 0, pixels.width, pixels.height}};
  size_t end = 0;                                          // of the land
  if (goesOn) {
    end = inside->drawLand(canvas, hasMoved);
    if (!hasMoved) {
      parts = changedParts(target.shown, pieces, visible, pixels);
    } else if (end > 0) {
      const std::span above = pieces.subspan(end);
      parts = changedParts(std::span(target.shown).subspan(before.end), above, visible, pixels, openParts(above, visible, pixels));
    }
  } else {
    land.visible = {};
    inside->rested = 0;
  }
  target.shown = canvas.pieces();
  target.plane = plane;
  target.visible = visible;
  target.width = width;
  target.height = height;
  inside->fill(target, canvas, parts, end, pieces.size(), end > 0 ? land.memory.get() : nullptr);
  return parts;
}

void Screen::intoTarget(int width, int height) {
  Target& target = inside->target;
  if (target.memory && target.width == width && target.height == height) return;
  target = {.width = width, .height = height};
  if (width > 0 && height > 0) target.memory = inside->filler->target(width, height);
}

void Screen::into(const Pane& pane) {
  Target& target = inside->target;
  if (target.memory && target.pane == pane) return;
  target = {.width = pane.width, .height = pane.height, .pane = pane};
  if (pane.pixels) target.memory = inside->filler->targetIn(pane);
}

const Pixels& Screen::read() {
  static const Pixels nothing;
  return inside->target.memory ? inside->target.memory->read() : nothing;
}

int Screen::drawCalls() const { return inside->calls; }

Pixels Screen::shoot(const Canvas& canvas, Size visible, int width, int height) {
  Target before = std::exchange(inside->target, {}), land = std::exchange(inside->land, {});
  const int rested = inside->rested;
  intoTarget(width, height);
  draw(canvas, visible, width, height);
  Pixels all = read();
  inside->target = std::move(before);
  inside->land = std::move(land);
  inside->rested = rested;
  return all;
}

Pixels pictureOf(Node& tree, float pixelsPerPoint) {
  tree.layOut();
  const Size size = tree.size();
  const auto pixels = [&](float length) { return std::clamp(static_cast<int>(std::ceil(length * pixelsPerPoint)), 1, Atlas::kLargest); };
  const int width = pixels(size.width), height = pixels(size.height);
  if (!Screen::present()) return {width, height, std::vector<uint32_t>(static_cast<size_t>(width * height))};
  Canvas canvas;
  canvas.clear(pixelsPerPoint, size);
  tree.paintTree(canvas, tree.local().inverse(), Tint{});
  return Screen::present()->shoot(canvas, size, width, height);
}

bool savePng(const Pixels& pixels, const std::string& path) {
  std::vector<uint32_t> plain = pixels.rgba;
  auto* bytes = reinterpret_cast<uint8_t*>(plain.data());
  for (size_t i = 0; i < plain.size(); ++i, bytes += 4)
    if (const unsigned alpha = bytes[3]; alpha && alpha < 255)
      for (int c = 0; c < 3; ++c) bytes[c] = static_cast<uint8_t>(std::min(255u, (bytes[c] * 255 + alpha / 2) / alpha));
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), pixels.width, pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return saved;
}
