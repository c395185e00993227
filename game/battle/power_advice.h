#pragma once
#include <vector>

// After a lost mission: shows what his army lacked most, among all that the configuration wants for that mission. sent: the heroes who fought.
void advisePower(int mission, const std::vector<int>& sent);
