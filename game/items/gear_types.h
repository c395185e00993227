#pragma once
// clang-format off

// The two kinds of gear, and the ways to forge it.
namespace EQUIPTYPE { enum Id : int { EQUIP = 1, SEASONTREASURE = 2 }; }
namespace EQUIPCOMBTYPE { enum Id : int { EQUIPCOMB_GOLD = 1, EQUIPCOMB_BLACKSMITH = 2, EQUIPRECAST_GOLD = 3, EQUIPRECAST_BLACKSMITH = 4 }; }
