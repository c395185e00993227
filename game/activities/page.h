#pragma once
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/player/activity.h"
#include "game/ui/managers.h"

namespace EventName {
inline constexpr Event ACTIVITY_CLAIMED{"activity_claimed"};   // nothing is left on its page: the list turns to another
}

// The page of an activity, beside their list. It is opened with the number of its activity.
class ActivityPage : public Dialog {
 protected:
  int aid = 0;
  int dayBegins = 0;                                       // the hour at which it counts anew
  Json detail;                                             // what else the list was opened with, as which of several packs
  virtual void load() = 0;                                 // at each showing: asks for what it shows
  void need(Request, OnReply show);                        // asks for what it is nothing without: when that is refused, the list turns to another
  void clock(const Widget& label);                         // how long the activity lasts, or until it begins; from the first second on
  void timeLeft(const Widget& label, const char* pattern = "活动倒计时 {1}", TimeText = TimeText::LongClock);   // until it ends, at once
  void recharge();                                         // to the shop for gold, and afresh when he comes back
  void recharge(Fn back);                                  // or with that instead
  void leave(const char* why);                             // says so in passing, and closes
  static void refetchGains();                              // where the server books them itself
  void allClaimed();                                       // the same for who has had all that it gives

 private:
  void open(const Args& given) final;
};
