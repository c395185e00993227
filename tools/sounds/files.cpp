#include "tools/sounds/files.h"

#include <fmt/format.h>
#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <stdexcept>

namespace {
void write(const std::string& path, const std::string& bytes) {
  std::ofstream file(path, std::ios::binary);
  if (!file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush()) throw std::runtime_error("can't write " + path);
}
}  // namespace

void writeWav(const std::string& path, const Mix& mix) {
  const auto heard = [&](size_t i) { return std::max(std::abs(mix.left[i]), std::abs(mix.right[i])) > 0.001f; };
  size_t size = mix.left.size();
  while (size > 0 && !heard(size - 1)) --size;
  std::string bytes;
  const auto number = [&](uint32_t value, int count) {
    for (int i = 0; i < count; ++i) bytes += static_cast<char>(value >> 8 * i & 0xff);
  };
  const auto length = static_cast<uint32_t>(size * 4);
  bytes += "RIFF";
  number(36 + length, 4);
  bytes += "WAVEfmt ";
  number(16, 4);
  number(1, 2);
  number(2, 2);
  number(kRate, 4);
  number(kRate * 4, 4);
  number(4, 2);
  number(16, 2);
  bytes += "data";
  number(length, 4);
  constexpr size_t kFade = kRate / 50;
  for (size_t i = 0; i < size; ++i)
    for (const Sound* side : {&mix.left, &mix.right})
      number(static_cast<uint32_t>(std::lround((*side)[i] * 32767.0f * std::min(1.0f, static_cast<float>(size - i) / kFade))), 2);
  write(path, bytes);
}

// The file is a little longer than the loop: the player leaps back from behind its end to the same place behind its start, so that no seam is packed.
void writeOgg(const std::string& path, const Mix& mix) {
  constexpr size_t kLead = kRate / 4;
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, 2, kRate, 0.3f) != 0) throw std::runtime_error("the music can't be packed");
  vorbis_comment words;
  vorbis_comment_init(&words);
  vorbis_comment_add_tag(&words, "LOOPSTART", std::to_string(kLead).c_str());
  vorbis_comment_add_tag(&words, "LOOPLENGTH", std::to_string(mix.left.size()).c_str());
  vorbis_dsp_state state;
  vorbis_block block;
  vorbis_analysis_init(&state, &info);
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);

  std::string bytes;
  ogg_packet packet, comment, books;
  ogg_page page;
  const auto take = [&] {
    bytes.append(reinterpret_cast<char*>(page.header), page.header_len).append(reinterpret_cast<char*>(page.body), page.body_len);
  };
  vorbis_analysis_headerout(&state, &words, &packet, &comment, &books);
  for (ogg_packet* header : {&packet, &comment, &books}) ogg_stream_packetin(&stream, header);
  while (ogg_stream_flush(&stream, &page) != 0) take();

  const size_t size = mix.left.size() + kLead * 2;
  for (size_t start = 0; start <= size; start += 4096) {
    const size_t count = std::min<size_t>(4096, size - start);
    float** places = vorbis_analysis_buffer(&state, 4096);
    for (size_t i = 0; i < count; ++i) {
      const size_t at = (start + i) % mix.left.size();
      const float rise = std::min(1.0f, static_cast<float>(start + i) / (kRate / 50));
      places[0][i] = mix.left[at] * rise;
      places[1][i] = mix.right[at] * rise;
    }
    vorbis_analysis_wrote(&state, static_cast<int>(count));   // 0 ends it
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      while (vorbis_bitrate_flushpacket(&state, &packet) != 0) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page) != 0) take();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page) != 0) take();
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&words);
  vorbis_info_clear(&info);
  write(path, bytes);
}
