// The new imperial city is announced: how long still, and what will change.
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"
#include "game/ui/side_column.h"
#include "game/world/territory.h"

namespace {

// The column entry has a text only while the opening lies ahead: at left == 0 the lambda already
// returns nullopt. The time is worked out anew on each call, so nothing here has to be stopped
// when the moment comes.
const Loads entry{Loads::WORLD, [] {
                    mapSide().add(session(), {.place = 20,
                                              .picture = "map/title/title_3.jpg",
                                              .text = []() -> std::optional<std::string> {
                                                const int64_t left = Territory::opening() - getSvcTime();
                                                return left > 0 ? std::optional(tr("开启倒计时{1}〔capital〕", {timeText(left)})) : std::nullopt;
                                              },
                                              .tap = [] { openDialog("new_capital_mng_ui"); }});
                  }};

class NewCapital : public Dialog {
 public:
  NewCapital() {
    // A tap on the description closes the dialog too, not just one beside it.
    for (const char* part : {"shade", "frame", "pnl_desc"}) ui[part].onTap([this] { close(); });
  }

 private:
  void refresh() override {
    constexpr Color kInk{82, 62, 52}, kCall{153, 61, 41};
    constexpr float kSize = 24;
    // The bar in the text parts it into runs that take the colours in turn: everything up to the
    // last appeal is in kInk, the appeal itself in kCall.
    writeScrolling(ui["pnl_desc"], runs("    战火重燃，风云再起！争霸大业即将进入全新时期\n\n"
                                        "    各位主公，皇城因为各路诸侯的进军而产生了全新的变动。新皇城开启之后，推出新等级的采集地块。"
                                        "皇城内中圈各大名城和洛阳将开始产出红图纸！主公间不再互相争抢，均有征收图纸的机会。\n\n"
                                        "    除此之外，新皇城内主公需要凭借自己的努力来划分地盘，只能占领了地块，才能对相邻地块的城池发起国战与城战。"
                                        "不过采集、攻打流寇等均不受此影响。\n\n|    希望各位主公速速招兵买马参与新的皇城竞争！",
                                        {kInk, kCall}, {}, kSize));
    const int64_t opening = Territory::opening();
    const Time::Calendar day = Time::calendar(opening);
    // The title is hidden while no opening is known, so the date worked out from 0 is not seen.
    // Only opening > 0 is tested, not the clock, so the title stays after the day has passed.
    write(ui["pnl_title"].show(opening > 0),
          runs("新皇城玩法将于|{1}年{2}月{3}日|开启", {kWhite, DarkWindowTxtColor::GREEN, kWhite}, {day.year, day.month, day.day}, kSize), kCentred);
  }
};
const DialogEntry<NewCapital> dialog{"new_capital_mng_ui", {.layout = "new_capital_mng_ui"}};

}  // namespace
