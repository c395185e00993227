#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/json.h"

// A call into the host. Android takes the arguments as a list, typed by the signature; iOS takes them by name.
struct NativeCall {
  std::string type, method;
  Json arguments;
  std::string signature;
};
using Bridge = std::function<std::optional<Json>(const NativeCall&)>;  // no value: the host has no such method
void setBridge(Bridge);                                                // null: a stand-in, which logs the call and answers from machine().operations

void readAnswers();  // into machine().operations, from the file that $KELVORA_HOST names

Json callNativeFunc(const NativeCall&);  // an error when it fails

// What the host calls back with: a text, or named fields. A callback travels to the host as a number.
using OnAnswer = std::function<void(const Json& answer)>;
Json callback(OnAnswer);
void answer(const Json& callback, const Json& value);  // called by the host

// An operation by its name in the table, in the way of this system.
Json native(std::string_view operation, std::initializer_list<Json> arguments = {}, OnAnswer = {});
bool onDesktop();
bool onIos();
