#include "game/shell/developer_tools.h"

#include "engine/director.h"
#include "engine/log.h"

namespace {

struct Entry {
  const bool& isOn;
  Fn show;
};
std::vector<Entry>& tools() {
  static std::vector<Entry> all;                           // they enter themselves before main() starts
  return all;
}

}  // namespace

Tool::Tool(const bool& isOn, Fn show) { tools().push_back({isOn, std::move(show)}); }

void showTools() {
  if (!director().scene()) return;
  for (const Entry& tool : tools())
    if (tool.isOn) Errors::guarded("tools", tool.show, Errors::Harm::Slight);
}
