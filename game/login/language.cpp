/*
 * Settles the language of the client at the start and lets the player change it later. checkLang()
 * takes the only language on offer or the stored one; where neither exists it speaks the device's
 * language and opens the chooser. Both ways pass through speak(), which sets, stores and installs
 * the language before the caller goes on. A choice within the game goes another way: it is saved,
 * but not installed.
 */
#include "game/login/language.h"

#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/host/system.h"
#include "engine/log.h"
#include "engine/named_screen.h"
#include "engine/ui/check_box.h"
#include "game/config/screen.h"
#include "game/core/game_state.h"
#include "game/platform/lang_manager.h"
#include "game/shell/login_background.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

// The tapped language is only remembered in chosen; it reaches the caller through the button.
class LangChooser : public Dialog {
 public:
  LangChooser() {
    ui["btn_ok"].onTap([this] {
      // Taken out before closing, so it can run only once and may open the next screen.
      const auto then = std::exchange(answer, {});
      close();
      if (then) then(chosen);
    });
  }

 private:
  void open(const Args& args) override {
    answer = args.call(1);
    const auto& languages = LangManager::getLangMap();
    cells = renewCells(ui["list"], "lang_item", languages.size());
    // The first language is ticked when none matches the current one.
    size_t current = 0;
    for (size_t i = 0; i < languages.size(); ++i) {
      cells[i]["name"].text(languages[i].name);
      cells[i]["checkbox"].tick(false);
      cells[i]["checkbox"].as<CheckBox>()->onTick([this, i](bool) { choose(i); });
      cells[i].onTap([this, i] { choose(i); }, SoundType::NONE);
      if (languages[i].code == LangManager::getCurrentLang()) current = i;
    }
    choose(current);
  }

  bool escape() override {                                 // at the very first start there is no way around it
    if (getGameState() == GameState::CHECK_LANG) return false;
    // Closed this way, the caller hears nothing and the language stays.
    close();
    return true;
  }

  void choose(size_t number) {                             // one is always ticked, also when the tap was on that one
    const Language& language = LangManager::getLangMap()[number];
    for (size_t i = 0; i < cells.size(); ++i) cells[i]["checkbox"].tick(i == number);
    chosen = language.code;
    // Title and button speak the language just tapped, so he can read them before he agrees.
    ui["lbl_title"].text(language.title);
    ui["btn_ok"].text(language.ok);
  }

  std::function<void(const Json&)> answer;
  std::string chosen;
  std::vector<Widget> cells;
};
const DialogEntry<LangChooser> entry{"LangChooser", {.layout = "lang_choose"}};

void speak(const std::string& language) {                  // from now on
  Log::info("saveLang: {}", language);
  LangManager::setLang(language);
  store().set("lang", language);
  // Written out at once, so the choice is known at the next start even if the client ends soon.
  store().flush();
  LangManager::install();
}

const NamedScreen screen{"language", [] {
                           // Forgetting the stored language makes checkLang() ask again, provided
                           // more than one is offered.
                           store().set("lang", "");
                           const NodePtr scene = make();
                           scene->setSize(WIN_SIZE());
                           director().run(scene);
                           adaptLoginScene();
                           checkLang([] {});
                         }};

}  // namespace

void checkLang(Fn then) {
  setGameState(GameState::CHECK_LANG);
  LangManager::readLangMap();
  const auto& offered = LangManager::getLangMap();
  // A single language wins over a stored one, which may no longer be on offer.
  const std::string known = offered.size() == 1 ? offered.front().code : store().get("lang");
  const auto done = [then = std::move(then)](bool) {
    // The state moves on before then() runs, so whatever it opens no longer counts as the language
    // check.
    setGameState(GameState::CHECK_LANG_END);
    then();
  };
  if (known.empty()) {
    // Set but not stored: if he leaves without choosing, he is asked again next time.
    LangManager::setLang(LangManager::deviceLang());
    LangManager::install();                                // the chooser speaks it already
    LoginBackground::playLoop(Widget(director().scene()));
    return showChooseLang(done, false);
  }
  speak(known);
  done(false);
}

void showChooseLang(std::function<void(bool)> then, bool inGame) {
  DialogManager.showDialog("LangChooser", [inGame, then = std::move(then)](const Json& language) {
    // At the start the left side is false, so setLangIngame() isn't called and the caller hears
    // false.
    const bool changed = inGame && LangManager::setLangIngame(language.text());
    if (inGame)
      store().flush();
    else
      speak(language.text());
    then(changed);
  });
}
