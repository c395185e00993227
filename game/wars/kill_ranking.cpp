// The heroes with the longest rows of beaten enemies in the capital war, the player's place among them, and what he can expect.
#include "game/config/lookups.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/hero.h"
#include "game/player/records.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/empty_list.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// The first three ranks go before the player's own colour: at rank 2 he gets the second colour,
// not the green. A rank of 0 fails the test and never reaches the array.
Color colorOf(const Json& row) {
  constexpr Color kBest[] = {{197, 96, 255}, {255, 90, 80}, {255, 170, 50}}, kOwn{79, 224, 120}, kOther{194, 184, 159};
  const int64_t rank = row["rank"].whole();
  if (rank >= 1 && rank <= std::ssize(kBest)) return kBest[rank - 1];
  return Profile{row}.uid() == User::profile().uid() ? kOwn : kOther;
}

void drawRow(const Widget& cell, const Json& row) {
  if (!row) return;                                        // between the best and his own place
  const std::pair<const char*, std::string> texts[] = {
      {"lbl_rank", row["rank"].text()},
      {"lbl_hero", ConfigData::getHeroName(Hero{row}.id())},
      {"lbl_name", Profile{row}.name()},
      {"lbl_kill", tr("{1}连杀", {row["kill_count"].whole()})},
      {"lbl_score", tr("积分{1}", {row["score"].whole()})},
      {"lbl_frag", tr("玉玺碎片 x{1}", {row["imperial_jade_seal_fragment"].whole()})},
  };
  for (const auto& [label, text] : texts) cell[label].text(text).color(colorOf(row));
  cell["img_state"].picture(stateLook(Profile{row}.state()).flag);
}

// The best; who stands far below them also sees whom he has to beat.
std::vector<Json> rowsOf(const Reply& reply) {
  // Element 6 is the player's rank. At rank 8 he sees up to nine of the best; at rank 12 he sees
  // five, a gap, and up to three more, so both forms end at nine rows.
  constexpr int64_t kAll = 9, kFew = 5, kNear = 8;
  const bool isFar = reply.el(6).whole() > kNear;
  std::vector<Json> shown;
  for (const Json& row : reply.el(2))
    if (std::ssize(shown) < (isFar ? kFew : kAll)) shown.push_back(row);
  if (!isFar) return shown;
  // An empty record marks the gap: draw() picks another cell for it, and drawRow() leaves that
  // cell alone. Both test the row itself, so a real row must never be empty.
  shown.push_back({});
  // The order is that of the display, with element 8, his own row, in the middle; a neighbour that
  // is missing is left out.
  for (const int element : {9, 8, 10})
    if (reply.el(element).size() > 0) shown.push_back(reply.el(element));
  return shown;
}

// open() puts up an empty list and dashes, then asks once; draw() replaces them all when the reply
// comes. A failed request closes the dialog, so the dashes never stay for good.
class KillRanking : public Dialog {
 public:
  KillRanking() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    fillList(ui["list_rank"], "cpt_war_list_hero", std::vector<Json>(), drawRow);
    sayNothing(ui["list_rank"]);
    for (const char* label : {"lbl_total", "lbl_expect", "lbl_my_kill", "lbl_my_score", "lbl_next_kill", "lbl_next_score"}) ui[label].text("-");
    // The fragments have no dash to stand in for them, so they are hidden until drawStep() knows a
    // number.
    for (const char* label : {"lbl_my_frag", "lbl_next_frag"}) ui[label].hide();
    ask(shown, Request("getHeroKillRank").failed([this] { close(); }), [this](const Reply& reply) { draw(reply); });
  }

  void draw(const Reply& reply) const {
    const std::vector<Json> ranks = rowsOf(reply);
    fillList(ui["list_rank"], [](const Json& row) { return row ? "cpt_war_list_hero" : "cpt_war_list_hero_0"; }, ranks, drawRow);
    scrollTo(ui["list_rank"], 1, 1);
    const bool isRanked = reply.el(6).whole() > 0;
    // Without a rank the two elements aren't read, and zeros are shown as his own result.
    const int64_t kills = isRanked ? reply.el(11).whole() : 0, points = isRanked ? reply.el(12).whole() : 0;
    ui["lbl_total"].text(tr("我的血战总积分:{1}   当前玉玺碎片数量：{2}", {reply.el(7).whole(), reply.el(17).whole()}));
    // What he can expect is the sum of two parts: 300 for the rank and 120 for the kills make 420.
    // Without a rank it is 0.
    ui["lbl_expect"].text(isRanked ? tr("本次血战预计可获得积分: {1} (排行奖励积分+累杀奖励积分)", {reply.el(8)["score"].whole() + points})
                                   : tr("本次血战预计可获得积分: {1}", {0}));
    drawStep("my", kills, points, reply.el(15).whole());
    // The next step is drawn for an unranked player too, who thus sees what he has to reach.
    drawStep("next", reply.el(13).whole(), reply.el(14).whole(), reply.el(16).whole());
  }

  // The label names are put together from which, so the layout must have lbl_my_kill as well as
  // lbl_next_kill, and likewise for score and frag.
  void drawStep(std::string_view which, int64_t kills, int64_t points, int64_t fragments) const {
    ui[fmt::format("lbl_{}_kill", which)].text(countText(kills));
    ui[fmt::format("lbl_{}_score", which)].text(countText(points));
    ui[fmt::format("lbl_{}_frag", which)].show(fragments > 0).text(tr("玉玺碎片 x{1}", {fragments}));
  }
};
const DialogEntry<KillRanking> entry{"CptWarList", {.layout = "cpt_war_list"}};

}  // namespace
