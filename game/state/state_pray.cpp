// The blessing of the state: once a day it makes each hero on duty stronger.
#include "engine/animation.h"
#include "game/config/abilities.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/state/drapes.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"
#include "game/ui/sound.h"

namespace {

class StatePray : public Dialog {
 public:
  StatePray() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_pray"].onTap([this] { pray(); });
  }

 private:
  void open(const Args&) override {
    // Forgotten at each opening, so the blessing of an earlier day isn't shown while the server is
    // being asked.
    blessing = {};
    renewDaily();
    refresh();
    ask(shown, Request("getStateBless"), [this](const Reply& reply) {
      blessing = reply.el(2);
      refresh();
      if (isBlessed()) smoke();
    });
  }
  // Takes the smoke away, so that it doesn't go on in a closed dialog.
  void closed() override { ui["pnl_anim"].clear(); }

  bool isBlessed() const { return blessing["bless_ts"].whole() > 0; }

  void refresh() override {
    hangDrapes(ui);
    ui["pnl_anim"].show(isBlessed());
    // Until the answer has come there is no blessing to read, and the button stays disabled. It
    // can be pressed only between that answer and the prayer.
    ui["btn_pray"].text(tr(isBlessed() ? "今日已祈福" : "祈 福")).enable(blessing && !isBlessed());
    fillList(ui["list_hero"], "HEROINFO_COMMON_ITEM", HeroOperate::ids(Duty::Army), [this](const Widget& cell, int id) {
      const Hero hero = HeroOperate::getHeroByHid(id);
      // A hero the server gave no gain gets an empty line in place of a description.
      const Json gain = rows::find(blessing["bless_heros"], "hid", id);
      const Widget head = cell["portrait"];
      head["face"].picture(getHeroHeadPath(HeroOperate::getHeroCurSkin(id)));
      drawQuality(head, hero.quality());
      head["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop()));
      cell["name"].text(ConfigData::getHeroName(id));
      cell["lbl_desc"].show(isBlessed()).text(gain ? ConfigData::getAbilityDescByType(gain["abilityid"].as<int>(), gain["add"].real()) : "");
    });
  }

  void pray() {
    // The prayer makes heroes stronger, so their records are fetched again; the session's scope
    // lets that go on if the dialog is closed.
    ask(shown, Request("addStateBless").store([](const Reply&) { refetch(session(), {InfoType::HERO}); }), [this](const Reply&) {
      // Sets the time here without asking again. From then on isBlessed holds, so the refresh that
      // follows disables the button and shows the panel for the smoke.
      blessing.set("bless_ts", getSvcTime());
      refresh();
      smoke();
      SoundPlayer::play(SoundType::PRAY);
    });
  }

  void smoke() {
    // Cleared first, so that there is one smoke at a time. It stands at the middle of the bottom
    // edge: x = 100 in a panel 200 wide.
    const Widget altar = ui["pnl_anim"].clear();
    const AnimationPtr smoke = Animation::of("pray");
    smoke->setPosition({altar.size().width / 2, 0});
    altar.add(smoke);
    smoke->play();
  }

  Json blessing{};                                         // as the server told it at this opening
};
const DialogEntry<StatePray> entry{"StatePray", {.layout = "state_pray"}};

}  // namespace
