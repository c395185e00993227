// Makes the sounds of the scores in res/sounds: maker FOLDER SCORES.json...
// A sound is a few voices; a voice is an instrument and a row of steps. Each step is a note, several ("D4+A4"), a held one ("-") or a rest (".");
// "|" only helps the eye. "D4!" is played hard, "D4," softly, "D4*" rolled for as long as it is held, "A4>D5" slides.
// A word without a digit stands for the steps that "parts" gives it.
#include <fmt/format.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <future>
#include <iterator>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <tuple>

#include "engine/json.h"
#include "tools/sounds/files.h"
#include "tools/sounds/instruments.h"
#include "tools/sounds/mix.h"

namespace {
constexpr double kEffects = -15, kMusic = -23;             // LUFS; "level" is added
constexpr double kRoll = 0.078;                            // seconds between the strokes of a roll

using Steps = std::vector<std::string>;
Steps stepsOf(const std::string& notes, const Json& parts) {
  Steps steps;
  std::istringstream text(notes);
  for (std::string token; text >> token;) {
    if (token == "|") continue;
    if (token == "." || token == "-" || token.find_first_of("0123456789") != token.npos) {
      steps.push_back(token);
      continue;
    }
    if (!parts[token]) throw std::runtime_error(fmt::format("\"{}\" is no note, and no part has this name", token));
    for (const std::string& step : stepsOf(parts[token].text(), parts)) steps.push_back(step);
  }
  return steps;
}

double hertz(std::string_view note) {                      // "F#4"
  static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // from A
  const bool sharp = note.size() == 3 && note[1] == '#';
  if (note.size() != (sharp ? 3u : 2u) || note[0] < 'A' || note[0] > 'G' || note.back() < '0' || note.back() > '9')
    throw std::runtime_error(fmt::format("\"{}\" is no note", note));
  const int key = kSteps[note[0] - 'A'] + sharp + 12 * (note.back() - '4');
  return 440 * std::exp2((key - 9) / 12.0);
}

struct Chord {
  std::vector<Note> notes{};
  bool rolled = false;
};
Chord chordOf(std::string step, double seconds) {
  Chord chord;
  double force = 0.7;
  for (; std::string_view("!,*").find(step.back()) != std::string_view::npos; step.pop_back()) {
    if (step.back() == '*') chord.rolled = true;
    if (step.back() == '!') force = 1;
    if (step.back() == ',') force = 0.45;
  }
  std::istringstream text(step);
  for (std::string note; std::getline(text, note, '+');) {
    const size_t slide = note.find('>');
    chord.notes.push_back({hertz(std::string_view(note).substr(slide == note.npos ? 0 : slide + 1)), seconds, force,
                           slide == note.npos ? 0 : hertz(std::string_view(note).substr(0, slide))});
  }
  return chord;
}

class Player {                                             // one voice
 public:
  Player(Mix& all, const Json& voice) : mix(all), with(instrument(voice["play"].text())) {
    if (!with.play) throw std::runtime_error(fmt::format("there is no instrument \"{}\"", voice["play"].text()));
    place.side = voice["side"].real();
    if (voice["far"]) place.far = voice["far"].real();
    if (voice["loud"].kind() == Json::Kind::List)          // a course, spread over the whole sound
      for (const Json& loud : voice["loud"]) course.push_back(loud.real());
    else
      course.push_back(voice["loud"] ? voice["loud"].real() : 1);
  }

  void play(const Steps& steps, double step) {
    std::vector<Note> phrase;
    size_t begun = 0;
    for (size_t i = 0, end = 0; i < steps.size(); i = end) {
      for (end = i + 1; end < steps.size() && steps[end] == "-";) ++end;
      part = static_cast<double>(i) / static_cast<double>(steps.size());
      if (steps[i] == "." || steps[i] == "-") continue;
      const double start = static_cast<double>(i) * step, seconds = static_cast<double>(end - i) * step;
      Chord chord = chordOf(steps[i], seconds);
      const double pulse = !mix.loops || i % 4 == 0 ? 1 : i % 2 == 0 ? 0.9 : 0.8;   // the beat is felt
      if (with.sings && chord.notes.size() == 1) {
        if (phrase.empty()) begun = i;
        chord.notes[0].force *= 0.6 + 0.4 * pulse;
        phrase.push_back(chord.notes[0]);
        if (end < steps.size() && steps[end] != ".") continue;
        sound(phrase, static_cast<double>(begun) * step, place);
        phrase.clear();
      } else if (chord.rolled) {
        roll(chord, start, seconds);
      } else {
        for (size_t k = 0; k < chord.notes.size(); ++k) {  // from the lowest string to the highest, and from one side to the other
          Mix::Place at = place;
          at.loud *= pulse;
          at.side += chord.notes.size() > 1 ? 0.3 * (2.0 * static_cast<double>(k) / static_cast<double>(chord.notes.size() - 1) - 1) : 0;
          sound({&chord.notes[k], 1}, start + 0.014 * static_cast<double>(k), at);
        }
      }
    }
  }

 private:
  void roll(const Chord& chord, double start, double seconds) {
    const double strokes = std::max(1.0, std::round(seconds / kRoll));
    for (double k = 0; k < strokes; ++k)
      for (Note note : chord.notes) {
        note.force *= 0.55 + 0.45 * k / strokes;           // it grows
        note.force = std::round(note.force * 8) / 8;
        Mix::Place at = place;
        at.cut = k + 1 < strokes ? seconds / strokes * 1.6 : 0;
        sound({&note, 1}, start + seconds * k / strokes, at);
      }
  }

  void sound(Phrase phrase, double start, Mix::Place at) { // no two strokes are quite the same
    const double between = part * static_cast<double>(course.size() - 1);
    const size_t before = static_cast<size_t>(between), after = std::min(course.size() - 1, before + 1);
    at.loud *= course[before] + (course[after] - course[before]) * (between - static_cast<double>(before));
    at.loud *= 1 + 0.09 * chance();
    const double early = start <= 0 ? 0 : 0.006 * chance();
    const Note& note = phrase[0];
    const auto first = static_cast<size_t>((start + early) * kRate);
    if (with.sings) return mix.add(with.play(phrase), first, at);
    Sound& known = played[{note.hertz, note.seconds, note.force, note.from}];
    if (known.empty()) known = with.play(phrase);
    mix.add(known, first, at);
  }
  double chance() {                                        // -1 to 1, the same for every build
    state = state * 1664525 + 1013904223;
    return state / 2147483648.0 - 1;
  }

  Mix& mix;
  Instrument with;
  Mix::Place place{};
  std::vector<double> course{};
  double part = 0;                                         // of the whole sound, that has gone
  uint32_t state = 1;
  std::map<std::tuple<double, double, double, double>, Sound> played{};
};

Mix render(const Json& data) {
  const double step = data["step"].real();
  const auto every = [](const Json& voice) { return voice["every"] ? voice["every"].real() : 1; };   // steps of the sound for one of the voice
  size_t loop = 0;
  if (data["loop"].flag()) {
    const Json first = data["voices"].el(1);
    loop = static_cast<size_t>(static_cast<double>(stepsOf(first["notes"].text(), data["parts"]).size()) * every(first) * step * kRate);
    if (loop == 0) throw std::runtime_error("a loop without steps");
  }
  Mix mix(loop);
  for (const Json& voice : data["voices"]) {
    const Steps steps = stepsOf(voice["notes"].text(), data["parts"]);
    const double length = static_cast<double>(steps.size()) * every(voice) * step;
    if (loop > 0 && std::abs(length * kRate - static_cast<double>(loop)) > kRate * 0.01)
      throw std::runtime_error(fmt::format("the {} plays {:.2f} s of {:.2f}", voice["play"].text(), length, static_cast<double>(loop) / kRate));
    Player(mix, voice).play(steps, every(voice) * step);
  }
  mix.echo(data["room"].real());
  mix.level((loop > 0 ? kMusic : kEffects) + data["level"].real());
  return mix;
}

void make(const std::string& file, const std::string& text, const std::string& name, const std::string& folder) try {
  const Mix mix = render(Json::parse(text)[name]);         // values are counted, so that each thread reads its own
  if (mix.loops)
    writeOgg(fmt::format("{}/{}.ogg", folder, name), mix);
  else
    writeWav(fmt::format("{}/{}.wav", folder, name), mix);
} catch (const std::exception& problem) {
  throw std::runtime_error(fmt::format("{}: {}: {}", file, name, problem.what()));
}
}  // namespace

int main(int count, char** arguments) try {
  if (count < 3) throw std::runtime_error("maker FOLDER SCORES.json...");
  std::filesystem::create_directories(arguments[1]);
  std::vector<std::future<void>> made;
  for (const std::string file : std::span(arguments + 2, arguments + count)) {
    std::ifstream stream(file);
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    Json::Error error;
    const Json sounds = Json::parse(text, &error);
    if (error || !sounds) throw std::runtime_error(fmt::format("{}:{}: {}", file, error.line, error ? error.message : "no sounds"));
    for (const std::string& name : sounds.fields()) made.push_back(std::async(std::launch::async, make, file, text, name, std::string(arguments[1])));
  }
  for (std::future<void>& one : made) one.get();
  return 0;
} catch (const std::exception& problem) {
  fmt::print(stderr, "{}\n", problem.what());
  return 1;
}
