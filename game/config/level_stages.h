#pragma once
#include <string>

// How levels follow each other and what they are called. Fields are improved from level 34 on: then come 101, 102, ... shown as ★1, ★2.
// All other buildings have plain levels. There is none below 0: its texts are empty.
namespace ResourceField {
std::string getLVStateName(int level, int building);       // what brings the next one: "升级", "改良"
std::string getLVTitleName(int level, int building);       // "Lv.12", "★2"
std::string getLVConditionName(int level, int building);   // headings of the upgrade: what it takes,
std::string getLVDesc(int level, int building);            // what it brings,
std::string getNextLVDesc(int level, int building);        // "下一等级 13"
int getConvertLv(int level, int building);                 // as it is shown: 2 for 102
bool isImproving(int level, int building);                 // it is shown with a star
bool hasLevels(int building);                              // or it is built once
bool isFullGrown(int level, int building);                 // a higher one would bring nothing
int getNextLevel(int level, int building), getPreLevel(int level, int building);
}  // namespace ResourceField
