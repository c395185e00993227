// Makes the sounds of res/sounds/sounds.json: maker SOUNDS.json FOLDER
// A sound is a few voices; a voice is an instrument and a row of steps. Each step is a note ("D4"), several ("D4+A4"),
// a held one ("-") or a rest ("."); "|" only helps the eye. A loop's end rings on into its beginning.
#include <fmt/format.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <string>

#include "engine/json.h"
#include "tools/sounds/instruments.h"

namespace {
struct Mix {
  Sound left{}, right{};
  bool loops;
  void add(const Sound& note, size_t start, double loud, double side) {   // side: -1 left, 1 right
    for (size_t i = 0; i < note.size(); ++i) {
      size_t at = start + i;
      if (loops)
        at %= left.size();
      else if (at >= left.size())
        left.resize(at + 1), right.resize(at + 1);
      left[at] += static_cast<float>(note[i] * loud * (1 - side * 0.6));
      right[at] += static_cast<float>(note[i] * loud * (1 + side * 0.6));
    }
  }
};

double hertz(std::string_view note) {                      // "F#4"
  static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // from A
  const bool sharp = note.size() == 3 && note[1] == '#';
  if (note.size() != (sharp ? 3u : 2u) || note[0] < 'A' || note[0] > 'G' || note.back() < '0' || note.back() > '9')
    throw std::runtime_error(fmt::format("\"{}\" is no note", note));
  const int key = kSteps[note[0] - 'A'] + sharp + 12 * (note.back() - '4');
  return 440 * std::exp2((key - 9) / 12.0);
}

// Early echoes and a soft tail, a little different on each side.
void room(Sound& side, double amount, bool loops, int shift) {
  if (amount <= 0) return;
  const Sound dry = side;
  for (const int milliseconds : {29, 37, 43, 53}) {
    const auto delay = static_cast<size_t>((milliseconds + shift) * kRate / 1000);
    Sound line(delay);
    double soft = 0;
    const size_t rounds = loops ? 2 : 1;                   // a loop hears its own end first
    for (size_t i = 0; i < dry.size() * rounds; ++i) {
      float& place = line[i % delay];
      const float out = place;
      soft += 0.35 * (out - soft);
      place = static_cast<float>(dry[i % dry.size()] + soft * 0.72);
      if (i + dry.size() >= dry.size() * rounds) side[i % dry.size()] += static_cast<float>(out * amount);
    }
  }
}

Mix render(const Json& data) {
  const double step = data["step"].real();
  Mix mix{.loops = data["loop"].flag()};
  const Json voices = data["voices"];
  if (mix.loops) {
    size_t steps = 0;
    std::istringstream first(voices.el(1)["notes"].text());
    for (std::string token; first >> token;) steps += token != "|";
    mix.left.resize(static_cast<size_t>(static_cast<double>(steps) * step * kRate)), mix.right = mix.left;
    if (steps == 0) throw std::runtime_error("a loop without steps");
  }
  for (const Json& voice : voices) {
    const Instrument play = instrument(voice["play"].text());
    if (!play) throw std::runtime_error(fmt::format("there is no instrument \"{}\"", voice["play"].text()));
    const double loud = voice["loud"] ? voice["loud"].real() : 1, side = voice["side"].real();
    std::istringstream text(voice["notes"].text());
    std::vector<std::string> steps;
    for (std::string token; text >> token;)
      if (token != "|") steps.push_back(token);
    for (size_t i = 0; i < steps.size(); ++i) {
      if (steps[i] == "." || steps[i] == "-") continue;
      size_t end = i + 1;
      while (end < steps.size() && steps[end] == "-") ++end;
      std::istringstream chord(steps[i]);
      for (std::string note; std::getline(chord, note, '+');)
        mix.add(play({hertz(note), static_cast<double>(end - i) * step}), static_cast<size_t>(static_cast<double>(i) * step * kRate), loud, side);
    }
  }
  if (!mix.loops) mix.left.resize(mix.left.size() + static_cast<size_t>(data["room"].real() * kRate)), mix.right.resize(mix.left.size());
  room(mix.left, data["room"].real() * 0.25, mix.loops, 0);
  room(mix.right, data["room"].real() * 0.25, mix.loops, 2);
  return mix;
}

void write(const std::string& path, Mix mix, double loudest) {
  float peak = 1e-6f;
  for (const Sound* side : {&mix.left, &mix.right})
    for (const float sample : *side) peak = std::max(peak, std::abs(sample));
  const auto heard = [&](size_t i) { return std::max(std::abs(mix.left[i]), std::abs(mix.right[i])) > peak / 400; };
  while (!mix.loops && !mix.left.empty() && !heard(mix.left.size() - 1)) mix.left.pop_back(), mix.right.pop_back();
  std::string bytes;
  const auto number = [&](uint32_t value, int size) {
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i & 0xff);
  };
  const auto length = static_cast<uint32_t>(mix.left.size() * 4);
  bytes += "RIFF", number(36 + length, 4), bytes += "WAVEfmt ", number(16, 4), number(1, 2), number(2, 2);
  number(kRate, 4), number(kRate * 4, 4), number(4, 2), number(16, 2), bytes += "data", number(length, 4);
  const size_t fade = mix.loops ? 0 : kRate / 50;
  for (size_t i = 0; i < mix.left.size(); ++i) {
    const double out = i + fade < mix.left.size() ? 1 : static_cast<double>(mix.left.size() - i) / static_cast<double>(fade);
    for (const Sound* side : {&mix.left, &mix.right}) number(static_cast<uint32_t>(std::lround((*side)[i] / peak * loudest * out * 32000)), 2);
  }
  std::ofstream file(path, std::ios::binary);
  if (!file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush()) throw std::runtime_error("can't write " + path);
}
}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("maker SOUNDS.json FOLDER");
  std::ifstream file(arguments[1]);
  Json::Error error;
  const Json sounds = Json::parse(std::string(std::istreambuf_iterator<char>(file), {}), &error);
  if (error || !sounds) throw std::runtime_error(fmt::format("{}:{}: {}", arguments[1], error.line, error ? error.message : "no sounds"));
  std::filesystem::create_directories(arguments[2]);
  for (const std::string& name : sounds.fields()) {
    try {
      const Json sound = sounds[name];
      write(fmt::format("{}/{}.wav", arguments[2], name), render(sound), sound["loud"] ? sound["loud"].real() : 0.7);
    } catch (const std::exception& problem) {
      throw std::runtime_error(fmt::format("{}: {}: {}", arguments[1], name, problem.what()));
    }
  }
  return 0;
} catch (const std::exception& problem) {
  fmt::print(stderr, "{}\n", problem.what());
  return 1;
}
