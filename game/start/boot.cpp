#include "game/start/boot.h"

#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/platform/platform.h"

void boot() {
  Platform::init();
  layouts::setTranslation([](std::string_view text) { return tr(text); });
  renewSession();                                          // first: even the report of a broken configuration needs one
  ConfigData::init();
}
