#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// What a server says of a player: of him, of another one, or of a role in a list.
struct Profile {
  static constexpr std::string_view kUid = "uid";          // for rows::find() and the like
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t uid() const { return row[kUid].whole(); }
  std::string name() const { return row["uname"].text(); }
  int level() const { return row["ulevel"].as<int>(); }
  int vip() const { return row["vip"].as<int>(); }
  int state() const { return row["ustate"].as<int>(); }    // 1 to 3, 0 without one
  int head() const { return row["uphoto"].as<int>(); }
  bool online() const { return !row["online"] || row["online"].flag(); }   // where the record doesn't say, he is
  int office() const { return row["uoffice_lv"].as<int>(); }
  int post() const { return row["uchief"].as<int>(); }     // what he is in his state, of Post
  bool tellsHead() const { return static_cast<bool>(row["uphoto"]); }   // of some the server says less
  bool tellsOffice() const { return static_cast<bool>(row["uoffice_lv"]); }
  bool tellsPower() const { return static_cast<bool>(row["upower"]); }
  int64_t power() const { return row["upower"].whole(); }
  int64_t experience() const { return row["uexp"].whole(); }
  bool risesByFriends() const { return row["lv_step"].flag(); }   // to his next level, in place of experience
  int64_t friendship() const { return row["lv_point"].whole(); }   // points towards that level
  int area() const { return row["world_pos"].as<int>(); }  // where his castle stands
  int64_t gold() const { return row["ugold"].whole(); }
  int64_t created() const { return row["create_ts"].whole(); }
};
