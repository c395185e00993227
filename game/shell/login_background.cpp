#include "game/shell/login_background.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/host/audio.h"
#include "engine/named_screen.h"
#include "engine/ui/image.h"
#include "game/config/screen.h"
#include "game/ui/screen_fit.h"

namespace {

std::weak_ptr<Node> shown;

// In the middle of the scene, and as large as the screen needs it: very tall ones show more than the scene.
NodePtr coverScreen(std::string_view picture) {
  const auto image = make<Image>(picture);
  const Size screen = director().fit().visible, scene = WIN_SIZE(), own = image->size();
  image->setAnchor({0.5f, 0.5f});
  image->setPosition({scene.width / 2, scene.height / 2});
  image->setScale(std::max({1.f, screen.height / own.height}));
  return image;
}

AnimationPtr play(const NodePtr& on, const char* name, Point at) {
  const AnimationPtr moves = Animation::of(name);
  moves->setPosition(at);
  moves->play();
  on->add(moves);
  return moves;
}

void fly(const AnimationPtr& cranes, float width) {        // out of the picture, and in again above the spears
  constexpr float kSpeed = 16, kBeyond = 140, kHeight = 950, kClimb = 15;
  const float way = width + 2 * kBeyond, left = width + kBeyond - cranes->position().x;
  cranes->run(sequence(moveBy(left / kSpeed, {left, kClimb * left / way}),
                       forever(sequence(place({-kBeyond, kHeight}), moveBy(way / kSpeed, {way, kClimb})))));
}

// What lives in our own picture; another one, which a patch has brought, stands still.
void enliven(const NodePtr& scene) {
  const Size own = scene->size();
  for (const char* moves : {"login_sky", "login_banners", "login_army", "login_capes", "login_generals"})
    play(scene, moves, {own.width / 2, own.height / 2});
  fly(play(scene, "login_cranes", {590, 872}), own.width);
}

}  // namespace

void LoginBackground::playLoop(const Widget& parent) {
  clear();
  const NodePtr all = make();
  all->setName("login_background");
  all->setSize(WIN_SIZE());
  const bool patched = pictures::exists("flash/login/background.png");
  const NodePtr scene = coverScreen(patched ? "flash/login/background.png" : "flash/login/background.jpg");
  if (!patched) enliven(scene);
  all->add(scene);
  play(all, "login_petals", {WIN_SIZE().width / 2, WIN_SIZE().height / 2});
  const auto title = make<Image>("flash/login/title.png");
  title->setAnchor({0.5f, 0.5f});
  title->setPosition({WIN_SIZE().width / 2, WIN_SIZE().height * 0.74f});
  play(title, "login_title", {title->size().width / 2, title->size().height / 2});
  all->add(title);
  parent.add(all);
  shown = all;
}

void LoginBackground::playStart(Fn opened) {
  playLoop(Widget(director().scene()));
  opened();
}

void LoginBackground::playBgMusic() {
  if (store().get("music") != "false") Audio::playMusic("res/sound/bg_login.mp3");
}

void LoginBackground::clear() {
  if (const NodePtr old = shown.lock()) old->remove();
}

void LoginBackground::showAlone() {
  const NodePtr scene = make();
  scene->setSize(WIN_SIZE());
  director().run(scene);
  adaptLoginScene();
  playLoop(Widget(scene));
}

static const NamedScreen screen{"login_background", LoginBackground::showAlone};
