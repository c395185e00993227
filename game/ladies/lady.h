#pragma once
#include <string>
#include <vector>

#include "game/ladies/couple.h"
#include "game/net/ask.h"
#include "game/ui/runs.h"

Lady ladyBy(int id);                                       // as the player has her, else as everybody knows her

// All whom he has or could win, as the screen lists them. tokens: {itemid, count}; heroes: his, who are to be found where they serve.
enum class LadyStanding { Callable, Serves, Rests, Unknown };  // in this order
struct ListedLady {
  Lady lady{};
  LadyStanding standing{};
};
std::vector<ListedLady> listLadies(const Json& owned, const Json& tokens, const Json& heroes);

// Their child on the screen.
std::string childPicture(const Json& child, int64_t age);
std::string kindOfChild(const Json& child);                // "后勤"
std::string promiseOf(const Json& child);                  // what becomes of it, in two lines
std::string helpOf(const Json& child);                     // what it gives its father

// What stands below a couple: their days together, their child, or what a story brought them.
struct Board {
  enum Say { Nothing, Advice, Birth, Love, Hope, Once, OnceAndHope };
  const char* panel = "pnl_no_children";
  Say say = Nothing;
  const char* button = "";                                 // the one that leads on
  bool back = false;                                       // the way back to what she felt before
};
Board board(const Lady&, int64_t now, bool seen);          // seen: what their last meeting brought
Runs hopeOf(int64_t children);                             // when a couple with so many may have another one

void refetchLadies(Scope&, Fn then = {});                  // after a change: what they are, and the heroes whom they help; no touches meanwhile
OnReply ladiesChanged(const Scope&, Fn then = {});         // for Request::store(): the same, also when the screen has gone

void drawLady(const Widget& cell, const Lady&, bool grey = false);   // face, quality and name
void drawAbilities(const Widget& holder, std::string_view name, const Abilities&);   // three ability_line: name_1, ...
void drawMatch(const Widget& stars, int64_t match);        // star_1, ...
