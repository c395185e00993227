#pragma once
#include <functional>

#include "game/core/scope.h"
#include "game/login/servers.h"
#include "game/ui/choice.h"

// The chosen server on its plate, and the list to choose another one from, with the player's role on each.
class LoginServerList {
 public:
  LoginServerList(const Widget& ui, Scope& shown, Fn signIn);   // signIn: the roles are those of an account
  void onShow(const Json& reply);                          // of the web back-end
  void open();
  void fold();
  bool busy() const { return asking; }                     // the list is being fetched
  Json getChoosedServerInfo() const;                       // nothing when none is chosen yet

 private:
  struct Entry {
    std::string title;
    Json servers;
  };
  void take(const Json& reply);
  void askForRoles();
  void showList();
  void buildGroups();
  void showServers(const Json& servers);
  void drawServer(const Widget& cell, const Json& server);
  void choose(const Json& server);

  Widget ui;
  Scope& shown;
  Fn signIn;
  Json list, roles;                                        // what that account plays on which server
  std::string account;
  std::vector<Entry> entries;
  std::vector<Widget> groups;
  Choice group;
  bool asking = false, fresh = true;                       // fresh: the list has not been opened yet
};
