// After some victories two heroes wait for an invitation: one of them comes for nothing, the other for gold.
#include "engine/ui/layout.h"
#include "game/campaign/rules.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/heroes/hero_face.h"
#include "game/items/spend.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/ui/managers.h"

namespace {

// Ties a part of the card to the value it shows, so one loop writes and compares them all. A new
// line here needs a part of that name in the layout, with a value and a mark inside.
constexpr std::pair<const char*, int64_t Growth::*> kValues[] = {
    {"all", &Growth::all}, {"atk", &Growth::attack}, {"def", &Growth::defence}, {"blood", &Growth::soldiers}};

// other: with whom he is compared, or 0.
void drawCard(const Widget& card, int hero, int other, bool isBetter) {
  const HeroFace face = faceOfMonster(hero);
  // Without another hero he is compared with himself; the values are then equal and no mark shows.
  const Growth growth = ConfigData::getHeroInitInc(hero), others = other ? ConfigData::getHeroInitInc(other) : growth;
  drawHero(card["head"], face);
  card["name"].text(face.name).color(LightWindowTxtColorByQua[face.quality]);
  card["img_recom"].show(isBetter);
  for (const auto& [part, value] : kValues) {
    card[part]["value"].text(std::to_string(growth.*value));
    // The picture depends on who is ahead: with 80 against 75 this card gets icon_0154 and the
    // other card icon_0260. Equal values show no mark.
    card[part]["mark"]
        .show(growth.*value != others.*value)
        .picture(growth.*value > others.*value ? "ui_hp/icon/icon_0154.png" : "ui_hp/icon/icon_0260.png");
  }
  // Must follow the loop, whose text for "all" it replaces: a base of 60 and a quality of 5 read
  // "60+5", and without quality just "60". The mark still compares the totals.
  card["all"]["value"].text(std::to_string(growth.base) + (growth.quality > 0 ? fmt::format("+{}", growth.quality) : ""));
}

// Both ways of hiring end in employ, and its answer in welcome, which strikes the hero off the
// offer and redraws. The dialog stays open as long as somebody is waiting.
class PveGetHero : public Dialog {
 public:
  PveGetHero() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_employ"].onTap([this] {
      if (offer.isNew())
        employ(Free);
      else
        buy();
    });
  }

 private:
  // The number itself is sent with the request, so these values can't be changed freely.
  enum Way { Free = 1, Paid = 2 };

  void open(const Args& given) override {                  // with the offer, and what follows when somebody has joined
    offer = {given.el(1)};
    joined = given.call(2);
    hasJoined = false;
    refresh();
  }
  // The caller hears of it once, at the end, and also when one hero has joined and the other was
  // left waiting.
  void closed() override {
    if (hasJoined) joined({});
  }

  void refresh() override {
    const std::vector<int> waiting = offer.waiting();
    // Returning here also protects the code below, which reads waiting by index.
    if (waiting.empty()) return close();
    const bool isPair = waiting.size() > 1;
    ui["lbl_desc"].text(isPair ? tr("煮酒会英雄，两位英雄总有一位会青睐于您！") : " ");
    for (size_t place = 0; place < 2; ++place) {
      const Widget card = ui[fmt::format("hero_{}", place + 1)].show(place < waiting.size());
      // In a pair 1 - place is the other one: 1 for place 0 and 0 for place 1. A hero who waits
      // alone gets 0 and so no comparison.
      if (place < waiting.size()) drawCard(card, waiting[place], isPair ? waiting[1 - place] : 0, waiting[place] == offer.row["better_hero"].whole());
    }
    ui["pnl_price"].show(!offer.isNew());
    ui["lbl_price"].text(offer.row["gold"].text());
    ui["btn_employ"].text(tr(offer.isNew() ? "青梅煮酒请英雄" : "好酒续杯取良将"));
    layouts::setStyle(*ui["btn_employ"].node(), offer.isNew() ? "to-green" : "to-purple");
  }

  // join captures nothing and touches no member, so adding the hero to the player's own doesn't
  // depend on the dialog; welcome does, and is left to the callback.
  void employ(Way way) {
    Request request("doEmployMissonHero", offer.mission(), way);
    const auto join = [](const Reply& reply) {
      const Hero hero{reply.el(2)};
      HeroOperate::addNewHero(hero.row);
      tell(Tell::Toast, runs("获得新的武将:|{1}", {Colors::GREEN, Colors::hero(hero.quality())}, {ConfigData::getHeroName(hero.id())}));
    };
    ask(shown, request.pays().store(join).store(spentOf(GOLD, 3)), [this](const Reply& reply) { welcome(Hero{reply.el(2)}); });
  }
  void buy() {
    const int64_t price = offer.row["gold"].whole();
    // front needs somebody waiting, which holds while the dialog is open, as refresh closes it
    // once the list is empty.
    const Deal deal{.cost = gold(price),
                    .question = {.text = runs("确认消耗{1}元宝,立即招募新的武将?", {}, {price}), .yes = "招募"},
                    .source = {.screen = UI_TYPE::MAP_PVE, .way = WAY_TYPE::BUY_HERO_IN_PVE, .more = std::to_string(offer.waiting().front())}};
    spend(shown, deal, [this] { employ(Paid); });
  }

  void welcome(const Hero& hero) {
    // Both steps must come before refresh: it reads the shortened list and may close the dialog,
    // and closed looks at hasJoined to decide whether to tell the caller.
    hasJoined = true;
    offer.join(hero.id());
    refresh();                                             // closes when nobody waits any more
    openDialog("GetNewHero", hero.id());
  }

  HeroOffer offer;
  std::function<void(const Json&)> joined = [](const Json&) {};
  bool hasJoined = false;
};

const Json kSample = Json::map({{"mid", 10}, {"first_hero", "2000027|0"}, {"second_hero", "2000035|0"}, {"better_hero", 2000027}, {"gold", 100}});
const DialogEntry<PveGetHero> entry{"PveGetHero", {.layout = "PveGetHero", .sample = {kSample}}};

}  // namespace
