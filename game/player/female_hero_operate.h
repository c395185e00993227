#pragma once
#include "game/core/scope.h"

// The ladies that the player has, and the tokens by which he may win more.
namespace FemaleHeroOperate {
Json getFemaleHeroInfoById(int lady);
Json getFemaleInfoByHid(int hero);                         // his wife
void updateFemaleHeroInfo(Json record);                    // in place of the old one, or as a new one
bool getCloseInteractionStatusOfAll();                     // whether some couple without a child may meet again
bool femaleInfoNotEmpty();                                 // ladies or tokens

int64_t getPieceNum(int item);
void addFemalePieceByItemId(int item, int64_t count);
void reduceFemalePieceByItemId(int item, int64_t count);

void jumpToPalaceGarthAfterForceGet(Scope&, int lady);     // for gold she comes to the palace courtyard
}  // namespace FemaleHeroOperate
