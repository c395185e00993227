#include "game/ui/not_built.h"

#include "engine/director.h"
#include "game/ui/question.h"

namespace {
bool late = false;
}

void tellSoon() {
  if (late || director().touches.answering()) tell(Tell::Toast, runs("敬请期待"));
}

LateAnswer::LateAnswer(bool touched) { late = touched; }
LateAnswer::~LateAnswer() { late = false; }
