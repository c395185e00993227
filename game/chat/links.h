#pragma once
#include "game/chat/message.h"
#include "game/ui/chat_text.h"

// Messages can lead somewhere: to a hero, a report, a place. What others have sent with them counts only while nothing is missing;
// else a message is plain text.
bool isLink(const Message&);                               // a touch opens something
void openLink(const Message&, const Widget& beside);
Runs chatRuns(const Message&, float size, Color, Ground = Ground::Dark, const Fn& touched = {});   // what it says; touched: of a link
