#include "game/city/resource_field_menu.h"

#include "game/config/level_stages.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"

ResourceFieldMenu::ResourceFieldMenu(Widget buttons) : ui(std::move(buttons)) {
  ui["btn_up"].onTap([this] { up(); });
  ui["btn_delete"].onTap([this] { open("btn_delete", "ResourceTransform"); });
  ui.node()->every(0, [this] {                             // work may have begun there by itself
    if (ui.shown() && shownFor->state() != BuildingState::NORMAL) close();
  });
}

void ResourceFieldMenu::show(const ResourceFieldItem& item, bool highlightUp) {
  constexpr Point kUpBeside{-95, -46}, kChange{95, -46}, kUpAlone{0, -86};
  constexpr int kOwnKind = 4;                              // fields of each area that can't change
  const bool canChange = item.pos() % 100 > kOwnKind && canChangeKinds();
  close();
  shownFor = &item;
  ui.place(item.item().place()).show();
  ui["btn_up"].place(canChange ? kUpBeside : kUpAlone)["lbl_name"].text(ResourceField::getLVStateName(item.level(), item.type()));
  ui["btn_delete"].place(kChange).show(canChange);
  if (highlightUp || isWanted(item.type())) highlight(ui["btn_up"], ButtonEffect::CIRCLE);
}

void ResourceFieldMenu::close() {
  if (!ui.shown()) return;
  ui.hide();
  highlight(ui["btn_up"], ButtonEffect::CIRCLE, false);
}

void ResourceFieldMenu::up() { open("btn_up", "ModUpgrade"); }
void ResourceFieldMenu::open(const char* button, const char* dialog) {
  if (!ui.shown() || !ui[button].shown()) return;
  openDialog(dialog, shownFor->info());
  close();
}
