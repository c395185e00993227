// The map of the world: the land, what stands on it, and the player's ways around it.
#include "game/config/spot.h"
#include "game/net/ask.h"
#include "game/player/uinfo.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"
#include "game/ui/side_column.h"
#include "game/world/ground.h"
#include "game/world/view.h"
#include "game/world/world.h"

namespace {

std::vector<WorldPart::Make>& parts() {
  static std::vector<WorldPart::Make> all;
  return all;
}

class WorldScreen : public Dialog {
 public:
  WorldScreen() {
    goHome();
    ui["btn_collections"]["btn"].onTap([this] { goHome(); });
    ui["btn_search"]["btn"].onTap([] { openDialog("MapSearch"); });
    ui["btn_auto_atk"]["btn"].onTap([] { openDialog("AutoBattleWild"); });
    mapSide().stand(life, ui["side"]);
    drawState();
    listenToTheHunt();
    for (const WorldPart::Make& make : parts()) Errors::guarded("MapModNext", [&] { make(ui, life); }, Errors::Harm::Slight);
  }
  Point centre() const { return view.centre(); }

 private:
  void goHome() {
    const Spot home = Spot::of(Uinfo::getCastleId());
    view.jump({static_cast<float>(home.x), static_cast<float>(home.y)});
  }
  void moved() {
    ground.show(view.centre());
    EventCenter::dispatchEvent(EventName::MAP_MOVED);
  }

  void drawState() {                                       // whom he serves; in a season its name under his flag
    const StateLook state = stateLook(Uinfo::getUState());
    const Season season = currentSeason();
    ui["lbl_top_btn_name"].text(season.on ? BattleSeasonOperate::getSeasonName(season.number) : state.name);
    if (season.on) ui["img_season_flag"].picture(state.flag);
  }

  void listenToTheHunt() {
    constexpr int kLevel = 120;
    const auto showButton = [this](const Json& = {}) { ui["btn_auto_atk"].show(Uinfo::getPlayerLv() >= kLevel); };
    showButton();
    life.on(EventName::PLAYER_LV_UP, showButton);
    life.on(EventName::AUTO_ATK_WILD, [this](const Json& hunt) {
      ui["btn_auto_atk"]["lbl_name"].text(hunt["isInAtk"].flag() ? tr("剿寇中") : tr("剿寇"));
      redPoint(ui["btn_auto_atk"]["btn"], hunt["hasAward"].flag() ? kCall : 0);
    });
    ask(life, Request("getAutoBattleWild").wait(Wait::Quiet).tell(Tell::Silent), [](const Reply& reply) {
      const Json hunt = reply.el(2);
      EventCenter::dispatchEvent(EventName::AUTO_ATK_WILD,
                                 Json::map({{"hasAward", !hunt["award"].text().empty()}, {"isInAtk", hunt["open"].whole() == 1}}));
    });
  }

  Ground ground{ui["tmap_bg"], ui["castle"]};
  WorldView view{ui["background"], ui["touch"], {.moved = [this] { moved(); }, .touched = [] {}, .tapped = [](Point) {}}};
};

const DialogEntry<WorldScreen> entry{"MapModNext", {.layout = "MapModNext", .host = Host::Main}};
const WorldScreen* made() { return static_cast<const WorldScreen*>(hostOf(Host::Main).getDialogByName("MapModNext")); }   // shown or not

}  // namespace

WorldPart::WorldPart(Make make) { parts().push_back(std::move(make)); }

Point World::centre() {
  const WorldScreen* const screen = made();
  return screen ? screen->centre() : Point{};
}
