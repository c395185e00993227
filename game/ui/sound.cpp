#include "game/ui/sound.h"

#include "engine/data/store.h"
#include "engine/host/audio.h"
#include "engine/log.h"
#include "engine/time.h"

namespace {

// clang-format off
constexpr const char* kFiles[] = {
    "none", "click", "battle_archer_skill", "battle_attack", "battle_cavalry_skill", "battle_foot_skill", "battle_run", "battle_skill_start",
    "battle_walk", "battle_win", "building_finish", "building_start", "entry_game", "harvest", "harvest_coin", "harvest_food",
    "harvest_iron", "harvest_wood", "join_national_war", "lv_up", "pray", "pray_lucky", "recruit_soldiers", "scroll", "wash", "wash_skill", "battle_lose", "letter"};
// clang-format on
static_assert(std::size(kFiles) == static_cast<size_t>(SoundType::LETTER) + 1);

std::string fileOf(SoundType type) { return fmt::format("res/sound/{}.mp3", kFiles[static_cast<size_t>(type)]); }

bool hasInit = false;

// Two that begin together are one that is twice as loud, and the loud ones break.
bool beginsAgain(SoundType type) {
  constexpr double kTogether = 0.04;
  static std::map<SoundType, double> begun;
  const double now = Time::steady();
  const auto [last, isFirst] = begun.try_emplace(type, now);
  return !isFirst && std::abs(now - std::exchange(last->second, now)) < kTogether;
}

}  // namespace

std::string SoundPlayer::getSoundPathByType(SoundType type) { return Audio::path(fileOf(type)); }

SoundType SoundPlayer::find(std::string_view file) {
  const auto found = std::ranges::find(kFiles, file);
  return found == std::end(kFiles) ? SoundType::NONE : static_cast<SoundType>(found - std::begin(kFiles));
}

void SoundPlayer::create() { hasInit = true; }

void SoundPlayer::play(SoundType type, bool isLoop) {
  if (!hasInit || type == SoundType::NONE) return;
  if (getSoundPathByType(type).empty()) return Log::once(fmt::format("sound path not exist: {}", fileOf(type)));
  if (store().get("sound") != "false" && !beginsAgain(type)) Audio::play(fileOf(type), isLoop);
}
