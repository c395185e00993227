#pragma once
#include <cstdint>
#include <string>

// How a span of time is written. 90061 seconds: "1d 01:01:01", "25:01:01", " 1D:01:01:01", ...
enum class TimeText {
  Clock,                                                   // "01:02:05", from a day up " 1D:01:02:05"
  DayClock,                                                // always with days: " 0D:01:02:05"
  ShortClock,                                              // hours only when there are any: "02:05"
  LongClock,                                               // "1d 01:02:05"
  HourClock,                                               // days folded into hours: "25:02:05"
  MinuteSecond,                                            // "62:05"
  Words,                                                   // "1小时2分钟5秒"; nothing for 0
  HourWords,                                               // "25小时2分钟5秒"; nothing for 0
  AllWords,                                                // "0天1时2分5秒"
  WordsToMinute,                                           // "1小时2分钟", "0分钟"
  WordsToHour,                                             // "1天0小时"
  RoughWords,                                              // the same, but "59分钟" in the last hour
  LargestWord,                                             // "1小时"
  Ago,                                                     // "3小时前"
};
std::string timeText(int64_t seconds, TimeText = TimeText::Clock);

enum class Short { FourDigits, ThreeDigits, SixDigits };   // 12K from 10,000; 1K from 1,000; 1000K from 1,000,000
std::string numberFormat(int64_t number, Short = Short::FourDigits);
std::string countText(int64_t count);                      // "12,400"

// In the time zone of the device.
std::string dateText(int64_t stamp);                       // "3月5日9:07"
std::string dateText(int64_t from, int64_t to);            // "3月5日 9:07-18:30"
std::string dateClock(int64_t stamp);                      // "03-07 09:05"
