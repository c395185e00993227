#include "game/player/ranking.h"

#include "game/player/uinfo.h"
#include "game/state/state_look.h"

RankRow readRank(const Json& row) {
  const int64_t uid = row["uid"].whole();
  return {.rank = std::max(0, row["rank"].as<int>()),
          .uid = uid,
          .name = row["uname"].text(),
          .state = row["ustate"].as<int>(),
          .score = row["score"].whole(),
          .own = uid > 0 && uid == Uinfo::getInfoFromLocal(InfoType::PLAYER)["uid"].whole(),
          .reward = getRewardTable(row["reward"])};
}

Color drawRank(const Widget& cell, const RankRow& row) {
  namespace Dark = DarkWindowTxtColor;
  constexpr Palette kPlaces{Dark::CUSTOM, Dark::PURPLE, Dark::RED, Dark::GOLD};
  const Color color = row.own ? Dark::GREEN : kPlaces[row.rank];
  const std::pair<const char*, std::string> kTexts[] = {{"lbl_rank", row.rank ? std::to_string(row.rank) : tr("无")},
                                                        {"lbl_name", row.name},
                                                        {"lbl_score", std::to_string(row.score)},
                                                        {"lbl_reward", getRewardStr(rewardList(row.reward))}};
  for (const auto& [part, text] : kTexts) cell[part].text(text).color(color);
  cell["img_own"].show(row.own);
  cell["img_state"].show(row.state > 0).picture(stateLook(row.state).flag);
  return color;
}
