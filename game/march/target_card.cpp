// Who stands there: a camp or a city on the map, what may be won from him, and the way to attack him.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/attack.h"
#include "game/items/items.h"
#include "game/march/bandit_task.h"
#include "game/march/target_panel.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/player/monster_loot.h"
#include "game/player/records.h"
#include "game/player/wild_wins.h"
#include "game/state/state_look.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

constexpr int kSecrets = 3000001, kLetter = 3000002, kPowder = 18002, kSnowball = 21;

// What is said of each kind of them; {1} is the name.
struct Card {
  int type;
  const char *title, *drops, *note = "";                   // note: below the button
  const char* name = nullptr;                              // where it isn't the one on the map
  int level = 0;                                           // whose drops all of them have
  std::vector<int> items{};                                // where the server tells of no drops
};
const Card kCards[] = {
    {LandType::BANDITS, "流寇详情", "高级流寇将掉落装备图纸与迁城令", "出征流寇会消耗粮草"},
    {.type = LandType::TURBANS, .title = "黄巾军详情", .drops = "黄巾军将掉落活动信物", .note = "出征黄巾军会消耗粮草", .level = 1},
    {.type = LandType::RIDERS, .title = "西凉军详情", .drops = "西凉军将掉落活动信物", .note = "出征西凉军会消耗粮草", .level = 1},
    {LandType::SNOWMAN, "雪人详情", "道具掉落"},
    {.type = LandType::TRAITORS, .title = "叛军详情", .drops = "叛军掉落", .items = {kSecrets}},
    {LandType::COUNSELLOR, "{1}详情", "道具掉落", "出征{1}会消耗粮草"},
    {LandType::SOUTHERNERS, "普通南蛮军", "普通南蛮军会掉落活动信物", "出征南蛮军会消耗粮草", "普通南蛮军", 1},
    {LandType::SOUTHERN_ELITE, "精英南蛮军", "精英南蛮军会掉落活动信物", "出征南蛮军会消耗粮草", "精英南蛮军", 1},
    {LandType::POWDER_TRAIN, "火药部队", "道具掉落", "出征火药部队会消耗粮草", "火药部队", 0, {kPowder}},
    {LandType::FLEEING_BOSS, "逃亡吕布", "道具掉落", "出征逃亡吕布会消耗粮草", "逃亡吕布", 0, {kSnowball}},
    {LandType::FIRST_GENERAL, "神秘武将", "详情", "出征神秘武将会消耗粮草", "神秘武将"},
    {.type = LandType::TOWN, .title = "据点", .drops = "攻打据点有几率获得", .note = "出征会消耗粮草", .items = {SILVER, WOOD, FOOD, IRON}},
    {.type = LandType::CASTLE, .title = "玩家城池", .drops = "攻打非本国玩家可获得大量资源", .note = "出征玩家会消耗粮草", .items = {SILVER, WOOD}},
};
// All generals share the row of FIRST_GENERAL. A type without a row gives null, and open() then
// closes the dialog at once.
const Card* cardOf(int type) {
  const auto found = std::ranges::find(kCards, LandType::isGeneral(type) ? LandType::FIRST_GENERAL : type, &Card::type);
  return found == std::end(kCards) ? nullptr : found;
}

struct Drop {
  int item = 0;                                            // 0 stands for all others
  std::optional<bool> isCertain{};
  std::string name{};                                      // in place of its own
};
// Takes the fixed items of the card, or the loot table when it has none, and adds an empty Drop as
// the cell for "more". A town with its four items thus fills five cells. Fixed items carry no
// isCertain, so they show no tag.
std::vector<Drop> dropsOf(const Card& card, const Land& land) {
  std::vector<Drop> all;
  for (const int item : card.items) all.push_back({item});
  // A single fixed item stands alone, without the cell for "more".
  if (all.size() == 1) return all;                         // that is what they are known for
  // A level on the card overrides that of the land: riders of any level are looked up at level 1,
  // bandits of level 6 at level 6.
  if (all.empty())
    for (const Uinfo::Loot& loot : Uinfo::getMonstLoot(card.type, card.level ? card.level : land.level())) all.push_back({loot.item, loot.isCertain});
  all.push_back({});
  return all;
}

class TargetCard : public Dialog {
 public:
  TargetCard() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_atk_confirm"].onTap([this] {
      // The player's own castle can't be attacked: the tap does nothing and the card stays open.
      if (land.castleId().whole() == Uinfo::getCastleId().whole()) return;
      attack({.kind = AttackKind::Camp, .land = land.row});
      close();
    });
  }

 private:
  // "pvp" and a list that begins with the record of the land; the widget that was tapped.
  void open(const Args& given) override {
    land = {given.el(2).el(1)};
    const Card* const card = cardOf(land.type());
    if (!card) return close();
    if (given.widget(4)) Actions::dialogAction(shown, ui["frame"], DIALOG_ACTION::SCALE);
    draw(*card);
    drawWay();
    drawDrops(dropsOf(*card, land));
    // The card is already complete with what the client knows; the two questions below only add to
    // it when their answers come.
    if (land.type() == LandType::TRAITORS) askForLetter();
    if (land.type() == LandType::SNOWMAN) askForGroups();
  }

  void closed() override { World::forgetChoice(); }

  void draw(const Card& card) const {
    // A name on the card wins over the one from the map. The same name fills {1} in the title and
    // in the note.
    const std::string name = card.name ? tr(card.name) : titleOf(land);
    // Only a city with a state above 0 has an owner to show. Everything else is said to belong to
    // the independent powers, and its flag is hidden.
    const bool isSecret = LandType::isGeneral(land.type()), isHeld = land.kind().isCity() && land.state() > 0;
    ui["lbl_name"].text(tr(card.title, {name}));
    ui["lbl_cst_info"].text(land.type() == LandType::TOWN && !land.name().empty() ? name + " " + land.name() : name);
    ui["lbl_pos_desc"].show(!isSecret).text(isHeld ? tr("所属:{1}", {stateLook(land.state()).name}) : tr("所属:群雄势力"));
    ui["lbl_pos"].text(tr("位置({1},{2})", {land.spot().x, land.spot().y}));
    ui["lbl_desc_reward"].text(tr(card.drops));
    ui["Label_1"].text(tr(card.note, {name}));
    ui["img_state"].show(isHeld).picture(stateLook(land.state()).flag);
    drawLand(ui["place"], land);
    ui["lbl_act_tip"].hide();
    // The list of rewards and the words about a secret general share the card: exactly one of them
    // is shown.
    ui["reward_list"].show(!isSecret);
    ui["pnl_desc"].show(isSecret);
    if (isSecret) write(ui["pnl_desc"], runs("一位神秘的武将,看起来大有来头!", {LightWindowTxtColor::CUSTOM}), kCentred);
  }

  // Bandits are beaten level by level, and only so many a day bring something.
  void drawWay() const {
    const bool areBandits = land.type() == LandType::BANDITS;
    // One level above the best win is allowed. With level 5 beaten, next is 6: a camp of level 6
    // can be attacked, one of level 7 shows the refusal that names level 6. Other targets are
    // never held back by this.
    const int64_t next = WildWins{Uinfo::getInfoFromLocal(InfoType::WILD_WINS)}.level() + 1;
    const bool isTooStrong = areBandits && land.level() > next;
    ui["pnl_atk_confirm"].show(!isTooStrong);
    ui["pnl_atk_refuse"].show(isTooStrong);
    ui["Label_2"].text(tr("您需要击败{1}级流寇才可以挑战更高级的对手！", {next}));
    ui["lbl_atktime"].text(tr("预计行军时间：{1}", {timeText(wayTo(land).seconds, TimeText::ShortClock)}));
    highlight(ui["btn_atk_confirm"], ButtonEffect::RECT6, areBandits && taskWantsBandits(land.level()));

    // "36|50" becomes 36 and 50, and the 36 is written in gray; at "50|50" the day's count is used
    // up and the number turns red.
    const std::vector<int64_t> beaten = numbers(land.row["banditInfo"].text(), '|');     // today, and how many count
    ui["pnl_label1"].show(areBandits && beaten.size() == 2);
    // Past this point beaten holds exactly two numbers, which the reads by index below rely on.
    if (!ui["pnl_label1"].shown()) return;
    const Color number = beaten[0] < beaten[1] ? DarkWindowTxtColor::GRAY : DarkWindowTxtColor::RED;
    write(ui["pnl_label1"], runs("今日剿灭流寇数量：|{1}", {kWhite, number}, {beaten[0]}, 24), kCentred);
  }

  // Fills the whole grid from the list it is given, so it can be called again with a longer one,
  // as askForLetter() does.
  void drawDrops(const std::vector<Drop>& drops) const {
    fillGrid(ui["reward_list"], "reward_item", drops, [](const Widget& cell, const Drop& drop) {
      cell["tag"].show(drop.isCertain.has_value());
      if (!drop.item) return drawOthers(cell);
      drawItem(cell, {drop.item}, {.count = false});
      if (!drop.name.empty()) cell["name"].text(drop.name);
      // Without a value the tag is hidden already, so the false chosen here is not seen.
      const bool isCertain = drop.isCertain.value_or(false);
      cell["tag"].picture(isCertain ? "look/tag-green.png" : "look/tag-blue.png");
      cell["lbl_tag"].text(tr(isCertain ? "必掉" : "概率"));
    });
  }
  static void drawOthers(const Widget& cell) {
    cell["ground"].picture("look/item-0.png");
    cell["icon"].picture("look/chest.png");
    cell["qua"].picture("look/frame-1.png");
    cell["special"].hide();
    cell["count"].hide();
    cell["name"].text(tr("更多"));
    // This cell stands for no single item, so its tap gets an empty handler.
    cell.onTap([] {});
  }

  // Until the answer comes the card shows kSecrets alone. A reply with a name draws the list anew
  // with the letter behind it, under the friend's name instead of the item's; an empty name leaves
  // the one item. The question is silent, so a refusal changes nothing on the card.
  void askForLetter() {                                    // it names the friend who waits for it
    ask(shown, Request("get215WildInfo", land.spot().castleId()).wait(Wait::Box).tell(Tell::Silent), [this](const Reply& reply) {
      std::vector<Drop> drops{{kSecrets}};
      if (const std::string friendly = Profile{reply.el(2)}.name(); !friendly.empty()) drops.push_back({.item = kLetter, .name = friendly});
      drawDrops(drops);
    });
  }
  void askForGroups() {
    ui["lbl_act_tip"].show();
    // Emptied first, so that no count stands there before the answer; after a refusal or a lost
    // line it stays empty. A reply with 3 and 10 behind its status is written as "(3/10)".
    ui["lbl_act_count"].text("");
    ask(shown, Request("getAct193GroupInfo", land.castleId()).wait(Wait::Box),
        [this](const Reply& reply) { ui["lbl_act_count"].text(fmt::format("({}/{})", reply.el(2).whole(), reply.el(3).whole())); });
  }

  // Set anew by open() and kept as a member, because the attack button and the questions read it
  // after open() has returned.
  Land land{};
};
const DialogEntry<TargetCard> entry{
    "SetAtkInfo",
    {.layout = "SetAtkInfo",
     .sample = {"pvp", Json::array({Json::map(
                           {{"land_type", 201}, {"land_lv", 6}, {"pos_x", 134}, {"pos_y", 85}, {"castle_id", 1134085}, {"banditInfo", "36|50"}})})}}};

}  // namespace
