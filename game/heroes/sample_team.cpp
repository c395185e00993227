// The line-up with made-up heroes: shows the look of the theme until the real dialog opens.
#include "engine/action.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/loading_bar.h"

namespace {

// The top of the scale for every bar, and where a tap on the fill button runs to: 7808 soldiers
// stand at 7808 * 100 / 12800 = 61 percent.
constexpr int kMost = 12800;

struct Sample {
  int id;
  const char* name;
  int quality, level, soldiers;
  const char* troop;
  bool away;
};
constexpr Sample kHeroes[] = {
    {2000001, "林破云", 4, 92, 11776, "riders", false},
    {2000304, "顾长风", 6, 88, 7808, "archers", true},
    {2000027, "韩铁山", 2, 80, 12800, "foot", false},
};

// Casts to a reference, so a node of another type throws std::bad_cast here instead of giving a
// null pointer to check. The layout must hold each named part as the type asked for.
template <class T> T& part(Node& root, std::string_view name) { return dynamic_cast<T&>(*root.find(name)); }

void setText(Node& root, std::string_view name, std::string_view text) { part<Label>(root, name).setText(text); }

// Serves both the first drawing and every step of the run after a tap. Bar, count and button are
// set together, so they change their look in the same step, once the count reaches 12800.
void drawSoldiers(Node& card, double soldiers) {
  auto& bar = part<LoadingBar>(card, "soldiers");
  const bool full = soldiers >= kMost;
  bar.setPercent(soldiers * 100 / kMost);
  layouts::setStyle(bar, full ? "bar-green" : "bar-gold");
  setText(bar, "count", fmt::format("{:.0f} / {}", soldiers, kMost));
  auto& button = part<Button>(card, "btn_fill");
  button.setTitle(full ? "详情" : "补兵");
  layouts::setStyle(button, full ? "button-blue" : "button-gold");
}

void drawHero(Node& card, const Sample& hero) {
  part<Image>(card, "face").setPicture(fmt::format("hero3/{}.jpg", hero.id));
  part<Image>(card, "qua").setPicture(fmt::format("look/portrait-{}.png", hero.quality));
  part<Image>(card, "seal").setPicture(fmt::format("look/seal-{}.png", hero.troop));
  setText(card, "loyalty", "忠诚 98");
  setText(card, "level", fmt::format("Lv.{}", hero.level));
  setText(card, "name", hero.name);
  layouts::setStyle(part<Label>(card, "name"), fmt::format("name-{}", hero.quality));
  setText(card, "attack", "3,420");
  setText(card, "defence", "2,915");
  setText(card, "command", "1,180");
  auto& duty = part<Button>(card, "duty");
  duty.setTitle(hero.away ? "出征中" : "在城");
  layouts::setStyle(duty, hero.away ? "tag-red" : "tag-green");
  drawSoldiers(card, hero.soldiers);
  // The start is copied from the sample and the count reached is kept nowhere, so each tap runs
  // again from the sample's number: the second hero goes from 7808 to 12800 every time. The third
  // starts at 12800 and just stays full.
  part<Button>(card, "btn_fill").onTap([&card, from = hero.soldiers] {
    card.run(tween(0.5, from, kMost, [](Node& node, double soldiers) { drawSoldiers(node, soldiers); }, ease::cubicOut));
  });
}

NodePtr makeTeam() {
  const NodePtr root = layouts::make("hero_team");
  root->setSize(director().fit().scene);
  setText(part<Node>(*root, "gold"), "count", "12,480");
  const char* const troops[][2] = {{"foot", "36.2万"}, {"archers", "18.9万"}, {"riders", "9.4万"}};
  for (const auto& [troop, count] : troops) setText(part<Node>(*root, troop), "count", count);
  // The layout counts its cards from 1 and the array from 0, so hero_1 gets kHeroes[0].
  for (int i = 1; i <= 3; ++i) drawHero(part<Node>(*root, fmt::format("hero_{}", i)), kHeroes[i - 1]);

  constexpr struct {
    int id, quality, count;
  } kItems[] = {{3, 0, 50}, {2019, 2, 1}, {700, 6, 3}, {6005, 4, 2}, {22001, 5, 9}};
  for (int i = 1; const auto& item : kItems) {
    // Counts on inside the name, so the five items fill item_1 to item_5.
    Node& cell = part<Node>(*root, fmt::format("item_{}", i++));
    part<Image>(cell, "icon").setPicture(fmt::format("item/{}.jpg", item.id));
    part<Image>(cell, "qua").setPicture(fmt::format("look/frame-{}.png", item.quality));
    setText(cell, "count", fmt::format("x{}", item.count));
  }
  auto& refill = part<Button>(*root, "btn_auto");
  // The switch lives in the handler itself, which is why the lambda is mutable. It starts as on,
  // so the first tap turns it off.
  refill.onTap([&refill, on = true]() mutable {
    on = !on;
    refill.setTitle(on ? "自动补兵(已开启)" : "自动补兵(已关闭)");
  });
  return root;
}

// A frame that is wider or higher than the scene shows the wood around it.
NodePtr makeScene() {
  const ScreenFit& fit = director().fit();
  const NodePtr scene = make(), team = makeTeam();
  scene->setSize(fit.scene);
  const auto wood = make<Image>("look/wood.png");
  wood->setSize(fit.visible);
  wood->setSlot({Side::Middle, Side::Middle});
  // Goes in before the team, so that it lies beneath it.
  scene->add(wood);
  dynamic_cast<Image&>(*team).setPicture("");
  scene->add(team);
  return scene;
}

// The scene is built when the screen is asked for, not when this object is set up at the start of
// the program.
const NamedScreen screen{"dialog", [] { director().run(makeScene()); }};

}  // namespace
