#pragma once
#include <curl/curl.h>

#include <functional>
#include <string>
#include <string_view>

// One exchange of libcurl. The loop drives it, without a thread; nothing of it is called inside start().
class Transfer {
 public:
  using Receive = std::function<bool(std::string_view)>;   // what arrives; false: enough
  using Ended = std::function<void(CURLcode)>;             // once, and it may delete the transfer
  Transfer(const std::string& address, Receive, Ended);
  ~Transfer();                                             // stops it silently
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  template <class Value> void set(CURLoption option, Value value) { curl_easy_setopt(easy, option, value); }
  void start();
  int status() const;
  double percent() const;                                  // of the announced length; 0 while it is unknown
  static void update();                                    // all of them go on

 private:
  CURL* easy;
  Receive receive;
  Ended ended;
};
