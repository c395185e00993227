#pragma once
#include "game/buildings/conditions.h"
#include "game/ui/dialog.h"

// What a place of the town is and can become, as its page says it.
struct SitePlan {
  int building = 0, level = 0;                             // whose picture stands there, and how far it will be
  std::string now{}, next{};
  int target = 0;                                          // what it becomes, where that is another kind
  std::vector<std::string> gains{};                        // up to three; empty ones are left out
  std::vector<Condition> conditions{};
  std::string time{}, act{};
  bool isFull = false;                                     // nothing comes after it
};

// The page of such a place: the land, what changes, what it takes, and the button at the thumb.
class SitePage : public Dialog {
 protected:
  struct Site {
    int pos = 0, kind = 0, level = 0;                      // kind: of building or field, as it is now
  };
  SitePage();
  static Site siteOf(const Json& record);                  // with what stands there now, which may have changed since
  void show(const SitePlan&, const ConditionInk& = {});
  virtual void begin() = 0;                                // the button was pressed
};

std::string buildingGain(int building);                    // what it is good for: "农田可生产粮草"
int64_t hourlyYield(int field, int level);
Source fromBuilding(int building);                         // for what its next level lacks
