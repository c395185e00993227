#pragma once
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/host/system.h"
#include "game/ui/managers.h"
#include "server/local_game.h"
#include "tests/folder.h"
#include "tests/printing.h"

using server::ok, server::refuse;                          // what tests let it answer

// The client without a window, on a clock that tests move by hand. They tap what a player taps and read what a player reads.
// An error that reaches the error handler fails the test, and so does a part or a row of the configuration that is missing.
class Stage : public testing::Test {
 protected:
  Stage();
  ~Stage() override;

  void pass(double seconds);                               // all updates of that time
  void passLong(double seconds);                           // the same in larger steps, for minutes and hours
  void until(const std::function<bool()>& done);           // for what takes real time, which no clock of ours moves: answers from the web
  void tap(std::string_view part);                         // with a finger, on the topmost part of that name that shows
  void tap(const Widget&);                                 // or on one of many: cell("list", 3)["btn"]
  void press(std::string_view part);
  void lift();
  void drag(std::string_view part, Point by);              // in steps, as a hand does
  Widget part(std::string_view name) const;                // the same part; inert when nothing of that name shows
  Widget cell(std::string_view list, std::string_view words) const;        // the first that says that; so a row may come between
  Widget cell(std::string_view list, int number) const;    // counted from 1
  std::string text(std::string_view name) const { return part(name).text(); }
  std::string shownTexts() const;                          // all that can be read, from below upwards, a line each
  testing::AssertionResult says(std::string_view words) const;   // whether they are among it

  template <class... A> void showDialog(std::string_view name, A&&... arguments) {
    DialogManager.showDialog(name, std::forward<A>(arguments)...);
    pass(0.1);
  }
  std::string outOfSight(const Node&) const;               // why its middle doesn't show, or nothing
  std::string outOfReach(const Node&) const;               // the same, or what lies above it
  bool isShow(std::string_view dialog) const { return DialogList::shown(dialog) != nullptr; }
  void logIn(const std::string& account);                  // another player of server/accounts.json
  void load();                                             // the loading begins, as after the login
  void enterCity();                                        // the same, to its end
  void enterCity(const std::string& account);              // of another player, or after a logout
  void keepPeace();                                        // nobody attacks his city, however long he is away
  // The server: what it answers from now on (nothing: never), and the arguments of the last such question.
  void answer(std::string_view command, Json reply);
  void answer(std::string_view command, std::function<Json(const Json& arguments)>);
  Json sent(std::string_view command) const;
  int times(std::string_view command) const;               // how often it was asked
  void asPlayer(const std::function<void(server::Player&)>& act);      // changes what the server knows of him, as a command of his would
  void push(int tag, const Json& payload = {}) { server.push(tag, payload), pass(0.1); }

  std::vector<std::string> takeLog();                      // what has been logged since the last time
  std::string opened();                                    // dialogs asked for since then, also those still to come; closes what is open
  std::vector<std::string> takeErrors();                   // expected ones, taken before the test ends

  server::LocalGame server;                                // the player is logged in as "rich"; made first, while the package is the real one
  TestFolder folder;                                       // where the client writes; the package is the real one
  Director running;

 private:
  void press(const NodePtr&);

  std::vector<std::string> lines, errors;
  Point finger;
  Machine before = machine();
};
