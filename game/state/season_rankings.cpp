// Who leads the season: the states or the players of the server, page by page; what a state is made of, and what its place brings.
#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/info_tip.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/portraits.h"
#include "game/player/ranking.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPage = 10;

Color rankColor(int64_t rank) {
  constexpr Color kOthers{194, 184, 159};
  constexpr int kBest = 7;                                 // a quality above that of the first
  return rank >= 1 && rank <= 3 ? Colors::hero(kBest - static_cast<int>(rank)) : kOthers;
}

// ---- A row, by the names of the server's record

int stateOf(const Json& row) { return Profile{row}.state() ? Profile{row}.state() : row["state"].as<int>(); }
Json cardOf(const Json& row) { return row["state_info"].text().empty() ? Json::map() : Json::parse(row["state_info"].text()); }
std::string stateName(const Json& card) {                  // as its king called it, or a text of the server
  const Json title = card["reign_title"];
  return title.kind() == Json::Kind::Map ? CommonUtil::trasnlateSvcStr(title.write()) : title.text();
}

int64_t papersFor(int64_t rank) {
  for (const Json& band : ConfigData::rows("new_inner_personal_reward"))
    if (const Items reward = getRewardTable(band["reward"]); RankStep{band}.first() <= rank && rank <= RankStep{band}.last())
      return reward.empty() ? 0 : reward.front().count;
  return 0;
}

struct Kind {
  const char *title, *own, *command;
};
constexpr Kind kStates{"赛季国家排行", "我国排名：", "getNewInnerGlobalStateRank"},
    kPlayers{"本服个人排行", "我的排名：", "getNewInnerPersonalScoreRank"};

class BattleSeasonRank : public Dialog {
 public:
  BattleSeasonRank() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_switch_1"].onTap([this] { show(kStates); });
    ui["btn_switch_2"].onTap([this] { show(kPlayers); });
    ui["btn_last"].onTap([this] { turnTo(page - 1); });
    ui["btn_next"].onTap([this] { turnTo(page + 1); });
    ui["BtnRank"].onTap([this] { turnTo(own > 0 ? (own + kPage - 1) / kPage : page); });
    ui["BtnReward"].onTap([] { openDialog("BattleSeasonStateReward"); });
  }

 private:
  void open(const Args& given) override { show(given.el(1).whole() == 2 ? kPlayers : kStates); }

  bool ofStates() const { return kind == &kStates; }

  void show(const Kind& chosen) {
    kind = &chosen;
    page = pages = 1;
    own = 0;
    rows = Json::array();
    refresh();
    turnTo(1);
  }

  void turnTo(int64_t wanted) {                            // beyond the ends the same page is asked again
    const int64_t next = wanted >= 1 && wanted <= pages ? wanted : page;
    ask(shown, Request(kind->command, next).wait(Wait::Quiet).once(), [this, asked = kind](const Reply& reply) {
      if (asked != kind) return;
      const Json found = reply.el(2);
      rows = found["ranks"];
      own = found["rank"].whole();
      page = std::max<int64_t>(1, found["page"].whole());
      pages = (found["total"].whole() + kPage - 1) / kPage;
      refresh();
      scrollTo(ui["list_rank"], 1, kPage);
    });
  }

  void refresh() override {
    ui["lb_switch"].text(tr(kind->title));
    ui["btn_switch_1"].enable(!ofStates());
    ui["btn_switch_2"].enable(ofStates());
    ui["BtnReward"].show(ofStates());
    ui["btn_last"].grey(page <= 1);
    ui["btn_next"].grey(page >= pages);
    ui["TxtMyRankDesc"].text(tr(kind->own));
    ui["TxtMyRank"].text(own > 0 ? std::to_string(own) : own < 0 ? tr("无") : "");
    showColumns(ui["head"]);
    std::vector<Json> shownRows(rows.begin(), rows.end());
    if (pages > 1) shownRows.resize(kPage);                // the last page is as high as the others
    fillList(ui["list_rank"], "BATTLE_SEASON_RANK_ITEM", shownRows, [this](const Widget& cell, const Json& row) { draw(cell, row); });
  }

  void showColumns(const Widget& row) const {
    row["TxtKingName"].show(ofStates());
    for (const char* column : {"TxtPlayerName", "TxtScoreReward"}) row[column].show(!ofStates());
  }

  void draw(const Widget& cell, const Json& row) const {
    const Profile lord{row};
    const int64_t rank = row["rank"].whole(), score = (ofStates() ? row["inner_map_score"] : row["score"]).whole();
    const bool isBest = rank >= 1 && rank <= 3;
    const Json card = cardOf(row);
    showColumns(cell);
    cell["ImgMedal"].show(isBest);
    if (isBest) cell["ImgMedal"].picture(fmt::format("ui_hp/icon/icon_0{}.png", 545 + rank));
    cell["ImgFlag"].show(stateOf(row) > 0).picture(stateLook(stateOf(row)).flag);
    const std::pair<const char*, std::string> texts[] = {{"TxtRank", row && !isBest ? std::to_string(rank) : ""},
                                                         {"TxtStateName", stateName(card)},
                                                         {"TxtKingName", card["king_name"].text()},
                                                         {"TxtPlayerName", lord.name()},
                                                         {"TxtScore", row ? numberFormat(score, Short::SixDigits) : ""},
                                                         {"TxtScoreReward", row ? numberFormat(papersFor(rank), Short::SixDigits) : ""}};
    for (const auto& [part, text] : texts) cell[part].text(text).color(rankColor(rank));
    cell.onTap([lord, isState = ofStates()] {
      if (isState && lord) openDialog("BattleSeasonStateInfo", lord.row);
      if (!isState && lord.uid() != 0) openDialog("other_player_info", lord.uid());
    });
  }

  const Kind* kind = &kStates;
  int64_t page = 1, pages = 1, own = 0;                    // own: -1 without a rank, 0 until the server has told
  Json rows = Json::array();
};
const DialogEntry<BattleSeasonRank> ranking{"BattleSeasonRank", {.layout = "battle_season_rank"}};

// ---- A state of the ranking

class BattleSeasonStateInfo : public Dialog {
 public:
  BattleSeasonStateInfo() {
    ui["btn_close"].onTap([this] { close(); });
    ui["BtnScoreDetail"].onTap([this] {
      const int64_t towns = row["inner_map_score_city"].whole();
      InfoTip::showTip_RTE(runs("名城 {1}\n日常 {2}", {Colors::GREEN}, {towns, row["inner_map_score"].whole() - towns}, 24), ui["BtnScoreDetail"]);
    });
  }

 private:
  void open(const Args& given) override {
    row = given.el(1);
    refresh();
  }
  void refresh() override {
    constexpr Color kInks[] = {kBlack, {9, 33, 151}, {121, 25, 1}, {7, 71, 26}};
    const int state = stateOf(row);
    const Json card = cardOf(row);
    std::string members;
    for (const Json& each : card["consist"]) addField(members, CommonUtil::getFormatStateName(each), ' ');
    const std::string sign = card["usign"].text();
    ui["ImgStateFlag"].picture(stateLook(state).big);
    ui["TxtStateName"].text(stateName(card)).color(kInks[state >= 1 && state <= 3 ? state : 0]);
    ui["TxtStateScore"].text(numberFormat(row["inner_map_score"].whole(), Short::SixDigits));
    ui["TxtStateConsistOf"].show(!members.empty()).text(tr("组成：{1}", {quoted(members)}));
    ui["TxtPlayerName"].text(card["king_name"].text());
    ui["TxtPlayerRank"].text(Profile{card}.level() > 0 ? std::to_string(Profile{card}.level()) : "");
    ui["TxtPlayerPower"].text(countText(Profile{card}.power()));
    ui["TxtSignature"].text(tr("签名档：{1}", {quoted(sign.empty() ? tr("暂无") : sign)}));
    ui["ImgHead"].show(Profile{card}.tellsHead());
    if (Profile{card}.tellsHead()) loadPlayerHead(ui["ImgHead"]["face"], Profile{card}.head());
  }

  Json row{};
};
const DialogEntry<BattleSeasonStateInfo> state{
    "BattleSeasonStateInfo",
    {.layout = "StateDetailInfo",
     .sample = {Json::map({{"rank", 1},
                           {"ustate", 1},
                           {"inner_map_score", 4200},
                           {"inner_map_score_city", 1200},
                           {"state_info", R"({"king_name": "九州共主", "reign_title": "永安", "ulevel": 170, "upower": 1280000, "uphoto": 15})"}})}}};

// ---- What its place brings to a state

class BattleSeasonStateReward : public Dialog {
 public:
  BattleSeasonStateReward() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  struct Band {
    int64_t from, to;
    Json row;
  };

  static std::string places(const Band& band) {
    constexpr int64_t kNoEnd = 99999;
    return band.to == kNoEnd      ? fmt::format(">={}", band.from)
           : band.to == band.from ? std::to_string(band.to)
                                  : fmt::format("{}-{}", band.from, band.to);
  }

  void refresh() override {
    std::vector<Band> bands;
    for (const Json& row : ConfigData::rows("new_inner_rank_reward"))
      if (row["season"].whole() == currentSeason().number) bands.push_back({bands.empty() ? 1 : bands.back().to + 1, RankStep{row}.last(), row});
    fillList(ui["ListReward"], "season_state_reward", bands, [](const Widget& cell, const Band& band) {
      constexpr std::pair<const char*, const char*> kAmounts[] = {{"TxtKingNum", "reward_own1"},
                                                                  {"TxtMinisterNum", "reward_own2"},
                                                                  {"TxtGeneralNum", "reward_own4"},
                                                                  {"TxtMemberNum", "reward_own5"},
                                                                  {"TxtAllNum", "reward_own5"}};
      cell["TxtRank"].text(places(band)).color(rankColor(band.to));
      for (const auto& [part, column] : kAmounts) {
        const Items reward = getRewardTable(band.row[column]);
        cell[part].text(reward.empty() ? "0" : numberFormat(reward.front().count)).color(rankColor(band.to));
      }
      const Items first = getRewardTable(band.row["reward_own1"]);
      if (!first.empty()) drawItem(cell["PnlRes"], first.front(), {.count = false});
    });
  }
};
const DialogEntry<BattleSeasonStateReward> reward{"BattleSeasonStateReward", {.layout = "BattleSeasonStateReward"}};

}  // namespace
