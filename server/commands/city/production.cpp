// What the buildings of the city make, and equipment. The academy, barracks and the workshop are beside it.
#include "server/commands/city/production.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/bonuses.h"
#include "server/commands/buildings/office.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/buildings/workshop.h"
#include "server/deeds.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

// Keeps the running jobs of the city as rows under getRunningBuilding, one for each type of
// production, and answers the commands that start, hurry and collect them. No timer runs here: a
// job stores when it finishes, and each reading through productions works out from the clock what
// is left and whether it can be collected. Jobs enter by produce, lose time by shorten and leave
// by collect, and all three write through replaceProduction. Barracks also have a queue, which the
// reading itself moves on, so even a lookup can hand out soldiers and save the rows.
constexpr Event kSoldiersChanged = EventName::SOLDIER_UPDATE;

// Barracks go on by themselves: whom they have trained joins the others there, and the next team takes its turn.
Json withNextTeam(Player& player, Json row) {
  Json data = row["data"], waiting = row["waiting"];
  // Taken in here and removed from the row below; if it stayed there, the same soldiers would be
  // given again at the next reading.
  int64_t trained = row["ready"].whole();                  // older games have kept them back
  // The last team is not handed over here. With nobody waiting behind it, it stays in the row
  // until it is collected.
  while (waiting.size() > 0 && data["finish_ts"].whole() <= player.now()) {
    const Json next = waiting.el(1);
    // The next team starts when the one before it ended, not now, so time while nobody looked
    // counts too. If a team ended at 1000 and the next needs 600, then at 1700 that one has been
    // done since 1600, and the loop looks for yet another.
    const int64_t begin = data["finish_ts"].whole(), seconds = next["need_time"].whole();
    trained += row["count"].whole();
    row.set("count", next["soldier_count"]);
    data.set("begin_ts", begin);
    data.set("finish_ts", begin + seconds);
    data.set("total_time", seconds);
    rows::remove(waiting, "id", next["id"].whole());
    // Counted when a team takes its turn, with its own size, not when it is trained.
    did(player, Deed::Recruited, row["troop"].whole(), next["soldier_count"].whole());
  }
  row.set("data", data);
  row.set("waiting", waiting);
  row.remove("ready");
  if (trained == 0) return row;
  give(player, itemText(soldierItem(row["troop"].whole()), trained));
  tellOfCity(player, fmt::format("{}完成招募，#5{}#名士兵入营", ConfigData::getBuildingName(produceTypeToBuildingType(row["type"].text())), trained));
  player.push(kSoldiersChanged);
  return row;
}

Json productions(Player& player) {                         // as they are now
  constexpr const char* kRows = "getRunningBuilding";
  Json now = Json::array();
  bool hasTrained = false;
  const Json all = player.data(kRows);
  for (const Json& before : all) {
    // Either soldiers kept back or a finished team with another behind it. A finished team with
    // none behind it changes nothing here.
    const bool isNext = before["ready"].flag() || (before["waiting"].size() > 0 && before["data"]["finish_ts"].whole() <= player.now());
    hasTrained = hasTrained || isNext;
    Json row = isNext ? withNextTeam(player, before) : before;
    // Both values are worked out anew at each reading, so a stored leftTime or get is never relied
    // on. A job may be collected from the very second it finishes.
    const int64_t left = std::max<int64_t>(0, row["data"]["finish_ts"].whole() - player.now());
    row.set("leftTime", left);
    row.set("get", left == 0 ? 1 : 0);
    now.add(row);
  }
  if (hasTrained) player.setData(kRows, now);              // they are counted once
  return now;
}

}  // namespace

// The row comes with a fresh leftTime, which shorten needs. Where there is no such job the answer
// is empty.
Json findProduction(Player& player, std::string_view type) {
  const Json all = productions(player);
  for (const Json& row : all)
    if (row["type"].text() == type) return row;
  return {};
}

// An empty row just removes the job. The others are read through productions first, so barracks
// whose turn has come are settled before the list is written back. The new row goes to the end.
void replaceProduction(Player& player, std::string_view type, const Json& row) {
  Json now = Json::array();
  const Json all = productions(player);
  for (const Json& other : all)
    if (other["type"].text() != type) now.add(other);
  if (row) now.add(row);
  player.setData("getRunningBuilding", now);
}

// Whatever job of this type is still there is overwritten, finished or not, so callers must
// collect it first. The talent's seconds are fixed at the start and wait in acc_time until
// finishSooner spends them.
void produce(Player& player, std::string_view type, int64_t seconds, Json row, Json data) {
  data.set("begin_ts", player.now());
  data.set("finish_ts", player.now() + seconds);
  data.set("total_time", seconds);
  data.set("acc_time", talentSeconds(player, type));
  row.set("type", type);
  row.set("data", data);
  replaceProduction(player, type, row);
}

// Takes a finished job off the list and returns its row, but gives nothing: the caller hands out
// what was made. Empty if the job still runs or there is none, and then the list stays as it was.
Json collect(Player& player, std::string_view type) {
  const Json ready = findProduction(player, type);
  if (ready["get"].whole() != 1) return {};
  replaceProduction(player, type, {});
  return ready;
}

// The workshop keeps its jobs elsewhere, so they are only added to the answer and never saved with
// these rows.
Json allProductions(Player& player) {
  Json all = productions(player);
  for (const Json& job : workshopJobs(player)) all.add(job);
  return all;
}

namespace {

// Never takes more than is left: 800 seconds on a job with 500 to go save 500, and it is finished
// now. The whole row is written back, so a caller's other changes to it are saved along with this.
// Barracks with a team waiting start it from the new finishing time at the next reading.
int64_t shorten(Player& player, Json row, int64_t seconds) {              // answers by how many
  const int64_t saved = std::min(seconds, row["leftTime"].whole());
  Json data = row["data"];
  data.set("finish_ts", data["finish_ts"].whole() - saved);
  row.set("data", data);
  replaceProduction(player, row["type"].text(), row);
  return saved;
}

// Ends the job but does not collect it. The gold is paid before anything is shortened, so a
// refusal leaves the job as it was.
Json finishNow(Player& player, std::string_view type) {
  const Json row = findProduction(player, type);
  const bool isSmithy = type == ProduceType::EQUIP || type == ProduceType::EQUIPRECAST;
  const int64_t price = goldFor(row["leftTime"].whole(), isSmithy ? 1 : 2);
  if (price == 0) return refuse("已经完成");
  if (!payGold(player, price)) return refuse("元宝不足");
  shorten(player, row, row["leftTime"].whole());
  return ok(price);
}

// The client names the building, while the jobs are kept by type of production, hence the
// translation.
Json finishRecruits(Player& player, int barracks) {
  Json reply = finishNow(player, buildingTypeToProduceType(barracks));
  if (reply.el(1).whole() == 1) did(player, Deed::HurriedRecruits);
  return reply;
}

// By a hired talent, once for each job.
Json finishSooner(Player& player, std::string_view type) {
  Json row = findProduction(player, type), data = row["data"];
  const int64_t seconds = data["acc_time"].whole();
  if (row["leftTime"].whole() == 0 || seconds == 0) return refuse("没有可用的免费加速");
  // Cleared in the same row that shorten saves, which is what makes a second use fail the check
  // above.
  data.set("acc_time", 0);
  data.set("talent_id", talentOn(player, type));
  row.set("data", data);
  // The row here still holds the old leftTime, as shorten worked on a copy. With 1000 seconds left
  // and 300 saved, research answers 300 and 700; with 200 left, it answers 200 and -1, for done.
  const int64_t saved = shorten(player, row, seconds), left = row["leftTime"].whole() - saved;
  return type == ProduceType::TECH ? ok(saved, left > 0 ? left : -1) : ok(saved);
}

// A finished job that nobody has collected does not count as work, so a new one may be started
// over it. That is why forge and recast collect before they call produce.
bool isAtWork(Player& player, std::string_view type) {
  const Json row = findProduction(player, type);
  return row && row["get"].whole() != 1;
}

Json collectForged(Player& player) {
  const Json ready = collect(player, ProduceType::EQUIP);
  if (!ready) return refuse("尚未完成");
  // The job is already off the list at this point, so the piece can be given only once.
  did(player, Deed::Forged, ready["made"].whole());
  return ok(give(player, itemText(EQUIPMENT, ready["made"].whole())).el(1));
}

Json collectRecast(Player& player) {
  const Json ready = collect(player, ProduceType::EQUIPRECAST);
  if (!ready) return refuse("尚未完成");
  // Only now does the piece count as recast once more; while the job ran it was unchanged. If it
  // is gone, the job has been removed all the same.
  const Json better = changePiece(player, EQUIPMENT, ready["data"]["ue_id"].whole(), [](Json& piece) { countIn(piece, "e_recast"); });
  return better ? ok(Json::map({{"itemid", EQUIPMENT}, {"count", better}})) : refuse("装备不存在");       // broken up meanwhile
}

Json forge(Player& player, int64_t model) {
  constexpr int kFirst = 101, kKinds = 6;                  // models are counted by quality, then by kind
  // Model 108 is 7 past the first: 7 / 6 + 1 gives quality 2, and 7 % 6 + 1 gives kind 2.
  const Json plan = ConfigData::find("equipModel", (model - kFirst) / kKinds + 1, (model - kFirst) % kKinds + 1);
  if (!plan) return refuse("无法打造");
  if (isAtWork(player, ProduceType::EQUIP)) return refuse("正在打造");
  if (!pay(player, plan["item_need"].text())) return tooPoor(player, plan["item_need"].text());
  // Must come before produce, which would overwrite the finished piece. On an empty anvil it
  // merely refuses, and that answer is ignored.
  collectForged(player);                                   // the last piece still lay on the anvil
  const int64_t seconds = forgingSeconds(player, plan["e_qua"].whole(), plan["e_type"].whole());
  produce(player, ProduceType::EQUIP, seconds, Json::map({{"made", plan["e_id"]}}), Json::map({{"modelid", model}}));
  return ok();
}

// A second piece of the same kind goes into it: the first of what is needed.
Json recast(Player& player, int64_t piece, int64_t material) {
  const Json all = pieces(player, EQUIPMENT);
  const Json better = rows::find(all, "ue_id", piece), stuff = rows::find(all, "ue_id", material);
  // Looked up by how often the piece has been recast, plus one, so a piece that has reached its
  // last step finds no plan and is refused.
  const Json plan = ConfigData::find("equip_recast", better["e_id"].whole(), better["e_recast"].whole() + 1);
  if (piece == material || !plan || stuff["e_id"] != better["e_id"] || stuff["hero_id"].flag()) return refuse("该装备无法重铸");
  if (isAtWork(player, ProduceType::EQUIPRECAST)) return refuse("正在重铸");
  // A finished recast is collected further down, which raises that piece's count. Were it the
  // piece now chosen, the plan found above would be for the wrong step; were it the material, it
  // would be dropped before it could be collected.
  const int64_t finished = findProduction(player, ProduceType::EQUIPRECAST)["data"]["ue_id"].whole();    // it still lies on the anvil
  if (finished == piece || finished == material) return refuse("该装备已重铸完成，请先收取");
  if (player.profile().level() < plan["need_user_lv"].whole()) return refuse("主公等级不足");
  // The first entry is the second piece itself, which dropPiece takes, so only what follows the
  // first comma is paid for.
  const std::string needs = plan["need_items"].text(), price = needs.substr(needs.find(',') + 1);
  if (!pay(player, price)) return tooPoor(player, price);
  dropPiece(player, EQUIPMENT, material);
  collectRecast(player);
  produce(player, ProduceType::EQUIPRECAST, plan["time"].whole(), Json::map(), Json::map({{"ue_id", piece}, {"equip", better}}));
  return ok(material);
}

// An hourglass from the map, which ends all training.
const Gain hourglass{56, [](Player& player, int64_t count) {
                       // Each kind of barracks has its own job. One already finished has nothing
                       // left and loses nothing.
                       for (const char* type : {ProduceType::SOLIDER_FOOT, ProduceType::SOLIDER_ARCHER, ProduceType::SOLIDER_CAVALRY})
                         if (const Json row = findProduction(player, type)) shorten(player, row, row["leftTime"].whole());
                       return Json::map({{"itemid", 56}, {"count", count}});
                     }};

// Only the barracks need an argument to say whose job is hurried, since research, forging and
// recasting have a single type each.
const Command replies[] = {
    {"getRunningBuilding", [](Player& player, const Json&) { return ok(allProductions(player)); }},
    {"SoldierBuyNow", [](Player& player, const Json& arguments) { return finishRecruits(player, arguments.el(1).as<int>()); }},
    {"goFinishTechNow", [](Player& player, const Json&) { return finishNow(player, ProduceType::TECH); }},
    {"talentFreeTechRearch", [](Player& player, const Json&) { return finishSooner(player, ProduceType::TECH); }},
    {"combEquip", [](Player& player, const Json& arguments) { return forge(player, arguments.el(1).whole()); }},
    {"combEquipImmediately", [](Player& player, const Json&) { return finishNow(player, ProduceType::EQUIP); }},
    {"talentFreeCombEquip", [](Player& player, const Json&) { return finishSooner(player, ProduceType::EQUIP); }},
    {"gainCombEquip", [](Player& player, const Json&) { return collectForged(player); }},
    {"recastEquip", [](Player& player, const Json& arguments) { return recast(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"recastEquipImmediately", [](Player& player, const Json&) { return finishNow(player, ProduceType::EQUIPRECAST); }},
    {"talentFreeRecastEquip", [](Player& player, const Json&) { return finishSooner(player, ProduceType::EQUIPRECAST); }},
    {"gainRecastEquip", [](Player& player, const Json&) { return collectRecast(player); }},
};

}  // namespace

// Help works once for each job that allows it: the mark is cleared in the row that shorten saves.
// The answer tells how many seconds were really saved, which may be fewer than offered.
Json helpProduction(Player& player, int pos, int64_t seconds) {
  const Json all = productions(player);
  for (Json row : all) {
    if (produceTypeToBuildingType(row["type"].text()) != pos || row["drop_acc_free"].whole() != 1 || row["leftTime"].whole() == 0) continue;
    row.set("drop_acc_free", 0);
    return ok(pos, shorten(player, row, seconds));
  }
  return refuse("没有可用的免费加速");
}

// Answers by the seconds really saved, 0 if nobody is being trained there, so the caller can tell
// whether it had any effect.
int64_t shortenRecruiting(Player& player, int pos, int64_t seconds) {
  const Json row = findProduction(player, buildingTypeToProduceType(pos));
  return row ? shorten(player, row, seconds) : 0;
}

}  // namespace server
