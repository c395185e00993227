#pragma once
#include "game/core/scope.h"
#include "game/net/ask.h"
#include "game/player/tech.h"
#include "game/ui/runs.h"

// The next level of a technology, and how far its research is.
struct Technology : Tech {
  enum State { AtWork, Ready, Begun, Open };               // Ready: a stage can be collected
  State state = Open;
  int64_t done = 0;                                        // stages
};

// The stage that the academy is at, or that waits to be collected. It does one at a time.
struct Research {
  int tech = 0, talent = 0;                                // talent: who has made this stage shorter
  int64_t begin = 0, end = 0;
  explicit operator bool() const { return tech != 0; }
};
Research readResearch(const Json& slot);

// One of each series: what is at work, then the chosen one, what has been begun, what is new, and the rest.
std::vector<Technology> readTechnologies(const Json& open, const Research&, int64_t now, int chosen = 0);

// The academy's screens share what the server told last.
namespace Academy {
void fetch(Scope&, OnReply then);
void begin(const Json& slot);                              // research has begun
void forget();                                             // when its screen opens, so that it shows nothing old
const Json& open();                                        // levels that he may research or has finished: tid, finished, tstep
const Research& research();
std::vector<Technology> technologies(int chosen = 0);
}  // namespace Academy

// Which levels are finished. Whoever has one has all before it.
class Known {
 public:
  Known();
  bool has(const Tech& tech) const;
  bool has(int tech) const;

 private:
  std::vector<std::pair<int64_t, int64_t>> levels;         // by class
};

std::string techPicture(const Tech&);
int64_t academyLevelFor(const Tech&);
void tellAcademyLevelFor(const Tech&);
bool hasLevels(const Tech&);                               // it is shown with its level
std::string techLine(const Tech&);                         // the first line of what it brings
Runs techText(std::string_view description, Color, float size);   // all of it
