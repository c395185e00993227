#pragma once
// clang-format off

// Channels of the chat, and who speaks there.
namespace ChannelType { enum Id : int { SYSTEM = 0, COUNTRY = 1, WORLD = 100, REGION = 1000, CROSS = 10000 }; }
namespace MsgType { inline constexpr const char *PLAYER = "player", *SYSTEM = "system", *GM = "gm"; }
// What a message leads to: its mtype.
namespace LinkType { enum Id : int { HERO = 141, BOOK = 142, JEWEL = 143, TREASURE = 144 }; }
