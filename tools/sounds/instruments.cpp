#include "tools/sounds/instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <utility>

namespace {
constexpr double kTurn = 2 * std::numbers::pi;

class Noise {                                              // the same for every build
 public:
  explicit Noise(double seed) : state(static_cast<uint32_t>(seed * 977) | 1) {}
  double next() {
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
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

class Body {                                               // wood, skin or air that answers at one height
 public:
  Body(double hertz, double narrow, double loud) {
    const double turn = kTurn * std::min(hertz, kRate * 0.45) / kRate, wide = std::sin(turn) / (2 * narrow);
    gain = loud * wide / (1 + wide);
    back = 2 * std::cos(turn) / (1 + wide);
    again = (1 - wide) / (1 + wide);
  }
  double operator()(double in) {
    const double out = gain * in + first;
    first = second + back * out;
    second = -gain * in - again * out;
    return out;
  }

 private:
  double gain, back, again, first = 0, second = 0;
};

template <class Wave>
Sound render(double seconds, Wave wave) {                  // wave(time), faded out at its very end
  Sound sound(static_cast<size_t>(seconds * kRate));
  for (size_t i = 0; i < sound.size(); ++i)
    sound[i] = static_cast<float>(wave(static_cast<double>(i) / kRate) * std::min(1.0, static_cast<double>(sound.size() - i) / (0.03 * kRate)));
  return sound;
}

double late(double t, double start, double rise) {         // 0, and from the start softly to 1
  const double part = std::clamp((t - start) / rise, 0.0, 1.0);
  return part * part * (3 - 2 * part);
}

// ---- Plucked strings: a wave runs round a line as long as itself, and loses its edge with every round.

struct Pluck {
  double place;                                            // along the string; near its end it sounds thin
  double edge;                                             // hertz up to which a hard stroke is bright
  double ring, bright;                                     // seconds that A4 rings, and its highest tones
  double nail, shake, twin;                                // the click; the hand that presses the string later; a second string, out of tune
};

Sound pluck(const Note& note, const Pluck& how) {
  const double wave = kRate / note.hertz, ring = how.ring * std::clamp(std::sqrt(440 / note.hertz), 0.5, 1.7);
  const double loss = std::pow(0.001, 1 / (note.hertz * ring)), high = std::pow(0.001, 1 / (note.hertz * how.bright));
  const double soft = (1 - std::sqrt(std::max(0.0, 1 - 4 * std::min(0.25, (1 - high * high) / (2 * (1 - std::cos(kTurn * 5000 / kRate))))))) / 2;
  const double edge = how.edge * (0.25 + note.force);

  std::array<double, 4096> line{};
  const size_t size = std::min(line.size() - 8, static_cast<size_t>(wave * 2) + 8);   // room to slide from below
  double power = 0;
  for (int k = 1; k * note.hertz < 12000; ++k) {
    const double loud = std::sin(kTurn / 2 * k * how.place) / std::pow(k, 0.6) * std::exp(-k * note.hertz / edge);
    power += loud * loud;
    const double turn = kTurn * k / wave, step = 2 * std::cos(turn), ahead = 0.4 * k * k;   // high tones run ahead on a stiff string
    double before = std::cos(ahead - turn), now = std::cos(ahead);
    for (size_t i = 0; i < size; ++i) {
      line[i] += loud * now;
      now = step * now - std::exchange(before, now);
    }
  }
  for (size_t i = 0; i < size; ++i) line[i] *= 0.3 / std::sqrt(power);

  Noise noise(note.hertz);
  Lowpass dull(3500);
  Body wood(190, 3, 0.5), board(430, 4, 0.35);
  double before = 0;
  size_t at = size, moments = 0, whole = 0;
  double x = 0;
  return render(ring * 1.05, [&](double t) {
    if (moments++ % 16 == 0) {                             // a hand is slower than a wave
      double height = 1 + how.shake * late(t, 0.3, 0.4) * std::sin(kTurn * 5.1 * t);
      if (note.from > 0) height *= 1 + (note.from / note.hertz - 1) * (1 - late(t, 0.05, 0.1));
      const double back = wave / height - soft;            // the softening is a part of the way round
      whole = static_cast<size_t>(back);
      x = back - static_cast<double>(whole);
    }
    const auto ago = [&](size_t steps) { return line[(at - steps) & 4095]; };
    const double now = -x * (x - 1) * (x - 2) / 6 * ago(whole - 1) + (x + 1) * (x - 1) * (x - 2) / 2 * ago(whole) -
                       (x + 1) * x * (x - 2) / 2 * ago(whole + 1) + (x + 1) * x * (x - 1) / 6 * ago(whole + 2);
    const double out = loss * (now * (1 - soft) + before * soft);
    before = now;
    line[at] = out;
    at = (at + 1) & 4095;
    const double hiss = noise.next(), click = how.nail * note.force * std::exp(-t / 0.004) * (hiss - dull(hiss));
    return 1.4 * note.force * (out + wood(out) + board(out) + click) * std::min(1.0, t / 0.0015);
  });
}

Sound strings(const Note& note, const Pluck& how) {
  Sound sound = pluck(note, how);
  if (how.twin <= 0) return sound;
  Note other = note;
  other.hertz *= 1 + how.twin;
  other.from *= 1 + how.twin;
  const Sound second = pluck(other, how);
  for (size_t i = 0; i < std::min(sound.size(), second.size()); ++i) sound[i] = 0.75f * sound[i] + 0.4f * second[i];
  return sound;
}

Sound zither(Phrase phrase) { return strings(phrase[0], {0.13, 4200, 2.6, 0.8, 0.5, 0.0025, 0}); }
Sound lute(Phrase phrase) { return strings(phrase[0], {0.09, 5500, 1.2, 0.45, 0.9, 0.002, 0}); }
Sound dulcimer(Phrase phrase) { return strings(phrase[0], {0.2, 4800, 2.0, 0.7, 0.25, 0, 0.0016}); }
Sound bass(Phrase phrase) { return strings(phrase[0], {0.22, 1500, 2.2, 0.4, 0.2, 0.001, 0}); }

// ---- Blown and bowed ones. Heights glide into each other, long notes swell, and begin to tremble late.

struct Manner {
  double rise, fall;                                       // seconds
  double shake, speed;                                     // how far it trembles, and how fast
  double gap;                                              // how much it gives way between two notes
};
struct Moment {
  double hertz, loud, age;                                 // age: of this note
};

template <class Wave>
Sound sing(Phrase phrase, const Manner& how, Wave wave) {  // wave(moment)
  double whole = how.fall * 5, start = 0, hertz = phrase[0].from > 0 ? phrase[0].from : phrase[0].hertz * 0.985, loud = 0;
  for (const Note& note : phrase) whole += note.seconds;
  size_t at = 0, moments = 0;
  double height = 0, aim = 0, glide = 0, follow = 0;
  return render(whole, [&](double t) {
    if (moments++ % 32 == 0) {                             // a hand is slower than a wave
      while (at + 1 < phrase.size() && t >= start + phrase[at].seconds) start += phrase[at++].seconds;
      const Note& note = phrase[at];
      const double age = t - start, left = note.seconds - age;
      const double shake = how.shake * late(age, 0.22, 0.45) * std::sin(kTurn * (how.speed * t + 0.15 * std::sin(2.1 * t)));
      aim = left < 0 ? 0 : note.force * (0.82 + 0.25 * std::sin(kTurn / 2 * age / note.seconds)) * (1 + 7 * shake);
      if (left < 0.035 && at + 1 < phrase.size()) aim *= 1 - how.gap;
      height = (note.from > 0 && age < 0.07 ? note.from : note.hertz) * (1 + shake);   // a slide first touches where it comes from
      glide = 1 / ((note.from > 0 && age > 0.07 ? 0.028 : 0.012) * kRate);
      follow = 1 / ((aim > loud ? how.rise : left < 0 ? how.fall : how.rise * 0.5) * kRate);
    }
    hertz += (height - hertz) * glide;
    loud += (aim - loud) * follow;
    return wave(Moment{hertz, loud, t - start});
  });
}

template <size_t Count>
double tones(double phase, const std::array<double, Count>& loud) {   // a tone and those over it
  const double step = 2 * std::cos(phase);
  double before = 0, now = std::sin(phase), sum = 0;
  for (const double share : loud) {
    sum += share * now;
    now = step * now - std::exchange(before, now);
  }
  return sum;
}

Sound flute(Phrase phrase) {
  Noise noise(phrase[0].hertz);
  Body breath(phrase[0].hertz * 2, 1.5, 1), lips(5200, 0.8, 1);
  double phase = 0;
  return sing(phrase, {0.035, 0.07, 0.009, 4.9, 0.5}, [&](const Moment& now) {
    phase += kTurn * now.hertz / kRate;
    const double b = now.loud, hiss = noise.next();
    const double puff = now.age < 0.15 ? std::min(1.0, now.age / 0.005) * std::exp(-now.age / 0.028) : 0;   // the air comes before the tone
    const double full = b * std::clamp(620 / now.hertz, 0.35, 1.3);   // high tones are purer
    return 0.5 *
           (b * tones<7>(phase, {1, 0.15 + 0.55 * full + 0.3 * puff, 0.5 * full, 0.28 * full, 0.3 * full * b, 0.18 * full * b, 0.1 * full * b}) +
            (0.16 * b + 0.35 * puff) * breath(hiss) + (0.05 * b + 0.12 * puff) * lips(hiss));
  });
}

Sound horn(Phrase phrase) {
  double phase = 0, other = 1;
  return sing(phrase, {0.045, 0.08, 0.0025, 4.6, 0.35}, [&](const Moment& now) {
    phase += kTurn * now.hertz / kRate;
    other += kTurn * now.hertz * 1.0023 / kRate;
    std::array<double, 10> loud{};                         // it opens as it is blown
    const double open = 0.35 + 0.42 * now.loud;
    double share = 1;
    for (double& tone : loud) {
      tone = share;
      share *= open;
    }
    return 0.33 * now.loud * (tones(phase, loud) + 0.35 * tones(other, loud));
  });
}

class Saw {                                                // a bowed string sticks and slips
 public:
  explicit Saw(double start) : at(start) {}
  double next(double hertz) {
    const double step = hertz / kRate;
    at += step;
    at -= std::floor(at);
    double edge = 0;                                       // a rounded corner, or it would whistle
    if (at < step) {
      const double x = at / step;
      edge = x + x - x * x - 1;
    } else if (at > 1 - step) {
      const double x = (at - 1) / step;
      edge = x * x + x + x + 1;
    }
    return 2 * at - 1 - edge;
  }

 private:
  double at;
};

Sound fiddle(Phrase phrase) {
  Noise noise(phrase[0].hertz);
  Saw bow(0.3);
  Lowpass dull(4000);
  Body skin[] = {{420, 2.5, 0.4}, {880, 3, 0.8}, {1400, 4, 1.1}, {2600, 3, 0.9}, {4600, 2, 0.5}};
  return sing(phrase, {0.05, 0.06, 0.015, 5.6, 0.3}, [&](const Moment& now) {
    const double rub = noise.next() * (0.08 + (now.age < 0.2 ? 0.8 * std::exp(-now.age / 0.035) : 0)), string = bow.next(now.hertz) + rub;
    double sum = 0.3 * dull(string);
    for (Body& part : skin) sum += part(string);
    return 0.6 * now.loud * sum;
  });
}

Sound choir(Phrase phrase) {                               // many bows, each a little out of tune
  const Note& note = phrase[0];
  Saw bows[] = {Saw(0.1), Saw(0.45), Saw(0.8)};
  Lowpass wood(700 + 3600 * note.force), room(1600 + 4500 * note.force);
  const double hard = note.force * (1 + 0.35 / note.seconds);   // a short bow is a quick one
  const double rise = std::min(0.45, 0.02 + note.seconds * 0.22), fall = std::min(0.35, 0.06 + note.seconds * 0.2);
  return render(note.seconds + fall * 5, [&, drift = note.hertz](double t) {
    const double slow = std::sin(1.3 * t + drift), sum = bows[0].next(note.hertz * (1.0035 + 0.0012 * slow)) + bows[1].next(note.hertz) +
                                                         bows[2].next(note.hertz * (0.9962 - 0.001 * slow));
    return 0.06 * hard * late(t, 0, rise) * (t < note.seconds ? 1 : std::exp((note.seconds - t) / fall)) * room(wood(sum));
  });
}

// ---- Struck ones

struct Partial {
  double ratio, loud, ring;
};
struct Blow {
  double rise = 0.001;
  double bend = 0, settle = 0.1;                           // how far off it begins, and the seconds until it is at its height
  double bloom = 0;                                        // seconds until the high ones have woken up
};
Sound struck(const Note& note, std::initializer_list<Partial> partials, const Blow& how = {}) {
  double longest = 0;
  for (const Partial& partial : partials) longest = std::max(longest, partial.ring);
  Sound sum(static_cast<size_t>(longest * 1.05 * kRate));
  for (const auto& [ratio, loud, ring] : partials) {
    if (ratio * note.hertz > kRate * 0.45) continue;
    const double turn = kTurn * note.hertz * ratio / kRate, twice = 2 * std::cos(turn);
    const double fade = std::exp(-6.9 / (ring * kRate)), settle = std::exp(-1 / (how.settle * kRate)), wake = how.bloom * (1 - 1 / ratio) * kRate;
    double left = loud * std::pow(note.force / 0.7, std::min(2.5, 1 + 0.25 * (ratio - 1)));   // a hard blow is brighter
    double phase = ratio, off = how.bend, tone = std::sin(phase), before = std::sin(phase - turn);
    for (size_t i = 0; i < std::min(sum.size(), static_cast<size_t>(ring * 1.05 * kRate)); ++i) {
      const auto now = static_cast<double>(i);
      if (std::abs(off) > 1e-5) {
        phase += turn * (1 + off);
        off *= settle;
        tone = std::sin(phase);
        before = std::sin(phase - turn);
      } else {                                             // at rest the next value follows from the two before
        tone = twice * tone - std::exchange(before, tone);
      }
      sum[i] += static_cast<float>(left * tone * (now < wake ? now / wake : 1));
      left *= fade;
    }
  }
  return render(longest * 1.04, [&](double t) { return sum[static_cast<size_t>(t * kRate + 0.5)] * std::min(1.0, t / how.rise); });
}

// clang-format off
Sound bell(Phrase phrase) {
  return struck(phrase[0], {{1, 0.36, 2.2}, {1.003, 0.14, 1.8}, {2.01, 0.26, 1.5}, {2.76, 0.2, 1.1}, {4.1, 0.12, 0.7}, {5.4, 0.08, 0.45},
                            {6.7, 0.04, 0.3}});
}
Sound gong(Phrase phrase) {
  return struck(phrase[0], {{1, 0.5, 4.2}, {1.008, 0.3, 3.8}, {1.48, 0.25, 3.2}, {2.05, 0.22, 2.8}, {2.09, 0.14, 2.6}, {2.74, 0.17, 2.2},
                            {3.37, 0.12, 1.9}, {3.76, 0.11, 1.7}, {4.61, 0.08, 1.4}, {5.13, 0.07, 1.2}, {6.28, 0.05, 1.0}, {7.9, 0.04, 0.9}, {10.3, 0.035, 0.75},
                            {13.1, 0.03, 0.6}, {17.4, 0.024, 0.5}, {22.7, 0.018, 0.4}}, {0.008, 0.012, 0.25, 0.22});
}
Sound small_gong(Phrase phrase) {                          // its tone rises after the stroke
  return struck(phrase[0], {{1, 0.5, 1.1}, {1.012, 0.2, 0.9}, {1.83, 0.24, 0.7}, {2.42, 0.2, 0.55}, {3.55, 0.12, 0.4}, {4.8, 0.08, 0.25}},
                {0.0015, -0.09, 0.07});
}
Sound iron(Phrase phrase) {
  return struck(phrase[0], {{1, 0.32, 0.65}, {1.007, 0.18, 0.6}, {1.47, 0.3, 0.55}, {2.09, 0.28, 0.48}, {2.56, 0.24, 0.42}, {3.39, 0.2, 0.36},
                            {4.08, 0.16, 0.3}, {5.2, 0.1, 0.2}});
}
Sound coin(Phrase phrase) { return struck(phrase[0], {{1, 0.4, 0.3}, {1.006, 0.25, 0.26}, {1.72, 0.3, 0.2}, {2.33, 0.16, 0.14}, {0.5, 0.1, 0.05}}); }
Sound wood(Phrase phrase) {                                // hollow and soft
  return struck(phrase[0], {{1, 0.8, 0.13}, {1.51, 0.2, 0.07}, {2.6, 0.2, 0.045}, {4.9, 0.05, 0.02}}, {0.0018, 0.06, 0.01});
}

Sound drum(Phrase phrase) {                                // the skin is tighter in the moment of the stroke; small ones ring shortly
  const Note& note = phrase[0];
  const double ring = std::clamp(75 / note.hertz, 0.16, 0.9);
  Sound skin = struck(note, {{1, 0.5, ring}, {1.59, 0.55, ring * 0.9}, {2.14, 0.5, ring * 0.8}, {2.65, 0.42, ring * 0.7}, {3.16, 0.36, ring * 0.6},
                             {4.15, 0.3, ring * 0.5}, {5.3, 0.22, ring * 0.4}, {6.8, 0.14, ring * 0.3}}, {0.0015, 0.3 * note.force, 0.03});
  // clang-format on
  Noise noise(note.hertz);
  Lowpass stick(1200 + 3000 * note.force);
  Body shell(320 + note.hertz, 1.6, 1), rim(1150, 2, 0.5);
  for (size_t i = 0; i < skin.size(); ++i) {
    const double t = static_cast<double>(i) / kRate, hit = stick(noise.next()) * std::exp(-t / 0.016) * std::min(1.0, t / 0.001);
    const double all = skin[i] + note.force * (0.5 * hit + 2.4 * shell(hit) + rim(hit));
    skin[i] = static_cast<float>(2.5 * std::tanh(0.45 * all));   // pressed, so that small loudspeakers have something of it
  }
  return skin;
}

Sound cymbal(Phrase phrase) {
  const Note& note = phrase[0];
  Noise noise(note.hertz);
  Body high(note.hertz * 2.3, 0.8, 1), low(note.hertz, 2, 0.7);
  Sound sound = struck(note, {{1, 0.2, 0.7}, {1.34, 0.2, 0.6}, {1.71, 0.18, 0.6}, {2.13, 0.16, 0.5}, {2.77, 0.14, 0.45}, {3.31, 0.12, 0.4}});
  for (size_t i = 0; i < sound.size(); ++i) {
    const double t = static_cast<double>(i) / kRate, hiss = noise.next();
    sound[i] += static_cast<float>(note.force * (high(hiss) + low(hiss)) * (1.4 * std::exp(-t / 0.03) + 0.9 * std::exp(-t / 0.16)) *
                                   std::min(1.0, t / 0.002));
  }
  return sound;
}

Sound air(Phrase phrase) {                                 // paper, cloth, water, an arrow: noise around a height, which may slide
  const Note& note = phrase[0];
  Noise noise(note.hertz);
  double low = 0, band = 0;
  const double from = note.from > 0 ? note.from : note.hertz;
  return render(note.seconds, [&](double t) {
    const double part = t / note.seconds, hertz = from * std::pow(note.hertz / from, part);
    const double tune = 2 * std::sin(std::numbers::pi * std::min(hertz, kRate / 7.0) / kRate);
    low += tune * band;
    band += tune * (noise.next() - low - 0.5 * band);
    return 1.1 * note.force * band * std::pow(std::sin(std::numbers::pi * std::pow(part, 0.7)), 2);
  });
}
}  // namespace

Instrument instrument(std::string_view name) {
  // clang-format off
  static const std::map<std::string_view, Instrument> all{
      {"zither", {zither}}, {"lute", {lute}}, {"dulcimer", {dulcimer}}, {"bass", {bass}}, {"strings", {choir}},
      {"flute", {flute, true}}, {"fiddle", {fiddle, true}}, {"horn", {horn, true}},
      {"bell", {bell}}, {"gong", {gong}}, {"small_gong", {small_gong}}, {"iron", {iron}}, {"coin", {coin}}, {"wood", {wood}},
      {"drum", {drum}}, {"cymbal", {cymbal}}, {"air", {air}}};
  // clang-format on
  const auto found = all.find(name);
  return found == all.end() ? Instrument{} : found->second;
}
