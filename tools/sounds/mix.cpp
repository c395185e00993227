#include "tools/sounds/mix.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

void Mix::add(const Sound& note, size_t start, const Place& place) {
  const double turn = (1 + std::clamp(place.side, -1.0, 1.0)) * std::numbers::pi / 4;
  const auto l = static_cast<float>(place.loud * std::cos(turn) * std::numbers::sqrt2),
             r = static_cast<float>(place.loud * std::sin(turn) * std::numbers::sqrt2), far = static_cast<float>(place.loud * place.far);
  constexpr size_t kFade = kRate / 40;
  const size_t cut = place.cut > 0 ? static_cast<size_t>(place.cut * kRate) : note.size();
  const size_t count = std::min(note.size(), cut + kFade);
  if (!loops && start + count > left.size()) {
    left.resize(start + count);
    right.resize(left.size());
    room.resize(left.size());
  }
  size_t at = loops ? start % left.size() : start;
  for (size_t i = 0; i < count; ++i, ++at) {
    if (at == left.size()) at = 0;
    const float sample = i < cut ? note[i] : note[i] * static_cast<float>(cut + kFade - i) / kFade;
    left[at] += sample * l;
    right[at] += sample * r;
    room[at] += sample * far;
  }
}

// Eight walls that throw the sound to each other, each a little duller than it came.
void Mix::echo(double seconds) {
  if (seconds <= 0) return;
  if (!loops) {
    left.resize(left.size() + static_cast<size_t>(seconds * kRate));
    right.resize(left.size());
    room.resize(left.size());
  }
  constexpr std::array<size_t, 8> kWalls{1223, 1409, 1607, 1801, 2039, 2287, 2579, 2879};
  constexpr std::array<size_t, 2> kCorners{223, 557};
  std::array<std::array<float, 2879>, 8> walls{};
  std::array<std::array<float, 557>, 2> corners{};
  std::array<size_t, 8> at{};
  std::array<size_t, 2> corner{};
  std::array<float, 8> soft{}, keep{};
  for (size_t k = 0; k < 8; ++k) keep[k] = static_cast<float>(std::pow(0.001, static_cast<double>(kWalls[k]) / (seconds * kRate)));

  const size_t early = loops ? std::min(room.size(), static_cast<size_t>(seconds * kRate)) : 0;   // a loop hears its own end first
  float low = 0;
  for (size_t i = 0; i < room.size() + early; ++i) {
    const size_t now = (i + room.size() - early) % room.size();
    low += 0.028f * (room[now] - low);
    float in = room[now] - low;                            // deep tones stay dry, or all would boom
    for (size_t k = 0; k < 2; ++k) {
      float& place = corners[k][corner[k]];
      const float out = place - 0.6f * in;
      place = in + 0.6f * out;
      in = out;
      if (++corner[k] == kCorners[k]) corner[k] = 0;
    }
    float sum = 0, l = 0, r = 0;
    for (size_t k = 0; k < 8; ++k) {
      soft[k] += 0.45f * (walls[k][at[k]] - soft[k]);
      sum += soft[k];
      (k % 2 ? l : r) += k % 4 < 2 ? soft[k] : -soft[k];
    }
    for (size_t k = 0; k < 8; ++k) {
      walls[k][at[k]] = in + keep[k] * (soft[k] - sum / 4);
      if (++at[k] == kWalls[k]) at[k] = 0;
    }
    if (i >= early) {
      left[now] += 0.5f * l;
      right[now] += 0.5f * r;
    }
  }
}

// How loud people find it: ITU-R BS.1770, in steps of 0.1 s.
double Mix::loudness() const {
  struct Filter {
    double b0, b1, b2, a1, a2, first = 0, second = 0;
    double operator()(double in) {
      const double out = b0 * in + first;
      first = b1 * in - a1 * out + second;
      second = b2 * in - a2 * out;
      return out;
    }
  };
  const auto filter = [](double hertz, double narrow, double high, double middle, double low) {
    const double turn = std::tan(std::numbers::pi * hertz / kRate), wide = turn / narrow, all = 1 + wide + turn * turn;
    return Filter{(high + middle * wide + low * turn * turn) / all, 2 * (low * turn * turn - high) / all,
                  (high - middle * wide + low * turn * turn) / all, 2 * (turn * turn - 1) / all, (1 - wide + turn * turn) / all};
  };
  constexpr size_t kStep = kRate / 10;
  std::vector<double> steps(left.size() / kStep + 4);
  for (const Sound* side : {&left, &right}) {
    Filter head = filter(1681.97, 0.70718, 1.58486, 1.25872, 1), deep = filter(38.1355, 0.50033, 1, 0, 0);
    for (size_t i = 0; i < side->size(); ++i) {
      const double heard = deep(head((*side)[i]));
      steps[i / kStep] += heard * heard / (4 * kStep);
    }
  }
  const auto level = [](double power) { return 10 * std::log10(power + 1e-12) - 0.691; };
  std::vector<double> blocks;
  for (size_t i = 0; i + 3 < steps.size(); ++i) blocks.push_back(steps[i] + steps[i + 1] + steps[i + 2] + steps[i + 3]);
  if (!loops) return level(std::ranges::max(blocks));
  double least = 1e-7, mean = 0;
  for (int round = 0; round < 2; ++round, least = mean / 10) {   // quiet places don't count
    double sum = 0, count = 0;
    for (const double block : blocks)
      if (block > least) {
        sum += block;
        ++count;
      }
    mean = sum / std::max(1.0, count);
  }
  return level(mean);
}

void Mix::level(double wanted) {
  const auto gain = static_cast<float>(std::pow(10, (wanted - loudness()) / 20));
  constexpr float kFree = 0.5f, kMost = 0.8f;              // a peak above bends instead of breaking
  for (Sound* side : {&left, &right})
    for (float& sample : *side) {
      sample *= gain;
      const float high = std::abs(sample) - kFree;
      if (high > 0) sample = std::copysign(kFree + (kMost - kFree) * std::tanh(high / (kMost - kFree)), sample);
    }
}
