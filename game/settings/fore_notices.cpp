#include "game/settings/fore_notices.h"

#include "game/config/names.h"
#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/player/getters.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

constexpr InfoType::Id kNotices{"fore_notices"};
Memo mark(const ForeNotice& notice) { return {fmt::format("{}_ForeNoticeOperate", static_cast<int>(notice.kind())), Keep::Role}; }

std::optional<std::string> title() { return foreNotices().empty() ? std::optional<std::string>() : tr("预告"); }
bool calls() { return !std::ranges::all_of(foreNotices(), &ForeNotice::isRead); }

void tellEntry() { EventCenter::dispatchEvent(EventName::CHECK_ENTRY_RED_POINT); }

const Getters getter{{.type = kNotices, .question = [](const Json&) { return Request("getAnnounce").wait(Wait::Box); }}};
void fetch() {
  refetch(session(), {kNotices}, [](bool ok) {
    if (ok) tellEntry();
  });
}
const Loads entry{
    Loads::TOOLS, [] {
      fetch();
      session().on(EventName::PROCESS_ACTIVE, [](const Json& event) {
        if (!event["realActive"].flag()) fetch();          // only after a long sleep: a refusal is told
      });
      citySide().add(
          session(),
          {.place = 3, .picture = "ui_hp/button/btn_0589.png", .text = title, .tap = [] { openDialog("ForeNoticeList"); }, .calls = calls});
    }};

}  // namespace

std::string ForeNotice::pause() const {
  const std::vector<int64_t> hours = numbers(row["stop_ts"].text());
  if (hours.empty()) return "";
  return tr("停服维护时间：{1}", {hours.size() > 1 ? dateText(hours[0], hours[1]) : dateText(hours[0])});
}

std::vector<ForeNotice::NewState> ForeNotice::states() const {
  std::vector<NewState> all;
  for (const Json& group : row["extra"]["name"]) {
    NewState& state = all.emplace_back(group.size() > 1 ? tr("待合并国家") : CommonUtil::getFormatStateName(group.el(1)["base"]));
    for (const Json& part : group)
      for (const Json& member : part["consist"]) addField(state.members, CommonUtil::getFormatStateName(member), ' ');
  }
  return all;
}

std::string ForeNotice::stop() const {
  const std::vector<std::string> hours = fields(row["stop_ts"].text(), ',');
  return hours.empty() ? "" : hours.front();
}
bool ForeNotice::isRead() const { return mark(*this).value().text() == stop(); }
void ForeNotice::markRead() const {
  mark(*this).set(stop());
  tellEntry();
}

std::vector<ForeNotice> foreNotices() {
  std::vector<ForeNotice> all;
  for (const Json& row : Uinfo::getInfoFromLocal(kNotices))
    if (const ForeNotice notice{row}; row["open"].whole() == 1 && (notice.kind() == ForeNotice::Season || notice.kind() == ForeNotice::Merge))
      all.push_back(notice);
  return all;
}
