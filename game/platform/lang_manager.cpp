/*
 * Keeps the list of offered languages and switches files and texts to the chosen one. readLangMap
 * fills the list, setLang names the language, and install puts its folders among the file roots
 * and then loads its texts. A choice made during play goes to the store and to the current code
 * only, so the shown language and its folder stay matched until the next start.
 */
#include "game/platform/lang_manager.h"

#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/draw/picture.h"
#include "engine/figure.h"
#include "engine/host/system.h"
#include "engine/log.h"
#include "engine/ui/layout.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/message_handler.h"
#include "game/platform/platform.h"

namespace {

struct State {
  // One entry from the start, and readLangMap refuses an empty list, so the list isn't empty at
  // any time.
  std::vector<Language> offered{{"zh_cn", "简体中文", "选择语言", "确定"}};
};
AppState<State> my;
struct {
  std::string current, shown, installed;
} now;

}  // namespace

void LangManager::readLangMap() {
  std::vector<Language> offered;
  for (const Json list = decoded(Platform::callNativeSelfFunc("getLanguageMap")); const Json& row : list)
    if (row.size() == 4 && Files::staysInside(row.el(1).text()))
      offered.push_back({row.el(1).text(), row.el(2).text(), row.el(3).text(), row.el(4).text()});
  if (offered.empty()) return Log::line("the host's list of languages can't be read");
  my->offered = std::move(offered);
}

const std::vector<Language>& LangManager::getLangMap() { return my->offered; }
std::string LangManager::getCurrentLang() { return now.current; }
std::string LangManager::getShownLang() { return now.shown; }
std::string LangManager::getLangDir() { return "lang/" + now.shown + "/"; }

std::string LangManager::getBaseLangsToString() {
  std::string all;
  for (const Language& language : my->offered) addField(all, language.code);
  return all;
}

// "en_gb" gives "en_us", "zh_hk" gives "zh_tw", and "fr" falls back to "zh_cn" with a line in the
// log.
std::string LangManager::deviceLang() {
  const std::string& device = machine().language;
  if (device.starts_with("en")) return "en_us";
  if (device == "zh_tw" || device == "zh_hk" || device == "zh_mo") return "zh_tw";
  if (!device.starts_with("zh")) Log::line("don't support local lang, use zh_cn as default");
  return "zh_cn";
}

void LangManager::setLang(std::string_view code) { now.current = now.shown = code; }

bool LangManager::setLangIngame(std::string_view code) {
  if (std::ranges::find(my->offered, code, &Language::code) == my->offered.end()) return false;
  store().set("lang", code);
  // With "zh_cn" current, choosing "en_us" returns true, and choosing it again returns false.
  return std::exchange(now.current, std::string(code)) != code;
}

void LangManager::install() {
  // The old roots are dropped by their remembered name, since now.shown may already be another
  // language.
  if (!now.installed.empty()) {
    Files::dropRoot(now.installed);
    Files::dropRoot(now.installed + "res");
  }
  now.installed = "res/" + getLangDir();
  Files::pushRoot(now.installed + "res");
  Files::pushRoot(now.installed);
  // Has to follow the new roots, as Lang.json is looked up through them.
  loadTexts();
}

void LangManager::loadTexts() {
  Json::Error error;
  // A missing file counts as an empty table. An error in the file is logged, and loading goes on
  // with what the parser returned.
  const Json table = Json::parse(Files::read("Lang.json").value_or("{}"), &error);
  if (error) Log::info("Lang.json:{}: {}", error.line, error.message);
  Texts::load(table);
  layouts::forget();
  pictures::forget();
  Figure::forgetAll();                                     // they hold pictures
}
