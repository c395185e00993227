// The divine breakthrough of a hero of the best quality: six pieces of gear, washed to the end with the art of their place, flow into him.
#include "engine/action.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/mighty_gear.h"
#include "game/items/gain.h"
#include "game/items/gear.h"
#include "game/player/hero_operate.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

class HeroSecondBreak : public Dialog {
 public:
  HeroSecondBreak() {
    for (size_t place = 0; place < chosen.size(); ++place) {
      homes[place] = slot(place).place();
      slot(place).onTap([this, place] {
        if (!fill(place)) tellNone();
      });
    }
    ui["btn_fill"].onTap([this] { fillAll(); });
    ui["btn_break"].onTap([this] { attempt(); });
    ui["btn_close"].onTap([this] { close(); });
    constexpr Color kInk{242, 230, 204};
    write(ui["pnl_desc"],
          runs("点击|+|后从|背包|自动选择对应|秘技红装|加入",
               {kInk, DarkWindowTxtColor::GREEN, kInk, {128, 170, 255}, kInk, DarkWindowTxtColor::RED, kInk}, {}, 24),
          kCentred);
  }

 private:
  void open(const Args& given) override {
    id = given.el(1).as<int>();
    chosen = {};
    for (size_t place = 0; place < chosen.size(); ++place) {
      slot(place).node()->stopActions();
      slot(place).place(homes[place]).show();
    }
    refresh();
  }

  void refresh() override {
    const Hero hero = HeroOperate::getHeroByHid(id);
    if (!hero) return close();
    drawHero(ui["hero"], faceOf(hero));
    setMightIconByHeroType(ui["hero"], hero.row);
    ui["lbl_hero"].text(ConfigData::getHeroName(id)).color(Colors::hero(hero.quality()));
    const Json gains = ConfigData::rows("hero_mighty").el(1);
    const struct {
      const char *part, *text, *value, *gain;
    } kLines[] = {{"atk", "攻击:{1}", "h_atk", "h_atk"}, {"def", "防御:{1}", "h_def", "h_def"}, {"blood", "兵力:{1}", "h_blood_max", "h_blood"}};
    for (const auto& line : kLines) {
      ui[line.part]["value"].text(tr(line.text, {hero.row[line.value]}));
      ui[line.part]["gain"].text(fmt::format("+{}", gains[line.gain].whole()));
    }
    for (size_t place = 0; place < chosen.size(); ++place) drawSlot(place);
  }

  void drawSlot(size_t place) const {
    const Gear& gear = chosen[place];
    const Widget cell = slot(place);
    const int number = static_cast<int>(place) + 1;
    if (gear)
      drawGear(cell, gear);
    else
      drawEmptySlot(cell, number);
    ui["btn_break"].grey(!std::ranges::all_of(chosen, [](const Gear& each) { return static_cast<bool>(each); }));
    cell["img_add"].show(!gear);
    cell["img_wash"].show(static_cast<bool>(gear));
    cell["lbl_name"]
        .text(gear ? gear.name() : tr(artOf(number).title))
        .color(gear ? DarkWindowTxtColorByQua[gear.quality()] : DarkWindowTxtColor::CUSTOM);
  }

  bool fill(size_t place) {
    for (const Json& row : Uinfo::getInfoFromLocal(InfoType::BAG)) {
      if (!fitsBreak({row}, static_cast<int>(place) + 1)) continue;
      chosen[place] = {row};
      drawSlot(place);
      return true;
    }
    return false;
  }
  void fillAll() {
    int filled = 0;
    for (size_t place = 0; place < chosen.size(); ++place) filled += fill(place);
    if (filled == 0) tellNone();
  }
  static void tellNone() { tell(Tell::Toast, runs("没有符合条件的装备")); }

  void attempt() {
    std::vector<int64_t> pieces;
    for (const Gear& gear : chosen)
      if (gear) pieces.push_back(gear.uid());
    if (pieces.size() < chosen.size()) return tell(Tell::Toast, runs("武将神级突破所需的装备不足"));
    const auto keep = [](const Reply& reply) {
      Items spent;
      for (const int64_t piece : numbers(reply.el(3).text())) spent.push_back({EQUIPMENT, piece});
      reduceItems(spent);
      HeroOperate::replaceOneHero(reply.el(2));
      refetch(session(), {InfoType::PLAYER});
    };
    ask(shown, Request("turnToMightyHero", id, fmt::format("{}", fmt::join(pieces, ","))).store(keep), [this](const Reply&) { flow(); });
  }

  // One after the other they fly into the hero, who lights up.
  void flow() {
    constexpr double kPause = 0.2, kFlight = 0.35, kLight = 1.35, kEnd = 1.9;
    const NodePtr hero = ui["hero"].node();
    const Size face = hero->size();
    const Point heart = ui["pnl_slots"].node()->toLocal(hero->toWorld({face.width / 2, face.height / 2}));
    for (size_t place = 0; place < chosen.size(); ++place)
      slot(place).node()->run(sequence(wait(kPause * static_cast<double>(place)), moveTo(kFlight, heart), hide()));
    shown.after(kLight, [this] {
      if (const AnimationPtr light = playOnce(shown, ui["hero"], "general_upgrade")) light->setScale(2);
    });
    shown.after(kEnd, [this, hold = holdTouches()] {
      tell(Tell::Toast, runs("突破成功"));
      close();
    });
  }

  Widget slot(size_t place) const { return ui[fmt::format("slot_{}", place + 1)]; }

  int id = 0;
  std::array<Gear, 6> chosen;                              // by their places; whole, for they are seen after they have left the bag
  std::array<Point, 6> homes;
};
const DialogEntry<HeroSecondBreak> entry{"HeroSecondBreak", {.layout = "HeroSecondBreak", .sample = {2000306}}};

}  // namespace
