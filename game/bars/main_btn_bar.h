#pragma once
#include "game/ui/widget.h"

// The bar below the city and the map of the world: the ways to all functions, and above them what is going on.
namespace MainBtnBar {
void updateOnLevel(int level = 0);                         // brings what the player has reached by now; 0: his own level
void openWorld(), openPve();                               // by the tutorial
bool checkFuncOpen(std::string_view function);             // "city", "female", "nation", "pve" or "world"
void showFuncs(), hideFuncs();                             // the frame behind "more"
void callTo(std::string_view button);                      // "!" until it is tapped; "more" calls for those behind it
void refreshHeroEquipTip();                                // the red point of the heroes

Widget button(std::string_view name);                      // "btn_toworld", for those who lead him there
void addGuideHand(const Widget& button);                   // until it is tapped
Widget getTaskInfoBar();                                   // where the task bar stands

void setBriefChat(const Json& message);                    // the latest one, in a line
void hasNewChat(), noNewChat();
void updDefInfo(const Json& attacks, std::string_view source);   // the armies on their way to the player's castle: "group", "act139" or "act179"
}  // namespace MainBtnBar
