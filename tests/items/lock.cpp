// The item lock: its password, what it guards, and the way out without it.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/items/item_lock.h"
#include "game/items/items.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

// Plays the lock through its dialogs and checks both what the player reads and which commands go
// out. setLock gives the lock its password, sell runs a sale up to where the prompt may open, and
// type fills whichever dialog is open. page and button read the state of the lock from the button
// its page offers. Entering the city leaves no lock, so a test that needs one calls setLock first.
class LockTest : public Stage {
 protected:
  static constexpr int kPrecious = 6007, kPlain = 6006;
  static constexpr const char *kSecret = "plum blossom", *kNext = "winter plum";

  void SetUp() override { enterCity(); }

  void type(std::initializer_list<std::pair<const char*, const char*>> boxes) {
    for (const auto& [box, text] : boxes) part(box).text(text);
    tap("btn_ok");
    pass(0.3);
  }
  void setLock() {
    showDialog("Bag_setPassword");
    type({{"edit_new", kSecret}, {"edit_again", kSecret}});
    EXPECT_TRUE(says("物品锁设置成功"));
    tap("btn1");
  }
  // With the lock set and its password not yet entered, a precious item stops at the prompt, which
  // stays open for type() to fill.
  void sell(int item) {
    showDialog("BagDetailItem", item);
    tap("btn_sell");
    tap("btn_yes");
    pass(0.3);
  }
  // btn_set means no lock and btn_change a lock in force; btn_apply and btn_cancel belong to a
  // forgotten password, before and during the wait. Empty if none of them is there.
  std::string button() const {                             // of the lock's page
    for (const char* name : {"btn_set", "btn_change", "btn_apply", "btn_cancel"})
      if (part(name)) return name;
    return "";
  }
  std::string page() {                                     // that the bag leads to
    showDialog("ModBag");
    tap(part("btn_lock")["btn"]);
    return button();
  }
};

TEST_F(LockTest, ThePasswordIsAskedOnceAndStaysSecret) {
  EXPECT_EQ(page(), "btn_set");
  setLock();
  takeLog();
  const int64_t held = getItemNum(kPrecious);
  sell(kPlain);
  EXPECT_EQ(sent("sellItem"), Json::array({kPlain, 1, ""})) << "what isn't precious needs none";
  sell(kPrecious);
  type({{"edit", "guess"}});
  EXPECT_TRUE(says("物品锁密码错误"));
  EXPECT_EQ(getItemNum(kPrecious), held);
  tap("btn1");
  // Two are sold from here, the first with the password typed and the second on the one
  // remembered, hence held - 2 below.
  sell(kPrecious);
  type({{"edit", kSecret}});
  sell(kPrecious);
  EXPECT_FALSE(isShow("Bag_inputPassword"));
  EXPECT_EQ(getItemNum(kPrecious), held - 2);

  EXPECT_EQ(page(), "btn_change");
  tap("btn_change");
  type({{"edit_old", "guess"}, {"edit_new", kNext}, {"edit_again", kNext}});
  EXPECT_TRUE(says("原密码错误"));
  tap("btn1");
  // Only the old password is typed again, as the boxes for the new one keep their text through the
  // refusal.
  type({{"edit_old", kSecret}});
  EXPECT_TRUE(says("设置新密码成功"));
  tap("btn1");
  sell(kPrecious);
  EXPECT_TRUE(isShow("Bag_inputPassword")) << "the old one is forgotten";
  EXPECT_EQ(text("edit"), "");
  for (const std::string& line : takeLog())
    for (const char* secret : {kSecret, kNext}) EXPECT_EQ(line.find(secret), line.npos) << line;
}

TEST_F(LockTest, WhatIsTypedWronglyIsNeverSent) {
  // An empty box is reported before a mismatch: "a" and "" asks for the password instead of
  // calling the two different. The dialogs word the mismatch differently, by one comma.
  const struct {
    const char *dialog, *old, *next, *again, *says;
  } kCases[] = {{"Bag_setPassword", "", "a", "", "请您输入密码"},
                {"Bag_setPassword", "", "a", "b", "两次密码输入不一致请重新输入"},
                {"Bag_changePassword", "", "a", "a", "请您先输入原密码"},
                {"Bag_changePassword", "o", "", "a", "请您输入新的密码"},
                {"Bag_changePassword", "o", "a", "b", "两次密码输入不一致，请重新输入"}};
  for (const auto& [dialog, old, next, again, words] : kCases) {
    showDialog(dialog);
    if (part("edit_old")) part("edit_old").text(old);
    type({{"edit_new", next}, {"edit_again", again}});
    EXPECT_TRUE(says(words));
    tap("btn1");
    opened();
  }
  EXPECT_EQ(times("setUserLock"), 0);
}

TEST_F(LockTest, IsAskedForWhenTheLoginHasNotBroughtIt) {
  setLock();
  // An empty entry stands for a login that brought no lock data. The client must then ask and hold
  // the sale back, not take the lock for open.
  changing(InfoType::BAG_LOCK) = {};
  sell(kPrecious);
  EXPECT_TRUE(isShow("Bag_inputPassword"));
  EXPECT_EQ(times("sellItem"), 0);
}

TEST_F(LockTest, GivingUpIsToldOnce) {
  std::string told;
  const auto ask = [&] {
    told.clear();
    showDialog("Bag_inputPassword", [&](const Json& password) { told += password.text() + " "; }, [&] { told += "left "; });
  };
  ask();
  tap("btn_ok");
  EXPECT_TRUE(says("密码错误请重新输入"));
  tap("btn1");
  type({{"edit", "a"}});
  // The empty entry called neither callback. A real one calls the leaving callback first and then
  // hands over the password, so "left" alone doesn't mean that he gave up.
  EXPECT_EQ(told, "left a ");
  ask();
  tap("btn_cancel");
  EXPECT_EQ(told, "left ");
  ask();
  tap("pnl_forget");
  EXPECT_EQ(told, "left ");
  EXPECT_TRUE(says("您尚未设置密码"));
}

TEST_F(LockTest, WhoForgetsItWaitsThreeDays) {
  keepPeace();
  setLock();
  showDialog("Bag_changePassword");
  tap("pnl_forgetTxt");
  tap("btn_apply");
  pass(0.3);
  EXPECT_EQ(text("lbl_state"), "3天0时0分0秒");
  tap("btn_cancel");
  pass(0.3);
  EXPECT_EQ(button(), "btn_apply");
  // Applying again starts a new wait of three full days.
  tap("btn_apply");
  pass(0.3);
  // Leaves less than 3 of the 259200 seconds, so the lock still holds; the 8 seconds passed below
  // run over the end with the page open.
  Time::advance(3 * 86400 - 3);
  EXPECT_EQ(page(), "btn_cancel");
  EXPECT_TRUE(itemLock().isSet());
  pass(8);
  EXPECT_EQ(button(), "btn_set") << "the server has opened it";
  sell(kPrecious);
  EXPECT_EQ(sent("sellItem"), Json::array({kPrecious, 1, ""}));
}

}  // namespace
