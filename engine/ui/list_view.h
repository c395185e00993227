#pragma once
#include "engine/ui/scroll_view.h"

// A column or row of items of different sizes. Hidden ones take no room. Places count from 0; one that is not there is harmless.
class ListView : public ScrollView {
 public:
  explicit ListView(Scroll way = Scroll::Upright);
  void setWay(Scroll) override;                            // Sideways is a row, all else a column
  const std::vector<NodePtr>& items() const { return inside().children(); }
  NodePtr item(size_t place) const { return place < items().size() ? items()[place] : nullptr; }
  void removeItem(size_t place);
  float gap() const { return inside().arrangement().gap; }

 protected:
  ListView(const ListView&) = default;
  NodePtr clone() const override { return NodePtr(new ListView(*this)); }
};
