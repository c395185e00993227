#pragma once
#include "tests/stage.h"

// In the city, to open the list of activities at one of them.
class ActivityStage : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void enter(int aid) {
    showDialog("ActivityList", aid);
    pass(0.3);
  }
};
