// The comet: stars are drawn for gold, one with a light that runs over the board, or ten at once.
#include "game/activities/calendar.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/jewels.h"
#include "game/heroes/prize_board.h"
#include "game/items/spend.h"
#include "game/player/activity.h"
#include "game/player/portraits.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

constexpr int kActivity = 197, kTen = 10;

// Fills one cell, for the board as well as for the ten results. The quality is raised to at least
// 1 before pictures and colours are looked up with it, and materials show no suit.
void drawStar(const Widget& cell, const Jewel& jewel, const std::string& name) {
  const int quality = std::max(1, jewel.quality());
  cell["ground"].picture(getHeroStarQua(quality)).show();
  cell["face"].picture(getHeroStarIcon(jewel.make()));
  cell["qua"].picture(getGeneralTxBgByQua(quality));
  cell["suit"].picture(getHeroStarSuitQua(quality)).show(jewel.type() != Jewel::kMaterial);
  cell["seal"].hide();
  cell["name"].text(name).color(Colors::heroStar(quality));
}

// Kept for the session and not in a dialog, because both Comet and TenStars pay through drawFor().
// Comet::show() fills it from the server's reply; until then both prices are 0.
struct State {
  Scope& session;
  int64_t one = 0, ten = 0;                                // prices
};
SessionState<State> my;

// Asks, pays, and hands on the whole reply.
void drawFor(Scope& scope, int count, OnReply then) {
  // Any count but 1 is charged the price of ten.
  const int64_t price = count == 1 ? my->one : my->ten;
  const Question question{.text = runs("是否花费{1}元宝进行抽取{2}次", {}, {price, count}), .yes = "确认"};
  // The prizes are stored with Show::None because the dialogs present them in their own time,
  // after the light has stopped or cell by cell. The price is worked out once, so the question,
  // the cost and what is booked as spent agree.
  spend(scope, {.cost = gold(price), .question = question}, Request("doAct197", count).store(gained(3, Show::None)).store(spent(gold(price))),
        std::move(then));
}

Items prizesOf(const Reply& reply) { return getRewardTable(reply.el(3)); }
// The dialog takes a single row, hence the first element of the list. closed is handed to the
// dialog, so that whoever waits for the star can go on.
void meetStar(const Item& star, Fn closed) { openDialog("GetNewHeroStar", rewardList({star}).el(1), std::move(closed)); }

class Comet : public Dialog {
 public:
  Comet() {
    ui["sure"].hide();
    ui["btn_star"].onTap([] { openDialog("HeroStar"); });
    ui["btn_one"].onTap([this] { drawFor(shown, 1, [this](const Reply& reply) { light(reply); }); });
    // One draw stays here and runs the light; ten hand the whole reply to the other dialog, which
    // reads it as its first argument.
    ui["btn_ten"].onTap([this] { drawFor(shown, kTen, [](const Reply& reply) { openDialog("HeroStarGetMulti", reply); }); });
  }

 private:
  void open(const Args&) override {
    renewDaily();
    ui["light"].hide();
    ask(shown, Request("getAct197Info"), [this](const Reply& reply) { show(reply.el(2)); });
  }

  void show(const Json& board) {
    constexpr Color kCream{244, 232, 204};
    // Must be stored before anything is drawn for: drawFor() reads the prices from here, not from
    // the buttons.
    my->one = board["needCost"].whole();
    my->ten = board["tenNeedCost"].whole();
    ui["btn_one"]["price"].text(std::to_string(my->one));
    ui["btn_ten"]["price"].text(std::to_string(my->ten));
    ui["aura"].color(board["icon"].whole() == 10 ? Color{255, 70, 60} : board["icon"].whole() == 20 ? Color{255, 140, 60} : Color{255, 70, 160});
    // The bars cut the text into three runs for the three colours, so only the name of the suit is
    // red.
    write(
        ui["pnl_info"],
        runs("第{1}日，降临的是猩红的|{2}|彗星", {kCream, DarkWindowTxtColor::RED, kCream}, {board["day"], suitName(board["suitid"].as<int>())}, 26),
        kCentredLines);
    const Json prizes = board["cfg"];
    // Cells count from 1. The first kItemPrizes are items and the others stars; the smaller of
    // both counts keeps a short list from being read past its end and a long one from running out
    // of cells.
    for (int cell = 1; cell <= std::min<int64_t>(kPrizes, prizes.size()); ++cell)
      if (cell <= kItemPrizes)
        showItem(prizeCell(ui, cell), prizes.el(cell));
      else
        showStar(prizeCell(ui, cell), prizes.el(cell));
  }
  static void showItem(const Widget& cell, const Json& prize) {
    const Items items = getRewardTable(prize["suit"]);
    if (!items.empty()) drawPrize(cell, items.front(), prize["qua"].as<int>());
  }
  static void showStar(const Widget& cell, const Json& prize) {
    const int64_t kind = prize["suit_type"].whole(), troop = prize["soldier"].whole();
    // Two steps: the id of the prize leads to a row of act197, and the suit in that row, with the
    // same kind and troop, leads to the star itself.
    const Json row = ConfigData::find("act197", prize["id"].whole(), kind, troop);
    Json star = ConfigData::find("act197_star", row["suit"].whole(), kind, troop);
    if (!star) return;
    // The star gets its suit name from the first row before it is copied into the tap below, so
    // the tip has it too.
    star.set("suitName", row["desc"]);
    drawStar(cell, {star}, row["desc"].text());
    cell.onTap([cell, star] { openDialog("HeroStarTip_Activity", star, cell); });
  }

  // Element 2 of the reply tells the cell where the light stops, element 3 what was won. The prize
  // is copied into the callback, which runs only after the light, when the reply may be gone.
  void light(const Reply& reply) {
    const Items prizes = prizesOf(reply);
    if (prizes.empty()) return;
    lightPrize(shown, ui, reply.el(2).el(1)["id"].as<int>(), [prize = prizes.front()] {
      if (prize.id == JEWEL)
        meetStar(prize, [] {});
      else
        openDialog("when_getNewToys", rewardList({prize}));
    });
  }
};
const DialogEntry<Comet> comet{"HeroStar_PackageActivity",
                               {.layout = "HeroStar_PackageActivity", .title = "彗星降世", .help = HelpID::HEROSTARLOTTERYDRAW}};

class TenStars : public Dialog {
 public:
  TenStars() {
    ui["btn_one"].hide();
    ui["lbl_head"].text(tr("抽取结果："));
    ui["btn_star"].onTap([] { openDialog("HeroStar"); });
    // Drawing again refills this window instead of opening a second one.
    ui["btn_ten"].onTap([this] { drawFor(shown, kTen, [this](const Reply& reply) { reveal(reply); }); });
  }

 private:
  void open(const Args& given) override { reveal(given.el(1)); }
  // Ends what still runs for the cells, so that no prize is revealed after the window has closed.
  void closed() override { revealing.end(); }

  void reveal(const Reply& reply) {
    ui["btn_ten"]["price"].text(reply.el(4).text());
    std::vector<Prize> all;
    for (const Item& prize : prizesOf(reply)) all.push_back(prize.id == JEWEL ? starOf(prize) : itemOf(prize));
    // A new draw can arrive while the last one is still being revealed; its steps must end before
    // the cells are filled again.
    revealing.end();
    revealPrizes(revealing, ui["prizes"], all);
  }
  // A star has a window of its own as well: meet must pass closed on, since the row of prizes
  // waits for it. Items have no meet and are only drawn.
  static Prize starOf(const Item& prize) {
    const Jewel jewel{prize.record};
    return {.draw = [jewel](const Widget& cell) { drawStar(cell, jewel, jewel.title()); },
            .meet = [prize](Fn closed) { meetStar(prize, std::move(closed)); }};
  }
  static Prize itemOf(const Item& prize) {
    // The view is looked up once here and kept by the callback, which draws later.
    return {.draw = [view = getItemInfo(prize)](const Widget& cell) {
      cell["face"].picture(view.picture);
      drawQuality(cell, view.quality);
      cell["seal"].hide();
      cell["name"].text(amountText(view.name, view.count)).color(QUA_CLR[view.quality]);
    }};
  }

  Scope revealing;
};
// Has the shape of a real reply as reveal() reads it: ten prizes in element 3 and the price in
// element 4. Element 2 may be null, because only Comet::light() needs it.
const Json kSample = Json::array({1, nullptr, "11017|3,13001|5,11020|2,11017|1,4001|2,14007|1,13001|2,11020|1,4001|1,11017|2", 1800});
const DialogEntry<TenStars> results{"HeroStarGetMulti",
                                    {.layout = "HeroStarGetMulti", .title = "彗星降世", .help = HelpID::HEROSTARLOTTERYDRAW, .sample = {kSample}}};

// The way there, beside the city.
int64_t secondsLeft() { return Activity{Uinfo::getActivityInfo(kActivity)}.end() - getSvcTime(); }
// Without a title there is nothing to offer: both an activity that is not open and one whose time
// has run out give none.
std::optional<std::string> title() { return Uinfo::checkActIsOpen(kActivity) && secondsLeft() > 0 ? std::optional(tr("彗星降世")) : std::nullopt; }
void enter() {
  if (hasBegun({Uinfo::getActivityInfo(kActivity)})) openDialog("HeroStar_PackageActivity");
}
// title and the time are handed over as functions, not as finished texts, so they can be worked
// out anew while the countdown runs.
const Loads entry{Loads::TOOLS, [] {
                    citySide().add(session(), {.place = 30, .picture = "ui_hp/button/btn_0597.png", .text = title, .tap = enter, .time = [] {
                                                 return timeText(secondsLeft());
                                               }});
                  }};

}  // namespace
