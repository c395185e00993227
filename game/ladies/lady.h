#pragma once
#include <string>
#include <vector>

#include "game/config/abilities.h"
#include "game/net/ask.h"
#include "game/player/lady.h"
#include "game/ui/runs.h"

Lady ladyBy(int id);                                       // as the player has her, else as everybody knows her

// All whom he has or could win, as the screen lists them. tokens: {itemid, count}; heroes: his, who are to be found where they serve.
enum class LadyStanding { Callable, Serves, Rests, Unknown };  // in this order
struct ListedLady {
  Lady lady{};
  LadyStanding standing{};
};
std::vector<ListedLady> listLadies(const Json& owned, const Json& tokens, const Json& heroes);

// She and her hero, or somebody who could be.
struct Couple {
  Lady lady{};
  int hero = 0;

  bool isFavoured() const { return hero && lady.favourite() == hero; }   // she strengthens him most
  int64_t match() const;                                   // stars
  int64_t speed() const;                                   // by which they grow fond of each other, in percent
  Abilities gains(int quality) const;                      // what she gives him when she is that good
};

struct Intimacy {
  int level = 0;
  int64_t points = 0;                                      // towards the next one
  bool operator==(const Intimacy&) const = default;
};
int64_t pointsOf(int level);                               // that fill it
Intimacy grown(Intimacy, int64_t points);

// What gold restores of what she once felt.
struct WayBack {
  int level = 0;
  int64_t points = 0, gold = 0;
  bool operator==(const WayBack&) const = default;
};
WayBack wayBack(const Lady&);

// Their child at home: a year passes in an hour.
struct Childhood {
  int64_t age = 0;
  double percent = 0;
  bool isOver = false;
  bool operator==(const Childhood&) const = default;
};
Childhood childhood(const Lady&, int64_t now);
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
