// What is drawn over portraits: heads with their frames, and the marks of heroes who broke their limits.
#include "game/player/portraits.h"

#include "engine/ui/image.h"
#include "tests/stage.h"

namespace {

// Checks portraits by building bare images on the running scene, passing them to the drawing
// functions and looking at the nodes that result. image() names each node, because frames and
// marks are found by name among the children, and fixes its size so that a picture loaded later
// cannot change the measures the tests rely on. The functions are called twice on the same node,
// since a portrait that is reused must lose what it showed before.
class PortraitsTest : public Stage {
 protected:
  Widget image(const NodePtr& parent, std::string_view name, Size size) {
    const auto node = make<Image>();
    node->setName(name);
    node->setKeepsSize(true);
    node->setSize(size);
    parent->add(node);
    return Widget(node);
  }
};

TEST_F(PortraitsTest, HeadsHaveTheirPictures) {
  // Pictures count from one while heads count from zero, so head 8 is user_09. The padding depends
  // on the form: head 9 is 10 when small but 010 in the bar.
  const struct {
    int head;
    HeadForm form;
    const char* path;
  } kCases[] = {{8, HeadForm::Small, "hero/user_09.jpg"},
                {9, HeadForm::Small, "hero/user_10.jpg"},
                {9, HeadForm::Bar, "hero/user_new_010.png"},
                {0, HeadForm::Large, "hero/biguser_01.png"},
                {0, HeadForm::Server, "hero/newuser_01.png"}};
  for (const auto& row : kCases) EXPECT_EQ(getPlayerHead(row.head, row.form), row.path);
  const Widget head = image(running.scene(), "head", {120, 120});
  loadPlayerHead(head, 15);
  EXPECT_EQ(head.node()->children().size(), 1u);           // its light
  loadPlayerHead(head, 15, HeadForm::Small, {.gray = true});
  EXPECT_TRUE(head.node()->children().empty());
}

TEST_F(PortraitsTest, AFrameLiesOnTheHeadUntilItIsTakenOff) {
  const Widget head = image(running.scene(), "head", {60, 60}), holder = image(running.scene(), "holder", {80, 80});
  head.place({200, 300});
  addHeadFrame(head, 3, holder, "look/frame-1.png");
  const NodePtr frame = holder.node()->child("HeadFrame");
  // The head and the holder have different parents' coordinates to reconcile, so the head's
  // middle, {30, 30} of 60, goes through world coordinates into the holder's.
  EXPECT_EQ(frame->position(), holder.node()->toLocal(head.node()->toWorld({30, 30})));
  EXPECT_FLOAT_EQ(frame->scale().x, 0.5f);
  addHeadFrame(head, 0, holder, "look/frame-1.png");
  // The frame is hidden and stays a child, which is why the node fetched earlier can still be
  // asked.
  EXPECT_FALSE(frame->visible());
}

TEST_F(PortraitsTest, BrokenLimitsShow) {
  const Widget portrait = image(running.scene(), "portrait", {100, 100});
  const Widget first = image(portrait.node(), "h_breakStar1", {9, 9}), second = image(portrait.node(), "h_breakStar2", {9, 9});
  setMightIconByHeroType(portrait, Json::map({{"mighty_type", 1}, {"htype", 1}}));
  EXPECT_TRUE(first.shown());
  EXPECT_FALSE(second.shown());
  // The test never adds a child of this name; the call makes it. With type 0 below it remains and
  // is hidden.
  EXPECT_EQ(portrait.node()->child("mighty")->size(), (Size{32, 48}));
  setMightIconByHeroType(portrait, Json::map({{"mighty_type", 0}, {"htype", 1}}));
  EXPECT_FALSE(first.shown());
  EXPECT_FALSE(portrait.node()->child("mighty")->visible());
}

}  // namespace
