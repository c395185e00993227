#include "game/bars/main_btn_bar.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "game/bars/attack_ticker.h"
#include "game/bars/info_bar.h"
#include "game/bars/main_buttons.h"
#include "game/bars/main_calls.h"
#include "game/config/screen.h"
#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/player/female_hero_operate.h"
#include "game/player/getters.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/effects.h"
#include "game/ui/fly_in.h"
#include "game/ui/guide_hand.h"
#include "game/ui/red_point.h"

namespace {

using namespace EventName;
constexpr float kInFrame = 0.9f;                           // the size of buttons there

struct State {
  Scope& session;
  Widget ui{};
  std::set<std::string_view> owned{"btn_tocity"};          // buttons that the player has
  std::vector<std::string_view> fresh{};                   // those he has not seen yet
  std::map<std::string_view, Fn> landing{};                // those that the tutorial brings, and what follows
  std::vector<ButtonPlace> places{};
  std::optional<AttackTicker> ticker{};
  Runs said{};                                             // the latest message of the chat
  int level = 0;                                           // whose buttons he has
  int64_t wildsKnownUntil = 0;
  bool made = false;                                       // buttons that come from now on are told as new
};
SessionState<State> my;

bool owns(std::string_view button) { return my->owned.contains(button); }

void present(std::string_view name) {                      // a flash, out of which the button comes and beats
  constexpr double kBeat = 0.8;
  const Widget button = my->ui[name];
  if (auto brought = my->landing.extract(name)) return flyIn(my->session, button, std::move(brought.mapped()));
  const auto node = button.node();
  playOnce(my->session, button, "open");
  node->setCascade(false, false);
  node->stopActions();
  node->setOpacity(0);
  const auto appear = [button] { button.fade(255).scale(1.05f); };
  node->run(sequence(wait(1), call(appear), scaleTo(kBeat, {1, 1}), scaleTo(kBeat, {1.05f, 1.05f}), scaleTo(kBeat, {1, 1})));
}

void sizeFrame(size_t buttons) {
  constexpr float kLine = 100;
  const int lines = frameLines(buttons);
  const Widget frame = my->ui["pnl_funcs"];
  frame.size({frame.size().width, kLine * static_cast<float>(lines)});
  for (const int line : {1, 2}) my->ui[fmt::format("line_hrz_{}", line)].show(line < lines);
}

size_t framed() { return static_cast<size_t>(std::ranges::count(my->places, false, &ButtonPlace::inRow)); }

void callToMore() {
  if (!my->ui["pnl_funcs"].shown()) redPoint(my->ui["btn_more"], kCall);
}

void layOut() {
  const size_t before = framed();
  my->places = placeButtons(my->owned);
  for (const MainButton& button : mainButtons()) my->ui[button.name].show(owns(button.name));
  for (const auto& [name, inRow, at] : my->places) {
    const Widget button = my->ui[name], holder = my->ui[inRow ? "main_btns" : "func_btns"];
    if (button.node()->parent() != holder.node().get()) holder.add(button.node());
    button.place(at).scale(inRow ? 1 : kInFrame);
    if (inRow && std::erase(my->fresh, name)) present(name);
  }
  sizeFrame(framed());
  const bool isNew =
      std::ranges::any_of(my->places, [](const ButtonPlace& place) { return !place.inRow && std::ranges::count(my->fresh, place.button) > 0; });
  if (my->made && isNew && framed() > before) callToMore();  // not for one that has made room in the row
}

void refreshInScene() {
  if (!my->ui) return;
  const std::string_view screen = GameUI::getCurUIName();
  my->ui["btn_toworld"].show(screen == "City" && owns("btn_toworld"));
  my->ui["btn_tocity"].show(screen == "MapModNext");
  if (my->ui["btn_toworld"].shown() && std::erase(my->fresh, "btn_toworld")) present("btn_toworld");
  if (const int state = Uinfo::getUState()) my->ui["img_state"].picture(stateLook(state).button);
  layOut();
}

void bring(const char* name, int news) {
  if (!my->owned.insert(name).second || !my->made || news == MainButton::kSilent) return;
  my->fresh.emplace_back(name);
  if (news != MainButton::kGlow) EventCenter::dispatchEvent(FEATURE_UNLOCK, Json::map({{"type", news}}));
}

void flyInAs(const char* name, int news, Fn then) {
  if (!then) then = [] {};
  if (owns(name)) {
    refreshInScene();
    return then();
  }
  my->landing[name] = std::move(then);
  bring(name, news);
  refreshInScene();
}

void tapped(const MainButton& function) {
  const Widget button = my->ui[function.name];
  removeGuideHand(button);
  if (function.seen) redPoint(button, 0);
  if (function.once) Memo(function.once, Keep::Player).set();
  function.tap();
  if (!function.keepsFrame) MainBtnBar::hideFuncs();
}

// How wild the land around the castle is; the server says how long that holds.
void checkWilds() {
  if (getSvcTime() <= my->wildsKnownUntil) return;
  ask(my->session, Request("checkWildArroundCastle").wait(Wait::Box).tell(Tell::Silent),
      [](const Reply& reply) { my->wildsKnownUntil = reply.el(2)["ts"].whole(); });
}

void switchTo(const char* screen, const Widget& button) {
  removeGuideHand(button);
  highlight(button, ButtonEffect::CIRCLE_YELLOW, false);
  GameUI::fadeTo(screen);
  MainBtnBar::hideFuncs();
}

// The frame hides the tasks and the chat: it makes room for them at a touch of the map, which works there as well.
void foldAtTouchBeside(const Widget& frame) {
  TouchListener beside;
  beside.began = [frame, bar = my->ui](const Finger& finger) {
    if (frame.shown() && !frame.node()->covers(finger.at) && !bar.node()->covers(finger.at)) MainBtnBar::hideFuncs();
    return false;
  };
  frame.node()->listen(std::move(beside));
}

void wireTaps() {
  const Widget& ui = my->ui;
  for (const MainButton& button : mainButtons()) ui[button.name].onTap([&button] { tapped(button); });
  ui["btn_toworld"].onTap([button = ui["btn_toworld"]] {
    switchTo("MapModNext", button);
    checkWilds();
  });
  ui["btn_tocity"].onTap([button = ui["btn_tocity"]] {
    DialogManager.closeAllDialog();
    switchTo("City", button);
  });
  ui["btn_more"].onTap([frame = ui["pnl_funcs"]] {
    if (frame.shown())
      MainBtnBar::hideFuncs();
    else
      MainBtnBar::showFuncs();
  });
  foldAtTouchBeside(ui["pnl_funcs"]);
  closeAtEscape([frame = ui["pnl_funcs"]] {
    if (!frame.node()->shownInScene()) return false;
    MainBtnBar::hideFuncs();
    return true;
  });
  for (const char* chat : {"btn_chat", "pnl_words"}) ui[chat].onTap([] { openDialog("ChatUI"); });
}

void showTalk() {
  const Widget chat = my->ui["pnl_chat"];
  if (chat.shown()) return;
  chat.show();
  if (!my->made) return;
  chat.fade(0);                                            // it pushes up what lies above, and blinks
  const auto grow = [](Node& node, double height) { node.setSize({node.size().width, static_cast<float>(height)}); };
  chat.node()->run(sequence(tween(1, 0, chat.size().height, grow), fadeTo(1, 255), fadeTo(1, 0), fadeTo(1, 255)));
}

void listen() {
  Scope& session = my->session;
  session.on(PLAYER_LV_UP, [](const Json& change) { MainBtnBar::updateOnLevel(change["lv"].as<int>()); });
  session.on({GAMEUI_SWITCH, WORLD_MAP_STEP_UPDATE, BUILDING_FINISH, BUILDING_INFO_UPDATED, BUILDING_UNLOCK, GET_FEMALE_HERO_PIECE, HERO_CHANGED},
             [](const Json&) { MainBtnBar::updateOnLevel(); });
  session.on(INFO_CHANGED, [knowsLadies = static_cast<bool>(Uinfo::getInfoFromLocal(InfoType::FEMALE_HERO))](const Json& kind) mutable {
    if (kind.text() != InfoType::FEMALE_HERO.name || std::exchange(knowsLadies, true)) return;
    my->made = false;                                      // on a slow line they are told late, but their button is no news
    MainBtnBar::updateOnLevel();
    my->made = true;
  });
  session.on(LOADING_ENTRY_CITY, [](const Json&) { UinfoInterface::getSysStagingData(); });   // where he sees what he gets
  session.on({PROCESS_ACTIVE, NEW_SYS_MAIL}, [](const Json&) {
    EventCenter::dispatchEvent(MAIL_REFRESH);
    UinfoInterface::getSysStagingData();
  });
}

void create() {
  my->ui = GameUI::makeBar("MainBtnBar", ZORDER::MAIN_BTN, {"City", "MapModNext"});
  my->ticker.emplace(my->session, my->ui["pnl_def_info"]);
  wireTaps();
  if (guideDone(Guide::World)) my->owned.insert("btn_toworld");
  MainBtnBar::updateOnLevel();
  showCalls();
  listen();
  my->made = true;
}
const Loads loads{Loads::INFO_BAR, create};

void showSample() {
  const NodePtr scene = make();
  scene->setSize(WIN_SIZE());
  director().run(scene);
  DialogList::open("City", Args(DialogList::spec("City")->sample));
  getterOf(InfoType::PLAYER)->take(Json::parse(R"([1, {"ulevel": 80, "ustate": 1}])"), {});
  getterOf(InfoType::MISSION_STATE)->take(Json::array({1, 1}), 135);
  create();
  MainBtnBar::setBriefChat(
      runs("【蜀】|[楚临渊]：|明日辰时，会师[210,86]，一同出兵如何？", {STATE_CLR_DARK[2], Colors::GOLD, {226, 204, 150}}, {}, 22));
  const Json attack = Json::map({{"atk_uname", "一剑霜寒十四州"}, {"atk_castle_id", 1212334}, {"end_ts", getSvcTime() + 903605}});
  MainBtnBar::updDefInfo(Json::array({attack}), "group");
}
const NamedScreen sample{"MainBtnBar", showSample, 5};
const NamedScreen withFrame{"MainBtnBar_open", [] {
                              showSample();
                              MainBtnBar::showFuncs();
                            }};

}  // namespace

void MainBtnBar::updateOnLevel(int level) {
  constexpr int kTalk = 5;
  if (!my->ui) return;
  if (level == 0) level = Uinfo::getPlayerLv();
  if (level >= kTalk) showTalk();
  std::vector<const MainButton*> coming;
  for (const MainButton& button : mainButtons())
    if (!owns(button.name) && button.comes(my->level, level)) coming.push_back(&button);
  my->level = std::max(my->level, level);
  std::ranges::stable_sort(coming, {}, &MainButton::level);
  for (const MainButton* button : coming) bring(button->name, button->news);
  refreshInScene();
  for (const MainButton* button : coming)
    if (button->once && !Memo(button->once, Keep::Player).flag()) callTo(button->name);
  if (owns("btn_female") && FemaleHeroOperate::getCloseInteractionStatusOfAll()) callTo("btn_female");
  if (owns("btn_topve")) PlayerInfoBar::showTili(true);
}

void MainBtnBar::openWorld(Fn then) {
  const bool isNew = !owns("btn_toworld");
  flyInAs("btn_toworld", FeatureType::WORLD, std::move(then));
  if (isNew) highlight(my->ui["btn_toworld"], ButtonEffect::CIRCLE_YELLOW);
}
void MainBtnBar::openPve(Fn then) { flyInAs("btn_topve", FeatureType::ZONE, std::move(then)); }

bool MainBtnBar::checkFuncOpen(std::string_view function) {
  constexpr std::pair<std::string_view, std::string_view> kButtons[] = {
      {"city", "btn_tocity"}, {"female", "btn_female"}, {"nation", "btn_nation"}, {"pve", "btn_topve"}, {"world", "btn_toworld"}};
  return std::ranges::any_of(kButtons, [&](const auto& entry) { return entry.first == function && owns(entry.second); });
}

void MainBtnBar::showFuncs() {
  constexpr double kApart = 0.08, kSeconds = 0.18;
  my->ui["pnl_info_list"].hide();
  for (const char* part : {"pnl_funcs", "bg_select_r"}) my->ui[part].show();
  redPoint(my->ui["btn_more"], 0);
  double delay = 0;
  for (const auto& [name, inRow, at] : my->places) {
    if (inRow) continue;
    const Widget button = my->ui[name];
    const auto node = button.node();
    node->stopActions();
    node->setCascade(true, false);
    button.fade(0).place(at + Point{0, node->size().height / 10});
    node->run(sequence(wait(delay), fadeTo(kSeconds, 255)));
    node->run(sequence(wait(delay), moveTo(kSeconds, at)));
    if (std::erase(my->fresh, name)) playOnce(my->session, button, "open");
    delay += kApart;
  }
}
void MainBtnBar::hideFuncs() {
  my->ui["pnl_info_list"].show();
  for (const char* part : {"pnl_funcs", "bg_select_r"}) my->ui[part].hide();
}

void MainBtnBar::callTo(std::string_view name) {
  redPoint(my->ui[name], kCall);
  if (std::ranges::any_of(my->places, [&](const ButtonPlace& place) { return place.button == name && !place.inRow; })) callToMore();
}

Widget MainBtnBar::button(std::string_view name) { return my->ui[name]; }
void MainBtnBar::addGuideHand(const Widget& button) {      // above it: some stand at the edge of the screen
  constexpr float kAbove = 30;
  const Size size = button.size();
  showGuideHand(button, Hand::Down, false, Point{size.width / 2, size.height + kAbove});
}
Widget MainBtnBar::getTaskInfoBar() { return my->ui["pnl_task_info"]; }

void MainBtnBar::setBriefChat(const Runs& line) {
  if (line.empty()) return;
  my->ui["pnl_words"].show();
  const Widget panel = my->ui["pnl_brief"];
  write(panel, oneLine(line, panel.size().width), kLeft);
  my->said = line;
  EventCenter::dispatchEvent(EventName::BRIEF_CHAT);
}
const Runs& MainBtnBar::briefChat() { return my->said; }
void MainBtnBar::updDefInfo(const Json& attacks, std::string_view source) {
  if (my->ticker) my->ticker->update(attacks, source);
}
