#pragma once
#include "game/core/memo.h"
#include "game/ui/runs.h"

// What the player is told. A window waits for him, a toast passes by; a report is the toast that begins "报告主公：".
// Letters without a colour or size of their own take those of the place.
enum class Tell { Window, Toast, Report, Silent };
void tell(Tell, const Runs&);
// Above all windows and without a button: a touch closes it, unless it stays; then whoever shows it does, by his end at the latest.
void inform(Scope&, const Runs&, bool stays = false);

// Which window asks. Wood: for light letters, and a touch beside it closes it. Alert: above all windows, for what runs around the game.
enum class Asks { Paper, Wood, Alert };

struct Question {
  std::string title{};
  Runs text{};
  const char *yes = "确定", *no = "取消";                      // no: nullptr for a window with one button
  Memo* skip = nullptr;                                    // the box "do not ask again": ticked with yes, the next time yes runs at once
  Memo* choice = nullptr;                                  // or a box for a choice of the step itself, kept with either answer
  const char* box = "不再显示这条提示";
  Asks by = Asks::Paper;
  const char* ok = "确定";                                   // for yesnook() alone
  const char *yesStyle = "button-gold", *noStyle = "button-wood";
};

// One question, one answer. gone: it left without one, as another window took its place. When the asker ends, so does the question.
void yesno(Scope&, const Question&, Fn yes, Fn no = {}, Fn gone = {});
// With a third answer between the two, whose words are question.ok; without an act of its own it does what yes does.
void yesnook(Scope&, const Question&, Fn yes, Fn no, Fn ok = {});
void insist(Scope&, const Question&, Fn yes, Fn no = {});  // the same for the only way on: it comes back when another window has taken its place
bool isAsking(const Scope&);                               // one of these, and he hasn't answered yet
