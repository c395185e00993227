#pragma once
#include "server/player.h"

namespace server {

// The made-up players: friends and rivals, officials, castles of the map. Their rows have the fields of a player's record, and castle_id,
// heroes and voice. What becomes of one of them is the same for all.
// "began" is the power of the first day: by that they gain points, so that a first place stays within reach of whoever plays for it.
Json people(const Player&);                                // the strongest first, as they have grown by today
void changePerson(Player&, int64_t uid, const Player::Change&);          // as he was on the first day
int64_t palaceOf(const Json& person);                      // its level
void keepUp(Player&, int64_t power);                       // the strongest of other states, with a lord who has grown to that
std::string words(const Player&, const Json& person, const char* occasion);   // "says": by himself; "answers" a remark; "replies" to a question
bool isQuestion(std::string_view text);

// All whom he can meet: them, and the lords of the other accounts, whose rows are their own records.
Json others(const Player&);                                // the strongest first
Json person(const Player&, int64_t uid);                   // one of them
std::vector<Player*> lords(const Player&);                 // of the other accounts, those who serve a state
Player* lord(const Player&, int64_t uid);                  // one who is played by somebody else; nobody where he is made up
bool isFreeName(const Player&, const std::string& name);    // nobody else is called so
std::string inventedName(const Player&);                   // a free one
bool isOnline(const Player&, int64_t uid);                 // of the made-up ones some come, some go, hour by hour
bool ignores(const Player&, int64_t uid);                  // whether he wants to hear nothing from him

// What one player shows to others has a number of its own in the whole local game, from which anybody finds it: clients keep what they have read
// by that alone. The numbers with which he finds it himself are small.
int64_t sharedNumber(const Player&, int64_t number);
struct Shared {
  Player* owner = nullptr;                                 // nobody when there is no such player
  int64_t number = 0;                                      // with which he finds it
};
Shared sharedBy(Player& reader, int64_t number);           // a small one is the reader's own

// A page of a ranking by power, the player among the others: of those that belong there, or of all.
Json ranking(const Player&, int64_t page, const std::function<bool(const Json& person)>& belongs = {});
Json rankingOf(const Player&, int64_t page, const Json& inOrder);   // the same of those whom another order puts there, by their records

}  // namespace server
