#include "game/arena/arena.h"

#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/player/getters.h"
#include "game/player/hero_operate.h"

namespace {

struct State {
  Scope& session;
  Standing standing;
};
SessionState<State> my;

void changed() { EventCenter::dispatchEvent(EventName::STANDING_CHANGED); }

void takePower(const Json& record) {
  my->standing.attack = record["atk_score"].whole();
  my->standing.defence = Rival{record}.defence();
}

void draw(const Widget& cell, const HeroFace& hero) {
  cell["empty"].hide();
  drawHero(cell["hero"].show()["head"], hero);
  cell["name"].text(nameWithLevel(hero));
}

}  // namespace

const Standing& standing() { return my->standing; }

void fetchStanding(Scope& scope, std::function<void(const Json& rivals)> then) {
  const auto book = [](const Reply& reply) {
    getterOf(InfoType::BATTLE_ARENA_HERO)->take(reply, {});
    const Json own = reply.el(2);
    my->standing = {.rank = Rival{own}.rank(), .left = own["challenge"].whole(), .aDay = own["dayCount"].whole(), .rested = own["cd"].whole()};
    takePower(own);
    changed();
  };
  ask(scope, Request("getPersonalArenaUserInfo").tell(Tell::Toast).store(book), [then = std::move(then)](const Reply& reply) {
    if (then) then(reply.el(3));
  });
}

void fetchPower(Scope& scope) {
  ask(scope, Request("getPersonalArenaScore").tell(Tell::Toast).store([](const Reply& reply) {
    takePower(reply.el(2));
    changed();
  }));
}

Request saving(Duty duty, const LineUp& order) {
  const bool attacks = duty == Duty::ArenaAttack;
  const auto book = [attacks, duty, heroes = order.heroes()](const Reply& reply) {
    (attacks ? my->standing.attack : my->standing.defence) = reply.el(2).whole();
    HeroOperate::setLineUp(duty, heroes);
    changed();
  };
  return Request("savePersonalArenaHeroSeq", order.text(), attacks ? 1 : 2).tell(Tell::Toast).store(book);
}

void drawArenaHero(const Widget& cell, const Hero& hero, bool open) {
  if (hero) return draw(cell, faceOf(hero));
  cell["hero"].hide();
  cell["empty"].show()["plus"].show(open);
  cell["name"].text("");
}
void drawArenaHero(const Widget& cell, const Json& rivals) {
  const Hero who{rivals};
  if (!rivals) return drawArenaHero(cell, Hero{});
  HeroFace face = faceOfMonster(who.id());
  face.level = who.level();
  face.quality = who.quality();
  if (const Skin robe{ConfigData::find("hero_skin", Skin{rivals}.id())}) face.portrait = getHeroHeadPath(robe.picture());
  draw(cell, face);
}
