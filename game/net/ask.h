#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/core/scope.h"
#include "game/net/frame.h"
#include "game/ui/question.h"

using Reply = Json;                                        // el(1) is the status: 1 is a success, with any other el(2) says why
using OnReply = std::function<void(const Reply&)>;

enum class Wait { Block, Box, Quiet };                     // waiting box and no touches; the box alone; neither

// A question to the game server: Request("doProduce", pos, blueprint, grade).
class Request {
 public:
  template <class... A> explicit Request(std::string_view name, const A&... values)
      : command(name), function(name), arguments(Json::array({Json(values)...})) {}
  static Request login(std::string_view function, const Json& parameters);   // may go before the login; "": a frame without function
  Request& wait(Wait how);
  Request& tell(Tell how, const char* otherwise = "");     // a refusal; otherwise: when it says nothing
  Request& quiet() { return wait(Wait::Quiet).tell(Tell::Silent); }   // the player doesn't notice it
  Request& on(int status, OnReply call);                   // in place of the message
  Request& refused(OnReply call);                          // the same, whatever the status
  Request& store(OnReply call);                            // books a success, also when the screen has gone
  Request& ended(std::function<void(bool ok)> call);       // after a reply, a refusal, a lost line
  Request& failed(Fn call);                                // after a refusal or a lost line
  Request& lenient();                                      // every status but 0 is a success
  Request& once();                                         // not twice under way with the same arguments: who asks again hears the same answer
  Request& pays();                                         // once(), for what costs something: who has left its window still hears of a refusal
  Request& secret();                                       // arguments and reply stay out of log and reports
  const std::string& name() const { return command; }

 private:
  friend struct Asking;
  friend void ask(Scope&, Request, OnReply);
  std::string command, function;
  Json arguments;
  ProtocolSend::Id opcode = ProtocolSend::GAME;
  Wait waiting = Wait::Block;
  Tell told = Tell::Window;
  const char* unsaid = "";
  std::map<int, OnReply> cases;
  OnReply refusal;
  std::vector<OnReply> stores;
  std::vector<std::function<void(bool ok)>> ends;
  bool unique = false, paid = false, hidden = false, isLenient = false;
};

inline bool COMMAND_DEBUG = false;                         // each command tells its name as it goes

// The only way to send a command. Answers come in a later update, in this order: store; then done, on or the message; then ended.
// All but store end with the scope.
void ask(Scope&, Request, OnReply done = {});
bool askerHasGone();                                       // for store(): whatever it books, nobody else will tell the player
