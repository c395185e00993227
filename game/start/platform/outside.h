#pragma once
#include <functional>
#include <string>

#include "game/core/not_built.h"
#include "game/core/platform.h"

// What the platform needs of parts that are still to come. They put themselves in.
struct Outside {
  struct User {
    int64_t uid = 0, server = 0;
    std::string serverName{};
    bool loggedIn = false, isNew = false, bound = false;
  };
  std::function<User()> user = [] { return User(); };
  std::function<Json()> player = [] { return Json(); };    // the player's record; nothing until it has come
  Fn refetchPlayer = [] { notBuilt("refetch(PLAYER)"); };
  Fn logout = [] { notBuilt("GameUI::doLogout"); };
  std::function<void(const std::string& name, const std::string& password)> accountBound = [](auto&&...) { notBuilt("GameLogin"); };
};
Outside& outside();
