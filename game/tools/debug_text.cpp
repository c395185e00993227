// A long text, line by line: what a server or a file holds.
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "game/core/rows.h"
#include "game/ui/dialog.h"

namespace {

class DebugText : public Dialog {
 public:
  DebugText() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    const auto list = ui["sv_info"].as<ListView>();
    // Lines of an earlier opening would otherwise stay above the new ones.
    list->removeChildren();
    // The text comes as the first argument, and each of its lines becomes a label of its own.
    for (const std::string& line : fields(given.el(1).text(), '\n')) {
      const auto label = make<Label>(line, TextStyle{.size = 25});
      label->setSlot({.x = Side::Left});
      list->add(label);
    }
    // Back to the start, once the labels are in.
    list->jumpTo({0, 0});
  }
};
const DialogEntry<DebugText> entry{"DebugText", {.layout = "DebugText", .sample = {"{\n  \"name\": \"value\"\n}"}}};

}  // namespace
