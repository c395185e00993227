#pragma once
#include "game/ui/chat_text.h"

// Messages can lead somewhere: to a hero, a report, a place. What others have sent with them counts only while nothing is missing;
// else a message is plain text.
bool isLink(const Json& message);                          // a touch opens something
void openLink(const Json& message, const Widget& beside);
Runs chatRuns(const Json& message, float size, Color, Ground = Ground::Dark, const Fn& touched = {});   // what it says; touched: of a link
