// The rankings of players: of all, of his area, of his state, and of the arena.
#include "game/config/lookups.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/profile.h"
#include "game/player/ranking.h"
#include "game/state/state_look.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/pager.h"

namespace {

struct Ranking {
  const char *caption, *command;
};
constexpr Ranking kRankings[] = {{"全服排行", "getServerRankByPage"},
                                 {"区域排行", "getWorldPosRankByPage"},
                                 {"{1}排行", "getStateRankByPage"},
                                 {"竞技场排行", "getPersonalArenaRank"}};

std::string powerText(const Json& row) { return numberFormat(Profile{row}.power(), Short::SixDigits); }

class Rank : public Dialog {
 public:
  Rank() {
    pages.turnByPulling(ui["list_rank"]);
    ui["btn_last"].onTap([this] { pages.previous(); });
    ui["btn_next"].onTap([this] { pages.next(); });
    ui["btn_my"].onTap([this] {
      if (own["rank"].whole() > 0) fetch((own["rank"].as<int>() + kPage - 1) / kPage);
    });
    ui["btn_switch_1"].onTap([this] { turnTo(number - 1); });
    ui["btn_switch_2"].onTap([this] { turnTo(number + 1); });
    ui["btn_server"].onTap([this] { turnTo(1); });
    ui["btn_map"].onTap([this] { turnTo(2); });
  }

 private:
  static constexpr int kPage = 10, kLast = static_cast<int>(std::size(kRankings));

  void open(const Args& given) override {                  // one of the four, else the last one that he looked at
    rows = {};
    own = {};
    turnTo(given.el(1) ? std::clamp(given.el(1).as<int>(), 1, kLast) : number);
  }

  void turnTo(int ranking) {
    if (std::exchange(number, ranking) != ranking) {       // neither his place nor its length is known yet
      own = {};
      pages.arrived(1, 0);
    }
    ui["btn_switch_1"].show(number > 1);
    ui["btn_switch_2"].show(number < kLast);
    ui["lbl_caption"].text(tr(kRankings[number - 1].caption, {stateLook(Uinfo::getUState()).name}));
    pages.first();
  }

  void fetch(int page) {
    ask(shown, Request(kRankings[number - 1].command, page), [this](const Reply& reply) {
      if (!pages.arrived(reply.el(4).as<int>(), static_cast<int>(reply.el(3).size()), reply.el(5) ? reply.el(5).as<int>() : -1)) return;
      own = reply.el(2);
      rows = reply.el(3);
      refresh();
      scrollTo(ui["list_rank"], 1, kPage);
    });
  }

  void refresh() override {
    ui["lbl_my_rank"].text(std::to_string(own["rank"].whole()));
    ui["lbl_gov"].text(own ? ConfigData::getOfficeName(Profile{own}.office()) : "");
    ui["lbl_power"].text(powerText(own));
    fillList(ui["list_rank"], "rank_row", rows, draw);
  }

  static void draw(const Widget& cell, const Json& row) {
    RankRow place = readRank(row);
    const bool own = std::exchange(place.own, false);      // he is written in the colour of his place, like all others
    const Color color = drawRank(cell, place);
    cell["img_own"].show(own);
    drawMedal(cell, place.rank);
    cell["lbl_lv"].text(tr("Lv.{1}", {Profile{row}.level()})).color(color).show();
    cell["lbl_office"].text(ConfigData::getOfficeName(Profile{row}.office())).color(color).show();
    cell["lbl_score"].text(powerText(row));
    cell["lbl_reward"].hide();
    cell.onTap([uid = place.uid] { openProfile(uid); });
  }

  int number = 1;                                          // of the ranking
  Json rows, own;
  Pager pages{[this](int page) { fetch(page); }};
};
const DialogEntry<Rank> entry{"Rank", {.layout = "state_rank", .title = "排行榜", .full = true}};

}  // namespace
