// How his castle looks on the map: its skin, and the flag of a season that flies over it.
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/remedy.h"
#include "game/net/ask.h"
#include "game/player/building.h"
#include "game/player/castle.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/ui/choice.h"
#include "game/ui/empty_list.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

enum Tab { Skins, Flags };
struct TabRow {
  const char *button, *ask, *use;                          // the commands
};
constexpr TabRow kTabs[] = {{"btn_skin", "getAllSkin", "setCitySkin"}, {"btn_flag", "getShowFlag", "setNewInnerFlag"}};

struct Look {
  int number = 0;                                          // of a flag also its season
  bool owned = false, inUse = false, inShop = false;
  std::string name{};
};
using Looks = std::vector<Look>;

Looks ownedFirst(Looks all) {
  std::ranges::sort(all, {}, [](const Look& look) { return std::pair(!look.owned, look.number); });
  return all;
}

// Those that he has, and all.
Looks readSkins(const Json& owned, const Json& skins) {
  Looks all;
  for (const Json& skin : skins) {
    const Json own = rows::find(owned, "city_skin", skin["city_skin"].whole());
    const std::string name = ConfigData::row("city_skin", skin["city_skin"].whole())["name"].text();
    all.push_back({skin["city_skin"].as<int>(), static_cast<bool>(own), own["state"].whole() == 1, skin["need"].whole() > 0, name});
  }
  return ownedFirst(std::move(all));
}

// One for each season so far.
Looks readFlags(const Json& owned, int64_t seasons) {
  constexpr int64_t kFlags = 6;
  Looks all;
  if (!BattleSeasonOperate::isImperialCity()) return all;
  for (int season = 1; season <= std::min(seasons, kFlags); ++season) {
    const Json own = rows::find(owned, "flag", season);
    all.push_back({season, static_cast<bool>(own), own["state"].whole() == 1, false, BattleSeasonOperate::getSeasonFlagName(season)});
  }
  return ownedFirst(std::move(all));
}

bool canExchange(const Look& flag) { return currentSeason().on && currentSeason().number == flag.number; }

AnimationPtr castle(int skin) { return castleLook(Uinfo::getBuildingLvByType(BuildingType::PALACE), Uinfo::getUState(), skin); }
AnimationPtr flagOf(int season) {
  const AnimationPtr flag = Animation::of(fmt::format("season_flag_{:02}", season));
  flag->play();
  return flag;
}

class SetCitySkin : public Dialog {
 public:
  SetCitySkin() {
    for (const Tab tab : {Skins, Flags}) ui[kTabs[tab].button].onTap([this, tab] { tabs.choose(tab); });
    ui["btn_left"].onTap([this] { scrollPage(ui["list"], -1); });
    ui["btn_right"].onTap([this] { scrollPage(ui["list"], 1); });
    ui["btn_buy"].onTap([this] { act(); });
  }

 private:
  void open(const Args&) override { tabs.start(tabs.chosen() == Flags ? Flags : Skins); }

  void load(int tab) {
    shownLooks().clear();
    chosen = 0;
    refresh();
    sayNothing(ui["list"]);
    ask(shown, Request(kTabs[tab].ask).quiet().once(), [this, tab](const Reply& reply) {
      if (tab != tabs.chosen()) return;
      shownLooks() = tab == Skins ? readSkins(reply.el(2), reply.el(3)) : readFlags(reply.el(3), reply.el(2).whole());
      const auto used = std::ranges::find(shownLooks(), true, &Look::inUse);
      if (!shownLooks().empty()) chosen = (used == shownLooks().end() ? shownLooks().front() : *used).number;
      refresh();
    });
  }

  Looks& shownLooks() { return looks[tabs.chosen() == Flags ? Flags : Skins]; }
  const Look* chosenLook() {
    const auto found = std::ranges::find(shownLooks(), chosen, &Look::number);
    return found == shownLooks().end() ? nullptr : &*found;
  }

  void refresh() override {
    fillList(ui["list"], "city_skin_item", shownLooks(), [this](const Widget& cell, const Look& look) { drawCell(cell, look); });
    drawChosen();
  }

  void drawCell(const Widget& cell, const Look& look) {
    const bool isChosen = look.number == chosen;
    cell["chosen"].show(isChosen);
    cell["lbl_name"].text(look.name).color(isChosen ? kWhite : Color{214, 189, 138});
    cell["lbl_own"].text(tr(look.owned ? "已拥有" : "未拥有")).color(look.owned ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::GRAY);
    const AnimationPtr picture = tabs.chosen() == Skins ? castle(look.number) : flagOf(look.number);
    const Size room = cell["pnl_pic"].size(), own = picture->size();
    picture->setScale(std::min(room.width / own.width, room.height / own.height));
    picture->setSlot({Side::Middle, Side::Middle});
    cell["pnl_pic"].clear().add(picture);
    cell.onTap([this, number = look.number] {
      chosen = number;
      refresh();
    });
  }

  void drawChosen() {
    const Look* const look = chosenLook();
    ui["city"].clear();
    ui["lbl_name"].text(look ? look->name : "");
    for (const char* part : {"plate", "btn_buy", "btn_left", "btn_right"}) ui[part].show(look);
    write(ui["pnl_text"], look ? textOf(*look) : Runs(), kCentred);
    if (!look) return;
    drawCastle(*look);
    const auto [text, style] = buttonOf(*look);
    ui["btn_buy"].text(tr(text));
    layouts::setStyle(*ui["btn_buy"].node(), style);
  }

  void drawCastle(const Look& look) {
    constexpr float kLarge = 1.6f, kRoof = 0.6f;
    const auto used = std::ranges::find(looks[Skins], true, &Look::inUse);
    const AnimationPtr large = castle(tabs.chosen() == Skins ? look.number : used == looks[Skins].end() ? 1 : used->number);
    large->setAnchor({0.5f, 0});
    large->setScale(kLarge);
    ui["city"].add(large);
    if (tabs.chosen() != Flags) return;
    const AnimationPtr flag = flagOf(look.number);
    flag->setAnchor({0.12f, 0});                           // its pole
    flag->setPosition({0, large->size().height * kLarge * kRoof});
    ui["city"].add(flag);
  }

  Runs textOf(const Look& look) const {
    constexpr float kSize = 26;
    if (tabs.chosen() == Flags)
      return runs("(获取途径:{1}赛季中，赛季商店兑换)", {DarkWindowTxtColor::CUSTOM}, {BattleSeasonOperate::getSeasonName(look.number)}, kSize);
    Runs text;
    for (const Json& ability : ConfigData::rows("city_skin_ability", look.number))
      text = text + Runs{RIE("look/met.png", Size{28, 28}), RTE(fmt::format(" {}\n", ability["desc"].text()), kSize, DarkWindowTxtColor::GREEN)};
    if (!look.owned) text = text + runs(look.inShop ? "(获取途径,商店购买)" : "(获取途径,活动获得)", {DarkWindowTxtColor::CUSTOM}, {}, kSize);
    return text;
  }

  std::pair<const char*, const char*> buttonOf(const Look& look) const {
    const bool isFlag = tabs.chosen() == Flags;
    if (look.owned && look.inUse) return {isFlag ? "卸下" : "使用中", "to-green"};
    if (look.owned) return {"使用", "to-blue"};
    if (isFlag) return {"现在兑换", canExchange(look) ? "to-purple" : "to-grey"};
    return look.inShop ? std::pair("现在购买", "to-purple") : std::pair("活动获取", "to-grey");
  }

  void act() {
    const Look* const look = chosenLook();
    if (!look) return;
    const bool isFlag = tabs.chosen() == Flags;
    if (!look->owned) {
      if (isFlag ? !canExchange(*look) : !look->inShop) return;
      close();
      return isFlag ? openDialog("BattleSeasonShop", SEASON_FLAG) : openShop(Shelf::GIFTS);
    }
    if (!isFlag && look->inUse) return;
    const int number = look->inUse ? 0 : look->number;     // a flag is taken off again
    const auto dressed = [](const Reply&) { EventCenter::dispatchEvent(EventName::CASTLE_DRESSED); };
    ask(shown, Request(kTabs[tabs.chosen()].use, number).wait(Wait::Box).once().store(dressed), [this, number, tab = tabs.chosen()](const Reply&) {
      for (Look& each : looks[tab]) each.inUse = each.number == number;
      refresh();
    });
  }

  Choice tabs{[this](int tab, bool on) { setTabButtonFontColor(ui[kTabs[tab].button], on); }, [this](int tab) { load(tab); }};
  Looks looks[2]{};
  int chosen = 0;
};
const DialogEntry<SetCitySkin> entry{"setCitySkin", {.layout = "setCitySkin", .title = "主城外观", .full = true}};

}  // namespace
