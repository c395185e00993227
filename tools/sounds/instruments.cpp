#include "tools/sounds/instruments.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>

namespace {
constexpr double kTurn = 2 * std::numbers::pi;

class Noise {                                              // the same for every build
 public:
  explicit Noise(double seed) : state(static_cast<uint32_t>(seed * 977) | 1) {}
  double next() {
    state ^= state << 13, state ^= state >> 17, state ^= state << 5;
    return state / 2147483648.0 - 1;
  }

 private:
  uint32_t state;
};

struct Lowpass {
  explicit Lowpass(double hertz) : take(1 - std::exp(-kTurn * hertz / kRate)) {}
  double operator()(double in) { return held += take * (in - held); }
  double take, held = 0;
};

template <class Wave>
Sound render(double seconds, Wave wave) {                  // wave(time), faded out at its very end
  Sound sound(static_cast<size_t>(seconds * kRate));
  for (size_t i = 0; i < sound.size(); ++i)
    sound[i] = static_cast<float>(wave(static_cast<double>(i) / kRate) * std::min(1.0, static_cast<double>(sound.size() - i) / (0.01 * kRate)));
  return sound;
}

double swell(double t, double seconds, double rise, double fall) {   // up, held, and down after it was let go
  return std::min(1.0, t / rise) * (t < seconds ? 1 : std::exp(-(t - seconds) / fall));
}

// A plucked string: a burst of noise runs round a line as long as the wave, and loses its edge with every round.
Sound string(Note note) {
  const double wave = kRate / note.hertz, ring = std::clamp(520 / note.hertz, 0.9, 3.5);
  const double loss = std::pow(0.001, 1 / (note.hertz * ring)), soft = 0.45;
  std::vector<double> line(static_cast<size_t>(wave) + 2);
  Noise noise(note.hertz);
  Lowpass finger(400 + note.hertz * 2.5), again(1200 + note.hertz * 4);
  const double share = 1 / static_cast<double>(line.size());
  double mean = 0, power = 0;
  for (double& place : line) place = again(finger(noise.next())), mean += place * share;
  for (double& place : line) place -= mean, power += place * place * share;
  for (double& place : line) place *= 0.35 / std::sqrt(power);
  const double back = wave - soft;                         // the softening is a part of the way round
  const auto whole = static_cast<size_t>(back);
  const double part = back - static_cast<double>(whole);
  size_t at = 0;
  double before = 0;
  const auto ago = [&](size_t steps) { return line[(at + 2 * line.size() - steps) % line.size()]; };
  return render(ring * 1.1, [&](double t) {
    const double now = ago(whole) * (1 - part) + ago(whole + 1) * part;
    const double out = loss * (now * (1 - soft) + before * soft);
    before = now;
    line[at] = out;
    at = (at + 1) % line.size();
    return out * std::min(1.0, t / 0.004);
  });
}

Sound flute(Note note) {
  Noise noise(note.hertz);
  Lowpass breath(note.hertz * 2);
  double phase = 0;
  return render(note.seconds + 0.5, [&](double t) {
    const double shake = 1 + 0.005 * std::min(1.0, t / 0.6) * std::sin(kTurn * 4.8 * t);
    phase += kTurn * note.hertz * shake / kRate;
    const double tone = std::sin(phase) + 0.22 * std::sin(2 * phase) + 0.09 * std::sin(3 * phase);
    return 0.6 * swell(t, note.seconds, 0.09, 0.1) * (tone + 0.12 * breath(noise.next()));
  });
}

Sound horn(Note note) {
  return render(note.seconds + 0.4, [&](double t) {
    const double bright = 0.35 + 0.4 * std::min(1.0, t / 0.15);   // it opens as it is blown
    double tone = 0, loud = 1;
    for (int k = 1; k <= 9; ++k, loud *= bright) tone += loud * std::sin(kTurn * note.hertz * k * t);
    return 0.4 * swell(t, note.seconds, 0.05, 0.08) * tone;
  });
}

struct Partial {
  double ratio, loud, ring;
};
Sound struck(Note note, std::initializer_list<Partial> partials, double rise = 0.002) {
  double longest = 0;
  for (const Partial& partial : partials) longest = std::max(longest, partial.ring);
  return render(longest * 1.1, [&](double t) {
    double sum = 0;
    for (const auto& [ratio, loud, ring] : partials)
      if (ratio * note.hertz < kRate * 0.45) sum += loud * std::sin(kTurn * note.hertz * ratio * t) * std::exp(-6.9 * t / ring);
    return sum * std::min(1.0, t / rise);
  });
}

Sound bell(Note note) { return struck(note, {{1, 0.6, 1.6}, {2.01, 0.25, 1.0}, {2.76, 0.18, 0.7}, {5.4, 0.08, 0.3}}); }
Sound gong(Note note) {
  return struck(note, {{1, 0.5, 3.6}, {1.01, 0.3, 3.2}, {1.48, 0.25, 2.6}, {2.05, 0.2, 2.2}, {2.74, 0.16, 1.6}, {3.76, 0.1, 1.1}, {5.1, 0.06, 0.7}},
                0.02);
}
Sound wood(Note note) { return struck(note, {{1, 0.8, 0.11}, {2.6, 0.3, 0.05}, {4.9, 0.1, 0.03}}, 0.001); }
Sound iron(Note note) { return struck(note, {{1, 0.4, 0.45}, {1.52, 0.3, 0.4}, {2.31, 0.25, 0.3}, {3.42, 0.2, 0.25}, {4.63, 0.12, 0.15}}, 0.001); }

Sound drum(Note note) {                                    // the skin is tighter in the moment of the stroke
  Noise noise(note.hertz);
  Lowpass stick(1400);
  double phase = 0;
  return render(0.7, [&](double t) {
    phase += kTurn * note.hertz * (1 + 0.9 * std::exp(-t / 0.025)) / kRate;
    return (0.9 * std::sin(phase) * std::exp(-t / 0.13) + 0.5 * stick(noise.next()) * std::exp(-t / 0.018)) * std::min(1.0, t / 0.002);
  });
}

Sound air(Note note) {                                     // paper, cloth, water, an arrow: noise around a height
  Noise noise(note.hertz);
  double low = 0, band = 0;
  const double tune = 2 * std::sin(std::numbers::pi * std::min(note.hertz, kRate / 7.0) / kRate);
  return render(note.seconds, [&](double t) {
    low += tune * band;
    band += tune * (noise.next() - low - 0.5 * band);
    return 0.8 * band * std::pow(std::sin(std::numbers::pi * t / note.seconds), 2);
  });
}
}  // namespace

Instrument instrument(std::string_view name) {
  static const std::map<std::string_view, Instrument> all{{"string", string}, {"flute", flute}, {"horn", horn}, {"bell", bell}, {"gong", gong},
                                                          {"wood", wood},     {"iron", iron},   {"drum", drum}, {"air", air}};
  const auto found = all.find(name);
  return found == all.end() ? nullptr : found->second;
}
