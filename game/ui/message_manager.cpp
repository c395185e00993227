#include "game/ui/message_manager.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/rich_text.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/ui/managers.h"

namespace {

constexpr size_t kMost = 5;
constexpr float kGap = 28, kWidth = 350, kWrap = 400, kRowGap = 10, kBeside = 46;
constexpr double kRise = 0.4, kRead = 1.6, kApart = 0.4, kSeen = 1.2;

std::vector<NodePtr> messageList;                          // the oldest first
std::map<const Node*, double> since;                       // when each of them came

bool isSeen(const NodePtr& toast) { return Time::steady() - since[toast.get()] >= kSeen; }

void remove(const NodePtr& toast) {
  std::erase(messageList, toast);
  since.erase(toast.get());
  toast->remove();
}

// Those that would lie over what the player is given wait until he has seen it.
struct Queue {
  Scope& session;
  std::vector<NodePtr> waiting{};                          // the oldest first
  std::vector<std::function<bool()>> news{};               // what else shows good news now and then
  bool watching = false;
  int clear = 0;                                           // looks since the last of it has gone
};
SessionState<Queue> my;

void postpone(const NodePtr& toast) {
  my->waiting.push_back(toast);
  if (my->waiting.size() > kMost) my->waiting.erase(my->waiting.begin());
}

bool mustWait() { return MessageManager::isPresenting() || !hostOf(Host::Info).order().empty(); }   // nor over what he is asked

void show(const NodePtr&);

void look() {
  constexpr int kPause = 3;                                // one window may follow the other
  if (mustWait()) {
    my->clear = 0;
    for (const NodePtr& toast : std::exchange(messageList, {})) {
      toast->stopActions();
      toast->detach();
      if (!isSeen(toast)) postpone(toast);
      since.erase(toast.get());
    }
  } else if (!my->waiting.empty() && ++my->clear >= kPause) {
    for (const NodePtr& toast : std::exchange(my->waiting, {})) show(toast);
  }
}

void add(const NodePtr& toast) {
  constexpr double kLook = 0.1;
  if (!std::exchange(my->watching, true)) my->session.every(kLook, look);
  if (mustWait() || !my->waiting.empty())
    postpone(toast);
  else
    show(toast);
}

// The new one comes below the newest; all rise together until it stands on the middle line. Then they go, the oldest first.
void show(const NodePtr& toast) {
  const NodePtr& scene = director().scene();
  if (!scene) return;
  std::erase_if(messageList, [](const NodePtr& old) { return !old->running(); });   // their scene has gone
  if (messageList.empty()) since.clear();
  const Size room = WIN_SIZE(), size = toast->size();
  const float y = messageList.empty() ? room.height / 2 - size.height : messageList.back()->position().y - size.height - kGap;
  toast->setPosition({(room.width - size.width) / 2, y});
  toast->setOrder(ZORDER::MESSAGE);
  messageList.push_back(toast);
  since[toast.get()] = Time::steady();
  scene->add(toast);

  const float lift = std::max(0.f, room.height / 2 - y);
  const std::vector<NodePtr> all = messageList;
  for (size_t i = all.size(); i-- > 0;) {
    const NodePtr& each = all[i];
    each->stopActions();
    if (i + kMost < all.size())
      remove(each);
    else
      each->run(sequence(moveBy(kRise, {0, lift}), wait(kRead + kApart * static_cast<double>(i)),
                         call([each = each.get()] { remove(each->shared_from_this()); })));
  }
}

std::shared_ptr<RichText> lettersOf(const Runs& runs, float widest = kWrap) {
  const auto text = make<RichText>(textRuns(runs));
  if (text->size().width > widest) text->setSize({widest, 0});
  return text;
}

// Bright letters need a dark ground, and the city below them is light.
void addLetters(const Runs& runs, float widest = kWrap) {
  constexpr float kPadX = 28, kPadY = 11, kLineSpace = 6;
  const auto text = lettersOf(runs, widest);
  text->setLineSpace(kLineSpace);
  const auto ground = make<Image>("look/panel.png");
  ground->setKeepsSize(true);
  ground->setSlot({Side::Fill, Side::Fill, {.left = -kPadX, .top = -kPadY, .right = -kPadX, .bottom = -kPadY}});
  ground->setOrder(-1);
  text->add(ground);
  add(text);
}

// Rows on grounds of their own, stacked upwards.
void addRows(const std::vector<NodePtr>& texts, std::string_view ground, bool stretches, float lift) {
  const NodePtr rows = make();
  float top = 0;
  for (const NodePtr& text : texts) {
    const auto row = make<Image>(ground);
    const Size letters = text->size();
    const Size picture = row->size();
    const float height = letters.height + 20;
    if (stretches || letters.height > picture.height) {    // several lines need a higher one
      row->setKeepsSize(true);
      row->setSize(stretches ? Size{std::max(kWidth, letters.width + 54), std::max(50.f, height)} : Size{picture.width, height});
    }
    const Size size = row->size();
    text->setPosition({(size.width - letters.width) / 2, (size.height - letters.height) / 2 + size.height * lift});
    row->add(text);
    row->setPosition({kWidth / 2, top + kRowGap + size.height / 2});
    rows->add(row);
    top += size.height + kRowGap;
  }
  rows->setSize({kWidth, top});
  add(rows);
}

std::vector<NodePtr> lettersOf(const std::vector<Runs>& rows) {
  std::vector<NodePtr> all;
  for (const Runs& row : rows) all.push_back(lettersOf(row));
  return all;
}

}  // namespace

void MessageManager::show(const Runs& text) { addLetters(text, WIN_SIZE().width - 2 * kBeside); }

void MessageManager::show(std::string_view text, Color color, float size) { show({RTE(text, size, color)}); }

void MessageManager::showRTE_ADV(const std::vector<Runs>& rows) { addRows(lettersOf(rows), "ui/images/img_989.png", true, 0); }

void MessageManager::showRTE_ADV2(const std::vector<Runs>& rows) { addRows(lettersOf(rows), "ui_hp/images/img_0242.png", false, 0.05f); }

void MessageManager::show_CRITICAL(const std::vector<int64_t>& times) {
  std::vector<NodePtr> words;
  for (const int64_t each : times) {
    words.push_back(make<Label>(tr("{1}倍暴击", {each})));
    layouts::setStyle(*words.back(), "critical");
  }
  addRows(words, "ui/images/img_990.png", false, 3.f / 56);
}

void MessageManager::purgeMessages() {
  for (const NodePtr& toast : std::exchange(messageList, {})) toast->remove();
  my->waiting.clear();
}

bool MessageManager::isSpeaking() {
  return std::ranges::any_of(messageList, [](const NodePtr& toast) { return toast->running() && !isSeen(toast); });
}

bool MessageManager::isPresenting() {                      // what lies under another dialog doesn't count
  const std::vector<Dialog*>& dialogs = DialogManager.order();
  return std::ranges::any_of(my->news, [](const auto& shows) { return shows(); }) || (!dialogs.empty() && dialogs.back()->spec().presents);
}

void MessageManager::waitFor(std::function<bool()> shows) { my->news.push_back(std::move(shows)); }
