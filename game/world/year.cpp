// The time of the year, and whether it is day: above the map, with what they bring.
#include "game/world/year.h"

#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/world/world.h"

namespace {

void draw(const Widget& screen, const Json& time) {
  const bool isOn = time["open"].whole() == 1;
  const Json season = isOn ? ConfigData::find("season", time["season"].whole()) : Json();
  const std::string more = season["desc2"].text();
  if (isOn) World::wear(time["season"].as<int>());
  screen["icon_day"].picture(!isOn                        ? "ui_1334/images/img_286.png"
                             : time["night"].whole() == 1 ? "ui_1334/images/img_284.png"
                                                          : "ui_1334/images/img_285.png");
  screen["label_season"].text(season["sname"].text());
  screen["label_season_effect1"].text(season["desc"].text());
  screen["img_season_back"].show(!more.empty());
  screen["label_season_effect"].text(more);
}

struct State {
  Scope& session;
  Json time{};
};
SessionState<State> my;

void keep(const Json& time) {
  my->time = time;
  EventCenter::dispatchEvent(EventName::SEASON_UPDATE);
}

const WorldPart entry{[](const Widget& screen, Scope& life) {
  life.on(EventName::SEASON_UPDATE, [screen](const Json&) { draw(screen, Year::now()); });
  onDecoded(life, EventName::SEASON_PUSH, keep);
  life.on(EventName::PROCESS_ACTIVE, [](const Json&) { Year::fetch(); });
  Year::fetch();
}};

}  // namespace

Json Year::now() { return my->time; }
void Year::fetch(Fn then) {
  ask(my->session, Request("getCurrentSeasonDay").quiet(), [then = std::move(then)](const Reply& reply) {
    keep(reply.el(2));
    if (then) then();
  });
}
