#pragma once
#include "game/core/scope.h"

// Stamina: missions and sweeps cost it, time brings it back, and the player may buy some each day.
namespace PlayerInfo {
int64_t getTili();
void setTili(int64_t tili);                                // tells nobody
void addTili(int64_t value);                               // or less; may leave the limits, until the server says what there is
struct TiliNews {
  bool withSendEvent = false;                              // UPDATE_TILI
};
void setTiliInfo(const Json& record, TiliNews = {});       // any record of the server with the fields u_tili, u_tili_buy_count, ...
int64_t getTiliLeftTime();                                 // seconds to the next point, which is then fetched
bool checkTili(Scope&, int64_t needed, Fn bought = {});    // where it is too little, offers some
void buyTili(Scope&, Fn bought = {});
void refreshTili(Scope&, Fn then = {});                    // fetches it, and the time of the server
}  // namespace PlayerInfo
