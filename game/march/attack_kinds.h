#pragma once
#include <optional>

#include "game/heroes/attack.h"
#include "game/items/items.h"
#include "game/march/target_panel.h"

class Request;

// What the kinds of attacks differ in: their words, what they cost, and what the server is told.
struct AttackRules {
  const char *title, *go;                                  // go: on the button
  enum class Cost { Soldiers, Food, Stamina } cost{};      // what is said above it
  bool needsFood = false;                                  // nobody leaves without it
  const char* endsPeace = nullptr;                         // asked while the player's castle is protected
};
AttackRules rulesOf(const AttackOrder&);
Target attackTarget(const AttackOrder&, const Land&);      // as their way shows it
bool isAttack(const AttackOrder&);                         // not for those who hold the place

// They go, in this order: "12,7". way: to a city war. gone: they are on their way, or the chance has passed.
void send(Scope&, const AttackOrder&, const std::string& heroes, int way, Fn gone);
void heroesLeft();                                         // the player's heroes and marches are others now
void eatsFood(Request& march);                             // the answer says how much; who has too little is offered some

// The three ways to a city war, from 1.
struct WarWay {
  const char* title;
  int64_t stamina;
};
inline constexpr WarWay kWarWays[] = {{"单人进攻", 5}, {"友军可支援", 10}, {"友军可支援〔more〕", 20}};
std::optional<int64_t> warTime(int way, int64_t march);    // seconds until the fight; nothing where it is too far for that way
Item warCost(int way, const Json& wars);                   // stamina, or tokens for as much; wars: how many he has begun, and what that saves
