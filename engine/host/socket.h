#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/basics.h"

// Why an open connection ended.
enum class SocketError { Receive = 0, Closed = 1, Unpack = 2, Length = 3 };

// What a socket tells its owner, from inside Sockets::update() only. Nothing comes after the socket has gone, also when it goes in a call.
struct SocketCalls {
  Fn opened{};                                             // then frames may be sent
  std::function<void(int code, const std::string& why)> failed{};   // in place of opened: nobody answered
  std::function<void(std::string frame)> received{};
  std::function<void(SocketError, const std::string& why)> lost{};   // it closed by itself
};

// A connection that carries whole frames, sealed on the way. Client and server run the same code.
class Socket {
 public:
  Socket(const std::string& host, const std::string& port, SocketCalls);
  ~Socket();                                               // closes it
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  bool send(std::string_view frame);                       // false: it is not open, or the frame is too long for any
  void setKey(std::string_view key);                       // one that both sides know: from now on it seals the frames too

  int64_t received() const, sent() const;                  // in bytes
  size_t frameOnWire() const;                              // those of the frame that is being told
  std::string name() const, peer() const;                  // host:port of either end

 private:
  friend class Listener;
  class Line;
  explicit Socket(std::shared_ptr<Line>);
  std::shared_ptr<Line> line;
};

// Takes the connections that clients open. The host "here" is this process: no network, no delay.
class Listener {
 public:
  using Accept = std::function<SocketCalls(std::unique_ptr<Socket>)>;
  Listener(const std::string& host, const std::string& port, Accept);
  ~Listener();
  std::string port() const;                                // a free one, when "0" was asked for

 private:
  friend class Socket;
  class Door;
  std::shared_ptr<Door> door;
};

namespace Sockets {
void update();                                             // for Director::onUpdate: all that has happened since
void wait(double seconds);                                 // the same for a program without a loop, but first until something happens
}  // namespace Sockets
