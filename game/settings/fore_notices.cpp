#include "game/settings/fore_notices.h"

#include "game/core/memo.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/player/getters.h"
#include "game/player/uinfo.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

constexpr InfoType::Id kNotices{"fore_notices"};
Memo mark(const ForeNotice& notice) { return {fmt::format("{}_ForeNoticeOperate", static_cast<int>(notice.kind())), Keep::Role}; }

std::optional<std::string> title() { return foreNotices().empty() ? std::optional<std::string>() : tr("预告"); }
bool calls() { return !std::ranges::all_of(foreNotices(), &ForeNotice::isRead); }

const Getters getter{{.type = kNotices, .question = asks("getAnnounce")}};
const Loads entry{
    Loads::TOOLS, [] {
      refetch(session(), {kNotices});
      citySide().add(
          session(),
          {.place = 3, .picture = "ui_hp/button/btn_0589.png", .text = title, .tap = [] { openDialog("ForeNoticeList"); }, .calls = calls});
    }};

}  // namespace

std::string ForeNotice::stop() const {
  const std::vector<std::string> hours = fields(row["stop_ts"].text(), ',');
  return hours.empty() ? "" : hours.front();
}
bool ForeNotice::isRead() const { return mark(*this).value().text() == stop(); }
void ForeNotice::markRead() const { mark(*this).set(stop()); }

std::vector<ForeNotice> foreNotices() {
  std::vector<ForeNotice> all;
  for (const Json& row : Uinfo::getInfoFromLocal(kNotices))
    if (const ForeNotice notice{row}; row["open"].whole() == 1 && (notice.kind() == ForeNotice::Season || notice.kind() == ForeNotice::Merge))
      all.push_back(notice);
  return all;
}
