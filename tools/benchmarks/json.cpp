#include "tools/benchmarks/json.h"

#include "engine/json.h"
#include "engine/time.h"

namespace {
std::string bundle() {                                     // 1.5 MB, in the way of a login: heroes with much in them, items by id
  std::string text = R"({"heroes":[)";
  for (int i = 0; i < 2500; ++i)
    text += fmt::format(
        R"({}{{"h_id":{},"h_lv":{},"h_name":"诸葛亮{}","h_exp":"{}","h_soldier_num":{},"h_equips":[{},{},0,0],"h_rate":0.{},"h_skill":{{"1":{},"2":{}}},)"
        R"("is_lock":false,"note":null,"uid":1234567890123,"h_desc":"\u5218\u5907字玄德"}})",
        i ? "," : "", 10000 + i, i % 99, i, i * 977, i * 31, i, i + 1, i % 10, i, i + 5);
  text += R"(],"items":{"0":{})";
  for (int i = 0; text.size() < 1'500'000; ++i)
    text += fmt::format(R"(,"{}":{{"id":{},"num":{},"itemid":{},"time":{}}})", 70000 + i * 13, i, i % 1000, i, 1700000000 + i);
  return text + "}}";
}

int64_t readAll(const Json& login) {                       // a few fields of each record, by name
  int64_t sum = 0;
  const Json heroes = login["heroes"], items = login["items"];
  for (const Json& hero : heroes) sum += hero["h_lv"].whole() + hero["h_exp"].whole() + hero["h_equips"].el(2).whole() + hero["uid"].whole();
  for (int64_t id = 70000; items.el(id); id += 13) sum += items.el(id)["num"].whole();
  return sum;
}
}  // namespace

void benchJson() {
  const std::string text = bundle();
  const auto measured = [](auto&& call) {
    const double start = Time::steady();
    call();
    return (Time::steady() - start) * 1000;
  };
  for (int round = 0; round < 5; ++round) {
    Json login;
    int64_t sum = 0;
    size_t written = 0;
    const double parse = measured([&] { login = Json::parse(text); });
    const double read = measured([&] { sum = readAll(login); });
    const double write = measured([&] { written = login.write().size(); });
    if (sum == 0 || written == 0) throw std::runtime_error("the bundle is broken");
    fmt::print("parse_ms {:.2f}  read_ms {:.2f}  write_ms {:.2f}\n", parse, read, write);
  }
}
