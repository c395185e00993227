#pragma once
// clang-format off

// The two kinds of gear.
namespace EQUIPTYPE { enum Id : int { EQUIP = 1, SEASONTREASURE = 2 }; }
