/*
 * Sends POST requests through Transfer and hands the outcome to a callback during update(). From
 * post() until its transfer ends, a Question in the list owns the body, the growing answer and the
 * Transfer. A list is needed because the callbacks hold an iterator to their question, which must
 * stay good while others come and go.
 */
#include "engine/data/http.h"

#include <list>

#include "engine/data/download.h"
#include "engine/data/transfer.h"
#include "engine/host/system.h"

namespace {
constexpr long kPatience = 5000;                           // milliseconds in all
constexpr size_t kLongest = 4 << 20;

struct Question {
  std::string body{};
  Http::Answer answer{};
  std::optional<Transfer> transfer{};
};
std::list<Question>& waiting() {                           // never destroyed: at the end of the program nobody is left to be answered
  static auto* const all = new std::list<Question>;
  return *all;
}
}  // namespace

void Http::post(const std::string& address, std::string body, std::function<void(const Answer&)> answered) {
  waiting().emplace_back().body = std::move(body);
  const auto question = std::prev(waiting().end());
  const auto receive = [question](std::string_view part) {
    question->answer.text += part;
    // Past 4 MiB this returns false; the transfer then ends with a write error and the answer
    // counts as failed.
    return question->answer.text.size() <= kLongest;
  };
  const auto ended = [question, answered = std::move(answered)](CURLcode result) {
    Answer answer = std::move(question->answer);
    answer.status = question->transfer->status();
    answer.failed = result != CURLE_OK;
    if (answer.failed) answer.text = curl_easy_strerror(result);
    // Destroys the Transfer too. This lambda outlives it because Transfer::update() has moved it
    // out beforehand.
    waiting().erase(question);
    if (answered) answered(answer);
  };
  Transfer& transfer = question->transfer.emplace(address, receive, ended);
  transfer.set(CURLOPT_POST, 1L);
  // libcurl keeps this pointer without copying, so the body has to live in the Question.
  transfer.set(CURLOPT_POSTFIELDS, question->body.data());
  transfer.set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(question->body.size()));
  transfer.set(CURLOPT_POSTREDIR, static_cast<long>(CURL_REDIR_POST_ALL));
  transfer.set(CURLOPT_ACCEPT_ENCODING, "");
  transfer.set(CURLOPT_TIMEOUT_MS, kPatience);
  transfer.start();
}

std::string Http::form(const Json& fields) {
  std::string all;
  for (const std::string& name : fields.fields()) all += (all.empty() ? "" : "&") + escaped(name) + "=" + escaped(fields[name].text());
  return all;
}

void Http::update() {
  Transfer::update();
  Download::update();
}
