/*
 * Reads the text of a tutorial script into steps and picks out the places that it opens.
 * readScript() cuts it into entries and numbers, the first number being the kind, and keeps the
 * order of the script. placesOpenedBy() works on that result, so a step dropped there opens
 * nothing here either.
 */
#include "game/tasks/script.h"

#include "engine/json.h"
#include "game/core/amount.h"
#include "game/core/rows.h"

std::vector<GuideStep> readScript(std::string_view script) {
  using namespace GuideType;
  constexpr int kKnown[] = {
      SAY,          GO_TO_BUILDING, NEW_BUILDING,     NEW_FEATURE,       AUTO_JUMP,       HIDE_BUILDING, REFRESH_RESFIELD, MULTI_OPEN_BUILDING,
      REFRESH_CITY, REFRESH_WORLD,  CLOSE_ALL_DIALOG, ENABLE_AUTO_BUILD, CLOSE_CUR_DIALOG};
  constexpr int kFeatures = 5;
  std::vector<GuideStep> all;
  for (const std::string& entry : fields(script, ';')) {
    std::vector<int> values;
    for (const std::string& value : fields(entry)) values.push_back(static_cast<int>(rounded(Json(value).real())));
    // The test for empty must come first, as values[0] is read right after it.
    if (values.empty() || std::ranges::count(kKnown, values[0]) == 0) continue;
    GuideStep step{static_cast<GuideType::Id>(values[0]), {values.begin() + 1, values.end()}};
    // A feature of 6, or none at all, which value() reads as 0, drops the step. Other kinds pass
    // with whatever follows them.
    if (step.kind != NEW_FEATURE || (step.value(0) >= 1 && step.value(0) <= kFeatures)) all.push_back(std::move(step));
  }
  return all;
}

std::vector<int> placesOpenedBy(std::string_view script) {
  std::vector<int> all;
  for (const GuideStep& step : readScript(script)) {
    if (step.kind == GuideType::NEW_BUILDING) all.push_back(step.value(0));
    if (step.kind == GuideType::MULTI_OPEN_BUILDING) all.insert(all.end(), step.values.begin(), step.values.end());
  }
  return all;
}
