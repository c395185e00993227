// Which house is to stand in a place of a city.
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/player/player_ids.h"
#include "game/player/refetch.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/house_cell.h"

namespace {

// Type 0 has to be tested first, because kind() has no value of its own for a free place and would
// sort it among real houses.
const char* questionFor(const House& now) {                // what is lost with the house that stands there
  if (now.type() == 0) return "主公确定要建造{1}吗";
  if (now.kind() == House::Kind::Harvest) return "主公确定要改建成{1}吗,改建会导致不能收获";
  if (now.kind() == House::Kind::Barracks) return "主公确定要改建成{1}吗,改建会导致存取的兵力数为0";
  return "主公确定要改建成{1}吗";
}

// A tap on btn_build leads through choose() and its question to build(), which sends the request.
// The place and the side of the city come from now throughout; the chosen house gives just its
// type.
class HouseChoice : public Dialog {
 public:
  HouseChoice() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the city, the house that is there or a free place, 1 among the outer ones
    castleId = given.el(1);
    now = {given.el(2), given.el(3).flag()};
    std::vector<House> all;
    // Level 1 stands for the whole type, so a type with several levels is offered once. The houses
    // made here have no pos, which is why build() takes the place from now.
    for (const Json& rule : ConfigData::rows("new_inner_castle_extra_building"))
      if (rule["lv"].whole() == 1 && rule["type"].flag() == now.isOuter)
        all.push_back({Json::map({{"building_type", rule["building_type"]}, {"building_lv", 1}}), now.isOuter});
    fillList(ui["list_building"], "CHANGE_BUILDING_ITEM", all, [this](const Widget& cell, const House& house) {
      drawHouse(cell, house);
      // The house is captured by value, since the vector it comes from ends with open(), long
      // before a tap.
      cell["btn_build"].grey(house.type() == now.type()).onTap([this, house] { choose(house); });
    });
    scrollTo(ui["list_building"], 1, static_cast<int>(all.size()));
  }

  void choose(const House& house) {
    // The same comparison that greys the button; here it answers with a toast before a question is
    // put.
    if (house.type() == now.type()) return tell(Tell::Toast, runs("同种建筑类型无法改建"));
    yesno(shown, {.text = runs(questionFor(now), {}, {trDb(house.rule()["name"])})}, [this, house] { build(house); });
  }

  void build(const House& house) {
    Request request("setNewInnerCastleExtraBuilding", castleId, now.isOuter ? 1 : 0, now.place(), house.type());
    // Element 2 of the reply replaces the city's stored houses as a whole. The flag given to
    // ended() is ignored, so the dialog closes whatever it says.
    request.tell(Tell::Toast).store(keepHouses(castleId, 2)).ended([this](bool) { close(); });
    // A ritual house also has the STATE information fetched again, which the reply's houses don't
    // bring up to date.
    if (house.kind() == House::Kind::Ritual) request.store([](const Reply&) { refetch(session(), {InfoType::STATE}); });
    ask(shown, std::move(request));
  }

  Json castleId{};
  House now{};
};
const DialogEntry<HouseChoice> entry{
    "ChangeCptBuilding",
    {.layout = "ChangeCptBuilding", .sample = {1250270, Json::parse(R"({"pos": 1, "building_type": 10001, "building_lv": 5})"), 1}}};

}  // namespace
