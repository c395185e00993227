// Orders to try what the kit has: "look btn_yes shadow", "try guide", "sound harvest_wood".
#include "engine/action.h"
#include "engine/director.h"
#include "engine/ui/image.h"
#include "engine/ui/rich_text.h"
#include "game/chat/chat.h"
#include "game/city/city.h"
#include "game/config/screen.h"
#include "game/core/dice.h"
#include "game/core/session.h"
#include "game/items/info_tip.h"
#include "game/march/battle_alert.h"
#include "game/platform/config.h"
#include "game/shell/console_order.h"
#include "game/tasks/guide.h"
#include "game/tools/debug_button.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/message_manager.h"
#include "game/ui/question.h"
#include "game/ui/screen_shot.h"
#include "game/ui/touch.h"
#include "game/world/world.h"

namespace {

struct Trial {
  const char* name;
  void (*run)(const Widget&);
};

template <size_t Count> void choose(const Trial (&trials)[Count], const std::string& name, const Widget& widget) {
  const auto found = std::ranges::find(trials, name, &Trial::name);
  if (found != std::end(trials)) return found->run(widget);
  std::string all;
  for (const Trial& trial : trials) all += std::string(" ") + trial.name;
  refuseOrder("可用的有：{1}", all);
}

// ---- On a part of the screen

void say(const std::string& text) { tell(Tell::Toast, {RTE(text)}); }
std::vector<Widget> partsOf(const Widget& widget) {
  std::vector<Widget> all;
  for (const NodePtr& part : widget.node()->inside().children()) all.emplace_back(part);
  return all;
}

const Trial kLooks[] = {
    {"shadow", [](const Widget& part) { part.as<Image>()->setShade(Shade::Shadow); }},
    {"outLiner", [](const Widget& part) { part.as<Image>()->setShade(Shade::Outline); }},
    {"normal", [](const Widget& part) { part.as<Image>()->setShade(Shade::None); }},
    {"title", addBtnTxtMbBlack},
    {"green", [](const Widget& part) { highlight(part, ButtonEffect::CIRCLE_GREEN); }},
    {"forward", [](const Widget& part) { highlight(part, ButtonEffect::RECT4); }},
    {"upAndDown", [](const Widget& part) { part.node()->run(Actions::upAndDown(3)); }},
    {"flashIn", [](const Widget& part) { part.node()->run(Actions::flashIn(200, 0.5)); }},
    {"jumpIn", [](const Widget& part) { Actions::Dialog_JumpIntoScreen(session(), part); }},
    {"jump", [](const Widget& part) { Actions::listJumpItem2(partsOf(part)); }},
    {"stack", [](const Widget& part) { Actions::listJumpItem(part, std::vector<Point>(partsOf(part).size())); }},
    {"count", [](const Widget& part) { onCount(part, 0.5, [](int count) { say(std::to_string(count)); }); }},
    {"hold", [](const Widget& part) { onTapOrHold(part, [] { say("tap"); }, [] { say("hold"); }); }},
    {"tips",
     [](const Widget& part) { InfoTip2::showTip_RTE({runs("1", {Colors::WHITE}), runs("2", {Colors::WHITE}), runs("3", {Colors::WHITE})}, part); }},
    {"type", [](const Widget& part) { part.as<RichText>()->type(); }},
    {"columns", [](const Widget& part) { part.as<RichText>()->setDownwards(true); }}};

// ---- On a whole screen

void zoom(const char* text, float by) {
  const Widget map = City::map();
  const float before = map.node()->scale().x, scale = std::max(0.1f, std::round((before + by) * 10) / 10);
  const Point centre = (Point{WIN_SIZE().width / 2, WIN_SIZE().height / 2} - map.place()) * (1 / before);
  map.scale(scale);
  City::gotoPosition(centre, {}, 0);
  tell(Tell::Toast, runs(text, {}, {fmt::format("{:.1f}", scale)}));
}

Widget put(const char* name, const NodePtr& made) {        // into the middle of the scene, in place of the one before; until a tap on it
  const Widget scene(director().scene());
  if (const NodePtr before = scene.node()->child(name)) before->remove();
  made->setName(name);
  made->setOrder(ZORDER::MESSAGE);
  made->setSlot({.x = Side::Middle, .y = Side::Middle});
  scene.add(made);
  const Widget shown(made);
  return shown.onTap([shown] { shown.node()->run(removeSelf()); });
}

void showQrCode() {                                        // the second time it is saved as a picture
  constexpr float kSize = 200;
  if (const Widget shown(director().scene()->child("qr")); shown) return void(shotWithClean(shown, "MyCurScene.png"));
  const auto image = make<Image>();
  image->setKeepsSize(true);
  image->setSize({kSize, kSize});
  drawQrCode(put("qr", image), Config::getMainServer());
}

const Trial kTrials[] = {{"guide", [](const Widget&) { playGuide("1|1;4|22|22;5|1;1|2;5|2"); }},
                         {"zoom",
                          [](const Widget&) {
                            createButton({120, 500}, "+", [] { zoom("放大: {1}", 0.1f); });
                            createButton({120, 430}, "-", [] { zoom("缩小: {1}", -0.1f); });
                          }},
                         {"map", [](const Widget&) { createButton({100, 400}, "updateWithClean", [] { World::jump(Spot::capital()); }); }},
                         {"alert", [](const Widget&) { BattleAlert::show(); }},
                         {"message",
                          [](const Widget&) {
                            const int number = roll(1, 100);
                            tell(Tell::Toast,
                                 number % 2 == 0 ? Runs{RTE(std::to_string(number))} : Runs{RTE(std::to_string(number)), RTE("!", 25, Colors::GOLD)});
                          }},
                         {"qr", [](const Widget&) { showQrCode(); }},
                         {"letters", [](const Widget&) { put("letters", createBlendLabel("Kelvora", "look/window-dark.png", 120)); }},
                         {"question",
                          [](const Widget&) {
                            const auto answer = [](const char* text) { return [text] { say(text); }; };
                            yesnook(session(), {.text = {RTE("?")}, .yes = "1", .no = "2", .ok = "3"}, answer("1"), answer("2"), answer("3"));
                          }},
                         {"inform", [](const Widget&) { inform(session(), {RTE("!")}); }},
                         {"notices", [](const Widget&) { Chat::playSystemBroadcast(); }},
                         {"nonotices", [](const Widget&) { Chat::stopSystemBroadcast(); }}};

const ConsoleOrder entries[] = {{"look", "PART NAME",
                                 [](const std::string& part, const std::string& name, const Print&) {
                                   const NodePtr node = topmost(*director().scene(), part);
                                   if (!node) refuseOrder("没有控件叫{1}", part);
                                   choose(kLooks, name, Widget(node));
                                 }},
                                {"try", "NAME", [](const std::string& name, const std::string&, const Print&) { choose(kTrials, name, {}); }},
                                {"sound", "NAME", [](const std::string& name, const std::string&, const Print&) {
                                   const SoundType sound = SoundPlayer::find(name);
                                   if (sound == SoundType::NONE) refuseOrder("没有声音叫{1}", name);
                                   SoundPlayer::play(sound);
                                 }}};

}  // namespace
