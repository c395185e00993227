#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What a frame wears on the wire: its length and, inside a cipher, the frame itself, packed when that helps. Every line agrees on
// a key of its own when it opens. A key that both sides know besides can join it later: the client begins, the server follows.
class Envelope {
 public:
  enum class Side { Client, Server };
  enum class Fault { None, Unpack, Length };               // what came was never sealed by the other side; nothing follows it
  explicit Envelope(Side);

  const std::string& greeting() const { return greeting_; }   // the first bytes that this side sends
  bool open() const { return !secrets.empty(); }           // the other side has greeted; before, nothing can be sealed
  std::string seal(std::string_view frame);                // "" for one that is too long
  void join(std::string_view key);
  void take(std::string_view bytes);
  std::optional<std::string> next();                       // the next whole frame of what has been taken
  size_t sealed() const { return sealed_; }                // bytes that it took on the wire
  Fault fault() const { return fault_; }

 private:
  using Key = std::array<unsigned char, 32>;
  struct Secret {
    uint32_t name = 0;
    Key sending{}, receiving{};
  };
  void greet();
  std::optional<std::string> unseal(std::string_view sealed);
  void fail(Fault);

  Side side;
  Fault fault_ = Fault::None;
  Key own{};
  std::string greeting_, taken;
  size_t read = 0, sealed_ = 0;                            // read: how much of what was taken is done
  std::vector<Secret> secrets;                             // the key of the line, then what joined it
  size_t current = 0;                                      // the one to seal with
  uint64_t sent = 0, received = 0;                         // no frame can be left out, repeated or moved
};
