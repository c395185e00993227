// What a purchase was wanted for, in words: the makers read it beside the recharge that follows.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/remedy.h"
#include "game/player/hero_operate.h"

namespace {

struct State {
  Scope& session;
  std::weak_ptr<const void> looking{};
  std::string occasion{};
};
SessionState<State> my;

// One column of one row; key2 matters only for gift_shop, whose rows are found by two keys here.
std::string nameOf(std::string_view table, int64_t key, std::string_view column, int64_t key2 = 0) {
  return ConfigData::find(table, key, key2)[column].text();
}

std::string heroWithDuty(int id) {
  const Hero hero = HeroOperate::getHeroByHid(id);
  // An unknown hero gives no words, which washed() replaces with those for a piece in the bag.
  if (!hero) return "";
  const std::string name = nameOf("hero", id, "h_name");
  switch (hero.duty()) {
    case Duty::Army: return name + "--主将";
    case Duty::Resource: return name + "--财赋署武将";
    case Duty::Wall: return name + "--御林卫武将";
    case Duty::Free: return name + "--下阵武将";
    default: return name + "--" + name;
  }
}

// The first id is the piece, the second, if there is one, the hero: "125?2000001" is piece 125
// worn by hero 2000001.
std::string washed(const std::vector<int64_t>& ids) {      // a piece, and who wears it
  const std::string piece = nameOf("equip", ids[0], "e_name");
  if (ids.size() < 2) return piece;
  const std::string hero = heroWithDuty(asInt(ids[1]));
  return piece + "--" + (hero.empty() ? "背包装备" : hero);
}

// What the ids in more stand for depends on the way, so each case reads its own table. The first
// id is read at once; the only caller makes sure that more isn't empty. Ways without a case add no
// words.
std::string details(int way, const std::string& more) {
  constexpr const char* kMaterials[] = {"", "绿色材料", "金色材料", "红色材料"};
  const std::vector<int64_t> ids = numbers(more, '?');
  const int64_t id = ids[0];
  switch (way) {
    case WAY_TYPE::TECH_UPDATE: return nameOf("tech", id, "tname") + "Lv" + nameOf("tech", id, "tlv");
    case WAY_TYPE::WASH:
    case WAY_TYPE::GOLD_WASH: return washed(ids);
    case WAY_TYPE::EQUIP_COMB: return nameOf("equip", id, "e_name");
    case WAY_TYPE::GET_FAMOUS_HERO:
    case WAY_TYPE::SEND_GIFT_TO_GOLD_HERO:
    case WAY_TYPE::BUY_HERO_IN_PVE: return nameOf("hero", id, "h_name");
    // Only 1 to 3 name a material; the check keeps other ids from reading past the array.
    case WAY_TYPE::START_PRODUCE: return id > 0 && id < std::ssize(kMaterials) ? kMaterials[id] : "";
    case WAY_TYPE::ADD_SOLDIER: return heroWithDuty(asInt(id));
    case WAY_TYPE::STATE_WEAPON_UPDATE: return nameOf("weapon", id, "w_name");
    case WAY_TYPE::BUY_VIP_SHOP_ITEM: return "VIP" + more + "禮包";
    case WAY_TYPE::BUY_VIP_SHOP_OTHER_ITEM: return ids.size() > 1 ? nameOf("gift_shop", id, "desc", ids[1]) : "";
    case WAY_TYPE::OPEN_MAP_PVE_RES: return nameOf("mission", id, "mname");
    default: return "";
  }
}

}  // namespace

void setOccasion(const Scope& scope, std::string words) {
  // A weak pointer, so the occasion doesn't prolong what he looks at and lapses by itself when
  // that ends. A later call replaces the earlier one.
  my->looking = scope.life();
  my->occasion = std::move(words);
}

std::string getResourceDetailInfo(const Source& source) {
  // Without a screen there are no words, and remedyGold() then opens the first page without asking
  // the server.
  if (!source.screen) return "";
  // A building is called by its own name, any other screen by its description.
  const std::string where =
      source.screen == UI_TYPE::BUILDING ? nameOf("building", source.building, "name") : nameOf("ui_type_info", source.screen, "desc");
  // Reads as occasion, place, way and item, with "--" between the last three; details follow only
  // when the source has some.
  const std::string what = (my->looking.expired() ? "" : my->occasion) + where + "--" + nameOf("way_type_info", source.way, "desc") + "--" +
                           nameOf("item", source.item, "name");
  return source.more.empty() ? what : what + "--" + details(source.way, source.more);
}
