/*
 * Checks that on Linux the client's platform calls are answered inside the program, with nothing
 * reaching the host. The fixture installs a bridge that writes down a call before asking the
 * machine for its answer, and start() chooses the system before Platform::init() runs. The test
 * then goes through the answers and ends by finding the record empty.
 */
#include "game/core/platform.h"

#include "game/core/session.h"
#include "game/start/platform/native.h"
#include "tests/stage.h"

namespace {

// Runs the client on a system of the test's choice. The host's calls are kept, and answered from machine().operations.
struct PlatformTest : Stage {
  // The bridge holds this fixture's address, so it has to go before the fixture does.
  ~PlatformTest() override { setBridge(nullptr); }
  void start(const char* system) {
    machine().kind = system;
    setBridge([this](const NativeCall& call) -> std::optional<Json> {
      calls += call.type + "." + call.method + call.signature + " " + call.arguments.write() + "\n";
      return machine().ask(call.method, call.arguments);
    });
    Platform::init();
  }
  // Hands the record over and leaves it empty, so the next look sees just the later calls.
  std::string taken() { return std::exchange(calls, {}); }
  std::string calls;
};

TEST_F(PlatformTest, ADesktopAnswersItself) {
  start("linux");
  EXPECT_EQ(Platform::getPlatformName() + Platform::getChannel() + Platform::getPlatformOSType(), "local0local");
  EXPECT_EQ(Platform::callNativeSelfFunc("getGameName").text(), "Kelvora");
  EXPECT_EQ(Json::parse(Platform::callNativeSelfFunc("getLanguageMap").text()).el(1).el(1).text(), "zh_cn");
  const Json prices = Json::parse(Platform::callNativeSelfFunc("getPriceInfo").text());
  EXPECT_EQ(prices["price"].el(1), Json::array({30, 2, 300}));
  EXPECT_EQ(prices["gift"]["price"].size(), 34);
  EXPECT_TRUE(Platform::isFunctionOpen("vorn_flash"));
  EXPECT_FALSE(Platform::isFunctionOpen("rateApp") || Platform::isFunctionOpen("dataEye"));
  int started = 0;
  Platform::startNewVersionUpdate(session(), "https://a.b", true, "", [&] { ++started; });
  Platform::getClipText(session(), [&](const std::string&) { ADD_FAILURE(); });
  EXPECT_EQ(started, 1);
  EXPECT_EQ(taken(), "");
}

}  // namespace
