// The court of an independent state: its king appoints who serves beside him.
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/item_lock.h"
#include "game/net/pushes.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/state/dismissal.h"
#include "game/state/king_guide.h"
#include "game/state/offices.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/menu.h"

namespace {

class Court : public Dialog {
 public:
  Court() {
    ui["btn_generals"].onTap([] { openDialog("state_chief_fnc"); });
  }

 private:
  void open(const Args&) override {
    ui["king"].picture(fmt::format("court/king-{}.png", stateLook(Uinfo::getUState()).animation));
    refreshOn({EventName::NEW_CAPITAL_ELECTION_VOTE});
    refresh();
    fetch();
    shown.on(EventName::KING_GUIDE_HAND, [this](const Json& step) { showHand(step.as<int>()); });
    if (StateInfo::getGuideStep() >= KingStep::General) guideKing();
  }

  void showHand(int step) {                                // of the guide of a new king
    if (step == KingStep::General) setGuideWithSpecificClick(cellAt(ui["sl_general"], 1));
    if (step == KingStep::Privileges) setGuideWithSpecificClick(ui["btn_generals"]);
  }

  void fetch() {
    ask(shown, Request("getChiefInfo").wait(Wait::Quiet).failed([this] { close(); }), [this](const Reply& reply) {
      officials = reply.el(2);
      rows::sort(officials, {{"uchief", Up}, {"upower", Down}});
      refresh();
    });
  }

  void refresh() override {
    drawTerm();
    for (const Post::Id office : {Post::King, Post::Chancellor, Post::Strategist})
      drawPlace(ui[fmt::format("Image_important{}", static_cast<int>(office))], rows::find(officials, "uchief", office), office);
    std::vector<Json> generals;
    for (const Json& one : officials)
      if (Profile{one}.post() == Post::General) generals.push_back(one);
    generals.resize(std::max<size_t>(generals.size(), kGenerals));
    fillGrid(ui["sl_general"], "official", generals, [this](const Widget& cell, const Json& one) { drawPlace(cell, one, Post::General); });
  }

  bool isKing() const { return Profile{rows::find(officials, "uchief", Post::King)}.uid() == User::profile().uid(); }

  void drawPlace(const Widget& place, const Json& official, Post::Id office) {
    const Profile who{official};
    place["head"].show(static_cast<bool>(who));
    if (who) loadPlayerHead(place["face"], who.head());
    place["img_lock"].show(!who && isKing());
    place["lbl_lv"].show(static_cast<bool>(who)).text(fmt::format("Lv.{}", who.level()));
    place["lbl_name"].text(who ? who.name() : tr("空缺"));
    place["lbl_login"].text(who ? timeText(official["last_login"].whole(), TimeText::Ago) : "");
    place.onTap([this, place, who, office] {
      if (who)
        meet(who, place);
      else
        appoint(office);
    });
  }

  void appoint(Post::Id office) {
    if (office == Post::King || !isKing()) return;
    const Fn then = shown.guard([this, office] {
      fetch();
      if (office == Post::General) guideKing(KingStep::Privileges);
    });
    openDialog("appointment_general", then, office);
  }

  // Everybody may look at an official, the king does more with his own.
  void meet(const Profile& who, const Widget& place) {
    if (!isKing()) return openDialog("other_player_info", who.uid());
    if (who.post() == Post::King) return;
    openMenu(shown, place, {.lines = {tr("查看信息"), tr("罢免官职"), tr("禅让王位")}, .take = [this, who](int line) {
                              if (line == 1) openDialog("other_player_info", who.uid());
                              if (line == 2) dismiss(shown, who, [this] { fetch(); });
                              if (line == 3) abdicate(who);
                            }});
  }

  void abdicate(const Profile& heir) {
    const auto request = [heir](const std::string& password) {
      return Request("abdicate", heir.uid(), password).store([heir](const Reply&) {
        tell(Tell::Window, runs("禅让成功，王位已由玩家{1}继承", {}, {heir.name()}));
        refetch(session(), {InfoType::PLAYER, InfoType::STATE});
      });
    };
    unlocked(shown, true, request, [this](const Reply&) { fetch(); });
  }

  void drawTerm() {
    const int64_t end = StateInfo::getNextVoteTs();
    const bool ends = end > 0 && StateInfo::isRevoteIndependent();
    const Runs pattern = runs("国王换任倒计时：|{1}", {DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GREEN});
    ui["pnl_next_vote"].show(ends);
    if (ends) countdown(shown, ui["pnl_next_vote"], {.end = end, .style = TimeText::Words, .pattern = pattern, .stand = kCentred});
  }

  Json officials = Json::array();
};
const DialogEntry<Court> entry{"state_mbr_next_new", {.layout = "state_mbr_next_new", .title = "国家官员", .help = HelpID::STATE_CHIEF}};

}  // namespace
