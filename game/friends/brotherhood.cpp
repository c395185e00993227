// Sworn brotherhood. Whoever has the oath item founds one and invites two others, who come by a link in the chat; the server says who is in it.
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/portraits.h"
#include "game/player/profile.h"
#include "game/player/records.h"
#include "game/ui/empty_list.h"
#include "game/ui/managers.h"

namespace {

constexpr int kOath = 15009, kMost = 3, kHostPlace = 3;

Profile self() { return {Uinfo::getInfoFromLocal(InfoType::PLAYER)}; }

class Brotherhood : public Dialog {
 public:
  Brotherhood() {
    for (int place = 1; place <= kMost; ++place)
      placeOf(place).onTap([this, place] {
        if (!at(place) && leads()) openDialog("BeBrother_invite");
      });
    ui["btn_oath"].onTap([this] {
      if (!leads()) return;
      if (members.size() < kMost)
        yesno(shown, {.text = runs("当前只能获得部分奖励，是否继续")}, [this] { swear(); });
      else
        swear();
    });
    ui["btn_close"].onTap([this] { ask(shown, Request("leaveSwearBrotherhood").tell(Tell::Toast).ended([this](bool) { close(); })); });
  }

 private:
  void open(const Args& given) override {                  // with those whom he has joined, else he founds one
    members = gifts = {};
    refresh();
    onDecoded(shown, EventName::BE_BROTHER_PEOPLE_NUM_CHANGED, [this](const Json& now) { change(now); });
    shown.on(EventName::BE_BROTHER_REWARD_PUSH, [this](const Json&) { close(); });   // the host has sworn
    if (given.el(1).size() > 0) return begin(given.el(1));
    ask(shown, Request("heldSwearBrotherhood").tell(Tell::Toast), [this](const Reply&) { begin(Json::array()); });
  }

  void begin(const Json& all) {
    gather(all);
    ask(shown, Request("getItemUseList", kOath).tell(Tell::Toast), [this](const Reply& reply) {
      gifts = reply;
      refresh();
    });
  }

  void gather(Json all) {                                  // he himself is always among them
    if (!rows::find(all, "uid", self().uid())) all.add(self().row);
    members = all;
    refresh();
  }

  void change(const Json& now) {
    Json all = Json::array();
    for (const Json& one : now)
      if (Profile{one}.uid() != 0) all.add(one);
    if (all.size() > 0) return gather(all);
    close();
    tell(Tell::Toast, runs("桃园结义被解散"));
  }

  bool isHost() const { return members && at(kHostPlace).uid() == self().uid(); }
  bool leads() const {                                     // and tells whoever doesn't
    if (!isHost()) tell(Tell::Toast, runs("您不是发起桃园结义的人"));
    return isHost();
  }

  void swear() {
    ask(shown, Request("startSwearBrotherhood").tell(Tell::Toast).store(spent({{kOath, 1}})).store(gained(2, Show::Window)).ended([this](bool) {
      close();
    }));
  }

  Widget placeOf(int place) const { return ui[fmt::format("place_{}", place)]; }
  Profile at(int place) const { return {members.el(place == kHostPlace ? 1 : place + 1)}; }   // the first leads

  void refresh() override {
    for (int place = 1; place <= kMost; ++place) {
      const Widget cell = placeOf(place);
      const Profile who = at(place);
      cell["pnl_empty"].show(!who);
      cell["pnl_player"].show(static_cast<bool>(who));
      cell["img_host"].show(who && place == kHostPlace);
      cell["lbl_name"].text(who ? who.name() : tr("虚位以待"));
      if (who) loadPlayerHead(cell["img_icon"], who.head());
    }
    fillItems(ui["list_reward"], getRewardTable(gifts.el(2)), {.cell = "brother_reward"});
    ui["btn_oath"].grey(!isHost());
    ui["lbl_two"].text(gifts ? tr("2人结义每人均可获得{1}", {getRewardStr(gifts.el(3))}) : "");
    ui["lbl_three"].text(gifts ? tr("3人结义每人均可获得{1}", {getRewardStr(gifts.el(4))}) : "");
  }

  Json members, gifts;                                     // gifts: all, those for two, those for three
};

class Invitation : public Dialog {
 public:
  Invitation() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_invite"].onTap([this] {
      if (chosen.empty()) return tell(Tell::Toast, runs("您还没有选择任何一名玩家"));
      ask(shown, Request("sendSwearBrotherhoodInvite", fmt::format("{}", fmt::join(chosen, ","))).tell(Tell::Toast).ended([this](bool) { close(); }),
          [](const Reply&) { tell(Tell::Toast, runs("邀请已发出")); });
    });
  }

 private:
  void open(const Args&) override {
    all = {};
    chosen.clear();
    refresh();
    ask(shown, Request("getSwearBrotherhoodInviteList").tell(Tell::Toast), [this](const Reply& reply) {
      all = reply.el(2);
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["list_invite"], "be_brother_invite_item", all, [this](const Widget& cell, const Json& row) {
      const bool online = Profile{row}.online(), taken = std::ranges::count(chosen, Profile{row}.uid()) > 0;
      drawProfile(cell, {row}, !online);
      cell["lbl_title"].show().text(tr(online ? "在线" : "离线")).color(online ? LightWindowTxtColor::GREEN : LightWindowTxtColor::GRAY);
      cell["btn_choose"].picture(taken ? "look/tick-on.png" : "look/tick-off.png").grey(!online).onTap([this, row] { choose(row); });
    });
    if (!all) sayNothing(ui["list_invite"]);
    ui["btn_invite"].grey(chosen.empty());
  }

  void choose(const Json& row) {
    const Profile lord{row};
    if (!lord.online()) return tell(Tell::Toast, runs("该玩家不在线，无法邀请"));
    if (std::erase(chosen, lord.uid()) == 0) chosen.push_back(lord.uid());
    drawAgain(ui["list_invite"]);
    ui["btn_invite"].grey(chosen.empty());
  }

  Json all;
  std::vector<int64_t> chosen;
};

const DialogEntry<Brotherhood> brotherhood{"BeBrothers", {.layout = "BeBrothers"}};
const DialogEntry<Invitation> invitation{"BeBrother_invite", {.layout = "BeBrother_invite"}};

}  // namespace
