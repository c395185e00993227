#include "engine/data/database.h"

#include <gtest/gtest.h>

#include "engine/log.h"
#include "tests/folder.h"

TEST(Database, ReadsRowsAsTheyAre) {
  const TestFolder folder;
  folder.put("own/game.db", "");
  const std::string path = Files::path(Files::writable("game.db"));
  Database first, second;
  ASSERT_EQ(first.open(path).code, 0);
  ASSERT_EQ(second.open(path).code, 0);
  EXPECT_EQ(first.run("create table cfg_item (id integer, name text, rate real, note); insert into cfg_item values (1, '12', 0.5, null), (2, '刘备', "
                      "2.0, 9007199254740993)"),
            0);
  EXPECT_EQ(second.rows("select * from cfg_item order by id").write(),
            R"([{"id":1,"name":"12","rate":0.5},{"id":2,"name":"刘备","rate":2,"note":9007199254740993}])");
  const char* const evil = "'; drop table cfg_item; --";
  second.rows("insert into cfg_item values (?, ?, ?, ?)", {3, evil, 1.5, Json()});
  EXPECT_EQ(first.rows("select id from cfg_item where name = ?", {evil}).el(1)["id"].whole(), 3);
  EXPECT_EQ(first.rows("select * from cfg_item where id = 99").write(), "[]");
}

TEST(Database, KeepsAllOfATransactionOrNothing) {
  Database database;
  ASSERT_EQ(database.open(":memory:").code, 0);
  EXPECT_EQ(database.run("create table t (id integer unique)"), 0);
  const auto apply = [&](const char* script) {
    Transaction whole(database);
    const int code = database.run(script);
    return code ? code : whole.commit();
  };
  EXPECT_EQ(apply("insert into t values (1); insert into t values (2)"), 0);
  EXPECT_NE(apply("insert into t values (3); insert into t values (1)"), 0);
  EXPECT_NE(apply("insert into t values (4); no such statement"), 0);
  EXPECT_EQ(database.rows("select id from t").write(), R"([{"id":1},{"id":2}])");
}

TEST(Database, KeepsAForeignScriptInItsBounds) {
  const TestFolder folder;
  Database database;
  ASSERT_EQ(database.open(":memory:").code, 0);
  EXPECT_EQ(database.runForeign("create table t (id integer); insert into t values (1);" + std::string(2, '\0')), 0);
  const std::string refused[] = {"insert into t values (2);" + std::string(1, '\0') + "no such statement",
                                 "attach '" + folder.path + "/other.db' as other", "commit",
                                 "insert into t with recursive n(x) as (select 1 union all select x from n) select max(x) from n"};
  for (const std::string& script : refused) EXPECT_NE(database.runForeign(script, 0.1), 0) << script;
  EXPECT_EQ(database.rows("select id from t").write(), R"([{"id":1}])");
}

TEST(Database, SaysWhatIsWrong) {
  const TestFolder folder;
  std::string reported;
  Errors::setHandler([&](std::string_view, std::string_view what, auto) { reported = what; });
  Database database;
  EXPECT_FALSE(database.rows("select 1"));
  EXPECT_NE(reported.find("not connected"), std::string::npos);
  EXPECT_EQ(database.run("select 1"), 1);
  const Database::Result missing = database.open(Files::writable("none.db"));
  EXPECT_EQ(missing.code, 14);
  EXPECT_EQ(missing.message, "unable to open database file");
  EXPECT_FALSE(Files::exists(Files::writable("none.db")));
  folder.put("own/bad.db", std::string(5000, 'x'));
  EXPECT_EQ(database.open(Files::writable("bad.db")).code, 0);   // SQLite looks when it is asked something
  EXPECT_FALSE(database.rows("select * from cfg_item"));
  EXPECT_NE(reported.find("not a database"), std::string::npos);
  Errors::setHandler(nullptr);
}
