// A damaged download leaves layouts without their parts. Whatever is shown of them then, nothing ends.
#include "engine/ui/layout.h"
#include "tests/stage.h"

namespace {

class DamagedLayouts : public Stage {
 protected:
  ~DamagedLayouts() override {
    Files::dropRoot(folder.path + "/damaged");
    layouts::forget();
  }
  void write(std::string_view text) {
    for (const std::string& path : Files::list("layouts")) folder.put("damaged/" + path, text);
    Files::pushRoot(folder.path + "/damaged");
    layouts::forget();
  }
  void tapEverywhere() {
    for (float y = 60; y < 1334; y += 200)
      for (float x = 60; x < 750; x += 210) {
        running.touches.press(1, {x, y});
        running.touches.lift(1);
        pass(kUpdate);
      }
  }
};

TEST_F(DamagedLayouts, CostOnlyWhatTheyShow) {
  for (const char* const text : {"", R"({"panel": "all", "size": [750, 1334]})"}) {
    write(text);
    load();
    pass(5);
    tapEverywhere();
    for (const std::string& name : DialogList::names()) {
      SCOPED_TRACE(name);
      DialogList::open(name, Args(DialogList::spec(name)->sample));
      tapEverywhere();
      if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
    }
    for (const std::string& error : takeErrors())
      EXPECT_TRUE(error.starts_with("layout ") || error.find("has no part called") != error.npos) << error;
  }
}

}  // namespace
