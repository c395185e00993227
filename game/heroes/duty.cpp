#include "game/heroes/duty.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/soldier_operate.h"
#include "game/player/worn.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"

namespace {

struct Service {
  Duty duty;
  const char *command, *question;                          // question: before one who serves there goes to the army
};
constexpr Service kServices[] = {{Duty::Army, "doEnableHeroBattle", nullptr},
                                 {Duty::Resource, "doEnableHeroRes", "该武将是财赋署武将，是否上阵为主将"},
                                 {Duty::Wall, "doEnableHeroDefend", "该武将是御林卫武将，是否上阵为主将"}};
const Service* serviceOf(Duty duty) {
  const auto found = std::ranges::find(kServices, duty, &Service::duty);
  return found == std::end(kServices) ? nullptr : found;
}

void takeHeroes(std::initializer_list<Json> records) {
  for (const Json& record : records)
    if (record) HeroOperate::replaceOneHero(record);
}

// What only the server knows: the soldiers of the city, and when the wall gets new ones.
void refetchFor(std::initializer_list<Duty> duties) {
  EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
  refetch(session(), {InfoType::PLAYER});
  if (std::ranges::count(duties, Duty::Wall)) refetch(session(), {InfoType::DEFEND_HERO, InfoType::DEFEND_INFO});
}

void send(Scope& scope, int hero, Duty to, int replaced, bool swapsGear, Fn then) {
  const auto book = [=, from = HeroOperate::getHeroByHid(hero).duty()](const Reply& reply) {
    HeroOperate::enableHero(hero, to, replaced);
    if (replaced && reply.el(3).flag() && reply.el(4)) Uinfo::setWornEquip({hero, replaced}, reply.el(4));
    if (replaced)
      takeHeroes({reply.el(5), reply.el(6)});
    else if (to == Duty::Army)
      HeroOperate::refreshOneHeroFromServer(hero);         // this reply doesn't bring him
    else
      takeHeroes({reply.el(4)});
    refetchFor({from, to});
    if (reply.el(7)) SoldierOperate::setSoldierNumMulty(reply.el(7));
  };
  ask(scope, Request(serviceOf(to)->command, hero, replaced, swapsGear ? 1 : 0).once().store(book), [hero, then = std::move(then)](const Reply&) {
    tellServes(hero);
    if (then) then();
  });
}

}  // namespace

void assign(Scope& scope, int hero, Duty to, Fn then) {
  const Duty from = HeroOperate::getHeroByHid(hero).duty();
  if (!serviceOf(to)) return;
  if (from == to) return send(scope, hero, to, 0, false, std::move(then));       // the server says why not
  const auto go = [&scope, hero, to, then = std::move(then)] {
    if (std::ssize(HeroOperate::ids(to)) < HeroOperate::slots(to)) return send(scope, hero, to, 0, false, then);
    chooseReplaced(scope, to, [&scope, hero, to, then](int replaced, bool swapsGear) { send(scope, hero, to, replaced, swapsGear, then); });
  };
  const Service* const before = serviceOf(from);
  if (before && before->question)
    yesno(scope, {.text = runs(before->question)}, go);
  else
    go();
}

void relieve(Scope& scope, int hero, Fn then) {
  const auto book = [hero, from = HeroOperate::getHeroByHid(hero).duty()](const Reply& reply) {
    HeroOperate::enableHero(hero, Duty::Free);
    takeHeroes({reply.el(2)});
    refetchFor({from});
  };
  ask(scope, Request("doSetHeroUnEnableStatus", hero).once().store(book), [hero, then = std::move(then)](const Reply&) {
    tellServes(hero, false);
    if (then) then();
  });
}

void chooseReplaced(Scope& scope, Duty duty, std::function<void(int hero, bool swapsGear)> then) {
  const std::function<void(const Json&)> chosen = [then = std::move(then)](const Json& answer) { then(answer.el(1).as<int>(), answer.el(2).flag()); };
  openDialog("HeroReplaceSelect", std::function<void(const Json&)>(scope.guard(chosen)), duty);
}

void swapGear(Scope& scope, int replaced, int hero, Fn then) {
  const auto book = [=](const Reply& reply) {
    if (!reply.el(2)) return;
    Uinfo::setWornEquip({hero, replaced}, reply.el(2));
    takeHeroes({reply.el(3), reply.el(4)});
    if (reply.el(5)) SoldierOperate::setSoldierNumMulty(reply.el(5));
  };
  ask(scope, Request("swapHeroEquip", replaced, hero).store(book), [then = std::move(then)](const Reply&) { then(); });
}

void tellServes(int hero, bool on) {
  const Color name = Colors::hero(HeroOperate::getHeroByHid(hero).quality());
  tell(Tell::Toast, runs(on ? "武将:|{1}| 已上阵" : "武将:|{1}| 已下阵", {Colors::GREEN, name, Colors::GREEN}, {ConfigData::getHeroName(hero)}));
}

Tech techForPlace(int place) {
  constexpr int kMoreHeroes = 51;
  for (const Json& row : ConfigData::rows("tech"))
    if (const Tech tech{row}; tech.type() == kMoreHeroes && tech.value() == place) return tech;
  return {};
}
