/*
 * Runs the painter as a program of its own on small folders and checks what it leaves for the
 * client: a table of frames and one packed file of pixels. Each test puts templates, a list of
 * pictures and a small database into a folder, paints, and compares the words and exit status, the
 * table or the pictures as the client loads them. The sizes and places expected follow from the
 * few rectangles in the templates. The format of the pixels is also tested directly, as is a
 * picture of the client's own package.
 */
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <cstdio>
#include <functional>

#include "engine/director.h"
#include "engine/draw/numbered.h"
#include "engine/draw/picture.h"
#include "engine/draw/screen.h"
#include "engine/json.h"
#include "tests/folder.h"
#include "tests/printing.h"

namespace {

// Draws the folder's table "art" for a client whose package it is; gives what the painter says.
std::string paint(const TestFolder& folder, const std::string& options = "") {
  // The painter is expected next to the running test program, whatever the current folder is.
  const auto painter = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "painter";
  // Each folder has its own cache, so no test finds what another has drawn. Errors are joined to
  // the output and the exit status follows as the last line: "0\n" means success without a word.
  const std::string command = "XDG_CACHE_HOME=" + folder.path + "/cache " + painter.string() + options + " " + folder.path + "/art/pictures.json " +
                              folder.path + "/package/art " + folder.path + "/rows.db 2>&1; echo $?";
  std::string said;
  FILE* pipe = popen(command.c_str(), "r");
  // The character is kept as an int, because EOF must differ from the byte 255.
  for (int c = fgetc(pipe); c != EOF; c = fgetc(pipe)) said += static_cast<char>(c);
  pclose(pipe);
  return said;
}

Json frames(const TestFolder& folder) { return Json::parse(folder.get("package/art/pages.json"))["frames"]; }

// The bar has a default width of 20 and needs a colour. Its rectangle starts at 2, 3 and is w - 4
// wide and 5 high, so by default 16 by 5 pixels are painted. The second row's colour holds quotes
// and markup, which must not break the drawing it is filled into.
void putTemplates(const TestFolder& folder) {
  folder.put("art/templates/defs.svg", "<defs/>");
  folder.put("art/templates/bar.svg",
             R"(<svg width="{w=20}" height="10" centre="4 4 {w-2*4} 1"><rect x="2" y="3" width="{w-4}" height="5" fill="{colour}"/></svg>)");
  sqlite3* database = nullptr;
  sqlite3_open((folder.path + "/rows.db").c_str(), &database);
  sqlite3_exec(database,
               "CREATE TABLE item (id, colour); INSERT INTO item VALUES (7, 'red'), (9, '\"/><b>');"
               "CREATE TABLE face (id, words); INSERT INTO face VALUES (1, 'kind:ring size:8'), (2, 'kind:dot')",
               nullptr, nullptr, nullptr);
  sqlite3_close(database);
}

}  // namespace

TEST(Painter, DrawsFamiliesFromListsRowsAndFinishedPictures) {
  const TestFolder folder;
  putTemplates(folder);
  savePng({3, 2, std::vector<uint32_t>(6, 0xff0000ff)}, folder.path + "/done.png");
  // A finished picture takes the place of the one that would be drawn under the same name.
  folder.put("art/finished/a/02.png", folder.get("done.png"));
  // The range keeps its leading zero, and a list shorter than the range starts again. Item 7 has
  // an entry of its own, which goes before the row with the same name. Item 9 gets level 9 / 9 = 1
  // and so the width 40, as places in lists count from 0.
  folder.put("art/pictures.json", R"({"lists": {"two": ["red", "blue"], "widths": [20, 40]}, "pictures": {
    "a/{n}.png": {"draw": "bar", "n": "01..03", "colour": "@two"},   // the third is red again
    "item/7.jpg": {"draw": "bar", "w": 30, "colour": "red"},
    "item/{id}.jpg": {"draw": "bar", "w": "@widths[level]", "rows": "SELECT id, colour, id / 9 AS level FROM item"},
  }})");
  EXPECT_EQ(paint(folder), "0\n");
  const Json all = frames(folder);
  EXPECT_EQ(all.fields(), (std::vector<std::string>{"a/01.png", "a/02.png", "a/03.png", "item/7.jpg", "item/9.jpg"}));
  // Equal pictures share their packed pixels.
  EXPECT_EQ(all["a/01.png"]["packed"], all["a/03.png"]["packed"]);
  // The finished picture is 3 wide, the drawn one would be 16.
  EXPECT_EQ(all["a/02.png"]["at"].el(3).whole(), 3);
  // The clear edge is cut off, and trim tells how much: the rectangle starts at 2, 3. The size
  // stays that of the whole picture, here 30 by 10.
  EXPECT_EQ(all["item/7.jpg"]["trim"], Json::parse("[2, 3]"));
  EXPECT_EQ(all["item/7.jpg"]["size"], Json::parse("[30, 10]"));
  // The third number is worked out from the template: 30 - 2 * 4 = 22.
  EXPECT_EQ(all["item/7.jpg"]["centre"], Json::parse("[4, 4, 22, 1]"));
  EXPECT_EQ(all["item/9.jpg"]["size"], Json::parse("[40, 10]"));
}

TEST(Painter, PutsPicturesTogetherFromPiecesAndOtherDrawings) {
  const TestFolder folder;
  putTemplates(folder);
  // This gradient is shared: both templates below fill their pieces with it.
  folder.put("art/templates/defs.svg", R"(<defs><linearGradient id="ink"><stop stop-color="#000"/></linearGradient></defs>)");
  // The kind from the row chooses the piece. The unused piece asks for a value and a piece that
  // don't exist, which must not matter as long as nothing shows it.
  folder.put("art/templates/sign.svg", R"-(<svg width="30" height="30" viewBox="-15 -15 30 30"><defs>
    <path id="part" d="M-5-5H5V5H-5Z" fill="url(#ink)"/>
    <g id="dot"><use href="#part"/></g>
    <g id="ring"><drawing draw="ring" size="{size=10}" kind="part"/></g>
    <g id="unused"><use href="#missing"/>{unknown}</g>
    </defs><use href="#{kind}"/><use href="#missing" display="none"/></svg>)-");
  // Its window lies far from its drawing and has no say when it is put into another picture; the
  // two are joined at their origins. Its piece has the same name as one in the sign, and each must
  // keep its own.
  folder.put("art/templates/ring.svg", R"-(<svg width="1" height="1" viewBox="40 40 1 1"><defs>
    <path id="part" d="M-{size}-2H{size}V2H-{size}Z" fill="url(#ink)"/>
    </defs><use href="#{kind}"/></svg>)-");
  // The words of a row set several values at once: "kind:ring size:8" gives the kind and the size.
  folder.put("art/pictures.json", R"({"lists": {}, "pictures": {"{id}.png": {"draw": "sign", "rows": "SELECT * FROM face"}}})");
  EXPECT_EQ(paint(folder), "0\n");
  const Json all = frames(folder);
  // The sign's origin lies at 15, 15. The ring's part reaches 8 to the left and 2 up, which gives
  // 15 - 8 = 7 and 15 - 2 = 13.
  EXPECT_EQ(all["1.png"]["trim"], Json::parse("[7, 13]")); // the ring's part, not the sign's, around the same 0 0
  // The dot uses the sign's own part, which reaches 5 both ways: 15 - 5 = 10.
  EXPECT_EQ(all["2.png"]["trim"], Json::parse("[10, 10]"));
}

TEST(Painter, ShowsAPartOfALand) {                         // what can't reach into it is left out
  const TestFolder folder;
  putTemplates(folder);
  folder.put("art/templates/land.svg", R"-(<svg width="30" height="30" viewBox="{x} 900 30 30"><defs>
    <path id="road" d="M0 905H2000V910H0Z"/><path id="tree" d="M-2-2H2V2H-2Z"/></defs>
    <g fill="red"><use href="#road" y="3"/></g><use href="#tree" x="1015" y="925"/><g transform="translate(1000 900)"><use href="#tree" x="20" y="4"/></g></svg>)-");
  // The two lists go in step: "wood" is seen from x 1000 and "plain" from 1500.
  folder.put("art/pictures.json", R"({"lists": {}, "pictures": {"{n}.png": {"draw": "land", "n": ["wood", "plain"], "x": [1000, 1500]}}})");
  EXPECT_EQ(paint(folder), "0\n");
  const Json all = frames(folder);
  // The upper tree stands at y 904 and reaches 2 up, so the paint begins 2 below the window's top
  // at 900. The road crosses the whole width, so nothing is cut on the left.
  EXPECT_EQ(all["wood.png"]["trim"], Json::parse("[0, 2]"));
  // From the top of the upper tree at 902 to the foot of the lower one at 927 makes 25.
  EXPECT_EQ(all["wood.png"]["at"], Json::parse("[0, 0, 30, 25]"));
  // No tree reaches into this window, so the road's height of 5 is left.
  EXPECT_EQ(all["plain.png"]["at"], Json::parse("[0, 0, 30, 5]"));
}

TEST(Painter, GivesLargeWindowsMorePixelsOfSomePictures) {
  const TestFolder folder;
  putTemplates(folder);
  // An entry of "fine" is the beginning of a name, so hero/tall.png gets more pixels and tall.png,
  // drawn alike, does not.
  folder.put("art/pictures.json",
             R"({"fine": ["hero/"], "lists": {}, "pictures": {"{n}.png": {"draw": "bar", "n": ["hero/tall", "tall"], "colour": "red"}}})");
  ASSERT_EQ(paint(folder), "0\n");
  Director program;
  Canvas canvas;
  const PicturePtr fine = pictures::find("hero/tall.png"), plain = pictures::find("tall.png");
  // Goes up and back down again, so that the finer pixels must also be given up when the window
  // shrinks.
  for (const int pixels : {1, 2, 1}) {
    program.setFrame({750.0f * static_cast<float>(pixels), 1334.0f * static_cast<float>(pixels)});
    program.paint(canvas);
    EXPECT_EQ(fine->spot().width, 16 * pixels);
    EXPECT_EQ(fine->spot().height, 5 * pixels);
    EXPECT_EQ(plain->spot().width, 16);
    // These are measured in the picture's own units, so a finer picture keeps its place and size
    // on the screen.
    EXPECT_EQ(fine->inked().width, plain->inked().width);
    EXPECT_EQ(fine->solid().width, plain->solid().width);
  }
  // Asked in the units of the whole picture, clear edge included: the paint starts at x 2, so 1 is
  // still clear.
  EXPECT_EQ(pictures::alphaAt("hero/tall.png", 2, 3), 255);
  EXPECT_EQ(pictures::alphaAt("hero/tall.png", 1, 3), 0);
}

TEST(Painter, KeepsWhatItHasDrawnAndNoticesDamage) {
  const TestFolder folder;
  putTemplates(folder);
  folder.put("art/pictures.json", R"({"lists": {}, "pictures": {"a.png": {"draw": "bar", "colour": "red"}}})");
  EXPECT_EQ(paint(folder), "0\n");
  const std::string first = folder.get("package/art/pictures.zst");
  // One picture was drawn, so the first file found is its copy in the cache.
  const auto kept = std::filesystem::directory_iterator(folder.path + "/cache/kelvora-pictures")->path();
  const auto drawn = std::filesystem::last_write_time(kept);
  EXPECT_EQ(paint(folder), "0\n");
  // An unchanged time shows that the copy was used and not drawn again.
  EXPECT_EQ(std::filesystem::last_write_time(kept), drawn);
  // Three bytes less must be noticed. The picture is then drawn anew, which gives the same result
  // and a newer file.
  std::filesystem::resize_file(kept, std::filesystem::file_size(kept) - 3);
  EXPECT_EQ(paint(folder), "0\n");
  EXPECT_EQ(folder.get("package/art/pictures.zst"), first);
  EXPECT_GT(std::filesystem::last_write_time(kept), drawn);
}

TEST(Painter, TellsTheLineOfAFaultAndKeepsTheOldPictures) {
  const TestFolder folder;
  putTemplates(folder);
  // A good run comes first, so that there are pictures which the faulty list could spoil.
  folder.put("art/pictures.json", R"({"lists": {}, "pictures": {"old.png": {"draw": "bar", "colour": "red"}}})");
  EXPECT_EQ(paint(folder), "0\n");
  // One run has to tell of every fault and not stop at the first. For "d.png" a width of 8 leaves
  // 8 - 2 * 4 = 0 for the centre.
  folder.put("art/pictures.json", R"-({"lists": {}, "pictures": {
    "a.png": {"draw": "barn"},
    "b.png": {"draw": "bar"}, "b2.png": {"colour": "red"},
    "c.png": {"draw": "bar", "colour": "@none"},
    "d.png": {"draw": "bar", "colour": "red", "w": 8},
    "e.png": {"draw": "bar", "colour": "red", "rows": "SELECT id FROM nowhere"},
    "f.png": {"draw": "bar", "colour": "red", "width": 9},
    "g.png": {"draw": "bar", "colour": "url(#rad)"},
  }})-");
  const std::string said = paint(folder), file = folder.path + "/art/pictures.json:";
  EXPECT_EQ(said, file + "2: a.png: there is no template \"barn\"\n" +            //
                      file + "3: b.png: \"colour\" is not given\n" +              //
                      file + "3: b2.png: \"draw\" must name a template\n" + file + "4: c.png: there is no list \"none\"\n" +            //
                      file + "5: d.png: has no room for its centre: 4 4 0 1\n" +  //
                      file + "6: e.png: no such table: nowhere\n" +          //
                      file + "7: f.png: the template \"bar\" has no place for \"width\"\n" + file +
                      "8: g.png: the template \"bar\" has no piece \"rad\"\n1\n");
  // The table is still the one of the good run.
  EXPECT_TRUE(frames(folder)["old.png"]);
  folder.put("art/pictures.json", "{\"lists\": {},\n \"pictures\": [}");
  // The words after the line number are the parser's, so they are not compared.
  EXPECT_TRUE(paint(folder).starts_with(file + "2: ")) << paint(folder);
}

TEST(Painter, WritesWordsInAnotherLanguageAndLeavesOutWhatStaysTheSame) {
  const TestFolder folder;
  putTemplates(folder);
  // The room says how many signs' width the word may take; a longer word in another language has
  // to fit into it.
  folder.put("art/templates/tag.svg",
             R"(<svg width="{w=60}" height="30"><text x="{w/2}" y="24" font-size="20" room="{room=1}" text-anchor="middle">{word}</text></svg>)");
  // The last entry makes its width depend on the word: letters() counts those of the translation,
  // so "Farms" gives 5 * 10 = 50.
  folder.put("art/pictures.json", R"({"lists": {}, "pictures": {
    "new.png": {"draw": "tag", "word": "新"}, "old/{n}.png": {"draw": "tag", "n": [1, 2], "word": "新"},
    "wide.png": {"draw": "tag", "word": "新", "room": 3}, "an/other.png": {"draw": "tag", "word": "新"},
    "seal.png": {"draw": "tag", "word": "令"}, "digit.png": {"draw": "tag", "word": "7"}, "bar.png": {"draw": "bar", "colour": "red"},
    "name.png": {"draw": "tag", "rows": "SELECT '农田' AS word, letters('农田') * 10 AS w"},
  }})");
  const std::string signs = " --signs " + folder.path + "/signs.json";
  // A word without an entry is a fault that names the word and a picture showing it, while "" says
  // on purpose that the sign stays.
  folder.put("signs.json", R"({"新": "New", "令": ""})");
  EXPECT_EQ(paint(folder, signs), folder.path + "/signs.json: \"农田\": \"\" is missing, for name.png. A word with \"\" stays as it is painted\n1\n");
  folder.put("signs.json", R"({"新": "New", "新 an/other.png": "", "新 old/*": "", "新 old/2.png": "Old", "令": "", "农田": "Farms"})");
  EXPECT_EQ(paint(folder, signs), "0\n");
  const Json english = frames(folder);
  // What would look as before is left out: the seal, the digit, the bar, an/other.png and
  // old/1.png.
  EXPECT_EQ(english.fields(), (std::vector<std::string>{"name.png", "new.png", "old/2.png", "wide.png"}));
  const auto width = [&](const char* name) { return english[name]["at"].el(3).whole(); };
  EXPECT_LE(width("new.png"), 21);                         // in the room of the sign
  // With room for three signs the same word may become wider than a single sign.
  EXPECT_GT(width("wide.png"), 30);
  EXPECT_EQ(english["name.png"]["size"].el(1).whole(), 50);

  folder.put("others.json", R"({"新": "New", "新 an/other.png": "", "新 old/*": "", "新 old/2.png": "Old", "令": "", "農田": "Farms"})");
  // With --as, pictures that come out the same with the other table are left out too. That table
  // has no entry for the word in name.png, so this one remains.
  EXPECT_EQ(paint(folder, signs + " --as " + folder.path + "/others.json"), "0\n");
  EXPECT_EQ(frames(folder).fields(), std::vector<std::string>{"name.png"});
}

TEST(Painter, NumbersTheColoursOfAPicture) {
  // 256 and 65536 are the most colours that a number of one or two bytes can tell apart, so each
  // is tried together with one more.
  for (const uint32_t colours : {1, 256, 257, 65536, 65537}) {
    std::vector<uint32_t> pixels(70000);
    // The factor is odd, so multiplying modulo 2^32 never makes two colours equal. With 70,000
    // pixels even the largest number of colours is reached.
    for (uint32_t i = 0; i < pixels.size(); ++i) pixels[i] = i % colours * 2654435761U;
    std::vector<uint32_t> read(pixels.size()), fewer(pixels.size() - 1);
    const std::string written = numbered::write(pixels);
    EXPECT_TRUE(numbered::read(written, read) && read == pixels) << colours;
    // Reading has to refuse a target of another size and a text that is cut off.
    EXPECT_FALSE(numbered::read(written, fewer) || numbered::read(written.substr(0, 3), read)) << colours;
  }
}

TEST(Painter, PaintsWhatTheClientReadsAndDamageShowsAsAMissingPicture) {
  using Change = std::function<void(std::string & table, std::string & pixels)>;
  // The text looked for must be in the table as it is written there; if it is missing, replace
  // throws.
  const auto inTable = [](std::string from, std::string to) -> Change {
    return [=](std::string& table, std::string&) { table.replace(table.find(from), from.size(), to); };
  };
  const std::pair<const char*, Change> cases[] = {
      {"whole", [](std::string&, std::string&) {}},
      {"cut", [](std::string&, std::string& pixels) { pixels.resize(pixels.size() - 3); }},
      {"a bit changed", [](std::string&, std::string& pixels) { pixels[pixels.size() / 2] ^= 1; }},
      {"no file", inTable("pictures.zst", "nowhere.zst")},
      {"beyond the file", inTable("[0, ", "[9000000000000000000, 1")},
      {"too long", inTable("[0, ", "[0, 1000000000000")},
      {"larger than packed", inTable("16, 5]", "2000, 2000]")},
      {"larger than anything", inTable("16, 5]", "1e30, 1e30]")},
  };
  const Director program;
  // Half of the damage is in the pixels or their file and the rest in numbers of the table. Either
  // way the client has to show a missing picture and not read or reserve beyond bounds.
  for (const auto& [what, change] : cases) {
    const TestFolder folder;
    putTemplates(folder);
    // Each case has a picture name of its own, so none can be answered with the picture of
    // another.
    const std::string name = std::string(what) + ".png";
    folder.put("art/pictures.json", R"({"lists": {}, "pictures": {")" + name + R"(": {"draw": "bar", "colour": "red"}}})");
    ASSERT_EQ(paint(folder), "0\n");
    std::string table = folder.get("package/art/pages.json"), pixels = folder.get("package/art/pictures.zst");
    change(table, pixels);
    folder.put("package/art/pages.json", table);
    folder.put("package/art/pictures.zst", pixels);

    const bool whole = std::string_view(what) == "whole";
    // A damaged picture is still an object that may be asked: it says that it is missing, is 0
    // wide and has an alpha of 0.
    const PicturePtr picture = pictures::find(name);
    EXPECT_EQ(picture->spot().width, whole ? 16 : 0) << what;
    EXPECT_EQ(picture->missing(), !whole) << what;
    EXPECT_EQ(pictures::alphaAt(name, 2, 3), whole ? 255 : 0) << what;
    EXPECT_EQ(pictures::alphaAt(name, 1, 3), 0) << what;
  }
}

TEST(Pictures, KnowTheAlphaOfAPaintedPictureWithAShadow) {
  EXPECT_EQ(pictures::alphaAt("look/button-gold.png", 64, 30), 255);
  // The shadow may leave a trace in the corner, so a little alpha is allowed there. Outside the
  // picture it is exactly 0.
  EXPECT_LT(pictures::alphaAt("look/button-gold.png", 0, 0), 20);
  EXPECT_EQ(pictures::alphaAt("look/button-gold.png", 64, -1), 0);
}
