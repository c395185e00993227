#include "game/city/produce_team.h"

#include "engine/log.h"
#include "game/city/auto_helpers.h"
#include "game/city/timed_rows.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/gear.h"
#include "game/items/spend.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/soldier_operate.h"
#include "game/player/tech.h"
#include "game/player/worn.h"
#include "game/shell/game_ui.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

using namespace EventName;
using EventCenter::dispatchEvent;

// A command that collects: after a refusal all that waits is told anew, for its sign has gone with the tap.
Request collecting(Request request) {
  return request.tell(Tell::Toast).failed([] { ProduceTeam::refreshLocal(); });
}

class Productions final : public TimedRows {
 public:
  explicit Productions(Scope& itsSession) : TimedRows(itsSession, {"ProduceTeam", InfoType::PRODUCE_TEAM, PRODUCE_FETCHED, {2, 3}}) {}

  std::vector<Json> rows{};

  Json* find(std::string_view type) {
    const auto found = std::ranges::find_if(rows, [&](const Json& row) { return Product{row}.type() == type; });
    return found == rows.end() ? nullptr : &*found;
  }

  void apply(const Json& all) override {
    const std::vector<Json> before = std::exchange(rows, {});
    for (Json row : all)
      Errors::guarded(
          "ProduceTeam",
          [&] {                                            // a kind that this client doesn't know; the other rows still count
            const int building = produceTypeToBuildingType(Product{row}.type());
            row.set("buildingType", building);
            row.set("buildingPos", building);
            rows.push_back(row);
          },
          Errors::Harm::Slight);
    tellReady(before);
    bool restarted = false;
    for (const Json& old : before) {
      const Json* const now = find(Product{old}.type());
      if (now && (!Product{old}.isDone() || Product{*now}.isDone())) continue;
      restarted = restarted || now;
      dispatchEvent(PRODUCE_FINAL_END, old);
    }
    if (restarted) session.after(0, [this] { tick(); });
  }

  void tellReady(const std::vector<Json> before) const {   // a copy: whoever hears of one may change the rows
    for (Json row : std::vector(rows)) {
      if (!Product{row}.isDone()) continue;
      const auto same = [&](const Json& old) {
        return Product{old}.isDone() && Product{old}.type() == Product{row}.type() && old["pos"] == row["pos"];
      };
      row.set("waited", std::ranges::any_of(before, same));
      dispatchEvent(PRODUCE_FINISH, row);
    }
  }

  bool countDown() override {
    bool ended = false;
    for (Json& row : rows) {
      const double left = Product{row}.exactLeft() - 1;
      ended = ended || (!Product{row}.isDone() && left <= -1);
      row.set("leftTime", Product{row}.isDone() ? left : std::max(0.0, left));
    }
    for (const Json& row : std::vector(rows))
      if (!Product{row}.isDone()) dispatchEvent(PRODUCE_UPDATE, row);
    return ended;
  }
};
SessionState<Productions> my;

const Loads entry{Loads::PRODUCE_TEAM, [] { my->start(); }};

}  // namespace

int64_t Product::total() const {
  const Json job = order();
  return job["total_time"] ? job["total_time"].whole() : job["finish_ts"].whole() - job["begin_ts"].whole();
}

void ProduceTeam::take(const Json& rows) { my->take(rows); }
void ProduceTeam::refreshLocal() { my->tellReady(my->rows); }
void ProduceTeam::call_refreshWithServer(Scope& scope, Fn then) { my->refresh(scope, std::move(then)); }

void ProduceTeam::update(std::string_view type, int64_t seconds) {
  Json* const row = my->find(type);
  if (!row) return;
  row->set("leftTime", seconds);
  if (seconds > 0 || Product{*row}.isDone()) return my->tick();
  row->set("get", 1);
  dispatchEvent(PRODUCE_FINISH, Json(*row));
}

void ProduceTeam::produceSoldier(Scope& scope, std::string_view type, int pos, int troop, int minutes, Batches then) {
  const auto book = [type = std::string(type)](const Reply& reply) {
    constexpr int kFirstCost = 3;
    my->take(reply.el(2));
    Items cost;
    for (int resource = ResType::COIN; resource <= ResType::METAL; ++resource)
      if (const int64_t count = reply.el(kFirstCost - 1 + resource).whole(); count > 0) cost.push_back({resource, count});
    reduceItems(cost);
    dispatchEvent(PRODUCE_START, getProduceInfo(type));
  };
  const auto tooPoor = [](const Reply& reply) {
    tell(Tell::Toast, {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()))});
    remedyOf(3)(reply);
  };
  ask(scope, Request("doSoldierBuy", troop, minutes, pos).tell(Tell::Toast).on(100, tooPoor).store(book),
      [then = std::move(then)](const Reply& reply) { then(reply.el(7), reply.el(8)); });
}

void ProduceTeam::quickBuild(Scope& scope, int pos, Deal deal, std::function<void(bool ok)> then) {
  const std::string type = buildingTypeToProduceType(pos);
  if (!isProducingExist(type)) return;
  then = scope.guard(std::move(then));
  deal.cost = gold(getquickProduceGold(type));
  spend(scope, deal, [pos, type, then] {
    if (!isProducingExist(type)) return;                   // they have come while he thought
    Request request("SoldierBuyNow", pos, SoldierOperate::getSoldierTypeByBuildingType(pos));
    ask(session(), request.store(spentOf(GOLD, 2)).store([](const Reply&) { my->refetch(); }).ended(then));
  });
}

void ProduceTeam::getSoldiers(int pos) {
  ask(session(), collecting(Request("gainSoldiers", pos)).store([](const Reply& reply) {
    const Json gain = reply.el(2);
    my->refetch();
    tell(Tell::Toast, runs("{1}+{2}", {}, {ConfigData::getSoldierName(gain["type"].as<int>()), gain["count"]}));
    refetch(session(), {InfoType::HERO});
  }));
}

void ProduceTeam::produceTech(int tech, std::function<void(bool ok)> then) {
  const auto started = [](const Reply& reply) {
    call_refreshWithServer(session(), [tech = reply.el(2)] {
      Json row = getProduceInfo(ProduceType::TECH);
      row.set("techInfo", tech);
      dispatchEvent(PRODUCE_START, row);
    });
  };
  ask(session(), Request("addRes2Tech", tech)
                     .wait(Wait::Box)
                     .once()
                     .on(100, remedyOf(3))
                     .store(spent(3))
                     .store(started)
                     .ended(session().guard(std::move(then))));
}

namespace {

struct Hurry {
  std::string_view type;
  const char *id, *now, *question, *sooner, *saved;        // the commands, and what is said about them
  int reason;
};
constexpr Hurry kHurries[] = {{ProduceType::TECH, "tid", "goFinishTechNow", "加速研究需消耗{1}元宝，是否确认", "talentFreeTechRearch",
                               "加速成功，研究时间减少{1}", WAY_TYPE::TECH_SPEEDUP},
                              {ProduceType::EQUIP, "modelid", "combEquipImmediately", "加速打造需消耗{1}元宝，是否确认", "talentFreeCombEquip",
                               "加速成功，打造时间减少{1}", WAY_TYPE::EQUIP_COMB_SPEEDUP},
                              {ProduceType::EQUIPRECAST, "ue_id", "recastEquipImmediately", "加速重铸需消耗{1}元宝，是否确认",
                               "talentFreeRecastEquip", "加速成功，重铸时间减少{1}", WAY_TYPE::EQUIP_COMB_SPEEDUP}};

void finishNow(const Hurry& hurry, const Json& row, OnReply then) {
  const int64_t price = ProduceTeam::getquickProduceGold(hurry.type);
  const Deal deal{.cost = gold(price),
                  .question = {.text = runs(hurry.question, {}, {price}), .yes = "确认"},
                  .source = {.screen = UI_TYPE::BUILDING, .building = row["buildingType"].as<int>(), .way = hurry.reason}};
  const auto refresh = [&hurry, then = std::move(then)](const Reply& reply) {
    my->refetch([then, reply](bool) {
      if (then) then(reply);
    });
    if (hurry.type == ProduceType::TECH) refetch(session(), {InfoType::TECH});
  };
  spend(session(), deal, Request(hurry.now, Product{row}.order()[hurry.id].whole()).store(spentOf(GOLD, 2)).store(refresh));
}

void finishSooner(const Hurry& hurry, const Json& row, OnReply then) {
  const auto book = [&hurry, then = std::move(then)](const Reply& reply) {
    my->refetch([&hurry, then, reply](bool) {
      if (reply.el(3).whole() < 0) return;                 // it has ended the research, which is told by the new rows
      tell(Tell::Toast, runs(hurry.saved, {}, {timeText(reply.el(2).whole(), TimeText::WordsToMinute)}));
      if (Json sooner = ProduceTeam::getProduceInfo(hurry.type); ProduceTeam::isProducingExist(hurry.type)) {
        sooner.set("is_jump", true);                       // so that its bar runs there
        dispatchEvent(PRODUCE_UPDATE, sooner);
      }
      if (then) then(reply);
    });
  };
  ask(session(), Request(hurry.sooner, Product{row}.order()[hurry.id].whole()).store(book));
}

}  // namespace

void ProduceTeam::quickProduce(std::string_view type, SpeedUp way, OnReply then) {
  const auto hurry = std::ranges::find(kHurries, type, &Hurry::type);
  if (isProducingExist(type) && hurry != std::end(kHurries))
    (way == SpeedUp::Gold ? finishNow : finishSooner)(*hurry, getProduceInfo(type), std::move(then));
}

void ProduceTeam::getTech(int queue) {
  ask(session(), collecting(Request("gainTech", queue)).store([](const Reply& reply) {
    const Tech gain{reply.el(2)}, tech{ConfigData::row("tech", gain.id())};
    const bool isStep = gain.stage() < tech.stages();
    tell(Tell::Toast, runs(isStep ? "Lv.{1}{2} 第{3}阶段完成！" : "Lv.{1}{2} 完成！", {}, {tech.level(), tech.name(), gain.stage()}));
    refetch(session(), {InfoType::HERO, InfoType::SOLDIERS, InfoType::AllEQUIP, InfoType::BAG, InfoType::TECH},
            [](bool) { AutoBuild.refreshWishServer(); });
    my->refetch();
  }));
}

void ProduceTeam::produceEquip(std::string_view type, const Json& job, Fn then) {
  const bool recasts = type == ProduceType::EQUIPRECAST;
  if (recasts && !job["stuff"]) return tell(Tell::Window, runs("请放置重铸材料"));
  const auto started = [recasts, type = std::string(type), then = std::move(then)](const Reply& reply) {
    if (recasts) reduceItems({{EQUIPMENT, reply.el(2).whole()}});
    const Hold hold = holdTouches();                       // no second order before the new row is here
    call_refreshWithServer(session(), [type, hold] { dispatchEvent(PRODUCE_START, getProduceInfo(type)); });
    if (recasts) refetch(session(), {InfoType::AllEQUIP}); // a hero may wear the last piece that lay on the anvil
    refetch(session(), {InfoType::ITEM, InfoType::BAG, InfoType::RESOURCE}, [then](bool) {
      if (then) then();
    });
  };
  Request request = recasts ? Request("recastEquip", Gear{job["equip"]}.uid(), Gear{job["stuff"]}.uid()) : Request("combEquip", job["model_id"]);
  ask(session(), request.store(started));
}

void ProduceTeam::getCombEquip(std::string_view type) {
  const bool recasts = type == ProduceType::EQUIPRECAST;
  ask(session(), collecting(Request(recasts ? "gainRecastEquip" : "gainCombEquip")).store([recasts](const Reply& reply) {
    const Gear piece{reply.el(2)["count"]};
    const std::string name = ConfigData::row("equip", piece.make())["e_name"].text();
    tell(Tell::Toast, runs(recasts ? "{1}| 重铸完成！" : "{1}| 打造完成！", {Colors::hero(piece.quality()), Colors::GREEN}, {name}));
    if (recasts) {
      Uinfo::refreshEquipOne(piece.row);
      if (piece.hero()) HeroOperate::refreshOneHeroFromServer(piece.hero());
    } else {
      addItems({{EQUIPMENT, 1, piece.row}}, Show::None);
      dispatchEvent(ON_GET_NEW_EQUIP);
    }
    my->refetch();
  }));
}

void ProduceTeam::gainMaterial(int slot) {
  ask(session(), collecting(Request("gainProOutPut", slot)).tell(Tell::Window).wait(Wait::Box).once().store([](const Reply& reply) {
    const Items made = getRewardTable(reply.el(2));
    addItems(made, Show::None);
    if (!made.empty()) DialogManager.showDialog("showGetManyItem", rewardList(made));
    const auto isMade = [](const Json& row) { return Product{row}.isDone() && Product{row}.type() == ProduceType::MATERIALS; };
    const std::vector<Json> before = my->rows;
    std::erase_if(my->rows, isMade);                       // the other slots are told again when the new rows come
    for (const Json& row : before)
      if (isMade(row)) dispatchEvent(PRODUCE_FINAL_END, row);
    my->refetch();
  }));
}

void ProduceTeam::quickBuildByMonster(int kind, int pos, Fn then) { my->useLoot(kind, pos, std::move(then)); }

const std::vector<Json>& ProduceTeam::listData() { return my->rows; }

std::vector<Json> ProduceTeam::equipProduceList() {
  std::vector<Json> both;
  for (const char* const type : {ProduceType::EQUIP, ProduceType::EQUIPRECAST})
    if (const Json row = getProduceInfo(type)) both.push_back(row);
  return both;
}

Json ProduceTeam::getProduceInfo(std::string_view type) {
  const Json* const row = my->find(type);
  return row ? *row : Json();
}
bool ProduceTeam::isProducing(std::string_view type) { return my->find(type); }
bool ProduceTeam::isProducingExist(std::string_view type) { return isProducing(type) && !Product{getProduceInfo(type)}.isDone(); }
std::string ProduceTeam::jobIn(int building) {
  const auto found = std::ranges::find_if(my->rows, [&](const Json& row) { return Product{row}.building() == building && !Product{row}.isDone(); });
  return found == my->rows.end() ? "" : Product{*found}.type();
}
bool ProduceTeam::isReady(int building) {
  return std::ranges::any_of(my->rows, [&](const Json& row) { return Product{row}.building() == building && Product{row}.isDone(); });
}
int64_t ProduceTeam::getLeftTime(std::string_view type) { return Product{getProduceInfo(type)}.left(); }
int64_t ProduceTeam::getMaxProduceTime(std::string_view type) { return Product{getProduceInfo(type)}.total(); }
int64_t ProduceTeam::getAccTime(std::string_view type) { return Product{getProduceInfo(type)}.order()["acc_time"].whole(); }
std::string ProduceTeam::talentJob(int building) {
  for (const Hurry& hurry : kHurries)
    if (produceTypeToBuildingType(hurry.type) == building && isProducingExist(hurry.type) && getAccTime(hurry.type) > 0)
      return std::string(hurry.type);
  return {};
}
bool ProduceTeam::getDropAccFree(int pos) {
  return std::ranges::any_of(my->rows, [&](const Json& row) { return Product{row}.building() == pos && Product{row}.hasLoot(); });
}

int64_t ProduceTeam::getquickProduceGold(std::string_view type) {
  constexpr int kForging = 1, kOther = 2;                  // gold a minute
  const Json row = getProduceInfo(type);
  if (!row) return 0;
  if (type != ProduceType::MATERIALS)
    return finishPrice(Product{row}.exactLeft(), Product{row}.building() == BuildingType::BLACKSMITH ? kForging : kOther);
  tell(Tell::Toast, runs("快速生产: {1}", {}, {type}));
  return 0;
}
