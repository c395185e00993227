// Packs of the festival for gold, each once.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/reward_ladder.h"
#include "game/items/spend.h"

namespace {

struct Pack {
  Json row{};
  bool isBought = false, isAdvised = false;

  int id() const { return row["id"].as<int>(); }
  int64_t price() const { return row["present_price"].whole(); }
};
std::vector<Pack> readPacks(const Json& info) {
  const Json packs = info["cfg"];
  std::vector<Pack> all;
  for (const Json& row : packs) {
    const int64_t id = row["id"].whole();
    // Ids are taken to run from 1 to the count of packs, so the first and the last are advised: of
    // six, 1 and 6.
    all.push_back({row, static_cast<bool>(rows::find(info["buy"], "cid", id)), id == 1 || id == packs.size()});
  }
  // Unbought before bought, then the advised by falling id, then the rest by rising id. Six packs
  // with none bought stand as 6, 1, 2, 3, 4, 5; once 6 is bought it goes to the end.
  const auto place = [](const Pack& pack) { return std::tuple(pack.isBought, pack.isAdvised ? -pack.id() : 0, pack.id()); };
  std::ranges::sort(all, {}, place);                       // of the advised ones the last stands first
  return all;
}

class FestivalPacks : public ActivityPage {
 private:
  void load() override {
    timeLeft(ui["lbl_time"]);
    // Scrolls only on load; after a purchase buy() passes an empty function, so the list isn't
    // sent back to its start.
    fetch([this] { scrollTo(ui["list_reward"], 1, static_cast<int>(packs.size())); });
  }
  void fetch(const Fn& then) {
    // then is copied into the handler, since the reply comes after this call has returned. It runs
    // after refresh(), when the list has its rows.
    ask(shown, Request("getAct604Info").tell(Tell::Toast), [this, then](const Reply& reply) {
      packs = readPacks(reply.el(2));
      refresh();
      then();
    });
  }

  void refresh() override {
    fillList(ui["list_reward"], "activity604_item", packs, [this](const Widget& cell, const Pack& pack) {
      cell["lbl_name"].text(CommonUtil::trasnlateSvcStr(pack.row["desc"].text()));
      cell["lbl_origin_price"].text(pack.row["original_price"].text());
      cell["lbl_count_price"].text(std::to_string(pack.price()));
      cell["img_bag"].picture(fmt::format("ui_hp/img_activity/img_activity600_springbox0{}.png", pack.id()));
      cell["img_sign"].picture(pack.isAdvised ? "ui_hp/icon/icon_0545.png" : "ui_zh/img_017.png");
      fillItems(cell["pnl_reward"], getRewardTable(pack.row["reward"]), {.cell = "item_small"});
      cell["pnl_count_price"].show(!pack.isBought);
      // Takes a copy of the pack, because fetch() replaces the vector while the button may still
      // hold its handler.
      cell["btn_buy"].text(pack.isBought ? tr("已购买") : "").enable(!pack.isBought).onTap([this, pack] { buy(pack); });
    });
  }
  void buy(const Pack& pack) {
    spend(shown, {.cost = gold(pack.price()), .question = {.text = runs("是否花费{1}元宝购买礼包？", {}, {pack.price()})}},
          Request("gainAct604Reward", pack.id()).tell(Tell::Toast).store(spentOf(GOLD, 2)).store(gained(3, Show::Toys)),
          [this](const Reply&) { fetch([] {}); });
  }

  std::vector<Pack> packs;
};
const DialogEntry<FestivalPacks> entry{"Activity604", {.layout = "Activity604", .host = Host::Page, .sample = {604}}};

}  // namespace
