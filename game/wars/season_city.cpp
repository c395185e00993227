// A city of the imperial season: whose it is, its houses, and how its state builds it up, until it may become the capital.
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/item_flights.h"
#include "game/items/spend.h"
#include "game/player/lord.h"
#include "game/player/player_ids.h"
#include "game/player/refetch.h"
#include "game/state/offices.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/house_cell.h"
#include "game/wars/inner_castle.h"
#include "game/wars/war_group.h"
#include "game/world/land_look.h"
#include "game/world/war_groups.h"
#include "game/world/world.h"

namespace {

// What a capital is built from, by the names of the record.
struct Gift {
  int kind;                                                // as the server counts them
  ItemId item;
  // Keys into the castle's record: price names the reward table of one donation, given and needed
  // the two numbers of the progress bar.
  const char *price, *given, *needed;
};
// The one kind that is not donated: give() opens the building dialog for it instead of sending a
// request.
constexpr int kWork = 1;
constexpr auto kFlag = static_cast<ItemId>(70);
constexpr Gift kGifts[] = {{2, SILVER, "coin_stuff", "capital_exp_coin", "upgrade_coin"},
                           {3, WOOD, "wood_stuff", "capital_exp_wood", "upgrade_wood"},
                           {4, kFlag, "flag_stuff", "capital_exp_flag", "upgrade_flag"},
                           {kWork, LORD_EXP, "normal_stuff", "castle_exp", "upgrade_exp"}};

// The houses, then the places that are free for others.
std::vector<House> placesOf(const InnerCastle& castle) {
  // Free places are numbered on from the count of houses in the same ring: with 2 outer houses and
  // 4 outer places, 3 and 4 are added. This takes the houses to stand on the lowest places. Adding
  // outer places first does not disturb the inner count, as each pass counts its own ring only. An
  // added row holds nothing but its place; draw() tells a free one by type 0.
  std::vector<House> all = castle.houses();
  for (const bool outer : {true, false})
    for (int place = static_cast<int>(std::ranges::count(all, outer, &House::isOuter)) + 1; place <= castle.places(outer); ++place)
      all.push_back({Json::map({{"pos", place}}), outer});
  return all;
}

class CheckNewCstInfo : public Dialog {
 public:
  CheckNewCstInfo() {
    constexpr std::pair<const char*, void (CheckNewCstInfo::*)()> kActs[] = {
        {"btn_rename", &CheckNewCstInfo::rename},       {"btn_appoint", &CheckNewCstInfo::appoint}, {"btn_build", &CheckNewCstInfo::build},
        {"btn_capital", &CheckNewCstInfo::makeCapital}, {"btn_attack", &CheckNewCstInfo::attack},   {"btn_join", &CheckNewCstInfo::join}};
    // The member pointer is copied into the lambda, because the tap comes long after this loop has
    // ended.
    for (const auto& row : kActs) ui[row.first].onTap([this, act = row.second] { (this->*act)(); });
    ui["btn_back"].onTap([this] { showGifts(false); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // as it stands on the map
    land = {given.el(1)};
    // The event is sent for other towns too, so the id is compared before anything is drawn.
    shown.on(EventName::TOWN_CHANGED, [this](const Json& town) {
      if (town.whole() == land.castleId().whole()) refresh();
    });
    shown.on(EventName::ON_MAP_UPDATED, [this](const Json&) { takeNews(); });
    shown.every(kWarNews, [this] { followTown(); });       // others build there, too
    showGifts(false);
    scrollTo(ui["list_building"], 1, 1);
    // Sent last: showGifts() has already drawn what is known of the city, so the dialog isn't
    // blank while the question is under way.
    fetch();
  }

  void takeNews() {                                        // whose it is, or its name
    const Land* const now = World::landAt(land.spot());
    // Nothing is done if the spot has no land now, if it has become another type, or if the row is
    // the same; this event may come often, and a refresh fills both lists again.
    if (!now || now->type() != land.type() || now->row == land.row) return;
    land = *now;
    refresh();
  }

  // Asked once, on opening, and it may show a toast. followTown() asks the same thing quietly,
  // since it repeats by itself.
  void fetch() { ask(shown, Towns::question(land.castleId()).tell(Tell::Toast)); }
  void followTown() { ask(shown, Towns::question(land.castleId()).quiet()); }

  // The flag has to be set before refresh(), which reads it to choose between the two lists and to
  // pick the buttons.
  void showGifts(bool on) {
    showsGifts = on;
    refresh();
  }

  // The castle is built from land afresh each time and kept by no one, so whoever changes land
  // must call this to make it seen. Both lists are filled even though only one is shown.
  void refresh() override {
    const InnerCastle castle{land};
    drawHead(castle);
    drawWork(castle);
    ui["list_building"].show(!showsGifts);
    ui["pnl_donate"].show(showsGifts);
    fillList(ui["list_building"], "CPT_BUILDING_INFO_ITEM", placesOf(castle), [this](const Widget& cell, const House& house) { draw(cell, house); });
    fillList(ui["list_donate"], "CPT_UPGRADE_MAT_ITEM", kGifts, [this](const Widget& cell, const Gift& gift) { draw(cell, gift); });
  }

  void drawHead(const InnerCastle& castle) {
    constexpr const char* kRings[] = {"ui_hp/icon/icon_059.png", "ui_hp/icon/icon_058.png", "ui_hp/icon/icon_057.png"};
    const std::string prefect = castle.record()["prefect_name"].text();
    const int64_t protectedUntil = Land{castle.town}.openFrom();
    drawLand(ui["place"], castle.land);
    ui["img_state"].picture(stateLook(land.state()).town);
    // ring() has to lie within 1 to 3, as it picks from the table without a check.
    ui["img_circle"].picture(kRings[castle.ring() - 1]);
    ui["lbl_title"].text(tr("{1} Lv.{2}", {quoted(CommonUtil::trasnlateSvcStr(land.townName())), castle.level()}));
    ui["lbl_pos"].text(fmt::format("({},{})", land.spot().x, land.spot().y));
    ui["lbl_owner"].text(prefect.empty() ? tr("无") : prefect);
    ui["btn_rename"].show(castle.isOwn());
    ui["btn_appoint"].show(castle.isOwn() && Uinfo::getPchief() == Post::King);
    // Soldiers are shown only if the town is known and both a state and an owner hold it;
    // otherwise the numbers written below stay hidden.
    ui["pnl_soldier"].show(castle.town && land.state() > 0 && land.owner().value_or(0) > 0);
    ui["lbl_soldier"].text(fmt::format("{}/{}", Land{castle.town}.guards(), Land{castle.town}.mostGuards()));
    runDown("pnl_protect", "lbl_protect", "剩余保护时间:{1}", protectedUntil);
  }

  // An end that isn't later than now, 0 included, hides the panel and starts no countdown.
  // Otherwise the countdown hides the panel itself when it runs out, without waiting for another
  // refresh.
  void runDown(const char* panel, const char* label, const char* pattern, int64_t end) {
    const Widget whole = ui[panel].show(end > getSvcTime());
    if (whole.shown()) countdown(shown, ui[label], {.end = end, .style = TimeText::Words, .pattern = runs(pattern)}, [whole] { whole.hide(); });
  }

  void drawWork(const InnerCastle& castle) {
    using enum CastleWork;
    constexpr std::pair<const char*, CastleWork> kButtons[] = {
        {"btn_build", Build}, {"btn_capital", Capital}, {"btn_attack", Attack}, {"btn_join", Join}};
    // One kind of work at most is offered, so at most one of the four buttons shows. While the
    // gifts are open it is None, which matches no button and leaves only the way back.
    const CastleWork work = showsGifts ? None : workAt(castle, StateInfo::getStateCastleId(), getSvcTime());
    for (const auto& [button, does] : kButtons) ui[button].show(work == does);
    ui["btn_back"].show(showsGifts);
    // Any work but Wait passes 0, which makes runDown() hide the panel.
    runDown("pnl_no_attack", "lbl_no_attack", "{1}", work == Wait ? land.protectedUntil() : 0);
  }

  // ---- Houses

  void draw(const Widget& cell, const House& house) {
    constexpr Color kName{182, 154, 128}, kOfCapital{153, 124, 68};
    // Ownership is worked out again here from land, so a city that changes hands loses its buttons
    // at the next refresh.
    const bool isFree = house.type() == 0, isOwn = InnerCastle{land}.isOwn(), isBarracks = house.kind() == House::Kind::Barracks;
    const auto pause = house.pause(getSvcTime());
    // A button shows only in a city of one's own, and while the house pauses it is shown but can't
    // be pressed.
    const auto offer = [&](const char* button, bool isOffered, Fn act) {
      cell[button].show(isOffered && isOwn).enable(!pause).onTap(std::move(act));
    };
    drawHouse(cell, house);
    cell["name"].color(house.rule()["capital"].flag() ? kOfCapital : kName);
    cell["lbl_now"].show(isBarracks).text(fmt::format("({}", countText(house.row["value"].whole())));
    cell["lbl_max"].show(isBarracks).text(fmt::format("/{})", countText(house.rule()["value"].whole())));
    // Wipes the countdown of an earlier draw; without a pause nothing else would write to this
    // label.
    cell["lbl_time"].text("");
    // When the pause ends, the server is asked for the new state, and the refresh brings the
    // buttons back at once, since pause() goes by the clock.
    if (pause)
      countdown(shown, cell["lbl_time"], {.end = pause->end, .style = TimeText::Words, .pattern = runs(pause->text)}, [this] {
        followTown();
        refresh();
      });
    offer("btn_harvest", house.kind() == House::Kind::Harvest, [this, house] { reap(house); });
    offer("btn_soldier", isBarracks, [this, house] { openDialog("GetSoldierFromCpt", land.row, house.row); });
    offer("btn_use", house.kind() == House::Kind::Ritual, [this, house] { use(house); });
    // Offered for each place, free ones too; type 0 changes only the word on the button, from
    // rebuilding to building.
    offer("btn_rebuild", true, [this, house] { openDialog("ChangeCptBuilding", land.castleId(), house.row, house.isOuter ? 1 : 0); });
    cell["btn_rebuild"].text(tr(isFree ? "建造" : "改建"));
    cell.grey(pause.has_value());
    // Only without a pause: for a king this sets grey to false, which must not touch a button in a
    // cell that has just been greyed. For others the button stays open to taps, and use() tells
    // them why it refuses.
    if (!pause) cell["btn_use"].grey(Uinfo::getPchief() != Post::King);
  }

  // The button is there before the harvest is due, so the time is checked at the tap and not when
  // drawing.
  void reap(const House& house) {
    if (house.isDue(getSvcTime()))
      harvest(shown, land.castleId(), house);
    else
      tell(Tell::Window, runs("还未到下次的收获时间"));
  }

  // The post is checked again here, as greying the button does not stop the tap. The nine dragon
  // room is activated at once; any other house that comes here needs a resource first, chosen in a
  // second dialog, whose answer goes into the request as its last argument.
  void use(const House& house) {
    if (Uinfo::getPchief() != Post::King) return tell(Tell::Window, runs("您不是国王，无法启用建筑功能"));
    if (house.type() == CPT_BUILDING_TYPE::NINE_DRAGON_ROOM)
      return activate(Request("activateTripod", land.castleId(), house.place()), "成功激活九龙鼎");
    openDialog("NewCptBuildingChooseRes", OnReply(shown.guard([this, house](const Json& resource) {
                 activate(Request("activateTemple", land.castleId(), house.place(), resource), "成功激活祭天台");
               })));
  }

  void activate(Request request, const char* done) {       // it serves all of the state
    // The second part of the reply holds the houses. The state and the player are fetched again
    // under session() and not shown, so this doesn't depend on the dialog staying open.
    request.store(keepHouses(land.castleId(), 2)).store([](const Reply&) { refetch(session(), {InfoType::STATE, InfoType::PLAYER}); });
    ask(shown, std::move(request), [done](const Reply&) { tell(Tell::Toast, runs(done)); });
  }

  // ---- What it is built from

  void draw(const Widget& cell, const Gift& gift) {
    const Json castle = InnerCastle{land}.record();
    // Full means given >= needed, so a record that names no need counts as full too. The tap keeps
    // the answer of this draw; a refresh replaces it with a new one.
    const int64_t given = castle[gift.given].whole(), needed = castle[gift.needed].whole();
    drawItem(cell, {gift.item, 1}, {.count = false});
    cell["name"].text(gift.kind == kWork ? tr("建设") : getItemInfo({gift.item, 1}).name);
    cell["lbl_exp"].text(fmt::format("{}/{}", countText(given), countText(needed)));
    cell["pb_exp"].percent(percentOf(given, needed));
    cell["btn_give"].grey(given >= needed).onTap([this, gift, isFull = given >= needed] {
      if (isFull)
        tell(Tell::Toast, runs("当前进度已满"));
      else
        give(gift);
    });
  }

  // Work goes to its own dialog. For the rest the price is read from the record at the moment of
  // the tap, and without one nothing is asked or sent.
  void give(const Gift& gift) {
    if (gift.kind == kWork) return openDialog("cpt_city_build", land.castleId());
    const Items price = getRewardTable(InnerCastle{land}.record()[gift.price]);
    if (price.empty()) return;
    const Question question{.text = runs("是否要捐献{1}x{2}", {}, {getItemInfo(price[0]).name, countText(price[0].count)})};
    Request request("buildNewInnerCastle", land.castleId(), gift.kind);
    // The third part of the reply is the castle, the second what was spent; the second is read
    // once more below as the table of items to show.
    request.tell(Tell::Toast).store(keepCastle(land.castleId(), 3)).store(spent(2));
    spend(shown, {.cost = price, .question = question, .shortage = Shortage::Server}, std::move(request),
          [](const Reply& reply) { MessageManager::showItemsGet(getRewardTable(reply.el(2)), -1); });
  }

  // ---- The city as a whole

  void rename() {
    // Any post will do here, while appointing is for the king alone. The button is shown to
    // everyone in the owning state, so those without a post are told so at the tap.
    if (Uinfo::getPchief() == Post::None) return tell(Tell::Toast, runs("只有官员才能修改城名"));
    openDialog("chg_city_name", land.row, land.castleId(), land.name(), OnReply(shown.guard([this](const Json& city) {
                 // Both name fields are overwritten in the row held here, so that the title shows
                 // the new name at once, whichever of the two it reads.
                 for (const char* field : {"castle_name", "castle_name2"}) land.row.set(field, Land{city}.name());
                 refresh();
               })));
  }

  void appoint() { openDialog("delegateSatrap", land.castleId()); }

  void build() {                                           // a finished capital needs no more than soldiers
    const InnerCastle castle{land};
    if (castle.stage() != InnerCastle::Capital) return openDialog("cpt_city_build", land.castleId());
    if (castle.isManned())
      tell(Tell::Toast, runs("兵力已满，暂不能建设"));
    else
      buildUp(shown, land.castleId());
  }

  // Only a plain city can be made a capital, after a question. If it is past that stage, the level
  // decides: from 6 on it is finished, below that the list of gifts opens, which is how a capital
  // grows.
  void makeCapital() {
    constexpr int kFinished = 6;
    const InnerCastle castle{land};
    if (castle.stage() != InnerCastle::City && castle.level() >= kFinished) return tell(Tell::Window, runs("已建立国都"));
    if (castle.stage() != InnerCastle::City) return showGifts(true);
    yesno(shown, {.text = runs("是否要在此建立国都")}, [this] {
      Request request("establishCapital", land.castleId());
      // The flag is ignored, so the dialog closes however the request ended.
      request.tell(Tell::Toast).store(keepCastle(land.castleId(), 2)).ended([this](bool) { close(); });
      request.store([](const Reply&) { refetch(session(), {InfoType::STATE}); });
      ask(shown, std::move(request));
    });
  }

  void attack() {
    close();
    // By now the dialog is closed, so the declaration is given life and not shown.
    WarGroups::declare(life, land.row);
  }
  void join() {
    close();
    openDialog("cst_nw_info", land.row);
  }

  // The row behind everything drawn here: set by open(), replaced by takeNews(), and renamed in
  // place by rename().
  Land land{};
  bool showsGifts = false;
};
const DialogEntry<CheckNewCstInfo> entry{
    "CheckNewCstInfo",
    {.layout = "CheckNewCstInfo",
     .sample = {Json::parse(
         R"({"castle_id": 1250270, "pos_x": 250, "pos_y": 270, "land_type": 5101, "land_lv": 5, "state": 1, "state_owner": 1, "castle_name2": "乾元城",
             "new_inner_castle_lv": {"castle_lv": 5, "capital_lv": 0}})")}}};

}  // namespace
