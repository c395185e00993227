#pragma once

void benchWar();
