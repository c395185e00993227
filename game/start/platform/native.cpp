#include "game/start/platform/native.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <vector>

#include "engine/host/system.h"
#include "engine/log.h"
#include "game/core/rows.h"
#include "game/start/platform/operations.h"

namespace {

constexpr std::string_view kText = "Ljava/lang/String;";  // how Android writes the type S

std::optional<Json> standIn(const NativeCall& call) {
  Log::info("native call: {}.{}", call.type, call.method);
  return machine().ask(call.method, call.arguments);
}

Bridge& bridge() {
  static Bridge one = standIn;
  return one;
}

std::vector<OnAnswer>& callbacks() {  // for the run: a host may answer more than once
  static std::vector<OnAnswer> all;
  return all;
}

struct Form {  // of Android "AppUtils.openUrl(S)V", of iOS "AppUtils.openUrl(url)"
  std::string type, method, arguments, result;
  explicit Form(std::string_view text) {
    const size_t dot = text.find('.'), open = text.find('('), close = text.find(')');
    type = text.substr(0, dot), method = text.substr(dot + 1, open - dot - 1);
    arguments = text.substr(open + 1, close - open - 1), result = text.substr(close + 1);
  }
};

using Values = std::initializer_list<Json>;

Json callAndroid(const Form& form, Values values, const OnAnswer& then) {
  Json arguments = Json::array();
  std::string signature = "(";
  const Json* next = values.begin();
  for (const char letter : form.arguments) {
    const Json value = letter == '&' ? callback(then) : next == values.end() ? Json() : *next++;
    arguments.add(letter == 'S' ? Json(value.text()) : Json(value.whole()));
    signature += letter == '&' ? 'I' : letter;
  }
  return callNativeFunc({form.type, form.method, arguments, signature + ")" + form.result});
}

Json callIos(const Form& form, Values values, const OnAnswer& then) {
  Json arguments;
  const Json* next = values.begin();
  for (const std::string& key : fields(form.arguments, ',')) {
    if (!arguments) arguments = Json::map();
    if (key.starts_with('&'))
      arguments.set(key.substr(1), callback(then));
    else
      arguments.set(key, next == values.end() ? Json() : *next++);
  }
  Json result = callNativeFunc({form.type, form.method, arguments, {}});
  if (form.result == "&" && then) then(result);
  return result;
}

}  // namespace

bool onDesktop() { return machine().kind != "android" && !onIos(); }
bool onIos() { return machine().kind == "ios"; }

void setBridge(Bridge other) { bridge() = other ? std::move(other) : standIn; }

void readAnswers() {
  const char* const name = std::getenv("KELVORA_HOST");
  if (!name || !*name) return;
  std::ifstream file(name);
  Json::Error error;
  const Json answers = Json::parse(std::string(std::istreambuf_iterator<char>(file), {}), &error);
  if (error) Log::info("{}:{}: {}", name, error.line, error.message);
  for (const std::string& operation : answers.fields()) machine().operations[operation] = [value = answers[operation]](const Json&) { return value; };
}

Json callNativeFunc(const NativeCall& call) {
  NativeCall full = call;
  for (size_t at = 0; (at = full.signature.find('S', at)) != std::string::npos; at += kText.size()) full.signature.replace(at, 1, kText);
  if (std::optional<Json> result = bridge()(full)) return *result;
  std::string what = "native call error: " + call.type + ":" + call.method + ":params";
  if (!onIos()) what += ":" + full.signature;
  throw std::runtime_error(what);
}

Json callback(OnAnswer call) {
  callbacks().push_back(std::move(call));
  return callbacks().size();
}

void answer(const Json& number, const Json& value) {
  const auto at = static_cast<size_t>(number.whole()) - 1;
  if (at >= callbacks().size()) return Log::info("the host answers a call that nobody made: {}", number.text());
  const OnAnswer call = callbacks()[at];
  if (call) Errors::guarded("native answer", [&] { call(value); });
}

Json native(std::string_view name, Values values, OnAnswer then) {
  const auto& all = operations();
  const auto found = std::ranges::find(all, name, &Operation::name);
  if (found == all.end()) throw std::runtime_error("no native operation " + std::string(name));
  if (onDesktop()) {
    const Json result = machine().operations.contains(name) ? machine().ask(name, Json::array(values)) : found->desktop;
    if (then && result) then(result);
    return result;
  }
  const std::string_view text = onIos() ? found->ios : found->android;
  if (text.empty()) return {};
  return onIos() ? callIos(Form(text), values, then) : callAndroid(Form(text), values, then);
}
