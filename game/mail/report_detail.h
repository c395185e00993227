#pragma once
#include "game/mail/mail_detail.h"
#include "game/mail/report_cache.h"

// An open report. What it says in full is fetched; it can be shared, and its fight watched again.
class ReportDetail : public MailDetail {
 protected:
  ReportDetail(Report, const char* sharing);               // the command that shares it
  void open(const Args&) override;
  void refresh() override;
  virtual void take(const Reply&) = 0;                     // what has been fetched; a refresh follows
  virtual void refused() { close(); }

  Json fight{};                                            // the number of its log, once it is known; nothing: there is none to watch

 private:
  Report kind;
};
Runs placeLink(const Json& castleId);                      // "[123,456]", which leads there; nothing for no place
