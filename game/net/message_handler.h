#pragma once
#include "game/core/scope.h"
#include "game/net/frame.h"

// Gives each frame to whom it concerns. Pushes become events whose detail is what the push carries, decoded, or nothing.
// CHAT_DATA has two elements: the opcode and the text. While a session loads, pushes wait.
namespace MessageHandler {
void onMessageReceived(ByteArray2 frame);
void cleanBufferList();                                    // the loading begins
void dispatchBuffer(const std::function<bool()>& toldToLeave = {});   // the game is entered: all that waited, in order
}  // namespace MessageHandler
Json decoded(const Json& value);                           // some pushes, records and hosts carry JSON as a text; what can't be read is nothing
void onDecoded(Scope&, Event, OnEvent);                    // hears nothing of what can't be read
