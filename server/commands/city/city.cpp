// The city: its buildings, and the queues that work on them and on the fields.
#include "server/commands/city/city.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/buildings/office.h"
#include "server/commands/city/fields.h"
#include "server/commands/city/production.h"
#include "server/commands/state/relief.h"
#include "server/deeds.h"
#include "server/mail.h"
#include "server/purse.h"
#include "server/talk.h"

namespace server {
namespace {

constexpr int kField = 100;                                // positions above are fields

// Each finished level teaches the lord. At first it is a fifth of what his own next level takes, so that who builds can go on building; later it
// goes by when the palace comes that far, or who makes up for small buildings would outgrow all that is made for his level.
void praise(Player& player, int64_t rank) {
  constexpr int64_t kFirst = 10, kShare = 5;
  const int64_t fits = ConfigData::find("lv_building", BuildingType::PALACE, rank)["need_user_lv"].whole();
  const int64_t level = std::min<int64_t>(player.profile().level(), std::max(kFirst, fits)), share = std::max(kShare, level / 2);
  const int64_t needed = ConfigData::find("lv_role", level)["role_exp"].whole();
  if (needed > 0) present(player, itemText(LORD_EXP, (needed + share - 1) / share));
}

void finish(Player& player, const Json& job) {
  const std::string pos = job["building_pos"].text();
  if (job["building_pos"].whole() > kField) {
    setField(player, job["building_pos"].whole(), job["building_type"].whole(), job["building_level"].whole());
  } else if (job["is_alter"].whole() == 0) {
    player.set("buildings", pos, job["building_level"]);
    if (job["building_pos"].whole() == BuildingType::PALACE) player.push(kLandsChanged);   // his castle looks like it
  }
  if (job["is_alter"].whole() == 1 || job["is_delete"].whole() == 1) return;
  const int type = job["building_type"].as<int>();
  tellOfCity(player,
             fmt::format("{}升至#5{}#", ConfigData::getBuildingName(type), ResourceField::getLVTitleName(job["building_level"].as<int>(), type)));
  const int64_t level = job["building_level"].whole(), palace = ConfigData::find("lv_building", type, level)["need_main_lv"].whole();
  praise(player, palace ? palace : level);                 // fields and the palace itself lean on nothing
}

int64_t freeSeconds(Player& player) { return ConfigData::row("vip", player.profile().vip())["building_ts"].whole(); }

// The queues as they are now.
Json teams(Player& player) {
  Json now = Json::array();
  for (Json row : player.data("getBuildingTeamInfo")) {
    const int64_t left = std::max<int64_t>(0, row["end_ts"].whole() - player.now());
    if (row["isused"].whole() == 1 && left == 0) {
      finish(player, row);
      row.set("isused", 0);
    }
    const bool isUsed = row["isused"].whole() == 1;
    row.set("finish_left_ts", isUsed ? left : 0);
    row.set("do_free", isUsed && left <= freeSeconds(player) ? 1 : 0);
    if (isUsed || row["team_id"].whole() == 1 || row["team_endts"].whole() > player.now()) now.add(row);
  }
  player.setData("getBuildingTeamInfo", now);
  return now;
}

Json autoBuild(Player& player);
const Later ends{"jobEnds", Missed::All, [](Player& player, const Json&) { autoBuild(player); }};   // also while he is away

Json jobAt(Player& player, int64_t pos) { return rows::find(teams(player), "building_pos", pos); }
void keep(Player& player, const Json& job) {
  player.change("getBuildingTeamInfo", [&](Json& all) { rows::put(all, "team_id", job); });
  if (job["isused"].whole() == 1) ends.at(player, job["end_ts"].whole(), job["team_id"]);
}

Json buildings(Player& player) {                           // what stands, and the places that the palace has opened
  teams(player);
  Json list = Json::array(), levels = player.world["buildings"];
  const Json castle = player.home().castleId(), places = ConfigData::rows("building_unlock");
  const int64_t palace = levels[std::to_string(BuildingType::PALACE)].whole();
  for (const Json& place : places) {
    const std::string pos = place["building_pos"].text();
    if (place["building_pos"].whole() < kField && place["main_lv"].whole() <= palace && !levels[pos]) levels.set(pos, 0);
  }
  for (const std::string& type : levels.fields()) {
    const int64_t number = numbers(type)[0];
    list.add(Json::map({{"building_type", number}, {"building_pos", number}, {"building_level", levels[type]}, {"castle_id", castle}}));
  }
  return list;
}

Json fieldsNow(Player& player) {
  teams(player);
  return fields(player);
}

void setMilitia(Player& player, int64_t troop) {
  player.changePart("getAllSoldiers", 4, [troop](Json& trained) { trained = troop; });
}

// What keeps him from that level of a building; "" when nothing does but its price.
std::string_view missing(Player& player, const Json& plan) {
  if (!plan) return "已达到最高等级";
  if (player.levelOf(BuildingType::PALACE) < plan["need_main_lv"].whole()) return "官府等级不足";
  return player.profile().level() < plan["need_user_lv"].whole() ? "主公等级不足" : "";
}

// A field yields something else only where nothing stands or when it is turned into that, and never the first four of an area.
bool canTurn(Player& player, const Json& field, int64_t type, bool isTransform) {
  constexpr int kOwnKind = 4, kTech = 880;
  if (type == 0 || type == field["building_type"].whole()) return !isTransform;
  const bool empty = field["building_level"].whole() == 0;
  return type >= BuildingType::FIELD_COIN && type <= BuildingType::FIELD_METAL && (empty || field["building_pos"].whole() % kField > kOwnKind) &&
         empty != isTransform && rows::find(player.data("getTechFinishedInfo"), "tid", kTech);
}

bool canBegin(Player& player, const Json& plot, int64_t type, bool isTransform) {
  const int64_t pos = plot["building_pos"].whole();
  if (pos > kField) return plot["is_unlock"].whole() == 1 && canTurn(player, plot, type, isTransform);
  return plot && (!isTransform || pos == BuildingType::BARRACKS_MILITIA);
}

// type: of the field, or of the soldiers that the militia will train.
Json begin(Player& player, int64_t pos, int64_t type, bool isTransform) {
  constexpr int64_t kDay = 86400;
  constexpr int kAllBusy = 2;
  Json job = rows::find(teams(player), "isused", 0);
  if (!job && teams(player).size() > 1) return refuse("两支建造队都在忙，可用沙漏加速");
  if (!job) return Json::array({kAllBusy});                // clients offer a second team then
  if (jobAt(player, pos)["isused"].whole() == 1) return refuse("该建筑正在施工");
  const Json plot = rows::find(pos > kField ? fields(player) : buildings(player), "building_pos", pos);
  if (!canBegin(player, plot, type, isTransform)) return refuse("无法建造");

  const int building = static_cast<int>(pos > kField && type ? type : plot["building_type"].whole()), before = plot["building_level"].as<int>();
  const int level = isTransform ? before : ResourceField::getNextLevel(before, building);
  const Json plan = ConfigData::find("lv_building", building, level);
  if (const std::string_view why = missing(player, plan); !why.empty()) return refuse(why);
  const int64_t share = isTransform ? 3 : 1;               // to turn a plot into something else costs a third
  const int64_t coin = (plan["need_coin"].whole() + share - 1) / share, wood = (plan["need_wood"].whole() + share - 1) / share;
  if (const std::string price = fmt::format("1|{},2|{}", coin, wood); !pay(player, price)) return tooPoor(player, price);

  job.set("isused", 1);
  job.set("is_delete", 0);
  job.set("is_alter", isTransform ? 1 : 0);
  job.set("building_pos", pos);
  job.set("building_type", building);
  job.set("building_level", level);
  job.set("end_ts", player.now() + (isTransform ? kDay : buildingSeconds(player, plan)));
  keep(player, job);
  if (pos == BuildingType::BARRACKS_MILITIA && type) setMilitia(player, type);
  return ok(Json::map({{"1", coin}, {"2", wood}}), teams(player));
}

struct Work {
  int64_t pos, level;                                      // level: that it has now
  int64_t silver, wood;                                    // what the next one costs
  bool canPay;
};
std::vector<Work> improvable(Player& player) {             // all that he could raise now, had he the silver and wood
  std::vector<Work> all;
  const Json jobs = teams(player), plots[] = {buildings(player), fields(player)};
  for (const Json& some : plots)
    for (const Json& plot : some) {
      const int64_t pos = plot["building_pos"].whole(), level = plot["building_level"].whole();
      const int type = plot["building_type"].as<int>();
      if (ResourceField::isFullGrown(asInt(level), type) || !canBegin(player, plot, 0, false)) continue;
      if (rows::find(jobs, "building_pos", pos)["isused"].whole() == 1) continue;
      const Json plan = ConfigData::find("lv_building", type, ResourceField::getNextLevel(asInt(level), type));
      const int64_t silver = plan["need_coin"].whole(), wood = plan["need_wood"].whole();
      if (missing(player, plan).empty()) all.push_back({pos, level, silver, wood, held(player, SILVER) >= silver && held(player, WOOD) >= wood});
    }
  return all;
}

int64_t upgradesLeft(const Player& player) { return player.data("getAutoBuildingLvUpInfo")["left_count"].whole(); }
bool buildsByItself(const Player& player) { return player.data("getAutoBuildingLvUpInfo")["status"].whole() == 1 && upgradesLeft(player) > 0; }

// What can't be paid now can be later: while he is there, a free queue looks again.
const Later looks{"looksForWork", [](Player& player, const Json&) {
                    const int64_t before = upgradesLeft(player);
                    autoBuild(player);
                    if (upgradesLeft(player) < before) player.say("autoBuilding");
                  }};

int64_t askedFor(const Player& player) {                   // the position that his main task names; 0 for none
  constexpr int kRaise = 1, kNewField = 2, kBegin = 103;
  for (const Json& task : player.data("getAllTaskInfo")) {
    const int type = task["type"].as<int>();
    const std::vector<int64_t> need = numbers(task["typeneed"].text(), '|');
    if (task["gtype"].whole() != 0 || task["finished"].flag() || need.size() < 2) continue;
    if (type == kRaise || type == kBegin) return need[0];
    if (type == kNewField) return need[0] * kField + need[1];
  }
  return 0;
}

void sayWhyIdle(Player& player, bool saves) {              // now and then
  constexpr const char* kSaid = "saidWhyIdle";
  constexpr int64_t kHour = 3600;
  if (player.world[kSaid].whole() + kHour > player.now()) return;
  player.world.set(kSaid, player.now());
  whisper(player, saves ? "工匠们在为主公的任务攒银币和木材，想先修别的，请亲自下令" : "工匠们在等银币和木材，有了就接着修");
}

bool takesDays(Player& player, const Work& work) {         // to save for, by what his fields yield
  constexpr int64_t kHours = 24;
  const Json anHour = yieldOfALevy(player);
  return work.silver > kHours * anHour.el(SILVER).whole() || work.wood > kHours * anHour.el(WOOD).whole();
}

// The queues as they are now. Where the server builds by itself, a free one takes up what can be improved: first what his task asks for. They save
// for that while he is there, and while he sleeps as well where it takes days, or he would never have it together. Then the lowest, and of these the
// fields, which cost little and yield.
Json autoBuild(Player& player) {
  constexpr int64_t kPause = 30;
  if (!buildsByItself(player)) return teams(player);
  const int64_t before = upgradesLeft(player), asked = askedFor(player);
  int64_t left = before;
  std::vector<Work> works = improvable(player);
  std::ranges::stable_sort(works, {}, [asked](const Work& work) { return std::tuple(work.pos != asked, work.level, work.pos <= kField); });
  const bool saves = !works.empty() && works[0].pos == asked && !works[0].canPay && (player.line || takesDays(player, works[0]));
  for (const Work& work : works)
    if (!saves && work.canPay && left > 0 && begin(player, work.pos, 0, false).el(1).whole() == 1) --left;
  if (left < before) {
    tellStores(player);
    player.set("getAutoBuildingLvUpInfo", "left_count", left);
  }
  const Json now = teams(player);
  if (!player.line || !rows::find(now, "isused", 0)) return now;
  looks.at(player, player.now() + kPause);
  if (left == before && !works.empty()) sayWhyIdle(player, saves);
  return now;
}

Json switched(Player& player, int on) {
  player.set("getAutoBuildingLvUpInfo", "status", on);
  return player.world["getAutoBuildingLvUpInfo"];
}

Json startAutoBuild(Player& player) {
  if (upgradesLeft(player) < 1) return refuse("次数不足");
  whisper(player, fmt::format("工匠们自己挑选建筑升级，还可升级{}次，费用由府库支付", upgradesLeft(player)));
  switched(player, 1);
  const bool works = static_cast<bool>(rows::find(autoBuild(player), "isused", 1));
  const bool saves = std::ranges::count(improvable(player), askedFor(player), &Work::pos) > 0;
  return switched(player, works || saves ? 1 : 0);         // else nothing can be improved
}

// The queues after a job was cut short. What follows by itself is told by a word, and begins when he asks.
Json cutShort(Player& player) {
  if (player.data("getAutoBuildingLvUpInfo")["status"].whole() == 1) player.say("autoBuilding");
  return teams(player);
}

int64_t hurry(Player& player, Json job, int64_t seconds) {   // answers by how many
  const int64_t saved = std::min(seconds, job["finish_left_ts"].whole());
  job.set("end_ts", job["end_ts"].whole() - saved);
  keep(player, job);
  return saved;
}

// An hourglass from the map, which ends all that is being built.
const Gain hourglass{57, [](Player& player, int64_t count) {
                       for (const Json& job : teams(player))
                         if (job["isused"].whole() == 1) hurry(player, job, job["finish_left_ts"].whole());
                       return Json::map({{"itemid", 57}, {"count", count}});
                     }};

// An item that shortens building or recruiting.
Json useSooner(Player& player, int64_t item, int64_t kind, int pos) {
  constexpr int64_t kBuilding = 1;
  const auto sooner = std::ranges::find(kSooner, item, &Sooner::item);
  if (sooner == std::end(kSooner)) return refuse("无法使用");
  if (held(player, item) < 1) return refuse("道具数量不足");
  const Json job = jobAt(player, pos);
  const int64_t saved = kind != kBuilding ? shortenRecruiting(player, pos, sooner->seconds) : job ? hurry(player, job, sooner->seconds) : 0;
  if (saved == 0) return refuse("已经完成");
  pay(player, fmt::format("{}|1", item));
  if (kind != kBuilding) did(player, Deed::HurriedRecruits);
  return ok(item, saved);
}

// A second queue, for a day or for seven.
Json rent(Player& player, int64_t way) {
  constexpr int64_t kTrial = 3;
  static constexpr struct {
    const char* price;
    int days;
  } kWays[] = {{"10|200", 1}, {"10|1000", 7}, {"", 1}, {"11022|1", 1}, {"11025|1", 7}};
  if (way < 1 || way > std::ssize(kWays)) return refuse("没有这种征召");
  const auto [price, days] = kWays[way - 1];
  const Json offer = player.data("getBuildingTeamFreeInfo");
  if (way == kTrial && offer["free_num"].whole() < 1) return refuse("试用次数已用完");
  if (!pay(player, price)) return refuse(way < kTrial ? "元宝不足" : "道具不足");
  if (const int64_t back = offer["gold_rwd"].whole(); way < kTrial && back > 0)
    sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                                {"title", "征召建造队"},
                                {"content", worded("感谢主公征召建造队，返还的{1}元宝已随信送到。", {back})},
                                {"content2", itemText(GOLD, back)}}));
  const Json next = player.change("getBuildingTeamFreeInfo", [&](Json& now) {
    if (way == kTrial) now.set("free_num", now["free_num"].whole() - 1);
    if (way >= kTrial) return;
    now.set("gold_num", now["gold_num"].whole() + 1);
    now.set("gold_rwd", 0);                                // it was promised for this one
  });
  teams(player);                                           // a second one whose time is over begins anew
  lendSecondTeam(player, days);
  return ok(way < kTrial ? numbers(price, '|')[1] : 0, teams(player), next);
}

const Command replies[] = {
    {"getBuildingInfo", [](Player& player, const Json&) { return ok(buildings(player)); }},
    {"getStoreBuildingInfo", [](Player& player, const Json&) { return ok(rebuildsLeft(player)); }},
    {"getAllResBuildingInfo", [](Player& player, const Json&) { return ok(fieldsNow(player)); }},
    {"getResBuildingInfo", [](Player& player, const Json&) { return ok(fieldsNow(player)); }},
    {"getOneResBuildingInfo",
     [](Player& player, const Json& arguments) { return ok(rows::find(fieldsNow(player), "building_pos", arguments.el(1).whole())); }},
    {"addBuildingTeam", [](Player& player, const Json& arguments) { return rent(player, arguments.el(1).whole()); }},
    {"getAllCanLvUpBuildings",
     [](Player& player, const Json&) {
       Json all = Json::array();
       for (const Work& work : improvable(player))
         if (work.canPay) all.add(work.pos);
       return ok(all);
     }},
    {"getBuildingTeamInfo", [](Player& player, const Json&) { return ok(autoBuild(player)); }},
    {"enableAutoBuildingLvUp", [](Player& player, const Json&) { return startAutoBuild(player); }},
    {"disableAutoBuildingLvUp", [](Player& player, const Json&) { return switched(player, 0); }},
    {"doBuildingLvUp", [](Player& player, const Json& arguments) { return begin(player, arguments.el(1).whole(), arguments.el(2).whole(), false); }},
    {"alterBuilding", [](Player& player, const Json& arguments) { return begin(player, arguments.el(1).whole(), arguments.el(2).whole(), true); }},
    {"BuildingLvUpNowCharge",
     [](Player& player, const Json& arguments) {
       const Json job = jobAt(player, arguments.el(1).whole());
       const int64_t left = job["finish_left_ts"].whole(), price = goldFor(left, 2);
       if (price == 0) return refuse("已经完成");
       if (!payGold(player, price)) return refuse("元宝不足");
       hurry(player, job, left);
       return ok(cutShort(player), price, left);
     }},
    {"BuildingLvUpNowFree",
     [](Player& player, const Json& arguments) {
       const Json job = jobAt(player, arguments.el(1).whole());
       if (job["do_free"].whole() != 1) return refuse("无法免费加速");
       const int64_t saved = hurry(player, job, freeSeconds(player));
       return ok(cutShort(player), 0, saved);
     }},
    {"useAdvaceItem",
     [](Player& player, const Json& arguments) {
       return useSooner(player, arguments.el(1).whole(), arguments.el(3).whole(), arguments.el(4).as<int>());
     }},
    {"useDropFreeAcc",
     [](Player& player, const Json& arguments) {
       constexpr int64_t kBuilding = 1, kSeconds = 300;
       const int64_t pos = arguments.el(2).whole();
       if (arguments.el(1).whole() != kBuilding) return helpProduction(player, arguments.el(2).as<int>(), kSeconds);
       Json job = jobAt(player, pos);
       if (job["drop_acc_free"].whole() != 1) return refuse("没有可用的免费加速");
       job.set("drop_acc_free", 0);
       return ok(pos, hurry(player, job, kSeconds));
     }},
};

}  // namespace

void lendSecondTeam(Player& player, int64_t days) {
  constexpr int64_t kDay = 86400;
  player.change("getBuildingTeamInfo", "team_id", 2, [&](Json& second) {
    if (!second["isused"]) second.set("isused", 0);
    second.set("team_endts", std::max(player.now(), second["team_endts"].whole()) + days * kDay);
  });
}

}  // namespace server
