// Pages that announce a bonus, which runs by itself: nothing is claimed there.
#include "engine/time.h"
#include "game/activities/page.h"
#include "game/core/server_time.h"
#include "game/net/ask.h"
#include "game/player/activity.h"
#include "game/ui/colors.h"
#include "game/ui/countdown.h"

namespace {

// A row needs an id, a picture and two texts. Without a tip it gets the empty text, and Bonus then
// hides the label.
struct Notice {
  int aid;
  const char *scene, *talk, *text, *tip = "";
};
constexpr const char* kTownWars = "只有城战进攻或者防守有属性加成";
// clang-format off
constexpr Notice kNotices[] = {                            // the first is for those without a row
    {0, "carnival", "翻倍活动已经开启啦！", " "},
    {116, "storehouse", "主公，本国占领据点生产物资时间减半哦！", "全民进阶！装备翻倍！活动期间内，所有被攻占的据点生产物资的时间减半，主公们快去攻占，莫被其他国家抢先！"},
    {118, "storehouse", "主公，活动期间每小时资源产量翻倍哦！", "资源大丰收！征收不停止！活动期间四种资源每小时的产量翻倍！"},
    {119, "growth", "主公，活动期间通过副本最后一章经验翻倍！", "全民大升级！活动期间通关章节的最后一个副本获得的主公经验翻倍（首次通过副本不翻倍）"},
    {120, "smithy", "主公，活动期间国器暴击概率1.5倍！", "活动期间参与升级国器，国器暴击的概率1.5倍"},
    {121, "workshop", "主公，活动期间材料作坊的生产速率加倍哦！", "活动期间，材料作坊的生产速率增加100%,该效果与科技是叠加关系"},
    {122, "dig", "活动期间采集居然翻倍啦！", "活动期间，武将每小时采集的资源增加50%"},
    {131, "storehouse", "活动期间粮草每小时产量翻倍！", "活动期间，粮草每小时产量翻倍，即征收将获得双倍资源"},
    {132, "treasure", "活动期间银币每小时产量翻倍！", "活动期间，银币每小时产量翻倍，即征收将获得双倍资源"},
    {133, "storehouse", "活动期间木材每小时产量翻倍！", "活动期间，木材每小时产量翻倍，即征收将获得双倍资源"},
    {134, "smithy", "活动期间镔铁每小时产量翻倍！", "活动期间，镔铁每小时产量翻倍，即征收将获得双倍资源"},
    {135, "militia", "主公，剿灭流寇可以更快的建设家园",
     "活动期间内，凡剿灭流寇，都有几率让城内正在建造的建筑，或者正在研发的科技，或者正在募兵的兵营获得5分钟的加速效果"},
    {136, "riders", "主公,挑战或扫荡副本有几率掉落高级行军加速", "挑战副本,拿行军加速!活动期间内,凡挑战或扫荡副本,都有几率获得高级行军加速!"},
    {140, "militia", "主公，活动期间会提升每分钟募兵数量!", "活动期间所有兵营每分钟募兵数量增加100%"},
    {142, "washhouse", "主公，活动期间洗炼4级升5级的成功概率翻倍!", "活动期间，洗炼4级升5级的成功概率翻倍"},
    {148, "tavern", "主公，活动期间可额外多次购买体力！",
     "主公，活动期间可额外多次购买体力！活动期间，主公可额外使用50元宝、100元宝、100元宝购买3次体力，这3次购买将不计入VIP限制次数"},
    {149, "palace", "活动期间，皇城采集田刷出数量翻倍！", "活动期间，皇城地图刷出采集田的数量为正常情况下的1.5倍！"},
    {151, "cabinet", "主公，本国官员每日可额外免费开启2次召唤哦！",
     "活用兵法，暗度陈仓！活动期间，本国官员每日可额外免费开启2次召唤。主公们快组织起来，一同偷袭敌国据点吧。"},
    {152, "smithy", "主公，每征收或购买3次镔铁国器必暴击",
     "活动期间，每征收或在VIP商店购买镔铁3次（元宝购买和镔铁购买符购买均有效），都能让全部国器至少2倍暴击。暴击次数会随着征收或购买镔铁的次数增加而累计。"},
    {155, "workshop", "主公，活动期间作坊生产消耗资源减半！", "活动期间，作坊生产消耗资源减半"},
    {190, "anniversary", "主公，周年庆期间玩家参与国战，获得的威望加倍！", "周年庆期间玩家参与国战，获得的威望加倍, 不包括兵书获得"},
    {199, "academy", "活动期间", "扫荡副本掉落的兵书数量翻倍，扫荡副本，拿大量兵书！"},
    {320, "militia", "主公，活动期间招募士兵消耗粮食减半！", "活动期间，兵营和民兵营招募士兵消耗粮食减半"},
    {321, "foot", "主公，活动期间招募步兵消耗粮食打二折！", "活动期间，步兵营和民兵营招募步兵消耗粮食只有平时的20%"},
    {322, "archers", "主公，活动期间招募弓兵消耗粮食打二折！", "活动期间，弓兵营和民兵营招募弓兵消耗粮食只有平时的20%"},
    {323, "riders", "主公，活动期间招募骑兵消耗粮食打二折！", "活动期间，骑兵营和民兵营招募骑兵消耗粮食只有平时的20%"},
    {340, "riders", "主公，活动期间骑兵将领获得属性加成",
     "驰骋沙场，铁骑无双！活动期间，所有骑兵将领打城战都将额外获得200攻击200防御的属性加成，主公速速组织骑兵，征战四海，横扫八荒！", kTownWars},
    {341, "foot", "主公，活动期间步兵将领获得属性加成",
     "老兵不死，铁甲依然！活动期间，所有步兵将领打城战都将额外获得200攻击200防御的属性加成，主公速速组织步兵，征战四海，横扫八荒！", kTownWars},
    {342, "archers", "主公，活动期间弓兵将领获得属性加成",
     "万箭如雨，寸草不生！活动期间，所有弓兵将领打城战都将额外获得200攻击200防御的属性加成，主公速速组织弓兵，征战四海，横扫八荒！", kTownWars},
    {343, "wall", "主公，特定兵种组合将领会获得属性加成！",
     "三位一体，配合无间！活动期间，玩家使用弓、骑、刀三种不同类型武将组合在一起打城战时，每个将领都将获得额外的200攻击200防御的属性加成。", kTownWars},
    {344, "clinic", "主公，活动期间打城战会回兵",
     "以战养战，胜敌益强！活动期间，玩家城战战胜敌方后可以将敌方被击杀军队的百分之二十转化为己方已损耗的兵力。将士奋勇杀敌，主公自当以敌酋之血，祭三军之灵！",
     "城战进攻或者防守获胜的玩家才会获得效果"},
    {345, "observatory", "主公，活动期间城战兵种克制效果加强",
     "运筹帷幄，智取强敌！活动期间，武将之间的兵种克制效果将得到极大的加强！建议主公在接下来的战斗中多多思考如何排兵布阵，以最合理的阵法击败敌人！",
     kTownWars},
    {602, "feast", "活动期间获得威望加倍", "活动期间每晚|20:00--22:00|，玩家参与国战，获得的威望加倍，不包括兵书所获得的加成。激情国战，谁主沉浮。"},
};
// clang-format on
const Notice& noticeOf(int aid) {
  // An id without a row, such as 150, gets the first row, so that one must stay in front. The
  // order of the others doesn't matter, since the search goes by id. The result refers to the
  // table itself and stays valid.
  const auto found = std::ranges::find(kNotices, aid, &Notice::aid);
  return found == std::end(kNotices) ? kNotices[0] : *found;
}

std::string days(const Activity& activity) {
  // Comes first because an endless activity has no end worth printing.
  if (activity.isEndless()) return tr("活动时间:无期限");
  const Time::Calendar from = Time::calendar(activity.start()), to = Time::calendar(activity.end());
  return tr("{1}年{2}月{3}日至{4}年{5}月{6}日", {from.year, from.month, from.day, to.year, to.month, to.day});
}

// The frame that both kinds of page share: announce draws dates, countdown and picture, say fills
// in the words.
class NoticePage : public ActivityPage {
 protected:
  // Must run before say, because it blanks the words and hides the tip. Bonus fills them at once,
  // while Drops stays blank until its answer arrives, so texts of an earlier load don't linger.
  void announce(const char* scene, Color dates) {
    const Activity activity{Uinfo::getActivityInfo(aid)};
    // The countdown runs to the end of the activity, while the title below gives both dates in
    // full.
    countdown(shown, ui["time"], {.end = activity.end(), .pattern = runs("活动倒计时  {1}")});
    write(ui["pnl_desc_title"], {RTE(days(activity), kSize, dates)}, kCentred);
    ui["img_BG"].picture(fmt::format("scene/{}.png", scene));
    say("", {});
    ui["lbl_tip"].show(false);
  }
  void say(const std::string& talk, const Runs& text) {
    constexpr Stand kTop{.x = 0.5f, .lineSpace = 10};
    // Without a talk its whole panel goes, not just the text, so no empty bubble is left.
    ui["pnl_talk"].show(!talk.empty());
    ui["lbl_talk"].text(talk);
    write(ui["pnl_desc"], text, kTop);
  }
  static constexpr float kSize = 26;
};

class Bonus : public NoticePage {
  void load() override {
    // The row is chosen by aid at each load, so this one class and its one entry serve the whole
    // table.
    const Notice& notice = noticeOf(aid);
    announce(notice.scene, LightWindowTxtColor::YELLOW);
    // The colours go by the parts between bars. Row 602 has two bars, so its hours stand out in
    // green; a text without bars is one part and takes the first colour.
    say(tr(notice.talk), runs(notice.text, {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::GREEN, LightWindowTxtColor::CUSTOM}, {}, kSize));
    // Tests the first character: an empty tip starts with the closing zero, which counts as false.
    // This undoes the hiding in announce for the rows that have a tip.
    ui["lbl_tip"].show(*notice.tip).text(tr(notice.tip));
  }
};

// More from the bandits: what, the server says.
class Drops : public NoticePage {
  void load() override {
    // Only the picture depends on the id here: 202 and 203 have their own, and any other id gets
    // "militia".
    announce(aid == 202 ? "workshop" : aid == 203 ? "palace" : "militia", LightWindowTxtColor::CUSTOM);
    // The question has the same name for each of these activities, so the aid goes along as its
    // argument.
    ask(shown, Request("getActWildDropInfo", aid), [this](const Reply& reply) {
      // The title is set into a sentence of the page, while the description is shown as the server
      // sent it, in one colour and not cut at bars.
      say(tr("活动期间，{1}！", {reply.el(2)["title_info"]}), {RTE(reply.el(2)["desc_info"].text(), kSize, LightWindowTxtColor::CUSTOM)});
    });
  }
};

const DialogEntry<Bonus> bonus{"Activity_buff_0", {.layout = "Activity_buff_0", .host = Host::Page, .sample = {151}}};
const DialogEntry<Drops> drops{"Activity_monst_0", {.layout = "Activity_monst_0", .host = Host::Page, .sample = {202}}};

}  // namespace
