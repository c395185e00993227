#include "server/player.h"

#include <charconv>

#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/time.h"

namespace {

std::map<std::string, Command::Answer, std::less<>>& commands() {
  static std::map<std::string, Command::Answer, std::less<>> all;   // they enter themselves before main() starts
  return all;
}

// With the times that were meant.
Json settled(const Json& value) {
  if (value.kind() == Json::Kind::Text) {
    const std::string text = value.text();
    int64_t shift = 0;
    if (!text.starts_with("now")) return value;
    std::from_chars(text.data() + std::min<size_t>(text.size(), text.starts_with("now+") ? 4 : 3), text.data() + text.size(), shift);
    return static_cast<int64_t>(Time::wall()) + shift;
  }
  Json all = value;
  for (const std::string& field : value.fields()) all.set(field, settled(value[field]));
  return all;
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
  Json world = Json::map();
  for (const Json& file : files)
    for (const std::string& command : file.fields()) {
      const Json reply = file[command], own = reply[kind];
      world.set(command, settled(own ? own : reply));
    }
  return world;
}

}  // namespace

Command::Command(const char* name, Answer answer) { commands()[name] = std::move(answer); }
const Command::Answer* Command::find(std::string_view name) {
  const auto found = commands().find(name);
  return found == commands().end() ? nullptr : &found->second;
}

Player::Player(int64_t id, std::string_view kind) : uid(id), world(worldOf(kind)) { set("getPlayerInfo", "uid", uid); }
int64_t Player::now() const { return static_cast<int64_t>(Time::wall()); }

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
