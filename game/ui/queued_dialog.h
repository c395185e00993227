#pragma once
#include <deque>

#include "game/ui/managers.h"

// A dialog that several may open at once: whoever comes while it is shown has his turn when it has closed.
class QueuedDialog : public Dialog {
 protected:
  virtual void show(const Args&) = 0;
  virtual void left(const Args&) {}                        // that one's turn is over

 private:
  void open(const Args& given) final {
    if (given.size() > 0 || waiting.empty()) waiting.push_back(given);
    show(waiting.front());
  }
  void closed() final {
    const Args last = waiting.front();
    waiting.pop_front();
    left(last);
    life.after(0, [this] {
      if (!waiting.empty() && !DialogList::shown(name())) openDialog(name());
    });
  }

  std::deque<Args> waiting;
};
