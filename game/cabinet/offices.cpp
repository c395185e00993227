// The cabinet: its offices, what each still needs, and the way in.
#include "game/cabinet/cabinet.h"
#include "game/city/building_guides.h"
#include "game/config/ids.h"
#include "game/core/texts.h"
#include "game/player/hero.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"

namespace {

// The treasury and the guards open the same screen, and "heroes" tells it which of them is meant.
// Free marks an office whose screen is opened without a duty.
struct Room {
  Cabinet::Office office;
  const char *title, *text, *picture, *screen;
  Duty heroes = Duty::Free;                                // who serve there
};
constexpr Room kRooms[] = {
    {Cabinet::Treasury, "财赋署", "财赋署可指定在野武将专门负责占领世界上的采集点", "img_0193", "CabinetHeroModNext", Duty::Resource},
    {Cabinet::Guards, "御林卫", "御林卫可指定在野武将专门负责守卫城池", "img_0191", "CabinetHeroModNext", Duty::Wall},
    {Cabinet::Counsellor, "天策府", "天策府可让出征部队享有高级点兵术效果", "img_0194", "Counsellor"},
    {Cabinet::Books, "兵书阁", "兵书阁可以让武将装备兵书", "img_0195", "BookClub"},
    {Cabinet::DrillGround, "校场", "校场可以让武将升级更快", "img_0196", "DrillGround"}};

constexpr int kGuide = 2, kToBooks = 10;                   // the step of that guide that leads to the hall of books

std::vector<Room> roomsOf(const Cabinet& cabinet) {        // the hall of books moves up once it is open
  std::vector<Room> rooms(std::begin(kRooms), std::end(kRooms));
  // The indices rely on the order of kRooms: 2 is the Counsellor and 3 the Books. Moving or
  // inserting a row there means changing them here.
  if (cabinet.isOpen(Cabinet::Books)) std::swap(rooms[2], rooms[3]);
  return rooms;
}

class CabinetOffices : public Dialog {
 public:
  CabinetOffices() { ui["scene"].picture("scene/cabinet.png"); }

 private:
  void open(const Args&) override {
    refreshOn({EventName::INFO_CHANGED, EventName::HERO_CHANGED});
    refresh();
    // The guide waits for the opening levels to be fetched, because teach() asks whether the hall
    // of books is open; it runs whatever result is reported.
    refetch(shown, {InfoType::CABINET_OPEN_LV}, [this](bool) { teach(); });
  }

  void refresh() override {
    const Cabinet cabinet = Cabinet::now();
    title({cabinet.level});
    // Until the cabinet's data is known the list stays empty, so no office appears locked by
    // mistake.
    fillList(ui["list"], "office_item", cabinet.isTold() ? roomsOf(cabinet) : std::vector<Room>(),
             [cabinet](const Widget& cell, const Room& room) { draw(cell, room, cabinet); });
  }

  static void draw(const Widget& cell, const Room& room, const Cabinet& cabinet) {
    constexpr Color kDim{96, 96, 96};
    const bool isOpen = cabinet.isOpen(room.office);
    cell["img_bg"].picture(fmt::format("ui_hp/images/{}.jpg", room.picture)).color(isOpen ? kWhite : kDim);
    cell["lbl_name"].text(tr(room.title));
    cell["lbl_desc"].text(tr(room.text)).show(isOpen);
    cell["lbl_tip"].text(tr("需要内阁{1}级,主公{2}级", {Cabinet::levelFor(room.office), cabinet.lordFor(room.office)})).show(!isOpen);
    cell["btn_enter"].show(isOpen);
    cell["lock"].show(!isOpen);
    redPoint(cell, cabinet.calls(room.office) ? kCall : 0);
    // The hall of books counts as news from its opening until the guide step is recorded; a hand
    // points at its button meanwhile, and a later redraw takes it away.
    const bool isNews = room.office == Cabinet::Books && isOpen && !wasLed(kGuide, kToBooks);
    if (isNews)
      showGuideHand(cell["btn_enter"], Hand::Down, true);
    else
      removeGuideHand(cell["btn_enter"]);
    // A closed office gets an empty handler. An open one keeps its own copy of the room, as the
    // list from roomsOf() is a temporary.
    cell.onTap(isOpen ? [room, isNews] { enter(room, isNews); } : Fn());
  }

  static void enter(const Room& room, bool isNews) {
    // Recorded before the screen opens, so the hand and the guide do not come back once the player
    // has gone in.
    if (isNews) keepLed(kGuide, kToBooks);
    if (room.heroes != Duty::Free)
      openDialog(room.screen, room.heroes);
    else
      openDialog(room.screen);
  }

  // Ends the building's guide first, then starts the one for the hall of books if that is open and
  // its step not yet recorded. The step is passed as the text "2,10".
  void teach() const {
    endGuide(BuildingType::COUNSELLOR);
    if (Cabinet::now().isOpen(Cabinet::Books) && !wasLed(kGuide, kToBooks))
      openDialog("NewFocusGuide", 2, "", fmt::format("{},{}", kGuide, kToBooks));
  }
};
const DialogEntry<CabinetOffices> entry{"Cabinet", {.layout = "Cabinet", .title = "内阁{1}级", .help = HelpID::COUNSELLOR, .full = true}};

}  // namespace
