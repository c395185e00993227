// Nothing that a player reads is left in Chinese.
#include "engine/ui/layout.h"
#include "game/core/texts.h"
#include "tests/stage.h"
#include "tools/languages/collect.h"

namespace {

Json tableOf(const char* language) { return Json::parse(*Files::read(fmt::format("lang/{}/Lang.json", language))); }

TEST_F(Stage, LanguagesLackNoText) {
  const auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
  const FoundTexts texts = collectTexts(program.parent_path().parent_path(), program / "package/res/db/game.db");
  for (const char* language : {"en_us", "zh_tw"})
    for (const std::string& line : compare(texts, tableOf(language)).lacking) ADD_FAILURE() << language << " lacks\n" << line;

  for (const char* language : {"en_us", "zh_tw"}) {        // nor one that code puts together
    Texts::load(tableOf(language));
    layouts::forget();
    for (const std::string& name : layouts::names()) layouts::make(name);
    for (const std::string& name : DialogList::names()) {
      if (DialogList::spec(name)->layout == std::string_view("Kit")) continue;             // no player's
      DialogList::open(name, Args(DialogList::spec(name)->sample));
      pass(kUpdate);
      if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
    }
    for (const std::string& text : Texts::lacking()) ADD_FAILURE() << language << " lacks " << text;
  }
  Texts::load({});
  layouts::forget();
}

TEST(Languages, MissATextWhereverAPlayerMayReadIt) {
  FoundTexts texts;
  addCode(texts, R"code(
    // "注释" is for us, and so is '"' a sign
    tell(tr("已有"), "第一行\n"
                     R"(第"二"行)");
    Json::parse(R"({"name": "名", "count": 2})");
    Log::info("日志");                                     // not translated
  )code",
          "a.cpp");
  EXPECT_EQ(compare(texts, Json::map({{"已有", "Known"}, {"旧", "Old"}, {"{1} {2}", "{2} {1}"}})).lacking,
            (std::vector<std::string>{R"( "名": "",   // a.cpp:5)", R"( "第一行\n第\"二\"行": "",   // a.cpp:3)"}));
}

}  // namespace
