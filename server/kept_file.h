#pragma once
#include <string>

#include "engine/json.h"

namespace server {

// What outlasts the program, in a file of the own folder; without a name nothing does. Damage stops nobody, and a second game beside this one
// can't write over it.
class KeptFile {
 public:
  explicit KeptFile(std::string_view name);
  ~KeptFile();
  KeptFile(const KeptFile&) = delete;
  Json read();
  void write(const Json&);                                 // only what has changed since

 private:
  void giveUp();
  std::string path, last{};
  int lock = -1;                                           // while it is ours
};

}  // namespace server
