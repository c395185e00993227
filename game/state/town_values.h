#pragma once
#include <algorithm>
#include <string_view>

// What the famous towns are worth to the state that holds them in a season.
struct TownValue {
  std::string_view name;
  int value;
};
inline constexpr TownValue kTownValues[] = {{"洛阳", 10}, {"敦煌", 1}, {"巴城", 2}, {"建安", 1}, {"荆州", 2}, {"成都", 1}, {"会稽", 2},
                                            {"广陵", 1},  {"徐州", 2}, {"下邳", 1}, {"东莱", 2}, {"乐陵", 1}, {"青州", 2}, {"建邺", 1},
                                            {"雁门", 2},  {"渤海", 1}, {"凉州", 2}, {"中山", 1}, {"西凉", 1}, {"太原", 1}, {"南阳", 1},
                                            {"许昌", 1},  {"江夏", 1}, {"武威", 1}, {"汉中", 1}};

constexpr int townValue(std::string_view name) {            // 0 for others
  const auto* const town = std::ranges::find(kTownValues, name, &TownValue::name);
  return town == std::end(kTownValues) ? 0 : town->value;
}
