#pragma once
#include "server/player.h"

namespace server {

// The states. Each is one record for all who serve it: lv, exp, state_desc, reign_title, log, what its members did, its election.
// 1 to 3 are those of the world, 11 to 13 those of the imperial season.
int64_t stateOf(const Player&);                            // whom he serves, 0 without one
inline constexpr int64_t kImperial = 10;                   // between the numbers of one before and in that season
inline bool isImperial(int64_t state) { return state > kImperial; }
Json stateRecord(const Player&, int64_t state);
inline bool isIndependent(const Json& state) { return isImperial(state["id"].whole()) || state["independent"].flag(); }   // its king appoints
bool isThroneOpen(const Player&, int64_t state);           // who claims it may fight for it: in each state of the world once a week
void changeState(Player&, int64_t state, const Player::Change&);
void changeState(Player&, int64_t state, std::string_view part, const Player::Change&);   // "election/signed"
void setOfState(Player&, int64_t state, std::string_view field, Json value);
void addExperience(Player&, int64_t state, int64_t exp);   // it rises, and everybody hears of it

// A line in its log: a sentence of cfg_server_translate with its arguments, as said(name), said(number) or said(Office{2}).
struct Office {
  int64_t id;
};
Json said(std::string_view player);
Json said(int64_t number);
Json said(Office);
void note(Player&, int64_t state, int sentence, std::initializer_list<Json> arguments = {});

// Who serves it: all players, made-up ones too, the strongest first. "uchief", his office: 1 king, 2 chancellor, 3 strategist, 4 general, 0 none.
Json members(const Player&, int64_t state);
Json member(const Player&, int64_t state, int64_t uid);
Json kingOf(const Player&, int64_t state);
Json withOffice(const Player&, Json person);               // a made-up player as this one knows him: in the season his office is another
void appoint(Player&, int64_t state, int64_t uid, int64_t office);   // 0: he leaves his office
void enthrone(Player&, int64_t state, int64_t uid);        // in place of the king before him
Json electionOf(const Player&);                            // of the next king of his state
Json throneOf(const Player&);                              // how independent his state is, and what he is to its throne
void enlist(Player&);                                      // he is among them with what he is now, and hears of an office that others gave him

// What its members do for it. It counts for the day of the state and the week of each, and for its tasks.
namespace Service {
enum Id : int { CityWar = 1, StateWar = 2, Building = 3 }; // as rankings number them
}
void serve(Player&, Service::Id);                          // he does, for his own
int64_t ownToday(const Player&, Service::Id);              // how often
void served(Player&, int64_t state, int64_t uid, Service::Id);
int64_t servedToday(const Player&, int64_t state, Service::Id);   // all together
Json servedThisWeek(const Player&, int64_t state, Service::Id);   // each, by his uid
void followStateTasks(Player&);                            // after all that he does: his client is told how far he is

}  // namespace server
