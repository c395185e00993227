// The rules of the campaign, by tables.
#include "game/campaign/rules.h"

#include "tests/stage.h"

namespace {

using CampaignRules = Stage;

TEST_F(CampaignRules, ChaptersOpenOneAfterTheOther) {
  // Six missions make a chapter and 24 is the last: 7 opens chapter 2, and 145 would be chapter 25
  // but stays at 24. The chapter shown lags by one mission, so at 7 it is still 1 and moves to 2
  // at 8.
  const struct {
    int next, open, shown;
  } kCases[] = {{1, 1, 1}, {6, 1, 1}, {7, 2, 1}, {8, 2, 2}, {13, 3, 2}, {144, 24, 24}, {145, 24, 24}, {900, 24, 24}};
  for (const auto& [next, open, shown] : kCases) {
    EXPECT_EQ(openChapters(next), open) << next;
    EXPECT_EQ(chapterToShow(next), shown) << next;
  }
}

TEST_F(CampaignRules, SweepsGoAsFarAsTheStamina) {
  // Mission 12 costs 10, so 37 is enough for three sweeps, and 10001 costs 5, so 23 is enough for
  // four. More than five are not given at once.
  const struct {
    int mission;
    int64_t stamina, sweeps;
  } kCases[] = {{12, 9, 0}, {12, 37, 3}, {12, 120, 5}, {10001, 23, 4}, {10001, 70, 5}};
  for (const auto& [mission, stamina, sweeps] : kCases) EXPECT_EQ(Mission::of(mission).sweeps(stamina), sweeps) << mission << " with " << stamina;
}

TEST_F(CampaignRules, AnArmouryGivesOneBlueprintAfterTheOther) {
  const struct {
    int opened, used;
    bool isShut;
    int blueprint;
  } kCases[] = {{0, 0, true, 2001}, {1, 0, false, 2001}, {1, 3, false, 2004}, {1, 4, true, 2001}, {3, 4, false, 2001}};
  // Four attacks use up one opening: used 3 of 4 offers the fourth blueprint, used 4 begins again
  // at the first. It is shut then unless more openings were paid for.
  for (const auto& [opened, used, isShut, blueprint] : kCases) {
    const Armoury armoury{
        Json::map({{"open_count", opened}, {"max_open", 3}, {"atk_count", used}, {"max_atk_cell", 4}, {"m_get", "2001|1,2002|1,2003|1,2004|1"}})};
    EXPECT_EQ(armoury.isShut(), isShut) << opened << " " << used;
    EXPECT_EQ(armoury.blueprint().id, blueprint) << opened << " " << used;
  }
}

TEST(CampaignOffers, TellWhoHasNotJoined) {
  // The number after the bar tells whether the hero has joined. Id 0 and unreadable text stand for
  // nobody, those waiting are sorted by id, and the offer is new until one has joined.
  const struct {
    const char *first, *second;
    std::vector<int> waiting;
    bool isNew;
  } kCases[] = {{"102|0", "101|0", {101, 102}, true},
                {"101|1", "102|0", {102}, false},
                {"101|1", "0|0", {}, false},
                {"0|0", "7|0", {7}, true},
                {"", "x", {}, true}};
  for (const auto& [first, second, waiting, isNew] : kCases) {
    const HeroOffer offer{Json::map({{"first_hero", first}, {"second_hero", second}})};
    EXPECT_EQ(offer.waiting(), waiting) << first << " " << second;
    EXPECT_EQ(offer.isNew(), isNew) << first << " " << second;
  }
}

}  // namespace
