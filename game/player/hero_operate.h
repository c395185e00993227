#pragma once
#include <string>
#include <vector>

#include "game/core/scope.h"
#include "game/player/hero.h"
#include "game/player/info_type.h"

// The heroes that the player has, each in one duty. Screens keep their ids and hear of changes by HERO_CHANGED.
namespace HeroOperate {
Hero getHeroByHid(int id);
std::vector<int> ids(Duty);                                // the best first; who came since the last fetch stands behind
std::vector<int> getExtraHeros(Duty arena);                // who could join that line-up
InfoType::Id listOf(Duty);                                 // where they are kept
int slots(Duty);                                           // how many may serve there
int getAddingHero();                                       // whom the wall gives new soldiers now, or 0

void setHeroInfo(Duty, Json records);                      // as the server sent them
void setLineUp(Duty arena, const std::vector<int>& heroes);
void addNewHero(Json record);
bool replaceOneHero(const Json& record);                   // in place of the old one; false where there was none
void enableHero(int id, Duty to, int inPlaceOf = 0);       // that one is free then; the server has agreed
void refreshOneHeroFromServer(int id, Fn then = {});

// What the red points of heroes ask.
bool ifHasBetterEquip(int hero, int slot);                 // lies in the bag
bool ifHasBetterSeasonTreasure(int hero, int slot, bool seasonOn);
bool ifHasHeroWashEnabled();

// Robes. Which one he wears decides his portrait.
Json getOwnedSkinByHid(int hero);                          // skid, and status 1 for the one he wears
Json getNotOwedSkinByHid(int hero);
bool hasSkin(int hero, int skin);
std::string getHeroCurSkin(int hero);                      // the index of his portrait
void changeHeroSkinStatus(int hero, int skin);             // puts it on
bool addSkin(int skin);                                    // false for one that he has, or that nobody knows
}  // namespace HeroOperate

// Heroes in a team.
namespace UinfoInterface {
constexpr int REAL_MAX_HERO_NUM = 4;                       // places that a team shows
int MAX_HERO_NUM();                                        // how many of them the player may fill
void getMaxHeroNum(Scope&, std::function<void(int most)> then = {});   // asks for it; then: also after a failure
}  // namespace UinfoInterface
