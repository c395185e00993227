// Traitors hold lords as hostages: the ranking of those who fight them.
#include "game/core/server_time.h"
#include "game/net/ask.h"
#include "game/player/ranking.h"
#include "game/ui/colors.h"
#include "game/ui/countdown.h"
#include "game/ui/dialog.h"
#include "game/ui/empty_list.h"
#include "game/unrest/unrest.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace {

constexpr int kTop = 10;                                   // all of them are shown to those who are among them

class TraitorRanking : public Dialog {
 public:
  TraitorRanking() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_myRank"].onTap([this] { goToOwn(); });
    ui["lbl_desc"].text(tr("叛军掳走主公作为人质,速去营救\n\n击杀叛军获得情报,救回主公!"));
    drawLand(ui["place"], {Json::map({{"land_type", LandType::TRAITORS}, {"land_lv", 1}})});
  }

 private:
  void open(const Args& given) override {
    const Unrest event{given.el(1)};
    const bool isAhead = event.start() > getSvcTime();
    countdown(
        shown, ui["Label_12"], {.end = isAhead ? event.start() : event.end(), .pattern = runs(isAhead ? "活动开启倒计时{1}" : "活动结束倒计时{1}")},
        isAhead ? Fn() : [this] { close(); });
    reply = {};
    refresh();
    ask(shown, Request("getAct198RankInfo").wait(Wait::Box).tell(Tell::Toast), [this](const Reply& told) {
      reply = told;
      refresh();
    });
  }

  int ownRank() const { return readRank(reply.el(3)).rank; }

  void refresh() override {
    std::vector<RankRow> all;
    for (const Json& row : reply.el(2)) all.push_back(readRank(row));
    if (ownRank() > kTop) {
      constexpr size_t kBest = 5;
      all.resize(std::min(all.size(), kBest));
      all.emplace_back();                                  // the gap
      for (const int near : {4, 3, 5})                     // before him, he, after him
        if (const RankRow row = readRank(reply.el(near)); row.rank) all.push_back(row);
    }
    const auto layoutOf = [](const RankRow& row) { return row.rank ? "BetrayedArmyRankItem" : "BetrayedArmyRankItem1"; };
    fillList(ui["list_ranks"], layoutOf, all, [](const Widget& cell, const RankRow& row) {
      if (row.rank) drawRank(cell, row);
    });
    if (!reply) sayNothing(ui["list_ranks"]);
    const Json own = ownRank() ? Json(ownRank()) : Json(tr("无"));
    write(ui["pnl_myRank"], reply ? runs("我的排名:|{1}", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED}, {own}, 24) : Runs(), kLeft);
  }

  void goToOwn() {
    if (const int rank = ownRank()) scrollTo(ui["list_ranks"], std::min(rank, kTop) + 1, kTop + 1, 0.3);
  }

  Reply reply{};
};
const DialogEntry<TraitorRanking> entry{"BetrayedArmyRank", {.layout = "BetrayedArmyRank", .sample = {Json::map({{"endts", 4000000000}})}}};

}  // namespace
