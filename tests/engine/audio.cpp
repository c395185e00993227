#include "engine/host/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/log.h"
#include "tests/folder.h"

namespace {
struct Sounds : testing::Test {
  Sounds() {
    Log::listen([this](std::string_view line) { lines.emplace_back(line); });
    Audio::close();
  }
  ~Sounds() override {
    Audio::close();
    Audio::listen(nullptr);
    Log::listen(nullptr);
    unsetenv("SDL_AUDIODRIVER");
  }
  std::vector<std::string> lines;
};

TEST_F(Sounds, OverlapAndEndOneByOne) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const SoundId first = Audio::play("res/sound/click.mp3", true), second = Audio::play("sound/click", true);
  Audio::play("res/sound/harvest.mp3", true);
  EXPECT_NE(first, second);
  EXPECT_EQ(Mix_Playing(-1), 3);
  Audio::stop(first), Audio::stop(first), Audio::stop(0), Audio::stop(1234567);
  EXPECT_EQ(Mix_Playing(-1), 2);
  Audio::unload("res/sound/click.mp3");
  EXPECT_EQ(Mix_Playing(-1), 1);
  Audio::playMusic("res/sound/bg_city.mp3"), Audio::playMusic("res/sound/bg_battle.mp3");
  EXPECT_TRUE(Mix_PlayingMusic());
  Audio::stopMusic();
  EXPECT_FALSE(Mix_PlayingMusic());
  EXPECT_TRUE(lines.empty()) << lines.front();
}

TEST_F(Sounds, RestAndGoOn) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Audio::playMusic("res/sound/bg_city.mp3"), Audio::play("res/sound/click.mp3", true);
  while (SDL_GetTicks() == 0) SDL_Delay(1);                // a pause that begins at 0 is none for the mixer
  Audio::rest(true);
  EXPECT_TRUE(Mix_PausedMusic());
  EXPECT_EQ(Mix_Paused(-1), 1);
  Audio::playMusic("res/sound/bg_battle.mp3"), Audio::play("res/sound/harvest.mp3");
  EXPECT_TRUE(Mix_PausedMusic());
  EXPECT_EQ(Mix_Playing(-1), 1);
  Audio::rest(false);
  EXPECT_FALSE(Mix_PausedMusic() || Mix_Paused(-1));
}

TEST_F(Sounds, AreSilentWithOneLineWhenSomethingIsWrong) {
  const TestFolder folder;
  folder.put("package/sound/torn.wav", "RIFF....WAVE");
  folder.put("package/sound/fine.wav", "");
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Audio::play("sound/none.wav"), 0);
    EXPECT_EQ(Audio::play("sound/torn.wav"), 0);
  }
  Audio::playMusic("sound/torn.wav");
  EXPECT_EQ(lines.size(), 3);
  Audio::close();
  lines.clear();

  setenv("SDL_AUDIODRIVER", "no such device", 1);
  for (int i = 0; i < 3; ++i) Audio::play("sound/fine.wav"), Audio::playMusic("sound/fine.wav"), Audio::stopMusic();
  EXPECT_EQ(lines.size(), 1);
}

TEST_F(Sounds, AreHeardByTestsWithoutDevice) {
  setenv("SDL_AUDIODRIVER", "no such device", 1);
  std::string heard;
  Audio::listen([&](std::string_view file) { heard += fmt::format("{} ", file); });
  Audio::playMusic("res/sound/bg_login.mp3");
  EXPECT_NE(Audio::play("res/sound/click.mp3"), Audio::play("res/sound/click.mp3"));
  EXPECT_EQ(heard, "res/sound/bg_login.mp3 res/sound/click.mp3 res/sound/click.mp3 ");
  EXPECT_TRUE(lines.empty());
}
}  // namespace
