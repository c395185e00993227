// Hiring somebody for a building: who serves there, and who would.
#include "engine/ui/layout.h"
#include "game/buildings/talents.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/items/spend.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/dialog.h"

namespace {

struct Words {
  const char *head = "", *tip = "";
};
// Read by kind, from 1 to 4; the empty first entry serves a kind that has no words.
constexpr Words kWords[] = {{"", ""},
                            {"雇佣铁匠可免费加速一次装备打造，铁匠效果时间累加", "雇佣新铁匠后，老铁匠剩余持续时间会叠加到新铁匠上"},
                            {"雇佣研究员可免费加速一次科技研究，效果持续3天", "研究员招募后持续时间3天"},
                            {"雇佣内政官可以增加资源产量，效果持续3天", "内政官招募后持续时间3天"},
                            {"雇佣铁匠可免费加速一次装备重铸，铁匠效果时间累加", "雇佣新铁匠后，老铁匠剩余持续时间会叠加到新铁匠上"}};

// Shows who serves in one building and who can be hired, and does the hiring. open() takes over
// the hires and the offer, refresh() makes a row for each, and a tap goes through hire() for price
// and questions to send(). After a success it passes the reply to its opener and closes, so it
// doesn't update its own hires.
class EmployTalent : public Dialog {
 private:
  void open(const Args& given) override {                  // [hires, offer] as its building has told, and whom to tell of a success
    hires = readHires(given.el(1).el(1));
    offer = given.el(1).el(2);
    kind = HireOffer{offer}.kind();
    hired = given.call(2);
    refresh();
  }

  void refresh() override {
    const bool isOpen = kind > 0 && kind < std::ssize(kWords);
    name = isOpen ? ConfigData::getTalentCfg(kind).name : "";
    title({name});
    ui["pnl_info"].show(isOpen);
    ui["lbl_info"].text(tr(kWords[isOpen ? kind : 0].head));
    std::vector<TalentOffer> rows = talentOffers(offer, hires);
    // A default TalentOffer has to have talent 0: by that the drawing below tells this row from
    // the real offers.
    if (isOpen) rows.insert(rows.begin(), TalentOffer());  // who serves stands first
    fillList(ui["list"], "EmployTalent_item", rows, [this](const Widget& cell, const TalentOffer& row) {
      if (row.talent == 0)
        drawHired(cell);
      else
        drawOffer(cell, row);
    });
  }

  void draw(const Widget& cell, const char* heading, Color color, int talent, bool isFree) const {
    cell["lbl_title"].text(tr(heading, {name})).color(color);
    cell["img_face"].picture(talent ? ConfigData::getTalentImagePath(talent) : "look/nobody.png");
    // Without a talent the frame falls back to at least quality 1, so there is a picture to name.
    cell["img_qua"].picture(fmt::format("look/portrait-{}.png", std::max(1, Talent::of(talent).quality())));
    write(cell["pnl_buff"], talent ? talentEffect(talent, isFree) : Runs(), {0, 0.5f});
  }

  void drawHired(const Widget& cell) {
    const std::optional<Hire> active = activeHire(hires, kind);
    // A hire whose talent has no entry in the table is drawn as nobody, yet its time is still
    // counted.
    const Json row = active ? ConfigData::find("talent", active->talent) : Json();
    draw(cell, "已雇佣{1}", kGold, row ? active->talent : 0, false);
    cell["lbl_tip"].text(tr(kWords[kind].tip)).show(!active || isSmith(kind));
    cell["lbl_none"].text(tr("暂未雇佣{1}", {name})).show(!row);
    for (const char* part : {"btn", "img_good", "lbl_next"}) cell[part].hide();
    cell["pnl_time"].show(active.has_value());
    // The talent is captured now, so the end is booked for the one whose clock this was.
    if (active)
      countdown(shown, cell["lbl_time"], {.end = active->end, .style = TimeText::LongClock}, [this, talent = active->talent] { end(talent); });
  }
  // Sets the end to 0 in this dialog's own copy, for hires that match in both kind and talent, and
  // redraws. For a smith others are told by an event.
  void end(int talent) {                                   // of the one whose time was counted
    for (Hire& hire : hires)
      if (hire.kind == kind && hire.talent == talent) hire.end = 0;
    refresh();
    if (isSmith(kind)) EventCenter::dispatchEvent(EventName::BLACKSMITH_EMPLOYED);
  }

  void drawOffer(const Widget& cell, const TalentOffer& row) {
    constexpr Color kSky{127, 200, 232};
    const bool isFree = row.price == TalentOffer::Free, isGold = row.price == TalentOffer::Gold, isLater = row.price == TalentOffer::Later;
    draw(cell, "可雇佣{1}", kSky, row.talent, isFree);
    for (const char* part : {"lbl_tip", "lbl_none", "pnl_time"}) cell[part].hide();
    cell["img_good"].show(isGold);
    cell["lbl_next"].show(isLater);
    // Kind 4 has a second condition for the free trial, the level of the player, and so a text
    // with two numbers.
    cell["lbl_next"].text(kind == 4 ? tr("{1}级官府 主公等级{2}级 免费体验", {row.palace, row.lord}) : tr("{1}级官府 免费体验", {row.palace}));
    cell["btn"].show(!isLater);
    if (isLater) return;
    const Items cost = priceOf(row);
    layouts::setStyle(*cell["btn"].node(), row.price == TalentOffer::Silver ? "to-blue" : "to-purple");
    cell["btn"].text(isFree ? tr("免费雇佣") : "").onTap([this, row] { hire(row); });
    cell["pnl_price"].show(!isFree);
    // The price list is empty for a free offer, and front() needs an entry. A later offer has
    // returned before this.
    if (!isFree) drawPrice(cell, cost.front());
  }

  // Free and later offers give an empty list, which hire() passes on as a deal without cost.
  static Items priceOf(const TalentOffer& row) {
    const Json talent = ConfigData::row("talent", row.talent);
    if (row.price == TalentOffer::Silver) return {{SILVER, talent["need_coin"].whole()}};
    return row.price == TalentOffer::Gold ? gold(talent["need_gold"].whole()) : Items();
  }

  void hire(const TalentOffer& row) {
    const Items cost = priceOf(row);
    Deal deal{.cost = cost,
              .source = {.screen = UI_TYPE::BUILDING,
                         .building = ConfigData::getTalentCfg(kind).building,
                         .item = cost.empty() ? GOLD : cost.front().id,
                         .way = WAY_TYPE::BUY_TALENT}};
    if (row.price == TalentOffer::Gold) deal.question = {.text = runs("是否花费{1}元宝雇佣人才", {}, {cost.front().count})};
    // The comparison comes after the payment check and looks up who serves at that moment, since a
    // hire may have ended meanwhile. A better talent, or an empty post, goes straight to send(); a
    // lesser one needs a second yes.
    spend(shown, deal, [this, row] {
      const std::optional<Hire> active = activeHire(hires, kind);
      if (!active || isBetterTalent(row.talent, active->talent)) return send(row);
      yesno(shown, {.text = runs("您要雇佣的人才能力低于当前已有人才，是否继续雇佣？")}, [this, row] { send(row); });
    });
  }

  void send(const TalentOffer& row) {
    constexpr int kFreeOrSilver = 1, kForGold = 2, kResearcher = 2;
    // Captures the kind alone and works on the session, so nothing in it refers to the dialog.
    const auto book = [kind = kind](const Reply&) {
      refetch(session(), {InfoType::RESOURCE});
      Uinfo::getItemNumByServer(session(), GOLD);
      if (kind == kResearcher) refetch(session(), {InfoType::USER_CONST_FUNC});            // he may work while the academy is raised
      ProduceTeam::call_refreshWithServer(session());      // the building offers his help
    };
    ask(shown, Request("employTalent", row.talent, row.price == TalentOffer::Gold ? kForGold : kFreeOrSilver).store(book),
        [this, talent = row.talent](const Reply& reply) {
          tell(Tell::Toast, runs("成功雇用: {1}", {}, {ConfigData::getTalentNameLv(talent)}));
          // The opener gets the reply before the dialog closes, as it has to learn of the new hire
          // from there.
          hired(reply);
          close();
        });
  }

  static constexpr Color kGold{0xdf, 0xa6, 0x40};

  std::vector<Hire> hires{};
  Json offer{};
  int kind = 0;
  std::string name{};
  std::function<void(const Json&)> hired{};
};
const Json kSample = Json::array({Json::array(), Json::map({{"talent_type", 3}, {"coin_employ", 3003}, {"gold_employ", 3008}})});
const DialogEntry<EmployTalent> entry{"EmployTalent", {.layout = "EmployTalent", .title = "{1}雇佣", .full = true, .sample = {kSample}}};

}  // namespace
