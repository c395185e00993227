#pragma once
#include <string>

#include "game/ui/widget.h"

// Players' heads. Small ones stand in lists, large ones alone; the bar of the main screen and the list of servers have their own cut.
enum class HeadForm { Small = 1, Large = 2, Bar = 3, Server = 4 };
constexpr int kOwnHead = -1;
std::string getPlayerHead(int head = kOwnHead, HeadForm = HeadForm::Small);
struct HeadLook {
  bool gray = false;                                       // some shine else
};
void loadPlayerHead(const Widget& picture, int head = kOwnHead, HeadForm = HeadForm::Small, HeadLook = {});
namespace Uinfo {
Json getPortrait(int64_t photo);                           // photo, note and quality of a special one
}
void addHeadFrame(const Widget& head, int frame, const Widget& holder, std::string_view plain = "");   // plain: without a frame

void drawQuality(const Widget& portrait, int quality);     // of a hero or a lady: the frame, and the ground behind the face; 0: none

// How often a hero has broken his limits: stars and a mark, as far as his portrait has room for them.
void setMightIconByHeroType(const Widget& portrait, const Json& hero, Point at = {0.86f, 0.8f});
// Whether he trains on the drill ground.
struct DrillSign {
  bool byRecord = false;                                   // as his own record says; else as the drill ground has him
};
void setDrillGroundHeroUILogo(const Widget& portrait, const Json& hero, DrillSign = {});
