// What is in force in the city, and what has happened in and around it lately. From here he protects it, and hires builders.
#include "game/config/config_data.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/item_select.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/player/server_texts.h"
#include "game/ui/chat_text.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kProtection[] = {11006, 11007};
constexpr int64_t kProtects[] = {28800, 86400};            // seconds

enum Section { InForce, War, City };
// none: what follows "暂无"; other languages say it in a sentence of its own.
constexpr struct {
  const char *name, *cell, *none, *picture;
} kSections[] = {{"增益信息", "Office_buff_item", "增益信息〔none〕", "empty/stars.png"},
                 {"军事信息", "Office_military_item", "军事信息〔none〕", "empty/camp.png"},
                 {"城内信息", "Office_city_item", "城内信息〔none〕", "empty/tea.png"}};

bool isTeam(const Json& row) { return static_cast<bool>(row["build_team_ts"]); }
bool isProtection(const Json& row) { return !isTeam(row) && row["pro_ts"]; }

std::string nameOf(const Json& row) {
  if (isTeam(row)) return tr("商用建造队");
  return isProtection(row) ? tr("城池保护") : ConfigData::row("buff_user", row["buff"]["buffid"].whole())["desc"].text();
}
int64_t endOf(const Json& row) {                           // 0 where it has never begun
  if (isTeam(row)) return row["state"].text() == "lock" ? 0 : row["build_team_ts"].whole();
  return isProtection(row) ? row["pro_ts"].whole() : row["buff"]["endts"].whole();
}

const char* reportOf(int64_t mail) {                       // the page of the mailbox that opens it
  if (mail == MailType::BATTLE_STATE || mail == MailType::BATTLE_CITY) return "battle";
  return mail == MailType::IVT ? "ivt" : nullptr;
}

class OfficeInCity : public Dialog {
  void open(const Args& given) override {                  // the three lists, and what to do when he leaves
    lists = given.el(1);
    left = given.call(2);
    refresh();
    shown.every(1, [this] { drawRows(InForce); });
  }
  void closed() override { left({}); }

  void refresh() override {
    fillList(ui["list"], "Office_city", kSections, [this](const Widget& cell, const auto& section, int place) {
      sections[place - 1] = cell;
      cell["lbl_title"].text(tr(section.name));
      cell["lbl_none"].text(tr("暂无{1}", {tr(section.none)}));
      cell["img_none"].picture(section.picture);
      drawRows(static_cast<Section>(place - 1));
    });
  }

  void drawRows(Section section) {
    const Json rows = lists.el(section + 1);
    sections[section]["row_none"].show(rows.size() == 0);
    fillList(sections[section]["rows"], kSections[section].cell, rows, [this, section](const Widget& cell, const Json& row, int place) {
      cell["img_stripe"].show(place % 2 == 0);
      if (section == InForce)
        drawInForce(cell, row, place);
      else
        drawNews(cell, row);
    });
  }

  void drawInForce(const Widget& cell, const Json& row, int64_t place) {
    using namespace LightWindowTxtColor;
    const int64_t rest = endOf(row) - getSvcTime();
    const bool isOffered = isTeam(row) || isProtection(row), isOff = isOffered && rest < 0;
    cell["lbl_name"].text(nameOf(row));
    cell["lbl_state"].text(isOff ? tr("未开启〔off〕") : tr("剩余时间  {1}", {timeText(std::max<int64_t>(0, rest), TimeText::LongClock)}));
    cell["lbl_state"].color(isOff ? RED : GREEN);
    const auto act = [this, place, team = isTeam(row)] {
      if (team)
        rent(place);
      else
        protect(place);
    };
    cell["btn_open"].show(isOff).onTap(act);
    cell["btn_extend"].show(isOffered && !isOff).onTap(act);
    cell["btn_extend"].text(tr(isTeam(row) ? "已开启" : "延长")).enable(!isTeam(row));
  }

  void drawNews(const Widget& cell, const Json& row) const {
    constexpr float kWidth = 350, kLowest = 60;
    const Runs text = delegateMsg2(bareLocation(ConfigData::decodeSvcMsg(row["msg"].text())), 24, LightWindowTxtColor::CUSTOM, Ground::Paper);
    cell["lbl_time"].text(fmt::format("[{}]", dateClock(row["ts"].whole())));
    cell["pnl_msg"].size({kWidth, std::max(kLowest, textSize(text, kWidth).height)});
    write(cell["pnl_msg"], text, kRight);
    if (!cell.has("btn_mail")) return;
    cell["btn_mail"].onTap([mail = row["mid"].whole(), report = reportOf(row["mtype"].whole())] {
      if (report)
        openDialog("Mail", mail, report);
      else
        openDialog("Mail", mail);
    });
  }

  void change(int64_t place, const char* field, const Json& value) {
    Json all = lists.el(1), row = all.el(static_cast<int>(place));
    row.set(field, value);
    if (isTeam(row)) row.set("state", "");
    all.set(std::to_string(place), row);
    lists.set("1", all);
    drawRows(InForce);
  }

  void protect(int64_t place) {
    const auto send = [this, place](const Request& request, int slot) {
      const int64_t more = kProtects[slot - 1];
      const auto book = [more](const Reply&) {
        Uinfo::setProtectTs(std::max(Uinfo::getProtectTs(), getSvcTime()) + more);
        refetch(session(), {InfoType::ITEM});
        Uinfo::getItemNumByServer(session(), GOLD);
        tell(Tell::Toast, runs("城池保护时间增加{1}", {}, {timeText(more, TimeText::WordsToHour)}));
      };
      ask(shown, Request(request).store(book), [this, place, more](const Reply&) {
        const int64_t end = lists.el(1).el(static_cast<int>(place))["pro_ts"].whole();
        change(place, "pro_ts", std::max(end, getSvcTime()) + more);
      });
    };
    ItemSelect::show(shown, {.items = {std::begin(kProtection), std::end(kProtection)},
                             .title = tr("开启城池保护"),
                             .use = [send](int slot, int item, int) { send(Request("useItem", item, 1), slot); },
                             .buy = [send](int slot) { send(Request("doLockCastleByGold", slot), slot); },
                             .source = {.screen = UI_TYPE::STATE_IN_CITY, .way = WAY_TYPE::BE_AVOID_ATTACKED}});
  }

  void rent(int64_t place) {
    const std::function<void(const Json&)> rented = shown.guard([this, place](const Json& reply) {
      if (const int64_t end = rows::find(reply.el(3), "team_id", 2)["team_endts"].whole()) change(place, "build_team_ts", end);
    });
    openDialog("BuildingTeamAdd", rented);
  }

  Json lists{};
  std::function<void(const Json&)> left{};
  Widget sections[std::size(kSections)]{};
};
const Json sample = Json::parse(R"([[{"build_team_ts": 1, "state": "lock"}, {"pro_ts": 1}], [], []])");
const DialogEntry<OfficeInCity> entry{"OfficeInCity", {.layout = "OfficeInCity", .title = "内政总览", .help = HelpID::OFFICE, .sample = {sample}}};

}  // namespace
