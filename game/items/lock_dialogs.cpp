// The item lock: what it is, its password, and the way out for those who have forgotten it.
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/items/item_lock.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"

namespace {

// ---- the lock itself ----

struct Page {
  // These texts are drawn through tr() in refresh(), and button names the one widget that the row
  // shows.
  const char *name, *title, *text, *status;
  Color color;
  const char* button;
};
constexpr const char* kWhat = "设置物品锁后，对贵重物品的出售、拆解等操作需要验证后方可执行，可有效保护您的账号安全。";
// kUnset, kForce and kWaits take their rows by position, so a row that is moved or put in between
// must keep 0, 2 and 3 in step with them. The name is what a caller passes as first argument to
// choose the row.
constexpr Page kPages[] = {
    {"setPassword", "物品锁", kWhat, "当前物品锁未设置", LightWindowTxtColor::RED, "btn_set"},
    {"changePassword", "物品锁", kWhat, "当前物品锁已设置", LightWindowTxtColor::GREEN, "btn_change"},
    {"qzUnLock", "强制解锁", "如果您忘记了物品锁密码，可申请强制解锁，提交申请3天后物品锁会自动重置。", "", LightWindowTxtColor::RED, "btn_apply"},
    {"cancelQzUnlock", "强制解锁", "您已申请强制解锁，等待时间到后物品锁会自动重置。", "", LightWindowTxtColor::RED, "btn_cancel"}};
constexpr const Page &kUnset = kPages[0], &kForce = kPages[2], &kWaits = kPages[3];

// Held at zero, so that a moment that has already passed on the server's clock doesn't show as
// negative time.
std::string waitText() { return timeText(std::max<int64_t>(0, itemLock().reset() - getSvcTime()), TimeText::AllWords); }

// One dialog serves all four rows of kPages: page points at the current one and refresh() draws
// everything from it. A tap either hands over to a password dialog or, through force(), moves to
// another row in place.
class LockPages : public Dialog {
 public:
  LockPages() {
    ui["btn_set"].onTap([this] {
      close();
      openDialog("Bag_setPassword");
    });
    ui["btn_change"].onTap([this] {
      close();
      openDialog("Bag_changePassword");
    });
    ui["btn_apply"].onTap([this] { force("resetUserLock", kWaits); });
    ui["btn_cancel"].onTap([this] { force("cancelResetUserLock", kForce); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  // A name that isn't in kPages falls back to kUnset, so page always points at a row. The redraw
  // each second keeps the countdown going and notices when the wait is over.
  void open(const Args& given) override {
    const auto* const named = std::ranges::find(kPages, given.el(1).text(), &Page::name);
    page = named == std::end(kPages) ? &kUnset : named;
    refresh();
    shown.every(1, [this] { refresh(); });
  }

  void refresh() override {
    // Done before anything is drawn, so the same pass already shows the unset row with its
    // btn_set.
    if (page == &kWaits && itemLock().isMissing()) page = &kUnset;
    ui["lbl_title"].text(tr(page->title));
    ui["lbl_desc"].text(tr(page->text));
    // Only the waiting row counts down; the line is hidden on kForce, which has no status to show.
    ui["lbl_state"].text(page == &kWaits ? waitText() : tr(page->status)).color(page->color).show(page != &kForce);
    // Rows are told apart by address, so each must stay a reference: a copy would equal no row and
    // hide all four buttons.
    for (const Page& each : kPages) ui[each.button].show(&each == page);
  }

  // The row changes only once the reply is there. next is captured by reference, which holds
  // because both callers pass rows of kPages, and these live as long as the program.
  void force(const char* command, const Page& next) {
    const auto keep = [](const Reply& reply) { changing(InfoType::BAG_LOCK).set("reset_ts", reply.el(2)["reset_ts"]); };
    ask(shown, Request(command).wait(Wait::Box).tell(Tell::Silent).once().store(keep), [this, &next](const Reply&) {
      page = &next;
      refresh();
    });
  }

  const Page* page = &kUnset;
};
const DialogEntry<LockPages> pages{"BagLockBase", {.layout = "BagLockBase", .sample = {"changePassword"}}};

// ---- its password ----

void openForce() {
  if (itemLock().isMissing()) return tell(Tell::Window, runs("您尚未设置密码"));
  // A reset() later than now means that a request is already running, so the row with the
  // countdown opens; a reset() of 0 is never later and leads to kForce.
  if (itemLock().isSet()) openDialog("BagLockBase", itemLock().reset() > getSvcTime() ? kWaits.name : kForce.name);
}

// The line under the boxes, and the room around it.
void linkForgotten(const Widget& ui, const Fn& forgotten) {
  Run link = RTE(tr("忘记密码？"), 24, LightWindowTxtColor::BLUE);
  link.tap = forgotten;
  write(ui["pnl_forgetTxt"], {link}, kCentred);
  ui["pnl_forget"].onTap(forgotten);
}

// noOld is also the switch between the two uses: null, as in kFirst, means that there is no old
// password to ask for, and changes() reads just that.
struct Words {
  const char *noOld, *noNew, *differ, *done;
};
constexpr Words kFirst{nullptr, "请您输入密码", "两次密码输入不一致请重新输入", "物品锁设置成功"},
    kNext{"请您先输入原密码", "请您输入新的密码，新密码两次输入需保持一致。", "两次密码输入不一致，请重新输入。", "设置新密码成功"};

// The first one, or another in place of the old one.
class NewPassword : public Dialog {
 public:
  explicit NewPassword(const Words& its) : words(its) {
    ui["btn_ok"].onTap([this] { set(); });
    ui["btn_cancel"].onTap([this] { close(); });
    // Before a first password there is none to forget, so only the change offers this way out.
    if (changes())
      linkForgotten(ui, [this] {
        close();
        openForce();
      });
  }

 private:
  // Typed passwords don't stay in the boxes after closing. edit_old is touched only when changes()
  // holds, here as in set().
  void closed() override {
    if (changes()) ui["edit_old"].text("");
    ui["edit_new"].text("");
    ui["edit_again"].text("");
  }

  // The checks run in the order old, new, equal. The first that fails tells its message and
  // returns with nothing sent and the dialog still open.
  void set() {
    const std::string old = changes() ? ui["edit_old"].text() : "", next = ui["edit_new"].text(), again = ui["edit_again"].text();
    if (changes() && old.empty()) return tell(Tell::Window, runs(words.noOld));
    if (next.empty() || again.empty()) return tell(Tell::Window, runs(words.noNew));
    if (next != again) return tell(Tell::Window, runs(words.differ));
    // first is copied into the lambda, so that booking the reply needs nothing of the dialog.
    const auto keep = [first = !changes()](const Reply&) {
      lockAgain();
      // Only a first password writes the whole record; a change must not put reset_ts back to 0
      // here.
      if (first) changing(InfoType::BAG_LOCK) = Json::map({{"is_lock", 1}, {"reset_ts", 0}});
    };
    ask(shown, Request("setUserLock", old, next).wait(Wait::Box).once().secret().store(keep), [this](const Reply&) {
      close();
      tell(Tell::Window, runs(words.done));
    });
  }

  bool changes() const { return words.noOld; }

  // A reference, so the words given to the constructor must outlive the dialog.
  const Words& words;
};
const DialogEntry<NewPassword> first{"Bag_setPassword", {.layout = "Bag_setPassword"}, kFirst},
    next{"Bag_changePassword", {.layout = "Bag_changePassword"}, kNext};

// Asks for it before something precious goes: with what hears it, and what runs when he gives up.
class PasswordQuestion : public Dialog {
 public:
  PasswordQuestion() {
    ui["btn_ok"].onTap([this] { answer(); });
    ui["btn_cancel"].onTap([this] {
      close();
      giveUp();
    });
    linkForgotten(ui, [this] {
      close();
      giveUp();
      openForce();
    });
  }

 private:
  // Both callbacks are replaced at each opening, so nothing of an earlier caller is left to run.
  void open(const Args& given) override {
    typed = given.call(1);
    givenUp = given.call(2);
  }
  void closed() override { ui["edit"].text(""); }

  // The password isn't judged here, only handed to typed. It is copied out of the box first,
  // because closed() empties that.
  void answer() {
    const std::string password = ui["edit"].text();
    if (password.empty()) {
      tell(Tell::Window, runs("密码错误请重新输入"));
      return giveUp();
    }
    typed(password);
    close();
  }

  // givenUp is emptied before it is called, so a second way out, such as cancel after an empty
  // answer, calls nothing. A null callback is skipped.
  void giveUp() {                                          // once
    if (const auto call = std::exchange(givenUp, nullptr)) call({});
  }

  std::function<void(const Json&)> typed, givenUp;
};
const DialogEntry<PasswordQuestion> question{"Bag_inputPassword", {.layout = "Bag_inputPassword"}};

}  // namespace
