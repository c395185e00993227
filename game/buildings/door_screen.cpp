/*
 * Draws one cell for each door its subclass lists, where an empty closed text decides between the
 * way in and the tip, and more() comes last so it can add to the finished cell.
 */
#include "game/buildings/door_screen.h"

#include "game/core/texts.h"
#include "game/items/gear.h"
#include "game/ui/lists.h"

DoorScreen::DoorScreen(const char* scene) { ui["scene"].picture(scene); }

void DoorScreen::refresh() {
  fillList(ui["list"], "cabinet_item", doors(), [](const Widget& cell, const Door& door) {
    const bool isOpen = door.closed.empty();
    cell["img"].picture(door.picture);
    shine(cell, door.light);
    cell["lbl_name"].text(tr(door.name));
    cell["lbl_desc"].text(tr(door.text));
    cell["lbl_tip"].text(door.closed).show(!isOpen);
    cell["pnl_act"].show(isOpen);
    cell["btn_enter"].onTap(door.enter);
    if (door.more) door.more(cell);
  });
}
