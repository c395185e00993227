#pragma once
// clang-format off

// Channels of the chat.
namespace ChannelType { enum Id : int { SYSTEM = 0, COUNTRY = 1, WORLD = 100, REGION = 1000, CROSS = 10000 }; }
// What a message leads to: its mtype.
namespace LinkType { enum Id : int { HERO = 141, BOOK = 142, JEWEL = 143, TREASURE = 144 }; }
