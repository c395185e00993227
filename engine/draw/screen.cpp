#include "engine/draw/screen.h"

#include <SDL_image.h>
#include <SDL_video.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/draw/changes.h"
#include "engine/draw/filler.h"

namespace {
// Where the picture goes: the window, or memory.
struct Target {
  int width = 0, height = 0;
  std::unique_ptr<Filler::Target> memory{};
  std::vector<Canvas::Piece> shown{};
  Size visible{};                                          // of what it shows; without width: nothing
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

std::vector<Drawing::Step> stepsOf(const std::vector<bool>& seen, const Canvas& canvas, Drawing& drawing) {
  std::vector<Drawing::Step> steps;
  const uint32_t* const indices = canvas.indices().data();
  auto piece = canvas.pieces().begin();
  for (const Canvas::Batch& batch : canvas.batches()) {
    steps.push_back({&batch, 0, 0, drawing.indices.size(), 0});
    for (const uint32_t end = batch.first + batch.count; piece != canvas.pieces().end(); ++piece) {
      const uint32_t from = std::max(piece->first, batch.first), to = std::min(piece->first + piece->count, end);
      if (from < to && seen[static_cast<size_t>(piece - canvas.pieces().begin())]) add(drawing, steps, piece->look, indices + from, indices + to);
      if (piece->first + piece->count > end) break;        // a mask goes on in the next batch
    }
  }
  return steps;
}

Screen* theOne = nullptr;
}  // namespace

struct Screen::Inside {
  std::unique_ptr<Filler> filler;
  Target target{};
  int calls = 0;

  void sendPages() {
    filler->fitPages();
    for (auto& [spot, pixels] : atlas().takeUploads()) filler->send(spot, std::move(pixels));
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
  Target& target = inside->target;
  const Size pixels{static_cast<float>(width), static_cast<float>(height)};
  inside->sendPages();
  const bool goesOn = target.memory && target.visible == visible && target.width == width && target.height == height;
  std::vector<Rect> parts =
      goesOn ? changedParts(target.shown, canvas.pieces(), visible, pixels) : std::vector{Rect{0, 0, pixels.width, pixels.height}};
  target.shown = canvas.pieces();
  target.visible = visible;
  target.width = width;
  target.height = height;
  inside->calls = 0;
  if (parts.empty()) return {};
  Drawing drawing{.corners = canvas.vertices(), .visible = visible, .pixels = pixels, .hasMasks = canvas.batches().size() > 1};
  for (const Rect& part : parts) {
    const Seen seen = seenIn(part, canvas.pieces(), visible, pixels);
    drawing.parts.push_back({part, goesOn && seen.hasGround, stepsOf(seen.pieces, canvas, drawing)});
  }
  inside->calls = inside->filler->draw(drawing, target.memory.get());
  return parts;
}

void Screen::intoTarget(int width, int height) {
  Target& target = inside->target;
  if (target.memory && target.width == width && target.height == height) return;
  target = {.width = width, .height = height};
  if (width > 0 && height > 0) target.memory = inside->filler->target(width, height);
}

const Pixels& Screen::read() {
  static const Pixels nothing;
  return inside->target.memory ? inside->target.memory->read() : nothing;
}

int Screen::drawCalls() const { return inside->calls; }

Pixels Screen::shoot(const Canvas& canvas, Size visible, int width, int height) {
  Target before = std::exchange(inside->target, {});
  intoTarget(width, height);
  draw(canvas, visible, width, height);
  Pixels all = read();
  inside->target = std::move(before);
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
