#include <SDL.h>
#include <SDL_image.h>
#include <gtest/gtest.h>

#include <random>
#include <tuple>

#include "engine/director.h"
#include "engine/draw/mask.h"
#include "engine/draw/plane.h"
#include "engine/draw/screen.h"
#include "engine/draw/stretch.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "tests/card.h"
#include "tests/folder.h"

namespace {
constexpr uint32_t kRed = 0xff0000ff, kGreen = 0xff00ff00, kClear = 0;

Pixels plain(int width, int height, uint32_t color) { return {width, height, std::vector<uint32_t>(static_cast<size_t>(width * height), color)}; }

PicturePtr square(const char* name, uint32_t color, int side = 10) { return pictures::made(name, side, side, plain(side, side, color).rgba.data()); }

Rect around(const Canvas& canvas) {
  const auto [left, right] = std::ranges::minmax(canvas.vertices(), {}, &Vertex::x);
  const auto [low, high] = std::ranges::minmax(canvas.vertices(), {}, &Vertex::y);
  return {left.x, low.y, right.x - left.x, high.y - low.y};
}

TEST(Atlas, PicturesNeverOverlapAndRoomComesBack) {
  Atlas atlas;
  std::mt19937 dice(7);
  std::vector<AtlasSpot> spots;
  const std::vector<uint32_t> pixels(400 * 400);
  const auto any = [&](int most) { return static_cast<int>(dice() % static_cast<unsigned>(most)) + 1; };
  for (int i = 0; i < 600; ++i) {
    spots.push_back(atlas.add(any(300), any(300), pixels.data()));
    if (i % 3) continue;
    const size_t gone = dice() % spots.size();
    atlas.remove(spots[gone]);
    spots.erase(spots.begin() + static_cast<ptrdiff_t>(gone));
  }
  for (size_t a = 0; a < spots.size(); ++a)
    for (size_t b = 0; b < a; ++b) {
      const AtlasSpot &one = spots[a], &other = spots[b];
      const bool apart = one.page != other.page || one.x + one.width < other.x || other.x + other.width < one.x || one.y + one.height < other.y ||
                         other.y + other.height < one.y;
      ASSERT_TRUE(apart) << a << " and " << b;
    }
  const int pages = atlas.pages();                         // the first is for letters
  for (const AtlasSpot& spot : spots) atlas.remove(spot);
  for (int i = 0; i < (pages - 1) * 25; ++i) atlas.add(398, 398, pixels.data());
  EXPECT_EQ(atlas.pages(), pages);
  EXPECT_EQ(atlas.add(Atlas::kLargest + 1, 1, pixels.data()), AtlasSpot());
}

struct PictureFiles : testing::Test {
  TestFolder folder;
  std::vector<std::string> said;
  Director program;
  PictureFiles() {
    Log::listen([this](std::string_view line) { said.emplace_back(line); });
    std::filesystem::create_directories(folder.path + "/package/res/art");
  }
  ~PictureFiles() override { Log::listen({}); }
};

TEST_F(PictureFiles, AFrameKeepsItsPlaceInThePictureItWasTrimmedFrom) {
  Pixels page = plain(8, 8, kClear);
  for (int y = 2; y < 5; ++y)
    for (int x = 1; x < 5; ++x) page.rgba[static_cast<size_t>(y * 8 + x)] = kRed;
  ASSERT_TRUE(savePng(page, folder.path + "/package/res/art/one.png"));
  folder.put("package/res/art/one.json", R"({"image": "one.png", "frames": {"a b-c.jpg": {"at": [1, 2, 4, 3], "trim": [5, 1], "size": [20, 10]}}})");
  folder.put("package/res/art/pages.json", R"(["one.json"])");

  const PicturePtr picture = pictures::find("res/a b-c.jpg");
  EXPECT_EQ(picture, pictures::find("a b-c.jpg"));
  EXPECT_EQ(picture->size(), (Size{20, 10}));
  Canvas canvas;
  canvas.picture(*picture, {100, 0, 40, 20});              // twice as large
  EXPECT_EQ(around(canvas), (Rect{110, 12, 8, 6}));
  const AtlasSpot spot = picture->spot();
  pictures::drop("a b-c.jpg");
  pictures::dropUnused();                                  // but somebody holds it still
  const AtlasSpot other = atlas().add(8, 8, page.rgba.data());
  EXPECT_FALSE(other.page == spot.page && other.x == spot.x - 1 && other.y == spot.y - 2);
  EXPECT_EQ(pictures::alphaAt("a b-c.jpg", 5, 1), 255);
  EXPECT_EQ(pictures::alphaAt("a b-c.jpg", 4, 1), 0);
  EXPECT_EQ(pictures::alphaAt("a b-c.jpg", 20, 1), 0);
  EXPECT_TRUE(said.empty());
}

TEST_F(PictureFiles, APatchBringsOnlyTheSheetsThatHaveChanged) {
  const auto sheet = [](const char* image, const char* names) { return fmt::format(R"({{"image": "{}", "frames": {{{}}}}})", image, names); };
  for (const auto& [file, color] : {std::pair{"package/res/art/old.png", kRed}, {"own/patch/art/new.png", kGreen}}) {
    std::filesystem::create_directories(std::filesystem::path(folder.path + "/" + file).parent_path());
    ASSERT_TRUE(savePng(plain(8, 8, color), folder.path + "/" + file));
  }
  folder.put("package/res/art/old.json", sheet("old.png", R"("same.png": {"at": [0, 0, 4, 4]}, "changed.png": {"at": [0, 0, 4, 4]})"));
  folder.put("package/res/art/pages.json", R"(["pages.json", "old.json"])");   // itself, too
  folder.put("own/patch/art/pages.json", sheet("new.png", R"("changed.png": {"at": [0, 0, 6, 6]})"));
  Files::pushRoot(folder.path + "/own/patch");
  EXPECT_EQ(pictures::find("same.png")->size().width, 4);
  EXPECT_EQ(pictures::find("changed.png")->size().width, 6);
  EXPECT_EQ(pictures::find("changed.png")->spot().width, 6);
  Files::dropRoot(folder.path + "/own/patch");
}

TEST_F(PictureFiles, ComeAndGoWithinTheFirstPages) {
  constexpr int kSide = 512;                               // 9 fill a page
  ASSERT_TRUE(savePng(plain(kSide, kSide, kRed), folder.path + "/package/res/1.png"));
  for (int i = 2; i <= 100; ++i) std::filesystem::copy(folder.path + "/package/res/1.png", fmt::format("{}/package/res/{}.png", folder.path, i));
  std::vector<PicturePtr> held;
  for (int i = 1; i <= 100; ++i) held.push_back(pictures::find(fmt::format("{}.png", i)));
  auto read = [last = uint32_t{0}](const PicturePtr& picture) mutable {   // whether its pixels must be read anew
    const uint32_t number = picture->spot().number;
    return std::exchange(last, std::max(last, number)) < number;
  };
  pictures::release();
  Canvas canvas;
  for (int i = 0; i < 100; ++i) {
    EXPECT_TRUE(read(held[static_cast<size_t>(i)]));
    EXPECT_FALSE(read(held[0]));                           // each drawing shows the first one, and another
    program.paint(canvas);
  }
  EXPECT_LE(atlas().pages(), Atlas::kUsualPages);
  EXPECT_FALSE(read(held[95]));                            // there was room to keep it
  EXPECT_TRUE(read(held[50]));
  pictures::release();
  EXPECT_TRUE(read(held[0]));

  int again = 0;
  for (int round = 0; round < 3; ++round) {                // what is shown at once gets as many pages as it needs
    again = 0;
    for (size_t i = 0; i < 60; ++i) again += read(held[i]);
    program.paint(canvas);
  }
  EXPECT_EQ(again, 0);
  EXPECT_GT(atlas().pages(), Atlas::kUsualPages);
  pictures::release();
  EXPECT_LE(atlas().pages(), Atlas::kUsualPages);
}

TEST_F(PictureFiles, PlainFilesOfBothKindsAreRead) {
  ASSERT_TRUE(savePng(plain(30, 20, kRed), folder.path + "/package/res/plain.png"));
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 40, 25, 24, SDL_PIXELFORMAT_RGB24);
  ASSERT_EQ(IMG_SaveJPG(surface, (folder.path + "/package/res/photo.jpg").c_str(), 90), 0);
  SDL_FreeSurface(surface);
  for (const auto& [name, size] : {std::pair{"plain.png", Size{30, 20}}, {"photo.jpg", Size{40, 25}}}) {
    EXPECT_EQ(pictures::find(name)->size(), size);
    EXPECT_EQ(pictures::find(name)->spot().width, size.width);
  }
}

TEST_F(PictureFiles, WhatCantBeReadIsReportedOnceAndShownAsABox) {
  ASSERT_TRUE(savePng(plain(30, 20, kRed), folder.path + "/package/res/whole.png"));
  const std::string png = folder.get("package/res/whole.png");
  folder.put("package/res/cut.png", png.substr(0, 40));
  folder.put("package/res/text.png", "no picture at all");
  std::string huge = png;
  huge.replace(16, 8, std::string("\x7f\xff\xff\xff\x7f\xff\xff\xff", 8));
  folder.put("package/res/huge.png", huge);
  folder.put("package/res/huge.jpg", std::string("\xff\xd8\xff\xe0\0\4\0\0\xff\xc0\0\x11\x08\xff\xff\xff\xff\x03", 18));
  for (const char* name : {"cut.png", "text.png", "huge.png", "huge.jpg", "nowhere.png", ""}) {
    said.clear();
    Canvas canvas;
    for (int i = 0; i < 2; ++i) canvas.picture(*pictures::find(name), {0, 0, 50, 50});
    EXPECT_TRUE(pictures::find(name)->missing()) << name;
    EXPECT_EQ(said.size(), 1u) << name;
    EXPECT_GE(canvas.vertices().size(), 8u) << name;
  }
}

TEST(Canvas, StretchesCornersOnlyWhereTheyHaveNoRoom) {
  Canvas canvas;
  const PicturePtr picture = square("nine", kRed, 30);
  for (const Rect& box : {Rect{0, 0, 100, 60}, Rect{5, 5, 100, 4}, Rect{5, 5, 7, 90}, Rect{0, 0, 2, 2}}) {
    canvas.clear(1);
    canvas.ninePatch(*picture, box, {10, 10, 10, 10});
    EXPECT_EQ(around(canvas), box);
  }
  canvas.clear(1);
  canvas.ninePatch(*picture, {0, 0, 100, 60}, {10, 10, 10, 10});
  EXPECT_EQ(canvas.vertices()[2].x, 10);                   // the lower left corner keeps its size
  EXPECT_EQ(canvas.vertices()[2].y, 10);
}

TEST(Canvas, ClipsCutWithoutANewDrawCall) {
  Canvas canvas;
  const PicturePtr red = square("red", kRed), green = square("green", kGreen);
  canvas.picture(*red, {0, 0, 10, 10});
  canvas.pushClip({0, 0, 8, 8});
  canvas.pushClip({5, -5, 100, 100});
  canvas.picture(*green, {20, 0, 10, 10});                 // wholly outside
  EXPECT_EQ(canvas.vertices().size(), 4u);
  canvas.at = {0.6f, 0.8f, -0.8f, 0.6f, 5, 0};             // turned
  canvas.picture(*green, {0, 0, 10, 10});
  canvas.at = {};
  canvas.popClip();
  canvas.popClip();
  for (size_t i = 4; i < canvas.vertices().size(); ++i) {
    const Vertex& corner = canvas.vertices()[i];
    EXPECT_TRUE(corner.x >= 4.999f && corner.x <= 8.001f && corner.y >= -0.001f && corner.y <= 8.001f) << corner.x << ", " << corner.y;
  }
  canvas.picture(*red, {50, 0, 10, 10});
  EXPECT_EQ(canvas.batches().size(), 1u);
}

struct Drawn : testing::Test {
  Director program{{100, 100}};
  NodePtr root = make();
  Drawn() { Card::one(), root->setSize({40, 40}); }
  static NodePtr box(uint32_t color, const Rect& place) {
    const auto image = make<Image>();
    image->setKeepsSize(true);
    image->setPicture(square(color == kRed ? "red" : "green", color));
    image->setAnchor({0, 0});
    image->setPosition({place.x, place.y});
    image->setSize({place.width, place.height});
    return image;
  }
  // One sign for each spot, from the upper left: red, green, other colours, nothing.
  std::string look() const {
    const Pixels pixels = pictureOf(*root);
    std::string all;
    for (int y = 5; y < 40; y += 10, all += ' ')
      for (int x = 5; x < 40; x += 10) {
        const uint32_t color = pixels.at(x, y);
        all += color == kRed ? 'r' : color == kGreen ? 'g' : color == kClear ? '.' : '?';
      }
    all.pop_back();
    return all;
  }
};

TEST_F(Drawn, MasksShowTheirContentWhereTheStencilSaysSo) {
  const PicturePtr ring = [] {                             // its middle is half transparent
    std::vector<uint32_t> pixels(1600, 0xffffffff);
    for (int y = 10; y < 30; ++y)
      for (int x = 10; x < 30; ++x) pixels[static_cast<size_t>(y * 40 + x)] = 0x40404040;
    for (size_t i = 0; i < 400; ++i) pixels[i] = 0;        // the upper quarter is empty
    return pictures::made("ring", 40, 40, pixels.data());
  }();
  const auto stencil = make<Image>();
  stencil->setPicture(ring);
  stencil->setAnchor({0, 0});
  const auto mask = make<Mask>();
  mask->add(box(kRed, {0, 0, 40, 40}));
  root->add(box(kGreen, {0, 0, 20, 40}));
  root->add(mask);
  root->add(box(kGreen, {30, 0, 10, 10}));                 // after the mask all is as before
  struct {
    float threshold;
    bool inverted;
    const char* look;
  } cases[] = {
      {0, false, "gg.. rrrr rrrr rrrg"}, {0.5f, false, "gg.. rg.r rg.r rrrg"}, {0.5f, true, "rrrr grr. grr. gg.g"},
      {1, false, "rrrr rrrr rrrr rrrg"}, {1, true, "gg.. gg.. gg.. gg.g"},
  };
  for (const auto& [threshold, inverted, expected] : cases) {
    mask->setStencil(stencil, threshold, inverted);
    EXPECT_EQ(look(), expected) << threshold << inverted;
  }
  mask->setStencil(box(kRed, {0, 0, 20, 20}));
  const auto inner = make<Mask>();
  inner->setStencil(box(kRed, {10, 0, 30, 40}), 0, true);
  inner->add(box(kGreen, {0, 0, 40, 40}));
  mask->removeChildren();
  mask->setStencil(box(kRed, {0, 0, 30, 30}));
  mask->add(box(kRed, {0, 0, 40, 40}));
  mask->add(inner);
  EXPECT_EQ(look(), "gg.. grr. grr. grrg");
}

TEST_F(Drawn, PanelsClipAndPicturesTurnGrey) {
  const auto panel = make<Panel>();
  panel->setSize({20, 20});
  panel->setClip(true);
  panel->add(box(kGreen, {-10, 10, 50, 50}));
  root->add(panel);
  EXPECT_EQ(look(), ".... .... gg.. ....");
  greyTree(*root);
  const uint32_t grey = pictureOf(*root).at(5, 25);
  EXPECT_EQ(grey, 0xff969696);
}

TEST_F(Drawn, APictureHasAShadowOrAnEdge) {
  constexpr uint32_t kBlackPixel = 0xff000000, kHalf = 0x80000000;
  const auto image = std::dynamic_pointer_cast<Image>(box(kRed, {10, 10, 20, 20}));
  root->add(image);
  const struct {
    Shade shade;
    uint32_t left, lowerRight;                             // beside the picture
  } cases[] = {{Shade::Outline, kBlackPixel, kClear}, {Shade::Shadow, kClear, kHalf}, {Shade::None, kClear, kClear}};
  for (const auto& [shade, left, lowerRight] : cases) {
    image->setShade(shade);
    const Pixels drawn = pictureOf(*root);
    EXPECT_EQ(drawn.at(9, 20), left);
    EXPECT_NEAR(drawn.at(32, 32) >> 24, lowerRight >> 24, 1);               // the processor rounds otherwise
    EXPECT_EQ(drawn.at(20, 20), kRed);
  }
}

TEST_F(Drawn, WhatIsSmallShowsTheMeanOfItsPixelsAndNothingOfItsNeighbours) {
  std::vector<uint32_t> stripes(33 * 33, 0xffffffff);
  for (size_t i = 0; i < stripes.size(); i += i % 33 == 32 ? 1 : 2) stripes[i] = 0xff000000;
  const PicturePtr around[] = {square("left", kGreen, 33), pictures::made("stripes", 33, 33, stripes.data()), square("odd", kRed, 33),
                               square("right", kGreen, 33)};
  for (const auto& [picture, at] : {std::pair{around[1], 0.f}, {around[2], 20.f}}) {
    const auto image = make<Image>();
    image->setKeepsSize(true);
    image->setPicture(picture);
    image->setAnchor({0, 0});
    image->setPosition({at, 0});
    image->setSize({10, 10});
    root->add(image);
  }
  const Pixels pixels = pictureOf(*root);
  for (int y = 30; y < 40; ++y)
    for (int x = 0; x < 10; ++x) {
      EXPECT_NEAR(pixels.at(x, y) & 0xff, 128, 45) << x << ", " << y;
      EXPECT_EQ(pixels.at(x + 20, y), kRed) << x << ", " << y;
    }
}

TEST_F(Drawn, ANewPictureShowsWhereAnOldOneLayInTheAtlas) {
  const auto image = make<Image>();
  root->add(image);
  Canvas canvas;
  Screen& screen = Card::one().screen;
  screen.intoTarget(40, 40);
  for (const uint32_t color : {kRed, kGreen, kRed}) {
    image->setPicture("");
    pictures::drop("other");
    image->setPicture(square("other", color, 80));
    canvas.clear(1, {40, 40});
    root->paintTree(canvas, {}, {});
    screen.draw(canvas, {40, 40}, 40, 40);
    EXPECT_EQ(screen.read().at(5, 30), color);
  }
}

TEST_F(Drawn, LettersStayWhenTheirPageGrows) {
  root->add(make<Label>("征战", TextStyle{.size = 20}));
  const Pixels before = pictureOf(*root);
  EXPECT_TRUE(std::ranges::any_of(before.rgba, [](uint32_t pixel) { return pixel != kClear; }));
  const int page = atlas().white().page, height = atlas().height(page);
  ASSERT_LT(height, Atlas::kPage);
  std::vector<AtlasSpot> spots;
  while (atlas().height(page) == height) spots.push_back(atlas().add(500, 100, plain(500, 100, kRed).rgba.data(), Atlas::Kind::Letter));
  EXPECT_EQ(pictureOf(*root).rgba, before.rgba);
  for (const AtlasSpot& spot : spots) atlas().remove(spot);
}

TEST_F(Drawn, WhatMovesBelowSomethingSolidWaitsUntilItShows) {
  const NodePtr below = box(kRed, {0, 0, 10, 40});
  const auto cover = make<Panel>();
  cover->setSize({40, 40});
  cover->setGround({0, 255, 0});
  root->add(below), root->add(cover);
  Canvas canvas;
  Screen& screen = Card::one().screen;
  screen.intoTarget(80, 80);
  const auto draws = [&] {
    canvas.clear(2, {40, 40});
    root->paintTree(canvas, {}, {});
    return !screen.draw(canvas, {40, 40}, 80, 80).empty();
  };
  EXPECT_TRUE(draws());
  below->setPosition({20, 0});
  EXPECT_FALSE(draws());
  cover->setPosition({0, 30});
  EXPECT_TRUE(draws());
  EXPECT_EQ(screen.read().at(50, 70), kRed);
  EXPECT_EQ(screen.read().at(10, 70), kClear);
  EXPECT_EQ(screen.read().at(50, 10), kGreen);
}

// Whatever happens to a tree: drawing only what has changed leaves the same picture as drawing all of it.
TEST_F(Drawn, APictureDrawnInPartsHasNoRemains) {
  std::mt19937 dice(11);
  const auto any = [&](int most) { return static_cast<int>(dice() % static_cast<unsigned>(most)); };
  const auto place = [&] { return Point{static_cast<float>(any(7500)) / 10, static_cast<float>(any(13340)) / 10}; };
  int made = 0;
  const auto picture = [&] {                               // often where another one has been, with half transparent pixels around
    std::vector<uint32_t> pixels(static_cast<size_t>(900));
    const int rim = any(16);
    for (int y = 0; y < 30; ++y)
      for (int x = 0; x < 30; ++x)
        pixels[static_cast<size_t>(y * 30 + x)] = std::min({x, y, 29 - x, 29 - y}) >= rim || any(3) ? 0xff000000 | dice() : 0x60404040;
    return pictures::made(fmt::format("remains/{}", made++ % 9), 30, 30, pixels.data());
  };
  const std::function<NodePtr(int)> grow = [&](int depth) {
    NodePtr node;
    if (const int kind = any(depth > 2 ? 3 : 6); kind < 2) {
      const auto image = make<Image>();
      image->setPicture(picture());
      if (any(2)) image->setScale(7);
      node = image;
    } else if (kind == 2) {
      node = make<Label>(any(2) ? "征战" : "a word", TextStyle{.size = static_cast<float>(20 + any(30)), .outlineWidth = 2});
    } else if (kind == 3) {
      const auto mask = make<Mask>();
      const auto stencil = make<Image>();
      stencil->setPicture(picture());
      stencil->setScale(8);
      mask->setStencil(stencil, any(2) ? 0.5f : 1, any(2));
      node = mask;
    } else {
      const auto panel = make<Panel>();
      panel->setClip(any(2));
      panel->setSize({200, 200});
      panel->setGround({90, 120, 30}, any(510));           // every second hides what lies below
      node = panel;
    }
    for (int i = 0; depth < 3 && i < 3; ++i) node->add(grow(depth + 1));
    node->setPosition(depth ? place() * 0.3f : place());
    return node;
  };
  const auto change = [&](Node& node) {
    switch (any(10)) {
      case 0: return node.setRotation(static_cast<float>(any(360)));
      case 1: return node.setScale({static_cast<float>(any(30)) / 10 - 1, static_cast<float>(any(20)) / 10});
      case 2: return node.setOpacity(any(300));
      case 3: return node.setOrder(any(5) - 2);
      case 4: return node.setGrey(any(2));
      case 5: return node.setVisible(any(3));
      case 6: return node.add(grow(2));
      case 7: return node.removeChildren();
      default: return node.setPosition(node.position() + Point{static_cast<float>(any(90)) - 45, static_cast<float>(any(90)) - 45} * 0.3f);
    }
  };
  root->setSize({750, 1334});
  for (int i = 0; i < 12; ++i) root->add(grow(0));
  program.run(root);
  Screen& screen = Card::one().screen;
  Canvas canvas;
  int width = 211, height = 375, inParts = 0;
  for (int step = 0; step < 200; ++step) {
    if (step % 50 == 49) width = 150 + any(200), height = 200 + any(300), program.resize({static_cast<float>(width), static_cast<float>(height)});
    for (int changes = any(4); changes > 0; --changes) {
      Node* node = root->children()[static_cast<size_t>(any(static_cast<int>(root->children().size())))].get();
      while (any(3) && !node->children().empty()) node = node->children()[static_cast<size_t>(any(static_cast<int>(node->children().size())))].get();
      change(*node);
    }
    program.update();
    program.paint(canvas);
    screen.intoTarget(width, height);
    const Rect all{0, 0, static_cast<float>(width), static_cast<float>(height)};
    inParts += screen.draw(canvas, program.fit().visible, width, height) != std::vector{all};
    Canvas bare;                                           // nothing hides anything inside of a mask
    const ScreenFit& fit = program.fit();
    bare.clear(fit.scale, fit.visible);
    bare.beginStencil(1, false);
    bare.rectangle({0, 0, fit.visible.width, fit.visible.height}, kWhite);
    bare.beginContent();
    root->paintTree(bare, Affine{1, 0, 0, 1, fit.offset.x, fit.offset.y}, Tint{});
    bare.at = {};
    bare.tint = {};
    bare.grey = false;
    for (const Rect& bar : fit.bars()) bare.rectangle(bar, kBlack);
    bare.endMask();
    const Pixels parts = screen.read(), whole = screen.shoot(bare, fit.visible, width, height);
    ASSERT_EQ(parts.rgba == whole.rgba, true) << "step " << step;
  }
  EXPECT_GT(inParts, 100);
}

TEST(Canvas, APlaneGoesByWholePixelsHoweverFar) {
  Canvas canvas;
  for (int step = 0; step < 600; ++step) {
    canvas.clear(1, {100, 100});
    Affine here{1, 0, 0, 1, 0.25f + 33.3f * static_cast<float>(step), 0.25f};
    ASSERT_TRUE(canvas.beginPlane(here));
    canvas.rectangle({0, 0, 10, 10}, kWhite);
    canvas.endPlane();
    EXPECT_NEAR(std::remainder(here.tx - 0.25f, 1), 0, 0.01f) << "step " << step;
  }
}

// It shows as it did, so many pixels away, and only what is new there is drawn.
TEST_F(Drawn, APlaneThatMovesHasNoRemains) {
  constexpr std::pair<int, int> kSizes[] = {{300, 534}, {420, 534}, {300, 640}};   // the last with black bars
  std::mt19937 dice(3);
  const auto any = [&](int most) { return static_cast<float>(static_cast<int>(dice() % static_cast<unsigned>(most * 2)) - most); };
  const auto land = make<Plane>(), layer = make<Plane>();  // one on another is part of it
  const auto bar = make<Panel>();
  bar->setSize({700, 200});
  bar->setGround({90, 120, 30}, 120);
  for (int i = 0; i < 150; ++i) {
    const auto image = make<Image>(), content = make<Image>();
    for (const auto& each : {image, content}) each->setPicture(square(i % 2 ? "red" : "green", i % 2 ? kRed : kGreen, 90 + i % 2));
    image->setPosition({any(1500) + 0.3f, any(2000)});
    image->setRotation(i % 3 ? 0 : any(360));
    image->setOpacity(i % 5 ? 255 : 90);
    const auto mask = make<Mask>();
    mask->setStencil(image, 0.5f);
    mask->add(content);
    content->setPosition(image->position() + Point{30, 30});
    (i % 4 ? static_cast<Node&>(*layer) : *land).add(i % 7 ? NodePtr(image) : mask);
  }
  land->add(layer), root->add(land), root->add(bar);
  root->setSize({750, 1334});
  program.setFrame({300, 534});
  program.run(root);
  Screen& screen = Card::one().screen;
  Canvas canvas;
  int fewer = 0;
  for (int step = 0; step < 150; ++step) {
    const auto [width, height] = kSizes[(step + 40) / 50 % 3];   // another one while it is dragged
    if (step % 50 == 10 || step == 0) program.resize({static_cast<float>(width), static_cast<float>(height)});
    screen.intoTarget(width, height);
    if (step % 50 < 15) land->setPosition(land->position() + (step % 20 ? Point{any(40), any(40)} : Point{any(900), any(900)}));
    if (step % 3 == 0) layer->children()[dice() % 100]->setPosition({any(700), any(1300)});
    if (step % 11 == 0) bar->setPosition({any(200), 500});
    program.update();
    program.paint(canvas);
    screen.draw(canvas, program.fit().visible, width, height);
    const int calls = screen.drawCalls();
    const Pixels parts = screen.read(), whole = screen.shoot(canvas, program.fit().visible, width, height);
    ASSERT_EQ(parts.rgba == whole.rgba, true) << "step " << step;
    fewer += calls < screen.drawCalls();
  }
  if (!Card::one().fillers->usesCard) EXPECT_GT(fewer, 100);
}

TEST_F(Drawn, WhatStandsStillBelowAllThatMovesIsDrawnOnce) {
  if (Card::one().fillers->usesCard) GTEST_SKIP() << "a graphics card draws all of it";
  constexpr int kBoxes = 12, kLong = 40;                   // kLong: drawings, after which it is known what stands still
  for (int i = 0; i < kBoxes; ++i) {
    root->add(box(i % 2 ? kRed : kGreen, {static_cast<float>(i), 0, 20, 40}));
    root->children().back()->setOpacity(90);
  }
  Canvas canvas;
  Screen& screen = Card::one().screen;
  screen.intoTarget(40, 40);
  for (const int moving : {11, 7, 2}) {                    // a lower one each time
    int calls = 0;
    for (int step = 0; step < kLong; ++step) {
      root->children()[static_cast<size_t>(moving)]->setPosition({static_cast<float>(step % 9), 0});
      canvas.clear(1, {40, 40});
      root->paintTree(canvas, {}, {});
      screen.draw(canvas, {40, 40}, 40, 40);
      calls = screen.drawCalls();
      const Pixels parts = screen.read();
      ASSERT_EQ(parts.rgba == screen.shoot(canvas, {40, 40}, 40, 40).rgba, true) << "step " << step;
    }
    EXPECT_EQ(calls, kBoxes - moving);
  }
}

// Each colour of each pixel for itself, as pixman has it.
TEST(Stretcher, MixesFourPixelsAndLaysThemOverWhatIsThere) {
  if (!Stretcher::works()) GTEST_SKIP() << "this processor draws otherwise";
  std::mt19937 dice(5);
  Pixels from = plain(60, 50, 0);
  for (uint32_t& pixel : from.rgba)
    if (const uint32_t alpha = std::array<uint32_t, 3>{0, 255, static_cast<uint32_t>(dice() % 256)}[dice() % 3])
      pixel = alpha << 24 | static_cast<uint32_t>(dice() % (alpha + 1)) << 16 | static_cast<uint32_t>(dice() % (alpha + 1));
  const auto product = [](int one, int other) { return ((one * other + 128) * 257) >> 16; };
  for (const auto& [across, down, alpha, width] : {std::tuple{Stretcher::Way{300, 65536}, Stretcher::Way{9000, 30000}, 255, 57},
                                                   {{70000, 21000}, {0, 65536}, 130, 100},
                                                   {{3700000, -90000}, {65536 * 40, -65000}, 255, 39},
                                                   {{65536 * 20 + 512, 66000}, {80000, 70000}, 1, 3}}) {
    constexpr int kHeight = 30;
    Pixels drawn = plain(width + 2, kHeight, 0x80402010), expected = drawn;
    Stretcher stretcher;
    ASSERT_TRUE(stretcher.draw(from, across, down, {alpha, {256, 128, 256, 200}}, width, kHeight, drawn.rgba.data() + 1, drawn.width));
    for (int y = 0; y < kHeight; ++y)
      for (int x = 0; x < width; ++x) {
        const auto u = static_cast<int>(across.at(x)), v = static_cast<int>(down.at(y)), right = u >> 9 & 127, below = v >> 9 & 127;
        const auto inkAt = [&](int shift) {
          const auto part = [&](int dx, int dy) { return static_cast<int>(from.at((u >> 16) + dx, (v >> 16) + dy) >> shift & 255); };
          const int upper = part(0, 0) * (128 - right) + part(1, 0) * right, lower = part(0, 1) * (128 - right) + part(1, 1) * right;
          return product((upper * (128 - below) + lower * below) >> 14, alpha) * std::array{256, 128, 256, 200}[static_cast<size_t>(shift / 8)] >> 8;
        };
        uint32_t& pixel = expected.rgba[static_cast<size_t>(y * expected.width + x + 1)];
        uint32_t mixed = 0;
        for (int shift = 0; shift < 32; shift += 8)
          mixed |= static_cast<uint32_t>(std::min(255, inkAt(shift) + product(static_cast<int>(pixel >> shift & 255), 255 - inkAt(24)))) << shift;
        pixel = mixed;
      }
    EXPECT_EQ(drawn.rgba == expected.rgba, true) << width;
  }
  uint32_t nothing = 0;
  EXPECT_FALSE(Stretcher().draw(from, {-1, 65536}, {0, 65536}, {}, 10, 1, &nothing, 10)) << "beyond the edge";
}

TEST_F(Drawn, InputArrivesInPointsOfTheScene) {            // in a window of 16 x 16 pixels, on a scene of 750 x 1334
  program.setFrame({16, 16});
  std::string heard;
  const auto button = make<Panel>();
  button->setSize({750, 667});                             // the lower half, in the middle of the window
  button->setTouchable(true);
  button->onTouch(
      [&](Phase phase, const Finger& finger) { heard += fmt::format("{} {:.0f},{:.0f} ", static_cast<int>(phase), finger.at.x, finger.at.y); });
  program.run(button);
  const auto mouse = [](Uint32 type, int x, int y) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    if (type == SDL_MOUSEMOTION)
      event.motion.x = x, event.motion.y = y;
    else
      event.button.x = x, event.button.y = y;
    SDL_PushEvent(&event);
  };
  const auto update = [&] { Card::one().window.poll(program), program.update(); };
  mouse(SDL_MOUSEBUTTONDOWN, 8, 12), mouse(SDL_MOUSEMOTION, 9, 12), mouse(SDL_MOUSEBUTTONUP, 9, 12);
  update();
  EXPECT_EQ(heard, "0 375,334 1 458,334 2 458,334 ");
  heard.clear();
  mouse(SDL_MOUSEBUTTONDOWN, 8, 4), mouse(SDL_MOUSEBUTTONUP, 8, 4);   // above it
  update();
  EXPECT_EQ(heard, "");
  bool inactive = false;
  hostEvents().inactive = [&] { inactive = true; };
  mouse(SDL_MOUSEBUTTONDOWN, 8, 12);
  update();
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&event);
  event = {};
  event.type = SDL_FINGERDOWN;
  event.tfinger.fingerId = 1234567890123;
  event.tfinger.x = 0.5f, event.tfinger.y = 0.75f;
  SDL_PushEvent(&event);
  update();
  hostEvents().inactive = {};
  EXPECT_TRUE(inactive);
  EXPECT_EQ(heard, "0 375,334 3 375,334 0 375,334 ");      // the mouse lets go, a finger follows
}
}  // namespace
