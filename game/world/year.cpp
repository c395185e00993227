// The time of the year, and whether it is day: above the map, with what they bring.
#include "game/player/year.h"

#include "game/config/config_data.h"
#include "game/world/world.h"

namespace {

void draw(const Widget& screen) {
  const int now = Year::season();
  const Json season = ConfigData::find("season", now);
  const std::string more = season["desc2"].text();
  if (now) World::wear(now);
  screen["icon_day"].picture(!now                                ? "ui_1334/images/img_286.png"
                             : Year::now()["night"].whole() == 1 ? "ui_1334/images/img_284.png"
                                                                 : "ui_1334/images/img_285.png");
  screen["label_season"].text(season["sname"].text());
  screen["label_season_effect1"].text(season["desc"].text());
  screen["img_season_back"].show(!more.empty());
  screen["label_season_effect"].text(more);
}

const WorldPart entry{[](const Widget& screen, Scope& life) { life.on(EventName::SEASON_UPDATE, [screen](const Json&) { draw(screen); }); }};

}  // namespace
