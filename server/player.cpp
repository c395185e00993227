/*
 * Keeps a player's world as a tree of records and saves only how it differs from a sample. The
 * constructor and renew() build the sample and lay the changes over it; kept() works them out
 * again when the world has changed. change(), set() and changePart() end in changeAlong(), which
 * hands the caller a copy of the part and writes it back. Commands enter a table by name at
 * start-up and are looked up there.
 */
#include "server/player.h"

#include <fmt/format.h>

#include "engine/log.h"
#include "game/core/rows.h"
#include "game/net/frame.h"
#include "game/net/pushes.h"
#include "server/game_time.h"
#include "server/samples.h"

namespace server {
namespace {

std::map<std::string, Command::Answer, std::less<>>& commands() {
  static std::map<std::string, Command::Answer, std::less<>> all;   // they enter themselves before main() starts
  return all;
}

}  // namespace

Command::Command(const char* name, Answer answer) {
  if (!commands().try_emplace(name, std::move(answer)).second) throw std::logic_error(fmt::format("two commands are called {}", name));
}
const Command::Answer* Command::find(std::string_view name) {
  const auto found = commands().find(name);
  return found == commands().end() ? nullptr : &found->second;
}

std::vector<std::string> commandNames() {
  std::vector<std::string> all;
  for (const auto& [name, answer] : commands()) all.push_back(name);
  return all;
}

// now() can be called here because everybody and moment are declared, and so set, before firstDay.
// Kept changes are bounded before they are applied; when they aren't a map, the plain sample
// stays.
Player::Player(int64_t id, std::string_view itsKind, const Json& kept)
    : uid(id), kind(itsKind), firstDay(kept["firstDay"] ? kept["firstDay"].whole() : now()) {
  makeSample();
  if (const Json changes = bounded(kept["changes"]); changes.kind() == Json::Kind::Map) world = withChanges(sample, changes);
}
void Player::makeSample() {
  // The uid goes in before the copy is taken, so it belongs to the sample and isn't a change.
  // Clearing keptWorld makes the next kept() compare with the new sample.
  world = sampleWorld(kind, firstDay);
  set("getPlayerInfo", "uid", uid);
  sample = world;
  keptWorld = {};
}
void Player::renew() {
  // Taken against the old sample, so it has to come before makeSample() replaces both.
  const Json changes = changesOf(world, sample);
  makeSample();
  world = withChanges(sample, changes);
}
Json Player::kept() {
  if (!(world == keptWorld)) {
    keptWorld = world;
    keptChanges = changesOf(world, sample);
  }
  return Json::map({{"firstDay", firstDay}, {"changes", keptChanges}});
}
int64_t Player::now() const { return moment ? moment : everybody->moment ? everybody->moment : gameTime(); }
void Player::push(Event event, const Json& payload) const { push(numberOf(event), payload); }
void Player::push(int number, const Json& payload) const {
  if (line) line(ProtocolReceive::PUSH_INFO, (payload ? Json::array({number, payload}) : Json::array({number})).write());
}
void Player::say(std::string_view word) const {
  if (line) line(ProtocolReceive::PUSH_USER, word);
}
void Player::hear(const Json& message) const {
  if (line) line(ProtocolReceive::CHAT, message.write());
}

void Player::setData(std::string_view command, Json value) {
  Json reply = world[command] ? world[command] : ok(Json());
  reply.set("2", std::move(value));
  world.set(command, std::move(reply));
}
// Each level works on a copy and puts it back after the inner call: "wall/guards" takes wall, then
// guards in it, and stores them in reverse. A part that ends up empty is removed.
void changeIn(Json& record, std::string_view way, const Player::Change& how) {
  const std::string_view name = way.substr(0, way.find('/'));
  Json part = record[name];
  name == way ? how(part) : changeIn(part, way.substr(name.size() + 1), how);
  part ? record.set(name, std::move(part)) : record.remove(name);
}
void countIn(Json& record, std::string_view way, int64_t more) {
  changeIn(record, way, [more](Json& count) { count = count.whole() + more; });
}

Json Player::changeAlong(std::string_view way, const Change& how) {
  const std::string_view name = way.substr(0, way.find('/'));
  if (name.starts_with("get") && !world[name]) world.set(name, ok(Json()));
  const Json before = world[name];
  Json now;
  changeIn(world, way, [&](Json& part) {
    how(part);
    now = part;
    // Nothing is written back yet, so a difference means that how() changed the same record by
    // another route, which the older copy is about to overwrite.
    if (!(world[name] == before)) Errors::handle(name, "two changes at once, the first one is lost", Errors::Harm::Slight);
  });
  return now;
}
Json Player::changePart(std::string_view reply, int part, const Change& how) { return changeAlong(fmt::format("{}/{}", reply, part), how); }
Json Player::change(std::string_view record, const Change& how) {
  const std::string_view name = record.substr(0, record.find('/'));
  // "getPlayerInfo/ugold" becomes "getPlayerInfo/2/ugold", for a reply carries its data in element
  // 2.
  return name.starts_with("get") ? changeAlong(fmt::format("{}/2{}", name, record.substr(name.size())), how) : changeAlong(record, how);
}
Json Player::change(std::string_view list, std::string_view key, int64_t id, const Change& how) {
  Json row;
  change(list, [&](Json& all) {
    row = rows::find(all, key, id);
    if (!row) row = Json::map({{key, id}});
    how(row);
    rows::put(all, key, row);
  });
  return row;
}
void Player::set(std::string_view record, std::string_view field, Json value) {
  change(record, [&](Json& now) { now.set(field, std::move(value)); });
}

}  // namespace server
