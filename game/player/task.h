#pragma once
#include <string>
#include <vector>

#include "engine/json.h"
#include "game/core/rows.h"

// One of the player's tasks, as the server sends it, with what the configuration says about it.
struct Task {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int step() const { return row["step"].as<int>(); }       // its number
  int type() const { return row["type"].as<int>(); }
  bool finished() const { return row["finished"].whole() > 0; }
  bool paysTwice() const { return row["finished"].whole() == 2; }   // one of the whole world that his state was first to finish
  std::vector<int64_t> need() const { return numbers(row["typeneed"].text(), '|'); }   // what that is depends on the type

  Json guide() const;                                      // its row of the configuration; nothing for one that this client doesn't know
  bool isMain() const { return guide()["gtype"].whole() == 0; }
  std::string text(std::string_view column = "desc") const;
  bool counts() const;                                     // the player is told how far he is
  int64_t reached() const { return row["doValue"].whole(); }
  int64_t needed() const { return row["needValue"].whole(); }   // of tasks that count one thing
  std::string done() const { return std::to_string(reached()); }
  std::string goal() const;
};
namespace UinfoInterface {
Json hasTaskByType(int type);                              // his unfinished task of that kind, or nothing
Json hasTaskById(int step);
}  // namespace UinfoInterface
std::vector<Task> tasksInOrder();                          // finished ones first, then the main one
