// What a lady can learn: each skill opens with what she feels for her hero, and rises for materials.
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/ladies/lady.h"
#include "game/player/female_hero_operate.h"
#include "game/player/lady.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"

namespace {

// The three fields are the key of the row. A learned skill and the "next" step inside it both
// carry them, so either can be passed here.
Json rowOf(const Json& step) {                             // a level of a skill, in the configuration
  return ConfigData::find("female_hero_skill", step["skill_type"].whole(), step["skill_lv"].whole(), step["ability_type"].whole());
}

class FemaleHeroSkill : public Dialog {
 public:
  FemaleHeroSkill() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    lady = given.el(1).as<int>();
    // The list is emptied before the server is asked, so the first refresh() draws no rows of an
    // earlier opening and the second draws what the answer brought.
    skills = Json::array();
    hasLearned = false;
    refresh();
    ask(shown, Request("getFemaleHeroSkillInfo", lady), [this](const Reply& reply) {
      skills = reply.el(2);
      refresh();
    });
  }
  void closed() override {
    if (hasLearned) refetchLadies(session());              // her hero is stronger now
  }

  void refresh() override {
    fillList(ui["list"], "female_hero_skill_item", skills, [this](const Widget& cell, const Json& skill) { draw(cell, skill); });
  }

  void draw(const Widget& cell, const Json& skill) {
    const Json next = skill["next"];
    // A skill at its highest level has no skill_lv in its next step; that alone decides between
    // the two level panels below.
    const bool isOpen = skill["unlock"].whole() == 1, canRise = static_cast<bool>(next["skill_lv"]);
    cell["pnl_unlock"].show(isOpen);
    cell["pnl_lock"].show(!isOpen);
    if (!isOpen) {
      // A locked skill has no level of its own yet, so its name and the closeness it demands come
      // from the next step. The rest of the cell is left alone.
      cell["lbl_lock_name"].text(rowOf(next)["ability_name"].text());
      cell["lbl_lock"].text(tr("女将亲密度达到Lv{1}开启", {Lady{next}.level()}));
      return;
    }
    const int64_t level = skill["skill_lv"].whole();
    // Open but not yet learned means level 0: name and description are then read from the next
    // step, and the effect below is written as +0 rather than with the value of a level she
    // doesn't have.
    const Json row = rowOf(level ? skill : next);
    constexpr Color kDim{122, 98, 70}, kInk = LightWindowTxtColor::CUSTOM, kMark = LightWindowTxtColor::GREEN;
    cell["lbl_name"].text(row["ability_name"].text());
    write(cell["pnl_lv"], runs("等级| Lv{1}", {kDim, kInk}, {level}, 26), kLeft);
    write(cell["pnl_effect"], runs("{1}| +{2}", {kDim, kMark}, {row["ability_desc"], level ? row["ability_value"].whole() : 0}, 26), kLeft);
    cell["pnl_unfullLv"].show(canRise);
    cell["pnl_fullLv"].show(!canRise);
    fillItems(cell["pnl_stuff"], getRewardTable(next["stuff"]), {.cell = "item_small"});
    // Her level is read anew at each drawing and compared with what the next step demands: at 4
    // against a demanded 5 the button is grey, at 5 it isn't.
    const bool isClose = Lady{FemaleHeroOperate::getFemaleHeroInfoById(lady)}.level() >= Lady{next}.level();
    cell["btn_upgrade"].grey(!isClose).onTap([this, next] { learn(next); });
  }

  void learn(const Json& next) {
    hasLearned = true;                                     // or will have, when he closes before the answer
    // The materials are the same list the cell showed, taken from the step that was drawn, so
    // price and display can't differ.
    ask(shown, Request("upgradeFemaleHeroSkill", lady, next["ability_type"]).store(spent(getRewardTable(next["stuff"]))), [this](const Reply& reply) {
      const Json learned = reply.el(2), row = rowOf(learned);
      const int64_t place = learned["item_index"].whole();
      // The place counts from 1. With three skills, 2 replaces the second entry, while 0 or 4
      // changes nothing in the list.
      if (place >= 1 && place <= skills.size()) skills.set(std::to_string(place), learned);
      refresh();
      tell(Tell::Toast, runs("升级成功！{1}+{2}", {}, {row["ability_desc"], row["ability_value"]}));
    });
  }

  int lady = 0;
  Json skills;                                             // as the server has told
  bool hasLearned = false;
};
const DialogEntry<FemaleHeroSkill> entry{"FemaleHeroSkill", {.layout = "FemaleHeroSkill", .sample = {13}}};

}  // namespace
