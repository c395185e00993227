#pragma once
void benchChat();                                          // the chat with a thousand messages
