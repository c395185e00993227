// A lady who has come to the player, and one whom somebody has shared.
#include "engine/action.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/items/gear.h"
#include "game/ladies/lady.h"
#include "game/ui/colors.h"
#include "game/ui/hold.h"
#include "game/ui/queued_dialog.h"

namespace {

class GetNewFemaleHero : public QueuedDialog {
 public:
  GetNewFemaleHero() {
    for (const Widget& anywhere : {ui, ui["pnl_back"], ui["btn_go"]}) anywhere.onTap([this] { leave(); });
  }

 private:
  void show(const Args& given) override {                  // who, whether the player didn't have her yet, and what follows
    const Lady lady{ConfigData::row("female_hero", given.el(1).whole())};
    const bool isNew = given.el(2).flag();
    draw(lady);
    ui["btn_go"].show(isNew);
    ui["lbl_tip_1"].show(!isNew).text(tr("已拥有女将{1}，自动转化为{2}碎片*{3}", {lady.name(), lady.name(), lady.row["fh_piece_add"]}));
    ui["lbl_tip_2"].show(!isNew);
    ui["pnl_bg"].scale(0);
    grow(1);
  }

  void draw(const Lady& lady) const {
    constexpr const char* kTypes[] = {"凤舞型", "英气型", "婉约型"};
    const int64_t type = std::clamp<int64_t>(lady.hobby(), 1, std::ssize(kTypes));
    const Color ink = DarkWindowTxtColorByQua[lady.quality()];
    ui["hero_icon"].picture(getFemaleHeroHeadPath(lady.id(), 2));
    ui["hero_qua"].picture(getGeneralTxBgByQua(lady.quality()));
    ui["aura"].color(QUA_CLR[lady.quality()]);
    drawGlory(ui["glory"], lady.quality(), "moon");
    write(ui["pnl_hero_name"], runs("{1}|({2})", {ink, DarkWindowTxtColor::CUSTOM}, {lady.name(), tr(kTypes[type - 1])}, 38), kCentred);
    drawAbilities(ui["pnl_abilities"], "ability", ConfigData::combineForceDef(ConfigData::getFemaleHeroBaseAbility(lady.id(), lady.quality())));
    const Runs more = moreOf(lady);
    write(ui["pnl_attribute"].show(!more.empty()), more, kCentred);
  }

  static Runs moreOf(const Lady& lady) {                   // whom she strengthens, and which general she can win
    constexpr float kSize = 26;
    Runs text;
    if (const int hero = lady.favourite()) {
      const auto extra = abilityLines(ConfigData::combineForceDef(ConfigData::getFemaleHeroExtraAbility(lady.id(), lady.quality())));
      text = runs("额外加强：{1}", {DarkWindowTxtColor::CUSTOM_YELLOW}, {ConfigData::getHeroName(hero)}, kSize) +
             Runs{RTE("\n"), RTE(tr("加强效果：{1}\n", {listText(extra, " ")}), kSize, DarkWindowTxtColor::GREEN)};
    }
    if (const int general = lady.general())
      text = text + runs("可寻访国家名将{1}", {DarkWindowTxtColor::CUSTOM_YELLOW}, {ConfigData::getHeroName(general)}, kSize);
    return text;
  }

  void grow(float to, Fn after = {}) {
    constexpr double kSeconds = 0.2;
    ui["pnl_bg"].node()->run(scaleTo(kSeconds, {to, to}));
    shown.after(kSeconds, [after = std::move(after), hold = holdTouches()] {
      if (after) after();
    });
  }
  void leave() {
    grow(0, [this] { close(); });
  }
  void left(const Args& given) override {
    ui["hero_icon"].picture("");                           // it is large
    session().after(0, [then = given.call(3)] { then({}); });
  }
};
const DialogEntry<GetNewFemaleHero> news{"GetNewFemaleHero", {.layout = "GetNewFemaleHero", .presents = true, .sample = {10, true}}};

// The lady of a hero whom another player has shared.
class FemaleHeroShare : public Dialog {
 public:
  FemaleHeroShare() {
    ui["pnl"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    const Lady lady{given.el(1)};
    const int quality = lady.quality();
    ui["figure"].picture(getFemaleHeroHeadPath(lady.id(), 2));
    ui["aura"].color(QUA_CLR[quality]);
    ui["qua"].picture(getGeneralTxBgByQua(quality));
    ui["plate"].picture(fmt::format("look/plate-{}.png", quality));
    ui["lbl_name"].text(ConfigData::getFemaleHeroName(lady.id())).color(Colors::hero(quality));
    Abilities gains = shownAbilities(Couple{lady, lady.hero()}.gains(quality));
    gains.resize(3);
    for (size_t line = 0; line < gains.size(); ++line) {
      const auto& [type, value] = gains[line];
      const Runs text = value ? runs("◆ {1}|+{2}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {ABILITY_NAME(type), value}, 29) : Runs();
      write(ui[fmt::format("lbl_cur_attr_{}", line + 1)], text, kLeft);
    }
  }
  void closed() override { ui["figure"].picture(""); }
};
const DialogEntry<FemaleHeroShare> shared{"FemaleHeroShare",
                                          {.layout = "FemaleHeroShare", .sample = {Json::map({{"fhid", 10}, {"h_id", 2000203}, {"fh_qua", 5}})}}};

// The button that ends her service, beside what was tapped.
class FemaleTip : public Dialog {
 public:
  FemaleTip() {
    ui["btn_fire"].onTap([this] {
      act({});
      close();
    });
  }

 private:
  void open(const Args& given) override {
    act = given.call(2);
    standAbove(ui, given.widget(1));
  }

  std::function<void(const Json&)> act;
};
const DialogEntry<FemaleTip> tip{"FemaleTip", {.layout = "FemaleTip", .host = Host::Tip}};

}  // namespace
