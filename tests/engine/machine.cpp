/*
 * Checks what the program asks of the machine it runs on: opening web addresses, facts about
 * itself and operations that can be added by name. Addresses are first reduced to harmless
 * characters or refused. Opening gives back something to be asked until the answer is there, which
 * is tried with a script in place of the system's opener.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/data/http.h"
#include "engine/host/system.h"
#include "tests/folder.h"

TEST(Machine, OpensOnlyWebAddresses) {
  struct Case {
    const char *text, *address;
  };
  // Only http and https pass, in capitals too; anything else gives an empty address. Quotes,
  // spaces, line breaks and signs beyond ASCII are escaped, while an existing %20 is not escaped
  // again.
  for (const Case& c : std::initializer_list<Case>{{"https://a.b/c?name=刘&x=%20#top", "https://a.b/c?name=%E5%88%98&x=%20#top"},
                                                   {"HTTP://a.b/'; rm -rf \"$HOME\"\n`", "HTTP://a.b/%27;%20rm%20-rf%20%22%24HOME%22%0A%60"},
                                                   {"file:///etc/passwd", ""},
                                                   {"javascript:alert(1)", ""},
                                                   {"--help", ""},
                                                   {"http:/a", ""},
                                                   {"", ""}})
    EXPECT_EQ(webAddress(c.text), c.address) << c.text;
  EXPECT_EQ(machine().open("file:///etc/passwd")(), false);
  // The & and = inside the name are escaped, so the value can't add a field of its own.
  EXPECT_EQ(Http::form(Json::map({{"name", "刘&sid=7"}, {"level", 30}})), "name=%E5%88%98%26sid%3D7&level=30");
}

TEST(Machine, KnowsItself) {
  EXPECT_EQ(machine().kind, "linux");
  EXPECT_EQ(machine().language, "zh_cn");
  EXPECT_GT(machine().memory, 0);
  // A copy, so the operation added below stays out of the shared machine. A question nobody
  // answers gives an empty value.
  Machine other = machine();
  EXPECT_FALSE(other.ask("getGameName"));
  other.operations["isFunctionOpen"] = [](const Json& arguments) { return arguments.el(1).text() == "rateApp"; };
  EXPECT_TRUE(other.ask("isFunctionOpen", Json::array({"rateApp"})).flag());
}

TEST(Machine, TellsWhetherAnythingOpensAnAddress) {
  const TestFolder folder;
  // The old path is copied before it is changed, as the text from getenv may not survive setenv.
  const std::string before = std::getenv("PATH"), opener = folder.path + "/xdg-open";
  setenv("PATH", (folder.path + ":" + before).c_str(), 1);
  for (const bool opens : {false, true}) {
    // The first script fails whatever it is given. The second succeeds only if its first argument
    // is exactly the address.
    folder.put("xdg-open", opens ? "#!/bin/sh\n[ \"$1\" = https://example.com/a ]\n" : "#!/bin/sh\nexit 3\n");
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    const Opening opening = machine().open("https://example.com/a");
    while (!opening()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(opening(), opens);
  }
  setenv("PATH", before.c_str(), 1);
}
