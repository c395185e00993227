#pragma once
#include <future>
#include <string>
#include <string_view>

#include "engine/json.h"

// Small texts that outlast the run, by key: settings, marks, versions. A missing one reads as "". Two clients of one home each write what they have
// changed, and leave the rest to the other.
class Store {
 public:
  std::string get(std::string_view key);
  void set(std::string_view key, std::string_view value);  // "" takes it out
  bool flush();                                            // when it returns, the disk has what was set
  bool readable() { return load(); }                       // false while its file is there and can't be read
  void reload();                                           // forgets what was not flushed
  static void update();                                    // for Director::onUpdate: what was set is written soon, without waiting for the disk

 private:
  friend Store& store();
  friend Store& secrets();
  Store(std::string_view itsFile, bool isSealed) : file(itsFile), sealed(isSealed) {}
  bool load();                                             // false while the file is there and can't be read
  void write(std::launch);
  void saveSoon();
  bool endSaving();                                        // false when the disk didn't take it: then it is still to be written
  std::string_view file;
  bool sealed, loaded = false;
  Json values = Json::map(), changes = Json::map(), underWay = Json::map();   // "" takes one out
  double due = 0;                                          // when what has changed is written
  std::future<std::string> saving{};
};
Store& store();
Store& secrets();                                          // passwords: sealed for this user on this machine, never logged
