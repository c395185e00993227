#include "server/player.h"

#include <charconv>

#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/net/frame.h"

namespace {

std::map<std::string, Command::Answer, std::less<>>& commands() {
  static std::map<std::string, Command::Answer, std::less<>> all;   // they enter themselves before main() starts
  return all;
}

// Kinds that are told only where they differ from another.
std::string_view modelOf(std::string_view kind) { return kind == "new" ? "beginner" : kind == "season" ? "rich" : ""; }

// What a file says to that kind of player.
Json entryFor(std::string_view kind, const Json& said) {
  if (!said["rich"] && !said["beginner"]) return said;     // the same for all
  return said[kind] ? said[kind] : said[modelOf(kind)];
}

Json worldOf(std::string_view kind) {                      // all files in one map
  static const std::vector<Json> files = [] {
    std::vector<Json> all;
    for (const std::string& name : Files::list("server/world")) {
      Json::Error wrong;
      all.push_back(Json::parse(Files::read(name).value_or(""), &wrong));
      if (wrong) throw std::runtime_error(fmt::format("{}:{}: {}", name, wrong.line, wrong.message));
    }
    return all;
  }();
  Json world = Json::map(), others = Json::array();
  for (const Json& file : files)
    for (const std::string& name : file.fields()) {
      const Json entry = entryFor(kind, file[name]);
      if (name == "others")
        for (const Json& row : entry) others.add(row);
      else
        world.set(name, settled(entry, static_cast<int64_t>(Time::wall())));
    }
  world.set("others", others);
  return world;
}

}  // namespace

Json settled(const Json& value, int64_t now) {
  if (value.kind() == Json::Kind::Text) {
    const std::string text = value.text(), shift = text.starts_with("now+") ? text.substr(4) : text.starts_with("now") ? text.substr(3) : "x";
    int64_t seconds = 0;
    const char* const end = shift.data() + shift.size();
    return std::from_chars(shift.data(), end, seconds).ptr == end ? Json(now + seconds) : value;
  }
  Json all = value;
  for (const std::string& field : value.fields()) all.set(field, settled(value[field], now));
  return all;
}

Command::Command(const char* name, Answer answer) { commands()[name] = std::move(answer); }
const Command::Answer* Command::find(std::string_view name) {
  const auto found = commands().find(name);
  return found == commands().end() ? nullptr : &found->second;
}

Player::Player(int64_t id, std::string_view kind) : uid(id), world(worldOf(kind)) { set("getPlayerInfo", "uid", uid); }
int64_t Player::now() const { return moment ? moment : static_cast<int64_t>(Time::wall()); }
void Player::push(int tag, const Json& payload) const {
  if (line) line(ProtocolReceive::PUSH_INFO, (payload ? Json::array({tag, payload}) : Json::array({tag})).write());
}
void Player::say(std::string_view word) const {
  if (line) line(ProtocolReceive::PUSH_USER, word);
}

void Player::setData(std::string_view command, Json value) {
  Json reply = world[command] ? world[command] : ok(Json());
  reply.set("2", std::move(value));
  world.set(command, std::move(reply));
}
void Player::set(std::string_view command, std::string_view field, Json value) {
  Json record = data(command);
  record.set(field, std::move(value));
  setData(command, std::move(record));
}
