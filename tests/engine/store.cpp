/*
 * Checks store() and secrets() against files in a folder of the test's own: what a flush writes,
 * what a reload brings back, and what happens to files that are foreign, unreadable or damaged.
 * Both stores outlive a single test, so each test reloads them once its folder is in place, or
 * they would still hold earlier values.
 */
#include "engine/data/store.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/log.h"
#include "engine/time.h"
#include "tests/folder.h"

TEST(Store, KeepsWhatWasFlushed) {
  const TestFolder folder;
  for (Store* const one : {&store(), &secrets()}) {
    one->reload();
    EXPECT_EQ(one->get("music"), "");
    one->set("music", "true");
    one->set("名字", "刘备\n\"字玄德\"");
    one->set("7", "seven");
    EXPECT_TRUE(one->flush());
    // Not flushed, so the reload must forget it.
    one->set("music", "");
    one->reload();                                         // as after a crash
    EXPECT_EQ(one->get("music"), "true");
    EXPECT_EQ(one->get("名字"), "刘备\n\"字玄德\"");
    EXPECT_EQ(one->get("7"), "seven");
  }
  EXPECT_EQ(folder.get("own/secrets").find("刘备"), std::string::npos);
  EXPECT_EQ(std::filesystem::status(folder.path + "/own/secrets").permissions(), std::filesystem::perms(0600));
}

TEST(Store, LeavesToAnotherClientWhatThatOneHasWritten) {
  const TestFolder folder;
  folder.put("own/store.json", R"({"login_name": "anna", "music": "true", "sound": "true"})");
  store().reload();
  store().set("music", "false");
  store().set("sound", "");
  folder.put("own/store.json", R"({"login_name": "berta", "music": "true", "sound": "true", "seen": "5"})");
  EXPECT_TRUE(store().flush());
  EXPECT_EQ(store().get("login_name"), "anna");            // here somebody else plays on
  // The flush changes just the keys set here: music is replaced, sound goes because it was set to
  // nothing, and the rest stays as the other client wrote it.
  EXPECT_EQ(Json::parse(folder.get("own/store.json")), Json::parse(R"({"login_name": "berta", "music": "false", "seen": "5"})"));
}

TEST(Store, LosesNothingWhileItsFileCannotBeRead) {
  const TestFolder folder;
  folder.put("own/store.json", R"({"music": "true", "sound": "true"})");
  store().reload();
  rlimit handles{};
  getrlimit(RLIMIT_NOFILE, &handles);
  // Handles 0 to 2 are taken, so opening a file fails. The hard limit stays, or the old one
  // couldn't be restored.
  const rlimit none{3, handles.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);
  // The file is read at the first get and not by reload(), so the lowered limit already applies.
  EXPECT_EQ(store().get("music"), "");
  store().set("sound", "false");
  EXPECT_FALSE(store().flush());
  setrlimit(RLIMIT_NOFILE, &handles);
  EXPECT_TRUE(store().flush());
  store().reload();
  EXPECT_EQ(store().get("music") + store().get("sound"), "truefalse");
}

TEST(Store, WritesSoonAfterAChange) {
  const TestFolder folder;
  folder.put("own/store.json.backup", "the player's own");
  folder.put("own/store.json.x7Kq0b.new", "of a write that was killed");
  // Old enough to count as left behind.
  std::filesystem::last_write_time(folder.path + "/own/store.json.x7Kq0b.new", std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
  Time::freeze(1'700'000'000);
  store().reload();
  store().set("music", "true");
  Store::update();
  Time::advance(2);
  Store::update();
  // Empties the memory, so that the value must come from the file.
  store().reload();
  EXPECT_EQ(store().get("music"), "true");
  EXPECT_EQ(folder.get("own/store.json.backup"), "the player's own");
  EXPECT_FALSE(std::filesystem::exists(folder.path + "/own/store.json.x7Kq0b.new"));
  Time::thaw();
}

TEST(Store, PutsADamagedFileAside) {
  const TestFolder folder;
  int lines = 0;
  Log::listen([&](std::string_view) { ++lines; });
  for (const auto& [one, name] : {std::pair(&store(), "own/store.json"), std::pair(&secrets(), "own/secrets")}) {
    folder.put(name, "{\"music\":\"tr");
    one->reload();
    EXPECT_EQ(one->get("music"), "");
    one->set("music", "true");
    EXPECT_TRUE(one->flush());
    EXPECT_EQ(folder.get(std::string(name) + ".damaged"), "{\"music\":\"tr");
    one->reload();
    EXPECT_EQ(one->get("music"), "true");
  }
  Log::listen(nullptr);
  // One line for each damaged file.
  EXPECT_EQ(lines, 2);
}
