// Hiring people for buildings: who is offered for what, and the bar that says who serves.
#include "game/buildings/talents.h"

#include "game/buildings/talent_bar.h"
#include "game/city/produce_team.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

using BuildingType::LIBRARY, BuildingType::PALACE;

// Checks who can be hired for a building, at what price, and how the bar on the building's page
// follows a hiring from start to end. The first cases test the choice of offers and the texts
// directly, then the real pages on a slow line. The later ones use small probe dialogs that hold
// nothing but a bar and read hires and offer from the shared told, so a case can decide what the
// next fetch brings. Hiring itself still goes to the local server, which may disagree with the
// offer shown.
class Talents : public Stage {
 protected:
  Talents() { enterCity(); }
  // kind, talent, how long still: below 0 when his time is over.
  static Json hire(int kind, int talent, int64_t left) {
    // Both times come from the same clock, so ts less ser_time is the time still left: 60 is a
    // running hire, -60 one that ended a minute ago.
    return Json::map({{"talent_type", kind}, {"talent_id", talent}, {"ts", getSvcTime() + left}, {"ser_time", getSvcTime()}});
  }
  static Json offer(int kind, int silver, int gold) { return Json::map({{"talent_type", kind}, {"coin_employ", silver}, {"gold_employ", gold}}); }
  void levels(int palace, int lord) {
    PropertyInfo::setBuildingLvByType(PALACE, palace);
    changing(InfoType::PLAYER).set("ulevel", lord);
  }
};

TEST_F(Talents, AreOfferedByWhoServedBefore) {
  // Indexed by the price of an offer, so the order here must match the values of that enumeration.
  constexpr const char* kPrices[] = {"free", "silver", "gold", "later"};
  // Offers are built from the kind: 3 gives 3002 for silver and 3007 for gold. A running hire of
  // 3002 leaves just 3007, a running 3007 leaves nobody, and one that has ended brings both back.
  // For kind 1, a 1007 who served before costs gold at palace 7 but is still free at palace 6.
  const struct {
    int palace, kind;
    Json hired;
    const char* expected;
  } cases[] = {{26, 3, {}, "3002 silver, 3007 gold, "},
               {26, 3, hire(3, 3002, 60), "3007 gold, "},
               {26, 3, hire(3, 3007, 60), ""},
               {26, 3, hire(3, 3007, -60), "3002 silver, 3007 gold, "},
               {26, 1, {}, "1007 free, "},
               {7, 1, hire(1, 1007, -60), "1007 gold, 1007 later, "},
               {6, 1, hire(1, 1007, -60), "1007 free, 1007 later, "},
               {26, 1, hire(1, 1007, 60), "1009 later, "},
               {26, 1, hire(1, 1006, 60), "1007 free, 1009 later, "}};
  for (const auto& [palace, kind, hired, expected] : cases) {
    levels(palace, 125);
    std::string all;
    // A case without a hire needs an empty list, not a list with an empty entry.
    for (const TalentOffer& each :
         talentOffers(offer(kind, kind * 1000 + 2, kind * 1000 + 7), readHires(hired ? Json::array({hired}) : Json::array())))
      all += fmt::format("{} {}, ", each.talent, kPrices[each.price]);
    EXPECT_EQ(all, expected) << "palace " << palace;
  }
  EXPECT_TRUE(talentOffers({}, {}).empty());
}

TEST_F(Talents, AreNobodyWithoutAnOffer) {
  showDialog("EmployTalent", Json::array({Json::array(), Json()}));
  EXPECT_TRUE(isShow("EmployTalent") && !part("btn"));
}

TEST_F(Talents, AreWaitedForOnASlowLine) {
  // The bar is tapped before the late answers are in; the tap must still lead to the offers once
  // they arrive.
  server.answerLate(2);
  showDialog("Office");
  tap("talent_bar");
  pass(5);
  EXPECT_TRUE(isShow("EmployTalent") && part("btn"));
}

TEST_F(Talents, AreThereAsSoonAsTheBuildingAllowsThem) {   // whatever the lord's level
  // The levels are set in the server's player here and in the local records below, so that both
  // sides agree on what the building allows.
  asPlayer([](server::Player& player) {
    Json buildings = player.world["buildings"];
    buildings.set(std::to_string(LIBRARY), 6);
    player.world.set("buildings", buildings);
    player.set("getPlayerInfo", "ulevel", 10);
  });
  levels(6, 10);
  PropertyInfo::setBuildingLvByType(LIBRARY, 6);
  showDialog("ModTech");
  tap("talent_bar");
  pass(0.2);
  EXPECT_TRUE(says("Lv.1 研究员")) << shownTexts();
}

TEST_F(Talents, SayWhatTheyDo) {
  levels(9, 125);
  EXPECT_EQ(plain(talentEffect(3001)), "Lv.1 内政官\n\n基础资源产量增加 +3%\n\n银币     木材 \n粮草     镔铁 \n");
  // The second argument adds the line about the duration, which differs by kind: 36 hours for 1001
  // and 72 for 4001.
  EXPECT_TRUE(plain(talentEffect(1001, true)).ends_with("铁匠招募后持续时间：36小时"));
  EXPECT_TRUE(plain(talentEffect(4001, true)).ends_with("铁匠招募后持续时间：72小时"));
}

// A building that has nothing but its bar.
struct Told {
  // Stands in for the server's answer to the probes. It outlives a single test, so the tests that
  // use it assign it anew, which also sets times back to 0.
  Json hires = Json::array(), offer{};
  int times = 0;
} told;

template <int kind> class Probe : public Dialog {
 public:
  Probe() : bar(ui, shown, kind) {}

 private:
  void open(const Args&) override {
    bar.open();
    fetch();
  }
  void fetch() {
    ++told.times;
    // The bar receives the fetch itself as its callback and can ask again when a hire runs out;
    // times counts both kinds of fetch.
    bar.show(told.hires, told.offer, [this] { fetch(); });
  }
  TalentBar bar;
};
// These entries make the probes known by name to showDialog; one is needed for each kind because
// the kind is a template argument.
const DialogEntry<Probe<1>> smithy{"ProbeOfSmiths", {.layout = "Office"}};
const DialogEntry<Probe<2>> academy{"ProbeOfResearchers", {.layout = "Office"}};
const DialogEntry<Probe<4>> recast{"ProbeOfRecasters", {.layout = "Office"}};

TEST_F(Talents, AreHiredForTheShownPrice) {
  told = {.offer = offer(2, 2003, 2007)};                  // no longer what the server has
  showDialog("ProbeOfResearchers");
  EXPECT_EQ(text("lbl_name"), "研究员(未雇佣)");
  // Read before both attempts, so the final sums also prove that the refused one cost nothing: 160
  // gold are gone, not 140 + 160.
  const int64_t silver = getItemNum(SILVER), gold = getItemNum(GOLD);
  const auto hireLast = [this] {
    tap("btn");
    tap("btn_yes");
    pass(0.5);
  };
  tap("talent_bar");
  pass(0.1);
  EXPECT_TRUE(says("暂未雇佣研究员") && says("16K") && says("140"));
  hireLast();
  EXPECT_TRUE(isShow("EmployTalent") && says("无法雇佣"));
  hostOf(Host::Info).closeAllDialog();
  DialogManager.closeAllDialog();

  // Now the offer agrees with the server, and the same taps succeed.
  told.offer = offer(2, 2003, 2008);
  showDialog("ProbeOfResearchers");
  tap("talent_bar");
  pass(0.1);
  hireLast();
  EXPECT_TRUE(!isShow("EmployTalent") && says("成功雇用: Lv.8 研究员"));
  EXPECT_EQ(text("lbl_name"), "Lv.8 研究员");
  EXPECT_EQ(getItemNum(GOLD), gold - 160);
  EXPECT_EQ(getItemNum(SILVER), silver);
  EXPECT_EQ(ProduceTeam::getAccTime(ProduceType::TECH), 4800);
}

TEST_F(Talents, LeaveWhenTheirTimeIsOver) {
  told = {.hires = Json::array({hire(1, 1001, 5)}), .offer = offer(1, 0, 1008)};
  int heard = 0;
  session().on(EventName::BLACKSMITH_EMPLOYED, [&](const Json&) { ++heard; });
  showDialog("ProbeOfSmiths");
  EXPECT_EQ(text("lbl_name"), "Lv.1 铁匠");
  tap("talent_bar");
  pass(0.1);
  EXPECT_FALSE(says("暂未雇佣铁匠"));
  // What the next fetch will find. The bar still shows the hire with 5 seconds to go, and the 7
  // seconds below carry it past its end.
  told.hires = Json::array({hire(1, 1001, 0)});
  pass(7);
  // One fetch came with the opening and one with the end of the hire. A third would mean that the
  // bar keeps asking about someone who has already left.
  EXPECT_TRUE(says("暂未雇佣铁匠") && heard == 1 && told.times == 2);
  DialogManager.closeDialogByName("EmployTalent");
  EXPECT_EQ(text("lbl_name"), "铁匠(未雇佣)");
}

TEST_F(Talents, ComeWithTheBuildingAndTheLord) {
  told = {.offer = offer(1, 0, 1006)};
  // The palace is one level short here. At palace 4 and lord 22 it is the lord who lacks a level,
  // while the recaster tried afterwards is offered at those same levels.
  levels(3, 125);
  showDialog("ProbeOfSmiths");
  EXPECT_TRUE(text("lbl_name") == "官府4级解锁Lv.1铁匠" && text("lbl_effect") == "可减少10分钟打造时间");
  tap("talent_bar");
  EXPECT_TRUE(says("官府4级开放铁匠"));
  tap("btn1");
  levels(4, 22);
  tap("talent_bar");
  EXPECT_TRUE(says("需要主公等级到达23级") && !isShow("EmployTalent"));
  tap("btn1");
  told.offer = offer(4, 0, 4006);
  showDialog("ProbeOfRecasters");
  tap("talent_bar");
  EXPECT_TRUE(isShow("EmployTalent"));
  // Without data the page must open all the same, and it must not claim that someone is hired.
  showDialog("EmployTalent", Json());                      // nobody is offered
  EXPECT_TRUE(isShow("EmployTalent") && !says("已雇佣"));
}

}  // namespace
