// The chat: five channels, what is said there, and what the player says himself.
#include "engine/action.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/list_view.h"
#include "game/bars/main_btn_bar.h"
#include "game/chat/chat.h"
#include "game/chat/rows.h"
#include "game/config/lookups.h"
#include "game/core/texts.h"
#include "game/items/remedy.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/player/gate.h"
#include "game/ui/managers.h"

namespace {

using namespace ChannelType;

// The cells of a channel. What is new is added and what is too old goes; all others stay as they are. The latest ones come first, so that the
// chat opens at once, and the others some at a time above them.
class Rows {
 public:
  Rows(const Widget& itsList, Scope& itsLife) : list(itsList), life(itsLife) {}

  // Lines come with rising numbers, and so do the cells. Too old cells go from the front, newer
  // lines are added at the end, then at most kSome older ones are put in above. An empty list is
  // filled from the latest line upwards: with 100 lines the first eight calls bring 96 cells, the
  // ninth brings the last 4 and returns true.
  bool update(const std::deque<Chat::Line>& lines) {       // whether all of them stand there now
    constexpr float kAtEnd = 95;                           // percent; who reads further up stays there
    const auto view = list.as<ListView>();
    // This and the next value have to be read before a cell comes or goes, as both change the
    // percent.
    const bool follows = view->percent().y >= kAtEnd;
    const float above = view->percent().y / 100 * room();
    float moved = 0;
    while (!numbers.empty() && (lines.empty() || numbers.front() < lines.front().number)) moved -= removeFirst();
    // With no cells yet this is the end, so the loop below adds nothing and the filling upwards
    // starts from the latest line. Otherwise it is the line of the topmost cell.
    auto first = numbers.empty() ? lines.end() : std::ranges::lower_bound(lines, numbers.front(), {}, &Chat::Line::number);
    for (auto line = numbers.empty() ? first : std::ranges::upper_bound(lines, numbers.back(), {}, &Chat::Line::number); line != lines.end();
         ++line) {
      numbers.push_back(line->number);
      view->add(makeChatRow(life, *line));
    }
    for (int some = 0; some < kSome && first != lines.begin(); ++some) moved += insertFirst(*--first);
    // Who reads further up keeps his place in points, not in percent: at 50 percent of a room of
    // 1000 he is 500 down; 600 put in above make it 1100 of 1600, so 68.75 percent. The lower
    // bound of 1 keeps the division sound while the cells don't fill the list.
    if (follows)
      view->jumpTo({0, 100});
    else if (moved != 0)
      view->jumpTo({0, 100 * std::max(0.f, above + moved) / std::max(1.f, room())});
    return first == lines.begin();
  }

 private:
  static constexpr int kSome = 12;                         // fill the screen

  // How far the list can scroll; below zero while the cells are shorter than the list.
  float room() const { return list.as<ListView>()->contentSize().height - list.size().height; }
  // The gap belongs to the height, as it comes and goes with the cell.
  float firstHeight() const { return Widget(list.as<ListView>()->item(0)).size().height + list.as<ListView>()->gap(); }
  float removeFirst() {
    const float height = firstHeight();
    list.as<ListView>()->removeItem(0);
    numbers.pop_front();
    return height;
  }
  float insertFirst(const Chat::Line& line) {
    list.as<ListView>()->inside().insert(0, makeChatRow(life, line));
    numbers.push_front(line.number);
    return firstHeight();
  }

  Widget list;
  // Only a reference, handed to each row that is made: it must outlive the cells.
  Scope& life;
  std::deque<int64_t> numbers{};                           // of the lines that stand there
};

class ChatUI : public Dialog {
 public:
  ChatUI() {
    for (const int channel : {SYSTEM, COUNTRY, WORLD, REGION, CROSS}) {
      rows.emplace(channel, Rows(list(channel), life));
      ui[fmt::format("btn_channel_{}", channel)].onTap([this, channel] { turnTo(channel); });
    }
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_title"].onTap([this] {
      if (ui["pnl_switch"].shown())
        hideChannels();
      else
        showChannels();
    });
    ui["btn_chatSet"].onTap([] { openDialog("ChatSet"); });
    ui["btn_switch"].onTap([this] { ui["btn_switch1"].show(!ui["btn_switch1"].shown()); });
    ui["btn_switch1"].onTap([this] { turnTo(otherHalf()); });
    ui["btn_horn"].onTap([] {
      if (mayTalk()) openDialog("BroadcastPlayer", UI_TYPE::CHAT, WAY_TYPE::WORLD_TALK_DEFIANCE);
    });
    ui["btn_do_send"].onTap([this] { send(); });
    ui["edit"].as<EditBox>()->onEdit([this](EditBox::Event event) {
      if (event == EditBox::Event::Return) send();
    });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::CHAT_CHANGED});
    MainBtnBar::noNewChat();
    ui["pnl_switch"].hide();
    // Before turnTo(), whose refresh() reads the scroll position: only a list at its end is kept
    // at its end when lines are added.
    list(Chat::channel()).as<ListView>()->jumpTo({0, 100});          // he comes for what is new
    turnTo(Chat::channel());
  }
  // Draws the chosen channel only; others catch up when they are turned to. As long as older lines
  // are still to come it calls itself again, a dozen at a time.
  void refresh() override {
    if (!rows.at(Chat::channel()).update(Chat::lines(Chat::channel()))) shown.after(0, [this] { refresh(); });
  }

  Widget list(int channel) const { return ui[fmt::format("list_channel_{}", channel)]; }
  static bool mayTalk(Tell how = Tell::Toast) { return allowed({.level = 30, .text = "主公等级{1}级才能进行聊天"}, how); }

  // ---- Channels

  void turnTo(int channel) {
    const std::pair<int, const char*> titles[] = {
        {SYSTEM, "系统消息"}, {COUNTRY, "国家聊天"}, {WORLD, "世界聊天"}, {REGION, "区域聊天"}, {CROSS, "跨服聊天"}};
    // Has to be asked before Chat::turnTo() changes the channel. A text begun elsewhere is dropped
    // where sending costs a horn; choosing WORLD while in it keeps the text.
    if (channel == WORLD && Chat::channel() != WORLD) ui["edit"].text("");
    Chat::turnTo(channel);
    for (const auto& [each, title] : titles) {
      list(each).show(each == channel);
      if (each == channel) ui["lbl_title_com"].text(tr(title));
    }
    // The first button names the half he is in, the second the one that otherHalf() leads to.
    // SYSTEM, WORLD and CROSS count as the country here, so from them the second leads to REGION.
    ui["btn_switch"].text(tr(channel == REGION ? "本区域" : "国家"));
    ui["btn_switch1"].text(tr(channel == REGION ? "国家" : "本区域")).hide();
    drawPlaceholder(channel);
    // A level that is too low is not a reason to disable the button here: send() asks again, and
    // then tells him why.
    ui["btn_do_send"].grey(!mayTalk(Tell::Silent)).enable(channel != SYSTEM);           // there only the server speaks
    hideChannels();
    refresh();
  }
  static int otherHalf() { return Chat::channel() == REGION ? COUNTRY : REGION; }

  void drawPlaceholder(int channel) const {
    const auto edit = ui["edit"].as<EditBox>();
    const std::string text = !mayTalk(Tell::Silent) ? tr("主公等级30级可进行聊天")
                             : channel == WORLD     ? tr("需要消耗一个{1}", {ConfigData::getItemName(Chat::kHorn)})
                                                    : tr("请在这里输入内容...");
    edit->setPlaceholder(text, edit->placeholderStyle());
  }

  void showChannels() const {
    const Widget panel = ui["pnl_switch"];
    // A fade-out that still runs would end in hide() and take away the panel just opened again.
    panel.node()->stopActions();
    panel.fade(255).show();
  }
  void hideChannels() const {
    const Widget panel = ui["pnl_switch"];
    if (!panel.shown()) return;
    panel.node()->stopActions();
    panel.node()->run(sequence(fadeOut(0.2), call([panel] { panel.hide(); })));
  }

  // ---- His own words

  void send() {
    // The field is emptied only when Chat::say() has sent the text, so that what was refused can
    // be changed and tried again. A console word opens its dialog on the "local" platform only;
    // elsewhere it is said like any text.
    const std::string text = ui["edit"].text();
    if (!mayTalk()) return;
    if (Config::isConsoleWord(text) && Platform::getPlatformOSType() == "local") return openDialog("TestInGame");
    if (Chat::say(text, Chat::channel())) ui["edit"].text("");
  }

  std::map<int, Rows> rows;
};
const DialogEntry<ChatUI> entry{"ChatUI", {.layout = "Chat", .full = true}};

}  // namespace
