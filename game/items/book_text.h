#pragma once
#include "game/ui/runs.h"

// What a military book does, as the server's record of it says: its main property, then what it has besides.
Runs bookMainText(const Json& book), bookExtraText(const Json& book);
void setPropertyPanel(const Widget& main, const Widget& others, const Json& book);
