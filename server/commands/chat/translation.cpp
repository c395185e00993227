// A translator who knows no language: he puts what was said in brackets.
#include "server/language.h"
#include "server/player.h"

namespace server {
namespace {

// not translated
const Command answer{"chatTranslate", [](Player&, const Json& given) { return ok("「" + written(given.el(1).text()) + "」"); }};

}  // namespace
}  // namespace server
