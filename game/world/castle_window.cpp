// The window around a chosen land: whose it is, and in a circle of buttons what can be done there.
#include "engine/action.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/heroes/attack.h"
#include "game/net/ask.h"
#include "game/player/boss_unrest.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/world/areas.h"
#include "game/world/capital.h"
#include "game/world/castle_buttons.h"
#include "game/world/land_look.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/relocation.h"
#include "game/world/summons.h"
#include "game/world/territory.h"
#include "game/world/treasure_dig.h"
#include "game/world/war_groups.h"
#include "game/world/world.h"

namespace {

using namespace LandType;

constexpr Color kNobody{213, 99, 242}, kTown{255, 204, 0}, kOther{151, 255, 156};

bool isCapital(const Land& land) { return land.type() == CAPITAL || land.type() == NEW_CAPITAL; }
// Needs both a state and an owner other than 0; showDetail() then opens a different dialog.
bool hasRooms(const Land& land) { return land.type() == NEW_FAMOUS && land.state() != 0 && land.owner().value_or(0) != 0; }

// What it is, and whose.
struct Caption {
  std::string kind{}, owner{};
  Color ownerColor = kWhite;
};

// An empty answer means that no boss is to be named: no capital, no unrest, or another step of it.
std::string bossOf(const Land& land) {                     // who has the capital in his hands, in an unrest
  if (!isCapital(land) || !Uinfo::checkBossUnrestInfo()) return "";
  const int step = Uinfo::getBossUnrestStep();
  return step == TyrantStep::Vanguard ? tr("董卓军前锋吕布") : step == TyrantStep::Master ? tr("董卓") : "";
}

// The first rule that fits wins. A capital in an unrest shows its bare level, as its owner's line
// names the boss; at level 0 it keeps its title even then, because that rule comes earlier.
std::string kindOf(const Land& land) {
  const int type = land.type(), level = land.level();
  if (type == PLAIN || type == TRAITORS) return ConfigData::getWildName(type);
  if (type == OPEN) return tr("势力〔land〕");
  if (level == 0 && (isCapital(land) || type == FAMOUS)) return titleOf(land);
  if (isCapital(land)) return Uinfo::checkBossUnrestInfo() ? tr("Lv.{1}", {level}) : titleOf(land);
  return tr("Lv.{1} {2}", {level, quoted(CommonUtil::trasnlateSvcStr(land.townName()))});
}

// Starts from the land's name and lets later rules override it, so their order is their rank:
// state, gatherer, boss, and last the holder of a field in the season.
Caption captionOf(const Land& land) {
  Caption caption{.kind = kindOf(land), .owner = CommonUtil::trasnlateSvcStr(land.name())};
  // Sets the colour too. The next three rules change only the text and leave it.
  if (caption.owner.empty()) caption = {caption.kind, tr("群雄势力"), kNobody};
  // The town's name already stands in the kind, so the owner's line gives the state instead.
  const bool isNamedTwice = land.kind().group == LandKind::Group::Town && land.name() == land.townName();
  if (land.type() == TOWN || isNamedTwice) caption.owner = stateLook(land.state()).name;
  if (land.isGathered()) caption.owner = land.gatherer();
  if (const std::string boss = bossOf(land); !boss.empty()) caption.owner = boss;
  // Open land counts even without an owner, and then goes by state 0; a field with resources
  // counts only in the centre and once somebody holds it.
  const bool isField = land.type() == OPEN || (land.kind().group == LandKind::Group::Resource && land.spot().isCentral() && land.owner());
  if (BattleSeasonOperate::isImperialCity() && isField) caption = {caption.kind, tr("{1}势力", {stateLook(land.owner().value_or(0)).name}), kNobody};
  return caption;
}

// Where the buttons stand, from the middle, by how many there are.
const std::vector<Point>& placesOf(size_t many) {
  static const std::vector<Point> kPlaces[] = {{},
                                               {{0, -100}},
                                               {{-97, -60}, {97, -60}},
                                               {{-117, -30}, {117, -30}, {0, -100}},
                                               {{-117, -30}, {117, -30}, {40, -95}, {-40, -95}},
                                               {{-154, -25}, {154, -25}, {0, -100}, {85, -85}, {-85, -85}}};
  // The entry for n buttons has n places. The last is for five, so seven buttons also get five
  // places.
  return kPlaces[std::min(many, std::size(kPlaces) - 1)];
}

// Shows one land until it is closed, following the news of the map. Every drawing goes through
// refresh(), which reads land and the player's state anew; the buttons' acts read land at the
// moment of the tap.
class CastleWindow : public Dialog {
 public:
  CastleWindow() {
    // Each name that castleButtons() can give needs a row here, or its button would show and do
    // nothing.
    constexpr std::pair<const char*, void (CastleWindow::*)()> kActs[] = {{"btn_detail", &CastleWindow::showDetail},
                                                                          {"btn_city_war", &CastleWindow::showCityWar},
                                                                          {"btn_set_ally_def", &CastleWindow::showHelpers},
                                                                          {"btn_clt", &CastleWindow::gather},
                                                                          {"btn_attack", &CastleWindow::attackCamp},
                                                                          {"btn_warpto", &CastleWindow::moveHere},
                                                                          {"btn_dig", &CastleWindow::dig},
                                                                          {"btn_occupy", &CastleWindow::occupy},
                                                                          {"btn_go_back", &CastleWindow::giveUp},
                                                                          {"btn_ground_battle", &CastleWindow::showLandWar},
                                                                          {"btn_get_res", &CastleWindow::collect},
                                                                          {"btn_asb_create", &CastleWindow::declareWar},
                                                                          {"btn_asb_jion", &CastleWindow::showStateWar},
                                                                          {"btn_gocity", &CastleWindow::enterCity},
                                                                          {"btn_set_citySkin", &CastleWindow::decorate},
                                                                          {"btn_crsd", &CastleWindow::callFriends}};
    // The method is copied into the handler, because the table is gone when the constructor ends.
    for (const auto& row : kActs) ui[row.first].onTap([this, act = row.second] { (this->*act)(); });
  }

 private:
  // Takes the land's record and its point on the map as a pair. keep() has to come before
  // refresh(), which draws from land.
  void open(const Args& given) override {
    keep({given.el(1)});
    hangOnMap({static_cast<float>(given.el(2).el(1).real()), static_cast<float>(given.el(2).el(2).real())});
    refresh();
    // Bound to shown, so the news matters only as long as the window is up.
    shown.on(EventName::ON_MAP_UPDATED, [this](const Json&) { takeNews(); });
  }

  void takeNews() {                                        // what stands there may have changed meanwhile
    const Land* const now = World::landAt(land.spot());
    // Compares with known and not with land.row, which keep() fills in: a field with resources
    // would otherwise look changed at every update. If the land is gone or has become another
    // type, the window stays as it is.
    if (!now || now->type() != land.type() || now->row == known) return;
    keep(*now);
    if (land.kind().isCity()) overlays::showInfo(land.castleId(), false);          // drawn anew, they would lie under it
    refresh();
  }

  // The additions go into land.row for the window's own use, while known takes the record from the
  // argument.
  void keep(const Land& now) {
    land = now;
    known = now.row;
    // Gives the field a name from the configuration, for the captions and for the dialogs that get
    // this row.
    if (land.kind().group == LandKind::Group::Resource) land.row.set("castle_name2", ConfigData::getWildName(land.type()));
    // landWar() hands on "state_owner", and 0 says plainly that nobody holds the land.
    if (land.type() == OPEN && !land.owner()) land.row.set("state_owner", 0);
  }

  void hangOnMap(Point middle) const {                     // it moves with it, below all bars and dialogs
    // On any other screen there is no map to hang on, and the window keeps its place among the
    // dialogs.
    if (GameUI::getCurUIName() != "MapModNext") return;
    const NodePtr window = ui.node();
    window->setPosition(kPlane.toScreen(middle));
    World::plane()["touch_widget"].add(window);
  }

  void refresh() override {
    drawPanels();
    drawButtons(castleButtons(land, askerOf(land)));
  }

  // His own castle, an empty plain and everything else have a panel each, and at most one shows. A
  // mystery place in the season shows none, only its buttons.
  void drawPanels() const {
    const Spot spot = Spot::of(land.castleId());
    const std::string place = tr("[{1}.{2}]", {spot.x, spot.y});
    const bool isOwn = spot == Spot::of(Uinfo::getCastleId()), isEmpty = land.type() == PLAIN,
               isPlace = land.kind().group == LandKind::Group::Mystery;
    ui["pnl_myCst"].show(isOwn);
    ui["pnl_empty"].show(isEmpty && !isOwn);
    ui["pnl_info"].show(!isOwn && !isEmpty && !(isPlace && BattleSeasonOperate::isImperialCity()));
    for (const char* part : {"my_pos", "ept_pos", "lbl_pos"}) ui[part].text(place);
    // In the season a field flies the flag of the state that holds it, while cities keep to their
    // own state. The test includes owner(), so the value read below is there.
    const bool isHeld = BattleSeasonOperate::isImperialCity() && land.owner() && !land.kind().isCity();
    const std::string flag = stateLook(isHeld ? *land.owner() : land.state()).flag;
    ui["my_state"].picture(flag);
    // Without a state in the record and without a holder there is no flag to show.
    ui["img_state"].show(land.row["state"] || isHeld).picture(flag);
    const Caption caption = captionOf(land);
    ui["lbl_type"].text(caption.kind).color(land.kind().group == LandKind::Group::Town ? kTown : kOther);
    ui["lbl_info"].text(caption.owner).color(caption.ownerColor);
  }

  // Hides every child that is not in the set and lets the others fly out from the middle. With
  // three buttons, the first in the layout goes to (-117, -30), the second to (117, -30), the
  // third to (0, -100).
  void drawButtons(const std::set<std::string_view>& buttons) const {    // in the order of the layout
    constexpr double kSeconds = 0.2;
    const std::vector<Point>& places = placesOf(buttons.size());
    const Size size = ui["background"].size();
    const Point middle{size.width / 2, size.height / 2};
    size_t next = 0;
    // Runs over a copy of the list, so that changes to the children cannot disturb the loop.
    for (const NodePtr& button : std::vector(ui["background"].node()->children())) {
      button->setVisible(buttons.contains(button->name()));
      // Buttons beyond the last place are visible but stay where they stood.
      if (!button->visible() || next == places.size()) continue;
      // A refresh can come while the buttons still fly; the old movement would pull against the
      // new one.
      button->stopActions();
      button->setOpacity(0);
      button->setPosition(middle);
      button->run(together(fadeIn(kSeconds), moveTo(kSeconds, middle + places[next++])));
    }
  }

  // However the window closes, the map must drop its choice, or the land would still count as
  // chosen.
  void closed() override { World::forgetChoice(); }
  bool escape() override {                                 // as a touch beside it
    close();
    return true;
  }

  // ---- What the buttons do. Most close the window, and what they ask outlives it.

  template <class... A> void leaveTo(std::string_view dialog, A&&... arguments) {
    close();
    openDialog(dialog, std::forward<A>(arguments)...);
  }

  // The order of the tests matters: the capital in an unrest goes first, then cities with rooms,
  // then all that is no capital. What remains is the capital in ordinary times.
  void showDetail() {
    const Widget look = overlays::find("look", land.castleId());
    if (isCapital(land) && Uinfo::checkBossUnrestInfo()) return leaveTo("CheckCapitalInfo", land.row);
    if (hasRooms(land)) return leaveTo("CheckNewCstInfo", land.row, look);
    if (!isCapital(land)) return leaveTo("CheckCstInfo", land.row, look);
    close();
    Capital::openDetail(land);
  }
  void showCityWar() { leaveTo("cst_cw_info", land.row, BATTLE_TYPE::CITY_WAR); }
  void showHelpers() { leaveTo("ShowCityAllyDef", land.row); }
  void gather() { leaveTo("ModAtkRes", Json::array({land.row})); }
  void attackCamp() { leaveTo("SetAtkInfo", "pvp", Json::array({land.row})); }
  void showStateWar() { leaveTo("cst_nw_info", land.row); }
  void collect() { leaveTo("MysPlace", land.row); }
  void showLandWar() { leaveTo("cst_cw_info", landWar(), BATTLE_TYPE::AREA_WAR, 1); }
  // This and the next leave the window open.
  void decorate() { openDialog("setCitySkin"); }
  void callFriends() { startSummons(life); }

  // The position is worked out from the castle's id, the other fields are copied as they are.
  // occupy() adds a mark of its own to the result.
  Json landWar() const {                                   // what its dialog wants to know of the field
    const Spot spot = Spot::of(land.castleId());
    Json field = Json::map({{"pos_x", spot.x}, {"pos_y", spot.y}});
    for (const char* name : {"castle_id", "state_owner", "land_type", "land_lv"}) field.set(name, land.row[name]);
    return field;
  }

  // Three ways out: an explanation if the land is out of reach, the dialog of the war if his state
  // already attacks there, or else the choice of an attack.
  void occupy() {
    const Spot spot = Spot::of(land.castleId());
    // The rule of the borders holds only for land that is not under attack; a war already begun
    // lets him through.
    if (!Territory::mayOccupy(spot) && !land.isAttacked()) {
      close();
      return explainBorders();
    }
    Json war = landWar();
    war.set("is_occupy", true);
    if (land.isAttackedBy(Uinfo::getUState())) return leaveTo("cst_cw_info", war, BATTLE_TYPE::AREA_WAR);
    close();
    attack({.kind = AttackKind::LandWar, .land = land.row});
  }

  // Both forms hang on life or on nothing, as occupy() has closed the window by then.
  void explainBorders() {                                  // at length only once
    Memo explained{"occupy", Keep::Role};
    if (explained.flag()) return tell(Tell::Toast, runs("只能占领与本国领地相邻的土地"));
    // Marked before he answers, so the long form does not come again even if he leaves it
    // unconfirmed. Confirming it makes the land he may take flash.
    explained.set();
    yesno(life, {.text = runs("每个国家只能占领与本国领地相邻的土地，可以占领的土地将会闪烁。"), .no = nullptr}, Territory::flash);
  }

  // The window stays until the request ends, well or badly, and only a reply that succeeds
  // refreshes the map. The id is copied when he taps, so news that arrives during the question
  // cannot change which land is given up.
  void giveUp() {
    yesno(life, {.text = runs("是否要放弃该土地的占有权")}, [this, castle = land.castleId()] {
      Request request("returnArea", castle);
      request.wait(Wait::Box).tell(Tell::Toast);
      ask(life, request.ended([this](bool) { close(); }), [](const Reply&) { World::refresh(); });
    });
  }

  void dig() {
    // Hands over the closing, so digAt() decides when the window goes.
    digAt(life, land.castleId(), [this] { close(); });
  }

  void declareWar() {
    constexpr int64_t kWay = 1800;                         // seconds, until his army stands before the capital
    // With the step begun at 10000 and the clock at 11000, 800 seconds are left and he reads 800 /
    // 60 = 13 minutes. Under a minute it still says 1. At 0 or below the war can be declared.
    const int64_t left = Uinfo::getBossUnrestStepTime() + kWay - getSvcTime();
    close();
    if (isCapital(land) && Uinfo::checkBossUnrestInfo() && Uinfo::getBossUnrestStep() == TyrantStep::Master && left > 0)
      return tell(Tell::Toast, runs("敌军还有{1}分钟到达战场", {}, {std::max<int64_t>(1, left / 60)}));
    WarGroups::declare(life, land.row);
  }

  // One hero on an errand is enough to forbid the move, and the window then stays open. The target
  // is read before closing, and the rest is left to chooseRelocation().
  void moveHere() {
    const auto isAway = [](const Json& hero) { return Hero{hero}.errand() > 0; };
    if (std::ranges::any_of(Uinfo::getInfoFromLocal(InfoType::HERO), isAway)) return tell(Tell::Window, runs("当前有武将出征中，无法迁城。"));
    const Spot to = Spot::of(land.castleId());
    close();
    chooseRelocation(life, to);
  }

  void enterCity() { GameUI::fadeTo("City"); }

  // The record with the additions of keep(), from which all drawing and all acts are fed.
  Land land;
  Json known{};                                            // its record, as it came
};

const Json kSample = Json::map({{"pos_x", 262},
                                {"pos_y", 264},
                                {"castle_id", 1262264},
                                {"land_type", CASTLE},
                                {"land_lv", 27},
                                {"state", 1},
                                {"castle_name", "关山月"},
                                {"castle_name2", "主城"}});
// The two values stand for what open() expects, in its order: the land's record, then its point on
// the map.
const DialogEntry<CastleWindow> entry{"CastleInfoWindow", {.layout = "CastleInfoWindow", .sample = {kSample, Json::array({262, 264})}}};

}  // namespace
