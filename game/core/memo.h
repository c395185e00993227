#pragma once
#include <string>

#include "game/core/scope.h"

// How long a memo lasts. Player: on this device, for the account; Role: for the account on one server.
enum class Keep { Session, Run, Device, Player, Role };

// Something to remember: "do not ask again", "seen", the step of a guide, a switch of the device.
// Memos of the same key and lifetime share what they remember.
class Memo {
 public:
  explicit Memo(const Scope&);                             // forgotten when the scope ends: Memo skip{shown}
  Memo(std::string_view key, Keep);
  Json value() const;
  bool flag() const { return value().flag(); }
  void set(Json = true);
  void forget() { set({}); }

 private:
  struct Mark {
    std::weak_ptr<const void> life;                        // of the scope, when it was set
    Json value;
  };
  std::string place() const;
  const Scope* scope = nullptr;
  std::shared_ptr<Mark> mark;                              // copies share it
  std::string key;
  Keep keep{};
};

void rememberFor(int64_t player, int64_t server);          // whose memos Keep::Player and Keep::Role are; the login says so
