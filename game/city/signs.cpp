#include "game/city/signs.h"

#include "engine/ui/layout.h"
#include "game/city/building_manager.h"
#include "game/city/city.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"

namespace {

std::string bubbleAt(int pos) { return fmt::format("bubble_new_{}", pos); }
std::string hintAt(int pos) { return fmt::format("custom_tip_{}", pos); }

Widget childOf(const Widget& parent, std::string_view name) {
  const NodePtr node = parent.node();
  return Widget(node ? node->child(name) : nullptr);
}
Widget layer() { return childOf(City::map(), "building_bubble"); }
Widget signAt(const std::string& name) { return childOf(layer(), name); }

// Over what stands there; inert where nothing does.
Widget put(int pos, const char* layout, const std::string& name, float aboveRoof) {
  const Widget item = BuildingManager::itemAt(pos);
  if (!item || !layer()) return {};
  const Size look = item[BuildingManager::isResourceFiled(pos) ? "img_field" : "img_building"].size();
  const NodePtr sign = layouts::make(layout);
  sign->setName(name);
  sign->setPosition(layer().node()->toLocal(item.node()->toWorld({})) + Point{0, look.height / 2 + aboveRoof});
  layer().add(sign);
  return Widget(sign);
}

void showHint(int building, const std::optional<Hint>& wish) {
  constexpr float kAboveRoof = -3;
  Widget sign = signAt(hintAt(building));
  if (!wish) {
    pulse(sign, false);
    return void(sign.show(false));
  }
  if (!sign) sign = put(building, "city_hint", hintAt(building), kAboveRoof);
  if (!sign) return;
  sign["text"].text(wish->text);
  sign.show().onTap([building, tap = wish->tap] {
    showHint(building, {});
    if (tap) tap();
  });
  pulse(sign);
}

}  // namespace

void BuildingManager::add_BuildingBubble(int pos, std::string_view picture, Fn tap, bool glows) {
  constexpr float kAboveRoof = -14, kHover = 5;
  constexpr double kLeg = 0.433;
  if (signAt(bubbleAt(pos))) return;
  const Widget bubble = put(pos, "city_bubble", bubbleAt(pos), kAboveRoof);
  if (!bubble) return;
  bubble["img_icon"].picture(picture);
  bubble.onTap(tap ? std::move(tap) : [pos] { remove_BuildingBubble(pos); });
  highlight(bubble, ButtonEffect::CIRCLE, glows);
  bubble.node()->run(Actions::upAndDown2(kLeg, kHover));
}
void BuildingManager::remove_BuildingBubble(int pos) {
  if (const Widget bubble = signAt(bubbleAt(pos))) bubble.remove();
}

bool hasSign(int building) { return signAt(bubbleAt(building)) || signAt(hintAt(building)).shown(); }

void hint(Scope& scope, int building, std::function<std::optional<Hint>()> decide) {
  scope.every(1, [building, decide = std::move(decide)] {
    const bool stands = BuildingManager::itemAt(building).shown();       // else a task opens it later
    showHint(building, stands ? decide() : std::nullopt);
  });
}
