#include "engine/data/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "tests/folder.h"

TEST(Files, SearchesTheRootsInOrder) {
  const TestFolder folder;
  folder.put("package/a.txt", "package");
  folder.put("package/res/b.txt", "res");
  folder.put("package/lang/en/a.txt", "language");
  folder.put("secret.txt", "not ours");
  EXPECT_EQ(Files::read("a.txt"), "package");
  EXPECT_EQ(Files::read("b.txt"), "res");
  Files::pushRoot("lang/en");
  EXPECT_EQ(Files::read("a.txt"), "language");
  EXPECT_EQ(Files::path("b.txt"), folder.path + "/package/res/b.txt");

  Files::pushRoot(Files::writable("patch"));
  EXPECT_FALSE(Files::exists("new/名字.txt"));
  EXPECT_TRUE(Files::write("patch/new/名字.txt", std::string("patched\0", 8)));
  EXPECT_EQ(Files::read("new/名字.txt"), std::string("patched\0", 8));
  EXPECT_TRUE(Files::copyOut("b.txt", Files::writable("patch/a.txt")));
  EXPECT_EQ(Files::read("a.txt"), "res");
  EXPECT_FALSE(Files::copyOut("none.txt", "patch/a.txt"));
  EXPECT_FALSE(Files::read("new"));                        // a folder
  ASSERT_EQ(mkfifo((folder.path + "/package/pipe").c_str(), S_IRUSR | S_IWUSR), 0);
  EXPECT_FALSE(Files::read("pipe"));                       // and nobody waits for a writer
  EXPECT_TRUE(Files::remove("patch"));
  EXPECT_EQ(Files::read("a.txt"), "language");
}

TEST(Files, WritesElsewhereWithoutAHome) {
  const char* const home = std::getenv("XDG_DATA_HOME");
  const std::string before = home ? home : "";
  setenv("XDG_DATA_HOME", "/proc/none", 1);
  Files::setWritable("");
  const std::string own = Files::writable();
  EXPECT_TRUE(own.starts_with(std::filesystem::temp_directory_path().string())) << own;
  EXPECT_TRUE(Files::write("test.txt", "x") && Files::remove("test.txt"));
  std::error_code used;
  std::filesystem::remove(own.substr(0, own.size() - 1), used);   // unless a client does
  if (home)
    setenv("XDG_DATA_HOME", before.c_str(), 1);
  else
    unsetenv("XDG_DATA_HOME");
  Files::setWritable("");
}

TEST(Files, NeverLeavesItsFolders) {
  const TestFolder folder;
  folder.put("package/a.txt", "a");
  folder.put("secret.txt", "not ours");
  for (const std::string& name : std::initializer_list<std::string>{"../secret.txt", "res/../../secret.txt", folder.path + "/secret.txt",
                                                                    folder.path + "/package/../secret.txt", std::string("a.txt\0.png", 10), ""}) {
    EXPECT_FALSE(Files::read(name)) << name;
    EXPECT_FALSE(Files::write(name, "x")) << name;
    EXPECT_FALSE(Files::copyOut("a.txt", name)) << name;
    EXPECT_FALSE(Files::remove(name)) << name;
  }
  EXPECT_FALSE(Files::write(folder.path + "/package/a.txt", "x"));   // found, but not ours to change
  EXPECT_EQ(Files::read(folder.path + "/package/a.txt"), "a");
  EXPECT_EQ(folder.get("secret.txt"), "not ours");
}
