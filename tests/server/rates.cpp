// What the client foretells is what the local game pays, whatever promises it.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/items.h"
#include "game/march/path.h"
#include "game/player/bonuses.h"
#include "game/player/book.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/player/resources.h"
#include "game/player/towns.h"
#include "game/shell/game_ui.h"
#include "game/world/land.h"
#include "game/world/world.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/commands/state/relief.h"
#include "server/commands/wars/built_cities.h"
#include "server/marches.h"
#include "server/pieces.h"
#include "server/states.h"
#include "tests/stage.h"

namespace {

using namespace server;

using Act = std::function<void(Player&)>;
struct Source {
  const char* name;
  Act begins;
};

struct RatesTest : Stage {
  void asPlayer(const Act& act) {                          // then his client knows of it
    Stage::asPlayer(act);
    using namespace InfoType;
    refetch(session(), {PLAYER, TECH, BUFF_SVC, BUFF_USER, ALL_HERO_BOOKS, STATE});
    pass(0.5);
  }
  static Act learns(int64_t tech) {
    return [tech](Player& player) {
      Json all = player.data("getTechFinishedInfo");
      all.add(Json::map({{"tid", tech}}));
      player.setData("getTechFinishedInfo", all);
    };
  }
  static Act helps(int64_t buff, int64_t value) {
    return [=](Player& player) {
      Json all = player.data("getUserBuffInfo");
      all.add(Json::map({{"type", buff}, {"buffid", buff}, {"int_value", value}, {"end_ts", player.now() + 90000}}));
      player.setData("getUserBuffInfo", all);
    };
  }
};

constexpr int kHero = 2000038;                             // of the beginner
constexpr Spot kFarm{128, 73};

Act reads(int64_t kind, int64_t lesson) {
  return [=](Player& player) {
    changePiece(player, BOOK, addPiece(player, BOOK, kind)["umb_id"].whole(), [lesson](Json& book) {
      book.set("hid", kHero);
      book.set("extra", Json::array({Json::map({{"extra_ability_id", lesson}, {"extra_ability_quality", 5}})}));
    });
  };
}
Act ruledBy(int state) {
  return [=](Player& player) { changeLand(player, kFarm, Json::map({{"state_owner", state}})); };
}

std::string between(const std::string& words, std::string_view from, std::string_view to) {
  const size_t begin = words.find(from);
  return begin == words.npos ? "" : words.substr(begin + from.size(), words.find(to, begin + from.size()) - begin - from.size());
}
int64_t numberIn(std::string words) {
  std::erase(words, ',');
  return std::strtoll(words.c_str(), nullptr, 10);
}

}  // namespace

TEST_F(RatesTest, HeroesBringWhatWasForetold) {
  const Source kSources[] = {
      {"nothing", [](Player& player) { player.setData("getSvcBuffInfo", Json::array()); }},
      {"a technology", learns(802)},
      {"a good year", [](Player& player) { player.setData("getSvcBuffInfo", Json::parse(R"([{"1003": [1500, 1999999999]}])")); }},
      {"a book", reads(501, 301)},
      {"a better book", reads(601, 302)},
      {"his own ground", ruledBy(2)},
  };
  logIn("beginner");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.5);
  int64_t before = -1;
  for (const auto& [name, begins] : kSources) {
    SCOPED_TRACE(name);
    asPlayer([&](Player& player) {
      changeLand(player, kFarm, Json::map());              // it is full again
      player.world.set("lastArmy", 0);                     // and no rival comes for the fourth
      begins(player);
    });
    World::refresh();
    pass(0.5);
    World::choose(kFarm);
    pass(0.5);
    if (isShow("guide_n2")) tap("Panel_text"), pass(0.2);
    ASSERT_TRUE(isShow("ModAtkRes"));
    const std::string words = shownTexts();
    const int64_t harvest = numberIn(between(words, "粮草x", "\n")), more = numberIn(between(words, "(+", "额外收获"));
    EXPECT_GT(more, before);
    before = more;
    const int64_t seconds = marchPath(Spot::of(Uinfo::getCastleId()), kFarm, LandType::FARMLAND).seconds;
    tap("btn_go");
    pass(0.3);
    ASSERT_EQ(marches().size(), 1u);
    EXPECT_NEAR(static_cast<double>(marches()[0].until - getSvcTime()), static_cast<double>(seconds), 1);
    Time::advance(static_cast<double>(seconds));
    pass(2);
    ASSERT_EQ(marches().size(), 1u);
    Time::advance(static_cast<double>(marches()[0].until - getSvcTime()));
    pass(2);
    std::string load;
    asPlayer([&](Player& player) { load = armies(player).at(0).row["load"].text(); });
    EXPECT_EQ(load, fmt::format("3|{}", harvest + more));
    Time::advance(static_cast<double>(seconds));
    pass(2);
    ASSERT_TRUE(marches().empty());
  }
}

TEST_F(RatesTest, BooksTeachWhatTheClientReadsInThem) {
  constexpr int kNormal = 501, kLegendary = 601, kReborn = BookSkill::REBORN_IN_BLOOD;
  const struct {
    int64_t kind, lesson;
    int skill;
    bool isKnown;
  } kSteps[] = {{kLegendary, kReborn, kReborn, false},     // a lesson that needs no other is one of the normal book
                {kLegendary, 302, 302, false},             // and one that does needs it there
                {kNormal, kReborn, kReborn, true},
                {kNormal, 301, 302, true}};
  logIn("beginner");
  for (const auto& [kind, lesson, skill, isKnown] : kSteps) {
    SCOPED_TRACE(fmt::format("{} in {}", lesson, kind));
    bool has = !isKnown;
    asPlayer([&](Player& player) {
      for (const Json& book : pieces(player, BOOK, kHero))
        if (book[Book::kMake].whole() == kind) dropPiece(player, BOOK, book[Book::kUid].whole());
      reads(kind, lesson)(player);
      has = hasRead(player, kHero, skill);
    });
    EXPECT_EQ(has, isKnown);
    EXPECT_EQ(Uinfo::hasThisAbility(kHero, skill), isKnown);
  }
}

TEST_F(RatesTest, ArmiesMarchAsFastAsForetold) {
  constexpr Spot kAim{222, 291};
  const auto houses = [](Player& player) {
    keepTown(player, {250, 270}, Json::map({{"state", 1}}));
    changeInnerCastle(player, {250, 270}, [](Json& city) {
      city.set("houses", Json::parse(R"({"0": [], "1": [{"pos": 1, "building_type": 11003, "alter": 11004, "alter_end_ts": 9000000000}]})"));
    });
  };
  const Source kSources[] = {
      {"nothing",
       [](Player& player) {
         player.set("getPlayerInfo", "vip_ts", 0);
         player.set("getPlayerInfo", "vip_talent", Json::array());
         player.setData("getTechFinishedInfo", Json::array());
         player.setData("getUserBuffInfo", Json::array());
       }},
      {"a technology", learns(703)},
      {"VIP", [](Player& player) { player.set("getPlayerInfo", "vip_ts", player.now() + 90000); }},
      {"its talent",
       [](Player& player) {
         player.set("getPlayerInfo", "vip_talent", Json::array({Json::map({{"talent_type", 37}, {"ts", player.now() + 90000}})}));
       }},
      {"a help", helps(USER_BUFF_TYPE::MARCH_SPEED, 2000)},
      {"a spell", helps(18405, 0)},
      {"a house near his castle, until it has become another", houses},
  };
  logIn("season");
  enterCity();
  int64_t before = 1'000'000;
  for (const auto& [name, begins] : kSources) {
    SCOPED_TRACE(name);
    asPlayer(begins);
    Uinfo::updatePlayerCpt(Uinfo::getCastleId());
    pass(0.3);
    const int64_t foretold = marchPath(Spot::of(Uinfo::getCastleId()), kAim, LandType::SOUTHERNERS).seconds;
    int64_t comes = 0;
    asPlayer([&](Player& player) { comes = marchSeconds(player, kAim.castleId(), LandType::SOUTHERNERS); });
    EXPECT_EQ(comes, foretold);
    EXPECT_LT(comes, before);
    before = comes;
  }
}

TEST_F(RatesTest, TheAltarHelpsAllOfItsState) {
  logIn("season");
  enterCity();
  const double before = Uinfo::getIncreasePerCollect(LandType::WOODLAND, 0);
  double pays = 0;
  asPlayer([](Player& player) {
    constexpr Spot kCapital{270, 270};
    setOfState(player, stateOf(player), "castle_id", kCapital.castleId());
    const Json altar =
        Json::map({{"pos", 1}, {"building_type", 11007}, {"until", Json::array({player.now() + 900, player.now() + 9000})}, {"resource", 2}});
    changeInnerCastle(player, kCapital, [&](Json& city) { city.set("houses", Json::map({{"0", Json::array()}, {"1", Json::array({altar})}})); });
  });
  const double foretold = Uinfo::getIncreasePerCollect(LandType::WOODLAND, 0);
  asPlayer([&](Player& player) { pays = gatheringRate(player, {Json::map({{"land_type", LandType::WOODLAND}})}, 0); });
  EXPECT_GT(foretold, before);
  EXPECT_DOUBLE_EQ(pays, foretold);
}

struct RaidTest : RatesTest {
  void fall(int treasures) {                               // nobody defends his castle, where some of them lie
    enterCity();
    safe = std::llround(PropertyInfo::getMaxResStore(SILVER));
    asPlayer([&](Player& player) {
      player.set("getPlayerInfo", "protect_ts", 0);
      player.set("getUserResource", "num_coin", safe + 10);
      player.set("getUserResource", "num_wood", 1000);
      Json wall = player.world["wall"];
      wall.set("guards", Json::array());
      player.world.set("wall", wall);
      player.world.set("heroes", Json::array());
      player.world.set("armies", Json::array());
      player.world.set("unrestPlans", Json::map());
      player.world.set("unrest", Json::map());
      player.world.set("treasureHunt", Json::map({{"treasure", treasures}}));
      rebuilds = rebuildsLeft(player);
    });
    const Json home = Uinfo::getCastleId();
    for (int hour = 0; hour < 12 && Uinfo::getCastleId() == home; ++hour) Time::advance(3600), pass(2);
    ASSERT_NE(Uinfo::getCastleId(), home);
  }
  int64_t safe = 0, rebuilds = 0;
};

TEST_F(RaidTest, RobbersTakeWhatTheStorehouseHasNoRoomFor) {
  fall(0);
  asPlayer([&](Player& player) {
    EXPECT_EQ(player.data("getUserResource")["num_coin"].whole(), safe);
    EXPECT_EQ(player.data("getUserResource")["num_wood"].whole(), 1000);
    EXPECT_EQ(rebuildsLeft(player), rebuilds - 1);
    EXPECT_EQ(player.data("getRobBackRewardInfo")["max_type"].whole(), 2);
  });
}

TEST_F(RaidTest, AncientTreasuresAreLostInsteadOfGoods) {
  fall(18);
  asPlayer([&](Player& player) {
    EXPECT_EQ(player.data("getUserResource")["num_coin"].whole(), safe + 10);
    EXPECT_EQ(player.world["treasureHunt"]["treasure"].whole(), 11);       // as the badge on his castle says
    EXPECT_LE(player.data("getPlayerInfo")["protect_ts"].whole(), player.now() + 600);
  });
}
