#pragma once
#include <initializer_list>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

// Every text that the player sees passes here: source texts are Chinese, the table of the language gives the others. Write whole texts with places,
// never pieces that are joined: other languages have another order, and blanks. "{1}x{2}" is a text as well, which the table turns into "{1} x{2}".
// A word with two meanings is two keys: behind the rarer one stands a mark that is never shown, "装备〔gear〕".
namespace Texts {
void load(const Json& table);                              // source text to translation
int edition();                                             // another number after each load
const std::set<std::string, std::less<>>& lacking();       // what has been asked for since then, and has no translation
}  // namespace Texts

std::string tr(std::string_view source, std::initializer_list<Json> values = {});   // "{1}级开放"; without values the places stay
std::string trList(std::string_view source, const std::vector<Json>& values);
Json trDb(const Json& value);                              // a column of the configuration: "LangKey(..)_LangArgs(..)" or plain
std::string fill(std::string_view text, const std::vector<Json>& values);   // places only; values are taken literally
std::string amountText(std::string_view name, const Json& count, char sign = 'x');   // "银币x12K"; also "银币*12K"
std::string listText(const std::vector<std::string>& parts,
                     std::string_view sign = "、");   // "a、b、c": "a, b and c". Also "，", "和" and "": "1天2小时"
std::string quoted(const Json& text);                      // what a player has written, as a value for tr(): no "{2}" in it is a place

namespace CommonUtil {
std::string trasnlateSvcStr(std::string_view text);        // texts of the server, with {"langArgs":[..],"langKey":".."} anywhere inside
Json getServerTable(std::string_view text);                // "a=1,b=2"; its values are texts
}  // namespace CommonUtil

// The start of a text that is too wide, and "...". ASCII signs are 1 wide, all others 2. shown: how wide the start is, else most - 3.
std::string getShortName(std::string_view text, int most, std::optional<int> shown = {});
