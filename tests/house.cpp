// What the sources themselves must keep to, so that a file is found where one looks for it.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <unordered_set>

#include "engine/data/database.h"
#include "engine/data/files.h"
#include "engine/draw/picture.h"
#include "engine/ui/layout.h"
#include "engine/usual.h"
#include "game/ui/dialog.h"

namespace {

namespace fs = std::filesystem;

// /proc/self/exe is the link that Linux keeps to the running program. The first parent_path()
// drops the program's name, the other two climb two folders: /tree/a/b/tests gives /tree. A
// program built deeper or higher would look for the sources in the wrong place.
fs::path home() { return fs::canonical("/proc/self/exe").parent_path().parent_path().parent_path(); }   // the tree that this program was built in

// Goes through subfolders too and gives full paths, in no fixed order. A missing folder throws, so
// a test fails instead of passing over nothing.
std::vector<fs::path> filesIn(const char* folder) {
  std::vector<fs::path> all;
  for (const auto& entry : fs::recursive_directory_iterator(home() / folder))
    if (entry.is_regular_file()) all.push_back(entry.path());
  return all;
}
std::vector<fs::path> sources() { return filesIn("game"); }
std::vector<fs::path> code() {                             // without what is told about it
  std::vector<fs::path> all = sources();
  std::erase_if(all, [](const fs::path& file) { return file.extension() == ".md"; });
  return all;
}

// A file that cannot be opened reads as empty text, without an error.
std::string read(const fs::path& file) {
  std::ifstream stream(file);
  return {std::istreambuf_iterator<char>(stream), {}};
}

std::vector<std::string> includesOf(const fs::path& file) {    // of the project: "engine/json.h"
  constexpr std::string_view kStart = "#include \"";
  std::vector<std::string> all;
  std::istringstream lines(read(file));
  for (std::string line; std::getline(lines, line);)
    if (line.starts_with(kStart)) all.push_back(line.substr(kStart.size(), line.rfind('"') - kStart.size()));
  return all;
}

// Takes letters, digits, _ and - after each find of start, keeping order and repeats. If then is
// given, it must follow at once: with [" and "] the text ["lv"] gives lv, but ["a b"] stops at the
// blank and gives nothing. Without it an empty word counts too, so the size of the result tells
// how often start was found.
std::vector<std::string> wordsAfter(const std::string& text, std::string_view start, std::string_view then = "") {   // up to the next sign
  std::vector<std::string> all;
  for (size_t at = text.find(start); at != std::string::npos; at = text.find(start, at + 1)) {
    size_t end = at + start.size();
    while (end < text.size() && (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '_' || text[end] == '-')) ++end;
    if (text.compare(end, then.size(), then) == 0) all.push_back(text.substr(at + start.size(), end - at - start.size()));
  }
  return all;
}

// A find is cut from start to the end of its line, and its words count if the cut holds more.
// Closing quotes are tried as openings too, but in row["lv"] a bracket follows and nothing comes
// of it.
std::vector<std::string> wordsOfLines(const std::string& text, std::string_view start, std::string_view more) {   // in quotes
  std::vector<std::string> all;
  for (size_t at = text.find(start); at != std::string::npos; at = text.find(start, at + 1)) {
    const std::string line = text.substr(at, text.find('\n', at) - at);
    if (line.find(more) != std::string::npos) std::ranges::copy(wordsAfter(line, "\"", "\""), std::back_inserter(all));
  }
  return all;
}
// Fields that the functions of views name: int level() const { return row["lv"].as<int>(); }
std::vector<std::string> viewed(const std::string& text) { return wordsOfLines(text, "const { return", "row["); }

// Reads the sources anew, which is slow. It is called inside a failure message, and that is built
// just when the check fails.
std::string viewsOf(const std::string& field) {            // where they stand
  std::string all;
  for (const fs::path& file : code())
    if (std::ranges::count(viewed(read(file)), field)) all += ' ' + fs::relative(file, home() / "game").string();
  return all;
}

// The index of the group is the floor: core is 0, and player, items and state share 5. A folder
// that is not listed, such as heroes, gets the size of the list, 10. A new base folder must be
// entered here, or it counts as a feature.
int floorOf(const std::string& folder) {                   // features stand side by side, above all others
  static const std::vector<std::vector<std::string>> floors{{"core"},  {"config"}, {"ui"},    {"net"}, {"platform"}, {"player", "items", "state"},
                                                            {"shell"}, {"login"},  {"start"}, {"bars"}};
  const auto floor = std::ranges::find_if(floors, [&](const auto& folders) { return std::ranges::count(folders, folder) > 0; });
  return static_cast<int>(floor - floors.begin());
}

// Equal floors pass: net (3) may include config (1) and itself, but not player (5). Features are
// all on 10 and may include one another here; rings among them are sought in
// NoFeatureLeadsBackToItself.
TEST(House, EachFloorKnowsOnlyThoseBeforeIt) {
  for (const fs::path& file : sources()) {
    for (const std::string& folder : wordsAfter(read(file), "#include \"game/"))
      EXPECT_LE(floorOf(folder), floorOf(file.parent_path().filename())) << file << " knows " << folder;
  }
}

// In the engine what draws pictures and letters knows no running program, and its root no widget. In the local game what many commands need knows
// none of them: they enter themselves there. Only who lets players in, and answers them, stands above.
TEST(House, EngineAndLocalGameStandOnFloors) {
  // Looks at files right in the folder and not below it, so engine means its root alone. other is
  // the start of a path, so engine/ui/ stands for whatever lies there. After a whole header name
  // the word found is empty but still counted, hence the check of the size. above holds names
  // without extension and so excuses both .h and .cpp.
  const auto expectNone = [](const char* folder, const char* other, const std::set<std::string>& above = {}) {
    for (const fs::path& file : filesIn(folder))
      if (file.parent_path() == home() / folder && !above.contains(file.stem()))
        EXPECT_EQ(wordsAfter(read(file), fmt::format("#include \"{}", other)).size(), 0) << file << " knows " << other;
  };
  expectNone("engine/draw", "engine/director.h");
  expectNone("engine/text", "engine/director.h");
  expectNone("engine", "engine/ui/");
  expectNone("server", "server/commands/", {"accounts", "local_game"});
  // Those two may include commands, so a command that included them would lead back to itself.
  for (const fs::path& file : filesIn("server/commands"))
    for (const std::string& header : includesOf(file))
      EXPECT_FALSE(header == "server/accounts.h" || header == "server/local_game.h") << file << " knows " << header;
}

// What it calls is watched by its link. Here no header of a record or a rule leads to a screen either.
TEST(House, TheLocalGameSeesNoScreen) {
  // Shared by the walks from all files of server: a header is opened once, and headers that
  // include each other cannot keep a walk going.
  std::set<std::string> known;
  const std::function<void(const fs::path&)> follow = [&](const fs::path& file) {
    for (const std::string& header : includesOf(file)) {
      // A header of screens is reported but not followed, so what lies behind it brings no further
      // failures. It is not entered in known either, so the next file that names it is reported as
      // well.
      const bool isOfScreens = header == "engine/node.h" || header.find("/ui/") != std::string::npos;
      EXPECT_FALSE(isOfScreens) << file << " knows " << header;
      if (!isOfScreens && known.insert(header).second) follow(home() / header);
    }
  };
  for (const fs::path& file : filesIn("server")) follow(file);
}

// What a .cpp has for itself is nested or in an unnamed namespace.
TEST(House, NoTwoTypesHaveOneName) {
  std::map<std::string, fs::path> known;
  for (const char* folder : {"engine", "game", "server", "tests"})
    for (const fs::path& file : filesIn(folder)) {
      if (file.extension() != ".h" && file.extension() != ".cpp") continue;
      std::istringstream lines(read(file));
      std::vector<std::string> spaces;
      // While a line is looked at, last is the line above it and before the one above that.
      for (std::string line, before, last; std::getline(lines, line); before = std::exchange(last, line)) {
        if (line.starts_with("namespace ") && line.ends_with('{')) spaces.push_back(line);
        // A bare } closes a namespace just when the opening stood two lines above, with a single
        // line between, such as class B;. Elsewhere it may end a function or a type, so longer
        // namespaces need the closing comment.
        if (!spaces.empty() && (line.starts_with("}  // namespace") || (line == "}" && before == spaces.back()))) spaces.pop_back();
        for (const char* kind : {"struct ", "class ", "enum class "}) {
          // Types count if they start in the first column, which leaves out indented ones. A line
          // that ends with ; is taken for a mere declaration, and names in an unnamed namespace
          // may repeat.
          if (!line.starts_with(kind) || line.ends_with(';') || std::ranges::count(spaces, "namespace {")) continue;
          const std::string name = wordsAfter(line, kind).front();
          if (line.find(name + "::") != std::string::npos) continue;   // nested
          // The opening lines of the namespaces are part of the key, so one name may stand in two
          // of them. try_emplace keeps the first file, which the message tells beside the second.
          const auto [first, isNew] = known.try_emplace(fmt::format("{}{}", fmt::join(spaces, ""), name), file);
          EXPECT_TRUE(isNew) << name << " is defined in " << first->second << " and in " << file;
        }
      }
    }
}

using Known = std::map<std::string, std::map<std::string, std::string>>;    // whom each knows, and by which file

// Walks depth first. way is the path from the start to where the walk stands, and done holds those
// already opened. Whoever is met while still on the way closes a ring.
void expectNoRing(const Known& known) {
  std::set<std::string> done;
  std::vector<std::string> way;
  const std::function<void(const std::string&)> follow = [&](const std::string& one) {
    std::string ring;
    // Tells the ring with its files. If a, b, c are on the way and b is met again, it reads b
    // (file) > c (file) >, where the last file is the one by which c knows b.
    for (auto at = std::ranges::find(way, one); at != way.end(); ++at)
      ring += fmt::format("{} ({}) > ", *at, known.at(*at).at(at + 1 == way.end() ? one : at[1]));
    EXPECT_EQ(ring, "") << one;
    // Must come after the check above: whoever is on the way is in done as well, so returning
    // earlier would hide the ring. Without the return the walk would go round a ring without end.
    if (!known.contains(one) || !done.insert(one).second) return;
    way.push_back(one);
    for (const auto& [other, file] : known.at(one)) follow(other);
    // Once its branch is finished it is off the way, so two who both know a third make no ring.
    way.pop_back();
  };
  for (const auto& [one, others] : known) follow(one);
}

TEST(House, NoFeatureLeadsBackToItself) {                  // player, items and state are one floor, and know each other
  Known known;
  for (const fs::path& file : sources()) {
    const std::string folder = file.parent_path().filename();
    for (const std::string& other : wordsAfter(read(file), "#include \"game/"))
      if (other != folder && floorOf(other) != floorOf("player")) known[folder][other] = file.filename();
  }
  expectNoRing(known);
}

TEST(House, NoFileOfTheLocalGameLeadsBackToItself) {       // a header and its .cpp are one; folders of commands may know each other
  Known known;
  for (const fs::path& file : filesIn("server")) {
    // server/heroes.h and server/heroes.cpp both become server/heroes, so a .cpp that includes its
    // own header is no step.
    const std::string name = fs::relative(file, home()).replace_extension();
    for (const std::string& header : includesOf(file)) {
      const std::string other = header.substr(0, header.rfind('.'));
      if (header.starts_with("server/") && other != name) known[name][other] = file.filename();
    }
  }
  expectNoRing(known);
}

TEST(House, DialogsAreCalledByTheirNames) {
  for (const fs::path& file : sources()) {
    const std::string text = read(file);
    // Checks names written out in the call, not those handed over in a variable. DialogByName also
    // finds longer calls that end so, such as closeDialogByName.
    for (const char* call : {"openDialog(\"", "showDialog(\"", "isShow(\"", "DialogByName(\"", "DialogList::shown(\"", "DialogList::spec(\""})
      for (const std::string& name : wordsAfter(text, call)) EXPECT_TRUE(DialogList::spec(name)) << file << ": no dialog is called " << name;
  }
}

// These cover the main screen, which rests meanwhile: .full = true in their entries.
constexpr std::string_view kFull[] = {"ActivityList",
                                      "BattleArenaMain",
                                      "BookClub",
                                      "BookRead",
                                      "BookStrength",
                                      "Cabinet",
                                      "CabinetHeroModNext",
                                      "CabinetHeroStore",
                                      "Counsellor",
                                      "DefenseModNext",
                                      "DetailAreaMap",
                                      "EquipComb",
                                      "FemaleHeroDetail",
                                      "HeroModNext",
                                      "HeroStar",
                                      "HeroStarMelt",
                                      "HeroStarWatch",
                                      "HeroStore",
                                      "Mail",
                                      "MailDetail_br",
                                      "MailDetail_gat",
                                      "MailDetail_ivt",
                                      "MailDetail_pri",
                                      "MailDetail_sys",
                                      "MailDetail_update",
                                      "MapPve",
                                      "ModBag",
                                      "ModFriend",
                                      "ModMarket",
                                      "ModTask",
                                      "ModTech",
                                      "ModUpgrade",
                                      "ModWash",
                                      "Office",
                                      "PlayerDetail",
                                      "Shop",
                                      "SoldierEmploy",
                                      "StateManager",
                                      "Storage",
                                      "TreasureBowl",
                                      "VIP",
                                      "VipShop",
                                      "WeaponMod",
                                      "WorkShop"};

TEST(House, LargeDialogsCoverTheMainScreen) {
  // Works one way: a listed dialog must be full, but a full one that is not listed goes
  // unreported. A name without an entry is passed over.
  for (const std::string_view name : kFull)
    if (const DialogSpec* const spec = DialogList::spec(name)) EXPECT_TRUE(spec->full) << name;
}

TEST(House, OnlyThePlayersFloorChangesHisState) {
  // Floors are compared, not folders, so items and state may include it too. The path is sought in
  // the whole text, comments included.
  const int players = floorOf("player");
  for (const fs::path& file : sources())
    if (floorOf(file.parent_path().filename()) != players) EXPECT_EQ(read(file).find("player/kept.h"), std::string::npos) << file;
}

// Reading a record never fails, so a misspelt field would be 0 for ever. Each name must be known to somebody else: as a widget of a layout, a column
// of the configuration, a field that the local game or a test sends, that the client itself writes, or that a view names.
TEST(House, FieldsAndWidgetsAreSpeltAsOthersSpellThem) {
  // Has to be complete before the last loop checks names, since a word may be known from a file
  // that is read later.
  std::unordered_set<std::string> known;
  const auto know = [&known](const std::vector<std::string>& words) { known.insert(words.begin(), words.end()); };
  const std::function<void(const Node&)> walk = [&](const Node& node) {
    known.insert(node.name());
    for (const NodePtr& part : node.children()) walk(*part);
  };
  for (const std::string& name : layouts::names()) walk(*layouts::make(name));
  Database tables;
  // Without the columns of the tables, fields known from them alone would be reported one after
  // another, so the test ends here.
  ASSERT_EQ(tables.open(Files::path("db/game.db")).code, 0);
  for (const Json& column : tables.rows("SELECT DISTINCT its.name FROM sqlite_master AS one, pragma_table_info(one.name) AS its"))
    known.insert(column["name"].text());
  // No closing quote is asked for, so the first word of a longer text counts as well. So do the
  // words quoted in this very file, such as those of kOwned below.
  for (const char* folder : {"server", "tests"})
    for (const fs::path& file : filesIn(folder)) know(wordsAfter(read(file), "\""));
  std::vector<std::pair<fs::path, std::string>> texts;
  for (const fs::path& file : code()) {
    const std::string& text = texts.emplace_back(file, read(file)).second;
    for (const char* written : {"{\"", "set(\""}) know(wordsAfter(text, written));
    know(viewed(text));
  }
  for (const auto& [file, text] : texts)
    for (const auto& names : {wordsAfter(text, "[\"", "\"]"), wordsOfLines(text, "rows::", "\"")})
      for (const std::string& name : names) EXPECT_TRUE(known.contains(name)) << file << ": who knows \"" << name << "\"?";
}

// What a view names is asked by its function wherever the view can be had. The fields stand by the floor of their views.
TEST(House, FieldsOfViewsAreReadByThem) {
  // The first word is a folder and stands for its floor. heroes gives 10, so its fields are
  // guarded in the other features too.
  const std::pair<const char*, std::set<std::string>> kOwned[] = {
      {"platform", {"uname", "ulevel", "uchief", "upower", "uphoto", "uoffice_lv", "uexp", "sign_name", "snum"}},
      {"player", {"h_id",          "h_lv",        "h_qua",           "h_exp",     "h_max_exp",   "in_attack",
                  "skid",          "fh_qua",      "fh_flv",          "mb_id",     "tlv",         "tname",
                  "ttype",         "tvalue",      "tclass",          "totalstep", "tstep",       "tdesc",
                  "tech_category", "defend_info", "blood_food_cost", "h_atk",     "h_def",       "mid_need",
                  "item_type",     "usage",       "usedCell",        "maxCell",   "unlock_type", "unlock_condition",
                  "rank_min",      "rank_max",    "min_rank",        "max_rank",  "atype",       "avalue",
                  "atk_lv",        "int_value"}},
      {"heroes", {"castle_name", "castle_name2",  "res_count",  "land_lv",     "protect_ts",  "is_battle",   "nowleft",
                  "allleft",     "buildingPos",   "leftTime",   "coin_employ", "gold_employ", "chname",      "pInfo",
                  "uinfo",       "atk_castle_id", "atk_uname",  "teamid",      "sell_gold",   "total_visit", "mrid",
                  "hs_name",     "need_hid",      "guide_step", "is_enthrone", "heroDetail",  "heroStar",    "militaryBookAdd"}}};
  for (const fs::path& file : code()) {
    const std::string text = read(file);
    std::vector<std::string> raw = wordsAfter(text, "[\"", "\"]");
    // The line of a view holds ["lv"] and is also found by viewed(), so one find is struck out for
    // one view. If the file reads lv once more elsewhere, that find stays and is reported.
    for (const std::string& name : viewed(text))
      if (const auto own = std::ranges::find(raw, name); own != raw.end()) raw.erase(own);
    for (const auto& [floor, fields] : kOwned)
      for (const std::string& name : raw)
        if (floorOf(file.parent_path().filename()) >= floorOf(floor))
          EXPECT_FALSE(fields.contains(name)) << file << " reads \"" << name << "\" itself, and not by its view in" << viewsOf(name);
  }
}

// Else the player sees a box with its name.
TEST(House, PicturesThatCodeNamesAreDrawn) {
  const std::set<std::string_view> others{"/gamemain/facebook_share.png", "flash/login/background.png"};     // on the web, in a patch
  for (const fs::path& file : code()) {
    const std::string text = read(file);
    for (const std::string_view ending : {".png\"", ".jpg\""})
      for (size_t end = text.find(ending); end != text.npos; end = text.find(ending, end + 1)) {
        // Searches back from the dot to the opening quote. For "a/b.png" start is 1 and the dot is
        // at 4, so the length is 4 + 5 - 1 - 1 = 7, without the closing quote.
        const size_t start = text.rfind('"', end) + 1;
        const std::string name = text.substr(start, end + ending.size() - 1 - start);
        // Without a / it may be just a part of a name, and with a { it is filled in later, so
        // neither can be looked up.
        const bool isWhole = name.find('/') != name.npos && name.find('{') == name.npos;
        if (isWhole && !others.contains(name)) EXPECT_TRUE(pictures::exists(name)) << name << " in " << file;
      }
  }
}

// Whoever looks something up in the kit finds the file, and what he shall call stands in some header.
TEST(House, TheKitNamesWhatThereIs) {
  std::string kit = read(home() / "docs/kit.md");
  for (const char* folder : {"game", "server"})
    for (const fs::path& file : filesIn(folder))
      if (file.filename() == "README.md") kit += read(file);
  std::string headers;
  for (const char* folder : {"engine", "game", "server", "tests"})
    for (const fs::path& file : filesIn(folder))
      if (file.extension() == ".h") headers += read(file);
  const auto has = [](const std::string& text, std::string_view word) { return text.find(word) != std::string::npos; };
  const auto isPath = [](unsigned char sign) { return std::isalnum(sign) || sign == '_' || sign == '/'; };
  // Takes a dot as the possible middle of a file name and widens it, left over path signs and
  // right over letters. The dot at the end of a sentence gets no ending of .h or .cpp and is
  // passed over.
  for (size_t dot = kit.find('.'); dot != std::string::npos; dot = kit.find('.', dot + 1)) {
    size_t start = dot, end = dot + 1;
    while (start > 0 && isPath(static_cast<unsigned char>(kit[start - 1]))) --start;
    while (end < kit.size() && std::isalpha(static_cast<unsigned char>(kit[end]))) ++end;
    const std::string name = kit.substr(start, end - start), ending = kit.substr(dot, end - dot);
    if ((ending != ".h" && ending != ".cpp") || !has(name, "/")) continue;
    // Paths may be told from the root or from game: heroes/gazing.h is found as
    // game/heroes/gazing.h.
    EXPECT_TRUE(fs::exists(home() / name) || fs::exists(home() / "game" / name)) << name;
  }
  // Checks what is written as a call: a backquote, a word and at once a bracket. The headers are
  // searched as plain text, so a longer name that contains the word is enough.
  for (const std::string& name : wordsAfter(kit, "`"))
    if (has(kit, "`" + name + "(")) EXPECT_TRUE(has(headers, name)) << name;
}

}  // namespace
