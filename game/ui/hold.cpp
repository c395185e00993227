#include "game/ui/hold.h"

#include "engine/director.h"

Hold holdTouches(const Widget& except, int layer) {
  const NodePtr shield = make();
  shield->setName("shield");
  shield->setOrder(layer);
  TouchListener all;
  all.began = [except](const Finger& finger) {
    const NodePtr free = except.node();
    return !free || !free->covers(finger.at);
  };
  shield->listen(std::move(all));
  if (const NodePtr& scene = director().scene()) scene->add(shield);
  return {shield.get(), [shield](const void*) { shield->remove(); }};
}
