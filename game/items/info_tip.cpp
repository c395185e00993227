/*
 * Shows small floating tips about items, one at a time, beside the widget that was touched. The
 * public functions turn items into coloured runs, measure them for the height and call open(),
 * which closes the tip before, takes or makes the view for the layout and lets it grow out of the
 * widget. The view, its widget and the callback are shared through the session's state, and
 * leave() clears the latter two. A tip goes through a touch, through closeTip() or with its
 * widget; in the last case the callback is dropped.
 */
#include "game/items/info_tip.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/touch.h"
#include "engine/ui/layout.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/player/chat_look.h"
#include "game/player/lady.h"
#include "game/player/portraits.h"
#include "game/ui/dialog.h"

namespace {

constexpr double kMove = 0.15;
constexpr float kEdge = 10, kText = 240;
constexpr Color kHero{0, 240, 255}, kExtra{179, 79, 221}, kBase{255, 192, 0};

struct State {
  Scope& session;
  std::map<std::string_view, NodePtr> views{};             // by their layouts; made once, shown many times
  NodePtr view{};                                          // the last one that has shown
  Widget beside{};
  Fn gone{};
  // The views outlive each showing, so they are taken off the scene when the session's state ends.
  ~State() {
    for (const auto& [layout, each] : views) each->remove();
  }
};
SessionState<State> my;

Run line(std::string_view text, Color color = Colors::WHITE) { return RTE(text, 24, color); }
const Run kBreak{.text = "\n", .size = 24}, kThin{.text = " \n", .size = 8};

Runs head(const std::string& name, int quality) { return {line(name, QUA_CLR[quality]), kBreak, kThin}; }
Runs lines(const std::vector<std::string>& texts, Color color = Colors::WHITE) {
  Runs all;
  for (const std::string& text : texts) all = all + Runs{line(text, color), kBreak};
  return all;
}
Runs namedHero(const char* text, int hero) { return runs(text, {Colors::WHITE, kHero}, {ConfigData::getHeroName(hero)}, 24); }

// The basic abilities come first in their own colour. Favourite and general are hero numbers, and
// 0 leaves the passage out.
Runs ladyText(const Lady& lady) {
  const int id = lady.id(), quality = lady.quality();
  Runs text = lines(abilityLines(ConfigData::combineForceDef(ConfigData::getFemaleHeroBaseAbility(id, quality))), kBase);
  if (const int hero = lady.favourite()) {
    const auto extra = abilityLines(ConfigData::combineForceDef(ConfigData::getFemaleHeroExtraAbility(id, quality)));
    text = text + namedHero("额外加强：|{1}", hero) + Runs{kBreak, line(tr("加强效果：{1} ", {listText(extra, " ")}), kExtra), kBreak};
  }
  if (const int hero = lady.general()) text = text + namedHero("可寻访国家名将|{1}", hero);
  return text;
}

Runs skinText(const ItemView& skin, int id) {
  Runs text = head(tr("{1}(皮肤)", {skin.name}), skin.quality);
  for (const std::string& each : abilityLines(ConfigData::getSkinAddInfo(id), 100)) text = text + Runs{line(each), kBreak, kThin};
  return text;
}

// For the kinds that stand for a row, the text comes from that row's detail; the other kinds use
// the text of the item. A hero card shows its name alone. The portrait takes the quality of its
// own record for the colour of the heading.
Runs textOf(const Item& item) {
  const ItemView view = getItemInfo(item);
  const Runs name = head(view.name, view.quality);
  switch (item.id) {
    case EQUIPMENT: return name + Runs{line(tr("装备: "))} + lines(ConfigData::getEquipProps(view.detail));
    case HERO_CARD: return name;
    case LADY_CARD: return name + ladyText(Lady{view.detail});
    case HERO_SKIN: return skinText(view, static_cast<int>(item.row()));
    case PORTRAIT: {
      const Json portrait = Uinfo::getPortrait(item.row());
      return head(view.name, portrait["quality"].as<int>()) + Runs{line(portrait["note"].text())};
    }
    case CHAT_BUBBLE: return name + Runs{line(Uinfo::getBubble(item.row())["note"].text())};
    default: return name + Runs{line(view.text)};
  }
}

// Runs of spaces and line breaks are dropped from the back until one has visible text or a node:
// name, "\n", " \n" leaves the name. Otherwise the blank lines would count in the measured height.
Runs trimmed(Runs text) {                                  // without the breaks at its end
  while (!text.empty() && !text.back().node && text.back().text.find_first_not_of(" \n") == std::string::npos) text.pop_back();
  return text;
}

// The callback is moved out and the state cleared before it runs, so it may open another tip
// without that one being wiped afterwards. The view itself stays in views for the next time.
void leave(bool tell) {
  my->view->detach();
  const Fn gone = std::exchange(my->gone, {});
  my->beside = {};
  if (gone && tell) gone();
}

NodePtr make(std::string_view layout) {
  const NodePtr view = layouts::make(layout);
  view->setOrder(ZORDER::DIALOG);
  TouchListener anywhere;
  // Returning false leaves the touch to whatever lies below. The tip fades first, and leave()
  // follows at the end of the fade.
  anywhere.began = [](const Finger&) {
    my->view->run(sequence(fadeOut(kMove), call([] { leave(true); })));
    return false;
  };
  view->listen(std::move(anywhere));
  return view;
}

// Opens to the upper right of the widget's centre, or of another place in it, inside the screen.
Widget open(Size size, const Widget& beside, Fn gone, std::string_view layout = "info_tip", float height = 0.5f) {
  // Has to come first: leave() works on the current view and clears beside and gone, which are set
  // below. The former tip's callback thus runs before the new tip appears.
  InfoTip::closeTip();
  NodePtr& known = my->views[layout];
  if (!known) known = make(layout);
  const NodePtr view = my->view = known, from = beside.node();
  my->beside = beside;
  my->gone = std::move(gone);
  // The listener stays on the widget after its tip has gone, so it acts only while the current tip
  // still belongs to that widget. The weak pointer is tested first, so that my is not read once
  // the view no longer exists. The raw pointer serves for comparison alone.
  from->onLeave([node = from.get(), tip = std::weak_ptr(view)] {
    if (!tip.expired() && my->beside.node().get() == node) leave(false);
  });
  const Size own = from->size(), screen = WIN_SIZE();
  // A height of 0.5 means the middle of the widget, 1 its upper edge.
  const Point centre = from->toWorld({own.width / 2, own.height * height});
  // A reused view may still be fading from the last touch, and the end of that fade would close
  // the new tip. Scale and opacity are set anew for the same reason.
  view->stopActions();
  view->setSize(size);
  view->setPosition(centre);
  view->setScale(0);
  view->setOpacity(255);
  view->run(scaleTo(kMove, {1, 1}));
  // Only the right and upper edges are limited. With a screen 1000 wide and a tip of 270, x is at
  // most 720, so a widget at 900 gets its tip at 720.
  view->run(moveTo(kMove, {std::min(centre.x, screen.width - size.width - kEdge), std::min(centre.y, screen.height - size.height - kEdge)}));
  director().scene()->add(view);
  return Widget(view);
}

const NamedScreen screen{"info_tip", [] {
                           NamedScreen::find("RewardWindow")->show();
                           const NodePtr list = DialogList::shown("RewardWindow")->root()["sl_rewards"].node();
                           InfoTip::showCommonItem({LADY_CARD, 12}, Widget(list->inside().children()[8]));
                         }};

}  // namespace

// The height is the text, the margins and at least one line for the limit, but never below 100: a
// text of 90 gives 90 + 30 + 30 = 150, one of 20 gives 100.
void InfoTip::showTip_RTE(Runs text, const Widget& beside, std::string_view limit, Fn gone) {
  if (!beside) return;
  text = trimmed(std::move(text));
  constexpr float kEdges = 30, kLine = 30;
  const float height = textSize(text, kText).height, below = std::max(kLine, textSize(Runs{RTE(limit, 19)}, kText).height);
  const Widget view = open({270, std::max(100.f, height + kEdges + below)}, beside, std::move(gone));
  // showTip_Img() uses the same view, so its icons must be removed.
  view["img"].clear();
  view["vip_lv_info"].size({kText, below}).text(limit).show(!limit.empty());
  // Without a limit the text sits in the middle; with one it moves to the top and leaves the foot
  // free.
  write(view["info"], text, {.x = 0, .y = limit.empty() ? 0.5f : 1, .shrink = false});
}

void InfoTip::showItem(int item, const Widget& beside, Fn gone) {
  if (ConfigData::find("item", item)) showCommonItem({item, 1}, beside, std::move(gone));
}

// Shows nothing, and does not run gone, when the item is unknown or has no row in the item table.
// Trailing breaks are trimmed before below is added, so the gap between the two is the same for
// each kind.
void InfoTip::showCommonItem(const Item& item, const Widget& beside, Fn gone, const Runs& below) {
  if (!isKnown(item)) return;                              // a newer server may give what this client has never heard of
  const Runs all = below.empty() ? textOf(item) : trimmed(textOf(item)) + Runs{kBreak, kThin} + below;
  if (const Json row = ConfigData::row("item", item.id)) showTip_RTE(all, beside, ItemKind{row}.effect(), std::move(gone));
}

void InfoTip::showRewardWithCount(const Items& items, const Widget& beside, Fn gone) {
  Runs text;
  for (const Item& item : items) {
    const ItemView view = getItemInfo(item);
    text = text + Runs{line(amountText(view.name, numberFormat(view.count)), QUA_CLR[view.quality]), kBreak};
  }
  showTip_RTE(text, beside, "", std::move(gone));
}

// Three icons to a row and room for at least two rows: 7 items need 3 rows and a height of 57 +
// 306 = 363, while 2 items still get 261.
void InfoTip::showTip_Img(const Items& items, const Runs& title, const Widget& beside, Fn gone) {
  if (!beside) return;
  constexpr size_t kColumns = 3, kLeast = 2;
  constexpr float kRow = 102, kTitle = 57;
  const size_t rows = std::max(kLeast, (items.size() + kColumns - 1) / kColumns);
  const Widget view = open({402, kTitle + kRow * static_cast<float>(rows)}, beside, std::move(gone));
  view["vip_lv_info"].hide();
  write(view["info"], title);
  fillItems(view["img"], items, {.count = false, .bright = true, .tip = false, .cell = "tip_item"});
}

// The highest text sets the height for all panels. Three of them take 3 * 240 - 10 = 710 in width,
// one takes 230; further texts are not shown.
void InfoTip2::showTip_RTE(const std::vector<Runs>& texts, const Widget& beside, Fn gone) {
  constexpr size_t kMost = 3;
  constexpr float kWide = 230, kGap = 10, kEdges = 30;
  if (!beside || texts.empty()) return;
  const size_t count = std::min(kMost, texts.size());
  float height = 100;
  for (size_t i = 0; i < count; ++i) height = std::max(height, textSize(texts[i], kWide - kEdges).height + kEdges);
  const Widget view = open({static_cast<float>(count) * (kWide + kGap) - kGap, height}, beside, std::move(gone), "info_tip_2", 1);
  // Runs over all three panels, because the reused view may still show more of them from the last
  // time.
  for (size_t i = 0; i < kMost; ++i) {
    const Widget panel = view[fmt::format("tip_{}", i + 1)].show(i < count);
    if (i < count) write(panel["info"], trimmed(texts[i]));
  }
}

// The view is kept after closing, so its parent tells whether it is on the scene. It may be called
// with no tip open, and gone runs here too.
void InfoTip::closeTip() {
  if (my->view && my->view->parent()) leave(true);
}
