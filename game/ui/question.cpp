#include "game/ui/question.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"
#include "game/ui/passing_window.h"

namespace {

struct Asked {
  Question question;
  std::optional<Memo> skip{}, choice{};
  Fn yes, no, gone{}, ok{};                                // ok: only where there are three answers
  bool stays = false;                                      // the only way on
  bool isMute = false;                                     // nobody is asked
  bool passes = false;                                     // closes by itself
  std::weak_ptr<const void> asker{};
};
using AskedPtr = std::shared_ptr<Asked>;

struct Skin {
  Color letters;
  float size, lineSpace = 8;
  bool closesBeside = false;
  bool remembers = false;                                  // also by name it has the box "do not ask again"
  bool isMute = false;                                     // it has no answers, and a touch anywhere closes it
};
constexpr Skin kPaper{{82, 62, 52}, INFOWINDOW_FONTSIZE},
    kBox{.letters = LightWindowTxtColor::CUSTOM, .size = 30, .lineSpace = 15, .remembers = true},
    kWood{.letters = CustomWindowTextColor::BASE_COLOR, .size = 26, .closesBeside = true},
    kMute{.letters = kPaper.letters, .size = kPaper.size, .isMute = true};
constexpr float kWidest = 542, kStep = 14, kLowest = 150;  // of the text
constexpr float kShort = 4;                                // lines
constexpr double kPassing = 5;                             // seconds
constexpr float kAround = 400;                             // what lies above and below it

Runs inkOf(Runs text, Color letters, float size) {         // for what has no colour or size of its own
  for (Run& run : text) {
    if (run.color == kBlack) run.color = letters;
    if (run.size == Run().size) run.size = size;
  }
  return text;
}

// What needs two lines is best read when the second one begins with a phrase.
Runs inTwoPhrases(Runs text) {
  const float whole = textSize(text, 0).width;
  if (whole <= kWidest || plain(text).find('\n') != std::string::npos) return text;
  float best = kWidest;
  size_t run = 0, end = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    for (const std::string_view mark : {"，", "。", "；", "？", "！", ", ", ". ", "? ", "! "}) {   // not translated
      for (size_t at = text[i].text.find(mark); at != std::string::npos; at = text[i].text.find(mark, at + 1)) {
        Runs first(text.begin(), text.begin() + static_cast<ptrdiff_t>(i) + 1);
        first.back().text.resize(at + mark.size());
        const float width = textSize(first, 0).width, longer = std::max(width, whole - width);
        if (longer >= best) continue;
        best = longer;
        run = i;
        end = at + mark.size();
      }
    }
  }
  if (end > 0) text[run].text.insert(end, "\n");
  return text;
}

void appear(const Widget& frame) {
  const NodePtr node = frame.node();
  if (!node) return;
  node->stopActions();
  node->setScale(0.94f);
  node->run(scaleTo(0.14, {1, 1}, ease::cubicOut));
}

class QuestionWindow : public Dialog {
  const Skin& skin;
  AskedPtr now;
  std::map<const Node*, Size> sizes{};                     // of the buttons, as the layout has them

 public:
  explicit QuestionWindow(const Skin& row) : skin(row) {
    ui["btn_yes"].onTap([this] { answer(&Asked::yes); });
    ui["btn1"].onTap([this] { answer(now && now->ok ? &Asked::ok : &Asked::yes); });
    ui["btn_no"].onTap([this] { answer(&Asked::no); });
    if (skin.closesBeside) ui["shade"].onTap([this] { close(); }, SoundType::NONE);
    if (!skin.isMute) return;
    for (const char* const part : {"shade", "Panel_36"}) ui[part].onTap([this] { escape(); }, SoundType::NONE);
  }

  void ask(AskedPtr next) {
    const AskedPtr before = std::exchange(now, std::move(next));
    refresh();
    if (now && now->passes) shown.after(kPassing, [this, asked = std::weak_ptr(now)] { leave(asked.lock()); });
    if (before && before->gone) before->gone();
  }
  void leave(const AskedPtr& asked) {
    if (asked && now == asked) close();
  }
  bool isAskedBy(const std::weak_ptr<const void>& asker) const { return now && !now->asker.owner_before(asker) && !asker.owner_before(now->asker); }
  bool asks() const override { return true; }
  bool escape() override {                                 // never answers for him
    if (!now || skin.closesBeside || now->passes || (!now->stays && (now->question.no || !now->yes))) close();
    return true;
  }

 private:
  // By its name: the text, and what to do after a tick with yes, at yes and at no. Within the client yesno() serves.
  void open(const Args& given) override {
    if (given.size() == 0) return;
    const auto asked = std::make_shared<Asked>(Asked{.question = {.text = {Run{.text = tr(given.el(1).text())}}}});
    asked->yes = [yes = given.call(3)] { yes({}); };
    asked->no = [no = given.call(4)] { no({}); };
    if (skin.remembers) {
      const Memo ticked(life);
      asked->skip = ticked;
      asked->yes = [yes = asked->yes, ticked, then = given.call(2)] {
        yes();
        if (ticked.flag()) then({});
      };
    }
    ask(asked);
  }

  void refresh() override {
    if (!now) return;
    const Question& question = now->question;
    ui["pnl_box"].show(now->skip || now->choice);
    ui["title"].show(!question.title.empty()).text(question.title);
    ui["info_desc"].text(tr(question.box));
    ui["CheckBox_close"].tick(now->choice && now->choice->flag());
    ui["buttons"].show(!skin.isMute);
    dress(ui["btn_yes"], question.no ? question.yes : nullptr, question.yesStyle);
    dress(ui["btn1"], now->ok ? question.ok : question.no ? nullptr : question.yes, question.yesStyle);
    dress(ui["btn_no"], question.no, question.noStyle);
    writeGrowing(question.text);
    appear(ui["Panel_36"]);
  }

  void dress(const Widget& button, const char* caption, const char* style) {
    constexpr float kOneOfThree = 150;
    const Size own = sizes.try_emplace(button.node().get(), button.size()).first->second;
    button.show(caption);
    if (!caption) return;
    button.size({now->ok ? kOneOfThree : own.width, own.height});
    layouts::setStyle(*button.node(), style);
    button.text(tr(caption));
  }

  void writeGrowing(const Runs& text) const {              // the window is as high as its text needs, and the scene allows
    const Widget panel = ui["pnl_info"];
    const Runs letters = inTwoPhrases(inkOf(text, skin.letters, skin.size));
    const auto heightAt = [&](float width) { return textSize(letters, width, skin.lineSpace).height; };
    const float height = heightAt(kWidest);
    float width = kWidest;
    while (width > kWidest / 2 && heightAt(width - kStep) == height) width -= kStep;   // lines of even length, no lone last sign
    panel.size({width, std::clamp(height + 10, kLowest, WIN_SIZE().height - kAround)});
    const bool isShort = height < kShort * (skin.size + skin.lineSpace);
    write(panel, letters, {.x = 0.5f, .y = 0.5f, .lineSpace = skin.lineSpace, .lines = isShort ? Align::Middle : Align::Left});
  }

  void answer(Fn Asked::* which) {
    const AskedPtr was = std::exchange(now, nullptr);
    if (!was) return;
    const bool ticked = ui["CheckBox_close"].ticked();
    if (was->choice) was->choice->set(ticked);
    if (was->skip && ticked && which == &Asked::yes) was->skip->set();
    const auto leave = shown.guard([this] { close(); });
    if (was->question.no) leave();                         // a lone button acts before; its act may show the window again
    if (const Fn& act = (*was).*which) Errors::guarded(name(), act, Errors::Harm::Passing);
    leave();
  }

  void closed() override {
    const AskedPtr was = std::exchange(now, nullptr);
    if (was && was->gone) was->gone();
  }
};

const DialogEntry<QuestionWindow> paper{
    "InfoWindow", {.layout = "InfoWindow", .host = Host::Info, .sample = {"是否花费100元宝，立即完成太学院的升级？"}}, kPaper},
    wood{"CustomWindow", {.layout = "YesNoCustom", .host = Host::Info, .sample = {"主公，您的元宝不足！\n是否前往充值？"}}, kWood},
    box{"YesNo_use_gold", {.layout = "InfoWindow", .sample = {"花费50元宝购买并使用建造加速道具"}}, kBox},
    alert{"YesNoOK", {.layout = "InfoWindow", .host = Host::Alert, .sample = {"网络不给力，请检查网络连接，在流畅的网络环境下进行游戏!"}}, kPaper},
    mute{"Message", {.layout = "InfoWindow", .host = Host::Alert, .sample = {"正在请求网络，请稍候..."}}, kMute};

const DialogEntry<QuestionWindow>& entryFor(const Asked& asked) {
  if (asked.isMute) return mute;
  if (asked.question.by == Asks::Alert) return alert;
  if (asked.question.by == Asks::Wood) return wood;
  return asked.skip || asked.choice ? box : paper;
}

void show(const AskedPtr& asked) {
  if (QuestionWindow* window = entryFor(*asked).open()) window->ask(asked);
}

bool isFree(Asks by) { return by == Asks::Alert ? !alert.shown() : hostOf(Host::Info).order().empty(); }

void whenFree(Scope& scope, Asks by, const Fn& then) {     // and no other such window shows any more
  constexpr double kLook = 0.2;
  scope.after(kLook, [=, &scope] {
    if (isFree(by))
      then();
    else
      whenFree(scope, by, then);
  });
}

void put(Scope& scope, Asked question) {
  const auto asked = std::make_shared<Asked>(std::move(question));
  const Memo *const skip = asked->question.skip, *const choice = asked->question.choice;
  if (skip && skip->flag()) {
    if (asked->yes) asked->yes();
    return;
  }
  for (Fn* act : {&asked->yes, &asked->no, &asked->gone, &asked->ok})
    if (*act) *act = scope.guard(std::move(*act));
  if (skip) asked->skip = *skip;
  if (choice) asked->choice = *choice;
  asked->asker = scope.life();
  show(asked);
  scope.atEnd([asked = std::weak_ptr(asked)] {
    const AskedPtr open = directorRuns() ? asked.lock() : nullptr;   // else the program has ended, and its windows with it
    if (QuestionWindow* window = open ? entryFor(*open).shown() : nullptr) window->leave(open);
  });
}

}  // namespace

void yesno(Scope& scope, const Question& question, Fn yes, Fn no, Fn gone) {
  put(scope, {.question = question, .yes = std::move(yes), .no = std::move(no), .gone = std::move(gone)});
}
void yesnook(Scope& scope, const Question& question, Fn yes, Fn no, Fn ok) {
  if (!ok) ok = yes;
  put(scope, {.question = question, .yes = std::move(yes), .no = std::move(no), .ok = ok ? std::move(ok) : [] {}});
}

void insist(Scope& scope, const Question& question, Fn yes, Fn no) {
  const Fn again = [=, &scope] { whenFree(scope, question.by, [=, &scope] { insist(scope, question, yes, no); }); };
  put(scope, {.question = question, .yes = yes, .no = no, .gone = again, .stays = true});
}

bool isAsking(const Scope& scope) {
  return std::ranges::any_of(std::array{&paper, &wood, &box, &alert}, [&](const auto* entry) {
    const QuestionWindow* window = entry->shown();
    return window && window->isAskedBy(scope.life());
  });
}

void inform(Scope& scope, const Runs& text, bool stays) { put(scope, {.question = {.text = text}, .stays = stays, .isMute = true}); }

void mention(Scope& scope, const Runs& text, Fn read, Fn closed) {
  const Fn both = [read = std::move(read), closed] {
    if (read) read();
    if (closed) closed();
  };
  put(scope, {.question = {.text = text, .no = nullptr}, .yes = both, .gone = closed, .passes = true});
}

void tell(Tell way, const Runs& text) {
  switch (way) {
    case Tell::Window: return show(std::make_shared<Asked>(Asked{.question = {.text = text, .no = nullptr}}));
    case Tell::Toast: return MessageManager::show(inkOf(text, DarkWindowTxtColor::GREEN, Run().size));
    case Tell::Report: return MessageManager::show(tr("报告主公：{1}", {plain(text)}));
    case Tell::Silent: return;
  }
}
