// Which of several roles to play: those on one branch server, or one on each of several.
#include "engine/time.h"
#include "game/config/lookups.h"
#include "game/platform/profile.h"
#include "game/player/portraits.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/choice.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"
#include "game/ui/runs.h"

namespace {

// The list grows with its rows up to this many and scrolls beyond: three roles make it 441 high,
// five or more 735.
constexpr int kMostRows = 5;
constexpr float kRow = 147, kWidth = 610;

std::string minuteText(int64_t stamp) { return Time::text(stamp, "%Y-%m-%d %H:%M"); }

// What the two lists differ in.
struct Kind {
  Json (*role)(const Json& entry);
  Json (*answer)(const Json& entry);
  int64_t (*banned)(const Json& entry);                    // 0: he may play; above: until then; below: for ever
};
constexpr Kind kOnOneServer{[](const Json& entry) { return entry; }, [](const Json& entry) { return entry[Profile::kUid]; },
                            [](const Json& entry) -> int64_t {
                              // The ban flag decides first: ban 0 gives 0 whatever ban_ts says.
                              // With ban 1, a ban_ts of 1800000000 is returned as it is, and one
                              // of 0 becomes -1.
                              const int64_t until = entry["ban_ts"].whole();
                              return entry["ban"].whole() == 0 ? 0 : until > 0 ? until : -1;
                            }};
// Here an entry is a whole server record with the role inside it. The record is the answer, since
// the caller needs its address to go on, and banTs already follows the rule of banned.
constexpr Kind kOnSeveral{[](const Json& entry) { return entry["playerinfo"]; }, [](const Json& entry) { return entry; },
                          [](const Json& entry) { return entry["banTs"].whole(); }};

// One dialog serves both lists; whatever depends on the form of an entry goes through kind.
class ChooseAccount : public Dialog {
  const Kind& kind;
  Json list;
  std::function<void(const Json&)> chosen;
  std::vector<Widget> cells;
  // Keys count from 0 and are indexes into cells, so cells must be filled before a choice is made.
  Choice choice{[this](int key, bool on) { cells[static_cast<size_t>(key)]["img_choose"].show(on); }, [](int) {}};

 public:
  explicit ChooseAccount(const Kind& row) : kind(row) {
    ui["btn_enter"].onTap([this] {
      // Callback and entry are copied out before close(), so the answer runs after the dialog has
      // gone from the screen and may open the next one.
      const auto answer = chosen;
      // The choice counts from 0 and the list from 1: key 0 is el(1). Where there is no such
      // entry, nothing is answered.
      const Json entry = list.el(choice.chosen() + 1);
      close();
      if (entry) answer(kind.answer(entry));
    });
    ui["btn_back"].onTap(GameUI::logout);
  }

 private:
  void open(const Args& args) override {
    list = args.el(1);
    chosen = args.call(2);
    ui["list_account"].size({kWidth, kRow * static_cast<float>(std::min<int64_t>(list.size(), kMostRows))});
    cells = renewCells(ui["list_account"], "ChooseAccount-Item", static_cast<size_t>(list.size()));
    for (int i = 0; i < static_cast<int>(cells.size()); ++i) draw(cells[static_cast<size_t>(i)], i);
    // The first role is marked from the start, so the button has an answer without a tap. An empty
    // list has no cell to mark.
    if (!cells.empty()) choice.start(0);
  }

  void draw(const Widget& cell, int place) {
    const Json entry = list.el(place + 1);
    const Profile role{kind.role(entry)};
    const int state = role.state();
    const int64_t banned = kind.banned(entry);
    loadPlayerHead(cell["face"], role.head(), HeadForm::Small, {.gray = true});
    // Only states 1 to 3 have a flag here; for another value the picture stays as it is.
    if (state >= 1 && state <= 3) cell["img_state"].picture(stateLook(state).flag);
    cell["lbl_vip"].text(fmt::format("v{}", role.vip()));
    cell["lbl_name"].text(role.name());
    cell["lbl_office"].text(tr("爵位:{1}", {ConfigData::getOfficeName(role.office())}));
    cell["lbl_lv"].text(tr("等级:{1}", {role.level()}));
    // The same line shows the last login, the end of a ban or a ban for ever. A banned role can
    // still be chosen here; the server has the last word.
    cell["lbl_login_ts"].text(banned == 0  ? tr("最后登录时间:{1}", {minuteText(role.row["last_ts"].whole())})
                              : banned > 0 ? tr("解封时间:{1}", {minuteText(banned)})
                                           : tr("永久封禁"));
    cell["lbl_login_ts"].color(banned ? Color{200, 20, 10} : Color{122, 100, 72});
    // Marks start hidden, and open() turns on the first one after the drawing.
    cell["img_choose"].hide();
    cell.onTap([this, place] { choice.choose(place); });
  }
};

const Json roles = Json::parse(R"([
  {"uid": 1, "uname": "青州牧", "ulevel": 32, "uphoto": 3, "ustate": 1, "vip": 5, "uoffice_lv": 4, "last_ts": 1700000000},
  {"uid": 2, "uname": "听雨楼主人", "ulevel": 8, "uphoto": 7, "ustate": 3, "uoffice_lv": 1, "ban": 1, "ban_ts": 1800000000}])");
const DialogEntry<ChooseAccount> one{"ChooseAccount", {.layout = "ChooseAccount", .sample = {roles}}, kOnOneServer};
// The samples cover the branches: a free role, one banned until a date in the first list, and the
// same role banned for ever here.
const DialogEntry<ChooseAccount> several{
    "ChooseAccount2",
    {.layout = "ChooseAccount",
     .sample = {Json::array({Json::map({{"playerinfo", roles.el(1)}}), Json::map({{"playerinfo", roles.el(2)}, {"banTs", -1}})})}},
    kOnSeveral};

}  // namespace
