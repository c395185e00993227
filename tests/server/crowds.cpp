// Those who say nothing, or only a little at a time, leave room for others.
#include <arpa/inet.h>
#include <httplib.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/host/socket.h"
#include "server/web/back_end.h"
#include "tests/stage.h"

// Checks that idle or half-finished connections do not use up the servers. Eighty posts are begun
// and left open while an ordinary client asks and must be answered within three seconds. Then
// seventy silent sockets are opened to the local game, which has to let go of the oldest.
TEST_F(Stage, ManySlowPostsShutNobodyOut) {
  // Nine bytes are promised and one is sent, so the server goes on waiting for the rest.
  constexpr std::string_view kBegin = "POST /gamemain/server_list.php HTTP/1.1\r\nContent-Length: 9\r\n\r\n1";
  constexpr int kSlow = 80, kPatience = 3;
  const server::WebBackEnd web({});
  sockaddr_in there{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(std::stoi(web.address().substr(web.address().rfind(':') + 1))))};
  inet_pton(AF_INET, "127.0.0.1", &there.sin_addr);
  std::vector<int> slow;
  for (int i = 0; i < kSlow; ++i) {
    slow.push_back(socket(AF_INET, SOCK_STREAM, 0));
    ASSERT_EQ(connect(slow.back(), reinterpret_cast<const sockaddr*>(&there), sizeof there), 0);
    send(slow.back(), kBegin.data(), kBegin.size(), 0);
  }
  httplib::Client client(web.address());
  client.set_read_timeout(kPatience);
  EXPECT_TRUE(client.Post("/gamemain/server_list.php"));
  for (const int each : slow) close(each);
}

TEST_F(Stage, OfManySilentLinesTheOldestGo) {
  const server::LocalGame game("here", 0, "players.json");
  const std::string address = game.address();
  std::vector<int> lost;
  // Declared after lost, so that the sockets, whose callbacks write into it, are gone first.
  std::vector<std::unique_ptr<Socket>> lines;
  for (int i = 0; i < 70; ++i)
    lines.push_back(std::make_unique<Socket>(address.substr(0, address.find(':')), address.substr(address.find(':') + 1),
                                             SocketCalls{.lost = [&lost, i](SocketError, const std::string&) { lost.push_back(i); }}));
  pass(0.5);
  // Of 70 lines the first six are dropped and 64 stay.
  EXPECT_EQ(lost, (std::vector{0, 1, 2, 3, 4, 5}));
}
