// The artifacts of the state: forged, raised, and given stars.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/items/artifact.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"
#include "server/worth.h"

namespace server {
namespace {

using enum ArtifactStage;
constexpr const char* kDoubles = "artifactRises";          // of today

// While activity 152 runs, every third levy or purchase of iron makes one rise of each artifact count at least twice.
constexpr int64_t kLuckyIron = 152;
constexpr const char* kLuckUsed = "luckyRises";            // by type
int64_t luckLeft(const Player& player, int64_t type) {
  constexpr int64_t kEvery = 3;
  return (doneIn(player, kLuckyIron, Deed::Levied) + doneIn(player, kLuckyIron, Deed::BoughtIron)) / kEvery -
         player.world[kLuckUsed][std::to_string(type)].whole();
}

// As the client is told.
Json ownArtifact(const Player& player, int64_t type) {
  const Json own = rows::find(player.world["artifacts"], "type", type);
  Json row = Json::map({{"type", type}, {"lv", 0}, {"star", 0}, {"step", 0}, {"exp", 0}, {"crit", 1}, {"create_ts", 0}, {"ts", 0}});
  for (const std::string& field : own.fields()) row.set(field, own[field]);
  if (luckLeft(player, type) > 0) row.set("crit", std::max<int64_t>(2, row["crit"].whole()));
  row.set("need", itemText(IRON, 200 * (row["lv"].whole() + 6)));
  return row;
}

Json keep(Player& player, const Json& row) {
  player.change("artifacts", [&](Json& all) { rows::put(all, "type", row); });
  return ownArtifact(player, row["type"].whole());
}

ArtifactStage stageNow(const Player& player, const Json& row) { return stageOf({row}, player.profile().level(), player.now()); }

Json forge(Player& player, Json row) {
  const Json make = ConfigData::row("weapon", row["type"].whole());
  const std::string price = make["item_need"].text() + "," + make["piece_need"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  row.set("lv", 1);
  row.set("create_ts", player.now() + make["make_ts"].whole());
  return ok("", price, keep(player, row));
}

// While the iron wheel turns, the first few rises of each day count double.
int64_t doublesLeft(const Player& player) {
  constexpr int64_t kWheel = 103, kEachDay = 3;
  return activityOf(player, kWheel) ? std::max<int64_t>(0, kEachDay - doneToday(player, kDoubles)) : 0;
}
Json bonusOf(const Player& player) {
  constexpr int64_t kRow = 5;
  const int64_t left = doublesLeft(player);
  return left > 0 ? Json::map({{"act2buff", Json::map({{"bid", kRow}, {"left_count", left}})}}) : Json::map();
}

Json rise(Player& player, Json row) {
  constexpr int64_t kGain = 10, kFull = 100;
  constexpr int kTimes[] = {1, 1, 1, 1, 1, 1, 1, 1, 2, 2, 3, 4, 7, 10};    // with luck
  if (row["lv"].whole() >= UserConfig::MAX_LEVEL) return refuse("已满级");
  const std::string price = row["need"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  const int64_t times = row["crit"].whole(), gain = doublesLeft(player) > 0 ? 2 * kGain : kGain;
  const int64_t exp = std::min(row["exp"].whole() + gain * times, 2 * kFull - 1);           // one level at a time: the next may want a star
  row.set("lv", row["lv"].whole() + exp / kFull);
  row.set("exp", exp % kFull);
  row.set("crit", kTimes[roll(0, std::ssize(kTimes) - 1)]);
  countToday(player, kDoubles);
  if (const std::string type = row["type"].text(); luckLeft(player, row["type"].whole()) > 0)
    player.set(kLuckUsed, type, player.world[kLuckUsed][type].whole() + 1);
  return ok(gain, times, bonusOf(player), price, keep(player, row));
}

Json takeStep(Player& player, Json row) {
  const Json next = Artifact{row}.nextStar();
  const std::string price = next["item_step"].text();
  if (stageNow(player, row) != WantsStar) return refuse("无法改造");
  if (!pay(player, price)) return tooPoor(player, price);
  const int64_t steps = row["step"].whole() + 1;
  const bool arrives = steps >= next["step"].whole();
  if (row["star"].whole() > 0) row.set("ts", player.now() + next["ts"].whole());
  row.set("step", arrives ? 0 : steps);
  row.set("star", row["star"].whole() + (arrives ? 1 : 0));
  return ok(keep(player, row), price);
}

// For gold at once: so many seconds each piece, or so many pieces each second.
Json hurry(Player& player, Json row, const char* end, int64_t seconds, int64_t pieces) {
  const int64_t left = row[end].whole() - player.now(), price = (left + seconds - 1) / seconds * pieces;
  if (left <= 0) return refuse("已完成");
  if (!payGold(player, price)) return refuse("元宝不足");
  row.set(end, player.now());
  return ok(keep(player, row), price);
}

Json buyPiece(Player& player, int64_t type) {
  constexpr int64_t kPrice = 50;
  const Item piece = planOf(static_cast<int>(type));
  if (!piece.id) return refuse("没有该国器");
  return payGold(player, kPrice) ? ok(give(player, fmt::format("{}|1", piece.id)), kPrice) : refuse("元宝不足");
}

Command forArtifacts(const char* name, Json (*act)(Player&, Json row)) {
  return {name, [act](Player& player, const Json& arguments) {
            const int64_t type = arguments.el(1).whole();
            return ConfigData::find("weapon", type) ? act(player, ownArtifact(player, type)) : refuse("没有该国器");
          }};
}

const Fresh fresh{kLuckyIron, {kLuckUsed}};
const Command replies[] = {
    {"getWeaponInfo",
     [](Player& player, const Json&) {
       Json all = Json::array();
       for (const Json& row : ConfigData::rows("weapon")) all.add(ownArtifact(player, row["w_type"].whole()));
       return ok(all, bonusOf(player));
     }},
    forArtifacts("doWeaponLv",
                 [](Player& player, Json row) {
                   const ArtifactStage stage = stageNow(player, row);
                   return stage == Unforged ? forge(player, row) : stage == Rising ? rise(player, row) : refuse("无法升级");
                 }),
    forArtifacts("doWeaponUpgrade", takeStep),
    forArtifacts("advanceWeaponCreate", [](Player& player, Json row) { return hurry(player, row, "create_ts", 1, 2); }),
    forArtifacts("advanceWeaponTs", [](Player& player, Json row) { return hurry(player, row, "ts", 120, 1); }),
    {"buyWeaponPiece", [](Player& player, const Json& arguments) { return buyPiece(player, arguments.el(1).whole()); }},
};

const Strength gains(Strength::Artifacts, [](const Player& player, const Json&, Worth& worth) {
  for (const Json& row : Json(player.world["artifacts"])) {
    const Artifact artifact{row};
    if (artifact.forged() > player.now()) continue;
    const ConfigData::WeaponProp gain = ConfigData::getWeaponProp(artifact.type(), artifact.level(), artifact.star());
    worth.add(ABILITY_TYPE::ABILITY_TYPE_ATK, gain.atk);
    worth.add(ABILITY_TYPE::ABILITY_TYPE_DEF, gain.def);
    worth.add(ABILITY_TYPE::ABILITY_TYPE_BLOOD_4_COLOUM, gain.blood);
  }
});

}  // namespace
}  // namespace server
