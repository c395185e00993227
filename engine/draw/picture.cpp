#include "engine/draw/picture.h"

#include <SDL_image.h>
#include <fmt/format.h>
#include <qrencode.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/data/bytes.h"
#include "engine/data/files.h"
#include "engine/json.h"
#include "engine/log.h"

namespace {
struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

std::string readFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::ostringstream all;
  all << file.rdbuf();
  return file ? std::move(all).str() : std::string();
}

// RGBA in memory order, or nothing for what is no picture.
Surface decode(const std::string& bytes) {
  const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1));
  return read ? Surface(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0)) : nullptr;
}

std::vector<uint32_t> multiplied(const SDL_Surface& surface) {
  std::vector<uint32_t> pixels(static_cast<size_t>(surface.w) * static_cast<size_t>(surface.h));
  auto* to = reinterpret_cast<uint8_t*>(pixels.data());
  for (int y = 0; y < surface.h; ++y) {
    const auto* from = static_cast<const uint8_t*>(surface.pixels) + static_cast<ptrdiff_t>(y) * surface.pitch;
    for (int x = 0; x < surface.w; ++x, from += 4, to += 4) {
      const unsigned alpha = from[3];
      for (int i = 0; i < 3; ++i) to[i] = static_cast<uint8_t>((from[i] * alpha + 127) / 255);
      to[3] = from[3];
    }
  }
  return pixels;
}

// What the first bytes of a PNG file say about its size; nothing for other files.
std::optional<Size> pngSize(const std::string& path) {
  char head[24] = {};
  std::ifstream(path, std::ios::binary).read(head, sizeof head);
  if (std::memcmp(head, "\x89PNG\r\n\x1a\n", 8) != 0) return {};
  return Size{static_cast<float>(readUint32({head + 16, 4})), static_cast<float>(readUint32({head + 20, 4}))};
}

// Pixels that lie in the atlas from their first use to their last: a file of its own, the page of a sheet, or something made.
class Sheet {
 public:
  explicit Sheet(std::string file) : path(std::move(file)) {}
  explicit Sheet(const AtlasSpot& made) : read(true), place(made) {}
  Sheet(const Sheet&) = delete;
  ~Sheet() { atlas().remove(place); }

  const AtlasSpot& spot() {
    if (std::exchange(read, true)) return place;
    const Surface surface = decode(readFile(path));
    if (surface) place = atlas().add(surface->w, surface->h, multiplied(*surface).data());
    if (!place.width) Log::info("picture {}: the file is {}", path, surface ? "too large" : "damaged");
    return place;
  }
  void release() {  // until somebody draws it again
    if (path.empty()) return;
    atlas().remove(std::exchange(place, {}));
    read = false;
  }
  const std::string path{};
  int uses = 0;  // pictures that may show a part of it

 private:
  bool read = false;
  AtlasSpot place;
};
using SheetPtr = std::shared_ptr<Sheet>;

struct Frame {
  SheetPtr sheet;
  Rect at{};  // in the sheet, from the upper left; without width: all of it
  Point trim{};
  Size size{};
  Rect centre{};
};

class Found : public Picture {
 public:
  Found(std::string_view name, const Frame& frame) : at(frame.at), sheet(frame.sheet) {
    name_ = name;
    size_ = frame.size;
    centre_ = frame.centre;
    inked_ = {frame.trim.x, size_.height - frame.trim.y - at.height, at.width, at.height};
    ++sheet->uses;
  }
  explicit Found(std::string_view name) {  // a missing one
    name_ = name;
    size_ = {80, 80};
    inked_ = {0, 0, 80, 80};
    missing_ = true;
  }
  ~Found() override {
    if (sheet) --sheet->uses;
  }

  const AtlasSpot& spot() const override {
    if (missing_ || place.width) return place;
    const AtlasSpot& all = sheet->spot();
    const Rect inside{0, 0, static_cast<float>(all.width), static_cast<float>(all.height)};
    if (at.x < 0 || at.y < 0 || at.x + at.width > inside.width || at.y + at.height > inside.height) {
      missing_ = true;
      return place;
    }
    place = {all.page, static_cast<uint16_t>(static_cast<float>(all.x) + at.x), static_cast<uint16_t>(static_cast<float>(all.y) + at.y),
             static_cast<uint16_t>(at.width), static_cast<uint16_t>(at.height)};
    return place;
  }
  void setSharp(bool sharp) { sharp_ = sharp; }
  const Rect at{};
  const SheetPtr sheet;

 private:
  mutable AtlasSpot place;
};

struct Mask {  // the alpha of one picture
  int width = 0, height = 0;
  std::vector<uint8_t> alpha;
};

struct Known {
  std::map<std::string, Frame, std::less<>> frames;
  std::map<std::string, std::shared_ptr<Found>, std::less<>> pictures;
  std::map<std::string, Mask, std::less<>> masks;
  std::map<std::string, bool, std::less<>> sharp;
};
std::string_view plain(std::string_view name) { return name.starts_with("res/") ? name.substr(4) : name; }

std::string fileOf(std::string_view name) {
  const std::string path = name.empty() ? "" : Files::path(name);
  return std::filesystem::is_regular_file(path) ? path : "";
}

Known& known() {
  static Known all;
  return all;
}

// The sheets of the package, and of a patch that was put before it since.
void openSheets() {
  static std::string opened;
  std::string pages = fileOf("art/pages.json");
  if (pages.empty() || pages == opened) return;
  opened = std::move(pages);
  pictures::addSheet(opened);
}

std::optional<Frame> fileFrame(const std::string& path) {
  if (path.empty()) return {};
  Frame frame{std::make_shared<Sheet>(path)};
  std::optional<Size> size = pngSize(path);
  if (!size) {  // other kinds are read at once
    const AtlasSpot& spot = frame.sheet->spot();
    size = Size{static_cast<float>(spot.width), static_cast<float>(spot.height)};
  }
  if (size->width < 1 || size->height < 1) return {};
  if (size->width > Atlas::kLargest || size->height > Atlas::kLargest) {
    Log::info("picture {}: the file is too large", path);
    return {};
  }
  frame.at = {0, 0, size->width, size->height};
  frame.size = *size;
  return frame;
}

std::optional<Frame> frameOf(std::string_view name) {
  openSheets();
  if (auto file = fileFrame(fileOf(name))) return file;    // a patch or a language has a picture of its own
  const auto frame = known().frames.find(name);
  return frame != known().frames.end() ? std::optional(frame->second) : std::nullopt;
}

Rect rect(const Json& list) { return {list.el(1).as<float>(), list.el(2).as<float>(), list.el(3).as<float>(), list.el(4).as<float>()}; }

Mask maskOf(std::string_view name) {
  const std::optional<Frame> frame = frameOf(name);
  const Surface all = frame ? decode(readFile(frame->sheet->path)) : nullptr;
  if (!all) return {};
  Mask mask{static_cast<int>(frame->size.width), static_cast<int>(frame->size.height), {}};
  mask.alpha.resize(static_cast<size_t>(mask.width) * static_cast<size_t>(mask.height));
  const int left = static_cast<int>(frame->at.x), top = static_cast<int>(frame->at.y), trimLeft = static_cast<int>(frame->trim.x),
            trimTop = static_cast<int>(frame->trim.y);
  for (int y = std::max(0, -trimTop); y < std::min({static_cast<int>(frame->at.height), all->h - top, mask.height - trimTop}); ++y)
    for (int x = std::max(0, -trimLeft); x < std::min({static_cast<int>(frame->at.width), all->w - left, mask.width - trimLeft}); ++x)
      mask.alpha[static_cast<size_t>((y + trimTop) * mask.width + x + trimLeft)] =
          static_cast<const uint8_t*>(all->pixels)[(top + y) * all->pitch + (left + x) * 4 + 3];
  return mask;
}
}  // namespace

static std::function<void(std::string_view)> missingHandler;
void pictures::onMissing(std::function<void(std::string_view)> call) { missingHandler = std::move(call); }

static void reportMissing(std::string_view name) {
  if (missingHandler) return missingHandler(name);
  Log::once(fmt::format("picture {} is missing", name));
}

PicturePtr pictures::find(std::string_view name) {
  name = plain(name);
  auto& all = known().pictures;
  if (const auto old = all.find(name); old != all.end()) return old->second;
  const std::optional<Frame> frame = frameOf(name);
  if (!frame && fileOf(name).empty()) reportMissing(name);
  auto made = frame ? std::make_shared<Found>(name, *frame) : std::make_shared<Found>(name);
  made->setSharp(known().sharp.contains(name));
  return all.emplace(name, std::move(made)).first->second;
}

bool pictures::exists(std::string_view name) {
  name = plain(name);
  openSheets();
  return known().frames.contains(name) || !fileOf(name).empty();
}

void pictures::addSheet(std::string_view path) {
  Json::Error error;
  const Json all = Json::parse(readFile(std::string(path)), &error);
  if (error) return Log::info("sheet {}:{}: {}", path, error.line, error.message);
  const std::string_view folder = path.substr(0, path.rfind('/') + 1);
  if (all.kind() == Json::Kind::List) {
    for (const Json& page : all) addSheet(fmt::format("{}{}", folder, page.text()));
    return;
  }
  const auto sheet = std::make_shared<Sheet>(fmt::format("{}{}", folder, all["image"].text()));
  const Json frames = all["frames"];
  for (const std::string& name : frames.fields()) {
    const Json row = frames[name];
    Frame frame{sheet, rect(row["at"])};
    frame.size = {frame.at.width, frame.at.height};
    if (const Json size = row["size"]) frame.size = {size.el(1).as<float>(), size.el(2).as<float>()};
    if (const Json trim = row["trim"]) frame.trim = {trim.el(1).as<float>(), trim.el(2).as<float>()};
    frame.centre = rect(row["centre"]);
    known().frames.insert_or_assign(name, frame);
    drop(name);
  }
}

int pictures::alphaAt(std::string_view name, int x, int y) {
  name = plain(name);
  auto& masks = known().masks;
  auto mask = masks.find(name);
  if (mask == masks.end()) mask = masks.emplace(name, maskOf(name)).first;
  const Mask& found = mask->second;
  return x < 0 || y < 0 || x >= found.width || y >= found.height ? 0 : found.alpha[static_cast<size_t>(y * found.width + x)];
}

PicturePtr pictures::made(std::string_view name, int width, int height, const uint32_t* pixels) {
  name = plain(name);
  const AtlasSpot place = atlas().add(width, height, pixels);
  if (!place.width) Log::info("picture {} of {} x {} pixels has no room", name, width, height);
  const Size size{static_cast<float>(place.width), static_cast<float>(place.height)};
  const Frame frame{std::make_shared<Sheet>(place), {0, 0, size.width, size.height}, {}, size, {}};
  auto picture = place.width ? std::make_shared<Found>(name, frame) : std::make_shared<Found>(name);
  return known().pictures.insert_or_assign(std::string(name), std::move(picture)).first->second;
}

PicturePtr pictures::qrCode(std::string_view text) {
  constexpr int kRim = 4, kCell = 8;
  const std::string name = fmt::format("qr code {}", text);
  if (const auto old = known().pictures.find(name); old != known().pictures.end()) return old->second;
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeData(static_cast<int>(text.size()), reinterpret_cast<const uint8_t*>(text.data()), 0, QR_ECLEVEL_M), QRcode_free);
  if (!code) return find(name);  // a text that is empty or too long
  const int cells = code->width + 2 * kRim, side = cells * kCell;
  std::vector<uint32_t> pixels(static_cast<size_t>(side * side), 0xffffffff);
  for (int y = 0; y < code->width * kCell; ++y)
    for (int x = 0; x < code->width * kCell; ++x)
      if (code->data[y / kCell * code->width + x / kCell] & 1) pixels[static_cast<size_t>((y + kRim * kCell) * side + x + kRim * kCell)] = 0xff000000;
  return made(name, side, side, pixels.data());
}

void pictures::smooth(std::string_view name, bool smooth) {
  name = plain(name);
  if (smooth)
    known().sharp.erase(std::string(name));
  else
    known().sharp.emplace(name, true);
  if (const auto picture = known().pictures.find(name); picture != known().pictures.end()) picture->second->setSharp(!smooth);
}

void pictures::drop(std::string_view name) {
  name = plain(name);
  if (const auto picture = known().pictures.find(name); picture != known().pictures.end()) known().pictures.erase(picture);
  if (const auto mask = known().masks.find(name); mask != known().masks.end()) known().masks.erase(mask);
}

void pictures::dropUnused() {
  std::erase_if(known().pictures, [](const auto& entry) { return entry.second.use_count() == 1; });
  known().masks.clear();
  for (const auto& [name, frame] : known().frames)
    if (frame.sheet->uses == 0) frame.sheet->release();
}

void pictures::forget() {
  std::erase_if(known().pictures,
                [](const auto& entry) { return !entry.second->sheet || !entry.second->sheet->path.empty(); });   // all but made ones
  known().masks.clear();
}

std::string pictures::report() {
  std::string text;
  for (const auto& [name, picture] : known().pictures)
    text += fmt::format("{} {}x{}{}{}\n", name, picture->size().width, picture->size().height, picture->missing() ? " missing" : "",
                        picture.use_count() == 1 ? " unused" : "");
  return text + fmt::format("{} pictures, {} pages\n", known().pictures.size(), atlas().pages());
}
