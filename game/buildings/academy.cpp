#include "game/buildings/academy.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/records.h"
#include "game/ui/colors.h"
#include "game/ui/question.h"

namespace {

struct State {
  Scope& session;
  Json open{};
  Research research{};
};
SessionState<State> my;

bool isOfAcademy(const Tech& tech) { return tech.category() == TECH_TYPE::NORMAL_TECH; }

Technology::State stateOf(const Tech& tech, const Research& research, int64_t now) {
  if (tech.id() == research.tech) return research.end > now ? Technology::AtWork : Technology::Ready;
  return tech.stage() > 0 ? Technology::Begun : Technology::Open;
}

auto placeOf(const Technology& tech, int chosen) {
  const bool isBusy = tech.state <= Technology::Ready, isNew = tech.level() == 1;
  return std::tuple(!isBusy, tech.series() != chosen, tech.state, tech.state == Technology::Open && !isNew, tech.row["loc"].whole());
}

}  // namespace

Research readResearch(const Json& slot) {
  if (slot["isused"].whole() != 1) return {};
  return {Tech{slot}.id(), slot["talent_id"].as<int>(), slot["start_ts"].whole(), slot["finish_ts"].whole()};
}

std::vector<Technology> readTechnologies(const Json& open, const Research& research, int64_t now, int chosen) {
  Json all = open;
  if (research && !rows::find(all, "tid", research.tech)) all.add(Json::map({{"tid", research.tech}}));
  std::vector<Technology> list;
  for (const Json& row : all) {
    const Tech known{row};
    const Technology next{Tech::of(known.id()), stateOf(known, research, now), known.stage()};
    if (known.finished() || !isOfAcademy(next)) continue;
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
void Academy::forget() {
  my->open = {};
  my->research = {};
}
const Json& Academy::open() { return my->open; }
const Research& Academy::research() { return my->research; }
std::vector<Technology> Academy::technologies(int chosen) { return readTechnologies(my->open, my->research, getSvcTime(), chosen); }

Known::Known() {
  for (const Json& finished : Uinfo::getInfoFromLocal(InfoType::TECH))
    if (const Tech tech = Tech::of(Tech{finished}.id())) levels.emplace_back(tech.family(), tech.level());
}
bool Known::has(const Tech& tech) const {
  return std::ranges::any_of(
      levels, [kind = tech.family(), level = tech.level()](const auto& known) { return known.first == kind && known.second >= level; });
}
bool Known::has(int tech) const {
  const Tech known = Tech::of(tech);
  return known && has(known);
}

std::string techPicture(const Tech& tech) { return fmt::format("ui/item2/{}.jpg", 10000 + tech.series()); }

int64_t academyLevelFor(const Tech& tech) {                // "11|4": a building and its level
  const std::vector<int64_t> need = numbers(tech.row["blvneed"].text(), '|');
  return need.size() > 1 ? need[1] : 0;
}

void tellAcademyLevelFor(const Tech& tech) {
  tell(Tell::Toast, runs("{1}需太学院{2}级才可研究。\n更多科技请查看科技树详情.", {Colors::GREEN}, {tech.name(), academyLevelFor(tech)}));
}

bool hasLevels(const Tech& tech) { return tech.family() < 10000; }

std::string techLine(const Tech& tech) {
  const std::string all = tech.text();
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
