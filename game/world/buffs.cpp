// What helps the player on the map for a while: a row of signs, each with the time that is left.
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/items/info_tip.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/user_buff.h"
#include "game/ui/countdown.h"
#include "game/ui/lists.h"
#include "game/world/world.h"

namespace {

struct Kind {
  int type;
  const char* picture;
  const char *name = "", *effect = "";                     // else its item says what it does
};
constexpr Kind kKinds[] = {{18401, "buff/18401.jpg", "搜查令", "使用后南蛮军逃跑的几率降低30%，可与诡计效果抵消，持续5分钟。"},
                           {18402, "buff/18402.jpg", "诡计", "南蛮军逃跑的概率增加30%，持续5分钟。"},
                           {18403, "buff/18403.jpg", "太平令", "使用后增加缴获碎片100%，可与压制效果相抵消，持续5分钟。"},
                           {18404, "buff/18404.jpg", "压制", "获得的碎片减少50%，持续5分钟。"},
                           {18405, "buff/18405.jpg", "大宛马", "对南蛮行军时间减少一倍，可抵消减速效果，持续5分钟。"},
                           {18406, "buff/18406.jpg", "负重", "对南蛮军行军时间增加1倍，持续5分钟。"},
                           {37, "item/11003.jpg", "军曹官", "行军耗时降低50%"},
                           {8001, "ui_hp/images/img_0700.jpg"},
                           {8002, "ui_hp/images/img_0701.jpg"},
                           {8801, "ui_hp/images/img_0699.jpg"},
                           {8901, "ui_hp/images/img_0702.jpg"}};

struct Buff {
  int type = 0, item = 0;
  int64_t end = 0;
};
std::vector<Buff> running() {
  std::vector<Buff> all;
  for (const Json& row : Uinfo::getInfoFromLocal(InfoType::BUFF_USER))
    if (Item::of(row).id) all.push_back({UserBuff{row}.type(), Item::of(row).id, UserBuff{row}.end()});
  const Json officers = Uinfo::getInfoFromLocal(InfoType::BUFF_SOLDIER_MUNITION), last = officers.el(officers.size());
  if (last["ts"].whole() > getSvcTime()) all.push_back({last["talent_type"].as<int>(), last["talent_type"].as<int>(), last["ts"].whole()});
  return all;
}

std::string timeLeft(int64_t end) {
  constexpr int64_t kMinutes = 6000, kHour = 3600;         // below it minutes run up to 99
  const int64_t left = std::max<int64_t>(0, end - getSvcTime());
  return left >= kMinutes ? tr("{1}小时+", {left / kHour}) : timeText(left, TimeText::MinuteSecond);
}

void explain(const Buff& buff, const Kind* kind, const Widget& beside) {
  constexpr Color kPale{250, 231, 216};
  if (!kind || !*kind->name) return InfoTip::showCommonItem({buff.item, 1}, beside);
  InfoTip::showTip_RTE(runs(kind->name, {kPale}, {}, 24) + Runs{RTE("\n", 24)} + runs(kind->effect, {kPale}, {}, 24), beside);
}

class BuffRow {
 public:
  BuffRow(const Widget& itsList, Scope& life)
      : list(itsList), next(life, [] { EventCenter::dispatchEvent(EventName::PLAYER_BUFFADD); }) {          // the server knows what is left
    life.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::BUFF_USER.name || kind.text() == InfoType::BUFF_SOLDIER_MUNITION.name) draw();
    });
    life.every(1, [this] { drawAgain(list); });
    draw();
  }

 private:
  void draw() {
    const std::vector<Buff> all = running();
    fillGrid(list, "MapModBuff_item", all, [](const Widget& cell, const Buff& buff) {
      const Kind* const kind = std::ranges::find(kKinds, buff.type, &Kind::type);
      const Kind* const known = kind == std::end(kKinds) ? nullptr : kind;
      const Widget icon = cell["img_icon"];
      icon.picture(known ? known->picture : getItemPath(buff.item));
      cell.onTap([buff, known, icon] { explain(buff, known, icon); });
      cell["lbl_time"].text(timeLeft(buff.end));
    });
    const auto first = std::ranges::min_element(all, {}, &Buff::end);
    next.due(first == all.end() ? 0 : first->end);
  }

  Widget list;
  Deadline next;
};

const WorldPart entry{[](const Widget& screen, Scope& life) { life.keep(std::make_unique<BuffRow>(screen["scrollView_buff"], life)); }};

}  // namespace
