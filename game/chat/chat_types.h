#pragma once
// clang-format off

// Channels of the chat.
namespace ChannelType { enum Id : int { SYSTEM = 0, COUNTRY = 1, WORLD = 100, REGION = 1000, CROSS = 10000 }; }
// What a message leads to: its mtype.
namespace LinkType {
enum Id : int {
  BATTLE = 10, CASTLE = 11, SCOUTING = 12, DUEL = 13, GATHERING = 14, BROTHERS = 15, WAR = 20, CALL = 21, TOWNS = 22,
  HERO = 141, BOOK = 142, JEWEL = 143, TREASURE = 144
};
}
