#pragma once
#include "engine/json.h"

Json largestFight();                                       // all rows on both sides, with skills and numbers
