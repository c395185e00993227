#include "game/mail/mail_row.h"

#include "game/battle/log_sides.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/mail/fight_names.h"
#include "game/mail/written.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/state/state_look.h"
#include "game/ui/chat_text.h"
#include "game/world/land.h"

namespace {

constexpr Color kInk{43, 33, 24}, kText{91, 70, 48}, kGood{17, 138, 34}, kBad{148, 38, 38};
constexpr float kTitle = 28, kInfo = 25;

std::string stateOf(const Json& state) { return stateLook(state.as<int>()).shortName; }

// In words without marks and line breaks.
Runs line(const std::string& text) {
  constexpr int kMost = 60;
  return {RTE(getShortName(plain(delegateMsg2(text)), kMost), kInfo, kText)};
}

Runs titled(const std::string& what, bool good, const char* outcome) {
  return runs("{1}|{2}", {kInk, good ? kGood : kBad}, {what, tr(outcome)}, kTitle);
}
const char* fought(bool won) { return won ? "成功〔fight〕" : "失败〔fight〕"; }

// ---- Fights

struct Words {
  const char *attack, *defence, *attackIcon = "ui/icon/icon_89.png", *defenceIcon = "ui/icon/icon_89.png";
};
constexpr Words kCastles{"进攻玩家城池", "防守玩家城池"}, kSnowman{"雪人进攻", "", "ui_hp/img_activity/img_activity_040.jpg"},
    kPoints{"占领采集点", "防守采集点"}, kPlaces{"攻打{1}", "防守{1}"}, kPlain{"进攻", "防守"},
    kNation{"国战进攻", "国战防守", "ui/icon/icon_168.png", "ui/icon/icon_169.png"},
    kCity{"城战进攻", "城战防守", "ui/icon/icon_90.png", "ui/icon/icon_91.png"};

const Words& wordsOf(int mail, const Fight& fight) {
  const int kind = fight.kind(), land = fight.defender().land();
  if (mail == MailType::BATTLE_STATE) return kNation;
  if (mail == MailType::BATTLE_CITY) return kCity;
  if (kind == FightKind::CASTLES) return kCastles;
  if (kind == BATTLE_TYPE::ATK_ACT) return kSnowman;
  if (land >= LandType::SILVER_MINE && land <= LandType::IRON_MINE) return kPoints;
  return land ? kPlaces : kPlain;
}

bool isAttack(int mail, const Fight& fight) {
  if (mail != MailType::BATTLE_NORMAL) return fight.attacker().state() == Uinfo::getUState();
  if (fight.kind() == FightKind::CASTLES) return fight.defender().state() != Uinfo::getUState();
  return fight.kind() == BATTLE_TYPE::ATK_ACT || fight.attacker().uid() == ownUid();
}

std::string placeOf(const Fight& fight) {
  const int land = fight.defender().land();
  if (land >= LandType::FIRST_GENERAL && land <= LandType::LAST_GENERAL) return tr("名将");
  if (land == LandType::SOUTHERNERS || land == LandType::SOUTHERN_ELITE) return trDb(fight.defender().player()).text();
  return ConfigData::find("wild", land)["name"].text();
}

// With the state of whom he fought, and in wars over a city with his level.
std::string enemyOf(int mail, const Fight& fight, const Fight::Side& enemy) {
  const std::string name = partyName(enemy), state = stateLook(enemy.state()).shortName;
  const bool bothHaveStates = fight.attacker().state() > 0 && fight.defender().state() > 0;
  if (mail == MailType::BATTLE_CITY) return tr("[{1}]Lv.{2}{3}", {state, enemy.level(), quoted(name)});
  return mail == MailType::BATTLE_NORMAL && bothHaveStates && fight.kind() != BATTLE_TYPE::ATK_ACT ? tr("[{1}]{2}", {state, quoted(name)}) : name;
}

MailRow fightRow(const Mail& mail) {
  const Fight fight{mail.row["topinfo"]};
  const Words& words = wordsOf(mail.type(), fight);
  const bool attacks = isAttack(mail.type(), fight), won = attacks == fight.fell();
  const std::string own = fight.kind() == BATTLE_TYPE::ATK_ACT ? Uinfo::getPlayerName() : partyName(fight.side(attacks));
  return {.icon = attacks ? words.attackIcon : words.defenceIcon,
          .title = titled(tr(attacks ? words.attack : words.defence, {placeOf(fight)}), won, fought(won)),
          .info = runs("{1}|({2})| VS {3}", {kText, won ? kGood : kBad, kText},
                       {own, tr(fought(won)), enemyOf(mail.type(), fight, fight.side(!attacks))}, kInfo)};
}

// ---- All others

MailRow scoutRow(const Mail& mail) {
  const Scouting seen{mail.content()};
  const Profile who = seen.lord();
  const Spot spot = Land{who.row}.spot();
  const bool byEnemy = seen.byEnemy(), success = seen.steps() >= 1;
  return {.icon = "ui/icon/icon_86.png",
          .title = titled(tr(byEnemy ? "敌方侦察" : "侦察"), true, success ? "成功" : "失败"),
          .info = runs(byEnemy ? "侦察来源[{1}]Lv.{2} {3}[{4},{5}]" : "侦察目标[{1}]Lv.{2} {3}[{4},{5}]", {kText},
                       {stateOf(who.state()), who.level(), who.name(), spot.x, spot.y}, kInfo)};
}

MailRow gatherRow(const Mail& mail) {
  const Json content = mail.content();
  const LogSides fought{content};
  const LogSide attacker = fought.attacker();
  const std::string gained = getRewardStrByArr(getRewardTable(content["get"]));
  return {.icon = "ui/icon/icon_92.png",
          .title = {RTE(mail.title(), kTitle, kInk)},
          .info = fought ? runs("{1}|(失败)| VS [{2}]{3}", {kText, kBad, kText},
                                {fought.defender().name(), stateOf(attacker.state()), attacker.name()}, kInfo)
                         : runs("本次采集：{1}", {kText}, {gained.empty() ? tr("无") : gained}, kInfo)};
}

MailRow letterRow(const Mail& mail) {
  const Written letter{mail.content()};
  const Profile writer = letter.writer();
  return {.head = writer.head(),
          .title = runs("[{1}]Lv.{2}{3}", {kInk}, {stateLook(writer.state()).shortName, writer.level(), writer.name()}, kTitle),
          .info = line(letter.text())};
}

}  // namespace

MailRow mailRow(const Mail& mail) {
  switch (mail.type()) {
    case MailType::BATTLE_NORMAL:
    case MailType::BATTLE_STATE:
    case MailType::BATTLE_CITY: return fightRow(mail);
    case MailType::IVT: return scoutRow(mail);
    case MailType::COLLECT:
    case MailType::COLLECT_BATTLE: return gatherRow(mail);
    case MailType::PRIVATE: return letterRow(mail);
    default:
      return {.icon = mail.type() == MailType::UPDATE ? "ui/icon/icon_83.png" : "ui/icon/icon_84.png",
              .title = {RTE(mail.title(), kTitle, kInk)},
              .info = line(mail.text())};
  }
}
