#pragma once
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/kept_file.h"
#include "server/player.h"

namespace server {

// Who may log in and which roles he has, on which branch server. Replies are those of the main server and of the branches.
class Accounts {
 public:
  Accounts(std::function<std::string(int branch)> address, std::string_view keptIn);   // see kept_file.h
  struct Visit {
    std::string name{}, password{}, server{};              // server: its number in the list, "0" when he has chosen none
  };
  Json login(const Visit&);                                // a code for the branch servers, and where the roles are
  Json rolesByServer(const Visit&);                        // his role stands where he has been last
  Json summaries(const std::string& uids);

  struct Entry {
    Json reply{};
    std::shared_ptr<Player> player{};                      // nobody when he was refused
    std::string key{};                                     // his own, for the cipher
  };
  Entry enter(const std::string& code, int64_t uid, int branch);
  Entry choose(int64_t from, int64_t uid);                 // another role of the same account
  // What is due for those who have been here, or what can be done of it in so many seconds; whether anything was.
  bool workOff(double seconds = std::numeric_limits<double>::infinity());
  bool isBehind();                                         // whether any is left
  bool save();                                             // whether it will last
  std::unique_ptr<Player> everybody{};                     // what they all share

 private:
  struct Role {
    std::string kind{};
    int branch = 1, merge = 0;
    std::string name{};                                    // with which he begins, where his kind has another
    Json kept{};                                           // of the runs before
    std::shared_ptr<Player> player{};                      // made when he first comes
  };
  struct Account {
    std::vector<int64_t> roles{};                          // none until he comes, where the name is new
    std::string password{};                                // sealed; the first one that somebody comes with is his
    std::string server = "1001";                           // the first of the list
  };
  void load(const Json& kept);
  Role& role(int64_t uid);
  std::vector<Player*> comers();                           // all who have ever been here
  const std::vector<int64_t>& rolesOf(const std::string& name);   // a name that nobody has used gets a new one
  bool hasCome(int64_t uid) const;                         // who only typed a name has a number, and nothing is made or kept of his role
  int stateOfRole(int64_t uid);
  bool isHis(const Visit&) const;                          // by the password
  static Entry entryFor(const Role&, Json choice);         // choice: of his roles on that server

  std::function<std::string(int branch)> address;
  KeptFile file;
  std::map<std::string, Account> accounts;
  std::map<int64_t, Role> roles;
  std::map<std::string, std::string> codes;                // and whose they are
  bool worksOff = false;
};

}  // namespace server
