/*
 * Carries out named operations of the host, whether Android, iOS or a desktop that stands in for
 * them. native() looks the name up in the table, answers on the desktop itself, and otherwise
 * parses the operation's text into a Form, arranges the arguments for the system and sends the
 * call through the bridge. A callback travels as a number: callback() files it, and hostAnswers()
 * finds it again when the host reports back. The bridge can be exchanged, with standIn as the
 * usual one.
 */
#include "game/platform/native.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <vector>

#include "engine/host/system.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "game/core/rows.h"
#include "game/platform/operations.h"

namespace {

constexpr std::string_view kText = "Ljava/lang/String;";   // how Android writes the type S

Bridge& bridge() {
  static Bridge one = standIn;
  return one;
}

// A callback's number is its place plus one, so entries must not be removed or reordered.
std::vector<OnAnswer>& callbacks() {                       // for the run: a host may answer more than once
  static std::vector<OnAnswer> all;
  return all;
}

// The first example gives type "AppUtils", method "openUrl", arguments "S" and result "V". The
// text needs its dot and both brackets, since their positions are used unchecked.
struct Form {                                              // of Android "AppUtils.openUrl(S)V", of iOS "AppUtils.openUrl(url)"
  std::string type, method, arguments, result;
  explicit Form(std::string_view text) {
    const size_t dot = text.find('.'), open = text.find('('), close = text.find(')');
    type = text.substr(0, dot);
    method = text.substr(dot + 1, open - dot - 1);
    arguments = text.substr(open + 1, close - open - 1);
    result = text.substr(close + 1);
  }
};

// next() gives the arguments one by one, the callback where an & stands.
template <class Next>
void arrangeForAndroid(NativeCall& call, const Form& form, Next next) {
  call.arguments = Json::array();
  call.signature = "(";
  for (const char letter : form.arguments) {
    const Json value = next(letter);
    call.arguments.add(letter == 'S' ? Json(value.text()) : Json(value.whole()));
    // The callback's number travels as an integer: "(S&)V" becomes "(SI)V", and callNativeFunc
    // then writes out the S.
    call.signature += letter == '&' ? 'I' : letter;
  }
  call.signature += ")" + form.result;
}

// "url,&done" gives a map with the next value under "url" and the callback's number under "done".
// A "*" in first place makes its value the whole of the arguments, to which later keys are added.
template <class Next>
void arrangeForIos(NativeCall& call, const Form& form, Next next) {
  for (const std::string& key : fields(form.arguments, ',')) {
    const Json value = next(key[0]);
    if (!call.arguments) call.arguments = key == "*" ? value : Json::map();
    if (key != "*") call.arguments.set(key[0] == '&' ? key.substr(1) : key, value);
  }
}

}  // namespace

bool onDesktop() { return machine().kind != "android" && !onIos(); }
bool onIos() { return machine().kind == "ios"; }

// An empty bridge brings back standIn, so there is one to call at any time.
void setBridge(Bridge other) { bridge() = other ? std::move(other) : standIn; }

std::optional<Json> standIn(const NativeCall& call) {
  static Json hooks;                                       // iOS reports a login to those of its start
  Log::info("native call: {}.{}", call.type, call.method);
  if (call.method == "PlatformInitSDK") hooks = call.arguments;
  const Json result = machine().ask(call.method, call.arguments);
  Json to = call.callback;
  if (!to && call.method == "PlatformLogin") to = hooks["login"];
  if (!to && call.method == "PlatformLogout") to = hooks["logout"];
  // Without a callback or without a value there is nothing to report later, so the result goes
  // straight back.
  if (!to || !result) return result;
  // The callback runs from a timer, after the call has returned. The empty Json below still counts
  // as a successful call, unlike an empty optional.
  timers().after(0, [to, result] { hostAnswers(to, result); });
  return Json();
}

void readAnswers() {
  const char* const name = std::getenv("KELVORA_HOST");
  if (!name || !*name) return;
  std::ifstream file(name);
  Json::Error error;
  const Json answers = Json::parse(std::string(std::istreambuf_iterator<char>(file), {}), &error);
  if (error) Log::info("{}:{}: {}", name, error.line, error.message);
  // These fixed answers ignore their arguments and, on the desktop, take precedence over the
  // table's own.
  for (const std::string& operation : answers.fields()) machine().operations[operation] = [value = answers[operation]](const Json&) { return value; };
}

Json callNativeFunc(const NativeCall& call) {
  NativeCall full = call;
  // The inserted name contains an S itself; without the jump over it, the loop would replace that
  // one again without end.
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

void hostAnswers(const Json& number, const Json& value) {
  // Number 0 wraps round to the largest size_t and is refused by the check below, like any number
  // beyond the list.
  const auto at = static_cast<size_t>(number.whole()) - 1;
  if (at >= callbacks().size()) return Log::info("the host answers a call that nobody made: {}", number.text());
  // A copy, because the callback may file another one, and a growing vector moves its entries.
  const OnAnswer call = callbacks()[at];
  // An operation with an & files a number even if the caller gave no callback, so the entry may be
  // empty.
  if (call) Errors::guarded("native answer", [&] { call(value); });
}

Json native(std::string_view name, std::initializer_list<Json> values, OnAnswer then) {
  const auto& all = operations();
  const auto found = std::ranges::find(all, name, &Operation::name);
  if (found == all.end()) throw std::runtime_error("no native operation " + std::string(name));
  if (onDesktop()) {
    const Json result = machine().operations.contains(name) ? machine().ask(name, Json::array(values)) : found->desktop;
    // On the desktop the callback runs before native() returns, and only if there is a value.
    if (then && result) then(result);
    return result;
  }
  const std::string_view text = onIos() ? found->ios : found->android;
  if (text.empty()) return {};
  const Form form(text);
  NativeCall call{form.type, form.method, {}};
  // The number must exist before the arguments are arranged, since next() hands it out at the &.
  if (form.arguments.find('&') != std::string::npos) call.callback = callback(then);
  // An & uses up none of the values, and places beyond the last value get an empty Json.
  const auto next = [&call, &values, at = values.begin()](char mark) mutable {
    if (mark == '&') return call.callback;
    return at == values.end() ? Json() : *at++;
  };
  if (onIos())
    arrangeForIos(call, form, next);
  else
    arrangeForAndroid(call, form, next);
  Json result = callNativeFunc(call);
  // An & as the result means that the returned value is itself the answer, so the callback gets it
  // at once.
  if (form.result == "&" && then) then(result);
  return result;
}
