#pragma once
#include "engine/json.h"

// What helps the player for a while: a row of BUFF_USER.
struct UserBuff {
  Json row{};

  int id() const { return row["buffid"].as<int>(); }
  int type() const { return row["type"].as<int>(); }       // a USER_BUFF_TYPE
  int64_t value() const { return row["int_value"].whole(); }
  int64_t end() const { return row["end_ts"].whole(); }
  bool ran() const {                                       // when the server told
    const int64_t told = row["svc_ts"].whole();
    return row["create_ts"].whole() <= told && told < end();
  }
};
