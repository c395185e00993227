#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/painter/values.h"

// A picture put together from templates, with no more of them than it shows.
struct Figure {
  std::string tag, pieces, body;                           // "<svg ...>", what goes into <defs>, what is drawn
  std::string attribute(std::string_view name) const;      // of the tag
};

// The drawings of a folder, svg with places for values. What stands in <defs> is a piece: a picture holds those that it shows. Names (ids)
// are known inside of their drawing, those of defs.svg everywhere. <drawing draw="thing" kind="jar"/> is another drawing with values of
// its own, its 0 0 at the same place.
class Templates {
 public:
  explicit Templates(const std::filesystem::path& folder);

  // Both throw std::runtime_error with a sentence on an unknown template; figure() also on an unknown piece or value.
  Figure figure(std::string_view name, const Values&) const;
  bool takes(std::string_view name, std::string_view value) const;

  struct Template {
    std::string tag, body;
    std::vector<std::string> pieces;
    std::map<std::string, size_t, std::less<>> names;      // the piece that holds a name; kBody: it is always there
    Places places;
  };
  static constexpr size_t kBody = ~size_t{0};
  const Template& find(std::string_view name) const;

 private:
  std::map<std::string, Template, std::less<>> all;
};
