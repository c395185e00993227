#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/json.h"

// The file of the configuration. The client reads a copy in its patch folder, which patches can change; that of a language goes first.
namespace DataBase {
std::string workingCopy(std::string_view file);            // its whole path, after copying the package's when there is none; "" when that fails
bool connect(std::string_view file);                       // again only when the file has changed; a failure is reported
void close();
std::string stamp();                                       // of what the open file holds: another one when it has changed
Json query(const std::string& statement, std::initializer_list<Json> values = {});   // rows with the player's texts; nothing after an error
Json shown(const Json& row);                               // the same row with the player's texts
int execute(const std::string& script);                    // SQLite's code, 0 when all went well
}  // namespace DataBase
