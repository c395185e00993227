// The city: its buildings and fields, what is built there and what is made. A job has ended as soon as somebody asks after it.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "server/player.h"

namespace {

// Answers the commands for building, recruiting and research out of the player's stored data.
// Nothing here waits on a timer: teams and productions compare stored end times with the clock
// whenever they are called. teams also writes the result of an ended job into the world, so
// buildings and fields call it before they read. begin and hurry change the rows of the queues,
// while produce and collect change the list of what is being made. A production stays in that list
// until it is collected; a building job needs no collecting.
constexpr int kField = 100;                                // positions above are fields

// Writes down what an ended job has brought. For a field the whole job is kept under "grown",
// where fields finds its new type and level; for a building only the level changes, and a
// transform leaves that as it was. The caller has to clear isused, or the job would be finished
// again.
void finish(Player& player, const Json& job) {
  const std::string pos = job["building_pos"].text();
  if (job["building_pos"].whole() > kField) {
    Json grown = player.world["grown"] ? player.world["grown"] : Json::map();
    grown.set(pos, job);
    player.world.set("grown", grown);
  } else if (job["is_alter"].whole() == 0) {
    Json levels = player.world["buildings"];
    levels.set(pos, job["building_level"]);
    player.world.set("buildings", levels);
  }
}

// Takes "1|500,2|80" from his stores, if he has it all.
bool pay(Player& player, const std::string& price) {
  // Kinds in a price count from 1 and must lie within 1 to 4: "2|80" takes 80 from kStores[1], the
  // wood.
  constexpr const char* kStores[] = {"num_coin", "num_wood", "num_food", "num_metal"};   // by ResType
  Json purse = player.data("getUserResource");
  for (const std::string& one : fields(price, ',')) {
    const std::vector<int64_t> cost = numbers(one, '|');
    const char* const store = kStores[cost.at(0) - 1];
    const int64_t left = purse[store].whole() - cost.at(1);
    // Nothing is stored before every part has fitted, so a price that fails at its second part
    // takes nothing for the first. A kind named twice is counted twice, as what is left goes back
    // into purse.
    if (left < 0) return false;
    purse.set(store, left);
  }
  player.setData("getUserResource", purse);
  return true;
}
Json tooPoor(const std::string& price) { return Json::array({100, "资源不足", price}); }

// How near its end a job must be to be finished for nothing, by the player's vip level.
int64_t freeSeconds(Player& player) { return ConfigData::row("vip", player.data("getPlayerInfo")["vip"].whole())["building_ts"].whole(); }

// The queues as they are now.
Json teams(Player& player) {
  Json now = Json::array();
  for (Json row : player.data("getBuildingTeamInfo")) {
    const int64_t left = std::max<int64_t>(0, row["end_ts"].whole() - player.now());
    // A job whose end is this very second has ended too. Clearing isused right after finish makes
    // the result count once, since the rows are stored again below.
    if (row["isused"].whole() == 1 && left == 0) {
      finish(player, row);
      row.set("isused", 0);
    }
    const bool isUsed = row["isused"].whole() == 1;
    row.set("finish_left_ts", isUsed ? left : 0);
    // A client offers the free finish by this flag, and BuildingLvUpNowFree checks the same one.
    row.set("do_free", isUsed && left <= freeSeconds(player) ? 1 : 0);
    // The first queue stays for good. Another one goes when its time is over, but not while it
    // still works, so a job begun shortly before the end of the lease is completed.
    if (isUsed || row["team_id"].whole() == 1 || row["team_endts"].whole() > player.now()) now.add(row);
  }
  player.setData("getBuildingTeamInfo", now);
  return now;
}

// A building's place is also its type, so the one key under "buildings" serves for both.
Json buildings(Player& player) {
  teams(player);
  Json list = Json::array();
  const Json levels = player.world["buildings"], castle = player.data("getPlayerInfo")["castle_id"];
  for (const std::string& type : levels.fields()) {
    const int64_t number = numbers(type)[0];
    list.add(Json::map({{"building_type", number}, {"building_pos", number}, {"building_level", levels[type]}, {"castle_id", castle}}));
  }
  return list;
}

Json fields(Player& player) {
  constexpr int kPlaces = 16;
  teams(player);
  Json list = Json::array();
  // By kind of field: first how many of its places are open, then the level that these have from
  // the start.
  const Json kinds = player.world["fields"];
  for (const std::string& kind : kinds.fields())
    for (int place = 1; place <= kPlaces; ++place) {
      // Kind 2, place 3 is position 203. The kind in the position stays even when the field is
      // turned into another type.
      const int64_t pos = numbers(kind)[0] * kField + place;
      const Json grown = player.world["grown"][std::to_string(pos)];
      const bool open = place <= kinds[kind].el(1).whole();
      // A finished job goes before the starting values. With 5 open places at level 1, place 5
      // shows level 1 and place 6 level 0, until a job for the place is found under "grown".
      const int64_t level = grown ? grown["building_level"].whole() : open ? kinds[kind].el(2).whole() : 0;
      const int64_t type = grown ? grown["building_type"].whole() : numbers(kind)[0];
      list.add(Json::map({{"building_pos", pos},
                          {"building_type", type},
                          {"building_level", level},
                          {"is_unlock", open ? 1 : 0},
                          {"get", level * 40},
                          {"r_story", level * 900},
                          {"free_count", open ? 3 : 0}}));
    }
  return list;
}

// Starts an upgrade or a transform in the first free queue. All that can refuse comes before or
// with the payment, so a refused order costs nothing.
Json begin(Player& player, int64_t pos, int64_t type, bool isTransform) {
  constexpr int64_t kDay = 86400;
  constexpr int kAllBusy = 2;
  Json rows = teams(player);
  // Queues are counted from 1 by their place in the list, not by team_id; a number past the end
  // means that none is free.
  int64_t team = 1;
  while (team <= rows.size() && rows.el(team)["isused"].whole() == 1) ++team;
  if (team > rows.size()) return Json::array({kAllBusy});
  if (rows::find(rows, "building_pos", pos)["isused"].whole() == 1) return refuse("该建筑正在施工");

  const Json plot = rows::find(pos > kField ? fields(player) : buildings(player), "building_pos", pos);
  // For a field, type 0 keeps what grows there: position 203 with type 4 becomes 4, with type 0 it
  // stays what it was. For a building type is ignored.
  const int64_t building = pos > kField && type ? type : pos > kField ? plot["building_type"].whole() : pos;
  // An upgrade from level 3 needs the plan of level 4; a transform keeps level 3 and looks up the
  // new type at that level.
  const int64_t level = plot["building_level"].whole() + (isTransform ? 0 : 1);
  const Json plan = ConfigData::find("lv_building", building, level);
  if (!plan) return refuse("已达到最高等级");

  // A transform costs no coin or wood, only the day set as its end below.
  const Json coin = isTransform ? Json(0) : plan["need_coin"], wood = isTransform ? Json(0) : plan["need_wood"];
  const std::string price = fmt::format("1|{},2|{}", coin.whole(), wood.whole());
  if (!pay(player, price)) return tooPoor(price);

  Json job = rows.el(team);
  for (const auto& [field, value] :
       std::initializer_list<std::pair<const char*, int64_t>>{{"isused", 1},
                                                              {"is_delete", 0},
                                                              {"is_alter", isTransform ? 1 : 0},
                                                              {"building_pos", pos},
                                                              {"building_type", building},
                                                              {"building_level", level},
                                                              {"end_ts", player.now() + (isTransform ? kDay : plan["need_time"].whole())}})
    job.set(field, value);
  rows.set(std::to_string(team), job);
  player.setData("getBuildingTeamInfo", rows);
  // Going through teams once more fills in finish_left_ts and do_free for the new job.
  return ok(Json::map({{"1", coin}, {"2", wood}}), teams(player));
}

// Takes so many seconds off the job there. Answers how many it took.
int64_t hurry(Player& player, int64_t pos, int64_t seconds) {
  // teams comes first because finish_left_ts must be of this moment for the reckoning below.
  Json rows = teams(player);
  for (int64_t team = 1; team <= rows.size(); ++team) {
    Json job = rows.el(team);
    if (job["building_pos"].whole() != pos) continue;
    // No more than is left: 1800 seconds on a job with 300 to go take 300 and set its end to now.
    // The job is finished by the next call of teams, which the callers make.
    const int64_t saved = std::min(seconds, job["finish_left_ts"].whole());
    job.set("end_ts", job["end_ts"].whole() - saved);
    rows.set(std::to_string(team), job);
    player.setData("getBuildingTeamInfo", rows);
    return saved;
  }
  return 0;
}

// A second queue, for a day or for seven. Ways 1 and 2 cost gold, 3 is a trial, 4 and 5 take an order.
Json rent(Player& player, int64_t way) {
  constexpr int64_t kDay = 86400;
  // Only ways 1 and 2 have a price in gold; for the others it is 0 and the check of the purse
  // passes them on to their own conditions.
  const int64_t price = way == 1 ? 200 : way == 2 ? 1000 : 0, purse = player.data("getPlayerInfo")["ugold"].whole();
  const std::string order = way == 4 ? "11022" : way == 5 ? "11025" : "";
  Json offer = player.data("getBuildingTeamFreeInfo"), items = player.world["items"];
  if (way < 1 || way > 5) return refuse("没有这种征召");
  if (purse < price) return refuse("元宝不足");
  if (way == 3 && offer["free_num"].whole() < 1) return refuse("试用次数已用完");
  if (!order.empty() && items[order].whole() < 1) return refuse("道具不足");
  // From here on nothing refuses, so the order, the trial and the gold are taken together or not
  // at all.
  if (!order.empty()) items.set(order, items[order].whole() - 1);
  if (way == 3) offer.set("free_num", offer["free_num"].whole() - 1);
  if (price > 0) offer.set("gold_num", offer["gold_num"].whole() + 1);
  player.world.set("items", items);
  player.setData("getBuildingTeamFreeInfo", offer);
  player.set("getPlayerInfo", "ugold", purse - price);

  // teams has dropped a second queue that is idle and whose time is over, so it may have to be
  // made anew.
  Json rows = teams(player), second = rows::find(rows, "team_id", 2);
  if (!second) second = Json::map({{"team_id", 2}, {"isused", 0}});
  // Time still left is kept: with 2 days to go, way 2 makes it 9. A lease that has run out counts
  // from now.
  second.set("team_endts", std::max(player.now(), second["team_endts"].whole()) + (way == 2 || way == 5 ? 7 : 1) * kDay);
  rows::put(rows, "team_id", second);
  player.setData("getBuildingTeamInfo", rows);
  return ok(price, teams(player), offer);
}

// What is being made, as it is now.
Json productions(Player& player) {
  // Unlike teams, this neither stores anything nor hands out results: a finished row just shows
  // get as 1 until collect takes it.
  Json now = Json::array();
  for (Json row : player.data("getRunningBuilding")) {
    const int64_t left = std::max<int64_t>(0, row["data"]["finish_ts"].whole() - player.now());
    row.set("leftTime", left);
    row.set("get", left == 0 ? 1 : 0);
    now.add(row);
  }
  return now;
}

// Also finds what is finished but not yet collected, so recruiting and research of that type can't
// begin again before it is fetched.
Json productionOf(Player& player, std::string_view type) {
  for (const Json& row : productions(player))
    if (row["type"].text() == type) return row;
  return {};
}

// what: what will have been made, as the commands that collect it want to know.
void produce(Player& player, std::string_view type, int64_t seconds, Json what, Json data = Json::map()) {
  // The end is kept as a point in time, from which productions works out leftTime at each call.
  // data may bring more along, such as the tid that collectResearch reads later.
  data.set("begin_ts", player.now());
  data.set("finish_ts", player.now() + seconds);
  data.set("total_time", seconds);
  what.set("type", type);
  what.set("data", data);
  Json rows = productions(player);
  rows.add(what);
  player.setData("getRunningBuilding", rows);
}

// The finished one, which is then gone; nothing while it is still at work.
Json collect(Player& player, std::string_view type) {
  Json others = Json::array(), ready;
  // A row of this type that is still at work goes back among the others, so asking too early loses
  // nothing.
  for (const Json& row : productions(player)) row["type"].text() == type&& row["get"].whole() == 1 ? void(ready = row) : others.add(row);
  player.setData("getRunningBuilding", others);
  return ready;
}

Json recruit(Player& player, int64_t troop, int64_t minutes, int pos) {
  constexpr int kMinute = 60;
  // The position decides the type of production, and only a production of that same type stands in
  // the way.
  const std::string type = buildingTypeToProduceType(pos);
  if (productionOf(player, type)) return refuse("正在招募");
  const int64_t level = player.world["buildings"][std::to_string(pos)].whole();
  // At a speed of 20 a minute, 30 minutes give 600 soldiers; at 2 food each they cost 1200.
  const int64_t count = minutes * ConfigData::find("lv_barr", level)["barr_speed"].whole();
  const int64_t food = count * ConfigData::find("soldier", troop)["cost_food"].whole();
  // This has to come before pay: a negative count would make a negative price, which pay would add
  // to the stores.
  if (count <= 0) return refuse("无法招募");
  if (const std::string price = fmt::format("3|{}", food); !pay(player, price)) return tooPoor(price);
  produce(player, type, minutes * kMinute, Json::map({{"troop", troop}, {"count", count}}));
  return ok(productions(player), 0, 0, food, 0, 1, 0);
}

Json collectSoldiers(Player& player, int pos) {
  constexpr int kHeld = 20;                                // more than the troop, in the records of held soldiers
  const Json ready = collect(player, buildingTypeToProduceType(pos));
  if (!ready) return refuse("尚未完成");
  // Troop 3 is counted in the row with stype 23. The new soldiers are added to those already
  // there.
  Json soldiers = player.data("getAllSoldiers"), held = rows::find(soldiers, "stype", kHeld + ready["troop"].whole());
  held.set("scount", held["scount"].whole() + ready["count"].whole());
  rows::put(soldiers, "stype", held);
  player.setData("getAllSoldiers", soldiers);
  return ok(Json::map({{"type", ready["troop"]}, {"count", ready["count"]}}));
}

Json research(Player& player, int64_t tech) {
  const Json plan = ConfigData::find("tech", tech);
  // All research shares one type, so there is one at a time. A tech without a plan gets the same
  // refusal.
  if (!plan || productionOf(player, ProduceType::TECH)) return refuse("正在研究");
  // The plan's price must be written as pay reads it, kind and amount with a bar between them and
  // commas between the parts.
  const std::string price = plan["needitem"].text();
  if (!pay(player, price)) return tooPoor(price);
  const Json record = Json::map({{"tid", tech}});
  produce(player, ProduceType::TECH, plan["needtime"].whole(), Json::map(), record);
  return ok(record, price);
}

Json finishResearch(Player& player) {
  const int64_t left = productionOf(player, ProduceType::TECH)["leftTime"].whole();
  // Two gold for each minute begun: 61 seconds count as 2 minutes and cost 4, and 0 seconds cost
  // nothing.
  const int64_t price = (left + 59) / 60 * 2, purse = player.data("getPlayerInfo")["ugold"].whole();
  if (purse < price) return refuse("元宝不足");
  player.set("getPlayerInfo", "ugold", purse - price);
  Json rows = Json::array();
  for (Json row : productions(player)) {
    Json data = row["data"];
    // Only the end is moved to now. The tech still has to be collected by gainTech before it
    // counts as known.
    if (row["type"].text() == ProduceType::TECH) data.set("finish_ts", player.now());
    row.set("data", data);
    rows.add(row);
  }
  player.setData("getRunningBuilding", rows);
  return ok(price);
}

Json collectResearch(Player& player) {
  // collect takes the row out of the list, so a second call finds nothing and can't add the tech
  // twice.
  const Json ready = collect(player, ProduceType::TECH);
  if (!ready) return refuse("尚未完成");
  const Json tech = ready["data"]["tid"];
  Json known = player.data("getTechFinishedInfo");
  known.add(Json::map({{"tid", tech}}));
  player.setData("getTechFinishedInfo", known);
  return ok(Json::map({{"tid", tech}, {"tstep", ConfigData::find("tech", tech.whole())["totalstep"]}}));
}

// Commands by name. Their arguments are counted from 1, and each is handed on in the order its
// function expects.
const Command replies[] = {
    {"getBuildingInfo", [](Player& player, const Json&) { return ok(buildings(player)); }},
    {"getAllResBuildingInfo", [](Player& player, const Json&) { return ok(fields(player)); }},
    {"getResBuildingInfo", [](Player& player, const Json&) { return ok(fields(player)); }},
    {"getOneResBuildingInfo",
     [](Player& player, const Json& arguments) { return ok(rows::find(fields(player), "building_pos", arguments.el(1).whole())); }},
    {"addBuildingTeam", [](Player& player, const Json& arguments) { return rent(player, arguments.el(1).whole()); }},
    {"doSoldierBuy",
     [](Player& player, const Json& arguments) {
       return recruit(player, arguments.el(1).whole(), arguments.el(2).whole(), arguments.el(3).as<int>());
     }},
    {"addRes2Tech", [](Player& player, const Json& arguments) { return research(player, arguments.el(1).whole()); }},
    {"goFinishTechNow", [](Player& player, const Json&) { return finishResearch(player); }},
    {"gainTech", [](Player& player, const Json&) { return collectResearch(player); }},
    {"gainSoldiers", [](Player& player, const Json& arguments) { return collectSoldiers(player, arguments.el(1).as<int>()); }},
    {"getRunningBuilding", [](Player& player, const Json&) { return ok(productions(player)); }},
    {"getBuildingTeamInfo", [](Player& player, const Json&) { return ok(teams(player)); }},
    {"doBuildingLvUp", [](Player& player, const Json& arguments) { return begin(player, arguments.el(1).whole(), arguments.el(2).whole(), false); }},
    {"alterBuilding", [](Player& player, const Json& arguments) { return begin(player, arguments.el(1).whole(), arguments.el(2).whole(), true); }},
    {"BuildingLvUpNowCharge",
     [](Player& player, const Json& arguments) {
       const int64_t pos = arguments.el(1).whole(), left = rows::find(teams(player), "building_pos", pos)["finish_left_ts"].whole();
       // The same price as for research, two gold for each minute begun, paid before the job is
       // shortened.
       const int64_t price = (left + 59) / 60 * 2, purse = player.data("getPlayerInfo")["ugold"].whole();
       if (purse < price) return refuse("元宝不足");
       player.set("getPlayerInfo", "ugold", purse - price);
       hurry(player, pos, left);
       return ok(teams(player), price, left);
     }},
    {"BuildingLvUpNowFree",
     [](Player& player, const Json& arguments) {
       const int64_t pos = arguments.el(1).whole();
       if (rows::find(teams(player), "building_pos", pos)["do_free"].whole() != 1) return refuse("无法免费加速");
       // do_free means that no more than freeSeconds is left, so this takes off the whole rest and
       // the next teams finishes the job.
       const int64_t saved = hurry(player, pos, freeSeconds(player));
       return ok(teams(player), 0, saved);
     }},
    {"useDropFreeAcc",
     [](Player& player, const Json& arguments) {
       constexpr int64_t kBuilding = 1, kSeconds = 1800;
       const int64_t pos = arguments.el(2).whole();
       Json job = rows::find(teams(player), "building_pos", pos);
       if (arguments.el(1).whole() != kBuilding || job["drop_acc_free"].whole() != 1) return refuse("没有可用的免费加速");
       const int64_t saved = hurry(player, pos, kSeconds);
       // hurry has stored a new end_ts and teams may have finished the job, so the row is read
       // afresh before its flag is cleared. Putting back the one read above would bring back the
       // old end.
       Json rows = teams(player);
       job = rows::find(rows, "building_pos", pos);
       job.set("drop_acc_free", 0);
       rows::put(rows, "team_id", job);
       player.setData("getBuildingTeamInfo", rows);
       return ok(pos, saved);
     }},
};

}  // namespace
