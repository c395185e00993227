#include "game/player/new_name.h"

#include "game/ui/question.h"

bool mayBeName(std::string_view name, const char* whenEmpty) {
  const bool isGood = !name.empty() && name.find_first_of("@\\/?!&<>^$'\",| ") == name.npos;
  if (!isGood) tell(Tell::Window, {RTE(tr(name.empty() ? whenEmpty : "不能包含@\\/?!&<>^$'\",|空格等特殊字符"))});
  return isGood;
}
