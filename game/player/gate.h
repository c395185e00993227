#pragma once
#include "game/ui/question.h"

// What the player must have reached before a feature opens to him.
struct Gate {
  int level = 0, vip = 0, office = 0, mission = 0;
  int building = 0, buildingLevel = 0;
  int tech = 0;                                            // that one, or a higher one of its class
  const char* text = "";                                   // what to say else, with {1} for the number that he lacks: "{1}级开放"
};
bool allowed(const Gate&, Tell = Tell::Toast);             // Silent only asks

namespace UinfoInterface {
Json hasTaskByType(int type);                              // his unfinished task of that kind, or nothing
Json hasTaskById(int step);
bool isActivityOpen(int aid);                              // also when it is only announced
}  // namespace UinfoInterface

// The unrest of the bosses goes in steps.
namespace Uinfo {
bool checkBossUnrestInfo(bool openShop = false);           // it runs, or with openShop its shop is still open
int getBossUnrestStep();
int64_t getBossUnrestStepTime();
}  // namespace Uinfo
