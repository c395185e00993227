// Friends and those who want to be; the player's master, or his apprentices and what they bring him.
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/friends/friends.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/profile.h"
#include "game/ui/choice.h"
#include "game/ui/empty_list.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/pager.h"
#include "game/ui/touch.h"

namespace {

enum Page { Friends, Master, Apprentices, Bound };         // Bound: the master and the apprentices by name

// The bond of master and apprentice, as the server tells it.
struct Bond {
  Json row{};
  int64_t master() const { return row["master_uid"].whole(); }
  bool hasGift() const { return row["status"].whole() == 10; }
  int level() const { return row["bind_ulv_limit"].as<int>(); }              // masters have it, apprentices haven't
  bool mayChoose() const { return master() == 0 && Uinfo::getPlayerLv() < level(); }
};

// What the server hands out page by page, one below the other.
class LongList {
 public:
  LongList(std::function<Request(int page)> itsQuestion, Fn itsDraw) : question(std::move(itsQuestion)), draw(std::move(itsDraw)) {}
  void open(Scope& opening) {
    scope = &opening;
    rows.clear();
    isKnown = false;
  }
  void first() { pages.first(); }
  void next() {                                            // an empty list may have filled since
    if (rows.empty())
      pages.first();
    else
      pages.next();
  }
  std::vector<Json> rows{};
  bool isKnown = false;                                    // else they are none yet

 private:
  void fetch(int page) {
    ask(*scope, question(page).tell(Tell::Toast), [this, page](const Reply& reply) {
      const Json came = reply.el(2);
      if (!pages.arrived(page, static_cast<int>(came.size()))) return;
      if (page == 1) rows.clear();
      isKnown = true;
      for (const Json& row : came) rows.push_back(row);
      draw();
    });
  }
  std::function<Request(int)> question;
  Fn draw;
  Scope* scope = nullptr;
  Pager pages{[this](int page) { fetch(page); }};
};

class ModFriend : public Dialog {
 public:
  ModFriend() {
    for (const auto& tab : kTabs) ui[tab.second].onTap([this, page = tab.first] { tabs.choose(page); });
    constexpr float kAnyPull = 0;
    onPull(ui["list_friend"], {}, [this] { known.next(); }, kAnyPull);
    onPull(ui["list_choose"], {}, [this] { masters.next(); }, kAnyPull);
    ui["btn_add"].onTap([this] { ui["pnl_add"].show(); });
    ui["btn_add_cancel"].onTap([this] { ui["pnl_add"].hide(); });
    ui["btn_add_ok"].onTap([this] {
      friends::invite(shown, ui["edit_name"].text());
      ui["pnl_add"].hide();
    });
    ui["btn_choose_master"].onTap([this] {
      ui["pnl_choose"].show();
      masters.first();
    });
    ui["btn_choose_close"].onTap([this] { ui["pnl_choose"].hide(); });
    ui["btn_gift"].onTap([this] { takeGift(); });
    ui["btn_list"].onTap([this] { tabs.choose(Bound); });
    ui["btn_shop"].onTap([] { openDialog("ScoreShop"); });
  }

 private:
  static constexpr std::pair<Page, const char*> kTabs[] = {{Friends, "btn_friend"}, {Master, "btn_master"}, {Apprentices, "btn_apprentice"}};

  void open(const Args&) override {
    for (const char* window : {"pnl_add", "pnl_choose"}) ui[window].hide();
    known.open(shown);
    masters.open(shown);
    bond = {};
    rewards = {};
    apprentices = {};
    tabs.start(Friends);
    shown.on(EventName::FRIEND_APPLY, [this](const Json&) { known.first(); });
    ask(shown, Request("getAllAct143Info").wait(Wait::Quiet), [this](const Reply& reply) {
      bond = {reply.el(2)};
      refresh();
    });
  }

  void turnTo(int page) {
    if (page == Friends) known.first();
    if (page == Apprentices)
      ask(shown, Request("getAct143Info").tell(Tell::Toast), [this](const Reply& reply) {
        rewards = reply.el(2);
        refresh();
      });
    if (page == Bound)
      ask(shown, Request("getDiscipleInfoByPage", 1).tell(Tell::Toast), [this](const Reply& reply) {
        apprentices = reply.el(2);
        refresh();
      });
    refresh();
  }

  void refresh() override {
    const int page = tabs.chosen();
    const bool choosesMaster = bond.hasGift() || bond.mayChoose();
    ui["btn_master"].show(choosesMaster);
    ui["btn_apprentice"].show(!choosesMaster);
    constexpr std::pair<const char*, Page> kPanels[] = {
        {"pnl_friend", Friends}, {"pnl_master", Master}, {"pnl_apprentice", Apprentices}, {"pnl_master_apprentice", Bound}};
    for (const auto& [panel, of] : kPanels) ui[panel].show(page == of);
    ui["btn_add"].show(page == Friends);
    ui["btn_list"].show(page == Apprentices);
    ui["btn_shop"].show(page == Master || page == Apprentices);
    ui["lbl_title"].text(titleOf(page));
    if (page == Friends) drawFriends();
    if (page == Master) drawMaster();
    if (page == Apprentices) drawRewards();
    if (page == Bound) drawBound();
  }

  std::string titleOf(int page) const {
    switch (page) {
      case Friends: return tr("主公最多加100名好友");
      case Apprentices: return tr("50级开启收徒，主公最多收取30名徒弟");
      case Bound: return tr("当前拥有徒弟数{1}/{2}", {apprentices.size(), bond.row["bind_disciple_limit"].whole()});
      default: return "";
    }
  }

  // ---- Friends

  static void drawPlayer(const Widget& cell, const Json& row) {
    const bool offline = !Profile{row}.online();
    drawProfile(cell, {row}, offline);
    cell["lbl_online"].text(tr(offline ? "离线" : "在线")).color(offline ? LightWindowTxtColor::GRAY : LightWindowTxtColor::GREEN);
  }

  void drawFriends() {
    constexpr int kFriend = 2;                             // all others want to be one
    fillList(ui["list_friend"], "FriendList_item", known.rows, [this](const Widget& cell, const Json& row) {
      const bool isFriend = row["status"].whole() == kFriend;
      const int64_t uid = row["friend_uid"].whole();
      drawPlayer(cell, row);
      for (const char* part : {"lbl_online", "img_more"}) cell[part].show(isFriend);
      cell["img_label"].hide();
      cell["pnl_invite"].show(!isFriend);
      cell["btn_accept"].onTap([this, uid] { answer("acceptFriendInvite", uid); });
      cell["btn_refuse"].onTap([this, uid] { answer("refuseFriendInvite", uid); });
      cell.onTap([this, cell, uid, isFriend] {
        if (isFriend) offer(cell, uid);
      });
    });
    if (!known.isKnown) sayNothing(ui["list_friend"]);
    townBelow(ui, ui["list_friend"]);
  }
  void answer(const char* command, int64_t uid) {
    ask(shown, Request(command, uid).tell(Tell::Toast).ended([this](bool) { known.first(); }));
  }
  void offer(const Widget& cell, int64_t uid) {
    const auto part = [this, uid] { answer("delFriend", uid); };
    if (bond.mayChoose())
      openDialog("FriendDetailTip", cell, uid, [this, uid] { bind(uid); }, part);
    else
      openDialog("FriendDetailTip", cell, uid, Json(), part);
  }

  // ---- Master and apprentice

  void drawMaster() const {
    const bool isBound = bond.hasGift();
    ui["lbl_master_desc"].text(tr(isBound ? "主公，您已成功拜师，赶快领取礼包吧。"
                                          : "主公，50级前可选择一名50级以上好友拜师，拜师后可领取以下礼包哦！50级以后就不能领了。"));
    ui["lbl_master_state"].text(tr(isBound ? "拜师成功" : "请选择一名好友进行拜师"));
    ui["btn_choose_master"].show(!isBound);
    ui["btn_gift"].show(isBound);
    const Items gift = getRewardTable(bond.row["bind_reward"]);
    for (size_t place = 0; place < 4; ++place) {
      const Widget cell = ui[fmt::format("gift_{}", place + 1)];
      cell.show(place < gift.size());
      if (place >= gift.size()) continue;
      drawItem(cell[fmt::format("cell_{}", place + 1)], gift[place]);
      cell[fmt::format("lbl_name_{}", place + 1)].text(getItemInfo(gift[place]).name);
    }
  }

  void drawChoice() {
    std::vector<Json> all = masters.rows;
    std::erase_if(all, [this](const Json& row) { return Profile{row}.level() < bond.level(); });
    fillList(ui["list_choose"], "FriendChooseList_item", all, [this](const Widget& cell, const Json& row) {
      drawProfile(cell, {row});
      cell["btn_bind"].onTap([this, uid = row["friend_uid"].whole()] { bind(uid); });
    });
    if (!masters.isKnown) sayNothing(ui["list_choose"]);
  }
  void bind(int64_t uid) {
    ask(shown, Request("bindMaster", uid).tell(Tell::Toast), [this](const Reply& reply) {
      tell(Tell::Toast, runs("已成功拜师"));
      bond = {reply.el(2)};
      ui["pnl_choose"].hide();
      refresh();
    });
  }
  void takeGift() {
    constexpr int kTaken = 11;
    ask(shown, Request("gainBindMasterReward").tell(Tell::Toast).store(gained(2)), [this](const Reply&) {
      bond.row.set("status", kTaken);
      tabs.start(Apprentices);
    });
  }

  void drawRewards() {
    fillList(ui["list_apprentice"], "ApprenticeList_item", rewards, [this](const Widget& cell, const Json& row) {
      const int64_t taken = row["get_count"].whole(), most = row["max_count"].whole();
      const bool isFull = taken >= most, isReady = !isFull && row["dovalue"].whole() > taken;
      const std::vector<std::string> needed = fields(row["rmode_params"].text(), ',');
      cell["lbl_desc"].text(tr("徒弟等级达到{1}级", {needed.empty() ? "" : needed.front()}));
      cell["lbl_count"].text(fmt::format("{}/{}", taken, most));
      fillItems(cell["pnl_reward"], getRewardTable(row["reward"]));
      cell["btn_get"].show(isReady).onTap([this, id = row["id"]] {
        ask(shown, Request("getAct143Reward", id).tell(Tell::Toast).store(gained(2)), [this](const Reply& reply) {
          rewards = reply.el(3);
          refresh();
        });
      });
      cell["btn_notget"].show(!isReady && !isFull);
      cell["lbl_limit"].show(isFull);
    });
    townBelow(ui, ui["list_apprentice"]);
  }

  void drawBound() {
    std::vector<Json> all;
    if (bond.master()) all.push_back(bond.row["master_uinfo"]);
    for (const Json& row : apprentices) all.push_back(row);
    fillList(ui["list_master_apprentice"], "FriendList_item", all, [](const Widget& cell, const Json& row) {
      const Json apprentice = row["disciple_uid"];
      drawPlayer(cell, row);
      cell["img_label"].picture(apprentice ? "ui_1334/images/img_390.png" : "ui_1334/images/img_389.png").show();
      cell.onTap([cell, uid = apprentice ? apprentice.whole() : Profile{row}.uid()] { openDialog("FriendDetailTip", cell, uid); });
    });
    if (!apprentices) sayNothing(ui["list_master_apprentice"]);
    townBelow(ui, ui["list_master_apprentice"]);
  }

  Bond bond{};
  Json rewards, apprentices;
  LongList known{[](int page) { return Request("getFriendInfoByPage", page); }, [this] { refresh(); }};
  LongList masters{[this](int page) { return Request("getAlreadyFriendInfoByPage", bond.level(), page); }, [this] { drawChoice(); }};
  Choice tabs{[this](int page, bool on) {
                for (const auto& [of, tab] : kTabs)
                  if (of == page || (of == Apprentices && page == Bound)) setTabButtonFontColor(ui[tab], on);
              },
              [this](int page) { turnTo(page); }};
};
const DialogEntry<ModFriend> entry{"ModFriend", {.layout = "ModFriend", .title = "好友", .help = HelpID::FRIEND, .full = true}};

}  // namespace
