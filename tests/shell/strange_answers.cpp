// Numbers, texts and gaps that no server should send: whatever the screens make of them, the client lives on.
#include <random>

#include "game/core/dice.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/net/connect_manager.h"
#include "game/net/frame.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

// What pushes carry: records as they are, words as texts.
constexpr std::pair<int, const char*> kPushes[] = {
    {2, R"([[{"tid": 10101, "ttype": 1, "status": 2, "need": "1|2|3", "progress": 5, "reward": "1|500"}]])"},
    {3, R"({"mid": 7, "type": 1, "title": "x", "content": "{}", "ts": 1700000000, "uname": "x", "gift": [{"itemid": 1, "count": 5}]})"},
    {4, R"({"1": 5, "2": 3})"},
    {7, R"([1, {"group": [{"gid": 5, "atk_castle_id": 1262264, "atk_uname": "x", "begin_ts": 1700000000, "end_ts": 1700000100, "type": 1}]}, 1,
         [{"group": [{"gid": 5, "heros": [{"hid": 1000201, "num": 5}], "from": 1250260, "to": 1250262, "end_ts": 1700000100}]}]])"},
    {8, "1"},
    {14, R"("5,5,5,5,5")"},
    {19, "1250260"},
    {23, "1000201"},
    {25, "1"},
    {30, R"({"endts": 1700000900, "free": 1})"},
    {31, R"({"open": 1, "season": 4, "night": 1})"},
    {32, R"({"1": {"1": [500, 1700009000]}})"},
    {33, R"([{"type": 1, "int_value": 5000, "end_ts": 1700009000, "buffid": 3}])"},
    {41, R"([{"building_pos": 17, "building_type": 17}, {"building_pos": 301, "building_type": 3}])"},
    {45, R"({"mid": 5, "get": [{"itemid": 1001, "count": 5}], "dropFreeAcc": 1})"},
    {48, R"({"reward": "1|500", "max_type": 2})"},
    {49, R"("12000,900,30,4,7")"},
    {52, R"([{"itemid": 1001, "count": 5}, {"itemid": 5, "count": 7}])"},
    {54, "1"},
    {57, "1"},
    {81, R"({"hours": 3, "next": 1700009000, "type": 1})"},
    {90, R"("1000201,500|1000202,500")"},
    {201, R"({"gid": 7, "uid": 5, "from": 1250260, "to": 1250262, "begin_ts": 1699999900, "end_ts": 1700000100, "state": 2, "uname": "x"})"},
    {511, R"({"info": [{"scid": 11, "step": 16, "next_step_ts": 1700090000}]})"},
    {521, R"("1250270,6,2")"},
    {601, R"({"num": 1, "list": [{"itemid": 11000, "count": 3}]})"}};

class StrangeAnswers : public Stage, public testing::WithParamInterface<int> {
 protected:
  StrangeAnswers() { ::dice().seed(static_cast<unsigned>(GetParam())); }
  size_t dice(size_t sides) { return random() % sides; }
  Json strange() {
    constexpr int64_t kMost = std::numeric_limits<int64_t>::max(), kLeast = std::numeric_limits<int64_t>::min();
    const Json values[] = {kMost, kLeast, -1, 0, 9, 101, 987'654, 2'147'483'647, 1e300, "x", "\xff{1}|-5,#3", {}, Json::array({1, 2})};
    return values[dice(std::size(values))];
  }
  void spoil(Json& value, size_t oneOf) {
    if (value.kind() < Json::Kind::List) {
      if (dice(oneOf) == 0) value = strange();
      return;
    }
    for (const std::string& field : value.fields()) {
      Json each = value[field];
      spoil(each, oneOf);
      value.set(field, each);
    }
  }
  void tapAround(int times) {
    for (int i = 0; i < times; ++i) {
      running.touches.press(1, {static_cast<float>(dice(750)), static_cast<float>(dice(1334))});
      running.touches.lift(1);
      pass(0.1);
    }
  }
  void changeAnswers(size_t oneOf) {
    server.change([this, oneOf](Json& reply) {
      const Json status = reply.el(1);
      spoil(reply, oneOf);
      reply.set("1", status);                              // most screens look no further else
    });
  }
  void push() {
    const auto& [tag, text] = kPushes[dice(std::size(kPushes))];
    Json payload = Json::parse(text);
    spoil(payload, 5);
    server.push(tag, payload.kind() >= Json::Kind::List ? Json(payload.write()) : payload);
  }
  void openAny() {
    const std::vector<std::string> names = DialogList::names();
    const std::string& name = names[dice(names.size())];
    DialogList::open(name, Args(DialogList::spec(name)->sample));
  }
  void tapAnyButton() {                                    // mostly one of those that lie on top
    constexpr size_t kAbove = 12;
    std::vector<NodePtr> buttons;
    collect(running.scene(), buttons);
    while (!buttons.empty()) {
      const auto any = buttons.end() - 1 - static_cast<ptrdiff_t>(dice(std::min(kAbove, buttons.size())));
      const NodePtr button = *any;
      buttons.erase(any);
      if (outOfReach(*button).empty()) return tap(Widget(button));
    }
  }
  static void collect(const NodePtr& node, std::vector<NodePtr>& buttons) {
    if (!node->visible()) return;
    if (node->name().starts_with("btn") || node->name().starts_with("cell")) buttons.push_back(node);
    for (const NodePtr& child : node->inside().children()) collect(child, buttons);
  }
  void comeBack() {                                        // by another line, and then the server is sane
    server.change({});
    for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Main}) hostOf(host).doCleanup();
    renewSession();
    logIn("rich");
    load();
    pass(6);
  }
  std::mt19937 random{static_cast<unsigned>(GetParam())};
};

TEST_P(StrangeAnswers, EndNothing) {
  changeAnswers(std::array{3, 10, 40, 200}[dice(4)]);
  load();
  pass(6);
  tapAround(30);
  for (const std::string& name : DialogList::names()) {
    SCOPED_TRACE(name);
    DialogList::open(name, Args(DialogList::spec(name)->sample));
    tapAround(3);
    if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
  }
  for (int tag = 1; tag < 300; ++tag) {
    Json payload = dice(2) ? Json("1,2,3") : Json::array({Json::map({{"uid", 1}, {"type", 2}}), 3});
    spoil(payload, 3);
    server.push(tag, payload);
    pass(kUpdate);
  }
  takeErrors();
}

// All at once: fingers in open dialogs, strange answers and pushes, answers that come twice, lost lines.
TEST_P(StrangeAnswers, LetHimPlayOn) {
  constexpr int kSteps = 250;
  load();
  pass(6);
  changeAnswers(20);
  for (int step = 0; step < kSteps; ++step) {
    switch (dice(10)) {
      case 0: openAny(); break;
      case 1: push(); break;
      case 2: server.send(server.asked().back().index, ProtocolReceive::GAME, R"([1, "1|500", 5])"); break;
      case 3: tapAround(1); break;
      case 4:
        if (dice(8) == 0) GameUI::switchUI(dice(2) ? "City" : "MapModNext");
        if (dice(40) == 0) ConnectManager::disconnect("lost");
        break;
      default: tapAnyButton();
    }
    pass(dice(5) ? 0.1 : 2);
    if (getGameState() == GameState::IN_GAME && GameSocket::hasConnected()) continue;
    comeBack();
    changeAnswers(20);
  }
  comeBack();
  EXPECT_EQ(getGameState(), GameState::IN_GAME);
  EXPECT_FALSE(part("shield")) << "the screen is blocked";
  takeErrors();
}

INSTANTIATE_TEST_SUITE_P(Each, StrangeAnswers, testing::Range(1, 9));

}  // namespace
