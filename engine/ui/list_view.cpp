#include "engine/ui/list_view.h"

#include <algorithm>

ListView::ListView(Scroll direction) : ScrollView(direction) { ListView::setWay(direction); }

void ListView::setWay(Scroll direction) {
  ScrollView::setWay(direction);
  Arrangement how = inside().arrangement();
  how.flow = direction == Scroll::Sideways ? Flow::Row : Flow::Column;
  setArrangement(how);
}

size_t ListView::placeOf(const Node& item) const { return static_cast<size_t>(std::ranges::find(items(), &item, &NodePtr::get) - items().begin()); }

void ListView::removeItem(size_t place) {
  if (const NodePtr gone = item(place)) gone->remove();
}

void ListView::setGap(float gap) {
  Arrangement how = inside().arrangement();
  how.gap = gap;
  setArrangement(how);
}
