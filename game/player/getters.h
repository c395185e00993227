#pragma once
#include "game/net/ask.h"
#include "game/player/refetch.h"

// How a kind of player state is asked for, and what becomes of the answer. Whoever knows it enters it, where his rules about it stand:
// const Getters entry{{.type = InfoType::WEAPON, .question = asks("getWeaponInfo")}};
// The loading bundle carries the same answers as parts of one, and they go the same way.
struct Getter {
  InfoType::Id type;
  std::function<Request(const Json& of)> question{};       // nothing: it comes only with the bundle or by pushes. of: the part that is wanted
  std::function<void(const Reply&, const Json& of)> store{};   // else el(2) is kept under the type,
  bool whole = false;                                      // or the reply as it is: its readers find el(2) in it, and more
  bool emptied = false;                                    // a refusal leaves nothing; else the old state stays
  void (*refused)() = nullptr;
  bool (*needed)() = nullptr;                              // else there is nothing to ask for
  std::vector<Event> after{};                              // then the server knows more than we do, and it is fetched again
  std::vector<Info> parts{};                               // a kind that is several, asked for in this order
  bool inTurn = false;                                     // each part once the one before has come, so that a refusal ends it

  void take(const Reply&, const Json& of) const;
  void refuse() const;
};
struct Getters {
  Getters(std::initializer_list<Getter>);
};
const Getter* getterOf(InfoType::Id);
std::vector<Info> partsOf(const Info&);
Request openly(InfoType::Id);                              // as refetch() asks, for a screen that can't do without: the player hears why not

template <class... A> auto asks(std::string_view command, A... arguments) {
  return [=](const Json&) { return Request(command, arguments...).quiet(); };
}
inline auto asksOf(std::string_view command) {             // with the hero or place whose part is wanted
  return [=](const Json& of) { return Request(command, of).quiet(); };
}

Json byHero(const Json& records, std::string_view field);  // the records of each hero, under his id
