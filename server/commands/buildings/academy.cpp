// The academy: technologies, each level in stages of which it does one at a time.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/bonuses.h"
#include "server/commands/buildings/office.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/production.h"
#include "server/purse.h"

namespace server {
namespace {

// Levels of technology are offered, paid for, worked on as TECH productions and counted stage by
// stage. A request to research is checked against the requirements, takes the price and starts the
// one production; collecting it books a stage. Counts for levels under way lie in the world under
// techStages, while completed levels are rows of getTechFinishedInfo, and the last stage moves a
// level from the one to the other. Until then, each further stage is another round of paying,
// waiting and collecting.
constexpr int kResearcher = 2;                             // kind of talent
constexpr const char *kFinished = "getTechFinishedInfo", *kStages = "techStages";          // stages: of levels that have been begun

// The highest finished level of the class counts, so rows of its lower levels may stay in the
// list. A class with no finished row gives 0.
int64_t levelOf(const Player& player, const Json& techClass) {           // that is finished
  int64_t best = 0;
  const Json finished = player.data(kFinished);
  for (const Json& each : finished)
    if (const Json tech = ConfigData::find("tech", each["tid"].whole()); tech["tclass"] == techClass) best = std::max(best, tech["tlv"].whole());
  return best;
}

// blvneed is read as building|level, and with fewer than two numbers no building is asked for. The
// level need only lie above the finished one: with level 2 done, level 4 passes that test as well
// as level 3, so any order between them has to come from tidneed.
bool isOffered(const Player& player, const Json& tech) {
  const std::vector<int64_t> need = numbers(tech["blvneed"].text(), '|');
  const Json before = ConfigData::find("tech", tech["tidneed"].whole());
  const bool isBuilt = need.size() < 2 || player.levelOf(need[0]) >= need[1];
  return isBuilt && levelOf(player, tech["tclass"]) < tech["tlv"].whole() && (!before || levelOf(player, before["tclass"]) >= before["tlv"].whole());
}

Json openTechnologies(const Player& player) {
  Json open = Json::array();
  const auto add = [&open](const Json& tech, int finished, const Json& stage) {
    open.add(Json::map({{"tid", tech}, {"finished", finished}, {"tstep", stage.whole()}, {"ts", 0}, {"nextts", 0}}));
  };
  const Json finished = player.data(kFinished), stages = player.world[kStages];
  // A finished level no longer has a count in techStages, so its full number of stages is read
  // from the configuration.
  for (const Json& each : finished) add(each["tid"], 1, ConfigData::find("tech", each["tid"].whole())["totalstep"]);
  for (const Json& tech : ConfigData::rows("tech"))
    if (isOffered(player, tech)) add(tech["tid"], 0, stages[tech["tid"].text()]);
  return open;
}

Json slotOf(Player& player) {                              // as the client is told
  const Json job = findProduction(player, ProduceType::TECH), data = job["data"];
  const int64_t talent = hires(player, kResearcher).el(1)["talent_id"].whole();
  const bool hasHelped = talentSeconds(player, ProduceType::TECH) > 0 && data["acc_time"].whole() == 0;
  return Json::map({{"team_id", TECH_TYPE::NORMAL_TECH},
                    {"tid", data["tid"].whole()},
                    {"isused", job ? 1 : 0},
                    {"start_ts", data["begin_ts"].whole()},
                    {"finish_ts", data["finish_ts"].whole()},
                    {"left_ts", job["leftTime"].whole()},
                    {"talent_id", hasHelped ? talent : 0}});
}

Json research(Player& player, int64_t tech) {
  const Json plan = ConfigData::find("tech", tech);
  if (!plan || !isOffered(player, plan)) return refuse("尚未解锁");
  if (findProduction(player, ProduceType::TECH)) return refuse("正在研究");
  const std::string price = plan["needitem"].text();
  // Whatever can refuse comes before the payment, since no later step gives the price back.
  if (!pay(player, price)) return tooPoor(player, price);
  produce(player, ProduceType::TECH, researchSeconds(player, plan), Json::map(), Json::map({{"tid", tech}}));
  return ok(slotOf(player), price);
}

// With a totalstep of 3, the first two calls store 1 and 2; the third drops the count, adds the
// finished row and tells the city. It doesn't check that any work was done, so call it once for
// each production collected.
int64_t finishStage(Player& player, int64_t tech) {        // answers how many of that level are done now
  const std::string name = std::to_string(tech);
  const int64_t done = player.world[kStages][name].whole() + 1;
  const Json plan = ConfigData::find("tech", tech);
  if (done < plan["totalstep"].whole()) {
    player.set(kStages, name, done);
  } else {
    player.change(kStages, [&](Json& stages) { stages.remove(name); });
    player.change(kFinished, [&](Json& finished) { finished.add(Json::map({{"tid", tech}})); });
    tellOfCity(player, fmt::format("太学院研成#5{}Lv.{}#", plan["tname"].text(), plan["tlv"].whole()));
  }
  return done;
}

Json collectResearch(Player& player) {
  const Json ready = collect(player, ProduceType::TECH), tech = ready["data"]["tid"];
  // The stage is booked only on the branch where a production was collected; tid is the one that
  // research put into its data.
  return ready ? ok(Json::map({{"tid", tech}, {"tstep", finishStage(player, tech.whole())}})) : refuse("尚未完成");
}

const Command replies[] = {
    {"getTechInfo",
     [](Player& player, const Json&) {
       return ok(openTechnologies(player), Json::array({slotOf(player)}), hires(player, kResearcher), talentOffer(player, kResearcher));
     }},
    {"addRes2Tech", [](Player& player, const Json& arguments) { return research(player, arguments.el(1).whole()); }},
    {"gainTech", [](Player& player, const Json&) { return collectResearch(player); }},
};

}  // namespace
}  // namespace server
