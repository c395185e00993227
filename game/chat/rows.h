#pragma once
#include "game/chat/chat.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

// A row of the chat, whole: a pause, word of the server, or a bubble with its speaker. What others say can be translated while the scope lasts.
NodePtr makeChatRow(Scope&, const Chat::Line&);
