#include "game/ui/countdown.h"

#include "engine/action.h"
#include "engine/log.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/ui/question.h"

namespace {

constexpr double kLook = 0.2;                              // how soon after it a new second shows
constexpr int64_t kJump = 10;                              // seconds; a larger loss runs down
constexpr double kRun = 0.6;

class Running : public std::enable_shared_from_this<Running> {
 public:
  Running(const Scope& scope, const Widget& itsLabel, Clock itsClock, Fn itsEnd)
      : owner(scope.life()), label(itsLabel), labelled(itsLabel), clock(std::move(itsClock)), atEnd(std::move(itsEnd)) {}

  bool over() const { return ended || owner.expired() || (labelled && (!label || overwritten())); }
  bool on(const Widget& other) const { return labelled && label.node() == other.node(); }
  int64_t left() const { return std::max<int64_t>(0, clock.end - second); }

  void begin(const Running* before) {
    if (before && clock.bar && before->clock.total == clock.total && before->left() - left() > kJump) return runDown(before->left());
    if (!clock.late) write(left());
    moveBar(static_cast<double>(left()));
  }

  void step() {
    if (over() || std::exchange(second, getSvcTime()) == second) return;
    if (!runs) {
      write(left());
      moveBar(static_cast<double>(left()));
    }
    if (left() > 0) return;
    ended = true;
    if (atEnd) Errors::guarded("countdown", atEnd);
  }

 private:
  void runDown(int64_t from) {
    runs = true;
    write(from);
    const auto each = [self = weak_from_this()](Node&, double value) {
      const auto running = self.lock();
      if (!running || running->over()) return;
      running->write(std::llround(value));
      running->moveBar(value);
    };
    const auto end = [self = weak_from_this()] {
      if (const auto running = self.lock()) running->runs = false;
    };
    label.node()->run(sequence(tween(kRun, static_cast<double>(from), static_cast<double>(left()), each), call(end)));
  }

  void write(int64_t seconds) {
    const std::string time = timeText(seconds, clock.style);
    Runs all = clock.pattern.empty() ? Runs{RTE(time)} : clock.pattern;
    for (Run& run : all) run.text = fill(run.text, {time});
    if (label.as<Panel>()) {
      panelText = ::write(label, all, clock.stand);
    } else {
      text = plain(all);
      label.text(text);
    }
    written = true;
  }

  void moveBar(double seconds) const {
    if (clock.total > 0) clock.bar.percent(100 * (1 - seconds / static_cast<double>(clock.total)));
  }

  bool overwritten() const {
    if (!written) return false;
    const auto rich = panelText.lock();
    return label.as<Panel>() ? !rich || !rich->parent() : label.text() != text;
  }

  std::weak_ptr<const void> owner;
  Widget label;
  bool labelled;
  Clock clock;
  Fn atEnd;
  int64_t second = getSvcTime();                           // that shows
  bool runs = false, ended = false, written = false;
  std::string text;                                        // what stands in the label
  std::weak_ptr<RichText> panelText;                       // or in the panel
};

struct Countdowns {
  Scope& session;
  std::vector<std::shared_ptr<Running>> all{};
  bool ticking = false;
};
SessionState<Countdowns> my;

void step() {
  const auto present = my->all;                            // an end may begin others
  for (const auto& running : present) running->step();
  std::erase_if(my->all, [](const auto& running) { return running->over(); });
}

}  // namespace

void countdown(Scope& scope, const Widget& label, Clock clock, Fn atEnd) {
  if (!std::exchange(my->ticking, true)) my->session.every(kLook, step);
  const auto next = std::make_shared<Running>(scope, label, std::move(clock), std::move(atEnd));
  const auto before = std::ranges::find_if(my->all, [&](const auto& running) { return running->on(label) && !running->over(); });
  const std::shared_ptr<Running> old = before == my->all.end() ? nullptr : *before;
  if (old) my->all.erase(before);
  next->begin(old.get());
  my->all.push_back(next);
}

struct Deadline::State {
  Fn fetch;
  int64_t time = 0, at = 0;                                // at: when it is fetched; 0 while nothing is due
  size_t tries = 0;

  void due(int64_t next) {
    constexpr int64_t kPauses[] = {1, 2, 5, 10, 20, 60};
    if (next == time && at != 0) return;
    time = next;
    at = next;
    const int64_t now = getSvcTime();
    if (next > now)
      tries = 0;
    else if (next != 0)
      at = now + kPauses[std::min(tries++, std::size(kPauses) - 1)];
  }
  void step() {
    if (at == 0 || getSvcTime() < at) return;
    at = 0;
    fetch();
  }
};

Deadline::Deadline(Scope& scope, Fn fetch) : state(std::make_shared<State>(std::move(fetch))) {
  scope.every(1, [state = state, &scope] {
    if (&scope == &session() || !isAsking(scope)) state->step();
  });
}

void Deadline::due(int64_t time) { state->due(time); }
