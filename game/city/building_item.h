#pragma once
#include "game/city/plot_parts.h"
#include "game/ui/widget.h"

int plannedAt(Point onMap);                                // which building belongs on that ground; 0 elsewhere
int levelSeen(int type, int level);                        // those with few levels or none look as the palace does

// A building on the map of the city: its picture, its plate with name and level, and the panel that tells how long its work still takes.
class BuildingItem final : public Plot {
 public:
  BuildingItem(int type, const Widget& map);
  void show(const Json& row);                              // as the server lists it
  void start(BuildingState, const Json& row) override;
  void tick(BuildingState, int64_t left) override;
  void finish(const Json& row) override;
  void produce(const Json& row);                           // row: of what it makes
  void produced();                                         // it waits to be collected
  void endProducing();
  bool hasLevels() const;
  bool isReady() const { return ready; }                   // a tap collects it
  void harvest();
  void remindProduceReady() const;                         // of what waits there
  bool wantsResearch() const;                              // the library, while a task asks for it
  void guide();                                            // shows that, until it is tapped
  bool covers(Point inWorld) const;                        // with its plate and its signs
  void tapped() const;
  void dress();                                            // in the look of its age
  void broken(bool);                                       // the wall
  void canUp(bool) override;
  void show(bool) override;

  int type() const { return type_; }
  int level() const { return level_; }
  BuildingState state() const { return state_; }
  const Json& info() const { return info_; }
  const Widget& item() const override { return item_; }

 private:
  void look();
  bool isTurnOf(const Json& row) const;
  void begin(BuildingState);
  void raiseOffers() const;                                // over the roof
  void showLevel();
  void drawWall();
  void drawBuilding();

  int type_, level_ = 0;
  bool ready = false, isBroken = false;
  BuildingState state_ = BuildingState::UNLOCK;
  Json info_;
  Widget item_, plate;
  JobPanel panel;
};
