#pragma once
#include <string_view>
// By thousands of fights of the local game: "even" who wins against whom, "campaign" what its chapters cost, "prices" what gold adds to a hero,
// "wars" who wins those for towns, "days" whether raids leave a lord standing. All without a word.
void benchFights(std::string_view only);
