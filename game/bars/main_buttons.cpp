#include "game/bars/main_buttons.h"

#include "game/bars/main_btn_bar.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/player/building.h"
#include "game/player/female_hero_operate.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/player/switches.h"
#include "game/shell/game_ui.h"

namespace {

constexpr size_t kLeftOnes = 3, kRow = 5, kLine = 6;
constexpr float kLineHeight = 100;

// Heroes and campaign open with the tutorial. Who has come this far has them anyway.
bool isGrown() {
  constexpr int kGrown = 20;
  return Uinfo::getPlayerLv() >= kGrown;
}
bool hasCounsellor() {
  constexpr int kBooksFrom = 4;
  return Uinfo::getBuildingLvByType(BuildingType::COUNSELLOR) >= kBooksFrom;
}
bool hasStars() { return Uinfo::FUNCTION_ENABLE().HEROSTARBUILDING_OPEN || Uinfo::hasBuilding(BuildingType::HEROSTAR); }
bool hasLadies() { return Uinfo::hasBuilding(BuildingType::MARKET) && FemaleHeroOperate::femaleInfoNotEmpty(); }

void openRanking() {
  ask(session(), Request("getServerRankByPage", 1), [](const Reply&) {
    openDialog("Rank");
    MainBtnBar::hideFuncs();
  });
}

}  // namespace

const std::vector<MainButton>& mainButtons() {
  using namespace FeatureType;
  constexpr int kGlow = MainButton::kGlow;
  // clang-format off
  static const std::vector<MainButton> all{
    {.name = "btn_hero", .rank = 109, .ready = [] { return guideDone(Guide::Heroes) || isGrown(); }, .news = HERO, .tap = [] { openDialog("HeroModNext"); }},
    {.name = "btn_bag", .rank = 108, .level = 10, .news = BAG, .tap = [] { openDialog("ModBag"); }, .seen = true},
    {.name = "btn_nation", .rank = 107, .level = 40, .news = kGlow, .tap = [] { openDialog("StateManager"); }, .seen = true},
    {.name = "btn_topve", .rank = 106, .ready = [] { return guideDone(Guide::Campaign) || isGrown(); }, .news = ZONE, .tap = [] { openDialog("MapPve"); }},
    {.name = "btn_mail", .rank = 105, .level = 6, .news = MAIL, .tap = [] { openDialog("Mail"); }},
    {.name = "btn_board", .rank = 6, .level = 30, .ready = [] { return Uinfo::FUNCTION_ENABLE().BOARD; }, .news = kGlow, .tap = openRanking, .keepsFrame = true},
    {.name = "btn_friend", .rank = 9, .level = 8, .news = FRIEND, .tap = [] { openDialog("ModFriend", true); }, .seen = true},
    {.name = "btn_female", .rank = 10, .ready = hasLadies, .tap = [] { openDialog("FemaleHeroDetail"); }, .seen = true},
    {.name = "btn_weapon", .rank = 7, .level = 50, .news = kGlow, .tap = [] { openDialog("WeaponMod", true); }},
    {.name = "btn_mission", .rank = 12, .tap = [] { openDialog("ModTask", true); }},
    {.name = "btn_ser_notice", .rank = 5, .tap = [] { openDialog("ServerNotice"); }, .keepsFrame = true},
    {.name = "btn_settings", .rank = 4, .tap = [] { openDialog("Option"); }},
    {.name = "btn_invitefriend", .rank = 2, .ready = [] { return Platform::callNativeSelfFunc("needShowInviteFriend").whole() == 1; }, .tap = [] { openDialog("SocialNetwork"); }},
    {.name = "btn_askforhelp", .rank = 1, .tap = [] { Platform::openHelpAdviceUrl(); }},
    {.name = "btn_book", .rank = 13, .ready = hasCounsellor, .tap = [] { openDialog("BookClub"); }},
    {.name = "btn_heroStar", .rank = 14, .ready = hasStars, .tap = [] { openDialog("HeroStar"); }},
    {.name = "btn_logout", .rank = 0, .tap = GameUI::logout},
    {.name = "btn_battle", .rank = 11, .level = 60, .news = BATTLE, .tap = [] { openDialog("BattleArenaMain"); }, .staysInFrame = true, .seen = true, .once = "battle_open_check"},
    {.name = "btn_navercafe", .rank = 0.5, .ready = [] { return Platform::callNativeSelfFunc("needShowNaverCafe").whole() > 0; }, .tap = Platform::openNaverCafe, .keepsFrame = true, .staysInFrame = true},
  };
  // clang-format on
  return all;
}

bool guideDone(Guide mission) { return Uinfo::getInfoFromLocal(InfoType::MISSION_STATE)[std::to_string(static_cast<int>(mission))].whole() >= 1; }

int frameLines(size_t buttons) { return std::max(1, static_cast<int>((buttons + kLine - 1) / kLine)); }

std::vector<ButtonPlace> placeButtons(const std::set<std::string_view>& owned) {
  constexpr float kSlots[] = {50, 157.5f, 265, 488, 595}, kRowHeight = 49, kFirst = 60, kApart = 126, kMiddle = 55;
  std::vector<const MainButton*> left, right, frame;
  for (const MainButton& button : mainButtons()) {
    if (!owned.contains(button.name)) continue;
    const size_t inRow = left.size() + right.size();
    if (button.staysInFrame || inRow == kRow)
      frame.push_back(&button);
    else
      (inRow < kLeftOnes ? left : right).push_back(&button);
  }
  for (auto* group : {&left, &right, &frame}) std::ranges::sort(*group, std::greater(), &MainButton::rank);

  std::vector<ButtonPlace> places;
  for (size_t i = 0; i < left.size(); ++i) places.push_back({left[i]->name, true, {kSlots[kLeftOnes - left.size() + i], kRowHeight}});
  for (size_t i = 0; i < right.size(); ++i) places.push_back({right[i]->name, true, {kSlots[kRow - right.size() + i], kRowHeight}});
  const int lines = frameLines(frame.size());
  for (size_t i = 0; i < frame.size(); ++i) {
    const auto line = static_cast<float>(lines - 1 - static_cast<int>(i / kLine)), column = static_cast<float>(i % kLine);
    places.push_back({frame[i]->name, false, {kFirst + kApart * column, kMiddle + kLineHeight * line}});
  }
  return places;
}
