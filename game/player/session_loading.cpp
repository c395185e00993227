#include "game/player/session_loading.h"

#include "engine/log.h"
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/game_socket.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/profile.h"
#include "game/player/getters.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/ui/managers.h"

namespace {

using namespace InfoType;

// The parts of the loading bundle. Each is what the getter of its kind would answer.
// clang-format off
constexpr std::pair<const char*, InfoType::Id> kParts[] = {
    {"player_info", PLAYER}, {"friend_apply", FRIEND_APPLY}, {"resource", RESOURCE}, {"building", BUILDING}, {"building_lvup", BUILDING_LV_UP},
    {"building_res", RESOURCE_BUILDING}, {"building_team", BUILDING_TEAM}, {"building_running", PRODUCE_TEAM}, {"soldiers", SOLDIERS}, {"mail", MAIL},
    {"task", TASK}, {"state_build", STATE}, {"state_rank", STATE_RANK}, {"buff_svc", BUFF_SVC}, {"buff_user", BUFF_USER},
    {"militaryBuff_user", BUFF_SOLDIER_MILITARY}, {"munitionBuff_user", BUFF_SOLDIER_MUNITION}, {"tech", TECH}, {"server", SVC_FUNC},
    {"act", ACTIVITY}, {"user_func", USER_CONST_FUNC}, {"user_photo", USER_PHOTO}, {"map_step", WORLD_MAP_STEP}};
// clang-format on

// What no part of the bundle carries. It comes while the main screens are being made.
void initOtherInfo() {
  // clang-format off
  refetch(session(), {NOTTASKGUIDE, CABINET_OPEN_LV, ALL_HERO, AllEQUIP, BAG, ITEM, SEASONTREASURE, ALLHEROSEASONTREASURE, EXT_ITEMS, ALL_HERO_BOOKS,
                      HERO_STAR, WEAPON, MONST_LOOT, WILD_WINS, DIG_TREASURE, MY_DIG, STATEBUFF, ALL_FEMALE_HERO, HERO_SKINS, PLAYER, Language, STATEINDEPENDENCE,
                      FIXED_INCOME});
  // clang-format on
  UinfoInterface::getMaxHeroNum(session());
}

// Who was away for so long has missed what the server told. A phone says itself when it wakes, other devices only go on. And each day the server
// counts anew how often he has done something: not all clients ask for that in the same second.
const Loads watch{Loads::ENTRY, [] {
                    session().every(1, [seen = deviceTime(), day = Time::midnight(getSvcTime())]() mutable {
                      constexpr int64_t kAsleep = 28 * 60, kLater = 2, kSpread = 20;   // kLater: the server's clock may be a little behind
                      const bool slept = deviceTime() - std::exchange(seen, deviceTime()) > kAsleep;
                      const int64_t today = std::max(day, Time::midnight(getSvcTime() - kLater));
                      const bool isNewDay = std::exchange(day, today) != today;
                      if (slept && GameSocket::hasConnected())
                        EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
                      else if (isNewDay)
                        session().after(static_cast<double>(Profile{kept(PLAYER)}.uid() % kSpread), Uinfo::renew);
                    });
                  }};

void load(const std::function<void(int percent, const std::string& caption)>& progress, const Fn& onFinish, int triesLeft = 3) {
  constexpr double kPause = 1;                             // before the server is asked again for what it has refused
  progress(5, tr("加载初始化信息..."));
  const auto why = std::make_shared<std::string>();
  const auto failed = [progress, onFinish, triesLeft, why] {
    if (!GameSocket::hasConnected() || DialogManager.isShow("UpdateNotice")) return;       // he knows, and that window leads out
    if (triesLeft > 1) return session().after(kPause, [=] { load(progress, onFinish, triesLeft - 1); });
    insist(session(), {.text = why->empty() ? runs("服务器暂无响应,请稍后重新登录") : Runs{RTE(*why)}, .no = nullptr}, doLogout);
  };
  Request question = openly(USER_LOADING);
  question.refused([why](const Reply& reply) { *why = CommonUtil::trasnlateSvcStr(reply.el(2).text()); }).failed(failed);
  ask(session(), std::move(question), [progress, onFinish](const Reply&) {
    Platform::doSubmitGameInfo();
    refetch(session(), {MISSION_STATE}, [progress, onFinish](bool) {
      const std::string caption = tr("初始化特效...");
      progress(20, caption);
      session().after(0, [progress, onFinish, caption] {
        progress(30, caption);
        initOtherInfo();
        onFinish();
      });
    });
  });
}

}  // namespace

void ConfigData::initServerCfg() {
  ask(session(), Request("getServerCfg"), [](const Reply& reply) { take(reply.el(2)); });
}

void takeBundle(const Reply& reply, const Json&) {
  const Json parts = reply.el(2);
  for (const auto& [name, type] : kParts) {
    const Json part = parts[name];
    if (!part) continue;
    const Getter& getter = *getterOf(type);
    if (part.el(1).whole() == 1) {
      getter.take(part, {});
      continue;
    }
    getter.refuse();
    if (const std::string why = CommonUtil::trasnlateSvcStr(part.el(2).text()); !why.empty()) tell(Tell::Window, {RTE(why)});
  }
  Uinfo::initTimeZone(parts["player_info"].el(2)["raw_time_zone_offset"].whole());
  refetch(session(), {MAIL_SHARE});
}

void Uinfo::init(std::function<void(int percent, const std::string& caption)> progress, Fn onFinish) {
  UinfoInterface::initEvents();
  if (Config::ENABLE_SVC_CFG) ConfigData::initServerCfg();
  load(progress, onFinish);
}

void Uinfo::renew() {
  refetch(session(), {USER_LOADING}, [](bool ok) {
    StateInfo::tellOwnRedPoints();
    if (ok) EventCenter::dispatchEvent(EventName::RENEWED);
  });
  initOtherInfo();
  StateInfo::requestStateVote();
  BattleSeasonOperate::requestWeekReward(session());       // on Mondays they begin anew
}

void UinfoInterface::initEvents() {
  for (const Fn& listen : Loads::of(Loads::START)) Errors::guarded("listening", listen);
}
