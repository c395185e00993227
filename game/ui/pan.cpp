#include "game/ui/pan.h"

#include "engine/touch.h"

void onPan(const Widget& widget, Pan pan) {
  struct Path {
    int finger = -1;
    Point all;
  };
  const NodePtr node = widget.node();
  if (!node) return;
  const auto path = std::make_shared<Path>();
  const auto rules = std::make_shared<const Pan>(std::move(pan));
  TouchListener listener;
  listener.takesOver = true;
  listener.began = [node = node.get(), path, rules](const Finger& finger) {
    if (path->finger >= 0 || !node->covers(finger.at) || (rules->began && !rules->began(node->toLocal(finger.at)))) return false;
    const bool isDrag = finger.at != finger.start;         // taken over from something that lies on the map
    *path = {finger.id, isDrag ? Point{rules->limit + 1, 0} : Point{}};
    if (isDrag && rules->moved) rules->moved(finger.at - finger.start);
    return true;
  };
  listener.moved = [path, rules](const Finger& finger) {
    path->all = path->all + Point{std::abs(finger.step.x), std::abs(finger.step.y)};
    if (rules->moved) rules->moved(finger.step);
  };
  listener.cancelled = [path, rules](const Finger&) {
    path->finger = -1;
    if (rules->cancelled) rules->cancelled();
  };
  listener.ended = [node = node.get(), path, rules](const Finger& finger) {
    path->finger = -1;
    if (rules->ended) rules->ended(finger.speed);
    if (rules->tapped && std::max(path->all.x, path->all.y) <= rules->limit) rules->tapped(node->toLocal(finger.at));
  };
  node->listen(std::move(listener));
}
