#pragma once
#include "game/items/gain.h"
#include "game/items/remedy.h"

// What happens where the player has too little.
enum class Shortage { Remedy, Window, Toast, Server };     // Server: it is asked all the same, and answers

// Something that costs the player. Without a text there is no question.
struct Deal {
  Items cost{};
  Question question{};
  Source source{};
  Shortage shortage{};
  const char* tooLittle = "{1}不足！";                        // what a window or toast says then
  bool checkFirst = false;                                 // before the question, not only after it
};

// pay: he can and he will. left: he turned back, or can't.
void spend(Scope&, Deal, Fn pay, Fn left = {});

// The usual purchase: question, check, one command. Its store() books the cost: spentOf(GOLD, 3), or spent(gold(price)) when the reply doesn't tell.
void spend(Scope&, Deal, Request, OnReply done = {});

Request purchase(int item, Show = Show::Fly, int count = 0);   // of one that the shop sells for gold; books both. count: 1 where it is told
