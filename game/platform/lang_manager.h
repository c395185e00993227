#pragma once
#include <string>
#include <string_view>
#include <vector>

struct Language {
  std::string code, name, title, ok;
};                                                         // "en_us", and three texts in that language: its name, and two of the chooser

// In which language the player reads. The build says which are offered.
namespace LangManager {
void readLangMap();                                        // what the host offers
const std::vector<Language>& getLangMap();
std::string getCurrentLang();                              // "" before the choice
std::string getShownLang();                                // that of all texts now; a later choice counts from the next start
std::string getLangDir();                                  // "lang/en_us/", in the package and in the patches: texts, and pictures with text
std::string getBaseLangsToString();                        // "zh_cn,en_us"
std::string deviceLang();                                  // the nearest there is to what the device speaks
void setLang(std::string_view code);
bool setLangIngame(std::string_view code);                 // from the next start on; whether that changes anything
void install();                                            // the language's folder goes before the package
void loadTexts();                                          // its table anew, and all that was made of files: after a patch too
}  // namespace LangManager
