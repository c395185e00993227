// Gifts for a lady, who grows fonder of her hero by them. What the player lacks is bought on the way.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/ladies/lady.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/count_steps.h"
#include "game/ui/managers.h"

namespace {

struct Keepsake {
  int item = 0;
  int64_t points = 0;                                      // that one of them adds

  int64_t price() const { return ConfigData::find("shop", item, 1)["price"].whole(); }
  int64_t missing(int64_t count) const { return std::max<int64_t>(0, count - getItemNum(item)); }
};

// What suits her. She likes it the better the better she and her hero match.
std::vector<Keepsake> keepsakesFor(int lady, int hero) {
  constexpr int64_t kWhole = 10000;
  const int64_t hobby = ConfigData::row("female_hero", lady)["fh_hobby"].whole(),
                rate = ConfigData::find("female_add_exp_rate", ConfigData::getFemaleHeroMatch(lady, hero))["rate"].whole();
  std::vector<Keepsake> all;
  for (const Json& row : ConfigData::rows("female_add_exp"))
    if (row["need_hobby"].whole() == hobby) all.push_back({Item::of(row).id, row["base_exp"].whole() * rate / kWhole});
  std::ranges::sort(all, {}, &Keepsake::item);
  return all;
}

class BuyKeepsake : public Dialog {
 public:
  BuyKeepsake() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_use"].onTap([this] { give(); });
  }

 private:
  void open(const Args& given) override {                  // her record
    lady = Lady{given.el(1)}.id();
    gifts = keepsakesFor(lady, Lady{given.el(1)}.hero());
    if (gifts.empty()) return close();
    unasked.emplace(shown);
    refreshOn({EventName::INFO_CHANGED});
    choose(gifts.front());
  }

  void choose(const Keepsake& gift) {
    constexpr int64_t kMost = 999;
    chosen = gift;
    steps.start(kMost);
    refresh();
  }

  void refresh() override {
    fillList(ui["list_item"], "keepsake_item", gifts, [this](const Widget& cell, const Keepsake& gift) { draw(cell, gift); });
    const int64_t price = cost();
    ui["btn_use"].text(price > 0 ? "" : tr("使用"));
    ui["img_use_gold"].show(price > 0);
    ui["lbl_use_gold"].text(std::to_string(price));
  }

  void draw(const Widget& cell, const Keepsake& gift) {
    constexpr Color kInk{252, 242, 193};
    const bool isChosen = gift.item == chosen.item;
    const int64_t held = getItemNum(gift.item), left = isChosen ? std::max<int64_t>(0, held - steps.count()) : held;
    drawItem(cell["item"], {gift.item, left}, {.tip = false});
    const ItemView view = getItemInfo({gift.item, 1});
    cell["name"].text(view.name).color(DarkWindowTxtColorByQua[view.quality]);
    write(cell["pnl_name"], runs("增加|{1}点|\n亲昵度", {kInk, Colors::GREEN, kInk}, {gift.points}, 24), kCentred);
    cell["img_select"].show(isChosen);
    cell.onTap([this, gift] {
      if (gift.item != chosen.item) choose(gift);
    });
  }

  int64_t cost() const { return times(chosen.missing(steps.count()), chosen.price()); }

  void give() {
    enum Way { Held = 1, Bought };
    const int64_t price = cost();
    const Question question{.text = runs("当前亲密度道具数量不足，需要额外花费{1}元宝进行购买", {}, {price}), .skip = &*unasked};
    const auto keep = [](const Reply&) {                   // she takes no more than she needs
      refetch(session(), {InfoType::ITEM, InfoType::PLAYER});
      refetchLadies(session());
    };
    spend(shown,
          {.cost = price > 0 ? gold(price) : Items(),
           .question = price > 0 ? question : Question(),
           .shortage = Shortage::Window,
           .tooLittle = "元宝不足"},
          Request("addFemaleHeroFriendShipByItem", lady, chosen.item, steps.count(), int{price > 0 ? Bought : Held}).store(keep),
          [this](const Reply&) { choose(chosen); });
  }

  CountSteps steps{ui, [this] { refresh(); }};
  std::optional<Memo> unasked;                             // in this opening
  std::vector<Keepsake> gifts;
  Keepsake chosen;
  int lady = 0;
};
const DialogEntry<BuyKeepsake> entry{"BuyKeepsake", {.layout = "BuyKeepsake", .sample = {Json::map({{"fhid", 13}, {"h_id", 2000304}})}}};

}  // namespace
