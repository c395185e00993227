#pragma once
#include "game/items/items.h"
#include "game/net/ask.h"

// How a gain is announced. None: somebody else does it later. News: only by the windows of new heroes and ladies, which the others open too.
enum class Show { None, News, Toast, Toasts, Window, Toy, Toys, Fly };

// What the player gains or spends, of whatever kind: first the store, then the notice.
void addItems(const Items&, Show = Show::Toast);
void reduceItems(const Items&);                            // of equipment and treasures by the number of the piece; never more than there is
struct GainNotice {
  bool showexp = false;                                    // also the experience of the lord
};
void showAddItemsMessage(const Items&, GainNotice = {});   // the notice alone

// For Request::store().
OnReply gained(int element, Show = Show::Toast);           // what that element of the reply names
OnReply spent(int element);
OnReply spent(Items cost);                                 // when the reply doesn't tell
OnReply spentToday(Items cost);                            // nor does it, and each day begins anew: the price may have changed under his question
OnReply spentOf(int item, int element);                    // the element is a mere number

namespace UinfoInterface {
void getSysStagingData();                                  // fetches gifts that wait for him
}
