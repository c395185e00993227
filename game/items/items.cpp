/*
 * Turns items into what the player sees and keeps count of what he owns. getItemInfo resolves an
 * item to name, picture, text, count and quality, either through the table of kinds or from the
 * item's own row, and drawItem, drawPrice and getRewardStr build on its result. The counts live in
 * the kept records of the session: getItemNum reads them, costRuns and firstShort compare them
 * with a cost, and the replies of the server replace them.
 */
#include "game/items/items.h"

#include "engine/draw/picture.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/items/info_tip.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/building.h"
#include "game/player/castle.h"
#include "game/player/getters.h"
#include "game/player/hero.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/resources.h"
#include "game/player/stamina.h"
#include "game/ui/managers.h"

namespace {

// What the player is shown of a row: its fields, and its picture.
struct Kind {
  int id;
  // Names of columns, not texts for the player; getItemInfo looks them up in the row of the item.
  const char *name, *quality, *text;
  // Gets both row and number, as some pictures follow from the number alone and others from a
  // column such as icon or index.
  std::string (*picture)(const Json& row, int64_t number);
};
// Fits a function that makes a path from a number into the signature that Kind wants.
template <std::string (*path)(int)> std::string byNumber(const Json&, int64_t number) { return path(asInt(number)); }
std::string byIndex(const Json& row, int64_t) { return getHeroHeadPath(row["index"].text()); }
constexpr Kind kKinds[] = {
    {EQUIPMENT, "e_name", "e_qua", "desc", byNumber<getEquipImgByIndex>},
    {TREASURE, "name", "qua", "", [](const Json& row, int64_t) { return getTreasureImgByIconID(row["icon"].as<int>()); }},
    {HERO_CARD, "h_name", "h_qua", "desc", byIndex},
    {LADY_CARD, "fh_name", "fh_qua", "fh_desc", [](const Json& row, int64_t) { return getHeroHeadPath(row["fh_index"].text()); }},
    {HERO_SKIN, "name", "", "desc", byIndex},
    {BOOK, "name", "quality", "desc", [](const Json& row, int64_t) { return row["pic"].text(); }},
    {SEASON_FLAG, "name", "quality", "note", byNumber<getSeasonFlagPath>},
    {SEASON_FRAME, "name", "quality", "note", byNumber<getSeasonFramePath>},
    {JEWEL, "name", "quality", "", byNumber<getHeroStarIcon>},
};
// Null means that the item has no entry in kKinds and is described by its row in the table "item".
const Kind* kindOf(int item) {
  const auto found = std::ranges::find(kKinds, item, &Kind::id);
  return found == std::end(kKinds) ? nullptr : found;
}

// Books that are drawn only when they are given.
struct RandomBook {
  // Negative, and not the number of a row: getItemInfo and isKnown must test for these before they
  // turn to the table of books.
  int64_t id;
  const char *name, *text;
  int quality;
};
constexpr RandomBook kRandomBooks[] = {
    {-1, "随机兵书", "可获取随机兵书", 1}, {-2, "随机金色兵书", "可获取随机金色兵书", 4}, {-3, "随机红色兵书", "可获取随机红色兵书", 5}};
const RandomBook* randomBook(int64_t id) {
  const auto found = std::ranges::find(kRandomBooks, id, &RandomBook::id);
  return found == std::end(kRandomBooks) ? nullptr : found;
}

// The player's own castle, as it would look.
void addCitySkin(const Widget& icon, int skin) {
  const AnimationPtr castle = castleLook(Uinfo::getBuildingLvByType(BuildingType::PALACE), Uinfo::getUState(), skin);
  const Size room = icon.size(), own = castle->size();
  // The smaller ratio lets the whole castle fit undistorted: one of 200 x 200 in a room of 100 x
  // 80 gets min(0.5, 0.4) = 0.4 and is drawn 80 x 80.
  castle->setScale(std::min(room.width / own.width, room.height / own.height));
  castle->setSlot({Side::Middle, Side::Middle});
  icon.node()->setCascade(true, false);                    // it fades with its cell
  icon.add(castle);
}

void setItems(const Reply& reply, const Json&) {
  // Starts from an empty map and replaces the kept one whole, so an item that the reply leaves out
  // or gives as 0 has no entry afterwards.
  Json counts = Json::map();
  for (const Json& item : reply.el(2))                     // what is used up is named, too
    if (Item::of(item).count > 0) counts.set(std::to_string(Item::of(item).id), Item::of(item).count);
  changing(InfoType::ITEM) = counts;
}
const Getters getters{{.type = InfoType::ITEM, .question = asks("getItemsInfo"), .store = setItems, .parts = {InfoType::CAP_ITEM, InfoType::ITEM}},
                      {.type = InfoType::CAP_ITEM, .question = asks("getBagInfo", 2)},
                      {.type = InfoType::EXT_ITEMS, .question = asks("getExtItemsInfo")}};

Json extItem(std::string_view item) {
  for (const Json& each : kept(InfoType::EXT_ITEMS))
    if (each["item"].text() == item) return each;
  return {};
}

}  // namespace

ItemView getItemInfo(const Item& item) {
  const int64_t number = item.row();
  // Comes first because a random book has no row to look up.
  if (const RandomBook* const book = item.id == BOOK ? randomBook(number) : nullptr)
    return {.name = tr(book->name), .picture = "book/201.png", .text = tr(book->text), .count = 1, .quality = book->quality};
  if (const Kind* const kind = kindOf(item.id)) {
    // A piece of equipment that carries its own name in the record is described by that record;
    // otherwise the row of its kind is taken.
    const Json row = item.id == EQUIPMENT && item.record[kind->name] ? item.record : ConfigData::row(item.table(), number);
    // Hero skins have no column of quality in kKinds, so theirs comes from the general row of the
    // item.
    const Json quality = item.id == HERO_SKIN ? ConfigData::row("item", item.id)["qua"] : row[kind->quality];
    return {row[kind->name].text(), kind->picture(row, number), row[kind->text].text(), 1, quality.as<int>(), row};
  }
  const Json row = ConfigData::row("item", item.id);
  // From here on the view of a plain item is the base, and the three tests below replace only what
  // differs. What stands for a row counts as 1, whatever its count says.
  ItemView view{row["name"].text(), getItemPath(item.id), row["desc"].text(), item.isRow() ? 1 : item.count, row["qua"].as<int>(), row};
  if (item.id == PORTRAIT) view.picture = getUserHeadPath(asInt(number));
  // With a record of training the points are shown instead of the item's count.
  if (item.id == HERO_EXP && item.record["exp"]) view.count = Training{item.record}.points();
  if (item.id == CITY_SKIN) {
    // The skin's own name goes into the text, while the name stays that of the general item.
    const Json skin = ConfigData::row("city_skin", number);
    view.text = skin["name"].text();
    view.quality = skin["quality"].as<int>();
  }
  return view;
}

bool isKnown(const Item& item) {
  const Kind* const kind = kindOf(item.id);
  // City skins must be tested first: they have no entry in kKinds, so the next line would pass
  // them as known without a look at their table.
  if (item.id == CITY_SKIN) return static_cast<bool>(ConfigData::find("city_skin", item.row()));
  // Plain items pass unchecked, and so do equipment with its own record and random books, which
  // need no row.
  if (!kind || (item.id == EQUIPMENT && item.record[kind->name]) || (item.id == BOOK && randomBook(item.row()))) return true;
  return static_cast<bool>(ConfigData::find(item.table(), item.row()));
}

std::string getRewardStr(const Json& rewards, std::string_view separator) {
  std::string text;
  for (const Item& item : getRewardTable(rewards)) {
    if (item.id == kAnyReward) continue;
    const ItemView view = getItemInfo(item);
    // The separator depends on the text so far, not on the position, so skipped items leave no
    // stray one at the start or between two others.
    if (view.count > 0) text += (text.empty() ? "" : tr(separator)) + amountText(view.name, numberFormat(view.count));
  }
  return text;
}

// Unlike getRewardStr it takes names from the table "item" alone, so a card reads as the general
// item and not as its hero. Hero experience is the exception: it is named after the hero, and left
// out when it has no points.
std::string getRewardStrByArr(const Items& items) {
  std::vector<std::string> parts;
  for (const Item& item : items) {
    const Json row = ConfigData::find("item", item.id);
    if (item.id == HERO_EXP && Training{item.record}.points() > 0)
      parts.push_back(tr("{1}经验*{2}", {ConfigData::getHeroName(Training{item.record}.hero()), Training{item.record}.points()}));
    else if (item.id != HERO_EXP && row)
      parts.push_back(amountText(row["name"].text(), numberFormat(item.count), '*'));
  }
  return fmt::format("{}", fmt::join(parts, " "));
}

void drawItem(const Widget& cell, const Item& item, const ItemLook& look) {
  const ItemView view = getItemInfo(item);
  if (cell.has("ground")) cell["ground"].picture(fmt::format("look/item-{}.png", view.quality));   // jewels and books have none
  // Clearing comes before addCitySkin, so a cell that is drawn again loses the castle it held; a
  // city skin gets no picture beneath its castle.
  if (cell.has("icon")) cell["icon"].picture(item.id == CITY_SKIN ? "" : view.picture).clear();
  if (item.id == CITY_SKIN && cell.has("icon")) addCitySkin(cell["icon"], static_cast<int>(item.row()));
  if (cell.has("qua")) cell["qua"].picture(getItemBgByQua(view.quality));
  if (cell.has("name")) cell["name"].text(view.name).show(look.name);
  if (cell.has("name") && look.bright) cell["name"].color(QUA_CLR[view.quality]);
  if (cell.has("count")) cell["count"].text("x" + numberFormat(view.count)).show(look.count);
  if (cell.has("special")) cell["special"].show(ItemKind{view.detail}.isLadyToken());
  // Cell and item are copied into the handler, which runs long after this call. The tests go from
  // the special to the general: a whole book, a treasure, the window if wanted, and the common tip
  // for the rest.
  if (look.tip)
    cell.onTap([cell, item, inWindow = look.window && !item.isRow()] {
      const bool isWhole = item.id == BOOK && item.record["main_ability_id"];       // a book that was gained, not only its kind
      if (isWhole)
        openDialog("BookRewardTip", cell, item.record);
      else if (item.id == TREASURE)
        openDialog("SeasonTreasure_PreviewDetail", item.row());
      else if (inWindow)
        openDialog("ItemDetailDesc", item.id);
      else
        InfoTip::showCommonItem(item, cell);
    });
}

void fillItems(const Widget& panel, const Items& items, const ItemLook& look, const Grid& grid) {
  const auto draw = [look](const Widget& cell, const Item& item) { drawItem(cell, item, look); };
  const NodePtr here = panel.node();
  // A panel without a node counts as free and so takes the way of the grid.
  const Flow flow = here ? here->inside().arrangement().flow : Flow::Free;
  if (flow == Flow::Row || flow == Flow::Column)
    fillList(panel, look.cell, items, draw);
  else
    fillGrid(panel, look.cell, items, draw, grid);
}

void drawPrice(const Widget& cell, const Item& price) {
  // Relies on the ids of the resources lying in one unbroken range from SILVER to IRON.
  const bool isResource = price.id >= SILVER && price.id <= IRON, isGold = price.id == GOLD;
  const std::string bare = fmt::format("price/{}.png", price.id);
  cell["img_price"].picture(isGold                   ? "look/coin.png"
                            : isResource             ? getItemIcon(price.id)
                            : pictures::exists(bare) ? bare
                                                     : getItemInfo(price).picture);
  // Gold and resources show the bare number, other items a multiple: 50 gold read "50", three
  // tokens "x3".
  cell["lbl_price"].text((isGold || isResource ? "" : "x") + numberFormat(price.count));
}

Runs costRuns(const Items& cost, CostLook look) {
  // At the default size of 20 the icon is 25 on each side.
  const float side = look.size * 1.25f;                    // of an icon, beside the letters
  Runs all;
  for (const Item& item : cost) {
    const int64_t held = getItemNum(item.id);
    const std::string icon = look.icon ? getItemIcon(item.id) : "";
    if (!icon.empty()) all = std::move(all) + Runs{RIE(icon, Size{side, side}), RTE(" ", look.size / 2)};
    // The icon is already in place here, so a cost with nothing left to pay still shows what it is
    // about. The count is a mark, not an amount, and must not reach the comparison below.
    if (item.count == kNothingMore) all.push_back(RTE("--/--", look.size, look.enough));
    if (item.count == kNothingMore) continue;
    // Holding exactly the cost is enough: 500 of 500 takes the colour of enough, 499 that of
    // tooFew. The cost itself keeps its own colour either way.
    const Runs need{RTE(numberFormat(item.count, look.digits), look.size, look.need)},
        has{RTE(numberFormat(held, look.digits), look.size, item.count <= held ? look.enough : look.tooFew)};
    all = std::move(all) + (look.held ? placed("{1}/{2}〔cost, held〕", {look.enough}, {need, has}, look.size) : need);
  }
  return all;
}

Runs getItemRTElist(std::string_view items, float size) {
  Runs all;
  for (const std::string& entry : fields(items, ',')) {
    const auto [item, least, most] = numbers<3>(entry, '|');
    const Json row = ConfigData::find("item", item);
    // Only a real span is written as one: "7|5|10" gives (5-10), while "7|5|5" gives 5.
    const std::string count = least < most ? fmt::format("({}-{})", least, most) : std::to_string(least);
    // Unknown items drop out before the separator is added, so none is doubled.
    if (!row) continue;
    if (!all.empty()) all.push_back(RTE(tr("  〔between gains〕"), size, LightWindowTxtColor::CUSTOM));
    all.push_back(RTE(amountText(row["name"].text(), count), size, LightWindowTxtColorByQua[row["qua"].whole()]));
  }
  return all;
}

// The order of the cost decides which shortage is named. Holding just the amount is no shortage,
// and an empty cost gives none.
std::optional<Item> firstShort(const Items& cost) {
  const auto found = std::ranges::find_if(cost, [](const Item& item) { return getItemNum(item.id) < item.count; });
  return found == cost.end() ? std::nullopt : std::optional(*found);
}

int64_t getItemNum(int item) {
  // An entry among the kept items goes before the special places, so the switch serves only ids
  // without one.
  if (const Json held = kept(InfoType::ITEM).el(item)) return held.whole();
  switch (item) {
    case GOLD: return Profile{kept(InfoType::PLAYER)}.gold();
    case STAMINA: return PlayerInfo::getTili();
    case PRESTIGE: return kept(InfoType::PLAYER)["uface"].whole();
    default: return PropertyInfo::getResInfoByType(item);
  }
}

void Uinfo::getItemNumByServer(Scope& scope, int item, std::function<void(int64_t count)> then) {
  const auto keep = [item](const Reply& reply) {
    const int64_t count = reply.el(2).whole();
    Json& items = changing(InfoType::ITEM);
    if (items.el(item)) return items.set(std::to_string(item), count);
    if (item == GOLD) {
      changing(InfoType::PLAYER).set("ugold", count);
      // Gold is part of the player's record, and a change to it is followed by an update of the
      // player's info.
      return updatePlayerInfo(kSilently);
    }
    if (item == STAMINA) return PlayerInfo::setTili(count);
    if (item == PRESTIGE) return changing(InfoType::PLAYER).set("uface", count);
    PropertyInfo::setResInfoByType(item, count);
  };
  ask(scope, Request("getItemCount", item).wait(Wait::Box).store(keep), [then = std::move(then)](const Reply& reply) {
    if (then) then(reply.el(2).whole());
  });
}

int64_t Uinfo::getExtItemNum(std::string_view item) { return extItem(item)["count"].whole(); }

void Uinfo::setExtItemNum(std::string_view item, int64_t count) {
  // Copies all other entries and adds the new one at the end, so the item has exactly one entry
  // afterwards, even if it had none or several. A count of 0 stays as an entry.
  Json all = Json::array();
  for (const Json& each : kept(InfoType::EXT_ITEMS))
    if (each["item"].text() != item) all.add(each);
  all.add(Json::map({{"item", item}, {"count", count}}));
  changing(InfoType::EXT_ITEMS) = all;
}

// Taking 5 from 3 leaves 0, not -2.
void Uinfo::addExtItemNum(std::string_view item, int64_t change) { setExtItemNum(item, std::max<int64_t>(0, plus(getExtItemNum(item), change))); }
