// The card of a player: who he is, his heroes, and his strength beside the player's own.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"
#include "game/items/info_tip.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/lady.h"
#include "game/player/portraits.h"
#include "game/player/profile.h"
#include "game/player/records.h"
#include "game/state/state_look.h"
#include "game/ui/choice.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

enum Page { Heroes, Power };
constexpr const char* kSources[] = {"武将", "装备", "科技", "国器", "爵位", "女将", "兵书", "将星"};   // of power
constexpr size_t kAlways = 5;                              // the others are compared only where one of the two has any

int64_t ownUid() { return User::profile().uid(); }

struct Part {
  const char* source;
  int64_t his = 0, mine = 0;
};

class ProfileCard : public Dialog {
 public:
  ProfileCard() {
    for (const char* way : {"btn_back", "shade"}) ui[way].onTap([this] { close(); });
    ui["btn_up"].onTap([this] { pages.choose(Heroes); });
    ui["btn_detail"].onTap([this] { pages.choose(Power); });
    ui["btn_mail"].onTap([this] {
      if (!player) return;
      openDialog("personal_mail", player.row);
      close();
    });
    ui["img_designation"].onTap(
        [this] { InfoTip::showTip_RTE(runs("击杀敌军{1}个", {Colors::GREEN}, {player.row["hit_fly_number_need"].whole()}), ui["img_designation"]); });
  }

 private:
  void open(const Args& given) override {
    uid = given.el(1).whole();
    player = {};
    heroes = {};
    his = {};
    mine = {};
    ui["btn_mail"].show(!isOwn()).grey(!mayWriteTo(uid, Tell::Silent));
    ui["btn_detail"].text(tr(isOwn() ? "战力评分" : "战力对比"));
    pages.start(Heroes);
    refresh();
    fetch(uid, [this](const Reply& reply) {
      Json record = reply.el(2);
      record.set("uid", uid);
      player = {record};
      heroes = reply.el(3);
      his = numbers(reply.el(4).text());
      refresh();
    });
    if (!isOwn())
      fetch(ownUid(), [this](const Reply& reply) {
        mine = numbers(reply.el(4).text());
        refresh();
      });
  }

  void fetch(int64_t whom, const OnReply& take) {
    ask(shown, Request("getTargetPlayerInfo", whom).failed([this] { close(); }), take);
  }

  bool isOwn() const { return uid == ownUid(); }

  void refresh() override {
    drawCard();
    fillGrid(ui["pnl_heroes"], "other_player_info_hero_item", heroes, drawHeroOf, {.columns = 3});
    if (isOwn())
      drawOwn();
    else
      drawComparison();
  }

  void drawCard() const {
    const Json& row = player.row;
    const auto known = [this](const std::string& text) { return player ? text : std::string("-"); };
    const Widget head = ui["head"];
    const int frame = row["frame"].as<int>(), title = row["designation_id"].as<int>();
    head["face"].show(static_cast<bool>(player));
    loadPlayerHead(head["face"], player.head());
    addHeadFrame(head["face"], ConfigData::find("new_inner_frame", frame) ? frame : 0, head["frame"], "look/portrait-own.png");
    ui["img_designation"].show(frame <= 0 && title >= 1 && title <= 7).picture(fmt::format("ui_hp/icon/icon_040{}.png", 7 - std::clamp(title, 1, 7)));
    ui["img_state"].show(static_cast<bool>(player)).picture(stateLook(player.state()).flag);
    ui["lbl_lv"].text(player ? fmt::format("Lv.{}", player.level()) : "");
    ui["lbl_name"].text(known(player.name()));
    ui["lbl_chief"].text(known(Profile{row}.post() != 0 ? chief_name(Profile{row}.post()) : tr("无")));
    ui["lbl_office"].text(known(player ? ConfigData::getOfficeName(player.office()) : ""));
    ui["lbl_area"].text(known(ConfigData::find("world_area", Profile{row}.area()).text()));
    ui["lbl_kill"].text(known(countText(row["hit_fly_number"].whole())));
    ui["lbl_power"].text(countText(Profile{row}.power()));
    const std::string sign = row["usign"].text();
    ui["lbl_sign"].text(tr("签名档：{1}", {sign.empty() ? tr("暂无") : quoted(sign)}));
  }

  static void drawHeroOf(const Widget& cell, const Json& row) {
    const Hero who{row};
    const int id = who.id(), lady = Lady{row}.id();
    const Json known = ConfigData::find("monst", id), robe = ConfigData::find("hero_skin", row["skin"].whole());
    const std::string name = ConfigData::find("hero", id) ? ConfigData::getHeroName(id) : "";
    drawHero(cell["portrait"],
             {.id = id, .quality = who.quality(), .troop = Hero{known}.troop(), .portrait = getHeroHeadPath(Hero{robe ? robe : known}.picture())});
    setMightIconByHeroType(cell["portrait"], row);
    cell["lbl_name"].text(tr("Lv.{1} {2}", {who.level(), name})).color(Colors::hero(who.quality()));
    cell["lbl_female"].text(ConfigData::find("female_hero", lady)["fh_name"].text());
  }

  std::vector<Part> parts() const {
    std::vector<Part> all;
    for (size_t place = 0; place < std::min(his.size(), std::size(kSources)); ++place)
      all.push_back({kSources[place], his[place], place < mine.size() ? mine[place] : 0});
    return all;
  }

  void drawOwn() const {
    std::vector<Part> all = parts();
    std::erase_if(all, [](const Part& part) { return part.his == 0; });
    fillList(ui["list_own"], "power_line", all, [](const Widget& line, const Part& part) {
      line["lbl_title"].text(tr(part.source));
      line["lbl_value"].text(countText(part.his));
    });
  }

  void drawComparison() const {
    std::vector<Part> all = mine.empty() ? std::vector<Part>() : parts();
    for (size_t place = all.size(); place-- > kAlways;)
      if (all[place].his == 0 && all[place].mine == 0) all.erase(all.begin() + static_cast<std::ptrdiff_t>(place));
    fillList(ui["list_compare"], "other_player_info_DuibiItem", all, [](const Widget& line, const Part& part) {
      const bool leads = part.mine > part.his;
      line["lbl_title"].text(tr(part.source));
      line["lbl_his"].text(countText(part.his));
      line["lbl_mine"].text(countText(part.mine));
      line["img_arrow"].show(part.mine != part.his).picture(leads ? "ui_hp/icon/icon_0155.png" : "ui_hp/icon/icon_0156.png");
      line["lbl_diff"].show(part.mine != part.his).text(countText(std::abs(part.mine - part.his)));
      line["lbl_diff"].color(leads ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::RED);
    });
  }

  int64_t uid = 0;
  Profile player{};                                        // nobody until he has come
  Json heroes;
  std::vector<int64_t> his, mine;                          // power, by its sources
  Choice pages{[this](int page, bool on) { setTabButtonFontColor(ui[page == Heroes ? "btn_up" : "btn_detail"], on); },
               [this](int page) {
                 ui["pnl_heroes"].show(page == Heroes);
                 ui["pnl_compare"].show(page == Power && !isOwn());
                 ui["pnl_own"].show(page == Power && isOwn());
               }};
};
const DialogEntry<ProfileCard> entry{"other_player_info", {.layout = "other_player_info", .sample = {2003}}};

}  // namespace
