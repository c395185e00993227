/*
 * Builds and reads the bytes of a frame. createDataBuf writes the index, the opcode and then the
 * values through the write methods; received frames are read back in the same order, each read
 * moving pos forward. Every read goes through take, which checks the length.
 */
#include "game/net/frame.h"

#include <stdexcept>

#include "engine/data/bytes.h"
#include "engine/log.h"

ByteArray2& ByteArray2::writeInt(int32_t number) {
  addUint32(all, static_cast<uint32_t>(number));
  return *this;
}

// The length goes in front, high byte first: 300 bytes of text start with 1 and 44. A longer text
// would lose the upper bits of its length, hence the throw.
ByteArray2& ByteArray2::writeStringUShort(std::string_view text) {
  if (text.size() > 0xffff) throw std::length_error(fmt::format("a frame can't hold a text of {} bytes", text.size()));
  all += static_cast<char>(text.size() >> 8);
  all += static_cast<char>(text.size());
  all += text;
  return *this;
}

ByteArray2& ByteArray2::writeStringUInt(std::string_view text) {
  addUint32(all, static_cast<uint32_t>(text.size()));
  all += text;
  return *this;
}

// The view points into all, so it must not outlive the frame or a later write. A read that is too
// long moves pos to the end, so later reads find nothing either instead of taking the middle of a
// text for a number.
std::string_view ByteArray2::take(size_t size) {           // all of it or nothing
  if (size > getAvailable()) {
    Log::info("a frame ends before its text of {} bytes", size);
    pos = all.size();
    return {};
  }
  pos += size;
  return std::string_view(all).substr(pos - size, size);
}

int32_t ByteArray2::readInt() {
  const std::string_view bytes = take(4);
  return bytes.empty() ? 0 : static_cast<int32_t>(readUint32(bytes));
}

std::string_view ByteArray2::readStringUShort() {
  const std::string_view size = take(2);
  return size.empty() ? size : take(static_cast<size_t>(static_cast<unsigned char>(size[0]) << 8 | static_cast<unsigned char>(size[1])));
}

std::string_view ByteArray2::readStringUInt() {
  const std::string_view size = take(4);
  return size.empty() ? size : take(readUint32(size));
}

// With a whole number and the text "ab", a frame has 4 + 4 + 4 + 2 + 2 = 16 bytes. Without values
// it has 8, so a finished frame is never empty.
std::string createDataBuf(int index, int opcode, const Json& values) {
  ByteArray2 frame;
  frame.writeInt(index).writeInt(opcode);
  for (const Json& value : values) {
    if (value.kind() == Json::Kind::Whole)
      frame.writeInt(static_cast<int32_t>(value.whole()));
    else if (value.kind() == Json::Kind::Text)
      frame.writeStringUShort(value.text());
    else
      throw std::invalid_argument("socket send data must be number or string, but get kind " + std::to_string(static_cast<int>(value.kind())));
  }
  return frame.getBuf();
}
