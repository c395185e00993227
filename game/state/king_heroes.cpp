// The player's own strength: his heroes on duty, then those who guard him.
#include "game/config/lookups.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/platform/profile.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"

namespace {

std::string powerText(int64_t power) { return tr("战力：{1}", {countText(power)}); }

// At each opening both groups are put into one list, in which titles and heroes are rows of
// different kinds.
class StateKingHeroInfo : public Dialog {
 public:
  StateKingHeroInfo() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    Json rows = Json::array();                             // a title is a text
    for (const auto& [kind, title] : {std::pair{InfoType::HERO, "上阵武将"}, {InfoType::DEFEND_HERO, "御林卫"}}) {
      const Json heroes = Uinfo::getInfoFromLocal(kind);
      // A group without heroes gets no title: two heroes and no guards make three rows.
      if (heroes.size() > 0) rows.add(tr(title));
      for (const Json& hero : heroes) rows.add(hero);
    }
    // With neither heroes nor guards the dialog closes before anything is drawn.
    if (rows.size() == 0) return close();
    const Json player = Uinfo::getInfoFromLocal(InfoType::PLAYER);
    ui["lbl_name"].text(fmt::format("Lv.{} {}", Uinfo::getPlayerLv(), Uinfo::getPlayerName()));
    ui["lbl_power"].text(powerText(Profile{player}.power()));
    const auto isTitle = [](const Json& row) { return row.kind() == Json::Kind::Text; };
    // The first function picks the layout of a row, the second fills it. Both must use the same
    // isTitle, since a title's cell and a hero's cell are filled through different widgets.
    fillList(
        ui["list_hero"], [=](const Json& row) { return isTitle(row) ? "StateKingTitle_item" : "StateKingHero_item"; }, rows,
        [=](const Widget& cell, const Json& row) {
          // The cast to void lets this branch end the function early, as the other one returns
          // nothing.
          if (isTitle(row)) return void(cell["lbl_title"].text(row.text()));
          const Hero hero{row};
          cell["lbl_lv"].text(fmt::format("Lv.{}", hero.level()));
          cell["lbl_name"].text(ConfigData::getHeroName(hero.id()));
          // A hero's power is worked out from his row, while the player's own is read from his
          // record.
          cell["lbl_power"].text(powerText(ConfigData::getHeroForce(row)));
        });
  }
};
const DialogEntry<StateKingHeroInfo> entry{"StateKingHeroInfo", {.layout = "StateKingHeroInfo"}};

}  // namespace
