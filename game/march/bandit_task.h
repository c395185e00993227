#pragma once

bool taskWantsBandits(int banditLevel);                    // a task of the player asks for a victory over such bandits
