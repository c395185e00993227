#include "game/ui/dialog.h"

#include <ranges>

#include "engine/control.h"
#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/log.h"
#include "engine/named_screen.h"
#include "engine/scheduler.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/game_state.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/ui/dialog_title_part.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

struct Entry {
  DialogSpec spec;
  DialogList::Make make;
  std::unique_ptr<NamedScreen> picture;                    // `tools/shot` shows it with its sample
};
std::map<std::string, Entry, std::less<>>& entries() {
  static std::map<std::string, Entry, std::less<>> all;    // dialogs enter themselves before main() starts
  return all;
}
const std::pair<const std::string, Entry>* making = nullptr;

struct State {
  Scope& session;
  std::vector<std::function<bool()>> closing{};            // what closeAtEscape() was given
};
SessionState<State> my;

// A page fills its frame. Without one it is as large as beside the list of activities.
Size pageAlone(Size scene) {
  constexpr float kWidth = 561, kAbove = 98;
  return {kWidth, scene.height - kAbove};
}
void fill(Node& page, Size room) {
  Arrangement how = page.arrangement();
  how.hugWidth = how.hugHeight = false;
  page.setArrangement(how);
  page.setSize(room);
}

using ControlPtr = std::shared_ptr<Control>;

ControlPtr shownControl(const NodePtr& node, std::string_view name) {        // several may have that name: the one that he sees
  if (!node->visible()) return nullptr;
  if (const auto control = std::dynamic_pointer_cast<Control>(node); control && control->name() == name && control->touchable()) return control;
  for (const NodePtr& child : node->children())
    if (ControlPtr found = shownControl(child, name)) return found;
  return nullptr;
}

}  // namespace

const Arg& Args::at(int number) const {
  static const Arg none{Json()};
  return number >= 1 && number <= size() ? all[number - 1] : none;
}

std::function<void(const Json&)> Args::call(int number) const {
  const Arg& arg = at(number);
  return arg.call ? arg.call : [](const Json&) {};
}

void DialogList::add(const char* name, DialogSpec spec, Make make) {
  const auto show = [name] {
    const NodePtr scene = ::make();
    scene->setSize(WIN_SIZE());
    const auto wood = ::make<Image>("look/wood.png");
    wood->setSize(director().fit().visible);               // a frame may show more than the scene
    wood->setSlot({Side::Middle, Side::Middle});
    scene->add(wood);
    director().run(scene);
    open(name, Args(entries().at(name).spec.sample));
  };
  if (entries().contains(name)) throw std::logic_error(fmt::format("two dialogs are called {}", name));
  entries()[name] = {std::move(spec), std::move(make), std::make_unique<NamedScreen>(name, show, 1.2)};
}

void DialogList::open(std::string_view name, const Args& arguments) {
  const DialogSpec* spec = DialogList::spec(name);
  hostOf(spec ? spec->host : Host::Window).open(name, arguments);
}

Dialog* DialogList::shown(std::string_view name) {
  for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info, Host::Main})
    if (hostOf(host).isShow(name)) return hostOf(host).getDialogByName(name);
  return nullptr;
}

std::vector<std::string> DialogList::names() {
  std::vector<std::string> all;
  for (const auto& [name, entry] : entries()) all.push_back(name);
  return all;
}

const DialogSpec* DialogList::spec(std::string_view name) {
  const auto found = entries().find(name);
  return found == entries().end() ? nullptr : &found->second.spec;
}

Dialog::Dialog() : name_(making->first), spec_(&making->second.spec), root_(layouts::make(spec_->layout)) {
  ui = Widget(root_);
  if (*spec_->title) titlePart = std::make_unique<DialogTitlePart>(life, ui, tr(spec_->title), spec_->help, [this] { back(); });
}

Dialog::~Dialog() = default;

void Dialog::close() { hostOf(spec_->host).close(*this); }

void Dialog::title(std::initializer_list<Json> values) {
  if (titlePart) titlePart->setTitle(tr(spec_->title, values));
}

void Dialog::help(int page) {
  if (titlePart) titlePart->setHelp(page);
}

Widget Dialog::addBottomIcon(std::string_view picture, std::string_view text, float x, Fn act) {
  return titlePart ? titlePart->addBottomIcon(picture, text, x, std::move(act)) : Widget();
}

void Dialog::refreshOn(std::initializer_list<Event> events) {
  shown.on(events, [this](const Json&) {
    if (std::exchange(refreshing, true)) return;
    shown.after(0, [this] {
      refreshing = false;
      refresh();
    });
  });
}

bool Dialog::isOnTop() const {
  const std::vector<Dialog*>& all = DialogManager.order();
  const auto top = std::find_if(all.rbegin(), all.rend(), [](const Dialog* each) { return !each->asks(); });
  const Node* node = root_.get();
  while (node && top != all.rend() && node != (*top)->root_.get()) node = node->parent();
  return node;
}

void Dialog::renewDaily(const Args& given, int hour) {
  constexpr int64_t kHour = 3600, kLater = 2;              // seconds: the server's clock may be a little behind
  const auto day = [hour] { return Time::midnight(getSvcTime() - hour * kHour - kLater); };
  shown.every(1, [this, given, day, today = day()] {
    if (day() == today || !isOnTop() || touchesHeld()) return;   // what lies over it, or is drawn on it, may still have to tell it something
    shown.end();                                           // what he saw yesterday, and all questions about it
    refreshing = false;
    Scope opening;
    opening.atEnd([this] { renewing = false; });
    renewing = true;
    open(given);
  });
}

ViewHost DialogManager{Host::Window}, ActivityManager{Host::Page}, TipManager{Host::Tip};

ViewHost& hostOf(Host host) {
  static ViewHost alerts{Host::Alert}, info{Host::Info}, screens{Host::Main};
  static const struct AtExit {                             // what runs in a dialog ends before it, also when the program does
    ~AtExit() {
      for (const Host each : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info, Host::Main}) hostOf(each).doCleanup();
    }
  } atExit;
  switch (host) {
    case Host::Window: return DialogManager;
    case Host::Page: return ActivityManager;
    case Host::Tip: return TipManager;
    case Host::Alert: return alerts;
    case Host::Info: return info;
    case Host::Main: break;
  }
  return screens;
}

bool leaveTopDialog() {
  // clang-format off
  constexpr const char* kWays[] = {"btn_add_cancel", "btn_choose_close", "btn_cancelSet", "btn_close_0",       // of a window within one
                                   "btn_close", "close", "btn_closeWin", "btn_closePreviewWin", "btn_notice_close", "btn_back", "btn_no", "btn_cnl", "btn_cancel",
                                   "shade", "beside", "pnl_back", "pnl_di", "pnl", "btn_pvemap", "btn_city", "BtnOk"};
  // clang-format on
  for (const Host host : {Host::Alert, Host::Info, Host::Tip, Host::Window}) {        // from above
    ViewHost& views = hostOf(host);
    if (views.order().empty()) continue;
    if (touchesHeld(views.order().back()->root().node()->order())) return true;                 // no finger could leave it now either
    if (host == Host::Tip) {
      views.closeAllDialog();
      return true;
    }
    Dialog* const top = views.order().back();
    if (top->escape()) return true;
    for (const char* const way : kWays) {
      const ControlPtr control = shownControl(top->root().node(), way);
      if (!control || !control->shownInScene()) continue;
      control->tap();
      if (views.order().empty() || views.order().back() != top || !control->shownInScene()) return true;   // or a part of it has closed
    }
    return host != Host::Window || getGameState() == GameState::IN_GAME;   // questions want an answer, and so does who speaks to him
  }
  if (std::ranges::any_of(my->closing | std::views::reverse, [](const auto& close) { return close(); })) return true;
  const std::vector<Dialog*>& screens = hostOf(Host::Main).order();
  return !screens.empty() && screens.back()->escape();
}

void closeAtEscape(std::function<bool()> close) { my->closing.push_back(std::move(close)); }

Dialog* ViewHost::getDialogByName(std::string_view name) const {
  const auto found = std::ranges::find(dialogs, name, [](const auto& dialog) -> std::string_view { return dialog->name(); });
  return found == dialogs.end() ? nullptr : found->get();
}

bool ViewHost::isShow(std::string_view name) const {
  const Dialog* dialog = getDialogByName(name);
  return dialog && dialog->root_->parent();
}

bool ViewHost::hasFullScreenDialog() const {
  return std::ranges::any_of(dialogOrder, [](const Dialog* dialog) { return dialog->spec().full; });
}

Dialog* ViewHost::make(std::string_view name) {
  const auto found = entries().find(name);
  if (found == entries().end()) {
    Errors::handle("dialogs", fmt::format("nothing is called {}", name), Errors::Harm::Passing);
    return nullptr;
  }
  making = &*found;
  Errors::guarded(name, [&] { dialogs.push_back(found->second.make()); }, Errors::Harm::Passing);
  Dialog* dialog = getDialogByName(name);
  if (!dialog) return nullptr;
  if (kind == Host::Tip) closeOutside(*dialog);
  std::vector<Widget> growing;
  for (const char* part : dialog->spec().grow) growing.push_back(dialog->ui[part]);
  itemAdaptPhoneSize(growing);
  return dialog;
}

int ViewHost::layer() const {
  switch (kind) {
    case Host::Alert: return ZORDER::ALERT;
    case Host::Info: return ZORDER::INFO_WINDOW;
    case Host::Main: return ZORDER::DEFAULT;
    default: return ZORDER::DIALOG;
  }
}

// A tip closes at a touch outside it, and the same touch works what lies below.
void ViewHost::closeOutside(Dialog& tip) {
  TouchListener outside;
  outside.began = [this, &tip](const Finger& finger) {
    if (!tip.root_->covers(finger.at)) close(tip);
    return false;
  };
  tip.root_->listen(std::move(outside));
}

void ViewHost::attach(Dialog& dialog) {
  const NodePtr parent = kind == Host::Page && pageParent ? pageParent.node() : director().scene();
  if (!parent) return;
  if (dialog.root_->parent()) {
    Log::info("WARN: dialog {} showed twice!", dialog.name());
    dialog.root_->detach();
  }
  const bool inGame = getGameState() == GameState::IN_GAME;
  const Size room = parent->size();
  if (kind == Host::Page) fill(*dialog.root_, pageParent ? room : pageAlone(room));
  const Size own = dialog.root_->size();
  dialog.root_->setAnchor({0.5f, 0.5f});
  dialog.root_->setOrder(layer());
  dialog.root_->setPosition({room.width / 2, room.height / 2 + (inGame && kind != Host::Page && kind != Host::Tip ? windowDrop() : 0)});
  if (kind != Host::Page && own.width >= WIN_SIZE().width) expandUIBackground(dialog.ui, kind == Host::Main || dialog.spec().full);
  parent->add(dialog.root_);
}

void ViewHost::prepare(std::string_view name) {
  if (!getDialogByName(name)) make(name);
}

void ViewHost::open(std::string_view name, const Args& arguments) {
  if (kind == Host::Main && isShow(name)) return;
  prepare(name);
  Dialog* dialog = getDialogByName(name);
  if (!dialog) return;
  if (kind == Host::Info || kind == Host::Main)
    for (Dialog* other : std::vector(dialogOrder))
      if (other != dialog) close(*other);
  attach(*dialog);
  std::erase(dialogOrder, dialog);
  dialogOrder.push_back(dialog);
  dialog->shown.end();
  dialog->refreshing = false;
  if (kind == Host::Window) EventCenter::dispatchEvent(EventName::DIALOG_SHOW, dialog->name());
  Errors::guarded(dialog->name(), [&] { dialog->open(arguments); }, Errors::Harm::Passing);
  if (kind == Host::Main) EventCenter::dispatchEvent(EventName::GAMEUI_SWITCH, Json::map({{"curUIName", dialog->name()}}));
}

void ViewHost::close(Dialog& dialog) {
  const bool wasShown = dialog.root_->parent();
  dialog.root_->detach();
  std::erase(dialogOrder, &dialog);
  if (wasShown) {
    dialog.shown.end();
    Errors::guarded(dialog.name(), [&] { dialog.closed(); });
  }
  if (kind == Host::Window) EventCenter::dispatchEvent(EventName::DIALOG_CLOSE, dialog.name());
  pictures::dropUnused();
  if (kind != Host::Page || !releasing) return;
  const auto place = std::ranges::find(dialogs, &dialog, &std::unique_ptr<Dialog>::get);
  std::vector<std::unique_ptr<Dialog>> gone;
  gone.push_back(std::move(*place));
  dialogs.erase(place);
  destroy(std::move(gone));
}

void ViewHost::closeDialogByName(std::string_view name) {
  if (isShow(name)) close(*getDialogByName(name));
}

void ViewHost::closeAllDialog() {
  for (Dialog* dialog : std::vector(dialogOrder))
    if (std::ranges::count(dialogOrder, dialog)) close(*dialog);
}

void ViewHost::doCleanup() {
  dialogOrder.clear();
  destroy(std::exchange(dialogs, {}));
}

void ViewHost::destroy(std::vector<std::unique_ptr<Dialog>> gone) {
  for (const auto& dialog : gone) {
    dialog->shown.end();
    dialog->life.end();
    dialog->root_->remove();
  }
  if (!directorRuns()) return;
  const auto held = std::make_shared<std::vector<std::unique_ptr<Dialog>>>(std::move(gone));
  timers().after(0, [held] {                      // whoever closes them may be one of them
    held->clear();
    pictures::dropUnused();
  });
}
