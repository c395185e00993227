// The children that a hero can have: who is born, what they give him, and what becomes of them.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/ladies/child.h"
#include "game/ladies/lady.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr Color kInk = LightWindowTxtColor::CUSTOM;

// Lists all children of one father, born or not. Children given on opening are shown as they came
// and are never fetched; without them the dialog reads the player's own records and follows their
// changes.
class ChooseChildren : public Dialog {
 public:
  ChooseChildren() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // his record; of another player's hero also his children
    father = Hero{given.el(1)}.id();
    shared = given.el(2);
    if (!shared) {
      // Listening starts before the fetch, so its result can't be missed. The list is drawn at
      // once from what is already there.
      refreshOn({EventName::INFO_CHANGED});
      refetch(shown, {{InfoType::HERO_SON, father}});
    }
    refresh();
  }

  void refresh() override {
    const Json born = shared ? shared : Uinfo::getInfoFromLocal(InfoType::HERO_SON, father);
    std::vector<Json> all;
    // The table decides who is listed, by father and then by rising id. The records only tell
    // which of them are born, so a father without any born child still gets his full list.
    for (const Json& child : ConfigData::rows("hero_son"))
      if (Child{child}.father() == father) all.push_back(child);
    std::ranges::sort(all, {}, [](const Json& child) { return Child{child}.id(); });
    fillList(ui["list_children"], "children_item", all, [this, born](const Widget& cell, const Json& child) {
      draw(cell, child, static_cast<bool>(rows::find(born, "hsid", Child{child}.id())));
    });
  }

  void draw(const Widget& cell, const Json& child, bool isBorn) const {
    cell["face"].picture(getHeroHeadPath(Child{child}.picture()));
    cell["seal"].hide();
    write(cell["pnl_name"], runs("{1}|({2})", {kInk, LightWindowTxtColor::YELLOW}, {Child{child}.name(), kindOfChild(child)}, 29), kLeft);
    write(cell["pnl_desc_1"], {RTE(helpOf(child), 24, LightWindowTxtColor::GREEN)}, kLeft);
    write(cell["pnl_desc_2"], isBorn ? Runs() : futureOf(child), kCentred);
    cell["img_get"].show(isBorn);
  }

  // Some need a mother of their own.
  Runs futureOf(const Json& child) const {
    // Mother 0 means that any lady will do. Otherwise the lady who is with the father now must be
    // that very one: if the child needs lady 5 and he has lady 7 or none, the promise gives way to
    // a red line with the name of lady 5.
    const int mother = Child{child}.mother();
    if (!mother || Lady{FemaleHeroOperate::getFemaleInfoByHid(father)}.id() == mother) return {RTE(promiseOf(child), 24, kInk)};
    return runs("生母为\n{1}", {LightWindowTxtColor::RED}, {ConfigData::getFemaleHeroName(mother)}, 24);
  }

  int father = 0;
  Json shared;
};
const DialogEntry<ChooseChildren> entry{"ChooseChildren", {.layout = "ChooseChildren", .sample = {Json::map({{"h_id", 2000304}})}}};

}  // namespace
