// What each level of the palace opens, on a wheel of three cards, and what it brings.
#include <cmath>
#include <numbers>

#include "engine/action.h"
#include "game/activities/card_wheel.h"
#include "game/activities/page.h"
#include "game/city/building_manager.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/hero.h"
#include "game/player/tech.h"
#include "game/ui/pan.h"

namespace {

using namespace BuildingType;
// Names, pictures and conditions come from this table. The rewards and what has been claimed come
// from the server's reply.
constexpr const char* kTable = "act_112";

// ---- Where a level's feature is used: a building that is entered, or a screen that opens over it

struct Way {
  // With building 0 there is nothing to walk to. Without open, the way ends at the building
  // itself.
  int level, building;
  void (*open)() = nullptr;
};
void openCounsellor() { openDialog("Counsellor"); }
constexpr Way kWays[] = {{3, SHOP},
                         {4, BLACKSMITH, [] { openDialog("EquipComb", Json(), true); }},
                         {5, BARRACKS_CAVALRY},
                         {7, LIBRARY, [] { openDialog("ModTech", TECH_TYPE::NORMAL_TECH, Json(), Json(), Json(), true); }},
                         {9, WASH},
                         {10, 0, [] { openDialog("WeaponMod"); }},
                         {11, METERIALS_WORKSHOP},
                         {12, 0, [] { openDialog("Office", Json(), Json(), true); }},
                         {14, METERIALS_WORKSHOP},
                         {16, COUNSELLOR, [] { openDialog("CabinetHeroModNext", static_cast<int>(Duty::Wall)); }},
                         {17, TAVERN, [] { openDialog("HeroVisit"); }},
                         {18, METERIALS_WORKSHOP},
                         {19, COUNSELLOR},
                         {20, BARRACKS_MILITIA},
                         {21, COUNSELLOR, openCounsellor},
                         {22, MARKET},
                         {23, COUNSELLOR, openCounsellor}};

// Level 6 is not in kWays, so it becomes a way to LIBRARY without a screen and ends at the first
// return. Level 10 has building 0 and opens its dialog directly. Level 4 goes to BLACKSMITH and
// opens EquipComb over it, unless something is ready there.
void lead(int level) {                                     // the other levels bring something to research
  const auto found = std::ranges::find(kWays, level, &Way::level);
  const Way way = found == std::end(kWays) ? Way{level, LIBRARY} : *found;
  if (!way.open || ProduceTeam::isReady(way.building)) return City::findItemAndDo(way.building, "in");   // what waits there is collected first
  if (!way.building) return way.open();
  // A building that is not allowed yet is still visited, but with an empty Fn, so that no screen
  // opens over it.
  BuildingManager::gotoBuilding(way.building, allowed({.building = way.building}, Tell::Silent) ? Fn(way.open) : Fn());
}

// ---- What it needs

struct Need {
  const char *field, *text;
  Gate (*gate)(int level);
};
constexpr Need kNeeds[] = {{"main_lv", "官府{1}级", [](int level) { return Gate{.building = PALACE, .buildingLevel = level}; }},
                           {"tech_lv", "太学院{1}级", [](int level) { return Gate{.building = LIBRARY, .buildingLevel = level}; }},
                           {"user_lv", "主公{1}级", [](int level) { return Gate{.level = level}; }}};

// An empty result means open, and drawCard() picks the button or the condition by that. With
// main_lv 10 met, tech_lv 8 not met and user_lv 0, the text is "官府10级 太学院8级": met needs are listed
// too, and a level of 0 or less is no need.
std::string needsOf(const Json& row) {                     // all of them, unless every one is met
  std::vector<std::string> all;
  bool isOpen = true;
  for (const Need& need : kNeeds) {
    const int level = row[need.field].as<int>();
    if (level <= 0) continue;
    all.push_back(tr(need.text, {level}));
    // After the first need that is not met, no further gate is asked, but the loop goes on to
    // collect the texts.
    isOpen = isOpen && allowed(need.gate(level), Tell::Silent);
  }
  return isOpen ? "" : listText(all, " ");
}

struct Icon {
  std::string picture{};
  int quality = 0;
};
// Kind 1, a building, is dealt with in drawCard() and does not get here. Kinds other than talents
// keep quality 0 for their background.
Icon iconOf(int64_t kind, int id) {
  enum Kind { Technology = 2, Talent = 3 };
  if (kind == Technology) return {fmt::format("ui/item2/{}.jpg", 10000 + Tech::of(id).series())};
  if (kind == Talent) return {ConfigData::getTalentImagePath(id), ConfigData::find("talent", id)["qua"].as<int>()};
  return {"bars/weapon.png"};                              // the artifacts
}

// A tap, a released drag or a claim sets coming and speed. From then on move() turns the wheel at
// each update, place() puts the cards where it stands, and drawReward() follows on arrival. Speed
// 0 means that the wheel rests or is under the finger.
class PalaceLevels : public ActivityPage {
 public:
  PalaceLevels() {
    for (size_t place = 0; place < wheel.cards.size(); ++place) {
      const Widget card = cardAt(place);
      // Captures the place and not a level, because a card shows other levels as the wheel turns.
      // The level is read at the tap, and before the list closes, so that nothing of this page is
      // needed afterwards.
      card["btn_go"].onTap([this, place] {
        const int level = wheel.cards[place].level;
        DialogManager.closeDialogByName("ActivityList");
        lead(level);
      });
    }
    ui["btn_left"].onTap([this] { bring(wheel.onTheLeft(), kQuick); });
    ui["btn_right"].onTap([this] { bring(wheel.onTheRight(), kQuick); });
    // The reward changes as soon as the finger lifts, while the card still glides the rest of its
    // way to the front. A cancelled drag ends in the same way, else the wheel would stay between
    // two cards.
    const auto settle = [this] {
      drawReward();
      bring(wheel.front(), kSlow);
    };
    onPan(ui["pnl_wheel"], {.moved = [this](Point by) { drag(by.x); }, .ended = [settle](Point) { settle(); }, .cancelled = settle});
    ui["pnl_wheel"].node()->run(eachUpdate([this](Node&, double seconds) {
      if (speed > 0) move(seconds);
      return true;
    }));
  }

 private:
  static constexpr double kQuick = 240, kSlow = 150;       // degrees a second

  void load() override {
    // Drops the reply of an earlier showing, so that its claims are not offered again. The wheel
    // is drawn from the table meanwhile, and once more when the reply is there.
    info = {};
    refresh();
    ask(shown, Request("getAct112Info").tell(Tell::Toast), [this](const Reply& reply) {
      info = reply.el(2);
      // A record that is there but empty means that all has been claimed. A missing one does not,
      // and the page is drawn without it.
      if (info && info.size() == 0) return allClaimed();
      refresh();
    });
  }
  void refresh() override {
    // Stops a ride under way and forgets what the cards show. Otherwise place() would keep a card
    // whose level is the same, though its conditions may have been met since.
    speed = goal = 0;
    drawn = {};
    wheel.start(bestLevel());
    place();
    drawReward();
  }

  Claim claimOf(int level) const { return ::claimOf(rows::has(info["received"], level), rows::has(info["enable"], level)); }
  // With the palace at level 8, next is 9 and levels up to 8 are searched: if 5 and 7 are ready,
  // it gives 5. At the top of the table next is clamped to highest, which the loop leaves out but
  // the last line returns.
  int bestLevel() const {                                  // the first that can be claimed, else the next of his palace
    const int next = std::clamp(Uinfo::getBuildingLvByType(PALACE) + 1, lowest, highest);
    for (int level = lowest; level < next; ++level)
      if (claimOf(level) == Claim::Ready) return level;
    return next;
  }

  // ---- The wheel

  Widget cardAt(size_t place) const { return ui[fmt::format("card_{}", place + 1)]; }
  void drag(float by) {
    constexpr double kPerPoint = 0.4;
    // The finger takes over: a ride under way and its goal are given up. A drag of 50 then turns
    // the wheel by 20 degrees.
    speed = goal = 0;
    wheel.turn(by * kPerPoint);
    place();
  }
  // Sets the target and nothing more; move() does the turning from the next update on.
  void bring(size_t card, double degreesASecond) {
    coming = card;
    speed = degreesASecond;
  }
  void move(double seconds) {
    // The step depends on the time passed, not on the number of updates: at 240 degrees a second,
    // a sixtieth of a second gives 4 degrees.
    const bool isThere = wheel.bring(coming, speed * seconds);
    place();
    if (!isThere) return;
    speed = 0;
    const int level = wheel.cards[wheel.front()].level;
    // A goal further off is reached by one ride after another: from level 5 to goal 7 the wheel
    // stops at 6, finds that it is not there yet, and turns right again. The reward is not drawn
    // at the stops between.
    if (goal && goal != level) return bring(goal > level ? wheel.onTheRight() : wheel.onTheLeft(), kQuick);
    goal = 0;
    drawReward();
  }

  // Angle 0 is the front: centred, at scale 13/15 + 2/15 = 1. At 120 degrees the cosine is -0.5,
  // which gives a scale of 0.8 and a shift of about 74 to the side. Cards nearer to the front get
  // a higher order and cover the others.
  void place() {
    constexpr float kRadius = 85.134f, kMean = 13.f / 15, kSway = 2.f / 15;
    const Size size = ui["pnl_wheel"].size();
    for (size_t number = 0; number < wheel.cards.size(); ++number) {
      const auto& [angle, level] = wheel.cards[number];
      const float turned = static_cast<float>(angle * std::numbers::pi / 180);
      const auto node = cardAt(number).node();
      node->setPosition({size.width / 2 + kRadius * std::sin(turned), size.height / 2});
      node->setScale(kMean + kSway * std::cos(turned));
      node->setOrder(std::abs(angle) <= 60 ? 3 : std::abs(angle) <= 120 ? 2 : 1);
      // This runs at each update of a ride, so a card is filled again only when its level has
      // changed.
      if (std::exchange(drawn[number], level) != level) drawCard(cardAt(number), level);
    }
  }
  static void drawCard(const Widget& card, int level) {
    const Json row = ConfigData::find(kTable, level);
    // A level without a row in the table leaves its card hidden.
    card.show(static_cast<bool>(row));
    if (!row) return;
    // Two numbers, the kind and then the picture or id: "1|5" shows img_city_5.png, while "2|5"
    // goes through iconOf() as technology 5.
    const auto icon = numbers<2>(row["icon"].text(), '|');
    const bool isBuilding = icon[0] == 1;
    const std::string needs = needsOf(row);
    card["lbl_title"].text(tr("Lv.{1} 主城开放功能", {level}));
    card["lbl_name"].text(row["name"].text());
    card["lbl_desc"].text(row["desc"].text());
    card["img_building"].show(isBuilding);
    card["cell"].show(!isBuilding);
    if (isBuilding) {
      card["img_building"].picture(fmt::format("ui/city/img_city_{}.png", icon[1]));
    } else {
      const Icon picture = iconOf(icon[0], asInt(icon[1]));
      card["icon"].picture(picture.picture);
      card["qua"].picture(getItemBgByQua(picture.quality));
    }
    card["btn_go"].show(needs.empty());
    card["lbl_condition"].show(!needs.empty()).text(needs);
  }

  // ---- The reward of the card in front

  void drawReward() {
    const int level = wheel.cards[wheel.front()].level;
    const Claim claim = claimOf(level);
    const Json row = rows::find(info["cfg"], "mainlv", level);
    fillItems(ui["pnl_reward"], getRewardTable(row["items"]));
    // The level is captured as it is drawn here, so a tap claims the reward on show even if the
    // wheel has been turned since.
    ui["btn_get"].show(claim == Claim::Ready).onTap([this, level] { take(level); });
    ui["img_get"].show(claim == Claim::Taken);
    ui["lbl_tip"].show(row && claim == Claim::Open).text(tr("官府{1}级可领取", {level}));
  }
  void take(int level) {
    ask(shown, Request("getAct112Reward", level).store(gained(2)), [this](const Reply& reply) {
      // Without a new record in the reply the page asks for it from the start.
      if (!reply.el(3)) return load();
      info = reply.el(3);
      setRedSpot(aid, info["redspot"].flag());
      if (info && info.size() == 0) return allClaimed();
      drawReward();
      // The new info must be in place by now, else the level just claimed would still count as
      // ready. Bringing the front card to the front sets the wheel going, and on arrival move()
      // carries on to the goal.
      goal = bestLevel();
      bring(wheel.front(), kQuick);
    });
  }

  // Must stay above wheel: members are initialised in the order of their declaration, and the
  // wheel is built from these two.
  const int lowest = levels().front(), highest = levels().back();
  static std::vector<int> levels() {
    std::vector<int> all;
    for (const Json& row : ConfigData::rows(kTable)) all.push_back(row["lv"].as<int>());
    // Keeps front() and back() valid when the table has no rows.
    if (all.empty()) all.push_back(1);
    std::ranges::sort(all);
    return all;
  }

  Json info;
  CardWheel wheel{lowest, highest};
  std::array<int, 3> drawn{};                              // the level that each card shows
  size_t coming = 0;                                       // the card that moves to the front
  double speed = 0;
  int goal = 0;                                            // the level to which it goes on, card by card
};
const DialogEntry<PalaceLevels> entry{"Activity112", {.layout = "Activity112", .host = Host::Page, .sample = {112}}};

}  // namespace
