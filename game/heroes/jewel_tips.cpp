// The tips of jewels: of one that somebody has, and of a kind that could still be had.
#include "game/heroes/jewel_tips.h"

#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/rows.h"
#include "game/net/ask.h"
#include "game/player/share.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

// Lines of one kind stand together, with a gap before the next.
class Text {
 public:
  void add(JewelLine::Kind kind, const std::string& text, Color color) {
    if (!all.empty()) all.push_back(RTE("\n", kSize));
    if (!all.empty() && kind != last) all.push_back(RTE(" \n", kGap));
    all.push_back(RTE(text, kSize, color));
    last = kind;
  }
  void add(JewelLine::Kind kind, const std::string& text) { add(kind, text, JewelLine{kind}.color()); }
  const Runs& runs() const { return all; }

 private:
  static constexpr float kSize = 24, kGap = 10;
  Runs all;
  JewelLine::Kind last{};
};

Runs textOf(const Jewel& jewel, const std::function<bool(const JewelLine&)>& works) {
  if (jewel.type() == Jewel::kMaterial) return materialText();
  Text text;
  for (const JewelLine& line : jewel.lines())
    text.add(line.kind, line.text(), line.kind == JewelLine::Suit && works && !works(line) ? Colors::GRAY : line.color());
  return text.runs();
}

// What jewels of that kind can have.
Runs textOfKind(const Json& kind) {
  constexpr struct {
    int show;
    JewelLine::Kind line;
    const char* text;
  } kCan[] = {{0, JewelLine::Main, "主属性：{1} +{2}"}, {1, JewelLine::Main, "稀有主属性：{1} +{2}"}, {3, JewelLine::Sub, "限定副属性：{1} +{2}"}};
  Text text;
  const Json rows = ConfigData::rows("hero_star_prop_init", Jewel{kind}.make());
  for (const auto& can : kCan)
    for (const Json& row : rows)
      if (const int property = row["prop_id"].as<int>(); row["show"].whole() == can.show)
        text.add(can.line, tr(can.text, {propertyName(property), propertyRange(property, 1)}));
  return text.runs();
}

// What a draw can bring: of that only the suit is known.
Runs textOfPrize(const Json& prize) {
  if (Jewel{prize}.type() == Jewel::kMaterial) return materialText();
  Text text;
  text.add(JewelLine::Main, tr("随机〔main〕"));
  text.add(JewelLine::Sub, tr("随机〔sub〕"));
  const std::vector<int64_t> suit = numbers(prize["suit"].text(), '|');
  const Json rows = suit.empty() ? Json() : ConfigData::rows("hero_star_suit", suit[0]);
  for (const Json& row : rows) {
    const int property = row["prop_id"].as<int>();
    const int64_t least = ConfigData::find("hero_star_prop_ability", property, 1)["value_lower_bound"].whole();
    text.add(JewelLine::Suit, JewelLine{JewelLine::Suit, property, least, row["num"].as<int>()}.text());
  }
  return text.runs();
}

// As high as its lines, and wholly on the screen.
class JewelView : public Dialog {
 protected:
  void draw(const Jewel& jewel, const std::string& title, const Runs& text) const {
    const int quality = std::max(1, jewel.quality());
    ui["lbl_equipName"].text(title).color(Colors::heroStar(quality));
    ui["lbl_equipLevel"].text(tr("Lv{1}", {std::max(1, jewel.level())}));
    ui["img_iconBG"].picture(getHeroStarQua(quality));
    ui["img_icon"].picture(getHeroStarIcon(jewel.make()));
    const float width = ui["pnl_property"].size().width;
    write(ui["pnl_property"].size({width, textSize(text, width).height}), text, {.shrink = false});
  }
  void offerNothing() const {
    for (const char* part : {"btn_down", "btn_up", "btn_lock", "btn_unLock", "btn_strong", "btn_share", "img_equiped"}) ui[part].hide();
  }
};

const Json sample = Json::map({{"hsid", 205}, {"hstype", 2}, {"quality", 5}, {"suit", "20|2"}});

class StarTip : public JewelView {
 public:
  StarTip() {
    for (const char* button : {"btn_up", "btn_down"})
      ui[button].onTap([this] {
        const Fn run = tip.run;
        close();
        if (run) run();
      });
    for (const char* button : {"btn_lock", "btn_unLock"}) ui[button].onTap([this] { turnLock(); });
    ui["btn_share"].onTap([this] { shareItem(life, "shareHeroStarLog", jewel.uid()); });
    ui["btn_strong"].onTap([this] {
      close();
      openDialog("HeroStarMelt", jewel.row, tip.lies == JewelTip::Worn ? "slot" : "bag");
    });
  }
  void show(const Jewel& which, JewelTip how) {
    jewel = which;
    tip = std::move(how);
    refresh();
  }

 private:
  void open(const Args& given) override {                  // from a link or a shop
    shown.on(EventName::JEWEL_CHANGED, [this](const Json& changed) {
      if (Jewel{changed}.uid() == jewel.uid()) show({changed}, tip);
    });
    show({given.el(1)}, {});
  }
  void refresh() override {
    if (!jewel) return;
    const bool acts = tip.act != nullptr, worn = tip.lies == JewelTip::Worn;
    offerNothing();
    ui["btn_up"].show(acts && !worn).text(tr(acts ? tip.act : ""));
    ui["btn_down"].show(acts && worn);
    ui["btn_strong"].show(acts);
    ui["btn_share"].show(acts);
    ui["btn_lock"].show(tip.locks && jewel.locked());
    ui["btn_unLock"].show(tip.locks && !jewel.locked());
    draw(jewel, jewel.title(), textOf(jewel, tip.works));
    if (tip.at)
      standAt(ui, *tip.at);
    else
      standOver(ui, tip.over);
  }
  void closed() override { TipManager.closeDialogByName("HeroStarCompareTip"); }

  void turnLock() {
    const auto book = [which = jewel](const Reply&) {
      Json row = which.row;
      row.set("itemLock", which.locked() ? 0 : 1);
      keepJewel(row);
    };
    ask(life, Request("lockHeroStar", jewel.uid()).store(book));
  }

  Jewel jewel;
  JewelTip tip;
};
const DialogEntry<StarTip> entry{"HeroStarTip", {.layout = "HEROSTARTIP", .host = Host::Tip, .sample = {sample}}};

class WornTip : public JewelView {
 public:
  void show(const Jewel& jewel, const std::function<bool(const JewelLine&)>& works) const {
    offerNothing();
    ui["img_equiped"].show();
    draw(jewel, jewel.title(), textOf(jewel, works));
    standAt(ui, {496, WIN_SIZE().height - 734});
  }
};
const DialogEntry<WornTip> worn{"HeroStarCompareTip", {.layout = "HEROSTARTIP", .host = Host::Tip}};

// Of a kind of jewels, over the cell that shows it.
struct KindText {
  Runs (*of)(const Json& kind);
};
class KindTip : public JewelView {
 public:
  explicit KindTip(const KindText& text) : text(text) {}

 private:
  void open(const Args& given) override {
    const Json kind = given.el(1), name = kind["suitName"];
    offerNothing();
    draw({kind}, name ? name.text() : Jewel{kind}.name(), text.of(kind));
    standOver(ui, given.widget(2));
  }
  const KindText& text;
};
constexpr KindText kCatalogue{textOfKind}, kPrize{textOfPrize};
const DialogEntry<KindTip> kinds[] = {{"HeroStarKindTip", {.layout = "HEROSTARTIP", .host = Host::Tip, .sample = {sample}}, kCatalogue},
                                      {"HeroStarTip_Activity", {.layout = "HEROSTARTIP", .host = Host::Tip, .sample = {sample}}, kPrize}};

}  // namespace

Runs materialText() { return runs("无属性，被融合时为主将星提供1500经验", {kWhite}, {}, 24); }

void showJewel(Scope& owner, const Jewel& jewel, JewelTip how) {
  if (how.run) how.run = owner.guard(how.run);
  if (auto* const tip = entry.open()) tip->show(jewel, std::move(how));
}

void showWornBeside(const Jewel& jewel, std::function<bool(const JewelLine&)> works) {
  if (auto* const tip = worn.open()) tip->show(jewel, works);
}
