/*
 * Runs libcurl transfers side by side on one multi handle, driven by calls to update(). The
 * constructor prepares an easy handle, start() adds it to the multi handle, and update() moves the
 * data and reports those that have ended. libcurl holds the Transfer's address, so the object must
 * stay where it is until it is destroyed.
 */
#include "engine/data/transfer.h"

#include "engine/log.h"

namespace {
CURLM* all() {
  static CURLM* const multi = curl_multi_init();
  return multi;
}
int running = 0;
}  // namespace

Transfer::Transfer(const std::string& address, Receive toReceive, Ended toEnd)
    : easy(curl_easy_init()), receive(std::move(toReceive)), ended(std::move(toEnd)) {
  const auto take = +[](char* data, size_t one, size_t count, void* self) -> size_t {
    // Taking fewer bytes than were offered makes libcurl end the transfer with CURLE_WRITE_ERROR.
    return static_cast<Transfer*>(self)->receive({data, one * count}) ? one * count : 0;
  };
  set(CURLOPT_URL, address.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");                // certificates are checked unless told otherwise
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 5L);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_WRITEFUNCTION, take);
}

Transfer::~Transfer() {
  curl_multi_remove_handle(all(), easy);
  curl_easy_cleanup(easy);
}

void Transfer::start() {
  curl_multi_add_handle(all(), easy);
  // Keeps the next update() from returning early; curl_multi_perform() then puts its own count
  // here.
  ++running;
}

int Transfer::status() const {
  long status = 0;
  curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
  return static_cast<int>(status);
}

double Transfer::percent() const {
  curl_off_t got = 0, length = 0;
  curl_easy_getinfo(easy, CURLINFO_SIZE_DOWNLOAD_T, &got);
  curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
  return length > 0 ? 100.0 * static_cast<double>(got) / static_cast<double>(length) : 0;
}

void Transfer::update() {
  if (!running) return;
  curl_multi_perform(all(), &running);
  int left = 0;
  while (const CURLMsg* const message = curl_multi_info_read(all(), &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    // Copied now, because the message is no longer valid once its handle is removed.
    const CURLcode result = message->data.result;
    Transfer* done = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &done);
    curl_multi_remove_handle(all(), message->easy_handle);
    // Moved out first, since the call may delete the Transfer and would otherwise destroy the
    // function while it runs.
    const Ended call = std::move(done->ended);
    Errors::guarded("web", [&] { call(result); });
  }
}
