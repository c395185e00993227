/*
 * Keeps an exclusive lock on one small file while the object lives, and in it the port as decimal
 * text. take() tries for the lock and empties the file, open() writes the port once it is known,
 * and whoever was refused reads it with port(), which needs no lock.
 */
#include "server/seat.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstring>

#include "engine/data/files.h"
#include "engine/json.h"
#include "engine/log.h"

namespace server {

Seat::Seat(std::string_view name) {
  const std::string path = Files::writable(name);
  Files::makeFolder(path.substr(0, path.rfind('/') + 1));
  file = ::open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, S_IRUSR | S_IWUSR);
}
Seat::~Seat() {
  if (file >= 0) close(file);
}

bool Seat::take() {
  // The lock goes with the open file, so it ends with the process too. Only a lock held elsewhere
  // refuses the seat; other failures let the game begin.
  if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
  open(0);                                                 // what stands there is of a game that has ended
  return true;
}

int Seat::port() const {
  char text[8] = {};
  return pread(file, text, sizeof(text) - 1, 0) > 0 ? Json(std::string(text)).as<int>() : 0;
}

void Seat::open(int port) const {
  const std::string text = port ? std::to_string(port) : "";
  if (file >= 0 && (ftruncate(file, 0) != 0 || pwrite(file, text.data(), text.size(), 0) != std::ssize(text)))
    Log::info("no other client can be told where the local game answers: {}", std::strerror(errno));
}

}  // namespace server
