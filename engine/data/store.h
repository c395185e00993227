#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// Small texts that outlast the run, by key: settings, marks, versions. A missing one reads as "".
class Store {
 public:
  std::string get(std::string_view key);
  void set(std::string_view key, std::string_view value);  // "" takes it out
  bool flush();                                            // when it returns, the disk has what was set
  void reload() { loaded = changed = false; }              // forgets what was not flushed

 private:
  friend Store& store();
  friend Store& secrets();
  Store(std::string_view itsFile, bool isSealed) : file(itsFile), sealed(isSealed) {}
  void load();
  std::string_view file;
  bool sealed, loaded = false, changed = false;
  Json values;
};
Store& store();
Store& secrets();                                          // passwords: sealed for this user on this machine, never logged
