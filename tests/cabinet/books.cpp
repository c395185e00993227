// The military books: who can read what, the hall where heroes get them, and how they grow, end and are bought.
#include "server/books.h"

#include "game/cabinet/book.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/heroes/hero_types.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/refetch.h"
#include "game/ui/lists.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

constexpr int kArcher = 2000304, kOther = 2000305;

class Books : public Stage {
 protected:
  void SetUp() override { enterCity(); }

  void openHall(int hero) {
    showDialog("BookClub", hero);
    pass(0.6);
  }
  static std::string name(int slot) { return wornBook(kOther, slot).name(); }
  static int64_t value(const char* field) { return HeroOperate::getHeroByHid(kOther).row[field].whole(); }
  static std::string loose() {                             // their numbers
    std::string all;
    for (const Book& book : looseBooks()) all += std::to_string(book.uid()) + (book.locked() ? "L " : " ");
    return all;
  }
  int placeOf(const std::function<bool(const Book&)>& wanted) const {    // in the hall
    const std::vector<Book> all = looseBooks();
    return static_cast<int>(std::ranges::find_if(all, wanted) - all.begin()) + 1;
  }
  void tapBook(int make) {
    tap(cell("list_book", placeOf([make](const Book& book) { return book.make() == make; })));
    pass(0.2);
  }
  void press(const char* button) { tap(button), pass(0.5); }
};

TEST_F(Books, ChangeHandsAndMakeTheirHeroStronger) {
  openHall(kOther);
  const size_t before = looseBooks().size();
  EXPECT_EQ(name(1), "孙子心得·守");
  const int64_t defence = value("h_def");
  tapBook(504);
  EXPECT_TRUE(says("已装备") && says("更换"));                  // both stand side by side
  press("btn_put_on_normal");
  EXPECT_FALSE(isShow("BookTip"));
  EXPECT_EQ(name(1), "孙子心得·奇");
  EXPECT_EQ(part("slot_1")["lbl_name"].text(), "孙子心得·奇");
  EXPECT_EQ(looseBooks().size(), before);
  EXPECT_NE(value("h_def"), defence);

  tap(part("slot_1")["book"]);
  pass(0.2);
  press("btn_unlock_normal");                              // it stays locked when he lays it down
  EXPECT_TRUE(part("btn_lock_normal").shown());
  press("btn_put_off_normal");
  EXPECT_EQ(name(1), "");
  EXPECT_EQ(looseBooks().size(), before + 1);
  const std::string known = loose();
  refetch(session(), {InfoType::ALL_HERO_BOOKS});
  pass(0.3);
  EXPECT_EQ(loose(), known);                               // the server has them just so
}

TEST_F(Books, OfLegendsWaitForAGrownLord) {
  openHall(kOther);
  tap(part("slot_2")["book"]), pass(0.3);
  EXPECT_TRUE(says("主公等级160级开启传世兵书栏"));
  hostOf(Host::Info).closeAllDialog();
  tapBook(603);
  EXPECT_FALSE(says("已装备"));                               // the other place is empty
  press("btn_put_on_normal");
  EXPECT_EQ(name(2), "");
  DialogManager.closeAllDialog();

  asPlayer([](server::Player& player) {
    player.set("getPlayerInfo", "ulevel", 160);
    player.world.set("levelReward", 161);
  });
  refetch(session(), {InfoType::PLAYER});
  pass(0.3);
  openHall(kOther);
  EXPECT_TRUE(says("传世兵书栏位已开启"));
  DialogManager.closeDialogByName("guide_n2");
  tapBook(603);
  press("btn_put_on_normal");
  EXPECT_EQ(name(2), "太公阴符·阵");

  press("btn_store");                                      // the speech comes until he has looked at a legend there
  tap(cell("slist_items", 2));
  DialogManager.closeAllDialog();
  openHall(kOther);
  EXPECT_FALSE(isShow("guide_n2"));
}

TEST_F(Books, OfOthersAreOnlyLookedAt) {
  const Json both = Json::parse(
      R"([{"umb_id": 1, "mb_id": 501, "lv": 2, "lock_military": 1, "main_ability_id": 1, "main_ability_quality": 5}, {"umb_id": 2, "mb_id": 602, "main_ability_id": 2, "main_ability_quality": 6}])");
  openDialog("BookTip", Json(), Json::map({{"book_info", both}}), kOther, Json(), 150, HERO_OPEN_TYPE::HERO_SHARE);
  pass(0.1);
  EXPECT_TRUE(says("孙子心得·攻") && says("太公阴符·守"));
  EXPECT_FALSE(says("强化") || says("已装备"));
  EXPECT_FALSE(part("pnl_normal")["book"]["lock"].shown());
}

TEST_F(Books, GrowByBambooSlips) {
  const auto lines = [this] {
    int count = 0;
    for (int line = 1; line <= 6; ++line) count += part(fmt::format("pnl_extra_{}", line)).shown();
    return count;
  };
  openHall(kOther);
  const int64_t slips = getItemNum(kSlips), defence = value("h_def");
  tap(part("slot_1")["book"]);                             // +3
  pass(0.2);
  press("btn_strength_normal");
  pass(1);
  EXPECT_EQ(lines(), 3);
  EXPECT_TRUE(says("强化到5级可加强附属性"));
  press("btn_upgrade");                                    // the second comes while the first is still shown
  press("btn_upgrade");
  EXPECT_TRUE(says("强化等级5"));
  EXPECT_EQ(getItemNum(kSlips), slips - 12 - 14);
  EXPECT_EQ(lines(), 3);
  pass(5);
  EXPECT_EQ(lines(), 4);
  EXPECT_GT(value("h_def"), defence);
  EXPECT_EQ(wornBook(kOther, 1).level(), 5);
  EXPECT_EQ(wornBook(kOther, 1).row["qua"].whole(), 5);    // by which the hall sorts
  asPlayer([](server::Player& player) { server::pay(player, server::itemText(kSlips, server::held(player, kSlips))); });
  refetch(session(), {InfoType::ITEM});
  pass(0.5);
  press("btn_upgrade");
  EXPECT_TRUE(says("您的竹简不足"));
  press("btn1");
  EXPECT_TRUE(isShow("BookRead"));
}

TEST_F(Books, AreReadUpForSlips) {
  const auto left = [this] { return looseBooks().size() - isShow("RewardWindow"); };        // now and then there is a new one
  showDialog("BookRead");
  tap("btn_read");
  EXPECT_TRUE(says("未选择兵书"));
  const int64_t slips = getItemNum(kSlips);
  const size_t before = left();
  tap("btn_auto");                                         // the least worth: up to the third quality
  press("btn_read");
  pass(1);
  EXPECT_EQ(getItemNum(kSlips), slips + 10 * (1 + 1 + 2 + 2 + 3 + 3));
  EXPECT_EQ(left(), before - 6);
  DialogManager.closeDialogByName("RewardWindow");

  ask(session(), Request("setUserLock", "", "plum"));
  refetch(session(), {InfoType::BAG_LOCK});
  pass(0.3);
  tap(part("place_1")["book"]);                            // a precious one, by hand
  pass(0.3);
  EXPECT_FALSE(says("太公阴符·攻"));                            // it is locked
  const int count = static_cast<int>(std::ranges::count_if(looseBooks(), [](const Book& book) { return !book.locked(); }));
  int row = 1;
  while (row < count && cell("list", row)["lbl_name"].text() != "孙子心得·奇+10") ++row;
  scrollTo(part("list"), row, count);                      // the new one may have moved it out of sight
  pass(0.1);
  tap(cell("list", row));
  EXPECT_TRUE(says("已选 1/6"));
  press("btn_ok");
  const auto readWith = [this](const char* password) {
    press("btn_read");
    press("btn_yes");
    part("edit").text(password);
    press("btn_ok");
    pass(1);
  };
  const size_t precious = left();
  readWith("peach");
  EXPECT_TRUE(says("物品锁密码错误"));
  EXPECT_EQ(left(), precious);
  readWith("plum");
  EXPECT_EQ(left(), precious - 1);
}

TEST_F(Books, AreBoughtForGoldOrPaper) {
  showDialog("BookStore");
  pass(0.3);
  EXPECT_TRUE(says("剩余次数3"));
  EXPECT_FALSE(says("六韬新解·守"));                            // sold
  const int64_t gold = getItemNum(GOLD), paper = getItemNum(kGoldPaper), slips = getItemNum(kSlips);
  tap(cell("slist_items", 1)["btn_buy"]);
  pass(0.3);
  EXPECT_TRUE(says("孙子心得·攻的主属性会从"));
  press("btn_buy");
  EXPECT_TRUE(isShow("BookBuySucceed"));
  DialogManager.closeDialogByName("BookBuySucceed");
  EXPECT_EQ(getItemNum(GOLD), gold - 600);
  EXPECT_EQ(placeOf([](const Book& book) { return book.row["new"].flag(); }), 6);

  tap("btn_transform");
  pass(0.2);
  const auto buy = [this](int place) { tap(cell("slist_papers", place)["btn_buy"]), pass(0.3); };
  buy(3);
  EXPECT_TRUE(says("是否花费20蔡侯金笺购买"));
  press("btn_yes");
  EXPECT_EQ(getItemNum(kGoldPaper), paper - 20);
  EXPECT_EQ(getItemNum(kSlips), slips + 500);
  buy(1);
  press("btn_buy");                                        // 60 of those 40
  EXPECT_TRUE(says("您的蔡侯金笺不足"));
  press("btn1");
  EXPECT_EQ(times("doMilitaryBooksShopBuy"), 2);

  for (int renewal = 0; renewal < 4; ++renewal) press("btn_refresh");
  EXPECT_TRUE(says("今日刷新次数已用完") && says("剩余次数0"));
  EXPECT_EQ(getItemNum(GOLD), gold - 630);

  changing(InfoType::PLAYER).set("ugold", 1);
  tap("btn_buy_book");
  tap(cell("slist_items", 1)["btn_buy"]);
  pass(0.3);
  press("btn_buy");
  EXPECT_TRUE(says("主公，您的元宝不足！\n是否前往购买"));
  press("btn1");
  EXPECT_TRUE(isShow("VIP"));
}

TEST_F(Books, ComeToTheStoreByThemselves) {
  asPlayer([](server::Player& player) {
    Json store = player.world["bookStore"];
    store.set("reset", player.now() + 3);
    player.world.set("bookStore", store);
  });
  showDialog("BookStore");
  pass(5);
  EXPECT_EQ(times("getMilitaryBooksShopInfo"), 2);
  EXPECT_TRUE(says("自动刷新倒计时：7小时59分钟"));
}

TEST_F(Books, TeachWhatTheirOfferNames) {
  for (const int make : {501, 502, 503, 504, 601, 604}) {
    const Lesson named = boundLesson(make);
    EXPECT_NE(named.name(), "") << make;
    for (int books = 0; books < 20; ++books) {
      Json book = server::newBook(make);
      server::draw(book);
      EXPECT_TRUE(rows::find(book["extra"], "extra_ability_id", named.id)) << named.name() << book.write();
    }
  }
  EXPECT_EQ(boundLesson(401).name(), "");
}

TEST_F(Books, TeachOnlyWhomTheySuit) {
  const Json couple = Json::map({{"fhid", 13}, {"fh_qua", 6}}), simple = Json::map({{"fhid", 13}, {"fh_qua", 4}}), none;
  const Json first = Json::parse(R"([{"extra": [{"extra_ability_id": 301}]}, {"extra": [{"extra_ability_id": 302}]}])");
  const struct {
    int ability, hero;
    Json books, lady;
    bool works;
  } kCases[] = {{1201, kArcher, Json::map(), none, true},   {1101, kArcher, Json::map(), none, false}, {1101, 0, Json::map(), none, true},
                {302, kArcher, first, none, true},          {302, kArcher, Json::map(), none, false},  {351, kArcher, Json::map(), none, false},
                {351, kArcher, Json::map(), simple, false}, {351, kArcher, Json::map(), couple, true}, {351, 0, Json::map(), none, true}};
  for (const auto& [ability, hero, books, lady, wanted] : kCases)
    EXPECT_EQ(works({ability, 5}, hero, books, lady), wanted) << ability << " " << hero << " " << lady.write();
}

}  // namespace
