#pragma once
#include "game/mail/fight_names.h"
#include "game/ui/runs.h"

// A report of a fight in words. mail: a MailType; the reports of wars have other words than those of the wild.
std::string fightTitle(const Json& report, int mail);
Runs fightParties(const Json& report, int mail);           // who has attacked whom, and where
Runs fightGains(const Json& report, int64_t watcher);      // what each has won or lost, and what else has come of it
std::vector<Json> keepsakes(const Json& report, int64_t watcher);   // of ladies, that he has won: {itemid, count, ...}
Runs hostageNews(const Json& report);
bool wonByViewer(const Json& report);                      // or by nobody of his, but the attackers
