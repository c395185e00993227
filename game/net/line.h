#pragma once
#include <functional>
#include <string_view>

#include "engine/json.h"

// Where questions go until there is a server: somebody in this process answers them. Nothing is an answer that never comes.
namespace Line {
void answerHere(std::function<Json(std::string_view command, const Json& arguments)>);
}
