// The wars of states over one town of the map.
#include "game/net/ask.h"
#include "game/ui/dialog.h"
#include "game/wars/war_group.h"

namespace {

class TownWars : public Dialog {
 public:
  TownWars() {
    for (const char* const way : {"shade", "btn_close"}) ui[way].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the land
    town = {given.el(1)};
    wars.clear();
    refresh();
    shown.every(kWarNews, [this] { fetch(question().quiet()); });
    fetch(question().failed([this] { close(); }));
  }

  Request question() const { return Request("getGroupInfoDetailByPos", town.castleId()); }
  void fetch(const Request& request) {
    ask(shown, request, [this](const Reply& reply) {
      wars.clear();
      for (const Json& row : reply.el(2)) wars.push_back(readWarGroup(row));
      if (!wars.empty()) return refresh();
      close();
      tell(Tell::Toast, runs("战斗已经结束"));
    });
  }

  void refresh() override {
    constexpr size_t kPlaces = 3;
    ui["frame"].show(!wars.empty());
    for (size_t place = 0; place < kPlaces; ++place) {
      const Widget cell = ui[fmt::format("nw_{}", place + 1)].show(place < wars.size());
      if (place < wars.size()) draw(cell, wars[place]);
    }
  }

  void draw(const Widget& cell, WarGroup war) {
    war.target = town;
    drawWar(shown, cell, war, WarList::OfTown, shown.guard([this] { close(); }));
  }

  Land town{};
  std::vector<WarGroup> wars{};
};
const DialogEntry<TownWars> entry{
    "cst_nw_info",
    {.layout = "cst_nw_info",
     .sample = {Json::parse(
         R"({"castle_id": 1230250, "pos_x": 230, "pos_y": 250, "land_type": 1101, "land_lv": 5, "state": 2, "castle_name2": "坎利城"})")}}};

}  // namespace
