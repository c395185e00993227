/*
 * Checks that changing the language swaps pictures with words on them and leaves wordless ones at
 * their old place in the atlas. A change takes setLang() and then install().
 */
#include "engine/draw/picture.h"
#include "engine/figure.h"
#include "game/platform/lang_manager.h"
#include "tests/stage.h"

TEST_F(Stage, ALanguageHasItsOwnPicturesWhereTheyHaveWords) {
  const AtlasSpot name = pictures::find("city/name_20.png")->spot(), observatory = pictures::find("city/20.png")->spot();
  LangManager::setLang("en_us"), LangManager::install();
  EXPECT_NE(pictures::find("city/name_20.png")->spot(), name);
  EXPECT_EQ(pictures::find("city/20.png")->spot(), observatory);            // the same pixels, not the same again
  LangManager::setLang("zh_tw"), LangManager::install();
  EXPECT_NE(pictures::find("city/name_20.png")->spot(), name);
  EXPECT_EQ(Figure::of("login_banners")->movement({}).pictures.front(), pictures::find("login/banner-1.png"));
  // Puts the first language back, as pictures are shared beyond this test.
  LangManager::setLang("zh_cn"), LangManager::install();
}
