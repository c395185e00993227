#include "engine/host/socket.h"

#include <asio.hpp>
#include <deque>

#include "engine/host/envelope.h"
#include "engine/log.h"
#include "engine/time.h"

namespace {

using asio::ip::tcp;
using Wire = asio::generic::stream_protocol::socket;       // of a network, or between two places in this process
constexpr auto kPatience = std::chrono::seconds(10);       // for the other side to answer
constexpr auto kPause = std::chrono::milliseconds(200);
constexpr size_t kMostUnsent = 32 << 20;                   // bytes; whoever leaves more unread would fill the memory of this side

asio::io_context& io() {                                   // never destroyed: looking up a name may still be under way at the end
  static auto* const context = new asio::io_context;
  return *context;
}

std::string text(const tcp::endpoint& end) { return fmt::format("{}:{}", end.address().to_string(), end.port()); }

}  // namespace

class Socket::Line : public std::enable_shared_from_this<Line> {
 public:
  explicit Line(Envelope::Side side) : envelope(side) {}
  SocketCalls calls;
  std::string name, peer;
  int64_t received = 0, sent = 0;

  void connect(const std::string& host, const std::string& port) {
    patience.expires_after(kPatience);
    patience.async_wait([self = shared_from_this()](std::error_code stopped) {
      if (!stopped) self->end(SocketError::Receive, make_error_code(std::errc::timed_out));
    });
    finder.async_resolve(host, port, [self = shared_from_this()](std::error_code wrong, const tcp::resolver::results_type& places) {
      if (self->over) return;
      if (wrong) return self->end(SocketError::Receive, wrong);
      auto way = std::make_shared<tcp::socket>(io());
      self->drop = [way] { way->close(); };
      asio::async_connect(*way, places, [self, way](std::error_code refused, const tcp::endpoint&) {
        if (self->over) return;
        if (refused)
          self->end(SocketError::Receive, refused);
        else
          self->start(std::move(*way));
      });
    });
  }

  void join(const std::shared_ptr<Listener::Door>&);

  void start(tcp::socket way) {
    std::error_code ignored;
    way.set_option(tcp::no_delay(true), ignored);
    name = text(way.local_endpoint(ignored));
    peer = text(way.remote_endpoint(ignored));
    start(Wire(std::move(way)));
  }
  void start(Wire way) {
    wire = std::move(way);
    write(envelope.greeting());
    read();
  }

  bool send(std::string_view frame) {
    std::string sealed = over ? "" : envelope.seal(frame);
    const bool whole = !sealed.empty();
    if (whole) write(std::move(sealed));
    return whole;
  }
  void setKey(std::string_view key) { envelope.join(key); }
  size_t frameOnWire() const { return envelope.sealed(); }

  void close() {
    over = true;
    patience.cancel();
    finder.cancel();
    if (drop) drop();
    std::error_code ignored;
    wire.close(ignored);
  }

 private:
  void read() {
    wire.async_read_some(asio::buffer(part), [self = shared_from_this()](std::error_code wrong, size_t size) {
      if (self->over) return;
      if (wrong) return self->end(wrong == asio::error::eof ? SocketError::Closed : SocketError::Receive, wrong);
      self->take({self->part.data(), size});
      self->handle();
    });
  }

  void take(std::string_view bytes) {
    received += static_cast<int64_t>(bytes.size());
    envelope.take(bytes);
    if (!opened && envelope.open()) {
      opened = true;
      patience.cancel();
      call(calls.opened);
    }
  }

  void handle() {                                          // a frame at a time: an update may end between them
    if (over) return;
    if (std::optional<std::string> frame = envelope.next()) {
      call(calls.received, std::move(*frame));
      return asio::post(io(), [self = shared_from_this()] { self->handle(); });
    }
    if (envelope.fault() == Envelope::Fault::None) return read();
    end(envelope.fault() == Envelope::Fault::Length ? SocketError::Length : SocketError::Unpack, make_error_code(std::errc::bad_message));
  }

  void write(std::string bytes) {
    if (unsent > kMostUnsent) return;                      // it is about to end
    sent += static_cast<int64_t>(bytes.size());
    unsent += bytes.size();
    waiting.push_back(std::move(bytes));
    if (waiting.size() == 1) writeNext();
    if (unsent > kMostUnsent)
      asio::post(io(), [self = shared_from_this()] {
        if (!self->over) self->end(SocketError::Receive, make_error_code(std::errc::timed_out));
      });
  }
  void writeNext() {
    asio::async_write(wire, asio::buffer(waiting.front()), [self = shared_from_this()](std::error_code wrong, size_t) {
      if (self->over) return;
      if (wrong) return self->end(SocketError::Receive, wrong);
      self->unsent -= self->waiting.front().size();
      self->waiting.pop_front();
      if (!self->waiting.empty()) self->writeNext();
    });
  }

  void end(SocketError error, std::error_code why) {
    close();
    if (!opened && calls.failed)
      call(calls.failed, why.value(), why.message());
    else
      call(calls.lost, error, why.message());
  }
  template <class Call, class... A> void call(const Call& it, A&&... a) {
    if (it) Errors::guarded("socket", [&] { it(std::forward<A>(a)...); }, Errors::Harm::Passing);
  }

  Envelope envelope;
  Wire wire{io()};
  tcp::resolver finder{io()};
  asio::steady_timer patience{io()};
  Fn drop;                                                 // what has not become the wire yet
  std::array<char, 1 << 16> part;
  std::deque<std::string> waiting;                         // to be written; the first one is on its way
  size_t unsent = 0;                                       // bytes of them all
  bool opened = false, over = false;
};

class Listener::Door : public std::enable_shared_from_this<Door> {
 public:
  explicit Door(Accept call) : accept(std::move(call)) {}
  ~Door() {
    std::erase_if(inside(), [](const auto& one) { return one.second.expired(); });
  }

  void open(const std::string& host, const std::string& port) {
    if (host == "here") {
      static int last = 0;
      name = port == "0" ? std::to_string(++last) : port;
      inside()[name] = weak_from_this();
      return;
    }
    const tcp::endpoint place(asio::ip::make_address(host), static_cast<unsigned short>(std::stoi(port)));
    network.open(place.protocol());
    network.set_option(tcp::acceptor::reuse_address(true));
    network.bind(place);
    network.listen();
    name = std::to_string(network.local_endpoint().port());
    wait();
  }
  void close() {
    accept = {};
    std::error_code ignored;
    network.close(ignored);
  }
  const std::string& port() const { return name; }

  template <class Way> void enter(Way way) {
    const auto line = std::make_shared<Socket::Line>(Envelope::Side::Server);
    line->start(std::move(way));                           // first, so that its peer is known
    line->calls = accept(std::unique_ptr<Socket>(new Socket(line)));
  }

  static std::map<std::string, std::weak_ptr<Door>>& inside() {
    static std::map<std::string, std::weak_ptr<Door>> all;
    return all;
  }

 private:
  void wait() {
    network.async_accept([self = shared_from_this()](std::error_code wrong, tcp::socket way) {
      if (!self->accept) return;
      if (!wrong) {
        self->enter(std::move(way));
        return self->wait();
      }
      self->pause.expires_after(kPause);                   // no more can be open, and trying at once would take all the time
      self->pause.async_wait([self](std::error_code) {
        if (self->accept) self->wait();
      });
    });
  }
  Accept accept;
  std::string name;
  tcp::acceptor network{io()};
  asio::steady_timer pause{io()};
};

void Socket::Line::join(const std::shared_ptr<Listener::Door>& door) {
  if (!door) {
    asio::post(io(), [self = shared_from_this()] {
      if (!self->over) self->end(SocketError::Receive, make_error_code(std::errc::connection_refused));
    });
    return;
  }
  asio::local::stream_protocol::socket own(io()), other(io());
  asio::local::connect_pair(own, other);
  door->enter(Wire(std::move(other)));
  start(Wire(std::move(own)));
}

Socket::Socket(const std::string& host, const std::string& port, SocketCalls calls) : line(std::make_shared<Line>(Envelope::Side::Client)) {
  line->calls = std::move(calls);
  if (host == "here")
    line->join(Listener::Door::inside()[port].lock());
  else
    line->connect(host, port);
}
Socket::Socket(std::shared_ptr<Line> accepted) : line(std::move(accepted)) {}
Socket::~Socket() { line->close(); }

bool Socket::send(std::string_view frame) { return line->send(frame); }
void Socket::setKey(std::string_view key) { line->setKey(key); }
int64_t Socket::received() const { return line->received; }
int64_t Socket::sent() const { return line->sent; }
size_t Socket::frameOnWire() const { return line->frameOnWire(); }
std::string Socket::name() const { return line->name; }
std::string Socket::peer() const { return line->peer; }

Listener::Listener(const std::string& host, const std::string& port, Accept accept) : door(std::make_shared<Door>(std::move(accept))) {
  door->open(host, port);
}
Listener::~Listener() { door->close(); }
std::string Listener::port() const { return door->port(); }

void Sockets::update() {
  constexpr int kMost = 10000;                             // two ends in this process could talk for ever,
  constexpr double kLongest = 0.01;                        // and a server could flood: the rest comes with the next update
  const double start = Time::steady();
  io().restart();
  for (int calls = 0; calls < kMost && io().poll_one() && Time::steady() - start < kLongest; ++calls) continue;
}

void Sockets::wait(double seconds) {
  io().restart();
  io().run_one_for(std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000)));
  update();
}
