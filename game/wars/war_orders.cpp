#include "game/wars/war_orders.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/items/spend.h"
#include "game/player/bonuses.h"
#include "game/player/player_ids.h"
#include "game/player/soldier_operate.h"
#include "game/ui/managers.h"
#include "game/wars/rules.h"

namespace {

constexpr int64_t kHaste = 10;                             // gold, for what can't wait

constexpr WarOrderLook kLooks[] = {{"前往", "button-blue", 0, ""},
                                   {"进攻", "button-red", 0, ""},
                                   {"回防", "button-green", kHaste, "花费10元宝回防{1}"},
                                   {"偷袭", "button-purple", kHaste, "花费10元宝偷袭{1}"},
                                   {"单挑", "button-gold", kHaste, "花费10元宝对当前据点的敌军发起单挑"}};

// The roads. None leads to a camp.
struct Road {
  int from;
  std::vector<int> to;
};
const Road kRoads[] = {{1, {11}}, {2, {12}}, {3, {13}}, {11, {12, 13, 10}}, {12, {11, 13, 10}}, {13, {11, 12, 10}}, {10, {11, 12, 13}}};

bool isHeld(const WarBases& bases, int base, int state) {
  const auto found = bases.find(base);
  return found != bases.end() && found->second.state == state;
}

Request assault(const WarHero& hero) { return Request("advanCenterCityWarInGold", hero.entry()).store(spent(gold(kHaste))); }

}  // namespace

const WarOrderLook& lookOf(WarOrder::Kind kind) { return kLooks[kind]; }

std::vector<WarOrder> ordersAt(int base, int state, const WarBases& bases) {
  using enum WarOrder::Kind;
  std::vector<WarOrder> all;
  const auto road = std::ranges::find(kRoads, base, &Road::from);
  const auto here = bases.find(base);
  if (road == std::end(kRoads) || here == bases.end()) return all;
  for (const int to : road->to) {
    if (!bases.contains(to)) continue;
    const bool isOwn = isHeld(bases, to, state);
    all.push_back({isHeld(bases, base, state) ? (isOwn ? Go : Attack) : (isOwn ? Return : Sneak), to});
  }
  if (here->second.isFought()) all.push_back({Duel, base});
  return all;
}

void give(Scope& scope, const WarHero& hero, WarOrder order, Fn answered) {
  const WarOrderLook& look = lookOf(order.kind);
  const bool isDuel = order.kind == WarOrder::Duel;
  Request request = isDuel ? assault(hero) : Request(look.price ? "jumpCenterWarHero" : "moveCenterWarHero", hero.id(), order.base);
  request.ended([answered = std::move(answered)](bool) { answered(); });
  if (look.price && !isDuel) request.store(spent(gold(look.price)));
  spend(scope, {.question = {.text = *look.question ? runs(look.question, {}, {baseName(order.base)}) : Runs()}, .shortage = Shortage::Server},
        request, [isDuel, hero](const Reply& reply) {
          if (isDuel) openDialog("CptWarBattle", reply.el(3), hero.row);
        });
}

void rescue(Scope& scope, const WarHero& hero, const char* question) {
  constexpr int kBest = 5;                                 // quality of the book
  const int64_t price = rescuePrice(hero.rescues(), Uinfo::hasThisAbility(hero.id(), BookSkill::REBORN_IN_BLOOD, kBest));
  const std::string name = ConfigData::getHeroName(hero.id());
  const std::string book = ConfigData::row("military_books_ability", BookSkill::REBORN_IN_BLOOD, kBest)["name"].text();
  const Runs text = price == 0 ? runs("是否使用兵书技能{1}免费救援武将  {2}", {}, {book, name}) : runs(question, {}, {name, price});
  Request request("sendSoldierToCenterHero", hero.entry());
  if (price) request.store(spent(gold(price)));
  request.store([](const Reply& reply) {                   // what is left of them at home
    const Json soldiers = reply.el(3);
    SoldierOperate::setSoldierNum(soldiers["stype"].as<int>(), soldiers["count"].whole());
  });
  spend(scope, {.question = {.text = text}, .shortage = Shortage::Server}, request);
}

void charge(Scope& scope, const WarHero& hero) {
  const Runs text = runs("您的武将正在等待战斗中，是否耗费{1}元宝立刻向敌军发起一次突击。", {}, {kHaste});
  spend(scope, {.question = {.text = text}, .shortage = Shortage::Server}, assault(hero));
}
