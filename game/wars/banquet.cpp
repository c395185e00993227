// After a war over the capital: the war god of the victors knows where the seized blueprints are buried. When his state has found all of its own, it
// gives a banquet.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/platform/profile.h"
#include "game/player/digging.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/wars/rules.h"
#include "game/world/capital.h"
#include "game/world/world.h"

namespace {

struct Words {                                             // by how often he has been asked
  const char *asked, *named;                               // named: with the place
};
constexpr Words kWords[] = {
    {"后生可畏！洛阳城头飘着我国的旗，老夫此生无憾了。你可认得老夫？", "多谢你来看我！昨夜我见{1}红光冲天，似有宝物出世，你快去瞧瞧吧！"},
    {"图纸？休想从老夫嘴里问出半个字！想当年，也只有美酒能撬开老夫的嘴，哈哈哈！", "好一坛杏花酿！嗝……老夫只告诉你，{1}的土里，埋着好东西……"},
    {"怎么又是你？上回着了你的道，这回老夫滴酒不沾！", "这琥珀春……当真是琥珀春？罢了罢了，{1}那边，你自己去挖吧……"},
    {"你还敢来！再不走，休怪老夫手中兵刃无情！", "千日醉！老夫等这一口等了半辈子……嗝，{1}，就在那里，可别说是老夫讲的……"},
};
constexpr const char* kUsedUp = "老夫知道的都告诉你了。且等旁人把图纸都挖齐，国宴一开，前来恭贺的人人都有一张金色图纸！";
constexpr const char *kWines[] = {"", "杏花酿", "琥珀春", "千日醉"}, *kGods[] = {"关山岳", "霍铁衣", "周破浪"};

std::string godOf(int state) { return state >= 1 && state <= 3 ? tr(kGods[state - 1]) : ""; }
std::string portraitOf(int state) {
  constexpr int kBefore = 429, kBeforeSeason = 7;
  return currentSeason().imperial ? fmt::format("ui_zh/img_0{}.png", kBeforeSeason + state)
                                  : fmt::format("ui_hp/images/img_0{}.png", kBefore + state);
}

class Banquet : public Dialog {
 public:
  Banquet() {
    for (const char* part : {"pnl_btn_0", "pnl_btn_1", "pnl_btn_2", "pnl_btn_3", "type_2"}) ui[part]["btn_close"].onTap([this] { close(); });
    for (const char* part : {"pnl_btn_0", "pnl_btn_1"}) ui[part]["btn_ok"].onTap([this] { ask(); });
    ui["pnl_btn_2"]["btn_ok"].onTap([this] { World::visit(Spot::of(told.el(5)["task"]), {}, World::Opens::Everything); });
    ui["pnl_btn_3"]["btn_ok"].hide();
    ui["btn_congratulate"].onTap([this] { congratulate(); });
  }

 private:
  void open(const Args&) override {
    told = {};
    shown.on(EventName::CPT_WAR_RFSH_D, [this](const Json&) {
      if (Capital::phase() != Capital::Phase::Banquet) close();
    });
    for (const char* view : {"type_1", "type_2"}) ui[view].hide();
    load();
  }

  void load() {
    Request question("getUserStateDinner");
    question.wait(Wait::Quiet).store([](const Reply& reply) { keepMyDig(reply.el(5)); }).failed([this] { close(); });
    ::ask(shown, std::move(question), [this](const Reply& reply) {
      told = reply;
      refresh();
    });
  }

  const Json owners() const { return told.el(2); }
  int64_t seized() const { return told.el(4).whole(); }
  Visit visit() const { return visitOf(told.el(5), Capital::holder() == Uinfo::getUState()); }

  void refresh() override {
    if (!told) return;
    const bool isFound = owners().size() >= seized();
    ui["type_1"].show(!isFound);
    ui["type_2"].show(isFound);
    if (isFound)
      drawBanquet();
    else
      drawVisit();
  }

  // ---- The war god

  void drawVisit() {
    const int victor = Capital::holder();
    if (!godOf(victor).empty()) ui["img_god"].picture(portraitOf(victor));
    write(ui["pnl_head"],
          runs("本届血战{1}抢获|{2}张红色图纸|({3}张已挖出)", {kWhite, DarkWindowTxtColor::RED, kWhite},
               {stateLook(Uinfo::getUState()).name, seized(), owners().size()}, 25),
          kCentred);
    const Visit now = visit();
    write(ui["pnl_text"], runs("{1}: ", {LightWindowTxtColor::RED}, {godOf(victor)}) + speech(now));
    for (int kind = 0; kind <= Visit::UsedUp; ++kind) ui[fmt::format("pnl_btn_{}", kind)].show(kind == now.kind);
    countdown(shown, ui["lbl_time1"], {.end = Capital::end(), .style = TimeText::ShortClock, .pattern = runs("倒计时  {1}")});
  }

  Runs speech(const Visit& now) const {
    constexpr Color kInk = LightWindowTxtColor::CUSTOM;
    const Words& words = kWords[now.round];
    if (now.kind == Visit::UsedUp) return runs(kUsedUp, {kInk});
    if (now.kind != Visit::Named) return runs(words.asked, {kInk});
    const Spot place = Spot::of(told.el(5)["task"]);
    return placed(words.named, {kInk}, {runs("[{1},{2}]", {LightWindowTxtColor::GREEN}, {place.x, place.y})});
  }

  void ask() {
    const Visit now = visit();
    const Items wine = now.price() > 0 ? gold(now.price()) : Items();
    const Runs question = wine.empty() ? Runs() : runs("是否花费{1}元宝购买{2}", {}, {now.price(), tr(kWines[now.round])});
    const auto named = [](const Reply&) { refetch(session(), {InfoType::MY_DIG}); };
    spend(shown, {.cost = wine, .question = {.text = question}}, Request("acceptDinnerTask").store(spent(wine)).store(named),
          [this](const Reply&) { load(); });
  }

  // ---- The banquet

  void drawBanquet() {
    constexpr int kFirst = 2019, kLast = 2024;             // blueprints
    write(ui["pnl_head2"],
          runs("恭喜|{1}|集齐图纸，国宴开席，恭贺有礼", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED, LightWindowTxtColor::CUSTOM},
               {stateLook(Uinfo::getUState()).name}),
          kCentred);
    for (int plan = kFirst; plan <= kLast; ++plan) {
      std::vector<std::string> names;
      for (const Json& owner : owners())
        if (numbers<1>(owner["reward"].text(), '|')[0] == plan) names.push_back(Profile{owner}.name());
      const Widget cell = ui[fmt::format("name_{}", plan)];
      cell["num"].text(fmt::format("x{}", names.size()));
      cell["name_1"].text(names.empty() ? "" : names.front());
      cell["name_2"].text(names.size() < 2 ? "" : names.back());
    }
    countdown(shown, ui["lbl_time2"], {.end = Capital::end(), .style = TimeText::ShortClock, .pattern = runs("恭贺倒计时{1}")});
  }

  void congratulate() {
    const auto keep = [](const Reply& reply) {
      constexpr int64_t kMailed = 1;
      if (reply.el(3).whole() != kMailed) addItems(getRewardTable(reply.el(2)), Show::News);
    };
    ::ask(shown, Request("celebrateDinnerTask").once().store(keep), [this](const Reply& reply) {
      tell(Tell::Window, thanks(reply));
      load();
    });
  }

  static Runs thanks(const Reply& reply) {
    constexpr int64_t kMailed = 1;
    const Items gifts = getRewardTable(reply.el(2));
    if (gifts.empty()) return {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()))};
    std::string names;
    for (const Item& gift : gifts) addField(names, amountText(getItemInfo(gift).name, gift.count), ' ');
    constexpr Color kInk = LightWindowTxtColor::CUSTOM;
    return runs("本国战神{1}赠予了您一件宝物——|{2}|！\n", {kInk, LightWindowTxtColorByQua[getItemInfo(gifts.back()).quality], kInk},
                {godOf(Uinfo::getUState()), names}) +
           (reply.el(3).whole() == kMailed ? runs("宝物已发送至邮箱。", {kInk}) : runs("宝物已送入背包。", {kInk}));
  }

  Reply told{};                                            // who has found a blueprint, how many there are, and the player's own search
};
const DialogEntry<Banquet> entry{"CptWarBqt", {.layout = "cpt_war_bqt"}};

}  // namespace
