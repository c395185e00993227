#pragma once
#include <string>

namespace server {

// One local game runs in each home, or two would write over each other's players. The second one learns where the first answers, and takes its seat
// when that has ended: at the same ports, so that clients find it there.
class Seat {
 public:
  explicit Seat(std::string_view file);                    // of the own folder
  ~Seat();
  Seat(const Seat&) = delete;
  Seat& operator=(const Seat&) = delete;
  bool take();                                             // whether it is ours now
  int port() const;                                        // the first of those where another one answers; 0 while it begins
  void open(int port) const;                               // tells where we do

 private:
  int file;
};

}  // namespace server
