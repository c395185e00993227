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
  std::string signature{};
  Json callback{};                                         // the one of the arguments that the host answers to, if there is one
};
using Bridge = std::function<std::optional<Json>(const NativeCall&)>;   // no value: the host has no such method
void setBridge(Bridge);                                    // null: the stand-in
std::optional<Json> standIn(const NativeCall&);            // where no host is: answers from machine().operations, by the name of the method
void readAnswers();                                        // into machine().operations, from the file that $KELVORA_HOST names
Json callNativeFunc(const NativeCall&);                    // an error when it fails

// What the host calls back with: a text, or named fields. A callback travels to the host as a number.
using OnAnswer = std::function<void(const Json& answer)>;
Json callback(OnAnswer);
void hostAnswers(const Json& callback, const Json& value);

// An operation by its name in the table, in the way of this system.
Json native(std::string_view operation, std::initializer_list<Json> arguments = {}, OnAnswer = {});
bool onDesktop();
bool onIos();
