#pragma once
#include "game/battle/loot.h"
#include "game/mail/fight_names.h"
#include "game/ui/runs.h"

// A report of a fight in words. mail: a MailType; the reports of wars have other words than those of the wild.
std::string fightTitle(const Fight&, int mail);
Runs fightParties(const Fight&, int mail);                 // who has attacked whom, and where
Runs fightGains(const Fight&, int64_t watcher);            // what each has won or lost, and what else has come of it
std::vector<Drop> keepsakes(const Fight&, int64_t watcher);   // of ladies, that he has won
Runs hostageNews(const Fight&);
bool wonByViewer(const Fight&);                            // or by nobody of his, but the attackers
