/*
 * Builds the world that a kind of player begins with from the files of server/world, and turns a
 * played world into its differences from that sample and back. sampleWorld() picks the entries for
 * the kind and has settled() turn words of time into numbers. changesOf() and withChanges() are
 * counterparts: both go down through maps, and through lists only at the depth of replies, so they
 * have to change together. bounded() limits the numbers in such differences.
 */
#include "server/samples.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/data/files.h"
#include "server/game_time.h"

namespace server {
namespace {

constexpr int kReply = 1;                                  // how deep replies lie in a world
constexpr const char* kOthers = "others";                  // rows of time and push, see clock.h: all files together make the list

std::vector<Json> worldFiles() {
  std::vector<Json> all;
  for (const std::string& name : Files::list("server/world")) {
    Json::Error wrong;
    all.push_back(Json::parse(Files::read(name).value_or(""), &wrong));
    if (wrong) throw std::runtime_error(fmt::format("{}:{}: {}", name, wrong.line, wrong.message));
  }
  return all;
}

// Kinds that are told only where they differ from another.
std::string_view modelOf(std::string_view kind) { return kind == "new" ? "beginner" : kind == "season" || kind == "war" ? "rich" : ""; }

Json entryFor(std::string_view kind, const Json& said) {
  // An entry with none of these three names is the same for every kind. Otherwise the kind's own
  // part is taken, then its model's: "war" without a part gets that of "rich".
  if (!said["rich"] && !said["beginner"] && !said["everybody"]) return said;
  return said[kind] ? said[kind] : said[modelOf(kind)];
}

// "now+60", counted from then.
Json timeOf(const std::string& text, std::string_view word, int64_t then) {
  if (!text.starts_with(word)) return {};
  const char *const end = text.data() + text.size(), *from = text.data() + word.size();
  int64_t shift = 0;
  if (from != end && *from == '+') ++from;
  // "now" gives then itself, "now+60" 60 more, "now-60" 60 less. What isn't a number to its end,
  // as in "nowhere", gives nothing and stays text.
  return from == end || std::from_chars(from, end, shift).ptr == end ? Json(then + shift) : Json();
}

}  // namespace

Json settled(const Json& value, int64_t now) {
  if (value.kind() == Json::Kind::Text) {
    const std::string text = value.text();
    // "now" counts from the time handed in, "today" from the clock at this call, so
    // Player::renew() moves only the latter.
    for (const Json& time : {timeOf(text, "now", now), timeOf(text, "today", gameTime())})
      if (time) return time;
    return value;
  }
  Json all = value;
  for (const std::string& field : value.fields()) all.set(field, settled(value[field], now));
  return all;
}

Json sampleWorld(std::string_view kind, int64_t firstDay) {
  static const std::vector<Json> files = worldFiles();
  Json world = Json::map(), others = Json::array();
  for (const Json& file : files)
    for (const std::string& name : file.fields()) {
      const Json entry = entryFor(kind, file[name]);
      if (!entry) continue;                                // nobody of that kind has it
      // These rows are gathered as they are, without settled(), so words of time in them stay
      // text.
      if (name == kOthers)
        for (const Json& row : entry) others.add(row);
      else if (world[name])
        throw std::runtime_error(fmt::format("server/world describes {} twice", name));
      else
        world.set(name, settled(entry, firstDay));
    }
  world.set(kOthers, others);
  return world;
}

Json changesOf(const Json& now, const Json& before, int depth) {
  const bool maps = now.kind() == Json::Kind::Map && before.kind() == Json::Kind::Map;
  // A reply of unchanged length is compared element by element: [1, {a: 1, b: 2}] with b now 3
  // gives {2: {b: 3}}. Other lists are kept whole.
  const bool replies = depth == kReply && now.kind() == Json::Kind::List && before.kind() == Json::Kind::List && now.size() == before.size();
  if (!maps && !replies) return now;
  Json all = Json::map();
  for (const std::string& field : now.fields())
    if (!(now[field] == before[field])) all.set(field, changesOf(now[field], before[field], depth + 1));
  // An empty value marks a field that is gone, and withChanges() removes it.
  for (const std::string& field : before.fields())
    if (!now[field] && before[field]) all.set(field, Json());
  return all;
}

Json withChanges(Json before, const Json& changes, int depth) {
  const bool isList = depth == kReply && before.kind() == Json::Kind::List;
  if (changes.kind() != Json::Kind::Map || (before.kind() != Json::Kind::Map && !isList)) return changes;
  // In a reply an emptied element is set, not removed, so that it keeps its place.
  for (const std::string& field : changes.fields())
    if (changes[field] || isList)
      before.set(field, withChanges(before[field], changes[field], depth + 1));
    else
      before.remove(field);
  return before;
}

Json bounded(const Json& changes) {
  constexpr int64_t kMost = 1'000'000'000'000, kHighest = 1000;          // of anything; of what others are multiplied by
  constexpr std::string_view kFactors[] = {"lv", "level", "qua"};
  const auto within = [](const Json& value, int64_t most) {
    const bool isNumber = value.kind() == Json::Kind::Whole || value.kind() == Json::Kind::Real;
    return isNumber && std::abs(value.real()) > static_cast<double>(most) ? Json(value.real() > 0 ? most : -most) : value;
  };
  Json all = changes;
  for (const std::string& field : changes.fields()) {
    // "ulevel" ends with "level", so 5000 there becomes 1000, while num_coin may go up to kMost.
    // Negative numbers are cut at the same distance below 0.
    const bool isFactor = std::ranges::any_of(kFactors, [&](std::string_view end) { return field.ends_with(end); });
    all.set(field, within(bounded(changes[field]), isFactor ? kHighest : kMost));
  }
  return all;
}

}  // namespace server
