/*
 * Gathers the ladies for one hero out of the table, in one pass, and sorts them at the end. A lady
 * gets in if she is recommended, can be called, or is owned and has no hero yet.
 */
#include "game/ladies/candidates.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/texts.h"

std::vector<Candidate> candidatesFor(int hero, const Json& owned, const Json& tokens) {
  const std::string onlyThen = tr("在线活动");                 // ladies of activities, whom nobody can look for
  std::vector<Candidate> all;
  for (const Json& row : ConfigData::rows("female_hero")) {
    const Lady own{rows::find(owned, Lady::kId, Lady{row}.id())}, lady = own ? own : Lady{row};
    const bool recommended = hero && Lady{row}.favourite() == hero && !row["fh_index"].text().empty() && row["fh_desc1"].text() != onlyThen;
    const bool callable = !own && rows::find(tokens, "itemid", lady.token())["count"].whole() >= lady.tokensNeeded();
    if (recommended || callable || (own && !own.hero())) all.push_back({lady, recommended, callable, own || (callable && !recommended)});
  }
  std::ranges::sort(all, {},
                    [](const Candidate& each) { return std::tuple(!each.recommended, each.callable, -each.lady.quality(), each.lady.id()); });
  return all;
}
