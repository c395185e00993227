#include "game/activities/calendar.h"

#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/ui/question.h"
#include "game/unrest/unrest.h"

namespace {

constexpr const char *kBonus = "Activity_buff_0", *kDrops = "Activity_monst_0", *kRanking = "ActivityRank", *kCarnival = "Activity400";

struct Known {
  int id;
  const char *title, *page = "";                           // without one it has a page of its own, by its number
  ActivitySet set = ActivitySet::Normal;
};
// clang-format off
constexpr Known kKnown[] = {
    {103, "镔铁转盘"}, {106, "充值有礼"}, {109, "屯田活动"}, {111, "七星拜将"}, {112, "主城升级"}, {113, "大咖带队"}, {114, "攻城掠地"}, {115, "成长计划"},
    {116, "图纸活动", kBonus}, {119, "经验翻倍", kBonus}, {121, "作坊加速", kBonus}, {122, "采集翻倍", kBonus}, {123, "每日返利"}, {124, "消费有礼"},
    {126, "强国策"}, {130, "全服返利"}, {131, "粮草翻倍", kBonus}, {132, "银币翻倍", kBonus}, {133, "木材翻倍", kBonus}, {134, "镔铁翻倍", kBonus},
    {135, "流寇加速", kBonus}, {136, "副本掉落", kBonus}, {138, "雪夜甄姬"}, {140, "募兵翻倍", kBonus}, {142, "洗炼翻倍", kBonus}, {144, "每日充值"},
    {146, "在线有礼"}, {147, "出师大宴"}, {148, "体力大卖", kBonus}, {149, "皇城采集", kBonus}, {150, "签到奖励"}, {151, "官员召唤", kBonus},
    {152, "国器暴击", kBonus}, {155, "作坊降价", kBonus}, {158, "充值送礼"}, {160, "全民寻宝"}, {167, "充值领红包"}, {169, "飞升计划"}, {170, "摸金校尉"},
    {178, "合服预告"}, {182, "消费返利"}, {192, "集印绶换豪礼", "ActivitySignSwap"}, {194, "每日签到赢豪礼"}, {195, "赛季寻宝"},
    {196, "炼制宝物", "Activity111"}, {199, "兵书翻倍", kBonus}, {201, "流寇资源", kDrops}, {202, "流寇图纸", kDrops}, {203, "流寇迁城", kDrops},
    {301, "充值排行", kRanking}, {302, "建设排行", kRanking}, {303, "国战排行", kRanking}, {304, "城战排行", kRanking}, {305, "洗炼排行", kRanking},
    {306, "锻造排行", kRanking}, {307, "屯铁排行", kRanking}, {308, "屯粮排行", kRanking}, {309, "兵力排行", kRanking}, {320, "募兵减粮", kBonus},
    {321, "步兵减粮", kBonus}, {322, "弓兵减粮", kBonus}, {323, "骑兵减粮", kBonus}, {340, "铁骑无双", kBonus}, {341, "铁甲刀风", kBonus},
    {342, "万箭如雨", kBonus}, {343, "三位一体", kBonus}, {344, "以战养战", kBonus}, {345, "运筹帷幄", kBonus}, {401, "七日狂欢", kCarnival},
    {402, "七日狂欢", kCarnival}, {404, "国家骨干"}, {421, "幸运罗盘"}, {1002, "首充礼包"}, {1004, "特价礼包"},
    {186, "充值排行榜", "", ActivitySet::Anniversary}, {187, "许愿池", "", ActivitySet::Anniversary}, {188, "消费返元宝", "", ActivitySet::Anniversary},
    {189, "充值送豪礼", "", ActivitySet::Anniversary}, {190, "国战先锋", kBonus, ActivitySet::Anniversary},
    {601, "签到", "", ActivitySet::Festival}, {602, "国战", kBonus, ActivitySet::Festival}, {604, "礼包", "", ActivitySet::Festival},
    {605, "充值", "", ActivitySet::Festival}, {606, "红包", "", ActivitySet::Festival}, {607, "转盘", "", ActivitySet::Festival}};
// clang-format on
constexpr bool isAlone(const Known& each) {                // ends, letters and red points go by the number
  return std::ranges::count(kKnown, each.id, &Known::id) == 1 && std::ranges::count(Unrest::kAll, each.id) == 0;
}
static_assert(std::ranges::all_of(kKnown, isAlone), "another activity or an unrest has the same number");

const Known* known(int aid) {
  const auto row = std::ranges::find(kKnown, aid, &Known::id);
  return row == std::end(kKnown) ? nullptr : row;
}

constexpr int64_t kDay = 86400;
Memo seen(const Activity& activity) { return {std::to_string(activity.id()), Keep::Device}; }
bool isNew(const Activity& activity) {
  const int64_t age = getSvcTime() - activity.start();
  if (age >= kDay && seen(activity).flag()) seen(activity).forget();       // when it comes again it is new again
  return age >= 0 && age < kDay && !seen(activity).flag();
}

}  // namespace

std::vector<Activity> activitiesOf(ActivitySet set) {
  std::vector<Activity> all = allActivities();
  std::erase_if(all, [set](const Activity& activity) {
    const Known* row = known(activity.id());
    return !row || row->set != set;
  });
  return all;
}

std::string carnivalTitle(int64_t edition) {
  constexpr const char* kTitles[] = {"七日狂欢", "举国联欢", "举国同庆"};
  return edition >= 1 && edition <= std::ssize(kTitles) ? tr(kTitles[edition - 1]) : "";
}

std::string titleOf(const Activity& activity) {
  const Known* row = known(activity.id());
  if (!row) return "";
  const std::string edition = row->page == kCarnival ? carnivalTitle(activity.value().whole()) : "";
  return edition.empty() ? tr(row->title) : edition;
}

std::string pageOf(int aid) {
  const Known* row = known(aid);
  return !row ? "" : *row->page ? row->page : fmt::format("Activity{}", aid);
}

void markSeen(const Activity& activity) {
  if (isNew(activity)) seen(activity).set(1);
}
bool calls(const Activity& activity) { return activity.calls() || isNew(activity); }
bool anyCalls(ActivitySet set) { return std::ranges::any_of(activitiesOf(set), calls); }

bool hasBegun(const Activity& activity, TimeText style) {
  const int64_t wait = activity.start() - getSvcTime();
  if (wait > 0) tell(Tell::Toast, runs("本次活动还有“{1}”开启，敬请主公期待!", {}, {timeText(wait, style)}));
  return wait <= 0;
}
