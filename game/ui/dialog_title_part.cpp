#include "game/ui/dialog_title_part.h"

#include "engine/control.h"
#include "engine/ui/layout.h"
#include "game/ui/managers.h"

namespace {

DialogTitlePart::GoldBadge& goldBadge() {
  static DialogTitlePart::GoldBadge badge;                 // set before main() starts
  return badge;
}

bool isCaption(const Node& part) {
  return std::ranges::any_of(std::array{"lbl", "Label", "txt"}, [&](const char* sign) { return part.name().find(sign) != std::string::npos; });
}

}  // namespace

void DialogTitlePart::setGoldBadge(GoldBadge badge) { goldBadge() = std::move(badge); }

DialogTitlePart::DialogTitlePart(Scope& life, const Widget& dialog, std::string_view title, int help, Fn close) {
  const NodePtr frame = layouts::make("DialogTitlePart");
  frame->setOrder(10);
  frame->setSlot({.x = Side::Fill, .y = Side::Fill, .apart = true});
  dialog.add(frame);
  ui = Widget(frame);
  setTitle(title);
  ui["btn_close"].onTap(std::move(close));
  setHelp(help);
  if (goldBadge()) goldBadge()(life, ui["vip_part"]);
  if (dialog.has("pnl_btns")) takeButtons(dialog["pnl_btns"]);
}

void DialogTitlePart::setTitle(std::string_view title) const {
  constexpr size_t kTwoSigns = 6;                          // Chinese ones, which stand apart
  const bool isPair = title.size() == kTwoSigns && static_cast<unsigned char>(title.front()) >= 0xe3;
  const Widget label = ui["lbl_title_com"];
  layouts::setStyle(*label.node(), isPair ? "title-pair" : "title");
  label.text(title);
}

void DialogTitlePart::setHelp(int page) const {
  const bool ofActivity = page > 8000 && page <= 8999;
  ui["btn_help"].show(page != 0).onTap([page, ofActivity] { openDialog(ofActivity ? "ModHelpAct" : "ModHelp", page); });
}

// Up to four round buttons have their places, by their number; their names stand below them.
void DialogTitlePart::takeButtons(const Widget& panel) const {
  static const std::vector<float> kPlaces[] = {{}, {592}, {148, 592}, {98, 198, 592}, {98, 198, 542, 642}};
  constexpr float kSide = 90, kHeight = 65;
  const auto row = panel.node();
  row->setSlot({});
  row->setPosition({0, 4});
  row->setSize({750, 80});
  if (const auto control = panel.as<Control>()) control->setTouchable(false);
  ui["img_bottom_com"].show().add(row);
  const std::vector<NodePtr> buttons = row->children();
  if (buttons.size() >= std::size(kPlaces)) return;
  for (size_t i = 0; i < buttons.size(); ++i) {
    Node& button = *buttons[i];
    button.setSlot({.apart = true});
    button.setAnchor({0.5f, 0.5f});
    button.setSize({kSide, kSide});
    button.setPosition({kPlaces[buttons.size()][i], kHeight});
    for (const NodePtr& part : button.children()) {
      if (!isCaption(*part)) continue;
      layouts::setStyle(*part, "under");
      part->setSlot({.apart = true});
      part->setPosition({kSide / 2, -5});
    }
  }
}

Widget DialogTitlePart::addBottomIcon(std::string_view picture, std::string_view text, float x, Fn act) const {
  const NodePtr cell = layouts::make("state_btn_2");
  const Widget icon(cell);
  icon["btn_icon"].picture(picture).onTap(std::move(act));
  icon["name"].text(text);
  cell->setSlot({.x = Side::Middle, .y = Side::Bottom, .margin = {.left = x, .bottom = 5}, .apart = true});
  ui["img_bottom_com"].show().add(cell);
  return icon;
}
