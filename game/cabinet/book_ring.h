#pragma once
#include "game/cabinet/book.h"
#include "game/core/scope.h"

// A book with all that its kind can teach around it, on a book_ring: the first on top, the others clockwise. What it lacks lies under a cover,
// but on one that is for sale. A touch explains it.
void drawRing(const Widget& ring, const Book&, bool isForSale = false);
void fanOut(Scope&, const Widget& ring);                   // they come out of the book one after the other
Widget ringPlace(const Widget& ring, int place);           // counted from 1
