#include "game/shell/console_order.h"

#include <map>
#include <stdexcept>

#include "engine/log.h"
#include "game/core/texts.h"
#include "game/ui/question.h"

namespace {

struct Entry {
  std::string form;
  ConsoleOrder::Run run;
};
std::map<std::string, Entry>& orders() {
  static std::map<std::string, Entry> all;                 // they enter themselves before main() starts
  return all;
}

std::string cutWord(std::string& line) {                   // the first one, and the blanks around it
  const size_t start = std::min(line.find_first_not_of(' '), line.size()), end = std::min(line.find(' ', start), line.size());
  const std::string word = line.substr(start, end - start);
  line.erase(0, std::min(line.find_first_not_of(' ', end), line.size()));
  return word;
}

}  // namespace

ConsoleOrder::ConsoleOrder(const char* word, const char* form, Run run) { orders()[word] = {form, run}; }

void refuseOrder(const char* why, const std::string& what) { throw std::invalid_argument(tr(why, {what})); }

void runOrder(std::string line, const Print& print) {
  const std::string word = cutWord(line);
  if (word.empty()) return;
  const auto order = orders().find(word);
  if (order == orders().end()) {
    std::string forms;
    for (const auto& [known, entry] : orders()) forms += "\n" + known + " " + entry.form;
    refuseOrder("没有这个指令，可用的有：{1}", forms);      // not translated
  }
  const auto& [form, run] = order->second;
  const std::string name = cutWord(line);
  // not translated
  if (name.empty() && !form.empty() && !form.starts_with("[")) refuseOrder("用法: {1}", word + " " + form);
  run(name, line, print);
}

void giveOrder(const std::string& line) {
  const Print say = [](const std::string& words) { tell(Tell::Toast, {RTE(words)}); };
  try {
    runOrder(line, say);
  } catch (...) {
    say(Errors::current());
  }
}
