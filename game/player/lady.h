#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// A lady whom the player has won. Whom he knows by her tokens alone is a row of the configuration.
struct Lady {
  static constexpr std::string_view kId = "fhid";
  static constexpr int kMarries = 5, kMostIntimate = 50;   // levels of what she feels for her hero
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const { return row[kId].as<int>(); }
  bool owned() const { return row && !row["fh_itemid"]; }
  int hero() const { return row["h_id"].as<int>(); }       // whom she serves, or 0
  int quality() const { return row["fh_qua"].as<int>(); }
  int level() const { return row["fh_flv"].as<int>(); }
  int64_t points() const { return row["fh_flv_exp"].whole(); }
  bool married() const { return row["status"].flag(); }
  bool hasChild() const { return row["isborn"].flag(); }   // one that still lives at home
  int64_t nextMeeting() const { return row["add_fexp_ts"].whole(); }   // when they may meet again
  Lady former() const { return {row["rebackInfo"]["fh_flv"] ? row["rebackInfo"] : row["reback"]}; }   // as she was to the hero whom she has left
  bool mayReturn() const { return former().level() > level(); }

  Json known() const;                                      // her row of the configuration
  std::string name() const { return known()["fh_name"].text(); }
  int hobby() const { return known()["fh_hobby"].as<int>(); }
  int favourite() const { return known()["fh_hid_ex"].as<int>(); }     // the hero whom she strengthens most, or 0
  int general() const { return known()["fh_state_hero_hid"].as<int>(); }   // of the states, whom she can visit, or 0
  int token() const { return known()["fh_itemid"].as<int>(); }
  int64_t tokensNeeded() const;                            // to win her, or for her next quality; 0 at the highest
};
