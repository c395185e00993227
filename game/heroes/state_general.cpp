// The famous generals whom the levels of the state bring: who is free, and the two ways to win him.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/heroes/famous_general.h"
#include "game/heroes/hero_face.h"
#include "game/items/spend.h"
#include "game/platform/user.h"
#include "game/player/female_hero_operate.h"
#include "game/player/lady.h"
#include "game/player/player_events.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

// Joins count and name of each item without a space and puts the joining word between items; a
// single item stands alone.
std::string costText(const Items& cost) {                  // "20玉玺碎片和5将令"
  std::vector<std::string> all;
  for (const Item& item : cost) all.push_back(tr("{1}{2}", {item.count, getItemInfo(item).name}));
  return listText(all, "和");
}

// Gives the first configured lady who is matched with this hero and of whom FemaleHeroOperate has
// a record. An empty row means that no such lady is there, and callers test for that.
Json ladyFor(int hero) {
  for (const Json& row : ConfigData::rows("female_hero"))
    if (const Lady lady{row}; lady.general() == hero && FemaleHeroOperate::getFemaleHeroInfoById(lady.id())) return row;
  return {};
}

// The configuration says which generals stand at which level, the server's entries say what became
// of them. fetch brings the entries and refresh draws both together. A visit and a lady's visit
// both go through win, which fetches again, so nothing here changes an entry by itself.
class StateGeneral : public Dialog {
 public:
  StateGeneral() : opening(life, [this] { fetch(); }) {
    // Drops a level only when it equals the one just before, so the rows must stand in groups by
    // level: 3, 3, 5 gives 3, 5, but 3, 5, 3 would list level 3 twice.
    for (const Json& row : ConfigData::rows("season_state_hero"))
      if (levels.empty() || levels.back() != row["lv"].as<int>()) levels.push_back(row["lv"].as<int>());
  }

 private:
  void open(const Args&) override {
    shown.on(EventName::HERO_CHANGED, [this](const Json& hero) {
      if (rows::find(entries, "hid", hero.whole())) fetch();       // won over meanwhile
    });
    // Draws the configured generals at once, still without entries; the reply to the fetch draws
    // them again.
    refresh();
    fetch();
  }

  // Replaces all entries and the limit for ladies, sets the deadline to the next opening and only
  // then redraws. The deadline calls this again, so the openings follow one another while the
  // dialog lives.
  void fetch() {
    ask(shown, Request("getSeasonStateHerosInfo"), [this](const Reply& reply) {
      entries = reply.el(2);
      mostLadies = reply.el(3)["fhero_max"].whole();
      // The earliest opening still to come, with 0 for none: at time 100, openings at 90, 150 and
      // 120 give 150 first and then 120. Those already past are left out, or the deadline would be
      // due at once again and again.
      int64_t next = 0;
      for (const Json& entry : entries)
        if (const int64_t opens = FamousGeneral{.entry = entry}.opens(); opens > getSvcTime() && (next == 0 || opens < next)) next = opens;
      opening.due(next);
      refresh();
    });
  }

  void refresh() override {
    const auto won = std::ranges::count_if(entries, [](const Json& entry) { return entry["status"].whole() > 0; });
    write(ui["pnl_sum"],
          runs("当前已被招降名将 |{1}|/{2}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN, DarkWindowTxtColor::CUSTOM},
               {won, entries.size()}, 24),
          kCentred);
    fillList(ui["list_general"], "state_general_lv", levels, [this](const Widget& cell, int level) {
      cell["lbl_title"].text(tr("Lv.{1}国家 国家名将", {level}));
      // A level has up to three places; one without a row in the configuration is hidden.
      for (int column = 1; column <= 3; ++column) {
        const Json row = ConfigData::find("season_state_hero", level, column);
        const Widget place = cell[fmt::format("hero_{}", column)].show(static_cast<bool>(row));
        if (row) draw(place, row);
      }
    });
  }

  // Who was won by a lady may stand there twice: that counts.
  FamousGeneral generalOf(int hero) const {
    // Takes the first entry of the hero and lets a later one replace it only if a lady won him, so
    // her entry counts in whichever order the two come. Without any entry the field stays empty,
    // which draw and priceOf read as not yet available.
    FamousGeneral general{.hero = hero, .lady = ladyFor(hero)};
    for (const Json& entry : entries)
      if (Hero{entry}.id() == hero && (!general.entry || FamousGeneral{.entry = entry}.byLady())) general.entry = entry;
    return general;
  }
  bool ladiesFull() const {
    // Counts the entries of all owners, unlike hasMost, which looks at the player's own.
    return mostLadies > 0 && std::ranges::count_if(entries, [](const Json& entry) { return FamousGeneral{.entry = entry}.byLady(); }) >= mostLadies;
  }

  void draw(const Widget& cell, const Json& row) {
    constexpr int kUnknown = 3;
    const int hero = Hero{row}.id();
    const FamousGeneral general = generalOf(hero);
    const int64_t now = getSvcTime();
    // Without an entry there is no quality from the server, so the fixed one gives the colour.
    const int quality = general.entry ? general.entry["qua"].as<int>() : kUnknown;
    const std::string name = ConfigData::getHeroName(hero);
    drawHero(cell["portrait"], {.quality = quality,
                                .troop = Hero{ConfigData::row("hero", hero)}.troop(),
                                .portrait = getHeroHeadPath(Hero{ConfigData::row("hero", hero)}.picture())});
    cell["lbl_name"].text(general.entry ? nameWithLevel({.level = general.entry["hlv"].as<int>(), .name = name}) : name).color(Colors::hero(quality));
    // One answer decides about both buttons, so at most one of them shows. Whether the price can
    // be paid only greys the button.
    const FamousGeneral::Way way = general.way(now, ladiesFull());
    cell["btn_visit"].show(way == FamousGeneral::Way::Visit).grey(!mayVisit(hero)).onTap([this, hero] { visit(hero); });
    cell["btn_female_visit"].show(way == FamousGeneral::Way::Lady).grey(!canPay(priceOfLady(general.lady))).onTap([this, hero] { sendLady(hero); });
    cell["lbl_status"].text(tr(general.state(now, ladiesFull()))).color(general.entry ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::GRAY);
    cell["img_qua_frame"].onTap([this, hero] { look(hero); });
    cell["pnl_time"].show(!general.isOpen(now));
    if (general.isOpen(now)) return void(cell["lbl_time"].text(""));       // ends what ran there
    countdown(shown, cell["lbl_time"], {.end = general.opens(), .style = TimeText::LongClock});
  }

  bool hasMost() const {                                   // won by visits
    // The refusal in visit has this number written into its text, so both must change together.
    constexpr int kMost = 4;
    const auto own = std::ranges::count_if(
        entries, [](const Json& entry) { return entry["owner"].whole() == User::profile().uid() && !FamousGeneral{.entry = entry}.byLady(); });
    return own >= kMost;
  }
  Items priceOf(int hero) const {                          // nothing while the state is too low
    // A missing entry gives an empty price, and visit tells an empty price as the level of the
    // state being too low.
    if (!generalOf(hero).entry) return {};
    for (const Json& row : ConfigData::rows("season_state_hero"))
      if (Hero{row}.id() == hero) return getRewardTable(row["surrend"]);
    return {};
  }

  static Items priceOfLady(const Json& lady) { return getRewardTable(lady["visit_hero_price"]); }
  // An empty price means that there is nothing to buy, not that it is free, so it must fail here
  // before the shortage is looked for.
  static bool canPay(const Items& price) { return !price.empty() && !firstShort(price); }
  bool mayVisit(int hero) const { return !hasMost() && canPay(priceOf(hero)); }

  void visit(int hero) {
    // Checked again although the button was drawn from the same conditions: the detail dialog can
    // call this later, and entries may have changed by then. The limit comes before the price, so
    // a player who has four hears of that first.
    if (hasMost()) return tell(Tell::Window, runs("您拥有的无双名将数量已经达到上限4位，无法继续寻访。"));
    const Items cost = priceOf(hero);
    if (cost.empty()) return tell(Tell::Window, runs("当前国家等级未达到"));
    const Question question{.text = runs("花费{1},将{2}押赴聚贤馆", {}, {costText(cost), ConfigData::getHeroName(hero)}), .yes = "寻访"};
    yesno(shown, question, [this, hero] { win(hero, Request("visitSeasonStateHero", hero).store(spent(2)), "unlock"); });
  }

  void sendLady(int hero) {
    if (ladiesFull())
      return tell(Tell::Window, runs("通过女将寻访得到的名将已到达{1}名上限，研究科技\"逐鹿美人计\"可提升上限数量", {}, {mostLadies}));
    const Items cost = priceOfLady(ladyFor(hero));
    yesno(shown, {.text = runs("消耗{1},使美人计获此名将", {}, {costText(cost)})},
          [this, hero] { win(hero, Request("visitSeasonStateHeroByFemaleHero", hero).store(spent(3)), "female_unlock"); });
  }

  // The speech opens only after the server has agreed, and the entries are then fetched anew
  // rather than patched.
  void win(int hero, const Request& request, const char* speech) {
    ask(shown, request, [this, hero, speech](const Reply&) {
      openDialog("GeneralTalk", speech, Json::map({{"hid", hero}}));
      fetch();
    });
  }

  void look(int hero) {
    ask(shown, Request("getStateHeroDetail", hero), [this, hero](const Reply& reply) {
      const FamousGeneral general = generalOf(hero);
      const Json known = reply.el(2);
      Json record = general.entry;
      // A general without a status in the list gets a record made from the detail reply. A
      // negative status is raised to 0, so -1 counts as 0.
      if (!record["status"]) record = Json::map({{"hid", Hero{known}.id()}, {"status", std::max<int64_t>(0, known["status"].whole())}});
      record.set("hero_info", known);
      // StateHeroDetail closes itself before it calls these, so they act on this dialog again.
      // They hold this, which is why they go through the guard of the scope.
      const auto later = [this](Fn act) { return std::function<void()>(shown.guard(std::function<void()>(std::move(act)))); };
      // StateHeroDetail reads these by position, from el(1) for the record to el(7) for the lady's
      // price, so the order here must match its open.
      openDialog("StateHeroDetail", record, later([this, hero] { visit(hero); }), general.lady, later([this, hero] { sendLady(hero); }), ladiesFull(),
                 mayVisit(hero), canPay(priceOfLady(general.lady)));
    });
  }

  Deadline opening;                                        // of the next general
  std::vector<int> levels;
  Json entries = Json::array();
  int64_t mostLadies = 0;                                  // generals whom ladies may win; 0: any number
};
const DialogEntry<StateGeneral> entry{"StateGeneral", {.layout = "StateGeneral", .title = "国家武将", .help = HelpID::STATE_GENERAL, .full = true}};

}  // namespace
