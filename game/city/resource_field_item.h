#pragma once
#include <optional>

#include "game/city/harvest_ranks.h"
#include "game/city/plot_parts.h"
#include "game/player/building.h"
#include "game/player/field_opening.h"

// A place for a field around the town, with what stands and goes on there.
class ResourceFieldItem final : public Plot {
 public:
  enum Way { Mission, Plan, Battle, Rescue };              // how it is opened while it is locked

  ResourceFieldItem(int pos, const Widget& map, Point place);
  void show(const Json& row);                              // as the server lists it
  void start(BuildingState, const Json& row) override;
  void tick(BuildingState, int64_t left) override;
  void finish(const Json& row) override;
  void levy(HARVEST_TYPE::Id);                             // what a levy would bring, while nothing is built there
  void dress();                                            // in the light of the season
  void canUp(bool) override;
  void show(bool) override;

  int pos() const { return pos_; }
  int type() const { return type_; }                       // what it yields now; the area around it keeps its kind
  int level() const { return Building{info_}.level(); }
  BuildingState state() const { return state_; }
  bool raided() const;                                     // by robbers; the first one of its kind, so nothing stands around it
  int nextType() const;                                    // what it is being turned into; else 0
  bool canUp() const;
  const Json& info() const { return info_; }
  const Widget& item() const override { return item_; }
  double away(Point inWorld) const;                        // 0 in its middle, 1 at the edges of its ground
  bool hasSignAt(Point inWorld) const;                     // of a levy, or of the way to open it
  FieldOpening opening() const;

 private:
  void take(const Json& row, int level);
  void look();
  void showLevel();
  void showSign();
  bool works() const { return state_ > BuildingState::NORMAL; }

  int pos_, type_;
  BuildingState state_ = BuildingState::NONE;
  HARVEST_TYPE::Id levy_ = HARVEST_TYPE::NONE;
  bool hidden = false;
  Json info_;
  Widget map, item_, plate, sign;
  std::optional<JobPanel> panel;                           // since its first work
};
