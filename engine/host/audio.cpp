#include "engine/host/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <atomic>
#include <span>

#include "engine/data/files.h"
#include "engine/log.h"

namespace {
constexpr int kRate = 44100, kChannels = 32;               // effects at the same time; what comes on top is left out

// What is cut in the middle of a wave clicks. So the next samples lead away from the last one, within a hundredth of a second.
std::atomic<bool> cut = false;
void smooth(void*, Uint8* stream, int bytes) {
  static std::array<int, 2> last{};                        // left and right
  const std::span samples(reinterpret_cast<Sint16*>(stream), static_cast<size_t>(bytes) / sizeof(Sint16));
  if (samples.size() < 2) return;
  if (cut.exchange(false)) {
    const size_t way = std::min<size_t>(samples.size(), kRate / 100 * 2);
    const std::array<int, 2> gap{last[0] - samples[0], last[1] - samples[1]};
    for (size_t i = 0; i < way; ++i) {
      const int led = samples[i] + gap[i % 2] * static_cast<int>(way - i) / static_cast<int>(way);
      samples[i] = static_cast<Sint16>(std::clamp(led, -32768, 32767));
    }
  }
  last = {samples[samples.size() - 2], samples[samples.size() - 1]};
}

struct FreeChunk {
  void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
struct FreeMusic {
  void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

struct Mixer {
  Mixer() : open(SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(kRate, AUDIO_S16SYS, 2, 1024) == 0) {
    if (open) {
      Mix_AllocateChannels(kChannels);
      Mix_SetPostMix(smooth, nullptr);
    } else {
      Log::info("no sound: {}", SDL_GetError());
    }
  }
  ~Mixer() {
    effects.clear();
    music.reset();
    if (open) Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  const bool open;
  std::map<std::string, std::unique_ptr<Mix_Chunk, FreeChunk>, std::less<>> effects;   // by path; nothing for a damaged one
  std::unique_ptr<Mix_Music, FreeMusic> music;
  std::string piece{};                                     // its path
  std::map<std::string, double> left{};                    // by path: the second at which another took its place
  std::array<SoundId, kChannels> playing{};
};
std::unique_ptr<Mixer> mixer;
std::function<void(std::string_view)> listener;
SoundId last = 0;
bool resting = false;

bool ready() {
  if (!mixer) mixer = std::make_unique<Mixer>();
  return mixer->open;
}

std::string found(std::string_view file) {
  std::string path = Audio::path(file);
  if (path.empty()) Log::once(fmt::format("sound {} is missing", file));
  return path;
}

Mix_Chunk* effect(const std::string& path) {
  if (!ready()) return nullptr;
  const auto known = mixer->effects.find(path);
  if (known != mixer->effects.end()) return known->second.get();
  Mix_Chunk* chunk = Mix_LoadWAV(path.c_str());
  if (!chunk) Log::info("sound {} can't be read: {}", path, Mix_GetError());
  return mixer->effects.emplace(path, chunk).first->second.get();
}
}  // namespace

std::string Audio::path(std::string_view file) {
  std::string path = Files::path(file);
  const std::string bare(file.substr(0, file.rfind('.')));
  for (const char* ending : {".ogg", ".mp3", ".wav"})
    if (path.empty()) path = Files::path(bare + ending);
  return path;
}

void Audio::playMusic(std::string_view file, bool loop) {
  stopMusic();
  const std::string path = found(file);
  if (path.empty()) return;
  if (const auto hears = listener) return hears(file);
  if (!ready()) return;
  mixer->music.reset(Mix_LoadMUS(path.c_str()));
  mixer->piece = path;
  const double from = std::max(0.0, mixer->left[path]);    // what was left half-way goes on, softly
  if (!mixer->music || Mix_FadeInMusicPos(mixer->music.get(), loop ? -1 : 1, from > 0 ? 800 : 0, from) != 0)
    Log::info("music {} can't be played: {}", path, Mix_GetError());
  if (resting) Mix_PauseMusic();
}

void Audio::stopMusic() {
  if (!mixer || !mixer->music) return;
  mixer->left[mixer->piece] = Mix_GetMusicPosition(mixer->music.get());
  mixer->music.reset();                                    // silent at once
  cut = true;
}

SoundId Audio::play(std::string_view file, bool loop) {
  const std::string path = found(file);
  if (path.empty()) return 0;
  if (const auto hears = listener) {
    hears(file);
    return ++last;
  }
  if (resting) return 0;
  Mix_Chunk* chunk = effect(path);
  const int channel = chunk ? Mix_PlayChannel(-1, chunk, loop ? -1 : 0) : -1;
  return channel < 0 ? 0 : mixer->playing[static_cast<size_t>(channel)] = ++last;
}

void Audio::stop(SoundId id) {
  if (!mixer || id == 0) return;
  const auto channel = std::ranges::find(mixer->playing, id);
  if (channel != mixer->playing.end()) Mix_HaltChannel(static_cast<int>(channel - mixer->playing.begin()));
  cut = true;
}

void Audio::unload(std::string_view file) {
  if (mixer) mixer->effects.erase(path(file));
}

void Audio::rest(bool on) {
  if (std::exchange(resting, on) == on || !mixer) return;
  if (on) {
    Mix_Pause(-1);
    Mix_PauseMusic();
  } else {
    Mix_Resume(-1);
    Mix_ResumeMusic();
  }
  cut = true;
}

void Audio::listen(std::function<void(std::string_view)> hears) { listener = std::move(hears); }
void Audio::close() { mixer.reset(); }
