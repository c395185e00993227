// The ladies and their children.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/purse.h"

namespace {

// Who is there already brings pieces of her instead.
Json meet(Player& player, int64_t id) {
  const Json known = ConfigData::find("female_hero", id);
  Json all = player.data("getFemaleHeroInfos");
  if (!known) return {};
  if (rows::find(all, "fhid", id)) return give(player, fmt::format("{}|{}", known["fh_itemid"].whole(), known["fh_piece_add"].whole())).el(1);
  const Json lady = Json::map(
      {{"fhid", id}, {"h_id", 0}, {"status", 0}, {"fh_qua", known["fh_qua"]}, {"fh_flv", 1}, {"fh_flv_exp", 0}, {"isborn", 0}, {"add_fexp_ts", 0}});
  all.add(lady);
  player.setData("getFemaleHeroInfos", all);
  return Json::map({{"itemid", LADY_CARD}, {"count", lady}});
}

const Gain gain{LADY_CARD, meet};

const Command replies[] = {
    {"getHeroSons",
     [](Player& player, const Json& arguments) {
       Json own = Json::array();
       const Json all = player.data("getAllHeroSons");
       for (const Json& child : all)
         if (child["h_id"] == arguments.el(1)) own.add(child);
       return ok(own);
     }},
};

}  // namespace
