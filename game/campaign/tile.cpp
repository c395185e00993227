#include "game/campaign/tile.h"

#include "engine/action.h"
#include "game/campaign/harvest.h"
#include "game/campaign/progress.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/items/items.h"
#include "game/player/field_opening.h"
#include "game/player/hero.h"
#include "game/player/lord.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"

namespace {

constexpr Color kWon{240, 222, 176}, kQuiet{142, 136, 124}, kNext{51, 251, 2};
constexpr int kLooks = 12, kMoreLooks = 15, kCarts = 4;    // kCarts: a troop that nobody fights

// What a victory will open: a mission on the side, a hero, or a field.
void showOpened(Tile& tile, const Json& special) {
  const std::string kind = special["s_type"].text();
  const Json row = special["s_info"];
  if (kind == "hero") {
    tile.brings = {HERO_CARD, Hero{row}.id()};
  } else if (kind == "res_unlock") {
    tile.brings = {row["building_type"].as<int>()};        // what it yields goes by the same number
    tile.opens = BuildingLook::of(row["building_type"].as<int>()).picture();
  } else if (const Items all = getRewardTable(row["m_get"]); !all.empty()) {
    tile.brings = all.front();
  }
}

Item planFor(const Json& mission) {                        // of the field that it helps to rebuild, and how many that takes
  constexpr int kByPlans = 1;
  const int64_t type = mission["m_type"].as<int>();        // whatever a server says, a sum can be made of it
  const FieldOpening opening{ConfigData::row("building_unlock", type, type * 100 + mission["pos"].whole())};
  const Items plans = opening.way() == kByPlans ? getRewardTable(opening.condition()) : Items();
  return plans.empty() ? Item{} : plans.front();
}

Color inkOf(int blueprint) {
  return blueprint <= 2006 ? DarkWindowTxtColor::BLUE : blueprint <= 2012 ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::GOLD;
}

Runs green(const char* text, std::initializer_list<Json> values) { return runs(text, {kNext}, values, 24); }
Runs priceOf(const Json& row) { return Runs{RIE("look/coin.png", Size{28, 28})} + runs(" {1}", {kWhite}, {row["need_gold"]}, 24); }

Tile sideTile(const Json& row, const char* id) {
  const int number = row[id].as<int>(), need = Mission{row}.need();
  return {.id = number,
          .ground = number % kMoreLooks + 1,
          .troop = Mission{row}.troop(),
          .caption = ConfigData::find("mission", need)["special_mession"]["s_info"]["mname"].text(),
          .ink = DarkWindowTxtColor::BLUE,
          .from = need == campaign::next() - 1 ? need : 0};
}

void drawOutput(const Widget& cell, const Tile& tile) {
  cell.show(tile.brings.id > 0);
  if (tile.brings.id > 0) drawItem(cell, tile.brings, {.count = false});
  if (!tile.opens.empty()) cell["icon"].picture(tile.opens);
}

}  // namespace

Tile missionTile(const Mission& mission) {
  const int id = mission.id(), next = campaign::next();
  if (!mission || next <= mission.shownAfter()) return {};
  const Json special = mission.row["special_mession"];
  Tile tile{.id = id, .caption = mission.name(), .ink = kQuiet};
  if (id >= next) showOpened(tile, special);
  if (id <= next) {
    tile.ground = id % kLooks + 1;
    tile.troop = mission.troop();
    tile.ink = id == next ? kNext : kWon;
    tile.mark = id == next ? Tile::Next : Tile::Won;
    tile.isClosed = !mission.canFight(next);
    if (mission.isLast()) tile.stars = campaign::starsOf(mission);
  }
  if (special["s_type"].text() == "hero") tile.ink = Colors::hero(Hero{special["s_info"]}.quality());
  return tile;
}

Tile harvestTile(const Json& row) {
  Tile tile = sideTile(row, "mrid");
  const int64_t left = Harvest{row}.left();
  tile.troop = kCarts;
  tile.brings = {Harvest{row}.resource()};
  tile.end = row["end"].whole();
  if (left > 0) {
    tile.light = ButtonEffect::CIRCLE_ORANGE;
    tile.info = green("可攻打{1}次", {left});
  } else {
    tile.info = priceOf(row);
  }
  return tile;
}

Tile armouryTile(const Json& row) {
  const Armoury armoury{row};
  Tile tile = sideTile(row, "meid");
  tile.brings = armoury.blueprint();
  tile.caption = ConfigData::getItemName(tile.brings.id);
  tile.ink = inkOf(tile.brings.id);
  if (!armoury.isShut()) tile.light = ButtonEffect::CIRCLE_ORANGE;
  tile.info = armoury.isShut() ? priceOf(row) : green("可攻打{1}次", {armoury.left()});
  return tile;
}

Tile artifactTile(const Json& row) {
  constexpr int kPieces = 6;
  if (campaign::next() <= Mission{row}.need()) return {};
  Tile tile = sideTile(row, "mwid");
  if (const Items piece = getRewardTable(row["m_get"]); !piece.empty()) tile.brings = piece.front();
  tile.info = green("已有:{1}/{2}", {getItemNum(tile.brings.id), kPieces});
  return tile;
}

Tile plansTile(const Json& row) {
  Tile tile = sideTile(row, "mpid");
  tile.brings = planFor(row);
  tile.info = green("已有:{1}/{2}", {getItemNum(tile.brings.id), tile.brings.count});
  return tile;
}

Tile heroTile(const Json& row) {
  const HeroOffer offer{row};
  const std::vector<int> waiting = offer.waiting();
  if (waiting.empty()) return {};
  const int id = offer.mission();
  const Json mission = ConfigData::find("mission", id);
  const int own = mission["m_get_hero"].as<int>(), hero = std::ranges::count(waiting, own) ? own : waiting.front();
  return {.id = id,
          .ground = id % kLooks + 1,
          .troop = Mission{mission}.troop(),
          .caption = tr("武将招募"),
          .ink = Colors::hero(Hero{ConfigData::getHeroInfo(hero)}.quality()),
          .brings = {HERO_CARD, hero},
          .light = offer.isNew() ? ButtonEffect::CIRCLE : "",
          .from = offer.isNew() ? id : 0};
}

void drawTile(Scope& shown, const Widget& place, const Tile& tile) {
  const bool won = tile.mark == Tile::Won;                 // his own people keep it
  place["img_bg"].picture(won ? fmt::format("campaign/held-{}.png", tile.ground) : fmt::format("ui_hp/images/img_0{}.png", 146 + tile.ground));
  place["img_army"].show(tile.troop > 0 && !won).picture(fmt::format("ui_hp/images/img_016{}.png", 1 + std::max(1, tile.troop)));
  place["lbl_des"].text(tile.caption).color(tile.ink);
  place["img_tip"].show(won).picture(fmt::format("campaign/won-{}.png", stateLook(Uinfo::getUState()).animation));
  place["img_light"].show(tile.mark == Tile::Next);
  pulse(place["img_next"].show(tile.mark == Tile::Next), tile.mark == Tile::Next);
  drawOutput(place["img_output"], tile);
  write(place["pnl_info"].show(!tile.info.empty()), tile.info, kCentred);
  place["lbl_count_down"].show(tile.end > 0);
  if (tile.end > 0) countdown(shown, place["lbl_count_down"], {.end = tile.end, .style = TimeText::HourClock});
  place["pnl_star"].show(tile.stars.has_value());
  for (int star = 1; star <= kMostStars; ++star)
    place[fmt::format("star_{}", star)].picture(star <= tile.stars.value_or(0) ? "look/star.png" : "look/star-off.png");
  for (const std::string_view light : {ButtonEffect::CIRCLE, ButtonEffect::CIRCLE_ORANGE}) highlight(place["btn_map"], light, tile.light == light);
}

void flyOut(const Widget& from, const Widget& to) {
  const auto middle = [](const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); };
  const auto icon = to["img_output"].node(), source = from["img_output"].node();
  const Point home = icon->position(), way = to.node()->toLocal(middle(*source)) - to.node()->toLocal(middle(*icon));
  icon->stopActions();
  icon->run(sequence(place(home + way), scaleTo(0.3, {1.1f, 1.1f}), scaleTo(0.3, {1, 1}), moveTo(0.5, home)));
}
