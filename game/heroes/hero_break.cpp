// The breakthrough of a hero to the next quality: each attempt spends general's orders and brings it nearer, until the day ends.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/managers.h"

namespace {

constexpr int kOrders = 11017;
constexpr float kText = 22;
constexpr Color kInk{216, 201, 175};

struct Chance {
  const char* text;
  Color color;
};
Chance chanceAt(int64_t percent, const Json& rule) {
  if (percent > rule["one_step"].whole()) return {"中等概率", DarkWindowTxtColor::GOLD};
  if (percent > rule["zero_step"].whole()) return {"较低概率", DarkWindowTxtColor::GREEN};
  return {"极低概率", DarkWindowTxtColor::BLUE};
}

class HeroBreak : public Dialog {
 public:
  HeroBreak() {
    ui["btn_break"].onTap([this] { attempt(); });
    ui["btn_close"].onTap([this] { leave(); });
  }

 private:
  void open(const Args& given) override {
    id = Hero{given.el(1)}.id();
    value = 0;
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    renewDaily(given);
    refresh();
    ask(shown, Request("getHeroBreakupInfo", id).tell(Tell::Silent), [this](const Reply& reply) { take(reply.el(2)); });
  }

  void take(const Json& record) {
    value = record["value"].whole();
    refresh();
  }

  void refresh() override {
    const Hero hero = HeroOperate::getHeroByHid(id);
    rule = ConfigData::find("hero_qua", hero.quality());
    if (!hero || !rule) return close();                    // he has left the player, or is the best already
    const int next = rule["next_qua"].as<int>();
    const Color color = DarkWindowTxtColorByQua[hero.quality()], nextColor = DarkWindowTxtColorByQua[next];
    write(ui["pnl_desc"],
          runs("{1}色品质{2}|可突破至|{3}色品质", {color, kInk, nextColor},
               {QUA_CLR_STR(hero.quality()), ConfigData::getHeroName(id), QUA_CLR_STR(next)}, kText),
          kCentred);
    drawSide(ui["before"], hero, hero.quality());
    drawSide(ui["after"], hero, next);
    drawValue(next);
  }

  static void drawSide(const Widget& side, const Hero& hero, int quality) {
    const Growth growth = ConfigData::std_getHeroInc(hero.row, quality);
    const bool rises = quality > hero.quality();
    HeroFace face = faceOf(hero);
    face.quality = quality;
    drawHero(side["hero"], face);
    side["aura"].color(QUA_CLR[quality]);
    side["lbl_name"].text(face.name).color(Colors::hero(quality));
    const std::pair<const char*, std::string> kLines[] = {{"lbl_atk", tr("攻资质:{1}", {growth.attack})},
                                                          {"lbl_def", tr("防资质:{1}", {growth.defence})},
                                                          {"lbl_blood", tr("兵资质:{1}", {growth.soldiers})}};
    for (const auto& [label, text] : kLines) side[label].text(text).color(rises ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::CUSTOM);
    side["lbl_base"].text(std::to_string(growth.base));
    side["lbl_qua"].text(growth.quality > 0 ? fmt::format("+{}", growth.quality) : "").color(DarkWindowTxtColorByQua[quality]);
  }

  void drawValue(int next) const {
    constexpr int64_t kFull = 9999;                        // where the table says 0
    const int64_t full = rule["max_flag"].whole() > 0 ? rule["max_flag"].whole() : kFull, held = getItemNum(kOrders);
    const int64_t percent = rounded(percentOf(value, full));
    const Chance chance = chanceAt(percent, rule);
    ui["bar_value"].percent(static_cast<double>(percent));
    ui["lbl_value"].text(fmt::format("{}/{}", value, full));
    ui["lbl_orders"].text(tr("我的将令:{1}", {numberFormat(held)}));
    write(ui["pnl_chance"],
          runs("突破值|每日24:00清零,当前有|{1}|直接突破至|{2}色品质",
               {DarkWindowTxtColor::GREEN, kInk, chance.color, kInk, DarkWindowTxtColorByQua[next]}, {tr(chance.text), QUA_CLR_STR(next)}, kText),
          kCentred);
    ui["btn_break"].grey(!hasOrders());
    write(ui["pnl_cost"],
          placed("突破消耗：{1}|x{2}|/{3}〔icon, cost, held〕", {kInk, DarkWindowTxtColor::GREEN, kInk},
                 {{RIE("ui_hp/icon/icon_0149.png", 0.8f)},
                  {RTE(numberFormat(rule["next_need_flag"].whole()), kText, DarkWindowTxtColor::GREEN)},
                  {RTE(numberFormat(held), kText, kInk)}},
                 kText),
          kCentred);
  }

  bool hasOrders() const { return getItemNum(kOrders) >= rule["next_need_flag"].whole(); }
  void attempt() {
    if (!hasOrders()) return tell(Tell::Toast, runs("报告主公,将令数量不足"));
    const auto keep = [](const Reply& reply) {
      if (!broke(reply)) return;
      HeroOperate::replaceOneHero(reply.el(4));
      refetch(session(), {InfoType::PLAYER});
    };
    ask(shown, Request("doHeroBreakup", id).on(100, remedyOf(3)).store(spentOf(kOrders, 3)).store(keep), [this](const Reply& reply) {
      if (!broke(reply)) return take(reply.el(4));
      tell(Tell::Toast, runs("突破成功"));
      close();
    });
  }
  static bool broke(const Reply& reply) { return reply.el(2).whole() == 1; }

  void leave() {
    if (value <= 0) return close();
    const Runs text = runs("突破值每日24点清零,建议您一次性完成突破,以免造成突破值损失\n| \n|突破值越高,直接突破的成功率越高",
                           {Colors::WHITE, Colors::WHITE, Colors::GOLD}, {}, 24);
    yesno(shown, {.text = text, .by = Asks::Wood}, [this] { close(); });
  }

  int id = 0;
  int64_t value = 0;
  Json rule;                                               // of his quality
};
const DialogEntry<HeroBreak> entry{"HeroBreak", {.layout = "HeroBreak", .sample = {Json::map({{"h_id", 2000201}})}}};

}  // namespace
