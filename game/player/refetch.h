#pragma once
#include "game/core/scope.h"
#include "game/player/info_type.h"

// A kind of player state, or a part of it: the equipment of one hero, the field at one position.
struct Info {
  Info(InfoType::Id itsType, Json itsPart = {}) : type(itsType), of(std::move(itsPart)) {}
  InfoType::Id type;
  Json of;
};

// Brings them up to date, asking in this order: refetch(shown, {InfoType::HERO, {InfoType::EQUIP, hero}}, [](bool ok) { ... }).
// One request a kind is under way; all who ask in that update share it, and all who ask meanwhile the next one. then: also after a failure, which
// changes nothing.
void refetch(Scope&, std::initializer_list<Info>, std::function<void(bool ok)> then = {});
