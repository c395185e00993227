#pragma once
#include "game/ui/runs.h"

// What those who run the servers tell, or in the middle why there is nothing.
inline void writeNews(const Widget& scroll, const Json& news, const Runs& text) {
  constexpr Color kInk{82, 62, 52};
  if (news && news.size() > 0) return void(writeScrolling(scroll, text));
  write(scroll, runs(news ? "暂无系统公告" : "获取服务器公告失败", {kInk}, {}, 24), kCentred);
}
