// The developers' console: each line is an order, "show Shop [1]"; features enter more of them (shell/console_order.h). Only on a desktop, where the
// chat opens it by a word that the build sets.
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/log.h"
#include "game/core/listeners.h"
#include "game/core/rows.h"
#include "game/net/game_socket.h"
#include "game/platform/platform.h"
#include "game/shell/console_order.h"
#include "game/shell/game_ui.h"
#include "game/tasks/guide.h"
#include "game/tasks/script.h"
#include "game/tools/node_debug.h"
#include "game/ui/colors.h"

namespace {

// Text that is not JSON ends the order at refuseOrder(), and run() prints the reason.
Json valueOf(const std::string& typed) {                   // nothing typed is nothing
  if (typed.empty()) return {};
  Json::Error wrong;
  const Json value = Json::parse(typed, &wrong);
  if (wrong) refuseOrder("不是合法的json: {1}", wrong.message);
  return value;
}
// So [1,2] stays as it is, 5 becomes [5], and nothing typed becomes an empty list.
Json listOf(const std::string& typed) {                    // one value stands for a list of it
  const Json value = valueOf(typed);
  return value.kind() == Json::Kind::List ? value : value ? Json::array({value}) : Json::array();
}

void show(const std::string& name, const std::string& rest, const Print&) {
  if (!DialogList::spec(name)) refuseOrder("没有窗口叫{1}", name);
  std::vector<Arg> given;
  // Each element becomes one argument: after show Shop [1], the dialog finds the 1 as given.el(1).
  for (const Json& one : listOf(rest)) given.emplace_back(one);
  DialogList::open(name, Args(std::move(given)));
}

void dispatch(const std::string& name, const std::string& rest, const Print&) {
  // Read before the event is looked up, so bad JSON is reported first and nothing has been
  // dispatched by then.
  const Json detail = valueOf(rest);
  if (!EventCenter::isHeard({name})) refuseOrder("没有人监听事件{1}", name);
  EventCenter::dispatchEvent({name}, detail);
}

void silence(const std::string& name, const std::string&, const Print&) {   // to see what goes on without its listeners
  if (!EventCenter::isHeard({name})) refuseOrder("没有人监听事件{1}", name);
  // Nothing here puts the listeners back; they are gone until their owners register again.
  EventCenter::removeAllEventListenersForEvent({name});
}

// As it stands, without the windows of ask(). What is typed here may be a password, so nobody else sees it.
void ask(const std::string& command, const std::string& rest, const Print& print) {
  // The command and the printer are copied because the answer arrives after this order has
  // returned. The reply is null when none came, and then the console says so.
  const auto answered = [command, print](const Reply* reply) { print(command + ": " + (reply ? reply->write(true) : tr("没有回答"))); };
  // The parameters travel as JSON text inside the array, not as a nested list.
  GameSocket::send(ProtocolSend::GAME, Json::array({command, listOf(rest).write()}), {.name = command, .answered = answered, .secret = true});
}

void guide(const std::string& script, const std::string&, const Print&) {
  // Read here only to test it: a script that yields nothing is refused before the guide starts.
  if (readScript(script).empty()) refuseOrder("引导脚本有误: {1}", script);
  playGuide(script);
}

void set(const std::string& key, const std::string& value, const Print&) { store().set(key, value); }

void go(const std::string& screen, const std::string&, const Print&) {
  const DialogSpec* const spec = DialogList::spec(screen);
  // An unknown name gives null, so the pointer is tested before the host is read. Dialogs with
  // another host are refused as well, since switchUI() is meant for main screens.
  if (!spec || spec->host != Host::Main) refuseOrder("没有主界面叫{1}", screen);
  GameUI::switchUI(screen);
}

void outline(const std::string& name, const std::string&, const Print& print) {
  const NodePtr node = topmost(*director().scene(), name);
  if (!node) refuseOrder("没有控件叫{1}", name);
  NodeDebug::drawNodeRect(*node);
  NodeDebug::drawNodeCenter(*node);
  // An Image without a picture has no inked part to outline, so these two marks are left out.
  if (const auto image = std::dynamic_pointer_cast<Image>(node); image && image->picture()) {
    NodeDebug::drawTextureRect(*image);
    NodeDebug::drawTextureRectCenter(*image);
  }
  if (const auto text = std::dynamic_pointer_cast<RichText>(node)) NodeDebug::drawSigns(*text);
  const Size size = node->size();
  // The anchor is a fraction of the size: 0.5 and 0.5 on a part of 100 x 40 mark the point 50, 20.
  NodeDebug::drawPoint({node->anchor().x * size.width, node->anchor().y * size.height}, *node);
  const Point at = node->toWorld({0, 0});
  print(fmt::format("{}: {:.0f} x {:.0f}, ({:.0f}, {:.0f})", name, size.width, size.height, at.x, at.y));
}

const ConsoleOrder entries[] = {{"show", "NAME [json]", show},  {"event", "NAME [json]", dispatch}, {"silence", "EVENT", silence},
                                {"ask", "COMMAND [json]", ask}, {"guide", "SCRIPT", guide},         {"set", "KEY VALUE", set},
                                {"go", "SCREEN", go},           {"outline", "PART", outline}};

class Console : public Dialog {
 public:
  Console() {
    ui["Button_hide"].onTap([this] { unfold(false); });
    ui["Button_show"].onTap([this] { unfold(true); });
    ui["Button_clean"].onTap([this] { ui["input"].text(""); });
    ui["Button_run"].onTap([this] { run(); });
  }

 private:
  void open(const Args&) override {
    constexpr int kAboveAll = 99999;
    // Tested before anything is unfolded, so on another platform the console closes itself however
    // it was opened.
    if (Platform::getPlatformOSType() != "local") return close();
    ui.node()->setOrder(kAboveAll);
    unfold(true);
  }
  void unfold(bool on) const {
    ui["pnl_show"].show(on);
    ui["pnl_hide"].show(!on);
  }

  void run() {
    said.clear();
    // An empty text adds nothing to said but still redraws, which wipes the output of the last
    // run.
    print("");
    // An answer to ask() may come after the console has gone; the guard keeps it from calling
    // print() on a dead object.
    const auto tell = life.guard([this](const std::string& text) { print(text); });
    int number = 0;
    for (const std::string& line : fields(ui["input"].text(), '\n')) {
      ++number;
      try {
        runOrder(line, tell);
      } catch (...) {                                      // the lines after it may rely on it
        return print(tr("第{1}行: {2}", {number, quoted(Errors::current())}));
      }
    }
  }
  void print(const std::string& text) {
    said += text.empty() ? "" : text + "\n";
    // The whole text is written anew each time, which is why said collects it, late answers
    // included.
    writeScrolling(ui["output"], {RTE(said, 22, Colors::WHITE)});
  }

  std::string said;
};
const DialogEntry<Console> entry{"TestInGame", {.layout = "TestInGame", .host = Host::Alert}};

}  // namespace
