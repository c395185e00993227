#include "engine/draw/picture.h"

#include <fmt/format.h>
#include <qrencode.h>

#include <filesystem>
#include <ranges>

#include "engine/data/files.h"
#include "engine/draw/pixels.h"
#include "engine/json.h"
#include "engine/log.h"

namespace {
// Pixels that lie in the atlas from their first drawing until others need the room: an image with one picture or many, one packed
// picture, or something made, which stays.
class Sheet {
 public:
  explicit Sheet(std::string image) : path(std::move(image)) {}
  Sheet(std::shared_ptr<PackedPixels> file, const PackedPixels::Place& itsPlace, bool itIsFine)
      : rim(1), isFine(itIsFine), packed(std::move(file)), from(itsPlace) {}
  Sheet(const AtlasSpot& itsSpot, const Rect& itsSolid) : made(true), solid_(itsSolid), place(itsSpot) {}
  Sheet(const Sheet&) = delete;
  ~Sheet() { release(); }

  Pixels read() const {                                    // a pixel for each point
    if (!packed) return readImage(path);
    return isFine ? halved(packed->read(from)) : packed->read(from);
  }
  const AtlasSpot& spot() {
    if (made) return place;
    used = Atlas::drawing;
    const int wanted = isFine && Atlas::scale > kLarge ? 2 : 1;
    if (isRead && fine != wanted) release();
    if (std::exchange(isRead, true)) return place;
    fine = wanted;
    Pixels all = fine > 1 ? withoutEdge(packed->read(from)) : read();
    solid_ = solidBox(all);
    makeRoom(all.width + 2 - 2 * rim, all.height + 2 - 2 * rim);
    place = rim ? atlas().addWithRim(all.width, all.height, std::move(all.rgba)) : atlas().add(all.width, all.height, all.rgba.data());
    inAtlas().push_back(this);
    return place;
  }
  Rect solid() const {                                     // in points
    const auto pixels = static_cast<float>(fine), edge = static_cast<float>(rim);
    return {(solid_.x - edge) / pixels, (solid_.y - edge) / pixels, solid_.width / pixels, solid_.height / pixels};
  }
  int finePixels() const { return fine; }                  // of a point
  void release() {                                         // until somebody draws it again
    atlas().remove(std::exchange(place, {}));
    std::erase(inAtlas(), this);
    isRead = false;
  }

  static std::vector<Sheet*>& inAtlas() {                  // but what was made
    static auto& all = *new std::vector<Sheet*>;           // outlives every picture
    return all;
  }

  const bool made = false;
  const int rim = 0;                                       // of its pixels, around what is shown

 private:
  static constexpr float kLarge = 1.2f;                    // pixels of the screen for a point: from then on a fine picture shows all of its own

  // From the oldest on, also what the last drawing showed. If this one wants that again, the atlas is too small for what is shown: then
  // it stays.
  void makeRoom(int width, int height) const {
    const int64_t now = Atlas::drawing, kept = missed == now ? now - 1 : now;
    while (!atlas().hasRoom(width, height)) {
      const auto oldest = std::ranges::min_element(inAtlas(), {}, &Sheet::used);
      if (oldest == inAtlas().end() || (*oldest)->used >= kept) return;
      if ((*oldest)->used == now - 1) (*oldest)->missed = now;
      (*oldest)->release();
    }
  }

  const std::string path{};
  const bool isFine = false;                               // it has four pixels for a point
  const std::shared_ptr<PackedPixels> packed{};
  const PackedPixels::Place from{};
  bool isRead = false;
  int fine = 1;                                            // of what was read
  Rect solid_{};                                           // of what was read
  int64_t used = 0;                                        // Atlas::drawing when it was last drawn
  int64_t missed = -1;                                     // and when it had to go right after
  AtlasSpot place;
};
using SheetPtr = std::shared_ptr<Sheet>;

struct Frame {
  SheetPtr sheet;
  Rect at{};                                               // in the sheet, from the upper left; without width: all of it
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
  }
  explicit Found(std::string_view name) {                  // a missing one
    name_ = name;
    size_ = {80, 80};
    inked_ = {0, 0, 80, 80};
    missing_ = true;
  }

  const AtlasSpot& spot() const override {
    if (missing_) return place;
    const AtlasSpot& all = sheet->spot();
    fine_ = sheet->finePixels();
    const auto fine = static_cast<float>(fine_);
    const Rect inside{0, 0, static_cast<float>(all.width) / fine, static_cast<float>(all.height) / fine};
    if (at.x < 0 || at.y < 0 || at.x + at.width > inside.width || at.y + at.height > inside.height) {
      Log::info("picture {}: its pixels can't be read", name_);
      missing_ = true;
      return place = {};
    }
    place = {all.page,
             static_cast<uint16_t>(static_cast<float>(all.x) + at.x * fine),
             static_cast<uint16_t>(static_cast<float>(all.y) + at.y * fine),
             static_cast<uint16_t>(at.width * fine),
             static_cast<uint16_t>(at.height * fine),
             all.number};
    if (at.width == inside.width && at.height == inside.height) {   // else its neighbours in the sheet shine in
      const Rect solid = shared(sheet->solid(), inside);
      solid_ = {inked_.x + solid.x, inked_.y + inked_.height - solid.y - solid.height, solid.width, solid.height};
    }
    return place;
  }
  void setSharp(bool sharp) { sharp_ = sharp; }
  const Rect at{};
  const SheetPtr sheet;

 private:
  mutable AtlasSpot place;
};

struct Mask {                                              // the alpha of what a picture shows inside of its size
  int left = 0, top = 0, width = 0, height = 0;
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

Rect rect(const Json& list) { return {list.el(1).as<float>(), list.el(2).as<float>(), list.el(3).as<float>(), list.el(4).as<float>()}; }

// Where a row of a sheet's table says that the picture lies; nothing for numbers that no picture can have.
std::optional<Frame> rowFrame(const Json& row) {
  constexpr float kMost = 4 * Atlas::kPage;
  Frame frame{.at = rect(row["at"]), .trim = {row["trim"].el(1).as<float>(), row["trim"].el(2).as<float>()}, .centre = rect(row["centre"])};
  frame.size = {frame.at.width, frame.at.height};
  if (const Json size = row["size"]) frame.size = {size.el(1).as<float>(), size.el(2).as<float>()};
  for (const float length : {frame.at.x, frame.at.y, frame.at.width, frame.at.height, frame.size.width, frame.size.height})
    if (!(length >= 0 && length <= kMost)) return {};
  return std::abs(frame.trim.x) <= kMost && std::abs(frame.trim.y) <= kMost ? std::optional(frame) : std::nullopt;
}

// The sheets that the rows of a table lie in: one image for all, or packed pixels for each; several names may share these.
std::function<SheetPtr(const Json& row)> sheetsOf(const Json& table, std::string_view folder) {
  const auto file = [&](const char* kind) { return fileOf(fmt::format("{}{}", folder, table[kind].text())); };
  if (!table["packed"]) return [all = std::make_shared<Sheet>(file("image"))](const Json&) { return all; };
  return [pixels = std::make_shared<PackedPixels>(file("packed")), known = std::map<int64_t, SheetPtr>()](const Json& row) mutable {
    const int fine = row["fine"].whole() == 2 ? 2 : 1;
    const PackedPixels::Place place{row["packed"].el(1).whole(), row["packed"].el(2).whole(), (row["at"].el(3).as<int>() + 2) * fine,
                                    (row["at"].el(4).as<int>() + 2) * fine};
    SheetPtr& sheet = known[place.from];
    if (!sheet) sheet = std::make_shared<Sheet>(pixels, place, fine > 1);
    return sheet;
  };
}

// A JSON file beside its image: {"image": "page-1.png", "frames": {"item/5.jpg": {"at": [x, y, w, h], "trim": [left, top], "size": [w, h],
// "centre": [x, y, w, h]}}}. All in pixels from the upper left; trim, size and centre may be left out. An image has at most
// Atlas::kLargest a side. A trim below 0 is a shadow that falls outside of the size.
// Pictures that the painter has packed each for itself have {"packed": "pictures.zst"} in place of the image, and say where in it they
// lie: {"packed": [from, length], "at": [0, 0, w, h]}; with "fine": 2 each of these points has four pixels. A list of names stands for all these
// files.
void addSheet(const std::string& path, bool mayBeList = true) {
  Json::Error error;
  const Json table = Json::parse(Files::read(path).value_or(""), &error);
  if (error) return Log::info("sheet {}:{}: {}", path, error.line, error.message);
  const std::string folder = path.substr(0, path.rfind('/') + 1);
  if (table.kind() == Json::Kind::List) {
    for (const Json& page : table)
      if (mayBeList) addSheet(folder + page.text(), false);
    return;
  }
  const auto sheetOf = sheetsOf(table, folder);
  const Json frames = table["frames"];
  for (const std::string& name : frames.fields()) {
    std::optional<Frame> frame = rowFrame(frames[name]);
    if (!frame) {
      Log::info("sheet {}: {} can't lie there", path, name);
      continue;
    }
    frame->sheet = sheetOf(frames[name]);
    known().frames.insert_or_assign(name, std::move(*frame));
    pictures::drop(name);
  }
}

// The sheets of the package, and over them those of a patch or a language, which hold only what is another picture there.
void openSheets() {
  static std::vector<std::string> opened;                  // from the lowest on
  std::vector<std::string> pages = Files::paths("art/pages.json");
  std::ranges::reverse(pages);
  if (pages == opened) return;
  const bool grown = pages.size() > opened.size() && std::ranges::equal(opened, pages | std::views::take(opened.size()));
  if (!grown) known().frames.clear();
  for (const std::string& each : pages | std::views::drop(grown ? opened.size() : 0)) addSheet(each);
  opened = std::move(pages);
}

std::optional<Frame> fileFrame(const std::string& path) {
  if (path.empty()) return {};
  const Size size = imageSize(path);
  if (size.width < 1) {
    Log::info("picture {}: the file is damaged or too large", path);
    return {};
  }
  return Frame{std::make_shared<Sheet>(path), {0, 0, size.width, size.height}, {}, size, {}};
}

std::optional<Frame> frameOf(std::string_view name) {
  openSheets();
  if (auto file = fileFrame(fileOf(name))) return file;    // a patch or a language has a picture of its own
  const auto frame = known().frames.find(name);
  return frame != known().frames.end() ? std::optional(frame->second) : std::nullopt;
}

Mask maskOf(std::string_view name) {
  const std::optional<Frame> frame = frameOf(name);
  const Pixels all = frame ? frame->sheet->read() : Pixels();
  if (!all.width) return {};
  const int trimLeft = static_cast<int>(frame->trim.x), trimTop = static_cast<int>(frame->trim.y);
  const int across = static_cast<int>(frame->at.x) + frame->sheet->rim - trimLeft, down = static_cast<int>(frame->at.y) + frame->sheet->rim - trimTop;
  const int right = std::min({trimLeft + static_cast<int>(frame->at.width), static_cast<int>(frame->size.width), all.width - across});
  const int bottom = std::min({trimTop + static_cast<int>(frame->at.height), static_cast<int>(frame->size.height), all.height - down});
  Mask mask{std::max(0, trimLeft), std::max(0, trimTop)};
  mask.width = std::max(0, right - mask.left);
  mask.height = std::max(0, bottom - mask.top);
  for (int y = mask.top; y < bottom; ++y)
    for (int x = mask.left; x < right; ++x) mask.alpha.push_back(static_cast<uint8_t>(all.at(x + across, y + down) >> 24));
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

int pictures::alphaAt(std::string_view name, int x, int y) {
  name = plain(name);
  auto& masks = known().masks;
  auto mask = masks.find(name);
  if (mask == masks.end()) mask = masks.emplace(name, maskOf(name)).first;
  const Mask& found = mask->second;
  x -= found.left;
  y -= found.top;
  return x < 0 || y < 0 || x >= found.width || y >= found.height ? 0 : found.alpha[static_cast<size_t>(y * found.width + x)];
}

Pixels pictures::pixels(std::string_view name) {
  const std::optional<Frame> frame = frameOf(plain(name));
  return frame ? frame->sheet->read() : Pixels();
}

PicturePtr pictures::made(std::string_view name, int width, int height, const uint32_t* pixels) {
  name = plain(name);
  const AtlasSpot place = atlas().add(width, height, pixels);
  if (!place.width) Log::info("picture {} of {} x {} pixels has no room", name, width, height);
  const Size size{static_cast<float>(place.width), static_cast<float>(place.height)};
  const Rect solid = place.width ? solidBox({width, height, {pixels, pixels + static_cast<ptrdiff_t>(width) * height}}) : Rect{};
  const Frame frame{std::make_shared<Sheet>(place, solid), {0, 0, size.width, size.height}, {}, size, {}};
  auto picture = place.width ? std::make_shared<Found>(name, frame) : std::make_shared<Found>(name);
  return known().pictures.insert_or_assign(std::string(name), std::move(picture)).first->second;
}

PicturePtr pictures::qrCode(std::string_view text) {
  constexpr int kRim = 4, kCell = 8;
  const std::string name = fmt::format("qr code {}", text);
  if (const auto old = known().pictures.find(name); old != known().pictures.end()) return old->second;
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeData(static_cast<int>(text.size()), reinterpret_cast<const uint8_t*>(text.data()), 0, QR_ECLEVEL_M), QRcode_free);
  if (!code) return find(name);                            // a text that is empty or too long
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
}

void pictures::release() {
  while (!Sheet::inAtlas().empty()) Sheet::inAtlas().back()->release();
  atlas().shrink();
}

void pictures::forget() {
  std::erase_if(known().pictures, [](const auto& entry) { return !entry.second->sheet || !entry.second->sheet->made; });
  known().masks.clear();
}

std::string pictures::report() {
  std::string text;
  for (const auto& [name, picture] : known().pictures)
    text += fmt::format("{} {}x{}{}{}\n", name, picture->size().width, picture->size().height, picture->missing() ? " missing" : "",
                        picture.use_count() == 1 ? " unused" : "");
  return text + fmt::format("{} pictures, {} pages\n", known().pictures.size(), atlas().pages());
}
