// The splash images of the build, one after the other.
#include "engine/action.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/panel.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/platform/platform.h"
#include "game/shell/login_background.h"
#include "game/start/start.h"
#include "game/ui/screen_fit.h"

namespace {

std::vector<const char*> splashes() {
  std::vector<const char*> all;
  const int64_t variant = Platform::callNativeSelfFunc("needShowFlashScreen").whole();
  if (Platform::isFunctionOpen("vorn_flash")) all.push_back(variant == 0 ? "res/flash/flash_oversea.png" : "res/flash/flash_vorn.png");
  if (variant == 1) all.push_back("res/flash/flash_0.jpg");
  return all;
}

NodePtr centred(std::string_view picture) {
  const auto image = make<Image>(picture);
  image->setAnchor({0.5f, 0.5f});
  image->setPosition({WIN_SIZE().width / 2, WIN_SIZE().height / 2});
  return image;
}

void showNext(const std::shared_ptr<std::vector<const char*>>& left, const Fn& then) {
  if (left->empty() || !pictures::exists(left->front())) return session().after(0, then);
  const NodePtr image = centred(left->front());
  left->erase(left->begin());
  director().scene()->add(image);
  image->run(sequence(wait(0.6), fadeOut(0.4), call([left, then] { showNext(left, then); }), removeSelf()));
}

void addBlackGround() {                                    // it stays until the login clears the scene
  const auto ground = make<Panel>();
  const Size screen = director().fit().visible;
  ground->setGround(kBlack);
  ground->setPosition(Point{} - director().fit().offset);
  ground->setSize(screen);
  director().scene()->add(ground);
}

void showAlone(const char* picture) {
  const NodePtr scene = make();
  scene->setSize(WIN_SIZE());
  director().run(scene);
  adaptLoginScene();
  addBlackGround();
  scene->add(centred(picture));
}
const NamedScreen maker{"splash_maker", [] { showAlone("flash/flash_vorn.png"); }},
    oversea{"splash_oversea", [] { showAlone("flash/flash_oversea.png"); }}, motto{"splash_motto", [] { showAlone("flash/flash_0.jpg"); }};

}  // namespace

void playSplash(Fn then) {
  addBlackGround();
  showNext(std::make_shared<std::vector<const char*>>(splashes()), then);
}
