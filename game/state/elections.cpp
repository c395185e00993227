// The officials of a state, and how its members elect them: they enrol, they vote, they see who holds office.
#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/spend.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/player/vip.h"
#include "game/state/offices.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// The numbers are the server's "step", and their order counts: fetch compares against Closed and
// Serve to refuse a number outside the range.
enum Step : int { Closed = 0, Enrol = 1, Vote = 2, Serve = 3 };
constexpr const char* kNobody = "ui_hp/images/img_049.png";
constexpr std::pair<Post::Id, const char*> kHeads[] = {
    {Post::King, "pnl_king_name"}, {Post::Chancellor, "pnl_prime_name"}, {Post::Strategist, "pnl_general_name"}};

// The king has a word of his own; offices 2 to 4 take their name from chief_name. Zero, a negative
// number or one above General gives "?".
std::string officeText(int office) { return office == Post::King ? tr("国王") : office > 0 && office <= Post::General ? chief_name(office) : "?"; }

struct Heads {                                             // of the columns
  const char *second, *third, *fourth;
};

// One dialog for the whole election. fetch keeps the server's answer in election, refresh draws
// from it the panel of the current step, and the deadline next fetches again when that step is
// over. Enrolling, voting and appointing count nothing here themselves; they lead back to fetch.
class Officials : public Dialog {
 public:
  Officials() {
    ui["btn_enroll"].onTap([this] { enrol(); });
    ui["btn_set_gnl"].onTap([this] {
      // The callback captures this dialog, so guard ties it to the dialog's scope; it renews the
      // list after the appointments.
      const Fn then = shown.guard([this] { fetch(); });
      openDialog("appointment_general", then);
    });
    ui["btn_check_prvg"].onTap([] { openDialog("state_chief_fnc"); });
  }

 private:
  void open(const Args&) override {
    // An empty election means that nothing has been shown yet. fetch relies on it at every
    // opening: without the reset a failed first question would be taken for a failed renewal and
    // leave old data on the screen.
    election = {};
    // Must stand before fetch, whose end handler uses next without testing it.
    next.emplace(shown, [this] { fetch(); });
    for (const char* view : {"pnl_enroll", "pnl_list", "btn_set_gnl", "time_count"}) ui[view].hide();
    // With no officials to find, each head gets the kNobody picture and an empty name until the
    // answer comes.
    drawHeads({});
    fetch();
  }

  void fetch() {
    const auto leave = [this](const char* why) {
      close();
      tell(Tell::Window, runs(why));
    };
    const auto ended = [this](bool ok) {
      // A first question that fails closes the dialog. After a failed renewal election still holds
      // the former answer, and the deadline is set from that.
      if (!ok && !election) return close();
      next->due(election["next_step_ts"].whole());
    };
    Request question("getStateElectionInfo");
    question.wait(Wait::Quiet).tell(election ? Tell::Silent : Tell::Window).ended(ended);  // what he sees stays when it can't be renewed
    ask(shown, std::move(question), [this, leave](const Reply& reply) {
      election = reply.el(2);
      const auto step = election["step"].as<Step>();
      // Closed is a regular answer with its own explanation; a number outside the enum is reported
      // as bad data. Both leave before refresh.
      if (step == Closed) return leave("州城开放时开启国家官员");
      if (step < Closed || step > Serve) return leave("数据异常");
      refresh();
    });
  }

  // Voting and serving share pnl_list and its cells, so drawCandidates and drawOfficials each have
  // to set the headings and show or hide the widgets that the other one uses.
  void refresh() override {
    const auto step = election["step"].as<Step>();
    ui["pnl_enroll"].show(step == Enrol);
    ui["pnl_list"].show(step == Vote || step == Serve);
    ui["pnl_vote_info"].show(step == Vote);
    ui["btn_set_gnl"].show(step == Serve && Uinfo::getPchief() == Post::King);
    // Before anybody serves, an empty list is passed on purpose, which clears the portraits of the
    // former officials.
    drawHeads(step == Serve ? election["chief"] : Json());
    drawTime(step);
    if (step == Enrol) drawEnrolled();
    if (step == Vote) drawCandidates();
    if (step == Serve) drawOfficials();
  }

  void drawHeads(const Json& officials) {
    for (const auto& [office, name] : kHeads) {
      // Finds the first row whose uchief is this office; the office number also names the portrait
      // widget, as img_mbrIcon1 for the king.
      const Profile who{rows::find(officials, "uchief", office)};
      const Widget face = ui[fmt::format("img_mbrIcon{}", static_cast<int>(office))]["face"];
      if (who)
        loadPlayerHead(face, who.head());
      else
        face.picture(kNobody);
      ui[name].text(who.name());
    }
  }

  void drawTime(Step step) {
    constexpr Color kPale{222, 206, 176};
    const int64_t end = election["next_step_ts"].whole();
    ui["time_count"].show(step == Serve);
    if (step != Serve) {
      const char* const text = step == Enrol ? "投票倒计时:|{1}〔until it begins〕" : "投票倒计时:|{1}";
      // While they enrol or vote the title itself carries the countdown, so the method has to
      // return before the title is written with the player's own office.
      return countdown(shown, ui["pnl_title"], {.end = end, .pattern = runs(text, {kPale, DarkWindowTxtColor::GREEN}), .stand = kLeft});
    }
    write(ui["pnl_title"], runs("我的官职: {1}", {kPale}, {Uinfo::getPchief() > 0 ? chief_name(Uinfo::getPchief()) : tr("暂无")}), kLeft);
    countdown(shown, ui["time_count"], {.end = end, .style = TimeText::RoughWords, .pattern = runs("{1}后换届")});
  }

  // ---- Those who want an office

  void drawEnrolled() {
    constexpr int kInRow = 3;
    const Json all = election["sign"];
    ui["btn_enroll"].text(tr(election["is_sign"].flag() ? "已报名" : "参加竞选")).enable(!election["is_sign"].flag());
    std::vector<int64_t> lines;
    // Each list row stands for up to three people and holds the position of its first, counted
    // from 1: seven people give 1, 4 and 7.
    for (int64_t first = 1; first <= all.size(); first += kInRow) lines.push_back(first);
    fillList(ui["list_enroll"], "enroller_r", lines, [all](const Widget& cell, int64_t first) {
      for (int place = 0; place < kInRow; ++place) {
        const Profile who{all.el(first + place)};
        const Widget name = cell[fmt::format("cell_{}", place + 1)];
        // The last row may reach past the end. Of seven people, the row that starts at 7 also
        // looks for 8 and 9, and those cells are hidden.
        name.show(static_cast<bool>(who));
        name["lbl_name"].text(tr("Lv.{1}{2}", {who.level(), quoted(who.name())}));
      }
    });
  }

  void enrol() {
    constexpr int64_t kPrice = 100;
    const Question question{.text = runs("报名参选需要交付100元宝"), .yes = "确认"};
    spend(shown, {.cost = gold(kPrice), .question = question}, Request("signChiefStateElection").store(spentOf(GOLD, 2)), [this](const Reply&) {
      tell(Tell::Toast, runs("已参加竞选"));
      // Fetching again brings the new list and is_sign, which turns the button off.
      fetch();
    });
  }

  // ---- The vote

  static int64_t weight() { return voteWeight(Uinfo::getInfoFromLocal(InfoType::PLAYER)); }

  void setHeads(const Heads& heads) {
    ui["lbl_head2"].text(tr(heads.second));
    ui["lbl_head3"].text(tr(heads.third));
    ui["lbl_head4"].text(tr(heads.fourth));
  }
  // Fills the three columns that both lists have in common; the caller fills the rest of the cell.
  static void drawMember(const Widget& cell, const Json& row) {
    const Profile lord{row};
    cell["lbl_name"].text(lord.name());
    cell["lbl_lv"].text(fmt::format("Lv.{}", lord.level()));
    cell["lbl_power"].text(countText(lord.power()));
  }

  void drawCandidates() {
    constexpr Color kPale = DarkWindowTxtColor::CUSTOM, kGreen = DarkWindowTxtColor::GREEN;
    const bool hasVoted = election["is_vote"].flag();
    setHeads({"战力", "票数", "操作"});
    write(ui["pnl_vote1"],
          hasVoted ? runs("(已投票)", {DarkWindowTxtColor::RED})
                   : runs("主公当前可投票数:|{1}|(超时未投票则自动弃权)|(未投票)", {kPale, kGreen, kPale, kGreen}, {weight()}),
          kCentred);
    ui["lbl_vote2"].text(tr("官员选举会自动筛选本国战力排行前11名进行投票"));
    Json all = election["vote"];
    // The most votes come first, and a tie goes to the lower rank number: 8 votes at rank 9, then
    // 5 votes at rank 1, then 5 votes at rank 3.
    rows::sort(all, {{"count", Down}, {"rank", Up}});
    fillList(ui["list_mbr"], "mbr_item", all, [this, hasVoted](const Widget& cell, const Json& row) {
      drawMember(cell, row);
      cell["lbl_count"].text(row["count"].text()).color(LightWindowTxtColor::RED);
      cell["lbl_office"].hide();
      // A cell shows one of two buttons: the free vote until it has been cast, afterwards the one
      // that buys votes. The second turns grey below kVip, and buyVote tests the same limit and
      // names the level needed.
      cell["btn_call"].show(!hasVoted).onTap([this, row] { vote(row); });
      cell["btn_call_0"].show(hasVoted).grey(Uinfo::getUserVip() < kVip).onTap([this, row] { buyVote(row); });
    });
  }

  void vote(const Json& candidate) {
    // The weight is taken before the request because the answer sets uvote to 0. With office() 2,
    // VIP 3 and 4 ballots it is 2 + 1 + 3 + 4 = 10; worked out afterwards it would be 6, and thank
    // would name the wrong number.
    const Json name = Profile{candidate}.name(), votes = weight();
    const auto cast = [this, name, votes, uid = Profile{candidate}.uid()] {
      // Clears the ballots in the local record, from which weight() counts.
      const auto spendBallots = [](const Reply&) { changing(InfoType::PLAYER).set("uvote", 0); };
      ask(shown, Request("voteToStateElection", uid).once().store(spendBallots), [this, name, votes](const Reply&) { thank(name, votes); });
    };
    yesno(shown, {.text = runs("确定要投票给  {1}\n其得票数将+{2}", {}, {name, votes}), .yes = "确认"}, cast);
  }

  static constexpr int kVip = 2;                           // buys votes
  void buyVote(const Json& candidate) {
    if (Uinfo::getUserVip() < kVip) return tell(Tell::Window, runs("请提升至VIP2"));
    // The price comes with each election answer, and thank fetches a new one after a purchase, so
    // the next question names the price that holds then. A bought vote counts 1, whatever the
    // player's weight.
    const int64_t price = election["vote_gold"].whole();
    const Json name = Profile{candidate}.name();
    const Question question{.text = runs("花费{1}元宝可以增加1张选票\n确定要投给 {2}", {}, {price, name}), .yes = "确认"};
    spend(shown, {.cost = gold(price), .question = question}, Request("voteToStateElectionByGold", Profile{candidate}.uid()).store(spentOf(GOLD, 2)),
          [this, name](const Reply&) { thank(name, 1); });
  }

  void thank(const Json& name, const Json& votes) {
    tell(Tell::Toast, runs("投票成功！"));
    tell(Tell::Toast, runs("{1} 得票数+{2}", {}, {name, votes}));
    fetch();
  }

  // ---- Those who hold one

  void drawOfficials() {
    setHeads({"战力", "区域", "官职"});
    Json all = election["chief"];
    // The king comes first. Several generals share number 4, and among them the higher level
    // leads.
    rows::sort(all, {{"uchief", Up}, {"ulevel", Down}});
    fillList(ui["list_mbr"], "mbr_item", all, [](const Widget& cell, const Json& row) {
      const int area = Profile{row}.area();
      const Json name = ConfigData::find("world_area", area);
      drawMember(cell, row);
      // A negative area is unknown and grey; an area that world_area doesn't list shows "?".
      cell["lbl_count"].text(area < 0 ? tr("未知") : name ? name.text() : "?").color(area < 0 ? Colors::GRAY : LightWindowTxtColor::CUSTOM);
      for (const char* button : {"btn_call", "btn_call_0"}) cell[button].hide();
      cell["lbl_office"].show().text(officeText(Profile{row}.post()));
    });
  }

  Json election{};
  std::optional<Deadline> next{};                          // of its steps
};
const DialogEntry<Officials> entry{"state_mbr_next", {.layout = "state_mbr_next", .title = "国家官员", .help = HelpID::STATE_CHIEF}};

}  // namespace
