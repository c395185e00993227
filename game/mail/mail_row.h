#pragma once
#include <optional>
#include <string>

#include "game/mail/mail.h"
#include "game/ui/runs.h"

// What the mail box says of a mail: what has come, and from whom or how it went.
struct MailRow {
  std::string icon{};
  std::optional<int> head{};                               // the writer's, in place of an icon
  Runs title{}, info{};
};
MailRow mailRow(const Mail&);
