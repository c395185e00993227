// A march made faster or called back: two items for it, one tap each. Who opens it hears which one: 1 or 2, or 5 for a free recall; the second
// callback the same when it has to be bought.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/heroes/hero_types.h"
#include "game/items/remedy.h"
#include "game/net/ask.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Way {
  int item;
  const char* text;
};
constexpr Way kFaster[] = {{11004, "行军时间减少50%"}, {11015, "行军时间减为1秒"}};
constexpr Way kBack[] = {{11005, "召回出征武将"}, {11016, "立即召回出征武将"}};

class MapHeroSpeed : public Dialog {
 public:
  MapHeroSpeed() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    recalls = given.el(1).whole() == HeroItemType::HERO_RECALL;
    use = given.call(2);
    buy = given.call(3);
    free = 0;
    ui["lbl_title"].text(recalls ? tr("召回武将") : tr("行军加速"));
    refresh();
    if (!recalls) return;
    ask(shown, Request("getMarchBackVipFree"), [this](const Reply& reply) {
      free = std::max<int64_t>(0, reply.el(2)["max"].whole() - reply.el(2)["used"].whole());
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["list_buy"], "MapHeroSpeed_Item", recalls ? kBack : kFaster, [this](const Widget& cell, const Way& way, int place) {
      const Json item = ConfigData::row("item", way.item);
      const int64_t freeNow = place == 1 ? free : 0, count = getItemNum(way.item) + freeNow;
      drawItem(cell["cell"], {way.item, count}, {.count = count > 0});
      cell["lbl_useInfo"].text(item["name"].text());
      cell["lbl_useInfo2"].text(tr(way.text));
      cell["lbl_useGold"].text(item["price"].text());
      constexpr int kFree = 5;
      cell["btn_use"].show(count > 0).onTap([this, how = freeNow > 0 ? kFree : place] { finish(use, how); });
      cell["btn_buy"].show(count <= 0).onTap([this, way, place] { askToBuy(way.item, place); });
    });
  }

  void askToBuy(int item, int place) {
    const Json row = ConfigData::row("item", item);
    if (!row["price"]) {
      tell(Tell::Toast, runs("无法购买"));
      return close();
    }
    yesno(shown, {.text = runs("是否用{1}元宝购买1个[{2}]并使用?", {}, {row["price"], row["name"]})},
          [this, item, place, price = row["price"].whole()] {
            if (!checkRes(gold(price), {UI_TYPE::GET_HERO_BACK, 0, item, WAY_TYPE::GET_HERO_BACK})) return close();
            finish(buy, place);
          });
  }

  void finish(const std::function<void(const Json&)>& call, int how) {
    const auto chosen = call;                              // closing forgets it
    close();
    chosen(how);
  }

  bool recalls = false;
  int64_t free = 0;                                        // recalls that cost nothing
  std::function<void(const Json&)> use, buy;
};
const DialogEntry<MapHeroSpeed> entry{"MapHeroSpeed", {.layout = "MapHeroSpeed", .sample = {HeroItemType::HERO_SPEED_UP}}};

}  // namespace
