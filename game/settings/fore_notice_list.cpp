// What the game server will go through soon: the notices on the left, the page of the chosen one beside them.
#include "game/activities/page_list.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/settings/fore_notices.h"
#include "game/state/season.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Kind {
  const char *name, *page;
};
Kind kindOf(const ForeNotice& notice) {
  return notice.kind() == ForeNotice::Season ? Kind{"新赛季预告", "NoticeBattleSeason"} : Kind{"合国预告", "NoticeMergeCountry"};
}

class ForeNoticeList : public PageList {
  void open(const Args&) override {
    holdPages();
    refresh();
    choose(std::min(chosen, static_cast<int>(foreNotices().size())));
  }

  void refresh() override {
    fillList(ui["list_act"], "activity_item", foreNotices(), [this](const Widget& cell, const ForeNotice& notice, int place) {
      drawName(cell, tr(kindOf(notice).name), place == chosen, !notice.isRead());
      cell.onTap([this, place] {
        if (place != chosen) choose(place);
      });
    });
  }

  void choose(int place) {
    const std::vector<ForeNotice> all = foreNotices();
    if (place < 1 || place > std::ssize(all)) return;
    ForeNotice notice = all[static_cast<size_t>(place) - 1];
    chosen = place;
    notice.markRead();
    refresh();
    ActivityManager.closeAllDialog();
    openDialog(kindOf(notice).page, notice.row);
  }

  int chosen = 1;                                          // also at the next opening
};
const DialogEntry<ForeNoticeList> entry{"ForeNoticeList", {.layout = "activity_list", .title = "预告列表", .full = true}};

// ---- The pages

// A long list of members is cut, and can be read whole in a window.
void drawStates(const Widget& table, const ForeNotice& notice) {
  std::vector<ForeNotice::NewState> fromBelow = notice.states();
  std::ranges::reverse(fromBelow);
  fillList(table["list"], "CountryNode_item", fromBelow, [](const Widget& cell, const ForeNotice::NewState& state) {
    constexpr int kWidth = 52;
    const std::string members = getShortName(state.members, kWidth);
    cell["lbl_name"].text(state.name);
    cell["lbl_consist"].text(members);
    cell["btn_more"].show(members != state.members).onTap([all = state.members] { tell(Tell::Window, {RTE(all)}); });
  });
}

constexpr Color kWords = DarkWindowTxtColor::CUSTOM_YELLOW, kDate = DarkWindowTxtColor::GREEN;

class NoticeMergeCountry : public Dialog {
  void open(const Args& given) override {
    const ForeNotice notice{given.el(1)};
    constexpr const char* kText = "本国式微，官员经过多次朝议，决定于|{1}|进行合国，届时将与其他国家携手征战新赛季";
    write(ui["TxtDesc"], runs(kText, {kWords, kDate, kWords}, {dateText(notice.start())}, 24), kCentredLines);
    ui["lbl_time_desc"].text(notice.pause());
    drawStates(ui["states"], notice);
  }
};

struct Rules {
  const char *title, *text;
};
constexpr Rules kRules[] = {
    {"赛季玩法",
     "1.共有{1}六个赛季。\n2.每个赛季分征战与收获两段，起止时间见上。\n3.势力分为蓝、红、绿三方，赛季开始时各国随机加入其中一方。\n"
     "4.国战只能向与己方领地相邻的城池宣战，城战、采集与讨伐叛军不受此限。"},
    {"赛季积分", "占领名城与每日国家活跃均可获得赛季积分。"},
    {"赛季奖励",
     "1.赛季结束后，主公按个人排名获得奖励。\n2.各国按国家排名获得奖励。\n3.占领名城与每周积分均可领取奖励。\n"
     "4.奖励道具可用于打造与精炼赛季宝物。"},
    {"赛季宝物",
     "1.每个赛季都有一件专属宝物现世：{2}\n2.赛季宝物由武将佩戴，可提升武将能力。\n3.专属加成只在该赛季中触发。\n"
     "4.赛季宝物可在赛季商店中兑换。"}};

class NoticeBattleSeason : public Dialog {
  void open(const Args& given) override {
    using namespace BattleSeasonOperate;
    const ForeNotice notice{given.el(1)};
    const Json fixed = CommonUtil::getServerTable(notice.row["value"].text());
    const int season = fixed["session"] ? fixed["session"].as<int>() : 1;
    const std::string start = dateText(notice.start());
    constexpr const char* kText = "我国将于|{1}|进入新赛季——{2}赛季，赛季专属宝物{3}即将现世!";
    write(ui["TxtDesc"], runs(kText, {kWords, kDate, kWords}, {start, getSeasonName(season), getSeasonTreasure(season)}, 22), kCentredLines);
    ui["lbl_time_desc"].text(notice.pause());
    ui["TxtSeasonTime"].text(fmt::format("{}-{}", start, dateText(notice.end())));
    ui["TxtBalanceTime"].text(dateText(fixed["time"].whole()));
    drawStates(ui["states"], notice);
    drawRules();
  }

  void drawRules() {
    constexpr int kSeasons = 6;
    std::vector<std::string> names;
    std::string treasures;
    for (int season = 1; season <= kSeasons; ++season) {
      const std::string name = BattleSeasonOperate::getSeasonName(season);
      names.push_back(name);
      treasures += tr(season % 2 == 1 ? "\n    {1}：{2}" : "　{1}：{2}", {name, BattleSeasonOperate::getSeasonTreasure(season)});
    }
    fillList(ui["rules"], "forenotice_rules", kRules, [names = listText(names), treasures](const Widget& cell, const Rules& rules) {
      cell["lbl_title"].text(tr(rules.title));
      cell["lbl_rules"].text(tr(rules.text, {names, treasures}));
    });
  }
};

const Json sample = Json::parse(R"({"id": 1, "open": 1, "start_ts": 1790000000, "end_ts": 1795000000, "stop_ts": "1789970000,1789985000",
  "value": "session=2,time=1794900000", "extra": {"name": [[{"base": "燕云国", "consist": ["燕云国", "幽州国", "冀北国"]}, {"base": "朔方国", "consist": ["朔方国"]}],
  [{"base": {"state_name": "越海", "ori_ustate": 3}, "consist": ["越海国", "会稽国", "建业国", "柴桑国", "庐江国", "豫章国", "临川国", "鄱阳国"]}]]}})");
const DialogEntry<NoticeMergeCountry> merge{"NoticeMergeCountry", {.layout = "forenotice_1", .host = Host::Page, .sample = {sample}}};
const DialogEntry<NoticeBattleSeason> season{"NoticeBattleSeason", {.layout = "forenotice_2", .host = Host::Page, .sample = {sample}}};

}  // namespace
