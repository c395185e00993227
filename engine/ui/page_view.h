#pragma once
#include "engine/ui/list_view.h"

// Pages side by side, each as large as the view, which always comes to rest on one of them. They count from 1.
class PageView : public ListView {
 public:
  PageView() : ListView(Scroll::Sideways) {}
  int page() const;                                        // the one that shows most
  int pages() const;                                       // at least 1
  bool held() const { return from != 0; }                  // a finger is turning it
  void turnTo(int page, double seconds = 0.4);
  void onTurn(std::function<void(int page)>);              // a finger has let go, and this page comes

 protected:
  PageView(const PageView&) = default;
  NodePtr clone() const override { return NodePtr(new PageView(*this)); }
  void arrange() override;
  void pull(Phase, const Finger&) override;

 private:
  int from = 0;                                            // the page that showed when the finger came
  std::function<void(int)> turned;
};
