#include "game/heroes/captive.h"

#include "game/config/config_data.h"

int Captive::office() const {
  constexpr int kAbove = 6;                                // the level at which he can be met
  return ConfigData::find("state_hero_open", hero())["lv"].as<int>() + kAbove;
}

Items Captive::price(int own) const {
  Items all = getRewardTable(row["surrend_items"]);
  if (own < office())
    for (Item& item : all) item.count *= 2;
  return all;
}
