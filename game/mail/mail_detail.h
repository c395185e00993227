#pragma once
#include "game/items/items.h"
#include "game/mail/mail.h"
#include "game/ui/dialog.h"

inline constexpr Color kMailInk{63, 39, 22};               // of what is written on the sheet
inline constexpr Color kWonTitle{255, 210, 74}, kLostTitle{255, 154, 128};

// An open mail: its head, and the buttons that lock and delete it. Each kind draws what lies between them.
class MailDetail : public Dialog {
 protected:
  MailDetail();
  void open(const Args&) override;                         // as openMail() opens it
  void refresh() override;                                 // all that the mail itself says; runs again when it has changed
  void closed() override;
  virtual void draw() = 0;
  void change(const char* field, int value);               // of an open mail, whether or not it is still among those that are loaded
  void drawHead(const Json& sent);                         // when that was, and how long it stays
  void drawText(const Runs&);                              // on the sheet, as long as it is
  static void drawLines(const Widget& panel, const Runs&, Stand = kTopLeft);   // the same in any panel, which hides when there is nothing
  void drawRewards(const Items&);                          // what came with it, two in a row

  Mail mail{};
  Json share{};                                            // its number, where another player shares his own mail
  int64_t watcher = 0;                                     // with whose eyes it is seen
};

void openMail(const Mail&, const Json& share = {}, int64_t watcher = 0);
