// Every dialog with its sample: nothing is reported, no part is missing, no text is cut.
#include "engine/log.h"
#include "engine/ui/label.h"
#include "tests/stage.h"

namespace {

void findCutTexts(const Node& root, std::string& cut) {
  if (!root.visible()) return;
  if (const auto* label = dynamic_cast<const Label*>(&root); label && label->shortened())
    cut += fmt::format("{} \"{}\" ", label->name(), label->text());
  for (const NodePtr& child : root.children()) findCutTexts(*child, cut);
}

class AllDialogs : public Stage, public testing::WithParamInterface<Size> {};

TEST_P(AllDialogs, OpenWithTheirSample) {
  running.setFrame(GetParam());
  running.scene()->setSize(running.fit().scene);
  for (const std::string& name : DialogList::names()) {
    SCOPED_TRACE(name);
    takeLog();
    DialogList::open(name, Args(DialogList::spec(name)->sample));
    pass(0.2);
    for (const std::string& error : takeErrors()) ADD_FAILURE() << error;
    for (const std::string& line : takeLog()) EXPECT_EQ(line.find("has no part called"), line.npos) << line;
    std::string cut;
    findCutTexts(*running.scene(), cut);
    EXPECT_EQ(cut, "");
    if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
  }
}

INSTANTIATE_TEST_SUITE_P(Frames, AllDialogs, testing::Values(Size{750, 1334}, Size{750, 1700}, Size{640, 960}),
                         [](const auto& frame) { return fmt::format("{}x{}", frame.param.width, frame.param.height); });

}  // namespace
