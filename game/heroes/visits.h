#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"
#include "game/items/items.h"

// Visits to heroes, of two kinds. The server keeps a record of each: free_count, endts, total_visit, and process until the divine ones are open.
namespace EventName {
inline constexpr Event HERO_VISITS_CHANGED{"hero_visits_changed"};
}   // namespace EventName

struct VisitKind {
  int id;                                                  // of its record, and of its board in the configuration
  const char *hero, *command, *question;
  int pill, way;                                           // way: what the gold is for
  int64_t one, ten;                                        // prices in gold
  Json record() const;
  bool isOpen() const;                                     // always for the good ones
  bool isFree() const { return record()["free_count"].whole() > 0; }
};
constexpr int kGoodHeroes = 214, kDivineHeroes = 213;
const VisitKind& visitKind(int id);

void fetchVisits(Scope&);                                  // before a screen of theirs shows; touches wait
enum class VisitPay { Free, Gold, Pills };
void visitHeroes(Scope&, const VisitKind&, VisitPay, int count, std::function<void(const Items&)> met);   // one or ten; books what they bring
