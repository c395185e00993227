#include "engine/draw/picture.h"
#include "game/platform/lang_manager.h"
#include "tests/stage.h"

TEST_F(Stage, ALanguageHasItsOwnPicturesWhereTheyHaveWords) {
  const AtlasSpot name = pictures::find("city/name_20.png")->spot(), observatory = pictures::find("city/20.png")->spot();
  LangManager::setLang("en_us"), LangManager::install();
  EXPECT_NE(pictures::find("city/name_20.png")->spot(), name);
  EXPECT_EQ(pictures::find("city/20.png")->spot(), observatory);            // the same pixels, not the same again
  LangManager::setLang("zh_tw"), LangManager::install();
  EXPECT_NE(pictures::find("city/name_20.png")->spot(), name);
  LangManager::setLang("zh_cn"), LangManager::install();
}
