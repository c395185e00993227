#pragma once
#include <initializer_list>
#include <map>
#include <vector>

#include "game/world/land.h"

using LandMap = std::map<int64_t, Land>;                   // by the castle id of the first field

// What has to be taken away and built, so that what stands is what shall stand. A land whose record has changed is both.
struct LandChange {
  std::vector<int64_t> gone{}, fresh{};
};
LandChange changeOf(const LandMap& standing, const LandMap& wanted);

// The lands around the view. It remembers what the server has said of fields nearby, and builds what comes into sight.
class Lands {
 public:
  static std::vector<Spot> around(Point centre);           // all fields that can come into sight before the next question
  void take(const std::vector<Spot>& asked, const std::vector<Land>& answer);   // an answer is the whole truth about the fields asked for
  void show(Point centre);
  void redraw(std::initializer_list<int> types);           // what these look like depends on more than their records
  void cover(LandMap places);                              // what the client itself puts there; it hides what else stands on these fields
  const Land* at(Spot) const;                              // that covers this field
  bool hasTold(Spot) const;                                // whether the latest answer was about this field, also when nothing stands there
  const LandMap& all() const { return known; }             // as the server has told
  const LandMap& inSight() const { return standing; }

 private:
  void forgetFar(Point centre);

  LandMap known, standing, places;
  std::map<int64_t, int64_t> covered;                      // by field: the land on it
  std::vector<Spot> told;                                  // the fields of the latest answer
  Point centre{};
};
