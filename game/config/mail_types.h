#pragma once
// clang-format off

// Kinds of mails: as the server counts them, and as the mailbox sorts them.
namespace MailType {
enum Id : int {
  BATTLE_NORMAL = 1, SYSTEM = 2, PRIVATE = 3, IVT = 4, BATTLE_STATE = 5, COLLECT = 6, UPDATE = 7, BATTLE_CITY = 8, COLLECT_BATTLE = 9
};
}
namespace MailDisplayType { enum Id : int { SYSTEM = 1, BATTLE = 2, WILD = 3, PRIVATE = 4 }; }
