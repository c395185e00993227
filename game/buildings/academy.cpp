#include "game/buildings/academy.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/records.h"

namespace {

struct State {
  Scope& session;
  Json open{};
  Research research{};
};
SessionState<State> my;

bool isOfAcademy(const Json& tech) { return tech["tech_category"].whole() == TECH_TYPE::NORMAL_TECH; }

Technology::State stateOf(const Json& row, const Research& research, int64_t now) {
  if (row["tid"].whole() == research.tech) return research.end > now ? Technology::AtWork : Technology::Ready;
  return row["tstep"].whole() > 0 ? Technology::Begun : Technology::Open;
}

auto placeOf(const Technology& tech, int chosen) {
  const bool isBusy = tech.state <= Technology::Ready, isNew = tech.row["tlv"].whole() == 1;
  return std::tuple(!isBusy, tech.series() != chosen, tech.state, tech.state == Technology::Open && !isNew, tech.row["loc"].whole());
}

}  // namespace

Research readResearch(const Json& slot) {
  if (slot["isused"].whole() != 1) return {};
  return {slot["tid"].as<int>(), slot["talent_id"].as<int>(), slot["start_ts"].whole(), slot["finish_ts"].whole()};
}

std::vector<Technology> readTechnologies(const Json& open, const Research& research, int64_t now, int chosen) {
  Json all = open;
  if (research && !rows::find(all, "tid", research.tech)) all.add(Json::map({{"tid", research.tech}}));
  std::vector<Technology> list;
  for (const Json& row : all) {
    const Technology next{ConfigData::find("tech", row["tid"].whole()), stateOf(row, research, now), row["tstep"].whole()};
    if (row["finished"].whole() == 1 || !isOfAcademy(next.row)) continue;
    const auto same = std::ranges::find(list, next.series(), &Technology::series);
    if (same == list.end())
      list.push_back(next);
    else
      *same = next;
  }
  std::ranges::stable_sort(list, {}, [chosen = research ? 0 : chosen](const Technology& tech) { return placeOf(tech, chosen); });
  return list;
}

void Academy::fetch(Scope& scope, OnReply then) {
  const auto keep = [](const Reply& reply) {
    my->open = reply.el(2);
    my->research = readResearch(rows::find(reply.el(3), "team_id", TECH_TYPE::NORMAL_TECH));
  };
  ask(scope, Request("getTechInfo").wait(Wait::Box).store(keep), std::move(then));
}
void Academy::begin(const Json& slot) { my->research = readResearch(slot); }
void Academy::forget() { my->open = {}, my->research = {}; }
const Json& Academy::open() { return my->open; }
const Research& Academy::research() { return my->research; }
std::vector<Technology> Academy::technologies(int chosen) { return readTechnologies(my->open, my->research, getSvcTime(), chosen); }

Known::Known() {
  for (const Json& finished : Uinfo::getInfoFromLocal(InfoType::TECH)) {
    const Json row = ConfigData::find("tech", finished["tid"].whole());
    if (row) levels.emplace_back(row["tclass"].whole(), row["tlv"].whole());
  }
}
bool Known::has(const Json& tech) const {
  return std::ranges::any_of(levels, [kind = tech["tclass"].whole(), level = tech["tlv"].whole()](const auto& known) {
    return known.first == kind && known.second >= level;
  });
}
bool Known::has(int tech) const {
  const Json row = ConfigData::find("tech", tech);
  return row && has(row);
}

std::string techPicture(const Json& tech) { return fmt::format("ui/item2/{}.jpg", 10000 + tech["tech_series_id"].whole()); }

int64_t academyLevelFor(const Json& tech) {                // "11|4": a building and its level
  const std::vector<int64_t> need = numbers(tech["blvneed"].text(), '|');
  return need.size() > 1 ? need[1] : 0;
}

bool hasLevels(const Json& tech) { return tech["tclass"].whole() < 10000; }

std::string techLine(const Json& tech) {
  const std::string all = tech["tdesc"].text();
  return all.substr(0, all.find('|'));
}

Runs techText(std::string_view description, Color color, float size) {
  Runs all;
  for (const std::string& piece : fields(description)) {
    if (piece == "\\n") {
      all.push_back(RTE("\n", size));
      continue;
    }
    const std::vector<std::string> parts = fields(piece, '>');
    for (size_t i = 0; i < parts.size(); ++i) {
      if (i > 0) all.push_back(RIE("look/arrow-right.png", Size{size, size}));
      if (!parts[i].empty()) all.push_back(RTE(parts[i], size, color));
    }
  }
  return all;
}
