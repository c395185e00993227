// The time of the year, and whether it is day: above the map, with what they bring.
#include "game/config/config_data.h"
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

const WorldPart entry{[](const Widget& screen, Scope& life) {
  const auto fetch = [screen, &life] {
    ask(life, Request("getCurrentSeasonDay").quiet(), [screen](const Reply& reply) { draw(screen, reply.el(2)); });
  };
  onDecoded(life, EventName::SEASON_PUSH, [screen](const Json& time) { draw(screen, time); });
  life.on(EventName::PROCESS_ACTIVE, [fetch](const Json&) { fetch(); });
  fetch();
}};

}  // namespace
