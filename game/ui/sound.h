#pragma once
#include <string>
#include <string_view>

// The short sounds of the game; each is a file of its name in res/sound.
// clang-format off
enum class SoundType {
  NONE, CLICK, BATTLE_ARCHER_SKILL, BATTLE_ATTACK, BATTLE_CAVALRY_SKILL, BATTLE_FOOT_SKILL, BATTLE_RUN, BATTLE_SKILL_START, BATTLE_WALK, BATTLE_WIN,
  BUILDING_FINISH, BUILDING_START, ENTRY_GAME, HARVEST, HARVEST_COIN, HARVEST_FOOD, HARVEST_IRON, HARVEST_WOOD, JOIN_NATIONAL_WAR, LV_UP, PRAY,
  PRAY_LUCKY, RECRUIT_SOLDIERS, SCROLL, WASH, WASH_SKILL, BATTLE_LOSE, LETTER
};
// clang-format on

namespace SoundPlayer {
void create();                                             // from now on; each is read when it is first played
void play(SoundType, bool isLoop = false);                 // silent before create(), and while the player has them switched off
std::string getSoundPathByType(SoundType);                 // "" without such a file
SoundType find(std::string_view file);                     // NONE where no sound has that name
}  // namespace SoundPlayer
