#include "engine/data/store.h"

#include <gtest/gtest.h>

#include "engine/log.h"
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
    one->set("music", "");
    one->reload();  // as after a crash
    EXPECT_EQ(one->get("music"), "true");
    EXPECT_EQ(one->get("名字"), "刘备\n\"字玄德\"");
    EXPECT_EQ(one->get("7"), "seven");
  }
  EXPECT_EQ(folder.get("own/secrets").find("刘备"), std::string::npos);
  EXPECT_EQ(std::filesystem::status(folder.path + "/own/secrets").permissions(), std::filesystem::perms(0600));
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
  EXPECT_EQ(lines, 2);
}
