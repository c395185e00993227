#pragma once
#include <string_view>

#include "server/player.h"

namespace server {

// A side of a fight: who leads it, as a log names him, and his heroes in the order in which they fight, as heroRecord() knows them.
struct Troops {
  Json leader{}, heroes{};
};
Troops troopsOf(const Player&, const std::vector<int64_t>& heroes);   // his own, with their wounds
Troops troopsOf(const Json& person);                       // of a made-up player
Troops troopsOf(const Json& leader, std::string_view monsters);   // "900011,900012"
Json sentBy(const Json& person, const Json& hero);         // one of theirs, among the heroes of somebody else
enum class Walls { None, Stormed, Held };                  // which side of them he is on
int64_t powerOf(const Troops&, Walls = Walls::None);       // of the soldiers who stand: by it everybody foretells who wins
Troops grown(Troops, int64_t power);                       // to that, where they have less

// Who meets whom, blow by blow, and who wins: the log that clients play. It changes nobody. The same number gives the same fight again.
// kind is the log's battle_type; what the fight brings, the caller adds: rob_info, star, mid. Over a city use cityFight().
constexpr double kCounter = 1.25;                          // how much harder a troop strikes the one that it beats
Json fight(std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number, double counter = kCounter);

}  // namespace server
