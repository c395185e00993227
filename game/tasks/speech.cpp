// Somebody speaks to the player, at the left or at the right, until he taps. Whoever speaks meanwhile waits for his turn.
#include <deque>

#include "engine/log.h"
#include "game/player/portraits.h"
#include "game/tasks/guide.h"
#include "game/tasks/guide_types.h"
#include "game/ui/chat_text.h"
#include "game/ui/managers.h"

namespace {

constexpr Color kFriend{212, 252, 96}, kFoe{255, 0, 0}, kHero{255, 255, 1};
// The colour does more than tint the name: refresh() chooses the plate by comparing it with kFoe.
constexpr struct Speaker {
  Role::Id role;
  const char *name, *picture;                              // no picture: the player himself
  Color color;
} kSpeakers[] = {{Role::NPC, "小婵", "ui_hp/images/img_0240.png", kFriend},
                 {Role::MONSTER, "黄巾军〔one〕", "ui_hp/images/img_0267.png", kFoe},
                 {Role::HERO, "我", "", kFriend},
                 {Role::HERO_MA_DAI, "马岱", "ui_hp/images/img_0264.png", kHero},
                 {Role::HERO_ZHANG_LIANG, "张梁", "ui_hp/images/img_0266.png", kHero},
                 {Role::HERO_ZHANG_JIAO, "张角", "ui_hp/images/img_0265.png", kHero}};

// The front of the queue is the speech on screen; it stays there until the tap, and the rest wait
// behind it.
class Speech : public Dialog {
 public:
  Speech() {
    ui.onTap([this] { heard(); });
  }
  // Replaces what follows the tap for the speech on screen and keeps its text and speaker. What
  // was to follow before is lost, and those waiting behind keep theirs.
  void follow(Fn then) {
    if (!waiting.empty()) waiting.front() = Args({waiting.front().el(1), std::move(then), waiting.front().el(3)});
  }

 private:
  void open(const Args& given) override {                  // a text with marks, what follows the tap, who speaks
    waiting.push_back(given);
    // Only the first one draws itself. A later one would otherwise redraw the text that he is
    // still reading.
    if (waiting.size() == 1) refresh();
  }
  // Speeches still waiting are dropped, and what should have followed them isn't called.
  void closed() override { waiting.clear(); }

  void refresh() override {
    if (waiting.empty()) return;
    const Args& said = waiting.front();
    const auto speaker = std::ranges::find(kSpeakers, said.el(3).as<Role::Id>(), &Speaker::role);
    if (speaker == std::end(kSpeakers)) return Errors::handle("Speech", "Can't find the config of role: " + said.el(3).text(), Errors::Harm::Slight);
    if (*speaker->picture)
      ui["role"].clear().picture(speaker->picture);
    else
      loadPlayerHead(ui["role"], kOwnHead, HeadForm::Large);
    ui["name"].text(tr(speaker->name)).color(speaker->color);
    ui["plate"].picture(speaker->color == kFoe ? "look/plate-paper.png" : "look/plate-4.png");
    constexpr float kLetters = 28, kBetweenLines = 12;
    write(ui["Panel_text"], delegateMsg3(said.el(1).text(), kLetters), {.lineSpace = kBetweenLines});
  }

  void heard() {
    if (waiting.empty()) return close();
    // A copy, not a reference: pop_front() destroys the element, and its function is still needed
    // below.
    const Args said = waiting.front();
    waiting.pop_front();
    if (waiting.empty())
      close();
    else
      refresh();
    // Comes last, because it may open the next speech in this same box. Called before close(),
    // that speech would be cleared away by closed().
    said.call(2)({});
  }

  std::deque<Args> waiting{};
};
// The queue belongs to the dialog, so left and right each have their own and don't wait for one
// another.
const DialogEntry<Speech> left{"guide_n1", {.layout = "guide_talk", .sample = {"主公，黄巾贼已逼近城下！请先在#5步兵营#招募一批士兵。"}}},
    right{"guide_n2", {.layout = "guide_talk", .sample = {"主公，您终于来了！|\\n大家都在等您主持大局。", Json(), Role::HERO}}};

}  // namespace

// Call it while the speech is on screen: if the box isn't shown, then is dropped and not called.
// Any name but "guide_n2" means the left one.
void afterSpeech(std::string_view box, Fn then) {
  if (Speech* const speech = (box == "guide_n2" ? right : left).shown()) speech->follow(std::move(then));
}
