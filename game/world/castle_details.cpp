// What the window says about the castles of players, who can be scouted, and about fields with resources.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/amount.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/platform/profile.h"
#include "game/player/bonuses.h"
#include "game/player/hero.h"
#include "game/player/march_time.h"
#include "game/player/tech.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/world/land_detail.h"
#include "game/world/world.h"

namespace {

// The better the scouts, the dearer; their price grows with the castle.
struct Scouts {
  const char* name;
  int tech;                                                // levels that they add
  int item;
  const char* coin;
  int64_t base, growth;
  // At level 10 the first kind costs 1000 + 20 * 100 = 3000 and the second 5000 + 50 * 100 =
  // 10000; the third has no growth and stays at 100.
  int64_t price(int64_t level) const { return base + growth * level * level; }
};
// The place in this table, counted from 1, is the number sent to the server and the one in the
// widgets' names, so the order must not change.
constexpr Scouts kScouts[] = {{"初级侦察", 0, SILVER, "look/seal-silver.png", 1000, 20},
                              {"中级侦察", 2, SILVER, "look/seal-silver.png", 5000, 50},
                              {"高级侦察", 4, GOLD, "look/coin.png", 100, 0}};

// Takes the number from 1. Without the technology he is only told so; otherwise he is warned first
// that scouting gives away his position.
void scout(const LandDetail& detail, int number) {
  constexpr int kTech = 900;
  const Scouts& scouts = kScouts[number - 1];
  const int64_t level = Tech::of(Uinfo::getMaxTidByTtype(kTech)).level();
  if (level == 0) return tell(Tell::Window, runs("报告主公,尚未学习侦察科技"));
  const Runs text =
      runs("当前主公您的侦察科技为Lv.{1}\n|{2}额外提高侦察科技等级{3}级\n|侦察会暴露您的位置",
           {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::GREEN, LightWindowTxtColor::RED}, {level, tr(scouts.name), scouts.tech}, 28);
  yesno(detail.shown, {.text = text}, [detail, number, item = scouts.item] {
    const Spot spot = detail.land.spot();
    Request request("getTargetInfo", spot.x, spot.y, number);
    // Closes the window whichever way the request ends, hence the unused bool.
    request.store(spentOf(item, 2)).on(100, remedyOf(3)).ended([detail](bool) { detail.close(); });
    ask(detail.shown, request);
  });
}

// ---- Fields

Runs stockOf(const Json& field) {
  constexpr float kSize = 22;
  constexpr double kHour = 3600;
  const int64_t left = Land{field}.left(), speed = field["speed_hour"].whole();
  const auto seconds = speed > 0 ? rounded(static_cast<double>(left) / static_cast<double>(speed) * kHour) : 0;
  using namespace DarkWindowTxtColor;
  return runs("剩余资源:|{1}|/{2}\n", {CUSTOM, GREEN, CUSTOM}, {left, field["max_res_count"].whole()}, kSize) +
         runs("采集速度:|{1}/小时\n", {CUSTOM, GREEN}, {speed}, kSize) +
         runs("采集时间:|{1}\n", {CUSTOM, GREEN}, {timeText(seconds, TimeText::WordsToMinute)}, kSize);
}

bool isTaken(const Json& record) { return Land{record}.isGathered(); }

// One record serves as both the player's profile and his hero. The hero's name and kind of troops
// are looked up by his id, while level and soldiers come from the record.
Runs gathererOf(const Json& field) {
  const Profile lord{field};
  const Hero who{field};
  constexpr float kSize = 22;
  using namespace DarkWindowTxtColor;
  if (!isTaken(field)) return runs("该资源点未被采集", {CUSTOM}, {}, kSize);
  const int hero = who.id();
  return runs("玩家:|[{1}] Lv.{2} {3}\n|武将:|Lv.{4} {5}\n|兵种:|{6} x{7}", {CUSTOM, GREEN, CUSTOM, GREEN, CUSTOM, GREEN},
              {stateLook(lord.state()).shortName, lord.level(), lord.name(), who.level(), ConfigData::getHeroName(hero),
               MILITARY_NAME(Hero{ConfigData::getHeroInfo(hero)}.troop()), who.soldiers()},
              kSize);
}

// The march is named by the field's "wrid", which showField() passes on.
void callBack(const LandDetail& detail, const Json& march) {
  yesno(detail.shown, {.text = runs("确认撤回采集资源中的武将么?"), .yes = "确认"}, [detail, march] {
    ask(detail.shown, Request("callResBack", march), [detail](const Reply&) {
      tell(Tell::Toast, runs("武将已撤离资源点"));
      detail.close();
    });
  });
}

void gather(const LandDetail& detail) {
  const auto go = [land = detail.land.row] { openDialog("ModAtkRes", Json::array({land})); };
  detail.close();
  if (!isTaken(detail.land.row)) return go();
  yesno(detail.life, {.text = runs("这个野田已经有玩家在采集了，与他争抢么？"), .yes = "确认"}, go);
}

}  // namespace

void showCastle(const LandDetail& detail) {
  const Land& land = detail.land;
  // The bounded level serves the caption and the prices alike, so that both speak of the same
  // castle.
  const int level = std::clamp<int>(land.ownLevel(), 0, UserConfig::MAX_LEVEL);
  detail.write(land.name(), tr("Lv.{1} 玩家城池", {level}));
  detail.hint(tr("一座{1}玩家的城池", {stateLook(land.state()).name}));
  detail.offer("btn_profile", [uid = Profile{land.row}.uid()] { openDialog("other_player_info", uid); });
  detail.ui["pnl_player"].show();
  for (int number = 1; number <= std::ssize(kScouts); ++number) {
    const Scouts& scouts = kScouts[number - 1];
    const Widget way = detail.ui[fmt::format("img_ivt{}", number)];
    way["name"].text(tr(scouts.name));
    way["coin"].picture(scouts.coin);
    // Only for show: scout() sends the number of the kind and no price.
    way["price"].text(std::to_string(scouts.price(level)));
    way.onTap([detail, number] { scout(detail, number); });
  }
  detail.offerMail();
}

// Draws in two steps: name, march time and description come at once from the configuration, stock
// and gatherer only with the server's answer. A type that the configuration lacks shows "?".
void showField(const LandDetail& detail) {
  const Land& land = detail.land;
  const Json about = ConfigData::find("wild", land.type());
  detail.ui["lbl_title"].text(tr("野田详情"));
  detail.write(tr("Lv.{1} {2}", {land.level(), about ? about["name"].text() : "?"}),
               tr("预计行军时间:{1}秒", {battle_getDtTime(land.castleId(), Json(), land.type())}));
  detail.hint(about ? about["desc"].text() : "?");
  // If the server refuses, the window closes and its reason is shown in one that does not depend
  // on it.
  ask(detail.shown, Request("getResLandDetail", land.castleId()).wait(Wait::Quiet).refused([detail](const Reply& reply) {
    detail.close();
    tell(Tell::Window, {RTE(CommonUtil::trasnlateSvcStr(reply.el(2).text()))});
  }),
      [detail](const Reply& reply) {
        const Json field = reply.el(2);
        // Asks first whether the field is taken, as a player's id says nothing about an empty one.
        const bool isOwn = isTaken(field) && isHimself(Profile{field}.uid());
        detail.ui["pnl_res"].show();
        write(detail.ui["pnl_res_info"], stockOf(field), kLeft);
        write(detail.ui["pnl_res_user"], gathererOf(field), kLeft);
        detail.ui["btn_clt"].text(isOwn ? tr("撤离") : isTaken(field) ? tr("采集〔taken〕") : tr("采集"));
        // What the button does is settled with this answer, together with its label: his own march
        // is called back, while any other field goes to gather().
        detail.offer("btn_clt", [detail, field, isOwn] {
          if (isOwn)
            callBack(detail, field["wrid"]);
          else
            gather(detail);
        });
      });
}
