#pragma once
#include "game/core/memo.h"

// Flags of the session that one feature sets and others read.
namespace VariantMark {
inline Memo blockAutoShow{"blockAutoShow", Keep::Session}; // the player fights, or is about to: nothing new shows itself
inline Memo M_PVE_UNLOCK_BUILDING{"m_pve_unlock_building", Keep::Session};   // new buildings wait for him in the city
inline Memo M_FORCE_HIDE_GAMEUI{"m_force_hide_gameui", Keep::Session};   // the main screen stays hidden, also when a dialog over it closes
}  // namespace VariantMark
