#pragma once
#include "game/ui/runs.h"

// Why there is no news from those who run the servers, or nothing where there is some.
inline Runs noNews(const Json& news) {
  constexpr Color kInk{82, 62, 52};
  if (news && news.size() > 0) return {};
  return runs(news ? "暂无系统公告" : "获取服务器公告失败\n", {kInk}, {}, 24);
}
