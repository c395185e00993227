/*
 * Checks the sealed line between client and server, first in memory and then over local sockets.
 * Two envelopes exchange greetings; after that, what one seals the other takes in pieces of any
 * size and gives back as whole frames, or it keeps a fault. The socket tests let a listener accept
 * a visitor and drive both ends from the test's own thread by calling update again and again. They
 * cover a normal talk, a flood, a peer that never reads and a line cut within a frame.
 */
#include <gtest/gtest.h>

#include <asio.hpp>
#include <random>
#include <thread>

#include "engine/data/bytes.h"
#include "engine/host/envelope.h"
#include "engine/host/socket.h"

namespace {

// Each side has to take the other's greeting before frames can pass between them.
struct Pair {
  Envelope client{Envelope::Side::Client}, server{Envelope::Side::Server};
  Pair() {
    client.take(server.greeting());
    server.take(client.greeting());
  }
};

// The length that stands before a frame, for building frames that no envelope has sealed.
std::string number(uint32_t value) {
  std::string bytes;
  addUint32(bytes, value);
  return bytes;
}

// Gives up after 5000 rounds of at least a millisecond without failing the test, so the caller has
// to check afterwards what it waited for.
template <class Done> void updateUntil(Done done) {
  for (int i = 0; i < 5000 && !done(); ++i) {
    Sockets::update();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace

TEST(Line, FramesArriveWholeHoweverTheyAreCut) {
  Pair line;
  const std::string big(100'000, 'a');
  std::string wire = line.client.seal("one") + line.client.seal("") + line.client.seal(big);
  // The 100,000 equal bytes are packed before they are sent.
  EXPECT_LT(wire.size(), 1000);
  line.client.join("the player's key");
  wire += line.client.seal("joined");
  // The server joins before it has read anything, although three of the frames were sealed before
  // the client joined. All four must open.
  line.server.join("the player's key");
  std::vector<std::string> frames;
  // One byte at a time is the hardest way to cut the frames: next() has nothing to give until the
  // last byte of a frame is there. An empty frame is a frame too and not the same as none.
  for (const char byte : wire) {
    line.server.take({&byte, 1});
    while (const auto frame = line.server.next()) frames.push_back(*frame);
  }
  EXPECT_EQ(frames, (std::vector<std::string>{"one", "", big, "joined"}));
  line.client.take(line.server.seal("back"));
  EXPECT_EQ(line.client.next(), "back");
  // 17 MB are refused with an empty result, though equal bytes would pack into very little.
  EXPECT_EQ(line.client.seal(std::string(17 << 20, 'a')), "");
}

TEST(Line, WhatNobodySealedEndsIt) {
  using Fault = Envelope::Fault;
  // The fixed seed gives the same noise in each run.
  std::mt19937 random(1);
  std::string noise;
  for (int i = 0; i < 5000; ++i) noise += static_cast<char>(random());
  Pair other;
  Pair one;
  const std::string sealed = one.client.seal("frame");
  std::string bent = sealed;
  // A single turned bit must be enough for the frame to be refused.
  bent[20] = static_cast<char>(bent[20] ^ 1);
  // The last case makes the client join with a key while the server does not, so it changes the
  // client for good. The good frame had to be sealed before that.
  const struct {
    const char* what;
    std::string bytes;
    Fault fault;
  } cases[] = {
      {"no length", number(0), Fault::Length},
      {"too short", number(4) + "abcd", Fault::Length},
      {"2 GB", number(2'000'000'000) + "abcd", Fault::Length},
      {"noise", number(5000) + noise, Fault::Unpack},
      {"another line", other.client.seal("frame"), Fault::Unpack},
      {"a bit turned", bent, Fault::Unpack},
      {"a key that only one knows", [&] { return one.client.join("x"), one.client.seal("frame"); }(), Fault::Unpack},
  };
  for (const auto& each : cases) {
    // Each case gets a fresh copy, because a fault stays with the envelope. The original has taken
    // no frame yet when it is needed below.
    Envelope server = one.server;
    server.take(each.bytes);
    EXPECT_EQ(server.next(), std::nullopt) << each.what;
    EXPECT_EQ(server.fault(), each.fault) << each.what;
  }
  // The same bytes twice: the first copy opens and the second does not, so a recorded frame can't
  // be played again.
  one.server.take(sealed + sealed);
  EXPECT_EQ(one.server.next(), "frame");
  EXPECT_EQ(one.server.next(), std::nullopt) << "a frame that comes again";
  Envelope stranger(Envelope::Side::Client);
  // Here the noise comes where the greeting is expected.
  stranger.take(noise);
  EXPECT_EQ(stranger.fault(), Fault::Unpack);
}

TEST(Line, CarriesFramesOverTheNetwork) {
  std::unique_ptr<Socket> server;
  std::string heard;
  // Port 0 lets the system choose a free one, which port() then tells. The socket is kept before
  // the calls are returned, because the answer is sent through it.
  const Listener door("127.0.0.1", "0", [&](std::unique_ptr<Socket> came) {
    server = std::move(came);
    return SocketCalls{.received = [&](std::string frame) { server->send("echo " + frame); }};
  });
  std::unique_ptr<Socket> client;
  client = std::make_unique<Socket>("127.0.0.1", door.port(),
                                    SocketCalls{.opened = [&] { client->send("hello"); },
                                                .received =
                                                    [&](const std::string& frame) {
                                                      heard += frame;
                                                      // Ends the line from the other side while the client
                                                      // is still inside its own callback; the client has
                                                      // to hear of it as closed and not as an error.
                                                      server.reset();
                                                    },
                                                .lost =
                                                    [&](SocketError error, const std::string&) {
                                                      heard += error == SocketError::Closed ? ", closed" : ", error";
                                                      // A socket may be destroyed from within its own
                                                      // callback, and this is also what the waiting below
                                                      // looks for.
                                                      client.reset();
                                                    }});
  updateUntil([&] { return !client; });
  EXPECT_EQ(heard, "echo hello, closed");
}

TEST(Line, AFloodKeepsNoUpdateBusy) {
  constexpr int kFrames = 300;
  int came = 0;
  std::unique_ptr<Socket> server, client;
  const Listener door("here", "0", [&](std::unique_ptr<Socket> visitor) {
    server = std::move(visitor);
    return SocketCalls{.received = [&](const std::string&) {
      ++came;
      // Makes each frame cost a millisecond, so reading all that has arrived in one go would hold
      // an update for up to 300 of them.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }};
  });
  client = std::make_unique<Socket>("here", door.port(), SocketCalls{.opened = [&] {
                                      for (int i = 0; i < kFrames; ++i) client->send("?");
                                    }});
  int before = 0, most = 0;
  updateUntil([&] {
    // The difference is what came since the last look, which is the work of one update. The
    // exchange stores the new count for the next round.
    most = std::max(most, came - std::exchange(before, came));
    return came == kFrames;
  });
  EXPECT_EQ(came, kFrames);
  EXPECT_LE(most, 11);
}

TEST(Line, WhoNeverReadsIsLeft) {
  constexpr int kMegabytes = 40;
  asio::io_context io;
  std::unique_ptr<Socket> server;
  bool lost = false;
  const Listener door("127.0.0.1", "0", [&](std::unique_ptr<Socket> came) {
    server = std::move(came);
    return SocketCalls{.lost = [&](SocketError, const std::string&) { lost = true; }};
  });
  asio::ip::tcp::socket silent(io);
  silent.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(std::stoi(door.port()))});
  // The peer greets properly and then never reads, so what the server sends piles up.
  asio::write(silent, asio::buffer(Envelope(Envelope::Side::Client).greeting()));
  std::mt19937 random(1);
  std::string noise(1 << 20, 0);                           // which can't be packed
  for (char& byte : noise) byte = static_cast<char>(random());
  // Tried again in each round until there is a server and it accepts the frame.
  updateUntil([&] { return server && server->send(noise); });
  // Offers 40 MB more. Less than 36 MB may count as sent, and the line has to be given up instead
  // of being kept for ever.
  for (int i = 0; i < kMegabytes; ++i) server->send(noise);
  EXPECT_LT(server->sent(), 36 << 20);
  updateUntil([&] { return lost; });
  EXPECT_TRUE(lost);
}

TEST(Line, ACutFrameIsALostLine) {
  using asio::ip::tcp;
  // With 0 the line ends between two frames, with 3 within the four bytes of the length and with
  // 30 after the length.
  for (const size_t kept : {0, 3, 30}) {                   // of the frame, until the other side dies
    asio::io_context io;
    tcp::acceptor door(io, {asio::ip::address_v4::loopback(), 0});
    std::string heard;
    const Socket client("127.0.0.1", std::to_string(door.local_endpoint().port()),
                        {.opened = [&] { heard += "open "; },
                         .failed = [&](int, const std::string&) { heard += "failed "; },
                         .received = [&](const std::string&) { heard += "frame "; },
                         .lost = [&](SocketError error, const std::string&) { heard += error == SocketError::Closed ? "closed" : "error"; }});
    tcp::socket peer(io);
    std::error_code waiting;
    // Accepting must not block, since the client connects only while this same thread keeps
    // updating.
    door.non_blocking(true);
    updateUntil([&] { return !door.accept(peer, waiting); });
    Envelope server(Envelope::Side::Server);
    asio::write(peer, asio::buffer(server.greeting()));
    updateUntil([&] { return heard == "open "; });
    // Both greetings have the same size, so the server's own tells how much to read.
    std::string greeting(server.greeting().size(), 0);
    peer.non_blocking(false);
    // The greeting is needed for sealing. It also must not lie unread when the peer closes, as TCP
    // would then reset the connection and the client would see an error instead of an end.
    asio::read(peer, asio::buffer(greeting));
    server.take(greeting);
    asio::write(peer, asio::buffer(server.seal("a frame of some length"), kept));
    peer.close();
    updateUntil([&] { return heard != "open "; });
    EXPECT_EQ(heard, "open closed");
  }
}
