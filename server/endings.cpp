#include "server/endings.h"

#include "engine/log.h"
#include "engine/time.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/mail.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kRuns = "runs";                      // by activity: its record, and "over": which endings have come

struct Rule {
  int64_t activity, before;
  Ending::Act act;
};
std::vector<Rule>& rules() {
  static std::vector<Rule> all;                            // they enter themselves before main() starts
  return all;
}
std::multimap<int64_t, std::string>& forgotten() {
  static std::multimap<int64_t, std::string> all;
  return all;
}

Json runOf(const Player& player, int64_t activity) { return player.world[kRuns][std::to_string(activity)]; }
void keep(Player& player, const Json& run) { player.set(kRuns, run["aid"].text(), run); }

void end(Player& player, int64_t activity, int64_t before) {               // all that is due then
  Json run = runOf(player, activity), over = run["over"];
  if (!run || rows::has(over, before)) return;
  over.add(before);
  run.set("over", over);
  keep(player, run);                                       // first: an error must not bring it twice
  for (const Rule& rule : rules())
    if (rule.activity == activity && rule.before == before) Errors::guarded("local game", [&] { rule.act(player, run); });
}
const Later ends{"activityEnds", [](Player& player, const Json& about) { end(player, about.el(1).whole(), about.el(2).whole()); }};

void forget(Player& player, int64_t activity) {
  for (auto [at, last] = forgotten().equal_range(activity); at != last; ++at) {
    if (player.world[fields(at->second, '/')[0]]) player.change(at->second, [](Json& record) { record = {}; });
  }
}

}  // namespace

Ending::Ending(int64_t activity, Act act, int64_t before) { rules().emplace_back(activity, before, std::move(act)); }
Unclaimed::Unclaimed(int64_t activity, std::string title, Rest rest, bool isDaily) {
  const Ending entry{activity, [title = std::move(title), rest = std::move(rest), isDaily](Player& player, const Json& run) {
                       const int64_t before = player.moment, last = std::min(player.now(), run["endts"].whole() - 1);
                       std::vector<int64_t> moments;
                       for (int64_t end = Time::nextMidnight(run["startts"].whole()); isDaily && end <= last; end = Time::nextMidnight(end))
                         moments.push_back(end - 1);
                       moments.push_back(last);
                       std::vector<std::string> rewards;
                       for (const int64_t moment : moments) {
                         player.moment = moment;
                         Errors::guarded("local game", [&] { std::ranges::copy(rest(player), std::back_inserter(rewards)); });
                       }
                       player.moment = before;
                       sendUnclaimed(player, title, rewards);
                     }};
}
Fresh::Fresh(int64_t activity, std::initializer_list<std::string> records) {
  for (const std::string& record : records) forgotten().emplace(activity, record);
}

bool runs(Player& player, const Json& activity, int64_t moves) {
  const int64_t id = activity["aid"].whole();
  const Json before = runOf(player, id);
  const bool hasBegun = !before || std::abs(before["startts"].whole() - activity["startts"].whole()) > moves;
  if (!hasBegun && before["startts"] == activity["startts"] && before["endts"] == activity["endts"]) return false;
  if (hasBegun && before) endNow(player, id);
  if (hasBegun && (before || activity["startts"].whole() > player.world["firstDay"].whole())) forget(player, id);     // at first it runs already
  Json run = activity;
  run.set("over", hasBegun ? Json::array() : before["over"]);
  keep(player, run);
  for (const Rule& rule : rules())
    if (rule.activity == id && !activity["noend"].flag() && !rows::has(run["over"], rule.before))
      ends.at(player, activity["endts"].whole() - rule.before, Json::array({id, rule.before}));
  return hasBegun;
}

void endNow(Player& player, int64_t activity) {
  std::vector<const Rule*> left;
  for (const Rule& rule : rules())
    if (rule.activity == activity) left.push_back(&rule);
  std::ranges::sort(left, std::greater(), &Rule::before);
  for (const Rule* rule : left) {
    ends.never(player, Json::array({activity, rule->before}));
    end(player, activity, rule->before);
  }
}

void sendGift(Player& player, std::string_view title, std::string_view words, std::string_view reward) {
  if (reward.empty()) return;
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM}, {"title", title}, {"content", words}, {"content2", reward}}));
}

void sendUnclaimed(Player& player, std::string_view title, const std::vector<std::string>& rewards) {
  sendGift(player, title, fmt::format("“{}”已经结束，主公尚未领取的奖励已随信送到，请主公收下。", title), together(rewards));
}

Json stepAt(const Json& steps, int64_t rank) {
  for (const Json& step : steps) {
    const int64_t first = (step["min_rank"] ? step["min_rank"] : step["rank_min"]).whole();
    if (const int64_t last = (step["max_rank"] ? step["max_rank"] : step["rank_max"]).whole(); rank > 0 && rank >= first && rank <= last) return step;
  }
  return {};
}

void rewardPlace(Player& player, std::string_view ranking, int64_t rank, const Json& steps) {
  sendGift(player, ranking, fmt::format("恭喜主公在“{}”中位列第{}名，奖励已随信送到，请主公收下。", ranking, rank),
           stepAt(steps, rank)["reward"].text());
}

}  // namespace server
