#pragma once
#include "game/activities/page.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"

// A page of steps: what tells one from the other.
struct Goals {
  Tiers (*read)(const Reply& info);                        // the answer to "getAct124Info"
  Runs (*aim)(const Tier&) = nullptr;
  ClaimLook look{};
  Tell refusal = Tell::Toast;                              // of a claim
  Json (*after)(const Reply& info, const Reply& claimed, int step) = nullptr;   // the info from then on; without it that step is taken
  RewardLadder::Before before = readyFirst;
  const char *list = "list_reward", *cell = "reward_row";
  const char* question = nullptr;                          // where it has another name
};

// Asks for them, draws and claims them, and keeps their red point. An info without a field says that he has had all of it.
class GoalPage : public ActivityPage {
 public:
  explicit GoalPage(const Goals& itsGoals) : goals(itsGoals) {}

 protected:
  void load() override;
  void closed() override;
  void refresh() override { ladder.show(goals.read(info)); }   // after each info
  virtual void draw(const Widget& cell, const Tier&);
  virtual void claimed();
  virtual bool calls() const { return anyReady(ladder.tiers()); }   // whether he can claim something
  virtual void claim(int step);
  void begin();                                            // without the clock
  void fetch();
  virtual Request claiming(int step) const;

  const Goals& goals;
  Reply info;
  RewardLadder ladder{shown, ui[goals.list], goals.cell, [this](const Widget& cell, const Tier& step) { draw(cell, step); }, goals.before};

 private:
  bool hasClaimed = false;
};

Runs progress(const char* text, const Tier&, std::initializer_list<Json> values);   // "累计消费{1}元宝|  {2}|/{3}"
Runs progress(const char* text, const Tier&);              // needed, reached, needed
