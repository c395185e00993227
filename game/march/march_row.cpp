#include "game/march/march_row.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_types.h"
#include "game/items/gain.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/ui/countdown.h"
#include "game/ui/question.h"
#include "game/world/capital.h"
#include "game/world/world.h"

namespace {

using enum MarchKind;

// ---- What a row says

enum Buttons : int { None = 0, Go = 1, Hurry = 2, Recall = 4 };
struct Look {
  MarchKind kind;
  March::Phase phase;
  const char *title, *after;                               // after: in place of the time when that is over; nothing keeps it
  Color titleColor, timeColor;
  int buttons;
};
constexpr Color kGoingTitle{255, 153, 0}, kGoingTime{0, 255, 255}, kWaitingTitle{0, 255, 0}, kWaitingTime{255, 153, 0}, kBackTitle{255, 250, 170},
    kBackTime{0, 204, 255};
constexpr Look kLooks[] = {
    {Attack, March::Out, "出击", nullptr, kGoingTitle, kGoingTime, Hurry | Recall},
    {Attack, March::There, "驻扎", nullptr, kWaitingTitle, kWaitingTime, Go | Recall},
    {Attack, March::Back, "返回", nullptr, kBackTitle, kBackTime, Hurry},
    {Gather, March::There, "采集", nullptr, kWaitingTitle, kWaitingTime, Go | Recall},
    {Help, March::Out, "驻防", nullptr, kGoingTitle, kGoingTime, Go | Recall},
    {Help, March::Back, "返回", nullptr, kBackTitle, kBackTime, Hurry},
    {Guard, March::There, "驻防", nullptr, kWaitingTitle, kWaitingTime, Go | Recall},
    {CityWar, March::Mustering, "城战", "城战中", kWaitingTitle, kWaitingTime, Go | Recall},
    {CityWar, March::Out, "城战", "城战中", kGoingTitle, kGoingTime, Go | Recall},
    {CityWar, March::There, "城战", "城战中", kWaitingTitle, kWaitingTime, Go | Recall},
    {StateWar, March::Mustering, "国战", "国战中", kWaitingTitle, kWaitingTime, Go | Recall},
    {StateWar, March::Out, "国战", "国战中", kGoingTitle, kGoingTime, Go | Recall},
    {StateWar, March::There, "国战", "国战中", kWaitingTitle, kWaitingTime, Go | Recall},
    {Activity, March::Mustering, "出击", "集结", kWaitingTitle, kWaitingTime, Go | Recall},
    {Activity, March::Out, "出击", nullptr, kGoingTitle, kGoingTime, Go | Recall},
    {Activity, March::There, "", nullptr, kWhite, kWhite, Go | Recall},
    {Capital, March::There, "血战", "进攻皇城", kGoingTitle, kWaitingTime, None},
};
Look lookOf(const March& march) {
  const auto found = std::ranges::find_if(kLooks, [&](const Look& look) { return look.kind == march.kind && look.phase == march.phase; });
  if (found == std::end(kLooks)) return {march.kind, march.phase, "", nullptr, kWhite, kWhite, Go | Recall};
  Look look = *found;
  if (march.kind != Capital || !::Capital::wars()) return look;
  const bool isOurs = ::Capital::holder() == Uinfo::getUState();
  look.after = isOurs ? "守卫皇城" : "进攻皇城";
  look.timeColor = isOurs ? kBackTime : kGoingTime;
  return look;
}

// One hero fills the place, up to four share it.
bool drawHeads(const Widget& cell, const std::vector<int>& heroes) {
  constexpr size_t kPlaces = 4;
  constexpr float kSide = 112, kShare = 0.49f, kSecond = kSide * (1 - kShare);
  const size_t count = std::min(heroes.size(), kPlaces);
  bool areOwn = true;
  for (size_t place = 0; place < kPlaces; ++place) {
    const Widget head = cell[fmt::format("img_hero_{}", place + 1)].hide();
    if (place >= count) continue;
    const Hero hero = HeroOperate::getHeroByHid(heroes[place]);
    areOwn = areOwn && hero;
    if (!hero && !ConfigData::find("monst", heroes[place])) continue;      // nobody knows him
    drawHero(head.show(), hero ? faceOf(hero) : faceOfMonster(heroes[place]));
    const float upper = count > 2 ? kSecond : kSecond / 2; // a single line stands in the middle
    head.scale(count == 1 ? 1 : kShare).place(count == 1 ? Point{} : Point{place % 2 ? kSecond : 0, place < 2 ? upper : 0});
  }
  cell["img_all"].show(heroes.size() > kPlaces);
  return areOwn;
}

// ---- What a tap does

void refreshAll() {
  fetchMarches();
  World::refresh();
}

void chooseItem(HeroItemType::Id purpose, const March& march, Request (*question)(const March&, int how)) {
  constexpr int kBought = 2;
  const bool isNumbered = march.group() || march.row[march.kind == Help ? "whid" : "bid"];   // else nobody could say which one
  if (!isNumbered) return tell(Tell::Toast, runs("武将已抵达"));
  const auto send = [march, question](int how) {
    ask(session(), question(march, how).store(spentOf(GOLD, 3)), [](const Reply&) {
      refetch(session(), {InfoType::ITEM});
      refreshAll();
    });
  };
  openDialog("MapHeroSpeed", purpose, [send](const Json& how) { send(how.as<int>()); }, [send](const Json& how) { send(how.as<int>() + kBought); });
}

const char* retreatOf(MarchKind kind) {
  return kind == CityWar    ? "武将已从城战中撤退，正在返回中，请主公耐心等待。"
         : kind == StateWar ? "武将已从国战中撤退，正在返回中，请主公耐心等待。"
                            : "武将已从战斗中撤退，正在返回中，请主公耐心等待。";
}

void leaveGroup(const March& march) {
  const auto left = [kind = march.kind](const Reply&) {
    refetch(session(), {InfoType::HERO, InfoType::PLAYER});
    refreshAll();
    tell(Tell::Window, runs(retreatOf(kind)));
  };
  const auto askToEnd = [left](const Reply& reply) {       // it is his own war, which ends with him
    const Json group = reply.el(2);
    yesno(session(), {.text = runs("这是您发动的城战,撤回武将会解散您发起的城战")},
          [group, left] { ask(session(), Request("delGroup", group), left); });
  };
  Request request("leaveGroupHeros", march.group(), march.team());
  request.on(2, march.kind == CityWar ? OnReply(askToEnd) : [](const Reply&) {});          // what comes with it are no words
  ask(session(), request, left);
}

void withdraw(const Request& request, const char* done) {
  ask(session(), request, [done](const Reply&) {
    tell(Tell::Toast, runs(done));
    refreshAll();
  });
}

void callBack(const March& march) {
  const bool isGroup = march.kind == StateWar || march.kind == CityWar || march.kind == Activity;
  if (march.kind == Gather)
    return yesno(session(), {.text = runs("确定要撤离采集将吗?")},
                 [id = march.row["wrid"]] { withdraw(Request("callResBack", id), "武将已撤离资源点"); });
  if (march.kind == Guard) return withdraw(Request("backHeroHelp", march.row["fhid"]), "武将已撤出驻防");
  if (isGroup && march.row["left_ts"].whole() <= 0)
    leaveGroup(march);
  else
    chooseItem(HeroItemType::HERO_RECALL, march, recall);
}

void hurryOn(const March& march) {
  if (march.until > getSvcTime())
    chooseItem(HeroItemType::HERO_SPEED_UP, march, hurry);
  else
    tell(Tell::Toast, runs("武将已抵达"));
}

void goThere(const March& march) {
  DialogManager.closeDialogByName("DetailAreaMap");
  if (march.aim) GameUI::switchToWorldCastle(march.aim->castleId());
}

}  // namespace

void drawMarchRow(Scope& scope, const Widget& cell, const MarchRow& row) {
  const bool areOwn = drawHeads(cell, row.heroes);
  const Look look = row.march ? lookOf(*row.march) : Look{.title = "", .titleColor = kWhite, .timeColor = kWhite, .buttons = None};
  cell["status"].show(!row.march);
  cell["title"].text(*look.title ? tr(look.title) : "").color(look.titleColor);
  cell["time"].text("").color(look.timeColor).show(row.march.has_value());
  cell["btn_check"].show(look.buttons & Go);
  cell["btn_speedup"].show(areOwn && (look.buttons & Hurry));
  cell["btn_callback"].show(areOwn && (look.buttons & Recall));
  if (!row.march) return;
  const March march = *row.march;
  const auto over = [time = cell["time"], after = look.after] {
    if (after) time.text(tr(after));
  };
  if (march.until > getSvcTime())
    countdown(scope, cell["time"], {.end = march.until, .style = TimeText::ShortClock}, over);
  else
    over();
  cell["btn_check"].onTap([march] { goThere(march); });
  cell["btn_speedup"].onTap([march] { hurryOn(march); });
  cell["btn_callback"].onTap([march] { callBack(march); });
}
