#pragma once

namespace Uinfo {
struct Switches {
  bool BOARD = false, CAPITAL_OPEN = false, CDKEY = false, CHARGE_DISCOUNT = false, HEROSTARBUILDING_OPEN = false;
};
Switches& FUNCTION_ENABLE();                               // what the server has switched on
}  // namespace Uinfo
