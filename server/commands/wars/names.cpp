// New names for the cities of a state and for those who guard them.
#include "game/config/config_data.h"
#include "game/player/naming.h"
#include "server/changes.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/language.h"
#include "server/purse.h"

namespace server {
namespace {

// He renames it with cards or for gold, as he has chosen; the answer is the refusal when he can't.
Json change(Player& player, const Json& castleId, const std::string& name, const Json& fields, int64_t cards, int64_t how) {
  const Land town = landAt(player, castleId);
  const bool byGold = how == static_cast<int64_t>(NamePaid::Gold);
  const int64_t price = byGold ? cards * ConfigData::row("item", kNameCard)["price"].whole() : 0;
  if (!isHis(player, town)) return refuse("非本国城池");
  if (!isName(name)) return refuse("请先输入新的名字");
  if (player.profile().post() == 0) return refuse("只有官员才能修改城名");
  if (byGold ? !payGold(player, price) : !pay(player, itemText(kNameCard, cards))) return refuse(byGold ? "元宝不足" : "道具数量不足");
  keepTown(player, town.spot(), fields);
  player.everybody->push(kLandsChanged);
  return ok(Json::map({{"castle_name", fields["castle_name"]}}), price);
}

Json nameCity(Player& player, const Json& arguments) {
  constexpr int64_t kCards = 2;
  const std::string name = arguments.el(2).text(), own = written(name);
  return change(player, arguments.el(1), name, Json::map({{"castle_name", own}, {"castle_name2", own}}), kCards, arguments.el(3).whole());
}
Json nameGuard(Player& player, const Json& arguments) {
  constexpr int64_t kCards = 1;
  const std::string name = arguments.el(2).text();
  const Json fields = Json::map({{"h_name", written(name)}, {"h_photo", arguments.el(3).whole()}});
  return change(player, arguments.el(1), name, fields, kCards, arguments.el(4).whole());
}

const Command replies[] = {{"changeCenterCastleName", nameCity}, {"changeCenterCapitalName", nameCity}, {"changeCenterCastleHeroName", nameGuard}};

}  // namespace
}  // namespace server
