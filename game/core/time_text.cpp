/*
 * Turns seconds, amounts and time stamps into the texts the player sees. timeText() takes the sign
 * off, splits the rest into a Span and lets the style choose the parts. Several styles call
 * timeText() again: they pass on the signed number, or write the sign themselves and pass on the
 * unsigned rest, so that it appears once. Texts with units go through tr() and listText(), which
 * leaves order and blanks to the language, while the plain clocks are formatted directly.
 */
#include "game/core/time_text.h"

#include "engine/time.h"
#include "game/core/texts.h"

namespace {

// Expects a number that is not negative. Hours, minutes and seconds are remainders, so 90061 gives
// 1, 1, 1, 1; a style that folds days into hours must divide the whole number again.
struct Span {
  int64_t days, hours, minutes, seconds;
  explicit Span(int64_t all) : days(all / 86400), hours(all / 3600 % 24), minutes(all / 60 % 60), seconds(all % 60) {}
};

using Part = std::pair<int64_t, const char*>;              // a number and its unit

std::string words(std::initializer_list<Part> parts) {     // without those that are 0
  std::vector<std::string> all;
  for (const auto& [number, unit] : parts)
    if (number > 0) all.push_back(tr(unit, {number}));
  return listText(all, "");
}

// The rest is cut off, not rounded: 7384 seconds are "2小时". Below a minute words() answers, so 0
// gives an empty text.
std::string largest(const Span& span) {
  for (const auto& [number, unit] : {Part(span.days, "{1}天"), {span.hours, "{1}小时"}, {span.minutes, "{1}分钟"}})
    if (number > 0) return tr(unit, {number});
  return words({{span.seconds, "{1}秒"}});
}

// Less than a minute still counts as one minute ago, and from seven days on the number no longer
// matters.
std::string ago(const Span& span, const char* sign) {
  if (span.days >= 7) return sign + tr("一周前");
  for (const auto& [number, unit] : {Part(span.days, "{1}天前"), {span.hours, "{1}小时前"}, {span.minutes, "{1}分钟前"}})
    if (number > 0) return sign + tr(unit, {number});
  return tr("1分钟前");
}

// Tries the largest unit first and cuts the rest off: 12,345 with base 10 misses M, reaches 1,000
// * 10 and becomes "12K". Negative numbers reach no unit and are written in full.
std::string shortNumber(int64_t number, int64_t base) {    // base 1: a unit as soon as it fits; 10 and 1000 wait longer
  constexpr std::pair<int64_t, char> kUnits[] = {{1'000'000'000, 'B'}, {1'000'000, 'M'}, {1'000, 'K'}};
  for (const auto& [unit, letter] : kUnits)
    if (unit * base <= number) return std::to_string(number / unit) + letter;
  return std::to_string(number);
}

}  // namespace

std::string timeText(int64_t seconds, TimeText style) {
  const char* sign = seconds < 0 ? "-" : "";
  // The smallest int64_t has no positive counterpart, so it is raised by one before the sign is
  // turned.
  const int64_t all = seconds < 0 ? -std::max(seconds, -std::numeric_limits<int64_t>::max()) : seconds;
  const Span span(all);
  switch (style) {
    case TimeText::Clock:
      if (span.days > 0) return timeText(seconds, TimeText::DayClock);
      return fmt::format("{}{:02}:{:02}:{:02}", sign, span.hours, span.minutes, span.seconds);
    // Below ten days a blank in front keeps the width of two digits; that makes it a key of its
    // own in the table.
    case TimeText::DayClock: return sign + tr(span.days < 10 ? " {1}D:{2}" : "{1}D:{2}", {span.days, timeText(all % 86400, TimeText::HourClock)});
    case TimeText::ShortClock:
      if (all >= 3600) return timeText(seconds, TimeText::HourClock);
      return fmt::format("{}{:02}:{:02}", sign, span.minutes, span.seconds);
    case TimeText::LongClock:
      if (span.days == 0) return timeText(seconds, TimeText::HourClock);
      return sign + tr("{1}d {2}", {span.days, timeText(all % 86400, TimeText::HourClock)});
    case TimeText::HourClock: return fmt::format("{}{:02}:{:02}:{:02}", sign, all / 3600, span.minutes, span.seconds);
    case TimeText::MinuteSecond: return fmt::format("{}{:02}:{:02}", sign, all / 60, span.seconds);
    case TimeText::Words: return sign + words({{span.days, "{1}天"}, {span.hours, "{1}小时"}, {span.minutes, "{1}分钟"}, {span.seconds, "{1}秒"}});
    case TimeText::HourWords: return sign + words({{all / 3600, "{1}小时"}, {span.minutes, "{1}分钟"}, {span.seconds, "{1}秒"}});
    case TimeText::AllWords: return sign + tr("{1}天{2}时{3}分{4}秒", {span.days, span.hours, span.minutes, span.seconds});
    case TimeText::WordsToMinute:
      // Words would write nothing here, so the zero is written apart.
      if (all < 60) return tr("{1}分钟", {0});
      // Without its seconds the number leaves Words nothing to write behind the minutes: 3725
      // becomes 3720, "1小时2分钟".
      return timeText(seconds < 0 ? -(all - span.seconds) : all - span.seconds, TimeText::Words);
    case TimeText::WordsToHour: {
      const std::string hours = tr("{1}小时", {span.hours});
      return sign + (span.days > 0 ? listText({tr("{1}天", {span.days}), hours}, "") : hours);
    }
    case TimeText::RoughWords:
      if (all == 0) return tr("{1}秒", {0});
      return timeText(seconds, all < 3600 ? TimeText::LargestWord : TimeText::WordsToHour);
    case TimeText::LargestWord: return sign + largest(span);
    case TimeText::Ago: return ago(span, sign);
  }
  return "";
}

std::string numberFormat(int64_t number, Short style) {
  if (style == Short::SixDigits) return shortNumber(number, 1000);
  // From a billion on the base drops to 1, which gives "1B" where base 10 would give "1000M".
  return shortNumber(number, style == Short::ThreeDigits || number >= 1'000'000'000 ? 1 : 10);
}

std::string countText(int64_t count) {
  std::string text = std::to_string(count);
  // Goes from the back, so an inserted comma does not move the places still to come. The limit of
  // 1 for negative numbers keeps "-400" from becoming "-,400".
  for (int64_t place = std::ssize(text) - 3; place > (count < 0 ? 1 : 0); place -= 3) text.insert(static_cast<size_t>(place), ",");
  return text;
}

std::string dateText(int64_t stamp) {
  if (stamp < 0) return tr("0月0日0:00");
  const Time::Calendar day = Time::calendar(stamp);
  return tr("{1}月{2}日{3}:{4}", {day.month, day.day, day.hour, fmt::format("{:02}", day.minute)});
}

std::string dateText(int64_t from, int64_t to) {
  const Time::Calendar a = Time::calendar(from), b = Time::calendar(to);
  const std::string minute = fmt::format("{:02}", a.minute), lastMinute = fmt::format("{:02}", b.minute);
  // The year is compared too, or the same date a year later would pass for one day.
  if (a.year == b.year && a.month == b.month && a.day == b.day)
    return tr("{1}月{2}日 {3}:{4}-{5}:{6}", {a.month, a.day, a.hour, minute, b.hour, lastMinute});
  return tr("{1}月{2}日 {3}:{4}-{5}月{6}日 {7}:{8}", {a.month, a.day, a.hour, minute, b.month, b.day, b.hour, lastMinute});
}

std::string dateClock(int64_t stamp) {
  const Time::Calendar day = Time::calendar(stamp);
  return fmt::format("{:02}-{:02} {:02}:{:02}", day.month, day.day, day.hour, day.minute);
}
