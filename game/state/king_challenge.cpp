/*
 * Shows who is nearest to the throne and lets the player fight him. open asks the server and keeps
 * the candidate, the player's own row, the end and the free attempts; draw shows them, challenge
 * checks and asks for consent or gold, and fight stores the new candidate and draws again. The
 * notice takes the panel's place when no election runs or the time is up.
 */
#include "game/state/king_challenge.h"

#include <algorithm>

#include "game/core/time_text.h"
#include "game/items/spend.h"
#include "game/platform/profile.h"
#include "game/player/portraits.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/ui/countdown.h"

KingChallenge::KingChallenge(Scope& scope, Widget place, Widget instead) : shown(scope), panel(std::move(place)), notice(std::move(instead)) {
  panel["btn_challenge"].onTap([this] { challenge(); });
}

void KingChallenge::open() {
  const bool runs = BattleSeasonOperate::isImperialCity() && StateInfo::isInNewImperialVote();
  panel.show(runs);
  notice.show(!runs);
  if (!runs) return;
  ask(shown, Request("getNewInnerStateElectionInfo").tell(Tell::Toast).once(), [this](const Reply& reply) {
    candidate = reply.el(2);
    own = reply.el(3);
    end = reply.el(4)["end_ts"].whole();
    free = reply.el(5).whole();
    draw();
  });
}

void KingChallenge::draw() {
  const bool hasOne = Profile{candidate}.uid() != 0;
  panel["pnl_challenge_inner"].show(hasOne);
  panel["pnl_challenge_inner_none"].show(!hasOne);
  // Grey only once a candidate is known; without one a tap still has a use, since challenge then
  // opens again.
  panel["btn_challenge"].grey(candidate && !own["attempt"]);
  panel["lbl_name"].text(Profile{candidate}.name());
  panel["lbl_power"].text(countText(Profile{candidate}.power()));
  panel["lbl_lv"].text(fmt::format("Lv{}", std::max<int64_t>(1, Profile{candidate}.level())));
  loadPlayerHead(panel["face"], std::max(1, Profile{candidate}.head()));
  // Attempts that were paid for also count as used, so 3 free and 5 used must show 0 and not -2.
  panel["lbl_attempt"].text(tr("剩余挑战次数:{1}", {std::max<int64_t>(0, free - own["attempt"].whole())}));
  panel["lbl_end"].text(hasOne ? tr("后，{1}将成为国王", {quoted(Profile{candidate}.name())}) : tr("后，王位争夺结束"));
  countdown(shown, panel["lbl_time"], {.end = end, .style = TimeText::HourClock}, [this] {
    panel.hide();
    notice.show();
  });
}

void KingChallenge::challenge() {
  constexpr float kLetters = 26;
  constexpr Color kInk = LightWindowTxtColor::CUSTOM, kRed = LightWindowTxtColor::RED;
  if (!candidate) return open();                           // the first answer has failed
  if (!own["attempt"]) return tell(Tell::Window, runs("战力排名低于50，不能发起挑战"));
  const Runs text = Profile{candidate}.power() == 0
                        ? runs("当前没有国王，挑战可直接成为国王候选")
                        : runs("您的麾下八名大将总战力为：|{1}|是否进行挑战?", {kInk, kRed, kInk}, {countText(Profile{own}.power())}, kLetters);
  yesno(shown, {.text = text}, [this] {
    // Worked out after the consent: with 3 free attempts the price is 0 up to the third, then 100,
    // 200 and so on.
    const int64_t price = challengePrice(free, own["attempt"].whole());
    if (price == 0) return fight();
    spend(shown, {.cost = gold(price), .question = {.text = runs("您的免费挑战次数已用完，是否花费{1}元宝挑战一次", {}, {price})}},
          [this] { fight(); });
  });
}

void KingChallenge::fight() {
  // Sends the uid and power that the player saw, and the server can answer that they are outdated.
  Request request("doNewInnerStateElectionAtk", Profile{candidate}.uid(), Profile{candidate}.power());
  ask(shown, request.tell(Tell::Toast).once().store(spentOf(GOLD, 4)), [this](const Reply& reply) {
    constexpr int kOutdated = -1, kWon = 1;
    const int64_t result = reply.el(2).whole();
    // An outdated candidate costs no attempt; the reply's candidate is taken over in either case.
    if (result != kOutdated) own.set("attempt", own["attempt"].whole() + 1);
    candidate = reply.el(3);
    draw();
    tell(Tell::Toast, runs(result == kWon ? "挑战成功" : result == kOutdated ? "国王候选信息过时" : "挑战失败"));
  });
}
