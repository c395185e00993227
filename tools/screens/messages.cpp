// Toasts, announcements and the guide over a usual screen, to be looked at.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "game/ui/guide_hand.h"
#include "game/ui/message_manager.h"

namespace {

void showGround() { NamedScreen::find("dialog")->show(); }

const NamedScreen toasts{"toasts",
                         [] {
                           showGround();
                           MessageManager::show_CRITICAL({2});
                           MessageManager::showRTE_ADV({runs("获得|建造加速 x3", {Colors::WHITE, DarkWindowTxtColor::GREEN}),
                                                        runs("获得|元宝 x50", {Colors::WHITE, DarkWindowTxtColor::GOLD})});
                           MessageManager::showRTE_ADV2({runs("林破云|加入麾下", {DarkWindowTxtColor::GOLD, Colors::WHITE})});
                           MessageManager::show("元宝不足！");
                         },
                         0.5};

const NamedScreen broadcasts{"broadcasts",
                             [] {
                               showGround();
                               MessageManager::showSystemBroadcast({RTE("今晚二十二点停机维护，预计一小时，请主公提前下线。", 26, Colors::GREEN)});
                               MessageManager::showPlayerBroadcast(runs("青州牧|林破云|：诚邀各路英雄，共讨洛阳！",
                                                                        {DarkWindowTxtColor::GOLD, DarkWindowTxtColor::GREEN, Colors::WHITE}));
                             },
                             14};

const NamedScreen guide{"guide", [] {
                          showGround();
                          const Widget screen(director().scene());
                          director().update();
                          setGuideWithSpecificClick(screen["btn_fill"]);
                        }};

}  // namespace
