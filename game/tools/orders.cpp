// Small orders of the developers' consoles, for what belongs to no screen.
#include "game/config/patches.h"
#include "game/core/codec.h"
#include "game/core/listeners.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/platform/config.h"
#include "game/player/session_loading.h"
#include "game/shell/console_order.h"

namespace {

constexpr std::pair<const char*, bool*> kSwitches[] = {{"COMMAND_DEBUG", &COMMAND_DEBUG},
                                                       {"EVENT_DEBUG", &EventCenter::EVENT_DEBUG},
                                                       {"MEM_USAGE_LOG", &Config::MEM_USAGE_LOG},
                                                       {"ENABLE_SVC_CFG", &Config::ENABLE_SVC_CFG}};

void turn(const std::string& name, const std::string&, const Print& print) {                 // on, or off again
  std::string known;
  for (const auto& [word, on] : kSwitches) {
    if (word == name) return print(fmt::format("{}: {}", name, *on = !*on));
    known += std::string("\n") + word;
  }
  refuseOrder("没有这个开关，可用的有：{1}", known);
}

void scramble(const std::string& word, const std::string& rest, const Print& print) {        // as a patch holds it behind "vorn_db"
  print(Codec::dataEncrypt(rest.empty() ? word : word + " " + rest, Config::getPatchKey()));
}

const ConsoleOrder entries[] = {{"switch", "NAME", turn},
                                {"scramble", "TEXT", scramble},
                                {"config", "", [](const std::string&, const std::string&, const Print&) { ConfigData::initServerCfg(); }},
                                {"deletedb", "", [](const std::string&, const std::string&, const Print&) { DBHotUpdate::deleteDataBaseDir(); }}};

}  // namespace
