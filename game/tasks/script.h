#pragma once
#include <string_view>
#include <vector>

#include "game/tasks/guide_types.h"

// What the tutorial does when a task becomes the current one: "1|speech;4|place|building;13|place|place;5|feature".
struct GuideStep {
  GuideType::Id kind{};
  std::vector<int> values{};                               // what follows the kind

  int value(size_t place) const { return place < values.size() ? values[place] : 0; }
};
std::vector<GuideStep> readScript(std::string_view);       // without what this client can't do
std::vector<int> placesOpenedBy(std::string_view script);  // buildings and fields that it brings
