#pragma once
#include <initializer_list>
#include <memory>
#include <string>

#include "engine/json.h"

struct sqlite3;

// A connection to a file of SQLite; several to one file are fine.
class Database {
 public:
  struct Result {
    int code = 0;                                          // 0 is success
    std::string message{};
  };
  Result open(const std::string& path);                    // of a file that exists, an empty one will do; ":memory:" needs none
  void close() { connection.reset(); }
  bool isOpen() const { return connection != nullptr; }
  bool isWhole() const;                                    // reads all of the file: it is a database, and nothing in it is damaged

  int run(const std::string& script);                      // any number of statements, until one fails; 1 without a connection
  // One from outside: it can't end the transaction, reach another file, or work for longer than that.
  int runForeign(std::string script, double seconds = 30);
  // The rows of one statement, as maps. Numbers and texts stay apart, NULL has no field. Values from outside stand as "?" and
  // are given beside it. Nothing when SQLite refuses, which is reported as an error.
  Json rows(const std::string& statement, std::initializer_list<Json> values = {});

 private:
  struct Close {
    void operator()(sqlite3*) const;
  };
  std::unique_ptr<sqlite3, Close> connection;
};

// What is run while it lives is kept as a whole by commit(), or not at all.
class Transaction {
 public:
  explicit Transaction(Database& of) : database(of), begun(of.run("begin") == 0) {}
  ~Transaction() {
    if (begun) database.run("rollback");
  }
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;
  int commit();                                            // SQLite's code; when it isn't 0, nothing is kept

 private:
  Database& database;
  bool begun;
};
