#pragma once
#include <string>

#include "engine/json.h"

// A level of a technology: a row of the table, or what the server says of one that the player researches.
struct Tech {
  Json row{};

  static Tech of(int id);                                  // of the table; nothing for one that this client doesn't know
  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const { return row["tid"].as<int>(); }
  std::string name() const { return row["tname"].text(); }
  std::string text() const { return row["tdesc"].text(); }
  int category() const { return row["tech_category"].as<int>(); }   // a TECH_TYPE: who researches it
  int level() const { return row["tlv"].as<int>(); }
  int type() const { return row["ttype"].as<int>(); }      // what it helps
  int64_t value() const { return row["tvalue"].whole(); }  // by how much; shares in ten thousandths
  int family() const { return row["tclass"].as<int>(); }   // whose levels follow each other
  int series() const { return row["tech_series_id"].as<int>(); }
  int64_t stages() const { return row["totalstep"].whole(); }
  int64_t stage() const { return row["tstep"].whole(); }   // that he has reached
  bool finished() const { return row["finished"].whole() == 1; }
};
