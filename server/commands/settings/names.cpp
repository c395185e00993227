// The player's name and head.
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/player/naming.h"
#include "server/changes.h"
#include "server/commands/tasks/progress.h"
#include "server/language.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

// Besides the fixed titles, every office_name in the lv_office table is reserved, so an office
// added there is covered without a change here. Letter case makes no difference.
bool isTitle(const std::string& name) {                    // others would believe that he speaks for it
  constexpr const char* kTitles[] = {"系统", "国王", "王", "丞相", "军师", "将军", "太守", "城主"};       // not translated
  const auto isHis = [&name](const std::string& title) { return isCalled(title, name, Letters::AnyCase); };
  return std::ranges::any_of(kTitles, isHis) ||
         std::ranges::any_of(ConfigData::rows("lv_office"), [&](const Json& office) { return isHis(office["office_name"].text()); });
}

// An empty result means that the name may be used. Both name() and rename() ask this before they
// change or charge anything. A title gets the same answer as a name that is taken.
Json whyNotCalled(const Player& player, const std::string& name) {
  if (!isName(name)) return refuse("请先输入新的名字");
  return isTitle(name) || !isFreeName(player, name) ? refuse("该名字已被使用") : Json();
}
// Checks nothing itself, so whyNotCalled() has to come first. The name is stored in the form that
// written() gives it.
void callHim(Player& player, const std::string& name) {
  player.set("getPlayerInfo", "uname", written(name));
  player.everybody->push(kLandsChanged);                   // it stands below his castle
}

// Heads 0 to 5 need no entry among the player's own; name() and wear() both rely on this range.
bool isEverybodys(int64_t head) { return head >= 0 && head < 6; }

// The first name is free, and a task.
Json name(Player& player, const std::string& wanted, const Json& photo) {
  constexpr int kNamed = 100027;
  // The count of the task is also what marks the free name as used. As did() comes only after
  // success, a refused name costs nothing and he can try again.
  if (didOf(player, kNamed, 0) > 0) return refuse("改名卡不足");
  if (const Json refusal = whyNotCalled(player, wanted)) return refusal;
  callHim(player, wanted);
  // Any other head is passed over without a refusal: the name still changes and the old head
  // stays.
  if (isEverybodys(photo.whole())) player.set("getPlayerInfo", "uphoto", photo.whole());
  did(player, kNamed);
  return ok();
}

Json rename(Player& player, const std::string& wanted, bool buysCard) {
  // Stays 0 when he pays with a card. The reply carries it as the gold spent.
  const int64_t price = buysCard ? ConfigData::row("item", kNameCard)["price"].whole() : 0;
  if (const Json refusal = whyNotCalled(player, wanted)) return refusal;
  if (isCalled(player.profile().name(), wanted)) return refuse("新名字与现在的名字相同");
  // Paying is the last check, because it takes the gold or the card at once; a refusal after it
  // would leave him without both. When he buys, the gold is taken in place of a card, and none he
  // holds is touched.
  if (buysCard ? !payGold(player, price) : !pay(player, fmt::format("{}|1", kNameCard))) return refuse(buysCard ? "元宝不足" : "改名卡不足");
  callHim(player, wanted);
  return ok("", price);
}

Json wear(Player& player, int64_t head) {
  // A head beyond the common ones must have a row in getUserPhotoEx, or nothing is changed.
  const bool isOwn = isEverybodys(head) || rows::find(player.data("getUserPhotoEx"), "uphoto", head);
  if (!isOwn) return refuse("未获得该头像");
  player.set("getPlayerInfo", "uphoto", head);
  return ok();
}

// The first naming takes the name as argument 1 and the head as argument 3. In changeUserNameOnly
// a 2 as second argument means paying gold, and any other value a card.
const Command replies[] = {
    {"getRandNameByNewUser", [](Player& player, const Json&) { return ok(inventedName(player)); }},
    {"getRandName", [](Player& player, const Json&) { return ok(inventedName(player)); }},
    {"changeUserNameByNewUser", [](Player& player, const Json& arguments) { return name(player, arguments.el(1).text(), arguments.el(3)); }},
    {"changeUserNameOnly",
     [](Player& player, const Json& arguments) { return rename(player, arguments.el(1).text(), arguments.el(2).whole() == 2); }},
    {"getUserPhotoEx", [](Player& player, const Json&) { return ok(player.data("getUserPhotoEx"), player.world["specialHeads"]); }},
    {"changeUserPhoto", [](Player& player, const Json& arguments) { return wear(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
