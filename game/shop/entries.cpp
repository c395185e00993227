// The ways from the city to what is sold for real money.
#include "engine/data/http.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/switches.h"
#include "game/state/season.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

using Title = std::optional<std::string>;

Title vip() { return currentSeason().imperial ? Title() : tr("VIP充值"); }                       // then the season stands in its place

// Offers of a partner, only on his builds and on those of the makers.
bool hasPartner() {
  const std::string platform = Platform::getPlatformName();
  return platform == "local" || (platform == "nosdk" && Platform::getChannel() == "test000") || platform.find("ios_tessaly") != std::string::npos;
}
Title partner() { return Uinfo::FUNCTION_ENABLE().CHARGE_DISCOUNT && hasPartner() && !Config::getOffersUrl().empty() ? tr("充值优惠") : Title(); }
void visitPartner() {
  Platform::openUrl(Config::getOffersUrl() + "?" + Http::form(Json::map({{"serv_id", User::serverId()}, {"usr_name", User::uid}})));
}

const Loads entry{Loads::TOOLS, [] {
                    citySide().add(session(), {.place = 1, .picture = "ui_hp/button/btn_091.png", .text = vip, .tap = [] { openDialog("VIP"); }});
                    citySide().add(session(), {.place = 10, .picture = "ui_hp/button/btn_089.png", .text = partner, .tap = visitPartner});
                  }};

}  // namespace
