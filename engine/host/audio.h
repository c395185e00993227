#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

using SoundId = uint64_t;                                  // never used twice in a run; 0 is no sound

// One track of music, and effects that may overlap. Files are found whatever their ending: click.mp3 may be a click.wav.
// A missing file or device is silent, after one log line. The device opens with the first sound.
namespace Audio {
void playMusic(std::string_view file, bool loop = true);   // in place of the one before; from where it was left last time
void stopMusic();

SoundId play(std::string_view effect, bool loop = false);
void stop(SoundId);                                        // also one that has ended
void unload(std::string_view effect);                      // ends it where it plays
void rest(bool);                                           // silent, as long as nobody sees the window; then all goes on

std::string path(std::string_view file);                   // where it lies; nothing when it is missing
void listen(std::function<void(std::string_view file)>);   // hears what is played, in place of the device: tests; null: nobody
void close();                                              // gives the device back; the next sound opens it again
}  // namespace Audio
