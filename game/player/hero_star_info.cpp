/*
 * Keeps the loose jewels as a map from type to a sorted list. The server's reply fills it through
 * initStarInfo(), and add() and reduce() then change one type at a time. Each write replaces the
 * whole list of a type through changing(), so INFO_CHANGED follows.
 */
#include "game/player/hero_star_info.h"

#include "game/core/rows.h"
#include "game/player/getters.h"
#include "game/player/kept.h"

namespace {

constexpr int kMaterial = 1;

const Json& stars() { return kept(InfoType::HERO_STAR); }
void setType(std::string_view type, Json jewels) { changing(InfoType::HERO_STAR).set(type, std::move(jewels)); }

// Sorts before storing; uhsid settles the last ties, so the order is the same after each change.
void set(const std::string& type, Json jewels) {
  rows::sort(jewels, {{"hsid", Down}, {"quality", Down}, {"lv", Down}, {"uhsid", Down}});
  setType(type, std::move(jewels));
}

// A single jewel is known by having a uhsid itself; anything else is taken as a list.
Json listOf(const Json& jewels) { return jewels["uhsid"] ? Json::array({jewels}) : jewels; }

const Getters entry{{.type = InfoType::HERO_STAR,
                     .question = asks("getAllHeroStar"),
                     .store = [](const Reply& reply, const Json&) { HeroStarInfo::initStarInfo(reply.el(2)); },
                     .emptied = true}};

}  // namespace

Json HeroStarInfo::getStarInfoByType(int type) { return stars().el(type); }
Json HeroStarInfo::getStarInfoByTypeAndUhsid(int type, int64_t jewel) { return rows::find(stars().el(type), "uhsid", jewel); }

Json HeroStarInfo::getAllStartInfo() {
  Json all = Json::array();
  for (const std::string& type : stars().fields())
    if (type != std::to_string(kMaterial))
      for (const Json& jewel : stars()[type]) all.add(jewel);
  rows::sort(all, {{"quality", Down}, {"lv", Down}, {"uhsid", Down}});
  // The material is held out of the sort and put in afterwards, so its quality doesn't mix it with
  // the rest.
  for (const Json& jewel : getStarInfoByType(kMaterial)) all.insert(1, jewel);
  return all;
}

void HeroStarInfo::initStarInfo(const Json& byType) {
  // Emptied first, or a type that the reply no longer names would keep its old jewels.
  changing(InfoType::HERO_STAR) = Json::map();
  for (const std::string& type : byType.fields()) set(type, byType[type]);
}

void HeroStarInfo::add(const Json& jewels, Added how) {
  for (Json jewel : listOf(jewels)) {
    if (how.asNew) jewel.set("new", 1);
    const std::string type = jewel["hstype"].text();
    Json all = stars()[type];
    // The place doesn't matter, since set() sorts the list again.
    all.insert(1, jewel);
    set(type, all);
  }
}

void HeroStarInfo::reduce(const Json& jewels) {
  for (const Json& jewel : listOf(jewels)) {
    const std::string type = jewel["hstype"].text();
    Json all = stars()[type];
    if (!all) continue;
    rows::remove(all, "uhsid", jewel["uhsid"].whole());
    // Taking one out keeps the order, so setType() is enough and nothing is sorted.
    setType(type, all);
  }
}
