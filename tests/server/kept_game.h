#pragma once
#include "server/accounts.h"
#include "tests/stage.h"

// The local game without its line, as it is closed and opened again.
struct KeptGame : Stage {
  KeptGame() { begin(); }
  static std::unique_ptr<server::Accounts> another() {
    return std::make_unique<server::Accounts>([](int branch) { return std::to_string(branch); }, "players.json");
  }
  void begin() { game.reset(), game = another(); }         // the next run
  std::shared_ptr<server::Player> enter(const std::string& name, const char* password = "") {
    const Json account = game->login({name, password}).el(2).el(1), role = account["centerUser"].el(1);
    return game->enter(account["sincode"].text(), role["uid"].whole(), 2).player;
  }
  std::unique_ptr<server::Accounts> game;
};
