// Questions and downloads, against a web server of this process.
#include <gtest/gtest.h>
#include <httplib.h>
#include <sys/stat.h>
#include <zlib.h>

#include <thread>

#include "engine/data/download.h"
#include "engine/data/http.h"
#include "engine/log.h"
#include "tests/folder.h"

namespace {

// Runs a real HTTP server on a thread of its own, while the test's thread drives the client by
// calling `Http::update`.
class Web : public testing::Test {
 protected:
  httplib::Server server;
  std::thread thread;
  std::string address;

  void SetUp() override {
    // Keeps a proxy named in the environment from getting requests meant for this machine.
    setenv("no_proxy", "127.0.0.1", 1);
    server.set_keep_alive_max_count(1);                    // or its end waits for the connections
    // The port is bound before the thread starts, so the address is known and any free port will
    // do. The wait below keeps a test from going on before the server runs.
    address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  void TearDown() override {
    // Ends `listen_after_bind` and with it the thread's function; without this the join would not
    // return.
    server.stop();
    thread.join();
  }
  // Gives up after 20,000 rounds with a sleep of 1 ms, so after 20 seconds or more, and then marks
  // the test as failed without leaving it. `done` is asked once more at the end, so asking must
  // change nothing.
  static void updateUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 20'000 && !done(); ++i) {
      Http::update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(done());
  }
};

// Looks at the top level of the client's folder alone, and throws if that folder does not exist.
bool isTidy() {                                            // nothing lies beside the patches
  return std::ranges::none_of(std::filesystem::directory_iterator(Files::writable("")),
                              [](const auto& entry) { return entry.path().filename().string().starts_with("patch.new"); });
}

// One file of an archive. With S_IFLNK as its mode it is a link, and `content` is the path it
// leads to.
struct Entry {
  std::string name, content{};
  unsigned mode = S_IFREG;
  int lie = 0;                                             // added to the size that is told
};

std::string zip(const std::vector<Entry>& entries) {       // by hand, so that it can be wrong
  std::string files, directory;
  // Writes each value lowest byte first, in the given number of bytes: {2, 3 << 8 | 20} gives
  // 0x14, then 0x03.
  const auto put = [](std::string& to, std::initializer_list<std::pair<int, size_t>> fields) {
    for (const auto& [bytes, value] : fields)
      for (int i = 0; i < bytes; ++i) to += static_cast<char>(value >> 8 * i);
  };
  for (const Entry& entry : entries) {
    const size_t place = files.size(), size = entry.content.size();
    const size_t sum = crc32(0, reinterpret_cast<const Bytef*>(entry.content.data()), static_cast<unsigned>(size));
    // A negative lie wraps around as size_t and the sum wraps back: ten bytes with a lie of -5 are
    // told as 5. The checksum and the packed size stay true.
    const size_t told = size + static_cast<size_t>(entry.lie);
    // The content is stored uncompressed, so the packed and the unpacked size are the same number
    // unless the entry lies.
    put(files, {{4, 0x04034b50}, {2, 20}, {2, 0}, {2, 0}, {4, 0}, {4, sum}, {4, size}, {4, told}, {2, entry.name.size()}, {2, 0}});
    files += entry.name + entry.content;
    put(directory, {{4, 0x02014b50}, {2, 3 << 8 | 20}, {2, 20}, {2, 0}, {2, 0}, {4, 0}, {4, sum}, {4, size}, {4, told}});
    // The Unix mode sits in the upper 16 bits of its field; the 3 in the fields before says that
    // it is to be read as one. `place` leads back to the entry's header in `files`.
    put(directory, {{2, entry.name.size()}, {2, 0}, {2, 0}, {2, 0}, {2, 0}, {4, size_t{entry.mode | 0644} << 16}, {4, place}});
    directory += entry.name;
  }
  // Taken before the directory is appended, because the end record must say where the directory
  // starts. The count has two bytes and is capped at 65,535, so the 50,001 entries of a later test
  // still fit.
  const size_t place = files.size(), count = std::min<size_t>(entries.size(), 0xffff);
  files += directory;
  put(files, {{4, 0x06054b50}, {4, 0}, {2, count}, {2, count}, {4, directory.size()}, {4, place}, {2, 0}});
  return files;
}

}  // namespace

TEST_F(Web, AnswersComeInLaterUpdates) {
  server.Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
    reply.set_content(request.body + request.get_param_value("q"), "text/plain");
  });
  server.Post("/broken", [](const httplib::Request&, httplib::Response& reply) { reply.status = 500; });
  // An answer of 5 MiB is more than the client accepts, so "flood failed" is expected although the
  // server replies.
  server.Post("/flood", [](const httplib::Request&, httplib::Response& reply) { reply.set_content(std::string(5 << 20, 'x'), "text/plain"); });
  std::vector<std::string> answers;
  // An error status is still an answer: 500 is noted as "broken 500 ", while "failed" means that
  // no usable answer came.
  const auto note = [&](const std::string& name) {
    return [&, name](const Http::Answer& answer) {
      answers.push_back(name + (answer.failed ? " failed" : fmt::format(" {} {}", answer.status, answer.text)));
    };
  };
  // Asks a new question from inside an answer, which the running update has to bear.
  Http::post(address + "/echo?q=1", "", [&](const Http::Answer& answer) {
    note("empty")(answer);
    Http::post(address + "/echo", "again", note("inner"));
  });
  // What follows the zero byte does not come back: the echo is just the text before it.
  Http::post(address + "/echo", "刘备\0&b=2", note("body"));
  Http::post(address + "/broken", "", note("broken"));
  Http::post(address + "/flood", "", note("flood"));
  Http::post("http://127.0.0.1:1/", "", note("nobody"));
  Http::post("file:///etc/passwd", "", note("file"));
  // Has no handler to tell, so it is not among the seven answers awaited below.
  Http::post("", "", nullptr);
  EXPECT_TRUE(answers.empty());
  updateUntil([&] { return answers.size() == 7; });
  // The answers may arrive in any order, so they are sorted before they are compared.
  std::ranges::sort(answers);
  EXPECT_EQ(answers, (std::vector<std::string>{"body 200 刘备", "broken 500 ", "empty 200 1", "file failed", "flood failed", "inner 200 again",
                                               "nobody failed"}));
}

TEST_F(Web, DownloadsAPatch) {
  const TestFolder folder;
  folder.put("own/patch/old.txt", "old");
  folder.put("own/patch/res/a.txt", "old");
  folder.put("own/patch.new/archive.zip", "of a run that was killed");
  Download::removeLeft("patch/");
  EXPECT_TRUE(isTidy());
  // Holds a folder, a file that replaces an old one, a large file whose folder has no entry of its
  // own, and an empty file.
  const std::string archive = zip({{"res/"}, {"res/a.txt", "new"}, {"res/deep/名字.bin", std::string(3'000'000, 'x')}, {"empty"}});
  server.Get("/1.zip", [&](const httplib::Request&, httplib::Response& reply) { reply.set_content(archive, "application/zip"); });
  // Below 0, so that a first report of 0 percent passes too.
  double last = -1;
  int successes = 0;
  Download download(address + "/1.zip", "patch/",
                    {.progress =
                         [&](double percent) {
                           EXPECT_GE(percent, last);
                           last = percent;
                         },
                     .success = [&] { ++successes; },
                     .error = [&](Download::Error) { ADD_FAILURE() << download.log(); }});
  const Download another(address + "/1.zip", "patch/", {.success = [&] { ++successes; }});   // of a second client, which has just begun
  // Two downloads into the same folder are under way now. Clearing what is left over must spare
  // their working files, as both still have to succeed.
  Download::removeLeft("patch/");
  updateUntil([&] { return successes == 2; });
  EXPECT_GE(last, 100);
  // The patch is laid over the old folder: old.txt is not in the archive and stays, a.txt is
  // replaced.
  EXPECT_EQ(folder.get("own/patch/old.txt") + folder.get("own/patch/res/a.txt"), "oldnew");
  EXPECT_EQ(folder.get("own/patch/res/deep/名字.bin").size(), 3'000'000);
  EXPECT_TRUE(std::filesystem::exists(folder.path + "/own/patch/empty"));
  EXPECT_TRUE(isTidy());
}

TEST_F(Web, RefusesBadPatches) {
  using Error = Download::Error;
  struct Case {
    const char* why;
    std::string archive;
    Error error = Error::Unpack;
    int status = 200;
  };
  const TestFolder folder;
  const Entry good{"good.txt", "good"};
  // In several archives a good entry comes before the bad one, to show that nothing is kept of a
  // patch refused halfway. "cut" keeps 60 of 118 bytes: the 42 of the entry itself are whole, but
  // the directory breaks off after 18 and the end record is gone.
  for (const Case& c : std::initializer_list<Case>{{"no archive", "<html>"},
                                                   {"cut", zip({good}).substr(0, 60)},
                                                   {"leaves the folder", zip({good, {"a/../../evil.txt", "evil"}})},
                                                   {"absolute", zip({good, {folder.path + "/own/evil.txt", "evil"}})},
                                                   {"link", zip({good, {"link", "/etc", S_IFLNK}, {"link/evil.txt", "evil"}})},
                                                   {"size too small", zip({good, {"bomb", "0123456789", S_IFREG, -5}})},
                                                   {"size too big", zip({good, {"bomb", "0123456789", S_IFREG, 5}})},
                                                   {"a flood of files", zip(std::vector<Entry>(50'001, {"x"}))},
                                                   {"missing", "", Error::Http, 404},
                                                   {"nothing new", "", Error::NoNewVersion, 304}}) {
    server.Get(std::string("/") + std::to_string(c.archive.size()) + "/" + std::to_string(c.status),
               [&](const httplib::Request&, httplib::Response& reply) {
                 reply.status = c.status;
                 reply.set_content(c.archive, "application/zip");
               });
    std::optional<Error> error;
    Download download(address + "/" + std::to_string(c.archive.size()) + "/" + std::to_string(c.status), "patch",
                      {.success = [&] { ADD_FAILURE() << c.why; }, .error = [&](Error e) { error = e; }});
    updateUntil([&] { return error.has_value(); });
    EXPECT_EQ(error, c.error) << c.why << ": " << download.log();
    EXPECT_FALSE(Files::exists(Files::writable("patch/good.txt"))) << c.why;
    EXPECT_FALSE(Files::exists(Files::writable("evil.txt"))) << c.why;
    EXPECT_TRUE(isTidy()) << c.why;
  }
  std::optional<Error> error;
  const Download nowhere(address, folder.path, {.error = [&](Error e) { error = e; }});
  // An error waits for an update as well; it may not come out of the constructor, while `nowhere`
  // is still being made.
  EXPECT_FALSE(error);
  updateUntil([&] { return error.has_value(); });
  EXPECT_EQ(error, Error::File);
}

TEST_F(Web, DownloadsStopAnyTime) {
  const TestFolder folder;
  const std::string archive = zip(std::vector<Entry>(40, {"a.txt", std::string(10'000, 'x')}));
  server.Get("/1.zip", [&](const httplib::Request&, httplib::Response& reply) { reply.set_content(archive, "application/zip"); });
  // The percent at which to stop. If no report reaches it, `success` stops the download instead.
  for (const double at : {0.0, 50.0, 100.0, 150.0, 300.0}) {
    std::unique_ptr<Download> download;
    bool stopped = false;
    // Runs inside an event of the very Download it destroys. `stopped` is set after the reset, so
    // the running handler has to outlive its owner.
    const auto stop = [&] { download.reset(), stopped = true; };
    download = std::make_unique<Download>(address + "/1.zip", "patch",
                                          Download::Events{.progress =
                                                               [&](double percent) {
                                                                 if (percent >= at) stop();
                                                               },
                                                           .success = stop});
    updateUntil([&] { return stopped; });
    // Gives work that was still under way the chance to leave something behind.
    for (int i = 0; i < 5; ++i) Http::update();
    EXPECT_TRUE(isTidy());
  }
}
