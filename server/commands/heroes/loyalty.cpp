// How loyal the generals of the states are. Defeats wear it out, gifts restore it, and who has little left may go.
#include "server/commands/heroes/loyalty.h"

#include "game/config/lookups.h"
#include "game/config/mail_types.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "server/clock.h"
#include "server/commands/heroes/captives.h"
#include "server/commands/ladies/ladies.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kLow = 25;                               // his client shows it in red
constexpr const char* kGift = "10|50";

// A row without "loyalty" counts as fully loyal, so tire can take its first loss from there.
int64_t loyaltyOf(const Json& hero) { return hero["loyalty"] ? hero["loyalty"].whole() : kLoyal; }

void leave(Player& player, const Json& hero) {             // what he has on stays, and his lady
  const int64_t id = hero["h_id"].whole();
  // Gear and lady are taken from him while his row is still there, and the row goes after them.
  // The mail below promises that his things are back in the bag, so this must have happened before
  // it is sent.
  undress(player, id);
  if (const Json lady = rows::find(player.data("getFemaleHeroInfos"), "h_id", id)) part(player, lady);
  player.change("heroes", [&](Json& all) { rows::remove(all, "h_id", id); });
  release(player, id);
  const std::string name = ConfigData::getHeroName(static_cast<int>(id));
  sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                              {"title", "名将离去"},
                              {"content", fmt::format("{}忠诚度过低，已离您而去。他的装备、将星与兵书已放回背包。", name)},
                              {"content2", ""}}));
  player.push(EventName::GENERAL_GONE);
}

// At midnight, so that there is time for gifts; never from a march.
const Later mayLeave{"generalMayLeave", [](Player& player, const Json& id) {
                       constexpr int kSeldom = 3;
                       constexpr int64_t kHour = 3600;
                       const Json hero = heroRow(player, id.whole());
                       // The hero is read afresh, since he may have gone or had gifts in the
                       // meantime. One gift lifts him from 25 to 35, and then nothing more is
                       // planned until tire brings him low again.
                       if (!hero || loyaltyOf(hero) > kLow) return;
                       // On a march nothing is decided; the question is put again an hour later,
                       // and so on until he is back.
                       if (hero["in_attack"].flag()) return mayLeave.at(player, player.now() + kHour, id);
                       // One chance in three at each midnight. A general left without gifts is
                       // still there after three of them in 8 of 27 cases, about 30%.
                       if (roll(1, kSeldom) == 1) return leave(player, hero);
                       mayLeave.at(player, nextHour(player.now(), 0), id);
                     }};

Json giveGift(Player& player, const Json& hero) {
  constexpr int64_t kGain = 10;
  if (!Hero{hero}.ofState() || loyaltyOf(hero) >= kLoyal) return refuse("无法赠送");
  if (!pay(player, kGift)) return refuse("元宝不足");
  // The last gift may bring less than 10, as loyalty stops at kLoyal; a hero already there is
  // refused before he costs anything.
  const int64_t loyalty = std::min<int64_t>(kLoyal, loyaltyOf(hero) + kGain);
  player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& row) { row.set("loyalty", loyalty); });
  return ok(kGift, loyalty);
}

const Command replies[] = {
    {"getStateHeroLoyGift", [](Player&, const Json&) { return ok(kGift); }},
    {"addStateHeroLoyalty", [](Player& player, const Json& arguments) { return giveGift(player, heroRow(player, arguments.el(1).whole())); }},
};

}  // namespace

int64_t tire(Player& player, int64_t id) {
  constexpr int64_t kLoss = 2;
  const Json hero = heroRow(player, id);
  // The loss stops at 0, so from 1 the answer is 1, and from 0 it is 0 with nothing written or
  // planned.
  const int64_t before = loyaltyOf(hero), after = std::max<int64_t>(0, before - kLoss);
  if (!Hero{hero}.ofState() || after == before) return 0;
  player.change("heroes", "h_id", id, [&](Json& row) { row.set("loyalty", after); });
  // The limit itself counts as low: a fall from 27 to 25 is enough to plan the next midnight.
  if (after <= kLow) mayLeave.at(player, nextHour(player.now(), 0), id);
  return before - after;
}

}  // namespace server
