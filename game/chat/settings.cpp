// How the player shows in the chat: the ways to all settings, his crown, and the bubble around his words.
#include "game/config/pictures.h"
#include "game/net/ask.h"
#include "game/player/chat_look.h"
#include "game/player/portraits.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr const char *kOn = "ui_hp/button/btn_0513.png", *kOff = "ui_hp/button/btn_0514.png";

class ChatSet : public Dialog {
 public:
  ChatSet() {
    constexpr std::pair<const char*, const char*> kWays[] = {{"btn_black", "BlackList"},
                                                             {"btn_chatBubbleChange", "ChatBubbleChoose"},
                                                             {"btn_vip_set", "ChatSetCrown"},
                                                             {"btn_sign", "SetSign"},
                                                             {"btn_frame", "ChooseFrame"}};
    for (const auto& way : kWays) ui[way.first]["btn"].onTap([dialog = way.second] { openDialog(dialog); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void refresh() override { ui["btn_vip_set"].show(ChatLook::ownCrown() > 0); }
};

class ChatSetCrown : public Dialog {
 public:
  ChatSetCrown() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_choose"].onTap([this] {
      ask(shown, Request("changeUserVipCrown", shows() ? 0 : 1).tell(Tell::Silent).store([](const Reply& reply) {
        ChatLook::setCrown(reply.el(2).as<int>());
      }),
          [this](const Reply&) { refresh(); });
    });
  }

 private:
  static bool shows() { return ChatLook::crown() == 1 || ChatLook::crown() == 2; }
  void refresh() override {
    loadPlayerHead(ui["img_head"]);
    ui["img_wg"].picture(ChatLook::ownCrown() == 2 ? "ui_1334/icon/icon_87.png" : "ui_1334/icon/icon_88.png");
    ui["btn_choose"].picture(shows() ? kOn : kOff);
  }
};

// The plain one is drawn around a word; the others come with theirs, grey while he hasn't got them.
struct Sample {
  const char *name, *locked, *owned;
};
constexpr Sample kSamples[] = {{"默认风格", "ui_1334/images/img_215.png", "ui_1334/images/img_215.png"},
                               {"一球成名", "ui_1334/images/img_620.png", "ui_1334/images/img_619.png"},
                               {"周年庆", "ui_1334/images/img_749.png", "ui_1334/images/img_748.png"},
                               {"圣诞铃铛", "ui_1334/images/img_817.png", "ui_1334/images/img_816.png"},
                               {"春节爆竹", "ui_1334/images/img_830.png", "ui_1334/images/img_829.png"},
                               {"周年庆", "ui_hp/images/img_0393.png", "ui_hp/images/img_0392.png"}};

class ChatBubbleChoose : public Dialog {
 public:
  ChatBubbleChoose() {
    ui["close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    owned.clear();
    all.clear();
    refresh();
    ask(shown, Request("getChatBubble").tell(Tell::Toast), [this](const Reply& reply) {
      for (const Json& row : reply.el(2)) owned.push_back(row["chat_bubble"].as<int>());
      for (const Json& row : reply.el(3))
        if (const int bubble = row["bubble"].as<int>(); bubble >= 0 && bubble < std::ssize(kSamples)) all.push_back(bubble);
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["lst_bubble"], "bubble_item", all, [this](const Widget& cell, int bubble) {
      constexpr Color kOwned{188, 174, 148}, kLocked{151, 151, 151};
      const Sample& sample = kSamples[bubble];
      const bool isOwned = std::ranges::count(owned, bubble) > 0, isPlain = bubble == 0;
      cell["lbl_name"].text(tr(sample.name)).color(isOwned ? kOwned : kLocked);
      cell["img_bubble"].show(isPlain);
      cell["img_bubble1"].picture(isOwned ? sample.owned : sample.locked).show(!isPlain);
      cell["img_lock"].show(!isOwned);
      cell["btn_choose"].picture(bubble == ChatLook::bubble() ? kOn : kOff).enable(isOwned).onTap([this, bubble] { choose(bubble); });
    });
  }

  void choose(int bubble) {
    if (bubble == ChatLook::bubble()) return;
    ask(shown, Request("changeChatBubble", bubble).tell(Tell::Toast).store([bubble](const Reply&) { ChatLook::setBubble(bubble); }),
        [this](const Reply&) { drawAgain(ui["lst_bubble"]); });
  }

  std::vector<int> owned, all;
};

const DialogEntry<ChatSet> ways{"ChatSet", {.layout = "Chat_set"}};
const DialogEntry<ChatSetCrown> crown{"ChatSetCrown", {.layout = "ChatSetCrown"}};
const DialogEntry<ChatBubbleChoose> bubbles{"ChatBubbleChoose", {.layout = "chatBubbleChange"}};

}  // namespace
