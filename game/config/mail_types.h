#pragma once
#include <cstdint>
// clang-format off

// Kinds of mails: as the server counts them, and as the mailbox sorts them.
namespace MailType {
enum Id : int {
  BATTLE_NORMAL = 1, SYSTEM = 2, PRIVATE = 3, IVT = 4, BATTLE_STATE = 5, COLLECT = 6, UPDATE = 7, BATTLE_CITY = 8, COLLECT_BATTLE = 9
};
}
namespace MailDisplayType { enum Id : int { SYSTEM = 1, BATTLE = 2, WILD = 3, PRIVATE = 4 }; }
// clang-format on

constexpr int kMailsAPage = 10;                            // that the server sends at once
constexpr MailDisplayType::Id pageOfMail(int64_t type) {   // of the mailbox, which shows it
  switch (type) {
    case MailType::SYSTEM:
    case MailType::UPDATE: return MailDisplayType::SYSTEM;
    case MailType::PRIVATE: return MailDisplayType::PRIVATE;
    case MailType::BATTLE_NORMAL:
    case MailType::COLLECT:
    case MailType::COLLECT_BATTLE: return MailDisplayType::WILD;
    default: return MailDisplayType::BATTLE;
  }
}
