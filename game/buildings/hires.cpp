/*
 * Turns the rows of an answer into hires, finds the first of a kind in them, and weighs talents
 * against each other by their buff in the table.
 */
#include "game/buildings/hires.h"

#include <algorithm>

#include "game/config/config_data.h"
#include "game/core/rows.h"

namespace {

template <class Test> std::optional<Hire> firstOf(const std::vector<Hire>& hires, Test test) {
  const auto found = std::ranges::find_if(hires, test);
  return found == hires.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

// Keeps the order of the rows, which decides whom lastHire() and activeHire() find first.
std::vector<Hire> readHires(const Json& rows) {
  std::vector<Hire> hires;
  for (const Json& row : rows)
    hires.push_back({row["talent_type"].as<int>(), row["talent_id"].as<int>(), row["ts"].whole(), row["ser_time"].whole()});
  return hires;
}

std::optional<Hire> lastHire(const std::vector<Hire>& hires, int kind) {
  return firstOf(hires, [kind](const Hire& hire) { return hire.kind == kind; });
}
std::optional<Hire> activeHire(const std::vector<Hire>& hires, int kind) {
  return firstOf(hires, [kind](const Hire& hire) { return hire.kind == kind && hire.active(); });
}

Talent Talent::of(int id) { return {ConfigData::find("talent", id)}; }

int64_t talentStrength(int talent) {
  constexpr int kOfficer = 3;                              // "1|300,2|300,...": the same for each resource
  const Talent who = Talent::of(talent);
  if (who.kind() != kOfficer) return who.row["buff"].whole();
  const std::string shares = who.row["buff"].text();
  // Of "1|300,2|300" the part before the comma is "1|300", whose last number is 300. Without a
  // comma the whole text is used.
  return numbers(shares.substr(0, shares.find(',')), '|').back();
}

// If than has no row, the answer is yes without looking at talent. Equal strength isn't better.
bool isBetterTalent(int talent, int than) { return !Talent::of(than) || talentStrength(talent) > talentStrength(than); }
