#pragma once
#include "game/net/ask.h"
#include "game/player/refetch.h"

// How a kind of player state is asked for, and what becomes of the answer. All of them stand in getters.cpp.
// The loading bundle carries the same answers as parts of one, and they go the same way.
struct Getter {
  InfoType::Id type;
  std::function<Request(const Json& of)> question;        // nothing: it comes only with the bundle or by pushes
  void (*store)(const Reply&, const Json& of) = nullptr;   // else el(2) is kept under the type
  void (*refused)() = nullptr;
  bool (*needed)() = nullptr;                              // else there is nothing to ask for

  void take(const Reply&, const Json& of) const;
};
const Getter* getterOf(InfoType::Id);
std::vector<Info> partsOf(const Info&);                    // a kind that is several in a row, else the same
void takeBundle(const Reply&, const Json&);                // all that the loading of a session brings at once
