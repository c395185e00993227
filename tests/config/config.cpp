/*
 * Tests the game configuration: the packaged database must be complete and consistent, and its
 * loading, patching and repair must leave usable rows. The Config tests read SQL tables through
 * DataBase, load them with ConfigData::init() and then ask ConfigData for rows by key. The
 * database they work on is a writable copy under the test folder, which the later tests damage,
 * patch or shadow with one for a language. A change made by SQL shows in ConfigData only after the
 * next init(), so the tests alternate between the two. The last test needs no fixture and checks
 * functions that turn numbers into names, paths and types.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "engine/draw/picture.h"
#include "engine/log.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/database.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/patches.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/codec.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/player/player_ids.h"
#include "tests/folder.h"

namespace {

// The packaged configuration in a new client.
class Config : public testing::Test {
 protected:
  // The members are built before this body runs, so the folder and the string exist when the
  // handler is set. The handler keeps a pointer to the fixture and stores the message alone, each
  // one replacing the one before.
  Config() {
    Files::setPackage("");
    Errors::setHandler([this](std::string_view, std::string_view what, auto) { reported = what; });
  }
  // This body runs before the members are destroyed. The handler has to go here, as it would
  // otherwise write into a string of a fixture that is gone.
  ~Config() override {
    DataBase::close();
    Errors::setHandler(nullptr);
  }
  TestFolder folder;
  // The last message passed to the error handler, empty while nothing was reported. The tests
  // print it when init() fails, to tell why.
  std::string reported;
};

}  // namespace

TEST_F(Config, IsCompleteAndConsistent) {
  ASSERT_TRUE(ConfigData::init()) << reported;
  // The table names come from SQLite's own catalogue, so a new table is checked without being
  // listed here. LIMIT 1 is enough to tell an empty table from a filled one.
  for (const Json& table : DataBase::query("SELECT name FROM sqlite_master WHERE type = 'table'"))
    EXPECT_TRUE(DataBase::query("SELECT 1 FROM " + table["name"].text() + " LIMIT 1").size()) << table["name"].text() << " is empty";

  // What names something that isn't there.
  const std::pair<const char*, const char*> kBroken[] = {
      {"words of an item", "SELECT itemid FROM cfg_item WHERE coalesce(name, '') = '' OR coalesce(\"desc\", '') = ''"},
      {"number of equipment",
       "SELECT e_id FROM cfg_equip WHERE e_id <> 94 + 6 * e_qua + e_type OR e_id NOT IN (SELECT model_id FROM cfg_equip_model)"},
      {"missions of a chapter", "SELECT chid FROM cfg_mission_chapter WHERE (SELECT count(*) FROM cfg_mission WHERE chapter = chid) <> 6"},
      {"what a mission opens", R"(SELECT mid FROM (SELECT need_mid AS mid FROM cfg_hero UNION ALL SELECT need_mid FROM cfg_mission_weapon
          UNION ALL SELECT need_mid FROM cfg_mission_res UNION ALL SELECT need_mid FROM cfg_mission_equip UNION ALL SELECT need_mid FROM cfg_mission_res_piece
          UNION ALL SELECT mission_id FROM cfg_building_unlock) WHERE mid > 0 GROUP BY mid HAVING count(*) > 1)"},
      {"item told apart", R"(SELECT itemid FROM cfg_item GROUP BY itemid HAVING count(*) > 1
          UNION SELECT itemid FROM cfg_item GROUP BY name HAVING count(*) > 1)"},
      {"hero told apart", R"(SELECT h_id FROM cfg_hero GROUP BY h_id HAVING count(*) > 1
          UNION SELECT h_id FROM cfg_hero GROUP BY h_name HAVING count(*) > 1)"},
      {"piece of a lady", "SELECT fhid FROM cfg_female_hero WHERE fh_itemid NOT IN (SELECT itemid FROM cfg_item WHERE item_type = 9)"},
      {"hero of a lady", R"(SELECT fhid FROM cfg_female_hero
          WHERE max(fh_hid_ex, fh_state_hero_hid) NOT IN (SELECT h_id FROM cfg_hero UNION SELECT 0))"},
      {"ability", R"(SELECT id FROM (SELECT add_id AS id FROM cfg_female_hero_ability UNION SELECT add_id_sp FROM cfg_female_hero_ability
          UNION SELECT add_id_sp_inc FROM cfg_female_hero_ability UNION SELECT add_id FROM cfg_hero_skin_ability
          UNION SELECT add_id FROM cfg_hero_son) WHERE id NOT IN (SELECT add_id FROM cfg_hero_common_ability UNION SELECT 0))"},
      {"mission of a field", "SELECT building_pos FROM cfg_building_unlock WHERE mission_id NOT IN (SELECT mid FROM cfg_mission UNION SELECT 0)"},
      {"mission on the side", R"(SELECT id FROM (SELECT mwid AS id, need_mid FROM cfg_mission_weapon
          UNION ALL SELECT mrid, need_mid FROM cfg_mission_res
          UNION ALL SELECT meid, need_mid FROM cfg_mission_equip UNION ALL SELECT mpid, need_mid FROM cfg_mission_res_piece)
          GROUP BY id HAVING count(*) > 1 OR need_mid NOT IN (SELECT mid FROM cfg_mission) OR id IN (SELECT mid FROM cfg_mission))"},
      {"name of a building", R"(SELECT building_type FROM cfg_lv_building
          WHERE building_type NOT IN (SELECT id FROM cfg_name WHERE type = 'building'))"},
      {"technology before", "SELECT tid FROM cfg_tech WHERE tidneed <> '' AND tidneed NOT IN (SELECT tid FROM cfg_tech)"},
      {"main ability of a book", R"(SELECT mb_id FROM cfg_military_books
          WHERE mb_id NOT IN (SELECT mb_id FROM cfg_military_books_ability_original WHERE mb_ability_type = 1))"},
      {"property of a suit", "SELECT suitid FROM cfg_hero_star_suit WHERE prop_id NOT IN (SELECT prop_id FROM cfg_hero_star_prop_ability)"},
  };
  // Each query selects the offending rows, so "[]" means that none was found, and a failure prints
  // their ids. Where 0 stands for no reference, UNION SELECT 0 lets it pass. The query for what a
  // mission opens needs UNION ALL, since a plain UNION would merge the duplicates it has to count.
  // For equipment the id is computed: e_qua 5 and e_type 1 must give 94 + 30 + 1 = 125.
  for (const auto& [what, sql] : kBroken) EXPECT_EQ(DataBase::query(sql).write(), "[]") << what;

  // The numbers of the code are those of the tables.
  EXPECT_EQ(ConfigData::row("building", BuildingType::METERIALS_WORKSHOP)["name"].text(), "材料作坊");
  EXPECT_EQ(ConfigData::row("item", VIPFUNC::WORK_SHOP)["name"].text(), "巧匠令");
  // There has to be one row for each level up to the constant, so raising MAX_LEVEL without adding
  // rows fails here, and so does the reverse.
  EXPECT_EQ(ConfigData::rows("lv_role").size(), UserConfig::MAX_LEVEL);
  EXPECT_EQ(getItemPath(3001), "hero3/lady_1.jpg");

  // Rewards and costs: "item|count", and for some items the count is an id. What gear is broken up into is "item|least|most".
  // clang-format off
  const std::pair<const char*, const char*> kLists[] = {
      {"cfg_mission", "m_get_first"}, {"cfg_mission", "m_get_second"}, {"cfg_mission_weapon", "m_get_first"}, {"cfg_mission_weapon", "m_get_second"},
      {"cfg_mission_res", "m_get"}, {"cfg_mission_equip", "m_get"}, {"cfg_mission_res_piece", "m_get_first"}, {"cfg_mission_res_piece", "m_get_second"},
      {"cfg_guide", "reward"}, {"cfg_lv_role", "reward"}, {"cfg_vip", "gift"}, {"cfg_equip", "sell_item"}, {"cfg_equip", "sell_wash"}, {"cfg_equip", "model_back"}, {"cfg_equip_model", "item_need"}, {"cfg_equip_recast", "need_items"},
      {"cfg_weapon", "item_need"}, {"cfg_weapon", "piece_need"},
      {"cfg_weapon_upgrade", "item_step"}, {"cfg_season_talisman", "refine_stuff"},
      {"cfg_season_talisman", "secret_refine_stuff"}, {"cfg_female_hero", "visit_hero_price"}, {"cfg_female_hero_skill", "stuff"}, {"cfg_tech", "needitem"}, {"cfg_produce", "product_need"},
      {"cfg_lv_office", "need_item"}, {"cfg_lv_barr_upgrade", "need_item"}, {"cfg_city_repair", "rebuild"}, {"cfg_city_repair", "repair"}, {"cfg_state_task", "resource"},
      {"cfg_new_inner_castle_score", "reward"}, {"cfg_new_inner_personal_reward", "reward"}, {"cfg_new_inner_week_reward", "award"},
      {"cfg_new_inner_rank_reward", "reward_own1"}, {"cfg_new_inner_castle_extra_building", "produce"}, {"cfg_season_state_hero", "surrend"},
  };
  // clang-format on
  const std::map<int, const char*> kRecords = {{EQUIPMENT, "equip"}, {HERO_CARD, "hero"}, {LADY_CARD, "female_hero"}, {BOOK, "military_books"}};
  for (const auto& [table, column] : kLists) {
    // The alias gives the column the same name in each query, so the loop can read row["list"]
    // whatever the column is called.
    for (const Json& row : DataBase::query(fmt::format("SELECT {} AS list FROM {}", column, table))) {
      std::string list = row["list"].text();
      // Some lists separate their entries by semicolons and some by commas. Making them all commas
      // lets one split serve both: "1|5;2|7" becomes the entries "1|5" and "2|7".
      std::replace(list.begin(), list.end(), ';', ',');
      for (const std::string& entry : fields(list, ',')) {
        const std::vector<int64_t> pair = numbers(entry, '|');
        // The size is tested first because the parts after it read pair[0] and pair[1]. The
        // string_view makes the comparison one of text, where two const char* would compare
        // addresses. An entry "7|1|3" passes for sell_item if item 7 exists, and fails for other
        // columns because it has three numbers.
        const bool good = pair.size() == (column == std::string_view("sell_item") || column == std::string_view("sell_wash") ? 3u : 2u) &&
                          pair[1] > 0 && ConfigData::find("item", pair[0]);
        EXPECT_TRUE(good) << table << "." << column << ": " << entry;
        // A bad entry may have no first number, so it goes straight to end() and isn't read again.
        const auto record = good ? kRecords.find(static_cast<int>(pair[0])) : kRecords.end();
        // For these items the second number is a key and not a count, so it must lead to a row in
        // the table that belongs to the item.
        if (record != kRecords.end()) EXPECT_TRUE(ConfigData::find(record->second, pair[1])) << table << "." << column << ": " << entry;
      }
    }
  }
}

TEST_F(Config, ShowsEverythingInAPicture) {
  ASSERT_TRUE(ConfigData::init()) << reported;
  // Makes a function that reads the portrait from the given column. It keeps only the pointer to
  // the column name, which is fine for string literals, as they live as long as the program.
  const auto portrait = [](const char* column) { return [column](const Json& row) { return getHeroHeadPath(row[column].text()); }; };
  // Pairs a table with the way to get a picture path from one of its rows. Most go through the
  // lookup functions, so those are tested along with the files. For technology the number is
  // computed: series 3 gives ui/item2/10003.jpg.
  const std::pair<const char*, std::function<std::string(const Json& row)>> kShown[] = {
      {"monst", portrait("index")},
      {"hero_skin", portrait("index")},
      {"hero_son", portrait("index")},
      {"female_hero", portrait("fh_index")},
      {"item", [](const Json& row) { return getItemPath(row["itemid"].as<int>()); }},
      {"equip", [](const Json& row) { return getEquipImgByIndex(row["e_id"].as<int>()); }},
      {"military_books", [](const Json& row) { return row["pic"].text(); }},
      {"hero_star_jewel", [](const Json& row) { return getHeroStarIcon(row["hsid"].as<int>()); }},
      {"season_talisman", [](const Json& row) { return getTreasureImgByIconID(row["icon"].as<int>()); }},
      {"tech", [](const Json& row) { return fmt::format("ui/item2/{}.jpg", 10000 + row["tech_series_id"].whole()); }},
      {"wash", [](const Json& row) { return getWashSkillIcon(row["w_type"].as<int>()); }},
      {"talent", [](const Json& row) { return ConfigData::getTalentImagePath(row["id"].as<int>()); }}};
  for (const auto& [table, picture] : kShown)
    for (const Json& row : ConfigData::rows(table)) EXPECT_TRUE(pictures::exists(picture(row))) << table << ": " << picture(row);
}

TEST_F(Config, FindsRowsByTheirKeys) {
  // Only the database is opened here. The rows below have to be in it before init() reads the
  // tables.
  ASSERT_TRUE(DataBase::connect("res/db/game.db"));
  // The rows are chosen to collide or to have odd keys: an id as text, one with a fraction, one
  // that is NULL, and several things that wait for the same mission.
  ASSERT_EQ(DataBase::execute(R"(
      INSERT INTO cfg_item(itemid, name) VALUES ('990001', 'a'), (990002.5, 'b'), (NULL, 'c');
      INSERT INTO cfg_shop(itemid, count, price) VALUES (990001, 10, 90), (990003, 1, 5);
      INSERT INTO cfg_mission_monst(h_id, h_name) VALUES (2000001, 'monster');
      INSERT INTO cfg_mission_res(mrid, need_mid) VALUES (990001, 2), (990002, 7);
      INSERT INTO cfg_hero(h_id, h_name, need_mid) VALUES (990001, 'x', 2), (990002, 'y', 8);
      INSERT INTO cfg_hero_desc(hid, desc) VALUES (990001, 'z');
      INSERT INTO cfg_building_unlock(building_type, building_pos, mission_id, unlock_type) VALUES (1, 990, 8, 0), (5, 990, 7, 0), (2, 990, 7, 1);
      INSERT INTO cfg_npc_castle_name(world_pos, pos_x, pos_y, area_name, castle_name) VALUES (7, 10, 20, 'area', 'town');
      INSERT INTO cfg_npc_castle_name1(world_pos, pos_x, pos_y, area_name, castle_name) VALUES (7, 10, 20, 'palace', 'season'))"),
            0);
  ASSERT_TRUE(ConfigData::init());
  using ConfigData::row;
  EXPECT_EQ(row("item", 990001)["name"].text(), "a");
  // The key 990002.5 is rounded up to 990003, and below a NULL key is found under 0.
  EXPECT_EQ(row("item", 990003)["name"].text(), "b");
  EXPECT_EQ(row("item", 0)["name"].text(), "c");
  EXPECT_FALSE(row("item", 990001)["price"]);              // only a single piece gives the price
  // The price comes from cfg_shop and is joined to the item. Ten pieces for 90 gave none above,
  // while one piece for 5 gives 5.
  EXPECT_EQ(row("item", 990003)["price"].whole(), 5);
  EXPECT_EQ(row("monst", 2000001)["h_name"].text(), "monster");
  // The same number asked for as a hero gives another name, so the monster added above must not
  // end up among the heroes.
  EXPECT_EQ(row("hero", 2000001)["h_name"].text(), "林破云");
  // A row of cfg_mission_res is found as a mission too, under its mrid.
  EXPECT_EQ(row("mission", 990001)["need_mid"].whole(), 2);

  // What a mission opens is attached to its row. Mission 2 has both a hero and a resource mission
  // waiting for it, and the hero wins. Mission 8 has a hero and an unlock of building type 1, and
  // there the unlock wins. The unlocks of mission 7 have building type 5 or unlock_type 1, and
  // neither displaces the resource mission.
  const auto special = [](int mission) { return row("mission", mission)["special_mession"]; };
  EXPECT_EQ(special(2)["s_type"].text(), "hero");
  EXPECT_EQ(special(2)["s_info"]["h_desc"].text(), "z");
  EXPECT_EQ(special(7)["s_type"].text(), "res");
  EXPECT_EQ(special(8)["s_type"].text(), "res_unlock");
  // The hero that lost to the unlock is still named in the mission's own row.
  EXPECT_EQ(row("mission", 8)["m_get_hero"].whole(), 990002);

  // The table holds 10 and 20 as the place within area 7, and the lookup takes the place on the
  // whole map: 100 + 10 and 200 + 20.
  EXPECT_EQ(row("npc_castle", 110, 220)["castle_name"].text(), "town");
  EXPECT_EQ(row("npc_castle1", 110, 220)["castle_name"].text(), "season");
  // Both castle tables name area 7, and the name must come from cfg_npc_castle_name, not from the
  // second one, which says "palace".
  EXPECT_EQ(row("world_area", 7).text(), "area");
  EXPECT_EQ(row("world_area", -1).text(), "未知");
  EXPECT_EQ(row("new_inner_flag", 2)["name"].text(), "白虎旗");
  // The keys are quality and then type: 94 + 6 * 5 + 1 = 125. Swapped, they would give 105.
  EXPECT_EQ(row("equipModel", 5, 1)["model_id"].whole(), 125);
  EXPECT_EQ(ConfigData::rows("lv_building", BuildingType::PALACE).size(), 41);
  // The element asked for as 3 holds level 2, so a position in this list must not be taken for a
  // level.
  EXPECT_EQ(ConfigData::rows("lv_building", BuildingType::PALACE).el(3)["building_level"].whole(), 2);
  EXPECT_EQ(ConfigData::rows("female_hero_skill", 1, 2).size(), 3);
  EXPECT_EQ(ConfigData::rows("lv_equip").size(), 36);
}

TEST_F(Config, ReloadsOnlyWhatHasChangedAndLeavesRowsInUseAlone) {
  ASSERT_TRUE(ConfigData::init());
  // Held across the reloads below, to show that a row someone still uses keeps its old content.
  const Json inUse = ConfigData::row("item", 10);
  const auto name = [] { return ConfigData::row("item", 10)["name"].text(); };
  ASSERT_EQ(DataBase::execute("UPDATE cfg_item SET name = 'a' || char(13, 10) || 'b' WHERE itemid = 10"), 0);
  ASSERT_TRUE(ConfigData::init());
  // The carriage return is dropped and the line feed stays.
  EXPECT_EQ(name(), "a\nb");
  EXPECT_EQ(inUse["name"].text(), "元宝");

  // The replacement is looked up by the name as cleaned above, with the line feed alone. The table
  // itself hasn't changed since the last init(), so new texts must also cause a reload.
  Texts::load(Json::map({{"a\nb", "gold"}}));
  ASSERT_TRUE(ConfigData::init());
  EXPECT_EQ(name(), "gold");
  // Clears the texts without an init(), so the loaded name remains "gold" for the check at the
  // end.
  Texts::load({});

  const Json corn = Json::map({{"id", "3"}, {"type", "res"}, {"name", "corn"}}), land = Json::map({{"id", 4}, {"type", "wild"}});
  // Rows handed over directly replace those with the same key, without the database. The id "3" is
  // text and is still found as the number 3. The row with id 4 has the type "wild", so it must
  // leave number 4 of "res" as it was.
  ConfigData::take(Json::map({{"cfg_name", Json::array({corn, land})}}));
  EXPECT_EQ(ConfigData::row("res", 3)["name"].text(), "corn");
  EXPECT_EQ(ConfigData::row("res", 4)["name"].text(), "镔铁");

  // A table is lost: the old ones serve on.
  ASSERT_EQ(DataBase::execute("DROP TABLE cfg_help"), 0);
  EXPECT_FALSE(ConfigData::init());
  EXPECT_NE(reported.find("cfg_help"), std::string::npos);
  // The texts were cleared before this failed init(). Had it reloaded the items all the same, the
  // name would be "a\nb" again.
  EXPECT_EQ(name(), "gold");
}

TEST_F(Config, TakesTheCopyOfTheLanguageFirst) {
  const std::string common = DataBase::workingCopy("res/db/game.db");
  EXPECT_EQ(common, folder.path + "/own/patch/res/db/game.db");
  folder.put("own/patch/lang/en/res/db/game.db", "no database");
  // The root pushed last is searched first, so the file put there now hides the common copy.
  Files::pushRoot(Files::writable("patch/lang/en"));
  EXPECT_EQ(DataBase::workingCopy("res/db/game.db"), folder.path + "/own/patch/lang/en/res/db/game.db");
  EXPECT_TRUE(ConfigData::init());                         // that is none: the common one serves again
  // The fallback lasts: asking for the path again no longer leads to the broken file.
  EXPECT_EQ(DataBase::workingCopy("res/db/game.db"), common);
}

TEST_F(Config, GivesWayToThePackagedOneWhenItIsDamaged) {
  // The call to workingCopy has to come first, as the file is read right after it. These bytes are
  // what each repair is compared with.
  const std::string copy = DataBase::workingCopy("res/db/game.db"), good = *Files::read(copy);
  std::string torn = good;
  // The damage starts in the middle, so the header at the front stays intact and opening the file
  // need not reveal anything.
  torn.replace(torn.size() / 2, 100'000, 100'000, 'x');
  for (const std::string& damaged : {std::string(), good.substr(0, good.size() / 2), torn, std::string("no database")}) {
    folder.put("own/patch/res/db/game.db", damaged);
    // Pretends that patches were applied. The restored copy doesn't contain them, so a version
    // left standing would make the update skip them.
    store().set("update_sql_version", "1.8.22");
    EXPECT_TRUE(ConfigData::init()) << damaged.size();
    EXPECT_EQ(*Files::read(copy), good);
    EXPECT_EQ(store().get("update_sql_version"), "");      // the patches are applied again
  }
  // Checked after all four kinds of damage: a repair that succeeds is not reported as an error.
  EXPECT_EQ(reported, "");
}

TEST_F(Config, ServesOnWhenTheDiskIsFull) {
  folder.put("own/patch/res/db/1.8.22.sql", "UPDATE cfg_item SET name = 'new' WHERE itemid = 10");
  const auto update = [] { return DBHotUpdate::updateDataBase({"1.8.21", "1.8.22"}, ""); };
  // A failed init() gives "nothing", which tells it apart from a configuration that still serves
  // the old name.
  const auto name = [] { return ConfigData::init() ? ConfigData::row("item", 10)["name"].text() : "nothing"; };
  // A write beyond the size limit raises SIGXFSZ, which ends the process by default. Ignored, it
  // leaves the write to fail with an error, much as on a full disk. This has to be done before the
  // limit is set.
  const auto signalled = std::signal(SIGXFSZ, SIG_IGN);
  rlimit room{};
  getrlimit(RLIMIT_FSIZE, &room);
  // Only the soft limit is lowered to 100,000 bytes. The hard one is kept, because a process
  // without privileges couldn't raise it again afterwards.
  const rlimit none{100'000, room.rlim_max};
  setrlimit(RLIMIT_FSIZE, &none);
  EXPECT_NE(update(), "");
  EXPECT_EQ(name(), "元宝");
  // The limit and the signal apply to the whole process, so both are put back for the tests that
  // follow. The checks before this are EXPECT and not ASSERT, so a failure can't skip it.
  setrlimit(RLIMIT_FSIZE, &room);
  std::signal(SIGXFSZ, signalled);
  // The same patch is applied now, so the failed attempt must not have noted it as done.
  EXPECT_EQ(update(), "");
  EXPECT_EQ(name(), "new");
}

TEST_F(Config, AppliesPatchesInOrderAndEachWhole) {
  const auto patch = [&](const char* version, std::string_view script) { folder.put(fmt::format("own/patch/res/db/{}.sql", version), script); };
  const auto update = [](const char* current) { return DBHotUpdate::updateDataBase({"1.8.21", current}, "\1\2\3\4\5\6\7"); };
  const auto applied = [] { return store().get("update_sql_version"); };
  // Joins the values in the order of their rows, so that a patch missing, applied twice or out of
  // order shows in a single string.
  const auto values = [] {
    EXPECT_TRUE(DataBase::connect("res/db/game.db"));
    std::string all;
    for (const Json rows = DataBase::query("SELECT v FROM cfg_test"); const Json& row : rows) all += row["v"].text();
    return all;
  };
  EXPECT_EQ(update("1.8.23"), "");
  EXPECT_EQ(applied(), "");                                // nothing was there: it looks again next time
  // This is the version the update starts from, so its script must not run. Being no SQL, it would
  // make the update fail.
  patch("1.8.21", "no statement");
  patch("1.8.22", "CREATE TABLE cfg_test(v); INSERT INTO cfg_test VALUES ('a')");
  // The COMMIT tries to make the first insert permanent before the error comes. The patch must
  // still leave nothing behind.
  patch("1.8.23", "INSERT INTO cfg_test VALUES ('b'); COMMIT; no statement");
  // An encrypted patch: the prefix "vorn_db" and then the same text that dataEncrypt gives in the
  // next line for the third insert.
  patch("1.8.24", "vorn_dbSExQQVdSJ0hMV0slZWFmXXdhdnInV0NPUUBVJyklYCMs");
  EXPECT_EQ(Codec::dataEncrypt("INSERT INTO cfg_test VALUES ('c')", "\1\2\3\4\5\6\7"), "SExQQVdSJ0hMV0slZWFmXXdhdnInV0NPUUBVJyklYCMs");
  patch("1.8.25", "no statement");
  EXPECT_NE(update("1.8.23").find("errCode:"), std::string::npos);
  // The version stops at the last patch that was applied whole, so the next update starts with the
  // broken one.
  EXPECT_EQ(applied(), "1.8.22");
  EXPECT_EQ(values(), "a");                                // nothing of the broken one

  patch("1.8.23", "INSERT INTO cfg_test VALUES ('b')");
  EXPECT_EQ(update("1.8.23"), "");
  // With 1.8.23 given, the patch one number higher is applied as well, while 1.8.25, which is no
  // SQL, is not reached.
  EXPECT_EQ(applied(), "1.8.24");
  EXPECT_EQ(values(), "abc");
  store().set("update_sql_version", "1.8.22");             // as if the client had been killed before it could note the rest
  EXPECT_EQ(update("1.8.23"), "");
  // The stored version is behind, yet "b" and "c" are not inserted again. What the store says
  // can't be the only record of what was applied.
  EXPECT_EQ(values(), "abc");
  patch("1.8.25", "ATTACH ':memory:' AS other");
  // Asking for 1.9.1 brings 1.8.25 into range. 23 is SQLITE_AUTH, the code SQLite gives when a
  // statement is refused by an authorizer.
  EXPECT_NE(update("1.9.1").find("errCode:23"), std::string::npos);   // not allowed
}

TEST(Names, FollowTheirTables) {
  EXPECT_EQ(GetTopZOrder(), 100);
  EXPECT_EQ(GetScreenHeightDis({750, 1334}), 0);
  // The result is the height beyond 1334: 1624 - 1334 = 290.
  EXPECT_EQ(GetScreenHeightDis({750, 1624}), 290);
  EXPECT_EQ(PaperPiece_TYPE(20003), "木场图纸11");
  EXPECT_EQ(PaperPiece_TYPE(20009), "");
  EXPECT_EQ(HEROSTAR_SUITNUM(91), (std::vector{2, 4}));
  EXPECT_EQ(HEROSTAR_SUITNUM(1321), std::vector{2});
  // A suit that isn't known gives an empty list, so callers can loop over the result without
  // asking first.
  EXPECT_EQ(HEROSTAR_SUITNUM(92), std::vector<int>());
  EXPECT_EQ(EQUIP_TYPE_NAME(6) + HEROSTAR_TYPE(9) + HEROSTAR_TYPE(10), "兵 符水");
  EXPECT_EQ(MILITARY_NAME(3), "骑兵");
  EXPECT_EQ(MILITARY_NAME(4), "");
  EXPECT_EQ(CommonUtil::getShortServerName("S", 12, 2), "S12蜀");
  EXPECT_EQ(CommonUtil::getServerName("S", 12, 2), "S12蜀国");
  EXPECT_EQ(ConfigData::getAbilityDesc(61) + ConfigData::getAbilityDesc(62), "女将强防");
  EXPECT_EQ(ConfigData::getPropertyDetail(60, 12.5) + ConfigData::getPropertyDetail(11, 1), "【基础】强防+12.5");
  // The original state is given as the text "0" and is still understood as a number. A plain
  // string, as in the next line, comes back unchanged.
  EXPECT_EQ(CommonUtil::getFormatStateName(Json::map({{"state_name", "大秦"}, {"ori_ustate", "0"}})), "大秦-群雄");
  EXPECT_EQ(CommonUtil::getFormatStateName("魏国"), "魏国");
  EXPECT_EQ(getItemIcon(5), "ui_hp/icon/icon_040.png");
  EXPECT_EQ(getItemIcon(6), "");
  EXPECT_EQ(getItemIcon(1304), "ui_1334/icon/img_1304.png");
  // Without an index there is a picture to fall back on, not an empty path.
  EXPECT_EQ(getHeroHeadPath("", 2), "hero3/guotu.jpg");
  EXPECT_EQ(getFieldPath(99, 1), "");                      // a damaged configuration knows no field

  EXPECT_EQ(buildingTypeToProduceType(BuildingType::BARRACKS_FOOT), "camp_1");
  // The blacksmith has more than one kind of work, so the type of building alone doesn't decide.
  // The list passed along does, and without it the function throws.
  EXPECT_EQ(buildingTypeToProduceType(BuildingType::BLACKSMITH, Json::array({Json::map({{"type", "equipRecast"}})})), "equipRecast");
  EXPECT_THROW(buildingTypeToProduceType(BuildingType::BLACKSMITH), std::logic_error);
  EXPECT_EQ(produceTypeToBuildingType("equip"), BuildingType::BLACKSMITH);
  EXPECT_THROW(produceTypeToBuildingType("herostar"), std::logic_error);
}
