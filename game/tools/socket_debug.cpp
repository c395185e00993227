// The line to the game server, over everything else on the screen: how it stands, and what goes through it.
#include "engine/director.h"
#include "engine/draw/atlas.h"
#include "engine/named_screen.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/list_view.h"
#include "game/config/screen.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/game_socket.h"
#include "game/platform/config.h"
#include "game/shell/developer_tools.h"
#include "game/ui/question.h"

namespace {

using Traffic::Way;

constexpr Color kSent{0, 255, 0}, kReceived{0, 255, 255}, kLate{228, 136, 80}, kBroken{255, 0, 0};

struct Title {
  std::string text;
  Color color;
};
Title titleOf(const Traffic::Frame& frame, bool isBroken) {
  constexpr int kSlow = 50;                                // milliseconds in the server
  const std::string name = fmt::format("frame-{} {}[{}][{}]", Atlas::drawing, frame.way == Way::Sent ? "send" : "recv", frame.index, frame.name);
  if (frame.way == Way::Sent) return {fmt::format("{}[{}b]：", name, frame.bytes), kSent};
  const double taken = frame.seconds * 1000;
  const std::string time =
      frame.served < 0 ? fmt::format("[{:.0f}ms]", taken) : fmt::format("[{:.0f}({}+{:.0f})ms]", taken, frame.served, taken - frame.served);
  if (isBroken) return {fmt::format("{}[{}b]{}[ERROR]：", name, frame.bytes, time), kBroken};
  const int saved = static_cast<int>(100 - 100.0 * static_cast<double>(frame.onWire) / static_cast<double>(std::max<size_t>(frame.bytes, 1)));
  return {fmt::format("{}[{}b|{}b]{}[{}%]：", name, frame.onWire, frame.bytes, time, saved), frame.served >= kSlow ? kLate : kReceived};
}

std::string dataOf(const Traffic::Frame& frame, const Json& decoded) {
  constexpr size_t kShown = 4096;
  if (frame.secret) return "******";
  const std::string text = decoded ? decoded.write(true) : frame.text;
  return text.size() < kShown ? text : fmt::format("{} ...and more {}bytes", text.substr(0, kShown), text.size() - kShown);
}

std::string sizeText(int64_t bytes) {
  constexpr int64_t kKilo = 1024, kMega = kKilo * kKilo;
  const auto real = static_cast<double>(bytes);
  return bytes < kKilo ? fmt::format("{}B", bytes) : bytes < kMega ? fmt::format("{:.2f}KB", real / kKilo) : fmt::format("{:.2f}MB", real / kMega);
}

// Two records for each frame, its title and its data, which can be hidden. Who reads further up stays there.
class FrameLog {
 public:
  explicit FrameLog(const Widget& itsList) : list(itsList.as<ListView>()) {}

  void add(const Title& title, const std::string& data) {
    constexpr size_t kMost = 1000;
    const bool follows = atEnd();
    float above = list->percent().y / 100 * room();
    add(title.text, title.color, true);
    add(data, kWhite, detailed);
    if (list->items().size() > kMost) above -= removeFirst() + removeFirst();
    list->jumpTo({0, follows ? 100 : 100 * std::max(0.f, above) / std::max(1.f, room())});
  }
  void showData(bool on) {
    detailed = on;
    const bool follows = atEnd();
    for (size_t place = 1; place < list->items().size(); place += 2) list->item(place)->setVisible(on);
    if (follows) list->jumpTo({0, 100});
  }
  void fit(bool follows) {                                 // the list has another size
    for (const NodePtr& record : list->items()) record->setSize({list->size().width, 0});
    if (follows) list->jumpTo({0, 100});
  }
  void clear() { list->removeChildren(); }
  bool atEnd() const { return list->percent().y >= 99; }

 private:
  float room() const { return list->contentSize().height - list->size().height; }
  void add(const std::string& text, Color color, bool isShown) {
    const auto record = make<Label>(text, TextStyle{.size = 20, .color = color});
    record->setSize({list->size().width, 0});
    record->setVisible(isShown);
    list->add(record);
  }
  float removeFirst() {
    const NodePtr first = list->item(0);
    const float height = first->visible() ? first->size().height : 0;
    list->removeItem(0);
    return height;
  }

  std::shared_ptr<ListView> list;
  bool detailed = false;
};

class SocketDebug {
 public:
  SocketDebug() {
    panel->setOrder(ZORDER::ALERT + 1);
    ui["btn_1"].onTap([this] {
      ui["stats"].show(!ui["stats"].shown());
      ui["btn_1"].text(tr(ui["stats"].shown() ? "隐藏" : "显示"));
    });
    ui["btn_2"].onTap([this] {
      detailed = !detailed;
      ui["btn_2"].text(tr("详情({1})", {detailed ? 1 : 0}));
      log.showData(detailed);
    });
    ui["btn_3"].onTap([this] { log.clear(); });
    ui["btn_4"].onTap([this] { fill(!full); });
    Traffic::watch(life.guard([this](const Traffic::Frame& frame) { take(frame); }));
    life.on(EventName::LOGOUT, [this](const Json&) { log.clear(); });
    life.every(1, [this] { showState(); });
    showState();
  }

  void show() {
    if (panel->parent() != director().scene().get()) director().scene()->add(panel);
  }

 private:
  void take(const Traffic::Frame& frame) {
    if (frame.way == Way::Closed) {
      sent = received = 0;
      return;
    }
    ++(frame.way == Way::Sent ? sent : received);
    if (frame.opcode == ProtocolReceive::HEART_BEAT) tell(Tell::Toast, {RTE("onHeartBeat")});
    if (frame.name.empty() || getGameState() == GameState::LOADING) return;   // a loading would fill the log
    const Json decoded = Json::parse(frame.text);
    log.add(titleOf(frame, !decoded && !frame.text.empty()), dataOf(frame, decoded));
  }

  void showState() const {
    const bool connected = GameSocket::hasConnected();
    const GameSocket::Stats stats = GameSocket::getSocketStats();
    const std::string lines[] = {tr("状态：已连接, 耗时 {1}ms", {fmt::format("{:.0f}", stats.opening * 1000)}),
                                 tr("本机：{1}", {stats.name}),
                                 tr("服务器：{1}", {stats.peer}),
                                 tr("连接时间：{1}秒", {fmt::format("{:.2f}", stats.seconds)}),
                                 tr("已发送：{1}条/{2}", {sent, sizeText(stats.sent)}),
                                 tr("已接收：{1}条/{2}", {received, sizeText(stats.received)})};
    for (int line = 0; line < 6; ++line) ui[fmt::format("Label_{}", line + 1)].text(connected ? lines[line] : line == 0 ? tr("状态： 未连接") : "");
  }

  void fill(bool whole) {                                  // the screen, or its lower part
    constexpr float kWidth = 640, kHeight = 560, kStrip = 120, kBelow = 138;
    const bool follows = log.atEnd();
    full = whole;
    const float height = full ? WIN_SIZE().height : kHeight;
    ui.size({kWidth, height});
    ui["pnl_detail"].size(full ? Size{kWidth, height - kStrip} : Size{520, 233});
    ui["pnl_detail"].node()->setSlot({Side::Left, Side::Bottom, {.bottom = full ? 0 : kBelow}});
    ui["pnl_button"].node()->setSlot({Side::Left, full ? Side::Top : Side::Bottom, {.bottom = 60}});
    ui["pnl_1"].show(!full);
    ui["btn_4"].text(tr(full ? "半屏" : "全屏"));
    log.fit(follows);
  }

  const NodePtr panel = layouts::make("socket_debug");     // it outlasts the scenes
  const Widget ui{panel};
  FrameLog log{ui["detail"]};
  int64_t sent = 0, received = 0;                          // frames
  bool detailed = false, full = false;
  Scope life{};
};
AppState<SocketDebug> my;
const Tool entry{Config::ENABLE_SOCKET_DEBUG, [] { my->show(); }};

const NamedScreen picture{"traffic", [] {
                            director().run(make());
                            director().scene()->setSize(WIN_SIZE());
                            my->show();
                            Traffic::tell({.way = Way::Sent, .index = 7, .name = "getHeroes", .bytes = 30, .text = R"([100, "getHeroes", "[]"])"});
                            Traffic::tell({.way = Way::Received, .index = 7, .name = "getHeroes", .bytes = 900, .onWire = 320, .text = "[1]"});
                          }};

}  // namespace
