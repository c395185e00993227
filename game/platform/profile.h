#pragma once
#include <string>

#include "engine/json.h"

// What a server says of a player: of him, of another one, or of a role in a list.
struct Profile {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t uid() const { return row["uid"].whole(); }
  std::string name() const { return row["uname"].text(); }
  int level() const { return row["ulevel"].as<int>(); }
  int vip() const { return row["vip"].as<int>(); }
  int state() const { return row["ustate"].as<int>(); }    // 1 to 3, 0 without one
  int head() const { return row["uphoto"].as<int>(); }
  bool online() const { return !row["online"] || row["online"].flag(); }   // where the record doesn't say, he is
  int office() const { return row["uoffice_lv"].as<int>(); }
  int64_t gold() const { return row["ugold"].whole(); }
  int64_t created() const { return row["create_ts"].whole(); }
};
