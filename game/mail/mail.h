#pragma once
#include <string>

#include "engine/json.h"
#include "game/config/mail_types.h"
#include "game/platform/profile.h"

// A mail, by the names of the server's record.
struct Mail {
  static constexpr std::string_view kId = "mid";
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t id() const { return row[kId].whole(); }
  int type() const { return row["mtype"].as<int>(); }
  int64_t time() const { return row["ts"].whole(); }
  bool isRead() const { return row["isread"].whole() == 1; }
  bool isLocked() const { return row["is_lock"].whole() == 1; }
  Json gift() const { return row["content2"]; }            // items, also when he has them already
  bool hasGift() const { return !gift().text().empty() && !row["isget"].flag(); }   // that still waits
  std::string title() const;
  std::string text() const;
  Json content() const;                                    // of letters and reports, whose text is a record
};

// What scouts have seen, or that somebody has scouted the player's castle.
struct Scouting {
  Json row{};
  explicit operator bool() const { return static_cast<bool>(row); }
  bool isOwn() const { return row["type"].whole() == 1; }
  bool byEnemy() const { return row["type"].whole() == 2; }
  int steps() const { return row["isSucceed"].as<int>(); } // that have succeeded, of three
  Profile lord() const { return {row["userInfo"]}; }       // whose castle, or who sent them
};

// Of any record with ts and date, as reports have them too. The date is the server's own clock, whatever the device thinks of it.
std::string mailTime(const Json& record, int64_t earlier = 0);   // "12-31 19:20"; earlier: so many seconds before
std::string daysLeft(const Json& record);                  // "邮件6天后删除"
int64_t ownUid();                                          // as reports name the player
