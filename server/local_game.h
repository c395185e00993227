#pragma once
#include <memory>
#include <optional>

#include "engine/host/socket.h"
#include "server/player.h"

namespace server {

// The local game: a main server and two branch servers that answer all that a client asks, as a program or inside a test.
// Who logs in under a name of server/accounts.json, as "rich" or "beginner", has the roles given there; any other name is a new player.
class LocalGame {
 public:
  // Here, or at an address of this machine; 0: at any free ports. What its players do is kept in that file of the own folder, if there is one.
  explicit LocalGame(std::string host = "here", int firstPort = 0, std::string_view file = {});
  ~LocalGame();
  std::string address(int branch = 0) const;               // 0: the main server
  void update();                                           // answers all that has been asked since, once it is on the disk, and does what is due
  bool isBehind() const;                                   // not all that is due could be done yet: it wants to be updated soon
  bool isEmpty() const;                                    // nobody is connected

  // Something else than the world says, from now on. Nothing is an answer that never comes.
  void answer(std::string_view command, Command::Answer);
  // The same for login frames; function is "" before the main server. Without a value it answers as ever.
  using Login = std::function<std::optional<Json>(const std::string& function, const Json& parameters)>;
  void answerLogin(Login);
  void change(std::function<void(Json& reply)>);           // whatever it says is changed, before it goes out
  void beat(bool answered);                                // whether heart beats are
  void rest(int64_t until);                                // all that is asked before is told when it opens again
  void answerLate(double seconds);                         // half on the way here, half on the way back: clients read its clock right
  void push(int tag, const Json& payload = {});            // to everybody
  void send(int index, int opcode, std::string_view text); // a frame as a server might send it, also a wrong one
  struct Question {
    std::string command;
    Json arguments;
    int index = 0;
    std::string text() const;                              // to be printed: without the passwords that some carry
  };
  const std::vector<Question>& asked() const;              // all so far
  void forgetAsked();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

}  // namespace server
