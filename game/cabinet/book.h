#pragma once
#include <vector>

#include "game/cabinet/lessons.h"
#include "game/ui/widget.h"

void drawBook(const Widget& cell, const Book&);            // book_item; without a book an empty one
Json sampleBook();                                         // for the pictures of screens

std::vector<Book> looseBooks();                            // that nobody reads, the best first
Book wornBook(int hero, int slot);

bool works(const Lesson&, int hero);                       // for that one of the player's heroes, as he is now
