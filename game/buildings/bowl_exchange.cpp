/*
 * Swaps one resource or material for another at rates the server gives. open() starts with silver
 * and draws before the answer is there; take() then stores the pause and the rows, and each
 * exchange comes back through it with new ones. What the cards offer follows from given alone by
 * goodsFor(), while offerFor() finds the matching row for count and id. draw() handles the cards
 * and writeTime() the line about the wait, which also runs once a second.
 */
#include "game/buildings/bowl_exchange.h"

#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/items/gain.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

constexpr int kGiven[] = {SILVER, WOOD, FOOD, 1001, 1002, 1003}, kResources = 3, kBlueprint = 2007;
constexpr int kMaterialsFrom = 110;                        // level of the player
constexpr int kCards = 2;                                  // of what he can get

// What else he can give, in its order.
std::vector<int> others(int given) {
  // Below level 110 the list ends after the three resources, so with wood given silver and food
  // are left. From 110 on there are five others, as many as GivenTip has rows.
  const auto known = Uinfo::getPlayerLv() < kMaterialsFrom ? kResources : std::ssize(kGiven);
  std::vector<int> all(kGiven, kGiven + known);
  std::erase(all, given);
  return all;
}

// For a resource the two others, for a material a blueprint.
std::vector<int> goodsFor(int given) {
  // Tells materials from resources by the id alone: above 3 is a material. It gets a single card,
  // and draw() hides the second.
  if (given > kResources) return {kBlueprint};
  std::vector<int> all(kGiven, kGiven + kResources);
  std::erase(all, given);
  return all;
}

Json offerFor(const Json& rows, int given, int wanted) {
  for (const Json& row : rows)
    if (row["ori_res_type"].whole() == given && row["aim_res_type"].whole() == wanted) return row;
  // An empty value reads as false, which exchange() uses to give up; draw() gets a count of 0 from
  // it.
  return {};
}

// Both are needed: a time still to come without the flag is shown by writeTime() but doesn't block
// the exchange.
bool isLocked(const Json& pause) { return pause["value"].whole() == 1 && pause["ts"].whole() > getSvcTime(); }

// A short list of items to choose from, with one button a row. It closes before it hands the
// chosen item to its caller.
class GivenTip : public Dialog {                           // lies over the chooser, and below it
 public:
  GivenTip() {
    ui["btn_chooser"].onTap([this] { close(); });
    for (int row = 1; row <= kRows; ++row)
      ui[fmt::format("btn_{}", row)].onTap([this, row] {
        close();
        then(items.el(row));
      });
  }

 private:
  static constexpr int kRows = 5;

  void open(const Args& given) override {                  // the chooser, the items, what follows
    items = given.el(2);
    then = given.call(3);
    for (int row = 1; row <= kRows; ++row) {
      const Widget button = ui[fmt::format("btn_{}", row)];
      // Rows beyond the end of the list are hidden: with two items, buttons 3 to 5 go.
      button.show(static_cast<bool>(items.el(row)));
      if (button.shown()) button.text(ConfigData::getItemName(items.el(row).as<int>()));
    }
    const Widget chooser = given.widget(1);
    if (!chooser) return;
    // Anchor (0, 1) and the point (0, height) are the same corner, so the list starts at that
    // corner of the chooser. Without a chooser it stays where the layout puts it.
    ui.node()->setAnchor({0, 1});
    ui.place(ui.node()->parent()->toLocal(chooser.node()->toWorld({0, chooser.size().height})));
  }

  Json items{};
  std::function<void(const Json&)> then{};
};
const DialogEntry<GivenTip> entry{
    "ResTransactionTip", {.layout = "ResTransactionTip", .host = Host::Tip, .sample = {Widget(), Json::array({WOOD, FOOD, 1001, 1002, 1003})}}};

}  // namespace

BowlExchange::BowlExchange(Widget dialog, Scope& opening) : ui(std::move(dialog)), shown(opening) {
  ui["btn_change_res"].onTap([this] { chooseGiven(); });
  for (int card = 0; card < kCards; ++card) ui[fmt::format("btn_get_{}", card + 1)].onTap([this, card] { exchange(card); });
}

void BowlExchange::open() {
  given = SILVER;
  draw();
  writeTime();
  ask(shown, Request("getResTransactionInfo"), [this](const Reply& reply) { take(reply.el(2), reply.el(3)); });
  shown.every(1, [this] { writeTime(); });
  shown.on(EventName::RESOURCE_INFO_UPDATED, [this](const Json&) { draw(); });
}

void BowlExchange::take(const Json& status, const Json& offers) {
  pause = status;
  rows = offers;
  draw();
  writeTime();
  // The timer of open() rewrites the line but not the buttons, so they need a draw of their own
  // when the wait ends.
  if (isLocked(pause)) countdown(shown, {}, {.end = pause["ts"].whole()}, [this] { draw(); });
}

void BowlExchange::draw() const {
  int64_t cost = 0;
  // One cost is shown for both cards, so the rows of a given item are expected to agree on it;
  // otherwise the last one counts. Without rows it is 0.
  for (const Json& row : rows)
    if (row["ori_res_type"].whole() == given) cost = row["ori_res_count"].whole();
  for (int card = 1; card <= kCards; ++card) ui[fmt::format("btn_get_{}", card)].grey(isLocked(pause) || getItemNum(given) < cost);
  ui["img_given"].picture(getItemPath(given));
  ui["lbl_given"].text(ConfigData::getItemName(given));
  ui["lbl_cost"].text(fmt::format("x{}", cost)).color(getItemNum(given) >= cost ? Colors::WHITE : Colors::RED);

  const std::vector<int> goods = goodsFor(given);
  for (size_t card = 0; card < kCards; ++card) {
    const Widget cell = ui[fmt::format("get_{}", card + 1)];
    cell.show(card < goods.size());
    if (card >= goods.size()) continue;
    cell["icon"].picture(getItemPath(goods[card]));
    cell["name"].text(ConfigData::getItemName(goods[card]));
    cell["count"].text("x" + numberFormat(offerFor(rows, given, goods[card])["aim_res_count"].whole()));
  }
}

void BowlExchange::writeTime() const {
  constexpr int64_t kLong = 14400;                         // soon he will have to wait
  constexpr Color kRed{255, 80, 80};
  if (!pause) return;
  const int64_t end = pause["ts"].whole(), left = end - getSvcTime();
  const Widget line = ui["lb_title_2"];
  if (left <= 0)
    line.text(tr("兑换的量是一次征收的资源获取量")).color(Colors::GOLD);
  else
    line.text(tr("资源兑换CD：{1}", {timeText(left)})).color(isLocked(pause) || left >= kLong ? kRed : Colors::LIGHT_YELLOW);
}

void BowlExchange::chooseGiven() {
  Json items = Json::array();
  for (const int item : others(given)) items.add(item);
  const std::function<void(const Json&)> take = shown.guard([this](const Json& item) {
    given = item.as<int>();
    draw();
  });
  openDialog("ResTransactionTip", ui["img_choose_res"], items, take);
}

void BowlExchange::exchange(int card) {
  const Json offer = offerFor(rows, given, goodsFor(given).at(static_cast<size_t>(card)));
  if (isLocked(pause)) return tell(Tell::Toast, runs("资源兑换冷却中"));
  if (!offer) return;
  if (getItemNum(given) < offer["ori_res_count"].whole()) return tell(Tell::Toast, runs("换出资源不足"));
  ask(shown, Request("doResTransactionInfo", offer["tid"]).store(gained(2)).store(spent(3)),
      [this](const Reply& reply) { take(reply.el(5), reply.el(4)); });
}
