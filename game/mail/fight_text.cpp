/*
 * Puts a fight into words: its title, who met whom, what was won or lost, and news of hostages.
 * Much of the wording hangs on viewerOf, so the same fight is a success to one reader and a
 * failure to another. For the gains, gainers collects the drops by winner, dropText words each of
 * them, and fightGains adds the notes and the heading for keepsakes. Nothing is kept between
 * calls.
 */
#include "game/mail/fight_text.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/mail/report_detail.h"
#include "game/net/message_handler.h"
#include "game/platform/profile.h"
#include "game/player/hero.h"
#include "game/player/lord.h"
#include "game/player/player_ids.h"
#include "game/state/state_look.h"
#include "game/world/land.h"

namespace {

constexpr float kLine = 26, kText = 24;
constexpr Color kWho{140, 36, 19}, kThing{53, 96, 63}, kNote{122, 100, 72};

Runs said(const char* source) { return runs(source, {kMailInk}, {}, kLine); }
Runs plainly(const std::string& name) { return {RTE(name, kLine, kMailInk)}; }
Runs linked(const char* source, const std::vector<Runs>& values) { return placed(source, {kMailInk}, values, kLine); }
Runs from(const std::string& name, const Runs& place) {
  // Without a place the brackets go as well; fightParties uses this for attackers who roam.
  return place.empty() ? plainly(name) : linked("{1}{2}〔name, place〕", {plainly(name), place});
}
std::string stateOf(const Fight::Side& side) { return stateLook(side.state()).shortName; }

bool isPoint(const Fight& report) {
  const int land = report.defender().land();
  // Relies on the mines standing together in LandType, from silver to iron.
  return land >= LandType::SILVER_MINE && land <= LandType::IRON_MINE;
}

// ---- What was won

struct Gainer {
  std::string name{};
  std::vector<Drop> drops{};
};

// Those whose names the report has, each with his own. What is no row of its own is summed up.
std::vector<Gainer> gainers(const Fight& report, int64_t watcher) {
  // Where many fought together, the watcher reads only of his own drops; otherwise every winner
  // with a name is listed.
  const bool eachHisOwn = manyFought(report.row) || report.kind() == BATTLE_TYPE::ATK_ACT;
  std::vector<Gainer> all;
  for (const Json& row : decoded(report.row["rob_info"])["drop"]) {
    const Drop drop{row};
    // The names are stored under the winner's id as text. A winner who is missing there has no
    // name and is left out below.
    const std::string name = Profile{report.row["relateUinfo"][std::to_string(drop.winner())]}.name();
    const int item = drop.item();
    if (name.empty() || item == HERO_EXP || !ConfigData::find("item", item) || (eachHisOwn && drop.winner() != watcher)) continue;
    auto who = std::ranges::find(all, name, &Gainer::name);
    if (who == all.end()) who = all.insert(all.end(), {.name = name});
    // Counts of the same item are added up, 3 and 5 to 8, in the entry that came first. Items that
    // are rows of their own stay apart, however alike.
    const auto same = std::ranges::find_if(who->drops, [&](const Drop& other) { return !Item{item}.isRow() && other.item() == item; });
    if (same == who->drops.end())
      who->drops.push_back(drop);
    else
      same->row.set("count", plus(same->count(), drop.count()));
  }
  return all;
}

// The order of the tests matters: robbed goods are settled first, then what a defender is not
// told, then the ordinary items, and last the one with a daily limit.
std::string dropText(const Drop& drop, Viewer viewer) {
  constexpr int kDaily = 62, kPerDay = 20;                 // of which there are only so many each day
  const int item = drop.item();
  const int64_t count = drop.count(), left = kPerDay - count;
  const ItemView view = getItemInfo(getRewardTable(drop.row).front());
  const std::string to = drop.givenTo() ? tr("(道具上交给{1})", {stateLook(drop.givenTo()).name}) : "";
  // The attacker reads what he has robbed, everybody else what was lost.
  if (drop.robbed()) return amountText(view.name, numberFormat(viewer == Viewer::Attacker ? drop.robbed().whole() : drop.lost())) + "  ";
  if (viewer == Viewer::Defender && (item == LORD_EXP || item == kDaily)) return "";
  if (item != kDaily) return tr("{1}x{2}{3} ", {view.name, numberFormat(view.count), to});
  if (count == 0) return tr("{1}今日获取数已达上限 ", {view.name});
  // For this item the count says how many he has had today, not how many he gets now: 5 gives one
  // piece and 15 left, 20 gives one piece and 0 left. Beyond 20 or below 0 only the name remains.
  return count > 0 && left >= 0 ? tr("{1}x1{2} ,今日剩余获得次数{3}{2} ", {view.name, to, left}) : view.name;
}

Runs drops(const Fight& report, int64_t watcher) {
  const Viewer viewer = viewerOf(report);
  const bool attacks = viewer == Viewer::Attacker, isCity = report.kind() == BATTLE_TYPE::CITY_WAR;
  Runs all;
  for (const Gainer& who : gainers(report, watcher)) {
    // In a city war the heading names the viewer's party instead of the winner. Whoever is not an
    // attacker, onlookers too, reads the defenders' name and the word for losses.
    const std::string name = isCity ? partyName(report.side(attacks)) : who.name;
    const bool loses = isCity && !attacks;
    // Only the first heading opens with "in this battle"; the later ones start with the name.
    all = all + (all.empty() ? runs(loses ? "本次战斗中,|{1}损失：\n" : "本次战斗中,|{1}获得：\n", {kMailInk, kWho}, {name}, kText)
                             : runs(loses ? "{1}损失：\n" : "{1}获得：\n", {kWho}, {name}, kText));
    std::string things;
    for (const Drop& drop : who.drops) things += dropText(drop, viewer);
    all.push_back(RTE(things + "\n", kText, kThing));
  }
  return all;
}

// ---- What else has come of it

std::string notes(const Json& report) {                    // of a fight
  constexpr const char* kWorks[] = {"建筑", "募兵", "科技"};
  std::string all;
  for (const Json& row : report["special_drop_info"]) {
    const Drop gift{row};
    // Soldiers healed by this buff are reported to their owner only.
    if (row["source"].el(1).text() == "buff" && row["source"].el(2).whole() == USER_BUFF_TYPE::SOLDIER_RECOVER && gift.winner() == ownUid())
      all += tr("本次战斗伤兵恢复：{1}x{2}", {ConfigData::find("item", gift.item())["name"], gift.count()}) + "\n";
  }
  // The works count from 1, so 2 is the second word of the list; 0 or anything above 3 adds
  // nothing.
  if (const int64_t work = report["is_drop_acc_free"].whole(); work >= 1 && work <= std::ssize(kWorks))
    all += tr("{1}加速x1  ", {tr(kWorks[work - 1])});
  // The keys are hero ids as text, and the values the loyalty each has lost.
  for (const std::string& hero : report["state_hero_loy"].fields())
    all += tr("{1}忠诚度-{2}  ", {Hero{ConfigData::find("hero", std::atoll(hero.c_str()))}.name(), report["state_hero_loy"][hero]});
  // Two numbers parted by '|': first how it ended, 1 for fled and 2 for captured, then the
  // general's number, from which his id in "monst" is reckoned. With fewer than two numbers there
  // is nothing to tell.
  if (const std::vector<int64_t> general = numbers(report["is_arrest"].text(), '|'); general.size() > 1) {
    const std::string name = Hero{ConfigData::find("monst", 1'000'000 + std::clamp<int64_t>(general[1], 0, 999) - LandType::FLEEING_BOSS)}.name();
    if (general[0] == 1) all += tr("您击败了{1},{2}负伤逃跑,等级下降5级.\n", {name, name});
    if (general[0] == 2) all += tr("恭喜!您成功抓获了{1},{2}现已进入聚贤馆.\n", {name, name});
  }
  if (const int64_t rescued = report["hostageStatus"].el(1).whole(); rescued == 1 || rescued == 2)
    all += tr(rescued == 1 ? "解救成功,营救人数+1" : "解救失败,无法解救该叛军劫持的人质");
  return all;
}

}  // namespace

// A defender wins when the attackers have not; for attackers and onlookers it is simply whether
// the attackers won.
bool wonByViewer(const Fight& report) { return (viewerOf(report) == Viewer::Defender) != report.fell(); }

std::string fightTitle(const Fight& report, int mail) {
  const bool fell = report.fell();
  const Viewer viewer = viewerOf(report);
  std::string title = viewer == Viewer::Attacker   ? tr(fell ? "进攻成功" : "进攻失败")
                      : viewer == Viewer::Defender ? tr(fell ? "防守失败" : "防守成功")
                                                   : tr(fell ? "攻方胜利" : "守方胜利");
  // A city that fell has this title for all viewers alike. The night remark is put round whichever
  // title came out.
  if (mail == MailType::BATTLE_CITY && fell) title = tr("{1}的城池被击飞", {quoted(partyName(report.defender()))});
  return report.row["night"].whole() == 1 ? tr("{1}(夜战守方NPC加成)", {title}) : title;
}

Runs fightParties(const Fight& report, int mail) {
  const Fight::Side attackers = report.attacker(), defenders = report.defender();
  const std::string attacker = partyName(attackers), defender = partyName(defenders);
  const Runs home = placeLink(attackers.castleId()), at = placeLink(defenders.castleId());
  const bool fell = report.fell();
  if (mail == MailType::BATTLE_NORMAL && isPoint(report)) {
    // At a gathering point the sentence is told from the reader's side: the owner reads that his
    // point was taken or held, and where the attacker came from; everybody else reads how the
    // attack went.
    if (defenders.uid() != ownUid())
      return linked(fell ? "{1}进攻[{2}]{3}的采集点{4}成功" : "{1}进攻[{2}]{3}的采集点{4}失败",
                    {plainly(attacker), plainly(stateOf(defenders)), plainly(defender), at});
    return linked(fell ? "{1}的采集点{2}被[{3}]{4}{5}攻陷" : "{1}的采集点{2}成功的防守了[{3}]{4}{5}的进攻",
                  {plainly(defender), at, plainly(stateOf(attackers)), plainly(attacker), home});
  }
  const int land = attackers.land();
  // These attackers come from no castle that could be linked, so only their name stands there.
  const bool roams = land == LandType::TURBANS || land == LandType::RIDERS || land == LandType::TYRANT;
  const char* const text = mail == MailType::BATTLE_STATE ? "{1} 国战进攻 {2}" : mail == MailType::BATTLE_CITY ? "{1} 城战进攻 {2}" : "{1} 进攻 {2}";
  const Runs who =
      report.kind() == BATTLE_TYPE::ATK_ACT ? from(Uinfo::getPlayerName(), placeLink(Uinfo::getCastleId())) : from(attacker, roams ? Runs() : home);
  return linked(text, {who, from(defender, at)});
}

Runs fightGains(const Fight& report, int64_t watcher) {
  Runs all = drops(report, watcher);
  if (const std::string more = notes(report.row); !more.empty()) all.push_back(RTE(more, kText, kNote));
  const std::vector<Drop> won = keepsakes(report, watcher);
  // Only a heading with the winner's name, decided by the last keepsake; BattleReport draws the
  // pieces themselves in a list of their own.
  if (!won.empty() && won.back().byHelp()) all = all + runs("\n本次战斗中,|{1}获得：", {kMailInk, kWho}, {won.back().winnerName()}, kText);
  return all;
}

std::vector<Drop> keepsakes(const Fight& report, int64_t watcher) {
  std::vector<Drop> won;
  // A defender never gets any. Onlookers pass here, but the winner must still be the watcher.
  if (viewerOf(report) == Viewer::Defender) return won;
  for (const Json& row : report.row["femaleChip"])
    if (const Drop piece{row}; piece.winner() == watcher && ConfigData::getFemaleHeroInfoByPiece(piece.item())) won.push_back(piece);
  return won;
}

Runs hostageNews(const Fight& report) {
  const Json found = report.row["act198Info"];
  if (!found) return {};
  // The entry is there but names nobody: the search goes on. Without the entry there is no line at
  // all.
  if (!found.el(1)) return said("没有截获情报，请继续击杀叛军寻找人质所在");
  return linked("情报:玩家{1}在{2}的叛军手中作为人质,本人击杀该叛军才可救回", {plainly(found.el(1).text()), placeLink(found.el(2))});
}
