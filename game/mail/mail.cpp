#include "game/mail/mail.h"

#include <chrono>

#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/platform/user.h"
#include "game/player/records.h"

namespace {

std::string written(const Json& text) {                    // by the server, with the name of the game
  constexpr std::string_view kGame = "<game>";
  std::string all = CommonUtil::trasnlateSvcStr(text.text());
  const std::string name = Config::getGameName();
  for (size_t at = all.find(kGame); at != std::string::npos; at = all.find(kGame, at + name.size())) all.replace(at, kGame.size(), name);
  return all;
}

Json translated(const Json& value) {                       // each of its texts: none can break the record that way
  if (value.kind() == Json::Kind::Text) return CommonUtil::trasnlateSvcStr(value.text());
  Json all = value;
  for (const std::string& field : value.fields()) all.set(field, translated(value[field]));
  return all;
}

}  // namespace

std::string Mail::title() const { return written(row["title"]); }
std::string Mail::text() const { return written(row["content"]); }
Json Mail::content() const {
  const Json own = Json::parse(row["content"].text());
  return type() == MailType::PRIVATE ? own : translated(own);      // what a player wrote stays as he wrote it
}

std::string mailTime(const Json& record, int64_t earlier) {
  using namespace std::chrono;
  constexpr int64_t kYear = 31'536'000;
  if (!record["ts"]) return "";
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
  const int read = std::sscanf(record["date"].text().c_str(), "%4d-%2d-%2d %2d:%2d:%2d", &year, &month, &day, &hour, &minute, &second);
  const year_month_day date = std::chrono::year{year} / month / day;
  if (read != 6 || !date.ok()) return "--";
  const auto then = sys_days{date} + hours{hour} + minutes{minute} + seconds{second - std::clamp(earlier, -kYear, kYear)};
  const year_month_day its{floor<days>(then)};
  const hh_mm_ss clock{then - floor<days>(then)};
  return fmt::format("{:02}-{:02} {:02}:{:02}", static_cast<unsigned>(its.month()), static_cast<unsigned>(its.day()), clock.hours().count(),
                     clock.minutes().count());
}

std::string daysLeft(const Json& record) {
  constexpr int64_t kDay = 86400, kKept = 7;
  if (!record["ts"]) return "";
  return tr("邮件{1}天后删除", {std::clamp<int64_t>(kKept - (getSvcTime() - record["ts"].whole()) / kDay, 0, kKept)});
}

int64_t ownUid() { return User::profile().uid(); }
