// A golden button does something. What can only refuse now is grey, and still says why.
#include "engine/ui/button.h"
#include "game/shell/game_ui.h"
#include "game/ui/message_manager.h"
#include "tests/stage.h"

namespace {

std::vector<NodePtr> golden(const Node& root) {
  std::vector<NodePtr> all;
  for (const NodePtr& child : root.children()) {
    if (!child->visible()) continue;
    const auto button = std::dynamic_pointer_cast<Button>(child);
    if (button && button->enabled() && !button->grey() && button->picture() && button->picture()->name() == "look/button-gold.png")
      all.push_back(button);
    for (const NodePtr& deeper : golden(*child)) all.push_back(deeper);
  }
  return all;
}

class GoldenButtons : public Stage, public testing::WithParamInterface<const char*> {
 protected:
  void closeAll() {
    for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info}) hostOf(host).closeAllDialog();
    MessageManager::purgeMessages();
    if (GameUI::getCurUIName() != "City") GameUI::switchUI("City");         // some lead on to the map, or into a fight
    pass(0.1);
  }
  std::vector<NodePtr> open(const std::string& name) {
    closeAll();
    DialogList::open(name, Args(DialogList::spec(name)->sample));
    pass(0.5);
    const Dialog* const dialog = DialogList::shown(name);
    return dialog ? golden(*dialog->root().node()) : std::vector<NodePtr>();
  }
};

TEST_P(GoldenButtons, DoMoreThanRefuse) {
  // These read first what he has typed, ask the web back-end, which isn't there, or insist on an answer.
  constexpr std::string_view kOthers[] = {"Bag_changePassword", "Bag_inputPassword", "Bag_setPassword", "LoginAccount",
                                          "ServerNotice",       "personal_mail",     "UpdateNotice",    "YesNoOK"};
  constexpr size_t kRows = 6;                              // of a list
  enterCity(GetParam());
  keepPeace();
  for (const std::string& name : DialogList::names()) {
    const DialogSpec& spec = *DialogList::spec(name);
    if (spec.host == Host::Main || std::string_view(spec.layout) == "Kit" || std::ranges::count(kOthers, name) > 0) continue;
    SCOPED_TRACE(name);
    for (size_t number = 0; number < kRows; ++number) {
      const std::vector<NodePtr> buttons = open(name);
      ASSERT_FALSE(isShow("YesNoOK")) << "it would cover all that follow\n" << shownTexts();
      if (number >= buttons.size()) break;
      if (!outOfReach(*buttons[number]).empty()) continue;
      MessageManager::purgeMessages();
      server.forgetAsked();
      tap(Widget(buttons[number]));
      pass(0.1);
      const bool isTold = MessageManager::isSpeaking() || isShow("InfoWindow"), isAsked = part("btn_no").shown();
      EXPECT_FALSE(isTold && !isAsked && server.asked().empty() && isShow(name)) << name << " " << buttons[number]->name() << "\n" << shownTexts();
      takeErrors();                                        // of samples that lead nowhere
    }
  }
  closeAll();
}

INSTANTIATE_TEST_SUITE_P(Lords, GoldenButtons, testing::Values("rich", "beginner"));

}  // namespace
