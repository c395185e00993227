#include "game/player/switches.h"

#include "game/core/session.h"
#include "game/player/getters.h"

namespace {

struct State {
  Scope& session;
  Uinfo::Switches switches{};
};
SessionState<State> my;

void setSwitches(const Reply& reply, const Json&) {
  const Json open = reply.el(2);
  my->switches.CDKEY = open["cdkeyOpen"].whole() == 1;
  my->switches.BOARD = open["rankOpen"].whole() == 1;
  my->switches.CHARGE_DISCOUNT = open["chargeDiscountOpen"].whole() == 1;
}
const Getters entry{
    {.type = InfoType::SVC_FUNC, .question = asks("getServerInfoOpen"), .store = setSwitches, .refused = [] { setSwitches({}, {}); }}};

}  // namespace

Uinfo::Switches& Uinfo::FUNCTION_ENABLE() { return my->switches; }
