#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// What a frame is about. Client and server both use them; the server's answer to 100 is 1100.
namespace ProtocolSend {
enum Id : int { HEART_BEAT = 1, HEART_BEAT_RES = 2, LOGIN = 10, CHAT = 17, GAME = 100, GAME2 = 101 };
}
namespace ProtocolReceive {
enum Id : int {
  ERROR = 1000,
  HEART_BEAT = 1001,
  LOGIN = 1010,
  CHAT = 1021,
  GAME = 1100,
  PUSH_ERROR = 2000,
  PUSH_HEART_BEAT = 2001,
  PUSH_INFO = 2010,
  PUSH_USER = 2011,
  PUSH_SYS = 2012
};
}

// The bytes of a frame, written at the end and read from the front. Reading past the end gives 0 and empty texts.
class ByteArray2 {
 public:
  ByteArray2() = default;
  explicit ByteArray2(std::string bytes) : all(std::move(bytes)) {}
  ByteArray2& writeInt(int32_t);
  ByteArray2& writeStringUShort(std::string_view);         // up to 65535 bytes: what clients send
  ByteArray2& writeStringUInt(std::string_view);           // what servers send
  int32_t readInt();
  std::string_view readStringUShort();
  std::string_view readStringUInt();
  size_t getAvailable() const { return all.size() - pos; }
  const std::string& getBuf() const { return all; }

 private:
  std::string_view take(size_t size);
  std::string all;
  size_t pos = 0;
};

std::string createDataBuf(int index, int opcode, const Json& values = {});   // numbers and texts; throws for anything else, or too long a text
