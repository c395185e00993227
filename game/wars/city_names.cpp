// Officials name the cities of their state, and those who guard them.
#include "game/platform/platform.h"
#include "game/player/new_name.h"
#include "game/ui/choice.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/world.h"

namespace {

class CityName : public Dialog {
 public:
  CityName() {
    ui["lbl_title"].text(tr("修改城池名称"));
    ui["lbl_desc"].text(tr("请输入城池名称"));
    ui["btn_autoName"].hide();
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_close"].onTap([this] { close(); });
    drawItem(ui["img_changeName"], {kNameCard, kCards}, {.count = false});
  }

 private:
  static constexpr int64_t kCards = 2;

  void open(const Args& given) override {                  // the land, its castle id, the name of today, and who wants to know the new one
    isStatesCapital = Land{given.el(1)}.type() == LandType::STATE_CAPITAL;
    castleId = given.el(2);
    then = given.call(4);
    ui["edit_name"].text(given.el(3).text());
    ui["lbl_count"].text(fmt::format("x{}", getItemNum(kNameCard)));
  }

  void use() {
    const std::string name = ui["edit_name"].text();
    if (mayBeName(name, "请先输入新的名字")) payForName(shown, kCards, WAY_TYPE::CHANGE_CITY_NAME, [this, name](NamePaid by) { rename(name, by); });
  }

  void rename(const std::string& name, NamePaid by) {
    Request request(isStatesCapital ? "changeCenterCapitalName" : "changeCenterCastleName", castleId, name, static_cast<int>(by));
    request.store(bookName(by, kCards)).store([](const Reply&) { World::refresh(); });
    ask(shown, std::move(request), [this](const Reply& reply) {
      then(reply.el(2));
      tell(Tell::Toast, runs("改名成功"));
      close();
    });
  }

  bool isStatesCapital = false;
  Json castleId{};
  std::function<void(const Json&)> then{};
};
const DialogEntry<CityName> city{
    "chg_city_name", {.layout = "ChangeStateName", .sample = {Json::parse(R"({"land_type": 5101, "castle_id": 1250270})"), 1250270, "乾元城"}}};

class GuardName : public Dialog {
 public:
  GuardName() {
    ui["btn_random"].show(!Platform::isFunctionOpen("forceTypeUname")).onTap([this] {
      ask(shown, Request("getRandName").tell(Tell::Silent), [this](const Reply& reply) { ui["edit_name"].text(reply.el(2).text()); });
    });
    fillList(ui["pnl_head"], "npc_head_item", kPortraits, [this](const Widget& cell, int kind) {
      cell["img_head"].picture(fmt::format("hero3/cpt_hero_{}.jpg", kind));
      cell.onTap([this, kind] { portrait.choose(kind); });
    });
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  static constexpr int64_t kCards = 1;
  static constexpr int kPortraits[] = {0, 1};

  void open(const Args& given) override {   // the city's castle id, the name and portrait of today, and who wants to know of a change
    const int64_t held = getItemNum(kNameCard);
    castleId = given.el(1);
    before = given.el(3);
    then = given.call(4);
    portrait.start(Choice::kNone);
    ui["edit_name"].text(given.el(2).text());
    ui["lbl_count"].text(held > 0 ? fmt::format("x{}", held) : "");
  }

  void use() {
    const std::string name = ui["edit_name"].text();
    const Json kind = portrait.chosen() == Choice::kNone ? before : Json(portrait.chosen());
    if (!mayBeName(name, "请先输入新的名字")) return;
    if (!kind) return tell(Tell::Toast, runs("请主公选择一个头像"));
    payForName(shown, kCards, WAY_TYPE::CHANGE_DEFENSE_HERO_NAME, [this, name, kind](NamePaid by) {
      ask(shown, Request("changeCenterCastleHeroName", castleId, name, kind, static_cast<int>(by)).store(bookName(by, kCards)), [this](const Reply&) {
        then({});
        tell(Tell::Toast, runs("改名成功"));
        close();
      });
    });
  }

  Json castleId{}, before{};
  std::function<void(const Json&)> then{};
  Choice portrait{[this](int kind, bool on) { cellAt(ui["pnl_head"], kind + 1)["halo"].show(on); }, [](int) {}};
};
const DialogEntry<GuardName> guard{"chg_city_hero_name", {.layout = "ChangeCityHeroName", .sample = {1250290, "顾长风", 1}}};

}  // namespace
