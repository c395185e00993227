// The rules of the capital war: with its level while it is fought, with the time until it opens before.
#include "game/core/amount.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/world/capital.h"

namespace {

constexpr const char* kRules =
    "1、血战结束时占领皇城的国家获胜。|2、血战基础时长为1小时，攻守每转换一次，时间增加15分钟，最长不超过2小时。|"
    "3、点击“加入血战”或本国集结点即可派武将参战。|4、点击武将头像，会在对应城池处出现战斗指令：|"
    "前往、进攻：从本国占领的据点出发，免费；回防、偷袭：从他国占领的据点出发，花费元宝。|"
    "单挑：立刻向当前据点的敌军挑战；救援：为兵力耗尽的武将补充士兵。|"
    "5、血战结束后，胜利国的战神会带来红色装备图纸的消息，主公可前往拜访，并用血战积分挖掘图纸。|"
    "6、各国缴获红色图纸的数量由血战等级决定，等级越高，图纸越多。血战中阵亡的每一名士兵都会化为经验，经验达到上限时血战升级。";

constexpr const char* kNotice =
    "1、血战开启后，攻占皇城并坚守1小时的国家获胜。\n2、每次攻守转换，新的守方需比之前多坚守15分钟，但不超过1小时；血战最长持续2小时。\n"
    "3、每位主公连杀最多的武将进入连杀榜，名次越高积分越多，积分可在皇城秘库兑换红色装备图纸。\n"
    "4、血战结束后，胜利国的战神会带来红色图纸的消息，主公前往拜访，有机会获得红色图纸。\n5、各国的红色图纸数量有限，全部集齐后，战神将举行国宴。";

class WarRules : public Dialog {
 public:
  WarRules() {
    ui["btn_close"].onTap([this] { close(); });
    Runs text;
    for (const Run& point : runs(kRules, {}, {}, 22)) text = text + Runs{point, RTE("\n", 22), RTE(" \n", 10)};
    writeScrolling(ui["sl_rules"], text);
  }

 private:
  void open(const Args& given) override {                  // the level of the war, where it is known
    const Json war = given.el(1);
    if (!war) return;
    const int64_t killed = war["kill_count"].whole(), need = war["need_count"].whole();
    ui["lbl_lv"].text(tr("LV{1}", {war["level"].whole()}));
    ui["lbl_exp"].text(fmt::format("{}/{}", countText(killed), countText(need)));
    ui["pb_exp"].percent(percentOf(killed, need));
  }
};
const DialogEntry<WarRules> rules{"CptWarHelp",
                                  {.layout = "cpt_war_help", .sample = {Json::map({{"level", 3}, {"kill_count", 42000}, {"need_count", 100000}})}}};

class WarNotice : public Dialog {
 public:
  WarNotice() {
    for (const char* button : {"btn_close", "btn_go"}) ui[button].onTap([this] { close(); });
    ui["btn_help"].onTap([] { openDialog("ModHelp", HelpID::CENTER_BATTLE); });
    ui["lbl_desc"].text(tr(kNotice));
  }

 private:
  void open(const Args&) override {
    for (int state = 1; state <= 3; ++state) ui[fmt::format("flag_{}", state)].picture(fmt::format("court/flag-{}.png", stateLook(state).animation));
    shown.on(EventName::CPT_WAR_RFSH_D, [this](const Json&) {                  // the server may begin it a little later than its clock said
      if (Capital::phase() == Capital::Phase::War) return close();
      refresh();
    });
    refresh();
  }
  void refresh() override {
    ui["lbl_time"].text("");
    if (Capital::opensSoon()) countdown(shown, ui["lbl_time"], {.end = Capital::end(), .pattern = runs("开启倒计时{1}")});
  }
};
const DialogEntry<WarNotice> notice{"CptWarTip", {.layout = "CptWarTip"}};

}  // namespace
