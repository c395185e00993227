/*
 * Answers on this machine what a client asks of the web: updates, patches, the list of servers,
 * the customer service, and its reports of errors. Inside prepares archives and pages as finished
 * text before the first request, so that many threads can read them without a lock; only what
 * play() changes, and the reports, need one. The server gives each connection to Workers, which
 * read it through Asked and thus with a deadline. start() binds, then listens; the destructor ends
 * waiting answers, the server and its thread, in that order.
 */
#include "server/web/back_end.h"

#include <fmt/format.h>
#include <httplib.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zip.h>

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

#include "engine/data/files.h"
#include "engine/json.h"
#include "game/core/rows.h"
#include "server/language.h"

namespace server {
namespace {

using httplib::Request, httplib::Response;
using Contents = std::vector<std::pair<std::string, std::string>>;    // names and what stands in them

constexpr const char *kPatches = "server/web/patches/", *kNewest = "1.8.23";
constexpr const char* kService = R"(<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Kelvora</title>
<body style="margin: 20vh 8vw; background: #2a1d14; color: #ead9b0; font: 20px/1.6 serif; text-align: center"><h1>{}</h1><p>{}</p>)";

std::string zipped(const Contents& files) {
  zip_source_t* const memory = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  zip_source_keep(memory);                                 // the archive lets go of it, and it is still to be read
  zip_t* const archive = zip_open_from_source(memory, ZIP_TRUNCATE, nullptr);
  // The contents are handed over without a copy, so they have to live until zip_close(), which is
  // what reads them and writes the archive.
  for (const auto& [name, content] : files)
    zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), ZIP_FL_ENC_UTF_8);
  zip_close(archive);
  zip_stat_t about;
  // The size is known only now that the archive has been closed.
  zip_source_stat(memory, &about);
  std::string bytes(about.size, 0);
  zip_source_open(memory);
  zip_source_read(memory, bytes.data(), bytes.size());
  zip_source_close(memory);
  // This gives back the reference taken by zip_source_keep() above; the archive's own went when it
  // was closed.
  zip_source_free(memory);
  return bytes;
}

std::map<std::string, std::string> readPatches() {         // archives by version
  std::map<std::string, Contents> files;
  for (const std::string& name : Files::list(kPatches)) {
    // "server/web/patches/1.8.23/a/b.txt" belongs to version 1.8.23 and is "a/b.txt" in its
    // archive. A file that can't be read goes in empty.
    const std::string inside = name.substr(std::string_view(kPatches).size());
    const size_t end = inside.find('/');
    files[inside.substr(0, end)].emplace_back(inside.substr(end + 1), Files::read(name).value_or(""));
  }
  std::map<std::string, std::string> archives;
  for (const auto& [version, content] : files) archives[version] = zipped(content);
  return archives;
}

Json readServerList() {
  Json::Error error;
  const Json list = Json::parse(Files::read("server/web/server_list.json").value_or(""), &error);
  // This leaves the constructor of the back-end, so that no server starts with a list that can't
  // be parsed.
  if (error) throw std::runtime_error(fmt::format("server_list.json:{}: {}", error.line, error.message));
  return list;
}

// What one client asks. He has so long for all of it: httplib would wait for each byte anew, and a few slow ones could hold every thread.
// While many ask at once he has less, so that whoever waits behind slow ones still has his answer before he gives up.
class Asked : public httplib::Stream {
 public:
  // The deadline is set once, when the connection is taken up: the seventeenth open at a time gets
  // half a second, while those before it keep their five.
  explicit Asked(int itsHandle) : handle(itsHandle), until(Clock::now() + (++open > kMany ? kHurry : kPatience)) {}
  ~Asked() override { --open; }
  Asked(const Asked&) = delete;
  Asked& operator=(const Asked&) = delete;
  bool is_readable() const override {
    // Each read has only what is left of the whole time. When nothing is left, read() gives -1 and
    // the request ends.
    const Clock::duration left = until - Clock::now();
    return left.count() > 0 && isReady(POLLIN, left);
  }
  // Writing has five seconds for each piece instead, so a long patch may take more than that in
  // all.
  bool is_writable() const override { return isReady(POLLOUT, kPatience); }
  ssize_t read(char* to, size_t size) override { return is_readable() ? recv(handle, to, size, 0) : -1; }
  // Without MSG_NOSIGNAL, a client that has gone away would end the whole process by SIGPIPE.
  ssize_t write(const char* from, size_t size) override { return is_writable() ? ::send(handle, from, size, MSG_NOSIGNAL) : -1; }
  void get_remote_ip_and_port(std::string&, int&) const override {}
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return handle; }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::milliseconds kPatience{5000}, kHurry{500};
  static constexpr int kMany = 16;
  static inline std::atomic<int> open = 0;
  bool isReady(short event, Clock::duration patience) const {
    pollfd line{handle, event, 0};
    // A negative time would make poll() wait forever, hence the 0, which only looks. A closed line
    // counts as ready too; recv() or send() then tells.
    return poll(&line, 1, std::max(0, static_cast<int>(patience / std::chrono::milliseconds(1)))) > 0;
  }
  int handle;
  Clock::time_point until;
};

// As many threads as the machine gives; without any, the one that listens answers by itself.
class Workers : public httplib::TaskQueue {
 public:
  Workers() {
    constexpr size_t kMost = 64;
    // When the machine refuses another thread, those that have started are enough.
    try {
      while (threads.size() < kMost) threads.emplace_back([this] { work(); });
    } catch (const std::system_error&) {}
  }
  void enqueue(std::function<void()> task) override {
    if (threads.empty()) return task();
    const std::lock_guard lock(changing);
    tasks.push_back(std::move(task));
    come.notify_one();
  }
  void shutdown() override {
    {
      const std::lock_guard lock(changing);
      // Work that is already waiting is still done, as a worker leaves only when the queue is
      // empty. The lock is let go before the joins, since each worker needs it to wake up and see
      // this.
      over = true;
    }
    come.notify_all();
    for (std::thread& thread : threads) thread.join();
  }

 private:
  void work() {
    // The lock is held while waiting and choosing, but not while the task runs, or one slow client
    // would stop all workers. The loop takes it again for the next round.
    for (std::unique_lock lock(changing);; lock.lock()) {
      come.wait(lock, [this] { return over || !tasks.empty(); });
      if (tasks.empty()) return;
      const std::function<void()> task = std::move(tasks.front());
      tasks.pop_front();
      lock.unlock();
      task();
    }
  }

  std::mutex changing;
  std::condition_variable come;
  std::deque<std::function<void()>> tasks;
  bool over = false;
  std::vector<std::thread> threads;
};

class WebServer : public httplib::Server {
 public:
  WebServer() {
    constexpr size_t kLongest = 1 << 20;
    // httplib owns the queue and deletes it after shutdown().
    new_task_queue = [] { return new Workers; };
    set_payload_max_length(kLongest);
    // httplib calls this with the socket it is about to bind. It is remembered for letManyKnock(),
    // which therefore has to come after binding; the usual options are still set.
    set_socket_options([this](socket_t socket) { httplib::default_socket_options(door = socket); });
  }
  void letManyKnock() const { ::listen(door, SOMAXCONN); }   // httplib lets five, and whoever comes then waits for seconds

 private:
  socket_t door = -1;
  // This takes the place of httplib's own handling so that requests are read through Asked. The
  // second argument closes the connection after one request, and the socket is ours to close.
  bool process_and_close_socket(socket_t line) override {
    Asked asked(line);
    bool closed = false;
    const bool done = process_request(asked, true, closed, nullptr);
    shutdown(line, SHUT_RDWR);
    close(line);
    return done;
  }
};

}  // namespace

struct WebBackEnd::Inside {
  Options options;
  const std::map<std::string, std::string> patches = readPatches();
  using Answers = std::map<std::string, std::string, std::less<>>;         // by question
  std::map<std::string, Answers> lists{};                  // by language; written out, for no two threads may hold the same Json
  std::map<std::string, std::string> service{};            // the page of the customer service, by language
  // Its second name leads out of the folder where it is unpacked. answerPatch() sends it in place
  // of the newest patch when "escaping" is played.
  const std::string escaping = zipped({{"good.txt", "good"}, {"../outside.txt", "a patch must not write here"}});
  WebServer server;
  std::string address{};
  // It guards options.update, and lets reports come one at a time. The other members are settled
  // before the server listens, apart from "over", which is atomic.
  std::mutex changing{};
  std::atomic<bool> over = false;
  std::thread thread{};

  explicit Inside(Options given) : options(std::move(given)) {
    Json servers = readServerList();
    servers.set("mainServer", options.mainServer);
    for (const char* language : {"zh_cn", "en_us", "zh_tw"}) {
      Language words(language);
      // The whole list is translated as text and then read again, so that the news taken from it
      // are in the same language.
      const Json list = Json::parse(words.speak(servers.write())), news = list["news"];
      lists[language] = {{"serverlist", list.write()}, {"topnews", news.write()}, {"servernews", Json::map({{"news", news}}).write()}};
      service[language] =
          fmt::format(kService, words.speak("客服中心"), words.speak("这是您自己电脑上的对局，没有客服值守。玩法说明请看游戏内的帮助。"));
    }
  }

  std::string update() {
    // Each request works with a copy, so play() can change the setting in the middle of an answer
    // without harm to it.
    const std::lock_guard lock(changing);
    return options.update;
  }

  Json patchesAfter(const std::string& version) const {
    Json packages = Json::array();
    for (const auto& [each, archive] : patches)
      if (numbers(each, '.') > numbers(version, '.'))
        packages.add(Json::map({{"ver", each}, {"url", fmt::format("{}/patch/{}.zip", address, each)}, {"size", (archive.size() + 1023) / 1024}}));
    return Json::map({{"type", packages.size() ? 1 : 0}, {"time", std::time(nullptr)}, {"data", packages}});
  }

  Json installation(const std::string& what, const std::string& version) const {
    // "package-2-forced-patches" gives mode 2, force 1, and the patches besides; "package" alone
    // gives mode 1. The mode has to be the second word.
    const std::vector<std::string> words = fields(what, '-');
    const auto says = [&](std::string_view word) { return std::ranges::count(words, word) > 0; };
    const Json data = Json::map({{"ver", "1.9.0"},
                                 {"url", address + "/install"},
                                 {"size", 52'000},
                                 {"desc", ""},
                                 {"mode", words.size() > 1 ? Json(words[1]).whole() : 1},
                                 {"force", says("forced") ? 1 : 0}});
    Json reply = Json::map({{"type", 2}, {"time", std::time(nullptr)}, {"data", data}});
    if (says("patches")) reply.set("data_hotupdate", patchesAfter(version));
    return reply;
  }

  void answerUpdate(const Request& request, Response& response) {
    // "silence" waits on this copy, so another play() doesn't end it; only the end of the back-end
    // does.
    const std::string what = update(), version = request.get_param_value("ver");
    if (what == "error-page") return response.set_content("<html><body><h1>502 Bad Gateway</h1></body></html>", "text/html");
    if (what == "refusal") {
      response.status = 500;
      return;
    }
    while (what == "silence" && !over) std::this_thread::sleep_for(std::chrono::milliseconds(50));
    Json reply = Json::map({{"type", 0}, {"time", std::time(nullptr)}});
    // This question gets a package in mode 2 even when "none" is played. What spoils a patch, such
    // as "cut", isn't seen here: the patches are listed as usual, and answerPatch() does the rest.
    if (request.get_param_value("func") == "pkgupdtest")
      reply = installation("package-2", version);
    else if (what.starts_with("package"))
      reply = installation(what, version);
    else if (what != "none")
      reply = patchesAfter(version);
    response.set_content(reply.write(), "application/json");
  }

  void answerPatch(const Request& request, Response& response) {
    const std::string what = update(), version = request.matches[1];
    const auto found = patches.find(version);
    if (found == patches.end()) {
      response.status = 404;
      return;
    }
    const bool last = version == kNewest;                  // so that a good one comes before it
    std::string archive = last && what == "escaping" ? escaping : found->second;
    if (last && what == "damaged") {
      // Bytes in the middle are overwritten, and the end, where a zip has the record that leads to
      // its directory, is cut off. The size is taken afterwards, so the client gets as many bytes
      // as it was promised.
      archive.replace(archive.size() / 2, 40, 40, 'x');
      archive.resize(archive.size() - 30);
    }
    const bool cut = last && what == "cut";
    // It goes out in about forty parts, each at least a byte, as a tiny archive would otherwise
    // make parts of 0.
    const size_t size = archive.size(), part = std::max<size_t>(1, size / 40);
    // httplib asks for the parts after this method has returned, so the archive moves into the
    // function that gives them.
    response.set_content_provider(size, "application/zip", [=, this, archive = std::move(archive)](size_t from, size_t, httplib::DataSink& sink) {
      // False breaks the connection off. Of 100000 bytes, in parts of 2500, a "cut" one sends
      // 52500 though all were promised. "over" is looked at before each part, so that a slow patch
      // doesn't hold up the end.
      if (over || (cut && from > size / 2)) return false;
      if (options.secondsPerPatch > 0) std::this_thread::sleep_for(std::chrono::duration<double>(options.secondsPerPatch / 40));
      return sink.write(archive.data() + from, std::min(part, size - from));
    });
  }

  void answerList(const Request& request, Response& response) const {
    const std::string what = request.get_param_value("func");
    const auto own = lists.find(request.get_param_value("lang"));
    // A language that isn't prepared gets the Chinese list.
    const Answers& answers = own == lists.end() ? lists.at("zh_cn") : own->second;
    if (const auto answer = answers.find(what); answer != answers.end())
      response.set_content(answer->second, "application/json");
    else if (what == "chmain")
      response.set_content(Json::map({{"type", 1}, {"url", address}}).write(), "application/json");
    else
      response.status = 404;
  }

  void answerPlayer(const Request& request, Response& response) const {
    const auto page = service.find(request.get_param_value("lang"));
    response.set_content(page == service.end() ? service.at("zh_cn") : page->second, "text/html");
  }

  void hearReport(const Request& request, Response& response) {
    // The lock is held while the report is given, so that function needn't expect two threads at
    // once, but it must not call play(), which takes the same lock.
    const std::lock_guard lock(changing);
    if (options.report)
      options.report(
          fmt::format("{} {}: {}", request.get_param_value("platform"), request.get_param_value("ver"), request.get_param_value("params")));
    response.set_content("ok", "text/plain");
  }

  void listen() {                                          // a busy machine may have no thread to give for a moment
    constexpr int kPatience = 100;                         // tenths of a second
    // After a failed try the thread is still not joinable, so the loop goes on, for about ten
    // seconds in all, before it gives up.
    for (int waited = 0; !thread.joinable(); ++waited) {
      try {
        thread = std::thread([this] { server.listen_after_bind(); });
      } catch (const std::system_error&) {
        if (waited == kPatience) throw std::runtime_error("the machine has no thread left for the web back-end");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
      }
    }
  }

  void start() {
    // This runs before each answer and delays it by options.late; "Unhandled" then lets the routes
    // below have the request.
    server.set_pre_routing_handler([this](const Request&, Response&) {
      std::this_thread::sleep_for(std::chrono::duration<double>(options.late));
      return httplib::Server::HandlerResponse::Unhandled;
    });
    server.Post("/gamemain/update.php", [this](const Request& request, Response& response) { answerUpdate(request, response); });
    server.Post("/gamemain/server_list.php", [this](const Request& request, Response& response) { answerList(request, response); });
    server.Post("/gameerror/errorLogger.php", [this](const Request& request, Response& response) { hearReport(request, response); });
    server.Get("/vorn_kefu/client/main.php", [this](const Request& request, Response& response) { answerPlayer(request, response); });
    server.Get(R"(/patch/([\d.]+)\.zip)", [this](const Request& request, Response& response) { answerPatch(request, response); });
    // 0 takes any free port. A given port that is taken is an error and isn't replaced by another,
    // as a client may look for it there.
    int port = options.port;
    if (port == 0)
      port = server.bind_to_any_port("127.0.0.1");
    else if (!server.bind_to_port("127.0.0.1", port))
      port = -1;
    if (port < 0) throw std::runtime_error(fmt::format("the web back-end can't have port {}", options.port));
    server.letManyKnock();
    // The address has to stand before listen(), because answers read it without a lock.
    address = fmt::format("http://127.0.0.1:{}", port);
    // start() then waits until the server runs: stop() does nothing to one that doesn't yet, and
    // the join in the destructor would have no end.
    listen();
    while (!server.is_running()) std::this_thread::yield();
  }
};

WebBackEnd::WebBackEnd(Options options) : inside(std::make_unique<Inside>(std::move(options))) { inside->start(); }

WebBackEnd::~WebBackEnd() {
  // First, so that answers in "silence" and slow patches give up; the thread can't be joined
  // before the workers have finished them.
  inside->over = true;
  inside->server.stop();
  inside->thread.join();
}

std::string WebBackEnd::address() const { return inside->address; }

void WebBackEnd::play(std::string_view update) {
  const std::lock_guard lock(inside->changing);
  inside->options.update = update;
}

}  // namespace server
