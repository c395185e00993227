#pragma once
#include "game/bars/main_btn_bar.h"
#include "game/ui/question.h"

// Free washes of heroes: the server adds one from time to time, up to a dozen. HERO_WASH_UPDATE tells of every change.
constexpr int kMostFreeWashes = 12;
int freeWashes();
int64_t nextFreeWash();                                    // when there will be one more
void fetchWashes(Tell refusal = Tell::Silent);
void keepWashes(const Json& record);                       // as the server told them with an answer of its own
