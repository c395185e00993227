#include "game/activities/page.h"

#include "game/ui/question.h"

void ActivityPage::open(const Args& given) {
  aid = given.el(1).as<int>();
  load();
}

void ActivityPage::leave(const char* why) {
  tell(Tell::Toast, runs(why));
  close();
}
