#pragma once
#include <string>
#include <vector>

#include "game/core/events.h"
#include "game/player/hero.h"
#include "game/ui/colors.h"

namespace EventName {
inline constexpr Event JEWEL_CHANGED{"jewel_changed"};     // its lock or its level: the whole record as it is now
inline constexpr Event JEWELS_MELTED{"jewels_melted"};     // the fusion has closed, and some hero may be stronger
}  // namespace EventName

// A property that a jewel gives its hero.
struct JewelLine {
  enum Kind { Main, Sub, Suit } kind;
  int property = 0;
  int64_t amount = 0;
  int pieces = 0;                                          // so many of its suit make it work
  Json row{};

  std::string name() const, value() const;                 // "暴击", "2.5%"
  std::string text() const;                                // "暴击 +2.5%", "2件攻击 +120"
  Color color() const;
};

// A star that a hero wears in one of his grooves, or that lies in the bag.
struct Jewel {
  static constexpr std::string_view kUid = "uhsid";
  static constexpr int kMaterial = 1;                      // the type without lines, which is only melted down
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t uid() const { return row[kUid].whole(); }
  int make() const { return row["hsid"].as<int>(); }
  int type() const { return row["hstype"].as<int>(); }     // 1 to 9
  int quality() const { return row["quality"].as<int>(); }
  int level() const { return row["lv"].as<int>(); }
  int suit() const { return row["suit_prop"].el(1)["suit_id"].as<int>(); }   // 0 for one that belongs to none
  bool locked() const { return row["itemLock"].whole() == 1; }
  bool isNew() const { return row["new"].whole() == 1; }
  std::string name() const, title() const;                 // "焚天雷", "焚天雷·攻·惊雷攻"
  std::vector<JewelLine> lines() const;                    // the main ones, the others, those of its suit
};
void keepJewel(const Json& changed);                       // in the bag or on a hero, and tells it
Jewel seen(const Jewel&);                                  // its mark "new" goes

// One of the six places for jewels on a hero.
struct Groove {
  Json row{};
  bool open() const { return row["unlock"].whole() == 1; }
  bool taken() const { return open() && row[Jewel::kUid].whole() != 0; }
  Jewel jewel() const { return taken() ? Jewel{row["hero_star"]} : Jewel(); }
};
int grooveToFill(const Json& grooves, int chosen);         // the first empty one, else the chosen one; 0 while none is open
bool serves(const JewelLine& ofSuit, const Hero& wearer);   // him, or his troop
bool works(const JewelLine& ofSuit, const Hero& wearer, const Json& grooves);   // it serves him, and he wears enough of that suit

std::string suitName(int suit);
std::string propertyName(int property);
std::string propertyValue(int property, int64_t amount);   // "185", "2.5%"
std::string propertyRange(int property, int64_t least, int64_t most);   // "185~200", "2~2.5%"; one number where they are the same
std::string propertyRange(int property, int level);        // what it reaches at that level
