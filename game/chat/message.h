#pragma once
#include "game/platform/profile.h"

// What somebody has said in the chat. The record tells of him, too.
struct Message {
  Json row{};

  Profile speaker() const { return {row}; }
  bool ofServer() const { return speaker().uid() == 0; }
  int channel() const { return row["channel"].as<int>(); } // of ChannelType
  int type() const { return row["mtype"].as<int>(); }      // what it leads to, of LinkType; of the server: what it is about
  int64_t time() const { return row["ts"].whole(); }
  std::string text() const { return row["msg"].text(); }
  std::string longText() const { return row["msg_ex"].text(); }   // in its place, where there is one
  std::string data() const { return row["data"].text(); }  // of the link
  bool isOld() const { return row["isHistory"].flag(); }
};
