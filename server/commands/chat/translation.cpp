// A translator who knows no language: he puts what was said in brackets.
#include "server/player.h"

namespace server {
namespace {

const Command answer{"chatTranslate", [](Player&, const Json& given) { return ok("「" + given.el(1).text() + "」"); }};   // not translated

}  // namespace
}  // namespace server
