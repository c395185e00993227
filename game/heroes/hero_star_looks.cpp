// What the stars of a hero give him together, and the stars of a hero whom another player has shared.
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/jewel_cell.h"
#include "game/heroes/jewel_tips.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

std::vector<JewelLine> linesOf(const Json& grooves, JewelLine::Kind kind) {
  std::vector<JewelLine> all;
  for (const Json& groove : grooves)
    for (const JewelLine& line : Groove{groove}.jewel().lines())
      if (line.kind == kind) all.push_back(line);
  return all;
}

// Lines that raise the same value become one, in the place of the first.
std::vector<JewelLine> addedUp(const std::vector<JewelLine>& lines) {
  const auto raises = [](const JewelLine& line) { return line.row["ability"].el(1)["ability_id"].whole(); };
  std::vector<JewelLine> all;
  for (const JewelLine& line : lines) {
    const auto same = std::ranges::find(all, raises(line), raises);
    if (same == all.end())
      all.push_back(line);
    else
      same->amount = plus(same->amount, line.amount);
  }
  return all;
}

// Each suit once, with the lines of the first jewel of it that helps its wearer, else of the first.
std::vector<Jewel> suitsOf(const Json& grooves, const Hero& wearer) {
  const auto helps = [&](const Jewel& jewel) {
    return std::ranges::any_of(jewel.lines(), [&](const JewelLine& line) { return line.kind == JewelLine::Suit && works(line, wearer, grooves); });
  };
  std::vector<Jewel> all;
  for (const Json& groove : grooves) {
    const Jewel jewel = Groove{groove}.jewel();
    if (!jewel.suit()) continue;
    const auto same = std::ranges::find(all, jewel.suit(), &Jewel::suit);
    if (same == all.end())
      all.push_back(jewel);
    else if (!helps(*same) && helps(jewel))
      *same = jewel;
  }
  return all;
}

struct Row {
  std::string name{}, value{};                             // without a value it names what follows
  Color color = DarkWindowTxtColor::CUSTOM_YELLOW;
  const char* cell = "star_sum_line";
};
Row title(const char* text) { return {.name = tr(text), .cell = "star_sum_title"}; }

std::vector<Row> sumOf(const Json& grooves, const Hero& wearer) {
  std::vector<Row> rows;
  const auto add = [&rows](const JewelLine& line, Color color) { rows.push_back({line.name(), "+" + line.value(), color}); };
  for (const auto& [kind, text] : {std::pair(JewelLine::Main, "主属性"), std::pair(JewelLine::Sub, "副属性")}) {
    rows.push_back(title(text));
    for (const JewelLine& line : addedUp(linesOf(grooves, kind))) add(line, line.color());
  }
  rows.push_back(title("套装属性"));
  for (const Jewel& jewel : suitsOf(grooves, wearer)) {
    rows.push_back({.name = tr("{1}套装", {suitName(jewel.suit())})});
    for (const JewelLine& line : jewel.lines())
      if (line.kind == JewelLine::Suit) add(line, works(line, wearer, grooves) ? line.color() : Colors::GRAY);
  }
  return rows;
}

const Json sampleHero = Json::map({{"h_id", 2000304}, {"h_military", 2}, {"h_qua", 6}, {"index", "2000304"}});
const Json sampleGrooves = Json::parse(R"([
  {"unlock": 1, "uhsid": 1, "hero_star": {"uhsid": 1, "hsid": 205, "hstype": 2, "quality": 5, "lv": 9, "main_prop": [{"prop_id": 2, "ability": [{"ability_id": 20, "value": 187}]}],
    "sub_prop": [{"prop_id": 6, "ability": [{"ability_id": 60, "value": 237}]}],
    "suit_prop": [{"suit_id": 21, "prop_id": 6, "ability": [{"ability_id": 60, "value": 40, "self_soldier": 2}]}]}},
  {"unlock": 1, "uhsid": 0}, {"unlock": 0, "uhsid": 0}])");

class HeroStarProperty : public Dialog {
 public:
  HeroStarProperty() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    const auto cell = [](const Row& row) { return row.cell; };
    fillList(ui["sum"], cell, sumOf(given.el(1), {given.el(2)}), [](const Widget& line, const Row& row) {
      if (line.has("lbl_heading")) return void(line["lbl_heading"].text(row.name));
      line["name"].text(row.name).color(row.color);
      line["value"].text(row.value).color(row.color);
    });
  }
};
const DialogEntry<HeroStarProperty> property{"HeroStarProperty", {.layout = "HeroStarProperty", .sample = {sampleGrooves, sampleHero}}};

class HeroStarShare : public Dialog {
 public:
  HeroStarShare() {
    for (int place = 1; place <= 6; ++place) ui["board"][fmt::format("groove_{}", place)].onTap([this, place] { choose(place); });
    ui["btn_property"].onTap([this] { openDialog("HeroStarProperty", grooves, hero.row); });
    ui["beside"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    hero = {given.el(1)};
    grooves = given.el(2);
    HeroFace face = faceOf(hero);
    face.portrait = getHeroHeadPath(lookOfShared(hero));
    drawHero(ui["board"]["hero"], face);
    ui["board"]["name"].text(face.name);
    drawGrooves(ui["board"], grooves, 0);
  }
  void choose(int place) {
    const Jewel jewel = Groove{grooves.el(place)}.jewel();
    drawGrooves(ui["board"], grooves, jewel ? place : 0);
    if (jewel) showJewel(shown, jewel);
  }

  Hero hero;
  Json grooves;
};
const DialogEntry<HeroStarShare> share{"HeroStarShare", {.layout = "HeroStarShare", .sample = {sampleHero, sampleGrooves}}};

}  // namespace
