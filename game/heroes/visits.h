#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"
#include "game/heroes/visit_board.h"
#include "game/items/items.h"

// Visits to heroes, of two kinds. The server keeps a record of each.
namespace EventName {
inline constexpr Event HERO_VISITS_CHANGED{"hero_visits_changed"};
}  // namespace EventName

struct VisitRecord {
  Json row{};

  bool isFree() const { return row["free_count"].whole() > 0; }
  int64_t end() const { return row["endts"].whole(); }     // then the next one is free, or the way to the divine ones closes
  Json progress() const { return row["process"]; }         // percent of that way
  int64_t visits() const { return row["total_visit"].whole(); }
};
struct VisitKind {
  int id;                                                  // of its record, and of its board in the configuration
  const char *hero, *command, *question;
  int way;                                                 // what the gold is for
  VisitPrice price;
  VisitRecord record() const;
  bool isOpen() const;                                     // always for the good ones
  bool isFree() const { return record().isFree(); }
};
const VisitKind& visitKind(int id);

void fetchVisits(Scope&);                                  // before a screen of theirs shows; touches wait
enum class VisitPay { Free, Gold, Pills };
void visitHeroes(Scope&, const VisitKind&, VisitPay, int count, std::function<void(const Items&)> met);   // one or ten; books what they bring
