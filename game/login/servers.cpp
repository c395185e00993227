/*
 * Puts the rows of the server list in order for the choice screen: in groups of ten, as a short
 * recommendation, and as the player's own recent servers. The first two work only on the list they
 * are given. The recent ones come from store(), where rememberServer writes the places and
 * getCommonlyUsedServerList reads them back against the current list. Both count on the places
 * being filled from the last one downwards without gaps.
 */
#include "game/login/servers.h"

#include <fmt/format.h>

#include "engine/data/store.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/platform/game_server.h"

namespace {

constexpr int kUsed = 5, kNew = 5;
constexpr size_t kRecommended = 3;
constexpr int64_t kPerGroup = 10;

std::string usedKey(int place) { return fmt::format("server_id{}", place); }   // 4 is the latest; empty ones come first

bool isLocal(const Json& server) { return server["platform"].text() == "local"; }

// Higher weight first, then the newer one of its platform: an index is the platform in thousands, and the server.
auto weight(const Json& row) {
  const GameServer server{row};
  // With equal weights the number inside the platform decides, so 3012 (12) stands before 5007
  // (7). The full index only settles what is still equal.
  return std::tuple(server.weight(), server.index() % 1000, server.index());
}

}  // namespace

std::string ServerGroup::name() const {
  std::string text;
  // The sign goes in after the translation, so a translated text may place it elsewhere. Going
  // byte by byte is fine in UTF-8, where '@' is never part of a longer character.
  for (const char sign_ : tr("@{1}-@{2}服", {lowest, highest}))
    if (sign_ == '@')
      text += tr(sign);
    else
      text += sign_;
  return text;
}

std::vector<ServerGroup> groupServers(const Json& list) {
  std::vector<ServerGroup> groups;
  Json servers = list;
  // Each group takes its rows in this order, which is what keeps its servers newest first.
  rows::sort(servers, {{"index", Down}});
  for (const Json& row : servers) {
    const GameServer server{row};
    const std::string sign = server.sign().empty() ? "OTH" : server.sign();
    // Numbers 1 to 10 give 0 and 11 to 20 give 1; without the -1, number 10 would fall in with 11.
    const int64_t number = server.number(), ten = (number - 1) / kPerGroup;
    // Comparing the lowest is enough: all numbers of a group share the same ten, also after the
    // lowest has sunk.
    auto group = std::ranges::find_if(groups, [&](const ServerGroup& one) { return one.sign == sign && (one.lowest - 1) / kPerGroup == ten; });
    if (group == groups.end()) group = groups.insert(group, {.sign = sign, .lowest = number, .highest = number});
    group->servers.add(row);
    group->lowest = std::min(group->lowest, number);
    group->highest = std::max(group->highest, number);
    group->seq = std::max(group->seq, server.weight());
    group->index = std::max(group->index, server.index() % 1000);
  }
  std::ranges::stable_sort(groups, [](const ServerGroup& a, const ServerGroup& b) { return std::pair(a.seq, a.index) > std::pair(b.seq, b.index); });
  return groups;
}

Json getRecommendServer(const Json& list) {
  std::vector<Json> all(list.begin(), list.end()), best;
  std::ranges::stable_sort(all, std::greater(), weight);
  // Can be called again to fill up what is left of the three. The tests of successive calls must
  // exclude each other, or a server would be offered twice.
  const auto take = [&](const auto& fits) {
    for (const Json& server : all)
      if (best.size() < kRecommended && fits(server)) best.push_back(server);
  };
  const auto isNew = [](const Json& server) { return server["state"].whole() == kNew && !isLocal(server); };
  take(isNew);
  // Without a new server the heaviest are taken, local ones included. Otherwise others fill the
  // free places, but only if the list has at least three rows: of two servers with one new, just
  // the new one is offered.
  if (best.empty())
    take([](const Json&) { return true; });
  else if (all.size() >= kRecommended)
    take([&](const Json& server) { return !isNew(server) && !isLocal(server); });
  if (isNew(best.empty() ? Json() : best[0]))
    std::ranges::stable_sort(best, std::greater(), [](const Json& server) { return std::pair(server["state"].whole(), weight(server)); });
  Json servers = Json::array();
  for (const Json& server : best) servers.add(server);
  return servers;
}

Json getCommonlyUsedServerList(const Json& list) {
  Json used = Json::array();
  for (int place = kUsed - 1; place >= 0; --place) {
    const std::string index = store().get(usedKey(place));
    // An empty place means that all lower ones are empty too, so the search ends. A server that
    // has left the list is merely skipped.
    if (index.empty()) break;
    if (const Json server = rows::find(list, "index", Json(index).whole())) used.add(server);
  }
  return used;
}

void rememberServer(int64_t index) {
  std::vector<std::string> used;                           // the latest first
  for (int place = kUsed - 1; place >= 0; --place) used.push_back(store().get(usedKey(place)));
  // Taking out the server's former entry keeps it from standing there twice: 12, 7, 3 becomes 7,
  // 12, 3 when he enters 7.
  std::erase_if(used, [index](const std::string& one) { return one.empty() || Json(one).whole() == index; });
  used.insert(used.begin(), std::to_string(index));
  // Pads with empty strings or drops the oldest, so that each place is written anew below.
  used.resize(kUsed);
  for (int place = kUsed - 1; place >= 0; --place) store().set(usedKey(place), used[static_cast<size_t>(kUsed - 1 - place)]);
}

const ServerState& serverState(const Json& server) {
  static constexpr Color kOpen{136, 240, 52}, kClosed{153, 153, 153};
  static constexpr ServerState kStates[] = {
      {"维护", "[维护]", "ui_hp/icon/icon_041.png", kClosed},         {"通畅", "[通畅]", "ui_hp/icon/icon_041.png", kOpen},
      {"良好", "[良好]", "ui_hp/icon/icon_042.png", {255, 210, 0}},   {"爆满", "[爆满]", "ui_hp/icon/icon_043.png", {238, 14, 14}},
      {"排队", "[排队]", "ui_hp/icon/icon_041.png", {178, 130, 240}}, {"新区", "[新区]", "ui_hp/icon/icon_041.png", kOpen},
      {"未开放", "[未开放]", "ui_hp/icon/icon_041.png", kClosed}};
  const int64_t state = server["state"].whole();
  // A state outside 1 to 6 is shown like 0, as maintenance.
  return kStates[state >= 1 && state <= 6 ? state : 0];
}
