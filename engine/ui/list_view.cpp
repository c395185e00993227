/*
 * Turns the scroll direction into the flow of the inner arrangement, and removes items by place
 * through item(), which gives null past the end.
 */
#include "engine/ui/list_view.h"

#include <algorithm>

ListView::ListView(Scroll direction) : ScrollView(direction) { ListView::setWay(direction); }

void ListView::setWay(Scroll direction) {
  ScrollView::setWay(direction);
  Arrangement how = inside().arrangement();
  how.flow = direction == Scroll::Sideways ? Flow::Row : Flow::Column;
  setArrangement(how);
}

void ListView::removeItem(size_t place) {
  if (const NodePtr gone = item(place)) gone->remove();
}
