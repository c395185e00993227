// Barracks in a city of the imperial season: heroes of their troop bring soldiers, and fetch them.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_strip.h"
#include "game/items/gain.h"
#include "game/march/attack_kinds.h"
#include "game/march/path.h"
#include "game/player/hero_operate.h"
#include "game/player/march_food.h"
#include "game/player/march_time.h"
#include "game/player/refetch.h"
#include "game/ui/choice.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/inner_castle.h"
#include "game/world/world.h"

namespace {

class Barracks : public Dialog {
 public:
  Barracks() {
    ui["shade"].onTap([this] { close(); });
    ui["btn_hero"].onTap([this] { chooseHero(); });
    ui["btn_get_in"].onTap([this] { dispatch(Way::Brings); });
    ui["btn_get_out"].onTap([this] { dispatch(Way::Fetches); });
  }

 private:
  enum class Way { Brings = 0, Fetches = 1 };              // as the server counts them

  void open(const Args& given) override {                  // the city on the map, and the house
    land = {given.el(1)};
    house = {given.el(2)};
    chosen = 0;
    refresh();
  }

  void refresh() override {
    constexpr const char* kScenes[] = {"court/quarters-foot.png", "court/quarters-foot.png", "court/quarters-archers.png",
                                       "court/quarters-riders.png"};
    const InnerCastle castle{land};
    const Json rule = ConfigData::find("new_inner_castle_extra_building", house.type(), castle.level());
    const Hero hero = HeroOperate::getHeroByHid(chosen);
    ui["scene"].picture(kScenes[house.troop()]);
    ui["lbl_title"].text(tr("{1}  LV.{2}", {CommonUtil::trasnlateSvcStr(land.townName()), castle.level()}));
    ui["lbl_soldier"].text(tr("现存兵力 {1}/{2}", {house.row["value"].whole(), rule["value"].whole()}));
    const HeroFace face = hero ? faceOf(hero) : HeroFace{.quality = 1, .name = tr("选择武将")};
    drawHero(ui["portrait"], face);
    for (const char* part : {"face", "seal"}) ui["portrait"][part].show(static_cast<bool>(hero));
    ui["img_add"].show(!hero);
    for (const char* way : {"btn_get_in", "btn_get_out"}) ui[way].grey(!hero);
    ui["lbl_name"].text(face.name).color(hero ? Colors::hero(hero.quality()) : Colors::LIGHT_YELLOW);
    ui["lbl_carry"].text(tr("携带兵力:{1}", {hero.maxSoldiers()}));
    ui["lbl_food"].text(tr("行军粮草:{1}/{2}", {foodFor(hero), numberFormat(getItemNum(FOOD))}));
  }

  int64_t foodFor(const Hero& hero) const {
    constexpr int64_t kThereAndBack = 2;
    const int64_t soldiers = hero.maxSoldiers();
    return soldiers > 0 ? kThereAndBack * marchFood(battle_getDtTime(land.castleId(), {}, land.type(), {.fetchesSoldiers = true}), soldiers) : 0;
  }

  void chooseHero() {
    openDialog("GetSoldierHeroSelect", house.troop(), OnReply(shown.guard([this](const Json& hero) {
                 chosen = hero.as<int>();
                 refresh();
               })));
  }

  void dispatch(Way way) {
    if (!chosen) return tell(Tell::Toast, runs("没有选择武将"));
    Request request("dispatchSoldier", land.castleId(), house.place(), chosen, static_cast<int>(way));
    request.tell(Tell::Toast).store(spentOf(FOOD, 3)).store([](const Reply&) {
      refetch(session(), {InfoType::SOLDIERS});
      heroesLeft();
      World::refresh();
    });
    ask(shown, std::move(request), [this](const Reply&) {
      DialogManager.closeDialogByName("CheckNewCstInfo");
      close();
    });
  }

  Land land{};
  House house{};
  int chosen = 0;                                          // the hero
};

class HeroChoice : public Dialog {
 public:
  HeroChoice() {
    ui["btn_cancel"].onTap([this] { close(); });
    ui["btn_ok"].onTap([this] { take(); });
  }

 private:
  void open(const Args& given) override {                  // the troop, and what is done with the hero
    then = given.call(2);
    heroes = allHeroes();
    std::erase_if(heroes, [troop = given.el(1).whole()](int id) { return HeroOperate::getHeroByHid(id).troop() != troop; });
    fillGrid(ui["list_hero"], "HERO_NEW_ITEM1", heroes, [this](const Widget& cell, int id, int place) {
      const HeroFace face = faceOf(HeroOperate::getHeroByHid(id));
      drawHero(cell, face);
      cell["lbl_lv"].text(tr("LV{1}", {face.level}));
      cell["name"].text(face.name);
      cell["img_border"].show(choice.chosen() == place);
      cell.onTap([this, place] { choice.choose(place); });
    });
    choice.start(Choice::kNone);
  }

  void take() {
    if (choice.chosen() == Choice::kNone) return tell(Tell::Toast, runs("没有选中武将"));
    close();
    then(heroes[static_cast<size_t>(choice.chosen()) - 1]);
  }

  std::function<void(const Json&)> then{};
  std::vector<int> heroes{};
  Choice choice{[this](int place, bool on) { cellAt(ui["list_hero"], place)["img_border"].show(on); },
                [this](int place) { ui["btn_ok"].grey(place == Choice::kNone); }};
};

const Json kCity = Json::parse(
    R"({"castle_id": 1250270, "pos_x": 250, "pos_y": 270, "land_type": 5101, "state": 1, "state_owner": 1, "castle_name2": "乾元城",
        "new_inner_castle_lv": {"castle_lv": 5, "capital_lv": 0}})");
const DialogEntry<Barracks> barracks{
    "GetSoldierFromCpt",
    {.layout = "GetSoldierFromCpt", .sample = {kCity, Json::parse(R"({"pos": 1, "building_type": 10012, "building_lv": 5, "value": 12400})")}}};
const DialogEntry<HeroChoice> choice{"GetSoldierHeroSelect", {.layout = "GetSoldierHeroSelect", .sample = {1}}};

}  // namespace
