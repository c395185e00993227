// Who has been driven to the rim of the world may come back to its middle for nothing, while the server offers it.
#include "game/core/session.h"
#include "game/items/castle_move.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/wild_wins.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"
#include "game/world/world.h"

namespace {

constexpr int64_t kNoOffer = -1;
struct State {
  Scope& session;
  int64_t offer = kNoOffer;                                // 0: it is told of, but he can't go yet
};
SessionState<State> my;

void fetch() {
  ask(my->session, Request("couldReturnToMapMiddle").quiet(), [](const Reply& reply) {
    my->offer = reply.el(2).whole();
    mapSide().redraw();
  });
}

const Loads entry{Loads::WORLD, [] {
                    mapSide().add(my->session, {.place = 25,
                                                .picture = "map/title/title_13.jpg",
                                                .text = [] { return my->offer == kNoOffer ? std::nullopt : std::optional(tr("重返州城")); },
                                                .tap = [] { openDialog("cpt_goto_city_ui"); },
                                                .clears = {1, 5}});   // the bosses of the world, the war for the capital
                    my->session.on({EventName::WORLD_TIP_POS_UPDATE, EventName::PROCESS_ACTIVE}, [](const Json&) { fetch(); });
                    fetch();
                  }};

class ReturnToCentre : public Dialog {
 public:
  ReturnToCentre() {
    ui["pnl_di"].onTap([this] { close(); });
    ui["btn_goto"].onTap([this] { go(); });
  }

 private:
  static constexpr int64_t kBandits = 10;                  // that he must have beaten
  static bool hasBeaten() { return WildWins{Uinfo::getInfoFromLocal(InfoType::WILD_WINS)}.level() >= kBandits; }
  void refresh() override { ui["btn_goto"].grey(!hasBeaten() || my->offer == 0); }
  void go() {
    const auto say = [](const char* text) { tell(Tell::Toast, runs(text, {Colors::GREEN}, {}, 26)); };
    if (!hasBeaten()) return say("打过10级流寇才能传送至州城");
    if (my->offer == 0) return;
    ask(shown, CastleMove::request(CastleMove::ToTheCentre, CastleMove::Held).tell(Tell::Toast), [this](const Reply&) {
      tell(Tell::Toast, runs("迁城成功"));
      close();
    });
  }
};
const DialogEntry<ReturnToCentre> dialog{"cpt_goto_city_ui", {.layout = "cpt_goto_city_free"}};

}  // namespace
