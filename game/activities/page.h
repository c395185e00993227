#pragma once
#include "game/player/activity.h"
#include "game/ui/managers.h"

// The page of an activity, beside their list. It is opened with the number of its activity.
class ActivityPage : public Dialog {
 protected:
  int aid = 0;
  virtual void load() = 0;                                 // at each showing: asks for what it shows
  void leave(const char* why);                             // says so in passing, and closes

 private:
  void open(const Args& given) final;
};
