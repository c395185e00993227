// The cities of the player's state: whose they are, how well they are guarded, and what he can do for them.
#include "game/core/rows.h"
#include "game/items/remedy.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/empty_list.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/world/city_care.h"
#include "game/world/land_detail.h"
#include "game/world/land_look.h"
#include "game/world/land_question.h"
#include "game/world/world.h"

namespace {

// The city as the map would have it, until the map has told.
Land landOf(const Json& city) {
  const Spot spot = Spot::of(Land{city}.castleId());
  Json row = city;
  for (const auto& [field, value] : {std::pair<const char*, Json>{"pos_x", spot.x},
                                     {"pos_y", spot.y},
                                     {"state", Uinfo::getUState()},
                                     {"state_owner", Uinfo::getUState()},
                                     {"new_inner_castle_lv", Json::map({{"castle_lv", city["castle_lv"]}})}})
    row.set(field, value);
  return {row};
}

void drawCity(const Widget& place, const Land& land) {
  constexpr Size kRoom{270, 175};
  const NodePtr look = landLook(land);
  const bool isSmall = lookSide(land) == 1;                // in the frame of the large ones, and behind the number of its soldiers
  const float fits = land.side() == 3 ? 0.75f : isSmall ? 1.6f : 1;        // the moat of the capital reaches beyond its frame
  look->setScale(fits * std::min({1.f, kRoom.width / std::max(1.f, look->size().width), kRoom.height / std::max(1.f, look->size().height)}));
  look->setPosition({0, isSmall ? 28.f : 0.f});
  place.clear().add(look);
}

std::string ownerOf(const Json& city) {
  return isLord(Profile{city}.uid()) ? Profile{city}.name() : stateLook(static_cast<int>(Profile{city}.uid())).name;
}

class StateCity : public Dialog {
  void open(const Args&) override {
    cities = {};
    lands.clear();
    refresh();
    load();
  }

  void load() {
    ask(shown, Request("getAllCityInfo").wait(Wait::Quiet), [this](const Reply& reply) {
      cities = reply.el(2);
      refresh();
      std::vector<Spot> fields;
      for (const Json& city : cities) fields.push_back(Spot::of(Land{city}.castleId()));
      askLands(shown, {.fields = fields, .isQuiet = true}, [this](const std::vector<Land>& found) {
        lands = found;
        refresh();
      });
    });
  }

  void refresh() override {
    ui["img_flag"].picture(stateLook(Uinfo::getUState()).big);
    fillList(ui["list_city"], "state_city_item", cities, [this](const Widget& cell, const Json& city) { draw(cell, city); });
    if (!cities) sayNothing(ui["list_city"]);
    townBelow(ui, ui["list_city"]);
  }

  void draw(const Widget& cell, const Json& city) {
    const auto known = std::ranges::find(lands, Land{city}.castleId(), &Land::castleId);
    const bool isKnown = known != lands.end();
    const Land land = isKnown ? *known : landOf(city);
    const bool isCapital = land.type() == LandType::CAPITAL || land.type() == LandType::NEW_CAPITAL;
    const std::string name = isCapital ? tr("洛阳") : isKnown ? CommonUtil::trasnlateSvcStr(land.townName()) : "";
    drawCity(cell["place"], land);
    cell["lbl_name"].text(tr("Lv{1}.{2}", {land.level(), quoted(name)})).show(isKnown);
    cell["lbl_owner"].text(tr("所属：{1}", {quoted(ownerOf(city))}));
    cell["lbl_pos"].text(tr("[{1}.{2}]", {land.spot().x, land.spot().y}));
    cell["btn_pos"].onTap([spot = land.spot()] { World::visit(spot); });
    drawCare(cell, city, name);
  }

  // In an imperial season the towns of the centre need no lord, and are built up by other means.
  void drawCare(const Widget& cell, const Json& city, const std::string& known) {
    const std::string name = known.empty() ? tr("本城") : known;
    const Land land{city};
    const bool inSeason = BattleSeasonOperate::isImperialCity();
    const int64_t type = land.type(), now = land.guards(), all = land.mostGuards();
    const bool isSeasons = inSeason && (type == LandType::NEW_FAMOUS || type == LandType::NEW_CAPITAL);
    const bool isRebuilt = isSeasons || city["rebuild"].whole() != 0;
    cell["lbl_soldier"].show(isRebuilt).text(tr("城防兵力：{1}/{2}", {now, all}));
    const auto offer = [&cell](const char* button, bool isOffered, Fn act) { cell[button].show(isOffered).onTap(std::move(act)); };
    const Fn again = [this] { load(); };
    offer("btn_build", land.castleId() == StateInfo::getStateCastleId(), [land] { World::visit(Spot::of(land.castleId())); });
    offer("btn_rebuild", !isRebuilt && !inSeason, [this, city, name, again] {
      openDialog("RebuildCity", city, name, Fn(shown.guard(again)), Json(), UI_TYPE::STATE_CITY, WAY_TYPE::BE_HOST);
    });
    offer("btn_repair", isRebuilt && !isSeasons && now < all, [this, city, name, again] { repairCity(shown, city, name, again); });
    offer("btn_giveup", isRebuilt && isHimself(Profile{city}.uid()), [this, city, known, again] { leaveCity(shown, city, known, again); });
  }

  Json cities{};
  std::vector<Land> lands{};                               // what the map says of them
};
const DialogEntry<StateCity> entry{"StateCity", {.layout = "state_city", .title = "国家城池", .help = HelpID::STATE_CITY, .full = true}};

}  // namespace
