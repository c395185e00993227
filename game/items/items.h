#pragma once
#include <optional>

#include "game/core/scope.h"
#include "game/core/time_text.h"
#include "game/items/item.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/runs.h"

// What the player is shown of an item.
struct ItemView {
  std::string name{}, picture{}, text{};
  int64_t count = 0;                                       // 1 for a hero, a robe, ...
  int quality = 0;
  Json detail{};                                           // its row of the configuration
};
ItemView getItemInfo(const Item&);                         // an item without a row is a programming error
bool isKnown(const Item&);                                 // whether there is that hero, that robe, ...
std::string getRewardStr(const Json&, std::string_view separator = ",");   // "银币x12K,元宝x50"
std::string getRewardStrByArr(const Items&);               // "银币*12K 林破云经验*500"
Runs getItemRTElist(std::string_view items, float size);   // "寒铁x(5-10)  银币x200" of "id|least|most,id|n", on paper

// Paints the parts icon, qua, name, count and special, as far as the cell has them.
struct ItemLook {
  bool count = true, name = true;
  bool bright = false;                                     // on dark grounds: the name in the colour of its quality
  bool tip = true;                                         // a touch tells what it is
  bool window = false;                                     // in a window of its own, if it is a mere item
  const char* cell = "item_cell";                          // that fillItems takes; "reward_item" has the name as well
};
void drawItem(const Widget& cell, const Item&, const ItemLook& = {});
void fillItems(const Widget& panel, const Items&, const ItemLook& = {}, const Grid& = {});   // one after the other in a row or list, else a grid

void drawPrice(const Widget& cell, const Item&);           // where its layout uses "price"

int64_t getItemNum(int item);                              // how many the player has
namespace Uinfo {
void getItemNumByServer(Scope&, int item, std::function<void(int64_t count)> then = {});
int64_t getExtItemNum(std::string_view item);              // ExtItems
void setExtItemNum(std::string_view item, int64_t count);
void addExtItemNum(std::string_view item, int64_t change);   // never below 0
}  // namespace Uinfo
std::optional<Item> firstShort(const Items& cost);         // the first of which he has too few

// "5000/1200": what it costs and what the player has; "--/--" for a count of kNothingMore, where there is nothing left to pay for.
constexpr int64_t kNothingMore = -1;
struct CostLook {
  bool icon = false, held = true;
  float size = 20;
  Color need = DarkWindowTxtColor::CUSTOM, enough = DarkWindowTxtColor::GREEN, tooFew = DarkWindowTxtColor::RED;
  Short digits = Short::FourDigits;
};
Runs costRuns(const Items& cost, CostLook = {});
