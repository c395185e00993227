/*
 * Builds the cell for one line of the chat: a pause, a word of the server, or what a player has
 * said with head, bubble and translation. makeChatRow() chooses among the three. For a player, the
 * style of his bubble decides picture, padding and letter colour, and links.cpp supplies the text
 * and what a touch opens. drawBubble() runs again on the same cell when a text is translated or
 * turned back, so it sets all that depends on the text each time.
 */
#include "game/chat/rows.h"

#include "engine/ui/layout.h"
#include "game/chat/links.h"
#include "game/chat/player_menu.h"
#include "game/chat/words.h"
#include "game/config/config_data.h"
#include "game/core/time_text.h"
#include "game/platform/user.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/player/translation.h"

namespace {

// The bubbles that players wear, and those of the state and the world for all others. What hangs on a bubble keeps its text away.
struct Bubble {
  // An empty charm means there is none; its widget is then hidden.
  const char *own, *others, *charm;
  float hangs;
};
constexpr const char *kState = "ui_1334/images/img_215.png", *kWorld = "ui_1334/images/img_216.png";
// The place in this list is the number that a message carries as "chat_bubble", so the order is
// fixed. lettersOf() also takes the last one for the cloud, which a bubble added behind it would
// change.
constexpr Bubble kBubbles[] = {{kState, kState, "ui_1334/images/img_217.png", 0},
                               {"ui_1334/images/img_621.png", "ui_1334/images/img_634.png", "ui_1334/images/img_618.png", 26},
                               {"ui_1334/images/img_752.png", "ui_1334/images/img_751.png", "ui_1334/images/img_750.png", 26},
                               {"ui_1334/images/img_818.png", "ui_1334/images/img_815.png", "ui_1334/images/img_814.png", 34},
                               {"ui_1334/images/img_828.png", "ui_1334/images/img_827.png", "ui_1334/images/img_826.png", 34},
                               {"ui_hp/images/img_0391.png", "ui_hp/images/img_0390.png", "", 0}};
constexpr Bubble kWorldBubble{kWorld, kWorld, "ui_1334/images/img_218.png", 12};
constexpr Color kGoldLink{255, 224, 120};
constexpr float kMostOwn = 565, kMostOthers = 512;         // as wide as a bubble may be; beside the others' is room for a button

bool isWorld(const Message& message) { return message.channel() == ChannelType::WORLD; }
// In the world channel nobody's message counts as his own, so even what he said himself stands
// there like that of others.
bool isOwn(const Message& message) { return !isWorld(message) && message.speaker().uid() == User::profile().uid(); }
int styleOf(const Message& message) {                      // 0: none of his own
  // With six bubbles 1 to 5 are taken as they are; 6, or a number below zero, falls back to 0 and
  // can't reach past the list.
  const int style = message.row["chat_bubble"].as<int>();
  return style > 0 && style < std::ssize(kBubbles) ? style : 0;
}

Color lettersOf(const Message& message) {
  constexpr Color kInk{77, 45, 0}, kWorldInk{255, 241, 148}, kCloudInk{95, 66, 23};
  const int style = styleOf(message);
  const bool isCloud = style == std::ssize(kBubbles) - 1;
  return bubbleColor(style, !isWorld(message) ? kInk : isCloud ? kCloudInk : kWorldInk);
}

Widget drawText(const Widget& panel, const Runs& text, float width) {
  // The panel gets its measured size first, so the text needs no shrinking when it is written.
  panel.size(textSize(text, width));
  write(panel, text, {.shrink = false});
  return panel;
}

void drawHead(const Widget& head, const Message& message) {
  const int64_t frame = message.row["new_inner_frame"].whole();
  loadPlayerHead(head["face"], message.speaker().head());
  // A frame that the tables don't know is drawn as 0.
  addHeadFrame(head["face"], ConfigData::find("new_inner_frame", frame) ? static_cast<int>(frame) : 0, head["frame"], "look/portrait-own.png");
  const bool isSecond = message.row["u_vip_crown"].whole() == 2;
  // A record without this field shows the crown too; it is hidden only when the field is there and
  // says no.
  head["crown"]
      .picture(isSecond ? "ui_1334/icon/icon_87.png" : "ui_1334/icon/icon_88.png")
      .show(!message.row["u_vip_crown"] || message.row["u_vip_crown"].flag());
}

void drawBubble(const Widget& row, const Message& message) {
  constexpr float kSprig = 18;                             // before a text it would cover the first letter
  const int style = styleOf(message);
  const bool own = isOwn(message);
  const Bubble& bubble = style == 0 && isWorld(message) ? kWorldBubble : kBubbles[style];
  const Widget back = row["pnl_back"], inner = back["inner"];
  back["img_bg"].picture(own ? bubble.own : bubble.others);
  back["Image_21"].picture(bubble.charm).show(*bubble.charm);
  // The side where the charm hangs, left for his own and right for others, gets 20 and what hangs
  // there. Style 1 makes 46. His own style 0 makes 38, as its charm hangs 0 but kSprig asks for
  // 18; for others the same style stays at 20.
  Arrangement room = inner.node()->arrangement();
  (own ? room.padding.left : room.padding.right) = 20 + (own && *bubble.charm ? std::max(kSprig, bubble.hangs) : bubble.hangs);
  inner.node()->setArrangement(room);

  const Color letters = lettersOf(message);
  // Holds copies of message and widget, as it is called long after this function has returned.
  const Fn open = [message, back] { openLink(message, back); };
  // Light letters mean a dark ground and dark ones paper: kInk with its red of 77 gives Paper,
  // kWorldInk with 255 gives Dark. The link colour follows from that.
  Runs text = chatRuns(message, 24, letters, letters.red > 128 ? Ground::Dark : Ground::Paper, open);
  if (letters.red > 128)                                   // blue and purple drown in a coloured bubble
    for (Run& run : text)
      if (run.tap && run.color != letters) run.color = style > 0 ? kGoldLink : Colors::WHITE;
  // Put in front only after the links are coloured, so the picture is no part of them, but before
  // the text is measured, so the bubble has room for it.
  if (isWorld(message)) text = Runs{RIE("ui/images/img_578.png")} + text;
  drawText(inner["pnl_text"], text, (own ? kMostOwn : kMostOthers) - room.padding.left - room.padding.right);
  // With a link the whole bubble can be touched, not just the coloured words.
  if (isLink(message)) back.onTap(open);
}

// The scope is kept by reference in the tap, so it must outlive the row.
void offerTranslation(Scope& scope, const Widget& row, const Message& message) {
  const Widget other = row["btn_translate"], original = row["btn_translateRevert"];
  setTranslateBtnVisible({other});
  other.onTap([&scope, row, other, original, message] {
    doTranslate(scope, message.text(), [row, other, original, message](const std::string& text) {
      // Only the text is replaced in the copy; type and data stay, so a link still leads to the
      // same place. The untouched message is kept for the way back, which needs no new request.
      Message translated = message;
      translated.row.set("msg", text);
      drawBubble(row, translated);
      other.hide();
      original.show();
    });
  });
  original.onTap([row, other, original, message] {
    drawBubble(row, message);
    other.show();
    original.hide();
  });
}

NodePtr pauseRow(int64_t when) {
  const NodePtr row = layouts::make("Chat_item_time");
  Widget(row)["lbl_time"].text(dateClock(when));
  return row;
}

NodePtr serverRow(const Message& message) {
  constexpr int kOtherServers = 10000;                     // message types from here on
  const NodePtr node = layouts::make("Chat_sys_item");
  const Widget row(node), text = row["pnl_text"];
  const Fn open = [message, row] { openLink(message, row); };
  row["lbl_title"].text(tr(message.type() >= kOtherServers ? "【跨服战】" : "【系统】"));
  // The width is read from the layout before drawText() gives the panel its new size.
  drawText(text, chatRuns(message, 24, Colors::WHITE, Ground::Dark, open), text.size().width);
  if (isLink(message)) row.onTap(open);
  return node;
}

}  // namespace

NodePtr makeChatRow(Scope& scope, const Chat::Line& line) {
  const Message& message = line.message;
  // Asked first, because the message of such a line is empty and has nothing to draw.
  if (line.pause) return pauseRow(line.pause);
  if (message.ofServer()) return serverRow(message);
  const NodePtr node = layouts::make(isOwn(message) ? "Chat_item_my" : "Chat_item");
  const Widget row(node), head = row["head"];
  write(row["pnl_info"], oneLine(speakerOf(message), row["pnl_info"].size().width), isOwn(message) ? kRight : kLeft);
  drawHead(head, message);
  head.onTap([head, message] { openPlayerMenu(head, message.speaker()); });
  drawBubble(row, message);
  // His own words in the world channel get the button as well, since isOwn() is false there.
  if (!isOwn(message)) offerTranslation(scope, row, message);
  return node;
}
